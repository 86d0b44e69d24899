import type { ContentLine, LinePos } from "./types.ts";

/** Tells which of the blocks around a line begin or end with it. */
export const linePositionResolver = {
  /** @param level of the block, 0 for the innermost one */
  beginsBlock: (line: ContentLine, level: number): boolean =>
    getPositions(line, level).every(isVeryFirstLine),
  endsBlock: (line: ContentLine, level: number): boolean =>
    getPositions(line, level).every(isVeryLastLine),

  /** The same for the line of text that stands at the level and holds the block inside it. */
  beginsTextLine: (line: ContentLine, level: number): boolean =>
    getPositions(line, level - 1).every(isVeryFirstLine) &&
    getPositions(line, level).at(-1)?.subLineIndex === 0,
  endsTextLine(line: ContentLine, level: number): boolean {
    const { subLineIndex = 0, subLineCount = 1 } = getPositions(line, level).at(-1) ?? {};
    return getPositions(line, level - 1).every(isVeryLastLine) && subLineIndex >= subLineCount - 1;
  },
};

/** Of the line itself, and of the lines that the blocks around it stand on, up to the level. */
function getPositions(line: ContentLine, level: number): readonly LinePos[] {
  return [line, ...line.levels.map((outer) => outer.line)].slice(0, level + 1);
}

function isVeryFirstLine({ lineIndex, subLineIndex }: LinePos): boolean {
  return lineIndex === 0 && subLineIndex === 0;
}

function isVeryLastLine(line: LinePos): boolean {
  const { lineIndex, toLineIndex = lineIndex, nOfLines, subLineIndex, subLineCount } = line;
  return toLineIndex >= nOfLines - 1 && subLineIndex >= subLineCount - 1;
}
