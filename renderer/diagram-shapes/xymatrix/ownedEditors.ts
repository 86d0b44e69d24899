import { getEditorLatex } from "../../conversion/writing/editorLatex.ts";
import type { DiagramBlock, LabelAnchor, LabelEditorModel } from "../../diagram/types.ts";
import type { PathSegment } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Point } from "../../model/records/types.ts";
import { getArrowPath, getLeftOf, getPathMiddle } from "./arrowGeometry.ts";
import { getArrowLabels } from "./arrowLabels.ts";
import type { LabelPosition, XyMatrixLayout, XyMatrixShape } from "./types.ts";
import { getCellCenter } from "./xyMatrixLayout.ts";

type Elements = DiagramBlock["elements"];

/** A new diagram is a square of these. */
const firstLetters = [
  ["A", "B"],
  ["C", "D"],
];

export const getOwnedEditorIds = ({ data }: XyMatrixShape): readonly string[] => [
  ...data.cells.flatMap((row) => row.map(({ editorId }) => editorId)),
  ...data.arrows.flatMap((arrow) => getArrowLabels(arrow).map(({ editorId }) => editorId)),
];

/** Creates the labels that the shape names and the diagram lacks, so a damaged diagram mends itself. */
export function ensureOwnedEditors(elements: Elements, shape: XyMatrixShape): Elements {
  const cellTexts = shape.data.cells.flatMap((row, rowIndex) =>
    row.map(({ editorId }, column) => [editorId, firstLetters[rowIndex]?.[column]] as const),
  );
  const texts = new Map<string, string | undefined>(cellTexts);
  const missing = getOwnedEditorIds(shape).filter((id) => !elements[id]);
  if (missing.length === 0) return elements;
  const created = missing.map((id) => {
    const text = texts.get(id);
    return [
      id,
      text ? modelFactory.createOneTextEditor(text, id) : modelFactory.createEmptyEditor(id),
    ];
  });
  return { ...elements, ...Object.fromEntries(created) };
}

/** Puts every label to its cell or arrow. Those that stand there already stay the same records. */
export function layoutOwnedEditors(
  elements: Elements,
  shape: XyMatrixShape,
  layout: XyMatrixLayout,
): Elements {
  const placed: LabelEditorModel[] = [];
  const place = (id: string, role: "cell" | "label", spot: Spot, isHidden = false) => {
    const editor = elements[id] as LabelEditorModel | undefined;
    const changed = editor && placeEditor(editor, shape.id, role, spot, isHidden);
    if (changed && changed !== editor) placed.push(changed);
  };
  for (const [row, cells] of shape.data.cells.entries()) {
    for (const [column, { editorId }] of cells.entries()) {
      place(editorId, "cell", { p: getCellCenter(layout, row, column), anchor: "center" });
    }
  }
  for (const arrow of shape.data.arrows) {
    const path = getArrowPath(shape.data, arrow, layout);
    for (const { editorId, position } of getArrowLabels(arrow)) {
      const spot = path ? getLabelSpot(path, position) : { p: shape.data.p1 };
      const isHidden = Boolean(arrow.hidden) || !path || !getEditorLatex(elements[editorId]);
      place(editorId, "label", spot, isHidden);
    }
  }
  return placed.length > 0
    ? { ...elements, ...Object.fromEntries(placed.map((editor) => [editor.id, editor])) }
    : elements;
}

interface Spot {
  readonly p: Point;
  readonly anchor?: LabelAnchor;
}

function placeEditor(
  editor: LabelEditorModel,
  xyMatrixOwnerId: string,
  xyMatrixRole: "cell" | "label",
  { anchor = "center", p }: Spot,
  xyMatrixHidden: boolean,
): LabelEditorModel {
  // An editor that was just created has no place yet.
  const { data, ...look }: Partial<LabelEditorModel["shape"]> = editor.shape ?? {};
  const isPlaced =
    data &&
    geometry.distance2Points(data.p, p) < 0.5 &&
    look.anchor === anchor &&
    !(xyMatrixRole === "cell" && data.size);
  const isSame =
    isPlaced &&
    editor.xyMatrixOwnerId === xyMatrixOwnerId &&
    editor.xyMatrixRole === xyMatrixRole &&
    Boolean(editor.xyMatrixHidden) === xyMatrixHidden;
  if (isSame) return editor;
  const { size, ...rest } = data ?? {};
  const placement = xyMatrixRole === "label" && size ? { ...rest, size, p } : { ...rest, p };
  return {
    ...editor,
    xyMatrixOwnerId,
    xyMatrixRole,
    xyMatrixHidden,
    shape: { ...look, anchor, data: placement },
  };
}

// Between an arrow and its label; the line of a text has some room above and below already.
const sideGap = 5;
const lineGap = 1;

/**
 * A label hangs on the arrow by the side or corner that is turned to it. So it stands beside the
 * arrow whatever its length, which nobody knows before it is drawn.
 */
function getLabelSpot(path: PathSegment, position: LabelPosition): Spot {
  const { direction, point } = getPathMiddle(path);
  if (position === "middle") return { p: point };
  const left = getLeftOf(direction);
  const [x, y] = position === "below" ? [-left.x, -left.y] : [left.x, left.y];
  return {
    p: { x: point.x + sideGap * x, y: point.y + lineGap * y },
    anchor: (anchors[getSide(y)] as readonly LabelAnchor[])[getSide(x)],
  };
}

const anchors: readonly (readonly LabelAnchor[])[] = [
  ["right-bottom", "bottom", "bottom-left"],
  ["right", "center", "left"],
  ["top-right", "top", "left-top"],
];

/** Before, on or behind; a slope that nobody sees counts as none. */
const getSide = (part: number): 0 | 1 | 2 => (part < -0.1 ? 0 : part > 0.1 ? 2 : 1);
