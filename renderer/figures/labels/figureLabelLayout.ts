import { geometry } from "../../model/geometry/geometry.ts";
import type { PageSettings, Point } from "../../model/records/types.ts";
import { mergePageSettings } from "../../model/styles/mergePageSettings.ts";
import type { FigureGeometry, FigureShape, ScientificFigureData } from "../types.ts";
import { type LabelLayoutInput, type Leader, placeFigureLabels } from "./placeFigureLabels.ts";

export interface FigureLabelLayout {
  /** Of the labels that were moved, by identity. */
  readonly shifts: ReadonlyMap<string, Point>;
  /** From the top left corner of the figure's box, so they move with it. */
  readonly leaders: readonly Leader[];
  /** The labels that it was made for. */
  readonly inputs: readonly LabelLayoutInput[];
  /** Another one for every layout of the page. */
  readonly version: number;
}

// Labels are measured on the page, so their layout comes after the first drawing. It is kept under
// everything that it depends on: a figure that changed has a new key, and stands without shifts and
// leaders until it is measured again.

const maxLayouts = 512;
const layouts = new Map<string, FigureLabelLayout>();
const listeners = new Map<string, Set<() => void>>();
const keys = new WeakMap<ScientificFigureData, { readonly fonts: string; readonly key: string }>();
let lastVersion = 0;

export function figureLayoutKey(shape: FigureShape, pageSettings?: PageSettings): string {
  const { fontName, fontSize, mathFontName, mathFontSize, subMathFontName } =
    mergePageSettings(pageSettings);
  const thickness = shape.style?.thickness;
  const fonts = JSON.stringify([
    fontName,
    mathFontName,
    subMathFontName,
    fontSize,
    mathFontSize,
    thickness,
  ]);
  const known = keys.get(shape.data);
  if (known?.fonts === fonts) return known.key;
  const { p1, p2, ...data } = shape.data;
  const { height, width } = geometry.rectWidthHeight({ p1, p2 });
  // Rounded, since the last digits differ wherever the box stands
  const size = [width, height].map(geometry.round4);
  const key = JSON.stringify([data, ...size, fonts]);
  keys.set(shape.data, { fonts, key });
  return key;
}

export const getFigureLabelLayout = (key: string): FigureLabelLayout | undefined =>
  layouts.get(key);

/** Calls back whenever a layout is stored under the key; gives the way to end that. */
export function subscribeFigureLabelLayout(key: string, onLayout: () => void): () => void {
  const callbacks = listeners.get(key) ?? new Set();
  listeners.set(key, callbacks.add(onLayout));
  return () => {
    callbacks.delete(onLayout);
    if (callbacks.size === 0 && listeners.get(key) === callbacks) listeners.delete(key);
  };
}

/**
 * Lays out the labels of a figure, whose geometry is given without layout. False when they have the
 * sizes of the last time, and all stays as it is.
 */
export function computeFigureLabelLayout(
  key: string,
  inputs: readonly LabelLayoutInput[],
  figure: FigureGeometry,
  isAutomatic: boolean,
  corner: Point,
): boolean {
  const before = layouts.get(key)?.inputs;
  if (before?.length === inputs.length && inputs.every((input, i) => hasSize(input, before[i]))) {
    return false;
  }
  const { leaders, shifts } = placeFigureLabels(inputs, figure, isAutomatic);
  lastVersion += 1;
  layouts.set(key, {
    shifts,
    leaders: leaders.map((leader) => leader.map((point) => geometry.substractPoint(point, corner))),
    inputs,
    version: lastVersion,
  });
  const [oldest] = layouts.keys();
  if (layouts.size > maxLayouts && oldest !== undefined) layouts.delete(oldest);
  for (const notify of [...(listeners.get(key) ?? [])]) notify();
  return true;
}

/** Measuring again may differ by less than a pixel, and each layout has the page measure again. */
const hasSize = ({ bounds, id }: LabelLayoutInput, other: LabelLayoutInput | undefined): boolean =>
  id === other?.id &&
  Math.abs(bounds.width - other.bounds.width) < 1 &&
  Math.abs(bounds.height - other.bounds.height) < 1;
