/*
 * Passes a caret position on to the owner's callback, split into the route (line and character
 * index) and the context for further cursor moves. Without a mounted area nothing is reported; the
 * element serves only for that check.
 */
import type { CursorRoute } from "../../model/records/types.ts";
import type { CursorPosition, SelectionInfo } from "../types.ts";

/** Reports a caret in an area that is its own only line. */
export function selectInlineArea(
  area: HTMLElement | null,
  position: CursorPosition,
  extend: boolean,
  onSelectedChanged: ((route: CursorRoute, info?: SelectionInfo) => void) | undefined,
): void {
  if (!area) return;
  const { lineIndex, charIndex, direction, maxRelativeXAxisPosition, requestGeoPos } = position;
  onSelectedChanged?.(
    { lineIndex, charIndex },
    {
      cursorContext: {
        direction,
        maxRelativeXAxisPosition,
        requestGeoPos,
      },
      isExtendingSelection: extend,
    },
  );
}
