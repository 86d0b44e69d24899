/*
 * Carries out the entries of a diagram's context menu and tells which kinds of action the
 * selection allows. Most entries are worked out at once by runMenuRequest, which changes nothing
 * itself but returns a new diagram, a pivot or nothing; handleMenuRequest then applies that to the
 * view. Combining shapes takes its own path, since it has to wait for the path engine and reports
 * its failures as messages.
 */
import { isXyMatrix } from "../diagram/diagramNeighbours.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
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
import type { BooleanOperation, DiagramBlock, LabelRefMap, ShapeEntity } from "../diagram/types.ts";
import type { DiagramMenuGroup } from "../editor-view/editor/MathEditor.tsx";
import { logService } from "../model/environment/logService.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";
import { CombineUnsupportedError, combineShapes } from "./booleanOperations.ts";
import type { DiagramHost } from "./diagramHost.ts";

/**
 * Undefined means that the request doesn't fit the selection, and nothing happens. A result with
 * the unchanged diagram can still carry a warning.
 */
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

/**
 * One fitting entity in the selection is enough, so the others may be of kinds that the action
 * doesn't suit. Labels count for turning but not for arranging, and groups count for both.
 */
export const isActionAllowed = (
  action: "rotate-flip" | "arrange",
  carrier: SelectionCarrier,
): boolean =>
  carrier
    .getSelectedEntities()
    .some(
      (entity) =>
        (entityClassifier.isGeneralShape(entity) && (action === "arrange" || canTurn(entity))) ||
        entityClassifier.isGroupedEntity(entity) ||
        (action === "rotate-flip" && entityClassifier.isDiagramEditor(entity)),
    );

/** A commutative diagram only stands upright. */
const canTurn = (shape: ShapeEntity): boolean =>
  !entityClassifier.isCompositeShape(shape) ||
  compositeShapeRegistry.getShapeManagement(shape).getRotationPoints !== undefined;

/** Carries out an entry of the context menu, such as ("align", "top"). */
export function handleMenuRequest(view: DiagramHost, menu: DiagramMenuGroup, value: string): void {
  const { data } = view.props;
  if (menu === "combine") {
    // Not awaited: the menu returns at once, and combine shows its own messages when it is done.
    combine(view, value as BooleanOperation);
    return;
  }
  const result = runMenuRequest(menu, value, data, view.createCarrier(data), view.getLabelRefMap());
  if (result && "pivot" in result) {
    // Showing the pivot only changes the selection and leaves the document alone. A later rotate
    // request reads the point from there.
    view.selectedOf.setSubSelection({ type: "rotation-around", point: result.pivot });
  } else if (result) {
    // Compared by identity, so a request that changed nothing, such as grouping a single shape,
    // adds no step to undo.
    if (result.diagram !== data) view.raiseDataChanged(result.diagram, result.selectedIds);
    if (result.warning) view.getMtFuncs().showMessage(result.warning, "warning");
  }
}

async function combine(view: DiagramHost, operation: BooleanOperation): Promise<void> {
  const { showMessage } = view.getMtFuncs();
  const name = operation.charAt(0).toUpperCase() + operation.slice(1);
  // Kept to compare with the props after the wait. The result is built on this diagram, and
  // handing it over later would wipe out any edit made in between.
  const { data } = view.props;
  try {
    const ids = view.createCarrier(data).selectedIdSet();
    const result = await combineShapes(data, ids, operation);
    // The path engine loads on first use; what changed meanwhile stays.
    if (view.props.data !== data || view.willComponentUnmount) return;
    if (result) view.raiseDataChanged(result.diagram, result.selectedIds);
    else showMessage(`${name} Operation yields no result`, "warning");
  } catch (error) {
    // An expected refusal, thrown for fewer than two shapes as well as for one without an outline.
    // Only other errors are logged.
    if (error instanceof CombineUnsupportedError) {
      showMessage("Plots, Lines, Arrows, Text,... do not support Combination operation", "warning");
      return;
    }
    logService.warn(error);
    showMessage(`There was an error when perform ${name} Operation`, "error");
  }
}

/** What an entry of the context menu makes of the diagram. */
function runMenuRequest(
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
        // With three selected and one of them a commutative diagram, the other two are grouped and
        // the warning is shown. With two selected, one member is left, so there is only the
        // warning.
        const warning =
          members.length < ids.length ? "Commutative diagrams can't be part of a group" : undefined;
        if (members.length < 2) return { diagram, warning };
        const { dg, groupId } = group(diagram, members);
        return { diagram: dg, selectedIds: [groupId], warning };
      }
      // Ungrouping needs a group as the single selected entity; otherwise the request is dropped
      // without a message.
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
      // Only the list of shapes is put in a new order. Connections and labels stay as they are.
      return {
        diagram: { ...diagram, shapes: zOrderArranger.arrange(value, ids, diagram.shapes ?? []) },
      };
    case "rotate": {
      const framed = frameSelection(diagram, carrier, editorRef);
      if (value === "show-rotate-around") {
        const { x, y } = geometry.getCenterPoint(getGroupBoxRect(framed));
        // The pivot starts 50 to the left of the centre of the selection's box: a centre at (200,
        // 120) puts it at (150, 120).
        return { pivot: { x: x - 50, y } };
      }
      const subSelection = carrier.getSubSelection();
      // The point counts only while the pivot is the current subselection. Without it,
      // transformByRequest is called with no pivot.
      const pivot =
        subSelection?.type === "rotation-around" ? (subSelection.point as Point) : undefined;
      const changed = transformByRequest(value as RotateFlipRequest, framed, pivot);
      // If the transformation gives nothing, the whole result is undefined and the document isn't
      // touched.
      return changed && { diagram: putBack(diagram, carrier, changed) };
    }
  }
}
