import { beforeAll, expect, test, vi } from "vitest";
import {
  composite,
  editorOf,
  lineOf,
  pathOf,
  show,
  stateOf,
  text,
} from "../../model/edit/editorFixture.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import type { CursorRoute, EditorModel, EditResult, LineModel } from "../../model/records/types.ts";
import { connectTwo, type SharedSite } from "./sharedSites.ts";

beforeAll(() => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "debug").mockImplementation(() => {});
});

type Edit = (editor: EditorModel) => EditResult;

const edit =
  (place: string, run: (state: ReturnType<typeof stateOf>) => object | undefined): Edit =>
  (editor) =>
    run(stateOf(editor, place)) as EditResult;
const enter = (place: string) => edit(place, (state) => insertRemoveOps.insertNewLine(state));
const backspace = (place: string) => edit(place, (state) => insertRemoveOps.removeCurrent(state));
const type = (place: string, letters: string) =>
  edit(place, (state) => insertRemoveOps.insertInput(letters, state));
const remove =
  (index: number): Edit =>
  ({ lines, ...editor }) => ({
    editorModel: { ...editor, lines: lines.toSpliced(index, 1) },
    editorSelected: { lineIndex: 0, charIndex: 0 },
  });
const move =
  (from: number, to: number): Edit =>
  ({ lines, ...editor }) => ({
    editorModel: {
      ...editor,
      lines: lines.toSpliced(from, 1).toSpliced(to, 0, ...lines.slice(from, from + 1)),
    },
    editorSelected: { lineIndex: to, charIndex: 0 },
  });

const fraction = composite("\\frac", { value: "x" });

/** Both have sent theirs before anything has come in. */
function crossMessages(one: SharedSite, two: SharedSite): void {
  one.tick();
  const held = two.inbox.splice(0);
  two.tick();
  two.inbox.push(...held);
  for (const site of [one, two, one, two]) site.tick();
}

// One writes while the other changes the lines, and neither knows of the other yet.
test.each<[string, Edit, Edit, string, string?]>([
  ["behind a split", type("0/7", "!"), enter("0/3"), "one⏎ two!⏎three⏎[\\frac value:x]", "1/5"],
  ["before a split", type("0/1", "!"), enter("0/3"), "o!ne⏎ two⏎three⏎[\\frac value:x]", "0/2"],
  [
    "where a line is split",
    type("0/3", "!"),
    enter("0/3"),
    "one!⏎ two⏎three⏎[\\frac value:x]",
    "0/4",
  ],
  [
    "in a line that is joined",
    type("1/5", "!"),
    backspace("1/0"),
    "one twothree!⏎[\\frac value:x]",
    "0/13",
  ],
  [
    "in a line that is moved",
    type("1/5", "!"),
    move(1, 0),
    "three!⏎one two⏎[\\frac value:x]",
    "0/6",
  ],
  ["in a line that is deleted", type("1/5", "!"), remove(1), "one two⏎!⏎[\\frac value:x]", "1/1"],
  [
    "in a formula whose line is joined",
    type("2/0/value/0/1", "!"),
    backspace("2/0"),
    "one two⏎three·[\\frac value:x!]",
    "1/5/value/0/2",
  ],
  [
    "by deleting behind a split",
    backspace("0/7"),
    enter("0/3"),
    "one⏎ tw⏎three⏎[\\frac value:x]",
    "1/3",
  ],
  [
    "by splitting the same line further on",
    enter("0/5"),
    enter("0/3"),
    "one⏎ two⏎three⏎[\\frac value:x]",
  ],
  [
    "by splitting the same line before",
    enter("0/3"),
    enter("0/5"),
    "one⏎ t⏎wo⏎three⏎[\\frac value:x]",
  ],
  [
    "by joining the same lines",
    backspace("1/0"),
    backspace("1/0"),
    "one twothree⏎[\\frac value:x]",
  ],
  [
    "by joining the same formula",
    backspace("2/0"),
    backspace("2/0"),
    "one two⏎three·[\\frac value:x]",
  ],
])("what is written %s goes along, with the caret", (_name, write, change, expected, caret) => {
  const [one, two] = connectTwo(editorOf("one two", "three", lineOf(fraction)));
  const written = write(one.editor);
  one.editor = written.editorModel;
  one.selected = written.editorSelected;
  two.editor = change(two.editor).editorModel;
  crossMessages(one, two);
  expect([show(one.editor), show(two.editor)]).toEqual([expected, expected]);
  if (caret) expect(pathOf(one.selected as CursorRoute)).toBe(caret);
});

test("a style that is set behind a split goes along", () => {
  const [one, two] = connectTwo(editorOf("one two"));
  const [line] = one.editor.lines as [LineModel];
  const blocks = [text("one "), text("two", { isBold: true })];
  one.editor = { ...one.editor, lines: [{ ...line, blocks }] };
  two.editor = enter("0/3")(two.editor).editorModel;
  crossMessages(one, two);
  const expected = [{ text: " " }, { text: "two", style: { isBold: true } }];
  for (const { editor } of [one, two]) expect(editor.lines[1]?.blocks).toMatchObject(expected);
});

// Letters that a new word shares with the old one by chance don't go with it.
test.each([
  ["beta", "BETA", "delta", "BETAdelta"],
  ["beta", "delta", "gamma", "deltagamma"],
  ["beta", "delta", "", "delta"],
  ["beta", "delta", "beta!", "delta!"],
  ["beta", "betas", "the beta", "the betas"],
])("of %s one makes %s and the other %s: %s", (word, first, second, expected) => {
  const [one, two] = connectTwo(editorOf(`a ${word} c`));
  const replace = (site: SharedSite, next: string) => {
    const [line] = site.editor.lines as [LineModel];
    const blocks = [{ ...line.blocks[0], ...text(`a ${next} c`) }];
    site.editor = { ...site.editor, lines: [{ ...line, blocks }] };
  };
  replace(one, first);
  replace(two, second);
  crossMessages(one, two);
  expect([show(one.editor), show(two.editor)]).toEqual(Array(2).fill(`a ${expected} c`));
});

test("a long text that somebody pastes reaches the others", () => {
  const [one, two] = connectTwo(editorOf("", "end"));
  const pasted = Array.from({ length: 1500 }, (_, index) => `${index} ${"word ".repeat(20)}`);
  one.editor = { ...one.editor, lines: [...editorOf(...pasted).lines, ...one.editor.lines] };
  one.tick();
  two.tick();
  expect(show(two.editor)).toBe([...pasted, "", "end"].join("⏎"));
});
