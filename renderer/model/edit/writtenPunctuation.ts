import { blockUtils } from "../records/blockUtils.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { placeRules } from "../records/placeRules.ts";
import type { CursorRoute, EditingContext, EditResult } from "../records/types.ts";
import { joinBlocks } from "./blockJoining.ts";

// Quotes, dashes and protected blanks that people type as LaTeX has them become the signs that it prints.
// In addresses, names of files, commands and formulas the same characters mean others, so quotes change in
// whole quotations, a dash where a plain word stands before it and something behind, and a "~" only where
// it can hardly be that of "y~x", "Mon~Fri", "3~5" and "$X$~Normal".

const notText = "\ufffc";
/** Fills a sign up to the length of what was typed, so that every block finds its text again. */
const filler = "\0";

/** What a range begins with: "3", "1.5", "(a)", a formula, a reference, also one that waits as text, or
 * a range, as in "1--2--3". */
const rangeEnd = String.raw`(?:[\d${notText}]+|\([\p{L}\d${notText}]{1,4}\)|\\[a-zA-Z]*(?:ref|cite)\{[^{}]*\}\)?)`;
const range = String.raw`${rangeEnd}(?:[.,:;/'’–-]${rangeEnd})*\.?`;

/** "Prof.~Smith", "5~km", "Lemma~3", "for~$n$", "$N$~firms". */
const tied = [
  String.raw`(?:\p{L}+\.)+~[\p{L}\d§(${notText}]|\d[\d.,]*~[\p{L}%]`,
  String.raw`\p{Lu}\p{L}+\p{Ll}~\d|\p{L}+\p{Ll}~${notText}|${notText}~\p{Ll}`,
].join("|");

const punctuation: readonly (readonly [written: RegExp, printed: string])[] = [
  [/(?<![^\s([—-])``(?=[^\s`])((?:(?!``|'').)+)''$/u, `“${filler}$1”${filler}`],
  [
    findHyphens(
      String.raw`(?<![^\s~])(?:[(["“\x60'’§=<>≤≥+−-]|\p{Sc}|\p{L}{1,4}\.|\p{L}+[=:,])*${range}`,
      "--",
      String.raw`[§(]?[\d\\${notText}]|\(\p{L}`,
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
  [new RegExp(String.raw`~(?=.$(?<=(?<!\S)[("“]?(?:${tied})))`, "u"), "\u00a0"],
];

/** Looks for the hyphens first: some scripts have no blanks, and the word before may be a long text. */
function findHyphens(before: string, hyphens: string, next: string): RegExp {
  return new RegExp(`${hyphens}(?=(?:${next})$)(?<=${before}${hyphens})`, "u");
}

/** The edit with the signs that the character put in at the place has ended. */
export function printPunctuation(
  edit: EditResult,
  { charIndex, lineIndex }: CursorRoute,
  state: EditingContext,
): EditResult {
  const { editorModel, editorSelected: caret } = edit;
  const line = editorModel.lines[lineIndex];
  const hasWords = !state.keepsTyped && placeRules.holdsWords(placeRules.placeKind(state));
  if (!line || !hasWords || edit.customData?.isReplaced) return edit;
  const texts = line.blocks.map((block) => (blockUtils.isTextBlock(block) ? block.text : notText));
  const text = texts.join("");
  const end = modelQueries.toRawIndex(line, charIndex + 1);
  const written = text.slice(0, end);
  const printed = punctuation.reduce((found, [from, to]) => found.replace(from, to), written);
  if (printed === written) return edit;
  const shown = printed + text.slice(end);
  let start = 0;
  const blocks = line.blocks.map((block, index) => {
    const before = start;
    start += texts[index]?.length ?? 0;
    const changed = shown.slice(before, start);
    return changed === texts[index] ? block : { ...block, text: changed.replaceAll(filler, "") };
  });
  const shift = caret.lineIndex === lineIndex ? shown.split(filler).length - 1 : 0;
  return {
    ...edit,
    editorModel: immutableUpdate.setFromProps(
      editorModel,
      ["lines", lineIndex],
      joinBlocks({ ...line, blocks }),
    ),
    editorSelected: { ...caret, charIndex: caret.charIndex - shift },
    customData: { ...edit.customData, isReplaced: true },
  };
}
