// LaTeX that is more than a name: what it becomes, and where it ends while it is typed.
import { bracketStyle } from "../conversion/reading/bracketStyle.ts";
import { findAccentedLetter } from "../conversion/reading/composedSymbols.ts";
import { referenceCommands } from "../conversion/reading/keptLatex.ts";
import { latexCommands } from "../conversion/reading/latexCommands.ts";
import {
  aligns,
  lists,
  mathEnvironments,
  quotes,
} from "../conversion/reading/latexEnvironments.ts";
import type { Surroundings } from "../conversion/reading/latexGrammar.ts";
import { layoutCommands } from "../conversion/reading/layoutCommands.ts";
import { TypedLatexParser } from "../conversion/reading/TypedLatexParser.ts";
import { textCommands } from "../conversion/reading/textCommands.ts";
import {
  blockContents,
  type ContentPlace,
  type HeldEditor,
} from "../model/records/blockContents.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import type { BibliographyBlock } from "../model/records/citationRecords.ts";
import { citedSources } from "../model/records/citedSources.ts";
import { immutableUpdate } from "../model/records/immutableUpdate.ts";
import { escapeLatexSigns } from "../model/records/latexSigns.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { type PlaceKind, placeRules } from "../model/records/placeRules.ts";
import type { Block, LineAlign, LineModel } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { findCommandGroup, infix, namedLetter } from "./findCommandGroup.ts";
import { numberSets } from "./numberSets.ts";
import { typedCaptions } from "./typedCaptions.ts";

/** No symbols, and of use only behind an operator: found by their whole name. */
const limitEntries: Readonly<Record<string, SymbolInfo>> = {
  "\\limits": {
    type: "template",
    step: "limits",
    names: ["\\limits"],
    description: "Limits over and under the operator",
  },
  "\\nolimits": {
    type: "template",
    step: "nolimits",
    names: ["\\nolimits"],
    description: "Limits beside the operator",
  },
};

/** They hold for the line that they are typed in. */
const alignments: Readonly<Record<string, LineAlign>> = {
  "\\centering": "center",
  "\\raggedleft": "right",
};

/** They end a row or a line, and a display, with their one sign. */
export const rowEnd: SymbolInfo = { type: "template", names: ["\\\\"], step: "row" };
export const displayEnd: SymbolInfo = { type: "template", names: ["\\]"], step: "end-display" };

/** What typed text can mean, and what stands before it. */
export interface TypedSurroundings extends Surroundings {
  readonly before?: string | undefined;
  /** What ends the line above; sources also past blank lines. */
  readonly above?: Block | undefined;
  /** The caret is in an equation on a line of its own, behind what is written there. */
  readonly isBehindEquation?: boolean | undefined;
  /** The caret is in a grid that has rules. */
  readonly hasRules?: boolean | undefined;
  /** Whether the lines around the caret have that as text. */
  readonly isWritten?: ((latex: string) => boolean) | undefined;
  /** The names of all, which are read from the page. */
  readonly findBibliographies?: (() => readonly string[]) | undefined;
}

const latexParser = new TypedLatexParser();

/** Whether the text is a command with all that it takes. */
export const isWholeCommand = (typed: string): boolean =>
  /^\\?\p{L}+\*?\s*[[{].*\}\s*$/u.test(typed) && hasClosedGroups(typed);

export const isWholeEnvironment = (typed: string): boolean =>
  /^begin\s*\{.*\}\s*$/.test(typed) && hasClosedGroups(typed);

/** Whether what is typed next still belongs to a diagram. */
export const isInDiagram = (typed: string): boolean =>
  /(?:^|\\)(?:begin\s*\{tikzcd\}|xymatrix(?![a-zA-Z]))/.test(typed) && !isClosed(typed);

/** For what stays as it was typed. */
export const createTextEntry = (typed: string): SymbolInfo => ({
  names: [`\\${typed}`],
  symbol: `\\${typed}`,
  forceCreateModel: true,
});

/** What was typed behind the backslash as LaTeX that is more than a name, such as \sqrt[3]{x}. No
 * entry for what isn't understood as a whole, or for a block that can't stand there. */
export function createLatexEntry(
  typed: string,
  place: PlaceKind,
  surroundings: TypedSurroundings = {},
): SymbolInfo | undefined {
  const { before = "" } = surroundings;
  if (place !== "text" || !/^\s+$/.test(before)) return createEntry(typed, place, surroundings);
  const entry = createEntry(typed, place, { ...surroundings, before: "" });
  return entry && hasOwnLines(entry) ? { ...entry, replaced: before.length } : entry;
}

/** Blanks before it only indent it. */
function hasOwnLines({ insertedLines, label, step, symbol = "" }: SymbolInfo): boolean {
  if (!insertedLines) return Boolean(label ?? step) || typedCaptions.isCaption(symbol);
  const [line, ...others] = insertedLines;
  return (
    !line || others.length > 0 || Boolean(line.style) || !line.blocks.every(blockKinds.isPartOfText)
  );
}

function createEntry(
  typed: string,
  place: PlaceKind,
  surroundings: TypedSurroundings,
): SymbolInfo | undefined {
  const command = typed.startsWith("\\") ? typed : `\\${typed}`;
  // "\[" begins a display, too, but "\\[5pt]" is typed in the box with one backslash less.
  const written =
    place === "text" ? command.replace(/^\\\[(?!.*\])/s, "\\begin{equation*}") : command;
  const latex = place === "raw-latex" ? written : numberSets.expand(written);
  const entry: SymbolInfo = {
    type: "template",
    names: [written],
    description: "Insert as LaTeX",
    templateDynamic: true,
  };
  if (place === "raw-latex") {
    return { ...entry, insertedLines: [modelFactory.createPureTextLine(latex)] };
  }
  const isMath = place === "math";
  if (isMath && surroundings.isBehindEquation && /^\\begin\s*\{equation\*?\}/.test(latex)) {
    const next = createEntry(typed, "text", { ...surroundings, before: "" });
    return next && { ...next, step: "below" };
  }
  if (findCommandGroup(written.slice(1), surroundings.before ?? "", isMath) === "closed") {
    if (!infix.test(latex))
      return readLines(`{${latex}`, { ...entry, replaced: 1 }, place, surroundings);
    const read = readLines(latex.slice(0, -1), entry, place, surroundings);
    return read && { ...read, step: "infix-group" };
  }
  const [, label] = /^\\label\s*\{\s*([^{}]*?)\s*\}\s*$/.exec(latex) ?? [];
  const isCaption = !isMath && typedCaptions.isCaption(latex);
  if (label || isCaption) return createCaption(latex, label, entry, surroundings);
  if (isReference(latex) || isCitation(latex))
    return createReference(latex, entry, place, surroundings);
  // Lines end without their blank.
  if (!isMath && /^\\(?:hfill|[\s:;>])\s*$/.test(latex)) {
    return { ...entry, insertedLines: [modelFactory.createPureTextLine(" ")] };
  }
  // Headings have their numbers from the document, and a bibliography begins with its first source.
  const isNothing = /^\\(?:[-!/@]|appendix|begin\s*\{thebibliography\}(?:\s*\{[^{}]*\})?)\s*$/.test(
    latex,
  );
  if (isNothing) return { ...entry, insertedLines: [] };
  const align = alignments[latex.trimEnd()];
  // Behind a brace it would end with that.
  if (align && place === "text" && !surroundings.before?.endsWith("{")) {
    return { ...entry, insertedLines: [{ ...modelFactory.createEmptyLine(), style: { align } }] };
  }
  if (/^\\bibitem(?![a-zA-Z])/.test(latex)) return createSource(latex, entry, place, surroundings);
  // "\begin" has stayed text when nothing reads it, and "\end" does then.
  const isKeptEnd =
    /^\\end\s*\{/.test(latex) && surroundings.isWritten?.(latex.trim().replace("end", "begin"));
  if (isKeptEnd) return createTextEntry(latex.slice(1));
  const step = findStep(latex, place, surroundings);
  if (step) {
    const goesOn = !step.startsWith("end");
    const description = goesOn ? "Go on in the environment" : "Go on behind the environment";
    return { ...entry, description, step };
  }
  if (isMath && Object.hasOwn(limitEntries, latex)) return limitEntries[latex];
  const { before = "" } = surroundings;
  const isAlone = !before || typedCaptions.isCaption(before);
  const isFigure = place === "text" && isAlone && picture.test(latex);
  const read = isFigure ? `\\begin{figure}${latex}\\end{figure}` : latex;
  return readLines(read, entry, place, surroundings);
}

/** Its file is chosen later. Alone in its line it is a figure, which may have a caption. */
const picture = /^\\includegraphics\*?\s*(?:\[[^\]]*\]\s*)?\{[^{}]+\}\s*$/;

/** The entry with what the LaTeX becomes there. */
function readLines(
  latex: string,
  entry: SymbolInfo,
  place: PlaceKind,
  surroundings: TypedSurroundings,
): SymbolInfo | undefined {
  const isMath = place === "math";
  const begun = endEnvironments(isMath ? endFormula(latex) : endLine(latex), isMath);
  // Two words are a search, but not behind a sign.
  const [, first] = /^\\(\p{L}+)(?:[\s-]+\p{L}{3,})+$/u.exec(latex) ?? [];
  if (!isMath && begun === latex && first && !findSignKind(first, createLatexEntry(first, place))) {
    return undefined;
  }
  const bibliographies = begun.includes("{thebibliography}")
    ? surroundings.findBibliographies?.()
    : undefined;
  const { errorLine, kept, lines, theoremInfo } = latexParser.parseWithReport(
    isMath ? begun : keepBlanks(begun),
    isMath ? "MathExpression" : "Expression",
    { ...surroundings, bibliographies, isTyped: true },
  );
  const waiting = isMath ? latex : writeWaiting(latex, lines);
  if (waiting !== latex) return readLines(waiting, entry, place, surroundings);
  const blocks = lines.flatMap((line) => line.blocks);
  const isOut = !isMath && blocks[0]?.text === latex && !placeRules.mayStand(latex, place);
  // What only lays out paper leaves nothing, but who types "date" is looking for something, and
  // definitions have no place in a document.
  const isSearch = Boolean(layoutCommands[latex.trimEnd()]);
  const isDefinition = /^\\(?:(?:re)?new|provide|Declare|def|let)[a-zA-Z]*\*?\s*[{\\]/.test(latex);
  const isUnread = blocks.length === 0 && (isSearch || isDefinition || !/^\\[a-z]{3}/.test(latex));
  const hasFile = /\\includegraphics[^{]*\{/.test(latex);
  const isKept = kept.some(({ name }) => !hasFile || name !== "\\includegraphics");
  if (errorLine !== undefined || isKept || isUnread || isOut) return undefined;
  if (isMath && infix.test(latex)) return { ...entry, insertedLines: lines, step: "infix" };
  const insertedLines = begun === latex ? markFirstGap(lines) : markGap(lines);
  // No caret can go into a bibliography.
  const isClosed = findOpen(latex).length > 0 && JSON.stringify(insertedLines).includes(gap);
  if (isClosed) return readLines(begun.replace(gap, ""), entry, place, surroundings);
  const isMarkedItem = place === "text" && /^\\item\s*\[/.test(latex);
  const step = isMarkedItem ? ("item" as const) : undefined;
  const read = { ...entry, insertedLines, step, theoremInfo };
  return isMath ? read : takeCaption(read, surroundings);
}

/** What a name that takes nothing is among words: a letter or another sign, or an operator, behind which
 * a formula may go on. */
export function findSignKind(
  name: string,
  read: SymbolInfo | undefined,
): "letter" | "operator" | undefined {
  const [line, ...others] = read?.insertedLines ?? [];
  const isWord = (block: Block) => !block.type || block.text === "\\math-container";
  const isAmongWords = line?.blocks.length && others.length === 0 && line.blocks.every(isWord);
  if (!isAmongWords || takesParts(`\\${name}`)) return undefined;
  let kind: "letter" | "operator" = "letter";
  blockContents.visitBlocks({ lines: [line] }, (block) => {
    if (!isWord(block) && !isArrow(block.text)) kind = "operator";
  });
  return kind;
}

const isArrow = (command: string): boolean =>
  Boolean(symbolRegistry.getCustomSymbolComponent(command)?.isArrowLike);

/** Other than limits, which an operator may lack. */
function takesParts(command: string): boolean {
  const model = symbolRegistry.getModelByName(command);
  return (
    model?.type === "composite" &&
    Object.keys(model.elements).some((key) => key !== "from" && key !== "to")
  );
}

/** Whether it is one reference; behind the number of an equation the bracket is part of it. */
export const isReference = (latex: string): boolean =>
  referenceCommands.test(latex) && /^[^{}]*\{[^{}]*\}\)?\s*$/.test(latex);
const isCitation = (latex: string): boolean =>
  /^\\[a-z]*cite[a-z]*(?:\[[^\]]*\])*\{[^{}]*\}$/.test(latex);

/** What stands before a reference and may be part of it. */
const lead = /(?:(?:[\p{L}.]+[ ~\u00a0]){1,3}|~)?\(?$/u;

/** "Theorem~\ref{a}" and "(\ref{e})" are a reference as a whole, since that shows the words itself: it
 * takes their place. One to what the document lacks stays as it was typed. */
function createReference(
  latex: string,
  entry: SymbolInfo,
  place: PlaceKind,
  { before = "", ...surroundings }: TypedSurroundings,
): SymbolInfo {
  const isMath = place === "math";
  const given = isMath ? "" : (lead.exec(before)?.[0] ?? "");
  const { kept, lines } = latexParser.parseWithReport(
    given + latex,
    isMath ? "MathExpression" : "Expression",
    surroundings,
  );
  const [line] = lines;
  const [, label = ""] = /\{\s*([^{}]*?)\s*\}/.exec(latex) ?? [];
  // The label may be LaTeX, too.
  const isLost = kept.length > 0 && surroundings.findLabel?.(label)?.kind !== "other";
  if (!line || isLost) return createTextEntry(latex.slice(1));
  const [first, ...others] = line.blocks;
  const left = given && first && !first.type ? first.text : "";
  const same = [...left].findIndex((sign, index) => sign !== given[index]);
  const start = same < 0 ? left.length : same;
  const rest = left.slice(start);
  const blocks = left
    ? [...(rest ? [{ ...first, text: rest } as Block] : []), ...others]
    : line.blocks;
  return { ...entry, insertedLines: [{ ...line, blocks }], replaced: given.length - start };
}

/** With references to what the document lacks as the text that they stay. */
function writeWaiting(latex: string, lines: readonly LineModel[]): string {
  let written = latex;
  blockContents.visitBlocks({ lines }, ({ text, type }) => {
    const isWaiting = type === "unknown-command" && (isReference(text) || isCitation(text));
    if (isWaiting) written = written.replaceAll(text, escapeLatexSigns(text));
  });
  return written;
}

/** The caption of what stands above, or its label. Before a table both wait as text. */
function createCaption(
  latex: string,
  label: string | undefined,
  entry: SymbolInfo,
  { above, before = "" }: TypedSurroundings,
): SymbolInfo {
  const captioned = label
    ? typedCaptions.name(above, label)
    : typedCaptions.addTo(above, latex, "below");
  if (captioned && !before) return replaceAbove(captioned, entry);
  return label && !typedCaptions.findWaiting(before)
    ? { ...entry, description: "Name this part for references", label }
    : createTextEntry(latex.slice(1));
}

/** A table or a picture takes the caption that was typed before it. */
function takeCaption(entry: SymbolInfo, { before = "" }: TypedSurroundings): SymbolInfo {
  const { insertedLines = [] } = entry;
  const waiting = typedCaptions.findWaiting(before);
  const captioned =
    waiting && typedCaptions.addTo(typedCaptions.find(insertedLines), waiting, "above");
  if (!captioned) return entry;
  const lines = insertedLines.map((line) => ({
    ...line,
    blocks: immutableUpdate.replaceArrayByEntity(line.blocks, captioned),
  }));
  // Its label is part of what is inserted.
  const names = entry.names.map((name) => name + waiting);
  return { ...entry, names, insertedLines: lines, replaced: waiting.length };
}

const replaceAbove = (changed: Block, entry: SymbolInfo): SymbolInfo => ({
  ...entry,
  insertedLines: [modelFactory.createLineFromBlock(changed)],
  step: "above",
});

/** "\bibitem" goes on with the bibliography above, or begins one. */
function createSource(
  latex: string,
  entry: SymbolInfo,
  place: PlaceKind,
  surroundings: TypedSurroundings,
): SymbolInfo | undefined {
  const { above } = surroundings;
  // The marks of other lists aren't known.
  const isOfLatex =
    above && citedSources.isBibliography(above) && above.bibDb?.cslXml === bracketStyle.cslXml;
  const sources = isOfLatex ? above : undefined;
  const items = sources?.bibDb?.items ?? [];
  // The numbers go on from those that are there.
  const former = items.map((_item, index) => `\\bibitem{${gap}${index}}${gap}`).join("");
  const list = `\\begin{thebibliography}{9}${former}${latex}\\end{thebibliography}`;
  if (!sources) return createLatexEntry(list, place, surroundings);
  const added = latexParser
    .parse(list)
    .flatMap(({ blocks }) => blocks)
    .find(citedSources.isBibliography);
  if (!added) return undefined;
  const nodes = added.cslInfo?.nodes?.slice(items.length) ?? [];
  const grown: BibliographyBlock = {
    ...sources,
    bibDb: {
      ...sources.bibDb,
      items: [...items, ...(added.bibDb?.items?.slice(items.length) ?? [])],
    },
    cslInfo: { nodes: [...(sources.cslInfo?.nodes ?? []), ...nodes] },
  };
  return replaceAbove(grown, entry);
}

/** Among words the blank behind a sign is meant: "x \le y". */
const keepBlanks = (latex: string): string =>
  latex.replace(/(\\\p{L}+)(?= ((?:\p{L} )*\p{L}{2})?)/gu, (name, _name, word) => {
    const info = symbolRegistry.getByName(name);
    const isSign = info && (!info.type || isArrow(name) || (word && !takesParts(name)));
    return isSign ? `${name}{}` : name;
  });

/** Stands where the caret goes. */
const gap = "□";

/** What leads on in an environment that has begun already, and is a block or lines of the text. */
function findStep(
  latex: string,
  place: PlaceKind,
  { hasRules }: TypedSurroundings,
): SymbolInfo["step"] {
  const hasLines = place === "text";
  if (/^\\item\s*$/.test(latex)) return hasLines ? "item" : undefined;
  if (/^\\(?:nonumber|notag)\s*$/.test(latex)) return place === "math" ? "no-number" : undefined;
  const [, rule] = /^\\(hline|(?:top|mid|bottom)rule)\s*$/.exec(latex) ?? [];
  if (rule) return hasRules ? (rule === "hline" ? "rule" : "booktab-rule") : undefined;
  const [, name] = /^\\end\s*\{([a-zA-Z]+)\*?\}\s*$/.exec(latex) ?? [];
  if (!name) return undefined;
  if (name === "proof" && hasLines) return "end-proof";
  if (!hasLines) return "end";
  if (Object.hasOwn(lists, name)) return "end-list";
  return Object.hasOwn(aligns, name) || quotes.has(name) ? "end-lines" : "end";
}

/**
 * Whether LaTeX for a text ends before the sign, as words go on behind it. A formula without its
 * signs goes on itself, up to a word.
 *
 * @param typed without its backslash
 * @param before what stands before that
 */
export function endsText(typed: string, sign: string, before: string): boolean {
  if (/^(?:item|noindent|appendix|hline|(?:top|mid|bottom)rule)$/.test(typed))
    return sign === " " || sign === "\\";
  if (/^ref\s*\{[^{}]*\}$/.test(typed) && sign === ")") return false;
  if (/^[$%&#_{},;: -]$/.test(typed)) return true;
  if (findAccentedLetter(`\\${typed}`)?.length === typed.length + 1) {
    // "Fran\c cois", but "\c cedilla" is a search.
    return !/\s/.test(typed) || /\S$/.test(before);
  }
  if (/^[`'^"~=.]\{\}$/.test(typed)) return true;
  if (typed.endsWith("{}") && namedLetter.test(typed.slice(0, -2))) return true;
  if (sign === "\\" && (isReference(`\\${typed}`) || isSignOfText(`\\${typed}`))) return true;
  if (!/[})\]]$/.test(typed) || /[[{\\]/.test(sign)) return false;
  const [name = ""] = /^[a-zA-Z]*/.exec(typed) ?? [];
  const isText =
    /^(?:[([]|begin|end|emph|text|underline|footnote|(?:paren|auto)?cite)/.test(typed) ||
    referenceCommands.test(`\\${typed}`) ||
    Object.hasOwn(textCommands, `\\${name}`);
  return isText && isClosed(typed);
}

/** What a text has beside its letters, as "\S" and "\ldots": no formula begins with them there. */
const isSignOfText = (command: string): boolean =>
  /^(?:dots|text)$/.test(symbolRegistry.getByName(command)?.filterTag ?? "");

/** Whether what is typed next stands in a formula, and not among words. */
export function isInFormula(typed: string, place: PlaceKind): boolean {
  const latex = `\\${typed}`;
  if (/\\(?:text[a-z]*|mbox)\s*\{[^{}$]*$/.test(latex)) return false;
  const isOpen =
    /\\[([](?!.*\\[)\]])/s.test(latex) || latex.replace(/\\\$/g, "").split("$").length % 2 === 0;
  const isInEnvironment = findOpen(latex).some((name) =>
    mathEnvironments.has(name.replace("*", "")),
  );
  const [command = ""] = /^\\[a-zA-Z]+/.exec(latex) ?? [];
  return place === "math" || isOpen || isInEnvironment || takesFormulas(command);
}

function takesFormulas(command: string): boolean {
  const block = symbolRegistry.getModelByName(command);
  return (
    block?.type === "composite" &&
    !latexCommands.get(command)?.text &&
    Object.keys(block.elements).some((key) => placeRules.kindInside(block, key) === "math")
  );
}

/** Whether no formula, group or environment in it has only begun. */
export const isClosed = (typed: string): boolean =>
  (!/^[([]/.test(typed) || /\\[)\]]$/.test(typed)) && hasClosedGroups(typed);

function hasClosedGroups(latex: string): boolean {
  const groups = latex.replace(/\\[{}]/g, "");
  return groups.split("{").length === groups.split("}").length && findOpen(latex).length === 0;
}

/** The environments that have only begun, the innermost first. */
function findOpen(latex: string): readonly string[] {
  const open: string[] = [];
  for (const [, edge, name = ""] of latex.matchAll(/(begin|end)\s*\{([a-zA-Z]+\*?)\}/g)) {
    if (edge === "begin") open.unshift(name);
    else open.shift();
  }
  return open;
}

/** Has nothing in it yet, but perhaps its options and its label. */
const bareStart = /\\begin\s*\{[a-zA-Z]+\*?\}(?:\s*(?:\[[^\]]*\]|(?:\\label\s*)?\{[^{}]*\}))*\s*$/;

/** With the ends of what has only begun, and the caret before them. In a text it goes on below. */
function endEnvironments(typed: string, isMath: boolean): string {
  // Further cells bring their columns.
  const latex = typed
    .replace(/\\begin\s*\{tabular\}\s*$/, "$&{cc}")
    .replace(/\\begin\s*\{array\}\s*$/, "$&{c}");
  const open = findOpen(latex);
  const below = `${latex}\n\n${gap}`;
  const [inner] = open;
  if (inner === undefined) {
    return !isMath && /\\(?:end\s*\{[a-zA-Z]+\*?\}|\])\s*$/.test(latex) ? below : latex;
  }
  const name = inner.replace("*", "");
  const begun = bareStart.test(latex)
    ? latex + (starts[name] ?? gap)
    : mathEnvironments.has(name)
      ? latex + gap
      : below;
  return begun + open.map((environment) => `\\end{${environment}}`).join("");
}

/** What these begin with. Who types LaTeX writes the relation of aligned equations himself. */
const starts: Readonly<Record<string, string>> = {
  itemize: `\\item ${gap}`,
  enumerate: `\\item ${gap}`,
  align: `${gap}&`,
  aligned: `${gap}&`,
};

/** What goes into the bracket of "\pmod" stands in it. */
const endFormula = (latex: string): string => latex.replace(/\\pmod\s*$/, `$&{${gap}}`);

/** The rest of LaTeX for lines of text, of which people type the beginning: a heading with its title
 * or without, the name of an environment. */
function endLine(latex: string): string {
  const isTitled =
    /^\\(?:(?:chapter|part|(?:sub){0,2}section)\*?|title|author|date)\s*\{.+\}(?:\s*\\label\s*\{[^{}]*\})?\s*$/.test(
      latex,
    );
  if (isTitled) return `${latex}\n\n${gap}`;
  const [, heading, title] =
    /^(\\(?:chapter|part|(?:sub){0,2}section)\*?)(?:\s+([^{\s].*))?\s*$/.exec(latex) ?? [];
  if (heading) return title ? `${heading}{${title}}\n\n${gap}` : `${heading}{${gap}}`;
  const [, name] = /^\\(proof|itemize|enumerate)\s*$/.exec(latex) ?? [];
  if (name) return `\\begin{${name}}`;
  if (/^\\(?:emph|enquote|text(?:bf|it|sc|sf|sl|tt)|uline|underline)\s*$/.test(latex)) {
    return `${latex}{${gap}}`;
  }
  // At the end of a line the blank of "\emph{very }good" would go.
  return / \}$/.test(latex) ? latex + gap : latex;
}

function markGap(lines: readonly LineModel[]): readonly LineModel[] {
  const markIn = (block: Block, next: Block | undefined): readonly Block[] => {
    const { style, text, type } = block;
    const marker = modelFactory.createComposite("\\cursor-placement");
    if (text === gap) return [{ ...marker, ...(style && { style }) }];
    if (!type && text.includes(gap)) {
      const [before = "", behind] = text.split(gap);
      const rest = behind ? [modelFactory.createTextBlock(behind, { style })] : [];
      return [{ ...block, text: before }, marker, ...rest];
    }
    // What is typed behind "Proof. " isn't set like that word.
    if (next?.text === gap && block.style && block.text.endsWith(" ")) {
      return [{ ...block, text: block.text.trimEnd() }, modelFactory.createTextBlock(" ")];
    }
    return [blockContents.map(block, (editor) => ({ ...editor, lines: markGap(editor.lines) }))];
  };
  return lines.map((line) => ({
    ...line,
    blocks: line.blocks.flatMap((block, index) => markIn(block, line.blocks[index + 1])),
  }));
}

/** The caret goes to the first part that is still empty. A grid with some content is meant to have
 * empty cells, and an operator may lack a limit. */
function markFirstGap(lines: readonly LineModel[]): readonly LineModel[] {
  let isMarked = false;
  const mark = <E extends HeldEditor>(editor: E, { key }: ContentPlace): E => {
    const isEmpty = editor.lines.every(({ blocks }) => blocks.length === 0);
    if (isMarked || (isEmpty && (key === "from" || key === "to"))) return editor;
    isMarked = isEmpty;
    const marker = modelFactory.createComposite("\\cursor-placement");
    return isMarked
      ? { ...editor, lines: [modelFactory.createLineFromBlock(marker)] }
      : { ...editor, lines: markIn(editor.lines) };
  };
  const markIn = (inner: readonly LineModel[]) =>
    inner.map((line) => ({
      ...line,
      blocks: line.blocks.map((block) =>
        isFilledGrid(block) ? block : blockContents.map(block, mark),
      ),
    }));
  return markIn(lines);
}

/** Empty aligned equations come with their "=". */
const isFilledGrid = (block: Block): boolean =>
  blockKinds.isTabularCompositeBlock(block) &&
  Object.values(block.elements).some((cell) =>
    cell?.lines.some(({ blocks }) => blocks.some(({ text }) => text !== "=")),
  );
