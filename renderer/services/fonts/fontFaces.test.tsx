import { expect, it } from "vitest";
import { listMathFontFamilies } from "../../model/mathFontFamilies.ts";
import { missingFontFamilies } from "./fontAvailability.ts";
import { fontCssLoader } from "./fontCssLoader.ts";
import { fontsDataLoader } from "./fontsDataLoader.ts";
import { fontsInfo } from "./fontsInfo.ts";

const families = [
  ...listMathFontFamilies().map(({ id }) => id),
  "Computer Modern Serif",
  "Computer Modern Sans",
  "Computer Modern Typewriter",
  "Thicker Computer Modern Serif",
];

it.each(families)("loads every face of %s in the browser", async (family) => {
  if ((await missingFontFamilies()).has(family)) return;
  const names = fontsInfo.getFontFullNameList(family);
  const data = await fontsDataLoader.loadFontsDataFromFamilyNames([family]);
  expect([...data.keys()]).toEqual(names);
  for (const [name, { data: bytes }] of data) {
    const face = await new FontFace("Test", bytes).load();
    expect(face.status, name).toBe("loaded");
  }
});

it("loads a family's faces and its glyph data for a document", async () => {
  await fontCssLoader.loadFontsCssWith(["helvet", "StixTwo", "StixTwo"]);
  expect(document.fonts.check('16px "StixTwo-Mathbb"')).toBe(true);
  const [stixTwo] = listMathFontFamilies().filter(({ id }) => id === "StixTwo");
  expect(stixTwo?.source?.()?.unitsPerEm).toBe(1000);
  expect(
    await fontsDataLoader.loadFontDataIfRequire("Computer Modern Serif", true, false),
  ).toMatchObject({ fullName: "Computer Modern Serif-Bold" });
  expect(fontsDataLoader.loadFontDataIfRequire("Arial", false, false)).toBeUndefined();
});
