/*
 * Turns a row that describes a shape type into the working behavior of that type. `read` prepares
 * the box, the parameters and the settings, the functions of the row compute parts, snap points
 * and handles from them, and `shapeTransforms` then carries the results to where the shape stands
 * in the diagram. Drawing, icons, breakdown, bounds and path combination share the parts from
 * `getParts`, so a change to `outline` reaches them together. Where a row leaves something out,
 * the methods fall back on `RectShapeManagement`.
 */
import type { ComponentType, ReactNode } from "react";
import { genericPaths } from "../diagram/paths/genericPaths.ts";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import type {
  BreakdownInfo,
  CompositeShapeEntity,
  ControlPointMoveInfo,
  PathJson,
  ShapeControlPoint,
  ShapeCreationInfo,
  ShapeIcon,
  ShapeSettingsProps,
  ShapeViewProps,
  SubSelection,
  ZoomInfo,
} from "../diagram/types.ts";
import type { GenericLine, PathSegment } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { shapeTransforms } from "../model/geometry/shapeTransforms.ts";
import type { Box, Point } from "../model/records/types.ts";
import { type BoxFrame, toBoxFrame } from "./boxFrame.ts";
import { type Corner, ellipse, loop, type ShapePart } from "./outlinePen.ts";
import { moveParameterHandle, placeHandle } from "./parameterHandles.ts";
import { getSides, RectShapeManagement } from "./RectShapeManagement.ts";
import { ShapeGroup, ShapeParts } from "./ShapeView.tsx";
import { drawIcon } from "./shapeIcon.tsx";
import type { ShapeRow } from "./shapeRow.ts";

type Parameters = { readonly [key: string]: unknown };

/** Draws, hits, snaps, reshapes and combines every type that a row tells about. */
export class OutlineShapeManagement extends RectShapeManagement {
  readonly row: ShapeRow;
  /** Absent for types that can't be united with others. */
  readonly getPaperPath: ((shape: CompositeShapeEntity) => PathJson | undefined) | undefined;
  readonly getSupplementaryLines:
    | ((shape: CompositeShapeEntity) => readonly GenericLine[])
    | undefined;
  private readonly View: ComponentType<ShapeViewProps>;

  constructor(row: ShapeRow) {
    super();
    this.row = row;
    // Made once per instance, so `getComponent` returns the same component each time; a new
    // function per call would make React mount the shape anew. It calls `render` late, so an
    // override in a subclass takes effect.
    this.View = (props) => this.render(props);
    if (row.combines !== "never") this.getPaperPath = (shape) => this.buildPaperPath(shape);
    if (row.hasGuides) this.getSupplementaryLines = getGuides;
  }

  getType(): string {
    return this.row.type;
  }

  getComponent(): ComponentType<ShapeViewProps> {
    return this.View;
  }

  protected render(props: ShapeViewProps): ReactNode {
    return (
      <ShapeGroup view={props}>
        <ShapeParts view={props} parts={this.getParts(props.shape)} />
      </ShapeGroup>
    );
  }

  override getSettingsComponent(): ComponentType<ShapeSettingsProps> {
    return this.row.panel ?? super.getSettingsComponent();
  }

  override styleSupports(shape: CompositeShapeEntity): readonly string[] {
    return this.row.styles ?? [...super.styleSupports(shape), "boxShadow"];
  }

  override isSupportStyle(key: string, shape: CompositeShapeEntity): boolean {
    if (!super.isSupportStyle(key, shape)) return false;
    // Lines that belong to a body cast no shadow without it.
    const hasBody = () =>
      shape.style?.fillColor || this.getParts(shape).some((part) => !part.paint);
    // `hasBody` runs for "boxShadow" alone, so the parts aren't computed for other styles. A fill
    // color or one part without `paint` is enough for a body.
    return key !== "boxShadow" || Boolean(hasBody());
  }

  protected override getDefaultSize(): readonly [number, number] {
    return this.row.size ?? super.getDefaultSize();
  }

  override createShape(info: ShapeCreationInfo): CompositeShapeEntity {
    const shape = super.createShape(info);
    const { newStyle } = this.row;
    // Replaces the style from the base class as a whole; nothing is merged.
    return newStyle ? { ...shape, style: newStyle } : shape;
  }

  /** The default look of the type, small. */
  override getIcon(): ShapeIcon {
    const { caption, iconData, newStyle, type } = this.row;
    const [width, height] = this.getDefaultSize();
    // Very slender shapes would be hard to see.
    const ratio = Math.max(0.7, Math.min(width / height, 2.5));
    // Half the height of a picture that fits into 17 by 13. A square type gets 6.5 both ways, a
    // box of 13 by 13; at the widest ratio of 2.5 the width limits it, with 3.4 down and 8.5 to
    // the right.
    const down = Math.min(17 / ratio, 13) / 2;
    const right = down * ratio;
    // The corners come last and so win over any in `iconData`; parameters missing here get their
    // defaults in `read`.
    const data = {
      ...iconData,
      p1: { x: 11.5 - right, y: 10 - down },
      p2: { x: 11.5 + right, y: 10 + down },
    };
    const parts = this.getParts({ id: "", type, data });
    // Also true for an empty list, so a type without any lines gets the icon of the base class.
    if (parts.every(({ lines }) => lines.length === 0)) return super.getIcon();
    const picture = parts.map(({ lines, paint }, index) => (
      <path
        // biome-ignore lint/suspicious/noArrayIndexKey: parts have a place and nothing else
        key={index}
        d={svgPathData.pathsD(lines)}
        fill={newStyle && !paint ? "var(--ui-surface)" : undefined}
        stroke={paint === "fill" ? "none" : undefined}
      />
    ));
    return drawIcon(type, picture, caption);
  }

  /** The parts as they stand in the diagram, from the lowest to the topmost. */
  getParts(shape: CompositeShapeEntity): readonly ShapePart[] {
    const { box, parameters, settings } = this.read(shape);
    // `outline` may return one part or a list of them; wrapping and flattening makes a list of
    // both.
    return [this.row.outline(box, parameters, settings)]
      .flat()
      .map((part) => transformPart(shape, part));
  }

  override getBreakdownInfoWhenInvalidCache(shape: CompositeShapeEntity): BreakdownInfo {
    const { breakdown } = this.row;
    // A breakdown of the row's own sees the box but no parameters, and replaces the lines of the
    // parts completely.
    if (breakdown) return { data: transformPart(shape, breakdown(toBoxFrame(shape.data))).lines };
    return {
      data: this.getParts(shape)
        .filter(({ paint }) => !paint || paint === "stroke")
        .flatMap(({ lines }) => lines),
    };
  }

  override getSnapablePoints(shape: CompositeShapeEntity): readonly Point[] {
    const { snaps, turnedSnap } = this.row;
    const { box, parameters } = this.read(shape);
    const turned = turnedSnap
      ? geometry.rotatePointsByShapeRect(shape, [toPoint(turnedSnap(box))])
      : [];
    // A function gives the complete list: neither line ends, nor the turned point, nor the center
    // is added to it.
    if (typeof snaps === "function") {
      return shapeTransforms.pointsTransformed(shape.data, snaps(box, parameters).map(toPoint));
    }
    const ends = listEnds(this.getBreakdownInfo(shape).data);
    // Any other set value of `snaps` leaves out the center but keeps the line ends and the turned
    // point.
    return [...ends, ...turned, ...(snaps ? [] : [this.getCentralPoint(shape)])];
  }

  override getBoundingRect(shape: CompositeShapeEntity): Box {
    const { bounds } = this.row;
    const { p1, p2, rotation } = shape.data;
    if (!bounds) return super.getBoundingRect(shape);
    // With this value the plain corners serve while the rotation is missing or 0. Other set values
    // measure the drawn lines each time, which also covers outlines that reach beyond the box.
    if (bounds === "outline when turned" && !rotation) return { p1, p2 };
    return geometry.genericLinesBbox(this.getParts(shape).flatMap(({ lines }) => lines));
  }

  override getControlPoints(
    shape: CompositeShapeEntity,
    subSelection: SubSelection | undefined,
    zoom: ZoomInfo,
  ): readonly ShapeControlPoint[] {
    const own = this.getHandles(shape).map(
      ({ handle, key }): ShapeControlPoint => ({
        key,
        type: "square",
        p: shapeTransforms.pointTransformed(
          shape.data,
          placeHandle(handle, this.read(shape).parameters),
        ),
      }),
    );
    const { offers } = this.row;
    // An offer names what stays: "corners" hides the sides, and any other offer hides the corners.
    // Points whose key is in neither list are kept, and without an offer nothing is hidden.
    const hidden = offers && (offers === "corners" ? sides : corners);
    const points = super.getControlPoints(shape, subSelection, zoom);
    return [...points.filter(({ key }) => !hidden?.includes(key)), ...own];
  }

  override moveControlPoint(info: ControlPointMoveInfo): CompositeShapeEntity {
    const { key, point, shape } = info;
    // Own handles are looked up first, so one of them takes precedence over a point of the base
    // class with the same key.
    const own = this.getHandles(shape).find((candidate) => candidate.key === key);
    if (!own) return super.moveControlPoint(info);
    const changed = moveParameterHandle(own.handle, shape.data, point);
    return { ...shape, data: { ...shape.data, ...changed } };
  }

  private getHandles(shape: CompositeShapeEntity) {
    const { box, parameters } = this.read(shape);
    const handles = this.row.handles?.(box, parameters) ?? [];
    // A handle without a key is named by its place, `md1` for the first. The name given out by
    // `getControlPoints` must find the same handle in `moveControlPoint`, so a row has to keep the
    // order of its handles while one is dragged.
    return handles.map((handle, index) => ({
      handle,
      key: ("key" in handle && handle.key) || `md${index + 1}`,
    }));
  }

  private read({ data, settings = {} }: CompositeShapeEntity): {
    box: BoxFrame;
    parameters: Parameters;
    settings: Parameters;
  } {
    const stored = data as unknown as Parameters;
    // Only keys listed in `defaults` get through, so a row must list each parameter it wants to
    // read. `??` replaces a missing or null value but keeps 0 and false: with a default of 10, a
    // stored 0 stays 0.
    const parameters = Object.fromEntries(
      Object.entries(this.row.defaults ?? {}).map(([key, value]) => [key, stored[key] ?? value]),
    );
    return { box: toBoxFrame(data), parameters, settings };
  }

  private buildPaperPath(shape: CompositeShapeEntity): PathJson | undefined {
    const { combines } = this.row;
    const parts = this.getParts(shape);
    if (combines === "all") {
      return genericPaths.fromGenericLines(parts.flatMap(({ lines }) => lines));
    }
    const { box, parameters, settings } = this.read(shape);
    // Without a function the first part stands for the whole shape, so the row has to put the body
    // first.
    const part =
      typeof combines === "function"
        ? transformPart(shape, combines(box, parameters, settings))
        : parts[0];
    if (!part) return undefined;
    const path = genericPaths.fromGenericLines(part.lines);
    // The fill rule decides what is a hole where several pieces overlap, so a compound path is
    // built again with the part that holds it; a simple path is returned as it is.
    return path[0] === "CompoundPath" && part.fillRule
      ? genericPaths.compoundPath(path[1].children, part)
      : path;
  }
}

const sides: readonly string[] = ["top", "right", "bottom", "left"];
const corners: readonly string[] = ["left-top", "top-right", "right-bottom", "bottom-left"];

const toPoint = ([x, y]: Corner): Point => ({ x, y });

/** Of each line; an open path, such as the wire of a component, also begins somewhere. */
function listEnds(lines: readonly GenericLine[]): readonly Point[] {
  // Ellipses are left out, as they have no ends.
  const pieces = lines.filter((line): line is PathSegment => !geometry.isEllipseData(line));
  let start = pieces[0]?.p1;
  return pieces.flatMap(({ p2 }, index) => {
    const next = pieces[index + 1]?.p1;
    // `start` is where the current run of joined pieces began. For A to B, B to C and then a
    // separate D to E, the pieces give B, then A and C, then D and E. A closed square gives its
    // four corners once each, because its last end equals `start`.
    if (!start || (next && geometry.pointEquals(next, p2))) return [p2];
    const ends = geometry.pointEquals(start, p2) ? [p2] : [start, p2];
    start = next;
    return ends;
  });
}

const transformPart = ({ data }: CompositeShapeEntity, part: ShapePart): ShapePart => ({
  ...part,
  lines: shapeTransforms.genericLinesTransformed(data, part.lines),
});

/** The box and the ellipse that the corners stand on. */
function getGuides({ data }: CompositeShapeEntity): readonly GenericLine[] {
  const { x0, x1, y0, y1 } = toBoxFrame(data);
  // The ellipse is built in the box and still has to be transformed, whereas `getSides` works from
  // the shape's data itself.
  const { lines } = loop(...ellipse(x0, y0, x1, y1));
  return [...getSides(data), ...shapeTransforms.genericLinesTransformed(data, lines)];
}
