import {
  blockContents,
  type ContentPlace,
  type HeldEditor,
} from "../../model/records/blockContents.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  TabularBlock,
} from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { defaultSiteOperation } from "./CrdtCommon.ts";
import { isBlockChar, isTextBlock } from "./charUnits.ts";
import { compareSiteOperation, siteOperationOfItem } from "./crdtIdentifiers.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
import { identityOf } from "./entityItems.ts";
import { fieldOf, findElement, type Node, nodeOf } from "./placedEditor.ts";
import type { Entity, NodeOf, SiteOperation } from "./types.ts";

/** What blocks have of lists. */
interface SharedBlock extends CompositeBlock {
  readonly shapes?: readonly Shape[] | undefined;
  readonly connections?: readonly Entity[] | undefined;
}

interface Shape extends Entity {
  readonly entities?: readonly Shape[] | undefined;
}

/**
 * Mends what no single change has broken. Two people may each delete one of two lines, and together
 * leave none: every editor gets a line and every table a row and a column. Or both undo the same
 * deletion: of what came back twice the later copy stays. Never the earlier one, whose deletion may
 * only be late.
 */
export const repairMergedEditor = ({ editor, crdt }: PlacedDocument): EditorModel =>
  repairEditor(editor, crdt?.editor);

/** Nodes of records that were found whole, so that a merge costs only what it has touched. */
const whole = new WeakSet<object>();

/** What has no node is as somebody made it. */
function repair<T>(record: T, node: Node, change: (node: NonNullable<Node>) => T): T {
  if (!node || whole.has(node)) return record;
  const repaired = change(node);
  if (repaired === record) whole.add(node);
  return repaired;
}

function repairEditor<E extends HeldEditor>(editor: E, node: Node): E {
  return repair(editor, node, () => {
    const entries = nodeOf("enl", fieldOf(node, "lines"))?.[1];
    if (!entries) return editor;
    const repaired = editor.lines.map((line, index) => repairLine(line, entries[index]?.vl));
    const lines = keepLatest(editor.lines, repaired, entries.map(identityOf));
    if (lines.length === 0) return { ...editor, lines: [modelFactory.createEmptyLine()] };
    return lines === editor.lines ? editor : { ...editor, lines };
  });
}

function repairLine(line: LineModel, node: Node): LineModel {
  return repair(line, node, () => {
    const content = nodeOf("blocks", fieldOf(node, "blocks"))?.[1];
    if (!content) return line;
    const chars = content.chars.filter(isBlockChar);
    const known = new Set<string>();
    let next = 0;
    const blocks = line.blocks.flatMap((block) => {
      const char = isTextBlock(block) ? undefined : chars[next++];
      if (!char) return block;
      // The first one stays, as it does with the text around it.
      if (known.has(block.id)) return [];
      known.add(block.id);
      return repairBlock(block, char[3].crdt);
    });
    const isWhole =
      blocks.length === line.blocks.length &&
      blocks.every((block, at) => block === line.blocks[at]);
    return isWhole ? line : { ...line, blocks };
  });
}

function repairBlock(block: Block, node: Node): Block {
  if (block.type !== "composite") return block;
  return repair(block as SharedBlock, node, (known) => {
    const table = known[0] === "tab" ? repairTable(block as TabularBlock, known) : block;
    // The cells have other places now; they are looked at after the next merge.
    if (table !== block) return table;
    const { shapes, connections } = block as SharedBlock;
    const repaired: SharedBlock = blockContents.map(block, (editor, place) =>
      repairEditor(editor, findEditorNode(block, known, place)),
    );
    return immutableUpdate.merge(repaired, {
      shapes: shapes && repairItems(shapes, fieldOf(known, "shapes")),
      connections: connections && repairItems(connections, fieldOf(known, "connections")),
    });
  });
}

function findEditorNode(
  block: CompositeBlock,
  node: NonNullable<Node>,
  { key, kind }: ContentPlace,
): Node {
  if (kind === "hidden") return findHidden(block, node);
  // Footnotes, lists of contents and labels of figures are shared as a whole.
  if (kind !== "element" && kind !== "set-aside") return undefined;
  if (node[0] !== "tab" || !tabularKeys.isKeyInTabularFormat(key)) {
    return findElement(block, node, defaultSiteOperation, key).node;
  }
  const { row, column } = tabularKeys.getTabularCellIndexFromKey(key);
  return node[1].cEl.cells[row]?.[column]?.vl;
}

/** The editor that a folded group keeps out of sight. */
function findHidden(block: CompositeBlock, node: NonNullable<Node>): Node {
  const isFolded = (block as { collapsed?: boolean }).collapsed;
  return node[0] === "togem"
    ? fieldOf(node[1].elements, isFolded ? "primary" : "secondary")
    : undefined;
}

function repairItems<T extends Shape>(items: readonly T[], node: Node): readonly T[] {
  return repair(items, node, (known) => {
    if (known[0] !== "swel" && known[0] !== "enl") return items;
    const repaired = items.map((item, index) => {
      const node = fieldOf(known[1][index]?.vl, "entities");
      const entities = item.entities && repairItems(item.entities, node);
      return entities === item.entities ? item : { ...item, entities };
    });
    return keepLatest(items, repaired, known[1].map(identityOf));
  });
}

function repairTable(table: TabularBlock, [, { cEl }]: NodeOf<"tab">): TabularBlock {
  if (table.row === 0 || table.column === 0) return fillTable(table);
  const row = findRowTwice(table, cEl.rows.map(siteOperationOfItem));
  return row < 0 ? table : tableOps.removeRows(table, [tabularKeys.getKeyFromRowCol(row, 0)]);
}

function fillTable(table: TabularBlock): TabularBlock {
  const [row, column] = [Math.max(table.row, 1), Math.max(table.column, 1)];
  const cells = tabularKeys
    .getKeysOfRange({ minRow: 0, minCol: 0, maxRow: row - 1, maxCol: column - 1 })
    .map((key) => [key, modelFactory.createEmptyEditor()] as const);
  return { ...table, row, column, elements: { ...Object.fromEntries(cells), ...table.elements } };
}

/** A row whose cells all stand in a later one, too, apart from empty ones. */
function findRowTwice(table: TabularBlock, made: readonly SiteOperation[]): number {
  const rows = made.map((_, row) =>
    tabularKeys.getAllKeysFromRow(table, row).flatMap((key) => table.elements[key] ?? []),
  );
  const isIn = (cell: EditorModel, row: readonly EditorModel[]) =>
    row.some(({ id }) => id === cell.id);
  return rows.findIndex((cells, row) =>
    rows.some(
      (others, other) =>
        compareSiteOperation(made[row] as SiteOperation, made[other] as SiteOperation) < 0 &&
        cells.some((cell) => isIn(cell, others)) &&
        cells.every((cell) => isIn(cell, others) || modelQueries.isEditorEmpty(cell)),
    ),
  );
}

/** The repaired items without those that came later once more; the same list if nothing changed. */
function keepLatest<T extends Entity>(
  items: readonly T[],
  repaired: readonly T[],
  made: readonly (SiteOperation | undefined)[],
): readonly T[] {
  const latest = new Map<string, SiteOperation>();
  items.forEach(({ id }, index) => {
    const age = made[index];
    const other = latest.get(id);
    if (age && (!other || compareSiteOperation(age, other) > 0)) latest.set(id, age);
  });
  const kept = repaired.filter((_, index) => {
    const age = made[index];
    return !age || latest.get(items[index]?.id ?? "") === age;
  });
  const isWhole = kept.length === items.length && kept.every((item, at) => item === items[at]);
  return isWhole ? items : kept;
}
