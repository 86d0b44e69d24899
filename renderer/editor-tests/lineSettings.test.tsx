/*
 * Presses the buttons, menus and dialogs that set the style of lines, and compares what is drawn
 * and what the model holds. The editor hands its toolbar to `renderToolbar`, which draws it in a
 * React root of its own together with the container for dialogs. `drawn` polls the page for the
 * lines with their markers, and `stylesOf` reads the styles from the model. Since toolbar and page
 * follow an edit with a delay, checks are polled, and some steps wait for a state before the next
 * key is pressed.
 */
import type { ReactElement } from "react";
import { createRoot } from "react-dom/client";
import { afterEach, beforeEach, describe, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { UserSettingsChange } from "../editor-view/types.ts";
import { ParagraphSpacingDialog } from "../format/ParagraphSpacingDialog.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type {
  CompositeBlock,
  EditorModel,
  LineModel,
  LineStyle,
  ParagraphSettings,
} from "../model/records/types.ts";
import { paragraphSpacing } from "../model/styles/paragraphSpacing.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "../ui/theme.css";
import { composite, enter, mountEditor, unmountEditor } from "./mountedEditor.tsx";

// Runs once when the module loads, ahead of any editor mounted here.
registerEditorHandlers(formatHandlers);
const ModalRoot = modalService.getModalDialogContainer();

let removeToolbar = () => {};
let toolbar: ReturnType<typeof createRoot>;
beforeEach(() => {
  const host = document.body.appendChild(document.createElement("div"));
  toolbar = createRoot(host);
  removeToolbar = () => {
    toolbar.unmount();
    host.remove();
  };
});
// The editor goes first because it renders into the toolbar's root, and React throws when an
// unmounted root is asked to render.
afterEach(() => {
  unmountEditor();
  removeToolbar();
});

/**
 * Called again for each new state of the toolbar. The root stays the same, so open popups and
 * dialogs keep their own state.
 */
const renderToolbar = (element: ReactElement) =>
  toolbar.render(
    <div>
      {element}
      <ModalRoot />
    </div>,
  );

/** The toolbar shows when this returns. */
async function mount(model: EditorModel, props: MathEditorProps = {}) {
  // `props` come last, so a test can add to these settings or replace them.
  const editor = await mountEditor({ model, requestRenderToolbar: renderToolbar, ...props });
  await expect.element(button("More line settings")).toBeVisible();
  return editor;
}
const mountLines = (lines: readonly LineModel[], props?: MathEditorProps) =>
  mount(modelFactory.createEditorWith(lines), props);

const text = (content: string, style?: LineStyle): LineModel => ({
  ...modelFactory.createPureTextLine(content),
  style,
});

/**
 * A string also matches within a longer name. "UnOrdered List" contains "Ordered List", which is
 * why tests anchor these names with ^ in a pattern.
 */
const button = (name: string | RegExp) => page.getByRole("button", { name });
const openList = (index: number) =>
  userEvent.click(document.querySelectorAll(".toolbar__item-with-option__caret")[index] as Element);
/**
 * Places of the three list carets among all carets of the toolbar, for `openList`.
 */
const [sections, ordered, unordered] = [0, 1, 2];

/** The lines as they are drawn, each with what stands before it. */
const readLines = () =>
  [...document.querySelectorAll("math-type line")].map((line) => {
    // A marker can be in the page yet hidden by its CSS visibility, so its text alone doesn't tell
    // what the user sees. A numbered line reads "1.|a", one with a hidden marker or none reads
    // "|a".
    const prefix = line.querySelector("prefix");
    const isVisible = prefix?.checkVisibility({ visibilityProperty: true });
    return `${isVisible ? prefix?.textContent : ""}|${line.querySelector("blocks")?.textContent}`;
  });
const drawn = () => expect.poll(readLines);
const stylesOf = (editor: MathEditor) => editor.getModel().lines.map(({ style }) => style ?? {});
const selectAll = () => userEvent.keyboard("{Control>}a{/Control}");

/**
 * Makes an item for each level given, with the letters from "a" on as texts: `list("order", 0, 1)`
 * is "a" with "b" nested below it. The letters last for six items.
 */
const list = (marker: "order" | "unorder", ...levels: readonly number[]) =>
  levels.map((indentIndex, index) =>
    text("abcdef"[index] ?? "", { listType: marker, indentIndex }),
  );

describe("lists", () => {
  test("a press makes one of the selected lines, another press ends it", async () => {
    const editor = await mountLines([text("a"), text("b")]);
    await selectAll();
    await button(/^Ordered List/).click();
    await drawn().toEqual(["1.|a", "2.|b"]);
    await expect.element(button(/^Ordered List/)).toHaveAttribute("aria-pressed", "true");
    await button(/^UnOrdered List/).click();
    await drawn().toEqual(["•|a", "•|b"]);
    await expect.element(button(/^UnOrdered List/)).toHaveAttribute("aria-pressed", "true");
    await button(/^UnOrdered List/).click();
    await drawn().toEqual(["|a", "|b"]);
    expect(stylesOf(editor)).toEqual([{}, {}]);
    // The editor has kept its focus.
    await userEvent.keyboard("x");
    // The whole selection was still in place, so one letter replaces both lines.
    await drawn().toEqual(["|x"]);
  });

  test("a template is for the whole list, a marker for the selected lines", async () => {
    await mountLines(list("order", 0, 1, 1, 0));
    await openList(ordered);
    await button("(1) (a) (i) (A)").click();
    // Levels 0, 1, 1, 0 take the first two patterns of the template: "b" and "c" count as (a) and
    // (b), and "d" goes on from "a" with (2).
    await drawn().toEqual(["(1)|a", "(a)|b", "(b)|c", "(2)|d"]);
    await openList(unordered);
    await button("★").click();
    // Only the caret's line changes. As "a" no longer has a number, "d" becomes the first numbered
    // item of its level.
    await drawn().toEqual(["★|a", "(a)|b", "(b)|c", "(1)|d"]);
    await openList(unordered);
    await button("Skip").click();
    await drawn().toEqual(["|a", "(a)|b", "(b)|c", "(1)|d"]);
  });

  test("any character can mark a line, and a level of new lists", async () => {
    await mountLines([text("a")], { onUserSettingsChange: async () => {} });
    const chooseMore = async (name: string) => {
      await button("More ...").click();
      await userEvent.fill(page.getByRole("textbox", { name: "Search characters" }), name);
      await userEvent.keyboard("{Enter}");
      // The character picker can be open above the dialog for the defaults, and then there are two
      // OK buttons. The last one is the picker's.
      await button("OK").last().click();
    };
    await openList(unordered);
    await chooseMore("pencil");
    await drawn().toEqual(["✏|a"]);
    await openList(unordered);
    await button("Change").click();
    await page.getByTitle("Marker of level 2").click();
    await chooseMore("airplane");
    await expect.element(page.getByTitle("Marker of level 2")).toHaveTextContent("✈");
  });

  test("a press on a marker selects the list for the buttons", async () => {
    const editor = await mountLines([...list("order", 0, 1), text("x")]);
    await userEvent.click(document.querySelector("prefix") as Element);
    // A list selected through its marker can't be aligned, and the disabled button is the sign
    // that this selection has arrived.
    await expect.element(button(/^Align Left/)).toHaveAttribute("aria-disabled", "true");
    await button("Outdent").click();
    // "b" was at level 1, and at level 0 the index is dropped from the style instead of being
    // stored as 0.
    await expect.poll(() => stylesOf(editor)[1]?.indentIndex).toBe(undefined);
    await button(/^Ordered List/).click();
    await drawn().toEqual(["|a", "|b", "|x"]);
    // The letter lands before "a", so the caret is at the start of the list after its marker was
    // pressed.
    await userEvent.keyboard("y");
    await drawn().toEqual(["|ya", "|b", "|x"]);
  });

  test("items without the one that they belonged to stay equal when one of them changes", async () => {
    await mountLines(list("order", 1, 1, 1));
    // All items are at level 1 with nothing at level 0 above them, so they are numbered like a top
    // level.
    await drawn().toEqual(["1.|a", "2.|b", "3.|c"]);
    await userEvent.keyboard("{Control>}{Home}{/Control}{End}{Enter}x");
    await drawn().toEqual(["1.|a", "2.|x", "3.|b", "4.|c"]);
    await userEvent.keyboard("{Tab}");
    // The item moved in is now deeper than its neighbours and takes the next level's "a.", while
    // "b" follows "a" as 2.
    await drawn().toEqual(["1.|a", "a.|x", "2.|b", "3.|c"]);
    await userEvent.keyboard("{Shift>}{Tab}{/Shift}");
    await drawn().toEqual(["1.|a", "2.|x", "3.|b", "4.|c"]);
  });

  test("numbering starts where the user says, and goes on again", async () => {
    const editor = await mountLines(list("order", 0, 0));
    await openList(ordered);
    await userEvent.fill(page.getByRole("textbox", { name: "Start numbering at" }), "5");
    await userEvent.keyboard("{Enter}");
    await drawn().toEqual(["5.|a", "6.|b"]);
    await openList(ordered);
    await button("Reset").click();
    await drawn().toEqual(["1.|a", "2.|b"]);
    // The key itself must be gone. `toEqual` would overlook one that is left with the value
    // undefined.
    expect(stylesOf(editor)[0]).not.toHaveProperty("listItemResetIndex");
    await userEvent.keyboard("{ArrowDown}");
    // The number is meant for the second line, so the list must not open before the caret has got
    // there.
    await expect.poll(() => editor.state.mainSelected?.lineIndex).toBe(1);
    await openList(ordered);
    await userEvent.fill(page.getByRole("textbox", { name: "Start numbering at" }), "5");
    await userEvent.keyboard("{Enter}");
    await drawn().toEqual(["1.|a", "5.|b"]);
    await userEvent.keyboard("{Home}{Enter}{ArrowUp}c");
    // Enter at the start of "b" puts an empty item above it. That one keeps the start number 5,
    // and "b" goes on with 6.
    await drawn().toEqual(["1.|a", "5.|c", "6.|b"]);
  });

  test("new lists take the markers that the user has saved", async () => {
    const saved: UserSettingsChange[] = [];
    const editor = await mountLines([text("a")], {
      onUserSettingsChange: async (change) => {
        saved.push(change);
        // The first attempt to save fails, so the dialog has to report it and stay open. The
        // second OK succeeds and closes it.
        if (saved.length === 1) throw new Error("The store can't be reached");
      },
    });
    await openList(unordered);
    await button("Change").click();
    await page.getByTitle("Marker of level 3").click();
    await button("■").click();
    await button("OK").click();
    await expect.element(page.getByText("Error on saving")).toBeVisible();
    await button("OK").click();
    await expect.element(page.getByText("Default list markers")).not.toBeInTheDocument();
    const liDefaults = { orders: "order" as const, unorders: ["•", "–", "■", "·"] };
    expect(saved.at(-1)).toEqual({ type: "list-defaults", liDefaults });

    // Saving only calls the callback. The test then gives the new defaults to the editor itself,
    // in the role of the application around it.
    editor.handlers.lineTableSettingsHandler?.updateSettings({ complexObject: { liDefaults } });
    await button(/^UnOrdered List/).click();
    // With defaults of the user's own, the list type is the array of markers and no longer a plain
    // name.
    await expect.poll(() => stylesOf(editor)[0]?.listType).toEqual(liDefaults.unorders);
  });
});

test.each([
  ["a list of markers", () => openList(ordered)],
  ["the line menu", () => button("More line settings").click()],
])("Escape closes %s, and a second press too; the editor takes keys again", async (_name, open) => {
  await mountLines([text("a")]);
  const popup = () => document.querySelector(".toolbar-popup, .ui-menu-list");
  // The first round closes the popup with Escape, the second by pressing its button again. Each
  // round then types an "x", and "xxa" shows that both reached the editor.
  for (const close of [() => userEvent.keyboard("{Escape}"), open]) {
    await open();
    expect(popup()).not.toBeNull();
    await close();
    expect(popup()).toBeNull();
    await userEvent.keyboard("x");
  }
  await drawn().toEqual(["|xxa"]);
});

describe("sections", () => {
  test("a line becomes a heading, its levels are numbered, and templates change them all", async () => {
    const editor = await mountLines([text("a"), text("b"), text("c")]);
    await selectAll();
    await button(/^Section/).click();
    await drawn().toEqual(["1.|a", "2.|b", "3.|c"]);
    // Collapses the selection to its end in line "c", so Indent moves that line alone and makes it
    // 2.1.
    await userEvent.keyboard("{ArrowRight}");
    await button("Indent").click();
    await drawn().toEqual(["1.|a", "2.|b", "2.1.|c"]);
    await openList(sections);
    await button("Article sections").click();
    await drawn().toEqual(["Article I|a", "Article II|b", "Section 1|c"]);
    await openList(sections);
    await button("Decimal sections").click();
    await drawn().toEqual(["1.|a", "2.|b", "2.1.|c"]);
    // The decimal form is the default and is stored as an empty object, so nothing of the article
    // template may stay behind.
    expect(editor.getModel().pageSettings?.pageSection).toEqual({});
    await button(/^Section/).click();
    await drawn().toEqual(["1.|a", "2.|b", "|c"]);
  });

  test("the dialog changes the document on OK only", async () => {
    await mountLines([text("a", { listType: "section" })]);
    // Cancel comes first, so its "§" would show up in the check if the dialog wrote to the
    // document before OK.
    for (const [end, expected] of [
      ["Cancel", "1.|a"],
      ["OK", "§1.|a"],
    ] as const) {
      await openList(sections);
      await button("Customize Sections").click();
      await userEvent.fill(page.getByRole("textbox", { name: "Prefix" }).first(), "§");
      await button(end).click();
      await expect.element(page.getByText("Section settings")).not.toBeInTheDocument();
      await drawn().toEqual([expected]);
    }
  });
});

test("alignment, writing direction, height and spacing of a line", async () => {
  const editor = await mountLines([text("a")]);
  const style = () => expect.poll(() => stylesOf(editor)[0]);
  const openMenu = () => button("More line settings").click();
  await button(/^Align Middle/).click();
  await style().toEqual({ align: "center" });
  await openMenu();
  await page.getByRole("menuitem", { name: "Text Right to Left" }).click();
  await style().toEqual({ align: "center", textDirection: "rtl" });
  await openMenu();
  await page.getByRole("menuitem", { name: "Text Left to Right" }).click();
  // Left to right is the default, so choosing it removes the property.
  await style().toEqual({ align: "center" });

  // Each row has the value shown at first, the text typed and the height stored. Text that is no
  // number gives 1.2, 0 is raised to 0.1 and 250 is cut to 100. The value shown is the result of
  // the row before, beginning with the default 1.4.
  for (const [shown, typed, lineHeightEm] of [
    ["1.4", "abc", 1.2],
    ["1.2", "0", 0.1],
    ["0.1", "250", 100],
  ] as const) {
    await openMenu();
    await page.getByRole("combobox", { name: "Line Height" }).click();
    const field = page.getByRole("textbox", { name: "Custom" });
    // The settings follow the line a moment later.
    await expect.element(field).toHaveValue(shown);
    await userEvent.fill(field, typed);
    await button("Apply").click();
    await style().toEqual({ align: "center", lineHeightEm });
  }
  await openMenu();
  await page.getByRole("combobox", { name: "Line Height" }).click();
  await page.getByRole("option", { name: "Default (1.4)" }).click();
  // The default isn't stored as 1.4: the property goes away.
  await style().toEqual({ align: "center" });

  await openMenu();
  await page.getByRole("combobox", { name: "Paragraph Spacing" }).click();
  await userEvent.fill(page.getByRole("textbox", { name: "Before em" }), "x");
  await userEvent.fill(page.getByRole("textbox", { name: "After em" }), "80");
  await button("Apply").click();
  // "x" is no number and counts as 0, and 80 is cut to 50.
  await style().toEqual({ align: "center", pSpacing: { before: 0, after: 50 } });
});

test("a letter right after the caret's move doesn't keep the settings of the last line", async () => {
  await mountLines([text("a"), text("b", { align: "center" })]);
  await userEvent.keyboard("{ArrowDown}");
  await expect.element(button(/^Align Middle/)).toHaveAttribute("aria-pressed", "true");
  // Before the editor has finished with the first key.
  const field = document.activeElement as HTMLElement;
  field.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowUp", keyCode: 38, bubbles: true }));
  // Lets pending microtasks run and no more, so the letter follows the key far sooner than a
  // simulated user's could.
  await undefined;
  // Inserts the text through the browser's own editing, so the focused field gets an input event
  // as it does from typing.
  document.execCommand("insertText", false, "x");
  await drawn().toEqual(["|xa", "|b"]);
  await expect.element(button(/^Align Left/)).toHaveAttribute("aria-pressed", "true");
});

test("paragraph spacing is edited for each kind of line and never dropped", async () => {
  // The dialog stands alone here, without an editor, and this collects what it hands over.
  const closed: ParagraphSettings[] = [];
  renderToolbar(
    <ParagraphSpacingDialog
      paragraph={paragraphSpacing.defaultParagraph}
      onOk={(paragraph) => closed.push(paragraph)}
    />,
  );
  const field = page.getByRole("spinbutton", { name: "List Item Before" });
  await userEvent.fill(field, "1.5");
  const marginOf = (line: string) => {
    const lines = [...document.querySelectorAll("line")];
    const found = lines.find(({ textContent }) => textContent?.includes(line)) as Element;
    return Number.parseFloat(getComputedStyle(found).marginTop);
  };
  // In em of the preview's text.
  await expect.poll(() => marginOf("Another list item")).toBe(22.5);
  // Escape hands over the values too, so a change isn't lost when the dialog is closed without a
  // button.
  await userEvent.keyboard("{Escape}");
  const none = { before: 0, after: 0 };
  const listItem = { before: 1.5, after: 0 };
  expect(closed).toEqual([{ rootLevel: none, nestedLevel: none, listItem }]);
});

test("where no line can be set, the settings stay in place and take neither press nor focus", async () => {
  const formula = composite("\\inline-math", { mathValue: "x" });
  const editor = await mount(modelFactory.createEditorWith(formula), {
    selected: enter(["mathValue"]),
  });
  const { left, top } = button(/^Align Middle/)
    .element()
    .getBoundingClientRect();
  // Asks the browser what lies on top 5 px inside the button. It is the layer, so a press can't
  // reach the button below it.
  expect(document.elementFromPoint(left + 5, top + 5)?.localName).toBe("disabled-layer");
  await userEvent.click(document.querySelector("disabled-layer") as Element);
  const alignButton = button(/^Align Middle/).element() as HTMLElement;
  alignButton.focus();
  expect(document.activeElement).not.toBe(alignButton);
  // The arrows lead past "x" and out of the formula. They work only if the press on the layer has
  // left the focus in the editor.
  await userEvent.keyboard("{ArrowRight}{ArrowRight}");
  await button(/^Align Middle/).click();
  await expect.poll(() => stylesOf(editor)).toEqual([{ align: "center" }]);
});

test("borders of a table are put together in a menu that stays open", async () => {
  const table = composite("\\table", { "0_0": "a", "0_1": "b" });
  const editor = await mount(modelFactory.createEditorWith(table), { selected: enter(["0_0"]) });
  // Looks the cell up in the current model each time, so polling sees a new block after an edit.
  const styleOf = (key: string) => {
    const block = editor.getModel().lines[0]?.blocks[0] as CompositeBlock | undefined;
    return block?.elements[key]?.style;
  };
  await page.getByTitle("Table Settings").click();
  await expect.element(page.getByText("1 Cell Selected")).toBeVisible();
  await page.getByRole("menuitem", { name: "Borders" }).hover();
  await button("Borders: none").click();
  // The edge between the cells belongs to both.
  await expect
    .poll(() => [styleOf("0_0"), styleOf("0_1")])
    .toEqual([{ border: 0 }, { border: 14 }]);
  // Pressed without opening the menu again, so it works only if the first choice has left the
  // submenu open.
  await button("Borders: top").click();
  await expect.poll(() => styleOf("0_0")).toEqual({ border: 2 });
  await page.getByRole("menuitem", { name: "Vertical Align" }).hover();
  // Unlike the border buttons, this choice closes the whole menu, and the borders set before must
  // remain in the style.
  await page.getByRole("menuitem", { name: "Bottom" }).click();
  await expect.poll(() => styleOf("0_0")).toEqual({ border: 2, "v-align": "bottom" });
  await expect.element(page.getByText("1 Cell Selected")).not.toBeInTheDocument();
});
