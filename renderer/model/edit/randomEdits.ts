/*
 * Supplies the material for random walks through the editor: a seeded generator, a list of edits,
 * places to apply them at, and a search for content that stands where it may not. An edit takes
 * the editing state and the generator and returns a result, or undefined where it doesn't apply.
 * Places are drawn from the current document, so they fit its lines, blocks and cells. All chance
 * comes from the generator that is passed in, which is what lets a walk be repeated.
 */
import { blockKinds } from "../records/blockKinds.ts";
import { assignIds } from "../records/idAssigner.ts";
import { setModelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { placeRules } from "../records/placeRules.ts";
import type {
  Block,
  CursorRoute,
  EditingContext,
  EditorModel,
  EditResult,
  LineModel,
  ListType,
  TabularBlock,
  VisitContext,
} from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { addStyleAction, clearStyleAction, type StyleAction } from "../styles/styleActions.ts";
import { tableOps } from "../tables/tableOps.ts";
import { composite, editorOf, lineOf, text } from "./editorFixture.ts";
import { editorVisitor } from "./editorVisitor.ts";
import { insertRemoveOps } from "./insertRemoveOps.ts";
import { pasteAdapter } from "./pasteAdapter.ts";
import { selectionOps } from "./selectionOps.ts";

// Arbitrary edits for tests that walk through many of them.

export function registerTestSymbols(): void {
  // Metadata exists for these two names alone; any other command gets undefined from the lookup.
  const all = { onRemove: "all" } as const;
  setModelNeighbours({
    getMetaDataByName: (name) =>
      name === "\\frac" || name === "\\power"
        ? { text: name, elements: { value: all, sub1: all, powerValue: { onRemove: "only" } } }
        : undefined,
  });
}

/**
 * The same seed gives the same numbers in the same order. From seed 0 the first state is
 * 1013904223, so next() gives about 0.236 and below(10) gives 2.
 */
export function createRandom(seed: number) {
  let state = seed;
  const next = () => {
    // Math.imul returns a signed number. Without the unsigned shift the state could turn negative,
    // and so could the indexes made from it.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
  // Gives 0 to count - 1. For a count of 0 it gives 0, so pick returns undefined from an empty
  // list in spite of its type.
  const below = (count: number) => Math.floor(next() * count);
  return { next, below, pick: <T>(items: readonly T[]): T => items[below(items.length)] as T };
}

export type Random = ReturnType<typeof createRandom>;
/**
 * Undefined means that the edit has nothing to do at this place, which is no failure.
 */
type Edit = (state: EditingContext, random: Random) => EditResult | undefined;

/**
 * Several of these are one character made of more than one code unit. The accent and the joiner on
 * their own attach to what stands before them: the lone accent typed behind "a" adds a code unit
 * but no character.
 */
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
 * Each entry is equally likely, so typing, which is listed twice, comes up twice as often as any
 * other. The list calls editTable while it is being built, which works because function
 * declarations are hoisted. The blocks and pasted lines further down are constants, and may be
 * used just inside the callbacks, which run later.
 */
export const edits: readonly (readonly [name: string, edit: Edit])[] = [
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
    "paste as it fits",
    (state, random) => {
      // Here the lines are first adapted to the place, where the plain paste above inserts them as
      // they are.
      const { lines } = pasteAdapter.fit(random.pick(pasted)(), state);
      return insertRemoveOps.insertLines(lines, state);
    },
  ],
  [
    "cut and paste",
    (state) => {
      // A wholly selected line is taken as the very object that stands in the document, so its ids
      // are assigned anew before it goes back in.
      const lines = assignIds(insertRemoveOps.getSelectionData(state));
      return insertRemoveOps.insertLines(lines, state);
    },
  ],
  ["style", (state) => applyStyle(state, addStyleAction("isBold", true))],
  [
    "colour",
    (state, random) => applyStyle(state, addStyleAction("color", random.pick(["red", "blue"]))),
  ],
  ["link", (state) => applyStyle(state, addStyleAction("hyperLink", "https://example.org"))],
  ["clear style", (state) => applyStyle(state, clearStyleAction)],
  ["list", (state) => changeLine(state, "order")],
  ["heading", (state) => changeLine(state, "section")],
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
 * Functions rather than finished blocks: a shared block would bring the same id into the document
 * each time it was picked.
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
  () => composite("\\page-break"),
  () => table("", "x"),
  () =>
    composite("\\matrix", { "0_0": "", "0_1": "", "1_0": "", "1_1": "" }, { row: 2, column: 2 }),
];

/**
 * Among them are an empty line, a line that holds nothing but a table, and one that begins with a
 * lone accent.
 */
const pasted: readonly (() => LineModel[])[] = [
  () => [lineOf("pasted")],
  () => [lineOf(text("bold", { isBold: true }), "plain"), lineOf("\u0301second")],
  () => [lineOf(table("p", "q"))],
  () => [lineOf("before"), lineOf(), lineOf(composite("\\theorem", { theorem: "t" }))],
  () => [lineOf()],
];

export function formula(): Block {
  return composite("\\inline-math", {
    mathValue: editorOf(composite("\\frac", { value: "x", sub1: "" })),
  });
}

/**
 * Keys are row_column, so the two texts fill the first row and the second row stays empty. The row
 * and column counts have to match the keys.
 */
export function table(first: string, second: string): Block {
  const cells = { "0_0": first, "0_1": second, "1_0": "", "1_1": "" };
  return composite("\\table", cells, { row: 2, column: 2 });
}

/**
 * A removal can also answer with something that holds no new document. For the walk that counts as
 * no edit.
 */
function onlyEdit(
  result: ReturnType<typeof insertRemoveOps.removeCurrent>,
): EditResult | undefined {
  return result && "editorModel" in result ? result : undefined;
}

/**
 * Acts as an input method that replaces the character just typed: with the caret at 3, one
 * character from index 2 on gives way to the text.
 */
function composeLastCharacter(state: EditingContext, text: string): EditResult | undefined {
  const { model, cursorSelected, leafCursorSelected } = state;
  const line = cursorSelected && modelQueries.getSelectedLineFromRoot(model, cursorSelected);
  const start = (leafCursorSelected?.charIndex ?? 0) - 1;
  const block = line && modelQueries.blockFromIndex(line, start)?.block;
  // Text blocks are the ones without a type. Composition is left out for other blocks and while
  // something is selected.
  return !block || block.type || state.isInSelection()
    ? undefined
    : insertRemoveOps.replaceTextForComposition(text, start, 1, state);
}

function applyStyle(state: EditingContext, action: StyleAction): EditResult | undefined {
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

function changeLine(state: EditingContext, listType: ListType): EditResult | undefined {
  return editorVisitor.handleEditor(
    state,
    ({ editorModel, editorSelected }) => {
      // Lines other than the caret's stay the same objects, as the walk demands of records that an
      // edit has no reason to touch.
      const lines = editorModel.lines.map((line, index) =>
        index === editorSelected.lineIndex ? blockStyles.setListType(line, listType, true) : line,
      );
      // Leaves out the key and the inner route, so the caret stays on this level of the document.
      const { lineIndex, charIndex } = editorSelected;
      return { editorModel: { ...editorModel, lines }, editorSelected: { lineIndex, charIndex } };
    },
    false,
  );
}

/**
 * Turns a change of a table into an edit. The change gets the keys of the selected cells, at least
 * one, and may return the block as it is when it doesn't fit.
 */
function editTable(
  change: (block: TabularBlock, keys: [string, ...string[]]) => TabularBlock,
): Edit {
  // Afterwards the caret stands at the table itself and not in a cell, since the cell it was in
  // may have been merged or removed.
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

/** What may not stand as it does. */
export function findUnlawful(editor: EditorModel, isDocument = true): string | undefined {
  for (const { blocks, style } of editor.lines) {
    const fillsLine = blocks.some(blockKinds.isSingeLineBlock);
    // Such a block must be alone in its line; even a text beside it counts as a fault.
    if (fillsLine && blocks.length > 1)
      return "something stands beside a block that fills its line";
    if (style?.listType === "section" && (fillsLine || !isDocument))
      return "no place for a heading";
    for (const block of blocks) {
      if (!blockKinds.isComposite(block)) continue;
      for (const [key, inner] of Object.entries(block.elements)) {
        // The search goes down into text content alone, and there a heading is a fault at any
        // depth, because the inner call no longer counts as the document.
        const isText = placeRules.kindInside(block, key) === "text";
        const fault = isText && inner && findUnlawful(inner, false);
        if (fault) return fault;
      }
    }
  }
  return undefined;
}

function randomRoute(editor: EditorModel, random: Random): CursorRoute {
  const lineIndex = random.below(editor.lines.length);
  const line = editor.lines[lineIndex] as LineModel;
  // One more than the number of characters, so that the place behind the last one can come up. An
  // empty line gives 0.
  const charIndex = random.below(modelQueries.getTotalChar(line.blocks) + 1);
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  const elements = block?.type === "composite" ? block.elements : {};
  const keys = Object.keys(elements).filter((key) => elements[key]);
  // One time in five the route stops at the composite instead of entering it. That number is drawn
  // only if there is an element to enter.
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

/**
 * Without the second route it is a caret. The second may lie before or behind the first, and on
 * another level.
 */
type Routes = readonly [caret: CursorRoute, other?: CursorRoute];

function randomRoutes(editor: EditorModel, random: Random): Routes {
  return [
    randomRoute(editor, random),
    random.next() < 0.4 ? randomRoute(editor, random) : undefined,
  ];
}

/** A caret or a selection, often in a table. */
export const pickRoutes = (editor: EditorModel, random: Random): Routes =>
  random.next() < 0.3 ? cellRoutes(editor, random) : randomRoutes(editor, random);

/** In a cell of a table, or from one cell to another. */
function cellRoutes(editor: EditorModel, random: Random): Routes {
  const tables = editor.lines.flatMap((line, lineIndex) =>
    modelQueries
      .getBlocksInfo(line)
      .filter(({ block }) => blockKinds.isTabularCompositeBlock(block))
      .map(({ block, start }) => ({ block: block as TabularBlock, lineIndex, charIndex: start })),
  );
  // Edits may have removed the last table, so any place will do then.
  if (tables.length === 0) return randomRoutes(editor, random);
  // Both ends share the line and the index of the table and differ from the key on.
  const { block, ...place } = random.pick(tables);
  const enterCell = () => {
    const key = random.pick(Object.keys(block.elements));
    return { ...place, key, selected: randomRoute(block.elements[key] as EditorModel, random) };
  };
  // The second cell may be the same as the first, which selects within one cell. While there is a
  // table, pickRoutes gives two ends in 0.3 × 0.5 + 0.7 × 0.4 = 43 of 100 cases.
  return [enterCell(), random.next() < 0.5 ? enterCell() : undefined];
}
