/*
 * Checks the stretch state of delimiters by building it, feeding it back and clearing it, and then
 * the size rules it shares with other drawings. The inputs are pixels at a font size of 20.
 */
import { expect, it } from "vitest";
import { bracketSizes } from "./bracketSizes.ts";
import { bracketStretchState } from "./bracketStretchState.ts";

// The symmetric brace spans twice 25.5, or 51 px, so its factor is 0.6 + 31 / 140, which is 23 /
// 28.
it.each([
  [
    "a parenthesis from the baseline",
    [30, 12, false, "open-parenthesis", undefined],
    { hiddenSpanMarginTop: "0.45em", calculatedHalfTop: 30, fontSizeEm: 0.888, height: "2.1em" },
  ],
  [
    "a symmetric brace",
    [30, 12, true, "open-brace", undefined],
    {
      hiddenSpanMarginTop: "-0.2em",
      calculatedHalfTop: 25.5,
      fontSizeEm: 23 / 28,
      height: "2.55em",
    },
  ],
  [
    "a bracket in a family that measures its ascent",
    [30, 12, false, "open-bracket", 0.9],
    { hiddenSpanMarginTop: "0.6em", calculatedHalfBottom: 12, fontSizeEm: 1, height: "2.1em" },
  ],
  [
    "a symmetric brace in such a family",
    [30, 12, true, "open-brace", 0.9],
    { hiddenSpanMarginTop: "0.675em", hiddenSpanAlignSelf: "flex-start", height: "2.55em" },
  ],
  [
    "a low symmetric angle",
    [16, 4, true, "open-angle", undefined],
    { calculatedHalfTop: 11.5, calculatedHalfBottom: 8.5, height: "1.15em" },
  ],
] as const)("stretches %s", (_, [top, bottom, symmetric, name, ascent], expected) => {
  const stretch = (previous: object) =>
    bracketStretchState.constructManageState(top, bottom, 20, symmetric, name, previous, ascent);
  const state = stretch({});
  expect(state).toMatchObject(expected);
  // The same measurements must not produce a new state.
  expect(stretch(state as object)).toBe("unchanged");
  expect(bracketStretchState.clearCustomHeight(state as object)).toEqual({});
});

it("sizes delimiters by their shape", () => {
  // 20 px is within 1.4 font sizes, so the width is 20 / 2.6, rounded.
  expect(bracketSizes.bracketWitdhFromHeight(20, 20, "open-brace")).toBe(8);
  expect(bracketSizes.bracketWitdhFromHeight(60, 20, "open-brace")).toBe(14);
  // The extra height of 70 px just reaches the cap of 0.5.
  expect(bracketSizes.fontSizeEmByHeight(90, 20, "open-brace")).toBeCloseTo(1.1);
  expect(bracketSizes.bracketNameToLatex("close-slash")).toBe("\\backslash");
  expect(bracketSizes.bracketNameToLatex("top-brace")).toBe("none");
});
