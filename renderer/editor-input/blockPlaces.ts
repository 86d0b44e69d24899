import { ContainerModel } from "../editor-view/ContainerModel.ts";
import { modelQueries } from "../model/modelQueries.ts";
import { placeRules } from "../model/placeRules.ts";
import type { CursorRoute } from "../model/types.ts";
import { stepOutMover } from "./stepOutMover.ts";

/** Where a table or an image that comes from outside may stand. */
export const blockPlaces = { accepts, find };

function accepts(cm: ContainerModel, command: string): boolean {
  const { rootSymbolSupports } = cm.target.targetProps;
  return (
    placeRules.mayStand(command, placeRules.placeKind(cm)) &&
    (rootSymbolSupports?.includes(command) ?? true)
  );
}

/** The state with the caret at the next place for the block: behind a block that is selected as a
 * whole, and behind the line of a formula or a caption. */
function find(cm: ContainerModel, command: string): ContainerModel | undefined {
  const { cursorSelected: route, leafCursorSelected: leaf } = cm;
  if (!route || !leaf) return undefined;
  if (cm.isCursorControlled) {
    const behind = { charIndex: leaf.charIndex + 1, controlled: undefined };
    return find(moveCaret(cm, modelQueries.changeLeafSelected(route, behind)), command);
  }
  if (accepts(cm, command)) return cm;
  // The one block of a formula or code editor stays alone.
  if (!route.selected || cm.target.oneMode) return undefined;
  const outside = stepOutMover.changeSelected(route);
  const line = modelQueries.getSelectedLineFromRoot(cm.model, outside);
  const charIndex = modelQueries.getTotalChar(line?.blocks ?? []);
  return find(moveCaret(cm, modelQueries.changeLeafSelected(outside, { charIndex })), command);
}

function moveCaret({ target }: ContainerModel, mainSelected: CursorRoute): ContainerModel {
  return new ContainerModel({ ...target, mainSelected, extendedMainSelected: undefined });
}
