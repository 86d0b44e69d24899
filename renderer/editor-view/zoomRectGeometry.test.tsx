/*
 * Checks the conversion between window pixels and document pixels, then the code built on it: drag
 * tracking, styles that undo the zoom, and the search for the nearest rectangle. Where no real
 * layout is needed, elements get a made-up bounding rectangle, so the expected numbers follow by
 * hand from (window − root corner) / zoom. Only the wrapped text test draws a real fixture,
 * because line boxes come from layout.
 */
import { expect, test, vi } from "vitest";
import { geoPositionBuilder } from "./caret/geoPositionBuilder.ts";
import { nearestRectSearch } from "./caret/nearestRectSearch.ts";
import { DocZoomContainer, FixedDocZoomContainer } from "./editor/DocZoomContainer.ts";
import { renderFixture, textLine } from "./renderedFixture.ts";
import { reverseZoomStyles } from "./reverseZoomStyles.ts";
import { ZoomAwareDragTracker } from "./ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "./zoomRectGeometry.ts";

/** An editor at zoom 1.5 whose root stands at (100, 80) of the window. */
function createZoomed(): DocZoomContainer {
  const zc = new DocZoomContainer();
  zc.zoomRatio = 1.5;
  zc.mtElement = place(100, 80, 900, 900);
  return zc;
}

/**
 * The element is never attached; only its measured rectangle matters. DOMRect takes a width and
 * height, so the edges are turned into sizes first.
 */
function place(left: number, top: number, right: number, bottom: number): HTMLElement {
  const element = document.createElement("div");
  element.getBoundingClientRect = () => new DOMRect(left, top, right - left, bottom - top);
  return element;
}

test("rectangles and points go to document pixels and back", () => {
  const zc = createZoomed();
  const rect = zoomRectGeometry.getBCRect(place(400, 230, 550, 260), zc);
  // Left is (400 − 100) / 1.5 = 200 and top is (230 − 80) / 1.5 = 100; right and bottom follow the
  // same way.
  expect(rect).toEqual({ left: 200, top: 100, right: 300, bottom: 120, zc });
  expect(zoomRectGeometry.toAbsoluteRect(rect)).toEqual({
    left: 400,
    top: 230,
    right: 550,
    bottom: 260,
  });

  const pos = { left: 200, top: 50, zc };
  // 200 × 1.5 + 100 = 400 and 50 × 1.5 + 80 = 155.
  expect(zoomRectGeometry.resolveFixLeftTop(pos)).toEqual({ left: 400, top: 155 });
  const abs = geoPositionBuilder.fromPos(pos).toAbsolute();
  // An absolute position is taken to document pixels and back, so it must land where the relative
  // one did.
  expect(zoomRectGeometry.resolveFixLeftTop(abs)).toEqual({ left: 400, top: 155 });
  const screen = new FixedDocZoomContainer(zc.mtElement);
  // With the fixed container the window's 400 comes through unscaled and unshifted.
  expect(zoomRectGeometry.getBCRect(place(400, 230, 550, 260), screen).left).toBe(400);
  // Zeros are valid coordinates, so the check must not depend on truthiness.
  expect(zoomRectGeometry.isRelativePos({ left: 0, top: 0, zc })).toBe(true);
  // The middle of 200 and 300 is 250, plus 1; the bottom 120 has −1 added.
  expect(geoPositionBuilder.fromRect(rect).pickBuild("middle", "bottom", { x: 1, y: -1 })).toEqual({
    left: 251,
    top: 119,
    zc,
  });
});

test.each([1, 2])("at zoom %d the page gives the same document pixels", (zoom) => {
  const { zc, find } = renderFixture(
    textLine("<block>hello world this is wrapped text now and then once more</block>"),
    {
      zoom,
    },
  );
  const rects = zoomRectGeometry.getBCRects(find("block"), zc);
  // A blank that hangs at the end of its line has a rectangle of its own.
  const starts = rects.filter(({ left }) => left === 0);
  // Dividing by 22.4 and rounding turns each top into a row number, which must be the same at both
  // zooms.
  expect(starts.map(({ top }) => Math.round(top / 22.4))).toEqual([0, 1, 2]);
});

test("a drag reports document pixels from the base element's corner", () => {
  const tracker = new ZoomAwareDragTracker({ cacheBaseRect: true }, createZoomed);
  tracker.setBaseElement(place(250, 230, 700, 700));
  tracker.onMoving = vi.fn();
  tracker.mouseDown(new MouseEvent("mousedown", { clientX: 250, clientY: 230 }), undefined);
  document.dispatchEvent(new MouseEvent("mousemove", { clientX: 280, clientY: 260 }));
  tracker.cancel();
  // The press is on the base element's corner, so the travel and the offset from that corner
  // agree: 30 window pixels / 1.5 = 20.
  expect(tracker.onMoving).toHaveBeenCalledWith(
    expect.objectContaining({ left: 20, top: 20 }),
    expect.objectContaining({ left: 20, top: 20 }),
    expect.anything(),
    expect.anything(),
  );
});

test("a control keeps its size on the screen", () => {
  const { applyReverseZoomStyle } = reverseZoomStyles;
  const style = { transform: "translate(0, -100%)" };
  const settings = { zoomIgnoreRange: [1, 1.25], zoomInDelta: -0.25 } as const;
  const transformAt = (zoomRatio: number) =>
    applyReverseZoomStyle({}, { zoomRatio }, undefined, settings)?.transform?.trim();

  // With nothing to undo, the very same object comes back, not a copy.
  expect(applyReverseZoomStyle(style, { zoomRatio: 1 })).toBe(style);
  expect(applyReverseZoomStyle(style, { zoomRatio: 2 })).toEqual({
    transform: "translate(0, -100%) scale(0.5)",
    transformOrigin: "left top",
  });
  // 1 / 0.8 = 1.25; 1.25 is still inside the ignored range, whose end is included; 1.5 − 0.25 =
  // 1.25, and 1 / 1.25 = 0.8.
  expect([0.8, 1.25, 1.5].map(transformAt)).toEqual(["scale(1.25)", undefined, "scale(0.8)"]);
});

test("the nearest rectangle on a side, touching ones only when entering from outside", () => {
  const zc = new DocZoomContainer();
  const items = [
    { rect: { left: 0, top: 0, right: 10.4, bottom: 10, zc } },
    { rect: { left: 0, top: 10, right: 5, bottom: 30, zc } },
  ];
  const at = (left: number, top: number) => ({ left, top, zc });
  const { findNearestLeftRects, findNearestTopRects, findNearestBottomRects } = nearestRectSearch;
  // The first rectangle ends at 10.4, which is 0.2 past the point. The loose mode still takes it
  // as lying to the left, while the strict one passes on to the one ending at 5.
  expect(findNearestLeftRects(items, at(10.2, 5), "loose-as-outside-in")).toBe(items[0]);
  expect(findNearestLeftRects(items, at(10.2, 5), "strict-as-in-sibling")).toBe(items[1]);
  // The point is on the shared edge at 10: the second rectangle counts as below, but the first
  // does not count as above.
  expect(findNearestBottomRects(items, at(0, 10))).toBe(items[1]);
  expect(findNearestTopRects(items, at(0, 10))).toBeNull();
  expect(nearestRectSearch.findNearestVerticalStackOfRect(items, at(0, 10))).toBe(items[0]);
});
