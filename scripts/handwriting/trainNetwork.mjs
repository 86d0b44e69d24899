// @ts-nocheck Numbers by the million, taken by index: the compiler would have each of them checked.
// Learning by small steps down the slope of the error (Adam), for two layers of weights.
import { createRandom } from "./distort.mjs";

const hiddenCount = 192;
const batchSize = 64;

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

/**
 * A network that tells the classes apart, after as many samples as fit into the time. It goes on from
 * the layers of an earlier training, if there are any.
 * @param {{ classCount: number, featureCount: number, minutes: number, known?: readonly object[],
 *   createSample: (random: () => number) => { answer: number, features: Float32Array } }} task
 */
export function trainNetwork({ classCount, createSample, featureCount, known, minutes }) {
  const random = createRandom(1);
  const first = createWeights(featureCount * hiddenCount, 0.1, random);
  const firstBias = createWeights(hiddenCount, 0, random);
  const second = createWeights(hiddenCount * classCount, 0.1, random);
  const secondBias = createWeights(classCount, 0, random);
  if (known) {
    unpack(known[0], first, firstBias);
    unpack(known[1], second, secondBias);
  }
  const firstRate = known ? 0.001 : 0.003;
  const hidden = new Float32Array(hiddenCount);
  const blame = new Float32Array(hiddenCount);
  const scores = new Float32Array(classCount);
  const start = Date.now();
  const duration = minutes * 60_000;
  let loss = 0;
  for (let step = 1; ; step++) {
    const progress = (Date.now() - start) / duration;
    if (progress >= 1) break;
    for (let sample = 0; sample < batchSize; sample++) {
      const { answer, features } = createSample(random);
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
    const rate = 0.00002 + firstRate * (0.5 + 0.5 * Math.cos(progress * Math.PI));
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

/** Weights as characters, which keep the file small and are quickly read. @param {Float32Array} weights
 * @param {Float32Array} biases */
function pack(weights, biases) {
  const scale = weights.reduce((most, weight) => Math.max(most, Math.abs(weight)), 0) / 100;
  /** @param {number} value */
  const round = (value) => Math.round(value / scale);
  return {
    scale: Number(scale.toPrecision(5)),
    weights: Array.from(weights, (value) => String.fromCharCode(200 + round(value))).join(""),
    biases: Array.from(biases, round),
  };
}

function unpack({ biases, scale, weights }, { values }, bias) {
  values.set(Array.from(weights, (char) => (char.charCodeAt(0) - 200) * scale));
  bias.values.set(biases.map((value) => value * scale));
}
