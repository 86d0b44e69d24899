/*
 * Turns shapes, label frames and connections of a drawing into TikZ source, and answers undefined
 * where plain TikZ operations won't do. Building a writer settles the node names and walks through
 * the shapes once to name their points. After that, shape, nodeFrame and connection return text
 * and note on the way which styles and nodes they use. A connection is written only between nodes
 * that nodeFrame has accepted, so both labels must have gone through it first. The commands refer
 * to styles and coordinates by name, and definitions turns what was collected into the lines that
 * declare them.
 */
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { entityStyleInfo } from "../diagram/entities/entityStyleInfo.ts";
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import type { FrameShape } from "../diagram/snapping/editorFrameSnapShapes.ts";
import type {
  CompositeShapeEntity,
  ConnectionEntity,
  EntityStyle,
  GroupMember,
  LabelEditorModel,
  LineLook,
  ShaftType,
  ShapeEntity,
} from "../diagram/types.ts";
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { rounding } from "../model/geometry/rounding.ts";
import type { Point } from "../model/records/types.ts";
import { tikzNodeNames } from "./tikzNodeNames.ts";
import { toPoints } from "./tikzOptions.ts";
import { getPlainOptions } from "./tikzStyles.ts";
import type { TikzNodeNames } from "./types.ts";

const { encodeNameChars } = tikzNodeNames;

/**
 * An empty string is a known end without a tip, while a key that is missing here gives undefined,
 * which makes arrowOptions refuse the line. Triangle and Bar need TikZ's arrows.meta library.
 */
const heads: Readonly<Record<string, string>> = { no: "", ">": "To", "f>": "Triangle", "|": "Bar" };
const tails: Readonly<Record<string, string>> = { no: "", "<": "To", "f<": "Triangle", "|": "Bar" };

/** A pixel is 0.75pt long; people who edit a drawing think in centimetres. */
const toLength = (pixels: number): string => `${rounding.round4((pixels * 0.75 * 2.54) / 72.27)}cm`;
/**
 * The sign of y is kept, and y grows downwards here, so the picture around these positions has to
 * flip its y axis.
 */
const toPosition = ({ x, y }: Point): string => `(${toLength(x)},${toLength(y)})`;

/**
 * Writes what TikZ has operations of its own for, so that a person can go on editing: points and
 * labels have names, equal looks are one style, and connections follow their labels. Everything else
 * has no result here and is written as it looks on the canvas.
 */
export class NativeTikzWriter {
  private readonly coordinates: string[] = [];
  /**
   * From the exact "x,y" of a point to the name of its coordinate.
   */
  private readonly pointNames = new Map<string, string>();
  /** By their options. */
  private readonly styles = new Map<string, string>();
  private readonly nodeNames: ReadonlyMap<string, string>;
  /**
   * Filled by nodeFrame and read by connection: the labels whose nodes a connection may lead to.
   */
  private readonly connectedNodes = new Set<string>();
  /**
   * While this is true, style registers nothing, so that the run in the constructor uses up no
   * style numbers.
   */
  private preparingPoints = true;

  constructor(
    shapes: readonly ShapeEntity[],
    labels: readonly LabelEditorModel[],
    userNames?: TikzNodeNames,
  ) {
    const problems = tikzNodeNames.validateNodeNames(labels, userNames);
    this.nodeNames = new Map(
      labels.map(({ id }) => {
        // A name with a problem counts as empty, and an empty name gives way to the automatic one,
        // so each label ends up with a name.
        const name = problems.has(id) ? "" : tikzNodeNames.readNodeName(userNames, id);
        return [id, name || tikzNodeNames.autoNodeName(id)];
      }),
    );
    // A point that shapes share is named after the one with the smallest id, whatever lies on top.
    const entities = entityClassifier.listMembers(shapes);
    // The returned commands are dropped: the run is made for the names that coordinate stores.
    // When a shape is written later, its points are found under these names, in whatever order the
    // shapes then come.
    for (const entity of entities.toSorted((a, b) => (a.id < b.id ? -1 : 1))) this.shape(entity);
    this.preparingPoints = false;
  }

  nodeName = (labelId: string): string =>
    this.nodeNames.get(labelId) ?? tikzNodeNames.autoNodeName(labelId);

  /** The name of the style, in brackets. */
  style(style: EntityStyle): string {
    if (this.preparingPoints) return "";
    // Joins separate option groups into one list without outer brackets: "[color=red] [dashed]"
    // becomes "draw=red,dashed". Using draw keeps the colour to the outline, where color would
    // also set the fill and the text.
    const options = getPlainOptions(style)
      .trim()
      .replaceAll("[color=", "[draw=")
      .replace(/\]\s*\[/g, ",")
      .replace(/^\[|\]$/g, "");
    if (!options) return "";
    // Equal option texts share a name. Nothing is ever removed from the map, so its size plus one
    // is a free number.
    const name = this.styles.get(options) ?? `tolvaneStyle${this.styles.size + 1}`;
    this.styles.set(options, name);
    return `[${name}]`;
  }

  shape(entity: GroupMember): string | undefined {
    const style = entityStyleInfo.getShownStyle(entity);
    // Here and below, each refusal comes before the first call of coordinate. A shape that is
    // refused therefore leaves no unused point in the definitions.
    if (!supportsStyle(style)) return undefined;
    if (entityClassifier.isShapeArrow(entity)) {
      const arrow = arrowOptions(entity, style);
      if (arrow === undefined) return undefined;
      const name = (role: string) => `point-arrow-${encodeNameChars(entity.id)}-${role}`;
      // Three points get the roles "start", "vertex-2" and "end".
      const getRole = (index: number) => {
        if (index === 0) return "start";
        return index === entity.data.length - 1 ? "end" : `vertex-${index + 1}`;
      };
      const path = entity.type
        ? this.curve(geometry.toAbsoluteControlPointCubics(entity.data), name)
        : entity.data
            .map((point, index) => this.coordinate(point, name(getRole(index))))
            .join(" -- ");
      // Style and arrow are separate bracket groups, as in "[tolvaneStyle1][-To]". An empty arrow
      // text is a valid result and adds nothing.
      return `\\draw ${this.style(style)}${arrow} ${path};`;
    }
    if (entityClassifier.isPrimitiveShape(entity)) {
      const name = (role: string) => `point-${entity.type}-${encodeNameChars(entity.id)}-${role}`;
      const path =
        entity.type === "polygon"
          ? entity.data
              .map((point, index) => this.coordinate(point, name(`vertex-${index + 1}`)))
              .join(" -- ")
          : this.curve(geometry.toAbsoluteControlPointCubics(entity.data), name);
      return `\\draw ${this.style(style)} ${path} -- cycle;`;
    }
    return entityClassifier.isCompositeShape(entity) ? this.box(entity, style) : undefined;
  }

  private box(shape: CompositeShapeEntity, style: EntityStyle): string | undefined {
    const { flipX, p1, p2, rotation, skewX } = shape.data;
    // Two corners or a centre with radii can't express a turned, slanted or mirrored box, and a
    // box without width or height is refused too.
    if (rotation || skewX || flipX || p2.x <= p1.x || p2.y <= p1.y) return undefined;
    const name = (role: string) => `point-${shape.type}-${encodeNameChars(shape.id)}-${role}`;
    if (shape.type === "rectangle" || shape.type === "square") {
      if (shape.settings?.cornerRadius) return undefined;
      const corners = [
        this.coordinate(p1, name("top-left")),
        this.coordinate(p2, name("bottom-right")),
      ];
      return `\\draw ${this.style(style)} ${corners.join(" rectangle ")};`;
    }
    if (shape.type !== "circle" && shape.type !== "ellipse") return undefined;
    // Radii are compared as rounded lengths, so the measure decides and not the type: corners
    // (0,0) and (80,80) give two radii of about 1.05cm, and an "ellipse" is then written as a
    // circle.
    const [rx, ry] = [(p2.x - p1.x) / 2, (p2.y - p1.y) / 2].map(toLength);
    const center = this.coordinate(geometry.getCenterPoint(shape.data), name("center"));
    const outline = rx === ry ? `circle [radius=${rx}]` : `ellipse [x radius=${rx},y radius=${ry}]`;
    return `\\draw ${this.style(style)} ${center} ${outline};`;
  }

  private curve(cubics: readonly CubicBezierData[], name: (role: string) => string): string {
    return cubics
      .map(({ cp, cp2, p1, p2 }, index) => {
        const role = `segment-${index + 1}`;
        const previous = cubics[index - 1]?.p2;
        // A segment that begins exactly where the last one ended goes on from there without naming
        // the point again. After a gap the start is written with no operator before it, which in
        // TikZ moves the pen and begins a new part of the path. The first segment has no
        // predecessor and so names its start.
        const isJoined = previous?.x === p1.x && previous.y === p1.y;
        const start = isJoined ? "" : this.coordinate(p1, name(`${role}-start`));
        const end = this.coordinate(p2, name(`${role}-end`));
        return `${start} .. controls ${toPosition(cp)} and ${toPosition(cp2)} .. ${end}`;
      })
      .join("");
  }

  private coordinate({ x, y }: Point, name: string): string {
    // The key holds unrounded values, so points share a name only when they are exactly equal,
    // even if their written positions look the same. The first caller's name stays.
    const key = `${x},${y}`;
    const known = this.pointNames.get(key);
    if (known) return `(${known})`;
    this.pointNames.set(key, name);
    this.coordinates.push(`\\coordinate (${name}) at ${toPosition({ x, y })};`);
    return `(${name})`;
  }

  /** The options of a label's node, to which connections can lead. */
  nodeFrame(label: LabelEditorModel, scale: number): readonly string[] | undefined {
    const { anchor = "center", data, frameType } = label.shape;
    const { flipX, rotation, size, skewX } = data;
    // The node is placed by its centre and sized by its text or frame, so another anchor, a fixed
    // size, a transformation or a scale other than 1 is refused.
    if (anchor !== "center" || flipX || rotation || size || skewX || scale !== 1) return undefined;
    const style = entityStyleInfo.getShownStyle(label);
    const minimum = frameType && getMinimumSize(label);
    if (frameType && (!minimum || !supportsStyle(style))) return undefined;
    // Noted only after all refusals, so that no connection refers to a node that was not written
    // this way.
    this.connectedNodes.add(label.id);
    // Later options win in TikZ, so black is only the default and a draw colour in the style
    // replaces it. The style name loses its brackets because it joins a list, and an empty one is
    // filtered out.
    return [
      "inner sep=1.5pt",
      "outer sep=0pt",
      // The colour of the text isn't that of its frame.
      ...(minimum ? ["draw=black", frameType, ...minimum, this.style(style).slice(1, -1)] : []),
    ].filter(Boolean);
  }

  connection(
    connection: ConnectionEntity,
    labels: readonly LabelEditorModel[],
  ): string | undefined {
    const { ___path: path, fromEditorId, settings, toEditorId } = connection;
    const style = entityStyleInfo.getShownStyle(connection);
    const arrow = arrowOptions(connection, style);
    const isFree = !settings?.perpendicularDistance;
    const ends = [fromEditorId, toEditorId];
    // Both ends must already have passed nodeFrame; a connection with a missing end fails here as
    // well.
    const canFollow = ends.every((id) => this.connectedNodes.has(id));
    if (!path || !canFollow || !supportsStyle(style) || !isFree || arrow === undefined) {
      return undefined;
    }
    const [from, to] = ends.map(this.nodeName);
    const head = `\\draw ${this.style(style)}${arrow} (${from})`;
    // Node names without an anchor let TikZ end the line at the borders of the nodes.
    if (geometry.isLineData(path)) return `${head} -- (${to});`;
    const { cp, cp2 } = geometry.isQuadraticBezierData(path)
      ? geometry.quadraticToCubic(path)
      : path;
    // Each control point is written relative to the centre of the label at its own end, the first
    // to the start and the second to the end, so the curve bends along when a node is moved by
    // hand. With a centre at (100,50) and a control point at (140,50), the offset is 40 pixels,
    // about 1.05cm, to the right. The $...$ form needs TikZ's calc library.
    const controls = [cp, cp2].map((point, index) => {
      const center = labels.find(({ id }) => id === ends[index])?.shape.data.p ?? point;
      const offset = toPosition({ x: point.x - center.x, y: point.y - center.y });
      return `($(${[from, to][index]}.center)+${offset}$)`;
    });
    return `${head} .. controls ${controls.join(" and ")} .. (${to});`;
  }

  /** For the head of the picture, once everything else is written. */
  definitions(): readonly string[] {
    // The map leads from options to name, and is turned round here: "draw=red,dashed" becomes
    // "tolvaneStyle1/.style={draw=red,dashed}".
    const styles = [...this.styles].map(([options, name]) => `${name}/.style={${options}}`);
    return [
      ...(styles.length > 0 ? [`\\tikzset{\n  ${styles.join(",\n  ")}\n}`] : []),
      ...this.coordinates,
    ];
  }
}

/** What dashes alone can show: neither waves nor double lines. */
const isNativeStroke = (type: ShaftType | undefined): boolean =>
  !type || typeof type === "object" || ["-", ".", "--"].includes(type);

/**
 * Shadows, gradients and patterns are refused along with strokes that dashes can't show.
 */
const supportsStyle = ({ boxShadow, fillColor, strokeType }: EntityStyle): boolean =>
  !boxShadow &&
  !entityStyles.isGradient(fillColor) &&
  !entityStyles.isPattern(fillColor) &&
  isNativeStroke(strokeType);

/** Nothing for a line that TikZ's own tips and dashes can't show. */
function arrowOptions(line: LineLook, { thickness }: EntityStyle): string | undefined {
  const { angleBy, bpHead = "no", head = "no", headScale = 1, middle = "no" } = line;
  const { settings, shaft, tail } = line;
  const tips = [tails[tail ?? "no"], heads[head]];
  const isPlain =
    middle === "no" && bpHead === "no" && headScale === 1 && !angleBy && !settings?.breakWidth;
  // Undefined means that the line can't be written natively, unlike the empty text for a line that
  // needs no options. Callers must compare with undefined and not test for truth.
  if (!isPlain || !isNativeStroke(shaft) || tips.includes(undefined)) return undefined;
  const dashes = shaft ? getPlainOptions({ strokeType: shaft, thickness }) : "";
  // The tail stands before the hyphen and the head behind it: head ">" alone gives "[-To]", and
  // tail "<" with head "f>" gives "[To-Triangle]".
  return tips.some(Boolean) ? `${dashes}[${tips.join("-")}]` : dashes;
}

/** As the frame was measured on the page. */
function getMinimumSize(label: LabelEditorModel): readonly string[] | undefined {
  // The measured frame isn't part of the label's declared type, hence the cast. Without a
  // measurement nodeFrame refuses a framed label.
  const frame = (label as { readonly ___shapeInfo?: FrameShape }).___shapeInfo;
  if (!frame || frame.outsideShape) return undefined;
  const { shape } = frame;
  // Radii are doubled, since TikZ takes full extents: a radius of 20 pixels asks for the length of
  // 40. The order of the tests matters, as what is neither a circle nor a rectangle is read by rx
  // and ry.
  if ("r" in shape) return [`minimum size=${toPoints(2 * shape.r)}`];
  if ("rect" in shape && entitySettings.getTextSetting(label, "cornerRadius")) return undefined;
  const [width, height] =
    "rect" in shape ? [shape.rect.width, shape.rect.height] : [2 * shape.rx, 2 * shape.ry];
  return [`minimum width=${toPoints(width)}`, `minimum height=${toPoints(height)}`];
}
