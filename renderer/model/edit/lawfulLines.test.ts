/*
 * Checks makeLawful on small documents built with the editor fixture. The table of cases compares
 * the resulting text, caret and list marks, then runs the result through again to see that it is
 * stable. The single tests after it cover nested headings, the identity of heading lines,
 * untouched lines and the ids given to stored documents.
 */
import { expect, test } from "vitest";
import type { Block, EditorModel, LineModel, LineStyle } from "../records/types.ts";
import { composite, editorOf, lineOf, pathOf, show, stateOf } from "./editorFixture.ts";
import { makeLawful } from "./lawfulLines.ts";

/**
 * A table with a single cell, keyed "0_0", which holds plain words or a whole editor for the
 * nested cases.
 */
const table = (content: string | EditorModel = "x") => composite("\\table", { "0_0": content });
const styled = (style: LineStyle, ...content: readonly (string | Block)[]): LineModel => ({
  ...lineOf(...content),
  style,
});
/**
 * The reset index gives the item a number of its own, which a page break has to hand on to the
 * words behind it.
 */
const item = { listType: "order", listItemResetIndex: 3 } as const;
const heading = { listType: "section" } as const;

/** Each line with its mark: "#" for a heading, "1" for an item, "1-" for what belongs to it. */
const showMarks = ({ lines }: EditorModel) =>
  lines.map(({ style }) =>
    style?.listType === "section" ? "#" : style?.listType ? (style.listTypeSkip ? "1-" : "1") : "",
  );

test.each<[string, EditorModel, caret: string, expected: string, marks: readonly string[]]>([
  [
    "words and blocks part",
    editorOf(lineOf("ab", table(), table(), "c")),
    "0/5",
    "ab⏎[\\table 0_0:x]⏎[\\table 0_0:x]⏎c @ 3/1",
    ["", "", "", ""],
  ],
  [
    "the caret stays with the words",
    editorOf(lineOf("ab", table())),
    "0/2",
    "ab⏎[\\table 0_0:x] @ 0/2",
    ["", ""],
  ],
  ["on either side", editorOf(lineOf(table(), "ab")), "0/1", "[\\table 0_0:x]⏎ab @ 1/0", ["", ""]],
  [
    "and in the block",
    editorOf("q", lineOf("ab", table())),
    "1/2/0_0/0/1",
    "q⏎ab⏎[\\table 0_0:x] @ 2/0/0_0/0/1",
    ["", "", ""],
  ],
  [
    "one item stays one",
    editorOf(styled(item, "a", table(), "b")),
    "0/0",
    "a⏎[\\table 0_0:x]⏎b @ 0/0",
    ["1", "1-", "1-"],
  ],
  [
    "a page break leaves the number to the words behind it",
    editorOf(styled(item, "a"), styled(item, composite("\\page-break"), "b")),
    "1/1",
    "a⏎[\\page-break]⏎b @ 2/0",
    ["1", "1-", "1"],
  ],
  [
    "and stands above a list",
    editorOf(styled(item, composite("\\page-break")), styled(item, "b")),
    "1/0",
    "[\\page-break]⏎b @ 1/0",
    ["", "1"],
  ],
  [
    "a heading consists of words",
    editorOf(styled(heading, "a", table(), "b")),
    "0/0",
    "a⏎[\\table 0_0:x]⏎b @ 0/0",
    ["#", "", "#"],
  ],
  ["no block is one", editorOf(styled(heading, table())), "0/1", "[\\table 0_0:x] @ 0/1", [""]],
  [
    "areas of text are looked into",
    editorOf(lineOf(table(editorOf(lineOf("a", table(), "b"))))),
    "0/0/0_0/0/2",
    "[\\table 0_0:a⏎[\\table 0_0:x]⏎b] @ 0/0/0_0/2/0",
    [""],
  ],
  [
    "formulas are not",
    editorOf(lineOf(composite("\\inline-math", { mathValue: editorOf(lineOf("a", table())) }))),
    "0/0/mathValue/0/2",
    "[\\inline-math mathValue:a·[\\table 0_0:x]] @ 0/0/mathValue/0/2",
    [""],
  ],
])("%s", (_name, given, caret, expected, marks) => {
  const { cursorSelected } = stateOf(given, caret);
  // A former document is passed so that the model counts as edited, not as read from the store:
  // blanks stay and new lines get generated ids. The second route is undefined and has to be
  // tolerated.
  const { model, routes } = makeLawful(given, editorOf("before"), [cursorSelected, undefined]);
  expect(`${show(model)} @ ${routes[0] && pathOf(routes[0])}`).toBe(expected);
  expect(showMarks(model)).toEqual(marks);
  // Nothing is left to do, and all stays the same.
  const again = makeLawful(model, editorOf("before"), routes);
  // Here toBe asks for the very same record, not an equal one. No line is split in the second
  // pass, so the routes come back as they were given.
  expect(again.model).toBe(model);
  expect(again.routes[0]).toBe(routes[0]);
});

test("a heading stands in the document itself", () => {
  const given = editorOf(
    lineOf(composite("\\theorem", { theorem: editorOf(styled(heading, "a")) })),
  );
  const { model } = makeLawful(given);
  const [theorem] = model.lines[0]?.blocks ?? [];
  // If the block were not composite, the expression would give false, and the check would fail
  // rather than pass by accident.
  expect(
    theorem?.type === "composite" && theorem.elements.theorem?.lines[0]?.style,
  ).toBeUndefined();
});

test("a heading keeps its line, which references may know", () => {
  const title = styled(heading, "Title");
  const [words] = title.blocks as [Block];
  // The table stands before the words, so the heading's line has to go to the second part.
  // Comparing with the whole title also covers the line's id.
  const given = editorOf({ ...title, blocks: [table(), words] });
  // Both ways are tried, as an edit of a known document and as a document read from the store,
  // because new ids are made differently in each.
  for (const former of [editorOf(title), undefined]) {
    expect(makeLawful(given, former).model.lines[1]).toEqual(title);
  }
});

test("only what an edit has touched is looked at", () => {
  const broken = lineOf("a", table());
  const former = editorOf(broken, "b", broken);
  // The broken lines are the same records in both documents, so they are left unsplit. Only the
  // middle line differs, and it has no block to part.
  const given = { ...former, lines: former.lines.with(1, lineOf("bc")) };
  expect(makeLawful(given, former).model).toBe(given);
});

test("everybody who opens a stored document gets the same lines", () => {
  const stored = editorOf(lineOf("a", table(), " b c", table(), " "));
  // The clone shares ids but no records, so equal results show that the new ids derive from the
  // stored line's id and not from a generator.
  const [first, second] = [makeLawful(stored), makeLawful(structuredClone(stored))];
  expect(first.model).toEqual(second.model);
  // Five blocks give four lines: the last one is a lone blank behind a table, which is trimmed to
  // nothing and dropped.
  expect(new Set(first.model.lines.map(({ id }) => id)).size).toBe(4);
  expect(show(first.model)).toBe("a⏎[\\table 0_0:x]⏎b c⏎[\\table 0_0:x]");
});
