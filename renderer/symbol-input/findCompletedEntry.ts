import { LatexParser } from "../conversion/reading/LatexParser.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { everydayWords } from "./everydayWords.ts";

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
  if (/\p{L}{2}$/u.test(typed.slice(-1) + sign)) return undefined;
  const info = findEntry(typed, data, readLatex);
  if (!info || isPartOfLatex(info, typed, sign)) return undefined;
  // "\hat{H}" is a letter, too, but here it means the accent over what follows.
  const isArgument = sign === "{" && info.type === "composite";
  return isArgument || typed === " " || !isBeginning(typed + sign, data) ? info : undefined;
}

/** LaTeX that a brace has closed, if nothing can go on in it: "\mathcal{L}". */
export const findClosedEntry = (typed: string, readLatex: ReadLatex): SymbolInfo | undefined =>
  typed.endsWith("}") && isCompleteLatex(typed) ? readLatex(typed) : undefined;

/** By its name, or by LaTeX that is more than a name, once what follows would stand behind that. */
export function findEntry(
  typed: string,
  data: readonly SymbolInfo[],
  readLatex: ReadLatex,
): SymbolInfo | undefined {
  const named = data.find(({ names }) => names.includes(`\\${typed.trimEnd()}`));
  const isDescription = /^[\p{L}\s]{2,}$/u.test(typed) && isBeginning(typed, data);
  return named ?? (isDescription || !isCompleteLatex(typed) ? undefined : readLatex(typed));
}

/** Whether the text is the beginning of a name or of what describes an entry. Names differ by case. */
const isBeginning = (text: string, data: readonly SymbolInfo[]): boolean =>
  data.some(
    ({ description, names, searchText }) =>
      names.some((name) => name.startsWith(text, 1)) ||
      [description, searchText, ...(everydayWords[names[0] as string] ?? [])].some((words) =>
        words?.toLowerCase().startsWith(text.toLowerCase()),
      ),
  );

/**
 * Whether the sign goes on with a command that can only be read as a whole: with an option, the
 * letters of an alphabet, a delimiter, or arguments that have no place of their own on the page, or
 * another one than in LaTeX.
 */
function isPartOfLatex({ names, type }: SymbolInfo, typed: string, sign: string): boolean {
  const [name = ""] = names;
  if (/^\\big[lr]$/.test(name)) return true;
  if (sign === "*") return name === "\\operatorname";
  if (sign === "[") return type === "composite" && !/\s$/.test(typed);
  const isArrow = symbolRegistry.getCustomSymbolComponent(name)?.isArrowLike;
  return sign === "{" && (type === "action" || name === "\\underset" || Boolean(isArrow));
}

const latexParser = new LatexParser();

/** Whether a sign behind it would stand there, and not in one of its parts or in its alphabet. */
function isCompleteLatex(typed: string): boolean {
  const { kept, lines } = latexParser.parseWithReport(`\\${typed}{□}`, "MathExpression");
  const last = lines.at(-1)?.blocks.at(-1);
  return kept.length === 0 && Boolean(last?.text.endsWith("□")) && !last?.style;
}
