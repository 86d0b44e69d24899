// The arc over or under a formula: the font's own, or a curve where the font has none that is wide
// enough.
import type { CSSProperties, ReactElement } from "react";
import type { ArcGeometry, MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { buildGlyphConstruction } from "./glyphConstruction.ts";
import { areSizes, inkHeight, inkWidth, placeConstruction } from "./placeConstruction.tsx";

/** Nothing when the composite draws `arcPathBuilder`'s path. Sizes in pixels. */
export function arcDrawing(
  family: MathFontFamilyRecord,
  width: number,
  height: number,
  fontSize: number,
  under: boolean,
): ReactElement | undefined {
  const { renderer, assemblyGeometry, insetEm = 0 } = family.arcs;
  if (renderer !== "opentype") return undefined;
  const source = family.source?.();
  const entry = source?.horizontal[arcCharacter(under)];
  // A family with its own geometry uses the font only while one variant is wide enough, never an
  // assembly of parts. A 60 px box at 20 px and 1000 units per em asks for an advance of 3000.
  // Without a source there is no entry, and the curve is drawn as well.
  if (assemblyGeometry) {
    const target = (width / fontSize) * (source?.unitsPerEm ?? 0);
    if (!entry?.variants.some(({ advance }) => advance >= target)) {
      return geometricArc(family.id, width, height, fontSize, under, insetEm, assemblyGeometry);
    }
  }
  return entry ? arcConstruction(family, width, height, fontSize, under) : undefined;
}

function arcConstruction(
  family: MathFontFamilyRecord,
  width: number,
  height: number,
  fontSize: number,
  under: boolean,
): ReactElement | undefined {
  const source = family.source?.();
  if (!source || !areSizes(width, height, fontSize)) return undefined;
  const { insetEm = 0, minimumConnectorOverlapEm = 0, minimumVariantScale = 0 } = family.arcs;
  const unit = fontSize / source.unitsPerEm;
  // The larger overlap wins, in font units: 0.05 em at 1000 units per em is 50, which replaces a
  // font minimum of 20.
  const overlap = Math.max(
    source.minConnectorOverlap,
    minimumConnectorOverlapEm * source.unitsPerEm,
  );
  const char = arcCharacter(under);
  const construction = buildGlyphConstruction(source, char, width / unit, true, overlap);
  if (!construction) return undefined;

  const { mode, fit, bounds } = construction;
  // A variant with a fit of 0.6 and a least scale of 0.8 is drawn at 0.8. It is then wider than
  // the box, so `x` becomes negative and the overhang is equal on both sides.
  const factor = mode === "variant" ? Math.max(fit, minimumVariantScale) : fit;
  const isRaised = factor > fit;
  const scale = unit * factor;
  const inset = insetEm * fontSize;
  const x = isRaised ? (width - inkWidth(bounds) * scale) / 2 : 0;
  // An arc below starts at the inset from the top. One above stands on the inset from the bottom,
  // but does not start above the box.
  const y = under ? inset : Math.max(0, height - inkHeight(bounds) * scale - inset);
  return placeConstruction(family, char, construction, scale, x, y, isRaised);
}

function geometricArc(
  familyId: string,
  width: number,
  height: number,
  fontSize: number,
  under: boolean,
  insetEm: number,
  geometry: ArcGeometry,
): ReactElement | undefined {
  if (!areSizes(width, height, fontSize)) return undefined;
  const stroke = geometry.strokeEm * fontSize;
  const half = stroke / 2;
  const inset = insetEm * fontSize;
  // A cubic curve whose two control points lie at one height reaches only 0.75 of the way to them,
  // hence the division. Height 10 with inset 1 and stroke 1 leaves 8 for the curve, so the control
  // points may lie 10.67 away.
  const rise = Math.min(
    geometry.riseEm * fontSize,
    width / 3,
    Math.max(0, height - inset - stroke) / 0.75,
  );
  const end = under ? inset + half : height - inset - half;
  const control = under ? end + rise : end - rise;
  const attributes = {
    "data-math-font": familyId,
    "data-math-symbol": arcCharacter(under),
    "data-construction-mode": "metric-geometry",
    "data-math-source-bounds": "true",
  };

  if (geometry.terminalThicknessRatio === undefined) {
    return (
      <g {...attributes}>
        <path
          d={`M${half},${end}C${width / 4},${control} ${0.75 * width},${control} ${width - half},${end}`}
          fill="none"
          stroke="currentColor"
          strokeWidth={stroke}
          strokeLinecap="butt"
        />
      </g>
    );
  }

  // A band that thins towards its ends: two curves, set off from the middle line at right angles
  const ratio = Math.min(1, Math.max(0, geometry.terminalThicknessRatio));
  // The direction in which the curve leaves its left end; turned by a right angle, it gives the
  // offsets of the band's corners.
  const [run, climb] = [width / 4 - half, control - end];
  const length = Math.hypot(run, climb);
  // Without a direction the divisions below would give NaN.
  if (length === 0) return undefined;
  // For a run of 30, a climb of -40, a half stroke of 2 and a ratio of 0.5, the offsets are -0.8
  // and 0.6. That is 1 px to each side, so the end is half as thick as the middle.
  const offsetX = (half * ratio * climb) / length;
  const offsetY = (half * ratio * run) / length;
  // The curve's midpoint takes a quarter from its ends and three quarters from its control points.
  // Solving for the latter makes the band exactly one stroke thick there, whatever the ratio.
  const middle = (half - offsetY / 4) / 0.75;
  const [quarter, threeQuarters] = [width / 4, 0.75 * width];
  // The second curve runs back from right to left, so that both curves enclose one area to fill.
  const path = [
    `M${half + offsetX},${end - offsetY}`,
    `C${quarter},${control - middle} ${threeQuarters},${control - middle} ${width - half - offsetX},${end - offsetY}`,
    `L${width - half + offsetX},${end + offsetY}`,
    `C${threeQuarters},${control + middle} ${quarter},${control + middle} ${half - offsetX},${end + offsetY}`,
    "Z",
  ];
  return (
    <g {...attributes} data-terminal-thickness-ratio={ratio}>
      <path d={path.join("")} fill="currentColor" stroke="none" />
    </g>
  );
}

/** What the arc's measured box must be drawn anew for. */
export function arcChangeKey(family: MathFontFamilyRecord): string {
  // Only the id counts: settings changed under the same id leave the key as it was.
  return family.id;
}

const box: CSSProperties = { position: "absolute", left: 0, top: 0, width: "100%", height: "100%" };
const overflowingBox: CSSProperties = { ...box, overflow: "visible" };

/** The style of the box in which an arc or an arrow is drawn. */
export function constructionBoxStyle(
  family: MathFontFamilyRecord,
  kind: "arc" | "arrow",
): CSSProperties {
  // Any renderer counts here, not just "opentype".
  const isDrawn = family[kind === "arc" ? "arcs" : "arrows"].renderer !== undefined;
  // A construction may be wider than its box, where the family keeps it from getting too small
  return isDrawn ? overflowingBox : box;
}

function arcCharacter(under: boolean): string {
  return under ? "⏝" : "⏜";
}
