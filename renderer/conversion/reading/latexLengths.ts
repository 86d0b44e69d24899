// Widths as LaTeX has them, such as "1.5em".
import { blanksPerEm } from "../../math-composites/long-division/longDivisionLines.ts";
import type { NamedMacro } from "./latexMacros.ts";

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

/** Lengths of the text's own that it sets once. Others change on the way, and drawings declare them. */
export function findLengths(text: string): readonly NamedMacro[] {
  const own = new Set(
    Array.from(text.matchAll(/\\newlength\s*\{?\s*\\([a-zA-Z]+)/g), ([, name]) => name),
  );
  const changes = [
    ...text.matchAll(
      /\\(?:(set)|[a-z]+)(?:length|towidth|toheight)\s*\{?\s*\\([a-zA-Z]+)\s*\}?\s*\{([^{}]*)\}/g,
    ),
  ].filter(([, , name]) => own.has(name));
  const counts = new Map<string | undefined, number>();
  for (const [, , name] of changes) counts.set(name, (counts.get(name) ?? 0) + 1);
  return changes.flatMap(([, isSet, name = "", meaning = ""]) =>
    isSet && counts.get(name) === 1 ? [[name, { meaning, isLength: true }] as const] : [],
  );
}
