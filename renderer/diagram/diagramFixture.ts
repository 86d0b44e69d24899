/*
 * Builds small diagrams out of short calls and registers a plain rectangle type for them. The
 * builders return fresh records to be put together by `diagramOf`, while `renderedAs` supplies the
 * sizes that a browser would have measured. `registerBoxShapes` changes the shared shape registry,
 * so it has to run before code that looks up a rectangle's type.
 */
import { editorOf } from "../model/edit/editorFixture.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { shapeTransforms } from "../model/geometry/shapeTransforms.ts";
import type { Point } from "../model/records/types.ts";
import { registerShapes } from "./entities/compositeShapeRegistry.ts";
import { rectTransforms } from "./paths/rectTransforms.ts";
import type {
  CompositeShapeEntity,
  ConnectionEntity,
  DiagramBlock,
  LabelEditorModel,
  LabelRefMap,
  LabelShape,
  PolylineEntity,
  RenderedLabel,
  ShapeManagement,
} from "./types.ts";

// Small diagrams for tests

export const at = (x: number, y: number): Point => ({ x, y });

export const line = (id: string, ...data: readonly Point[]): PolylineEntity => ({ id, data });

export const box = (id: string, p1: Point, p2: Point): CompositeShapeEntity => ({
  id,
  type: "rectangle",
  data: { p1, p2 },
});

/**
 * A `data` given in `shape` replaces the whole of the default one, the point `p` included.
 */
export const label = (id: string, p: Point, shape?: Partial<LabelShape>): LabelEditorModel => ({
  ...editorOf(id),
  id,
  shape: { data: { p }, ...shape },
});

export const connection = (
  id: string,
  fromEditorId: string,
  toEditorId: string,
  fields?: Partial<ConnectionEntity>,
): ConnectionEntity => ({ id, fromEditorId, toEditorId, ...fields });

/**
 * The fields come last, so `elements` among them would replace the labels. Labels with the same id
 * collapse into the last one.
 */
export function diagramOf(
  fields: Partial<DiagramBlock>,
  ...labels: readonly LabelEditorModel[]
): DiagramBlock {
  const elements = Object.fromEntries(labels.map((editor) => [editor.id, editor]));
  return { id: "n0.1", type: "composite", text: "\\diagram", elements, ...fields };
}

/** As if the labels had been rendered with this size. */
export function renderedAs(
  width: number,
  height: number,
  ...labels: readonly LabelEditorModel[]
): LabelRefMap {
  // Offset and client sizes are equal, as for an element without borders or scroll bars.
  const size = { offsetWidth: width, offsetHeight: height };
  const parentElement = { ...size, clientWidth: width, clientHeight: height };
  return Object.fromEntries(
    labels.map((editor) => [
      editor.id,
      { editor: { parentElement }, getData: () => editor } as unknown as RenderedLabel,
    ]),
  );
}

/** A type of shape that knows only its box. */
export function registerBoxShapes(): void {
  // Only part of the interface is filled in, and the cast below hides that from the type checker.
  // A test that needs another method has to add it here.
  const management: Partial<ShapeManagement> = {
    getType: () => "rectangle",
    getSettingDefaultValue: (key) => (key === "separatorDistance" ? 20 : undefined),
    getBoundingRect: ({ data }) =>
      geometry.getBoundingRectFromPoints(shapeTransforms.rectTo4Points(data)),
    getBreakdownInfo: ({ data }) => ({
      data: geometry.pointsToLines(shapeTransforms.rectTo4Points(data), true),
    }),
    styleSupports: () => ["fillColor"],
    getSnapablePoints: ({ data }) => geometry.getPointsFromPointTupple(data),
    // Takes p1 for the upper left corner, so boxes have to be built in that order.
    minMaxHorizontal: ({ data }) => ({ min: data.p1.x, max: data.p2.x }),
    minMaxVertical: ({ data }) => ({ min: data.p1.y, max: data.p2.y }),
    // The other fields of `data` are carried over, so that a move changes nothing but the two
    // corners.
    move: (shape, delta) => ({
      ...shape,
      data: {
        ...shape.data,
        p1: geometry.addPoint(shape.data.p1, delta),
        p2: geometry.addPoint(shape.data.p2, delta),
      },
    }),
    skewXAtCenter: (shape, skewX, center) => ({
      ...shape,
      data: rectTransforms.skewXAtCenter(shape.data, skewX, center),
    }),
    rotateAround: (shape, degrees, center) => ({
      ...shape,
      data: rectTransforms.rotateAround(shape.data, degrees, center),
    }),
  };
  registerShapes([management as ShapeManagement], management as ShapeManagement);
}
