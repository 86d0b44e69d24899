import type { CodeGrammar } from "../../model/records/codeLanguageRecords.ts";
import type { LineModel } from "../../model/records/types.ts";
import type { CodeHighlighter } from "./codeHighlighterLoader.ts";
import { type CodeLine, codeTokensToLines } from "./codeTokensToLines.ts";

/** What a code section shows, and what it was made of. */
export interface CodeColours {
  readonly storedLines: readonly LineModel[];
  readonly grammar: CodeGrammar;
  /** One that came out as before is the same record, so that its view has nothing to do. */
  readonly lines: readonly CodeLine[];
  /** Only lines around the last change were read. Colouring the same lines again reads them all. */
  readonly isPartial: boolean;
}

type Tokenize = CodeHighlighter["tokenize"];

/**
 * Colours the lines of a code section. A grammar can only be asked about a whole text, which takes
 * longer for a thousand lines than all else that a key does. So after a letter the lines around it
 * are read by themselves, and more of them for as long as any other line comes out in new colours.
 */
export const codeColours = {
  colour(
    storedLines: readonly LineModel[],
    grammar: CodeGrammar,
    tokenize: Tokenize,
    before: CodeColours | undefined,
  ): CodeColours {
    const read = (from: number, to: number): CodeLine[] => {
      const lines = storedLines.slice(from, to);
      return codeTokensToLines.toLines(
        tokenize(codeTokensToLines.linesToCode(lines), grammar),
        lines,
      );
    };
    const typed = before?.grammar === grammar ? findTypedLine(storedLines, before) : undefined;
    const line = before && typed !== undefined && colourTypedLine(typed, before.lines, read);
    if (line) {
      return { storedLines, grammar, lines: before.lines.with(typed, line), isPartial: true };
    }
    const lines = keepSameLines(read(0, storedLines.length), before?.lines ?? []);
    return { storedLines, grammar, lines, isPartial: false };
  },
};

/** The only line that differs, if letters came or went there. Quotes, brackets and most signs can begin
 * or end what goes on for many lines; the few words that can (the end of a heredoc) wait until all is
 * read again. */
function findTypedLine(
  storedLines: readonly LineModel[],
  { lines, storedLines: stored }: CodeColours,
): number | undefined {
  if (storedLines.length !== stored.length || lines.length !== stored.length) return undefined;
  const index = storedLines.findIndex((line, at) => line !== stored[at]);
  const last = storedLines.findLastIndex((line, at) => line !== stored[at]);
  const [line, other] = [storedLines[index], stored[index]];
  if (index !== last || !line || !other || line.id !== other.id) return undefined;
  const [text, old] = [[line], [other]].map(codeTokensToLines.linesToCode) as [string, string];
  const shorter = Math.min(text.length, old.length);
  let start = 0;
  while (start < shorter && text[start] === old[start]) start++;
  let end = 0;
  while (end < shorter - start && text.at(-1 - end) === old.at(-1 - end)) end++;
  const changed = old.slice(start, old.length - end) + text.slice(start, text.length - end);
  return /^[\p{L}\p{N}_ ,.;:+=]*$/u.test(changed) ? index : undefined;
}

/** Nothing if reading all lines is as quick, or if others change with it. */
function colourTypedLine(
  typed: number,
  before: readonly CodeLine[],
  read: (from: number, to: number) => readonly CodeLine[],
): CodeLine | undefined {
  for (let reach = 10; reach * 4 < before.length; reach *= 4) {
    const from = Math.max(0, typed - reach);
    const lines = read(from, typed + reach + 1);
    const isSameAround = lines.every(
      (line, index) => from + index === typed || isSameLine(line, before[from + index]),
    );
    if (isSameAround) return lines[typed - from];
  }
  return undefined;
}

function keepSameLines(lines: readonly CodeLine[], before: readonly CodeLine[]): CodeLine[] {
  const moved = lines.length - before.length;
  return lines.map((line, index) => {
    const [inPlace, shifted] = [before[index], before[index - moved]];
    if (isSameLine(line, inPlace)) return inPlace;
    return isSameLine(line, shifted) ? shifted : line;
  });
}

function isSameLine(line: CodeLine, other: CodeLine | undefined): other is CodeLine {
  return (
    line.id === other?.id &&
    line.blocks.length === other.blocks.length &&
    line.blocks.every(({ text, tokenClasses }, index) => {
      const block = other.blocks[index];
      return (
        text === block?.text &&
        tokenClasses.length === block.tokenClasses.length &&
        tokenClasses.every((name, level) => name === block.tokenClasses[level])
      );
    })
  );
}
