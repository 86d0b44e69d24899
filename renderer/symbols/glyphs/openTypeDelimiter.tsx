// Delimiters of an OpenType family, made from the font's own size variants and assemblies.
import type { CSSProperties, ReactElement } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { bracketSizes } from "./bracketSizes.ts";
import type { DelimiterName } from "./delimiterName.ts";
import { buildGlyphConstruction } from "./glyphConstruction.ts";
import { MeasuredSvg } from "./MeasuredSvg.tsx";
import { arrowOutlineFor, OutlineArrow } from "./OutlineArrow.tsx";
import {
  areSizes,
  DrawnGlyph,
  GlyphPath,
  inkHeight,
  inkWidth,
  placeConstruction,
} from "./placeConstruction.tsx";

export interface DelimiterDrawingOptions {
  readonly delimiter: DelimiterName;
  /** In pixels. */
  readonly fontSize: number;
  readonly fixedContextHandler: FixedContextHandler;
  readonly notifyData?: unknown;
  readonly zIndex?: number | undefined;
  /** Stretches to the parent's height instead of filling a box of fixed height. */
  readonly stretchToParent?: boolean | undefined;
}

/** The family's drawing of the delimiter; nothing when the family has none for this shape. */
export function delimiterDrawing(
  family: MathFontFamilyRecord,
  options: DelimiterDrawingOptions,
): ReactElement | undefined {
  const { delimiter, fontSize, fixedContextHandler, notifyData } = options;
  const arrow = arrowDelimiterCharacter(delimiter);
  // Undefined when the family has no outline for the arrow. The arrow is then tried as an ordinary
  // stretchy character below.
  const arrowWidth = arrowDelimiterWidthEm(family, delimiter);
  if (arrow && arrowWidth !== undefined) {
    // The padding lies on the side of the content: left of a closing delimiter, right of the
    // others. The arrow's width already includes it, so the inset takes nothing from the arrow
    // itself.
    const padding = delimiterInnerPadding(family, delimiter) * fontSize;
    const isClosing = isClosingDelimiter(delimiter);
    return (
      <OutlineArrow
        font={family}
        char={arrow}
        fontSize={fontSize}
        horizontalInset={
          padding ? { left: isClosing ? padding : 0, right: isClosing ? 0 : padding } : undefined
        }
        fixedContextHandler={fixedContextHandler}
        notifyData={notifyData}
        style={delimiterStyle(arrowWidth, options)}
      />
    );
  }
  // Checked before the element is made, so that a caller gets undefined and not an empty box.
  return delimiterCharacter(family, delimiter) ? (
    <OpenTypeDelimiter font={family} {...options} />
  ) : undefined;
}

/** The width of the box that `delimiterDrawing` makes. */
export function delimiterWidthEm(
  family: MathFontFamilyRecord,
  delimiter: DelimiterName,
): number | undefined {
  // Arrow first, in the same order as in `delimiterDrawing`. If the two differed, the reserved
  // width would not match the drawn box.
  return (
    arrowDelimiterWidthEm(family, delimiter) ?? delimiterConstructionWidthEm(family, delimiter)
  );
}

/**
 * The width follows from the font size alone, while the height comes from the layout. The glyph is
 * therefore chosen in `renderSvg`, which receives the box's sizes.
 */
function OpenTypeDelimiter(
  props: DelimiterDrawingOptions & { readonly font: MathFontFamilyRecord },
): ReactElement {
  const { font, delimiter, fixedContextHandler, notifyData } = props;
  return (
    <MeasuredSvg
      fixedContextHandler={fixedContextHandler}
      className={`${font.svg?.classPrefix}-delimiter`}
      heightShouldNotBeSmall
      dimensionChangedInStyle
      style={delimiterStyle(delimiterConstructionWidthEm(font, delimiter) ?? 0, props)}
      changedData={{ family: font.id, delimiter, data: notifyData }}
      renderSvg={(width, height, fontSize) =>
        stretchedDelimiter(font, delimiter, width, height, fontSize)
      }
    />
  );
}

/**
 * Fills the box's height less an inset at top and bottom, first with a construction from the font
 * and, if the family allows it, with its largest glyph stretched along y.
 */
function stretchedDelimiter(
  family: MathFontFamilyRecord,
  delimiter: DelimiterName,
  width: number,
  height: number,
  fontSize: number,
): ReactElement | undefined {
  const source = family.source?.();
  const char = delimiterCharacter(family, delimiter);
  if (!source || !char || !family.svg || !areSizes(width, height, fontSize)) return undefined;

  const padding = delimiterInnerPadding(family, delimiter) * fontSize;
  const start = isClosingDelimiter(delimiter) ? padding : 0;
  // Centres the ink in what the inner padding leaves. With width 20, padding 4 and ink 10, x is 4
  // + (20 - 4 - 10) / 2 = 7 for a closing delimiter and 3 for the others.
  const centred = (drawnWidth: number) => start + (width - padding - drawnWidth) / 2;
  const inset = family.svg.delimiterInsetEm * fontSize;
  const unit = fontSize / source.unitsPerEm;
  // At least one pixel: in a box lower than its two insets the difference would be zero or
  // negative, which is no length to build for.
  const target = Math.max(1, height - 2 * inset);

  // The target goes in as font units. At 16 pixels and 1000 units per em, 36 pixels are 36 / 0.016
  // = 2250 units.
  const construction = buildGlyphConstruction(source, char, target / unit);
  if (construction) {
    // The fit applies to both axes, so the ink becomes exactly `target` high and its width changes
    // by the same factor. That is why the width is scaled before centring.
    const scale = unit * construction.fit;
    const x = centred(inkWidth(construction.bounds) * scale);
    return placeConstruction(family, char, construction, scale, x, inset);
  }
  // Here no variant reached the target and the parts gave no assembly, or the glyphs had no ink to
  // measure.
  if (family.svg.largestVariantOverflow !== "axis-fit") return undefined;

  // The last variant counts as the largest, so the font record must list variants by growing size.
  // Without variants the plain glyph of the character serves.
  const largest = source.vertical[char]?.variants.at(-1)?.glyph ?? source.symbols[char];
  const glyph = largest && source.glyphs[largest];
  if (!glyph) return undefined;
  // Only y is stretched to the target. Along x the glyph keeps its natural scale, so a tall
  // delimiter doesn't grow wider than its box.
  return (
    <DrawnGlyph
      family={family}
      char={char}
      mode="source-axis-fit"
      bounds={glyph.bounds}
      scale={{ x: unit, y: target / inkHeight(glyph.bounds) }}
      x={centred(inkWidth(glyph.bounds) * unit)}
      y={inset}
      attributes={{ "data-source-glyph": largest }}
    >
      <GlyphPath path={glyph.path} />
    </DrawnGlyph>
  );
}

/** Wide enough for every glyph that can appear, so the box keeps its width while it grows. */
function delimiterConstructionWidthEm(
  family: MathFontFamilyRecord,
  delimiter: DelimiterName,
): number | undefined {
  const source = family.source?.();
  const char = delimiterCharacter(family, delimiter);
  if (!source || !char) return undefined;
  const entry = source.vertical[char];
  // Variants and parts both count, because growing content can move the drawing from one to the
  // other.
  const names = entry
    ? [...entry.variants, ...(entry.parts ?? [])].map(({ glyph }) => glyph)
    : [source.symbols[char] ?? ""];
  // The larger of the advance and the ink's reach, measured from the origin or from ink left of
  // it. An advance of 380 with ink from -50 to 400 gives 450; with ink from 30 to 400 it gives
  // 400.
  const widths = names.map((name) => {
    const glyph = source.glyphs[name];
    return glyph ? Math.max(glyph.width, glyph.bounds[2] - Math.min(0, glyph.bounds[0])) : 0;
  });
  return (
    Math.max(...widths) / source.unitsPerEm +
    (family.svg?.delimiterWidthPaddingEm ?? 0) +
    delimiterInnerPadding(family, delimiter)
  );
}

/**
 * Undefined for a delimiter that is no arrow or has no outline; callers use this to choose between
 * the two ways of drawing.
 */
function arrowDelimiterWidthEm(
  family: MathFontFamilyRecord,
  delimiter: DelimiterName,
): number | undefined {
  const source = family.source?.();
  const outline = arrowOutlineFor(family, arrowDelimiterCharacter(delimiter));
  if (!source || !outline) return undefined;
  return (
    inkWidth(outline.bounds) / source.unitsPerEm +
    (family.arrows.delimiterPaddingEm ?? family.svg?.delimiterWidthPaddingEm ?? 0) +
    delimiterInnerPadding(family, delimiter)
  );
}

/** The character whose vertical construction or glyph the font has for the delimiter. */
function delimiterCharacter(
  family: MathFontFamilyRecord,
  delimiter: DelimiterName,
): string | undefined {
  const source = family.source?.();
  const char = angleBrackets[delimiter] ?? bracketSizes.bracketNameUnicodeSymbol(delimiter);
  // A plain glyph is enough, even without an entry for stretching: `stretchedDelimiter` can still
  // fit it to the height.
  return source && (source.vertical[char] || source.symbols[char]) ? char : undefined;
}

// Stored as "<" and ">", which fonts don't stretch
const angleBrackets: Partial<Record<DelimiterName, string>> = {
  "open-angle": "⟨",
  "close-angle": "⟩",
};

function arrowDelimiterCharacter(delimiter: DelimiterName): string | undefined {
  const isArrow = delimiter.endsWith("arrow");
  return isArrow ? bracketSizes.bracketNameUnicodeSymbol(delimiter) : undefined;
}

/**
 * In em. It is added to the box's width and left free again when the ink is placed, so both sides
 * must use this same value.
 */
function delimiterInnerPadding(family: MathFontFamilyRecord, delimiter: DelimiterName): number {
  return family.svg?.delimiterInnerPaddingEm?.[delimiter] ?? 0;
}

/**
 * Whatever lacks the prefix is treated as opening, also names without a side, and gets its padding
 * on the right.
 */
function isClosingDelimiter(delimiter: DelimiterName): boolean {
  return delimiter.startsWith("close-");
}

/** Without size containment the browser gives an SVG of automatic height 150 pixels. */
export const stretchedToParent: CSSProperties = {
  height: "auto",
  alignSelf: "stretch",
  contain: "size",
};

/**
 * Turns em into pixels: 0.5 em at a font size of 20 is 10. The stretching style replaces the
 * height of 100%, as the two can't hold together.
 */
function delimiterStyle(widthEm: number, options: DelimiterDrawingOptions): CSSProperties {
  const { fontSize, zIndex, stretchToParent } = options;
  return {
    width: widthEm * fontSize,
    fontSize,
    ...(stretchToParent ? stretchedToParent : { height: "100%" }),
    zIndex,
    overflow: "visible",
  };
}
