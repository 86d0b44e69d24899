// A commutative diagram comes as `tikzcd` or as `\xymatrix`. The page draws the second, so the first is read
// as that, where it says nothing that the other can't. Else it stays as it is.
import type { Replacement } from "./latexMacros.ts";

/**
 * The arrows are kept apart from the content, so that they can be written behind its closing brace
 * even where the source has them before or amid the words.
 */
type Cell = { content: string; arrows: string };

/**
 * Sticky, so it matches only where lastIndex is set. The body runs to the nearest \end{tikzcd};
 * one of more than 5000 characters doesn't match, and the diagram stays LaTeX.
 */
const environment = /\s*\{tikzcd\}\s*(?:\[([^[\]]*)\])?([\s\S]{0,5000}?)\\end\s*\{tikzcd\}/y;
/** Only distances, which the page finds itself. */
const distances = /^(?:\s*(?:cramped|(?:(?:row|column) )?sep\s*=[^,]*)\s*(?:,|$))*$/;
/**
 * One step through the body: an arrow with its opening bracket, a row end, a column sign, a group
 * in braces, a command or a plain character. The row end comes before the commands, which would
 * take "\\" as content. "&" in braces or as "\&" starts no column. What fits nothing, such as
 * "\ar" without a bracket or "\begin" outside braces, gives the whole diagram up.
 */
const token =
  /\\(?:ar(?:row)?(?![a-zA-Z])\s*(?=\[)|(?<way>[ud][lr]?|[lr])ar(?![a-zA-Z])(?!\s*\{)\s*)(?<options>\[?)|(?<row>\\\\)(?:\s*\[[^\]]{0,100}\])?|(?<column>&)|\{(?:[^{}]|\{(?:[^{}]|\{[^{}]*\})*\})*\}|\\(?!(?:begin|ar|arrow|[udlr]{1,2}ar)(?![a-zA-Z]))(?:[a-zA-Z]+|[^a-zA-Z])|[^\\{}&□]/y;
/**
 * Commas and brackets in quotes or braces don't end an option, so "f(a,b)" stays one label.
 */
const option =
  /\s*((?:"(?:[^"{}]|\{(?:[^{}]|\{[^{}]*\})*\})*"|\{[^{}]*\}|[^[\]{},"])*)(?<end>[,\]])/y;
const label = /^"([\s\S]*)"\s*('?)\s*\{?([^"{}]*)\}?$/;
/** Along the arrow, which the page finds itself, too. */
const labelPlace =
  /^(?:(?:very )?near (?:start|end)|at (?:start|end)|midway|sloped|(?:pos|(?:inner|outer) sep)\s*=.*)?$/;
/**
 * From the middle on: "near end" and "pos=0.75" match, "pos=0.25" doesn't.
 */
const atEnd = /end$|^pos\s*=\s*(?:0?\.[5-9]|1)/;
const inMiddle = /^(?:phantom|description|anchor\s*=\s*center)$/;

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
  "draw=none": "@{}",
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
  // Braces hold each content together: A \ar[r, "f"] & B becomes {A}\ar[r]^{f} & {B}.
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
    else if (found.groups?.options !== undefined) {
      const { options, way } = found.groups;
      // The current row and cell are already in the lists, so the lengths are their numbers,
      // counted from 1.
      const place: Place = [rows.length, row.length];
      const to = way ? walk(place, way) : undefined;
      // Both patterns walk the same body. The options begin where the token ended, and the token
      // goes on where they end; without a bracket the position stays the same.
      option.lastIndex = token.lastIndex;
      const arrow = options ? readArrow(body, place, to) : to && { from: place, to, look: "" };
      if (!arrow) return undefined;
      arrows.push(arrow);
      token.lastIndex = option.lastIndex;
    } else (row.at(-1) as Cell).content += found[0];
  }
  // Arrows are written only when the whole body is read, because "from=2-1" may name a cell that
  // comes later.
  for (const { from, look, to } of arrows) {
    const cell = rows[from[0] - 1]?.[from[1] - 1];
    if (!cell) return undefined;
    const [down, right] = [to[0] - from[0], to[1] - from[1]];
    // From 1-2 to 2-1 the steps are 1 and -1, which gives "dl". A step of 0 adds no letter.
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

/**
 * Each letter is one step: "drr" from 1-1 leads to 2-3.
 */
function walk([row, column]: Place, way: string): Place {
  const count = (letter: string) => way.split(letter).length - 1;
  return [row + count("d") - count("u"), column + count("r") - count("l")];
}

/** Between brackets, where `option` stands, and which it leaves behind it. */
function readArrow(body: string, cell: Place, target: Place | undefined): Arrow | undefined {
  // A target from a command such as "\rar" is only a start, which an option can replace.
  let [from, to, style, look] = [cell, target, "", ""];
  const labels: Label[] = [];
  /** For all labels. */
  const places: string[] = [];
  for (let isOpen = true; isOpen; ) {
    const found = option.exec(body);
    if (!found) return undefined;
    isOpen = found.groups?.end === ",";
    const text = (found[1] as string).trim();
    const words = readLabel(text);
    const [, edge, row, column] = /^(from|to)=(\d{1,2})-(\d{1,2})$/.exec(text) ?? [];
    // The amount is cut off for the lookup: "bend left=30" finds "bend left" and gets its fixed
    // look.
    const shift = shifts[text.replace(/\s*=\s*[\d.]+\s*(?:[a-z]{2})?$/, "")];
    if (words) labels.push(words);
    else if (edge === "from") from = [Number(row), Number(column)];
    else if (edge) to = [Number(row), Number(column)];
    else if (/^[udlr]+$/.test(text)) to = walk(cell, text);
    else if (shift) look += shift;
    else if (text && !style && Object.hasOwn(styles, text)) style = text;
    else if (text === "swap" || labelPlace.test(text)) places.push(text);
    else return undefined;
  }
  // As a place, it puts the labels in the middle of the arrow and lets isCornerAtEnd recognize a
  // corner.
  if (style === "phantom") places.push(style);
  const placed = labels.map((each) => ({ ...each, places: [...places, ...each.places] }));
  const marks = placed.map(getMark);
  // The page has one label at each side.
  if (!to || new Set(marks).size < marks.length) return undefined;
  look += placed.map(({ words }, index) => `${marks[index]}{${words}}`).join("");
  const arrow = { from, to, look: `${styles[style]}${look}` };
  // Turning the arrow round writes it into the cell where it ended, with the same look.
  return placed.some(isCornerAtEnd) ? { ...arrow, from: to, to: from } : arrow;
}

interface Label {
  readonly words: string;
  readonly places: readonly string[];
}

/** Nothing where an option isn't a label, or says more than where it stands. */
function readLabel(text: string): Label | undefined {
  const [, words, prime, options = ""] = label.exec(text) ?? [];
  const places = options.split(",").map((place) => place.trim());
  const isKnown = places.every(
    (place) => place === "swap" || inMiddle.test(place) || labelPlace.test(place),
  );
  // An unknown option gives up the whole diagram, since no later branch of readArrow takes a text
  // in quotes.
  if (words === undefined || !isKnown) return undefined;
  return { words, places: prime ? ["swap", ...places] : places };
}

function getMark({ places }: Label): string {
  if (places.some((place) => inMiddle.test(place))) return "|";
  // Two swaps cancel out: a prime together with "swap" for the whole arrow gives "^" again.
  return places.filter((place) => place === "swap").length % 2 === 1 ? "_" : "^";
}

/** The mark of a pushout. Here it stands where its arrow starts, as that of a pullback does. */
const isCornerAtEnd = ({ places, words }: Label): boolean =>
  /^\\[lu][lr]corner$/.test(words) &&
  places.includes("phantom") &&
  places.some((place) => atEnd.test(place));
