/*
 * Mounts small documents in a real browser, moves the caret with key presses and clicks, and
 * compares where it ends with expected routes and pixel positions. A route is the editor's logical
 * place: a line, an index and, inside a block, a key with a nested route. Most walking tests press
 * one key until the selection stops changing, then walk back and expect the same places reversed.
 * Each walk starts where the previous step left the caret, so the order of presses within a test
 * matters.
 */
import { afterEach, describe, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import type { FullCursorInformation } from "../editor-view/caret/caretTypes.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { MoveDirection } from "../editor-view/types.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
} from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, enter, line, mountLines, pressKey, unmountEditor } from "./mountedEditor.tsx";

// Some tests look up elements through the whole document, so an editor left over from an earlier
// test could be matched instead of the current one.
afterEach(unmountEditor);

/**
 * Couples the logical place with its pixels, because two different routes may be drawn at nearly
 * the same spot and a wrapped line changes the pixels without changing the line index.
 */
interface Stop {
  readonly route: CursorRoute;
  readonly left: number;
  readonly top: number;
}

/**
 * The pixels come from the container model and the route from the edit state. The route is handed
 * on by reference, not copied, and walk relies on that identity.
 */
function stop(editor: MathEditor): Stop {
  const caret = editor.getContainerModel().cursorPos as FullCursorInformation;
  const { left, top } = caret.relativeGeoPosition;
  return { route: editor.getEditState().mainSelected as CursorRoute, left, top };
}

const keyCodes = { left: 37, up: 38, right: 39, down: 40 };
const press = (editor: MathEditor, direction: MoveDirection) =>
  pressKey(editor, keyCodes[direction]);

/** Every place where the caret stands until the key moves it no more. */
async function walk(editor: MathEditor, direction: MoveDirection): Promise<Stop[]> {
  const stops: Stop[] = [];
  // The end is found by object identity: a press that moves nothing leaves the same route object
  // in the edit state. With no stops yet, at(-1) gives undefined, so the starting place is
  // recorded too. A press that produced an equal but new route object would keep this loop
  // running.
  for (let next = stop(editor); next.route !== stops.at(-1)?.route; next = stop(editor)) {
    stops.push(next);
    await press(editor, direction);
  }
  return stops;
}

/**
 * A fraction or script in running text sits inside an inline formula, so routes into it pass
 * through "mathValue" first and only then through a key such as "value" or "sub1".
 */
const formula = (content: Block) => composite("\\inline-math", { mathValue: content });
const fraction = (value: string, sub1: string) => formula(composite("\\frac", { value, sub1 }));
/**
 * Takes the cells row by row; a key is the row, an underscore and the column, so the third
 * argument lands in "1_0".
 */
const table = (...[a, b, c, d]: [string, string, string, string]) =>
  composite("\\table", { "0_0": a, "0_1": b, "1_0": c, "1_1": d }, { row: 2, column: 2 });

const longNote = "a note that is longer than the line it stands in, and than the next";

/** Each place lies on that side of the one before it, or on a lower line. */
function expectSideways(stops: readonly Stop[], sign: 1 | -1): void {
  for (const [index, { left, top }] of stops.entries()) {
    const previous = stops[index - 1];
    // Moving against the direction is allowed only on a change of row. With sign 1, going from
    // left 90 to left 0 gives -90, so the new top must exceed the old one by more than 8 pixels.
    // Equal left values pass, as between the end of one element and the start of the next.
    if (previous && (left - previous.left) * sign < 0) {
      expect(top).toBeGreaterThan(previous.top + 8);
    }
  }
}

const routesOf = (stops: readonly Stop[]) => stops.map(({ route }) => route);

describe.each([100, 200])("at %d percent", (docZoomPercentage) => {
  // The number is how many places the caret visits. A line of 34 characters has 35, and wrapping
  // adds none. For the fraction in text, the line with x, formula and y has 4, the numerator "ab"
  // has 3 and the denominator "c" has 2, which makes 9. A letter built from several code points
  // counts once, so the three combined ones give 4.
  test.each<[string, LineModel[], number]>([
    ["a wrapped line", [line("hello world this is a wrapped text")], 35],
    ["an empty line between others", [line("ab"), line(), line("cd")], 7],
    ["a right-to-left word", [line("abc שלום def")], 13],
    ["a line that ends right to left", [line("abc שלום עולם")], 14],
    ["a right-to-left text that wraps", [line("abc שלום עולם טוב מאוד לכולם def ghi jkl")], 41],
    ["letters of several characters", [line("e\u0301👨‍👩‍👧🇩🇪")], 4],
    ["a fraction in text", [line("x", fraction("ab", "c"), "y")], 9],
    [
      "a fraction that starts a visual line",
      [line("abcdefghijklmnop ", fraction("wwwwwwww", "c"), "z")],
      31,
    ],
    ["a table", [line("x"), line(table("a", "b", "c", "d")), line("z")], 10],
    [
      "an exercise",
      [line(composite("\\exercise", { question: "a", hint: "b", solution: "c" })), line("z")],
      10,
    ],
    [
      "a superscript that wraps",
      [line("ab", composite("\\super-script", { tsuperValue: longNote }), "c")],
      longNote.length + 6,
    ],
  ])(
    "Right passes every place of %s from left to right, and Left comes back",
    async (_, lines, count) => {
      const editor = await mountLines(lines, { docZoomPercentage });
      const there = await walk(editor, "right");
      expect(there).toHaveLength(count);
      expectSideways(there, 1);
      // The last press of the first walk changed nothing, so this one begins at the final place
      // and its first stop equals the last one of the way there.
      const back = await walk(editor, "left");
      expect(routesOf(back)).toEqual(routesOf(there).reverse());
    },
  );

  test("Down and Up keep their column through wraps, short lines and blocks", async () => {
    const lines = [
      line("hello world this is a wrapped text"),
      line("ab"),
      line(),
      line("before ", fraction("numer", "de"), " after that comes a word"),
      line(table("a", "b", "c", "d")),
      line("last line of all"),
    ];
    const selected = { lineIndex: 0, charIndex: 9 };
    const editor = await mountLines(lines, { docZoomPercentage, selected });
    const there = await walk(editor, "down");
    const at = (lineIndex: number, charIndex: number) => ({ lineIndex, charIndex });
    const inFraction = (key: string, charIndex: number) => {
      const selected = { ...at(0, 0), key, selected: at(0, charIndex) };
      return { ...at(3, 7), key: "mathValue", selected };
    };
    const inCell = (key: string) => ({ ...at(4, 0), key, selected: at(0, 1) });
    expect(routesOf(there)).toEqual([
      at(0, 9),
      at(0, 29),
      at(1, 2),
      at(2, 0),
      inFraction("value", 2),
      inFraction("sub1", 1),
      at(3, 24),
      inCell("0_0"),
      inCell("1_0"),
      at(5, 9),
    ]);
    expect(routesOf(await walk(editor, "up"))).toEqual(routesOf(there).reverse());

    // After the walk up the caret is at index 9 again. Two presses of Down lead through 29 to the
    // end of "ab", and Left goes to index 1 there. Up must then use this new column and reach 21;
    // with the old column it would reach 29, as in the walk above.
    await press(editor, "down");
    await press(editor, "down");
    await press(editor, "left");
    await press(editor, "up");
    expect(stop(editor).route).toEqual(at(0, 21));
  });
});

test("Down and Up pass a block that has a row of the text for itself", async () => {
  const pageBreak = () => composite("\\page-break");
  const editor = await mountLines([line("ab ", pageBreak(), "cd"), line("ef", pageBreak())]);
  const there = await walk(editor, "down");
  // Index 3 lies behind the page break that ends the second line, the last place of the document.
  // If a break held the caret, walk would end early, because it stops at the first press that
  // changes nothing.
  expect(there.at(-1)?.route).toMatchObject({ lineIndex: 1, charIndex: 3 });
  expect((await walk(editor, "up")).at(-1)?.route).toMatchObject({ lineIndex: 0, charIndex: 0 });
});

test("Down goes from a superscript to the subscript and out, and Up back", async () => {
  const scripts = composite("\\power-index", { powerValue: "11", indexValue: "22" });
  // The caret starts after the first character of the superscript "11", and the same index is
  // expected in the subscript and in the line below.
  const selected = enter(["mathValue", "powerValue"], 1);
  const editor = await mountLines([line(formula(scripts)), line("last")], { selected });
  const subscript = enter(["mathValue", "indexValue"], 1);
  const there = await walk(editor, "down");
  expect(routesOf(there)).toEqual([selected, subscript, { lineIndex: 1, charIndex: 1 }]);
  await press(editor, "up");
  expect(stop(editor).route).toEqual(subscript);
  await press(editor, "up");
  expect(stop(editor).route).toEqual(selected);
});

test("a right-to-left line starts on the right", async () => {
  const text = line("שלום עולם abc def ghi jkl mno שלום עולם שלום");
  const editor = await mountLines([{ ...text, style: { textDirection: "rtl" } }]);
  // Index 0 of a right-to-left line is its right edge, so this press must change nothing. The text
  // has 44 characters and therefore 45 places; had the caret moved forward here, the walk below
  // would find only 44.
  await press(editor, "right");
  const there = await walk(editor, "left");
  expect(there).toHaveLength(45);
  expectSideways(there, -1);
  expect(routesOf(await walk(editor, "right"))).toEqual(routesOf(there).reverse());
});

/**
 * Builds a route, which goes on inside a block when a key is given. For example at(0, 2,
 * "mathValue", at(0, 0, "value", at(0, 1))) means the block at index 2 of the first line, then its
 * numerator, after one character.
 */
const at = (lineIndex: number, charIndex: number, key?: string, selected?: CursorRoute) =>
  key === undefined ? { lineIndex, charIndex } : { lineIndex, charIndex, key, selected };
const words = [line("aa bb"), line("cc dd"), line("ee ff"), line("gg hh")];
const hebrew = [{ ...line("שלום עולם"), style: { textDirection: "rtl" } as const }];
const mixed = [line("abc שלום def")];
const around = [line("ab", fraction("12", "3"), "cd")];
/**
 * Fits only the lines of "around", where the formula stands at index 2, behind "ab".
 */
const inFormula = (selected: CursorRoute) => at(0, 2, "mathValue", selected);
const cells = [line(table("aa", "bb", "cc", "dd"))];
const inCell = (key: string, charIndex: number) => at(0, 0, key, at(0, charIndex));

describe.each([
  ["forwards", 0],
  ["backwards", 1],
] as const)("from a selection made %s", (_, order) => {
  // The last entry names the expected caret for each direction; directions left out are not
  // pressed. Left and Right go to the visual side, so within Hebrew text Left leads to the higher
  // index. Up and Down go on from the end by one line: from 1,1 up to 0,1, or nowhere if there is
  // no line above. A selection that reaches into a formula counts it whole, so Right ends behind
  // it at 3.
  test.each<[string, LineModel[], ends: [CursorRoute, CursorRoute], Record<string, CursorRoute>]>([
    ["a word", [line("one two three")], [at(0, 4), at(0, 7)], { left: at(0, 4), right: at(0, 7) }],
    [
      "several lines",
      words,
      [at(1, 1), at(2, 2)],
      { left: at(1, 1), right: at(2, 2), up: at(0, 1), down: at(3, 2) },
    ],
    ["all", words, [at(0, 0), at(3, 5)], { up: at(0, 0), down: at(3, 5) }],
    ["right-to-left text", hebrew, [at(0, 1), at(0, 3)], { left: at(0, 3), right: at(0, 1) }],
    ["a right-to-left word", mixed, [at(0, 5), at(0, 7)], { left: at(0, 7), right: at(0, 5) }],
    ["text across it", mixed, [at(0, 1), at(0, 10)], { left: at(0, 1), right: at(0, 10) }],
    [
      "letters of a formula",
      around,
      [inFormula(at(0, 0, "value", at(0, 0))), inFormula(at(0, 0, "value", at(0, 1)))],
      {
        left: inFormula(at(0, 0, "value", at(0, 0))),
        right: inFormula(at(0, 0, "value", at(0, 1))),
      },
    ],
    [
      "text and a part of a formula",
      around,
      [at(0, 1), inFormula(at(0, 0, "value", at(0, 1)))],
      { left: at(0, 1), right: at(0, 3) },
    ],
    [
      "cells",
      cells,
      [inCell("0_0", 1), inCell("1_1", 1)],
      { left: inCell("0_0", 1), right: inCell("1_1", 1) },
    ],
  ])("the arrow keys leave %s at the end on their side", async (_name, lines, ends, expected) => {
    // The same two ends are used with their roles exchanged, while the expected places stay the
    // same: the direction of the selection must not influence where an arrow key leads.
    const [fixed, moving] = order ? [ends[1], ends[0]] : ends;
    const editor = await mountLines(lines);
    for (const [direction, route] of Object.entries(expected)) {
      // The press before has collapsed the selection, so it is made anew for each direction.
      batchedUpdates.in(() => editor.setSelection(fixed, moving));
      await press(editor, direction as MoveDirection);
      expect(editor.getEditState(), direction).toMatchObject({ mainSelected: route });
      // This field holds the fixed end of a selection; undefined means that only a caret is left.
      expect(editor.getEditState().extendedMainSelected, direction).toBeUndefined();
    }
  });
});

/**
 * Only the cells on the diagonal are given content, and the tests put the moving end into "0_1",
 * one of the others.
 */
const matrix = composite("\\matrix", { "0_0": "a", "1_1": "d" }, { row: 2, column: 2 });
const withMatrix = [line("a", matrix, "b")];
const inMatrix = (key: string) => at(0, 1, key, at(0, 0));

// Each character of the keys string is one press with Shift, and the list at the end has one route
// per press. With the moving end inside the matrix at index 1, the matrix counts as selected
// whole: r continues from behind it to 3, and l drops it and ends before it at 1.
test.each<[string, LineModel[], ends: [CursorRoute, CursorRoute?], keys: string, CursorRoute[]]>([
  ["steps over a formula", around, [at(0, 1)], "rrr", [at(0, 2), at(0, 3), at(0, 4)]],
  ["steps back over it", around, [at(0, 1)], "rrll", [at(0, 2), at(0, 3), at(0, 2), at(0, 1)]],
  [
    "steps over a matrix to the left",
    withMatrix,
    [at(0, 3)],
    "lll",
    [at(0, 2), at(0, 1), at(0, 0)],
  ],
  [
    "goes on behind a matrix into which the mouse has selected",
    withMatrix,
    [at(0, 0), inMatrix("0_1")],
    "r",
    [at(0, 3)],
  ],
  ["or gives it back", withMatrix, [at(0, 0), inMatrix("0_1")], "l", [at(0, 1)]],
  ["or goes to the end of the line", withMatrix, [at(0, 0), inMatrix("0_1")], "e", [at(0, 3)]],
  [
    "leaves a block and comes back",
    [line("x"), line(table("a", "b", "c", "d")), line("y")],
    [at(1, 0, "1_1", at(0, 0))],
    "rrrll",
    [at(1, 0, "1_1", at(0, 1)), at(1, 1), at(2, 0), at(1, 1), at(1, 0, "1_1", at(0, 1))],
  ],
  ["goes from cell to cell", cells, [inCell("0_0", 2)], "rr", [inCell("0_1", 0), inCell("0_1", 1)]],
])("Shift %s", async (_, lines, [fixed, moving], keys, expected) => {
  const editor = await mountLines(lines);
  // Without a moving end the first argument becomes undefined and the second the place itself,
  // which sets a plain caret instead of a selection.
  batchedUpdates.in(() => editor.setSelection(moving && fixed, moving ?? fixed));
  const routes: CursorRoute[] = [];
  for (const key of keys) {
    await pressKey(editor, { l: 37, r: 39, e: 35 }[key] as number, { shiftKey: true });
    // The fixed end has to survive each press, even when the moving end comes back to it, as after
    // "rrll".
    expect(editor.getEditState().extendedMainSelected).toEqual(fixed);
    routes.push(stop(editor).route);
  }
  expect(routes).toEqual(expected);
});

test.each([
  ["ltr", "right", "ab", "cd"],
  ["rtl", "left", "אב", "גד"],
] as const)(
  "the arrow keys pass a picture in a line that is %s",
  async (dir, way, before, behind) => {
    const picture = line(before, composite("\\inline-image"), behind);
    const editor = await mountLines([{ ...picture, style: { textDirection: dir } }]);
    // One press selects it, and one leaves it.
    for (let count = 0; count < 6; count++) await press(editor, way);
    // Two presses pass the first two letters, two deal with the picture and two pass the last
    // letters: six in all, ending at index 5. In the right-to-left line, Left is the way forward,
    // so the same count holds.
    expect(stop(editor).route).toEqual(at(0, 5));
  },
);

test.each([
  ["to the end of the word", 0, "right", 3],
  ["over blanks to the next word's end", 3, "right", 8],
  ["back to the word's start", 8, "left", 5],
  ["to a block, not into it", 9, "right", 12],
  ["50 characters at most", 15, "right", 65],
] as const)("Ctrl moves %s", async (_, charIndex, direction, expected) => {
  // The blanks are at 3, 4 and 8, the fraction at 12, and the long run of m covers 15 to 74. From
  // 15, a jump to the end of the word would reach 75, so the expected 65 shows the limit of 50.
  const text = line("abc  def ghi", fraction("1", "2"), `  ${"m".repeat(60)}`);
  const editor = await mountLines([text], { selected: { lineIndex: 0, charIndex } });
  await pressKey(editor, keyCodes[direction], { ctrlKey: true });
  expect(stop(editor).route).toEqual({ lineIndex: 0, charIndex: expected });
});

const ends: readonly (readonly [name: string, block: Block, key: string])[] = [
  ["a formula", composite("\\math-container", { mathValue: "x" }), "mathValue"],
  ["a table", composite("\\table", { "0_0": "a", "0_1": "b" }), "0_0"],
  ["a theorem", composite("\\theorem", { theorem: "t" }), "theorem"],
  ["a code section", composite("\\code-section", { rawCode: "c" }), "rawCode"],
];
const texts: readonly (readonly [name: string, around: CompositeBlock, key: string])[] = [
  ["a theorem", composite("\\theorem"), "theorem"],
  ["a question", composite("\\exercise"), "question"],
  ["a solution", composite("\\exercise"), "solution"],
  ["a cell", table("", "b", "c", "d"), "0_0"],
];

// Combines every inner block with every surrounding text, 16 cases. The two names come first
// because the title takes its placeholders from the front of the row.
test.each(texts.flatMap((text) => ends.map((end) => [end[0], text[0], end, text] as const)))(
  "Down and Up leave %s at the end of %s to the place beside it",
  async (_, _text, end, text) => {
    const [[, block, inner], [, around, key]] = [end, text];
    const area = { ...around.elements[key], lines: [line(block)] } as EditorModel;
    // Copies are made at each level, because the same surrounding block object serves several
    // cases and a change in place would carry over to the next one.
    const filled = { ...around, elements: { ...around.elements, [key]: area } };
    const at = (charIndex: number) => ({ lineIndex: 0, charIndex });
    const inText = (selected: CursorRoute) => ({ ...at(0), key, selected });
    const inside = inText({ ...at(0), key: inner, selected: at(0) });
    const editor = await mountLines([line(filled), line("z")], { selected: inside });
    await press(editor, "down");
    // The first Down leaves only the inner block and stops behind it, still within the surrounding
    // text; the second has to leave that text too.
    expect(stop(editor).route).toEqual(inText(at(1)));
    await press(editor, "down");
    // Only the key is checked, since the next place differs: from a table cell it may be another
    // cell, elsewhere the line below.
    expect(stop(editor).route).not.toMatchObject({ key });
    batchedUpdates.in(() => editor.setSelection(undefined, inside));
    await press(editor, "up");
    expect(stop(editor).route).toEqual(inText(at(0)));
  },
);

test.each<[string, Block, frame: string, CursorRoute]>([
  [
    "a short row of equations",
    composite(
      "\\align",
      { "0_0": "a", "0_1": "=bbbbbb", "1_0": "c", "1_1": "=d" },
      { row: 2, column: 2 },
    ),
    ".align-row:last-child .second-in-pair",
    { lineIndex: 0, charIndex: 0, key: "1_1", selected: { lineIndex: 0, charIndex: 2 } },
  ],
  ["a theorem", composite("\\theorem", { theorem: "a" }), "compositeblock", enter(["theorem"], 1)],
  ["the sign of a proof", composite("\\qed"), "math-type", { lineIndex: 0, charIndex: 1 }],
])("a press into the room of %s", async (_, block, frame, expected) => {
  const editor = await mountLines([line(block)], { style: { width: 400, height: 300 } });
  // The search begins at the parent, so that the selector can also match the editor's root element
  // itself.
  const room = editor.getMathTypeHtmlElement()?.parentElement?.querySelector(frame) as Element;
  const { height, width } = room.getBoundingClientRect();
  // The position counts from the element's upper left corner, so this is two pixels inside its
  // lower right corner, in empty room rather than on a letter.
  await userEvent.click(room, { position: { x: width - 2, y: height - 2 } });
  expect(stop(editor).route).toEqual(expected);
});

test.each([
  [6, { key: "0_1", selected: { charIndex: 2 } }],
  [40, { charIndex: 1 }],
])("a press %d pixels behind an equation of a row", async (gap, expected) => {
  const align = composite("\\align", { "0_0": "a", "0_1": "=b" }, { row: 1, column: 2 });
  const editor = await mountLines([line(align)], { style: { width: 400 } });
  const [row, cell] = [".align-row", ".second-in-pair"].map((name) => document.querySelector(name));
  // The distance from the row's left edge to the cell's right edge, because the click below is
  // positioned relative to the row. The gap of the case is added to it: 6 pixels still belong to
  // the equation, 40 lead behind the whole block.
  const x = (cell?.getBoundingClientRect().right ?? 0) - (row?.getBoundingClientRect().left ?? 0);
  await userEvent.click(row as Element, { position: { x: x + gap, y: 10 } });
  expect(stop(editor).route).toMatchObject(expected);
});

test("Up and Down lead to the sentence that a formula begins or ends, and along formulas", async () => {
  const sum = formula(composite("\\sqrt", { value: "x" }));
  const lines = [line("a"), line(sum, " b"), line(formula(composite("\\power", {}))), line("a")];
  const editor = await mountLines(lines, { selected: { lineIndex: 0, charIndex: 0 } });
  await press(editor, "down");
  expect(stop(editor).route).toEqual({ lineIndex: 1, charIndex: 0 });
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 3, charIndex: 0 }));
  await press(editor, "up");
  expect(stop(editor).route).toEqual({ lineIndex: 2, charIndex: 0 });
  // The lineIndex comes after the spread so that it replaces the one from enter. The caret is now
  // inside the formula, and Up must go into the formula above, not to the start of its line as
  // from the text.
  batchedUpdates.in(() =>
    editor.setSelection(undefined, { ...enter(["mathValue"]), lineIndex: 2 }),
  );
  await press(editor, "up");
  expect(stop(editor).route).toMatchObject({ lineIndex: 1, key: "mathValue" });
});

test("Up and Down lead out of a block that is all of the document", async () => {
  const editor = await mountLines([line(table("a", "b", "c", "d"))], { selected: enter(["0_0"]) });
  // Reduces a route to the cell's key, or to the index when the caret stands beside the table, so
  // 0 and 1 mean before and behind it.
  const keysOf = async (direction: MoveDirection) =>
    routesOf(await walk(editor, direction)).map(({ charIndex, key }) => key ?? charIndex);
  expect(await keysOf("down")).toEqual(["0_0", "1_0", 1]);
  // Begins behind the table, where the walk down ended, and therefore climbs through the right
  // column, while the way down went through the left one.
  expect(await keysOf("up")).toEqual([1, "1_1", "0_1", 0]);
  // The caret stands above the table, as what is typed there does, so Right leads to its first cell.
  const { top } = stop(editor);
  await press(editor, "right");
  expect(stop(editor).route.key).toBe("0_0");
  await press(editor, "left");
  await userEvent.keyboard("x");
  await expect.poll(() => stop(editor).route.charIndex).toBe(1);
  // The top was measured before anything was typed, so a letter that landed in a row below the
  // table would fail here.
  expect(Math.abs(stop(editor).top - top)).toBeLessThan(15);
});
