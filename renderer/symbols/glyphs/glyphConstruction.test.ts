/*
 * Checks how a construction is chosen and assembled, first on tiny invented fonts whose numbers
 * can be followed by hand, then on glyph data read from disk. The last test holds a family record
 * against the font that its numbers come from.
 */
import { existsSync, readFileSync } from "node:fs";
import { describe, expect, it, type TestContext } from "vitest";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import type { GlyphPart, MathFontSource } from "../../model/fonts/mathFontRecord.ts";
import {
  assembleGlyphParts,
  buildGlyphConstruction,
  nearestGlyphVariant,
} from "./glyphConstruction.ts";

/**
 * Connectors of 50 at both ends of an advance of 100 mean that two neighbours can overlap by 50 at
 * most.
 */
const part = (glyph: string, extender = false): GlyphPart => ({
  glyph,
  start: 50,
  end: 50,
  advance: 100,
  extender,
});

/**
 * Each pair gives an advance and an ink height that differ, so a test can tell which of the two a
 * result was measured by. There are no parts, so nothing can be assembled beyond the last variant.
 */
function source(variants: readonly (readonly [advance: number, ink: number])[]) {
  return {
    minConnectorOverlap: 10,
    glyphs: Object.fromEntries(
      variants.map(([advance, ink]) => [`g${advance}`, { bounds: [0, 0, 5, ink], width: 5 }]),
    ),
    vertical: {
      "(": { variants: variants.map(([advance]) => ({ glyph: `g${advance}`, advance })) },
    },
    horizontal: {},
  } as unknown as MathFontSource;
}

describe("choosing a variant", () => {
  it("takes the first one that reaches the length, or the one with the nearest ink", () => {
    const font = source([
      [13, 12],
      [19, 18],
    ]);
    // An advance of 13 falls short of 14, so the second variant is taken, yet the fit is measured
    // by its ink of 18.
    expect(buildGlyphConstruction(font, "(", 14)).toMatchObject({
      mode: "variant",
      placements: [{ glyph: "g19" }],
      fit: 14 / 18,
      repeats: 0,
    });
    // Here only ink counts: 12 is 2 away from 14, while 18 is 4 away.
    expect(nearestGlyphVariant(font, "(", 14)?.glyph).toBe("g13");
    // On equal distance the earlier one stays
    expect(nearestGlyphVariant(font, "(", 15)?.glyph).toBe("g13");
  });

  it.each([
    ["no length", 0],
    ["a negative one", -3],
    ["not a number", Number.NaN],
    ["more than the largest variant without parts", 20],
  ])("gives nothing for %s", (_, target) => {
    expect(buildGlyphConstruction(source([[13, 12]]), "(", target)).toBeUndefined();
  });
});

describe("assembling parts", () => {
  const parts = [part("bottom"), part("middle", true), part("top")];

  it("uses the fewest repeats and gives every joint the same share of its play", () => {
    // One repeat makes three parts, which reach at most 300 - 2 * 10 = 280. Two repeats reach 400
    // - 3 * 10 = 370; the 60 too many are shared by three joints, so each overlaps by 10 + 20 = 30
    // and the parts lie 70 apart.
    const assembly = assembleGlyphParts(parts, 310, 10);
    expect(assembly).toMatchObject({ repeats: 2, length: 310, overlaps: [30, 30, 30] });
    expect(assembly?.parts.map(({ offset }) => offset)).toEqual([0, 70, 140, 210]);
  });

  it("gives the longest assembly when nothing reaches the length", () => {
    // 1022 repeats make 1024 parts with 1023 joints at the least overlap: 102400 - 10230 = 92170.
    expect(assembleGlyphParts(parts, 1e6, 10)).toMatchObject({ repeats: 1022, length: 92170 });
  });

  it("refuses joints that can't overlap enough", () => {
    // The demanded overlap of 60 is more than the connectors' 50.
    expect(assembleGlyphParts(parts, 310, 60)).toBeUndefined();
  });
});

// The set-up builds what it can get on the machine; STIX Two comes with it.
function readGlyphData(folder: string, { skip }: TestContext): MathFontSource {
  const file = new URL(`../../../fonts/${folder}/glyphs.json`, import.meta.url);
  // Skipping ends the test at once, so the read below isn't reached. STIX Two is exempt: if its
  // file is absent, the test fails instead of being skipped.
  if (folder !== "stix-two" && !existsSync(file)) skip("This font can't be had here");
  return JSON.parse(readFileSync(file, "utf8"));
}

// Unlike it.each, it.for hands over the test context as second argument, which the reader needs
// for skipping.
it.for(["fira", "stix-two", "libertinus"])(
  "the glyph data of %s cover 1 em and 10 em wherever the font has parts",
  (folder, context) => {
    const font = readGlyphData(folder, context);
    for (const horizontal of [false, true]) {
      const entries = Object.entries(horizontal ? font.horizontal : font.vertical);
      for (const [char, { parts }] of entries) {
        if (!parts) continue;
        for (const length of [1000, 10000]) {
          const built = buildGlyphConstruction(font, char, length, horizontal);
          // A construction that is missing altogether fails here too, as undefined isn't greater
          // than any number.
          expect(built?.fit, `${char} at ${length}`).toBeGreaterThan(0.4);
          expect(built?.fit, `${char} at ${length}`).toBeLessThan(1.2);
        }
      }
    }
  },
);

it("has the numbers of Libertinus Math that the record repeats", (context) => {
  const font = readGlyphData("libertinus", context);
  const { svg, accents, integral } = getMathFontFamily("Libertinus");
  // Compared exactly, so the record must hold the very quotient and not a rounded one.
  expect(font.radicalRuleThickness / font.unitsPerEm).toBe(svg?.delimiterInsetEm);
  expect(font.upperLimitGapMin / font.unitsPerEm).toBe(accents?.gapEm);
  // Bounds run left, bottom, right, top; only the vertical two are used.
  const [, bottom, , top] = font.integrals["\\int"]?.bounds ?? [0, 0, 0, 0];
  // The limits' places follow from the ink: a top of 1000 units would give 0.1 - 1 = -0.9.
  // Closeness is to two decimals, so the record may be rounded here.
  expect(integral?.side.inline.editor.upper).toBeCloseTo(0.1 - top / 1000);
  expect(integral?.side.inline.editor.lower).toBeCloseTo(bottom / 1000 - 0.16);
});
