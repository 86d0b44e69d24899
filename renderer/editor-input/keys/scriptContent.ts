import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { Block, EditorModel } from "../../model/records/types.ts";
import type { SpacingCategory } from "../../symbols/spacingCategories.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

/** What is typed: a text, or the block of a command. */
export type Input = string | Block;

/**
 * Tells from what stands before the caret in a power, an index or a limit what goes on there. For
 * that, both are plain text: "x" is any construct, "=" an arrow, "(" and ")" all delimiters but
 * braces.
 */
export const scriptContent = {
  isOpening: (input: Input): boolean => /^[({]/.test(plainText([input])),

  /** The bracket at the very start that the input closes. What it holds is complete then. */
  findClosedBracket(input: Input, cm: ContainerModel): "(" | "{" | undefined {
    const typed = plainText([input]);
    const text = (textBefore(cm) ?? "").replace(/^-(?=\()/, "") + typed;
    if (!/^[)}]$/.test(typed) || findGroupEnd(text) !== text.length - 1) return undefined;
    if (text.startsWith("{")) return typed === "}" ? "{" : undefined;
    return "(";
  },

  endsWithDigits: (cm: ContainerModel, count: 1 | 2): boolean =>
    (count === 1 ? /\d$/ : /\d\d$/).test(textBefore(cm) ?? ""),

  /** A power behind the power that the key names, or an index behind an index. */
  isSameScript: (input: Input, key: string): boolean =>
    isScript(input) && key === (blockUtils.isPower(input) ? "powerValue" : "indexValue"),

  /** "max" and its like have their limit as an index. */
  isIndexOfWord(input: Input, cm: ContainerModel): boolean {
    const line = cm.getSelectedLine();
    const index = (cm.leafCursorSelected?.charIndex ?? 0) - 1;
    const before = line && index >= 0 ? modelQueries.blockFromIndex(line, index)?.block : undefined;
    const isWord = before?.type === "composite" && /^\\(?:inf|max|min)$/.test(before.text);
    return isWord && typeof input !== "string" && blockUtils.isIndex(input);
  },

  isEmptyLimit: (cm: ContainerModel): boolean =>
    /^(from|to)$/.test(keyOf(cm) ?? "") && textBefore(cm) === "",

  /** "_" in an empty lower limit, "^" in an empty upper one. */
  isOwnSign: (input: Input, cm: ContainerModel): boolean =>
    isScript(input) && textBefore(cm) === "" && keyOf(cm) === limitKeyOf(input),

  hasBothLimits: (cm: ContainerModel): boolean =>
    !isFree(findOperator(cm)?.elements.from) && !isFree(findOperator(cm)?.elements.to),

  /** Whether the input belongs behind the operator in whose limit the caret is. */
  leavesLimit(input: Input, cm: ContainerModel, isBehindBlank: boolean): boolean {
    const before = textBefore(cm);
    if (before === undefined || isOpen(before)) return false;
    if (isScript(input)) return isForOther(input, cm);
    const typed = plainText([input]);
    const isSameNumber = !isBehindBlank && /\d$/.test(before) && /^\d/.test(typed);
    // Below the operator it may begin an arrow.
    const isSign = isBehindBlank && keyOf(cm) === "from" && /^[-+]/.test(typed);
    const isJoined = joins(before, -1) || (joins(typed, 0) && !isSign) || isSameNumber;
    return /^[)}]/.test(typed) || !isJoined;
  },
};

const keyOf = (cm: ContainerModel) =>
  cm.cursorSelected && modelQueries.findLeafParentSelected(cm.cursorSelected)?.key;
const limitKeyOf = (script: Block) => (blockUtils.isPower(script) ? "from" : "to");
const findOperator = (cm: ContainerModel) => cm.getStyleCascadeContext().at(-1);
const isFree = (limit: EditorModel | undefined) => !limit || modelQueries.isEditorEmpty(limit);

const isScript = (input: Input): input is Block =>
  typeof input !== "string" && blockUtils.isPowerIndex(input);

/** Nothing where the caret isn't at the end of its line. */
function textBefore(cm: ContainerModel): string | undefined {
  const blocks = cm.getSelectedLine()?.blocks ?? [];
  const isAtEnd = cm.leafCursorSelected?.charIndex === modelQueries.getTotalChar(blocks);
  return isAtEnd ? plainText(blocks) : undefined;
}

function plainText(content: readonly Input[]): string {
  return content
    .map((part) => {
      if (typeof part === "string" || blockUtils.isTextBlock(part))
        return typeof part === "string" ? part : part.text;
      if (/^[{}]$/.test(part.text)) return part.text;
      if (blockUtils.isOpenBlock(part)) return "(";
      if (blockUtils.isCloseBlock(part)) return ")";
      const definition = symbolRegistry.getCustomSymbolComponent(part.text);
      return definition?.category === "Relation" ? "=" : "x";
    })
    .join("");
}

/** Where the bracket at the start of the text is closed; -1 without one. */
function findGroupEnd(text: string): number {
  let depth = 0;
  for (const [index, character] of text.split("").entries()) {
    if (/[({]/.test(character)) depth++;
    if (/[)}]/.test(character)) depth--;
    if (depth <= 0) return depth === 0 && index > 0 ? index : -1;
  }
  return -1;
}

/** A bracket or the bar of an absolute value waits for its other half. */
function isOpen(text: string): boolean {
  const count = (signs: RegExp) => text.match(signs)?.length ?? 0;
  return count(/[({]/g) > count(/[)}]/g) || count(/\|/g) % 2 === 1;
}

/** No term ends, or begins, with the sign there, as in "k=1", "π/2" and "∂D". */
function joins(text: string, index: 0 | -1): boolean {
  const sign = Array.from(text).at(index);
  if (sign === undefined || sign === "/" || sign === "∂") return true;
  return joiningCategories.has(symbolRegistry.categoryByUnicodeChar(sign));
}

const joiningCategories: ReadonlySet<SpacingCategory> = new Set([
  "Binary",
  "Punctuation",
  "Relation",
  "Vary",
]);

/** "^" in a lower limit means the upper one while that is empty. Words have powers in theirs. */
function isForOther(script: Block, cm: ContainerModel): boolean {
  if (keyOf(cm) === "indexValue") return blockUtils.isPower(script);
  const isWord = /^\\(?:var)?(?:lim|sup)/.test(findOperator(cm)?.text ?? "");
  return !isWord && isFree(findOperator(cm)?.elements[limitKeyOf(script)]);
}
