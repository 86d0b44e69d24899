// Which matches of a search are in view, and where the page has to scroll for one that isn't.
import { geoPositionBuilder } from "../../editor-view/caret/geoPositionBuilder.ts";
import type { ZoomPos, ZoomRect } from "../../editor-view/types.ts";
import { domQuery } from "../../ui/dom/domQuery.ts";
import { matchPositions } from "../find/matchPositions.ts";
import type { FindEntry } from "../types.ts";

interface Viewport {
  readonly scrollSelector: HTMLElement | string | undefined;
}

/** What stays free around the beginning of a match, above it where nothing stands over the page. */
const margins = { top: 30, bottom: 50, left: 64, right: 120 };

export const highlightViewport = {
  /** The index of the first match in view, by the first rectangle of each entry. */
  findRectIndexInView({
    entries,
    lineRects,
    scrollSelector,
  }: Viewport & {
    readonly entries: readonly FindEntry[];
    readonly lineRects: readonly { readonly rects: readonly ZoomRect[] }[];
  }): number {
    const view = findView(scrollSelector);
    const found = lineRects.findIndex(({ rects: [first] }) => {
      return view && first && isInView(getTopInView(first, view), view, 0);
    });
    return entries
      .slice(0, Math.max(0, found))
      .reduce((sum, entry) => sum + matchPositions.countMatches(entry), 0);
  },

  /** The scroll positions that bring the place into view, below what stands over the page. */
  calculate({
    findAndReplaceElement: panel,
    pos,
    scrollSelector,
  }: Viewport & {
    readonly pos: ZoomPos;
    readonly findAndReplaceElement: Element | null | undefined;
  }): { readonly scrollTop?: number; readonly scrollLeft?: number } {
    const view = findView(scrollSelector);
    if (!view) return {};
    const marginTop = Math.max(
      margins.top,
      panel ? panel.getBoundingClientRect().bottom - view.top : 0,
    );
    const top = getTopInView(pos, view);
    const scrollLeft = findScrollLeft(pos, view);
    return {
      ...(!isInView(top, view, marginTop) && {
        scrollTop: Math.max(0, top + view.scroller.scrollTop - marginTop),
      }),
      ...(scrollLeft !== view.scroller.scrollLeft && { scrollLeft }),
    };
  },
};

interface View {
  readonly scroller: HTMLElement;
  readonly top: number;
  readonly left: number;
}

function findView(selector: HTMLElement | string | undefined): View | undefined {
  const [scroller] = domQuery.toElements(selector);
  if (!scroller) return undefined;
  // The page's own root moves with what it scrolls.
  const isPage = scroller === document.documentElement;
  const { left, top } = isPage ? { left: 0, top: 0 } : scroller.getBoundingClientRect();
  return { scroller, left, top };
}

const getTopInView = (pos: ZoomPos, view: View): number =>
  geoPositionBuilder.fromPos(pos).toTopAbsolute() - view.top;

function findScrollLeft(pos: ZoomPos, view: View): number {
  const { clientWidth, scrollLeft } = view.scroller;
  const left = geoPositionBuilder.fromPos(pos).toAbsolute().absLeft - view.left;
  const kept = Math.max(margins.left, Math.min(left, clientWidth - margins.right));
  return Math.max(0, scrollLeft + left - kept);
}

/** At its start the page can't bring a match any lower. */
const isInView = (top: number, { scroller }: View, marginTop: number): boolean =>
  (top >= marginTop || scroller.scrollTop === 0) && top < scroller.clientHeight - margins.bottom;
