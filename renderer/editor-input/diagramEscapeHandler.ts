import type { KeyHandledResult } from "../editor-view/types.ts";
import { idGenerator } from "../model/idGenerator.ts";
import { modelQueries } from "../model/modelQueries.ts";
import type { CursorRoute } from "../model/types.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/** In a diagram, Escape steps out by one: of the text of a label to the label, and so on. */
export const diagramEscapeHandler = {
  /** The point that shapes rotate around goes first; the shapes stay selected. */
  handleEscapeForDiagram(route: CursorRoute): KeyHandledResult | undefined {
    const { controlled, controlSelectedInfo } = modelQueries.findLeafSelected(route);
    const shown = controlSelectedInfo?.subSelection as { readonly type?: string } | undefined;
    if (!controlled || shown?.type !== "rotation-around") return undefined;
    const { subSelection: _point, ...info } = controlSelectedInfo ?? {};
    return keyHandledResults.setSelected(
      modelQueries.changeLeafSelected(route, { controlSelectedInfo: info }),
    );
  },

  /** From what is selected in a diagram to the diagram. */
  leaveEntities(route: CursorRoute): KeyHandledResult | undefined {
    const { controlSelectedInfo } = modelQueries.findLeafSelected(route);
    if (!controlSelectedInfo?.selectedIds?.length) return undefined;
    return keyHandledResults.setSelected(
      modelQueries.changeLeafSelected(route, { controlSelectedInfo: { selectedIds: [] } }),
    );
  },

  leaveLabelText(route: CursorRoute): KeyHandledResult | undefined {
    const left = selectLabel(route);
    return left && keyHandledResults.setSelected(left);
  },
};

function selectLabel(route: CursorRoute): CursorRoute | undefined {
  const { key, selected, ...level } = route;
  if (key && idGenerator.isStrictDiagramEditorId(key)) {
    return { ...level, controlled: true, controlSelectedInfo: { selectedIds: [key] } };
  }
  const inner = selected && selectLabel(selected);
  return inner && { ...route, selected: inner };
}
