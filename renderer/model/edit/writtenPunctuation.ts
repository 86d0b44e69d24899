import { blockUtils } from "../records/blockUtils.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { LineModel } from "../records/types.ts";
import { joinBlocks } from "./blockJoining.ts";

// Quotes and dashes that people type as LaTeX has them become the signs that it prints. In addresses,
// names of files, commands and formulas the same characters mean others, so they stay until a whole
// quotation, or a whole word with its blank, tells what they are.

const notText = "\ufffc";
/** Fills a sign up to the length of what was typed, so that every block finds its text again. */
const filler = "\0";

const number = String.raw`(?:\d+(?:[.,:]\d+)*|${notText})`;
const letters = String.raw`[\p{L}\p{M}\p{N}${notText}]+`;
/** With marks around it, but none within, as addresses and names of files have them. */
const word = String.raw`["“\x60(\[]*${letters}(?:['’-]${letters})*["”'’)\].,:;!?]*`;

const punctuation: readonly (readonly [written: RegExp, printed: string])[] = [
  [/(?<![^\s([—-])``(?=[^\s`])((?:(?!``|'').)+)''$/u, `“${filler}$1”${filler}`],
  [
    findHyphens(String.raw`(?<![^\s([])${number}`, "--", String.raw`${number}\p{P}*\s$`),
    `–${filler}`,
  ],
  [
    findHyphens(
      String.raw`(?<!\S)(?:${word}---)*${word}`,
      "---",
      String.raw`${word}(?:---${word})*\s$`,
    ),
    `—${filler}${filler}`,
  ],
  [findHyphens(String.raw`[^\s|-] `, "---", " $"), `—${filler}${filler}`],
];

/** Looks for the hyphens first: some scripts have no blanks, and the word before may be a long text. */
function findHyphens(before: string, hyphens: string, behind: string): RegExp {
  return new RegExp(`${hyphens}(?<=${before}${hyphens})(?=${behind})`, "gu");
}

/**
 * The line and the caret with the signs for what ends there; nothing when there are none.
 *
 * @param next what comes at the caret, if it isn't in the line
 */
export function printPunctuation(
  line: LineModel,
  caret: number,
  next = "",
): { readonly line: LineModel; readonly caret: number } | undefined {
  const texts = line.blocks.map((block) => (blockUtils.isTextBlock(block) ? block.text : notText));
  const text = texts.join("");
  const end = modelQueries.toRawIndex(line, caret);
  const written = text.slice(0, end) + next;
  const printed = punctuation.reduce((found, [from, to]) => found.replace(from, to), written);
  if (printed === written) return undefined;
  const shown = printed.slice(0, end) + text.slice(end);
  let start = 0;
  const blocks = line.blocks.map((block, index) => {
    const before = start;
    start += texts[index]?.length ?? 0;
    const changed = shown.slice(before, start);
    return changed.includes(filler) ? { ...block, text: changed.replaceAll(filler, "") } : block;
  });
  return { line: joinBlocks({ ...line, blocks }), caret: caret - shown.split(filler).length + 1 };
}
