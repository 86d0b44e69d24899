import { modelFactory } from "../../model/modelFactory.ts";
import { modelQueries } from "../../model/modelQueries.ts";
import { tableOps } from "../../model/tableOps.ts";
import { tabularKeys } from "../../model/tabularKeys.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  ElementMap,
  LineModel,
  TabularBlock,
} from "../../model/types.ts";
import type { Entity } from "./types.ts";

/** What blocks have of editors and lists. */
interface SharedBlock extends CompositeBlock {
  readonly ___tempElements?: ElementMap | undefined;
  readonly shapes?: readonly Shape[] | undefined;
  readonly connections?: readonly Entity[] | undefined;
}

interface Shape extends Entity {
  readonly entities?: readonly Shape[] | undefined;
}

/** Records that were found whole. They never change, so a merge costs only what it has touched. */
const whole = new WeakSet<object>();

/**
 * Mends what no single change has broken. Two people may each delete one of two lines, and together
 * leave none: every editor gets a line and every table a row and a column. Or both undo the same
 * deletion: of what came back twice the first stays, which everybody who has both agrees on.
 */
export function repairMergedEditor(editor: EditorModel): EditorModel {
  return repair(editor, (each) => {
    const lines = changeAll(keepFirst(each.lines), repairLine);
    if (lines.length > 0) return lines === each.lines ? each : { ...each, lines };
    return { ...each, lines: [modelFactory.createEmptyLine()] };
  });
}

const repairLine = (line: LineModel): LineModel =>
  repair(line, (each) => {
    const blocks = changeAll(keepFirst(each.blocks), repairBlock);
    return blocks === each.blocks ? each : { ...each, blocks };
  });

function repairBlock(block: Block): Block {
  if (block.type !== "composite") return block;
  return repair(block as SharedBlock, (each) => {
    const table = each.row === undefined ? each : repairTable(each as TabularBlock);
    const { ___tempElements, hiddenData, shapes, connections } = each;
    const fields: Partial<SharedBlock> = {
      elements: repairElements(table.elements),
      ...(___tempElements && { ___tempElements: repairElements(___tempElements) }),
      ...(hiddenData && { hiddenData: repairMergedEditor(hiddenData) }),
      ...(shapes && { shapes: repairShapes(shapes) }),
      ...(connections && { connections: keepFirst(connections) }),
    };
    const isWhole = Object.entries(fields).every(
      ([key, value]) => value === each[key as keyof SharedBlock],
    );
    return isWhole ? each : { ...table, ...fields };
  });
}

const repairShapes = (shapes: readonly Shape[]): readonly Shape[] =>
  changeAll(keepFirst(shapes), (shape) => {
    const entities = shape.entities && repairShapes(shape.entities);
    return entities === shape.entities ? shape : { ...shape, entities };
  });

function repairTable(table: TabularBlock): TabularBlock {
  if (table.row === 0 || table.column === 0) return fillTable(table);
  const twice = findRowTwice(table);
  return twice === undefined
    ? table
    : repairTable(tableOps.removeRows(table, [tabularKeys.getKeyFromRowCol(twice, 0)]));
}

/** A row whose cells all stand in an earlier one, apart from empty ones. */
function findRowTwice(table: TabularBlock): number | undefined {
  const rowOfCell = new Map<string, number>();
  for (let row = 0; row < table.row; row += 1) {
    const keys = tabularKeys.getAllKeysFromRow(table, row);
    const cells = keys.flatMap((key) => table.elements[key] ?? []);
    const earlier = cells.map(({ id }) => rowOfCell.get(id));
    const isTwice = cells.every(
      (cell, index) => earlier[index] !== undefined || modelQueries.isEditorEmpty(cell),
    );
    if (isTwice && earlier.some((index) => index !== undefined)) return row;
    for (const { id } of cells) rowOfCell.set(id, row);
  }
  return undefined;
}

function fillTable(table: TabularBlock): TabularBlock {
  const [row, column] = [Math.max(table.row, 1), Math.max(table.column, 1)];
  const range = { minRow: 0, minCol: 0, maxRow: row - 1, maxCol: column - 1 };
  const cells = tabularKeys
    .getKeysOfRange(range)
    .map((key) => [key, modelFactory.createEmptyEditor()] as const);
  return { ...table, row, column, elements: { ...Object.fromEntries(cells), ...table.elements } };
}

function repairElements(elements: ElementMap): ElementMap {
  const changed = Object.entries(elements).flatMap(([key, editor]) => {
    // Not everything among the elements of old documents is an editor.
    const repaired = editor?.lines ? repairMergedEditor(editor) : editor;
    return repaired === editor ? [] : [[key, repaired] as const];
  });
  return changed.length > 0 ? { ...elements, ...Object.fromEntries(changed) } : elements;
}

function repair<T extends object>(record: T, change: (record: T) => T): T {
  if (whole.has(record)) return record;
  const repaired = change(record);
  whole.add(repaired);
  return repaired;
}

function changeAll<T>(items: readonly T[], change: (item: T) => T): readonly T[] {
  const changed = items.map(change);
  return changed.every((item, index) => item === items[index]) ? items : changed;
}

function keepFirst<T extends Entity | Block>(items: readonly T[]): readonly T[] {
  const ids = new Set<string>();
  const kept = items.filter((item) => {
    // Texts are no items of their own: they are shared by character.
    if ("text" in item && !item.type) return true;
    const isFirst = !ids.has(item.id);
    ids.add(item.id);
    return isFirst;
  });
  return kept.length === items.length ? items : kept;
}
