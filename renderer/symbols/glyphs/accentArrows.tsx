// Arrows over and under formulas: by the font's horizontal construction, or by a longer shaft.
import type { CSSProperties, ReactElement, Ref } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import type { DrawingRef } from "./drawingRefFactory.ts";
import { buildGlyphConstruction } from "./glyphConstruction.ts";
import { MeasuredSvg } from "./MeasuredSvg.tsx";
import { arrowOutlineFor, OutlineArrow, stretchArrowOutline } from "./OutlineArrow.tsx";
import { areSizes, inkHeight, inkWidth, placeConstruction } from "./placeConstruction.tsx";

/** Fills the width, centred in the height. A variant is never drawn smaller than `minimumScale` of
 * its natural size; it then overhangs the box on both sides. */
export function horizontalConstruction(
  family: MathFontFamilyRecord,
  char: string,
  width: number,
  height: number,
  fontSize: number,
  minimumScale?: number,
): ReactElement | undefined {
  const source = family.source?.();
  if (!source || !areSizes(width, height, fontSize)) return undefined;
  const unit = fontSize / source.unitsPerEm;
  const construction = buildGlyphConstruction(source, char, width / unit, true);
  if (!construction) return undefined;
  const { mode, fit, bounds } = construction;
  const factor = mode === "variant" ? Math.max(fit, minimumScale ?? 0) : fit;
  const isRaised = factor > fit;
  const scale = unit * factor;
  const x = isRaised ? (width - inkWidth(bounds) * scale) / 2 : 0;
  const y = (height - inkHeight(bounds) * scale) / 2;
  return placeConstruction(family, char, construction, scale, x, y, isRaised);
}

interface HorizontalGlyphProps {
  readonly font: MathFontFamilyRecord;
  readonly char: string;
  readonly fontSize: number;
  readonly accent?: boolean | undefined;
  readonly fixedContextHandler: FixedContextHandler;
  readonly notifyData?: unknown;
  readonly style?: CSSProperties | undefined;
  readonly ref?: Ref<MeasuredSvg> | undefined;
}

function OpenTypeHorizontalGlyph(props: HorizontalGlyphProps): ReactElement {
  const { font, char, accent, fixedContextHandler, notifyData, style, ref } = props;
  const minimumScale = accent ? font.arrows.accentMinimumScale : undefined;
  return (
    <MeasuredSvg
      ref={ref}
      fixedContextHandler={fixedContextHandler}
      className={`${font.svg?.classPrefix}-horizontal`}
      dimensionChangedInStyle
      style={style}
      changedData={{ family: font.id, char, data: notifyData }}
      renderSvg={(width, height, fontSize) =>
        horizontalConstruction(font, char, width, height, fontSize, minimumScale)
      }
    />
  );
}

interface ArrowDrawingOptions extends Omit<HorizontalGlyphProps, "font" | "ref"> {
  readonly drawingRef?: DrawingRef | undefined;
}

/** The family's arrow, filling the box of the given style; nothing when it draws none. */
export function arrowDrawing(
  family: MathFontFamilyRecord,
  { drawingRef, style, ...options }: ArrowDrawingOptions,
): ReactElement | undefined {
  const props = {
    ...options,
    font: family,
    ref: drawingRef,
    style: { fontSize: options.fontSize, overflow: "visible", ...style },
  };
  if (hasConstruction(family, options.char)) return <OpenTypeHorizontalGlyph {...props} />;
  return arrowOutlineFor(family, options.char) ? <OutlineArrow {...props} /> : undefined;
}

/** An arrow accent for a measured box. Over one character the font size is a little smaller than
 * the natural one, which counts where the family sets a least scale. */
export function accentArrowConstruction(
  family: MathFontFamilyRecord,
  char: string,
  width: number,
  height: number,
  fontSize: number,
  naturalFontSize = fontSize,
): ReactElement | undefined {
  const minimumScale = family.arrows.accentMinimumScale;
  const size = minimumScale === undefined ? fontSize : naturalFontSize;
  if (hasConstruction(family, char)) {
    return horizontalConstruction(family, char, width, height, size, minimumScale);
  }
  return arrowOutlineFor(family, char)
    ? stretchArrowOutline(family, char, width, height, size, true)
    : undefined;
}

/** Height of the arrow's row and margin of the labels of an extensible arrow. */
export function arrowLabelBox(
  family: MathFontFamilyRecord,
  char: string,
): { readonly heightEm: number; readonly marginEm: number } | undefined {
  const source = family.source?.();
  if (!source) return undefined;
  const { labelClearanceEm = 0, labelMarginEm = 0 } = family.arrows;
  const box = (inkExtent: number) => ({
    heightEm: inkExtent / source.unitsPerEm + 2 * labelClearanceEm,
    marginEm: labelMarginEm,
  });

  const entry = hasConstruction(family, char) ? source.horizontal[char] : undefined;
  if (entry) {
    const inks = [...entry.variants, ...(entry.parts ?? [])].flatMap(
      ({ glyph }) => source.glyphs[glyph]?.bounds ?? [],
    );
    const [bottoms, tops] = [1, 3].map((side) => inks.filter((_, index) => index % 4 === side));
    return box(Math.max(...(tops ?? [])) - Math.min(...(bottoms ?? [])));
  }
  const outline = arrowOutlineFor(family, char);
  return outline?.axis === 0 ? box(inkHeight(outline.bounds)) : undefined;
}

/** Laid over the composite's own style of the arrow's box. */
export function arrowAccentBoxStyle(
  family: MathFontFamilyRecord,
  isSmallBase: boolean,
): CSSProperties {
  const { accentBoxHeightEm, accentSmallMarginEm = 0, accentOtherMarginEm = 0 } = family.arrows;
  if (accentBoxHeightEm === undefined || !family.source?.()) return {};
  return {
    height: `${accentBoxHeightEm}em`,
    marginBottom: `${isSmallBase ? accentSmallMarginEm : accentOtherMarginEm}em`,
  };
}

function hasConstruction(family: MathFontFamilyRecord, char: string): boolean {
  return family.arrows.renderer === "opentype" && !!family.source?.()?.horizontal[char];
}
