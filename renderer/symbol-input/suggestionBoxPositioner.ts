import type { ZoomPos } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { popupPlacement } from "../ui/dom/popupPlacement.ts";
import type { SuggestionTab } from "./suggestionLists.ts";

export type PreferPosition = "avoid" | "default";

/** The window's lowest pixels belong to the bar with the word count. */
const bottomMargin = 40;
/** The page's scroll bar. A box that reaches below it makes the page scroll sideways. */
const rightMargin = 14;
/** The header, the tabs and the toolbar. */
const highestTop = 75;
/** From the anchor up to a place above the caret's line. */
const lineClearance = 45;

const heights: Partial<Readonly<Record<SuggestionTab, number>>> = { drawing: 320, textMode: 283 };

interface BoxPlace {
  readonly left: number;
  readonly top: number;
  /** By how much the box has to be lower than usual. */
  readonly shortage: number;
}

export const suggestionBoxPositioner = {
  /** Where in the window the box goes. */
  calculatePosition: (
    tab: SuggestionTab,
    anchor: ZoomPos,
    mathTypeElement: Element | null,
    preferPosition: PreferPosition,
  ): BoxPlace =>
    fitIntoWindow(
      zoomRectGeometry.resolveFixLeftTop(anchor),
      tab === "categories" ? 324 : 282,
      heights[tab] ?? 314,
      preferPosition,
      popupPlacement.findRightEdge(mathTypeElement),
    ),
};

function fitIntoWindow(
  anchor: { readonly left: number; readonly top: number },
  width: number,
  height: number,
  preferPosition: PreferPosition,
  rightEdge: number,
): BoxPlace {
  const overLine = anchor.top - lineClearance;
  let { left, top } = anchor;
  let lowest = window.innerHeight - bottomMargin;
  if (top + height > lowest) {
    if (preferPosition === "default") top = Math.max(highestTop, lowest - height);
    else if (overLine - highestTop > lowest - top) {
      top = Math.max(highestTop, overLine - height);
      lowest = overLine;
    }
  }
  if (left + width > rightEdge) left = rightEdge - width - rightMargin;
  return { left, top, shortage: Math.max(0, top + height - lowest) };
}
