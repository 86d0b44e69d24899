import { blockUtils } from "../records/blockUtils.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  ElementMap,
} from "../records/types.ts";

const { createEmptyEditor } = modelFactory;

interface MergedScript {
  readonly blocks: readonly Block[];
  readonly selected: Omit<CursorRoute, "lineIndex">;
}

/**
 * A typed `\power` or `\index` completes the script beside it, or becomes a limit of the operator or
 * the label of the brace before it, in place of standing there as a block of its own.
 *
 * @param blockIndex where the block would go
 * @param index the caret's position in the line
 */
export function mergeScript(
  blocks: readonly Block[],
  script: Block,
  blockIndex: number,
  index: number,
): MergedScript | undefined {
  const isPower = blockUtils.isPower(script);
  if (!isPower && !blockUtils.isIndex(script)) return undefined;
  const content = script.elements[isPower ? "powerValue" : "indexValue"];
  const before = blocks[blockIndex - 1];
  const after = blocks[blockIndex];

  // The upper limit is "from", the lower one "to".
  const limitKey = isPower ? "from" : "to";
  if (blockUtils.isIntegralLikeBlock(before) && isFree(before.elements[limitKey])) {
    const { from = createEmptyEditor(), to = createEmptyEditor() } = before.elements;
    const operator = { ...before, elements: { from, to, [limitKey]: content } };
    return replace(blockIndex - 1, operator, index - 1, limitKey);
  }
  const braced = isPower ? "\\overbrace" : "\\underbrace";
  if (before?.type === "composite" && before.text === braced && isFree(before.elements.sub1)) {
    const labelled = { ...before, elements: { ...before.elements, sub1: content } };
    return replace(blockIndex - 1, labelled, index - 1, "sub1");
  }
  const lacksScript = isPower ? blockUtils.isIndex : blockUtils.isPower;
  if (lacksScript(before)) return complete(blockIndex - 1, before, index - 1);
  if (lacksScript(after)) return complete(blockIndex, after, index);
  return undefined;

  function complete(at: number, neighbour: CompositeBlock, charIndex: number): MergedScript {
    const elements: ElementMap = {
      powerValue: isPower ? content : neighbour.elements.powerValue,
      indexValue: isPower ? neighbour.elements.indexValue : content,
    };
    const block = { ...neighbour, text: "\\power-index", elements };
    return replace(at, block, charIndex, isPower ? "powerValue" : "indexValue");
  }

  function replace(
    at: number,
    block: CompositeBlock,
    charIndex: number,
    key: string,
  ): MergedScript {
    return {
      blocks: immutableUpdate.setIndex(blocks, at, block),
      selected: { charIndex, key, selected: { lineIndex: 0, charIndex: 0 } },
    };
  }
}

function isFree(limit: EditorModel | undefined): boolean {
  return !limit || modelQueries.isEditorEmpty(limit);
}
