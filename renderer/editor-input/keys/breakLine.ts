/*
 * Inserts the new line and then takes the heading style off the line where the caret lands, if
 * that line is still empty.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { withoutHeading } from "../../model/edit/lawfulLines.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import type { EditResult } from "../../model/records/types.ts";

/** Enter. Behind a heading people write text. */
export function breakLine(cm: ContainerModel): EditResult | undefined {
  const edit = insertRemoveOps.insertNewLine(cm, false);
  // Inside a composite, `lineIndex` on this level names the line around it, not the one just
  // broken.
  if (!edit || edit.editorSelected.selected) return edit;
  const { editorModel, editorSelected } = edit;
  const path = ["lines", editorSelected.lineIndex];
  const line = editorModel.lines[editorSelected.lineIndex];
  if (!line || line.blocks.length > 0 || line.style?.listType !== "section") return edit;
  return {
    ...edit,
    editorModel: immutableUpdate.setFromProps(editorModel, path, withoutHeading(line)),
  };
}
