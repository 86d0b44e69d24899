/*
 * Shifts lines of code by whole indents. A Tab at a bare caret is passed on as ordinary typed
 * input, while a selection or Shift+Tab has `shiftLines` rewrite the first text of the affected
 * lines. It then measures how many characters each line gained or lost and moves the ends of the
 * selection by that amount, so that they stay beside the same characters.
 */
import { blockUtils } from "../records/blockUtils.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  CursorRoute,
  EditingContext,
  EditResult,
  LineModel,
  TextBlock,
  VisitContext,
} from "../records/types.ts";
import { joinBlocks } from "./blockJoining.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { insertInput } from "./inputInsertion.ts";
import { lineOps } from "./lineOps.ts";

const indent = "  ";

/** Tab and Shift+Tab in code: two spaces more or less, on every selected line. */
export function insertTabForCodeSection(
  state: EditingContext,
  isShift: boolean,
): EditResult | undefined {
  if (!isShift && !state.isInSelection()) return insertInput(indent, state);
  return editorVisitor.handleEditor(state, (context) => shiftLines(context, isShift), false);
}

function shiftLines(context: VisitContext, isShift: boolean): EditResult {
  const { editorModel, editorSelected, selection } = context;
  const first = selection?.fromLineIndex ?? editorSelected.lineIndex;
  // Without a selection, as on Shift+Tab at a caret, `first` and `last` are both the caret's line.
  const last = selection?.withoutOuterBreaks(editorModel.lines).toLineIndex ?? first;
  const lines = editorModel.lines.slice(first, last + 1);
  const shifted = lines.map(isShift ? removeIndent : addIndent);
  const moves = shifted.map(
    ({ blocks }, index) =>
      modelQueries.getTotalChar(blocks) - modelQueries.getTotalChar(lines[index]?.blocks ?? []),
  );

  // `moves` is counted from `first`, and a line outside the shifted ones moves by 0. The floor is
  // for removal: a caret at 1 in a line that loses two spaces would otherwise land on -1.
  const move = (route: CursorRoute): CursorRoute => ({
    ...route,
    charIndex: Math.max(0, route.charIndex + (moves[route.lineIndex - first] ?? 0)),
  });
  return {
    editorModel: {
      ...editorModel,
      lines: immutableUpdate.spliceInsArr(editorModel.lines, first, lines.length, shifted),
    },
    // The ends stay as the user made them, so that the caret keeps its side.
    editorSelected: move(selection?.orginalFromSelected ?? editorSelected),
    editorExtendedSelected: selection && move(selection.orginalToSelected),
  };
}

/** Lines without text stay empty. */
function addIndent(line: LineModel): LineModel {
  const [first] = line.blocks;
  return blockUtils.isTextBlock(first) ? replaceFirst(line, first, indent + first.text) : line;
}

/**
 * Three leading spaces leave one, and a single one goes as well. A line that begins with another
 * character or block is returned as it is.
 */
function removeIndent(line: LineModel): LineModel {
  const [first] = line.blocks;
  return blockUtils.isTextBlock(first) && first.text.startsWith(" ")
    ? replaceFirst(line, first, first.text.replace(/^ {1,2}/, ""))
    : line;
}

function replaceFirst(line: LineModel, first: TextBlock, text: string): LineModel {
  // Removing the indent can empty the first text, as in a line of just two spaces; `joinBlocks`
  // then drops that block.
  return joinBlocks(lineOps.replaceBlock(line, { ...first, text }, 0));
}
