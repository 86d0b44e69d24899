/*
 * Checks that notes attach to and detach from document content, and how their cards are packed
 * beside it. The attachment tests share one immutable drawing, so each case starts from the same
 * model. They assert identity with toBe where an edit must change nothing, because callers such as
 * the add command detect "nothing selected" by getting the same model back.
 */
import { expect, test } from "vitest";
import { at, box, connection, diagramOf, label } from "../../diagram/diagramFixture.ts";
import type { DiagramBlock, GroupEntity } from "../../diagram/types.ts";
import { composite, editorOf, lineOf, text } from "../../model/edit/editorFixture.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";
import { documentNotes } from "./documentNotes.ts";
import { packNotes } from "./notesLayout.ts";

const { attachNoteAtCursor, detachNote, getAttachedNoteIds } = documentNotes;
const flagged = (...ids: readonly string[]) =>
  Object.fromEntries(ids.map((id) => [annotationStyles.annotationStyleKey(id), true]));

/**
 * Nested on purpose: selecting dg1 must reach dp2 through two levels, and dl1 must pass the note
 * to label de1, not keep it.
 */
const inner: GroupEntity = {
  id: "dg2",
  entities: [box("dp2", at(0, 0), at(1, 1)), { id: "dl1", linkedId: "de1" }],
};
const group: GroupEntity = { id: "dg1", entities: [box("dp1", at(0, 0), at(1, 1)), inner] };
const drawing = diagramOf(
  {
    shapes: [group, box("dp3", at(0, 0), at(1, 1))],
    connections: [connection("dc1", "de1", "de2")],
  },
  label("de1", at(0, 0)),
  label("de2", at(0, 0)),
);
/**
 * The text "ab" takes positions 0 and 1, so the drawing is block 1 and starts at charIndex 2.
 */
const model = editorOf(lineOf("ab", drawing));

/** The ids of everything in the drawing that the note hangs on. */
function findNoted(changed: EditorModel): readonly string[] {
  const block = changed.lines[0]?.blocks[1] as DiagramBlock;
  const found: string[] = [];
  // A label's flag sits on its shape, so the id comes from the editor holding that shape. That
  // holder is `this`, which an arrow function would not receive.
  JSON.stringify(block, function (this: { id?: string; shape?: unknown }, key, value) {
    const owner = key === "shape" ? this.id : value?.id;
    const style = value?.style;
    if (style && annotationStyles.getAnnotationNames(style).includes("note1")) found.push(owner);
    return value;
  });
  return found.sort();
}

test.each([
  ["the drawing as a whole", [], ["n0.1"]],
  ["two shapes and a line", ["dp3", "dc1"], ["dc1", "dp3"]],
  ["a group: all that is in it, also the label", ["dg1"], ["de1", "dp1", "dp2"]],
  ["a label", ["de2"], ["de2"]],
])("a note hangs on %s", (_, selectedIds, noted) => {
  const route = { lineIndex: 0, charIndex: 2, controlSelectedInfo: { selectedIds } };
  const attached = attachNoteAtCursor(model, route, "note1");
  expect(findNoted(attached)).toEqual(noted);
  expect([...getAttachedNoteIds(attached)]).toEqual(["note1"]);
  // Compared as text because detaching can leave `style: undefined` on a record that had no style,
  // and JSON drops such keys.
  expect(JSON.stringify(detachNote(attached, "note1"))).toBe(JSON.stringify(model));
});

test("a note hangs on a picture that is selected, not on one behind the caret", () => {
  const page = editorOf(lineOf("ab", composite("\\inline-image", {})));
  const route = { lineIndex: 0, charIndex: 2 };
  expect(attachNoteAtCursor(page, route, "note1")).toBe(page);
  const attached = attachNoteAtCursor(page, { ...route, controlled: true }, "note1");
  expect(attached.lines[0]?.blocks[1]?.style).toEqual(flagged("note1"));
});

test("without a drawing at the caret there is nothing to hang a note on", () => {
  // Position 0 starts the text block, which can't hold the note here; no block starts at 1 or 3.
  for (const charIndex of [0, 1, 3]) {
    expect(attachNoteAtCursor(model, { lineIndex: 0, charIndex }, "note1")).toBe(model);
  }
  expect(attachNoteAtCursor(model, { lineIndex: 9, charIndex: 0 }, "note1")).toBe(model);
});

test("a note is taken off at every depth, and what has none stays the same", () => {
  const cell = editorOf(lineOf(text("x", { ...flagged("a", "b"), isBold: true })));
  const plain = lineOf("y");
  const noted = editorOf(lineOf(composite("\\frac", { value: cell })), plain);
  const detached = detachNote(noted, "a");
  expect([...getAttachedNoteIds(detached)]).toEqual(["b"]);
  // An untouched line must keep its identity, since note ids are cached per line object.
  expect(detached.lines[1]).toBe(plain);
  expect(detachNote(detached, "a")).toBe(detached);
  expect([...getAttachedNoteIds(detachNote(noted))]).toEqual([]);
});

test("cards stand beside their content and never over each other", () => {
  const anchor = (id: string, top: number, height = 20) => ({
    id,
    top,
    left: 10,
    width: 50,
    height,
  });
  const { rail, cards } = packNotes({
    documentWidth: 700,
    anchors: [anchor("c", 500), anchor("b", 30), anchor("a", 20, 40), anchor("a", 400)],
    detached: ["lost"],
    getHeight: (id) => (id === "a" ? 90 : undefined),
    minimumBottom: 0,
  });
  // Cards without a measured height get 40. Each crowded card starts 12 below the previous one: 8
  // + 40 + 12 = 60, then 60 + 40 + 12 = 112. The two anchors of "a" give one card.
  expect(cards.map(({ id, top, height }) => [id, top, height])).toEqual([
    ["lost", 8, 40],
    ["b", 60, 40],
    ["a", 112, 90],
    ["c", 500, 40],
  ]);
  expect(rail).toEqual({ left: 716, width: 256, top: 8, height: 544 });
});
