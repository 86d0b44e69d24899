// A commutative diagram comes as `tikzcd` or as `\xymatrix`. The page draws the second, so the first is read
// as that, where it says nothing that the other can't. Else it stays as it is.
import type { Replacement } from "./latexMacros.ts";

type Cell = { content: string; arrows: string };

const environment = /\s*\{tikzcd\}\s*(?:\[([^[\]]*)\])?([\s\S]{0,5000}?)\\end\s*\{tikzcd\}/y;
/** Only distances, which the page finds itself. */
const distances = /^(?:\s*(?:cramped|(?:(?:row|column) )?sep\s*=[^,]*)\s*(?:,|$))*$/;
const token =
  /\\(?:arrow|ar)(?![a-zA-Z])\s*(?<arrow>\[)|(?<row>\\\\)(?:\s*\[[^\]]{0,100}\])?|(?<column>&)|\{(?:[^{}]|\{(?:[^{}]|\{[^{}]*\})*\})*\}|\\(?!(?:begin|ar|arrow|[udlr]{1,2}ar)(?![a-zA-Z]))(?:[a-zA-Z]+|[^a-zA-Z])|[^\\{}&□]/y;
const option =
  /\s*((?:"(?:[^"{}]|\{(?:[^{}]|\{[^{}]*\})*\})*"|\{[^{}]*\}|[^[\]{},"])*)(?<end>[,\]])/y;
const label = /^"([\s\S]*)"\s*('|\{?description\}?)?$/;

const styles: Readonly<Record<string, string>> = {
  "": "",
  hook: "@{^{(}->}",
  "hook'": "@{_{(}->}",
  "two heads": "@{->>}",
  tail: "@{>->}",
  dashed: "@{-->}",
  dotted: "@{.>}",
  squiggly: "@{~>}",
  equal: "@{=}",
  equals: "@{=}",
  "no head": "@{-}",
  dash: "@{-}",
  mapsto: "@{|->}",
  "maps to": "@{|->}",
  Rightarrow: "@{=>}",
  leftrightarrow: "@{<->}",
  phantom: "@{}",
};
const shifts: Readonly<Record<string, string>> = {
  "bend left": "@/^/",
  "bend right": "@/_/",
  "shift left": "@<3pt>",
  "shift right": "@<-3pt>",
};

/** @param start behind "\begin" */
export function readCommutativeDiagram(text: string, start: number): Replacement | undefined {
  environment.lastIndex = start;
  const [, settings = "", body = ""] = environment.exec(text) ?? [];
  const end = environment.lastIndex;
  const rows = body && distances.test(settings) ? readRows(body) : undefined;
  if (!rows) return undefined;
  const written = rows.map((row) =>
    row.map(({ arrows, content }) => `{${content.trim()}}${arrows}`).join(" & "),
  );
  return { meaning: `\\xymatrix{${written.join(" \\\\\n")}}`, end };
}

function readRows(body: string): readonly (readonly Cell[])[] | undefined {
  const rows: Cell[][] = [[{ content: "", arrows: "" }]];
  const arrows: Arrow[] = [];
  token.lastIndex = 0;
  while (token.lastIndex < body.length) {
    const found = token.exec(body);
    const row = rows.at(-1) as Cell[];
    if (!found) return undefined;
    if (found.groups?.row) rows.push([{ content: "", arrows: "" }]);
    else if (found.groups?.column) row.push({ content: "", arrows: "" });
    else if (found.groups?.arrow) {
      const arrow = readArrow(body, token.lastIndex, [rows.length, row.length]);
      if (!arrow) return undefined;
      arrows.push(arrow);
      token.lastIndex = option.lastIndex;
    } else (row.at(-1) as Cell).content += found[0];
  }
  for (const { from, look, to } of arrows) {
    const cell = rows[from[0] - 1]?.[from[1] - 1];
    if (!cell) return undefined;
    const [down, right] = [to[0] - from[0], to[1] - from[1]];
    const hop = (down < 0 ? "u" : "d").repeat(Math.abs(down));
    cell.arrows += `\\ar[${hop}${(right < 0 ? "l" : "r").repeat(Math.abs(right))}]${look}`;
  }
  return arrows.length > 0 ? rows : undefined;
}

/** Row and column, from 1. */
type Place = readonly [row: number, column: number];
interface Arrow {
  readonly from: Place;
  readonly to: Place;
  /** As `\ar` has it. */
  readonly look: string;
}

/** Leaves `option` behind the bracket. */
function readArrow(body: string, start: number, cell: Place): Arrow | undefined {
  let [from, to, style, look]: [Place, Place | undefined, string, string] = [
    cell,
    undefined,
    "",
    "",
  ];
  option.lastIndex = start;
  for (let isOpen = true; isOpen; ) {
    const found = option.exec(body);
    if (!found) return undefined;
    isOpen = found.groups?.end === ",";
    const text = (found[1] as string).trim();
    const [, words, side] = label.exec(text) ?? [];
    const [, edge, row, column] = /^(from|to)=(\d{1,2})-(\d{1,2})$/.exec(text) ?? [];
    const shift = shifts[text.replace(/\s*=\s*[\d.]+\s*(?:[a-z]{2})?$/, "")];
    if (words !== undefined) look += `${side ? (side === "'" ? "_" : "|") : "^"}{${words}}`;
    else if (edge === "from") from = [Number(row), Number(column)];
    else if (edge) to = [Number(row), Number(column)];
    else if (/^[udlr]+$/.test(text)) {
      const count = (letter: string) => text.split(letter).length - 1;
      to = [cell[0] + count("d") - count("u"), cell[1] + count("r") - count("l")];
    } else if (shift) look += shift;
    else if (text && !style && Object.hasOwn(styles, text)) style = text;
    else if (text) return undefined;
  }
  return to && { from, to, look: `${styles[style]}${look}` };
}
