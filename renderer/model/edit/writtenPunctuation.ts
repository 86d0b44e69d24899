import { blockUtils } from "../records/blockUtils.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { LineModel } from "../records/types.ts";
import { joinBlocks } from "./blockJoining.ts";

// Quotes and dashes that people type as LaTeX has them become the signs that it prints. In addresses,
// names of files, commands and formulas the same characters mean others, so quotes change in whole
// quotations, and a dash where a plain word stands before it and something behind.

const notText = "\ufffc";
/** Fills a sign up to the length of what was typed, so that every block finds its text again. */
const filler = "\0";

const punctuation: readonly (readonly [written: RegExp, printed: string])[] = [
  [/(?<![^\s([—-])``(?=[^\s`])((?:(?!``|'').)+)''$/u, `“${filler}$1”${filler}`],
  [
    findHyphens(
      String.raw`(?<![^\s~])(?:[(["“\x60§\p{Sc}]|\p{L}{1,4}\.|\d+–\d+[,;])*(?:\d+(?:[.,:]\d+)*|${notText})`,
      "--",
      String.raw`[\d${notText}]`,
    ),
    `–${filler}`,
  ],
  [
    findHyphens(
      String.raw`(?<!\S)[^\s./@_\\]*[^\s./@_\\|-][.]?`,
      "---",
      String.raw`[\p{L}\p{N}\s(“\x60${notText}]`,
    ),
    `—${filler}${filler}`,
  ],
  [findHyphens(String.raw`[^\s|-] `, "---", " "), `—${filler}${filler}`],
];

/** Looks for the hyphens first: some scripts have no blanks, and the word before may be a long text. */
function findHyphens(before: string, hyphens: string, next: string): RegExp {
  return new RegExp(`${hyphens}(?=${next}$)(?<=${before}${hyphens})`, "u");
}

/** The line and the caret with the signs that the character before it has ended; nothing without any. */
export function printPunctuation(
  line: LineModel,
  caret: number,
): { readonly line: LineModel; readonly caret: number } | undefined {
  const texts = line.blocks.map((block) => (blockUtils.isTextBlock(block) ? block.text : notText));
  const text = texts.join("");
  const end = modelQueries.toRawIndex(line, caret);
  const written = text.slice(0, end);
  const printed = punctuation.reduce((found, [from, to]) => found.replace(from, to), written);
  if (printed === written) return undefined;
  const shown = printed + text.slice(end);
  let start = 0;
  const blocks = line.blocks.map((block, index) => {
    const before = start;
    start += texts[index]?.length ?? 0;
    const changed = shown.slice(before, start);
    return changed.includes(filler) ? { ...block, text: changed.replaceAll(filler, "") } : block;
  });
  return { line: joinBlocks({ ...line, blocks }), caret: caret - shown.split(filler).length + 1 };
}
