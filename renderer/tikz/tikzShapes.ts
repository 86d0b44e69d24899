/*
 * Translates diagram entities into TikZ commands, each result with a description and, for images,
 * the file it refers to. writeShape picks the writer by the kind of entity and flattens groups on
 * the way. Arrows and polygons go straight from their data to a path, while library shapes are
 * first split into parts, each with its own share of the style and, where the line can have tips,
 * drawn by the arrow writers. Names of definitions derive from the entity's id.
 */
import { getGraphicName } from "../conversion/writing/latexFloats.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entityStyleInfo } from "../diagram/entities/entityStyleInfo.ts";
import { genericPaths } from "../diagram/paths/genericPaths.ts";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  EntityStyle,
  GroupMember,
  LineLook,
  PolygonEntity,
} from "../diagram/types.ts";
import { getAxisNumbers } from "../diagram-shapes/axisShape.tsx";
import { entityOutlines } from "../diagram-shapes/entityOutlines.ts";
import type { ShapePart } from "../diagram-shapes/outlinePen.ts";
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { rounding } from "../model/geometry/rounding.ts";
import { getBezierArrow, getStraightArrow } from "./tikzArrows.ts";
import { toPoints } from "./tikzOptions.ts";
import { pathsTikz, pointD, pointsTikz } from "./tikzPaths.ts";
import { colorOptions, command, drawWithD, type TikzPathInfo } from "./tikzStyles.ts";
import type { TikzArchiveAsset } from "./types.ts";

/** What a picture says of one entity. */
export interface TikzShape {
  /** For whoever reads the picture. */
  readonly regionDescription: string;
  /**
   * In drawing order: TikZ paints later commands over earlier ones.
   */
  readonly commands: readonly TikzPathInfo[];
  /** A file that the commands refer to. */
  readonly asset?: TikzArchiveAsset;
}

/**
 * Lines, polygons and shapes of the library; a group is the sum of its members. Types whose texts
 * have to be converted have writers of their own.
 */
export function writeShape(
  entity: GroupMember,
  writers: { readonly [type: string]: (shape: CompositeShapeEntity) => TikzShape } = {},
): readonly TikzShape[] {
  if (entityClassifier.isGroupedEntity(entity)) {
    // The writers are handed down, so that members at any depth are treated like shapes outside a
    // group. An empty group gives an empty list.
    return entity.entities.flatMap((member) => writeShape(member, writers));
  }
  if (entityClassifier.isShapeArrow(entity)) return [writeLine(entity)];
  if (entityClassifier.isPrimitiveShape(entity)) return [writePolygon(entity)];
  if (!entityClassifier.isCompositeShape(entity)) return [];
  // Checking for an own key keeps a type such as "constructor" from finding an inherited function.
  const write = Object.hasOwn(writers, entity.type) ? writers[entity.type] : undefined;
  return [(write ?? writeComposite)(entity)];
}

/** Definitions are named after the entity, so that no other in the document has the same. */
export const toTikzName = (id: string): string => id.replace(/[^a-z0-9]/gi, "-");

function writeLine(entity: ArrowEntity): TikzShape {
  const style = entityStyleInfo.getShownStyle(entity);
  const arrow = { look: entity, style, name: toTikzName(entity.id) };
  // An arrow without a type is straight and its data is used as it is; the others are curves,
  // whose control points have to be made absolute first.
  return entity.type
    ? {
        regionDescription: "Curve Lines",
        commands: getBezierArrow(geometry.toAbsoluteControlPointCubics(entity.data), arrow),
      }
    : { regionDescription: "Straight Lines", commands: getStraightArrow(entity.data, arrow) };
}

function writePolygon(entity: PolygonEntity): TikzShape {
  const isStraight = entity.type === "polygon";
  const path = isStraight
    ? pointsTikz(entity.data, true)
    : pathsTikz(geometry.toAbsoluteControlPointCubics(entity.data));
  return {
    regionDescription: isStraight ? "Shape: Polygon" : "Shape: Polygon Curved",
    commands: [drawWithD(path, entityStyleInfo.getShownStyle(entity), toTikzName(entity.id))],
  };
}

function writeComposite(shape: CompositeShapeEntity): TikzShape {
  if (shape.type === "image") return writeImage(shape);
  const parts = getParts(shape);
  // Types that the library has no outline for end up here. The description is fixed, so the
  // unknown type name doesn't get into the picture.
  if (parts.length === 0) return { regionDescription: "A shape without a TikZ form", commands: [] };
  const name = toTikzName(shape.id);
  const style = getStyle(shape);
  const look = getArrowLook(shape);
  const commands = parts.flatMap((part) => {
    const partStyle = getPartStyle(part, style);
    // Areas that are only filled have no line to put tips on, so they stay plain paths even in a
    // shape with arrow looks.
    return look && part.paint !== "fill"
      ? writeArrowPart(part, { look, style: partStyle, name })
      : [drawWithD(pathsTikz(part.lines), partStyle, name)];
  });
  // The numbers come last, so that the lines of the axes don't cover them.
  const numbers = shape.type === "axis2d" ? writeAxisNumbers(shape) : [];
  return { regionDescription: describe(shape.type), commands: [...commands, ...numbers] };
}

/** A path that the user edits has no parts, only itself. */
function getParts(shape: CompositeShapeEntity): readonly ShapePart[] {
  const parts = entityOutlines.getParts(shape).filter(({ lines }) => lines.length > 0);
  // The shape's own path is asked for only if no part has any lines; without such a path the
  // result is the empty list.
  const path = parts.length === 0 && entityOutlines.getPaperPath(shape);
  return path ? [{ lines: genericPaths.pathToLines(path) }] : parts;
}

function getStyle(shape: CompositeShapeEntity): EntityStyle {
  const style = entityStyleInfo.getShownStyle(shape);
  // The round joins and caps come after the spread, so they win over those in the style.
  return shape.type === "free-drawing" ? { ...style, lineJoin: "round", lineCap: "round" } : style;
}

/**
 * A "fill" part keeps fill and shadow but loses its outline, a part with any other paint keeps the
 * line alone, and one without paint gets the whole style. This is how the inner lines of a filled
 * "flow-predefined-process" stay unfilled.
 */
function getPartStyle({ fillRule, paint }: ShapePart, style: EntityStyle): EntityStyle {
  const { boxShadow, fillColor, ...line } = style;
  if (paint === "fill") return { fillColor, boxShadow, strokeColor: "none" };
  if (paint) return line;
  return fillRule ? { ...style, fillRule } : style;
}

/** "doc-folded-corner" is a "Shape: Folded Corner". */
function describe(type: string): string {
  // "flow-predefined-process" splits into "flow-" and "predefined-process", which gives
  // "Flowchart: Predefined Process". A type with a line break doesn't match, and the empty
  // fallback then leaves "Shape: ".
  const [, family, name = ""] = /^(doc-|flow-)?(.*)$/.exec(type) ?? [];
  const words = name.split("-").map((word) => word.charAt(0).toUpperCase() + word.slice(1));
  return `${family === "flow-" ? "Flowchart" : "Shape"}: ${words.join(" ")}`;
}

/** Of shapes whose line can have tips. */
function getArrowLook({ data, type }: CompositeShapeEntity): LineLook | undefined {
  // The 6 is a default: an angleBy in the data replaces it, as the spread comes later.
  if (type === "doc-arc") return { angleBy: 6, ...(data as LineLook) };
  if (type !== "line-box") return undefined;
  const { innerShape } = data as { readonly innerShape?: ArrowEntity | PolygonEntity };
  // An inner shape without a type is a straight line and counts as an arrow; both polygon types
  // are ruled out by their common beginning.
  return innerShape && !innerShape.type?.startsWith("polygon")
    ? (innerShape as ArrowEntity)
    : undefined;
}

function writeArrowPart(
  { lines }: ShapePart,
  arrow: Parameters<typeof getBezierArrow>[1],
): readonly TikzPathInfo[] {
  // A part made of cubic curves alone keeps its curves. Otherwise the lines become a chain of
  // points, the first start and then each end: A to B and B to C give A, B, C. This relies on each
  // line beginning where the one before it ended.
  return lines.every(geometry.isCubicBezierData)
    ? getBezierArrow(lines as readonly CubicBezierData[], arrow)
    : getStraightArrow(
        [...lines.slice(0, 1).map(({ p1 }) => p1), ...lines.map(({ p2 }) => p2)],
        arrow,
      );
}

function writeAxisNumbers(shape: CompositeShapeEntity): readonly TikzPathInfo[] {
  const color = colorOptions(shape.style?.textColor, "text");
  const font = "font=\\fontsize{8.25}{10}\\selectfont";
  // With "base east" each number ends at its point and has its baseline there.
  return getAxisNumbers(shape).map(({ p, text }) => ({
    d: command(
      "draw",
      color,
      `${pointD(p)} node[anchor=base east,inner sep=0pt,${font}] {$${text}$}`,
    ),
    defs: [],
  }));
}

/** The file isn't part of the text, so the picture has to do without it, too. */
function writeImage({ data, id }: CompositeShapeEntity): TikzShape {
  const { url } = data as { readonly url?: string };
  const filename = getGraphicName(id, url);
  const [width, height] = [geometry.rectWidth(data), geometry.rectHeight(data)].map(toPoints);
  const graphic = `\\includegraphics[width=${width},height=${height}]{${filename}}`;
  // The rule without width gives the placeholder the height of the image, so the picture keeps its
  // layout when the file is missing.
  const missing = `\\framebox[${width}]{\\rule{0pt}{${height}}Image}`;
  const options = getNodeTransform(data);
  const content = `\\IfFileExists{${filename}}{${graphic}}{${missing}}`;
  const node = `node[${["inner sep=0pt", ...options]}] {${content}}`;
  const d = command("draw", "", `${pointD(geometry.getCenterPoint(data))} ${node}`);
  // The asset has to carry the same filename that the command includes, or the file wouldn't be
  // found beside the document.
  return { regionDescription: "Image", commands: [{ d, defs: [] }], asset: { url, filename } };
}

/**
 * Angles are in degrees, and a value that is missing, zero or false writes no option. A rotation
 * of 90 becomes rotate=-90, and a skew of 45 becomes xslant=-1.
 */
interface NodeTransform {
  readonly rotation?: number | undefined;
  readonly skewX?: number | undefined;
  readonly flipX?: boolean | undefined;
}

/** Nodes are turned on the page, where y grows upwards. */
export const getNodeTransform = ({ flipX, rotation, skewX }: NodeTransform): readonly string[] => [
  ...(rotation ? [`rotate=${rounding.round2(-rotation)}`] : []),
  ...(skewX ? [`xslant=${rounding.round4(Math.tan((-skewX * Math.PI) / 180))}`] : []),
  ...(flipX ? ["xscale=-1"] : []),
];
