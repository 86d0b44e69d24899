/*
 * Checks commutative diagrams from the grid through the LaTeX source and the drawing to their life
 * inside a larger drawing. Most tests build a small diagram with `xyMatrixOf`, change its shape
 * through `xyMatrixEdits`, and let `xyMatrixService` put the shape back. They then compare the
 * LaTeX source, which shows cells, arrows and labels in one string, or the records themselves.
 * Where `toBe` is used, the very same object has to come back, so an edit without effect may not
 * create new records.
 */
import { beforeAll, describe, expect, test } from "vitest";
import { at } from "../../diagram/diagramFixture.ts";
import { moveEntitiesByIds } from "../../diagram/entities/entityMoving.ts";
import { removeEntitiesAndRelating } from "../../diagram/entities/entityRemoval.ts";
import type { DiagramBlock, LabelEditorModel } from "../../diagram/types.ts";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { registerShapeLibrary } from "../shapeLibrary.ts";
import { getArrowLabels } from "./arrowLabels.ts";
import { arrowStyles } from "./arrowStyles.ts";
import { getOwnedEditorIds } from "./ownedEditors.ts";
import type { CellFrame, XyMatrixArrow, XyMatrixShape } from "./types.ts";
import { drawXyMatrix } from "./xyMatrixDrawing.ts";
import { xyMatrixEdits } from "./xyMatrixEdits.ts";
import { xyMatrixOf } from "./xyMatrixFixture.ts";
import { getLayout } from "./xyMatrixLayout.ts";
import { xyMatrixService } from "./xyMatrixService.ts";

// The tables of `test.each` are evaluated before this hook runs. They hold plain data for that
// reason: a diagram built there would be laid out before the symbols are registered.
beforeAll(() => {
  // Estimating the width of a text asks this registry for the category of each letter, so the
  // expected positions depend on it.
  symbolRegistry.initAll(mathCompositeDefinitions);
  registerShapeLibrary();
});

/**
 * Looks at the first shape only; the cast hides that a diagram without one gives undefined.
 */
const read = (diagram: DiagramBlock): XyMatrixShape =>
  xyMatrixService.getShapes(diagram)[0] as XyMatrixShape;
const sourceOf = (diagram: DiagramBlock) => read(diagram).data.source;
/**
 * Tests rely on the order of these arrows: the one from P to X is first and has the id "xya0". Its
 * four cells and four labels make eight owned editors.
 */
const square = () =>
  xyMatrixOf(
    [
      ["P", "X"],
      ["Y", "Z"],
    ],
    [
      ["0_0 0_1", { above: "p" }],
      ["0_0 1_0", { below: "q" }],
      ["0_1 1_1", { above: "f" }],
      ["1_0 1_1", { middle: "g" }],
    ],
  );
/**
 * `change` gets the current shape and has to return a new one, or the same one when there is
 * nothing to do. Going through the service keeps labels and source in step with the shape.
 */
const edit = (diagram: DiagramBlock, change: (shape: XyMatrixShape) => XyMatrixShape) =>
  xyMatrixService.replaceShape(diagram, change(read(diagram)));
/** Every label belongs to the shape, and the shape has all its labels. */
const expectWhole = (diagram: DiagramBlock) =>
  expect(Object.keys(diagram.elements).sort()).toEqual(
    [...getOwnedEditorIds(read(diagram))].sort(),
  );

describe("the grid", () => {
  // Short letters stand 84 apart. Eight "d" are estimated at 8 * 8.5 + 6 = 74 wide, and the next
  // column moves to 144, which is 107 from the first. In the last case the arrow runs down and
  // bends to its left, which is right on the screen; still the first middle moves from 32 to 58 in
  // both directions, while the rows stay 84 apart.
  test.each<[rows: string[][], arrows: Parameters<typeof xyMatrixOf>[1], x: number[], y: number[]]>(
    [
      [[["A", "B"]], [], [32, 116], [32]],
      // Wide cells keep room for an arrow between them.
      [[["d".repeat(8), "B"]], [], [37, 37 + 37 + 12 + 58], [32]],
      // A bent arrow reaches over the grid.
      [[["A"], ["B"]], [["0_0 1_0", { curve: "up-2pc", slide: "above" }]], [58], [58, 142]],
    ],
  )("%j", (rows, arrows, x, y) => {
    const diagram = xyMatrixOf(rows, arrows);
    expect(getLayout(read(diagram), diagram.elements)).toMatchObject({ x, y });
  });

  // Without any editors the cells get the letters of their places, so A to D replace P, X, Y and
  // Z. The arrows' labels come back empty and leave no trace in the source. A second pass finds
  // nothing missing or misplaced and has to return the same object.
  test("a new one has four letters, and a damaged one gets its labels back", () => {
    const { elements, ...diagram } = square();
    const mended = xyMatrixService.normalizeDiagram({ ...diagram, elements: {} });
    expect(sourceOf(mended)).toBe("\\xymatrix{\nA\\ar[r]\\ar[d] & B\\ar[d] \\\\\nC\\ar[r] & D}");
    expectWhole(mended);
    expect(xyMatrixService.normalizeDiagram(mended)).toBe(mended);
  });

  test("arrows follow their cells, and end with them", () => {
    // P is now to the right of X, so its arrow turns from `[r]` to `[l]`. The label p keeps its
    // `^`, since sides are those of someone who walks along the arrow.
    const moved = edit(square(), (shape) => xyMatrixEdits.moveColumn(shape, 0, 1));
    expect(sourceOf(moved)).toBe(
      "\\xymatrix{\nX\\ar^{f}[d] & P\\ar^{p}[l]\\ar_{q}[d] \\\\\nZ & Y\\ar|{g}[l]}",
    );
    // Only the arrow from P to X has both ends in the remaining row. The other three go, and their
    // labels must leave the elements too.
    const cut = edit(moved, (shape) => xyMatrixEdits.removeRow(shape, 1));
    expect(sourceOf(cut)).toBe("\\xymatrix{\nX & P\\ar^{p}[l]}");
    expectWhole(cut);
  });
});

test("an arrow has one label at each place", () => {
  const arrowOf = (diagram: DiagramBlock) => read(diagram).data.arrows[0] as XyMatrixArrow;
  const places = (diagram: DiagramBlock) =>
    getArrowLabels(arrowOf(diagram)).map(({ position }) => position);
  const first = square();
  // The place is taken already, so neither the shape nor the diagram around it may be replaced.
  expect(edit(first, (shape) => xyMatrixEdits.addArrowLabel(shape, arrowOf(first), "above"))).toBe(
    first,
  );
  const two = edit(first, (shape) => xyMatrixEdits.addArrowLabel(shape, arrowOf(first), "below"));
  expect(places(two)).toEqual(["above", "below"]);
  const [, below] = getArrowLabels(arrowOf(two));
  // The label that moves keeps its editor and displaces the one that stood above. `expectWhole`
  // then makes sure that the displaced editor is gone from the diagram.
  const moved = edit(two, (shape) =>
    xyMatrixEdits.updateArrowLabelPosition(shape, arrowOf(two), below as never, "above"),
  );
  expect(getArrowLabels(arrowOf(moved))).toEqual([{ ...below, position: "above" }]);
  expectWhole(moved);
});

describe("the LaTeX source", () => {
  // Each look is laid over an arrow from A to its right neighbour, and the string is what has to
  // follow the A. Targets are written as steps: from "0_0" to "1_2" is one down and two right,
  // `[drr]`. An arrow that is hidden, or whose target "7_7" is outside the grid, writes nothing.
  test.each<[Partial<XyMatrixArrow>, string]>([
    [{ style: "inclusion", slide: "above" }, "\\ar@{^{(}->}@<3pt>[r]"],
    [{ curve: "down-2pc" }, "\\ar@/_2pc/[r]"],
    [{ toCellKey: "0_0" }, "\\ar@(ul,ur)[]"],
    [{ toCellKey: "1_2", style: "corner" }, "\\ar|<<{\\lrcorner}@{}[drr]"],
    [{ hidden: true }, ""],
    [{ toCellKey: "7_7" }, ""],
  ])("%j", (look, written) => {
    const rows = [
      ["A", "", "C"],
      ["", "", "D"],
    ];
    const diagram = edit(xyMatrixOf(rows, [["0_0 0_1"]]), (shape) =>
      xyMatrixEdits.changeArrow(shape, "xya0", look),
    );
    expect(sourceOf(diagram)).toBe(`\\xymatrix{\nA${written} & {} & C \\\\\n{} & {} & D}`);
  });

  // A matrix inside a cell has `&` and `\\` of its own, which would split the outer grid without
  // the braces around it.
  test("what would speak to the grid stays inside its cell", () => {
    const matrix = symbolRegistry.getModelByName("\\pmatrix");
    const diagram = xyMatrixOf([["@", "[X]"]], [], { settings: { colGapPx: 126 } });
    const [cell] = getOwnedEditorIds(read(diagram)) as [string];
    const changed = xyMatrixService.updateEditorModel(
      diagram,
      cell,
      modelFactory.createEditorWith(matrix),
    );
    expect(sourceOf(diagram)).toBe("\\xymatrix@C=3pc{\n{@} & {[X]}}");
    expect(sourceOf(changed)).toMatch(
      /^\\xymatrix@C=3pc\{\n\{\\begin\{pmatrix\}[\s\S]*\} & \{\[X\]\}\}$/,
    );
  });
});

describe("the drawing", () => {
  // Every text gets this size, so the expected numbers depend on no font and no browser.
  const measured = { width: 30, height: 16 };
  const draw = (diagram: DiagramBlock) =>
    drawXyMatrix(read(diagram), diagram.elements, () => measured);

  test("arrows keep the same distance to the texts on every side", () => {
    const diagram = square();
    const layout = getLayout(read(diagram), diagram.elements);
    // The middle comes from another diagram than the drawn one. That works because short letters
    // and labels leave both grids with the same spacing.
    const center = at(layout.x[0] as number, layout.y[0] as number);
    const rows = [["0_0 0_1"], ["0_0 1_0"], ["0_0 1_1"], ["0_0 0_1", { curve: "up-1pc" }]] as const;
    const { arrows } = draw(
      xyMatrixOf(
        [
          ["A", "B"],
          ["C", "D"],
        ],
        rows,
      ),
    );
    // The first item of an arrow's data is a segment with `p1` or a bare point. The distance is
    // taken from the 30 by 16 box around the middle: an arrow to the right that starts 20 from it
    // has 20 - 15 = 5, one downwards that starts 13 from it has 13 - 8 = 5.
    const gaps = arrows.map(({ data: [first] }) => {
      const { x, y } =
        "p1" in (first as object) ? (first as { p1: typeof center }).p1 : (first as typeof center);
      return Math.hypot(
        Math.max(0, Math.abs(x - center.x) - measured.width / 2),
        Math.max(0, Math.abs(y - center.y) - measured.height / 2),
      );
    });
    // One digit allows less than 0.05 of difference, which leaves room for a starting point found
    // by repeated halving.
    for (const gap of gaps) expect(gap).toBeCloseTo(5, 1);
  });

  test.each<[CellFrame, boxes: (readonly [number, number])[]]>([
    ["rectangle", [[38, 24]]],
    [
      "double-rectangle",
      [
        [44, 30],
        [38, 24],
      ],
    ],
    ["none", []],
  ])("a frame goes around the text: %s", (frame, boxes) => {
    const diagram = edit(square(), (shape) => xyMatrixEdits.changeCell(shape, "0_0", { frame }));
    const lines = draw(diagram).frames.flatMap((drawn) => drawn.lines);
    // A box is four lines, and the outer one comes first. The frame adds 8 to the text in each
    // direction, 30 + 8 by 16 + 8, and the second line of a double frame 6 more.
    const sizes = boxes.map((_, index) => {
      const { height, width } = geometry.rectWidthHeight(
        geometry.genericLinesBbox(lines.slice(4 * index, 4 * index + 4)),
      );
      return [width, height];
    });
    expect(sizes).toEqual(boxes);
    // For "none" the comparison above holds with two empty lists, so this count is what proves
    // that nothing is drawn.
    expect(lines).toHaveLength(4 * boxes.length);
  });

  test("every style has a drawing, and hidden arrows and their labels have none", () => {
    const styles = Object.keys(arrowStyles) as (keyof typeof arrowStyles)[];
    const looks = styles.map((style) => ["0_0 0_1", { style, above: "f" }] as const);
    // One less than there are styles, as `none` stands for a label without an arrow.
    expect(draw(xyMatrixOf([["A", "B"]], looks)).arrows).toHaveLength(styles.length - 1);
    const hidden = edit(square(), (shape) =>
      xyMatrixEdits.changeArrow(shape, "xya0", { hidden: true }),
    );
    const [label] = getArrowLabels(read(hidden).data.arrows[0] as XyMatrixArrow);
    expect(draw(hidden).arrows).toHaveLength(3);
    // The editor of a hidden arrow stays in the diagram and is only marked, so its text isn't
    // lost.
    expect(hidden.elements[label?.editorId as string]).toMatchObject({ xyMatrixHidden: true });
  });
});

describe("as a part of a drawing", () => {
  const ids = new Set(["dp1"]);

  test("its labels move and go with it", () => {
    const diagram = square();
    const places = ({ elements }: DiagramBlock) =>
      Object.values(elements).map((label) => (label as LabelEditorModel).shape.data.p);
    // Only the shape's id is given, yet each label has to move by the same 30 and 7.
    const moved = moveEntitiesByIds(diagram, ids, at(30, 7)).diagram;
    expect(places(moved)).toEqual(places(diagram).map((p) => geometry.addPoint(p, at(30, 7))));
    expect(removeEntitiesAndRelating(moved, ids)).toMatchObject({
      shapes: [],
      elements: {},
    });
  });

  test("a copy shares nothing with what it was copied from", () => {
    const diagram = square();
    const [copy] = modelSerializer.cloneBlocks([diagram]) as readonly DiagramBlock[];
    const known = new Set(getOwnedEditorIds(read(diagram)));
    // The copied shape has to name the copied editors: had it kept the old ids, they would be
    // missing here.
    expectWhole(copy as DiagramBlock);
    expect(getOwnedEditorIds(read(copy as DiagramBlock)).filter((id) => known.has(id))).toEqual([]);
    expect(sourceOf(copy as DiagramBlock)).toBe(sourceOf(diagram));
  });

  test("what the dialog hands back leaves the rest of the drawing as it is now", () => {
    const diagram = square();
    const edited = edit(xyMatrixService.extract(diagram, read(diagram), at(24, 24)), (shape) =>
      xyMatrixEdits.removeColumn(shape, 1),
    );
    const note = { ...modelFactory.createEmptyEditor("de1"), shape: { data: { p: at(1, 1) } } };
    // Stands for a change made to the drawing while the dialog was open.
    const meanwhile = { ...diagram, elements: { ...diagram.elements, de1: note } };
    const result = xyMatrixService.putBack(meanwhile, edited, "dp1");
    expect(sourceOf(result)).toBe("\\xymatrix{\nP\\ar_{q}[d] \\\\\nY}");
    // P, Y and the label q remain of the diagram, and the note is the fourth.
    expect(Object.keys(result.elements)).toHaveLength(4);
    expect(result.elements.de1).toBe(note);
  });

  test("a drawing grows with a cell that is typed into, and stays cut where none has grown", () => {
    const settings = { diagramWidth: 100, diagramHeight: 148 };
    const diagram: DiagramBlock = { ...square(), isInline: true, settings };
    // Cells are listed before labels and row by row, so the second id is that of X.
    const [, cell] = getOwnedEditorIds(read(diagram)) as [string, string];
    const write = (text: string) =>
      xyMatrixService.updateEditorModel(diagram, cell, modelFactory.createEditorWith(text));
    // One letter fits into the column as it is, so even the settings stay the same object.
    expect(write("M").settings).toBe(settings);
    const grown = write("M".repeat(10));
    expect(grown.settings).toEqual({
      diagramWidth: Math.ceil(read(grown).data.p2.x),
      diagramHeight: 148,
    });
  });

  test("a drawing has room for what it has become", () => {
    const diagram = { ...square(), settings: { diagramHeight: 150 } };
    const far = moveEntitiesByIds(diagram, ids, at(300, 0)).diagram;
    const edited = edit(xyMatrixService.extract(far, read(far), at(24, 24)), (shape) =>
      xyMatrixEdits.addRow(xyMatrixEdits.addColumn(shape)),
    );
    const result = xyMatrixService.putBack(far, edited, "dp1");
    expect(result.settings?.diagramHeight).toBe(read(result).data.p2.y);
    // The added column widens the grid to both sides of its old middle.
    expect(geometry.getCenterPoint(read(result).data).x).toBe(
      geometry.getCenterPoint(read(far).data).x,
    );
  });
});
