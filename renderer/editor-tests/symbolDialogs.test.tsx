/*
 * Opens three dialogs, for special characters, the user's shortcuts and the user's templates, and
 * works them by keyboard and mouse. Typing a command into the editor opens them, except where a
 * test asks the handler for a single character. The helpers mountWithSettings() and
 * mountWithTemplates() play the host: they keep what a dialog saves and hand it back, so the tests
 * can then type in the editor and see whether it holds.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { UserSettingsChange } from "../editor-view/types.ts";
import type { GeneralSettings } from "../model/records/storeTypes.ts";
import type { MathTemplates } from "../services/MathTemplateProvider.ts";
import { userSettingsChanges } from "../workspace/userSettingsChanges.ts";
import "../ui/theme.css";
import { line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

beforeEach(async () => {
  await page.viewport(1000, 800);
});
afterEach(unmountEditor);

const mount = (props?: MathEditorProps) => mountLines([line()], props);
const textOf = (editor: MathEditor) => readText(editor.getModel());
/**
 * Exact names matter, as the default also matches parts of a name: "Delete" would find "Undo
 * Delete" too.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
const field = (name: string) => page.getByRole("textbox", { name, exact: true });
const isDialogOpen = () => document.querySelector("modal-dialog") !== null;

describe("special characters", () => {
  test("are found, put together and inserted by keyboard", async () => {
    const editor = await mount();
    await userEvent.keyboard("\\special-char{Enter}");
    await expect.element(field("Search characters")).toHaveFocus();
    await expect.element(button("OK")).toBeDisabled();
    // ArrowDown leads from the search into the results and Enter chooses the first heart. Right
    // and Left come back to it, and the space chooses it again, which makes two.
    await userEvent.keyboard("white heart suit{ArrowDown}{Enter}{ArrowRight}{ArrowLeft} ");
    await expect.element(field("Selected text to insert")).toHaveValue("♡♡");
    await userEvent.click(field("Search characters"));
    // A character can be searched by its code as well, and Enter in the field adds the one found
    // behind the two hearts.
    await userEvent.fill(field("Search characters"), "U+2190");
    await userEvent.keyboard("{Enter}");
    await userEvent.click(button("OK"));
    expect(isDialogOpen()).toBe(false);
    await expect.poll(() => textOf(editor)).toBe("♡♡←");
    // Shows that the closed dialog has given the keyboard back, with the caret behind the inserted
    // characters.
    await userEvent.keyboard("x");
    await expect.poll(() => textOf(editor)).toBe("♡♡←x");
  });

  test("a single one goes to who asked, and is the next time among the recent", async () => {
    const editor = await mount();
    const chosen = vi.fn();
    const ask = () =>
      editor.handlers.specialSymbolDialogHandler?.showSpecialSymbolDialog("single", chosen);
    ask();
    await userEvent.click(page.getByRole("option", { name: "RIGHTWARDS ARROW", exact: true }));
    await userEvent.click(page.getByRole("option", { name: "UPWARDS ARROW", exact: true }));
    await userEvent.click(button("OK"));
    // In this mode the second click replaces the first choice, and the result goes to the
    // callback, not into the document.
    expect(chosen.mock.calls).toEqual([["↑"]]);
    expect(textOf(editor)).toBe("");
    ask();
    const recent = page.getByRole("listbox", { name: "Recently selected" });
    // The newest comes first. The arrow to the right is remembered too, though it was clicked and
    // then not handed over.
    await expect.poll(() => recent.element().textContent).toMatch(/^↑→/);
  });
});

describe("the user's shortcuts", () => {
  const row = () => page.getByRole("textbox", { name: "Shortcut", exact: true });

  /** Keeps settings as the host of an editor does. */
  async function mountWithSettings() {
    let settings = { complexObject: {} } as GeneralSettings;
    // Applies the change to the kept settings and gives them to the handler, so that new shortcuts
    // work without mounting again. It refers to the editor declared below, which is set by the
    // time a dialog can save.
    const onUserSettingsChange = vi.fn(async (change: UserSettingsChange) => {
      const complexObject = userSettingsChanges.apply(settings.complexObject, change);
      // As they come back from the store.
      settings = JSON.parse(JSON.stringify({ complexObject }));
      editor.handlers.shortcutManagerHandler?.updateSingleShortcutService(settings);
    });
    const editor = await mount({ onUserSettingsChange });
    await userEvent.keyboard("\\define{Enter}");
    await userEvent.click(page.getByText("Add"));
    await expect.element(row()).toHaveFocus();
    return { editor, onUserSettingsChange };
  }

  test("hold once they are saved, with the open row", async () => {
    const { editor } = await mountWithSettings();
    // Tab goes from the keys to the replacement. There \cursor marks where the caret will stand,
    // between "so " and the full stop, so the b typed after "a=>" lands inside: "aso b.".
    await userEvent.keyboard("=>{Tab}so \\cursor{Enter}.");
    await userEvent.click(button("Save"));
    await expect.poll(isDialogOpen).toBe(false);
    await userEvent.keyboard("a=>b");
    await expect.poll(() => textOf(editor)).toBe("aso b.");
  });

  test("keys with modifiers make a hotkey of one or two steps", async () => {
    const { editor } = await mountWithSettings();
    // Control is held down without a letter, which is not yet a hotkey. Alt joins it below, and k
    // and l, typed while both are held, become the two steps K and L.
    await userEvent.keyboard("{Control>}");
    await expect.element(page.getByText("Character required")).toBeVisible();
    await userEvent.keyboard("{Alt>}kl{/Alt}{/Control}");
    await expect.element(row()).toHaveValue("Ctrl+Alt+K,L");
    await userEvent.keyboard("{Tab}so");
    await userEvent.click(button("Save"));
    await expect.poll(isDialogOpen).toBe(false);
    await userEvent.keyboard("{Control>}{Alt>}kl{/Alt}{/Control}");
    await expect.poll(() => textOf(editor)).toBe("so");
  });

  test("what can't work is refused, and an open row stays what it is when another opens", async () => {
    const { onUserSettingsChange } = await mountWithSettings();
    // The first entry looks like one character but is made of several code points, so the length
    // has to be counted in visible characters. The second is refused for its bracket.
    for (const [keys, error] of [
      ["👩‍🚀", "At least two characters"],
      ["a(", "()[]{} it not allowed"],
    ] as const) {
      await userEvent.fill(row(), keys);
      await expect.element(page.getByText(error)).toBeVisible();
    }
    // Add closes the first row, which then has a button "Edit ab". Opening it again while the
    // second row also says "ab" must not drop that row, so the two are reported as duplicates and
    // Save calls nobody.
    await userEvent.fill(row(), "ab");
    await userEvent.click(page.getByText("Add"));
    await userEvent.fill(row(), "ab");
    await userEvent.click(button("Edit ab"));
    await expect.element(page.getByText("Duplicate Shortcut")).toBeVisible();
    await userEvent.click(button("Save"));
    expect(onUserSettingsChange).not.toHaveBeenCalled();
  });

  test("a failed save keeps them in the dialog", async () => {
    const { onUserSettingsChange } = await mountWithSettings();
    // Fails a single call; later ones would reach the working host again.
    onUserSettingsChange.mockRejectedValueOnce(new Error("no store"));
    await userEvent.keyboard("=>");
    await userEvent.click(button("Save"));
    await expect.element(page.getByText(/^Could not save/)).toBeVisible();
    // The row has to be there still, so the user can try again without typing it anew.
    await expect.element(page.getByText("=>", { exact: true })).toBeVisible();
  });
});

describe("the user's templates", () => {
  async function mountWithTemplates() {
    let templates: MathTemplates = { items: [] };
    const saveTemplates = vi.fn(async (changed: MathTemplates) => {
      // Keeps a copy as plain data, so later changes in the dialog can't alter what was saved.
      templates = JSON.parse(JSON.stringify(changed));
    });
    const mathTemplateProvider = { getTemplates: () => templates, saveTemplates };
    const editor = await mount({ mathTemplateProvider });
    await userEvent.keyboard("\\manage{Enter}");
    return { editor, saveTemplates };
  }
  const add = async (kind: "New Item" | "New Folder", name: string) => {
    await userEvent.click(button(kind));
    // A new entry opens with its name field focused. Without this wait the first letters could go
    // elsewhere.
    await expect.element(field("Name")).toHaveFocus();
    await userEvent.keyboard(name);
  };
  const node = (name: string) => page.getByRole("treeitem", { name, exact: true });
  const write = async (keys: string) => {
    // The selector wants an editarea inside another one, so the click puts the caret into the
    // inner area of the template's formula.
    const area = document.querySelector(".template-math editarea editarea") as HTMLElement;
    await userEvent.click(area);
    await userEvent.keyboard(keys);
  };

  test("are written, each for itself, and offered at once", async () => {
    const { editor } = await mountWithTemplates();
    await add("New Item", "Half");
    await write("\\frac{Enter}1{Tab}2");
    await add("New Item", "Double");
    await write("2x");
    // Right after the last key, when the editor may still be drawing it.
    await userEvent.click(node("Half"));
    await userEvent.click(button("Save"));
    await expect.element(page.getByText("Saved.")).toBeVisible();
    await userEvent.click(button("Close").last());
    // Names are found in small letters too, as \half shows. The last template isn't confirmed with
    // Enter: \Halfis complete, and the "=" that can't belong to it inserts it and follows it.
    await userEvent.keyboard("$\\half{Enter}\\double{Enter}+\\Half=");
    await expect.poll(() => textOf(editor)).toBe("\\inline-math{\\frac{1}{2}2x+\\frac{1}{2}=}");
  });

  test("a deleted folder comes back with all it held, until the next change", async () => {
    const { saveTemplates } = await mountWithTemplates();
    await add("New Folder", "Rules");
    await add("New Item", "Chain");
    // The item was added while the folder was selected and belongs to it, so deleting the folder
    // takes Chain along and undoing has to restore both, with the folder selected again.
    await userEvent.click(node("Rules"));
    await userEvent.keyboard("{Delete}");
    await userEvent.click(button("Undo Delete"));
    await expect.element(node("Chain")).toBeVisible();
    await expect.element(node("Rules")).toHaveAttribute("aria-selected", "true");
    await userEvent.click(button("Delete"));
    // This is the next change after the second deletion, so the offer to undo ends and the saved
    // list holds nothing but the new item.
    await add("New Item", "Other");
    await expect.element(button("Undo Delete")).not.toBeInTheDocument();
    await userEvent.click(button("Save"));
    expect(saveTemplates.mock.lastCall?.[0].items.map(({ name }) => name)).toEqual(["Other"]);
  });
});
