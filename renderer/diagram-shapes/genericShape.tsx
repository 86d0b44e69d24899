/*
 * Draws symbols from a library by name and stretches them to any box. createShape and getIcon
 * first fit the symbol's design size into the room they have, keeping its proportions. getPath
 * then brings the design into a box-relative path, once per name, and the base class places it.
 * Terminals go the same way from design units to the box and finally through the shape's own
 * transform, so they stay on the drawn symbol.
 */
import type { ReactNode } from "react";
import { paperPathOperations } from "../diagram/paths/paperPathOperations.ts";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import type {
  CompositeShapeEntity,
  PathJson,
  ShapeCreationInfo,
  ShapeIcon,
  ShapeViewProps,
} from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { shapeTransforms } from "../model/geometry/shapeTransforms.ts";
import type { Point } from "../model/records/types.ts";
import { PathManagement } from "./pathDataShape.ts";
import { ShapeGroup, ShapeParts } from "./ShapeView.tsx";
import { drawIcon } from "./shapeIcon.tsx";
import { type LibrarySymbol, symbolLibrary } from "./symbolLibrary.ts";

interface SymbolShape extends CompositeShapeEntity {
  /** The symbol's name in the library. */
  readonly subType?: string;
}

/**
 * Stands in wherever a shape or a caller names no symbol.
 */
const standard = "and";

/** The electrical and logic symbols, which stretch with their box. */
export class GenericShapeManagement extends PathManagement {
  constructor() {
    super({ type: "generic-shape", snaps: "ends" });
  }

  /**
   * The size asked for is a limit, not the result: the unknown symbol, 60 by 60, stays 60 by 60
   * within the fallback of 80 by 60. A width or height of 0 also takes the fallback. subType is
   * added last, onto what the base class returns.
   */
  override createShape(info: ShapeCreationInfo): SymbolShape {
    const subType = typeof info.customData === "string" ? info.customData : standard;
    const [shapeWidth, shapeHeight] = fitWithin(
      getSymbol(subType),
      info.shapeWidth || 80,
      info.shapeHeight || 60,
    );
    return { ...super.createShape({ ...info, shapeWidth, shapeHeight }), subType };
  }

  /**
   * Builds a throwaway shape, just so that getParts can draw it, and centres it in an area of 23
   * by 20. A 60 by 60 design is scaled by 0.2 to 12 by 12 and runs from (5.5, 4) to (17.5, 16).
   */
  override getIcon(name = standard): ShapeIcon {
    const [width, height] = fitWithin(getSymbol(name), 19, 12);
    const [x, y] = [(23 - width) / 2, (20 - height) / 2];
    const data = { p1: { x, y }, p2: { x: 23 - x, y: 20 - y } };
    const icon: SymbolShape = { id: "", type: this.getType(), data, subType: name };
    const lines = this.getParts(icon).flatMap((part) => part.lines);
    return drawIcon(`generic-shape-${name}`, <path d={svgPathData.pathsD(lines)} />);
  }

  /** A symbol is too small to frame something in it, so a drag from the inside of its body moves it. */
  protected override render(view: ShapeViewProps): ReactNode {
    const parts = this.getParts(view.shape);
    // Parts with a paint of their own are left out of the grab area. The transparent path takes
    // the pointer even where nothing is visible, and it comes first so that the drawn parts lie on
    // top.
    const d = svgPathData.pathsD(parts.flatMap(({ lines, paint }) => (paint ? [] : lines)));
    return (
      <ShapeGroup view={view}>
        <path className="transparent no-print" d={d} style={{ pointerEvents: "all" }} />
        <ShapeParts view={view} parts={parts} />
      </ShapeGroup>
    );
  }

  getTerminals = ({ data, subType = standard }: SymbolShape): readonly Point[] => {
    const { h, terminals, w } = getSymbol(subType);
    const { x, y } = data.p1;
    const [width, height] = [geometry.rectWidth(data), geometry.rectHeight(data)];
    // Terminals are given in design units: x = 30 of a 60 wide symbol becomes 60 in a box 120
    // wide. The transform comes after this step because it applies to points already placed in the
    // box.
    const points = terminals.map((end) => ({
      x: x + (end.x / w) * width,
      y: y + (end.y / h) * height,
    }));
    return shapeTransforms.pointsTransformed(data, points);
  };

  protected getPath({ subType = standard }: SymbolShape): PathJson {
    // Shapes with the same name share one path object, so nobody may change it in place. Unknown
    // names are kept too, each under its own name.
    const known = boxedPaths.get(subType);
    if (known) return known;
    const { h, paper, w } = getSymbol(subType);
    const design = { p1: { x: 0, y: 0 }, p2: { x: w, y: h } };
    const path = paperPathOperations.absolutePathToBox(paper, design);
    boxedPaths.set(subType, path);
    return path;
  }
}

/** The library never changes, so a symbol is brought into the unit box once. */
const boxedPaths = new Map<string, PathJson>();

/** A name that no library holds is drawn as a crossed box. */
const getSymbol = (name: string): LibrarySymbol => symbolLibrary.find(name) ?? unknownSymbol;

/**
 * One closed run draws the square and both diagonals, going over the bottom and top sides twice
 * instead of lifting the pen. Without terminals, getTerminals returns an empty list.
 */
const unknownSymbol: LibrarySymbol = {
  name: "",
  w: 60,
  h: 60,
  terminals: [],
  paper: [
    "Path",
    {
      applyMatrix: true,
      closed: true,
      segments: [
        [0, 0],
        [60, 0],
        [60, 60],
        [0, 60],
        [0, 0],
        [60, 60],
        [0, 60],
        [60, 0],
      ],
    },
  ],
};

/** As large as it gets within the bounds, undistorted. */
function fitWithin(
  { h, w }: LibrarySymbol,
  width: number,
  height: number,
): readonly [number, number] {
  // The tighter side decides. The scale may exceed 1, so small designs grow to fill the bounds.
  const scale = Math.min(width / w, height / h);
  return [w * scale, h * scale];
}
