/*
 * Checks that a block or template asked for over a selection goes around it, in plain lines, list
 * items, equations and table cells. Each case builds a small editor, runs one of two insertion
 * paths and compares the printed model, mostly with the caret's path. `insert` passes a block to
 * insertInput, while `put` fills a template through fillMarker and insertAround.
 */
import { beforeAll, expect, test } from "vitest";
import { setModelNeighbours } from "../records/modelNeighbours.ts";
import type { Block, EditingContext, EditResult, LineModel, LineStyle } from "../records/types.ts";
import { cursorPlacement } from "./cursorPlacement.ts";
import { composite, editorOf, lineOf, pathOf, show, stateOf, text } from "./editorFixture.ts";
import { fillMarker } from "./enclosing.ts";
import { insertRemoveOps } from "./insertRemoveOps.ts";

// The metadata names no element for a selection, so insertInput falls back to the first key of the
// block, here `theorem`.
beforeAll(() =>
  setModelNeighbours({ getMetaDataByName: (name) => ({ text: name, elements: {} }) }),
);

const marker = composite("\\cursor-placement");
/**
 * The template is filled before its marker is processed, since the marker shows where the lines
 * go. A refused filling leaves the bare template.
 */
const put =
  (...template: readonly LineModel[]) =>
  (state: EditingContext) =>
    insertRemoveOps.insertAround(state, (selected) =>
      cursorPlacement.processCursorReplacement(fillMarker(template, selected, state) ?? template),
    );
const insert = (block: () => Block) => (state: EditingContext) =>
  insertRemoveOps.insertInput(block(), state);

const theorem = insert(() => composite("\\theorem", { theorem: "" }));
const typedTheorem = put(
  lineOf(composite("\\theorem", { theorem: editorOf(marker) })),
  // As a formula comes
  lineOf(),
);
const proof = put(lineOf("P. ", marker, composite("\\qed")));

const show1 = (result: EditResult | undefined) =>
  result && `${show(result.editorModel)} @ ${pathOf(result.editorSelected)}`;

const inTheorem = "a⏎[\\theorem theorem:bc]⏎d @ 1/0/theorem/0/0";

// The columns are the name, the two ends of the selection, the edit and the expected print. Some
// rows run backwards, as the direction must not matter.
test.each<[string, string, string, (state: EditingContext) => EditResult | undefined, string]>([
  ["a whole line", "1/0", "1/2", theorem, inTheorem],
  ["up to the next line", "1/0", "2/0", theorem, inTheorem],
  ["from the end of the line above", "1/2", "0/1", theorem, inTheorem],
  ["the same by its typed name", "2/0", "1/0", typedTheorem, inTheorem],
  ["a part", "1/1", "1/2", typedTheorem, "a⏎b⏎[\\theorem theorem:c]⏎d @ 2/0/theorem/0/0"],
  ["beside the marker", "1/0", "2/0", proof, "a⏎P. bc·[\\qed]⏎d @ 1/3"],
  ["several lines there", "0/0", "2/0", proof, "P. a⏎bc·[\\qed]⏎d @ 0/3"],
  ["only a line break", "0/1", "1/0", proof, "aP. ·[\\qed]⏎bc⏎d @ 0/4"],
])("takes in %s", (_name, from, to, edit, expected) => {
  expect(show1(edit(stateOf(editorOf("a", "bc", "d"), to, from)))).toBe(expected);
});

// A single item leaves its list type on the outer line and has none inside. Two items keep theirs
// inside, and the outer line has none.
test.each<[string, string, string, readonly (string | undefined)[]]>([
  ["one item, which keeps its number", "0/1", "order", [undefined]],
  ["several with theirs", "1/1", "", ["order", "order"]],
])("takes in %s", (_name, end, outer, inner) => {
  const item = (value: string) => ({
    ...lineOf(text(value)),
    style: { listType: "order" } as const,
  });
  const result = theorem(stateOf(editorOf(item("a"), item("b"), item("c")), end, "0/0"));
  const line = result?.editorModel.lines[0];
  const listTypeOf = ({ style }: { readonly style?: LineStyle | undefined }) => style?.listType;
  expect(line && listTypeOf(line)).toBe(outer || undefined);
  const block = line?.blocks[0] as ReturnType<typeof composite>;
  expect(block.elements.theorem?.lines.map(listTypeOf)).toEqual(inner);
});

test("a grid with one column gets one more for the sides of an equation", () => {
  // One row and one column: `a=b` is parted before its relation, so `=b` needs the new cell 0_1.
  const grid = composite("\\aligned", { "0_0": editorOf(marker) }, { row: 1, column: 1 });
  const result = put(lineOf(grid))(stateOf(editorOf("a=b"), "0/3", "0/0"));
  expect(show(result?.editorModel)).toBe("[\\aligned 0_0:a 0_1:=b]");
});

test("each selected cell has its own", () => {
  const table = composite("\\table", { "0_0": "a", "0_1": "b" }, { row: 1, column: 2 });
  // The ends lie in two cells, so the proof is put into each and not around the table.
  const state = stateOf(editorOf(table), "0/0/0_1/0/1", "0/0/0_0/0/0");
  expect(show(proof(state)?.editorModel)).toBe("[\\table 0_0:P. a·[\\qed] 0_1:P. b·[\\qed]]");
});
