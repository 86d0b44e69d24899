// node scripts/handwriting/train.mjs [MINUTES] [FOLDER OF THE HERSHEY FONTS]
// Trains the network of the Drawing tab on distorted drawings, tells how well it reads new ones, and
// writes its weights beside this file and the names of its classes into the page. Both are committed,
// since the training takes minutes; it is run again when drawings.mjs has changed.
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import lzString from "lz-string";
import { runnerImport } from "vite";
import { createRandom, distort } from "./distort.mjs";
import { drawings } from "./drawings.mjs";
import { readHershey } from "./hershey.mjs";

const [minutes = "10", hersheyFolder = "/usr/share/hershey-fonts"] = process.argv.slice(2);
const pageFolder = join(import.meta.dirname, "../../renderer/symbol-input/handwriting");
/** @template T @param {string} name @returns {Promise<T>} */
const load = async (name) =>
  (await runnerImport(join(pageFolder, name), { logLevel: "error" })).module;
/** @type {typeof import("../../renderer/symbol-input/handwriting/strokePreprocessing.ts")} */
const { strokePreprocessing } = await load("strokePreprocessing.ts");
/** @type {typeof import("../../renderer/symbol-input/handwriting/strokeNetwork.ts")} */
const { drawFeatures, featureCount, StrokeNetwork } = await load("strokeNetwork.ts");

const hiddenCount = 160;
const batchSize = 64;

const hershey = process.env.WITHOUT_HERSHEY ? new Map() : readHershey(hersheyFolder);
for (const [name, drawing] of hershey) {
  const names = [...drawings.keys()].find((key) => key.split(" ").includes(name));
  const ways = names && drawings.get(names);
  if (ways) ways.push(drawing);
  else if (name.startsWith("\\mathcal")) drawings.set(name, [drawing]);
}
const classes = [...drawings.keys()];
const ways = [...drawings.values()];
const classCount = classes.length;

/** @param {import("./drawings.mjs").Drawing} drawing @param {() => number} random
 * @param {number} roughness */
function makeInput(drawing, random, roughness) {
  const { connectStrokes, flatStrokesToArray, scaleAndSlide, spaceEvenlyStrokes } =
    strokePreprocessing;
  const strokes = connectStrokes(distort(drawing, random, roughness));
  return flatStrokesToArray(spaceEvenlyStrokes(scaleAndSlide(strokes)));
}

/** @template T @param {readonly T[]} items @param {() => number} random */
const pick = (items, random) => /** @type {T} */ (items[Math.floor(random() * items.length)]);

/** Weights with what Adam remembers of their slopes. @param {number} count @param {number} spread
 * @param {() => number} random */
function createWeights(count, spread, random) {
  const values = Float32Array.from({ length: count }, () => (random() * 2 - 1) * spread);
  return {
    values,
    slopes: new Float32Array(count),
    mean: new Float32Array(count),
    square: new Float32Array(count),
  };
}

/** @param {ReturnType<typeof createWeights>} weights @param {number} rate @param {number} step */
function improve({ mean, slopes, square, values }, rate, step) {
  const pace = (rate * Math.sqrt(1 - 0.999 ** step)) / (1 - 0.9 ** step);
  for (let i = 0; i < values.length; i++) {
    const slope = slopes[i] / batchSize;
    mean[i] += 0.1 * (slope - mean[i]);
    square[i] += 0.001 * (slope * slope - square[i]);
    values[i] -= (pace * mean[i]) / (Math.sqrt(square[i]) + 1e-8);
    slopes[i] = 0;
  }
}

function train() {
  const random = createRandom(1);
  const first = createWeights(featureCount * hiddenCount, 0.1, random);
  const firstBias = createWeights(hiddenCount, 0, random);
  const second = createWeights(hiddenCount * classCount, 0.1, random);
  const secondBias = createWeights(classCount, 0, random);
  const hidden = new Float32Array(hiddenCount);
  const blame = new Float32Array(hiddenCount);
  const scores = new Float32Array(classCount);
  const start = Date.now();
  const duration = Number(minutes) * 60_000;
  let loss = 0;
  for (let step = 1; ; step++) {
    const progress = (Date.now() - start) / duration;
    if (progress >= 1) break;
    for (let sample = 0; sample < batchSize; sample++) {
      // Greek letters stand first and script ones last, by how often they are looked for. Where two
      // symbols look alike, the network learns to name the likelier one first.
      const answer = Math.floor(random() ** 1.3 * classCount);
      const roughness = 0.6 + random() * 0.9;
      const features = drawFeatures(makeInput(pick(ways[answer], random), random, roughness));
      hidden.set(firstBias.values);
      for (let i = 0; i < featureCount; i++) {
        const value = features[i];
        if (value === 0) continue;
        const row = i * hiddenCount;
        for (let j = 0; j < hiddenCount; j++) hidden[j] += value * first.values[row + j];
      }
      scores.set(secondBias.values);
      for (let j = 0; j < hiddenCount; j++) {
        const value = hidden[j];
        if (value <= 0) continue;
        const row = j * classCount;
        for (let k = 0; k < classCount; k++) scores[k] += value * second.values[row + k];
      }
      let highest = Number.NEGATIVE_INFINITY;
      for (const score of scores) if (score > highest) highest = score;
      let sum = 0;
      for (let k = 0; k < classCount; k++) sum += scores[k] = Math.exp(scores[k] - highest);
      for (let k = 0; k < classCount; k++) scores[k] /= sum;
      loss -= Math.log(scores[answer] + 1e-9);
      // From here on `scores` holds how much each answer was too likely.
      scores[answer] -= 1;
      for (let k = 0; k < classCount; k++) secondBias.slopes[k] += scores[k];
      for (let j = 0; j < hiddenCount; j++) {
        const value = hidden[j];
        blame[j] = 0;
        if (value <= 0) continue;
        const row = j * classCount;
        let total = 0;
        for (let k = 0; k < classCount; k++) {
          const score = scores[k];
          total += score * second.values[row + k];
          second.slopes[row + k] += score * value;
        }
        blame[j] = total;
        firstBias.slopes[j] += total;
      }
      for (let i = 0; i < featureCount; i++) {
        const value = features[i];
        if (value === 0) continue;
        const row = i * hiddenCount;
        for (let j = 0; j < hiddenCount; j++) first.slopes[row + j] += value * blame[j];
      }
    }
    const rate = 0.00002 + 0.003 * (0.5 + 0.5 * Math.cos(progress * Math.PI));
    for (const weights of [first, firstBias, second, secondBias]) improve(weights, rate, step);
    if (step % 500 === 0) {
      console.log(`${step * batchSize} drawings, loss ${(loss / 500 / batchSize).toFixed(3)}`);
      loss = 0;
    }
  }
  return /** @type {const} */ ([
    pack(first.values, firstBias.values),
    pack(second.values, secondBias.values),
  ]);
}

/** In whole numbers, which keep the file small. @param {Float32Array} weights
 * @param {Float32Array} biases */
function pack(weights, biases) {
  const scale = weights.reduce((most, weight) => Math.max(most, Math.abs(weight)), 0) / 100;
  /** @param {number} value */
  const round = (value) => Math.round(value / scale);
  return {
    scale: Number(scale.toPrecision(5)),
    weights: Array.from(weights, round),
    biases: Array.from(biases, round),
  };
}

/** How often the right class comes first, and how often among five, in percent.
 * @param {import("../../renderer/symbol-input/handwriting/strokeNetwork.ts").StrokeNetwork} network
 * @param {Iterable<[number, readonly number[]]>} samples */
function measure(network, samples) {
  let [count, first, five] = [0, 0, 0];
  /** @type {Map<string, number>} */
  const mistakes = new Map();
  for (const [answer, input] of samples) {
    const scores = network.forward(input);
    const rank = scores.filter((score) => score > scores[answer]).length;
    count++;
    if (rank === 0) first++;
    else {
      const mistake = `${classes[answer]} > ${classes[scores.indexOf(Math.max(...scores))]}`;
      mistakes.set(mistake, (mistakes.get(mistake) ?? 0) + 1);
    }
    if (rank < 5) five++;
  }
  const worst = [...mistakes].sort((a, b) => b[1] - a[1]).slice(0, 25);
  if (process.env.SHOW_MISTAKES) console.log(worst.map((entry) => entry.join(" ")).join("\n"));
  return `${((first / count) * 100).toFixed(1)} % first, ${((five / count) * 100).toFixed(1)} % among five`;
}

/** @param {number} seed @param {number} roughness @returns {Generator<[number, readonly number[]]>} */
function* createSamples(seed, roughness) {
  const random = createRandom(seed);
  for (let i = 0; i < classCount * 20; i++) {
    const answer = i % classCount;
    yield [answer, makeInput(pick(ways[answer], random), random, roughness)];
  }
}

const description = /** @type {const} */ ({ version: 1, layers: train() });
const network = new StrokeNetwork(description, classCount);
console.log(`${classCount} classes`);
console.log(`new drawings: ${measure(network, createSamples(2_000_000, 1))}`);
console.log(`rough ones: ${measure(network, createSamples(3_000_000, 1.5))}`);
if (process.env.WITHOUT_HERSHEY) {
  /** @type {[number, readonly number[]][]} */
  const samples = [];
  const random = createRandom(4_000_000);
  for (const [name, drawing] of readHershey(hersheyFolder)) {
    const answer = classes.findIndex((names) => names.split(" ").includes(name));
    if (answer < 0) continue;
    for (let i = 0; i < 20; i++) samples.push([answer, makeInput(drawing, random, 0.7)]);
  }
  console.log(`letters of another hand: ${measure(network, samples)}`);
} else {
  const text = lzString.compressToBase64(JSON.stringify(description));
  writeFileSync(join(import.meta.dirname, "weights.txt"), text);
  writeFileSync(
    join(pageFolder, "handwrittenClasses.ts"),
    `// Written by scripts/handwriting/train.mjs together with the weights: a row for each answer of the
// network, with the LaTeX names that the drawing may mean.
export const handwrittenClasses: readonly string[] = String.raw\`
${classes.join("\n")}
\`
  .trim()
  .split("\\n");
`,
  );
  console.log(`weights: ${Math.round(text.length / 1024)} KB`);
}
