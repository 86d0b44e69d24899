/*
 * Tests the editor controller from the outside: a snapshot of a document with a caret or selection
 * goes in, and the returned result is compared with the expected model, styles or caret. Most
 * tests send a ready command through press, others call the controller's own methods for styles,
 * pasting, cutting and replacing. Results carry their new model in different places, under data
 * for style changes and under editorChangeInfo for edits, so the small readers in each group pick
 * out the right one. Nothing is rendered.
 */
import { describe, expect, test } from "vitest";
import { ContainerModel, type ContainerModelInput } from "../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../editor-view/types.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelSerializer } from "../model/records/modelSerializer.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineStyle,
} from "../model/records/types.ts";
import { EditorContainerController } from "./editorContainerController.ts";
import type { KeyCommand, KeyPress } from "./keys/keyCommandMapper.ts";

/**
 * One controller serves all the tests, so none may rely on it remembering anything from another;
 * the state comes in with each snapshot.
 */
const controller = new EditorContainerController();
/**
 * A key press that names no key. The command is handed over beside it, so the tests don't depend
 * on which keys are bound to it.
 */
const noKey: KeyPress = {
  keyCode: 0,
  key: "",
  metaKey: false,
  ctrlKey: false,
  altKey: false,
  shiftKey: false,
};
const start = { lineIndex: 0, charIndex: 0 };

/**
 * Builds the model that the controller reads. Options are spread last and so replace the defaults;
 * extendedMainSelected, for instance, turns the caret into a selection that reaches from there to
 * mainSelected.
 */
function snapshot(
  content: string | Block | EditorModel["lines"],
  mainSelected: CursorRoute = start,
  options: Partial<ContainerModelInput> = {},
): ContainerModel {
  return new ContainerModel({
    mainModel: modelFactory.createEditorWith(content),
    mainSelected,
    selectOnly: false,
    isOneLineOnly: false,
    isPlainTextOnly: false,
    ...options,
  } as ContainerModelInput);
}

function composite(
  text: string,
  elements: Readonly<Record<string, string>>,
  fields: object = {},
): CompositeBlock {
  const editors = Object.entries(elements).map(([key, content]) => [
    key,
    modelFactory.createEditorWith(content),
  ]);
  // The elements come last, so neither the factory's own nor any among the fields survive: a block
  // has just the elements that the test names.
  return {
    ...modelFactory.createComposite(text),
    ...fields,
    elements: Object.fromEntries(editors),
  };
}

/**
 * The cast drops the case of no result; a command that isn't handled would make the test fail at
 * the first property read.
 */
const press = (cm: ContainerModel, command: KeyCommand) =>
  controller.innerHandleKey(noKey, cm, command) as KeyHandledResult;
/**
 * A caret inside an element of the first block: the outer level names the element by key, the
 * inner one gives the place in its text.
 */
const into = (key: string, charIndex = 0): CursorRoute => ({
  ...start,
  key,
  selected: { lineIndex: 0, charIndex },
});

/** The elements of the document's first block, by key. */
function elementsOf({ editorChangeInfo }: KeyHandledResult): Record<string, string> {
  const block = editorChangeInfo?.model.lines[0]?.blocks[0] as CompositeBlock;
  // Blocks of a line are joined without a gap and lines with a line break, so the expected values
  // can be plain strings.
  const textOf = (editor: EditorModel | undefined) =>
    editor?.lines.map(({ blocks }) => blocks.map(({ text }) => text).join("")).join("\n") ?? "";
  return Object.fromEntries(
    Object.entries(block.elements).map(([key, editor]) => [key, textOf(editor)]),
  );
}

// The line reads "to AnnBob", with Ann from 3 to 6 and Bob from 6 to 9 as two links. A selection
// from 0 to 3 only touches Ann and stays; one from 0 to 4 ends inside and grows to 6; a bare caret
// at 3 takes Ann alone, though Bob follows directly.
test.each([
  ["beside a link", 0, 3, [0, 3]],
  ["that ends in a link", 0, 4, [0, 6]],
  ["of nothing, in front of a link", 3, 3, [3, 6]],
])("a selection %s takes in no other link", (_, anchor, caret, expected) => {
  const text = (value: string, hyperLink?: string) =>
    modelFactory.createTextBlock(value, { style: { hyperLink } });
  const line = modelFactory.createLineFromBlocks([text("to "), text("Ann", "a"), text("Bob", "b")]);
  // Equal ends stand for a caret, which is expressed by leaving the other end out.
  const extendedMainSelected = anchor === caret ? undefined : { ...start, charIndex: anchor };
  const cm = snapshot([line], { ...start, charIndex: caret }, { extendedMainSelected });
  expect(controller.expandSelectionWithSameStyle(cm, "hyperLink")).toMatchObject({
    data: { fromSelected: { charIndex: expected[0] }, toSelected: { charIndex: expected[1] } },
  });
});

// The element to remove comes from confirmDeleted, not from the caret, as if the user had been
// shown the marked part and pressed the key again.
describe("a confirmed deletion", () => {
  // Each cell holds its own original position as text, so "1_0" contains "10". After a deletion
  // the keys are numbered anew while the texts are not, which shows where every cell came from.
  const matrix = (row: number, column: number) => {
    const keys = Array.from({ length: row * column }, (_, index) => {
      const key = `${Math.floor(index / column)}_${index % column}`;
      return [key, key.replace("_", "")];
    });
    return composite("\\matrix", Object.fromEntries(keys), { row, column });
  };

  // Removing the last row moves the caret up within its column, from 2_1 to 1_1. Removing the
  // first column shifts the second into its keys, so 0_0 then holds "01". The only column is
  // emptied instead of removed, as a matrix keeps at least one. In the division the later
  // remainders move up by two keys and lose two leading spaces each: "   d" becomes " d".
  test.each([
    [
      "a row",
      matrix(3, 2),
      { key: "2_1" },
      { "0_0": "00", "0_1": "01", "1_0": "10", "1_1": "11" },
      "1_1",
    ],
    [
      "a column",
      matrix(2, 2),
      { key: "0_0", columnDeleteSelected: true },
      { "0_0": "01", "1_0": "11" },
      "0_0",
    ],
    [
      "the only column",
      matrix(2, 1),
      { key: "1_0", columnDeleteSelected: true },
      { "0_0": "", "1_0": "" },
      "1_0",
    ],
    [
      "one element",
      composite("\\sqrt", { value: "x", index: "3" }),
      { key: "index" },
      { value: "x" },
      "value",
    ],
    [
      "a pair of remainders",
      composite("\\longdivision", { value: "7", r_0: "a", r_1: "b", r_2: "  c", r_3: "   d" }),
      { keys: ["r_0", "r_1"] },
      { value: "7", r_0: "c", r_1: " d" },
      "r_0",
    ],
  ])("removes %s", (_name, block, target, elements, caretKey) => {
    // The caret's key is no element of these blocks, which makes sure that only confirmDeleted
    // decides what goes.
    const cm = snapshot(block, into("x"), { confirmDeleted: { ...start, ...target } });
    const result = press(cm, "backspace");
    expect(elementsOf(result)).toEqual(elements);
    expect(result.editorChangeInfo?.selected).toMatchObject({ key: caretKey, selected: start });
  });

  // A script without its one element would be an empty shell, so the whole block goes and the line
  // is left with no blocks.
  test("of the only element of a script takes the script", () => {
    const block = composite("\\power", { powerValue: "2" });
    const confirmDeleted = { ...start, key: "powerValue" };
    const result = press(snapshot(block, into("powerValue"), { confirmDeleted }), "delete");
    expect(result.editorChangeInfo?.model.lines[0]?.blocks).toEqual([]);
  });
});

// Remainders come in pairs, and the caret's pair is r_0 and r_1. The new pair takes r_2 and r_3,
// so the old ones move on by two keys to r_4 and r_5 and are indented by two more spaces. The
// caret lands behind the two spaces of r_2, ready for typing.
test("Enter in a long division opens the next step below the caret's", () => {
  const division = composite("\\longdivision", {
    value: "7",
    r_0: " a",
    r_1: "b",
    r_2: "c",
    r_3: "d",
  });
  const result = press(snapshot(division, into("r_0")), "enter");
  expect(elementsOf(result)).toEqual({
    value: "7",
    r_0: " a",
    r_1: "b",
    r_2: "  ",
    r_3: "  ",
    r_4: "  c",
    r_5: "  d",
  });
  expect(result.editorChangeInfo?.selected).toEqual(into("r_2", 2));
});

// A setting of the outer line is handed down to the lines inside these containers. The table takes
// over the line height but not the alignment.
test.each([
  ["\\theorem", "theorem", { align: "justify", lineHeightEm: 2 }],
  ["\\exercise", "question", { align: "justify", lineHeightEm: 2 }],
  ["\\boxed-container", "value", { align: "justify", lineHeightEm: 2 }],
  ["\\table", "0_0", { lineHeightEm: 2 }],
])("settings of a line reach the text within: %s", (command, key, expected) => {
  const block = composite(command, { [key]: "a" });
  const tall = controller.setLineStyle(snapshot(block), "lineHeightEm", 2).data as EditorModel;
  // The second setting is applied to the result of the first, so both must be present in the end.
  // Where it changes nothing and gives no data, the model from the first step is examined.
  const { data = tall } = controller.setLineStyle(snapshot(tall.lines), "align", "justify");
  const [line] = (data as EditorModel).lines;
  const inner = (line?.blocks[0] as CompositeBlock | undefined)?.elements[key]?.lines[0];
  expect(inner?.style).toEqual(expected);
});

// Justify means nothing for a table or picture that stands alone in its line and would only lose
// its centring, so such a line is left as it is. A formula container takes it, and Right is obeyed
// by all three.
test.each([
  [composite("\\latex-table", { "0_0": "a" }), "center"],
  [composite("\\image-container", {}), "center"],
  [composite("\\math-container", { mathValue: "a" }), "justify"],
])("Justify leaves centred tables and pictures where they are: $0.text", (block, expected) => {
  const centred = { ...modelFactory.createPureTextLine(""), style: { align: "center" } as const };
  const cm = snapshot([{ ...centred, blocks: [block] }]);
  // A result without data means that nothing changed, so the alignment is then read from the model
  // that went in.
  const alignOf = ({ data }: KeyHandledResult) =>
    ((data as EditorModel | undefined) ?? cm.model).lines[0]?.style?.align;
  expect(alignOf(controller.setLineStyle(cm, "align", "justify"))).toBe(expected);
  expect(alignOf(controller.setLineStyle(cm, "align", "right"))).toBe("right");
});

// Style changes return the whole new model under data; stylesOf reduces it to one style per line,
// with undefined for a line that has none.
describe("list lines", () => {
  const line = (text: string, style?: LineStyle) => modelFactory.createPureTextLine(text, style);
  const stylesOf = ({ data }: KeyHandledResult) =>
    (data as EditorModel | undefined)?.lines.map(({ style }) => style);

  // The caret is at the start of the line. Backspace there works in two steps for an item: the
  // first sets listTypeSkip, which keeps the line in the list without a marker, the second drops
  // the style. A heading has no such middle step.
  test.each<[string, LineStyle, KeyCommand, LineStyle | undefined]>([
    [
      "lose their marker first",
      { listType: "order" },
      "backspace",
      { listType: "order", listTypeSkip: true },
    ],
    ["then leave the list", { listType: "order", listTypeSkip: true }, "backspace", undefined],
    ["a heading becomes text", { listType: "section" }, "backspace", undefined],
    ["toggle off", { listType: "order" }, "order-list", undefined],
    ["change their kind", { listType: "order" }, "unorder-list", { listType: "unorder" }],
  ])("%s", (_name, style, command, expected) => {
    expect(stylesOf(press(snapshot([line("a", style)]), command))).toEqual([expected]);
  });

  // The command switches off only when every selected line already has the kind. With one heading
  // and one plain line both become headings; with two headings both become plain.
  test("all take the kind that some lack, and lose it together", () => {
    const end = { extendedMainSelected: { lineIndex: 1, charIndex: 1 } };
    const toggle = (lines: EditorModel["lines"]) =>
      stylesOf(press(snapshot(lines, start, end), "section-level-1"));
    const heading = { listType: "section" } as const;
    expect(toggle([line("a", heading), line("b")])).toEqual([heading, heading]);
    expect(toggle([line("a", heading), line("b", heading)])).toEqual([undefined, undefined]);
  });

  test("headings end with Enter in an empty one or behind, and get a plain line above", () => {
    const heading = { listType: "section" } as const;
    const lines = [line("a", heading), line("", { ...heading, indentIndex: 1 })];
    const below = snapshot(lines, { lineIndex: 1, charIndex: 0 });
    // In an empty heading Enter adds no line: there are still two, and the second has lost its
    // whole style, with its indentation.
    expect(stylesOf(press(below, "enter"))).toEqual([heading, undefined]);
    const split = (charIndex: number) =>
      press(
        snapshot([line("ab", heading)], { lineIndex: 0, charIndex }),
        "enter",
      ).editorChangeInfo?.model.lines.map(({ style }) => style);
    // At the start of "ab" the new line above is plain and the heading moves down; in the middle
    // both halves stay headings; at the end the new line below is plain.
    expect(split(0)).toEqual([undefined, heading]);
    expect(split(1)).toEqual([heading, heading]);
    expect(split(2)).toEqual([heading, undefined]);
  });

  // Each move selects from the given line to the end of the third. An item may go at most one
  // level below the one above it, so the first item has nothing to go under.
  test("go one level below the item above with Tab, and back, but not without the first", () => {
    const list = [0, 0, 0].map((indentIndex) => line("a", { listType: "order", indentIndex }));
    const selection = { extendedMainSelected: { lineIndex: 2, charIndex: 1 } };
    const move = (lines: EditorModel["lines"], lineIndex: number, command: KeyCommand) => {
      const cm = snapshot(lines, { lineIndex, charIndex: 0 }, selection);
      // Without data the very lines that came in are returned, which lets the test check by
      // identity that a refused indent changed nothing.
      return (press(cm, command).data as EditorModel | undefined)?.lines ?? lines;
    };
    const levelsOf = (lines: EditorModel["lines"]) =>
      lines.map(({ style }) => style?.indentIndex ?? 0);
    const deeper = move(list, 1, "indent");
    expect(levelsOf(deeper)).toEqual([0, 1, 1]);
    // The selection includes the first item here, and since that can't move, the others don't
    // either.
    expect(move(deeper, 0, "indent")).toBe(deeper);
    expect(levelsOf(move(deeper, 0, "outdent"))).toEqual([0, 0, 0]);
  });

  // An array gives one marker for each level and belongs to the whole list, so both items take it
  // though the caret is only in the second; the plain line below is untouched. The default kind,
  // set with the other method, changes the caret's line alone.
  test("take markers for each level as a whole list, the user's default one by one", () => {
    const list = ["a", "b"].map((text) => line(text, { listType: "order" }));
    const cm = snapshot([...list, line("c")], { lineIndex: 1, charIndex: 0 });
    const markers = ["I.", "a.", "1.", "i."];
    const whole = controller.setLineStyle(cm, "listType", markers);
    expect(stylesOf(whole)).toEqual([{ listType: markers }, { listType: markers }, undefined]);
    const single = controller.handleSetLineListType(cm, "unorder", true);
    expect(stylesOf(single)).toEqual([{ listType: "order" }, { listType: "unorder" }, undefined]);
  });

  // The middle line has no marker and continues the item above. When the selection runs over all
  // three lines it keeps listTypeSkip; selected alone it loses the flag and gets a marker of its
  // own. Both ways of changing the list must agree on this.
  test.each([
    ["stay parts of their item when its list changes", 0, 2, true],
    ["become items of their own when they are selected alone", 1, 1, undefined],
  ])("%s", (_name, from, to, expected) => {
    const item = line("a", { listType: "unorder" });
    const part = line("b", { listType: "unorder", listTypeSkip: true });
    const selection = { extendedMainSelected: { lineIndex: to, charIndex: 1 } };
    const cm = snapshot([item, part, item], { lineIndex: from, charIndex: 0 }, selection);
    for (const result of [press(cm, "order-list"), controller.setBulletLine(cm, "1.")]) {
      const style = stylesOf(result)?.[1];
      expect(style?.listType).not.toBe("unorder");
      expect(style?.listTypeSkip).toBe(expected);
    }
  });

  // The caret is in the second line. The third is a part of that item and moves with it from 0 to
  // 1. The fourth is an item already at level 1 and stays there, and the fifth belongs to the
  // fourth, so it keeps its 0.
  test("go along with their item to another level, the items below it don't", () => {
    const styles = [{}, {}, { listTypeSkip: true }, { indentIndex: 1 }, { listTypeSkip: true }];
    const lines = styles.map((style) => line("a", { listType: "order", ...style }));
    const deeper = press(snapshot(lines, { lineIndex: 1, charIndex: 0 }), "indent");
    expect(stylesOf(deeper)?.map((style) => style?.indentIndex ?? 0)).toEqual([0, 1, 1, 1, 0]);
  });

  // One marker is completed to a set for four levels, beginning with the one given. "1." is the
  // first marker of the default numbering and is therefore stored as the plain kind, not as a list
  // of markers.
  test.each([
    ["(a)", ["(a)", "a.", "i.", "A."]],
    ["1.", "order"],
    ["★", ["★", "–", "*", "·"]],
  ])("that a marker begins have others of its kind below it: %s", (marker, listType) => {
    const begun = controller.setBulletLine(snapshot([line("a")]), marker);
    expect(stylesOf(begun)).toEqual([{ listType }]);
  });

  // The table between the list and the caret's line doesn't break the list: it becomes a part
  // without a marker, and the line below takes over the markers of the list above instead of the
  // default ones. Setting the same markers directly gives the same result.
  test("go on with the list above, also past a block, and end by the same key", () => {
    const listType = ["(1)", "(a)", "(i)", "(A)"];
    const table = modelFactory.createLineFromBlock(composite("\\table", { "0_0": "" }));
    const lines = [line("a", { listType }), table, line("b")];
    const below = { lineIndex: 2, charIndex: 0 };
    const listed = [{ listType }, { listType, listTypeSkip: true }, { listType }];
    const changed = press(snapshot(lines, below), "order-list");
    expect(stylesOf(changed)).toEqual(listed);
    expect(stylesOf(controller.setLineStyle(snapshot(lines, below), "listType", listType))).toEqual(
      listed,
    );
    // The command is sent again to its own result, where the line already is an item, so this time
    // it leaves the list.
    const again = snapshot((changed.data as EditorModel).lines, below);
    expect(stylesOf(press(again, "order-list"))?.[2]).toBeUndefined();
  });
});

// Text goes through the same serialised form that a copy has, so these tests cover writing and
// reading it as well as inserting.
describe("pasting", () => {
  const copy = (content: string | Block) =>
    modelSerializer.toCopyText(modelFactory.createEditorWith(content).lines, snapshot(content));

  // A refusal can be silent, with undefined, or carry a message. Cutting three characters off the
  // end leaves a text that is still recognised as a copy but can't be parsed.
  test.each([
    ["lines into a one-line editor", "a\nb", { isOneLineOnly: true }, undefined],
    [
      "a broken copy",
      `${copy("a").slice(0, -3)}`,
      {},
      { status: "error", message: "Could not parse pasted data" },
    ],
  ])("%s is refused", (_name, text, options, expected) => {
    expect(controller.pasteAction(text, snapshot("x", start, options))).toEqual(expected);
  });

  // The caret is inside the text of a label, two levels deep, so the controller has to look at the
  // whole route to see the diagram around it.
  test("a diagram does not go into another one's label", () => {
    const label = { ...start, key: "de1", selected: start };
    const cm = snapshot(composite("\\diagram", { de1: "label" }), label);
    expect(controller.pasteAction(copy(composite("\\diagram", {})), cm)).toEqual({
      status: "error",
      message: "Could not insert Diagram inside Diagram",
    });
  });

  // "item:a" is a line with its format, and "|" the caret.
  const formats: Readonly<Record<string, LineStyle>> = {
    item: { listType: "order" },
    title: { listType: "section" },
    centred: { align: "center" },
  };
  // The caret sign is removed before the text is split, so it never becomes part of a line; its
  // place is worked out separately by the test. A format that isn't in the table, such as plain,
  // gives no style.
  const read = (lines: string) =>
    lines.split(" ").map((line) => {
      const [format = "", text = ""] = line.replace("|", "").split(":");
      return modelFactory.createPureTextLine(text, formats[format]);
    });
  // The reverse of read, with the caret put back in. Only alignment and list kind are compared, so
  // other style fields don't show up; a line that matches no format is written as plain.
  const write = ({ lines }: EditorModel, caret: CursorRoute) =>
    lines
      .map(({ blocks, style }, index) => {
        const found = Object.entries(formats).find(
          ([, { align, listType }]) => align === style?.align && listType === style?.listType,
        );
        const text = blocks[0]?.text ?? "";
        const at = index === caret.lineIndex ? caret.charIndex : undefined;
        const shown = at === undefined ? text : `${text.slice(0, at)}|${text.slice(at)}`;
        return `${found?.[0] ?? "plain"}:${shown}`;
      })
      .join(" ");

  // Styled lines go in as lines of their own: "item:a" behind "item:b" gives a new item between b
  // and c. Within a text, as in "item:b|c", the first line joins what is before the caret and the
  // rest moves to a new line. Plain lines take the format of the list they land in, while a
  // heading keeps plain text out of itself. An empty line is filled by what comes in.
  test.each([
    ["item:a", "item:b| item:c", "item:b item:a| item:c"],
    ["item:a", "item:b item:| item:c", "item:b item:a| item:c"],
    ["item:a item:b", "item:| item:c", "item:a item:b| item:c"],
    ["item:a", "item:b item:|c", "item:b item:a item:|c"],
    ["item:a", "item:b|c", "item:ba item:|c"],
    ["item:a", "plain:b|", "plain:b item:a|"],
    ["item:a", "plain:|", "item:a plain:|"],
    ["plain:a", "item:b| item:c", "item:b item:a| item:c"],
    ["plain:a plain:b", "item:| item:c", "item:a item:b| item:c"],
    ["plain:a", "plain:b|", "plain:ba plain:|"],
    ["plain:a", "title:b|", "title:b plain:a|"],
    ["centred:a", "centred:| centred:b", "centred:a centred:| centred:b"],
    ["title:a plain:b", "title:|c", "title:a plain:b title:|c"],
    ["title:a plain:b", "title:| plain:c", "title:a plain:b| plain:c"],
    ["title:a plain:b", "plain:c|", "plain:c title:a plain:b|"],
  ])("whole lines stay what they are: %s moved to %s", (moved, place, expected) => {
    // The extra line lets the selection end at the start of the line after the moved ones. So it
    // covers their line breaks, which marks them as whole lines, and takes nothing of the text
    // "end".
    const copied = read(`${moved} plain:end`);
    const end = { lineIndex: copied.length - 1, charIndex: 0 };
    const selected = snapshot(copied, start, { extendedMainSelected: end });
    const text = modelSerializer.toCopyText(controller.copyAction(selected), selected);
    const lineIndex = place.split(" ").findIndex((line) => line.includes("|"));
    const charIndex = place.split(" ")[lineIndex]?.split(":")[1]?.indexOf("|") ?? 0;
    const pasted = controller.pasteAction(text, snapshot(read(place), { lineIndex, charIndex }));
    // A refusal has no model, so the expression then gives something other than a string and the
    // comparison fails.
    expect(pasted && "model" in pasted && write(pasted.model, pasted.selected)).toBe(expected);
  });

  // The caret is behind "one" and the selection reaches back to the start. Cutting leaves " two";
  // pasting at the caret that the cut returned restores the text and puts the caret at 3 again,
  // behind what was inserted.
  test("what was cut comes back where it was", () => {
    const cut = controller.cutAction(
      snapshot("one two", { lineIndex: 0, charIndex: 3 }, { extendedMainSelected: start }),
    );
    expect(cut?.model.lines[0]?.blocks[0]?.text).toBe(" two");
    const cm = snapshot(cut?.model.lines ?? "", cut?.selected);
    const text = modelSerializer.toCopyText(cut?.cutLines ?? [], cm);
    const pasted = controller.pasteAction(text, cm);
    expect(pasted).toMatchObject({ status: "ok", selected: { lineIndex: 0, charIndex: 3 } });
    expect(pasted && "model" in pasted && pasted.model.lines[0]?.blocks[0]?.text).toBe("one two");
  });
});

// The later match is replaced first, so the offsets of the earlier one still hold: 3 to 5 turns
// "ab ab" into "ab x", then 0 to 2 gives "y x". The second call must get the model that the first
// one returned, or the first replacement would be lost.
test("replacements follow each other, each in what the last one left", () => {
  const { model } = snapshot("ab ab");
  const at = (charIndex: number) => ({ lineIndex: 0, charIndex });
  const last = controller.replaceSearch(model, true, at(3), at(5), "x");
  const first = controller.replaceSearch(
    last.editorChangeInfo?.model ?? model,
    true,
    at(0),
    at(2),
    "y",
  );
  expect(first.editorChangeInfo?.model.lines[0]?.blocks[0]?.text).toBe("y x");
  expect(first.changeInfo).toEqual({ focusAcquired: true });
});

// The selection ends at the start of the second line. Alignment includes that line when it is
// empty but not when it has text that is merely reached. List kinds and headings also pass over an
// empty last line, unless the first line is empty too; then both are styled.
test.each([
  ["an empty line at its end, which is no item", ["a", ""], [true, true], [true, false]],
  ["not the line that it only reaches", ["a", "b"], [true, false], [true, false]],
  ["empty lines", ["", ""], [true, true], [true, true]],
])("a selection styles %s", (_name, texts, aligned, items) => {
  const lines = texts.map((text) => modelFactory.createPureTextLine(text));
  const cm = snapshot(lines, start, { extendedMainSelected: { lineIndex: 1, charIndex: 0 } });
  // A line without any setting has no style at all, so testing for undefined is enough to see
  // whether it was reached.
  const isStyled = ({ data }: KeyHandledResult) =>
    (data as EditorModel).lines.map(({ style }) => style !== undefined);
  expect(isStyled(controller.setLineStyle(cm, "align", "justify"))).toEqual(aligned);
  expect(isStyled(controller.setLineStyle(cm, "listType", "order"))).toEqual(items);
  expect(isStyled(press(cm, "section-level-1"))).toEqual(items);
});

// The selection is the same as above, where an empty last line was left out. Here that line is
// already an item, and leaving it behind would split the list into two kinds.
test("an empty last item goes along with its list", () => {
  const style = { listType: "unorder" } as const;
  const lines = ["a", ""].map((text) => ({ ...modelFactory.createPureTextLine(text), style }));
  const cm = snapshot(lines, start, { extendedMainSelected: { lineIndex: 1, charIndex: 0 } });
  const { data } = controller.setLineStyle(cm, "listType", "order");
  expect((data as EditorModel).lines.map((line) => line.style?.listType)).toEqual([
    "order",
    "order",
  ]);
});
