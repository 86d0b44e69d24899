/*
 * Runs the font services against a browser's own font engine, since parsing, layout and measuring
 * of faces happen there. Family names pass through the catalogue to the loader, and the bytes that
 * come back are turned into browser font faces. The later tests measure what was drawn: text on
 * the page, a drawing shown as an image, and signs on a canvas. Loading is awaited before
 * measuring, because a browser otherwise uses a fallback font.
 */
import { expect, it } from "vitest";
import { listMathFontFamilies } from "../../model/fonts/mathFontFamilies.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { missingFontFamilies } from "./fontAvailability.ts";
import { fontCssLoader } from "./fontCssLoader.ts";
import { fontsDataLoader } from "./fontsDataLoader.ts";
import { fontsInfo } from "./fontsInfo.ts";
import { pictureFonts } from "./pictureFonts.ts";

const families = [
  ...listMathFontFamilies().map(({ id }) => id),
  "Arial",
  "Times New Roman",
  "Courier New",
  "Computer Modern Serif",
  "Computer Modern Sans",
  "Computer Modern Typewriter",
  "Thicker Computer Modern Serif",
];

it.for(families)("loads every face of %s in the browser", async (family, { skip }) => {
  // For a missing family the loader gives an empty map, so the comparison of names below would
  // fail.
  if ((await missingFontFamilies()).has(family)) skip("This font can't be had here");
  const names = fontsInfo.getFontFullNameList(family);
  const data = await fontsDataLoader.loadFontsDataFromFamilyNames([family]);
  // The order counts too: the loader keeps the order of the catalogue, although the files are
  // fetched side by side.
  expect([...data.keys()]).toEqual(names);
  for (const [name, { data: bytes }] of data) {
    // Bytes that the browser can't parse reject here, which fails the test before the status is
    // read.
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
  // There is no await here: for a name that isn't shipped the loader returns undefined itself, not
  // a promise of it.
  expect(fontsDataLoader.loadFontDataIfRequire("Verdana", false, false)).toBeUndefined();
});

it.each([
  ["Arial", 0.22216796875, 0.8330078125],
  ["Times New Roman", 0.27783203125, 0.77783203125],
  ["Courier New", 0.60009765625, 0.60009765625],
])("sets %s in the same widths on every machine, however small", (family, narrow, wide) => {
  const text = document.body.appendChild(document.createElement("span"));
  text.style.font = `7px ${family}`;
  const widthOf = (letter: string) => {
    text.textContent = letter.repeat(100);
    // A hundred letters at 7px make 700, so this is the width of one letter as a fraction of the
    // font size. An "i" in Arial is about 1.555 pixels wide; rounded to 2 whole pixels it would
    // give 0.286 instead of 0.222.
    return text.getBoundingClientRect().width / 700;
  };
  expect(widthOf("i")).toBeCloseTo(narrow, 3);
  expect(widthOf("m")).toBeCloseTo(wide, 3);
  text.remove();
});

it("gives a drawing that is shown as an image the same letters", async () => {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="40"><text x="0" y="30"
    style="font-family: Arial; font-size: 20px; font-weight: bold">${"m".repeat(10)}</text></svg>`;
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(await pictureFonts.embed(drawing))}`;
  // Until the image is decoded, drawing it could leave the canvas blank.
  await image.decode();
  const canvas = new OffscreenCanvas(300, 40).getContext("2d") as OffscreenCanvasRenderingContext2D;
  canvas.drawImage(image, 0, 0);
  const { data } = canvas.getImageData(0, 0, 300, 40);
  // A column has ink if one of its 40 pixels has an alpha above 100, which passes over faint
  // edges. Alpha is the fourth byte of a pixel: for x 5 and y 1 it is at (300 + 5) * 4 + 3 = 1223.
  const columns = Array.from({ length: 300 }, (_, x) =>
    Array.from({ length: 40 }, (_, y) => data[(y * 300 + x) * 4 + 3] ?? 0).some((ink) => ink > 100),
  );
  // Ten letters of 17.78 pixels, the last one a little narrower than its room.
  expect(Math.abs(columns.lastIndexOf(true) - 176)).toBeLessThan(2);
});

it.each(["Asana", "StixTwo"])("centres the dots of %s between two signs", async (family) => {
  await fontCssLoader.loadFontFullName(family);
  const canvas = new OffscreenCanvas(1, 1).getContext("2d") as OffscreenCanvasRenderingContext2D;
  canvas.font = `100px ${mathFontTables.mathFontFamilyFromKey("default", family)}`;
  const middleOf = (sign: string) => {
    const { actualBoundingBoxAscent, actualBoundingBoxDescent } = canvas.measureText(sign);
    // Ascent counts upwards from the baseline and descent downwards, so half their difference is
    // the height of the sign's middle. An ascent of 30 and a descent of -20 give 25.
    return (actualBoundingBoxAscent - actualBoundingBoxDescent) / 2;
  };
  expect(Math.abs(middleOf("⋯") - middleOf("⋅"))).toBeLessThan(3);
});
