import { blockUtils } from "../records/blockUtils.ts";
import { graphemeText } from "../records/graphemeText.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { modelFactory } from "../records/modelFactory.ts";
import type { Block, CompositeBlock, LineModel } from "../records/types.ts";
import { tableOps } from "../tables/tableOps.ts";
import { splitBlocksAt } from "./lineOps.ts";

type Lines = readonly LineModel[];

/** The grid with a row for each selected equation. The "=" that aligned ones come with is for who
 * writes on behind a single term. */
export function fillRows(grid: CompositeBlock, lines: Lines): CompositeBlock {
  const equations = lines.filter(({ blocks }) => blocks.length > 0);
  const isAligned = /^\\align(?:ed)?$/.test(grid.text);
  const rows = isAligned ? alignRelations(equations) : equations.map((line) => [line]);
  const cells = rows.flatMap((row, rowIndex) =>
    row.map((line, column) => [`${rowIndex}_${column}`, modelFactory.createEditorWith([line])]),
  );
  const { column = 1, row = 1 } = grid as { readonly column?: number; readonly row?: number };
  const given = isAligned && rows.length > 1 && { "0_1": modelFactory.createEmptyEditor() };
  const elements = { ...grid.elements, ...given, ...Object.fromEntries(cells) };
  return tableOps.adjustModelByRowCollumn(
    { ...grid, elements },
    rows.length > 1 ? rows.length : row,
    Math.max(column, ...rows.map((sides) => sides.length)),
  );
}

/** Each line's sides. What stands alone above a line that begins with a relation is its left side. */
export function alignRelations(lines: Lines): readonly Lines[] {
  const rows: Lines[] = [];
  for (const line of lines) {
    const at = findRelation(line.blocks);
    const above = rows.at(-1);
    if (at === undefined) rows.push([line]);
    else if (at === 0 && above?.length === 1) rows.splice(-1, 1, [...above, line]);
    else {
      const [left, right] = splitBlocksAt(line, at);
      rows.push([
        { ...line, blocks: left },
        { ...line, id: idGenerator.nextId(), blocks: right },
      ]);
    }
  }
  return rows;
}

/** Where the first one stands that isn't in a bracket; nothing without one. */
function findRelation(blocks: readonly Block[]): number | undefined {
  let index = 0;
  let depth = 0;
  for (const block of blocks) {
    if (blockUtils.isOpenBlock(block)) depth++;
    if (blockUtils.isCloseBlock(block)) depth--;
    if (depth === 0 && blockUtils.isTextBlock(block)) {
      const clusters = graphemeText.getGraphemeString(block);
      for (let at = 0; at < clusters.length; at++) {
        if (relations.test(clusters.charAt(at))) return index + at;
      }
    }
    index += blockUtils.getCharCount(block);
  }
  return undefined;
}

const relations = /^[=<>≤≥≠≈≡∼≃≅∝⩽⩾≪≫≔∈∉⊂⊃⊆⊇⇒⇔]/u;
