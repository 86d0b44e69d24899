// The small neural network that reads a drawing. Its first layer turns the 160 numbers into a
// picture of where lines run in which direction: people draw the parts of a symbol in any order and
// either way, and the picture is the same. Two layers of weights follow.

/** One layer as the file has it: whole numbers, and what one of them is worth. */
interface WeightLayer {
  readonly scale: number;
  /** By input; each is a character whose code lies 200 above it. */
  readonly weights: string;
  readonly biases: readonly number[];
}

/** The weights file, once it is unpacked. */
export interface NetworkDescription {
  readonly version: 1;
  readonly layers: readonly [WeightLayer, WeightLayer];
}

const strokeLength = 40;
/** Cells along a side, and directions of a line. */
const cells = 10;
const directions = 4;
/** Where strokes begin and end tells an open curve from a closed one. */
const endCells = 6;
const endOffset = cells * cells * directions;
/** @public The training reads it. */
export const featureCount = endOffset + endCells * endCells;

export class StrokeNetwork {
  private readonly layers: readonly { readonly weights: Float32Array; readonly biases: number[] }[];

  /** Throws when the description doesn't fit a network with that many answers. */
  constructor(description: NetworkDescription, classCount: number) {
    const { layers, version } = description;
    const hiddenCount = layers[0].biases.length;
    const isFit =
      version === 1 &&
      layers[0].weights.length === featureCount * hiddenCount &&
      layers[1].weights.length === hiddenCount * classCount &&
      layers[1].biases.length === classCount;
    if (!isFit) throw new Error("The handwriting weights belong to another network.");
    this.layers = layers.map(({ biases, scale, weights }) => ({
      weights: Float32Array.from(weights, (char) => (char.charCodeAt(0) - 200) * scale),
      biases: biases.map((bias) => bias * scale),
    }));
  }

  /** The probability of each class. */
  forward(input: readonly number[]): readonly number[] {
    let values: ArrayLike<number> = drawFeatures(input);
    this.layers.forEach(({ biases, weights }, depth) => {
      const sums = Float64Array.from(biases);
      for (let i = 0; i < values.length; i++) {
        const value = values[i] as number;
        if (value <= 0) continue; // what a hidden cell says below zero counts as nothing
        const row = i * sums.length;
        for (let j = 0; j < sums.length; j++) {
          sums[j] = (sums[j] as number) + value * (weights[row + j] as number);
        }
      }
      values = depth === 0 ? sums : toProbabilities(sums);
    });
    return Array.from(values);
  }
}

function toProbabilities(scores: Float64Array): Float64Array {
  const highest = scores.reduce((a, b) => Math.max(a, b));
  const powers = scores.map((score) => Math.exp(score - highest));
  const sum = powers.reduce((a, b) => a + b);
  return powers.map((power) => power / sum);
}

/**
 * The picture that the weights see. Points are where `strokePreprocessing` has put them.
 * @public The training draws the same.
 */
export function drawFeatures(input: readonly number[]): Float32Array {
  const picture = new Float32Array(featureCount);
  for (let start = 0; start < input.length; start += strokeLength) {
    const end = start + strokeLength;
    if (isEmpty(input, start, end)) continue;
    for (let i = start; i + 3 < end; i += 2) {
      drawLine(picture, at(input, i), at(input, i + 1), at(input, i + 2), at(input, i + 3));
    }
    spread(picture, endOffset, endCells, 1, 0, at(input, start), at(input, start + 1), 0.6);
    spread(picture, endOffset, endCells, 1, 0, at(input, end - 2), at(input, end - 1), 0.6);
  }
  // A line drawn twice is still one line.
  return picture.map((value) => Math.min(1.2, Math.sqrt(value)));
}

const at = (values: ArrayLike<number>, index: number): number => values[index] as number;

function isEmpty(input: readonly number[], start: number, end: number): boolean {
  for (let i = start; i < end; i++) if (input[i] !== 0) return false;
  return true;
}

function drawLine(picture: Float32Array, x0: number, y0: number, x1: number, y1: number): void {
  const length = Math.hypot(x1 - x0, y1 - y0);
  if (length === 0) return;
  const turn = (Math.atan2(y1 - y0, x1 - x0) / Math.PI) * directions;
  const angle = (turn + 2 * directions) % directions;
  const direction = Math.floor(angle) % directions;
  const next = (direction + 1) % directions;
  const share = angle - Math.floor(angle);
  const steps = Math.ceil(length * cells * 2);
  const weight = (length * cells) / steps;
  for (let step = 0; step < steps; step++) {
    const part = (step + 0.5) / steps;
    const x = x0 + (x1 - x0) * part;
    const y = y0 + (y1 - y0) * part;
    spread(picture, 0, cells, directions, direction, x, y, weight * (1 - share));
    spread(picture, 0, cells, directions, next, x, y, weight * share);
  }
}

/** Puts a weight into the four cells around a place, most into the nearest. */
function spread(
  picture: Float32Array,
  offset: number,
  side: number,
  layers: number,
  layer: number,
  x: number,
  y: number,
  weight: number,
): void {
  const column = Math.max(0, Math.min((x + 0.5) * (side - 1), side - 1.001));
  const row = Math.max(0, Math.min((y + 0.5) * (side - 1), side - 1.001));
  const left = Math.floor(column);
  const top = Math.floor(row);
  const right = column - left;
  const bottom = row - top;
  const cell = offset + (top * side + left) * layers + layer;
  picture[cell] = at(picture, cell) + weight * (1 - right) * (1 - bottom);
  picture[cell + layers] = at(picture, cell + layers) + weight * right * (1 - bottom);
  const below = cell + side * layers;
  picture[below] = at(picture, below) + weight * (1 - right) * bottom;
  picture[below + layers] = at(picture, below + layers) + weight * right * bottom;
}
