import { blockKinds } from "../records/blockKinds.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { remainderKeys } from "../records/remainderKeys.ts";
import type {
  CompositeBlock,
  CursorRoute,
  EditResult,
  LineModel,
  SelectionContext,
  VisitContext,
  VisitResult,
} from "../records/types.ts";
import { canJoin, joinBlockLists, keepNumber } from "./blockJoining.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { lineOps } from "./lineOps.ts";
import { listStart } from "./listStart.ts";
import { endsProof, findWrittenEnd, writtenEnd } from "./writtenEnd.ts";

/**
 * Backspace or Delete has reached the edge of an element. The editor shows what would go, and
 * removes it when the key comes again.
 */
interface PendingElementRemoval {
  /**
   * The caret's route up to the composite. Its last level names one element by `key`, several by
   * `keys`, or neither for the whole composite.
   */
  readonly selected: CursorRoute;
}

type Target = Pick<CursorRoute, "key" | "keys">;

/** The start of a line whose only block would go. */
type MarkedLine = Pick<CursorRoute, "lineIndex" | "charIndex">;

type Result = EditResult | PendingElementRemoval | undefined;

/** Backspace. Without `noConfirm` it may ask to remove the element that it stands in. */
export function removeCurrent(state: SelectionContext, noConfirm = false): Result {
  return removeBeside(state, noConfirm, (context) => {
    const { lineIndex, charIndex } = context.editorSelected;
    if (charIndex > 0) return removeChar(context, charIndex - 1);
    return joinOrMark(context, lineIndex - 1, lineIndex - 1);
  });
}

/** Delete. A line below a proof joins that before its sign, as with Backspace. */
export function removeCurrentForDelete(state: SelectionContext, noConfirm = false): Result {
  return removeBeside(state, noConfirm, (context) => {
    const { lineIndex, charIndex } = context.editorSelected;
    const { lines } = context.editorModel;
    const blocks = lines[lineIndex]?.blocks ?? [];
    const below = lines[lineIndex + 1];
    const isJoined = blocks.length > 1 && below && canJoin(blocks, below.blocks);
    const end = isJoined ? findWrittenEnd(context) : modelQueries.getTotalChar(blocks);
    if (charIndex < end) return removeChar(context, charIndex);
    return joinOrMark(context, lineIndex, lineIndex + 1);
  });
}

/** A selection is all that goes; otherwise what `remove` finds beside the caret. */
function removeBeside(
  state: SelectionContext,
  noConfirm: boolean,
  remove: (context: VisitContext) => EditResult | MarkedLine | undefined,
): Result {
  let target: Target | undefined;
  let marked: MarkedLine | undefined;
  const result = editorVisitor.handleEditor(state, (context): VisitResult => {
    if (context.usedToHasSelection) return leaveRemoved(context);
    const removed = remove(context);
    if (removed && !("editorModel" in removed)) {
      marked = removed;
      return undefined;
    }
    const { compositeParent, compositeKey } = context;
    if (!removed && !noConfirm && compositeParent && compositeKey !== undefined) {
      target = findRemovalTarget(compositeParent, compositeKey);
      if (target && isSpareLine(context)) {
        target = undefined;
        return joinWithNext(context, Math.max(context.editorSelected.lineIndex - 1, 0));
      }
    }
    return removed;
  });
  if (!state.cursorSelected) return result;
  if (marked && !noConfirm) {
    return { selected: modelQueries.changeLeafSelected(state.cursorSelected, marked) };
  }
  if (!target) return result;
  return { selected: pointAt(state.cursorSelected, target) };
}

/** An empty first or last line goes alone, and not with all that its element holds. */
const isSpareLine = ({ editorModel: { lines }, editorSelected }: VisitContext): boolean =>
  lines.length > 1 && lines[editorSelected.lineIndex]?.blocks.length === 0;

/** Behind a selection that went. LaTeX source takes its block along: what is typed next is text. */
export function leaveRemoved(context: VisitContext): VisitResult {
  const { compositeParent, editorModel, editorSelected } = context;
  if (compositeParent?.text === "\\raw-latex" && modelQueries.isEditorEmpty(editorModel)) {
    return {
      uplevelHandler: (outer) =>
        removeChar({ ...context, ...outer }, outer.editorSelected.charIndex),
    };
  }
  const customData = { isOneLineChanged: context.removedSelectionWithOneLineChanged };
  return { editorModel, editorSelected, customData };
}

function removeChar(context: VisitContext, index: number): EditResult {
  const { lineIndex } = context.editorSelected;
  const line = context.editorModel.lines[lineIndex] as LineModel;
  return editorVisitor.updateLineToVisitResult(
    context,
    lineOps.removeCharAt(line, index),
    { lineIndex, charIndex: index },
    { isOneLineChanged: true },
  );
}

/**
 * Words don't join a block that fills its line. From beside it the key asks to remove the block, and
 * from the block's own line it leads to the words.
 */
function joinOrMark(
  context: VisitContext,
  upperIndex: number,
  otherIndex: number,
): EditResult | MarkedLine | undefined {
  const { lines } = context.editorModel;
  const [upper, lower] = [lines[upperIndex], lines[upperIndex + 1]];
  if (!upper || !lower) return undefined;
  if (canJoin(upper.blocks, lower.blocks)) return joinWithNext(context, upperIndex);
  if (modelQueries.isSingeLineBlockInLine(lines[otherIndex])) {
    return { lineIndex: otherIndex, charIndex: 0 };
  }
  const charIndex = otherIndex > upperIndex ? 0 : modelQueries.getTotalChar(upper.blocks);
  return {
    editorModel: context.editorModel,
    editorSelected: { lineIndex: otherIndex, charIndex },
  };
}

/**
 * The line with content keeps its id and format, the upper one if both have some, so that nobody's
 * text moves when an empty line above it goes. The caret stands at the seam.
 */
function joinWithNext(context: VisitContext, upperIndex: number): EditResult {
  const { lines } = context.editorModel;
  const { charIndex, lineIndex } = context.editorSelected;
  const [upper, lower] = lines.slice(upperIndex, upperIndex + 2) as [LineModel, LineModel];
  const joined = immutableUpdate.splice(lines, upperIndex, 2, joinLines(upper, lower));
  const seam =
    lower.blocks.length > 0 ? writtenEnd(upper) : modelQueries.getTotalChar(upper.blocks);
  return {
    editorModel: {
      ...context.editorModel,
      lines: listStart.keep(joined, lines, upperIndex),
    },
    editorSelected: {
      lineIndex: upperIndex,
      charIndex: lineIndex === upperIndex ? Math.min(charIndex, seam) : seam,
    },
    customData: { isOneLineChanged: !!context.compositeParent },
  };
}

function joinLines(upper: LineModel, lower: LineModel): LineModel {
  if (lower.blocks.length === 0) return upper;
  if (upper.blocks.length === 0) return lower;
  const [written, sign] = endsProof(upper)
    ? [upper.blocks.slice(0, -1), upper.blocks.slice(-1)]
    : [upper.blocks, []];
  const blocks = joinBlockLists(written, lower.blocks);
  return keepNumber({ ...upper, blocks: endsProof(lower) ? blocks : [...blocks, ...sign] }, lower);
}

/** What a deletion at the edge of the element acts on; nothing where the element is fixed. */
function findRemovalTarget(block: CompositeBlock, key: string): Target | undefined {
  if (blockKinds.isLongDivision(block)) {
    if (!remainderKeys.isRemainderKey(key)) return {};
    const index = remainderKeys.parseRemainderIndex(key);
    return { keys: remainderKeys.getRemainderPairFromIndex(index) };
  }
  // The row or column of the cell goes.
  if (blockKinds.isTabularNotBinomAndTableAndLatexTable(block)) return { key };
  const meta = modelNeighbours.getMetaDataByName(block.text);
  const rule = meta?.noInnerRemove ? undefined : meta?.elements[key]?.onRemove;
  if (rule === "only") return { key };
  return rule === "all" ? {} : undefined;
}

function pointAt(route: CursorRoute, target: Target): CursorRoute {
  const { selected, key: _key, keys: _keys, ...level } = route;
  if (selected?.selected) return { ...route, selected: pointAt(selected, target) };
  return { ...level, ...target };
}
