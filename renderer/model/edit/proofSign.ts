import { blockKinds } from "../records/blockKinds.ts";
import { modelFactory } from "../records/modelFactory.ts";
import type { Block, CursorRoute, LineModel } from "../records/types.ts";
import { canJoin } from "./blockJoining.ts";
import type { SelectionRange } from "./SelectionRange.ts";
import { endsProof, writtenEnd } from "./writtenEnd.ts";

type Lines = readonly LineModel[];
type Place = Pick<CursorRoute, "lineIndex" | "charIndex">;

/** The sign that ends a proof goes with the proof's beginning. From a selection without that it stays,
 * at the end of what is left. */
export const proofSign = { findStaying, keep, isInProof, beginsProof };

function findStaying(lines: Lines, range: SelectionRange): Block | undefined {
  const { fromCharIndex, fromLineIndex, toCharIndex, toLineIndex } = range;
  const last = lines.slice(fromLineIndex, toLineIndex + 1).find(endsProof);
  if (!last) return undefined;
  const isAlone = fromLineIndex === toLineIndex && fromCharIndex >= writtenEnd(last);
  const isLeft =
    !isAlone &&
    isInProof(lines, { lineIndex: fromLineIndex, charIndex: fromCharIndex }) &&
    !isInProof(lines, { lineIndex: toLineIndex, charIndex: toCharIndex });
  return isLeft ? last.blocks.at(-1) : undefined;
}

/** @param place where the selection was, in the lines that are left */
function keep(lines: Lines, sign: Block, { charIndex, lineIndex }: Place): Lines {
  const isBelow = charIndex === 0 && (lines[lineIndex]?.blocks.length ?? 0) > 0;
  const index = isBelow ? lineIndex - 1 : lineIndex;
  const line = lines[index] as LineModel;
  if (endsProof(line)) return lines;
  return canJoin(line.blocks, [sign])
    ? lines.with(index, { ...line, blocks: [...line.blocks, sign] })
    : lines.toSpliced(index + 1, 0, modelFactory.createLineFromBlock(sign));
}

/** Whether a proof has begun above the place, or before it in its line, and not ended. */
function isInProof(lines: Lines, { charIndex, lineIndex }: Place): boolean {
  const line = lines[lineIndex];
  if (!line || (endsProof(line) && charIndex > writtenEnd(line))) return false;
  if (charIndex > 0 && beginsProof(line)) return true;
  if (endsAbove(line)) return false;
  const above = lines.slice(0, lineIndex).findLast((each) => endsAbove(each) || endsProof(each));
  return above !== undefined && beginsProof(above) && !endsProof(above);
}

/** What stands above is no part of a proof that goes on here. */
const endsAbove = (line: LineModel): boolean =>
  line.style?.listType === "section" || beginsProof(line);

/** Nothing else marks it than its name, as "Proof." in italics. */
function beginsProof({ blocks }: LineModel): boolean {
  const end = blocks.findIndex(({ style }) => !style?.isItalic);
  const name = end < 0 ? blocks : blocks.slice(0, end);
  const last = name.at(-1);
  return blockKinds.isTextBlockModel(last) && last.text.trimEnd().endsWith(".");
}
