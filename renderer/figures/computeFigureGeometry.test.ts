/*
 * Checks how stored figure data becomes settings, label texts and geometry, and how the geometry
 * cache forgets. One sample template is registered before all tests, and small helpers draw it
 * with whatever data a case changes. Expected coordinates are in the diagram's pixels, after the
 * drawing was fitted into the box between `p1` and `p2`.
 */
import { beforeAll, describe, expect, test } from "vitest";
import { computeFigureGeometry } from "./computeFigureGeometry.ts";
import { FigureGeometryCache } from "./FigureGeometryCache.ts";
import { figureOf, registerSample, sampleTemplate } from "./figureFixture.ts";
import {
  activeTemplateLabels,
  figureLabelFontSize,
  figureLabelSizeSetting,
  figureLabelText,
  resolveFigureParameters,
} from "./figureSettings.ts";
import { drawingTemplateRegistry } from "./templates/drawingTemplateRegistry.ts";
import type { DrawingTemplate, ScientificFigureData } from "./types.ts";

/**
 * Set in `beforeAll`, so it can be used inside tests but not in the `test.each` tables, which are
 * built earlier.
 */
let template: DrawingTemplate;
beforeAll(() => {
  template = registerSample();
});

type Data = Partial<ScientificFigureData>;
const draw = (data?: Data) => computeFigureGeometry(figureOf(data));
const at = (x: number, y: number) => ({ x, y });
/**
 * Throws for a missing label, so that a test fails with its key and not at a property of
 * undefined.
 */
const labelOf = (data: Data, key: string) => {
  const label = draw(data).labels.find((one) => one.key === key);
  if (!label) throw new Error(`No label ${key}`);
  return label;
};

describe("stored data that can't be used gives way to the template's own", () => {
  // A length of 1000 is limited to 200, while text, NaN and a kind of 1 give way to the defaults.
  // The unknown `other` is left out.
  test.each<[object | undefined, object]>([
    [undefined, { length: 100, count: 3, kind: 0 }],
    [
      { length: 1000, count: 2.5, kind: 1 },
      { length: 200, count: 3, kind: 0 },
    ],
    [
      { length: "40", count: Number.NaN, kind: 2, other: 1 },
      { length: 100, count: 3, kind: 2 },
    ],
  ])("parameters %j", (parameters, resolved) => {
    // The cast lets the cases hold values that the type forbids, as stored data might.
    const data = { figure: "sample", parameters } as ScientificFigureData;
    expect(resolveFigureParameters(data)).toEqual(resolved);
  });

  // An empty text is a choice and stays empty, whereas a number falls back to the template's "L".
  // Plain text is cut to 48 characters, but not if the label has a model.
  test.each<[object, string]>([
    [{}, "L"],
    [{ labels: { rod: "" } }, ""],
    [{ labels: { rod: 5 } }, "L"],
    [{ labels: { rod: "x".repeat(60) } }, "x".repeat(48)],
    [{ labels: { rod: "x".repeat(60) }, labelModels: { rod: {} } }, "x".repeat(60)],
    [{ labels: { rod: "M" }, showLabels: false }, ""],
  ])("text of a label in %j", (data, text) => {
    expect(figureLabelText({ figure: "sample", ...data }, "rod")).toBe(text);
  });

  // `mathFontSize` goes before `fontSize`. An absolute 600 is limited to 72 in the setting itself,
  // while 0.5 stays in the setting and just the pixels are raised to 1.
  test.each<[object, unknown, number]>([
    [{}, "\\normalsize", 17],
    [{ mathFontSize: "\\Large" }, "\\Large", 24.48],
    [
      { mathFontSize: { fType: "absolute", value: 600 }, fontSize: 90 },
      { fType: "absolute", value: 72 },
      72,
    ],
    [{ mathFontSize: { fType: "absolute", value: 0.5 } }, { fType: "absolute", value: 0.5 }, 1],
  ])("size of labels in %j", (data, setting, pixels) => {
    expect(figureLabelSizeSetting(data, "math")).toEqual(setting);
    expect(figureLabelFontSize(data)).toBe(pixels);
  });
});

test("the drawing keeps its proportions and stands in the middle of its box", () => {
  // The box is given from right to left and is 640 wide, so its middle is (320, 110). The drawing
  // isn't stretched to that width: its line stays 100 long.
  const { labels, paths, points } = draw({ p1: at(640, 0), p2: at(0, 220) });
  expect(paths).toEqual([{ lines: [{ p1: at(260, 110), p2: at(360, 110) }] }]);
  expect(points).toEqual([at(260, 110)]);
  expect(labels.map(({ text }) => text)).toEqual(["L", "ball", "100 cm"]);
  // The label is attached to the middle of the line, from 260 to 360, and stands 17 above it.
  expect(labels[0]).toMatchObject({ attachment: at(310, 110), p: at(310, 93), rotation: 0 });
});

test.each([
  ["moved inside", 120, 20],
  ["moved to the middle of a smaller one", 80, -10],
])("a drawing that reaches out of its box is %s, wherever its numbers end", (_, width, from) => {
  const key = `narrow${width}`;
  const viewport = { width, height: 220 };
  drawingTemplateRegistry.register({ ...sampleTemplate, key, viewport });
  // Both lengths must start at the same x, so the drawing doesn't slide while a length is edited.
  // In the box of 120 the longer line ends at 120; in the one of 80 it reaches from -10 to 90,
  // around the middle at 40.
  for (const length of [100, 50]) {
    const { paths } = draw({
      figure: key,
      parameters: { length },
      p1: at(0, 0),
      p2: at(width, 220),
    });
    expect(paths[0]?.lines[0]).toEqual({ p1: at(from, 110), p2: at(from + length, 110) });
  }
});

test("a user's placement turns and is mirrored with the figure", () => {
  const labelPlacements = { rod: { ...at(10, 0), leader: "auto" as const } };
  const shiftOf = (data: Data) => labelOf({ ...data, labelPlacements }, "rod").layoutShift;
  expect(shiftOf({})).toEqual(at(10, 0));
  expect(shiftOf({ flipX: true })).toEqual(at(-10, 0));
  // Turning leaves small rounding errors, so the value is compared approximately.
  expect(shiftOf({ rotation: 90 })?.y).toBeCloseTo(10);
  expect(
    computeFigureGeometry(figureOf({ labelPlacements }), undefined, true).labels[0],
  ).not.toHaveProperty("layoutShift");
});

test("labels that can be edited are those in use whose rule holds", () => {
  const keysWith = (data: Data) =>
    activeTemplateLabels(template, resolveFigureParameters(figureOf(data).data), draw(data)).map(
      ({ key }) => key,
    );
  expect(keysWith({})).toEqual(["rod"]);
  // Hiding the labels doesn't change which of them can be edited; the kind does.
  expect(keysWith({ parameters: { kind: 2 }, showLabels: false })).toEqual(["rod", "ball"]);
});

test("the cache forgets what was used longest ago, and never keeps what is too large", () => {
  // Room for two. Reading 60 again makes 70 the oldest, so 80 pushes out 70, and the later request
  // for 70 gives a new object.
  const cache = new FigureGeometryCache(2);
  const get = (length: number, from = cache) =>
    from.get(template, {
      parameters: { length, kind: 0, count: 3 },
      scale: 1,
      fontSize: 17,
      textFontSize: 15,
      showLabels: true,
      // With constant texts the length alone tells the keys apart.
      label: () => "",
    });
  const [first, second] = [get(60), get(70)];
  expect(get(60)).toBe(first);
  get(80);
  expect(get(60)).toBe(first);
  expect(get(70)).not.toBe(second);
  // A geometry with even one line costs at least 6, more than the 5 allowed, so both calls
  // interpret the template anew.
  const tiny = new FigureGeometryCache(2, 5);
  expect(get(60, tiny)).not.toBe(get(60, tiny));
});
