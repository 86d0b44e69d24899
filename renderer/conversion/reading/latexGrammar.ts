import { theoremRules } from "../../model/records/theoremRules.ts";
import type {
  Block,
  LineModel,
  TheoremDefinition,
  TheoremInfo,
} from "../../model/records/types.ts";
import { type KeptLatex, LatexError, LatexSource } from "./LatexSource.ts";
import { findLabels } from "./latexLabels.ts";
import { findWords, isGerman } from "./latexLanguage.ts";
import { PrintedLatex } from "./PrintedLatex.ts";
import { programCode } from "./programCode.ts";
import { type TextContext, TextReader } from "./TextReader.ts";
import { TextSources } from "./TextSources.ts";

/** Paragraphs with formulas in them, or the content of one math area. */
export type LatexStartRule = "Expression" | "MathExpression";

/** What the document has that a text can mean. */
export interface Surroundings {
  readonly theoremInfo?: TheoremInfo | undefined;
  /** A citation of the items with these keys, when the document has them all. */
  readonly findCitation?: ((keys: readonly string[]) => Block | undefined) | undefined;
  /** The names of its bibliographies. */
  readonly bibliographies?: readonly string[] | undefined;
}

/** What a text says about the document that it comes into. */
export interface LatexSettings {
  /** The document's kinds of theorem with those of the text, when it brings some along. */
  readonly theoremInfo: TheoremInfo | undefined;
  /** It has headings, and none of them has a number. */
  readonly hasPlainHeadings: boolean;
}

export interface LatexReading extends LatexSettings {
  readonly lines: readonly LineModel[];
  /** What stays LaTeX, because nobody can read it. */
  readonly kept: readonly KeptLatex[];
}

/** Reads a whole LaTeX text, or throws a `LatexError` where its structure breaks. */
export const latexGrammar = {
  parse(text: string, startRule: LatexStartRule, surroundings: Surroundings = {}): LatexReading {
    const isFile = startRule === "Expression";
    const printed = new PrintedLatex(text, isFile);
    const source = new LatexSource(printed);
    // In a whole file, one without an end keeps only its paragraph out
    if (!printed.isDocument) source.skipDefinitions();
    const { byEnvironment, info } = findTheorems(text, printed.text, surroundings.theoremInfo);
    const prose = programCode.remove(printed.text);
    const hasNumbers =
      numberedHeading.test(prose) &&
      !/\\documentclass\s*(?:\[[^\]]*\]\s*)?\{[a-z]*(?:cv|resume)\}/.test(printed.plain) &&
      !/\\setcounter\s*\{secnumdepth\}\s*\{(?:0|-\d)\}/.test(printed.plain);
    let sources: TextSources | undefined;
    const context: TextContext = {
      theorems: byEnvironment,
      findCitation: (keys) => sources?.findCitation(keys) ?? surroundings.findCitation?.(keys),
      hasChapters: /\\chapter(?![a-zA-Z])/.test(prose),
      isGerman: isGerman(text),
      hasNumberedHeadings: hasNumbers,
      labels: findLabels(hasNumbers ? prose.replace(plainHeading, "") : prose, (environment) =>
        byEnvironment.has(environment),
      ),
      words: findWords(printed.plain),
      sourceFiles: findSourceFiles(printed.plain),
      createBibliography: (file) => sources?.create(file),
    };
    if (isFile) {
      const taken = surroundings.bibliographies ?? [];
      const read = (latex: string) => readEntry(latex, context);
      sources = new TextSources(prose, context.words.references, taken, read);
    }
    const reader = new TextReader(source, context);
    const isWholeText = printed.isDocument || /\\(?:chapter|section)(?![a-zA-Z])/.test(prose);
    const lines = isFile ? reader.readDocument(isWholeText) : reader.math.readLines(/(?!)/y);
    if (!source.isAtEnd()) source.fail();
    const hasPlainHeadings =
      !hasNumbers && lines.some(({ style }) => style?.listType === "section");
    return { lines, kept: source.getKept(), theoremInfo: info, hasPlainHeadings };
  },
};

const numberedHeading = /\\(?:chapter|(?:sub)*section)(?![a-zA-Z*])/;
const plainHeading = /\\(?:chapter|(?:sub)*section)\*/g;

interface Theorems {
  readonly byEnvironment: ReadonlyMap<string, TheoremDefinition>;
  /** Only when the text has kinds that the document lacks. */
  readonly info: TheoremInfo | undefined;
}

/** Sheets, books and talks have them without a declaration. */
const ofClasses = {
  ...{ answer: "Answer", examples: "Examples", exercise: "Exercise", hint: "Hint" },
  ...{ problem: "Problem", question: "Question", solution: "Solution" },
};

/** The document's kinds by their environments, and those that the text declares and uses. */
function findTheorems(text: string, printed: string, current: TheoremInfo | undefined): Theorems {
  const known = theoremRules.getTheorems(current);
  const declarations =
    /\\new(?:tcb)?theorem\*?\s*(?:\[[^\]]{0,500}\]\s*)?\{([^{}]*)\}\s*(?:\[[^\]]{0,500}\]\s*)?\{([^{}\\"$]+)\}/g;
  const used = new Set(Array.from(text.matchAll(/\\begin\s*\{([^{}]*)\}/g), ([, name]) => name));
  const declared = Array.from(text.matchAll(declarations), ([, env = "", written = ""]) => {
    const name = written.replaceAll("~", " ");
    const same = known.find((theorem) => theorem.name.toLowerCase() === name.toLowerCase());
    return { key: env, env, name: same?.name ?? name };
  }).filter(({ env }) => used.has(env));
  for (const [env, name] of Object.entries(ofClasses)) {
    const isOwn = new RegExp(
      `(?:theorem|environment)\\*?\\s*\\{${env}\\}|\\\\${env}(?![a-zA-Z])`,
    ).test(text);
    const isKnown = isOwn || known.some((theorem) => theorem.env === env);
    if (!isKnown && printed.includes(`\\begin{${env}}`)) declared.push({ key: env, env, name });
  }
  const { info } = theoremRules.merge(current, { theorems: declared });
  const kinds = theoremRules.getTheorems(info ?? current);
  const byEnvironment = new Map(known.map((theorem) => [theorem.env, theorem]));
  for (const { env, name } of declared) {
    const kind = kinds.find((theorem) => theorem.name === name);
    if (kind) byEnvironment.set(env, kind);
  }
  return { byEnvironment, info };
}

const findSourceFiles = (text: string): string =>
  Array.from(
    text.matchAll(/\\addbibresource\s*(?:\[[^\]]{0,200}\]\s*)?\{([^{}]*)\}/g),
    ([, name]) => name?.trim().replace(/\.bib$/, ""),
  ).join();

/** One of the sources that a text lists; nothing when it can't be read. */
function readEntry(latex: string, context: TextContext): readonly Block[] | undefined {
  try {
    const source = new LatexSource(new PrintedLatex(latex, false));
    const lines = new TextReader(source, context).readDocument(false);
    return source.getKept().length > 0 ? undefined : lines.flatMap(({ blocks }) => blocks);
  } catch (error) {
    if (error instanceof LatexError) return undefined;
    throw error;
  }
}
