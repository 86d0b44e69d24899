/*
 * Applies thousands of pseudo-random edits to a small document and checks the document after each
 * one. A step draws an edit and one or two caret routes, builds an editor state from them, freezes
 * the model and runs the edit; `findFault` then compares the result with the model before it. The
 * result is normally the input of the next step, so edits meet documents that other edits have
 * shaped. One seeded generator makes every choice, and the order of its draws is therefore part of
 * the test.
 */
import { beforeAll, expect, test } from "vitest";
import type { EditingContext } from "../editor-view/types.ts";
import { blockKinds } from "./blockKinds.ts";
import { composite, editorOf, lineOf, stateOf, text } from "./editorFixture.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { assignIds } from "./idAssigner.ts";
import { insertRemoveOps } from "./insertRemoveOps.ts";
import { setModelNeighbours } from "./modelNeighbours.ts";
import { modelQueries } from "./modelQueries.ts";
import { SelectionRange } from "./SelectionRange.ts";
import { selectionOps } from "./selectionOps.ts";
import { addStyleAction, clearStyleAction, type StyleAction } from "./styleActions.ts";
import { tableOps } from "./tableOps.ts";
import type {
  Block,
  CursorRoute,
  EditorModel,
  EditResult,
  LineModel,
  TabularBlock,
  VisitContext,
} from "./types.ts";

// A long walk of arbitrary edits finds what nobody thinks of. The seed is fixed: a failure names
// the step, and the same step fails again.

const steps = 4000;

beforeAll(() => {
  // Only these two commands have metadata, and they share one table of element keys; any other
  // name gives undefined. This is set before the walk because the edits run against it.
  const all = { onRemove: "all" } as const;
  setModelNeighbours({
    getMetaDataByName: (name) =>
      name === "\\frac" || name === "\\power"
        ? { text: name, elements: { value: all, sub1: all, powerValue: { onRemove: "only" } } }
        : undefined,
  });
});

test("any sequence of edits keeps the document whole", () => {
  // An added edit or one more draw shifts everything drawn after it, so a step number from an
  // earlier failure then no longer leads to the same state.
  const random = createRandom(20270101);
  let model = editorOf("The first line", lineOf("with ", formula(), " inside"), table("a", "b"));
  for (let step = 0; step < steps; step += 1) {
    const [name, edit] = random.pick(edits);
    // Random routes seldom end in two cells of one table, so about three steps in ten aim there on
    // purpose.
    const [caret, other] =
      random.next() < 0.3 ? cellRoutes(model, random) : randomRoutes(model, random);
    const state = stateOf(model, caret, other);
    deepFreeze(model);
    // Put together before the edit runs, so that an edit that throws is reported with its step and
    // routes too.
    const where = `step ${step}, ${name} at ${JSON.stringify([caret, other])}`;
    let result: EditResult | undefined;
    try {
      result = edit(state, random);
    } catch (error) {
      throw new Error(`${where}: ${(error as Error).stack}`);
    }
    // The edit doesn't apply at this place. The model stays, and the next step draws anew.
    if (!result) continue;
    expect(findFault(state, result), where).toBeUndefined();
    // A short document keeps the walk fast and its places close together.
    model =
      countLines(result.editorModel) > 60
        ? { ...model, lines: model.lines.slice(0, 3) }
        : result.editorModel;
  }
});

type Random = ReturnType<typeof createRandom>;
/**
 * Undefined means that the edit has nothing to do in this state.
 */
type Edit = (state: EditingContext, random: Random) => EditResult | undefined;

const typed = [
  "a",
  "b",
  " ",
  "-",
  "(",
  "|",
  "é",
  "e\u0301",
  "\u0301",
  "\u200d",
  "👩‍👧",
  "🇫🇷",
  "ש",
  "क्षि",
  "한",
];

/**
 * Each entry is equally likely, so "type", which stands here twice, is drawn in 2 of 22 cases. The
 * name goes into the message of a failure.
 */
const edits: readonly (readonly [name: string, edit: Edit])[] = [
  ["type", (state, random) => insertRemoveOps.insertInput(random.pick(typed), state)],
  ["type", (state, random) => insertRemoveOps.insertInput(random.pick(typed), state)],
  ["insert", (state, random) => insertRemoveOps.insertInput(random.pick(blocks)(), state)],
  ["compose", (state, random) => composeLastCharacter(state, random.pick(typed))],
  ["tab", (state, random) => insertRemoveOps.insertTabForCodeSection(state, random.next() < 0.5)],
  ["enter", (state) => insertRemoveOps.insertNewLine(state)],
  ["split", (state) => insertRemoveOps.insertNewLine(state, true)],
  ["backspace", (state) => onlyEdit(insertRemoveOps.removeCurrent(state))],
  ["backspace, sure", (state) => onlyEdit(insertRemoveOps.removeCurrent(state, true))],
  ["delete", (state) => onlyEdit(insertRemoveOps.removeCurrentForDelete(state))],
  ["paste", (state, random) => insertRemoveOps.insertLines(random.pick(pasted)(), state)],
  [
    "cut and paste",
    (state) => {
      // The copies pass through `assignIds` before they go back in. A copy with the id of a record
      // that is still in the document would be reported as a duplicate.
      const lines = assignIds(insertRemoveOps.getSelectionData(state));
      return insertRemoveOps.insertLines(lines, state, true);
    },
  ],
  ["style", (state) => applyStyle(state, addStyleAction("isBold", true))],
  [
    "colour",
    (state, random) => applyStyle(state, addStyleAction("color", random.pick(["red", "blue"]))),
  ],
  ["link", (state) => applyStyle(state, addStyleAction("hyperLink", "https://example.org"))],
  ["clear style", (state) => applyStyle(state, clearStyleAction)],
  ["row", editTable((block, [key]) => tableOps.insertNewRowBelow(block, key))],
  ["column", editTable((block, [key]) => tableOps.insertColumnOnLeft(block, key))],
  [
    "merge",
    editTable((block, keys) =>
      tableOps.isMergable(keys, block) ? tableOps.mergeCells(block, keys) : block,
    ),
  ],
  ["unmerge", editTable((block, [key]) => tableOps.unmergeCells(block, key))],
  [
    "less rows",
    editTable((block, keys) =>
      block.row > 2 ? tableOps.removeRows(block, keys.slice(0, 1)) : block,
    ),
  ],
  [
    "less columns",
    editTable((block, keys) =>
      block.column > 2 ? tableOps.removeColumns(block, keys.slice(0, 1)) : block,
    ),
  ],
];

/**
 * Functions instead of finished blocks, so that every insertion builds a new one. A shared object
 * put in twice could bring the same ids twice.
 */
const blocks: readonly (() => Block)[] = [
  formula,
  () => composite("\\frac", { value: "", sub1: "" }),
  () => composite("\\power", { powerValue: "" }),
  () => composite("\\index", { indexValue: "" }),
  () => composite("\\int"),
  () => composite("\\text", { textValue: "" }),
  () => composite("\\math-container", { mathValue: "" }, { displayMode: true }),
  () => composite("\\theorem", { theorem: "" }),
  () => composite("\\checkbox"),
  () => table("", "x"),
  () =>
    composite("\\matrix", { "0_0": "", "0_1": "", "1_0": "", "1_1": "" }, { row: 2, column: 2 }),
];

/**
 * Built anew for each paste, for the same reason as `blocks`. Among them are a line that begins
 * with a combining accent and lines without any block.
 */
const pasted: readonly (() => LineModel[])[] = [
  () => [lineOf("pasted")],
  () => [lineOf(text("bold", { isBold: true }), "plain"), lineOf("\u0301second")],
  () => [lineOf(table("p", "q"))],
  () => [lineOf("before"), lineOf(), lineOf(composite("\\theorem", { theorem: "t" }))],
  () => [lineOf()],
];

/**
 * Puts editors inside editors: the document holds the formula, the formula a fraction, and the
 * fraction a filled and an empty element. Routes can so go several levels deep.
 */
function formula(): Block {
  return composite("\\inline-math", {
    mathValue: editorOf(composite("\\frac", { value: "x", sub1: "" })),
  });
}

function table(first: string, second: string): Block {
  const cells = { "0_0": first, "0_1": second, "1_0": "", "1_1": "" };
  return composite("\\table", cells, { row: 2, column: 2 });
}

function onlyEdit(
  result: ReturnType<typeof insertRemoveOps.removeCurrent>,
): EditResult | undefined {
  // A removal may also answer with something that holds no new model. That counts as no edit, and
  // the step is skipped.
  return result && "editorModel" in result ? result : undefined;
}

function composeLastCharacter(state: EditingContext, text: string): EditResult | undefined {
  const { model, cursorSelected, leafCursorSelected } = state;
  const line = cursorSelected && modelQueries.getSelectedLineFromRoot(model, cursorSelected);
  // The character before the caret: with the caret at 3, the one at index 2 is replaced. At the
  // start of a line this is -1, where no block is expected, and the edit is left out.
  const start = (leafCursorSelected?.charIndex ?? 0) - 1;
  const block = line && modelQueries.blockFromIndex(line, start)?.block;
  // A block with a type isn't plain text and has no single character to replace; a selection is
  // left to the other edits.
  return !block || block.type || state.isInSelection()
    ? undefined
    : insertRemoveOps.replaceTextForComposition(text, start, 1, state);
}

function applyStyle(state: EditingContext, action: StyleAction): EditResult | undefined {
  // Gives nothing back without a selection, so a lone caret leads to no styling here.
  const visit = ({ editorModel, editorSelected, selection }: VisitContext) =>
    selection && {
      editorModel: {
        ...editorModel,
        lines: selectionOps.actionOnStyleForSelection(
          editorModel.lines,
          selection,
          action,
          state.isTextModeSelected(),
        ),
      },
      // Texts that are joined may join characters, and the editor corrects its routes by that.
      editorSelected: { lineIndex: editorSelected.lineIndex, charIndex: 0 },
    };
  return editorVisitor.handleEditor(state, visit, false);
}

function editTable(
  change: (block: TabularBlock, keys: [string, ...string[]]) => TabularBlock,
): Edit {
  // Wraps a change of one table into an edit. Outside a cell it does nothing. The changes for
  // rows, columns and unmerging use the first key, while merging takes all of them.
  return (state) =>
    state.isAtTabularCell() || state.isTabularCellsSelected()
      ? editorVisitor.travelForTabular(state, ({ keys, editor, selected, block }) => ({
          editorModel: modelQueries.replaceBlockInEditor(
            editor,
            selected.lineIndex,
            change(block, keys as [string, ...string[]]),
          ),
          editorSelected: { lineIndex: selected.lineIndex, charIndex: selected.charIndex },
        }))
      : undefined;
}

/** What is wrong with the document after an edit. */
function findFault(
  { model: before, cursorSelected, extendedCursorSelected }: EditingContext,
  { editorModel, editorSelected, editorExtendedSelected }: EditResult,
) {
  // `ids` gathers what the new document holds, `old` finds each earlier record by its id, and
  // `touched` names the records that the edit had reason to copy.
  const ids = new Set<string>();
  const old = new Map<string, object>();
  const touched = new Set<string>();
  if (cursorSelected) collectPath(before, cursorSelected, touched);
  // With a selection, both ends and everything between them may change, so all of that is excused
  // from the check for needless copies.
  if (cursorSelected && extendedCursorSelected) {
    collectPath(before, extendedCursorSelected, touched);
    collectSelected(before, cursorSelected, extendedCursorSelected, touched);
  }
  visitRecords(before, (record) => old.set(record.id, record));
  // Only the first fault is kept, as every later assignment uses `??=`.
  let fault: string | undefined;
  visitRecords(editorModel, (record) => {
    if (ids.has(record.id))
      fault ??= `two records have the id ${record.id}: ${JSON.stringify(record)}`;
    ids.add(record.id);
    if ("lines" in record && record.lines.length === 0) fault ??= "an editor without lines";
    if ("text" in record && !record.text) fault ??= "an empty text";
    const previous = old.get(record.id);
    // A record away from the edit must stay the same object if its content is the same. One whose
    // content did change passes. Identity is compared first, so the costly JSON is written only
    // for records that were replaced.
    const isUntouched = previous && !touched.has(record.id);
    if (isUntouched && previous !== record && JSON.stringify(previous) === JSON.stringify(record)) {
      fault ??= `an untouched record is another object: ${JSON.stringify(record)}`;
    }
  });
  // The second route is missing when the edit leaves no selection.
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
  // An edit between two blocks may extend or join either of them, so both neighbours count: at
  // index 3 these are the blocks that hold characters 3 and 2.
  const before = modelQueries.blockFromIndex(line, route.charIndex - 1)?.block;
  for (const record of [editor, line, at, before]) if (record) ids.add(record.id);
  // A route goes on only into the block at its index, never into the one before it.
  const child = at?.type === "composite" ? at.elements[route.key ?? ""] : undefined;
  if (child && route.selected) collectPath(child, route.selected, ids);
}

/** Everything in the lines that a selection covers, in the editor where its ends part. */
function collectSelected(editor: EditorModel, a: CursorRoute, b: CursorRoute, ids: Set<string>) {
  const range = new SelectionRange(a, b);
  const block = modelQueries.getBlockFromLineCharIndex(editor, a.lineIndex, a.charIndex);
  const child = block?.type === "composite" ? block.elements[a.key ?? ""] : undefined;
  // As long as both ends run through the same element, the search goes down with them. The records
  // around it are already in the set from `collectPath`.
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
  // The index may equal the number of characters, which is the place behind the last one. A line
  // with 5 characters takes 0 to 5.
  if (!line || charIndex < 0 || charIndex > modelQueries.getTotalChar(line.blocks)) return false;
  if (!selected) return true;
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  const child = block?.type === "composite" ? block.elements[key ?? ""] : undefined;
  // A deeper route needs an element under its key, and the rest of the route is checked in there
  // by the same rules.
  return !!child && isInside(child, selected);
}

function visitRecords(
  editor: EditorModel,
  visit: (record: EditorModel | LineModel | Block) => void,
): void {
  // An editor is visited before its lines, a line before its blocks and a block before what is
  // inside it. Elements without an editor are passed over.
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
 * Counts lines at every depth: two plain lines and a table with four cells of one line come to 7
 * if the table has a line to itself. Above 60, the walk discards the result and goes on with the
 * first three lines of the model before that edit.
 */
function countLines(editor: EditorModel): number {
  let count = 0;
  visitRecords(editor, (record) => {
    if ("blocks" in record) count += 1;
  });
  return count;
}

function randomRoute(editor: EditorModel, random: Random): CursorRoute {
  const lineIndex = random.below(editor.lines.length);
  const line = editor.lines[lineIndex] as LineModel;
  // The + 1 lets the caret stand behind the last character too, and gives an empty line its single
  // place, 0.
  const charIndex = random.below(modelQueries.getTotalChar(line.blocks) + 1);
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  const keys = block?.type === "composite" ? Object.keys(block.elements) : [];
  // Stops at this level if there is nothing to enter, and otherwise in one case of five, so that
  // carets also stand right before composite blocks.
  if (block?.type !== "composite" || keys.length === 0 || random.next() < 0.2)
    return { lineIndex, charIndex };
  const key = random.pick(keys);
  return {
    lineIndex,
    charIndex,
    key,
    selected: randomRoute(block.elements[key] as EditorModel, random),
  };
}

type Routes = readonly [caret: CursorRoute, other?: CursorRoute];

function randomRoutes(editor: EditorModel, random: Random): Routes {
  return [
    randomRoute(editor, random),
    random.next() < 0.4 ? randomRoute(editor, random) : undefined,
  ];
}

/** In a cell of a table, or from one cell to another. */
function cellRoutes(editor: EditorModel, random: Random): Routes {
  // Looks only at tables in the lines of the document itself. Those nested in other blocks are
  // reached through `randomRoute`.
  const tables = editor.lines.flatMap((line, lineIndex) =>
    modelQueries
      .getBlocksInfo(line)
      .filter(({ block }) => blockKinds.isTabularCompositeBlock(block))
      .map(({ block, start }) => ({ block: block as TabularBlock, lineIndex, charIndex: start })),
  );
  if (tables.length === 0) return randomRoutes(editor, random);
  const { block, ...place } = random.pick(tables);
  // Both routes share the line and index of the table and differ in the key, which makes a
  // selection of cells. If the same key is drawn twice, the selection lies inside one cell.
  const enterCell = () => {
    const key = random.pick(Object.keys(block.elements));
    return { ...place, key, selected: randomRoute(block.elements[key] as EditorModel, random) };
  };
  return [enterCell(), random.next() < 0.5 ? enterCell() : undefined];
}

/** Writing to a frozen record throws, so an edit that changes its input fails at the place. */
function deepFreeze(value: unknown): void {
  // Parts that an edit took over unchanged are frozen already, with all they hold, so each step
  // walks only through what is new.
  if (typeof value !== "object" || value === null || Object.isFrozen(value)) return;
  Object.freeze(value);
  for (const child of Object.values(value)) deepFreeze(child);
}

function createRandom(seed: number) {
  let state = seed;
  const next = () => {
    // `Math.imul` keeps the low 32 bits of the product, which an ordinary multiplication could
    // round away. `>>> 0` makes the state unsigned; a negative one would lead to negative indices.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
  // From 0 to count - 1, as `next` stays below 1: a draw of 0.5 with a count of 3 gives 1. A count
  // of 0 also gives 0, so `pick` needs a list that isn't empty.
  const below = (count: number) => Math.floor(next() * count);
  return { next, below, pick: <T>(items: readonly T[]): T => items[below(items.length)] as T };
}
