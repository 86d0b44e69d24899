// The root sign with its bar. An OpenType family builds it from the font; the others fit a polygon.
import type { ReactElement, Ref } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import type { Drawing, DrawingRef } from "./drawingRefFactory.ts";
import { buildGlyphConstruction } from "./glyphConstruction.ts";
import { LegacyRadicalShape } from "./LegacyRadicalShape.ts";
import { MeasuredSvg } from "./MeasuredSvg.tsx";
import { areSizes, inkWidth, placeConstruction } from "./placeConstruction.tsx";

/**
 * Serves both renderers: `drawingRef` is used by the one from the font, `polygonRef` by the
 * polygon.
 */
interface RadicalRenderOptions {
  readonly fontSize: number;
  readonly notifyData?: unknown;
  readonly fixedContextHandler: FixedContextHandler;
  readonly drawingRef?: DrawingRef | undefined;
  readonly polygonRef?: Ref<SVGPolygonElement> | undefined;
}

/**
 * The polygon renderer needs the sizes and `polygon`; the one from the font needs `drawing` and
 * ignores the sizes, as its SVG measures itself.
 */
interface RadicalUpdateOptions {
  readonly fontSize: number;
  /** Of the radicand's box, in pixels. */
  readonly height: number;
  readonly width: number;
  readonly polygon?: SVGPolygonElement | null | undefined;
  readonly drawing?: Drawing | null | undefined;
}

/** `render` gives the sign's element; the radical's view calls `update` after it has measured. */
export interface RadicalRenderer {
  render(family: MathFontFamilyRecord, options: RadicalRenderOptions): ReactElement;
  update(family: MathFontFamilyRecord, options: RadicalUpdateOptions): void;
}

/**
 * A family marked as OpenType still gets the polygon while its source gives nothing. Both
 * renderers are constants without state, so asking again costs little, but `render` and `update`
 * must come from the same one.
 */
export function radicalRenderer(family: MathFontFamilyRecord): RadicalRenderer {
  return family.radical.renderer === "opentype" && family.source?.() ? fromFont : fromPolygon;
}

const fromFont: RadicalRenderer = {
  render: (family, { fontSize, notifyData, fixedContextHandler, drawingRef }) => (
    <OpenTypeRadical
      ref={drawingRef}
      font={family}
      fontSize={fontSize}
      notifyData={notifyData}
      fixedContextHandler={fixedContextHandler}
    />
  ),
  // Asks the mounted drawing to draw anew. Before it is mounted there is nothing to do.
  update: (_family, { drawing }) => drawing?.invalidateDrawing(),
};

const legacyShapes = {
  asana: new LegacyRadicalShape([
    28, -452, 182, -560, 400, -100, 650, -700, 900, -700, 900, -657, 690, -657, 395, 0, 345, 0, 128,
    -478, 46, -424,
  ]),
  sans: new LegacyRadicalShape([
    20, -420, 190, -420, 400, -100, 650, -700, 900, -700, 900, -648, 690, -648, 395, 0, 340, 0, 152,
    -366, 20, -366,
  ]),
};

/**
 * The polygon is rendered without points, so nothing shows until `update` writes them straight to
 * the element.
 */
const fromPolygon: RadicalRenderer = {
  render: (_family, { fontSize, polygonRef }) => (
    <svg
      aria-hidden="true"
      style={{ display: "block", width: "100%", height: "1em", fontSize, overflow: "visible" }}
    >
      <polygon ref={polygonRef} fill="currentColor" stroke="none" />
    </svg>
  ),
  update(family, { fontSize, height, width, polygon }) {
    // Without an element or with a size that is zero or not finite, the points set before stay as
    // they are.
    if (!polygon || !areSizes(fontSize, height, width)) return;
    const shape = legacyShapes[family.radical.legacyShape ?? "asana"];
    // The points become the attribute's text, so (1, 2) and (3, 4) are written as "1,2 3,4".
    const points = shape.getPoints(fontSize, height, width);
    polygon.setAttribute("points", points.map(({ x, y }) => `${x},${y}`).join(" "));
  },
};

interface OpenTypeRadicalProps {
  readonly font: MathFontFamilyRecord;
  readonly fontSize: number;
  readonly fixedContextHandler: FixedContextHandler;
  readonly notifyData?: unknown;
  readonly ref?: Ref<MeasuredSvg> | undefined;
}

function OpenTypeRadical(props: OpenTypeRadicalProps): ReactElement {
  const { font, fontSize, fixedContextHandler, notifyData, ref } = props;
  return (
    <MeasuredSvg
      ref={ref}
      fixedContextHandler={fixedContextHandler}
      className={`${font.svg?.classPrefix}-radical`}
      style={{ width: "100%", height: "100%", fontSize, overflow: "visible" }}
      changedData={notifyData}
      renderSvg={(width, height, size) => drawRadical(font, width, height, size)}
    />
  );
}

/**
 * Draws the sign as high as the box and continues its top edge with a bar to the right end. It
 * gives nothing when the box has no size or the font can't build the sign.
 */
function drawRadical(
  family: MathFontFamilyRecord,
  width: number,
  height: number,
  fontSize: number,
): ReactElement | undefined {
  const source = family.source?.();
  if (!source || !areSizes(width, height, fontSize)) return undefined;
  const unit = fontSize / source.unitsPerEm;
  const construction = buildGlyphConstruction(source, "√", height / unit);
  if (!construction) return undefined;
  // The bar's thickness takes the same scale as the sign, fit included, so the bar stays as thick
  // in proportion as the strokes it meets.
  const scale = unit * construction.fit;
  const signWidth = inkWidth(construction.bounds) * scale;
  const thickness = source.radicalRuleThickness * scale;
  // The bar starts one thickness before the sign's right edge, so no gap shows at the joint. With
  // a width of 100, a sign of 15 and a thickness of 1 it runs from 14 to 100. In a box narrower
  // than the sign its width could become negative, hence the lower limit of 0.
  return (
    <g {...family.svg?.radicalAttributes}>
      {placeConstruction(family, "√", construction, scale, 0, 0)}
      <rect
        x={signWidth - thickness}
        y={0}
        width={Math.max(0, width - signWidth + thickness)}
        height={thickness}
        fill="currentColor"
        stroke="none"
      />
    </g>
  );
}
