/*
 * Checks what selectionOps takes, removes and styles for a selection in plain lines, in nested
 * content and across table cells. Lines are drawn as short strings, so that an expected result
 * shows both the text and how it is cut into blocks. Several tests also compare object identity or
 * ids, because what lies outside the selection has to stay the same record. The sample lines and
 * cells are shared between tests, which relies on the operations returning new records and leaving
 * their input alone.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "../records/modelFactory.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  LineModel,
  LineStyle,
  ListType,
  TabularBlock,
} from "../records/types.ts";
import {
  addStyleAction,
  clearStyleAction,
  overrideStyleAction,
  type StyleAction,
} from "../styles/styleActions.ts";
import { tableOps } from "../tables/tableOps.ts";
import { SelectionRange } from "./SelectionRange.ts";
import { selectionOps } from "./selectionOps.ts";

type Place = readonly [line: number, char: number];

const at = ([lineIndex, charIndex]: Place): CursorRoute => ({ lineIndex, charIndex });
/**
 * The later place is passed first, as the caret of a selection that was made forwards.
 */
const select = (from: Place, to: Place) => new SelectionRange(at(to), at(from));
const line = (text: string, style?: LineStyle) => modelFactory.createPureTextLine(text, style);
/**
 * Bold text stands in stars and a space separates blocks, so "a *bc* d" is one line of three
 * blocks, while "abcd" is a single one.
 */
const drawBlock = ({ text, style }: Block) => (style?.isBold ? `*${text}*` : text);
const draw = (lines: readonly LineModel[]) =>
  lines.map(({ blocks }) => blocks.map(drawBlock).join(" "));

const item: LineStyle = { listType: "order", align: "center" };
/**
 * The lines differ in format on purpose: a centred list item, a plain line and a right-to-left
 * one. A result thus shows whose format it has.
 */
const document = [line("abcd", item), line("efgh"), line("ijkl", { textDirection: "rtl" })];

// The third case cuts "abcd" behind "ab" and "ijkl" behind "i", and what is left joins into the
// one line "abjkl". A line whose whole content goes stays as an empty line, and so does one after
// everything is removed.
test.each<[string, Place, Place, string[], string[]]>([
  ["a part of a line", [0, 1], [0, 3], ["bc"], ["ad", "efgh", "ijkl"]],
  ["a whole line", [1, 0], [1, 4], ["efgh"], ["abcd", "", "ijkl"]],
  ["parts of several lines", [0, 2], [2, 1], ["cd", "efgh", "i"], ["abjkl"]],
  ["everything", [0, 0], [2, 4], ["abcd", "efgh", "ijkl"], [""]],
])("%s is taken and removed", (_name, from, to, taken, left) => {
  const range = select(from, to);
  expect(draw(selectionOps.getSelectionData(document, range))).toEqual(taken);
  const rest = selectionOps.removeSelection(document, range);
  expect(draw(rest)).toEqual(left);
  // Counts the lines that are gone or have become other objects. There may be as many as the
  // selection covers: one for a part of a line, three for everything.
  expect(document.filter((known) => !rest.includes(known)).length).toBeLessThanOrEqual(
    range.toLineIndex - range.fromLineIndex + 1,
  );
});

test("only a whole line is copied with its list type", () => {
  const copy = (from: Place, to: Place) =>
    selectionOps.getSelectionData(document, select(from, to))[0];
  // A line that is covered as a whole comes back as the same object, not as a copy.
  expect(copy([0, 0], [0, 4])).toBe(document[0]);
  expect(copy([0, 0], [0, 3])?.style).toEqual({ align: "center" });
});

test("the line that keeps content keeps its format", () => {
  // The first line loses all its text and the third keeps "jkl", so the rest has the third line's
  // id and direction.
  const [rest] = selectionOps.removeSelection(document, select([0, 0], [2, 1]));
  expect(rest).toMatchObject({ id: document[2]?.id, style: { textDirection: "rtl" } });
});

// In these cases the list type survives only where both lines have it.
test.each<[ListType | undefined, ListType | undefined, ListType | undefined]>([
  ["section", undefined, undefined],
  [undefined, "section", undefined],
  [undefined, "order", undefined],
  ["order", "order", "order"],
])("of whole lines from %s to %s an empty one stays that is %s", (from, to, left) => {
  const lines = [from, to].map((listType) => line("abcd", { listType }));
  const [empty] = selectionOps.removeSelection(lines, select([0, 0], [1, 4]));
  expect(empty?.style?.listType).toBe(left);
});

describe("styles", () => {
  // The last argument says that the selection is in text mode.
  const apply = (lines: readonly LineModel[], from: Place, to: Place, action: StyleAction) =>
    selectionOps.actionOnStyleForSelection(lines, select(from, to), action, true);
  const bold = addStyleAction("isBold", true);

  test.each<[Place, Place, string[]]>([
    [
      [0, 1],
      [0, 3],
      ["a *bc* d", "efgh", "ijkl"],
    ],
    [
      [0, 0],
      [0, 4],
      ["*abcd*", "efgh", "ijkl"],
    ],
    [
      [0, 3],
      [2, 1],
      ["abc *d*", "*efgh*", "*i* jkl"],
    ],
  ])("from %j to %j", (from, to, expected) => {
    const styled = apply(document, from, to, bold);
    // At the ends of the selection a text is cut in two, while a text that is covered whole stays
    // one block.
    expect(draw(styled)).toEqual(expected);
    // What was cut for the style is whole again without it.
    const plain = apply(styled, from, to, addStyleAction("isBold", undefined));
    expect(draw(plain)).toEqual(["abcd", "efgh", "ijkl"]);
  });

  test("a bullet goes with its whole line", () => {
    const red = addStyleAction("color", "red");
    const bulletOf = (lines: readonly LineModel[]) => lines[0]?.style?.listBulletStyle;
    expect(bulletOf(apply(document, [0, 0], [0, 4], red))).toEqual({ color: "red" });
    expect(bulletOf(apply(document, [0, 0], [0, 3], red))).toBeUndefined();
    // The selection runs on into the next line, but it covers the first one to its end, and that
    // is enough for the bullet.
    expect(bulletOf(apply(document, [0, 0], [1, 1], red))).toEqual({ color: "red" });
    const items = [line("a", item), line("b", item)];
    // This selection ends at the very start of the second item. None of its text is covered, so
    // its bullet keeps its look.
    expect(bulletOf(apply(items, [0, 0], [1, 0], red).slice(1))).toBeUndefined();
    const look = overrideStyleAction({ fontName: "ptm", bgColor: "red" });
    // The font reaches the bullet, the background doesn't.
    expect(bulletOf(apply(document, [0, 0], [0, 4], look))).toEqual({ fontName: "ptm" });
  });

  test("clearing keeps links and annotations", () => {
    const kept = { hyperLink: "a.org", "annotation:n": true } as const;
    const block = modelFactory.createTextBlock("ab", { style: { ...kept, isBold: true } });
    const linked = { ...modelFactory.createLineFromBlock(block), style: item };
    // The line is selected from end to end, so its list type and alignment go along with the bold.
    const [cleared] = apply([linked], [0, 0], [0, 2], clearStyleAction);
    expect(cleared?.blocks[0]?.style).toEqual(kept);
    expect(cleared).not.toHaveProperty("style");
  });

  // The last column names the styles left on the inner text when the action is applied from
  // outside. A colour given to a formula removes the inner colour, so that the outer one shows. A
  // font does so in a table cell but not in a formula. Clearing leaves font and bold in a formula
  // and nothing in a cell.
  test.each([
    ["\\inline-math", "mathValue", "color", ["bgColor", "fontName", "isBold"]],
    ["\\inline-math", "mathValue", "fontName", ["color", "bgColor", "fontName", "isBold"]],
    ["\\table", "0_0", "fontName", ["color", "bgColor", "isBold"]],
    ["\\super-script", "tsuperValue", "color", ["bgColor", "fontName", "isBold"]],
    ["\\inline-math", "mathValue", undefined, ["fontName", "isBold"]],
    ["\\table", "0_0", undefined, []],
  ] as const)("within %s %s has no other %s than the text around", (command, key, name, kept) => {
    const style = { color: "red", bgColor: "yellow", fontName: "ptm", isBold: true } as const;
    const content = modelFactory.createEditorWith(modelFactory.createTextBlock("b", { style }));
    const block = { ...modelFactory.createComposite(command), elements: { [key]: content } };
    const text = modelFactory.createLineFromBlocks([modelFactory.createTextBlock("a"), block]);
    const action = name ? addStyleAction(name, "blue") : clearStyleAction;
    // The composite counts as one character, so 0 to 2 covers the "a" and the whole block.
    const [changed] = apply([text], [0, 0], [0, 2], action);
    const inner = (changed?.blocks[1] as CompositeBlock | undefined)?.elements[key];
    const after = inner?.lines[0]?.blocks[0]?.style ?? {};
    expect(Object.keys(after).sort()).toEqual([...kept].sort());
  });

  test("the markers of a list in a box have no other colour than the text around", () => {
    const marked = line("a", { ...item, listBulletStyle: { color: "blue", isBold: true } });
    const box = {
      ...modelFactory.createComposite("\\boxed-container"),
      elements: { value: modelFactory.createEditorWith([marked]) },
    };
    const boxed = [modelFactory.createLineFromBlock(box)];
    const [red] = apply(boxed, [0, 0], [0, 1], addStyleAction("color", "red"));
    const changed = red?.blocks[0] as CompositeBlock;
    expect(changed.style).toEqual({ color: "red" });
    // The box has the new colour itself. The marker loses just its own colour and stays bold.
    expect(changed.elements.value?.lines[0]?.style?.listBulletStyle).toEqual({ isBold: true });
  });
});

describe("cells", () => {
  // Each cell holds its own key as text, so after a copy the text tells where the cell came from.
  const cells = Object.fromEntries(
    ["0_0", "0_1", "0_2", "1_0", "1_1", "1_2"].map((key) => [
      key,
      modelFactory.createOneTextEditor(key),
    ]),
  );
  const table = { ...modelFactory.createComposite("\\table"), row: 2, column: 3, elements: cells };
  const lines = [modelFactory.createLineFromBlocks([modelFactory.createTextBlock("ab"), table])];
  const cellAt = (key: string): CursorRoute => ({
    lineIndex: 0,
    charIndex: 2,
    key,
    selected: { lineIndex: 0, charIndex: 1 },
  });
  // The ends are the lower left and the upper right corner, so neither is the corner where the
  // range begins. The selection is the rectangle of rows 0 and 1 and columns 1 and 2.
  const range = new SelectionRange(cellAt("1_1"), cellAt("0_2"));
  const textsOf = (block: Block | undefined) =>
    Object.entries((block as TabularBlock).elements).map(
      ([key, cell]) => `${key}: ${draw(cell?.lines ?? [])}`,
    );

  test("are copied as a table of their own", () => {
    const [copy] = selectionOps.getSelectionData(lines, range);
    // Keys are counted anew from 0_0: the cell from 0_1 now stands at 0_0, the one from 1_2 at
    // 1_1.
    expect(textsOf(copy?.blocks[0])).toEqual(["0_0: 0_1", "0_1: 0_2", "1_0: 1_1", "1_1: 1_2"]);
  });

  test("are emptied, not removed", () => {
    // A merged cell lies in the selection to show that emptying it doesn't undo the merge.
    const merged = tableOps.mergeCells(table, ["0_1", "0_2"]);
    const [rest] = selectionOps.removeSelection(
      [{ ...(lines[0] as LineModel), blocks: [modelFactory.createTextBlock("ab"), merged] }],
      range,
    );
    const left = rest?.blocks[1] as TabularBlock;
    expect(textsOf(left)).toEqual(["0_0: 0_0", "0_1: ", "0_2: ", "1_0: 1_0", "1_1: ", "1_2: "]);
    // The id is the one from before, so the cell was kept and only its content went.
    expect(left.elements["0_1"]).toMatchObject({ id: cells["0_1"]?.id, colSpan: 2 });
  });

  test("take a style each", () => {
    const bold = addStyleAction("isBold", true);
    const [styled] = selectionOps.actionOnStyleForSelection(lines, range, bold, true);
    const next = styled?.blocks[1] as TabularBlock;
    expect(textsOf(next).filter((text) => text.includes("*"))).toHaveLength(4);
    // A cell outside the rectangle must be the same object, not an equal copy.
    expect(next.elements["0_0"]).toBe(cells["0_0"]);
  });
});
