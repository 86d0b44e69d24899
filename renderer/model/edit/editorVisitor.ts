/*
 * Takes an edit down the cursor route to the editor where it happens and rebuilds the editors
 * above from the answer. handleAtEditor and handleChildEditor call each other once per level; a
 * Level gathers what is learnt on the way down, while the Walk stays the same. An operation
 * answers with a changed editor, with nothing, which drops the edit, or with an uplevelHandler,
 * which the next level up calls with its own editor. travelForTabular uses that last answer to
 * climb out of a cell to its table. encloseSelection tries the selected cells one by one before it
 * falls back to the ordinary walk.
 */
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditingContext,
  EditNotes,
  EditorModel,
  EditResult,
  LineModel,
  SelectionContext,
  TabularBlock,
  UplevelRequest,
  VisitContext,
  VisitResult,
} from "../records/types.ts";
import { emptyLineFormat } from "../styles/emptyLineFormat.ts";
import { tableOps } from "../tables/tableOps.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { lineOps } from "./lineOps.ts";
import { SelectionRange } from "./SelectionRange.ts";
import { selectionOps } from "./selectionOps.ts";
import { typedFormat } from "./typedFormat.ts";

// An edit names its place by a route. The visitor follows it down to the innermost editor, removes
// a selection on the way, lets the operation change that editor, and puts the result back into
// every level above. Whatever the route does not pass stays the same object.

type Visit = (context: VisitContext) => VisitResult;

/** The table that an operation works on, and the editor that holds it. */
export interface TabularVisit {
  readonly keys: readonly string[];
  readonly editor: EditorModel;
  /**
   * The route at the level of `editor`: its line and character lead to the table, its key names a
   * cell.
   */
  readonly selected: CursorRoute;
  readonly block: TabularBlock;
  /**
   * Counts blocks in the line, whereas `selected.charIndex` counts caret positions, so the two
   * can't replace each other.
   */
  readonly blockIndex: number;
}

export const editorVisitor = {
  handleEditor,
  encloseSelection,
  travelForTabular,
  updateLineToVisitResult: (
    context: VisitContext,
    line: LineModel,
    selected: CursorRoute,
    customData?: EditNotes,
  ): EditResult => updateLinesToVisitResult(context, [line], selected, customData),
  updateLinesToVisitResult,
};

interface Walk {
  readonly visit: Visit;
  /**
   * When false, the operation gets the editor untouched, together with both ends of the selection.
   */
  readonly removesSelection: boolean;
  /**
   * Asks for the selected lines even if they are several. Without it `removedLines` is filled only
   * for a selection within one line.
   */
  readonly collectsRemovedLines: boolean;
}

/**
 * What one step of the walk knows about the editor it has reached. Each step down makes a new one.
 */
interface Level {
  readonly editor: EditorModel;
  readonly selected: CursorRoute;
  /**
   * The other end of the selection, cut to this level like `selected`. It is absent for a bare
   * caret and after cells were emptied.
   */
  readonly extended?: CursorRoute | undefined;
  /**
   * The composites passed so far, outermost first. The last one holds this editor, and at the root
   * there is none.
   */
  readonly ancestors: readonly CompositeBlock[];
  readonly key?: string | undefined;
  /** The walk goes on inside a table whose selected cells have just been emptied. */
  readonly hasEmptiedCells?: boolean | undefined;
  /**
   * Looked up before the cells were emptied, because their content can't be read from the new
   * model any more.
   */
  readonly firstRemoved?: Block | undefined;
}

/** Runs `visit` on the innermost editor. The result holds the root; none when nothing changes. */
function handleEditor(
  context: SelectionContext,
  visit: Visit,
  removesSelection = true,
  collectsRemovedLines = false,
): EditResult | undefined {
  if (!context.cursorSelected) return undefined;
  const result = handleAtEditor(
    {
      editor: context.model,
      selected: context.cursorSelected,
      extended: context.extendedCursorSelected,
      ancestors: [],
    },
    { visit, removesSelection, collectsRemovedLines },
  );
  // Above the root nobody can finish the edit.
  return isUpperResult(result) ? undefined : result;
}

/** For what goes around the selected lines, or in each selected cell around its content. When `visit`
 * gives nothing, something of that can't stand in there: it stays, and the user is told. */
function encloseSelection(
  context: EditingContext,
  visit: (context: VisitContext) => EditResult | undefined,
): EditResult | undefined {
  const { cursorSelected, extendedCursorSelected, model } = context;
  // encloseCells gives nothing for other selections, and also when every selected cell is empty.
  // The ordinary walk then runs with removal and with the removed lines collected.
  const edit = encloseCells(context, visit) ?? handleEditor(context, visit, true, true);
  if (edit || !cursorSelected || !extendedCursorSelected) return edit;
  // The same model with both ends of the selection, so that nothing moves and only the message is
  // new.
  return {
    editorModel: model,
    editorSelected: cursorSelected,
    editorExtendedSelected: extendedCursorSelected,
    customData: { message: refusal },
  };
}

const refusal = "Something in the selection can't stand there, so it stays as it is.";

/**
 * Gives each selected cell that has content its own run of `visit`, and puts the changed table
 * back in one edit.
 */
function encloseCells(
  context: EditingContext,
  visit: (context: VisitContext) => EditResult | undefined,
): EditResult | undefined {
  if (!context.isTabularCellsSelected()) return undefined;
  return travelForTabular(context, ({ block, blockIndex, editor, keys, selected }) => {
    const { charIndex, lineIndex } = selected;
    let caret: CursorRoute | undefined;
    let isRefused = false;
    const grid = tableOps.modifyEditors(block, keys, (cell, key) => {
      if (modelQueries.isEditorEmpty(cell)) return cell;
      // The cell is presented as if its selection had just been removed: its first line stays
      // without blocks, and all its old lines are handed over as `removedLines`.
      const edit = visit({
        editorModel: { ...cell, lines: cell.lines.slice(0, 1).map(withoutBlocks) },
        editorSelected: { lineIndex: 0, charIndex: 0 },
        usedToHasSelection: true,
        removedLines: cell.lines,
        removedSelectionWithOneLineChanged: true,
        compositeParent: block,
        compositeKey: key,
      });
      if (!edit) {
        isRefused = true;
        // A refused cell gets the caret only while no other cell has it. Without this, a table in
        // which all cells refuse would give no edit and so no message.
        caret ??= { lineIndex, charIndex, key, selected: { lineIndex: 0, charIndex: 0 } };
        return cell;
      }
      // Each filled cell takes the caret over, so the last one keeps it, even if an earlier cell
      // was refused.
      caret = { lineIndex, charIndex, key, selected: edit.editorSelected };
      return edit.editorModel;
    });
    return (
      caret && {
        editorModel: lineOps.replaceBlockInEditor(editor, grid, lineIndex, blockIndex),
        editorSelected: caret,
        customData: isRefused ? { message: refusal } : undefined,
      }
    );
  });
}

const withoutBlocks = (line: LineModel): LineModel => ({ ...line, blocks: [] });

/**
 * Decides what happens at this level: the selection parts here, the route goes deeper, or the
 * operation runs.
 */
function handleAtEditor(level: Level, walk: Walk): VisitResult {
  const { editor, selected, extended, ancestors, key } = level;
  const range = extended && new SelectionRange(selected, extended);
  // Must come before the look at `selected.selected`. With ends in cells 0_0 and 0_1 of one table
  // both routes go deeper, but the selection spans cells and belongs to this level.
  if (range && !range.isCurrentLevelSameRoute()) return handleSelection(level, range, walk);
  if (selected.selected) return handleChildEditor(level, walk);
  return walk.visit({
    editorModel: editor,
    editorSelected: selected,
    usedToHasSelection: !!level.hasEmptiedCells,
    removedSelectionWithOneLineChanged: !!level.hasEmptiedCells,
    firstRemoved: level.firstRemoved,
    compositeParent: ancestors.at(-1),
    compositeKey: key,
  });
}

/** The two ends of the selection part in this editor. */
function handleSelection(level: Level, selection: SelectionRange, walk: Walk): VisitResult {
  const { editor, ancestors, key } = level;
  const { collectsRemovedLines, removesSelection } = walk;
  // Settled before anything is removed, so that the removal, the collected lines and the first
  // removed block all speak of the same range.
  const range = findMeant(selection, editor.lines, walk);
  const { fromSelected, toSelected } = range;
  const editorModel = removesSelection
    ? { ...editor, lines: selectionOps.removeSelection(editor.lines, range) }
    : editor;

  if (removesSelection && range.isTabularRoute()) {
    // Cells are emptied but the table stays, so the caret goes to the start of one of them and not
    // beside the table.
    const selected = {
      ...fromSelected,
      key: tabularKeys.getTabularMinKey(fromSelected.key ?? "", toSelected.key ?? ""),
      selected: { lineIndex: 0, charIndex: 0 },
    };
    // Read from the old lines, since `editorModel` already has the emptied cells.
    const [table] = range.getBlocks(editor.lines) as readonly [TabularBlock];
    const firstRemoved = emptyLineFormat.findFirst(table.elements[selected.key]?.lines ?? []);
    // Without `extended`, the next level sees a bare caret and runs the operation there.
    // `hasEmptiedCells` tells it that a selection has gone.
    const emptied = { editor: editorModel, selected, ancestors, key };
    return handleChildEditor({ ...emptied, hasEmptiedCells: true, firstRemoved }, walk);
  }

  const isOneLine = range.isCurrentLevelSameLine();
  // After a removal the caret is cut to line and character, as a deeper route could lead into a
  // block that is gone. `removedLines` and `firstRemoved` come from the old lines. Inside a
  // composite the removal counts as a change of one line, however many lines it took.
  return walk.visit({
    editorModel,
    editorSelected: removesSelection
      ? { lineIndex: fromSelected.lineIndex, charIndex: fromSelected.charIndex }
      : fromSelected,
    editorExtendedSelected: removesSelection ? undefined : toSelected,
    selection: removesSelection ? undefined : range,
    usedToHasSelection: true,
    removedLines:
      collectsRemovedLines || isOneLine
        ? selectionOps.getSelectionData(editor.lines, range)
        : undefined,
    firstRemoved:
      removesSelection && !typedFormat.beginsAnew(editor, editorModel)
        ? (range.getBlocks(editor.lines)[0] ??
          emptyLineFormat.findLetter(
            editor.lines.slice(range.fromLineIndex, range.toLineIndex + 1),
          ))
        : undefined,
    removedSelectionWithOneLineChanged: removesSelection && (ancestors.length > 0 || isOneLine),
    compositeParent: ancestors.at(-1),
    compositeKey: key,
  });
}

/**
 * Narrows the drawn selection to what the operation should act on.
 */
function findMeant(
  selection: SelectionRange,
  lines: readonly LineModel[],
  { collectsRemovedLines, removesSelection }: Walk,
): SelectionRange {
  // What is taken away to be put into something else
  if (removesSelection && collectsRemovedLines) return selection.withoutOuterBreaks(lines);
  // A walk that neither removes nor collects, such as the one of travelForTabular, keeps the
  // selection exactly as drawn.
  return removesSelection || collectsRemovedLines ? selection.withoutFixedBreaks(lines) : selection;
}

/**
 * Goes one level down through the composite at the caret and, on the way back, puts the changed
 * child into a copy of this editor.
 */
function handleChildEditor(level: Level, walk: Walk): VisitResult {
  const { editor, selected, extended, ancestors, hasEmptiedCells, firstRemoved } = level;
  const { lineIndex, charIndex, key = "" } = selected;
  const line = editor.lines[lineIndex];
  const found = line && modelQueries.blockFromIndex(line, charIndex);
  // A route that doesn't fit the model, or that ends here, gives nothing, and with that the whole
  // edit is dropped.
  if (found?.block.type !== "composite" || !selected.selected) return undefined;
  const { block, blockIndex } = found;
  const child = block.elements[key];
  if (!child) return undefined;

  const result = handleAtEditor(
    {
      editor: child,
      selected: selected.selected,
      extended: extended?.selected,
      ancestors: [...ancestors, block],
      key,
      hasEmptiedCells,
      firstRemoved,
    },
    walk,
  );
  // Tested before rebuilding, because a request has no `editorModel`. What the handler returns
  // counts as this level's result, so it may be another request that climbs further.
  if (isUpperResult(result)) {
    return result.uplevelHandler({
      editorSelected: selected,
      editorModel: editor,
      childSelectedBlock: block,
      childSelectedBlockIndex: blockIndex,
    });
  }
  if (!result) return undefined;
  const path = ["lines", lineIndex, "blocks", blockIndex, "elements", key];
  const innerExtended = result.editorExtendedSelected;
  // The other fields of the result, such as `customData`, pass up unchanged. The second end
  // survives only if there was one on the way down and the operation returned one.
  return {
    ...result,
    editorModel: immutableUpdate.setFromProps(editor, path, result.editorModel),
    editorSelected: immutableUpdate.setProp(selected, "selected", result.editorSelected),
    editorExtendedSelected:
      extended && innerExtended ? { ...extended, selected: innerExtended } : undefined,
  };
}

function isUpperResult(result: VisitResult): result is UplevelRequest {
  return !!result && "uplevelHandler" in result;
}

/** Runs `visitTable` on the table of the selected cells, or of the cell that the caret is in. */
function travelForTabular(
  context: EditingContext,
  visitTable: (visit: TabularVisit) => VisitResult,
): EditResult | undefined {
  const keys = tableOps.getTabularKeysSelected(context);
  // Finds the composite at the route in the given editor, and gives nothing if there is none.
  const visitAt = (editor: EditorModel, selected: CursorRoute): VisitResult => {
    const line = editor.lines[selected.lineIndex];
    const found = line && modelQueries.blockFromIndex(line, selected.charIndex);
    if (found?.block.type !== "composite") return undefined;
    const { block, blockIndex } = found;
    return visitTable({ keys, editor, selected, block: block as TabularBlock, blockIndex });
  };
  // The caret may stand deeper, in a fraction inside the cell.
  const climbToTable = (): UplevelRequest => ({
    // With the caret in a fraction in cell 0_1, the cell's editor is asked first. The key there
    // belongs to the fraction, so the climb goes on; the editor above has the key 0_1, and the
    // table is found. Outside a table the climb ends above the root without an edit.
    uplevelHandler: ({ editorModel, editorSelected }) =>
      tabularKeys.isKeyInTabularFormat(editorSelected.key ?? "")
        ? visitAt(editorModel, editorSelected)
        : climbToTable(),
  });
  // With several cells selected the walk already stops at the editor that holds the table. With
  // one it ends inside the cell and has to climb.
  const visit: Visit =
    keys.length > 1
      ? ({ editorModel, editorSelected }) => visitAt(editorModel, editorSelected)
      : climbToTable;
  // Nothing is removed, so `visitTable` sees the cells with their content.
  return handleEditor(context, visit, false);
}

/** The editor with the caret's line replaced by the given lines. */
function updateLinesToVisitResult(
  { editorModel, editorSelected }: VisitContext,
  lines: readonly LineModel[],
  selected: CursorRoute,
  customData?: EditNotes,
): EditResult {
  // One line goes and any number may come, so lines below can shift. `selected` is taken as given
  // and has to fit the new lines.
  const changed = immutableUpdate.spliceInsArr(
    editorModel.lines,
    editorSelected.lineIndex,
    1,
    lines,
  );
  return {
    editorModel: { ...editorModel, lines: changed },
    editorSelected: selected,
    customData,
  };
}
