import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/** Tab and Shift+Tab between the elements of a composite. */
export const elementSwitchController = {
  next: (cm: ContainerModel): KeyHandledResult =>
    enterBlanks(cm, findElement(cm.cursorSelected, cm.findNextElementNameOfComposite())),
  previous: (cm: ContainerModel): KeyHandledResult =>
    enterBlanks(cm, findElement(cm.cursorSelected, cm.findPreviousElementNameOfComposite())),
};

/** Blanks alone say where the text begins, as in the lines of a long division. */
function enterBlanks({ model }: ContainerModel, place: CursorRoute | undefined): KeyHandledResult {
  if (!place) return keyHandledResults.emptyResult();
  const { lines } = modelQueries.getSelectedEditor(model, place) ?? {};
  const [first, ...others] = lines?.[0]?.blocks ?? [];
  const isBlank = first && !first.type && others.length === 0 && first.text.trim() === "";
  const behind = { lineIndex: 0, charIndex: first?.text.length ?? 0 };
  const caret = isBlank ? modelQueries.changeLeafSelected(place, behind) : place;
  return keyHandledResults.cursorPosition(caret, false);
}

/** Puts the caret at the start of another element of the innermost composite of the route. */
export function enterElement(
  route: CursorRoute | undefined,
  key: string | null | undefined,
): KeyHandledResult {
  const place = findElement(route, key);
  return place ? keyHandledResults.cursorPosition(place, false) : keyHandledResults.emptyResult();
}

export function findElement(
  route: CursorRoute | undefined,
  key: string | null | undefined,
): CursorRoute | undefined {
  if (!route?.selected || !key) return undefined;
  const leaf = { lineIndex: 0, charIndex: 0 };
  const enter = (level: CursorRoute): CursorRoute =>
    level.selected?.selected
      ? { ...level, selected: enter(level.selected) }
      : { ...level, key, selected: leaf };
  return enter(route);
}
