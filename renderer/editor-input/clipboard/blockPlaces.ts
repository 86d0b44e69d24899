import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { ClipboardEnvelope, EditResult, LineModel } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { proofEnds } from "../keys/proofEnds.ts";

/** Where blocks go that the caret's place may not take. */
export const blockPlaces = {
  accepts,
  find,
  besideTheorem,
  insertLines,
  behindBlock,
  behindSelection,
  /** For what went to another place than the caret's. */
  movedMessage: "This can't stand here. It was put below.",
};

function accepts(cm: ContainerModel, command: string): boolean {
  const kind = placeRules.placeKind(cm);
  if (kind === "math") return !symbolRegistry.getByName(command)?.insertInTextModeOnly;
  const { rootSymbolSupports } = cm.target.targetProps;
  return placeRules.mayStand(command, kind) && (rootSymbolSupports?.includes(command) ?? true);
}

/** The state with the caret at the next place for the block: behind a block that is selected as a
 * whole, and behind the line of a formula or a caption. */
function find(cm: ContainerModel, command: string): ContainerModel | undefined {
  const { cursorSelected: route } = cm;
  if (!route) return undefined;
  if (cm.isBlockSelected()) return find(besideBlock(cm), command);
  if (accepts(cm, command)) return cm;
  // The one block of a formula or code editor stays alone, and a part of a sentence isn't wanted
  // anywhere else.
  const isFixed = cm.target.oneMode || placeRules.mayStand(command, "inline-only");
  if (!route.selected || isFixed) return undefined;
  const outside = stepOutMover.changeSelected(route);
  const line = modelQueries.getSelectedLineFromRoot(cm.model, outside);
  const charIndex = modelQueries.getTotalChar(line?.blocks ?? []);
  return find(cm.withCaret(modelQueries.changeLeafSelected(outside, { charIndex })), command);
}

/** For another theorem, when the caret stands at the very start or end of one. */
function besideTheorem(cm: ContainerModel): ContainerModel | undefined {
  const { cursorSelected: route, leafCursorSelected: leaf } = cm;
  const isInTheorem = blockKinds.isTheorem(cm.getStyleCascadeContext().at(-1));
  const editor = isInTheorem && route && modelQueries.getSelectedEditor(cm.model, route);
  if (!editor || !leaf || cm.isInSelection() || cm.isBlockSelected()) return undefined;
  const end = modelQueries.getEndOfEditor(editor);
  const isAtStart = leaf.lineIndex === 0 && leaf.charIndex === 0;
  const isAtEnd = leaf.lineIndex === end.lineIndex && leaf.charIndex === end.charIndex;
  if (isAtStart === isAtEnd) return undefined;
  const behind = stepOutMover.changeSelected(route);
  return cm.withCaret(
    isAtStart ? modelQueries.changeLeafSelected(behind, { charIndex: 0 }) : behind,
  );
}

/** A selected diagram takes in shapes. Whatever else comes goes below the selected block. */
function insertLines(
  lines: readonly LineModel[],
  cm: ContainerModel,
  envelope?: ClipboardEnvelope,
): EditResult | undefined {
  const insertAt = (place: ContainerModel) =>
    insertRemoveOps.insertLines(lines, proofEnds.findPlace(place, lines), envelope);
  if (!cm.isBlockSelected()) return insertAt(cm);
  return (cm.isDiagramSelected ? insertAt(cm) : undefined) ?? insertAt(besideBlock(cm));
}

/** For what would otherwise go in front of a block that is selected as a whole. */
function besideBlock(cm: ContainerModel): ContainerModel {
  const { cursorSelected: route, leafCursorSelected: leaf } = cm;
  if (!route || !leaf) return cm;
  const beside = {
    charIndex: leaf.charIndex + 1,
    controlled: undefined,
    controlSelectedInfo: undefined,
  };
  return cm.withCaret(modelQueries.changeLeafSelected(route, beside));
}

/** For text: beside a block that is part of its line, or else on a line below, which may be new. */
function behindBlock(cm: ContainerModel): ContainerModel | undefined {
  const beside = besideBlock(cm);
  if (!blockKinds.isSingeLineBlock(cm.selectedBlockModel)) return beside;
  const edit = insertRemoveOps.insertLineBelow(beside);
  return edit && cm.withCaret(edit.editorSelected, edit.editorModel);
}

/** For a block that can't take the selected text in, and shouldn't delete it. */
function behindSelection(cm: ContainerModel): ContainerModel {
  const { cursorSelected: route, extendedCursorSelected: extended } = cm;
  if (!route || !extended) return cm;
  if (cm.isTabularCellsSelected()) return cm.withCaret(route);
  const end = editorVisitor.handleEditor(
    cm,
    ({ editorModel, editorSelected, selection }) => {
      const range = selection?.withoutOuterBreaks(editorModel.lines);
      const place = range && { lineIndex: range.toLineIndex, charIndex: range.toCharIndex };
      return { editorModel, editorSelected: place ?? editorSelected };
    },
    false,
  );
  return end ? cm.withCaret(end.editorSelected) : cm;
}
