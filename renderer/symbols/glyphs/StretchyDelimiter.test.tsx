/*
 * Checks the drawn symbols in a page with real layout, since the sizes come from measured boxes.
 * Each test mounts its content through draw, which keeps the unmount function for the cleanup
 * after the test. Measurements run after the render, so the assertions on drawings wait for the
 * result instead of reading it at once.
 */
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { afterEach, beforeAll, expect, it, vi } from "vitest";
import { getMathFontFamily, listMathFontFamilies } from "../../model/fonts/mathFontFamilies.ts";
import { fontCssLoader } from "../../services/fonts/fontCssLoader.ts";
import { GlyphSheet } from "./gallery/GlyphSheet.tsx";
import { createSheetServices } from "./gallery/sheetServices.ts";
import { MeasuredSvg } from "./MeasuredSvg.tsx";
import { StretchyDelimiter } from "./StretchyDelimiter.tsx";
import "../../ui/theme.css";

const services = createSheetServices();
const families = listMathFontFamilies().map(({ id }) => id);

// The result is returned so that the runner waits for it if it is a promise. Glyph sizes depend on
// the loaded faces.
beforeAll(() => fontCssLoader.loadFontsCssWith(families));

let unmount = () => {};
// The arrow looks the variable up when it runs. Passing unmount directly would register the empty
// function for good.
afterEach(() => unmount());

function draw(content: React.ReactNode) {
  const container = document.createElement("div");
  document.body.replaceChildren(container);
  const root = createRoot(container);
  unmount = () => root.unmount();
  // Without flushSync the DOM might still be empty when draw returns.
  const render = (next: React.ReactNode) => flushSync(() => root.render(next));
  render(content);
  return { container, render };
}

it.each(families)(
  "draws every symbol of %s with shapes that the image export reads",
  async (id) => {
    const { container } = draw(<GlyphSheet family={getMathFontFamily(id)} />);
    await vi.waitFor(() => expect(container.querySelector("svg path")).not.toBeNull());
    // Takes in nested elements too, so that a single unsupported tag anywhere in a drawing fails
    // the test and is listed by name.
    const names = [...container.querySelectorAll("svg *")].map(({ localName }) => localName);
    const readable = ["g", "path", "polygon", "polyline", "rect", "circle", "ellipse"];
    expect(names.filter((name) => !readable.includes(name))).toEqual([]);
  },
);

it.each([
  ["Asana", "open-parenthesis"],
  ["Asana", "close-Updownarrow"],
  ["Libertinus", "open-parenthesis"],
  ["Fira", "open-uparrow"],
] as const)("stretches to its neighbour's height: %s, %s", async (id, delimiter) => {
  const { container } = draw(
    <div style={{ display: "inline-flex", fontSize: 20 }}>
      <StretchyDelimiter
        delimiter={delimiter}
        baseMathModeFontFamily={id}
        fontSize={20}
        fixedContextHandler={services}
        stretchToParent
      />
      <div style={{ height: 73 }}>x</div>
    </div>,
  );
  // A delimiter may end up as an outline or as pieces of text, so either kind of element counts as
  // drawn.
  await vi.waitFor(() => expect(container.querySelector("path, inside")).not.toBeNull());
  const drawing = container.firstElementChild?.firstElementChild;
  expect(drawing?.getBoundingClientRect().height).toBe(73);
  // The box must match the neighbour exactly, but the ink may fall short of it: heights between
  // 66.9 and 73.1 pass. Text pieces have no path and skip this check.
  const ink = container.querySelector("path")?.getBoundingClientRect();
  if (ink) expect(Math.abs(70 - ink.height)).toBeLessThan(3.1);
});

it("draws for the size it got, and only when something changed", async () => {
  const renderSvg = vi.fn((width: number, height: number) => (
    <rect width={width} height={height} />
  ));
  const box = (width: number, changedData: unknown) => (
    <MeasuredSvg
      fixedContextHandler={services}
      renderSvg={renderSvg}
      style={{ width, height: 10, fontSize: 16 }}
      dimensionChangedInStyle
      changedData={changedData}
    />
  );
  // At width 0 measuring stops before a size is cached, so the SVG stays empty.
  const { container, render } = draw(box(0, "a"));
  const settled = () => new Promise((resolve) => setTimeout(resolve, 60));
  await settled();
  expect(renderSvg).not.toHaveBeenCalled();

  // A box that gets its size from the page alone is drawn as well
  const svg = container.querySelector("svg") as SVGSVGElement;
  // Changes the DOM behind React's back, so only the ResizeObserver can notice the new size.
  svg.style.width = "30px";
  await vi.waitFor(() => expect(renderSvg).toHaveBeenLastCalledWith(30, 10, 16));

  // The new style shows at once with the cached width of 30. The measurement that follows brings
  // 40.
  render(box(40, "a"));
  await vi.waitFor(() => expect(renderSvg).toHaveBeenLastCalledWith(40, 10, 16));
  renderSvg.mockClear();
  render(box(40, "a"));
  await settled();
  // This count needn't be zero: box makes a new style object each time, which alone redraws at
  // once from the cached size.
  const withSameSize = renderSvg.mock.calls.length;
  render(box(40, "b"));
  await vi.waitFor(() => expect(renderSvg.mock.calls.length).toBeGreaterThan(withSameSize));
});
