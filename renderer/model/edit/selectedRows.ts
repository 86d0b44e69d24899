import { blockUtils } from "../records/blockUtils.ts";
import { graphemeText } from "../records/graphemeText.ts";
import { idGenerator } from "../records/idGenerator.ts";
import { modelFactory } from "../records/modelFactory.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../records/types.ts";
import { tableOps } from "../tables/tableOps.ts";
import { splitBlocksAt } from "./lineOps.ts";

/** The grid with a row for each selected equation. In aligned ones its relation takes the place of
 * the "=" that they come with. */
export function fillRows(grid: CompositeBlock, lines: readonly LineModel[]): CompositeBlock {
  const rows = lines.filter(({ blocks }) => blocks.length > 0);
  const isAligned = /^\\align(?:ed)?$/.test(grid.text);
  const cells = rows.flatMap((line, row): readonly (readonly [string, EditorModel])[] => {
    const at = isAligned ? findRelation(line.blocks) : undefined;
    const cell = (blocks: readonly Block[], id = line.id) =>
      modelFactory.createEditorWith([{ ...line, id, blocks }]);
    if (at === undefined) return [[`${row}_0`, cell(line.blocks)]];
    const [left, right] = splitBlocksAt(line, at);
    return [
      [`${row}_0`, cell(left)],
      [`${row}_1`, cell(right, idGenerator.nextId())],
    ];
  });
  const { column = 1, row = 1 } = grid as { readonly column?: number; readonly row?: number };
  const filled = { ...grid, elements: { ...grid.elements, ...Object.fromEntries(cells) } };
  return tableOps.adjustModelByRowCollumn(filled, rows.length > 1 ? rows.length : row, column);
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
