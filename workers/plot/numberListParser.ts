import type { Point } from "../../renderer/model/records/types.ts";
import type { PlotScope } from "../../renderer/plot/worker/types.ts";
import { PlotExpressionEvaluator } from "./formula/PlotExpressionEvaluator.ts";

// Whatever may stand around points separates them, but for the parentheses of a function: sqrt(2).
const pieces = /(?:[^\s,;|()[\]{}]|(?<=\p{L})\([^()]*\))+/gu;

/** Reads lists of points as people type them: "3,5 -6,8", "(1, 1) (6, 2pi)", "(0,5 | 2) (1,5 | 4)". */
export const numberListParser = {
  runPoints(typed: string, scope: PlotScope = {}, dimension = 2): readonly number[] {
    const text = typed.replaceAll("{,}", ".");
    const list = hasDecimalCommas(text, dimension) ? writeDecimals(text) : text;
    return listPieces(list).map((piece) => evalValue(piece, scope));
  },

  numbersToPoints(numbers: readonly number[]): readonly Point[] {
    const points: Point[] = [];
    for (let index = 0; index + 1 < numbers.length; index += 2) {
      points.push({ x: numbers[index] as number, y: numbers[index + 1] as number });
    }
    return points;
  },
};

const writeDecimals = (text: string): string => text.replace(/(?<=\d),(?=\d)/g, ".");

const listPieces = (text: string): readonly string[] => text.match(pieces) ?? [];

/** Where another sign stands between coordinates: "30;4,5 60;8,1", but not "1,2; 3,4; 5,6". Brackets
 * around points show what stands between their coordinates. */
function hasDecimalCommas(text: string, dimension: number): boolean {
  if (!/[;|]/.test(text) || /\d,\d+,\d/.test(text)) return false;
  const points = text.match(brackets);
  if (points) return points.some((point) => /[;|]/.test(point));
  const counts = text.split(";").map((part) => listPieces(part).length);
  if (counts.every((count) => count === 0 || count === dimension)) return false;
  // In "1,2 3,4; 5,6", decimals would leave a number over.
  const areWhole = (count: number) => count % dimension === 0;
  return areWhole(listPieces(writeDecimals(text)).length) || !counts.every(areWhole);
}

// But for those of a function
const brackets = /(?<!\p{L})[([{][^()[\]{}]*[)\]}]/gu;

function evalValue(piece: string, scope: PlotScope): number {
  if (/^[\d.]+$/.test(piece)) return Number.parseFloat(piece) || 0;
  return new PlotExpressionEvaluator("none", piece, scope).evaluate() || 0;
}
