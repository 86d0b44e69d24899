import type { FindInput } from "../../editor-view/types.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { mergeScript } from "../../model/edit/powerIndexMerger.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, EditorModel } from "../../model/records/types.ts";
import type { MatchRange } from "../types.ts";

/** The replacement as the match asks for it: with its capital, and with the power it stands under. */
export function fitReplacement(
  replacement: FindInput,
  search: FindInput,
  model: EditorModel,
  range: MatchRange,
): FindInput {
  const [found] = insertRemoveOps.getSelectionData({
    model,
    cursorSelected: range.from,
    extendedCursorSelected: range.to,
    isInSelection: () => true,
  });
  const blocks = found?.blocks ?? [];
  return range.exceptPower
    ? keepPower(replacement, blocks.at(-1))
    : keepCapital(replacement, search, blocks[0]);
}

/** Where a search in small letters has found the beginning of a sentence, its replacement begins with
 * a capital, too. */
function keepCapital(
  replacement: FindInput,
  search: FindInput,
  found: Block | undefined,
): FindInput {
  if (typeof replacement !== "string" || typeof search !== "string") return replacement;
  if (!isSmall(search) || !isSmall(replacement)) return replacement;
  const isCapital = /^\p{Lu}/u.test(found?.text ?? "");
  return isCapital ? replacement.replace(/^./u, (first) => first.toUpperCase()) : replacement;
}

const isSmall = (text: string): boolean => /^\p{Ll}/u.test(text);

function keepPower(replacement: FindInput, found: Block | undefined): FindInput {
  if (found?.type !== "composite") return replacement;
  const blocks =
    typeof replacement === "string" ? [modelFactory.createTextBlock(replacement)] : replacement;
  const { powerValue } = found.elements;
  const power = { ...found, text: "\\power", elements: { powerValue } };
  return mergeScript(blocks, power, blocks.length, 0)?.blocks ?? [...blocks, power];
}
