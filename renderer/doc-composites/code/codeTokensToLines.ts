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

/** Between the lines of a code section and what the highlighter reads and returns. */
export const codeTokensToLines = {
  /** Whatever isn't text counts as one character. */
  linesToCode(lines: readonly LineModel[]): string {
    return lines
      .map(({ blocks }) => blocks.map((block) => (block.type ? " " : block.text)).join(""))
      .join("\n");
  },

  toLines(stream: CodeTokenStream, storedLines: readonly LineModel[]): CodeLine[] {
    const lines: CodeBlock[][] = [[]];
    collectBlocks(stream, [], lines);
    return lines.map((blocks, index) => ({
      id: storedLines[index]?.id ?? idGenerator.nextId(),
      blocks: joinCharacters(blocks),
    }));
  },
};

function collectBlocks(
  content: CodeToken["content"],
  tokenClasses: readonly string[],
  lines: CodeBlock[][],
): void {
  if (typeof content === "string") {
    for (let start = 0, end = 0; end >= 0; start = end + 1) {
      end = content.indexOf("\n", start);
      const text = content.slice(start, end < 0 ? undefined : end);
      const line = lines.at(-1) as CodeBlock[];
      if (text) line.push({ id: `bid${line.length}`, text, tokenClasses });
      if (end >= 0) lines.push([]);
    }
  } else if ("type" in content) {
    const { alias, type } = content;
    const classes = alias ? [...tokenClasses, type, ...[alias].flat()] : [...tokenClasses, type];
    collectBlocks(content.content, classes, lines);
  } else {
    for (const item of content) collectBlocks(item, tokenClasses, lines);
  }
}

/** A grammar knows code units only, and may end a token inside an emoji or before an accent. */
function joinCharacters(blocks: readonly CodeBlock[]): readonly CodeBlock[] {
  const text = blocks.map((block) => block.text).join("");
  if (graphemeText.length(text) === text.length) return blocks;
  const line = graphemeText.getGraphemeString({ text });
  let tokenEnd = 0;
  let end = 0;
  const whole = blocks.flatMap(({ text: { length }, tokenClasses }) => {
    const start = end;
    tokenEnd += length;
    end = line.rawIndexAt(line.boundaryFrom(tokenEnd));
    return end > start ? [{ text: text.slice(start, end), tokenClasses }] : [];
  });
  return whole.map((block, index) => ({ id: `bid${index}`, ...block }));
}
