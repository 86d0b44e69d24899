/*
 * Checks the list from which a reference to a numbered thing is chosen: which rows it offers,
 * which one it proposes and what choosing puts into the text. Each test mounts a document with
 * tagged equations or other numbered blocks, types a command at the caret and polls the page,
 * because the list and the references appear some time after the keys. Rows and references are
 * compared by their text, which holds the number.
 */
import { afterEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { countTemplate } from "../model/numbering/countTemplate.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { LineModel, TagInfo } from "../model/records/types.ts";
import "../ui/theme.css";
import { composite, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

const tag = (tagId: string): TagInfo => ({ type: "auto", tagId });

/**
 * The tag belongs to the line inside the mathematics, not to the container around it.
 */
function equation(text: string, tagId: string): LineModel {
  const mathValue = modelFactory.createEditorWith([{ ...line(text), tagInfo: tag(tagId) }]);
  return line({ ...composite("\\math-container"), displayMode: true, elements: { mathValue } });
}

test("a reference is to the equation that was chosen, by its keys or a click", async () => {
  const align = composite("\\align", { "0_0": "left", "0_1": "=right" }, { row: 1, column: 2 });
  // The tag sits on the second cell, yet the row in the list shows the text of both, "left=right".
  const right = {
    ...align.elements["0_1"],
    tagInfo: tag("tid0.3"),
  } as (typeof align.elements)[string];
  const aligned = { ...align, elements: { ...align.elements, "0_1": right } };
  const editor = await mountLines(
    [line("see "), equation("first", "tid0.1"), equation("second", "tid0.2"), line(aligned)],
    { style: { width: 600 }, selected: { lineIndex: 0, charIndex: 4 } },
  );
  const rows = page.getByRole("dialog", { name: "Select Math Tag" }).getByText(/^\(\d\)/);
  const shown = () =>
    [...document.querySelectorAll(".tag-select-row")].map(({ textContent }) => textContent);
  const chosen = () => document.querySelector(".chosen")?.textContent;
  const references = () =>
    [...document.querySelectorAll("tag-ref-name")].map(({ textContent }) => textContent);
  // Resolves when the rows are listed and one of them is chosen. Arrow keys and Enter act on the
  // chosen row, so sending them earlier would not test the choice.
  const open = async () => {
    await userEvent.keyboard("\\tag-select{Enter}");
    await expect.poll(shown).toEqual(["(1)first", "(2)second", "(3)left=right"]);
    await expect.poll(chosen).toBeTruthy();
  };

  await open();
  // The step down after those up has to end on the second row, which Enter takes.
  await userEvent.keyboard("{ArrowUp}{ArrowUp}{ArrowUp}{ArrowDown}{Enter}");
  await expect.poll(references).toEqual(["(2)"]);
  await userEvent.keyboard(" and ");
  await open();
  await userEvent.click(rows.last());
  await expect.poll(references).toEqual(["(2)", "(3)"]);
  await userEvent.keyboard("!");
  // What was typed after each choice stands behind its reference, so the caret goes on in the text
  // after keys as well as after a click.
  await expect
    .poll(() => readText(editor.getModel()).split("\n")[0])
    .toBe("see \\tag-ref and \\tag-ref!");
});

test("the last equation before the caret is proposed, wherever the window has been scrolled", async () => {
  await mountLines(
    [
      equation("first", "tid0.1"),
      equation("second", "tid0.2"),
      line("see "),
      equation("third", "tid0.3"),
    ],
    { style: { width: 600 }, selected: { lineIndex: 2, charIndex: 4 } },
  );
  await userEvent.keyboard("\\ref{Enter}");
  // The caret stands between the second and the third equation. The third is nearer to the end of
  // the list but comes after the caret, so the second is proposed.
  await expect.poll(() => document.querySelector(".chosen")?.textContent).toContain("(2)second");
});

test("\\ref offers all that has a number, in its order", async () => {
  const exercise = composite("\\exercise", { question: "why", hint: "", solution: "" });
  // Called once for each anchor, so the two are separate blocks with numbers of their own.
  const anchor = () => ({
    ...composite("\\anchor-tag"),
    refSettings: { name: "P", display: countTemplate.placeholder },
  });
  const heading = { ...line("Head"), style: { listType: "section" } } as LineModel;
  await mountLines(
    [
      heading,
      line(exercise),
      equation("first", "tid0.1"),
      line(composite("\\theorem", { theorem: "claim" })),
      line(anchor(), " and ", anchor()),
      line("by "),
    ],
    { style: { width: 600 }, selected: { lineIndex: 5, charIndex: 3 } },
  );
  await userEvent.keyboard("\\ref{Enter}");
  const shown = () =>
    [...document.querySelectorAll(".tag-select-row")].map(({ textContent }) => textContent);
  // A row is the number followed by the text it belongs to. Both anchors stand in one line that
  // reads "1 and 2", which gives "1" + "1 and 2" and "2" + "1 and 2". Exercise, equation and
  // theorem are counted separately, each from 1.
  const texts = ["1Head", "Exercise 1why", "(1)first", "Theorem 1claim", "11 and 2", "21 and 2"];
  await expect.poll(shown).toEqual(texts);
  await expect.poll(() => document.querySelector(".chosen")?.textContent).toBe("21 and 2");
  await userEvent.keyboard("{Enter}");
  await expect.poll(() => document.querySelector(".anchor-tag-ref")?.textContent).toBe("2");
  await userEvent.keyboard(" \\ref{Enter}");
  // The reference just inserted adds no row of its own.
  await expect.poll(shown).toEqual(texts);
  // Four steps up from the last row, which was proposed before, lead to the exercise with the
  // number 1.
  await userEvent.keyboard("{ArrowUp}{ArrowUp}{ArrowUp}{ArrowUp}{Enter}");
  await expect.poll(() => document.querySelector(".theorem-ref")?.textContent).toBe("1");
});
