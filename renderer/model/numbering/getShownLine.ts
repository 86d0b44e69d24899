import type { LineModel } from "../records/types.ts";
import { listBullets } from "../styles/listBullets.ts";

type Lines = readonly LineModel[];

/**
 * The line with the level at which it shows, which may be less deep than the stored one: an item stands
 * at most one level below the item before it, a heading below the heading before it. It is the same
 * record where both levels are the same.
 */
export function getShownLine(lines: Lines, index: number): LineModel {
  const line = lines[index] as LineModel;
  const stored = getStoredLevel(line);
  const isHeading = line.style?.listType === "section";
  if (stored === 0 || !(isHeading || isItem(line))) return line;
  let level = stored;
  let place = index;
  // Each line between adds a level, so only the nearest ones can hold it back.
  for (let distance = 1; distance <= level; distance += 1) {
    place = isHeading ? findHeadingBefore(lines, place) : findItemBefore(lines, place);
    const before = lines[place];
    level = Math.min(level, before ? getStoredLevel(before) + distance : distance - 1);
  }
  return level === stored ? line : { ...line, style: { ...line.style, indentIndex: level } };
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
