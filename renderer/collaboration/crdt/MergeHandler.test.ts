import { beforeAll, expect, test, vi } from "vitest";
import { editorOf, show, stateOf } from "../../model/edit/editorFixture.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import type { CursorRoute, EditorModel, EditResult } from "../../model/records/types.ts";
import { connectTwo } from "./sharedSites.ts";

beforeAll(() => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "debug").mockImplementation(() => {});
});

const withoutLine = (editor: EditorModel, index: number): EditorModel => ({
  ...editor,
  lines: editor.lines.toSpliced(index, 1),
});

test("the editor is told only what has changed", () => {
  const [one, two] = connectTwo({ ...editorOf("abc"), pageSettings: { fontSize: 12 } });
  two.editor = { ...two.editor, pageSettings: { fontSize: 14 } };
  two.selected = { lineIndex: 0, charIndex: 2 };
  two.tick();
  expect(one.tick()).toEqual([
    { type: "set-page-settings", pageSettings: { fontSize: 14 } },
    { type: "set-remote-cursors", cursors: [{ siteId: 2, selected: two.selected }] },
  ]);
  expect(one.tick()).toEqual([]);
});

test.each([
  ["an empty line", "", "0/0"],
  ["the end of a line", "abc", "0/3"],
  ["the middle of a word", "abc", "0/1"],
])("words that are written at once in %s stay whole", (_name, text, place) => {
  const document = editorOf(text);
  const [one, two] = connectTwo(document);
  const caret = stateOf(document, place).cursorSelected;
  const words = [
    { site: one, letters: [..."brown"] },
    { site: two, letters: [..."quick"] },
  ];
  for (const site of [one, two]) site.selected = caret;
  for (let round = 0; round < 5; round += 1) {
    for (const { site, letters } of words) {
      const state = stateOf(site.editor, site.selected as CursorRoute);
      const result = insertRemoveOps.insertInput(letters.shift() as string, state) as EditResult;
      site.editor = result.editorModel;
      site.selected = result.editorSelected;
    }
    // Messages cross, and now and then none comes for a while.
    const held = [one, two].map(({ inbox }) => (round % 2 ? [] : inbox.splice(0)));
    for (const site of [one, two]) site.tick();
    one.inbox.unshift(...(held[0] ?? []));
    two.inbox.unshift(...(held[1] ?? []));
  }
  for (const site of [one, two, one]) site.tick();
  expect(show(one.editor)).toBe(show(two.editor));
  expect(show(one.editor)).toMatch(/brown/);
  expect(show(one.editor)).toMatch(/quick/);
});

test("an editor whose lines were all deleted gets a new one", () => {
  const [one, two] = connectTwo(editorOf("a", "b"));
  one.editor = withoutLine(one.editor, 0);
  two.editor = withoutLine(two.editor, 1);
  for (const site of [one, two, one, two, one]) site.tick();
  expect(show(one.editor)).toMatch(/^⏎?$/);
  expect(one.editor.lines).toEqual(two.editor.lines);
});

test("a line that two people bring back is there once", () => {
  const document = editorOf("a", "b");
  const [one, two] = connectTwo(document);
  one.editor = withoutLine(document, 0);
  one.tick();
  two.tick();
  for (const site of [one, two]) site.editor = document;
  for (const site of [one, two, one, two, one]) site.tick(true);
  expect([one, two].map(({ editor }) => show(editor))).toEqual(["a⏎b", "a⏎b"]);
});
