import type { LineModel } from "../records/types.ts";
import { listBullets } from "../styles/listBullets.ts";

type Lines = readonly LineModel[];

/**
 * The line with the level at which it shows, as `LineNumberingTracker` counts it, which may be less deep
 * than the stored one. It is the same record where both levels are the same.
 */
export function getShownLine(lines: Lines, index: number): LineModel {
  const line = lines[index] as LineModel;
  const level = findOpenLevels(lines, index).length - 1;
  return level < 0 || level === getStoredLevel(line)
    ? line
    : { ...line, style: { ...line.style, indentIndex: level } };
}

/** The stored levels of those that an item or a heading belongs to, and last its own; none for text. */
export function findOpenLevels(lines: Lines, index: number): readonly number[] {
  const line = lines[index];
  const isHeading = line?.style?.listType === "section";
  if (!line || !(isHeading || isItem(line))) return [];
  const levels = [getStoredLevel(line)];
  for (let place = index; levels[0] !== 0; ) {
    place = isHeading ? findHeadingBefore(lines, place) : findItemBefore(lines, place);
    const before = lines[place];
    if (!before) break;
    const level = getStoredLevel(before);
    if (level < (levels[0] as number)) levels.unshift(level);
  }
  return levels;
}

const getStoredLevel = ({ style }: LineModel): number => style?.indentIndex ?? 0;
const isItem = (line: LineModel | undefined): boolean =>
  listBullets.isBulletListType(line?.style?.listType);

const findItemBefore = (lines: Lines, place: number): number =>
  isItem(lines[place - 1]) ? place - 1 : -1;

function findHeadingBefore(lines: Lines, place: number): number {
  let before = place - 1;
  while (before >= 0 && lines[before]?.style?.listType !== "section") before -= 1;
  return before;
}
