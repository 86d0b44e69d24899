import type { ComponentClass } from "react";
import type { DiagramBlock } from "../../diagram/types.ts";
import type { XyMatrixShape } from "../../diagram-shapes/xymatrix/types.ts";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import type { EditorModel } from "../../model/records/types.ts";

/** What the parts of the dialog work on: a drawing of the shape alone. */
export interface XyMatrixEditor {
  readonly diagram: DiagramBlock;
  readonly shape: XyMatrixShape;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  changeShape(edit: (shape: XyMatrixShape) => XyMatrixShape): void;
  changeText(editorId: string, model: EditorModel): void;
}

/** A cell or an arrow under the pointer, which the preview shows. */
export interface HoveredPart {
  readonly cellKey?: string;
  readonly arrowId?: string;
}
