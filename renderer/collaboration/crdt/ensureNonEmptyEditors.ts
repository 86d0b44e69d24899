/*
 * Restores the minimum content of an editor after a merge, going down through lines, blocks and
 * the editors nested in composite blocks and rebuilding on the way up. A level with nothing to
 * repair hands back the very object it got, and the level above compares by identity to decide
 * whether it needs a copy. Finished records are remembered in a shared weak set, so later calls
 * stop at the first one they know.
 */
import { modelFactory } from "../../model/modelFactory.ts";
import { tabularKeys } from "../../model/tabularKeys.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  ElementMap,
  LineModel,
  TabularBlock,
} from "../../model/types.ts";

interface WithSetAsideElements extends CompositeBlock {
  readonly ___tempElements?: ElementMap | undefined;
}

/** Records that were found whole. They never change, so a merge costs only what it has touched. */
const whole = new WeakSet<object>();

/**
 * Two people may each delete one of two lines, and together leave none. Every editor has at least
 * one line and every table a row and a column.
 */
export function ensureNonEmptyEditors(editor: EditorModel): EditorModel {
  return repair(editor, (each) => {
    const lines = repairAll(each.lines, repairLine);
    if (lines.length > 0) return lines === each.lines ? each : { ...each, lines };
    return { ...each, lines: [modelFactory.createEmptyLine()] };
  });
}

const repairLine = (line: LineModel): LineModel =>
  repair(line, (each) => {
    const blocks = repairAll(each.blocks, repairBlock);
    return blocks === each.blocks ? each : { ...each, blocks };
  });

function repairBlock(block: Block): Block {
  if (block.type !== "composite") return block;
  return repair(block as WithSetAsideElements, (each) => {
    // Only a count of exactly 0 leads to filling; a composite block that has no counts passes
    // through as it is.
    const filled = each.row === 0 || each.column === 0 ? fillTable(each as TabularBlock) : each;
    const elements = repairElements(filled.elements);
    const aside = each.___tempElements && repairElements(each.___tempElements);
    const hiddenData = each.hiddenData && ensureNonEmptyEditors(each.hiddenData);
    if (
      elements === each.elements &&
      aside === each.___tempElements &&
      hiddenData === each.hiddenData
    ) {
      return each;
    }
    return {
      ...filled,
      elements,
      ...(aside && { ___tempElements: aside }),
      ...(hiddenData && { hiddenData }),
    };
  });
}

function fillTable(table: TabularBlock): TabularBlock {
  const [row, column] = [Math.max(table.row, 1), Math.max(table.column, 1)];
  const range = { minRow: 0, minCol: 0, maxRow: row - 1, maxCol: column - 1 };
  const cells = tabularKeys
    .getKeysOfRange(range)
    .map((key) => [key, modelFactory.createEmptyEditor()] as const);
  // Existing elements are spread last, so they win over the empty editors made for the same keys.
  // Row 0 and column 3 become 1 and 3, and the range covers row 0, columns 0 to 2.
  return { ...table, row, column, elements: { ...Object.fromEntries(cells), ...table.elements } };
}

function repairElements(elements: ElementMap): ElementMap {
  const changed = Object.entries(elements).flatMap(([key, editor]) => {
    // Not everything among the elements of old documents is an editor.
    const repaired = editor?.lines ? ensureNonEmptyEditors(editor) : editor;
    return repaired === editor ? [] : [[key, repaired] as const];
  });
  return changed.length > 0 ? { ...elements, ...Object.fromEntries(changed) } : elements;
}

function repair<T extends object>(record: T, change: (record: T) => T): T {
  if (whole.has(record)) return record;
  const repaired = change(record);
  // The result is remembered, not the record passed in: a record that needed repair is repaired
  // anew if it comes again.
  whole.add(repaired);
  return repaired;
}

function repairAll<T>(items: readonly T[], change: (item: T) => T): readonly T[] {
  const repaired = items.map(change);
  // Handing back the old array when no item changed is what lets callers test with ===.
  return repaired.every((item, index) => item === items[index]) ? items : repaired;
}
