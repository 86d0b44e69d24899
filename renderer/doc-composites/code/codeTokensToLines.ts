import { graphemeText } from "../../model/records/graphemeText.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { LineModel } from "../../model/records/types.ts";

export type CodeTokenStream = readonly (string | CodeToken)[];

export interface CodeToken {
  readonly type: string;
  readonly content: string | CodeToken | CodeTokenStream;
  readonly alias?: string | readonly string[] | undefined;
}

/** A line as it is shown. It has the id and the characters of the stored line, so that a caret
 * position means the same in both. */
export interface CodeLine {
  readonly id: string;
  readonly blocks: readonly CodeBlock[];
}

export interface CodeBlock {
  readonly id: string;
  readonly text: string;
  /** Types of the tokens around the text, outermost first. */
  readonly tokenClasses: readonly string[];
}

type Piece = Pick<CodeBlock, "text" | "tokenClasses">;

/** Between the lines of a code section and what the highlighter reads and returns. */
export const codeTokensToLines = {
  /** Whatever isn't text counts as one character. */
  linesToCode(lines: readonly LineModel[]): string {
    return lines
      .map(({ blocks }) => blocks.map((block) => (block.type ? " " : block.text)).join(""))
      .join("\n");
  },

  toLines(stream: CodeTokenStream, storedLines: readonly LineModel[]): CodeLine[] {
    const lines: Piece[][] = [[]];
    collectPieces(stream, [], (text, tokenClasses) => {
      for (const [index, part] of text.split("\n").entries()) {
        if (index > 0) lines.push([]);
        if (part) lines.at(-1)?.push({ text: part, tokenClasses });
      }
    });
    return lines.map((pieces, index) => ({
      id: storedLines[index]?.id ?? idGenerator.nextId(),
      blocks: joinCharacters(pieces).map((piece, block) => ({ id: `bid${block}`, ...piece })),
    }));
  },
};

function collectPieces(
  content: CodeToken["content"],
  classes: readonly string[],
  add: (text: string, classes: readonly string[]) => void,
): void {
  if (typeof content === "string") add(content, classes);
  else if ("type" in content) {
    const { alias = [], type } = content;
    collectPieces(content.content, [...classes, type, ...[alias].flat()], add);
  } else {
    for (const item of content) collectPieces(item, classes, add);
  }
}

/** A grammar knows code units only, and may end a token inside an emoji or before an accent. */
function joinCharacters(pieces: readonly Piece[]): readonly Piece[] {
  const text = pieces.map((piece) => piece.text).join("");
  if (graphemeText.length(text) === text.length) return pieces;
  const line = graphemeText.getGraphemeString({ text });
  let tokenEnd = 0;
  let end = 0;
  return pieces.flatMap(({ text: { length }, tokenClasses }) => {
    const start = end;
    tokenEnd += length;
    end = line.rawIndexAt(line.boundaryFrom(tokenEnd));
    return end > start ? [{ text: text.slice(start, end), tokenClasses }] : [];
  });
}
