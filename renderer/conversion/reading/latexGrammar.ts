import { documentLabels } from "../../model/numbering/documentLabels.ts";
import type { Block, LineModel, MathTagsSettings, TheoremInfo } from "../../model/records/types.ts";
import { findItemMarks } from "./itemMarks.ts";
import { type KeptLatex, LatexError, LatexSource } from "./LatexSource.ts";
import { findLabels, type LabelTarget } from "./latexLabels.ts";
import { findWords, isGerman } from "./latexLanguage.ts";
import { findTheorems } from "./latexTheorems.ts";
import { PrintedLatex } from "./PrintedLatex.ts";
import { programCode } from "./programCode.ts";
import { type TextContext, TextReader } from "./TextReader.ts";
import { TextSources } from "./TextSources.ts";

/** Paragraphs with formulas in them, or the content of one math area. */
export type LatexStartRule = "Expression" | "MathExpression";

/** What the document has that a text can mean. */
export interface Surroundings {
  readonly theoremInfo?: TheoremInfo | undefined;
  /** Whether it has theorems of a kind, which are counted as it says. */
  readonly usesTheorem?: ((key: string) => boolean) | undefined;
  /** A citation of the items with these keys, when the document has them all. */
  readonly findCitation?: ((keys: readonly string[]) => Block | undefined) | undefined;
  /** Its headings have numbers, so that one without is none. */
  readonly hasNumberedHeadings?: boolean | undefined;
  /** The first level of its headings is that of chapters. */
  readonly hasChapters?: boolean | undefined;
  /** What it has under a label that the text lacks. */
  readonly findLabel?: ((label: string) => LabelTarget | undefined) | undefined;
  /** The names of its bibliographies. */
  readonly bibliographies?: readonly string[] | undefined;
  /** Its user turns Hebrew and Arabic lines without help. */
  readonly keepsDirection?: boolean | undefined;
  /** The text comes among words in italics, as into a theorem. */
  readonly isItalic?: boolean | undefined;
  /** It comes into a numbered item. */
  readonly isNumbered?: boolean | undefined;
  /** It is typed there, and its scripts hold what they would in a formula: "x^10". */
  readonly isTyped?: boolean | undefined;
}

/** What a text says about the document that it comes into. */
export interface LatexSettings {
  /** The document's kinds of theorem with those of the text, when it brings some along. */
  readonly theoremInfo: TheoremInfo | undefined;
  /** It has headings, and none of them has a number. */
  readonly hasPlainHeadings: boolean;
  /** The headings with which its equations are counted. */
  readonly equationNumbering?: MathTagsSettings["autoNumberingType"];
}

export interface LatexReading extends LatexSettings {
  readonly lines: readonly LineModel[];
  /** What stays LaTeX, because nobody can read it. */
  readonly kept: readonly KeptLatex[];
}

/** Reads a whole LaTeX text, or throws a `LatexError` where its structure breaks. */
export const latexGrammar = {
  parse(given: string, startRule: LatexStartRule, surroundings: Surroundings = {}): LatexReading {
    const isFile = startRule === "Expression";
    const text = isFile && isBareFormula(given) ? `$${given.trim()}$` : given;
    const printed = new PrintedLatex(text);
    const source = new LatexSource(printed, surroundings.isTyped);
    // In a whole file, one without an end keeps only its paragraph out
    const preamble = printed.isDocument ? printed.preamble : source.takeDefinitions();
    const { byEnvironment, info } = findTheorems(
      programCode.blank(printed.plain),
      printed.text,
      surroundings,
    );
    const prose = programCode.remove(printed.text);
    const hasNumbers =
      numberedHeading.test(prose) &&
      !/\\documentclass\s*(?:\[[^\]]*\]\s*)?\{[a-z]*(?:cv|resume)\}/.test(printed.plain) &&
      !/\\setcounter\s*\{secnumdepth\}\s*\{(?:0|-\d)\}/.test(printed.plain);
    const hasNumberedHeadings = hasNumbers || Boolean(surroundings.hasNumberedHeadings);
    const labels = findLabels(
      hasNumberedHeadings ? prose.replace(plainHeading, "") : prose,
      (environment) => byEnvironment.has(environment),
    );
    const isOwnDocument = printed.isDocument && preamble.includes(ownPackage);
    let sources: TextSources | undefined;
    const context: TextContext = {
      theorems: byEnvironment,
      findCitation: (keys) => sources?.findCitation(keys) ?? surroundings.findCitation?.(keys),
      hasChapters: Boolean(surroundings.hasChapters) || /\\chapter(?![a-zA-Z])/.test(prose),
      isGerman: isGerman(printed.plain),
      isDocument: printed.isDocument,
      isOwnDocument,
      hasNumberedHeadings,
      labels,
      findLabel: surroundings.findLabel,
      keepsDirection: Boolean(surroundings.keepsDirection),
      isItalic: Boolean(surroundings.isItalic),
      isNumbered: Boolean(surroundings.isNumbered),
      theoremInfo: info ?? surroundings.theoremInfo,
      words: findWords(printed.plain),
      startItemMarks: findItemMarks(preamble),
      read: (latex) => readEntry(latex, context),
      sourceFiles: findSourceFiles(printed.plain),
      createBibliography: (file) => sources?.create(file),
    };
    if (isFile) {
      const taken = surroundings.bibliographies ?? [];
      sources = new TextSources(prose, context.words.references, taken, context.read);
    }
    const reader = new TextReader(source, context);
    const isWholeText = printed.isDocument || /\\(?:chapter|section)(?![a-zA-Z])/.test(prose);
    const read = isFile ? reader.readDocument(isWholeText) : reader.math.readLines(/(?!)/y);
    if (!source.isAtEnd()) source.fail();
    const lines = documentLabels.keep(read, nameIds(labels));
    const hasPlainHeadings =
      !hasNumbers && lines.some(({ style }) => style?.listType === "section");
    return {
      lines,
      kept: source.getKept(),
      theoremInfo: info,
      hasPlainHeadings,
      equationNumbering: hasNumbers
        ? findEquationNumbering(printed.plain, context.hasChapters)
        : undefined,
    };
  },
};

/** The labels by the ids of what they name. Groups of equations have no record for theirs. */
const nameIds = (labels: ReadonlyMap<string, LabelTarget>): ReadonlyMap<string, string> =>
  new Map(
    [...labels]
      .flatMap(([label, { id, isGroup }]) => (id && !isGroup ? [[id, label] as const] : []))
      .reverse(),
  );

/** What stands in text only, or begins a formula itself. */
const ofText =
  /\$|\\[([#&]|\\%\s+[a-z]{2}|\\(?:begin|item|emph|textbf|textit|texttt|verb|lstinline|url|href|(?:eq)?ref|cite[a-z]*|footnote|(?:La)?TeX)(?![a-zA-Z])|\n\s*\n/;

/** Without its signs, as chats and web pages give it: text has no indices, and no two words in a row. */
function isBareFormula(text: string): boolean {
  if (text.length > 2000 || ofText.test(text)) return false;
  const plain = text.replace(
    /\\(?:text|mathrm|operatorname)[a-z]*\s*\{[^{}]*\}|\{[\w:./-]*\}/g,
    " ",
  );
  const words = plain.replace(/\\(?:[a-zA-Z]+|.)/g, "\\");
  return words !== plain && /[_^]/.test(words) && !/[a-z]{2,}[,.]?\s+[a-z]{2,}/i.test(words);
}

const countedWithin =
  /\\(?:number|counter)within\*?\s*\{equation\}\s*\{((?:sub)*section|chapter)\}/;
const writtenWithin =
  /\\renewcommand\*?\s*\{?\\theequation\}?\s*\{\s*\\the((?:sub)*section|chapter)(?![a-zA-Z])/;

function findEquationNumbering(
  text: string,
  hasChapters: boolean,
): MathTagsSettings["autoNumberingType"] {
  // What is said for the appendix holds only there.
  const [body = ""] = text.split(/\\appendix(?![a-zA-Z])/, 1);
  const [, heading = ""] = countedWithin.exec(body) ?? writtenWithin.exec(body) ?? [];
  const levels = [...(hasChapters ? ["chapter"] : []), "section", "subsection", "subsubsection"];
  return ([undefined, "section1", "section2", "section3"] as const)[levels.indexOf(heading) + 1];
}

/** Whole documents that the program writes have it so. Their empty lines come back; to others, any
 * number of blank lines is one. */
const ownPackage = "\\usepackage[notrig]{physics}";

const numberedHeading = /\\(?:chapter|(?:sub)*section)(?![a-zA-Z*])/;
const plainHeading = /\\(?:chapter|(?:sub)*section)\*/g;

const findSourceFiles = (text: string): string =>
  Array.from(
    text.matchAll(/\\addbibresource\s*(?:\[[^\]]{0,200}\]\s*)?\{([^{}]*)\}/g),
    ([, name]) => name?.trim(),
  ).join();

/** One of the sources that a text lists, or the mark of an item; nothing when it can't be read. */
function readEntry(latex: string, context: TextContext): readonly Block[] | undefined {
  try {
    const source = new LatexSource(new PrintedLatex(latex));
    const lines = new TextReader(source, context).readDocument(false);
    return source.getKept().length > 0 ? undefined : lines.flatMap(({ blocks }) => blocks);
  } catch (error) {
    if (error instanceof LatexError) return undefined;
    throw error;
  }
}
