/*
 * Checks the parser by writing its blocks back as a short LaTeX-like string, which shows scripts,
 * dots and upright runs at once. Ids are not compared.
 */
import { expect, test } from "vitest";
import type { Block } from "../../model/records/types.ts";
import { getMathTextBlocks, unitPattern } from "./mathTextBlocks.ts";

/** As LaTeX has it, with upright letters in quotes. */
const write = (blocks: readonly Block[] = []): string =>
  blocks
    .map(({ style, text, ...block }) => {
      if (block.type !== "composite") return style ? `"${text}"` : text;
      // The order of these entries is the order of the output: index before power, so "SO₄²⁻" ends
      // in _{4}^{2-}. Missing elements write nothing.
      const { indexValue, powerValue, value } = block.elements;
      const scripts = { _: indexValue, "^": powerValue, [`${text} `]: value };
      return Object.entries(scripts)
        .map(([sign, editor]) => (editor ? `${sign}{${write(editor.lines[0]?.blocks)}}` : ""))
        .join("");
    })
    .join("");

test.each([
  ["Vₘₐₓ′", 'V_{"max"}′'],
  ["uᵢ₊₁ⱼ", "u_{i+1j}"],
  ["σᵧ / x₁²", "𝜎_{y} / x_{1}^{2}"],
  ["σ*(2p), x* = 3*4", "𝜎^{*}(2p), x^{*}=3*4"],
  ["2Q\u0307ₕ", "2\\dot {Q}_{h}"],
  ["−Im Z (Ω)", '−"Im" Z "(Ω)"'],
  ["SO₄²⁻", '"SO"_{4}^{2-}'],
  ["V₁", "V_{1}"],
  ["T(eq) = r − sin x", 'T(eq)=r−"sin" x'],
])("the formula %s has scripts of its own and upright names", (text, expected) => {
  expect(write(getMathTextBlocks(text, "id"))).toBe(expected);
});

// In the last case the space before the plus stays, since spaces around it go only when something
// follows.
test.each([
  ["-5 m³/day", '-5" m"^{3}"/day"'],
  ["25°C", '25"°C"'],
  ["2x² + ", "2x^{2} + "],
])("the unit of %s is upright", (text, expected) => {
  expect(write(getMathTextBlocks(text, "id", unitPattern))).toBe(expected);
});
