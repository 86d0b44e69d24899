/*
 * Turns a width in pixels into a brace made of the font's horizontal glyphs. The width becomes a
 * length in font units, a size variant or an assembly is chosen for it, and the result is placed
 * in an SVG whose wrapper leaves room for a label. Families with design-sized braces keep a
 * variant at its natural size, so there the box adapts to the ink and not the ink to the box.
 */
import type { ReactElement } from "react";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { buildGlyphConstruction, nearestGlyphVariant } from "./glyphConstruction.ts";
import { inkHeight, inkWidth, placeConstruction } from "./placeConstruction.tsx";

/** The brace over or under a formula, from the font; nothing when the font has none. */
export function horizontalBraceConstruction(
  family: MathFontFamilyRecord,
  width: number,
  fontSize: number,
  under: boolean,
): ReactElement | undefined {
  const source = family.source?.();
  const char = under ? "⏟" : "⏞";
  if (!source?.horizontal[char]) return undefined;
  const unit = fontSize / source.unitsPerEm;
  // An empty formula still asks for one pixel, since a target of 0 would give no construction.
  const target = Math.max(width, 1) / unit;
  let construction = buildGlyphConstruction(source, char, target, true);
  if (!construction) return undefined;

  const isDesignSized = family.horizontalBraces?.finiteVariantSizing === "design";
  const nearest =
    construction.mode === "variant" && isDesignSized
      ? nearestGlyphVariant(source, char, target, true)
      : undefined;
  const glyph = nearest && source.glyphs[nearest.glyph];
  let boxWidth = width;
  let offset = 0;
  // With width 100, ink of 110 widens the box to 110, and ink of 90 keeps the box at 100 with 5
  // free on either side.
  if (nearest && glyph) {
    construction = {
      ...construction,
      placements: [{ glyph: nearest.glyph, x: 0, y: 0 }],
      bounds: glyph.bounds,
      fit: 1,
    };
    const drawnWidth = inkWidth(glyph.bounds) * unit;
    boxWidth = Math.max(width, drawnWidth);
    offset = (boxWidth - drawnWidth) / 2;
  }
  const scale = unit * construction.fit;
  const height = inkHeight(construction.bounds) * scale;
  // The box ends with the ink, and a label follows at the point.
  const labelGap = 0.12 * fontSize;
  return (
    <brace-top-wrapper
      className={`${family.svg?.classPrefix}-horizontal-brace`}
      data-math-source-bounds={isDesignSized ? "true" : undefined}
      style={{
        width: boxWidth,
        height,
        flexShrink: 0,
        [under ? "marginBottom" : "marginTop"]: labelGap,
      }}
    >
      <svg
        aria-hidden="true"
        width={boxWidth}
        height={height}
        style={{ overflow: "visible", display: "block" }}
      >
        {placeConstruction(family, char, construction, scale, offset, 0)}
      </svg>
    </brace-top-wrapper>
  );
}
