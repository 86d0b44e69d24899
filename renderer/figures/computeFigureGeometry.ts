import { geometry } from "../model/geometry/geometry.ts";
import { shapeTransforms } from "../model/geometry/shapeTransforms.ts";
import type { PageSettings, Point } from "../model/records/types.ts";
import { mergePageSettings } from "../model/styles/mergePageSettings.ts";
import { FigureGeometryCache } from "./FigureGeometryCache.ts";
import { figureLabelFontSize, figureLabelText, resolveFigureParameters } from "./figureSettings.ts";
import {
  type FigureLabelLayout,
  figureLayoutKey,
  getFigureLabelLayout,
} from "./labels/figureLabelLayout.ts";
import { figureLabelIdentity, normalizeLabelPlacement } from "./labels/labelPlacement.ts";
import { getDrawingTemplate } from "./templates/drawingTemplates.ts";
import { offsetFontSize } from "./templates/interpretTemplate.ts";
import type {
  FigureGeometry,
  FigureLabel,
  FigureShape,
  RawFigureLabel,
  ScientificFigureData,
} from "./types.ts";

const cache = new FigureGeometryCache();
const smallestScale = 0.001;

/**
 * What a figure looks like at its place in the diagram. The stored layout of its labels is part of
 * it, unless the caller is about to make that layout.
 */
export function computeFigureGeometry(
  shape: FigureShape,
  pageSettings?: PageSettings,
  withoutLayout = false,
): FigureGeometry {
  const { data } = shape;
  const settings = mergePageSettings(pageSettings);
  const template = getDrawingTemplate(data.figure);
  const { viewport } = template;
  const { height, width } = geometry.rectWidthHeight(data);
  const fit = Math.min(width / viewport.width, height / viewport.height);
  // Without the last digits, which differ wherever the box stands and would miss the cache
  const scale = Number(Math.max(smallestScale, fit).toPrecision(12));
  const fontSize = figureLabelFontSize(data, "math", settings);
  const evaluate = (parameters: ScientificFigureData["parameters"]) =>
    cache.get(template, {
      parameters: resolveFigureParameters({ figure: data.figure, parameters }),
      scale,
      fontSize,
      textFontSize: figureLabelFontSize(data, "text", settings),
      showLabels: data.showLabels !== false,
      label: (key) => figureLabelText(data, key),
    });
  const raw = evaluate(data.parameters);

  const corner = getFigureCorner(shape);
  // Only another construction moves the drawing: its numbers don't, since somebody may have drawn
  // an arrow to one of its parts.
  const { p1, p2 } = evaluate(pickConstruction(data)).bounds;
  const [left, top] = [width - viewport.width * scale, height - viewport.height * scale];
  const origin = {
    x: corner.x + moveInside(left / 2, p1.x * scale, p2.x * scale, width),
    y: corner.y + moveInside(top / 2, p1.y * scale, p2.y * scale, height),
  };
  const draw = shapeTransforms.createPointTransformer(data);
  const place = ({ x, y }: Point): Point =>
    draw({ x: origin.x + x * scale, y: origin.y + y * scale });

  const layout = withoutLayout
    ? undefined
    : getFigureLabelLayout(figureLayoutKey(shape, pageSettings));
  const center = geometry.getCenterPoint(data);
  const drawnCenter = draw(center);
  const getLabel = (label: RawFigureLabel): FigureLabel => {
    const identity = figureLabelIdentity(label);
    const placement = normalizeLabelPlacement(data.labelPlacements?.[identity]);
    const manualShift = placement
      ? geometry.substractPoint(draw(geometry.addPoint(center, placement)), drawnCenter)
      : noShift;
    const autoShift = layout?.shifts.get(identity) ?? noShift;
    const grown = label.fontSize / offsetFontSize / scale;
    return {
      ...label,
      offset: { ...label.offset },
      attachment: place(label.p),
      p: place({ x: label.p.x + label.offset.x * grown, y: label.p.y + label.offset.y * grown }),
      rotation: data.labelOrientation === "figure" ? (data.rotation ?? 0) : 0,
      autoShift,
      ...(!withoutLayout && { layoutShift: geometry.addPoint(manualShift, autoShift) }),
    };
  };
  return {
    fontSize,
    activeLabelKeys: [...raw.activeLabelKeys],
    paths: [
      ...raw.paths.map(({ lines, ...path }) => ({
        ...path,
        lines: lines.map((line) => geometry.mapLinePoints(line, place)),
      })),
      ...getLeaderPaths(layout, corner),
    ],
    labels: raw.labels.map(getLabel),
    points: raw.points.map(place),
  };
}

const pickConstruction = ({ parameters }: ScientificFigureData) =>
  parameters?.kind === undefined ? undefined : { kind: parameters.kind };

/**
 * Where a figure begins that lies from `start` to `end` behind that. Some are larger than their box,
 * since their parts move apart to have room for their names; they stick out by as much on each side.
 */
function moveInside(begin: number, start: number, end: number, size: number): number {
  if (end - start > size) return (size - start - end) / 2;
  return Math.min(Math.max(begin, -start), size - end);
}

const noShift: Point = { x: 0, y: 0 };

/** The top left corner of the figure's box, before it is turned. */
export const getFigureCorner = ({ data: { p1, p2 } }: FigureShape): Point => ({
  x: Math.min(p1.x, p2.x),
  y: Math.min(p1.y, p2.y),
});

const getLeaderPaths = (layout: FigureLabelLayout | undefined, corner: Point) =>
  (layout?.leaders ?? []).map((leader) => ({
    lines: geometry.pointsToLines(leader.map((point) => geometry.addPoint(point, corner))),
  }));
