import type { CursorRoute } from "../../model/records/types.ts";
import type { CursorPosition, SelectionInfo } from "../types.ts";

/** An area asks for the caret at a place of its own. */
export function reportCaret(
  onSelectedChanged: ((route: CursorRoute, info?: SelectionInfo) => void) | undefined,
  position: CursorPosition,
  info?: SelectionInfo,
): void {
  const { lineIndex, charIndex, direction, maxRelativeXAxisPosition, requestGeoPos } = position;
  const cursorContext = { direction, maxRelativeXAxisPosition, requestGeoPos };
  onSelectedChanged?.({ lineIndex, charIndex }, { ...info, cursorContext });
}
