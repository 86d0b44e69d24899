// Arrows that grow by their shaft: the head slides out and nothing is scaled. They serve fonts that
// have no assembly for an arrow.
import type { CSSProperties, ReactElement, Ref } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type {
  ArrowOutline,
  GlyphBounds,
  MathFontFamilyRecord,
} from "../../model/fonts/mathFontRecord.ts";
import { MeasuredSvg } from "./MeasuredSvg.tsx";
import { areSizes, DrawnGlyph, GlyphPath, inkHeight, inkWidth } from "./placeConstruction.tsx";

export interface OutlineArrowProps {
  readonly font: MathFontFamilyRecord;
  readonly char: string;
  readonly fontSize: number;
  /**
   * In pixels. The left part moves the drawing, and both parts shorten the width that the arrow
   * may fill.
   */
  readonly horizontalInset?: { readonly left: number; readonly right: number } | undefined;
  readonly accent?: boolean | undefined;
  readonly fixedContextHandler: FixedContextHandler;
  readonly notifyData?: unknown;
  readonly style?: CSSProperties | undefined;
  /**
   * Gives the caller the MeasuredSvg itself, whose invalidateDrawing measures without waiting for
   * the batch.
   */
  readonly ref?: Ref<MeasuredSvg> | undefined;
}

export function OutlineArrow(props: OutlineArrowProps): ReactElement {
  const { font, char, horizontalInset, accent, fixedContextHandler, notifyData, style, ref } =
    props;
  const { left, right } = horizontalInset ?? { left: 0, right: 0 };
  // The changedData record is new at every render, but MeasuredSvg compares its fields, so an
  // equal family, character and notifyData don't cause a redraw by themselves.
  return (
    <MeasuredSvg
      ref={ref}
      fixedContextHandler={fixedContextHandler}
      className={`${font.svg?.classPrefix}-arrow`}
      heightShouldNotBeSmall
      dimensionChangedInStyle
      style={style}
      changedData={{ family: font.id, char, data: notifyData }}
      renderSvg={(width, height, fontSize) => (
        <g transform={`translate(${left},0)`}>
          {stretchArrowOutline(font, char, width - left - right, height, fontSize, accent)}
        </g>
      )}
    />
  );
}

/** The outline, when the family draws this arrow from it. */
export function arrowOutlineFor(
  family: MathFontFamilyRecord,
  char: string | undefined,
): ArrowOutline | undefined {
  const { renderer, outlineFallback } = family.arrows;
  // An OpenType family uses outlines only if it allows them as a fallback.
  const usesOutlines =
    renderer === "source-outline" || (renderer === "opentype" && outlineFallback);
  return char && usesOutlines ? family.source?.()?.arrows[char] : undefined;
}

export function stretchArrowOutline(
  family: MathFontFamilyRecord,
  char: string,
  width: number,
  height: number,
  fontSize: number,
  accent = false,
): ReactElement | undefined {
  const source = family.source?.();
  const outline = source?.arrows[char];
  // Nothing is drawn without source data, without an outline for this character or with unusable
  // sizes.
  if (!source || !outline || !areSizes(width, height, fontSize)) return undefined;

  // Pixels per font unit. Target, natural and extension below are in font units, while width,
  // height and inset are in pixels.
  const unit = fontSize / source.unitsPerEm;
  const isVertical = outline.axis === 1;
  const inset = isVertical ? (family.arrows.delimiterInsetEm ?? 0) * fontSize : 0;
  // The floor of one pixel keeps the target positive when the insets eat up the whole box.
  const target = Math.max(1, (isVertical ? height : width) - 2 * inset) / unit;
  const natural = isVertical ? inkHeight(outline.bounds) : inkWidth(outline.bounds);
  // At 20 pixels and 1000 units per em, a width of 60 gives a target of 3000, and an outline 1000
  // units long gets 2000 more shaft.
  const extension = Math.max(0, target - natural);

  // A box shorter than the outline shrinks it instead: target 500 against natural 1000 gives 0.5,
  // with no extension.
  const fit = Math.min(1, target / natural);
  // A horizontal accent may not shrink below its family's minimum. If that minimum wins, the arrow
  // is wider than its box, so it is centred and allowed to overhang.
  const least = accent && !isVertical ? (family.arrows.accentMinimumScale ?? 0) : 0;
  const isRaised = least > fit;
  const scale = unit * Math.max(fit, least);

  const [xMin, yMin, xMax, yMax] = outline.bounds;
  const bounds: GlyphBounds = isVertical
    ? [xMin, yMin, xMax, yMax + extension]
    : [xMin, yMin, xMax + extension, yMax];
  // Goes negative for a raised accent: 14 pixels of ink in a box of 10 start at -2, so both sides
  // overhang equally.
  const centredX = (width - inkWidth(bounds) * scale) / 2;
  return (
    <DrawnGlyph
      family={family}
      char={char}
      mode="source-outline"
      bounds={bounds}
      scale={scale}
      x={isVertical || isRaised ? centredX : 0}
      y={isVertical ? inset : (height - inkHeight(bounds) * scale) / 2}
      mayOverhang={isRaised}
      attributes={{ "data-source-glyph": outline.glyph, "data-shaft-extension": extension }}
    >
      <GlyphPath path={extendedPath(outline, extension)} />
    </DrawnGlyph>
  );
}

/**
 * Every point past the cut moves by the extension along the axis, and points on or before it stay.
 * With a cut at 400 and an extension of 2000, x = 900 becomes 2900 and x = 400 is kept, so the
 * head keeps its shape.
 */
function extendedPath({ axis, cut, commands, contours }: ArrowOutline, extension: number): string {
  const written = ([x, y]: readonly [number, number]) => {
    const isMoved = (axis === 0 ? x : y) > cut;
    if (!isMoved) return `${x},${y}`;
    return axis === 0 ? `${x + extension},${y}` : `${x},${y + extension}`;
  };
  // Recorded commands keep their curves. Bare contours are joined by straight lines and closed.
  if (commands)
    return commands.map(({ op, points }) => op + points.map(written).join(" ")).join("");
  return (contours ?? [])
    .map((points) => `M${points.map((point) => written(point)).join("L")}Z`)
    .join("");
}
