/*
 * Checks how the history groups pushed states into undo steps, by pushing short texts and reading
 * what undo and redo return. The first tests each take one reason for a step to begin, go on or be
 * replaced; then come the limit of the stack and a random run against a simple record of the same
 * changes. The state pushed first stands for the mounted editor and remains an entry of its own.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { HistoryEntry } from "../../editor-view/editor/handlers.ts";
import { createRandom } from "../../model/edit/randomEdits.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { HistoryHandler } from "./historyHandler.ts";

beforeEach(() => {
  // The history measures time with performance.now(), so the clock has to stand still unless a
  // test advances it.
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const state = (text: string, charIndex = 0): HistoryEntry => ({
  mainModel: modelFactory.createOneTextEditor(text),
  mainSelected: { lineIndex: 0, charIndex },
});
const textOf = (entry: HistoryEntry | null) => entry?.mainModel.lines[0]?.blocks[0]?.text;

test("edits within a second of the first are one step, whatever follows the last", () => {
  const history = new HistoryHandler(1000);
  history.push(state("mounted"));
  // The pushes come at 0, 400, 800 and 1200 ms. The group counts from "a", so "abc" still replaces
  // its entry and "abcd" opens the next.
  for (const text of ["a", "ab", "abc", "abcd"]) {
    history.push(state(text));
    vi.advanceTimersByTime(400);
  }
  expect([history.undo(), history.undo(), history.undo()].map(textOf)).toEqual([
    "abc",
    "mounted",
    undefined,
  ]);
});

test("replacing what was selected begins a step", () => {
  const history = new HistoryHandler(1000);
  history.push(state("mounted"));
  history.push(state("typed"));
  const selected = { ...state("typed", 5), extendedMainSelected: { lineIndex: 0, charIndex: 0 } };
  // Only "n" comes from a state with a selection. "new" starts where "n" ended and joins its step.
  for (const text of ["n", "new"]) history.push(state(text), text === "n" ? selected : state("n"));
  expect([history.undo(), history.undo()].map(textOf)).toEqual(["typed", "mounted"]);
});

test("what a block's buttons change is a step apart from what is typed before and after", () => {
  const history = new HistoryHandler(1000);
  for (const text of ["mounted", "a", "ab"]) history.push(state(text));
  for (const text of ["red", "blue"]) history.push(state(text), undefined, "by-block");
  for (const text of ["c", "cd"]) history.push(state(text));
  expect([history.undo(), history.undo(), history.undo()].map(textOf)).toEqual([
    "blue",
    "ab",
    "mounted",
  ]);
});

test("what the program makes of typed signs is a step of its own, and can be taken back", () => {
  const history = new HistoryHandler(1000);
  for (const text of ["mounted", "a", "a<-"]) history.push(state(text));
  history.pushReplacement(state("a←"));
  expect([history.undo(), history.redo()].map(textOf)).toEqual(["a<-", "a←"]);
  // The entry before the shown one was marked by pushReplacement, so "a←" is dropped and "a<-2"
  // takes the place of "a<-".
  history.takeBack(state("a<-2"));
  expect([history.undo(), history.redo()].map(textOf)).toEqual(["mounted", "a<-2"]);
});

test("a prolonged step takes as long as its changes follow each other", () => {
  const history = new HistoryHandler(1000);
  history.push(state("mounted"));
  for (const text of ["red", "orange", "yellow"]) {
    // Without this, "yellow" at 1800 ms would be more than a second after "red" and begin a second
    // step.
    history.prolongStep();
    history.push(state(text));
    vi.advanceTimersByTime(900);
  }
  expect(textOf(history.undo())).toBe("mounted");
});

test("undo puts the caret back to where the change began, and a new change ends redo", () => {
  // With an interval of 0 each push closes the group before it.
  const history = new HistoryHandler(0);
  const first = state("a", 1);
  history.push(first);
  // The previous state has its caret at 0 and not at 1, and it overwrites the entry of "a".
  history.push(state("ab", 2), { ...first, mainSelected: { lineIndex: 0, charIndex: 0 } });
  expect(history.undo()?.mainSelected?.charIndex).toBe(0);
  history.push(state("c"));
  expect(history.canRedo()).toBe(false);
  expect(textOf(history.undo())).toBe("a");
});

test("a long history forgets its oldest steps and never a state on the way back", () => {
  const history = new HistoryHandler(0);
  for (let index = 0; index <= 1001; index += 1) history.push(state(String(index)));
  const steps: (string | undefined)[] = [];
  for (let entry = history.undo(); entry; entry = history.undo()) steps.push(textOf(entry));
  // Before "1001" is pushed the stack holds 1001 entries and loses the oldest 100. Undo then runs
  // from "1000" down to "100", which makes 901.
  expect(steps).toHaveLength(901);
  expect(steps.slice(0, 2)).toEqual(["1000", "999"]);
});

test.each([1, 2, 3, 4])(
  "a step holds what was done at one place, and nothing typed is out of reach (%s)",
  (seed) => {
    const random = createRandom(seed);
    const history = new HistoryHandler(1000);
    let shown = state("");
    history.push(shown);
    let moves = 0;
    /** What has led to the shown state, with the count of moves before each change. */
    const past = [{ ...shown, moves }];
    const change = (text: string, role?: "removal") => {
      const next = state(text, text.length);
      history.push(next, shown, role);
      shown = next;
      past.push({ ...next, moves });
    };
    const goBack = (): boolean => {
      const latest = past.at(-1);
      const entry = history.undo();
      if (!entry) return false;
      // Models are compared by identity, because the history copies entries but keeps their
      // models. Each change undone here must have the same count of moves as the latest, or one
      // step would span two places.
      while (past.at(-1)?.mainModel !== entry.mainModel) {
        expect(past.pop()?.moves).toBe(latest?.moves);
      }
      shown = entry;
      // Undo closes the open group, so it counts as a move too.
      moves += 1;
      return true;
    };

    for (let step = 0; step < 150; step++) {
      const text = textOf(shown) ?? "";
      const way = random.below(10);
      vi.advanceTimersByTime(random.below(300));
      // Each step types a different sign, so a set of signs can tell later which were lost.
      if (way < 6) change(text + String.fromCharCode(0x4e00 + step));
      else if (way < 8 && text) change(text.slice(0, -1), "removal");
      else if (way < 9)
        shown = { ...shown, mainSelected: { lineIndex: 0, charIndex: 1000 + ++moves } };
      else goBack();
    }
    const last = shown.mainModel;
    const typed = new Set(past.flatMap((entry) => [...(textOf(entry) ?? "")]));
    const reached = [textOf(shown)];
    while (goBack()) reached.push(textOf(shown));
    expect(past).toHaveLength(1);
    // A sign that was typed and then removed must still show up in some state on the way back.
    expect(new Set(reached.join(""))).toEqual(typed);
    for (let entry = history.redo(); entry; entry = history.redo()) shown = entry;
    expect(shown.mainModel).toBe(last);
  },
);
