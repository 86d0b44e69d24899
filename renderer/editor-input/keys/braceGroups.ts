import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { graphemeText } from "../../model/records/graphemeText.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { Block } from "../../model/records/types.ts";
import { joins } from "../../symbols/bareScript.ts";
import { blocksToCaret, type Input, isScript, plainText } from "./scriptContent.ts";

type Blocks = readonly Block[];

/**
 * The length of the braces that end at the caret when they only say what belongs together, as in LaTeX:
 * "\sum{x_i}", "x{^2}", "x{=}y". Nothing for those that may be a set, as in "A={x}" and "{a_n}_{n=1}", or
 * stand for brackets, as in "{a+b}^2": whoever knows no LaTeX types them, too.
 *
 * @param next what is typed behind them; nothing yet when they are closed
 */
export function findBraceGroup(cm: ContainerModel, next?: Input): number | undefined {
  const blocks = blocksToCaret(cm);
  let depth = 0;
  const start = blocks.findLastIndex(({ text, type }) => {
    if (type === "single") depth += Number(text === "}") - Number(text === "{");
    return depth === 0;
  });
  if (blocks[start]?.text !== "{") return undefined;
  const [before, inner] = [blocks.slice(0, start), blocks.slice(start + 1, -1)];
  const isGroup =
    next === undefined
      ? blockUtils.isPowerIndex(inner[0]) ||
        isTermOf(before, inner) ||
        (endsWithTerm(before) && isRoomOrSign(inner))
      : isScript(next)
        ? inner.length === 0 || isBase(inner, next, before)
        : inner.length === 0 && endsWithTerm(before) && /^[\p{L}\d]/u.test(plainText(next));
  return isGroup ? modelQueries.getTotalChar(inner) + 2 : undefined;
}

/** Whether the braces hold what the sign before them takes, where no set can be: "\sum_i", "\partial",
 * "\log_2", and the "14" of "^{14}C". */
function isTermOf(before: Blocks, inner: Blocks): boolean {
  const index = before.findLastIndex((block) => !blockUtils.isPowerIndex(block));
  const { text = "" } = before[index] ?? {};
  const signs = plainText(before.slice(0, index + 1));
  const isBehindLooseScript =
    index < before.length - 1 && (/[({]$/.test(signs) || joins(signs, -1));
  if (isBehindLooseScript || text === "\\prescript") return isTerm(inner);
  // Behind a letter, "Δ" is between two sets.
  if (/^\\(?:sum|prod|lim)$/.test(text) || /[∂∇]$|(?<!\p{L})Δ$/u.test(signs)) return isTerm(inner);
  if (blockUtils.isIntegralOrOIntegral(before[index])) return !list.test(findOwnSigns(inner));
  // The braces of "ln{2}x" and "sin{2x}y" say where the function ends.
  const [first, ...others] = inner;
  const base = first && others.every(blockUtils.isPowerIndex) ? [first] : inner;
  return ofNumbers.test(text) && isOne(base) && !/\d/.test(plainText(base));
}

const ofNumbers = /^\\(?:(?:arc)?(?:sin|cos|tan|cot|sec|csc)h?|log|ln|lg|exp)$/;
const list = /[,;:|‖∣…⋯]|\.\./u;

/** No list, condition or sum. */
const isTerm = (inner: Blocks): boolean =>
  !list.test(findOwnSigns(inner)) && ![...findOwnSigns(inner)].some(partsTerms);

/** Whether a script is that of what stands alone in the braces, and not of a set: "{x}^2", "{(a+b)}^2" and
 * "{T^a}_b". */
function isBase(inner: Blocks, script: Block, before: Blocks): boolean {
  const isBracket =
    /^\([^,]*\)$|^([|‖])[^|‖]+\1$/.test(plainText(inner)) && findOwnSigns(inner) === "x";
  const [letter, other] = inner;
  const hasOther =
    inner.length === 2 &&
    isOne([letter as Block]) &&
    isScript(other as Block) &&
    other?.text !== script.text;
  const signs = plainText(before);
  return isBracket || hasOther || (isOne(inner) && (signs === "" || /[-+−·×/(]$/.test(signs)));
}

/** A letter, a number, an absolute value or a construct. */
function isOne(inner: Blocks): boolean {
  const [first, ...others] = inner;
  if (!first || blockUtils.isPowerIndex(first)) return false;
  if (/^[|‖]/.test(plainText(inner))) return findOwnSigns(inner) === "x";
  const isSign =
    !blockUtils.isTextBlock(first) ||
    graphemeText.length(first.text) === 1 ||
    /^(?:.[′']+|\d+(?:\.\d+)?)$/u.test(first.text);
  return isSign && others.length === 0;
}

/** Browsers miss Greek letters where a class of letters ends the text: "[\p{L}]$". */
const endsWithTerm = (before: Blocks): boolean =>
  /(?:\p{L}|[\d)/])$/u.test(plainText(before)) && !before.slice(-1).some(takesSet);
const takesSet = ({ text }: Block) => /^\\(?:gcd|inf|max|min|Pr|sup)$/.test(text);

/** A blank or a sign between terms. "*" and "•" are points, too. */
function isRoomOrSign(inner: Blocks): boolean {
  const signs = plainText(inner).trim();
  return inner.length > 0 && (signs === "" || (/^[^*∗•⋆∘]$/u.test(signs) && partsTerms(signs)));
}

const partsTerms = (sign: string): boolean => sign !== "∂" && joins(sign, 0);

/** What stands in no other bracket. Absolute values are terms. */
function findOwnSigns(inner: Blocks): string {
  let [signs, outer] = ["", plainText(inner)];
  while (outer !== signs) {
    signs = outer;
    outer = signs.replace(/[({][^(){}]*[)}]/g, "x");
  }
  return signs.replace(/([|‖])[^|‖]+\1/g, "x");
}
