/*
 * Checks in a real layout how elements are found from a root, measured without their edges, and
 * scrolled by wheel or animation. Each test writes its own page into the body, which is emptied
 * afterwards.
 */
import { afterEach, expect, test, vi } from "vitest";
import { domQuery } from "./domQuery.ts";
import { scrollContainment } from "./scrollContainment.ts";

function addPage(html: string): HTMLElement {
  document.body.innerHTML = html;
  return document.body.firstElementChild as HTMLElement;
}

afterEach(() => document.body.replaceChildren());

// A leading `>` means children of the root itself, in each part of a list. `#1` is no valid
// selector, as an id there can't start with a bare digit, and `:is` drops it; `\33 ` is the
// escaped 3.
test.each([
  [">bar-a>i", ["1"]],
  [">bar-a>i, > bar-b > i", ["1", "2"]],
  [">bar-a, i", ["a", "1", "2", "3"]],
  ["i:is(#1, #\\33 )", ["3"]],
  [">i", []],
  [" ", []],
  [undefined, []],
])("%j relative to its root", (selector, ids) => {
  const root = addPage(
    '<div><bar-a id="a"><i id="1"></i></bar-a><bar-b><i id="2"></i><p><i id="3"></i></p></bar-b></div>',
  );
  expect(domQuery.queryAll(root, selector).map(({ id }) => id)).toEqual(ids);
});

test("the content size leaves out padding and border", () => {
  const element = addPage(
    '<div style="box-sizing:border-box;width:100px;height:40px;padding:5px;border:1px solid"></div>',
  );
  // Padding and border take 2 * 5 + 2 * 1 = 12 pixels from each direction: 100 - 12 = 88, and 40 -
  // 12 = 28 for the height.
  expect(domQuery.contentSize(element, "width")).toBe(88);
  expect(domQuery.contentSize(element, "height")).toBe(28);
  expect(domQuery.contentSize(window, "width")).toBe(document.documentElement.clientWidth);
});

/**
 * 400 pixels of content in a height of 100 leave 300 as the largest `scrollTop`.
 */
const list = '<div style="height:100px;overflow:auto"><p style="margin:0;height:400px"></p></div>';

test("a wheel turn over a list's end stops at the end", () => {
  const area = addPage(list);
  scrollContainment.registerEventToFixScroll(area);
  const turn = (deltaY: number) => {
    // `deltaMode` 1 counts in lines, not pixels: three lines fit in from 200, but pass the end
    // from 290.
    const event = new WheelEvent("wheel", { deltaY, deltaMode: 1, cancelable: true });
    area.dispatchEvent(event);
    return event.defaultPrevented;
  };
  area.scrollTop = 200;
  expect(turn(3)).toBe(false);
  area.scrollTop = 290;
  expect(turn(3)).toBe(true);
  // A dispatched wheel event scrolls nothing by itself, so the handler has set this.
  expect(area.scrollTop).toBe(300);
  area.scrollTop = 10;
  expect(turn(-3)).toBe(true);
  expect(area.scrollTop).toBe(0);
});

test("the reader's own scrolling stops an animation", async () => {
  const area = addPage(list);
  const done = vi.fn();
  domQuery.animateTo(area, { scrollTop: 300 }, 60, done);
  area.dispatchEvent(new WheelEvent("wheel"));
  // Twice the length of the animation, which would have ended by now.
  await new Promise((resolve) => setTimeout(resolve, 120));
  expect(area.scrollTop).toBeLessThan(300);
  expect(done).not.toHaveBeenCalled();

  domQuery.animateTo(area, { scrollTop: 300 }, 20, done);
  await vi.waitFor(() => expect(done).toHaveBeenCalledOnce());
  expect(area.scrollTop).toBe(300);
});

test("the page scrolls to a place that moves on the way there", async () => {
  const area = addPage(list);
  let place = 100;
  domQuery.scrollTo(area, () => ({ scrollTop: place }), 20);
  // Changed after the call: the target has to be asked for again on the way.
  place = 250;
  await vi.waitFor(() => expect(area.scrollTop).toBe(250));
});
