import { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";

/** What stands at the end of a formula ends with it. */
const scriptKeys = new Set(["powerValue", "indexValue", "from", "to"]);

/**
 * The place behind a formula in a text, while the caret is at the end of what is written in it: also
 * in a power, an index or a limit there. Nothing from anywhere else.
 */
export function findPlaceBehindFormula(cm: ContainerModel): CursorRoute | undefined {
  const place = cm.cursorSelected && !cm.isInSelection() && find(cm.model, cm.cursorSelected);
  return place === "end" ? undefined : place || undefined;
}

function find(editor: EditorModel, route: CursorRoute): CursorRoute | "end" | undefined {
  const { charIndex, key, lineIndex, selected } = route;
  const line = editor.lines[lineIndex];
  if (!line) return undefined;
  const length = modelQueries.getTotalChar(line.blocks);
  const isLastLine = lineIndex === editor.lines.length - 1;
  if (!selected) return isLastLine && length > 0 && charIndex === length ? "end" : undefined;

  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  const element = block?.type === "composite" && key ? block.elements[key] : undefined;
  const inner = element && find(element, selected);
  if (inner !== "end") return inner && { ...route, selected: inner };
  if (block?.text === "\\inline-math") return { lineIndex, charIndex: charIndex + 1 };
  return isLastLine && charIndex === length - 1 && scriptKeys.has(key ?? "") ? "end" : undefined;
}

/**
 * The caret without the first sign of "$$": the empty formula in a text that it has begun, or the sign
 * at the end of a formula on a line of its own.
 */
export function findPlaceOfDisplay(cm: ContainerModel): ContainerModel | undefined {
  const formula = cm.getStyleCascadeContext().at(-1);
  const line = cm.getSelectedLine();
  if (!formula || !line || cm.isInSelection()) return undefined;
  const isAtEnd = cm.leafCursorSelected?.charIndex === modelQueries.getTotalChar(line.blocks);
  const isBegun = formula.text === "\\inline-math" && line.blocks.length === 0;
  const isEnded =
    blockKinds.isSingleBlock(formula) && isAtEnd && line.blocks.at(-1)?.text.endsWith("$");
  if (!isBegun && !isEnded) return undefined;
  const edit = insertRemoveOps.removeCurrent(isBegun ? stepOutMover.move(cm) : cm, true);
  return edit && "editorModel" in edit
    ? new ContainerModel({
        ...cm.target,
        mainModel: edit.editorModel,
        mainSelected: edit.editorSelected,
        extendedMainSelected: undefined,
      })
    : undefined;
}
