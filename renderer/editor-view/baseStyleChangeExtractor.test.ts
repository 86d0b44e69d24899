/*
 * Checks which keys of an edited style end up in the style's own record.
 */
import { expect, test } from "vitest";
import { baseStyleChangeExtractor } from "./baseStyleChangeExtractor.ts";

test("only what the user changed becomes the style's own", () => {
  const { extractBaseChanged } = baseStyleChangeExtractor;
  const base = {};
  const merged = { color: "red", bold: false };
  expect(extractBaseChanged({ color: "red", bold: true }, { base, merged })).toEqual({
    bold: true,
  });
  // Compared by identity: an equal copy of `base` would fail here.
  expect(extractBaseChanged({ ...merged }, { base, merged })).toBe(base);
  expect(extractBaseChanged({ bold: false }, { base: { color: "red" }, merged })).toEqual({
    color: undefined,
  });
});
