/*
 * Shifts code lines by up to two spaces and takes the caret or both selection ends along. Tab
 * without a selection is plain input at the caret. Otherwise one signed move is worked out for
 * each line in the range, and the same moves then change the text and the routes, so the two can't
 * disagree.
 */
import type { ContainerModel } from "../editor-view/types.ts";
import { joinBlocks } from "./blockJoining.ts";
import { blockUtils } from "./blockUtils.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { immutableUpdate } from "./immutableUpdate.ts";
import { insertInput } from "./inputInsertion.ts";
import { lineOps } from "./lineOps.ts";
import type { CursorRoute, EditResult, LineModel, VisitContext } from "./types.ts";

const indent = "  ";

/** Tab and Shift+Tab in code: two spaces more or less, on every selected line. */
export function insertTabForCodeSection(
  state: ContainerModel,
  isShift: boolean,
): EditResult | undefined {
  if (!isShift && !state.isInSelection()) return insertInput(indent, state);
  return editorVisitor.handleEditor(state, (context) => shiftLines(context, isShift), false);
}

function shiftLines(context: VisitContext, isShift: boolean): EditResult {
  const { editorModel, editorSelected, selection } = context;
  const first = selection?.fromLineIndex ?? editorSelected.lineIndex;
  // Without a selection both bounds are the caret's line, so Shift+Tab works on that line alone.
  const last = selection?.toLineIndex ?? editorSelected.lineIndex;
  const lines = editorModel.lines.slice(first, last + 1);
  // Removal is limited to what is there: three leading spaces give -2, a single one gives -1.
  const moves = lines.map((line) => (isShift ? -countLeadingSpaces(line) : indentOf(line)));
  const shifted = lines.map((line, index) => shiftLine(line, moves[index] ?? 0));

  // The limit matters when the caret stands inside the removed spaces: at place 1 with a move of
  // -2 it would land on -1 and goes to 0 instead.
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
function indentOf(line: LineModel): number {
  // A line that begins with a composite isn't indented either.
  return blockUtils.isTextBlock(line.blocks[0]) ? indent.length : 0;
}

function countLeadingSpaces(line: LineModel): number {
  const text = blockUtils.isTextBlock(line.blocks[0]) ? line.blocks[0].text : "";
  return /^ {0,2}/.exec(text)?.[0].length ?? 0;
}

function shiftLine(line: LineModel, move: number): LineModel {
  const [first] = line.blocks;
  // A line without leading spaces has the move -0, which also equals 0 and returns the same line
  // object.
  if (!first || move === 0) return line;
  const text = move > 0 ? indent + first.text : first.text.slice(-move);
  return joinBlocks(lineOps.replaceBlock(line, { ...first, text }, 0));
}
