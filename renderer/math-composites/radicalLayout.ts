// Where the radicand and the degree of a root stand against the sign that is drawn for a height.
import type { MathFontFamilyRecord, MathFontSource } from "../model/fonts/mathFontRecord.ts";
import { type RadicalDegreeBoxStyle, radicalGeometry } from "../model/geometry/radicalGeometry.ts";
import { buildGlyphConstruction } from "../symbols/glyphs/glyphConstruction.ts";
import { inkWidth } from "../symbols/glyphs/placeConstruction.tsx";

/** A degree never reaches further over the sign than this, in em. */
const deepestKern = -0.55;

/** In em, from the sign's left and lower edge. */
interface Sign {
  readonly width: number;
  readonly barThickness: number;
  /** The top of the short stroke at the left, over which the degree stands. */
  readonly hookTop: number;
  /** The foot of the sign: the degree reaches into the opening over it. */
  readonly foot: number;
}

export const radicalLayout = {
  contentOffsetEm(family: MathFontFamilyRecord, heightEm: number): number {
    const sign = measureSign(family, heightEm);
    // The polygon's long stroke leans further out the taller it is.
    if (!sign) return 0.88 + heightEm / 15;
    // The bar begins inside the sign.
    return sign.width - sign.barThickness + (family.radical.contentGapEm ?? 0);
  },

  degreeBoxStyle(
    family: MathFontFamilyRecord,
    heightEm: number,
    degreeWidthEm: number | undefined,
  ): RadicalDegreeBoxStyle {
    const { degree } = family.radical;
    const sign = measureSign(family, heightEm);
    if (!sign) return radicalGeometry.radicalDegreeBoxStyle(heightEm, degree, degreeWidthEm);
    const kern = degree.kernAfterEm + (degree.kernAfterAdjustmentEm ?? 0) - sign.foot;
    const settings = {
      ...degree,
      hookTopEm: degree.hookTopEm + sign.hookTop,
      kernAfterEm: Math.max(kern, deepestKern),
    };
    return radicalGeometry.radicalDegreeBoxStyle(heightEm, settings, degreeWidthEm);
  },
};

/** Nothing for a family without glyph data, whose sign is a polygon. */
function measureSign(family: MathFontFamilyRecord, heightEm: number): Sign | undefined {
  const source = family.source?.();
  if (!source || family.radical.renderer !== "opentype") return undefined;
  const construction = buildGlyphConstruction(source, "√", heightEm * source.unitsPerEm);
  const lowest = construction?.placements[0]?.glyph;
  if (!construction || !lowest) return undefined;
  const scale = construction.fit / source.unitsPerEm;
  const hook = findHook(source, lowest);
  return {
    width: inkWidth(construction.bounds) * scale,
    barThickness: source.radicalRuleThickness * scale,
    hookTop: (hook.top - construction.bounds[1]) * scale,
    foot: (hook.foot - construction.bounds[0]) * scale,
  };
}

interface Hook {
  readonly top: number;
  readonly foot: number;
}

const hooks = new WeakMap<MathFontSource, Map<string, Hook>>();

/** Font units. The hook is the highest point well before the lowest one. */
function findHook(source: MathFontSource, glyph: string): Hook {
  const known = hooks.get(source) ?? new Map<string, Hook>();
  hooks.set(source, known);
  let hook = known.get(glyph);
  if (!hook) {
    const numbers = source.glyphs[glyph]?.path.match(/-?\d+(\.\d+)?/g)?.map(Number) ?? [];
    const points = numbers.flatMap((x, index) =>
      index % 2 === 0 ? [{ x, y: numbers[index + 1] ?? 0 }] : [],
    );
    const lowest = Math.min(...points.map(({ y }) => y));
    const foot = Math.min(...points.filter(({ y }) => y === lowest).map(({ x }) => x));
    const top = Math.max(...points.filter(({ x }) => x < 0.65 * foot).map(({ y }) => y));
    hook = { top, foot };
    known.set(glyph, hook);
  }
  return hook;
}
