// node scripts/handwriting/train.mjs [MINUTES]     (on Debian)
// Trains the network of the Drawing tab on distorted drawings, tells how well it reads new ones, and
// writes its weights beside this file and the names of its classes into the page. Both are committed,
// since the training takes minutes; it is run again when drawings.mjs has changed.
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import lzString from "lz-string";
import { runnerImport } from "vite";
import { createRandom, distort } from "./distort.mjs";
import { drawings } from "./drawings.mjs";
import { readHershey } from "./hershey.mjs";
import { trainNetwork } from "./trainNetwork.mjs";

/** @import { Drawing } from "./penStrokes.mjs" */
/** @import { StrokeNetwork as Network } from "../../renderer/symbol-input/handwriting/strokeNetwork.ts" */

const [minutes = "12"] = process.argv.slice(2);
const weightsPath = join(import.meta.dirname, "weights.txt");
const pageFolder = join(import.meta.dirname, "../../renderer/symbol-input/handwriting");
/** @template T @param {string} name @returns {Promise<T>} */
const load = async (name) =>
  (await runnerImport(join(pageFolder, name), { logLevel: "error" })).module;
/** @type {typeof import("../../renderer/symbol-input/handwriting/strokePreprocessing.ts")} */
const { strokePreprocessing } = await load("strokePreprocessing.ts");
/** @type {typeof import("../../renderer/symbol-input/handwriting/strokeNetwork.ts")} */
const { drawFeatures, featureCount, StrokeNetwork } = await load("strokeNetwork.ts");
/** @type {typeof import("../../renderer/symbol-input/handwriting/handwrittenClasses.ts")} */
const { handwrittenClasses } = await load("handwrittenClasses.ts");

// Without them the network can be measured on letters of a hand that it has never seen.
const isTrial = Boolean(process.env.WITHOUT_HERSHEY);
const hershey = readHershey();
for (const [name, drawing] of isTrial ? [] : hershey) {
  const names = [...drawings.keys()].find((key) => key.split(" ").includes(name));
  const ways = names && drawings.get(names);
  if (ways) ways.push(drawing);
  else if (name.startsWith("\\mathcal")) drawings.set(name, [drawing]);
}
const classes = [...drawings.keys()];
const ways = [...drawings.values()];
const classCount = classes.length;

/** @param {Drawing} drawing @param {() => number} random
 * @param {number} roughness */
function makeInput(drawing, random, roughness) {
  const { connectStrokes, flatStrokesToArray, scaleAndSlide, spaceEvenlyStrokes } =
    strokePreprocessing;
  const strokes = connectStrokes(distort(drawing, random, roughness));
  return flatStrokesToArray(spaceEvenlyStrokes(scaleAndSlide(strokes)));
}

/** @param {number} answer @param {() => number} random */
function pickWay(answer, random) {
  const drawings = ways[answer] ?? [];
  return /** @type {Drawing} */ (drawings[Math.floor(random() * drawings.length)]);
}

/** How often the right class comes first, and how often among five, in percent.
 * @param {Network} network
 * @param {Iterable<[number, readonly number[]]>} samples */
function measure(network, samples) {
  let [count, first, five] = [0, 0, 0];
  /** @type {Map<string, number>} */
  const mistakes = new Map();
  for (const [answer, input] of samples) {
    const scores = network.forward(input);
    const own = scores[answer] ?? 0;
    const rank = scores.filter((score) => score > own).length;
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
    yield [answer, makeInput(pickWay(answer, random), random, roughness)];
  }
}

/** Greek letters stand first and script ones last, by how often they are looked for: where two symbols
 * look alike, the network learns to name the likelier one first. @param {() => number} random */
function createSample(random) {
  const answer = Math.floor(random() ** 1.3 * classCount);
  const input = makeInput(pickWay(answer, random), random, 0.6 + random() * 0.9);
  return { answer, features: drawFeatures(input) };
}

/** Of the last training, as long as it was for the same classes. */
function readKnownLayers() {
  const isSame = !isTrial && handwrittenClasses.join() === classes.join();
  const text = isSame ? readFileSync(weightsPath, "utf8") : "";
  return text ? JSON.parse(lzString.decompressFromBase64(text)).layers : undefined;
}

const layers = trainNetwork({
  classCount,
  createSample,
  featureCount,
  known: readKnownLayers(),
  minutes: Number(minutes),
});
const description = /** @type {const} */ ({ version: 1, layers });
const network = new StrokeNetwork(description, classCount);
console.log(`${classCount} classes`);
console.log(`new drawings: ${measure(network, createSamples(2_000_000, 1))}`);
console.log(`rough ones: ${measure(network, createSamples(3_000_000, 1.5))}`);
if (isTrial) {
  /** @type {[number, readonly number[]][]} */
  const samples = [];
  const random = createRandom(4_000_000);
  for (const [name, drawing] of hershey) {
    const answer = classes.findIndex((names) => names.split(" ").includes(name));
    if (answer < 0) continue;
    for (let i = 0; i < 20; i++) samples.push([answer, makeInput(drawing, random, 0.7)]);
  }
  console.log(`letters of another hand: ${measure(network, samples)}`);
} else {
  const text = lzString.compressToBase64(JSON.stringify(description));
  writeFileSync(weightsPath, text);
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
