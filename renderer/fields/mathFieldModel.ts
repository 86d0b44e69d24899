/*
 * Packs loose lines of mathematics into an inline math block inside an editor model, and reads
 * them back along the same path.
 */
import { blockKinds } from "../model/records/blockKinds.ts";
import { assignIds } from "../model/records/idAssigner.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { EditorModel, LineModel } from "../model/records/types.ts";

/** Mathematics that is kept outside documents, as the document of a small editor of its own. */
export const mathFieldModel = {
  wrap(lines: readonly LineModel[], id?: string): EditorModel {
    const area = {
      ...modelFactory.createComposite("\\inline-math"),
      elements: { mathValue: modelFactory.createEditorWith(assignIds(lines)) },
    };
    const model = modelFactory.createEditorWith(area);
    // An empty id counts as none, and the model then keeps the one it was created with.
    return id ? { ...model, id } : model;
  },

  // Gives an empty list when the first block is missing or is not composite.
  read(model: EditorModel): readonly LineModel[] {
    const area = model.lines[0]?.blocks[0];
    return (blockKinds.isComposite(area) && area.elements.mathValue?.lines) || [];
  },
};
