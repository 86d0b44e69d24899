/*
 * Turns the labels of a diagram into one LabelEditor each and works out per label what the diagram
 * knows as a whole: its ground, its selection and whether it is being edited. The rest of the
 * props go to every label unchanged. Labels from other views follow as children in the same
 * container.
 */
import type { ReactNode } from "react";
import { diagramEditorKeys } from "../../diagram/diagramEditorKeys.ts";
import { isOwnedEditorId } from "../../diagram/diagramNeighbours.ts";
import type { SelectionCarrier } from "../../diagram/entities/SelectionCarrier.ts";
import { shapeInteriors } from "../../diagram/entities/shapeInteriors.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { LabelEditor, type LabelEditorProps } from "./LabelEditor.tsx";

interface LabelEditorsLayerProps
  extends Omit<
    LabelEditorProps,
    | "editor"
    | "ground"
    | "isSelected"
    | "isEditing"
    | "editingSelected"
    | "isRemotedSelected"
    | "remoteSelectedColor"
  > {
  readonly data: DiagramBlock;
  /** Of the diagram: its key names the label that is being edited. */
  readonly selected: CursorRoute | undefined;
  readonly carrier: SelectionCarrier;
  /** Labels that other views of the diagram bring in. */
  readonly children?: ReactNode;
}

/** The texts and formulas, above the drawing. Each redraws for its own changes only. */
export function LabelEditorsLayer(props: LabelEditorsLayerProps): ReactNode {
  const { carrier, children, data, selected, ...common } = props;
  // The fillings behind labels are searched only for a dark page; on a light one every ground is
  // undefined and the labels keep their usual ink.
  const grounds = common.isDarkMode ? shapeInteriors.findGrounds(data) : undefined;
  return (
    <diagram-editors>
      {diagramEditorKeys.getDiagramEditors(data.elements).map((label) => {
        // The id links everything here: it is the React key, the lookup key for grounds and
        // selection flags, and what selected.key is compared with. At most one id can match that
        // key. Owned labels are never passed on as selected, even if the carrier says so.
        const { id } = label;
        const isRemoted = carrier.isRemoteSelected(id);
        return (
          <LabelEditor
            key={id}
            {...common}
            editor={label}
            ground={grounds?.get(id)}
            isSelected={!isOwnedEditorId(data, id) && carrier.isAnySelected(id, true)}
            isEditing={selected?.key === id}
            editingSelected={selected?.key === id ? selected.selected : undefined}
            isRemotedSelected={isRemoted}
            remoteSelectedColor={isRemoted ? carrier.getRemoteSelectedColor(id) : undefined}
          />
        );
      })}
      {children}
    </diagram-editors>
  );
}
