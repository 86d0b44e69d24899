import type { CursorRoute } from "../../model/records/types.ts";
import type { ChangeInfo, CursorPosition, SelectionInfo } from "../types.ts";

/** An area asks for the caret at a place of its own. */
export function reportCaret(
  onSelectedChanged: ((route: CursorRoute, info?: SelectionInfo) => void) | undefined,
  position: CursorPosition,
  extend: boolean,
  info?: ChangeInfo,
): void {
  const { lineIndex, charIndex, direction, maxRelativeXAxisPosition, requestGeoPos } = position;
  const cursorContext = { direction, maxRelativeXAxisPosition, requestGeoPos };
  const selectionInfo = { ...info, cursorContext, isExtendingSelection: extend };
  onSelectedChanged?.({ lineIndex, charIndex }, selectionInfo);
}
