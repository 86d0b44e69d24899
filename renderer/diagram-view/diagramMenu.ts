import { isXyMatrix } from "../diagram/diagramNeighbours.ts";
import { alignEntities, type DistributionName } from "../diagram/entities/entityArranging.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { group, ungroup } from "../diagram/entities/grouping.ts";
import type { SelectionCarrier } from "../diagram/entities/SelectionCarrier.ts";
import {
  frameSelection,
  getGroupBoxRect,
  putBack,
  type RotateFlipRequest,
  transformByRequest,
} from "../diagram/entities/selectionTransforms.ts";
import { zOrderArranger } from "../diagram/entities/zOrderArranger.ts";
import type { AlignmentName } from "../diagram/snapping/calculateDeltaFromAlignment.ts";
import type { DiagramBlock, LabelRefMap } from "../diagram/types.ts";
import type { DiagramMenuGroup } from "../editor-view/editor/MathEditor.tsx";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";

type MenuResult =
  | {
      readonly diagram: DiagramBlock;
      readonly selectedIds?: readonly string[];
      /** What didn't take part. */
      readonly warning?: string | undefined;
    }
  /** Where the point to turn around appears. */
  | { readonly pivot: Point }
  | undefined;

export const isActionAllowed = (
  action: "rotate-flip" | "arrange",
  carrier: SelectionCarrier,
): boolean =>
  carrier
    .getSelectedEntities()
    .some(
      (entity) =>
        entityClassifier.isGeneralShape(entity) ||
        entityClassifier.isGroupedEntity(entity) ||
        (action === "rotate-flip" && entityClassifier.isDiagramEditor(entity)),
    );

/** What an entry of the context menu makes of the diagram. */
export function runMenuRequest(
  menu: Exclude<DiagramMenuGroup, "combine">,
  value: string,
  diagram: DiagramBlock,
  carrier: SelectionCarrier,
  editorRef: LabelRefMap,
): MenuResult {
  const ids = carrier.getSelectedDgObj();
  switch (menu) {
    case "group": {
      const entity = carrier.singleEntity();
      if (value === "group") {
        // A commutative diagram owns its labels, which a group would take from it.
        const members = ids.filter(
          (id) => !diagram.shapes?.some((e) => e.id === id && isXyMatrix(e)),
        );
        const warning =
          members.length < ids.length ? "Commutative diagrams can't be part of a group" : undefined;
        if (members.length < 2) return { diagram, warning };
        const { dg, groupId } = group(diagram, members);
        return { diagram: dg, selectedIds: [groupId], warning };
      }
      if (!entity || !entityClassifier.isGroupedEntity(entity)) return undefined;
      const members = ungroup(diagram, entity);
      return { diagram: members.dg, selectedIds: members.ids };
    }
    case "align": {
      const context = { editorRef, editors: diagram.elements };
      const name = value as AlignmentName | DistributionName;
      return { diagram: alignEntities(diagram, carrier.getSelectedEntities(), context, name) };
    }
    case "arrange":
      return {
        diagram: { ...diagram, shapes: zOrderArranger.arrange(value, ids, diagram.shapes ?? []) },
      };
    case "rotate": {
      const framed = frameSelection(diagram, carrier, editorRef);
      if (value === "show-rotate-around") {
        const { x, y } = geometry.getCenterPoint(getGroupBoxRect(framed));
        return { pivot: { x: x - 50, y } };
      }
      const subSelection = carrier.getSubSelection();
      const pivot =
        subSelection?.type === "rotation-around" ? (subSelection.point as Point) : undefined;
      const changed = transformByRequest(value as RotateFlipRequest, framed, pivot);
      return changed && { diagram: putBack(diagram, carrier, changed) };
    }
  }
}
