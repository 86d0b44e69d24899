import { type DiagramNeighbours, isXyMatrix } from "../../diagram/diagramNeighbours.ts";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import type { DiagramBlock, ShapeEntity } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, Point } from "../../model/records/types.ts";
import { ensureOwnedEditors, getOwnedEditorIds, layoutOwnedEditors } from "./ownedEditors.ts";
import type { XyMatrixShape } from "./types.ts";
import { fitBox, getLayout } from "./xyMatrixLayout.ts";
import { generateSource } from "./xyMatrixSource.ts";

/** Keeps the commutative diagrams of a drawing whole: their labels, their boxes and their source. */
export const xyMatrixService = {
  /** Those that stand in the drawing itself. */
  getShapes: ({ shapes = [] }: DiagramBlock): readonly XyMatrixShape[] => shapes.filter(isWhole),

  getShape: (diagram: DiagramBlock, id: string): XyMatrixShape | undefined =>
    xyMatrixService.getShapes(diagram).find((shape) => shape.id === id),

  /** In the middle of so much width. */
  addShapeToDiagram(
    diagram: DiagramBlock,
    shape: XyMatrixShape,
    width: number,
    top: number,
  ): DiagramBlock {
    const shapes = [...(diagram.shapes ?? []), shape as ShapeEntity];
    const filled = xyMatrixService.normalizeDiagram({ ...diagram, shapes });
    const fitted = xyMatrixService.getShape(filled, shape.id) ?? shape;
    return xyMatrixService.replaceShape(filled, placeAround(fitted, width / 2, top));
  },

  /** Creates the labels that are missing and puts all of them, the boxes and the sources right. */
  normalizeDiagram(diagram: DiagramBlock): DiagramBlock {
    const known = normalized.get(diagram);
    if (known) return known;
    const result = xyMatrixService.getShapes(diagram).reduce(normalizeShape, diagram);
    normalized.set(diagram, result);
    return result;
  },

  /** What a change of the shape left without a place is removed. */
  replaceShape(diagram: DiagramBlock, shape: XyMatrixShape): DiagramBlock {
    const previous = xyMatrixService.getShape(diagram, shape.id);
    if (!previous || previous === shape) return diagram;
    const kept = new Set(getOwnedEditorIds(shape));
    const removed = new Set(getOwnedEditorIds(previous).filter((id) => !kept.has(id)));
    const elements = Object.fromEntries(
      Object.entries(diagram.elements).filter(([id]) => !removed.has(id)),
    );
    return xyMatrixService.normalizeDiagram(putShape({ ...diagram, elements }, shape));
  },

  /** A drawing of the shape alone, for the dialog that edits it. */
  extract(diagram: DiagramBlock, shape: XyMatrixShape, corner: Point): DiagramBlock {
    const owned = getOwnedEditorIds(shape).filter((id) => diagram.elements[id]);
    const data = { ...shape.data, p1: corner, p2: corner };
    return xyMatrixService.normalizeDiagram({
      ...modelFactory.createComposite("\\diagram"),
      elements: Object.fromEntries(owned.map((id) => [id, diagram.elements[id]])),
      shapes: [{ ...shape, data } as ShapeEntity],
      settings: { grid: false },
    });
  },

  /** The edited shape in the place of the one in the diagram, which others may have changed since. */
  putBack(diagram: DiagramBlock, edited: DiagramBlock, id: string): DiagramBlock {
    const previous = xyMatrixService.getShape(diagram, id);
    const shape = xyMatrixService.getShape(edited, id);
    if (!previous || !shape) return diagram;
    const elements = { ...diagram.elements, ...edited.elements };
    const placed = placeAround(shape, geometry.getCenterPoint(previous.data).x, previous.data.p1.y);
    return makeRoom(xyMatrixService.replaceShape({ ...diagram, elements }, placed), id);
  },

  /** The text of a cell or label. Its place and its owner stay. */
  updateEditorModel(diagram: DiagramBlock, id: string, { lines }: EditorModel): DiagramBlock {
    const editor = diagram.elements[id];
    if (!editor || editor.lines === lines) return diagram;
    const elements = { ...diagram.elements, [id]: { ...editor, lines } };
    return xyMatrixService.normalizeDiagram({ ...diagram, elements });
  },
};

/** A diagram never changes, and is shown many times. */
const normalized = new WeakMap<DiagramBlock, DiagramBlock>();

/** What the diagram editor asks of it. */
export const xyMatrixNeighbours: DiagramNeighbours = {
  normalizeDiagram: xyMatrixService.normalizeDiagram,
  getOwnedEditorIds: (shape) => (isWhole(shape) ? getOwnedEditorIds(shape) : []),
};

/** A shape from a damaged file may lack its grid; it is left as it is. */
function isWhole(entity: ShapeEntity): entity is ShapeEntity & XyMatrixShape {
  if (!isXyMatrix(entity)) return false;
  const { arrows, cells } = entity.data as Partial<XyMatrixShape["data"]>;
  return Array.isArray(arrows) && Array.isArray(cells) && cells.every(Array.isArray);
}

function normalizeShape(diagram: DiagramBlock, shape: XyMatrixShape): DiagramBlock {
  const complete = ensureOwnedEditors(diagram.elements, shape);
  const layout = getLayout(shape, complete);
  const elements = layoutOwnedEditors(complete, shape, layout);
  const fitted = fitBox(shape, layout);
  const source = generateSource(fitted, elements);
  const isSame = fitted.data.source === source;
  const next = isSame ? fitted : { ...fitted, data: { ...fitted.data, source } };
  const changed = elements === diagram.elements ? diagram : { ...diagram, elements };
  if (next === shape) return changed;
  const result = putShape(changed, next);
  // The user may have cut the drawing to its cells. Only what has grown needs more room.
  const [before, now] = [shape.data.p2, next.data.p2];
  return now.x > before.x || now.y > before.y ? makeRoom(result, next.id) : result;
}

function placeAround(shape: XyMatrixShape, middle: number, top: number): XyMatrixShape {
  const { height, width } = geometry.rectWidthHeight(shape.data);
  const p1 = { x: Math.max(0, middle - width / 2), y: top };
  const p2 = { x: p1.x + width, y: p1.y + height };
  return { ...shape, data: { ...shape.data, p1, p2 } };
}

/** The drawing grows with what no longer fits into it, or the text below would lie under that. */
function makeRoom(diagram: DiagramBlock, id: string): DiagramBlock {
  const corner = xyMatrixService.getShape(diagram, id)?.data.p2 ?? { x: 0, y: 0 };
  const height = entitySettings.getSettings(diagram, "diagramHeight");
  const width = diagram.isInline ? entitySettings.getSettings(diagram, "diagramWidth") : Infinity;
  if (corner.x <= width && corner.y <= height) return diagram;
  const settings = {
    ...diagram.settings,
    diagramHeight: Math.max(height, Math.ceil(corner.y)),
    ...(diagram.isInline && { diagramWidth: Math.max(width, Math.ceil(corner.x)) }),
  };
  return { ...diagram, settings };
}

const putShape = ({ shapes = [], ...rest }: DiagramBlock, next: XyMatrixShape): DiagramBlock => ({
  ...rest,
  shapes: shapes.map((shape) => (shape.id === next.id ? (next as ShapeEntity) : shape)),
});
