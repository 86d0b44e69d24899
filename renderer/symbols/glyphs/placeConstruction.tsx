// Draws glyphs of an OpenType family in SVG. Glyph data has y up, the page y down, so every group
// is flipped. The data attributes say what was drawn: the image export reads some of them.
import type { ReactElement, ReactNode } from "react";
import type { GlyphBounds, MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import type { GlyphConstruction } from "./glyphConstruction.ts";

export interface DrawnGlyphProps {
  readonly family: MathFontFamilyRecord;
  readonly char: string;
  readonly mode:
    | "variant"
    | "assembly"
    | "source-axis-fit"
    | "source-outline"
    | "source-glyph"
    | "display-variant";
  /** The ink that is placed, in font units. */
  readonly bounds: GlyphBounds;
  /** Pixels per font unit. */
  readonly scale: number | { readonly x: number; readonly y: number };
  /** Where the ink's left edge and top come to lie. */
  readonly x: number;
  readonly y: number;
  /** The drawing may reach outside its box, and an export widens its area. */
  readonly mayOverhang?: boolean | undefined;
  readonly attributes?: Readonly<Record<`data-${string}`, string | number>>;
  readonly children: ReactNode;
}

/** A group in font units whose ink stands at a place in pixels. */
export function DrawnGlyph(props: DrawnGlyphProps): ReactElement {
  const { family, char, mode, bounds, scale, x, y, mayOverhang, attributes, children } = props;
  const scaleX = typeof scale === "number" ? scale : scale.x;
  const scaleY = typeof scale === "number" ? scale : scale.y;
  const [left, top] = [x - bounds[0] * scaleX, y + bounds[3] * scaleY];
  return (
    <g
      data-math-font={family.id}
      data-math-symbol={char}
      data-construction-mode={mode}
      data-math-source-bounds={mayOverhang ? "true" : undefined}
      {...attributes}
      transform={`translate(${left},${top}) scale(${scaleX},${-scaleY})`}
    >
      {children}
    </g>
  );
}

export function GlyphPath({ path }: { readonly path: string }): ReactElement {
  return <path d={path} fill="currentColor" stroke="none" />;
}

/** The construction with its ink's left edge at x and its top at y. */
export function placeConstruction(
  family: MathFontFamilyRecord,
  char: string,
  construction: GlyphConstruction,
  scale: number,
  x: number,
  y: number,
  mayOverhang = false,
): ReactElement {
  const glyphs = family.source?.()?.glyphs ?? {};
  // One path: where parts of their own overlap, their smoothed edges would add up to dark spots
  const joinedPath = construction.placements
    .map(({ glyph, x: dx, y: dy }) => movedPath(glyphs[glyph]?.path ?? "", dx, dy))
    .join("");
  return (
    <DrawnGlyph
      family={family}
      char={char}
      mode={construction.mode}
      bounds={construction.bounds}
      scale={scale}
      x={x}
      y={y}
      mayOverhang={mayOverhang}
      attributes={{
        "data-extender-repeats": construction.repeats,
        "data-part-count": construction.placements.length,
      }}
    >
      <GlyphPath path={joinedPath} />
    </DrawnGlyph>
  );
}

/** Glyph paths hold nothing but absolute points. */
function movedPath(path: string, dx: number, dy: number): string {
  if (!dx && !dy) return path;
  let isX = false;
  return path.replace(/-?[\d.]+/g, (number) => {
    isX = !isX;
    return String(Math.round((Number(number) + (isX ? dx : dy)) * 100) / 100);
  });
}

export function inkWidth(bounds: GlyphBounds): number {
  return bounds[2] - bounds[0];
}

export function inkHeight(bounds: GlyphBounds): number {
  return bounds[3] - bounds[1];
}

/** Sizes of a box that can hold a drawing. */
export function areSizes(...values: readonly number[]): boolean {
  return values.every((value) => Number.isFinite(value) && value > 0);
}
