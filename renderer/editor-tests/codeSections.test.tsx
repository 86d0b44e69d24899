/*
 * Mounts an editor in a real browser page with a code section between two lines of text, drives it
 * with keys and clicks, and compares the code, the colours and the caret's effect with what is
 * expected. The helpers chain up: createSection builds the model, mount shows it and waits until
 * it is quiet, press sends keys and waits for the editor's batched updates. After that the tests
 * read the code back from the model and the colours from the page. Reading before press has
 * resolved could still find the old state.
 */
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { CodeSectionBlock } from "../conversion/codeLanguages.ts";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { CustomLanguageProvider } from "../model/records/codeLanguageRecords.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { composite, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

// The selectors search the whole document, so an editor left behind would be counted in the next
// test.
afterEach(unmountEditor);

/**
 * Each "\n" starts a new line of code, so "a\n\nb" gives three lines with an empty one in the
 * middle. The elements come after the given fields, so a field can add a language but can't
 * replace the code.
 */
const createSection = (code: string, fields: Partial<CodeSectionBlock> = {}): CodeSectionBlock => {
  const lines = code.split("\n").map((text) => modelFactory.createPureTextLine(text));
  const elements = { rawCode: modelFactory.createEditorWith(lines) };
  return { ...composite("\\code-section"), ...fields, elements };
};

/** Between two lines of text, with the caret in the section's first line. */
async function mount(section: CodeSectionBlock, charIndex = 0, props?: MathEditorProps) {
  const caret = { key: "rawCode", selected: { lineIndex: 0, charIndex } };
  const editor = await mountLines([line("before"), line(section), line("behind")], {
    style: { width: 640, margin: 90 },
    selected: { lineIndex: 1, charIndex: 0, ...caret },
    ...props,
  });
  await vi.waitFor(
    () => expect(document.querySelector(".code-section-notification")).toBeNull(),
    9000,
  );
  return editor;
}

const sectionOf = (editor: MathEditor) => editor.getModel().lines[1]?.blocks[0] as CodeSectionBlock;
const codeOf = (editor: MathEditor) => readText(sectionOf(editor).elements.rawCode);

async function press(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
}

/** What is shown in the colour of the token. */
const shown = (token: string) =>
  [...document.querySelectorAll(`.code-section-line .${token}`)].map((block) => block.textContent);

test("code is typed as in a text editor and coloured as it is typed", async () => {
  const editor = await mount(createSection("let a;\nx('é😀')"), 6);
  // "{{" types a single brace, so "{{{Enter}" is a brace and then Enter. The last typed line has
  // no Tab in its keys, yet two spaces are expected before it: Enter carries the indentation on.
  await press(editor, "{Enter}if (a) {{{Enter}{Tab}b_1 = $x$ -> '_';{Enter}\\c^2");
  expect(codeOf(editor)).toBe("let a;\nif (a) {\n  b_1 = $x$ -> '_';\n  \\c^2\nx('é😀')");
  expect(shown("keyword")).toEqual(["let", "if"]);
  expect(shown("string")).toEqual(["'_'", "'é😀'"]);

  // From the fourth line, two steps up select three lines, and Tab moves each of them by two
  // spaces. The first and the last line stay.
  await press(editor, "{Shift>}{ArrowUp}{ArrowUp}{/Shift}{Tab}");
  expect(codeOf(editor)).toBe("let a;\n  if (a) {\n    b_1 = $x$ -> '_';\n    \\c^2\nx('é😀')");
  // Two steps left from the end pass the bracket and the quote. The emoji before the caret is two
  // UTF-16 units, and one Backspace has to remove both.
  await press(
    editor,
    "{Shift>}{Tab}{/Shift}{End}{ArrowDown}{ArrowDown}{ArrowDown}{End}{ArrowLeft}{ArrowLeft}{Backspace}",
  );
  expect(codeOf(editor)).toBe("let a;\nif (a) {\n  b_1 = $x$ -> '_';\n  \\c^2\nx('é')");
});

test("the caret goes into code, through it and out again", async () => {
  const editor = await mount(createSection("a = 1\n\nb"), 5);
  await press(editor, "{ArrowDown}x{ArrowDown}{End}y{ArrowDown}{Home}z");
  expect(readText(editor.getModel())).toBe("before\n\\code-section{a = 1\nx\nby}\nzbehind");
  // Three steps up lead from the last line of code over "x" and "a = 1" to "before", so the 2
  // lands outside the section.
  await press(editor, "{ArrowUp}1{ArrowUp}{ArrowUp}{ArrowUp}{End}2");
  expect(readText(editor.getModel())).toBe("before2\n\\code-section{a = 1\nx\n1by}\nzbehind");
});

test("Ctrl+A selects the code around the caret, and then everything", async () => {
  const editor = await mount(createSection("a = 1\nb"), 1);
  const all = "{Control>}a{/Control}";
  await press(editor, `${all}c`);
  expect(readText(editor.getModel())).toBe("before\n\\code-section{c}\nbehind");
  await press(editor, `${all}${all}c`);
  expect(readText(editor.getModel())).toBe("c");
});

test("a typed letter draws its own line of code only", async () => {
  const code = Array.from({ length: 200 }, (_, index) => `const a${index} = "text";`).join("\n");
  const editor = await mount(createSection(code), 5);
  const changed = new Set<Element | null>();
  const observer = new MutationObserver((records) => {
    // A text node has no closest method, so its parent element is noted instead.
    for (const { target } of records)
      changed.add((target as Element).closest?.("line") ?? target.parentElement);
  });
  const area = document.querySelector(".code-section-edit-area") as Element;
  observer.observe(area, { subtree: true, childList: true, characterData: true, attributes: true });
  // The x turns "const" into "constx", so the first word changes its colour as well as its text.
  await press(editor, "x");
  observer.disconnect();
  // A change outside the first line, or in a node since removed, puts another value in this set
  // and fails the comparison.
  const lines = new Set([...changed].map((element) => element?.closest("line")));
  expect([...lines]).toEqual([area.querySelector("line")]);
});

test("the mark of an item stands beside the first line of its code", async () => {
  const item = { ...line(createSection("a\nb\nc")), style: { listType: "unorder" } } as const;
  await mountLines([item]);
  const middle = (selector: string) => {
    const box = document.querySelector(selector)?.getBoundingClientRect() as DOMRect;
    return box.y + box.height / 2;
  };
  // A mark centred on all three lines would stand about one line of code too low, well over 6
  // pixels.
  expect(Math.abs(middle("line.root > prefix") - middle(".code-section-line"))).toBeLessThan(6);
});

test("code is copied and pasted as plain text", async () => {
  const editor = await mount(createSection("if (a)\n  b;"));
  await press(editor, "{Shift>}{ArrowDown}{End}{/Shift}");
  await press(editor, "{Control>}c{/Control}");
  // A textarea takes only plain text, so its value shows the text form of what was copied.
  const elsewhere = document.body.appendChild(document.createElement("textarea"));
  elsewhere.focus();
  await userEvent.keyboard("{Control>}v{/Control}");
  expect(elsewhere.value).toBe("if (a)\n  b;");
  elsewhere.remove();
  editor.requestFocusWithoutScroll();
  // The new line starts with the two spaces of "  b;". Pasting then puts "x" behind them, while
  // the pasted tab becomes two spaces of its own.
  await press(editor, "{End}{Enter}");
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", "x = $y$;\n\tz # *1*");
  editor
    .getHiddenInput()
    ?.dispatchEvent(
      new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
    );
  await editor.rootBatchUpdater.waitFree();
  expect(codeOf(editor)).toBe("if (a)\n  b;\n  x = $y$;\n  z # *1*");
});

test("a section follows the language that its user has changed, and keeps it for others", async () => {
  const words = (source: string) => ({ id: "n1", name: "Toy", keywords: { source } });
  let items = [words("begin")];
  const customLanguageProvider: CustomLanguageProvider = {
    // Reads the variable at each call, so assigning new items below changes what this same
    // provider gives.
    get: () => ({ items }),
    set: async () => {},
  };
  // The same id as the provider's language but another keyword, so the colours tell which of the
  // two is in use.
  const section = createSection("begin end", { language: words("end") });
  const editor = await mount(section, 0, { customLanguageProvider });
  expect(shown("keyword")).toEqual(["begin"]);
  items = [words("begin end")];
  editor.getFixedContextHandler().getMtFuncs().refreshCodeSectionLanguages();
  await vi.waitFor(() => expect(shown("keyword")).toEqual(["begin", "end"]));
  expect(sectionOf(editor).language).toEqual(items[0]);
  unmountEditor();

  // The same section object again, now without the provider: it must still hold "end", so the
  // first editor may not have changed it in place.
  await mount(section);
  expect(shown("keyword")).toEqual(["end"]);
  await userEvent.click(document.querySelector("bulb") as Element);
  expect(document.querySelector(".code-section-settings .select-box-value")?.textContent).toBe(
    "Unknown (embedded)",
  );
});

test("a press in the room beside the code goes into its line", async () => {
  const editor = await mount(createSection("a"), 1);
  const section = document.querySelector(".code-section") as HTMLElement;
  // The caret was behind the "a". The result "ba" shows that the press moved it to the start of
  // the line; an ignored press would give "ab".
  await userEvent.click(section, { position: { x: 3, y: section.clientHeight / 2 } });
  await press(editor, "b");
  expect(codeOf(editor)).toBe("ba");
});

test("a new section takes what is typed", async () => {
  const editor = await mountLines([line("ab")], { selected: { lineIndex: 0, charIndex: 2 } });
  await press(editor, "\\code-section{Enter}x = 1");
  expect(readText(editor.getModel())).toContain("\\code-section{x = 1}");
});
