/*
 * Pins the numbers behind page layout: defaults filled into stored settings, margins between
 * lines, font sizes, unit conversion and the limits of a page. Most cases are table rows compared
 * exactly, so a change in where a value is rounded shows up here. The spacing tests walk a whole
 * run of lines, because a margin depends on the neighbours.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "../records/modelFactory.ts";
import type { FontSizeValue, LineStyle, PageSettings, PageSize } from "../records/types.ts";
import { fontSizeResolver } from "./fontSizeResolver.ts";
import { lengthUnits } from "./lengthUnits.ts";
import { pageSettingsDefaults } from "./pageSettingsDefaults.ts";
import { pageSizePresets, pageSizeValidator } from "./pageSizePresets.ts";
import { paragraphSpacing } from "./paragraphSpacing.ts";

describe("stored settings", () => {
  const { getOrDefault, default: defaults } = pageSettingsDefaults;

  // Undefined must give the very same object, so callers can compare by identity; an empty record
  // only has to be equal to it.
  test("without any, everybody gets the one default record", () => {
    expect(getOrDefault(undefined)).toBe(defaults);
    expect(getOrDefault({})).toEqual(defaults);
  });

  // The right side lists just what differs from the defaults. Zero sizes and an unknown font fall
  // back, whereas an empty object or array counts as a stored value and stays.
  test.each<[PageSettings, PageSettings]>([
    [
      { fontSize: 0, textLineHeight: 0 },
      { fontSize: 15, textLineHeight: 1.4 },
    ],
    [{ isDarkMode: true }, { isDarkMode: true }],
    [{ mathFontName: "Fira" }, { mathFontName: "Fira" }],
    [{ mathFontName: "Gone" as "Fira" }, { mathFontName: "Asana" }],
    [
      { spellCheck: {}, imageCaptions: [] },
      { spellCheck: {}, imageCaptions: [] },
    ],
  ])("%j is read as %j", (stored, read) => {
    expect(getOrDefault(stored)).toEqual({ ...defaults, ...read });
  });

  // The page size keeps its identity and gains no default width, so whoever reads it must cope
  // with missing fields.
  test("nested records are taken whole, unknown fields left out", () => {
    const pageSize = { height: 500 };
    const merged = getOrDefault({ pageSize, old: 1 } as PageSettings);
    expect(merged.pageSize).toBe(pageSize);
    expect(merged).not.toHaveProperty("old");
  });
});

describe("space between lines", () => {
  /** Top and bottom margins down an area, as the editor walks it. */
  function walk(styles: readonly (LineStyle | undefined)[], settings: PageSettings, isRoot = true) {
    const lines = styles.map((style) => modelFactory.createPureTextLine("a", style));
    const { extractSpacing, resolveCurrentLineMarginForSpacing } = paragraphSpacing;
    // Each step settles one line and hands over the spacing of the next, so that result has to
    // become the current one; extracting it afresh would lose what the step changed.
    let previous: ReturnType<typeof extractSpacing> | undefined;
    let current = lines[0] && extractSpacing(lines[0], settings, isRoot);
    return lines.map((_, index) => {
      const next = lines[index + 1];
      const step = resolveCurrentLineMarginForSpacing(previous, current, next, settings, isRoot);
      previous = current;
      current = step.nextSpacing;
      const { beforeSpacingSet, afterSpacingSet } = step.resolvedSpacing;
      return [beforeSpacingSet, afterSpacingSet];
    });
  }
  const paragraph = {
    rootLevel: { before: 0.5, after: 1 },
    listItem: { before: 0.2, after: 0.2 },
  };
  const plain = undefined;

  // The gap between two lines is the larger of the upper one's after and the lower one's before,
  // and the lower line carries it as its top margin. With after 1 and before 0.5 the second line
  // gets 1 and the first gets 0 below; the last line keeps its own after.
  test.each<[string, (LineStyle | undefined)[], PageSettings, boolean, number[][]]>([
    [
      "no settings",
      [plain, plain],
      {},
      true,
      [
        [0, 0],
        [0, 0],
      ],
    ],
    [
      "the larger one counts",
      [plain, plain, plain],
      { paragraph },
      true,
      [
        [0.5, 0],
        [1, 0],
        [1, 1],
      ],
    ],
    [
      "own spacing",
      [plain, { pSpacing: { before: 2, after: 0 } }],
      { paragraph },
      true,
      [
        [0.5, 0],
        [2, 0],
      ],
    ],
    [
      "a heading has none",
      [{ listType: "section" }, plain],
      { paragraph },
      true,
      [
        [0, 0],
        [0.5, 1],
      ],
    ],
    [
      "list items",
      [{ listType: "order" }, { listType: ["*"] }],
      { paragraph },
      false,
      [
        [0.2, 0],
        [0.2, 0.2],
      ],
    ],
    ["nested text without setting", [plain], { paragraph }, false, [[0, 0]]],
  ])("%s", (_, styles, settings, isRoot, margins) => {
    expect(walk(styles, settings, isRoot)).toEqual(margins);
  });
});

// The columns after the size are CSS, pixels at a base of 15, ratio and LaTeX. Pixels come from
// the unrounded ratio: 1.728 * 15 is 25.92, where 1.73 would give 25.95. An absolute 13.1 pixels
// is 9.825 points, with a line skip of 1.2 times that, 11.79.
test.each<
  [FontSizeValue | undefined, string | number | undefined, number, number, string | undefined]
>([
  [undefined, undefined, 15, 1, undefined],
  ["\\LARGE", "1.73em", 25.92, 1.73, "\\LARGE"],
  ["\\unknown", "1em", 15, 1, "\\unknown"],
  [{ value: 1.2345 }, "1.2345em", 18.52, 1.2345, "\\fontsize{1.23em}{1.48em}\\selectfont"],
  [{ fType: "", value: 1.2 }, "1.2em", 18, 1.2, "\\fontsize{1.2em}{1.44em}\\selectfont"],
  [{ fType: "absolute", value: 13.1 }, 13.1, 13.1, 0.87, "\\fontsize{9.825}{11.79}\\selectfont"],
])("font size %j", (size, css, pixels, ratio, latex) => {
  expect(fontSizeResolver.getCssFontSizeStyle(size)).toBe(css);
  expect(fontSizeResolver.getAbsoluteFontSize(size, 15)).toBe(pixels);
  expect(fontSizeResolver.getFontSizeRatio(size, 15)).toBe(ratio);
  expect(fontSizeResolver.getFontSizeLatex(size)).toBe(latex);
});

describe("page size", () => {
  // Conversion goes through whole pixels: 20 px is 5.29 mm and shows as 5, and 8.27 inches are
  // 793.92 px, so 794. Equal units return the value untouched, with all its decimals.
  test.each([
    [8.27, "inch", "px", 794],
    [11.69, "inch", "cm", 29.69],
    [20, "px", "mm", 5],
    [297, "mm", "px", 1123],
    [2.54, "cm", "inch", 1],
    [1.23456, "cm", "cm", 1.23456],
  ] as const)("%f %s in %s is %f", (value, from, to, result) => {
    expect(lengthUnits.convert(value, from, to)).toBe(result);
  });

  test("a preset overrides the numbers, an unknown one does not", () => {
    const { widthFromKey, heightFromKey } = pageSizePresets;
    expect(widthFromKey("a4", 123, "cm", "mm")).toBe(210);
    expect(widthFromKey("gone", 123, "mm", "mm")).toBe(123);
    expect(heightFromKey(undefined, undefined, undefined, "px")).toBe(1122);
  });

  // Twelve inches are 1152 pixels and get cut to 1000, and a negative margin becomes 0. Without a
  // margin record, the width still loses 40 pixels.
  test("margins stay in a workable range", () => {
    const margin = { left: 12, top: 1, right: 1, bottom: -1, unit: "inch" } as const;
    const clamped = { left: 1000, top: 96, right: 96, bottom: 0, unit: "px" };
    expect(pageSizePresets.getMaringOrDefaultInPixel(margin)).toEqual(clamped);
    expect(pageSizePresets.calculatePageWidthCoutingPadding(700, undefined)).toBe(660);
  });

  const sides = { left: 20, top: 15, right: 20, bottom: 20 };
  // Messages must match in number and order. A left margin of 1001 breaks its own limit and also
  // leaves no content width on the preset page, hence two.
  test.each<[PageSize, RegExp[]]>([
    [{}, []],
    [{ width: 100 }, []],
    [{ width: 80 }, [/Content Width/]],
    [{ height: 100_035 }, []],
    [{ height: 100_036 }, [/Content Height/]],
    [{ presetSize: "a4", margin: { ...sides, left: 1001 } }, [/^Margin/, /Content Width/]],
  ])("%j is judged", (size, messages) => {
    const found = pageSizeValidator.validate(size);
    expect(found).toEqual(messages.map((message) => expect.stringMatching(message)));
  });
});
