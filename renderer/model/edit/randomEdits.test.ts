/*
 * Applies randomly picked edits one after another to a single document and checks each result, so
 * that faults can build up over many steps. A result first goes through makeLawful. Two searches
 * follow: one compares it with the document before, by ids and object identity, and the other
 * looks for blocks and headings where they may not stand. The walks over editors, lines and blocks
 * go depth first. The test symbols must be registered before the first step.
 */
import { beforeAll, expect, test } from "vitest";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  CursorRoute,
  EditingContext,
  EditorModel,
  EditResult,
  LineModel,
} from "../records/types.ts";
import { editorOf, lineOf, stateOf } from "./editorFixture.ts";
import { makeLawful } from "./lawfulLines.ts";
import {
  createRandom,
  edits,
  findUnlawful,
  formula,
  pickRoutes,
  registerTestSymbols,
  table,
} from "./randomEdits.ts";
import { SelectionRange } from "./SelectionRange.ts";

// A long walk of arbitrary edits finds what nobody thinks of. The seed is fixed: a failure names
// the step, and the same step fails again.

const steps = 4000;

beforeAll(registerTestSymbols);

test("any sequence of edits keeps the document whole", () => {
  const random = createRandom(20270101);
  let model = editorOf("The first line", lineOf("with ", formula(), " inside"), table("a", "b"));
  for (let step = 0; step < steps; step += 1) {
    // One generator serves the choice of the edit, then its places, then the edit's own draws. An
    // added draw or a new entry among the edits therefore leads to another walk, even with the
    // same seed.
    const [name, edit] = random.pick(edits);
    const [caret, other] = pickRoutes(model, random);
    const state = stateOf(model, caret, other);
    deepFreeze(model);
    const where = `step ${step}, ${name} at ${JSON.stringify([caret, other])}`;
    let result: EditResult | undefined;
    try {
      result = edit(state, random);
    } catch (error) {
      throw new Error(`${where}: ${(error as Error).stack}`);
    }
    // An edit that doesn't apply leaves the document as it is, and the next step goes on with
    // further random numbers.
    if (!result) continue;
    result = toLawful(state, result);
    expect(findFault(state, result) ?? findUnlawful(result.editorModel), where).toBeUndefined();
    // A short document keeps the walk fast and its places close together.
    model =
      countLines(result.editorModel) > 60
        ? { ...model, lines: model.lines.slice(0, 3) }
        : result.editorModel;
  }
});

/** As the editor takes an edit. */
function toLawful({ model: before }: EditingContext, result: EditResult): EditResult {
  const ends = [result.editorSelected, result.editorExtendedSelected];
  const { model, routes } = makeLawful(result.editorModel, before, ends);
  // However the lines are rearranged, the texts and command names, read in order, must stay the
  // same.
  expect(readSigns(model)).toBe(readSigns(result.editorModel));
  // The routes come back in the order of the ends. A missing caret falls back to the edit's own,
  // while a missing second end stays undefined.
  const [editorSelected = result.editorSelected, editorExtendedSelected] = routes;
  return { ...result, editorModel: model, editorSelected, editorExtendedSelected };
}

function readSigns(editor: EditorModel): string {
  const signs: string[] = [];
  visitRecords(editor, (record) => {
    if ("text" in record) signs.push(record.text);
  });
  return signs.join("");
}

/** What is wrong with the document after an edit. */
function findFault(
  { model: before, cursorSelected, extendedCursorSelected }: EditingContext,
  { editorModel, editorSelected, editorExtendedSelected }: EditResult,
) {
  const ids = new Set<string>();
  const old = new Map<string, object>();
  // Ids of the records that the edit had reason to copy: those on the path to each end and those
  // between the ends.
  const touched = new Set<string>();
  if (cursorSelected) collectPath(before, cursorSelected, touched);
  if (cursorSelected && extendedCursorSelected) {
    collectPath(before, extendedCursorSelected, touched);
    collectSelected(before, cursorSelected, extendedCursorSelected, touched);
  }
  visitRecords(before, (record) => old.set(record.id, record));
  let fault: string | undefined;
  visitRecords(editorModel, (record) => {
    if (ids.has(record.id))
      fault ??= `two records have the id ${record.id}: ${JSON.stringify(record)}`;
    ids.add(record.id);
    if ("lines" in record && record.lines.length === 0) fault ??= "an editor without lines";
    if ("text" in record && !record.text) fault ??= "an empty text";
    const previous = old.get(record.id);
    const isUntouched = previous && !touched.has(record.id);
    // The fault is a needless copy: equal content in a new object. A record whose content did
    // change passes here.
    if (isUntouched && previous !== record && JSON.stringify(previous) === JSON.stringify(record)) {
      fault ??= `an untouched record is another object: ${JSON.stringify(record)}`;
    }
  });
  for (const selected of [editorSelected, editorExtendedSelected]) {
    if (selected && !isInside(editorModel, selected)) {
      fault ??= `the caret stands nowhere: ${JSON.stringify(selected)}`;
    }
  }
  return fault;
}

/** The records that an edit at the route may copy. */
function collectPath(editor: EditorModel, route: CursorRoute, ids: Set<string>): void {
  const line = editor.lines[route.lineIndex] as LineModel;
  const at = modelQueries.blockFromIndex(line, route.charIndex)?.block;
  // At a border between blocks the edit may change either neighbour. With "ab" in front of a table
  // and the caret at 2, these are the table at 2 and the text at 1.
  const before = modelQueries.blockFromIndex(line, route.charIndex - 1)?.block;
  for (const record of [editor, line, at, before]) if (record) ids.add(record.id);
  const child = at?.type === "composite" ? at.elements[route.key ?? ""] : undefined;
  if (child && route.selected) collectPath(child, route.selected, ids);
}

/** Everything in the lines that a selection covers, in the editor where its ends part. */
function collectSelected(editor: EditorModel, a: CursorRoute, b: CursorRoute, ids: Set<string>) {
  const range = new SelectionRange(a, b);
  const block = modelQueries.getBlockFromLineCharIndex(editor, a.lineIndex, a.charIndex);
  const child = block?.type === "composite" ? block.elements[a.key ?? ""] : undefined;
  // While both ends lie in the same child, the selection belongs to that child, and nothing beside
  // it on this level counts as covered.
  if (range.isCurrentLevelSameRoute() && child && a.selected && b.selected) {
    collectSelected(child, a.selected, b.selected, ids);
    return;
  }
  const lines = editor.lines.slice(range.fromLineIndex, range.toLineIndex + 1);
  visitRecords({ ...editor, lines }, ({ id }) => ids.add(id));
}

function isInside(
  editor: EditorModel,
  { lineIndex, charIndex, key, selected }: CursorRoute,
): boolean {
  const line = editor.lines[lineIndex];
  // The end of a line is a place too: three characters allow 0 to 3.
  if (!line || charIndex < 0 || charIndex > modelQueries.getTotalChar(line.blocks)) return false;
  if (!selected) return true;
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  const child = block?.type === "composite" ? block.elements[key ?? ""] : undefined;
  return !!child && isInside(child, selected);
}

function visitRecords(
  editor: EditorModel,
  visit: (record: EditorModel | LineModel | Block) => void,
): void {
  visit(editor);
  for (const line of editor.lines) {
    visit(line);
    for (const block of line.blocks) {
      visit(block);
      if (block.type !== "composite") continue;
      for (const child of Object.values(block.elements)) if (child) visitRecords(child, visit);
    }
  }
}

/**
 * Lines in cells and formulas count as well, so a line with a two by two table of one-line cells
 * makes five.
 */
function countLines(editor: EditorModel): number {
  let count = 0;
  visitRecords(editor, (record) => {
    if ("blocks" in record) count += 1;
  });
  return count;
}

/** Writing to a frozen record throws, so an edit that changes its input fails at the place. */
function deepFreeze(value: unknown): void {
  // A frozen record is taken as frozen all the way down, so what a step shares with the one before
  // isn't walked again.
  if (typeof value !== "object" || value === null || Object.isFrozen(value)) return;
  Object.freeze(value);
  for (const child of Object.values(value)) deepFreeze(child);
}
