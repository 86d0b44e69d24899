/*
 * Runs copy, cut and paste in a mounted editor inside a real browser, both between editors and
 * with content as other programs leave it. A test mounts lines, sets a selection by route, then
 * either presses key chords or dispatches a scripted clipboard event whose DataTransfer it fills
 * or reads itself. The outcome is read back from the model as text, and from line styles, block
 * styles or ids where the text alone would not show the difference. The helpers that press, select
 * and paste wait for the editor's batched updates, so an assertion may follow them directly; work
 * that ends later, such as an upload, is polled for. One message-box mock is shared by the tests,
 * cleared before each, and the editor is unmounted after each.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { getController } from "../editor-input/editorContainerController.ts";
import { imageUploadSlot } from "../editor-input/images/imageUploadSlot.ts";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { LatexIoHandler } from "../latex-dialogs/LatexIoHandler.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { LineNumberingTracker } from "../model/numbering/LineNumberingTracker.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { setModelNeighbours } from "../model/records/modelNeighbours.ts";
import { textOnlyConverter } from "../model/records/textOnlyConverter.ts";
import type {
  Block,
  BlockStyle,
  CursorRoute,
  LineModel,
  LineStyle,
  TabularBlock,
} from "../model/records/types.ts";
import { listBullets } from "../model/styles/listBullets.ts";
import { uploadService } from "../services/uploadService.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import {
  composite,
  enter,
  line,
  mountLines,
  readText,
  typeWithoutPause,
  unmountEditor,
} from "./mountedEditor.tsx";

/**
 * Lives at module level so that mount can hand it to each editor and messages() can read what the
 * user was told without a reference to that editor.
 */
const onRequestMsgBox = vi.fn();
// The mock outlives a single test, so without this the calls of one test would be counted by
// messages() in the next.
beforeEach(() => onRequestMsgBox.mockClear());
// The editor is taken down first, while the spies of its test are still in place; only then do the
// spied functions get their real behaviour back.
afterEach(() => {
  unmountEditor();
  vi.restoreAllMocks();
});

/**
 * The test's own props are spread last, so they win over the shared message handler if they name
 * it too.
 */
const mount = (lines: readonly LineModel[], props?: MathEditorProps) =>
  mountLines(lines, { onRequestMsgBox, ...props });
const textOf = (editor: MathEditor) => readText(editor.getModel());
/**
 * Skips the first argument of each call and swaps the next two, so that an expectation reads with
 * the type in front: ["error", "Could not parse pasted data"].
 */
const messages = () => onRequestMsgBox.mock.calls.map(([, text, type]) => [type, text]);

/**
 * Keys use the notation of user-event: {Control>} holds a key down until {/Control} releases it.
 * The wait afterwards lets queued editor updates finish, so the model may be read as soon as this
 * resolves.
 */
async function press(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
}

async function select(editor: MathEditor, from: CursorRoute, to?: CursorRoute): Promise<void> {
  // With one route the first argument becomes undefined and only a caret is set at that route;
  // with two, the selection runs from the first to the second.
  batchedUpdates.in(() => editor.setSelection(to && from, to ?? from));
  await editor.rootBatchUpdater.waitFree();
}

/** An event of the browser with the content that another program has copied. */
async function paste(
  editor: MathEditor,
  content: Readonly<Record<string, string>>,
  files: readonly File[] = [],
): Promise<void> {
  // Scripts may create and fill a DataTransfer of their own, so the test decides exactly which
  // formats are offered and the system clipboard plays no part.
  const clipboardData = new DataTransfer();
  for (const [type, text] of Object.entries(content)) clipboardData.setData(type, text);
  for (const file of files) clipboardData.items.add(file);
  // It must be cancelable, or preventDefault would have no effect and the check of
  // defaultPrevented below would fail even for a paste that was handled.
  const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
  // If there is no hidden input, nothing is dispatched, the event stays unprevented and the next
  // line fails, so the optional call can't hide a paste that never happened.
  editor.getHiddenInput()?.dispatchEvent(event);
  expect(event.defaultPrevented).toBe(true);
  // Covers updates that are queued by now. Tests whose result arrives later, as with image files,
  // poll in addition.
  await editor.rootBatchUpdater.waitFree();
}

/**
 * Needs a selection beforehand. dispatchEvent runs the listeners synchronously, so the
 * DataTransfer is already filled when it is returned and no waiting is needed.
 */
function copy(editor: MathEditor): DataTransfer {
  const clipboardData = new DataTransfer();
  const event = new ClipboardEvent("copy", { clipboardData, bubbles: true, cancelable: true });
  editor.getHiddenInput()?.dispatchEvent(event);
  return clipboardData;
}

/**
 * The two values land under the element keys value and sub1, so formula("1", "2") reads back as
 * \inline-math{\frac{1}{2}}.
 */
const formula = (...[value, sub1]: [string, string]) =>
  composite("\\inline-math", { mathValue: composite("\\frac", { value, sub1 }) });
/**
 * Cells are keyed as row_column, both from zero, so "1_0" with "cc" is the first cell of the
 * second row.
 */
const table = () =>
  composite(
    "\\table",
    { "0_0": "aa", "0_1": "bb", "1_0": "cc", "1_1": "dd" },
    { row: 2, column: 2 },
  );
const at = (charIndex: number, lineIndex = 0) => ({ lineIndex, charIndex });
/**
 * The outer position is always 0, so the formula has to be the first block of its line. The
 * character index counts inside the formula, on its first line.
 */
const inFormula = (charIndex: number, lineIndex = 0) => ({
  ...at(0, lineIndex),
  key: "mathValue",
  selected: at(charIndex),
});

// The whole group runs twice with the same expectations, once for each answer of isPossibleLinux,
// so both ways of carrying the content must keep the same structure.
describe.each([
  ["with a format of our own", false],
  ["where only plain text gets through", true],
])("what was copied %s", (_name, isLinux) => {
  // Set again for each test, because the spies are restored after every one.
  beforeEach(() => {
    vi.spyOn(appEnvironment, "isPossibleLinux").mockReturnValue(isLinux);
  });

  // The source text holds "$$" and "$&", which String.replace treats as patterns in a replacement
  // string. They have to arrive unchanged, so they would expose pasted text that was used as such
  // a string.
  const fraction = "\\frac{1}{2}";
  // The routes are start and end of the copied range and then the place of the paste. For "two
  // lines" the range runs from before "!" to behind the "f" of "first", so "!\nf" is copied and
  // put behind "x". The formula sits at index 12 and "!" at 13, which makes 14 the end of the
  // first line.
  test.each<[string, CursorRoute, CursorRoute, CursorRoute, string]>([
    ["text with a formula", at(0), at(14), at(0), `a $$ b $& c \\inline-math{${fraction}}!x`],
    ["two lines", at(13), at(1, 1), at(1), "x!\nf"],
    ["cells into text", cell("0_0"), cell("0_1", 2), at(1), "x\n\\table{aa}{bb}"],
    ["mathematics into text", inSource(0), inSource(1), at(0), `\\math-container{${fraction}}x`],
  ])("%s goes into another document", async (_what, from, to, selected, expected) => {
    const source = await mount([
      line("a $$ b $& c ", formula("1", "2"), "!"),
      line("first"),
      line(table()),
    ]);
    await select(source, from, to);
    await press(source, "{Control>}c{/Control}");
    // The source editor is gone before the target exists, so the content can't be fetched from a
    // model that is still mounted.
    unmountEditor();
    const editor = await mount([line("x")], { selected });
    await press(editor, "{Control>}v{/Control}");
    expect(textOf(editor)).toBe(expected);
    // A single undo must take back the whole paste, however many lines or blocks it brought.
    await press(editor, "{Control>}z{/Control}");
    expect(textOf(editor)).toBe("x");
  });

  // Two cells pasted at 1_0 overwrite "cc" and "dd" instead of nesting a table there, while plain
  // text goes between the letters: "first" at index 1 of "dd" gives "dfirstd".
  test.each<[string, CursorRoute, CursorRoute, CursorRoute, string]>([
    ["cells", cell("0_0"), cell("0_1", 2), cell("1_0"), "\\table{aa}{bb}{aa}{bb}"],
    ["text", at(0, 1), at(5, 1), cell("1_1", 1), "\\table{aa}{bb}{cc}{dfirstd}"],
    ["text", at(0, 1), at(5, 1), inFormula(1, 1), "\\inline-math{yfirst}"],
  ])("%s goes into a cell or a formula", async (_what, from, to, selected, expected) => {
    const editor = await mount([
      line(composite("\\inline-math", { mathValue: "x" })),
      line("first"),
      line(table()),
      line(composite("\\inline-math", { mathValue: "y" })),
    ]);
    const target = selected.key === "mathValue" ? { ...selected, lineIndex: 3 } : selected;
    await select(editor, from, to);
    await press(editor, "{Control>}c{/Control}");
    await select(editor, target);
    await press(editor, "{Control>}v{/Control}");
    // None of these blocks holds a line break of its own, so the index of a line in the text
    // equals its index in the model.
    expect(textOf(editor).split("\n")[target.lineIndex]).toBe(expected);
  });
});

// The copied range is the first column, "aa" above "cc". Pasted at 0_1 of a matrix with one row,
// it replaces "y" and needs a second row, whose first cell stays empty: {x}{aa}{}{cc}.
test("copied cells of a table fill those of a matrix", async () => {
  const matrix = composite("\\matrix", { "0_0": "x", "0_1": "y" }, { row: 1, column: 2 });
  const editor = await mount([
    line(),
    line(composite("\\inline-math", { mathValue: matrix })),
    line(table()),
  ]);
  await select(editor, cell("0_0"), cell("1_0", 2));
  await press(editor, "{Control>}c{/Control}");
  await select(editor, inMatrix("0_1"));
  await press(editor, "{Control>}v{/Control}");
  expect(textOf(editor)).toContain("\\matrix{x}{aa}{}{cc}");
});

/**
 * Goes down two levels: into the formula at the start of the line, then into the cell of the
 * matrix that is the first block in it. As a const it may be used only in test bodies, which run
 * after the module has been evaluated.
 */
const inMatrix = (key: string, lineIndex = 1): CursorRoute => ({
  ...inFormula(0, lineIndex),
  selected: { ...at(0), key, selected: at(0) },
});

/**
 * Has to stay a function declaration. The tables of cases above call it while the module is still
 * being evaluated, and a const defined here would throw at that point.
 */
function cell(key: string, charIndex = 0): CursorRoute {
  return { ...at(0, 2), key, selected: at(charIndex) };
}

/**
 * Hoisted for the same reason as cell(). The 12 is the length of "a $$ b $& c ", so the route
 * enters the formula that follows this text; it fits that source document only.
 */
function inSource(charIndex: number): CursorRoute {
  return { ...at(12), key: "mathValue", selected: at(charIndex) };
}

test("word processors get formulas as LaTeX, and a copied table with its cells", async () => {
  const editor = await mount([line("a<b ", formula("1", "2")), line("c", table(), "d")]);
  // The handler is attached by hand after mounting and has to be there before the copy, whose HTML
  // is expected to contain the formula as LaTeX.
  Object.assign(editor.handlers, { latexIoHandler: new LatexIoHandler(editor) });
  await press(editor, "{Control>}a{/Control}");
  // Parsing the HTML again compares what a receiving program would see and not the exact markup.
  // It also tests the escaping: an unescaped "a<b " would open a tag and lose its text.
  const { body } = new DOMParser().parseFromString(copy(editor).getData("text/html"), "text/html");
  const paragraphs = [...body.querySelectorAll("p")].map(({ textContent }) => textContent);
  // A table can't stand inside a paragraph in HTML, so the line "c", table, "d" has to come out as
  // two paragraphs with the table between them.
  expect(paragraphs).toEqual(["a<b $\\frac{1}{2}$", "c", "d"]);
  const rows = [...body.querySelectorAll("tr")].map(({ cells }) =>
    [...cells].map(({ textContent }) => textContent),
  );
  expect(rows).toEqual([
    ["aa", "bb"],
    ["cc", "dd"],
  ]);
});

// Here the markup itself is compared, because a receiving program takes headings, links and
// colours from exactly these tags and attributes.
test("other programs get the format of words, headings, links and cells", async () => {
  const words = (text: string, style: BlockStyle) => modelFactory.createTextBlock(text, { style });
  const raised = { tsuperValue: modelFactory.createEditorWith("2") };
  // Both cells hold "a" and differ only in background. The expected HTML keeps the light yellow
  // and drops the dark blue one.
  const [light, dark] = ["#FFFF00", "#000080"].map((backgroundColor) => ({
    ...modelFactory.createEditorWith("a"),
    style: { backgroundColor },
  }));
  const table = { ...modelFactory.createComposite("\\table"), row: 1, column: 2 };
  // Besides the plain cases this has a section with indentIndex 1, still expected as h1, an
  // address with a quotation mark, and one with a javascript: scheme.
  const editor = await mount([
    { ...line("A < B"), style: { listType: "section", indentIndex: 1 } },
    line(
      { ...modelFactory.createComposite("\\checkbox"), checked: true } as Block,
      words("b", { isBold: true, textDecoration: "underline" }),
      { ...modelFactory.createComposite("\\super-script"), elements: raised },
    ),
    line(
      words("link", { hyperLink: "https://example.org/?a='b" }),
      words("none", { hyperLink: "javascript:alert(1)" }),
    ),
    line({ ...table, elements: { "0_0": light, "0_1": dark } } as Block),
  ]);
  Object.assign(editor.handlers, { latexIoHandler: new LatexIoHandler(editor) });
  await press(editor, "{Control>}a{/Control}");
  const { body } = new DOMParser().parseFromString(copy(editor).getData("text/html"), "text/html");
  // The apostrophe in the address appears as %27, and the words with the javascript: address come
  // out as bare text without a link. The first child of the body is a wrapper, so its inner markup
  // is the complete content.
  expect(body.firstElementChild?.innerHTML).toBe(
    "<h1>A &lt; B</h1><p>☑ <b><u>b</u></b><sup>2</sup></p>" +
      '<p><a href="https://example.org/?a=%27b">link</a>none</p><table><tbody><tr>' +
      '<td style="background-color:rgb(255,255,0)">a</td><td>a</td></tr></tbody></table>',
  );
});

// The same copy is pasted into two kinds of typed LaTeX. As a section title, the words stay words
// and only the fraction is a formula; between \[ and \] everything becomes one formula. The "%"
// must survive in both, though it starts a comment in LaTeX.
test.each([
  ["\\section{", "}", "a<b \\math-container{\\frac{1}{2}} 5%"],
  ["\\[", "\\]", "\\math-container{a<b \\frac{1}{2} 5%}"],
])("a copied formula is pasted as one into typed LaTeX: %s", async (start, end, text) => {
  const editor = await mount([line("a<b ", formula("1", "2"), " 5%")]);
  Object.assign(editor.handlers, { latexIoHandler: new LatexIoHandler(editor) });
  await press(editor, "{Control>}a{/Control}");
  // Taken while everything is still selected. The next key empties the document, after which there
  // would be nothing to copy.
  const clipboardData = copy(editor);
  await press(editor, "{Delete}");
  await typeWithoutPause([...start]);
  const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
  // Typed LaTeX is collected in the element with this class, so the paste goes there and not to
  // the hidden input. If it weren't open, nothing would be pasted and the expectation below would
  // fail.
  document.querySelector(".symbol-search")?.dispatchEvent(event);
  await typeWithoutPause([...end, "Enter"]);
  // The typed LaTeX is turned into blocks some time after Enter, hence the polling; trim ignores
  // empty lines around the result.
  await expect.poll(() => textOf(editor).trim()).toBe(text);
});

test("other programs get lists as such, and merged cells", async () => {
  // The given style comes last, so an item can replace the default "order", as "dot" does with
  // "unorder".
  const item = (text: string, style: LineStyle = {}): LineModel => ({
    ...line(text),
    style: { listType: "order", ...style },
  });
  const cells = modelFactory.createEditorWith("a");
  // A merged cell is stored in two parts: the visible one has the colSpan, and the one it covers
  // stays in the elements, marked hidden. In the HTML the hidden one must not become a td, or the
  // row would be a column too wide.
  const table: TabularBlock = {
    ...modelFactory.createComposite("\\table"),
    row: 1,
    column: 2,
    elements: { "0_0": { ...cells, colSpan: 2 }, "0_1": { ...cells, hidden: true } },
  };
  // Each item stands for one rule: a number set by hand, a further paragraph of the same item, a
  // deeper level, a return to the first level, and a change of list type.
  const editor = await mount([
    item("one", { listItemResetIndex: 3 }),
    item("more", { listTypeSkip: true }),
    item("in", { indentIndex: 1 }),
    item("two"),
    item("dot", { listType: "unorder" }),
    line("end"),
    line(table),
  ]);
  await press(editor, "{Control>}a{/Control}");
  const { body } = new DOMParser().parseFromString(copy(editor).getData("text/html"), "text/html");
  // listItemResetIndex counts from zero, so 3 becomes value="4". "more" skips the marker and
  // therefore stays inside the first li, the deeper item opens a list of its own, and "two" needs
  // no value because it simply follows.
  expect(body.firstElementChild?.innerHTML).toBe(
    '<ol type="1"><li value="4">one<p>more</p><ol type="a"><li>in</li></ol></li><li>two</li></ol>' +
      '<ul><li>dot</li></ul><p>end</p><table><tbody><tr><td colspan="2">a</td></tr></tbody></table>',
  );
});

// Pairs each format with the environment in which the editor writes it, since the format to read
// back depends on isPossibleLinux.
test.each([
  ["tolvane/json", false],
  ["text/html", true],
])(
  "other programs get plain text, copies pasted from %s ids of their own",
  async (type, isLinux) => {
    vi.spyOn(appEnvironment, "isPossibleLinux").mockReturnValue(isLinux);
    const editor = await mount([line("a ", formula("1", "2"), " b")]);
    await press(editor, "{Control>}a{/Control}");
    const copied = copy(editor);
    // The plain text for other programs writes the fraction as {1|2}, unlike readText in the other
    // tests, which gives each element its own braces.
    expect(copied.getData("text/plain")).toBe("a \\inline-math{\\frac{1|2}} b");
    const own = copied.getData(type);
    // Moves the caret to the end of the selection. Otherwise the paste would replace the original,
    // and there would be one formula instead of two.
    await press(editor, "{ArrowRight}");
    // The plain text is deliberately wrong: if it were used, the second formula would be absent.
    await paste(editor, { [type]: own, "text/plain": "not this" });
    const formulas = editor.getModel().lines[0]?.blocks.filter(({ type }) => type === "composite");
    expect(formulas).toHaveLength(2);
    // Two blocks of one document must not share an id, so a pasted copy has to get a new one.
    expect(formulas?.[0]?.id).not.toBe(formulas?.[1]?.id);
  },
);

describe("a pasted text", () => {
  // "1\r\n2\t$&\n" shows three rules at once: a Windows line end is one break, a single tab
  // becomes two spaces, and the break at the end leaves an empty line before the next one. In a
  // formula the sign ∑ becomes the block \sum.
  test.each<[string, CursorRoute, string, string]>([
    ["of several lines", at(1), "1\r\n2\t$&\n", "x1\n2  $&\n\n\\inline-math{y}"],
    [
      "goes into mathematics with its signs as blocks",
      inFormula(1, 1),
      "(∑$$)",
      "x\n\\inline-math{y(\\sum$$)}",
    ],
  ])("%s", async (_name, selected, text, expected) => {
    const editor = await mount([line("x"), line(composite("\\inline-math", { mathValue: "y" }))], {
      selected,
    });
    await paste(editor, { "text/plain": text });
    expect(textOf(editor)).toBe(expected);
  });

  // The caret is in the first cell of the second row, but the row above has its "=" in the second
  // column. The pasted "=c" begins with the same sign and so goes to 1_1, leaving 1_0 empty.
  test("that is a step of aligned equations goes under the sign above", async () => {
    const cells = { "0_0": "a", "0_1": "=b", "1_0": "", "1_1": "" };
    const align = composite("\\align", cells, { row: 2, column: 2 });
    const editor = await mount([line(align)], {
      selected: { ...at(0), key: "1_0", selected: at(0) },
    });
    await paste(editor, { "text/plain": "=c" });
    expect(textOf(editor)).toBe("\\align{a}{=b}{}{=c}");
  });

  // The content after the mark is broken in a different way each time: cut off, of the wrong type,
  // a composite that lacks its elements, and 100,000 open brackets that would exhaust a reader
  // calling itself for each level.
  test.each([
    ["no JSON", "{"],
    ["no lines", '{"lines":"x"}'],
    ["a block without elements", '{"lines":[{"blocks":[{"type":"composite","text":"\\\\frac"}]}]}'],
    ["a depth without end", `{"lines":${"[".repeat(100_000)}`],
  ])("with our mark and %s is refused", async (_name, json) => {
    // Keeps expected warnings out of the test output.
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const editor = await mount([line("x")]);
    await paste(editor, { "text/plain": `/*!)-*&~n/${json}` });
    // Exactly one message, and the document unchanged: once the mark is recognised, the rest must
    // not fall back to being pasted as ordinary text.
    expect(messages()).toEqual([["error", "Could not parse pasted data"]]);
    expect(textOf(editor)).toBe("x");
  });

  // The three events are dispatched in one go, without waiting between them, as happens with fast
  // typing. They must take effect in order: "abc", caret before "c", then "X" there. If the paste
  // ran before the arrow key, "abcX" would result.
  test("comes behind the keys that were pressed before", async () => {
    const editor = await mount([line("ab")], { selected: at(2) });
    const input = editor.getHiddenInput() as HTMLTextAreaElement;
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", "X");
    const options = { bubbles: true, cancelable: true };
    // A typed letter reaches the editor through the value of the hidden input followed by an input
    // event, so both steps are needed to imitate it.
    input.value = "c";
    input.dispatchEvent(new InputEvent("input", options));
    // 37 is the key code of the left arrow.
    input.dispatchEvent(new KeyboardEvent("keydown", { ...options, keyCode: 37 }));
    input.dispatchEvent(new ClipboardEvent("paste", { ...options, clipboardData }));
    await expect.poll(() => textOf(editor)).toBe("abXc");
  });
});

describe("cut", () => {
  // The first four characters, "one " with its space, are cut and put back at the end, which shows
  // that the cut filled the clipboard as well as removing the text.
  test("takes the text out in one step", async () => {
    const editor = await mount([line("one two")]);
    await select(editor, at(0), at(4));
    await press(editor, "{Control>}x{/Control}");
    expect(textOf(editor)).toBe("two");
    await press(editor, "{End}{Control>}v{/Control}");
    expect(textOf(editor)).toBe("twoone ");
  });

  // The whole content of a formula is cut and pasted as text. A sentence typed there by mistake
  // turns into words, whereas a function name or groups of letters stay mathematics. The emptied
  // formula leaves nothing behind, so the result begins with "!".
  test.each([
    ["x is a number", "x is a number"],
    ["sin x", "\\math-container{sin x}"],
    ["ab cd", "\\math-container{ab cd}"],
  ])("makes of %s, typed into a formula, what it is", async (content, expected) => {
    const editor = await mount([line(composite("\\inline-math", { mathValue: content }), "!")]);
    await select(editor, inFormula(0), inFormula(content.length));
    await press(editor, "{Control>}x{/Control}{ArrowRight}{End}{Control>}v{/Control}");
    expect(textOf(editor)).toBe(`!${expected}`);
  });

  // Forces the situation in which a cut is pressed while the selection it refers to is still
  // waiting to be processed. "ones" with its last letter selected has to be reached first, so that
  // exactly the "s" is cut.
  test("waits for the key that selects", async () => {
    const editor = await mount([line("one")], { selected: at(3) });
    const input = editor.getHiddenInput() as HTMLTextAreaElement;
    // Runs in the capture phase on document, thus before listeners on the elements below get the
    // "x" key. It types "s" and presses Shift with the left arrow at that moment.
    const selectLetterFirst = ({ key }: KeyboardEvent) => {
      // The arrow key dispatched below passes through this same listener, so without the check it
      // would call itself forever.
      if (key !== "x") return;
      const options = { bubbles: true, cancelable: true };
      input.value = "s";
      input.dispatchEvent(new InputEvent("input", options));
      const left = { ...options, key: "ArrowLeft", keyCode: 37, shiftKey: true };
      input.dispatchEvent(new KeyboardEvent("keydown", left));
    };
    document.addEventListener("keydown", selectLetterFirst, true);
    await press(editor, "{Control>}x{/Control}");
    document.removeEventListener("keydown", selectLetterFirst, true);
    await expect.poll(() => textOf(editor)).toBe("one");
    // Control stays down while "v" is pressed twice, so the letter that was cut appears two times:
    // "one" becomes "oness".
    await press(editor, "{Control>}vv{/Control}");
    expect(textOf(editor)).toBe("oness");
  });

  // Copying has to succeed before anything is deleted. The conversion to text is made to throw,
  // and the words must still be there afterwards.
  test("leaves the text when it can't be copied", async () => {
    const editor = await mount([line("one")]);
    await select(editor, at(0), at(3));
    vi.spyOn(textOnlyConverter, "toLatex").mockImplementation(() => {
      throw new Error("no text");
    });
    const failures: string[] = [];
    // An exception in an event listener doesn't reach the code that dispatched the event; the
    // browser reports it as an error event on window. It is recorded here and then stopped, so
    // that listeners behind this one don't take it for an unexpected failure.
    const keep = (event: ErrorEvent) => {
      failures.push(event.message);
      event.stopImmediatePropagation();
      event.preventDefault();
    };
    window.addEventListener("error", keep, true);
    await press(editor, "{Control>}x{/Control}");
    window.removeEventListener("error", keep, true);
    expect(failures).toEqual(["Uncaught Error: no text"]);
    expect(textOf(editor)).toBe("one");
  });

  // In this mode copying still works while cutting and pasting leave the text alone. The second
  // editor accepts input and shows that "one" did reach the clipboard.
  test("and paste do nothing where the text may only be selected", async () => {
    const editor = await mount([line("one")], { selectOnly: true });
    await select(editor, at(0), at(3));
    await press(editor, "{Control>}c{/Control}{Control>}x{/Control}{Control>}v{/Control}");
    expect(textOf(editor)).toBe("one");
    unmountEditor();
    const other = await mount([line()]);
    await press(other, "{Control>}v{/Control}");
    expect(textOf(other)).toBe("one");
  });
});

describe("an HTML table", () => {
  // Holds what the reader of tables has to cope with: widths with and without a unit, breaks and
  // paragraphs within cells, an empty cell, a second row that is too short, and an image whose
  // error handler would leave a trace on window.
  const html = `<meta charset="utf-8"><div><table>
    <colgroup><col width="100"><col width="200px"><col width="300"></colgroup>
    <tbody><tr><td>a<br>b</td><td><br></td><td><p>1</p><p>2</p></td></tr><tr><td>$&amp;</td></tr></tbody>
    </table></div><img src="x" onerror="window.isHurt = true">`;

  test("becomes a table of plain text", async () => {
    const editor = await mount([line("x")], { selected: at(1) });
    await paste(editor, { "text/html": html, "text/plain": "plain" });
    // The table goes to a line of its own behind "x". Line breaks inside a cell are kept, and the
    // short second row is filled up with empty cells to three columns.
    expect(textOf(editor)).toBe("x\n\\table{a\nb}{}{1\n2}{$&}{}{}");
    const block = editor.getModel().lines[1]?.blocks[0] as TabularBlock;
    // The widths 100, 200 and 300 keep their proportions but are scaled to a sum of 700: 100 * 700
    // / 600 is 116.7, rounded to 117.
    expect(block).toMatchObject({ row: 2, column: 3, columnWidths: [117, 233, 350] });
    // The property would exist if the markup had been parsed in a way that loads images and runs
    // their handlers.
    expect(window).not.toHaveProperty("isHurt");
  });

  // Tabs alone don't make a table. Short rows, a title above and an empty line between are
  // accepted and filled with empty cells, but numbered sentences and a program listing stay text,
  // with two spaces for each tab.
  test.each([
    ["uneven columns", "a\tb\tc\nd\te\nf\tg\th", "\\table{a}{b}{c}{d}{e}{}{f}{g}{h}"],
    [
      "a title and a gap",
      "Run 1\na\tb\tc\n\n1\t2\t3\n4\t5\t6",
      "\\table{Run 1}{}{}{a}{b}{c}{}{}{}{1}{2}{3}{4}{5}{6}",
    ],
    ["sentences around them", "To do:\n1.\ta\tb\n2.\tc\td", "To do:\n1.  a  b\n2.  c  d"],
    ["a program", "a:\tmov\tb\t; c\n\tret\nd:\tjmp\te", "a:  mov  b  ; c\n  ret\nd:  jmp  e"],
  ])(
    "is made of plain text with tabs, if each line is a row: %s",
    async (_what, plain, expected) => {
      const editor = await mount([line()]);
      await paste(editor, { "text/plain": plain });
      expect(textOf(editor)).toBe(expected);
    },
  );

  // Only "word" is selected, so the paragraph joins the "a " before it, its line break and
  // indentation reduced to one space. The content of the style element must not show up, and the
  // caption comes as the last element of the table.
  test("comes whole, in place of what was selected: text around it, headings, merged cells", async () => {
    const editor = await mount([line("a word")]);
    await select(editor, at(2), at(6));
    const content = `<style>p { }</style><p>before
      it</p><div><table><caption>Name</caption>
      <colgroup span="2" width="85"></colgroup><colgroup width="90"></colgroup>
      <thead><tr><th colspan="2" bgcolor="yellow">head</th><th>c</th></tr></thead>
      <tbody><tr><td rowspan="2"> <p> 1
        one </p> </td><td>2</td><td>3</td></tr><tr><td>4</td><td>5</td></tr></tbody>
      <tfoot><tr><td>sum</td></tr></tfoot></table></div><ul><li>one</li><li>two</li></ul>`;
    await paste(editor, { "text/html": content, "text/plain": "plain" });
    expect(textOf(editor)).toBe(
      "a before it\n\\table{head}{}{c}{1 one}{2}{3}{}{4}{5}{sum}{}{}{Name}\none\ntwo",
    );
    // The colgroup with span 2 gives two columns of 85, which with 90 make 260; scaled to 700 that
    // is 229, 229 and 242. Cells covered by a colspan or rowspan exist but are hidden, and the
    // colour name "yellow" is stored as a hex value.
    expect(editor.getModel().lines[1]?.blocks[0]).toMatchObject({
      columnWidths: [229, 229, 242],
      elements: {
        "0_0": { colSpan: 2, style: { backgroundColor: "#ffff00" } },
        "0_1": { hidden: true },
        "1_0": { rowSpan: 2 },
        "2_0": { hidden: true },
      },
    });
  });

  // Pasting starts at the caret's cell 0_1 and the target grows from 1 by 2 to 2 by 3. "b" is
  // overwritten, "a" stays, and cells that neither side provides are empty.
  test.each(["\\table", "\\latex-table"])("fills the cells of a %s", async (command) => {
    const target = composite(command, { "0_0": "a", "0_1": "b" }, { row: 1, column: 2 });
    const selected = { ...at(0), key: "0_1", selected: at(1) };
    const editor = await mount([line(target)], { selected });
    const content = "<table><tr><td>1</td><td>2</td></tr><tr><td>3</td></tr></table>";
    await paste(editor, { "text/html": content, "text/plain": "1\t2\n3" });
    expect(textOf(editor)).toBe(`${command}{a}{1}{2}{}{3}{}`);
  });

  // The same two values come once as HTML and once as text with a tab. Both add a column to the
  // matrix, and the line break at the end of the text adds no row.
  test.each([
    ["a spreadsheet", { "text/html": "<table><tr><td>1</td><td>x</td></tr></table>" }],
    ["a program without HTML", { "text/plain": "1\tx\n" }],
  ])("of %s fills the cells of a matrix", async (_source, content) => {
    const matrix = composite("\\matrix", { "0_0": "", "1_0": "b" }, { row: 2, column: 1 });
    const editor = await mount([line(composite("\\inline-math", { mathValue: matrix }))], {
      selected: inMatrix("0_0", 0),
    });
    await paste(editor, content);
    expect(textOf(editor)).toBe("\\inline-math{\\matrix{1}{x}{b}{}}");
  });

  // A single cell is treated as text: no table is made around it, its alignment isn't given to the
  // line, and the picture offered along with it is ignored.
  test("of one cell is its text, though the spreadsheet copies a picture along", async () => {
    const editor = await mount([line("x")], { selected: at(1) });
    const cell = "<table><tr><td align=right>12</td></tr></table>";
    const content = { "text/html": cell, "text/plain": "12" };
    await paste(editor, content, [new File(["x"], "image.png", { type: "image/png" })]);
    expect(textOf(editor)).toBe("x12");
    expect(editor.getModel().lines[0]?.style).toBeUndefined();
  });

  // Tables beyond a limit are shortened, not refused: 400 rows end at 301 and 60 columns at 50.
  // The td tags are left open on purpose, as HTML parsers close them at the next one.
  test.each([
    [400, 1, { row: 301, column: 1 }],
    [1, 60, { row: 1, column: 50 }],
  ])("of %d rows and %d columns is cut", async (rows, columns, expected) => {
    const row = `<tr>${"<td>".repeat(columns)}</tr>`;
    const editor = await mount([line()]);
    await paste(editor, { "text/html": `<table>${row.repeat(rows)}</table>` });
    expect(editor.getModel().lines[0]?.blocks[0]).toMatchObject(expected);
  });

  // Three situations where the HTML table can't be used: the caret is in a formula, the table has
  // no rows, or the field takes plain text only. The plain text offered beside it is then
  // inserted.
  test.each([
    ["in mathematics", inFormula(0), html, "\\inline-math{plain}"],
    ["without rows", at(0), "<table></table>", "plain\\inline-math{}"],
    ["in a plain field", at(0), html, "plain\\inline-math{}"],
  ])("%s leaves the place to the plain text", async (place, selected, content, expected) => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    // The name of the case also switches the mode of the editor, so renaming that case changes
    // what it tests.
    const plainTextOnly = place === "in a plain field";
    const editor = await mount([line(composite("\\inline-math"))], { selected, plainTextOnly });
    await paste(editor, { "text/html": content, "text/plain": "plain" });
    expect(textOf(editor)).toBe(expected);
  });
});

// sup and sub become blocks, nested ones included, and a vertical-align style counts like the tag.
// Inside a table cell the same holds, so {m\super-script{2}} is the content of a cell.
test.each([
  ["x<sup>2</sup> + 10<sup>5</sup>", "ax\\super-script{2} + 10\\super-script{5}"],
  ["<p>H<sub>2</sub>O</p><p>b</p>", "aH\\sub-script{2}O\nb"],
  ["e<sup>x<sup>2</sup>+1</sup>", "ae\\super-script{x\\super-script{2}+1}"],
  ['m<span style="vertical-align: super">3</span>', "am\\super-script{3}"],
  ["<table><tr><td>m<sup>2</sup></td><td>1</td></tr></table>", "a\n\\table{m\\super-script{2}}{1}"],
])("raised and lowered text stays so: %s", async (html, expected) => {
  const editor = await mount([line("a")], { selected: at(1) });
  await paste(editor, { "text/html": html, "text/plain": "plain" });
  expect(textOf(editor)).toBe(expected);
  // Raised and lowered text must be expressed by blocks alone, with no textDirection left on a
  // line.
  expect(editor.getModel().lines.some(({ style }) => style?.textDirection)).toBe(false);
});

describe("formulas of a web page", () => {
  const mathml = (content: string) => `<math><mrow>${content}</mrow></math>`;
  const square = "<msup><mi>c</mi><mn>2</mn></msup>";
  // The wrapper with \displaystyle is typical for formulas of web pages; the cases below expect it
  // to be taken off, leaving mc^{2}.
  const tex = "{\\displaystyle mc^{2}}";
  // Contains the formula twice, as MathML for display and as TeX in the annotation, and must yield
  // just one formula, with the wording of the annotation.
  const annotated = `<math><semantics><mrow><mi>m</mi>${square}</mrow>
    <annotation encoding="application/x-tex">${tex}</annotation></semantics></math>`;
  // The same formula as an image, whose alt text is the only readable source.
  const picture = `<img src="x.svg" aria-hidden="true" alt="${tex}">`;

  // The last column is the LaTeX that has to be handed to readFormula. The case from a word
  // processor has its formula inside a conditional comment, which an HTML parser treats as a
  // comment, with a local picture as the visible substitute; a brace opened and never closed
  // around an array becomes a cases environment.
  test.each([
    ["with their LaTeX", annotated, "mc^{2}"],
    ["with a picture for the eye", `<span>${annotated}${picture}</span>`, "mc^{2}"],
    ["with letters for the eye", `<i>${annotated}<i aria-hidden="true">mc2</i></i>`, "mc^{2}"],
    ["as a picture only", picture, "mc^{2}"],
    [
      "as MathML",
      mathml(`<mfrac><mn>1</mn><msqrt>${square}<mo>\u2212</mo><mi>a</mi></msqrt></mfrac>`),
      "\\frac{1}{\\sqrt{c^{2} - a}}",
    ],
    [
      "as MathML with limits and accents",
      mathml(`<munder><mo>∑</mo><mi>i</mi></munder><mover><mi>v</mi><mo>→</mo></mover>
        <mi>sin</mi><mo>&#x2061;</mo><mtext>if %</mtext>`),
      "∑_{i} \\vec{v} \\operatorname{sin} \\text{if \\%}",
    ],
    [
      "from a word processor",
      `<!--[if gte msEquation 12]><m:oMath><i><m:r>x=2</m:r></i><m:f><m:fPr><m:ctrlPr/></m:fPr>
        <m:num><m:r>12</m:r></m:num><m:den><m:sSup><m:e><m:r>r</m:r></m:e><m:sup><m:r>2</m:r></m:sup>
        </m:sSup></m:den></m:f><m:d><m:dPr><m:begChr m:val="{"/><m:endChr m:val=""/></m:dPr><m:e>
        <m:eqArr><m:e><m:r>a</m:r></m:e><m:e><m:r>b</m:r></m:e></m:eqArr></m:e></m:d></m:oMath>
        <![endif]--><![if !msEquation]><span style="position:relative"><![if !vml]><img src="file:///a.png"><![endif]></span><![endif]>`,
      "x = 2 \\frac{12}{r^{2}} \\begin{cases}a\\\\b\\end{cases}",
    ],
  ])("come as formulas: %s", async (_name, html, latex) => {
    const readFormula = vi.fn(() => [line("read")]);
    setModelNeighbours({ readFormula });
    const editor = await mount([line("a")], { selected: at(1) });
    // The last image has a file name as its alt text and must not be taken for a formula; neither
    // must the lowered 2 of the text around it.
    const page = `<p> is ${html} of H<sub>2</sub>O <img alt="IMG_1.jpg"></p>`;
    await paste(editor, { "text/html": page, "text/plain": "plain" });
    expect(textOf(editor)).toBe("ais \\inline-math{read} of H\\sub-script{2}O");
    // One call with one argument: a formula that the page shows in several forms must not be read
    // twice.
    expect(readFormula.mock.calls).toEqual([[latex]]);
  });

  // A picture with the same LaTeX as the formula just before it is its duplicate and is dropped,
  // while the later one with x^2 is a formula in its own right.
  test("beside each other are told from a formula with its picture", async () => {
    setModelNeighbours({ readFormula: (latex) => [line(latex)] });
    const editor = await mount([line()]);
    const html = `<p>${annotated}${picture} and <img alt="x^2"></p>`;
    await paste(editor, { "text/html": html, "text/plain": "plain" });
    expect(textOf(editor)).toBe("\\inline-math{mc^{2}} and \\inline-math{x^2}");
  });

  // Displayed formulas become a \math-container on their own line, recognised by the katex-display
  // class or by display="block".
  test("have a line of their own where the page gives them one, also in an item", async () => {
    setModelNeighbours({ readFormula: (latex) => [line(latex)] });
    const editor = await mount([line()]);
    const shown = `<span class="katex-display"><span>${annotated}</span></span>`;
    const html = `<ol><li><p>a</p>${shown}<p>b</p></li><li>c</li></ol>
      so <math display="block"><mi>x</mi></math>`;
    await paste(editor, { "text/html": html, "text/plain": "plain" });
    expect(textOf(editor)).toBe("a\n\\math-container{mc^{2}}\nb\nc\nso\n\\math-container{x}");
    const styles = editor.getModel().lines.map(({ style }) => style);
    const item = { listType: "order" };
    // Further lines of an item keep its list type but skip the marker, so the formula and "b"
    // still belong to the first item and "c" gets the next number.
    const below = { ...item, listTypeSkip: true };
    expect(styles).toEqual([item, below, below, item, undefined, undefined]);
  });
});

// The list with one item is joined to the text as "ab". In the longer list start="4" is stored as
// listItemResetIndex 3, because that counts from zero, and type="A" sets the marker at index 1 of
// the array, the level of the nested item.
test("a list from a web page keeps its markers, numbers and levels; one item is a piece of text", async () => {
  const editor = await mount([line("a")], { selected: at(1) });
  await paste(editor, { "text/html": "<ul><li>b</li></ul>", "text/plain": "b" });
  const html = `<p>c</p><ul><li><p>one</p>
    <ol start="4" type="A"><li>sub<sup>2</sup></li></ol></li> <li>two</li></ul><p>d</p>`;
  await paste(editor, { "text/html": html, "text/plain": "plain" });
  expect(textOf(editor)).toBe("abc\none\nsub\\super-script{2}\ntwo\nd");
  expect(editor.getModel().lines.map(({ style }) => style)).toEqual([
    undefined,
    { listType: "unorder" },
    { listType: ["1.", "A.", "i.", "A."], indentIndex: 1, listItemResetIndex: 3 },
    { listType: "unorder" },
    undefined,
  ]);
});

// The depth of nesting becomes the indentation: a line made by br keeps the level 1 of its
// paragraph, and the inner quotation has 2. List items within the quotation are expected at level
// 0.
test("a quotation from a web page stays indented, however many paragraphs it has", async () => {
  const editor = await mount([line()]);
  const html = `<p>a</p><blockquote><p>b <b>c</b><br>d</p> <blockquote>e</blockquote>
    <ul><li>f</li><li>g</li></ul></blockquote><p>h</p>`;
  await paste(editor, { "text/html": html, "text/plain": "plain" });
  expect(textOf(editor)).toBe("a\nb c\nd\ne\nf\ng\nh");
  const levels = editor.getModel().lines.map(({ style }) => style?.indentIndex ?? 0);
  expect(levels).toEqual([0, 1, 1, 2, 0, 0, 0]);
});

/**
 * Imitates how a word processor writes list items: ordinary paragraphs whose style names the
 * level, from 1, with the mark as literal text in a span labelled Ignore. That mark must be read
 * as numbering and not as part of the words.
 */
const officeItem = (mark: string, text: string, level = 1) =>
  `<p class=Item style='mso-list:l0 level${level} lfo1'><![if !supportLists]><span
  style='mso-list:Ignore'>${mark}<span>&nbsp; </span></span><![endif]>${text}</p>`;

// Cases are written in short form: "|" separates paragraphs and ">" marks the second level. An
// "i)" is ambiguous: at the start of a list it is the Roman one, but after "h)" it has to be the
// letter.
test.each([
  ["[5] a|[6] b", "[5] a|[6] b"],
  ["i) a|ii) b|(words)|iii) c", "i) a|ii) b|(words)|iii) c"],
  ["h) a|i) b", "h) a|i) b"],
  ["1. a|>a) b|2. c|>a) d", "1. a|>a) b|2. c|>a) d"],
  ["1. a|>1.1. b|>1.2. c|2. d", "1. a|>1.1. b|>1.2. c|2. d"],
  ["o a|o b", "• a|• b"],
])("items of a word processor keep their marks: %s", async (written, expected) => {
  const editor = await mount([line()]);
  const html = written.split("|").map((text) => {
    // Splits ">a) b" into ">", "a)" and "b". "(words)" has no space and doesn't match, so words
    // stays empty and it becomes an ordinary paragraph between the items.
    const [, deeper, mark = "", words = ""] = /^(>?)(\S+) (\w)$/.exec(text) ?? [];
    return words ? officeItem(mark, words, deeper ? 2 : 1) : `<p>${text}</p>`;
  });
  await paste(editor, { "text/html": html.join("\n"), "text/plain": "plain" });
  // The marks are computed in the same manner as numbers for display, because the model stores
  // styles, not numbers. The tracker carries its counters from line to line, so the lines have to
  // be passed once each and in order.
  const tracker = new LineNumberingTracker();
  const shown = editor.getModel().lines.map((item) => {
    const { indentCounters, indentIndex = 0 } = tracker.next(item);
    const { listType, listTypeSkip } = item.style ?? {};
    // A line that skips its marker shows none, so nothing is put before its text.
    const mark = listTypeSkip ? "" : listBullets.getItemText(listType, indentIndex, indentCounters);
    return `${">".repeat(indentIndex)}${mark && `${mark} `}${readText({ lines: [item] })}`;
  });
  expect(shown.join("|")).toBe(expected);
});

// In the font Symbol the letter "m" looks like μ, so the character has to be exchanged when the
// font is lost. The font may come from an inline style or from a class, and a family that merely
// contains the word, like Segoe UI Symbol, must not trigger this.
test.each([
  ["the signs of a font", `25 <span style="font-family:Symbol">m</span>m`, "25 μm"],
  [
    "such signs by a rule",
    "<style>.a { font-family: Symbol, serif }</style><i class=a>\uf044</i>T",
    "ΔT",
  ],
  ["no other font", `<b>5</b> <font face="Segoe UI Symbol">m</font>`, "5 m"],
  [
    "a line above",
    `[1<span style="text-decoration: overline">1</span>0]`,
    "[1\\inline-math{\\overline{\\text{1}}}0]",
  ],
  [
    "neither comments nor hidden words",
    `<b>5</b> V<span class=MsoCommentReference><a>[A1]</a></span><span style='display:none'>x</span>
    <div style='mso-element:comment-list'><p>[A1]Why?</p></div>`,
    "5 V",
  ],
  [
    "a formula that is hidden beside its picture",
    `a <span style="display: none"><math><mi>x</mi></math></span>`,
    "a \\inline-math{x}",
  ],
])("text from elsewhere brings %s", async (_name, html, expected) => {
  // Returns the LaTeX itself as text, so the formula found in the page can be seen in the result.
  setModelNeighbours({ readFormula: (latex) => [line(latex)] });
  const editor = await mount([line()]);
  await paste(editor, { "text/html": html, "text/plain": "plain" });
  expect(textOf(editor)).toBe(expected);
});

test("text from a word processor keeps its headings, lists and format", async () => {
  const editor = await mount([line()]);
  // The style sheet is wrapped in comment signs and has a font rule in front, yet .sure has to be
  // found and its weight of 700 understood as bold.
  const html = `<style><!-- /* Fonts */ @font-face {font-family:X;} .sure {font-weight:700} --></style>
    <h1>On <i>sums</i></h1><p align=center><span class=sure>bold</span> <u>text</u></p>
    ${officeItem("·", "one")}${officeItem("a.", "two", 2)}`;
  await paste(editor, { "text/html": html, "text/plain": "plain" });
  expect(textOf(editor)).toBe("On sums\nbold text\none\ntwo");
  const { lines } = editor.getModel();
  // The level of a list item counts from 1 in the source and from 0 in the model, so level 2
  // becomes indentIndex 1.
  expect(lines.map(({ style }) => style)).toEqual([
    { listType: "section" },
    { align: "center" },
    { listType: "unorder" },
    { listType: "order", indentIndex: 1 },
  ]);
  // The space between the two formatted words is a block of its own without a style, so neither
  // format spreads over it.
  expect(lines[1]?.blocks.map(({ style }) => style)).toEqual([
    { isBold: true },
    undefined,
    { textDecoration: "underline" },
  ]);
});

// Kept are the red from a rule and the yellow backgrounds, including that of mark. The colours of
// the heading, the running text and the link, and the pale blue of "d", which suits only a dark
// page, are dropped.
test("words keep colours that mean something, not those of a page", async () => {
  const editor = await mount([line()]);
  const html = `<style>.hot { color: red } a { color: #0563c1 }</style><h2 style="color:#2f5496">T</h2>
    <p style="color:#24292f">a <b class=hot>b</b> <span style="background:yellow">c</span>
    <span style="color:#9cdcfe">d</span> <a href="https://example.org">e</a> <mark>f</mark></p>`;
  await paste(editor, { "text/html": html, "text/plain": "plain" });
  // Collects just the blocks that have a style, paired with their text, so words without any
  // format don't appear in the expectation.
  const styles = editor
    .getModel()
    .lines.map(({ blocks }) => blocks.flatMap(({ style, text }) => (style ? [[text, style]] : [])));
  expect(styles).toEqual([
    [],
    [
      ["b", { isBold: true, color: "#ff0000" }],
      ["c", { bgColor: "#ffff00" }],
      ["e", { hyperLink: "https://example.org/" }],
      ["f", { bgColor: "#ffff00" }],
    ],
  ]);
});

// The space in the address is encoded as %20. A relative address means nothing outside its page
// and a javascript: address leads to no page, so those words stay as plain text.
test("linked words keep their addresses, where those lead somewhere", async () => {
  const editor = await mount([line()]);
  const html = `<p>See <a href="https://example.org/a b">the <b>first</b></a> page</p>
    <p><a href="/wiki/X">local</a> <a href="javascript:alert(1)">bad</a></p>`;
  await paste(editor, { "text/html": html, "text/plain": "plain" });
  const { lines } = editor.getModel();
  const links = lines.map(({ blocks }) =>
    blocks.map(({ text, style }) => [text, style?.hyperLink]),
  );
  const address = "https://example.org/a%20b";
  // The link covers several blocks, since "first" is bold, and each of them has to carry the
  // address itself.
  const linked = ["the", " ", "first"].map((text) => [text, address]);
  expect(links).toEqual([
    [["See ", undefined], ...linked, [" page", undefined]],
    [["local bad", undefined]],
  ]);
});

// %j prints the content as JSON in the test's name, where tabs and line breaks remain visible.
// Tabs that only indent lines become two spaces each and no table.
test.each([
  ["a\tb\n1\t2\n", "\\table{a}{b}{1}{2}"],
  ["if a:\n\tb", "if a:\n  b"],
  ["\ta\n\tb", "  a\n  b"],
])("text in columns is a table: %j", async (content, expected) => {
  const editor = await mount([line()]);
  await paste(editor, { "text/plain": content });
  expect(textOf(editor)).toBe(expected);
});

// Code can't hold blocks, so the structure is written with signs. One character follows ^
// directly, several are put in braces: 10^{-3_a}. The plain text "x2 + 10-3a" would have lost the
// exponents.
test("raised text is typed as x^2 in code", async () => {
  const code = composite("\\code-section", { rawCode: "" });
  const selected = { ...at(0), key: "rawCode", selected: at(0) };
  const editor = await mount([line(code)], { selected });
  const html = "x<sup>2</sup> + 10<sup>-3<sub>a</sub></sup>";
  await paste(editor, { "text/html": html, "text/plain": "x2 + 10-3a" });
  expect(textOf(editor)).toBe("\\code-section{x^2 + 10^{-3_a}}");
});

// Within mathematics the same tags become \power and \index, in contrast to the \super-script and
// \sub-script of running text.
test("raised and lowered text is a power or an index in a formula", async () => {
  const editor = await mount([line(composite("\\inline-math"))], { selected: inFormula(0) });
  await paste(editor, { "text/html": "x<sup>2</sup>+a<sub>1</sub>", "text/plain": "x2+a1" });
  expect(textOf(editor)).toBe("\\inline-math{x\\power{2}+a\\index{1}}");
});

// Code and a caption can't contain a table, so its rows become lines with the cells separated by
// spaces. A table cell can hold one and keeps it whole.
test.each([
  ["code", "\\code-section", "rawCode", "\\code-section{a \\inline-math{x}\naa bb\ncc dd}"],
  ["a caption", "\\latex-table", "caption", "{a \\inline-math{x}\naa bb\ncc dd}"],
  ["a cell", "\\table", "0_0", "\\table{a \\inline-math{x}\n\\table{aa}{bb}{cc}{dd}}{}"],
])("text with a formula and a table is pasted into %s", async (_name, command, key, expected) => {
  const formula = composite("\\inline-math", { mathValue: "x" });
  const target = composite(command, { [key]: "" });
  const editor = await mount([line("a ", formula), line(table()), line(target)]);
  await select(editor, at(0), at(1, 1));
  await press(editor, "{Control>}c{/Control}");
  await select(editor, { ...at(0, 2), key, selected: at(0) });
  await press(editor, "{Control>}v{/Control}");
  // Looks only at the target's line, because the source lines above contain the same words.
  expect(readText({ lines: editor.getModel().lines.slice(2) })).toContain(expected);
  // The user is told only when something had to be simplified, so the ordinary table cell causes
  // no message.
  expect(messages()).toHaveLength(command === "\\table" ? 0 : 1);
});

// The table nested in the first cell is flattened to lines of text, while "x" in the second passes
// unchanged. One message is enough for the whole paste.
test("cells that are pasted over those of a LaTeX table keep what these can hold", async () => {
  const cells = { row: 1, column: 2 };
  const source = composite("\\table", { "0_0": table(), "0_1": "x" }, cells);
  const target = composite("\\latex-table", { "0_0": "", "0_1": "" }, cells);
  const editor = await mount([line(source), line(target)]);
  const inCell = (lineIndex: number, key: string) => ({
    ...at(0, lineIndex),
    key,
    selected: at(0),
  });
  await select(editor, inCell(0, "0_0"), inCell(0, "0_1"));
  await press(editor, "{Control>}c{/Control}");
  await select(editor, inCell(1, "0_0"));
  await press(editor, "{Control>}v{/Control}");
  expect(textOf(editor)).toContain("\\latex-table{aa bb\ncc dd}{x}");
  expect(messages()).toHaveLength(1);
});

// Here the block itself is selected, not a place beside it. Typing a tab must not change anything,
// while pasted lines are put between the block and the "x" below instead of replacing the block.
test.each([
  ["a picture", "\\image-container"],
  ["a drawing", "\\diagram"],
])("text that is pasted on %s goes below it, a tab nowhere", async (_name, command) => {
  const selected = { ...at(0), controlled: true };
  const editor = await mount([line(composite(command)), line("x")], { selected });
  await press(editor, "{Tab}");
  await paste(editor, { "text/plain": "a\nb" });
  expect(textOf(editor)).toBe(`${command}\na\nb\nx`);
});

// A picture can't stand in a formula. Instead of being lost it gets a new line below, the line
// with the formula isn't split, and a message tells where it went.
test("a copied picture goes below the formula that it is pasted into", async () => {
  const image = composite("\\image-container", { caption: "c" });
  const editor = await mount([
    line(image),
    line(composite("\\inline-math", { mathValue: "x" }), "y"),
  ]);
  await select(editor, at(0), at(1));
  await press(editor, "{Control>}c{/Control}");
  await select(editor, inFormula(1, 1));
  await press(editor, "{Control>}v{/Control}");
  expect(textOf(editor)).toBe("\\image-container{c}\n\\inline-math{x}y\n\\image-container{c}");
  expect(messages()).toEqual([["info", "This can't stand here. It was put below."]]);
});

// The range ends at the very start of the line "Beta", so it includes the break behind "aa" but
// nothing of the next heading. "Alpha" stays a heading on a line of its own, but in the middle of
// "bb" it becomes ordinary words: "bAlpha".
test.each([
  ["an empty line", at(0, 2), "# Beta\nbb\n# Alpha\naa\n"],
  ["the middle of a line", at(1, 1), "# Beta\nbAlpha\naa\nb\n"],
  ["where it was", at(0), "# Alpha\naa\n# Beta\nbb\n"],
])("a chapter that is moved to %s brings no other heading", async (_place, target, expected) => {
  const heading = (text: string) => ({ ...line(text), style: { listType: "section" as const } });
  const editor = await mount([heading("Alpha"), line("aa"), heading("Beta"), line("bb"), line()]);
  await select(editor, at(0), at(0, 2));
  await press(editor, "{Control>}x{/Control}");
  await select(editor, target);
  await press(editor, "{Control>}v{/Control}");
  // Puts "# " before each line that has a list type, so that text and heading style are compared
  // in a single string.
  const marks = editor.getModel().lines.map(({ style }) => (style?.listType ? "# " : ""));
  const lines = textOf(editor).split("\n");
  expect(lines.map((text, index) => marks[index] + text).join("\n")).toBe(expected);
});

// The caret is put behind "So", before the \qed block, and the copied heading must still start on
// a line after the whole proof. The result has to be the same whether or not Enter was pressed
// first.
test.each(["", "{Enter}"])(
  "a chapter that comes behind a proof is no part of it%s",
  async (keys) => {
    const heading = { ...line("Head"), style: { listType: "section" as const } };
    const editor = await mount([heading, line("One"), line("So", composite("\\qed"))]);
    await select(editor, at(0), at(3, 1));
    await press(editor, "{Control>}c{/Control}");
    await select(editor, at(2, 2));
    await press(editor, `${keys}{Control>}v{/Control}`);
    expect(textOf(editor)).toBe("Head\nOne\nSo\\qed\nHead\nOne");
    expect(editor.getModel().lines[3]?.style).toEqual(heading.style);
  },
);

// The copied range contains the break behind "One", so at the start of the last line it goes in as
// two complete lines, and "So" with its \qed remains the end of the proof.
test("a chapter that comes before the last line of a proof stays there", async () => {
  const heading = { ...line("Head"), style: { listType: "section" as const } };
  const editor = await mount([heading, line("One"), line("So", composite("\\qed"))]);
  await select(editor, at(0), at(0, 2));
  await press(editor, "{Control>}c{/Control}");
  await select(editor, at(0, 2));
  await press(editor, "{Control>}v{/Control}");
  expect(textOf(editor)).toBe("Head\nOne\nHead\nOne\nSo\\qed");
});

// At either edge of the other theorem the pasted one is placed before or after it. In the middle
// only its text is inserted, "O" + "Two" + "ne", since it isn't nested. The break at the end is
// the line that was emptied by the cut.
test.each([
  ["start", 0, "\\theorem{Two}\n\\theorem{One}\n"],
  ["end", 3, "\\theorem{One}\n\\theorem{Two}\n"],
  ["middle", 1, "\\theorem{OTwone}\n"],
])("a theorem that is pasted at the %s of another", async (_place, charIndex, expected) => {
  const theorem = (text: string) => line(composite("\\theorem", { theorem: text }));
  const editor = await mount([theorem("One"), theorem("Two")]);
  await select(editor, at(0, 1), at(1, 1));
  await press(editor, "{Control>}x{/Control}");
  await select(editor, enter(["theorem"], charIndex));
  await press(editor, "{Control>}v{/Control}");
  expect(textOf(editor)).toBe(expected);
});

// The range runs from the end of "One" to the start of the heading and so consists of a break,
// "Two" and another break. It touches the heading's line without containing any of it, so the last
// pasted line mustn't take over its style.
test("words up to a heading bring none to the end of another line", async () => {
  const heading = { ...line("Head"), style: { listType: "section" as const } };
  const editor = await mount([line("One"), line("Two"), heading, line("Three")]);
  await select(editor, at(3), at(0, 2));
  await press(editor, "{Control>}c{/Control}");
  await select(editor, at(5, 3));
  await press(editor, "{Control>}v{/Control}");
  expect(textOf(editor)).toBe("One\nTwo\nHead\nThree\nTwo\n");
  expect(editor.getModel().lines.filter(({ style }) => style?.listType)).toEqual([heading]);
});

// References point to a line by its id, so at any time exactly one line may have it: the original
// as long as it exists, or the pasted one after a cut.
test("a heading keeps its references when it is moved or pasted over itself, and a copy gets none", async () => {
  const heading = { ...line("Head"), id: "n0.5", style: { listType: "section" as const } };
  const editor = await mount([heading, line()]);
  // Returns the index of each line with this id. A duplicate would show as a second number, a lost
  // id as an empty list.
  const find = () =>
    editor.getModel().lines.flatMap(({ id }, index) => (id === "n0.5" ? index : []));
  await select(editor, at(0), at(4));
  await press(editor, "{Control>}c{/Control}{Control>}v{/Control}");
  expect(find()).toEqual([0]);
  await select(editor, at(0, 1));
  await press(editor, "{Control>}v{/Control}");
  expect(find()).toEqual([0]);
  // Removes the pasted copy again, so that the cut that follows starts from the single original
  // heading.
  await press(editor, "{Control>}z{/Control}");
  await select(editor, at(0), at(4));
  await press(editor, "{Control>}x{/Control}");
  await select(editor, at(0, 1));
  await press(editor, "{Control>}v{/Control}");
  expect(textOf(editor)).toBe("\nHead");
  expect(find()).toEqual([1]);
  // Among words it is no heading, and the emptied one may get another title.
  await press(editor, "{Control>}z{/Control}x{Control>}v{/Control}");
  expect(textOf(editor)).toBe("\nxHead");
  expect(find()).toEqual([0]);
});

// A label may exist only once. With the original still there the two pasted blocks come without
// theirs, and after a cut they bring "t" and "e" along.
test.each([
  ["copied", "c", [undefined, undefined, "t", "e"]],
  ["cut", "x", ["t", "e"]],
])("labels stay with the original, or go along when that is %s", async (_how, key, expected) => {
  const theorem = { ...composite("\\theorem", { theorem: "a" }), label: "t" };
  const tagInfo = { type: "auto", tagId: "tid0.1", label: "e" };
  const cell = { ...modelFactory.createEditorWith("b"), tagInfo };
  const gather = composite("\\gather", {}, { row: 1, column: 1 });
  // An equation has its label in the tag of its cell, whereas the theorem has it on the block
  // itself; both places have to be handled.
  const equation = { ...gather, elements: { "0_0": cell } } as TabularBlock;
  const editor = await mount([line(), line(theorem), line(equation), line()]);
  await select(editor, at(0, 1), at(0, 3));
  await press(editor, `{Control>}${key}{/Control}`);
  await select(editor, at(0));
  await press(editor, "{Control>}v{/Control}");
  const labels = editor.getModel().lines.flatMap(({ blocks }) =>
    blocks.flatMap((block) => {
      if (block.type !== "composite") return [];
      // Takes the tag of the first cell if there is one, otherwise the label of the block, so both
      // kinds end up in one list in the order of the document.
      const tag = block.elements["0_0"]?.tagInfo;
      return [tag ? tag.label : block.label];
    }),
  );
  expect(labels).toEqual(expected);
});

// A quoted cell follows the rule of spreadsheets: quotation marks around it may enclose a line
// break, and a doubled one inside stands for a single one. Tabs that merely indent lines or align
// remarks become two spaces each.
test.each([
  [
    "lines that lack the last columns",
    "a\tb\tc\n1\t2\n3\t4\t5\n",
    "\\table{a}{b}{c}{1}{2}{}{3}{4}{5}",
  ],
  ["a cell of several lines", 'a\t"b\n""c"""\nd\te', '\\table{a}{b\n"c"}{d}{e}'],
  ["numbers of items below their title", "List\n1.\ta\n2.\tb", "List\n1.  a\n2.  b"],
  ["indented lines", "a:\n\t\tb\n\t\tc", "a:\n    b\n    c"],
  ["aligned remarks", "a;\t\t// b\nc;\t\t// d\ne;", "a;    // b\nc;    // d\ne;"],
])("text with tabs is a table where it has columns: %s", async (_name, plain, expected) => {
  const editor = await mount([line()]);
  await paste(editor, { "text/plain": plain });
  expect(textOf(editor)).toBe(expected);
});

// A heading pasted into a table cell adds only its words, and the shortcut pressed afterwards must
// not make a heading there either.
test("a heading is one in the document only", async () => {
  const heading = { ...line("Title"), style: { listType: "section" as const } };
  const editor = await mount([heading, line(table())]);
  await select(editor, at(0), at(5));
  await press(editor, "{Control>}c{/Control}");
  await select(editor, { ...at(0, 1), key: "0_0", selected: at(2) });
  await press(editor, "{Control>}v{/Control}{Control>}{Alt>}1{/Alt}{/Control}");
  const tableBlock = editor.getModel().lines[1]?.blocks[0] as TabularBlock | undefined;
  const cell = tableBlock?.elements["0_0"];
  // anything() matches whatever is neither null nor undefined, so the line passes if style is
  // absent or undefined, and fails with any style object.
  expect(cell?.lines).toEqual([expect.not.objectContaining({ style: expect.anything() })]);
  expect(readText(cell)).toBe("aaTitle");
});

describe("pictures in HTML", () => {
  // The image is contained in the address itself, so no request to a server is needed to read it.
  const src = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"/>')}`;
  // The same picture occurs twice on purpose: alone in its paragraph it becomes a container,
  // between words an inline image.
  const html = `<p>one</p><p><img src="${src}"></p><p>two <img src="${src}" width="20"> three</p>`;
  const leftOut = "1 picture was left out. Copy it by itself to paste it.";

  test("come with the text, and the host keeps them", async () => {
    // The service is replaced, so its answer, the link that both pictures should end up with, is
    // known in advance.
    const link = "data-resources/a";
    const store = vi.spyOn(uploadService, "requestFileUploadFromService").mockResolvedValue(link);
    const editor = await mount([line()]);
    await paste(editor, { "text/html": html, "text/plain": "one two three" });
    expect(textOf(editor)).toBe("one\n\\image-container\ntwo \\inline-image three");
    const pictures = () => [1, 2].map((index) => editor.getModel().lines[index]?.blocks[index - 1]);
    // The address of the stored file replaces the first one only after the upload has answered, so
    // this has to be polled.
    await expect.poll(pictures).toMatchObject([{ url: link }, { url: link }]);
    expect(pictures()[1]).toMatchObject({ imageSize: { width: 20 } });
    // Two blocks with identical content share a single upload.
    expect(store).toHaveBeenCalledOnce();
    // Setting the stored address later must not add an undo step: one undo removes text and
    // pictures together.
    await press(editor, "{Control>}z{/Control}");
    expect(textOf(editor)).toBe("");
  });

  // Either the address belongs to another page or the place can't hold a picture. The word "y" is
  // pasted nevertheless, and the message gives the number of pictures left out.
  test.each([
    ["from another page", '<img src="https://example.org/a.png">', at(1)],
    ["in a caption", `<img src="${src}">`, { ...at(0, 1), key: "caption", selected: at(1) }],
  ])("%s are left out, and the user is told", async (_name, image, selected) => {
    const picture = composite("\\image-container", { caption: "x" });
    const editor = await mount([line("x"), line(picture)], { selected });
    await paste(editor, { "text/html": `<p>y${image}</p>`, "text/plain": "y" });
    expect(textOf(editor)).toMatch(/xy/);
    expect(messages()).toEqual([["info", leftOut]]);
  });
});

// The keys are sent in one call without pauses, where quick changes might be merged into one undo
// step. The states to go back through are "bac", "ba", "b" and "ab".
test("cutting, pasting and typing are undone one by one, however quick they were", async () => {
  const editor = await mount([line("ab")]);
  await select(editor, at(0), at(1));
  await press(editor, "{Control>}x{/Control}{End}{Control>}v{/Control}c");
  expect(textOf(editor)).toBe("bac");
  for (const expected of ["ba", "b", "ab"]) {
    await press(editor, "{Control>}z{/Control}");
    expect(textOf(editor)).toBe(expected);
  }
});

test("an image that finds no place is reported, and no other image gets it", async () => {
  const editor = await mount([line(composite("\\inline-math", { mathValue: "x" }))], {
    selected: enter(["mathValue"]),
    oneMode: "math-mode",
  });
  // The file has no type, and its extension is in capitals; it still has to be treated as an
  // image, and its name in the plain text must not be inserted instead.
  await paste(editor, { "text/plain": "name" }, [new File(["x"], "photo.PNG")]);
  await expect.poll(messages).toEqual([["info", "This can't be inserted here."]]);
  // A file left waiting in the slot would be taken by the next image to be created, so it has to
  // be cleared when the insertion fails.
  expect(imageUploadSlot.requestFileUpload).toBeUndefined();
  expect(textOf(editor)).toBe("\\inline-math{x}");
});

// The slot holds one file at a time. The next image may therefore be inserted only after the
// previous one has taken its file out, even if that takes a while.
test("each of several images takes its own file, however late it mounts", async () => {
  const editor = await mount([line()]);
  const controller = getController(editor);
  const isFree: boolean[] = [];
  let waiting: File | undefined;
  // Plays an image that needs 300 ms to mount: it notes whether the preceding file was already
  // gone, keeps its own for that time, empties the slot and inserts the file's name as visible
  // text.
  vi.spyOn(controller, "insertImageContainer").mockImplementation((cm) => {
    isFree.push(waiting === undefined);
    waiting = imageUploadSlot.requestFileUpload;
    const text = waiting?.name ?? "";
    setTimeout(() => {
      waiting = imageUploadSlot.requestFileUpload = undefined;
    }, 300);
    return controller.insertText(text, cm);
  });
  const files = ["a.png", "b.txt", "c.svg", "d"].map((name) => new File(["x"], name));
  // Three of the five count as images: two by their extension and "e", which has none, by its
  // type. "b.txt" and "d" are skipped.
  await paste(editor, {}, [...files, new File(["x"], "e", { type: "image/webp" })]);
  await expect.poll(() => textOf(editor)).toBe("a.pngc.svge");
  expect(isFree).toEqual([true, true, true]);
});

// On this device copying goes through the asynchronous clipboard functions, so the results are
// polled for after the keys.
test("an iPad's keys paste what they copied with its structure, and what other programs copied since", async () => {
  let system = "";
  // The variable takes the place of the system clipboard and changes the line ends to Windows
  // ones, so what is read differs from what was written. The editor has to recognise its own copy
  // in spite of that.
  vi.spyOn(navigator.clipboard, "writeText").mockImplementation(async (text) => {
    system = text.replaceAll("\n", "\r\n");
  });
  vi.spyOn(navigator.clipboard, "readText").mockImplementation(async () => system);
  // Offers plain text only, so the structure of the formula can't come from the clipboard and must
  // have been remembered by the editor.
  vi.spyOn(navigator.clipboard, "read").mockImplementation(async () => [
    new ClipboardItem({ "text/plain": system }),
  ]);
  const editor = await mount([line(formula("1", "2")), line("x")]);
  vi.spyOn(appEnvironment, "isIpadOs").mockReturnValue(true);
  await select(editor, at(0), at(1, 1));
  await press(editor, "{Meta>}x{/Meta}");
  await expect.poll(() => textOf(editor)).toBe("");
  expect(system).toBe("\\inline-math{\\frac{1|2}}\r\nx");
  await press(editor, "{Meta>}v{/Meta}");
  await expect.poll(() => textOf(editor)).toBe("\\inline-math{\\frac{1}{2}}\nx");
  // Now the clipboard has text from elsewhere. The remembered copy no longer matches and must not
  // be used, so " y" is added behind the "x".
  system = " y";
  await press(editor, "{Meta>}v{/Meta}");
  await expect.poll(() => textOf(editor)).toBe("\\inline-math{\\frac{1}{2}}\nx y");
});
