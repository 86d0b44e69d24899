/*
 * Shows a modal dialog that edits one commutative diagram on an extracted copy. The copy lives in
 * the `diagram` state; the cell table, the arrow list, the spacing menu and the add buttons change
 * it through `editor`, and the preview and the LaTeX source are rendered again from the result.
 * Apply and OK pass the copy to `onApply`, while `addTo` puts it back into a given document. What
 * the pointer is over travels apart from this, through `hovered`, and never alters the drawing.
 */
import { type ComponentClass, type ReactNode, useState } from "react";
import { mapDiagrams } from "../../diagram/entities/mapDiagrams.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import type { XyMatrixShape } from "../../diagram-shapes/xymatrix/types.ts";
import { xyMatrixEdits } from "../../diagram-shapes/xymatrix/xyMatrixEdits.ts";
import { xyMatrixService } from "../../diagram-shapes/xymatrix/xyMatrixService.ts";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { XyMatrixArrowList } from "./XyMatrixArrowList.tsx";
import { XyMatrixCellTable } from "./XyMatrixCellTable.tsx";
import { previewMargin, XyMatrixPreview } from "./XyMatrixPreview.tsx";
import { XyMatrixSource } from "./XyMatrixSource.tsx";
import { XyMatrixSpacingMenu } from "./XyMatrixSpacingMenu.tsx";
import "./xyMatrixDialog.css";
import type { HoveredPart, XyMatrixEditor } from "./xyMatrixEditor.ts";

interface XyMatrixDialogProps {
  readonly diagram: DiagramBlock;
  readonly shape: XyMatrixShape;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  /** With a drawing of the edited shape alone, for `putBack`. */
  readonly onApply: (edited: DiagramBlock) => void;
  readonly onClose: () => void;
  readonly onCancel: () => void;
}

const Modal = modalService.getModalDialog();

/** Edits the cells and arrows of a commutative diagram on a copy, which it hands back as a whole. */
export function XyMatrixDialog(props: XyMatrixDialogProps): ReactNode {
  return (
    <Modal show>
      <DialogContent {...props} />
    </Modal>
  );
}

function DialogContent(props: XyMatrixDialogProps): ReactNode {
  const { MathTypeClss, onApply, onCancel, onClose } = props;
  const { id } = props.shape;
  // The initializer runs on the first render alone, so later `diagram` or `shape` props don't
  // overwrite edits in progress.
  const [applied, setApplied] = useState(() =>
    xyMatrixService.extract(props.diagram, props.shape, { x: previewMargin, y: previewMargin }),
  );
  // Starts as the very object in `applied`. `hasChanges` compares the two by identity, so an edit
  // that builds an equal but new drawing still counts as a change.
  const [diagram, setDiagram] = useState(applied);
  const [hovered, setHovered] = useState<HoveredPart>();
  const shape = xyMatrixService.getShape(diagram, id);
  // Stands after the hooks, because React needs them called in the same order whether or not the
  // shape is found.
  if (!shape) return null;
  const editor: XyMatrixEditor = {
    diagram,
    shape,
    MathTypeClss,
    changeShape: (edit) =>
      setDiagram((current) => {
        // Looks the shape up in `current`, not in the rendered drawing, so that edits queued
        // before the next render build on each other: two quick clicks on Row add two rows. If the
        // shape is gone, the same drawing is returned and nothing changes.
        const known = xyMatrixService.getShape(current, id);
        return known ? xyMatrixService.replaceShape(current, edit(known)) : current;
      }),
    changeText: (editorId, model) =>
      setDiagram((current) => xyMatrixService.updateEditorModel(current, editorId, model)),
  };
  return (
    <DialogFrame
      show
      title="XyMatrix"
      size="medium"
      scroll="body"
      className="xymatrix-dialog"
      style={modalService.getCenterStyle()}
      hasChanges={() => diagram !== applied}
      addTo={(document) =>
        mapDiagrams(document, (current) => xyMatrixService.putBack(current, diagram, id))
      }
      onApply={() => {
        onApply(diagram);
        // Makes the applied drawing the new baseline, so `hasChanges` is false again until the
        // next edit. OK needs no such step, since it asks to close the dialog.
        setApplied(diagram);
      }}
      onOk={() => {
        onApply(diagram);
        onClose();
      }}
      onCancel={onCancel}
    >
      <div className="xymatrix-editor">
        <div className="xymatrix-grid">
          <div className="xymatrix-tools">
            <AddButton name="Row" onAdd={() => editor.changeShape(xyMatrixEdits.addRow)} />
            <AddButton name="Column" onAdd={() => editor.changeShape(xyMatrixEdits.addColumn)} />
            <XyMatrixSpacingMenu editor={editor} />
          </div>
          <XyMatrixCellTable editor={editor} onHover={setHovered} />
          <div className="xymatrix-tools">
            <AddButton name="Arrow" onAdd={() => editor.changeShape(xyMatrixEdits.addArrow)} />
          </div>
          <XyMatrixArrowList editor={editor} onHover={setHovered} />
        </div>
        <div className="xymatrix-result">
          <XyMatrixPreview editor={editor} hovered={hovered} />
          <XyMatrixSource source={shape.data.source ?? ""} />
        </div>
      </div>
    </DialogFrame>
  );
}

const AddButton = ({ name, onAdd }: { readonly name: string; readonly onAdd: () => void }) => (
  <Button compact onClick={onAdd}>
    <Icon name="add" size={14} /> {name}
  </Button>
);
