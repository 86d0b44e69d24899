import type { Point } from "../../renderer/model/records/types.ts";
import type { PlotScope } from "../../renderer/plot/worker/types.ts";
import { PlotExpressionEvaluator } from "./formula/PlotExpressionEvaluator.ts";

// Whatever may stand around points separates them, but for the parentheses of a function: sqrt(2).
const pieces = /(?:[^\s,;|()[\]{}]|(?<=\p{L})\([^()]*\))+/gu;

/** Reads lists of points as people type them: "3,5 -6,8", "(1, 1) (6, 2pi)". */
export const numberListParser = {
  runPoints: (text: string, scope: PlotScope = {}): readonly number[] =>
    (text.match(pieces) ?? []).map((piece) => evalValue(piece, scope)),

  numbersToPoints(numbers: readonly number[]): readonly Point[] {
    const points: Point[] = [];
    for (let index = 0; index + 1 < numbers.length; index += 2) {
      points.push({ x: numbers[index] as number, y: numbers[index + 1] as number });
    }
    return points;
  },
};

function evalValue(piece: string, scope: PlotScope): number {
  if (/^[\d.]+$/.test(piece)) return Number.parseFloat(piece) || 0;
  return new PlotExpressionEvaluator("none", piece, scope).evaluate() || 0;
}
