import { citationCommands, referenceCommands } from "../conversion/reading/keptLatex.ts";
import { TypedLatexParser } from "../conversion/reading/TypedLatexParser.ts";
import { mathAlphabets } from "../model/fonts/mathAlphabets.ts";
import { blockContents } from "../model/records/blockContents.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, LineModel } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { beginsWords, everydayWords, isOfWords } from "./everydayWords.ts";
import { infix } from "./findCommandGroup.ts";
import { createTextEntry, findSignKind, isClosed, isWholeCommand } from "./latexEntries.ts";
import { numberSets } from "./numberSets.ts";
import { symbolSearchFilter } from "./symbolSearchFilter.ts";

/** An entry for what is more than a name. */
type ReadLatex = (text: string) => SymbolInfo | undefined;

/**
 * The entry that the text in the box stands for, when the sign can't belong to it any more. As in
 * LaTeX, that ends a command: "\alpha+" and "\alpha x", but not "\not equal", which describes one.
 *
 * @param typed without its backslash
 */
export function findCompletedEntry(
  typed: string,
  sign: string,
  data: readonly SymbolInfo[],
  readLatex: ReadLatex,
): SymbolInfo | undefined {
  // The name of a command is letters or a single sign: "\ " is a space.
  if (/\p{L}{2}$/u.test(typed.slice(-1) + sign) && !isStyledLetter(typed)) return undefined;
  const info = findEntry(typed, data, readLatex, sign);
  if (!info && endsGroup(typed, sign)) return readLatex(typed) ?? createTextEntry(typed);
  if (!info) return findUnknown(typed, sign, data);
  if (isPartOfLatex(info, typed, sign)) return undefined;
  // "\hat{H}" is a letter, too, but here it means the accent over what follows.
  const isArgument = sign === "{" && info.type === "composite";
  return isArgument || typed === " " || !isBeginning(typed + sign, data) ? info : undefined;
}

/** What ends the formula, or a group around the command, ends also what would go on: "\sqrt[3$". A text
 * may have formulas in it, and the brace of "\right\}" is a sign. */
const endsGroup = (typed: string, sign: string): boolean =>
  typed !== "" && (sign === "$" ? !isInText(typed) : sign === "}" && !/\{|[^\\]\\$/.test(typed));

/** Whether the innermost group that is still open is a text in the formula, or its tag. */
function isInText(typed: string): boolean {
  let open = `\\${typed}`.replace(/\\[{}]/g, "");
  for (let last = ""; last !== open; ) {
    last = open;
    open = open.replace(/\{[^{}]*\}/g, "");
  }
  return /\\(?:tag\*?|text[a-z]*|[mh]box|intertext)\s*\{[^{}]*$/.test(open);
}

/** A name that nothing has, once no entry could go on with the sign: it stays as it was typed. */
export function findUnknown(
  typed: string,
  sign: string,
  data: readonly SymbolInfo[],
): SymbolInfo | undefined {
  const isEnded = !/\p{L}{2}$/u.test(typed.slice(-1) + sign) && sign !== " ";
  const isUnknown = isEnded && !isSearch(typed + sign, data) && !isCommand(typed);
  return isUnknown ? createTextEntry(typed) : undefined;
}

/**
 * What begins with a sign in a text, once it is no search: "Let \alpha be", "the \max is attained".
 * Behind an operator or a whole command a formula may go on, up to the first word.
 *
 * @param sign a line break for Enter, which only chooses as long as no words follow
 */
export function findAmongWords(
  typed: string,
  sign: string,
  data: readonly SymbolInfo[],
  readLatex: ReadLatex,
): SymbolInfo | undefined {
  if (isBeginning(typed + sign, data) || beginsWords(typed + sign)) return undefined;
  // The "\infty" of "\to \infty" isn't written yet.
  if (/\\\p{L}*$/u.test(typed) && /\p{L}/u.test(sign)) return undefined;
  // "plus minus" is a sign, too.
  if (isOfWords(typed)) return sign === "\n" ? undefined : findDescribed(typed, data, readLatex);
  const endsWord = /[\s%&#,.;:!?)\]'"’”“»–-]/.test(sign);
  // "~" is a blank, too.
  const [, name, rest = ""] = /^(\p{L}+)([ ~].*)?$/u.exec(typed) ?? [];
  const kind = name && findSignKind(name, readLatex(name));
  if (!kind) {
    const isEnded = endsWord && (sign === "\n" || /\p{L}$/u.test(typed));
    return isEnded && !isSearch(typed, data) ? readBeforeWord(typed, sign, readLatex) : undefined;
  }
  const isLetter = kind === "letter";
  const hasWords = (isLetter ? /\S$/ : / \p{L}{2,}$/u).test(rest) && !isSearch(typed, data);
  const isEnded = hasWords
    ? isLetter || endsWord
    : rest === "" && endsWord && sign !== "\n" && (isLetter || sign !== " ");
  return isEnded ? readLatex(typed) : undefined;
}

function findDescribed(
  typed: string,
  data: readonly SymbolInfo[],
  readLatex: ReadLatex,
): SymbolInfo | undefined {
  const info = symbolSearchFilter.finds(data, typed) ? undefined : readLatex(typed);
  return hasCaretPlace(info?.insertedLines ?? []) ? undefined : info;
}

/** The formula, and the word or the point behind it as text: "\lim_{n\to\infty}a_n=a, so". */
function readBeforeWord(typed: string, sign: string, readLatex: ReadLatex): SymbolInfo | undefined {
  const [, formula, lead = "", word = ""] =
    behindFormula.exec(typed) ?? /^(\p{L}+[^\p{L}].*?)([,.;:?]+)$/u.exec(typed) ?? [];
  if (!formula || /\\begin/.test(formula)) return undefined;
  const isWord = !word || isWordBehind(formula, lead, word);
  if (!isWord && (sign !== "\n" || word.length < 2)) return undefined;
  const info = readLatex(isWord ? formula : typed);
  // Behind "\frac{1}{2}" factors are text, too, and Enter begins a line.
  const isFactor = !isWord && info?.insertedLines?.[0]?.blocks.at(-1)?.type;
  return isFactor ? undefined : addText(info, isWord ? lead.replaceAll("~", "\u00a0") + word : "");
}

/** What stands whole before "&" or "\\", which may also belong to a part that is still open. */
export function findBeforeCellEnd(typed: string, readLatex: ReadLatex): SymbolInfo | undefined {
  const latex = typed.trimEnd();
  if (!isClosed(latex) || /^\p{L}+\*?\s*\[[^\]]*$/u.test(latex)) return undefined;
  const info = readLatex(latex);
  if (!info && isWholeCommand(latex)) return createTextEntry(typed);
  return addText(info, typed.slice(latex.length));
}

function addText(info: SymbolInfo | undefined, text: string): SymbolInfo | undefined {
  const [line, ...others] = info?.insertedLines ?? [];
  const isOther = ({ text, type }: Block) => type !== undefined && text !== "\\math-container";
  if (!info || !line?.blocks.length || others.length > 0 || line.blocks.some(isOther)) {
    return undefined;
  }
  // The text would go into the part that is still empty.
  if (hasCaretPlace([line])) return undefined;
  const blocks = text ? [...line.blocks, modelFactory.createTextBlock(text)] : line.blocks;
  return { ...info, insertedLines: [{ ...line, blocks }] };
}

/** What may part the last word from the formula: a blank with a point, a dash, a bracket or a quotation
 * mark, or only the sign of "-norm" and "'s". */
const behindFormula =
  /^((?:\p{L}+[^\p{L}]|\|).*?)([,.;:?]*[\s~]+(?:[-–—]\s+)?[([„“"«‚‘]?|-|['’](?=s$))(\p{L}+)$/u;

/** Letters that stand together are factors, too: "= EI", "+ ab", "\int_V f dV", "\rho_1 gh". */
function isWordBehind(formula: string, lead: string, word: string): boolean {
  if (/^['’]/.test(lead) || !/^[a-zA-Z\p{sc=Greek}]+$/u.test(word)) return true;
  if (word.length < 2 || (/^[^aeiou]?d.$/.test(word) && /(?:^|\\)o?i+nt/.test(formula)))
    return false;
  // A unit, "= 30 cm", or the second word in a row, which no formula has.
  if (/(?:^|[^\d.,_^])[\d.,]+$|(?<![\\a-zA-Z])[a-zA-Z]{2,}$/.test(formula)) return true;
  const [name = ""] = /\\\p{L}+$/u.exec(formula) ?? [];
  const sign = symbolRegistry.getByName(name);
  const isBehindOperator =
    /[-–—]/.test(lead) ||
    /[-+=<>/*·×≤≥]$/.test(formula) ||
    sign?.type === "composite" ||
    /^[BR]$/.test(sign?.category ?? "");
  return !(isBehindOperator ? factors : factorPair).test(word);
}

/** Behind an operator, where the formula has to go on. */
const factors = /^(?!(?:[Bb]y|[Mm]y|[Ww]hy|vs|bzw|th|te)$)(?:..|[^aeiouAEIOU]{3,4}|..[A-Z])$/;

/** Behind a whole formula, where abbreviations, units and the ends of ordinal numbers are words. */
const factorPair =
  /^(?!by|my|vs|th|te|st|[nr]d|[ckmn]m|kg|[mn]s|p[tx]|ft|pH|dB|eV|[kmnp][AJNVW])(?:[^aeiouA-Z]{2}|[a-z][A-Z])$/;

/**
 * What the text stands for when the box closes without a choice. Only the beginning of a name and
 * a command whose parts are missing stand for nothing, and the few words of a search in a text.
 */
export function findRest(
  typed: string,
  data: readonly SymbolInfo[],
  readLatex: ReadLatex,
  mayBeSearch: boolean,
): SymbolInfo | undefined {
  const text = typed.trimEnd() || typed;
  if (!text) return undefined;
  const info = findEntry(text, data, readLatex);
  if (info) return isWhole(info, text) ? info : undefined;
  const [first] = text.split(" ");
  const isListed = data.some(
    ({ names, type }) => type === "composite" && names.includes(`\\${first}`),
  );
  const isName =
    isSearch(text, data) ||
    (/^\p{L}+$/u.test(text) && isCommand(text)) ||
    (mayBeSearch && /^\p{L}+(?: \p{L}+){0,2}$/u.test(text) && (isListed || !isCommand(text)));
  return isName ? undefined : createTextEntry(text);
}

/** Whether the entry has no parts to fill in, and asks for nothing. */
function isWhole(info: SymbolInfo, typed: string): boolean {
  const { insertedLines = [], templateDynamic, type } = info;
  if (!type || type === "mathxx" || type === "single") return true;
  // "\proof" begins a part of the text.
  if (templateDynamic) return !/^\p{L}+$/u.test(typed) || !hasCaretPlace(insertedLines);
  return type !== "action" && type !== "settings" && isCompleteLatex(typed);
}

export function hasCaretPlace(lines: readonly LineModel[]): boolean {
  let isFound = false;
  blockContents.visitBlocks({ lines }, (block) => {
    isFound ||= blockKinds.isCursorPlacement(block);
  });
  return isFound;
}

/** By its name, or by LaTeX that is more than a name, once what follows would stand behind that. */
function findEntry(
  typed: string,
  data: readonly SymbolInfo[],
  readLatex: ReadLatex,
  sign = "",
): SymbolInfo | undefined {
  // "\mathbb R" is the sign "\mathbb{R}", where there is one.
  const text = typed.trimEnd().replace(/^(math[a-z]+)\s+(\p{L})$/u, "$1{$2}");
  const named =
    data.find(({ names }) => names.includes(`\\${text}`)) ??
    (text.includes(" ") ? data.find((info) => symbolSearchFilter.isMeant(info, text)) : undefined);
  const isDescription = /^[\p{L}\s]{2,}$/u.test(typed + sign) && isBeginning(typed + sign, data);
  return named ?? (isDescription || !isCompleteLatex(typed, sign) ? undefined : readLatex(typed));
}

/** Whether the text is the beginning of a name or of what describes an entry. Names differ by case. */
const isBeginning = (text: string, data: readonly SymbolInfo[]): boolean =>
  data.some(
    ({ description, names, searchText }) =>
      names.some((name) => name.startsWith(`\\${text}`)) ||
      [description, searchText, ...(everydayWords[names[0] as string] ?? [])].some((words) =>
        words?.toLowerCase().startsWith(text.toLowerCase()),
      ),
  );

/** Whether the box has an answer to the text that is no guess at a slip. */
const isSearch = (text: string, data: readonly SymbolInfo[]): boolean =>
  isBeginning(text, data) || symbolSearchFilter.finds(data, text);

/**
 * Whether the sign goes on with a command that can only be read as a whole: with an option, the
 * letters of an alphabet, a delimiter, or arguments that have no place of their own on the page, or
 * another one than in LaTeX.
 */
function isPartOfLatex({ names, type }: SymbolInfo, typed: string, sign: string): boolean {
  const [name = ""] = names;
  if (/\s$/.test(typed) && mathAlphabets.includes(name)) return /[\p{L}\p{N}\\{]/u.test(sign);
  if (/^\\big[lr]$/.test(name)) return true;
  if (/^\\(?:abs|expval|mathop)$/.test(name)) return sign === "{";
  if (sign === "*") return name === "\\operatorname";
  if (sign === "[") return type === "composite" && !/\s$/.test(typed);
  const isArrow = symbolRegistry.getCustomSymbolComponent(name)?.isArrowLike;
  return sign === "{" && (type === "action" || name === "\\underset" || Boolean(isArrow));
}

const latexParser = new TypedLatexParser();

/** Behind a blank, an alphabet holds for one letter: "\mathbf xy". */
function isStyledLetter(typed: string): boolean {
  if (!/^\p{L}+\s+\p{L}$/u.test(typed)) return false;
  const [line] = latexParser.parse(`\\${typed}`, "MathExpression");
  return Boolean(line?.blocks[0]?.style?.mathType);
}

/** Whether the sign would stand behind it, and not in one of its parts or in its alphabet. */
function isCompleteLatex(typed: string, sign = ""): boolean {
  if (/^end\s*\{[^{}]*\}$/.test(typed) || (namesKey(typed) && /\}\)?$/.test(typed))) return true;
  const next = sign === "{" ? "{x}" : " x";
  const { kept, lines } = latexParser.parseWithReport(
    numberSets.expand(`\\${typed}${next}`),
    "MathExpression",
  );
  const last = lines.at(-1)?.blocks.at(-1);
  // "\displaystyle" holds up to the end of its formula, and so does "\over".
  const isAtEnd = sign === "" || sign === "$" || sign === "}";
  const isBehind = last?.text.endsWith("x") === true && !last.type && (isAtEnd || !last.style);
  return kept.length === 0 && (isBehind || (isAtEnd && infix.test(typed)));
}

/** Only the document knows what it means. */
const namesKey = (typed: string): boolean =>
  [citationCommands, referenceCommands, /^\\bibitem(?![a-zA-Z])/].some((names) =>
    names.test(`\\${typed}`),
  );

/** Whether LaTeX has the command that the text begins with, in a formula or in a text. */
function isCommand(typed: string): boolean {
  if (namesKey(typed) || /^includegraphics(?!\p{L})/u.test(typed)) return true;
  const [name = ""] = /^\p{L}*/u.exec(typed) ?? [];
  if (numberSets.expand(`\\${name}`) !== `\\${name}`) return true;
  // "\SI" takes a number and a unit.
  return (["MathExpression", "Expression"] as const).some((rule) => {
    const { kept } = latexParser.parseWithReport(`\\${name}{1}{□}`, rule);
    return kept.every((command) => command.name !== `\\${name}`);
  });
}
