/*
 * Checks that lookups by id and by CSS value share one default record, and that a style key and
 * family together give the expected font stack.
 */
import { expect, it } from "vitest";
import { getMathFontFamily, mathFontFamilyFromCss } from "./mathFontFamilies.ts";
import { mathFontTables } from "./mathFontTables.ts";

const { mathFontFamilyFromKey } = mathFontTables;

it("answers every unknown family with the default record", () => {
  for (const id of ["toString", "", undefined]) expect(getMathFontFamily(id).id).toBe("legacy");
  expect(mathFontFamilyFromCss('"Times New Roman", serif').id).toBe("legacy");
  // Only the first name counts: its quotes go, then "-Mathbf", which leaves "Fira".
  expect(mathFontFamilyFromCss('"Fira-Mathbf", Fira-Math, Asana').id).toBe("Fira");
});

// The "ptm" base font changes the `\text` row alone, as no other stack equals the sans text stack.
it.each([
  ["\\mathcal", "Fira", mathFontFamilyFromKey("\\mathcal", "Asana")],
  ["\\text", "Libertinus", "'Times New Roman', Times, serif"],
  ["raw", "StixTwo", "StixTwo, Asana"],
  ["\\mathbf", "Fira", "Fira-Mathbf, Fira-Math, Fira, Asana-Math, Asana"],
  ["unknown", "Libertinus", "Libertinus-Math, Libertinus, Asana-Math, Asana"],
  ["toString", "Asana", "Asana-Math, Asana"],
])("sets %s of %s in its stack", (style, family, stack) => {
  expect(mathFontFamilyFromKey(style, family, "characters", "ptm")).toBe(stack);
});
