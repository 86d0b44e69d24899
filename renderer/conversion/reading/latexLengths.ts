// Widths as LaTeX has them, such as "1.5em".
import { blanksPerEm } from "../../math-composites/long-division/longDivisionLines.ts";

/** In points, at LaTeX's usual size of letters. */
const units: Readonly<Record<string, number>> = {
  pt: 1,
  em: 10,
  ex: 4.3,
  mu: 10 / 18,
  mm: 2.845,
  cm: 28.45,
  in: 72.27,
};

/** Behind a command such as "\hskip", with how far it may stretch. */
export const glue =
  /\s*=?\s*\+?\s*(-?[.\d]+\s*[a-z]{2})(?:\s*(?:plus|minus)\s*[-.\d]+\s*[a-z]{2,5}){0,2}/y;

/** In points; nothing for a width that depends on the page. */
export function toPoints(width: string): number | undefined {
  const [, value, unit = ""] = /^\s*([-+.\d]+)\s*([a-z]{2})\s*$/.exec(width) ?? [];
  const points = Number(value) * (units[unit] ?? Number.NaN);
  return Number.isFinite(points) ? points : undefined;
}

/** Room as wide as so many blanks; none where the text moves back. */
export function toBlanks(width: string): string {
  const points = toPoints(width);
  if (points === undefined) return " ";
  const count = Math.round((points / (units.em as number)) * blanksPerEm);
  return " ".repeat(Math.min(Math.max(0, count), 100));
}
