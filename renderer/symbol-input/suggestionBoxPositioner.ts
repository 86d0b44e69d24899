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

export const suggestionBoxPositioner = {
  /** Where in the window the box goes. */
  calculatePosition: (
    tab: SuggestionTab,
    anchor: ZoomPos,
    mathTypeElement: Element | null,
    preferPosition: PreferPosition,
  ): { readonly left: number; readonly top: number } =>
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
) {
  const { innerHeight } = window;
  let { left, top } = anchor;
  if (top + height > innerHeight - bottomMargin) {
    const above = anchor.top - height - lineClearance;
    if (preferPosition === "default")
      top = Math.max(highestTop, innerHeight - height - bottomMargin);
    else if (above >= highestTop) top = above;
  }
  if (left + width > rightEdge) left = rightEdge - width - rightMargin;
  return { left, top };
}
