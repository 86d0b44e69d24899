import type { KeyHandledResult } from "../editor-view/types.ts";
import { modelQueries } from "../model/modelQueries.ts";
import type { CursorRoute } from "../model/types.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/** Escape puts the point away that a diagram's shapes rotate around; the shapes stay selected. */
export const diagramEscapeHandler = {
  handleEscapeForDiagram(route: CursorRoute): KeyHandledResult | undefined {
    const { controlled, controlSelectedInfo } = modelQueries.findLeafSelected(route);
    const shown = controlSelectedInfo?.subSelection as { readonly type?: string } | undefined;
    if (!controlled || shown?.type !== "rotation-around") return undefined;
    const { subSelection: _point, ...info } = controlSelectedInfo ?? {};
    return keyHandledResults.setSelected(
      modelQueries.changeLeafSelected(route, { controlSelectedInfo: info }),
    );
  },
};
