import lzString from "lz-string";
import { staticAssets } from "../../model/environment/staticAssets.ts";
import { handwrittenClasses } from "./handwrittenClasses.ts";
import { type NetworkDescription, StrokeNetwork } from "./strokeNetwork.ts";
import { strokePreprocessing } from "./strokePreprocessing.ts";
import type { HandwritingStrokes, Stroke } from "./types.ts";

export interface HandwritingCandidate {
  readonly probability: number;
  readonly latex: string;
}

/** The names that each answer of the network stands for: ∑ and Σ are one drawing. */
const namesByClass = handwrittenClasses.map((names) => names.split(" "));

let network: StrokeNetwork | undefined;
let loading: Promise<void> | undefined;

/** Tells which symbols a drawing resembles. Its weights come when drawing is first asked for. */
export const handwrittenSymbolRecognizer = {
  /** Fails when the weights are missing; the next call tries again. */
  load(): Promise<void> {
    loading ??= fetchWeights().catch((error) => {
      loading = undefined;
      throw error;
    });
    return loading;
  },

  /** All that it knows, best first; nothing before the weights are there. */
  recognize(strokes: HandwritingStrokes): readonly HandwritingCandidate[] {
    if (!network || strokes.length === 0) return [];
    return network
      .forward(prepare(strokes))
      .map((probability, index) => ({ probability, names: namesByClass[index] ?? [] }))
      .sort((a, b) => b.probability - a.probability)
      .flatMap(({ names, probability }) => names.map((latex) => ({ probability, latex })));
  },

  getAllSupportSymbols: (): readonly string[] => namesByClass.flat(),
};

async function fetchWeights(): Promise<void> {
  const response = await fetch(staticAssets.resolveStaticAssetPath("/dynamic-resources/data1"));
  const text = response.ok ? lzString.decompressFromBase64(await response.text()) : "";
  if (!text) throw new Error("The weights of the handwriting recogniser are missing.");
  network = new StrokeNetwork(JSON.parse(text) as NetworkDescription, namesByClass.length);
}

function prepare(strokes: HandwritingStrokes): readonly number[] {
  const { connectStrokes, flatStrokesToArray, scaleAndSlide, spaceEvenlyStrokes } =
    strokePreprocessing;
  const connected = connectStrokes(strokes.map(widenDot));
  return flatStrokesToArray(spaceEvenlyStrokes(scaleAndSlide(connected)));
}

/** A single point counts as no stroke, and ∴ is three of them. */
function widenDot(stroke: Stroke): Stroke {
  const [point] = stroke;
  if (!point || stroke.length > 1) return stroke;
  return [point, { x: point.x + 1, y: point.y, time: point.time + 1 }];
}
