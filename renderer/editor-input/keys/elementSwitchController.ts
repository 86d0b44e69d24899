import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/** Tab and Shift+Tab between the elements of a composite. */
export const elementSwitchController = {
  next: (cm: ContainerModel): KeyHandledResult =>
    enterElement(cm.cursorSelected, cm.findNextElementNameOfComposite()),
  previous: (cm: ContainerModel): KeyHandledResult =>
    enterElement(cm.cursorSelected, cm.findPreviousElementNameOfComposite()),
};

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
