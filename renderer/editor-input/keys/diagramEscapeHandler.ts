import type { KeyHandledResult } from "../../editor-view/types.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { diagramController } from "./diagramController.ts";
import { findLabelPlace } from "./diagramLabelRoute.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/** In a diagram, Escape steps out by one: of the text of a label to the label, and so on. */
export const diagramEscapeHandler = {
  /** The point that shapes rotate around goes first; the shapes stay selected. */
  handleEscapeForDiagram(route: CursorRoute): KeyHandledResult | undefined {
    const left = leaveSubSelection(route, "rotation-around");
    return left === route ? undefined : keyHandledResults.setSelected(left);
  },

  /** The selection opens the dialog of a plot. An undo that brought that back would end there. */
  closePlotDialog: (route: CursorRoute): CursorRoute => leaveSubSelection(route, "plot"),

  /** From what is selected in a diagram to the diagram. */
  leaveEntities(route: CursorRoute): KeyHandledResult | undefined {
    if (!modelQueries.findLeafSelected(route).controlSelectedInfo) return undefined;
    return keyHandledResults.setSelected(
      modelQueries.changeLeafSelected(route, { controlSelectedInfo: undefined }),
    );
  },

  /** To what a press on the label selects, which may be a group. */
  leaveLabelText(editor: EditorModel, route: CursorRoute): KeyHandledResult | undefined {
    const place = findLabelPlace(editor, route);
    if (!place) return undefined;
    const selectedIds = [diagramController.findSelectableId(place.diagram, place.id)];
    return keyHandledResults.setSelected(
      place.selectInDiagram({ controlled: true, controlSelectedInfo: { selectedIds } }),
    );
  },
};

/** The shapes stay selected. */
function leaveSubSelection(route: CursorRoute, type: "plot" | "rotation-around"): CursorRoute {
  const { controlled, controlSelectedInfo } = modelQueries.findLeafSelected(route);
  const shown = controlSelectedInfo?.subSelection as { readonly type?: string } | undefined;
  if (!controlled || shown?.type !== type) return route;
  const { subSelection: _left, ...info } = controlSelectedInfo ?? {};
  return modelQueries.changeLeafSelected(route, { controlSelectedInfo: info });
}
