import type { FindInput } from "../../editor-view/types.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { mergeScript } from "../../model/edit/powerIndexMerger.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { Block, CursorRoute, EditorModel } from "../../model/records/types.ts";
import type { MatchRange } from "../types.ts";

interface FittedReplacement {
  readonly from: CursorRoute;
  readonly to: CursorRoute;
  readonly text: FindInput;
}

/** The replacement as its place asks for it: with the capital of the match, or below its power. */
export function fitReplacement(
  replacement: FindInput,
  search: FindInput,
  model: EditorModel,
  { exceptPower, from, to }: MatchRange,
): FittedReplacement {
  const [found] = insertRemoveOps.getSelectionData({
    model,
    cursorSelected: from,
    extendedCursorSelected: to,
    isInSelection: () => true,
  });
  const scripts = found?.blocks.at(-1);
  if (exceptPower && scripts?.type === "composite") {
    const { powerValue } = scripts.elements;
    const power = { ...scripts, text: "\\power", elements: { powerValue } };
    const blocks = toBlocks(replacement);
    return { from, to, text: joinPower(blocks, power) ?? [...blocks, power] };
  }
  const next = modelQueries.getSelectedBlockFromRoot(model, to);
  const joined = blockUtils.isPower(next) && joinPower(toBlocks(replacement), next);
  if (joined) {
    const { charIndex } = modelQueries.findLeafSelected(to);
    const behindPower = modelQueries.changeLeafSelected(to, { charIndex: charIndex + 1 });
    return { from, to: behindPower, text: joined };
  }
  return { from, to, text: keepCapitals(replacement, search, found?.blocks ?? []) };
}

const toBlocks = (replacement: FindInput): readonly Block[] =>
  typeof replacement === "string" ? [modelFactory.createTextBlock(replacement)] : replacement;

/** A subscript at the end of the blocks takes the power in, as when somebody types it there. What ends
 * with a power of its own is raised as a whole. */
function joinPower(blocks: readonly Block[], power: Block): readonly Block[] | undefined {
  const last = blocks.at(-1);
  if (!blockUtils.isPowerIndex(last) || !last.elements.powerValue)
    return mergeScript(blocks, power, blocks.length, 0)?.blocks;
  const [open, close] = ["(", ")"].map(modelFactory.createSingleBlock) as [Block, Block];
  return [open, ...blocks, close, power];
}

/** Where a search in small letters has found the beginning of a sentence, its replacement begins with
 * a capital, too; in a title of capitals it consists of them. One word may be an abbreviation. */
function keepCapitals(
  replacement: FindInput,
  search: FindInput,
  found: readonly Block[],
): FindInput {
  if (typeof replacement !== "string" || typeof search !== "string") return replacement;
  if (!isSmall(search) || !isSmall(replacement)) return replacement;
  const text = found.map((block) => block.text).join("");
  if (/\p{Lu}{2} .*\p{Lu}/u.test(text) && !/\p{Ll}/u.test(text)) return replacement.toUpperCase();
  const isCapital = /^\p{Lu}/u.test(text);
  return isCapital ? replacement.replace(/^./u, (first) => first.toUpperCase()) : replacement;
}

const isSmall = (text: string): boolean => /^\p{Ll}/u.test(text);
