// LaTeX that an import kept stands around and between text of the document, which people change: a
// brace or an environment may have lost its other half, or stand across a list. LaTeX stops there.
import type { Block } from "../../model/records/types.ts";
import { keptSource } from "../keptSource.ts";

/** In front of a kept half, while the text is being written. No text has such signs. */
const half = "\ufdd0";
/** On both sides of a kept source. */
const edge = "\ufdd1";

const signs = new RegExp(
  [
    edge,
    String.raw`\\(?:verb|lstinline)\*?(?<mark>[^a-zA-Z*\s{[])[^\n]{0,1000}?\k<mark>`,
    String.raw`${half}?\\(?<side>begin|end)\s*\{(?<name>[^{}]*)\}`,
    `${half}?(?<brace>[{}])`,
    String.raw`\\[\s\S]`,
    "%[^\\n]*",
  ].join("|"),
  "g",
);

/** What stands in them has no halves. */
const codes = new Set(["verbatim", "Verbatim", "lstlisting", "minted", "alltt", "comment"]);

interface Opening {
  readonly name: string;
  readonly isKept: boolean;
  readonly index: number;
}

export const tornLatex = {
  markHalf: (source: string): string =>
    /^(?:\{$|\}|\\(?:begin|end)\{)/.test(source) ? half + source : source,

  markSource: (source: string): string => edge + source + edge,

  /** Without the marks. What can't be set is written as text. */
  mend(marked: string): string {
    let [output, next] = ["", 0];
    for (const { from, to } of findTorn(marked)) {
      if (from < next) continue;
      output += marked.slice(next, from) + show(marked.slice(from, to));
      next = to;
    }
    return (output + marked.slice(next)).replace(/[\ufdd0\ufdd1]/g, "");
  },
};

/** The kept braces of a line that have lost the command before them. They are signs, as the page shows
 * them. */
export function findLooseBraces(blocks: readonly Block[]): ReadonlySet<Block> {
  const loose = new Set<Block>();
  const open: { readonly block: Block; readonly isLoose: boolean }[] = [];
  for (const [index, block] of blocks.entries()) {
    if (block.type !== "unknown-command") continue;
    if (block.text === "{") {
      const before = blocks[index - 1];
      const isArgument =
        before?.type === "unknown-command" && before.text !== "{" && !loose.has(before);
      open.push({ block, isLoose: !isArgument });
    } else if (block.text.startsWith("}")) {
      const opening = open.pop();
      if (opening?.isLoose) loose.add(opening.block).add(block);
    }
  }
  return loose;
}

function show(marked: string): string {
  const source = marked.replace(/[\ufdd0\ufdd1]/g, "");
  return source.length > 1 ? keptSource.write(source) : "";
}

interface Range {
  readonly from: number;
  readonly to: number;
}

/** The kept halves without the other one, or across others; of a kept source all of it. */
function findTorn(marked: string): readonly Range[] {
  const torn = new Set<number>();
  const ends = new Map<number, number>();
  const open: Opening[] = [];
  /** An end without any beginning isn't looked for among them all. */
  const opened = new Set<string>();
  /** Where the kept source begins that is being read. */
  let sourceStart: number | undefined;
  const withoutEnd = new Set<string>();
  const pairs: (readonly [number, number])[] = [];
  const pattern = new RegExp(signs);
  for (let found = pattern.exec(marked); found; found = pattern.exec(marked)) {
    const { 0: sign, groups = {}, index } = found;
    const { brace, side } = groups;
    if (sign === edge) {
      if (sourceStart !== undefined) ends.set(sourceStart, index + 1);
      sourceStart = sourceStart === undefined ? index : undefined;
    }
    if (!brace && !side) continue;
    const isKept = sourceStart !== undefined || sign.startsWith(half);
    const name = groups.name?.trim() ?? "{";
    const from = sourceStart ?? index;
    if (sign.startsWith(half)) ends.set(index, index + sign.length);
    if (side === "begin" && codes.has(name) && !withoutEnd.has(name)) {
      const end = marked.indexOf(`\\end{${name}}`, pattern.lastIndex);
      if (end < 0) withoutEnd.add(name);
      else {
        pattern.lastIndex = end + `\\end{${name}}`.length;
        continue;
      }
    }
    // A text has one document
    if (name === "document") torn.add(from);
    else if (side === "begin" || brace === "{") {
      open.push({ index: from, isKept, name });
      opened.add(name);
    } else if (!opened.has(name)) torn.add(from);
    else {
      const place = open.findLastIndex((one) => one.name === name && one.isKept === isKept);
      const inner = open.slice(place + 1);
      if (place < 0) torn.add(from);
      else if (inner.every((one) => one.isKept)) {
        for (const one of inner) torn.add(one.index);
        pairs.push([open[place]?.index ?? from, from]);
        open.length = place;
      } else {
        torn.add(from).add(open[place]?.index ?? from);
        open.splice(place, 1);
      }
    }
  }
  for (const { index } of open) torn.add(index);
  // A source that is torn takes the other halves of all that it holds along
  for (let known = -1; known < torn.size; ) {
    known = torn.size;
    for (const pair of pairs)
      if (pair.some((index) => torn.has(index))) torn.add(pair[0]).add(pair[1]);
  }
  return [...torn]
    .sort((a, b) => a - b)
    .flatMap((from) => {
      const to = ends.get(from);
      return to === undefined ? [] : [{ from, to }];
    });
}
