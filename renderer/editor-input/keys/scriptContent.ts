import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { splitBlocksAt } from "../../model/edit/lineOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { Block, CompositeBlock, EditorModel } from "../../model/records/types.ts";
import { type BareScript, isOpen, joiningCategories, joins } from "../../symbols/bareScript.ts";
import type { SpacingCategory } from "../../symbols/spacingCategories.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

/** What is typed: a text, the block of a command, or what is inserted whole. */
export type Input = string | Block | readonly Block[];

/**
 * Tells from what is typed and what stands before the caret whether a term goes on, ends or begins.
 * For that, both are plain text: "x" is any construct, "=" an arrow, "(" and ")" all delimiters but
 * braces.
 */
export const scriptContent = {
  isOpening: (input: Input): boolean => /^[(|]/.test(plainText(input)),
  /** What a text in a formula holds; nothing for other input. */
  findWords(input: Input): string | undefined {
    const [first] = [input].flat();
    if (typeof first !== "object" || !blockKinds.isTextSymbol(first)) return undefined;
    const [text] = Object.values((first as CompositeBlock).elements);
    return plainText(text?.lines[0]?.blocks ?? []);
  },
  /** Whether a blank behind a script is room before the input: words without one of their own, and units,
   * as in "10^3 kg". Behind upright letters only the power of a unit has it: "m^2 s^{-1}", "H_2 O". */
  needsRoomBefore(input: Input, cm: ContainerModel): boolean {
    const words = scriptContent.findWords(input);
    const isUnit = isUpright([input].flat()[0]) && scriptContent.isLetter(input);
    if (words === undefined ? !isUnit : /^\s/.test(words) || scriptContent.endsWord(words)) {
      return false;
    }
    const [base, script] = blocksToCaret(cm).slice(-2);
    const isBehindUpright =
      isUpright(base) || (base && scriptContent.findWords(base) !== undefined);
    if (isBehindUpright) return hasNumberAsPower(script);
    return words !== undefined || /\d$/.test(base?.text ?? "");
  },
  /** Behind a power of ten, letters may be a unit that is made upright later: "10^4 Bq". One is a factor. */
  mayBeginUnit(input: Input, cm: ContainerModel): boolean {
    const [base, script] = blocksToCaret(cm).slice(-2);
    const isBehindTen = /(?<!\d)10$/.test(base?.text ?? "") && hasNumberAsPower(script);
    return isBehindTen && /^[a-zµ𝜇]$/iu.test(plainText(input, "#"));
  },
  isLetter: (input: Input): boolean => /^\p{L}/u.test(plainText(input, "#")),
  /** Whether it belongs to what stands before it: ", so", "-adic", "/s" and "’s". */
  endsWord: (input: Input): boolean => /^[.,;:!?)\]'’/–-]/.test(plainText(input)),
  isBrace: (input: Input, brace: "{" | "}"): boolean => plainText(input) === brace,

  /** Whether the input closes the bracket at the very start. What that holds is complete then. */
  closesBracket(input: Input, cm: ContainerModel): boolean {
    const typed = plainText(input);
    if (!/^[)|]$/.test(typed)) return false;
    const text = (textBefore(cm) ?? "").replace(/^-/, "") + typed;
    return isWholeBracket(text);
  },

  /** The script that the caret is at the end of.
   * @param around its place */
  findScript(cm: ContainerModel, around: ContainerModel): BareScript {
    const blocks = blocksToCaret(around);
    const script = blocks.at(-1);
    const hasIndex = script && "elements" in script && script.elements.indexValue;
    return {
      operator: keyOf(cm) === "indexValue" ? "_" : "^",
      content: textToCaret(cm),
      before: plainText(blocks.slice(0, -1)) + (hasIndex ? "_" : ""),
    };
  },
  /** As `takesNext` wants it. */
  toNext: (input: Input): string =>
    isScript(input) ? (blockUtils.isPower(input) ? "^" : "_") : plainText(input),

  hasOpenBrace: (cm: ContainerModel): boolean => countOpen(textToCaret(cm), /\{/g, /\}/g) > 0,
  isBehindBracedComma: (cm: ContainerModel): boolean => textToCaret(cm).endsWith("{,"),
  /** "x<-2", "x<-.5" and "x=~5" mean a number, and "{x:-1<x<1}" a set, when the signs have become others
   * already. */
  keepsSignsBefore(input: Input, cm: ContainerModel): boolean {
    const before = textToCaret(cm);
    const isInSet = before.endsWith(":-") && scriptContent.hasOpenBrace(cm);
    return isInSet
      ? /^[\p{L}\d.]/u.test(plainText(input))
      : /(?:<-|=~)$/.test(before) && /^[\d.]/.test(plainText(input));
  },
  /** What a "$" behind the words would end. */
  findFormulaInWords: (cm: ContainerModel): string | undefined =>
    formulaInWords.exec(textToCaret(cm))?.[1],
  /** Whether a "$" there wouldn't be one of money: "m/s" and "phase 2", but "costs " and "US". */
  endsWords(cm: ContainerModel): boolean {
    const text = textBefore(cm) ?? "";
    return (
      text !== "" && !text.includes("$") && !/(?:[\s(/–-]|\b(?:AU|CA|HK|NZ|SG|US))$/.test(text)
    );
  },
  isBehindBlank: (cm: ContainerModel): boolean => textToCaret(cm).endsWith(" "),
  hasOpenBracket: (cm: ContainerModel): boolean => countOpen(textToCaret(cm), /\(/g, /\)/g) > 0,
  isEmpty: (cm: ContainerModel): boolean => textBefore(cm) === "",
  isDegree: (cm: ContainerModel): boolean => /^[∘°]$/.test(textBefore(cm) ?? ""),
  /** Not with a construct, which could hold much. */
  endsWithSign: (cm: ContainerModel): boolean =>
    cm.getSelectedLine()?.blocks.at(-1)?.type !== "composite" && Boolean(textBefore(cm)),

  endsWithDigits: (cm: ContainerModel, count: 1 | 2): boolean =>
    (count === 1 ? /\d$/ : /\d\d$/).test(textBefore(cm) ?? ""),

  /** "max" and its like have their limit as an index, as the large operators that are letters. */
  isIndexOfOperator(input: Input, cm: ContainerModel): boolean {
    if (!isScript(input) || !blockUtils.isIndex(input)) return false;
    const before = blocksToCaret(cm).at(-1)?.text ?? "";
    return /^\\(?:inf|max|min)$|[⨀⨁⨂⨃⨄⨅⨆]$/u.test(before);
  },

  /** Whether a quotation mark means seconds of arc or a second derivative: "16″", "f″". It doesn't where
   * it ends a quotation. */
  takesPrimes(cm: ContainerModel): boolean {
    if (cm.isInSelection() || placeRules.placeKind(cm) !== "math") return false;
    const before = textToCaret(cm);
    return /[\p{L}\d'′]$/u.test(before) && count(before, /"/g) % 2 === 0;
  },

  /** As LaTeX has it, a prime belongs to what the index before it belongs to. */
  isPrimeBehindIndex(input: Input, cm: ContainerModel): boolean {
    if (input !== "'" && input !== "''") return false;
    const [base, index] = blocksToCaret(cm).slice(-2);
    return !blockUtils.isPowerIndex(base) && blockUtils.isIndex(index);
  },

  isFunction: (input: Input): boolean =>
    typeof input !== "string" &&
    "text" in input &&
    Boolean(symbolRegistry.getCustomSymbolComponent(input.text)?.isConstantText),
  /** Whether a blank means nothing before the input, or behind what stands before the caret: that has
   * room of its own, or is the bracket around the blank. */
  needsNoBlankBefore(input: Input, cm: ContainerModel): boolean {
    if (input === " ") return false;
    const [first] = [input].flat();
    return (
      isSpaced(first, 0, "Closing") ||
      categoryOf(plainText(input), 0) === "Space" ||
      Boolean(scriptContent.findWords(input)?.startsWith(" ")) ||
      closesBar(plainText(input), textToCaret(cm).trimEnd())
    );
  },
  /** A point may be that of a number, which has no room. A slash has as much as before it. */
  needsNoBlankBehind(cm: ContainerModel): boolean {
    const before = textToCaret(cm);
    const isSign = !before.endsWith(".") && isSpaced(blocksToCaret(cm).at(-1), -1, "Opening");
    return isSign || /\S\/$/.test(before);
  },

  isRelation: (input: Input): boolean => hasRelation(plainText(input).slice(0, 1)),

  /** Directly in a cell of aligned equations. */
  isInAlignment: (cm: ContainerModel): boolean =>
    /^\\align(?:ed)?$/.test(cm.getStyleCascadeContext().at(-1)?.text ?? ""),

  /** A cell of aligned equations comes with its "=", and the caret stands before it. */
  isBeforeGivenRelation(cm: ContainerModel): boolean {
    const isAtStart = cm.leafCursorSelected?.charIndex === 0;
    return (
      isAtStart &&
      scriptContent.isInAlignment(cm) &&
      plainText(cm.getSelectedLine()?.blocks ?? []) === "="
    );
  },

  /** It is all that the side of an aligned equation has. */
  isBehindLoneRelation(cm: ContainerModel): boolean {
    const before = (textBefore(cm) ?? "").replace(/^:=/, "=");
    return before !== "" && scriptContent.isInAlignment(cm) && [...before].every(hasRelation);
  },

  /** The side of an aligned equation that nothing has been written in. */
  isEmptySide: (cm: ContainerModel): boolean =>
    scriptContent.isInAlignment(cm) && cm.getSelectedLine()?.blocks.length === 0,

  /** "⇒ x = 4" and "∴ x = 4" follow from the row above. */
  isArrow: (input: Input): boolean => {
    const [first] = [input].flat();
    const text = typeof first === "string" ? first : first?.text;
    return /^(?:[←-⇿⟰-⟿∴∵]|\\\w*arrow)/u.test(text ?? "");
  },

  /** Not the rest of a sign such as ":=" or "->", nor that in "P(X=1)". "[0,1[" is closed. */
  isWholeRelation(input: Input, cm: ContainerModel): boolean {
    const before = textBefore(cm);
    const isBehindTerm = before === "" || (before !== undefined && !joins(before, -1));
    const isInBracket = countOpen(textToCaret(cm), /[({]/g, /[)}]/g) % 2 === 1;
    return isBehindTerm && !isInBracket && scriptContent.isRelation(input);
  },

  isEmptyLimit: (cm: ContainerModel): boolean =>
    /^(from|to)$/.test(keyOf(cm) ?? "") && textBefore(cm) === "",

  /** "_" in an empty lower limit, "^" in an empty upper one. */
  isOwnSign: (input: Input, cm: ContainerModel): boolean =>
    isScript(input) && textBefore(cm) === "" && keyOf(cm) === limitKeyOf(input),

  hasBothLimits: (cm: ContainerModel): boolean =>
    !isFree(findOperator(cm)?.elements.from) && !isFree(findOperator(cm)?.elements.to),

  /** Whether the input belongs behind the operator in whose limit the caret is.
   * @param isGiven the caret came there with the operator: "\lim", Enter, "x→2π" */
  leavesLimit(input: Input, cm: ContainerModel, isBehindBlank: boolean, isGiven: boolean): boolean {
    const before = textBefore(cm);
    if (before === undefined || isOpen(before)) return false;
    if (isScript(input)) return isForOther(input, cm);
    if (isGiven && !(isBehindBlank && hasRelation(before))) return false;
    const typed = plainText(input);
    const isSameNumber = !isBehindBlank && /\d$/.test(before) && /^\d/.test(typed);
    // Below the operator it may begin an arrow.
    const isSign = isBehindBlank && keyOf(cm) === "from" && /^[-+]/.test(typed);
    const isJoined = joins(before, -1) || (joins(typed, 0) && !isSign) || isSameNumber;
    return /^[)}]/.test(typed) || !isJoined;
  },
};

/** Money has a letter or a number before it, or words and blanks behind it: "US$", "$5 per kg", "($m or $bn)". */
const formulaInWords =
  /(?<![\\\p{Lu}\p{N}])\$((?![^\\=<>|]*\s\p{L}{2})[^\s$](?:[^$]*[^\s$(/–-])?)(?<!\\)$/u;

const keyOf = (cm: ContainerModel) =>
  cm.cursorSelected && modelQueries.findLeafParentSelected(cm.cursorSelected)?.key;
const limitKeyOf = (script: Block) => (blockUtils.isPower(script) ? "from" : "to");
const findOperator = (cm: ContainerModel) => cm.getStyleCascadeContext().at(-1);
const isFree = (limit: EditorModel | undefined) => !limit || modelQueries.isEditorEmpty(limit);

const isUpright = (part: string | Block | undefined): boolean =>
  typeof part === "object" && part.style?.mathType === "\\mathrm";

const hasNumberAsPower = (script: Block | undefined): boolean =>
  blockUtils.isPower(script) &&
  /^-?\d+$/.test(plainText(script.elements.powerValue?.lines[0]?.blocks ?? []));

export const isScript = (input: Input): input is Block =>
  typeof input !== "string" && "type" in input && blockUtils.isPowerIndex(input);

/** Nothing where the caret isn't at the end of its line. */
function textBefore(cm: ContainerModel): string | undefined {
  const blocks = cm.getSelectedLine()?.blocks ?? [];
  const isAtEnd = cm.leafCursorSelected?.charIndex === modelQueries.getTotalChar(blocks);
  return isAtEnd ? plainText(blocks) : undefined;
}

export function blocksToCaret(cm: ContainerModel): readonly Block[] {
  const line = cm.getSelectedLine();
  return line ? splitBlocksAt(line, cm.leafCursorSelected?.charIndex ?? 0)[0] : [];
}

/** @param construct stands for each */
export const textToCaret = (cm: ContainerModel, construct?: string): string =>
  plainText(blocksToCaret(cm), construct);

export function plainText(content: Input, construct = "x"): string {
  return [content]
    .flat()
    .map((part) => {
      if (typeof part === "string" || blockUtils.isTextBlock(part))
        return typeof part === "string" ? part : part.text;
      if (/^[{}]$/.test(part.text)) return part.text;
      if (blockUtils.isOpenBlock(part)) return "(";
      if (blockUtils.isCloseBlock(part)) return ")";
      const definition = symbolRegistry.getCustomSymbolComponent(part.text);
      return definition?.category === "Relation" ? "=" : construct;
    })
    .join("");
}

/** Whether the text is a bracket or an absolute value, with nothing beside it. */
const isWholeBracket = (text: string): boolean =>
  /^([|‖])[^|‖]+\1$/.test(text) || (text !== "" && findGroupEnd(text) === text.length - 1);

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

const count = (text: string, signs: RegExp) => text.match(signs)?.length ?? 0;
const countOpen = (text: string, open: RegExp, close: RegExp) =>
  count(text, open) - count(text, close);

const hasRelation = (text: string): boolean =>
  [...text].some((sign) => symbolRegistry.categoryByUnicodeChar(sign) === "Relation");

const categoryOf = (signs: string, index: 0 | -1): SpacingCategory =>
  symbolRegistry.categoryByUnicodeChar(Array.from(signs).at(index) ?? "");

/** The second bar of |x|. Where a blank stands behind the first one, both keep theirs. */
function closesBar(bar: string, before: string): boolean {
  const parts = before.split(bar);
  return /^[|∥‖]$/.test(bar) && parts.length % 2 === 0 && !parts.at(-1)?.startsWith(" ");
}

function isSpaced(
  part: string | Block | undefined,
  index: 0 | -1,
  bracket: "Closing" | "Opening",
): boolean {
  if (part === undefined) return false;
  const isText = typeof part === "string" || blockUtils.isTextBlock(part);
  const text = typeof part === "string" ? part : part.text;
  const hasCategory = !isText && symbolRegistry.getCustomSymbolComponent(text)?.category;
  // It takes a relation in, whose room it gets.
  if (hasCategory || (!isText && /^\\(?:overset|stackrel)$/.test(text))) return true;
  const signs = isText ? text : (symbolRegistry.getByName(text)?.symbol ?? text);
  const category = categoryOf(signs, index);
  return category === bracket || category === "Large" || joiningCategories.has(category);
}

/** "^" in a lower limit means the upper one while that is empty. Words have powers in theirs. */
function isForOther(script: Block, cm: ContainerModel): boolean {
  if (keyOf(cm) === "indexValue") return blockUtils.isPower(script);
  const isWord = /^\\(?:var)?(?:lim|sup)/.test(findOperator(cm)?.text ?? "");
  return !isWord && isFree(findOperator(cm)?.elements[limitKeyOf(script)]);
}
