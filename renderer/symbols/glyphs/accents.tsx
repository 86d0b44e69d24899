// Accents and the wide hat and tilde of the OpenType families: the font's glyph, a size variant, or
// a line drawn from the record's metrics where the font has nothing wide enough.
import type { CSSProperties, ReactElement, Ref } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type {
  AccentSettings,
  MathFontFamilyRecord,
  MathFontSource,
  SourceGlyph,
} from "../../model/fonts/mathFontRecord.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { horizontalConstruction } from "./accentArrows.tsx";
import type { DrawingRef } from "./drawingRefFactory.ts";
import { nearestGlyphVariant } from "./glyphConstruction.ts";
import { MeasuredSvg } from "./MeasuredSvg.tsx";
import { areSizes, DrawnGlyph, GlyphPath, inkHeight, inkWidth } from "./placeConstruction.tsx";

/**
 * Everything one accent needs from its family, found in a single lookup by accentGlyph, so the
 * drawing code below need not test for gaps again.
 */
interface AccentGlyph {
  readonly source: MathFontSource;
  readonly accents: AccentSettings;
  readonly char: string;
  readonly name: string;
  readonly glyph: SourceGlyph;
}

/** The accent of a command for a measured box; nothing for a box without a size. */
export function accentConstruction(
  family: MathFontFamilyRecord,
  command: string,
  width: number,
  height: number,
  fontSize: number,
  wide: boolean,
): ReactElement | undefined {
  const accent = accentGlyph(family, command);
  if (!accent || !areSizes(width, height, fontSize)) return undefined;
  const { accents, char, name, glyph, source } = accent;
  const unit = fontSize / source.unitsPerEm;
  // The y at which the ink ends at the bottom. SVG's y grows downwards, so the inset is taken off
  // the height: 10 px high, an inset of 0.05 em and a 20 px font give 9.
  const foot = height - accents.insetEm * fontSize;

  // The order decides who draws a wide accent. An "opentype" renderer tries the font and otherwise
  // takes the drawn line. Any other renderer keeps the plain glyph up to `nativeMaxWidthEm`: with
  // a limit of 1 and a 20 px font, a 15 px box falls through to the glyph below and a 30 px box
  // gets the line.
  if (wide) {
    const isOpenType = accents.wide.renderer === "opentype";
    const native = isOpenType ? wideFromFont(family, accent, width, height, fontSize) : undefined;
    if (native) return native;
    if (isOpenType || width / fontSize > accents.wide.nativeMaxWidthEm) {
      return wideFromMetrics(family, accent, command, width, height, fontSize);
    }
  }
  // An ordinary accent is never enlarged; only a wide one may grow, up to `shortNativeScale`. With
  // `||`, a missing or zero scale counts as 1 too.
  const largest = (wide && accents.wide.shortNativeScale) || 1;
  // Shrinks the glyph until its ink fits the width. Ink of 500 units at 0.02 px each is 10 px
  // wide: a box of 8 px gives a factor of 0.8, one of 30 px stops at `largest`.
  const scale = unit * Math.min(largest, width / (inkWidth(glyph.bounds) * unit));
  const offset = wide ? 0 : accents.centerOffsetEm * fontSize;
  return (
    <DrawnGlyph
      family={family}
      char={char}
      mode="source-glyph"
      bounds={glyph.bounds}
      scale={scale}
      x={(width - inkWidth(glyph.bounds) * scale) / 2 + offset}
      y={foot - inkHeight(glyph.bounds) * scale}
      attributes={{ "data-source-glyph": name }}
    >
      <GlyphPath path={glyph.path} />
    </DrawnGlyph>
  );
}

/**
 * Tries one size variant first if the family sizes by "design", then the general construction.
 * Undefined sends the caller on to the line drawn from metrics.
 */
function wideFromFont(
  family: MathFontFamilyRecord,
  { source, accents, char }: AccentGlyph,
  width: number,
  height: number,
  fontSize: number,
): ReactElement | undefined {
  const unit = fontSize / source.unitsPerEm;
  const target = width / unit;
  const variant =
    accents.wide.nativeVariantSizing === "design"
      ? nearestGlyphVariant(source, char, target, true)
      : undefined;
  const glyph = variant && source.glyphs[variant.glyph];
  if (variant && glyph) {
    // A variant is only ever scaled down. One of 600 units for a target of 500 is drawn at 5/6,
    // while a narrower one keeps its design size and is centred with room on both sides.
    const scale = unit * Math.min(1, target / inkWidth(glyph.bounds));
    return (
      <DrawnGlyph
        family={family}
        char={char}
        mode="variant"
        bounds={glyph.bounds}
        scale={scale}
        x={(width - inkWidth(glyph.bounds) * scale) / 2}
        y={height - accents.insetEm * fontSize - inkHeight(glyph.bounds) * scale}
        attributes={{ "data-source-glyph": variant.glyph }}
      >
        <GlyphPath path={glyph.path} />
      </DrawnGlyph>
    );
  }
  // This path centres the ink in the height instead of standing it on the inset, so
  // `nativeOffsetEm` is what corrects its position; a positive value moves it down. No least scale
  // is passed, unlike for arrow accents.
  const construction = horizontalConstruction(family, char, width, height, fontSize);
  const offset = accents.wide.nativeOffsetEm;
  return construction && offset ? (
    <g transform={`translate(0,${offset * fontSize})`}>{construction}</g>
  ) : (
    construction
  );
}

/**
 * Relies on accentConstruction having checked the sizes. The result is a stroked centre line, so
 * each edge of the box is kept half a stroke away.
 */
function wideFromMetrics(
  family: MathFontFamilyRecord,
  { accents, char }: AccentGlyph,
  command: string,
  width: number,
  height: number,
  fontSize: number,
): ReactElement {
  const { strokeEm, riseEm, shapes } = accents.wide;
  const stroke = strokeEm * fontSize;
  const [left, right] = [stroke / 2, width - stroke / 2];
  const bottom = height - accents.insetEm * fontSize - stroke / 2;
  // The smallest bound wins: the family's rise, a third of the width so that narrow accents stay
  // flat, and the room left above. With 0.2 em at 20 px and a width of 9 px, the rise is 3 instead
  // of 4. The last bound keeps `top` at least half a stroke below the box's upper edge.
  const rise = Math.min(riseEm * fontSize, width / 3, bottom - stroke / 2);
  const top = bottom - rise;
  // Any command not listed as a "tilde" gets the hat, two straight lines that meet above the
  // middle.
  const path =
    shapes[command] === "tilde"
      ? tildePath(left, right, top, bottom)
      : `M${left},${bottom}L${(left + right) / 2},${top}L${right},${bottom}`;
  return (
    <g data-math-font={family.id} data-math-symbol={char} data-construction-mode="metric-geometry">
      <path
        d={path}
        fill="none"
        stroke="currentColor"
        strokeWidth={stroke}
        strokeLinecap="butt"
        strokeLinejoin="miter"
      />
    </g>
  );
}

/**
 * Four cubic curves: up to the crest at a quarter of the span, through the middle at half, down to
 * the trough at three quarters, and up again to the end. The shape is point-symmetric about its
 * centre, so a changed number needs its counterpart changed as well.
 */
function tildePath(left: number, right: number, top: number, bottom: number): string {
  const [span, rise, middle] = [right - left, bottom - top, (top + bottom) / 2];
  const x = (share: number) => left + share * span;
  // Each row holds two control points and an end point, in the order that the path command C reads
  // them. The control points beside each joint lie on one line with it, which keeps the wave free
  // of kinks.
  const curves = [
    [x(0.08), middle - 0.15 * rise, x(0.12), top, x(0.25), top],
    [x(0.36), top, x(0.4), middle - 0.15 * rise, x(0.5), middle],
    [x(0.6), middle + 0.15 * rise, x(0.64), bottom, x(0.75), bottom],
    [x(0.88), bottom, x(0.92), middle + 0.15 * rise, right, middle - 0.2 * rise],
  ];
  return `M${left},${middle + 0.2 * rise}${curves.map((curve) => `C${curve.join(" ")}`).join("")}`;
}

interface AccentProps {
  readonly font: MathFontFamilyRecord;
  readonly command: string;
  readonly fontSize: number;
  /** Moves the accent to where the letter under it wants it. */
  readonly attachmentOffsetEm?: number | undefined;
  readonly fixedContextHandler: FixedContextHandler;
  readonly notifyData?: unknown;
  readonly ref?: Ref<MeasuredSvg> | undefined;
}

/**
 * Drawing waits for the measured box, because the scale depends on its size in pixels. The SVG is
 * laid over its whole parent.
 */
function OpenTypeAccent(props: AccentProps): ReactElement {
  const { font, command, fontSize, attachmentOffsetEm, fixedContextHandler, notifyData, ref } =
    props;
  return (
    <MeasuredSvg
      ref={ref}
      fixedContextHandler={fixedContextHandler}
      className={`${font.svg?.classPrefix}-accent`}
      dimensionChangedInStyle
      style={{
        position: "absolute",
        left: 0,
        top: 0,
        width: "100%",
        height: "100%",
        fontSize,
        overflow: "visible",
      }}
      changedData={{ family: font.id, command, data: notifyData }}
      renderSvg={(width, height, size) => {
        const drawing = accentConstruction(font, command, width, height, size, false);
        // The offset is in em and so is multiplied by the measured font size: 0.05 at 20 px moves
        // the accent 1 px to the right. An offset of 0 still gets the group.
        return attachmentOffsetEm === undefined ? (
          drawing
        ) : (
          <g data-math-source-bounds="true" transform={`translate(${attachmentOffsetEm * size},0)`}>
            {drawing}
          </g>
        );
      }}
    />
  );
}

interface AccentDrawingOptions extends Omit<AccentProps, "font" | "ref"> {
  readonly base: EditorModel | undefined;
  readonly drawingRef?: DrawingRef | undefined;
}

/** The accent of a composite; nothing when the family leaves it to the composite. */
export function accentDrawing(
  family: MathFontFamilyRecord,
  { base, drawingRef, ...options }: AccentDrawingOptions,
): ReactElement | undefined {
  // Asked before anything is measured, so that the composite learns at once whether it must draw
  // the accent itself.
  if (!accentGlyph(family, options.command)) return undefined;
  const isAttached = family.accents?.nativeSingleLetterAttachment;
  return (
    <OpenTypeAccent
      {...options}
      font={family}
      ref={drawingRef}
      attachmentOffsetEm={isAttached ? letterShiftEm(family, base) : undefined}
    />
  );
}

/** The wide hat or tilde for a measured box; nothing when the composite draws its own. */
export function wideAccentDrawing(
  family: MathFontFamilyRecord,
  command: string,
  width: number,
  height: number,
  fontSize: number,
  base: EditorModel | undefined,
  mathStyle?: string,
): ReactElement | undefined {
  // A missing drawing stays missing whatever the shift, and a shift of zero adds no group.
  const drawing = accentConstruction(family, command, width, height, fontSize, true);
  const shift = wideAccentAttachment(family, base, mathStyle);
  return drawing && shift ? (
    <g data-math-source-bounds="true" transform={`translate(${shift * fontSize},0)`}>
      {drawing}
    </g>
  ) : (
    drawing
  );
}

/** How far, in em, a single slanted letter moves its wide accent; nothing for other bases. */
export function wideAccentAttachment(
  family: MathFontFamilyRecord,
  base: EditorModel | undefined,
  mathStyle?: string,
): number | undefined {
  // Wide accents have their own switch, apart from the one that accentDrawing reads for ordinary
  // accents.
  return family.accents?.wide.nativeSingleLetterAttachment
    ? letterShiftEm(family, base, mathStyle)
    : undefined;
}

/**
 * Answers for the family as a whole. A single command can still lack a glyph, and
 * wideAccentDrawing then returns nothing.
 */
export function familyDrawsWideAccents(family: MathFontFamilyRecord): boolean {
  return family.accents !== undefined && family.source?.() !== undefined;
}

/** The style of the box over the base; nothing when the family has no glyph for the accent. */
export function accentBoxStyle(
  family: MathFontFamilyRecord,
  command: string,
  isSmallBase: boolean,
  wide = false,
  baseText = "",
): CSSProperties | undefined {
  const accent = accentGlyph(family, command);
  if (!accent) return undefined;
  const { accents, glyph, source } = accent;
  const ordinary = isSmallBase ? accents.smallMarginEm : accents.otherMarginEm;
  const ofWide = isSmallBase ? accents.wide.smallMarginEm : accents.wide.otherMarginEm;
  // `baseText` counts for ordinary accents only. `??` lets a margin of 0 stand as a real setting.
  const margin = wide
    ? (ofWide ?? ordinary)
    : (marginOverLetters(accents, source, baseText) ?? ordinary);
  return {
    height: `${accents.boxHeightEm}em`,
    marginBottom: `${margin}em`,
    ...(!wide && {
      minWidth: `${inkWidth(glyph.bounds) / source.unitsPerEm + 2 * accents.insetEm}em`,
    }),
  };
}

/** Clears the tallest letter by the family's gap, when the height of every letter is known. */
function marginOverLetters(
  { baseAscentEm, gapEm, insetEm }: AccentSettings,
  { accentBaseHeights, unitsPerEm }: MathFontSource,
  text: string,
): number | undefined {
  // Spreading splits by code point, so a letter stored as a surrogate pair stays whole. Spaces
  // have no height to clear and are dropped.
  const letters = [...text].filter((char) => char.trim());
  const heights = letters.map((letter) => accentBaseHeights[letter]);
  // The test for no letters must come before the maximum, which would be -Infinity for an empty
  // list.
  if (!letters.length || baseAscentEm === undefined || gapEm === undefined) return undefined;
  if (!heights.every((height) => height !== undefined)) return undefined;
  // With a gap of 0.1, a base ascent of 0.7, a tallest letter of 450 in 1000 units and an inset of
  // 0.05, the margin is -0.2 em. The inset is taken off because the drawing already leaves it
  // below the ink.
  return gapEm - baseAscentEm + Math.max(...heights) / unitsPerEm - insetEm;
}

/**
 * Applies only to a base of exactly one line with one block; a missing base ends up with no block
 * and gets no shift.
 */
function letterShiftEm(
  family: MathFontFamilyRecord,
  base: EditorModel | undefined,
  mathStyle?: string,
): number | undefined {
  const [line, ...otherLines] = base?.lines ?? [];
  const [block, ...otherBlocks] = line?.blocks ?? [];
  const source = family.source?.();
  if (!source || !block || otherLines.length || otherBlocks.length) return undefined;
  // The caller's style wins over the block's own, and a block without one counts as \mathnormal.
  const style = mathStyle ?? block.style?.mathType ?? "\\mathnormal";
  const isSlanted = style === "\\mathnormal" || style === "\\mathit";
  // The block's whole text is the key, so longer text finds a shift only if the font lists it as
  // such.
  const shift = isSlanted ? source.accentShifts[block.text] : undefined;
  return shift === undefined ? undefined : shift / source.unitsPerEm;
}

/**
 * Goes from command to character to glyph name to outline; a result exists only if the last step
 * finds a glyph.
 */
function accentGlyph(family: MathFontFamilyRecord, command: string): AccentGlyph | undefined {
  const { accents } = family;
  const source = family.source?.();
  // Only the record's own keys count, which keeps inherited names such as "constructor" out.
  if (!accents || !source || !Object.hasOwn(accents.glyphs, command)) return undefined;
  const char = accents.glyphs[command] ?? "";
  const name = source.symbols[char] ?? "";
  const glyph = source.glyphs[name];
  return glyph && { source, accents, char, name, glyph };
}
