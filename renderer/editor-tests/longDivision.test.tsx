/*
 * Drives a real editor in the browser whose middle line holds a long division inside an inline
 * formula, with "a" above and "b" below as places to leave to. Keys go in through press, which
 * waits until the editor has finished. Results are then read from the model, as numbers with their
 * blanks or as the caret's route, and from the page, as the strokes of the drawn rules. A test
 * mounts its own editor, and it is taken down afterwards.
 */
import { afterEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import {
  type LongDivisionBlock,
  layoutNames,
} from "../math-composites/long-division/longDivisionNames.ts";
import type { CompositeBlock } from "../model/records/types.ts";
import { composite, enter, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

/**
 * 156 : 12 = 13. Taking 12 from 15 leaves 3, which makes 36 with the 6 that comes down.
 */
const numbers = { quotient: "13", divisor: "12", divident: "156", r_0: "12", r_1: " 36" };

function mountDivision(
  caretIn: string,
  charIndex: number,
  parts: Record<string, string> = numbers,
) {
  const division = composite("\\longdivision", parts);
  const lines = [line("a"), line(composite("\\inline-math", { mathValue: division })), line("b")];
  const selected = { ...enter(["mathValue", caretIn], charIndex), lineIndex: 1 };
  return mountLines(lines, { selected, style: { width: 400 } });
}

function getDivision(editor: MathEditor): LongDivisionBlock {
  const [area] = editor.getModel().lines[1]?.blocks ?? [];
  return (area as CompositeBlock).elements.mathValue?.lines[0]?.blocks[0] as LongDivisionBlock;
}

/**
 * Blanks are kept in the text, and entries come in the order of the keys, so the expected lists
 * check the indent and the order of the steps too.
 */
const readWorkingLines = (editor: MathEditor) =>
  Object.entries(getDivision(editor).elements)
    .filter(([key]) => key.startsWith("r_"))
    .map(([key, element]) => `${key}:${readText(element)}`);

async function press(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
}

/** The strokes of the rules as [x1, y1, x2, y2]. */
function getStrokes(): number[][] {
  // Before anything is drawn there is no path, and the empty text gives no strokes, so a poll can
  // simply go on.
  const path = document.querySelector(".role-long-division-lines path")?.getAttribute("d") ?? "";
  return path
    .split("M")
    .slice(1)
    .map((stroke) => (stroke.match(/[\d.-]+/g) ?? []).map(Number));
}

test("a division gets its columns by Tab and Enter alone", async () => {
  const editor = await mountDivision("r_0", 0, { r_0: "", r_1: "" });
  await press(editor, "6{Tab}16{Enter}15{Tab}04{Enter}3{Tab}1");
  // The indent grows by two blanks for every digit but the last of what is taken away: 15 puts two
  // before 04, the single 3 adds none to its four.
  expect(readWorkingLines(editor)).toEqual([
    ...["r_0:6", "r_1:16"],
    ...["r_2:15", "r_3:  04"],
    ...["r_4:    3", "r_5:    1"],
  ]);
});

test("Enter adds a step with its indent, and two presses of Backspace remove it", async () => {
  const editor = await mountDivision("r_1", 3);
  await expect.poll(() => getStrokes().length).toBe(2);
  await press(editor, "{Enter}36");
  // r_2 takes over the one blank of r_1. For r_3 the two digits of 36 add two more, which makes
  // three.
  expect(readWorkingLines(editor)).toEqual(["r_0:12", "r_1: 36", "r_2: 36", "r_3:   "]);
  await press(editor, "{Tab}0");
  expect(readWorkingLines(editor).at(-1)).toBe("r_3:   0");
  await expect.poll(() => getStrokes().length).toBe(3);
  await press(editor, "{Home}{Backspace}");
  expect(readWorkingLines(editor)).toHaveLength(4);
  await press(editor, "{Backspace}");
  expect(readWorkingLines(editor)).toEqual(["r_0:12", "r_1: 36"]);
});

test("a rule spans what is taken away and the number above it, without their blanks", async () => {
  await mountDivision("r_0", 0, { ...numbers, r_1: "  345", r_2: "    67", r_3: "" });
  await expect.poll(() => getStrokes().length).toBe(3);
  const [, first, second] = getStrokes() as [number[], number[], number[]];
  // The first rule belongs to the 12 of r_0, two digits wide, so half its length is one digit.
  const digit = ((first[2] as number) - (first[0] as number)) / 2;
  // Above the second rule stands 345, below it 67. More than 2.5 digits shows that the wider
  // number counts.
  expect((second[2] as number) - (second[0] as number)).toBeGreaterThan(2.5 * digit);
  expect(second[0]).toBeGreaterThan(first[0] as number);
});

test("the arrow keys lead through all numbers and out of the division", async () => {
  const editor = await mountDivision("quotient", 0);
  const seen: string[] = [];
  for (let count = 0; count < 5; count += 1) {
    await press(editor, "{ArrowDown}");
    const route = editor.getEditState().mainSelected;
    // Inside the division the second level of the route names the element; outside there is no
    // such level, and the line is noted instead.
    seen.push(route?.selected?.key ?? `line ${route?.lineIndex}`);
  }
  expect(seen).toEqual(["divident", "r_0", "r_1", "line 2", "line 2"]);
});

test("Tab leads through all numbers and out of the division, Shift+Tab back", async () => {
  const editor = await mountDivision("quotient", 0);
  const seen: string[] = [];
  // The last entry starts in r_0: its first Tab goes to r_1, its second leaves the division.
  for (const keys of [...Array(4).fill("{Tab}"), "{Shift>}{Tab}{/Shift}", "{Tab}{Tab}"]) {
    await press(editor, keys);
    seen.push(editor.getEditState().mainSelected?.selected?.key ?? "outside");
  }
  expect(seen).toEqual(["divisor", "divident", "r_0", "r_1", "r_0", "outside"]);
});

test("another layout is chosen from the panel, and the caret stays", async () => {
  const editor = await mountDivision("divisor", 1);
  const bulb = document.querySelector("bulb") as HTMLElement;
  bulb.dispatchEvent(new MouseEvent("mousedown", { bubbles: true, cancelable: true }));
  // Queried anew at each call, since a choice may draw the list again.
  const options = () => [...document.querySelectorAll<HTMLElement>("[role=option]")];
  await expect.poll(() => options().length).toBe(layoutNames.length);
  for (const [index, name] of layoutNames.entries()) {
    await userEvent.click(options()[index] as HTMLElement);
    await editor.rootBatchUpdater.waitFree();
    expect(getDivision(editor).layout).toBe(name);
    expect(editor.getEditState().mainSelected?.selected?.key).toBe("divisor");
    expect(document.querySelectorAll(".long-division editarea")).toHaveLength(5);
  }
  // The caret was set after the 1 of 12, so 102 shows that its place within the number was kept,
  // too.
  await press(editor, "0");
  expect(readText(getDivision(editor).elements.divisor)).toBe("102");
});
