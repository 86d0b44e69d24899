/*
 * Builds a diagram block with a single matrix from plain strings, so that tests needn't write out
 * editors, keys and ids. Each text becomes an editor in one shared list, cells first and labels
 * after them, and the finished block is normalized by `xyMatrixService` before it is returned.
 */
import { diagramOf } from "../../diagram/diagramFixture.ts";
import type { DiagramBlock, LabelEditorModel, ShapeEntity } from "../../diagram/types.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Point } from "../../model/records/types.ts";
import type { LabelPosition, XyMatrixArrow, XyMatrixData, XyMatrixShape } from "./types.ts";
import { xyMatrixService } from "./xyMatrixService.ts";

/**
 * Labels are given as texts under the names of their positions, in place of the list that a real
 * arrow has.
 */
type ArrowText = Partial<Omit<XyMatrixArrow, "id" | "fromCellKey" | "toCellKey" | "labels">> & {
  readonly [Position in LabelPosition]?: string;
};

/** For tests: the arrows lead from one cell to another, such as "0_0 0_1". */
export function xyMatrixOf(
  texts: readonly (readonly string[])[],
  arrows: readonly (readonly [cells: string, look?: ArrowText])[] = [],
  data: Partial<XyMatrixData> = {},
  id = "dp1",
): DiagramBlock {
  const editors: LabelEditorModel[] = [];
  const write = (text: string) => {
    // Numbered in the order of writing: with two cells and one label, the label's editor in "dp1"
    // is dexy_dp1_2.
    const editorId = `dexy_${id}_${editors.length}`;
    editors.push({ ...modelFactory.createEditorWith(text), id: editorId } as LabelEditorModel);
    return editorId;
  };
  const cells = texts.map((row, y) =>
    row.map((text, x) => ({ key: `${y}_${x}`, editorId: write(text) })),
  );
  const origin: Point = { x: 0, y: 0 };
  const shape: XyMatrixShape = {
    id,
    type: "xymatrix",
    data: {
      p1: origin,
      p2: origin,
      cells,
      arrows: arrows.map(([ends, { above, below, middle, ...look } = {}], index) => {
        const [fromCellKey = "", toCellKey = ""] = ends.split(" ");
        // The order is above, below, middle, however the test wrote them. An empty text makes no
        // label.
        const labels = Object.entries({ above, below, middle }).flatMap(([position, text]) =>
          text ? [{ position: position as LabelPosition, editorId: write(text) }] : [],
        );
        return { id: `xya${index}`, fromCellKey, toCellKey, labels, ...look };
      }),
      ...data,
    },
  };
  const diagram = diagramOf({ shapes: [shape as ShapeEntity] }, ...editors);
  return xyMatrixService.normalizeDiagram(diagram);
}
