import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { Block } from "../../model/records/types.ts";
import { joins } from "../../symbols/bareScript.ts";
import { blocksToCaret, plainText, scriptContent } from "./scriptContent.ts";

type Blocks = readonly Block[];

/**
 * The length of the braces that end at the caret when they only say what belongs together, as in LaTeX:
 * "\sum{x_i}", "x{^2}", "{AB}^{-1}", "x{=}y". Nothing for those that may be a set, as in "A={x}", or stand
 * for brackets, as in "{a+b}^2": whoever knows no LaTeX types them, too.
 */
export function findBraceGroup(cm: ContainerModel, isBeforeScript: boolean): number | undefined {
  const blocks = blocksToCaret(cm);
  let depth = 0;
  const start = blocks.findLastIndex(({ text, type }) => {
    if (type === "single") depth += Number(text === "}") - Number(text === "{");
    return depth === 0;
  });
  if (blocks[start]?.text !== "{") return undefined;
  const [before, inner] = [blocks.slice(0, start), blocks.slice(start + 1, -1)];
  const isGroup =
    blockUtils.isPowerIndex(inner[0]) ||
    (isBeforeScript && isFactor(inner)) ||
    (takesTerm(before) && isTerm(inner, blockUtils.isIntegralOrOIntegral(before.at(-1)))) ||
    (endsWithTerm(before) && isRoomOrSign(inner));
  return isGroup ? modelQueries.getTotalChar(inner) + 2 : undefined;
}

/** Whether no set can come next: behind "\sum_i", "∂", "\log_2" and the "14" of "^{14}C". */
function takesTerm(before: Blocks): boolean {
  const index = before.findLastIndex((block) => !blockUtils.isPowerIndex(block));
  const block = before[index];
  const signs = plainText(block ?? "");
  const isBehindLooseScript =
    index < before.length - 1 && (/[({]$/.test(signs) || joins(signs, -1));
  if (!block || isBehindLooseScript) return isBehindLooseScript;
  const isOfNumbers = isOperator(block) && !takesSet(block);
  return isOfNumbers || /[∂Δ∇∀∃¬]$/u.test(signs) || block.text === "\\prescript";
}

const takesSet = ({ text }: Block) => /^\\(?:gcd|inf|max|min|Pr|sup)$/.test(text);
const isOperator = (block: Block) =>
  blockUtils.isIntegralLikeBlock(block) || scriptContent.isFunction(block);

/** Browsers miss Greek letters where a class of letters ends the text: "[\p{L}]$". */
const endsWithTerm = (before: Blocks): boolean =>
  /(?:\p{L}|[\d)/])$/u.test(plainText(before)) && !before.slice(-1).some(takesSet);

/** No list, condition or sum, whose braces would be brackets. That in an integral ends with its "dx". */
function isTerm(inner: Blocks, isInIntegral: boolean): boolean {
  const signs = findOwnSigns(plainText(inner));
  return !/[,;:|‖∣…⋯]|\.\./u.test(signs) && (isInIntegral || !/.[+±∓−-]/u.test(signs));
}

/** Nothing, a blank or a sign between terms. "*" and "•" are points, too. */
function isRoomOrSign(inner: Blocks): boolean {
  const signs = plainText(inner).trim();
  return /^\|?$/.test(signs) || (/^[^*∗•⋆∘]$/u.test(signs) && partsTerms(signs));
}

/** Without the braces, a script behind it looks as LaTeX has it, and the braces are no brackets. */
const isFactor = (inner: Blocks): boolean =>
  ![...findOwnSigns(plainText(inner))].some(partsTerms) &&
  (inner.length === 1 || !inner.some(isOperator));

const partsTerms = (sign: string): boolean => sign !== "∂" && joins(sign, 0);

/** What stands in no other bracket. Numbers and absolute values are terms. */
function findOwnSigns(signs: string): string {
  const outer = signs.replace(/[({][^(){}]*[)}]/g, "x");
  return outer === signs
    ? signs.replace(/([|‖])[^|‖]+\1/g, "x").replace(/\d(?:\.|,\ufe00)(?=\d)/g, "")
    : findOwnSigns(outer);
}
