import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type {
  Block,
  BlockStyle,
  LineModel,
  Mutable,
  TabularBlock,
} from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

/** Commands that stand between their arguments, and the composites that they make. */
const infixes = { "\\choose": "\\binom", "\\over": "\\frac" } as const;

/** Commands that hold for the rest of their group. */
const declarations: Readonly<Record<string, BlockStyle>> = {
  "\\displaystyle": { mathModeType: "\\displaystyle" },
  "\\textstyle": { mathModeType: "\\textstyle" },
  // The colour itself is the block's.
  "\\color": {},
  "\\rm": { mathType: "\\mathrm" },
  "\\bf": { mathType: "\\mathbf" },
  "\\it": { mathType: "\\mathit" },
  "\\cal": { mathType: "\\mathcal" },
  "\\sf": { mathType: "\\mathsf" },
  "\\tt": { mathType: "\\mathtt" },
};

/** Finishes what the reader has found in mathematics. */
export const grammarHelper = {
  /** Commands that say something about their neighbours, and leave no block. */
  isMarker: (command: string): boolean =>
    Object.hasOwn(declarations, command) || Object.hasOwn(infixes, command),

  /** Joins neighbouring text, and applies the commands that act on the rest of their line. */
  processLine(found: readonly Block[]): readonly Block[] {
    const blocks: Block[] = [];
    const seen = new Set<string>();
    let declared: BlockStyle | undefined;
    for (const block of found) {
      if (!block.type && block.text === "") continue;
      if (block.type === "unknown-command") {
        const { text } = block;
        if (Object.hasOwn(declarations, text)) {
          declared = { ...declared, ...declarations[text], ...block.style };
          continue;
        }
        if (text in infixes && seen.has(text)) continue;
        seen.add(text);
      }
      const styled = declared ? { ...block, style: { ...block.style, ...declared } } : block;
      const last = blocks.at(-1);
      if (last && blockUtils.are2TextBlockSameFormat(last, styled)) {
        (last as Mutable<Block>).text += styled.text;
      } else blocks.push({ ...styled });
    }
    return Object.entries(infixes).reduce<readonly Block[]>(
      (line, [marker, command]) =>
        seen.has(marker) ? handleLeftRightEditor(line, marker, command) : line,
      blocks,
    );
  },

  /** Content that is one group, or one column of lines, stands without it. */
  handleOneGroup(lines: readonly LineModel[]): readonly LineModel[] {
    const [block] = lines[0]?.blocks ?? [];
    if (lines.length !== 1 || lines[0]?.blocks.length !== 1 || block?.type !== "composite") {
      return lines;
    }
    if (block.text === "\\group") return block.elements.value?.lines ?? lines;
    const { column, row = 0 } = block;
    if (column !== 1 || !(block.text === "\\gathered" || isPlainArray(block as PlainArray))) {
      return lines;
    }
    const cells = Array.from(
      { length: row },
      (_, index) => block.elements[tabularKeys.getKeyFromRowCol(index, 0)]?.lines ?? [],
    );
    return cells.every(({ length }) => length === 1) ? cells.flat() : lines;
  },
};

interface PlainArray extends TabularBlock {
  readonly aligns?: Readonly<Record<string, string | undefined>>;
}

/** As the lines of an element are written. */
function isPlainArray({ aligns, hLines, text, vLines }: PlainArray): boolean {
  return text === "\\array" && aligns?.[0] === "left" && !hLines?.length && !vLines?.length;
}

function handleLeftRightEditor(
  blocks: readonly Block[],
  marker: string,
  command: string,
): readonly Block[] {
  const index = blocks.findIndex(({ text, type }) => type === "unknown-command" && text === marker);
  if (index < 0) return blocks;
  const sides = [blocks.slice(0, index), blocks.slice(index + 1)].map((side) => [
    modelFactory.createLineFromBlocks(side),
  ]);
  const definition = symbolRegistry.getCustomSymbolComponent(command);
  return [definition?.toModel?.(command, null, ...sides) ?? []].flat() as readonly Block[];
}
