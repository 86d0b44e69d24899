import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { scrollIntoView } from "../../editor-view/lazy/paintNearWindow.ts";
import type { CursorContext, MathTypeFuncs } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { domQuery, type ScrollOffsets } from "../../ui/dom/domQuery.ts";
import { scrollContainment } from "../../ui/dom/scrollContainment.ts";

/** What stays free between the caret and the edges of what is visible, in screen pixels. At the
 * bottom lies the bar with zoom and word count, which would cover the end of the caret's line, and at
 * the left the one with the items to insert. */
const margins = { top: 100, belowMessage: 20, bottom: 56, left: 84, right: 30 };
/** The bars of the touch view are larger, and its keys lie over the text at the bottom. */
const touchMargins = { ...margins, top: 130, bottom: 90 };
const findMargins = () => (appEnvironment.isMobileOrTablet() ? touchMargins : margins);

/** How near an edge a drag's pointer has the page scroll. */
const dragEdge = 20;

type Point = Pick<MouseEvent, "clientX" | "clientY">;

/** Keeps the caret inside the visible part of the page that the editor stands in. */
export class EditorScrollHandler extends EditorHandler {
  private scrollElement: HTMLElement | null = null;
  private viewHeight = 0;
  private readonly viewSize = new ResizeObserver(() => this.followHeight());

  override readonly forBlocks: Partial<MathTypeFuncs> = {
    scrollToBlock: (block) => {
      const { scrollElement } = this;
      // The page may be on its way to the caret beside the block, and would go on from there.
      domQuery.finishAnimation(scrollElement);
      const left = scrollElement?.scrollLeft;
      scrollIntoView(block, { block: "nearest" });
      // A wide block in a narrow window would push the beginnings of all lines out of it.
      if (left !== undefined) scrollElement?.scrollTo({ left });
    },
  };

  setScrollElement(element: HTMLElement | null): void {
    if (this.scrollElement && this.scrollElement !== element) {
      domQuery.stopAnimation(this.scrollElement);
    }
    this.scrollElement = element;
    this.viewSize.disconnect();
    this.viewHeight = 0;
    if (element) this.viewSize.observe(element);
  }

  /** A window that gets lower, as for an on-screen keyboard, keeps a caret in view that was there. */
  private followHeight(): void {
    const { scrollElement, viewHeight: before } = this;
    const caret = this.target.handlers.editorCursorHandler?.getCursorHTMLElement();
    if (!scrollElement) return;
    this.viewHeight = scrollElement.clientHeight;
    if (!caret || this.viewHeight === 0 || this.viewHeight >= before) return;
    const { bottom, top } = caret.getBoundingClientRect();
    const view = scrollElement.getBoundingClientRect();
    if (bottom > view.top && top < view.top + before) this.scrollOnZoomChange();
  }

  getScrollSelector(): HTMLElement | string {
    return scrollContainment.getScrollSelector(this.scrollElement);
  }

  scrollToPositionIfNotInView(context: CursorContext = {}): void {
    const { target } = this;
    if (target.isReadOnly() || target.isRestrictedView() || !target.getSafeSelected()) return;
    if (this.isBesideTallBlock(context) || this.isInSelectedBlock(context)) return;
    if (this.scrollFormula()) target.coordinator.placeOverlays();
    if (!this.findExpectedOffsets()) return;
    // Keys can come faster than the page moves: each would start its slow beginning anew, while the
    // caret runs out of the window.
    domQuery.finishAnimation(this.scrollElement);
    domQuery.scrollTo(this.scrollElement, this.findExpectedOffsets);
  }

  /** Some blocks show a part of a long formula, and scroll by themselves. Returns whether one moved. */
  private scrollFormula(): boolean {
    const { handlers } = this.target;
    const line = handlers.editorCursorHandler?.getCursorPosition()?.line;
    const caret = handlers.editorCursorHandler?.getCursorHTMLElement();
    const scroller = line?.closest(".role-scrolled-formula");
    if (!scroller || !caret) return false;
    const view = scroller.getBoundingClientRect();
    const shift = findShift(caret.getBoundingClientRect().left, view.left + 12, view.right - 12);
    const { scrollLeft } = scroller;
    scroller.scrollLeft += shift / this.target.getDocZoomContainer().zoomRatio;
    return scroller.scrollLeft !== scrollLeft;
  }

  /** A press or a page key asks for a place in view. The caret is only out of view then when it stands
   * beside a block taller than that, such as a bibliography, whose part in view is what is wanted. */
  private isBesideTallBlock({ direction, requestGeoPos }: CursorContext): boolean {
    const caret = this.target.handlers.editorCursorHandler
      ?.getCursorHTMLElement()
      ?.getBoundingClientRect();
    const view = this.scrollElement?.getBoundingClientRect();
    if (!requestGeoPos || direction || !caret || !view) return false;
    return caret.bottom < view.top || caret.top > view.bottom;
  }

  /** A selected block has no caret in the text: what is pressed, drawn or moved in a large drawing lies
   * in its part in view. Keys that lead to a block ask for its beginning. */
  private isInSelectedBlock({ direction }: CursorContext): boolean {
    const { cursorPos, isCursorControlled } = this.target.getContainerModel();
    const view = this.scrollElement?.getBoundingClientRect();
    if (!isCursorControlled || direction || !cursorPos || !view) return false;
    const block = cursorPos.attachGeoPosElement.getBoundingClientRect();
    return (
      block.top < view.bottom - findMargins().bottom &&
      block.bottom > view.top + margins.belowMessage &&
      block.left < view.right - margins.right &&
      block.right > view.left + margins.left
    );
  }

  scrollOnZoomChange(): void {
    const expected = this.findExpectedOffsets();
    if (!expected) return;
    domQuery.stopAnimation(this.scrollElement);
    domQuery.setValues(this.scrollElement, expected);
  }

  /** Returns what scrolls back to where the page is now. */
  keepPosition(): () => void {
    const element = this.scrollElement;
    const { scrollLeft = 0, scrollTop = 0 } = element ?? {};
    return () => {
      domQuery.stopAnimation(element);
      element?.scrollTo(scrollLeft, scrollTop);
    };
  }

  /**
   * Returns what scrolls the text back to where it stands now, when it has been pushed away from
   * above: the caret's line, or the first one in view if the caret is elsewhere.
   */
  keepText(): () => void {
    const element = this.scrollElement;
    const line = element && this.findShownLine(element);
    const top = line?.getBoundingClientRect().top ?? 0;
    return () => {
      if (!line?.isConnected) return;
      const shift = line.getBoundingClientRect().top - top;
      if (shift !== 0) element?.scrollBy({ top: shift, behavior: "instant" });
    };
  }

  private findShownLine(element: HTMLElement): Element | null | undefined {
    const view = element.getBoundingClientRect();
    const caret = this.target.handlers.editorCursorHandler
      ?.getCursorHTMLElement()
      ?.getBoundingClientRect();
    const findAt = (x: number, y: number) =>
      document
        .elementsFromPoint(x, y)
        .map((each) => each.closest("line"))
        .find((line) => line && element.contains(line));
    const isShown = caret && caret.top > view.top && caret.bottom < view.bottom;
    const atCaret = isShown && findAt(caret.left, (caret.top + caret.bottom) / 2);
    const page = this.target.getMathTypeHtmlElement()?.getBoundingClientRect() ?? view;
    return atCaret || findAt(page.left + page.width / 2, view.top + margins.top);
  }

  /** Scrolls by what is visible and takes the caret along; at its ends the page can't follow. */
  movePage(direction: 1 | -1, extend: boolean): void {
    const { scrollElement: scroller, target } = this;
    const root = target.getEditorHtmlElement();
    const caret = target.handlers.editorCursorHandler?.getCursorHTMLElement();
    if (!scroller || !root || !caret) return;
    const { height, left, top } = caret.getBoundingClientRect();
    const view = scroller.getBoundingClientRect();
    const distance = direction * (view.height - margins.top);
    domQuery.stopAnimation(scroller);
    const start = scroller.scrollTop;
    // Below the text there is only paper.
    const toEnd = root.getBoundingClientRect().bottom - (view.bottom - margins.bottom);
    scroller.scrollTop += Math.min(distance, Math.max(0, toEnd));
    const rest = distance - (scroller.scrollTop - start);
    const found = this.findShownText({ clientX: left, clientY: top + height / 2 + rest });
    if (found) target.handleSelectFromPosition(found.element, found.point, extend);
  }

  /** What of the text is at a point or, for one beside it, where the visible text is nearest. */
  findShownText({
    clientX,
    clientY,
  }: Point): { element: HTMLElement; point: MouseEvent } | undefined {
    const { scrollElement, target } = this;
    const root = target.getEditorHtmlElement();
    if (!root) return undefined;
    // Bars and messages may lie over the text.
    const findAt = (x: number, y: number) => {
      const hits = document.elementsFromPoint(x, y);
      const element = hits.find((each) => root.contains(each) && target.ownsEventTarget(each));
      return element && build(element, x, y);
    };
    const build = (element: Element, x: number, y: number) => ({
      element: element as HTMLElement,
      point: new MouseEvent("mousemove", { clientX: x, clientY: y }),
    });
    const text = root.getBoundingClientRect();
    const view = findView(scrollElement ?? document.documentElement);
    const x = clamp(clientX, Math.max(text.left, view.left), Math.min(text.right, view.right) - 1);
    const y = clamp(clientY, Math.max(text.top, view.top), Math.min(text.bottom, view.bottom) - 1);
    // Wide blocks go on at the right of the text, and at its left are only their buttons.
    return findAt(Math.max(clientX, x), clientY) ?? findAt(x, y) ?? build(root, x, y);
  }

  /** Moves the page on while a drag's pointer stands at an edge of what is visible, the faster the
   * further out. Who has begun there must go on towards the edge. Returns whether the page moved. */
  scrollForDrag(start: Point, { clientX, clientY }: Point): boolean {
    const { scrollElement: scroller, target } = this;
    const root = target.getEditorHtmlElement();
    if (!scroller || !root) return false;
    const view = findView(scroller);
    const right = findShift(
      clientX,
      Math.min(start.clientX, view.left + dragEdge),
      Math.max(start.clientX, view.right - dragEdge),
    );
    const down = findShift(
      clientY,
      Math.min(start.clientY, view.top + dragEdge),
      Math.max(start.clientY, view.bottom - dragEdge),
    );
    // Below the text there is only paper.
    const toEnd = root.getBoundingClientRect().bottom - (view.bottom - margins.bottom);
    const { scrollLeft, scrollTop } = scroller;
    scroller.scrollBy({
      left: findDragStep(right),
      top: Math.min(findDragStep(down), Math.max(0, toEnd)),
      behavior: "instant",
    });
    return scroller.scrollLeft !== scrollLeft || scroller.scrollTop !== scrollTop;
  }

  override cleanUp(): void {
    this.viewSize.disconnect();
    domQuery.stopAnimation(this.scrollElement);
  }

  /** Only the axes on which the caret is out of view. */
  private readonly findExpectedOffsets = (): ScrollOffsets | undefined => {
    const caret = this.target.handlers.editorCursorHandler?.getCursorHTMLElement();
    if (!this.scrollElement || !caret) return undefined;
    const { scrollLeft, scrollTop } = this.scrollElement;
    const { height, left, top } = caret.getBoundingClientRect();
    const { clientHeight, clientWidth } = document.documentElement;
    const free = findMargins();
    // Messages above the page and panels at its sides leave it less than the window.
    const view = this.scrollElement.getBoundingClientRect();
    const topEdge = Math.max(free.top, view.top + free.belowMessage);
    const down = findShift(top + height / 2, topEdge, clientHeight - free.bottom);
    const leftEdge = Math.max(0, view.left) + free.left;
    const rightEdge = Math.min(clientWidth, view.right) - free.right;
    const right = findShift(left, leftEdge, rightEdge);
    // At its start the page can't follow a caret near the window's edge.
    const expectedTop = Math.max(0, scrollTop + down);
    let expectedLeft = Math.max(0, scrollLeft + right);
    // Back to the beginnings of the lines, not only to a word that has gone to the next one.
    if (right < 0 && left + scrollLeft <= rightEdge) expectedLeft = 0;
    if (right > 0 && this.isBehindBlock(leftEdge + right)) expectedLeft = scrollLeft;
    if (expectedTop === scrollTop && expectedLeft === scrollLeft) return undefined;
    return {
      ...(expectedTop !== scrollTop && { scrollTop: expectedTop }),
      ...(expectedLeft !== scrollLeft && { scrollLeft: expectedLeft }),
    };
  };

  /** Behind a block that fills its line and begins left of the place. What is typed there goes to the
   * line below. */
  private isBehindBlock(place: number): boolean {
    const cm = this.target.getContainerModel();
    return (
      modelQueries.isSingeLineBlockInLine(cm.getSelectedLine()) &&
      cm.leafCursorSelected?.charIndex === 1 &&
      (cm.cursorPos?.line.getBoundingClientRect().left ?? 0) < place
    );
  }
}

/** Where the content shows: the scroll bars lie at the right and at the bottom of that. */
function findView(scroller: HTMLElement): Pick<DOMRect, "left" | "top" | "right" | "bottom"> {
  const { left, top } = scroller.getBoundingClientRect();
  return { left, top, right: left + scroller.clientWidth, bottom: top + scroller.clientHeight };
}

/** How far the content has to move for the place to lie between the two. */
function findShift(place: number, from: number, to: number): number {
  if (place < from) return place - from;
  return Math.max(0, place - to);
}

/** Slow enough at the window's edge to stop at a line, and bounded where the pointer is far outside. */
const findDragStep = (shift: number): number => clamp(shift * 0.4, -30, 30);

function clamp(value: number, from: number, to: number): number {
  return Math.max(from, Math.min(value, to));
}
