// What LaTeX prints of a text: no comments, of a whole file only the document, the title where it is
// asked for, and for commands of the text what they stand for. Program code keeps every sign.
import { withoutOverlays } from "./classMacros.ts";
import { joinFigure } from "./joinedFigures.ts";
import { findGroupEnd } from "./latexGroups.ts";
import { LatexMacros } from "./latexMacros.ts";
import { createTitle, findArguments, titleParts } from "./latexTitle.ts";
import { TextCounters } from "./TextCounters.ts";

/** A part of the printed text, by the place where it stood. */
interface Piece {
  readonly at: number;
  readonly from: number;
}

/** Code stands between two of the sign from there on, or no longer. */
const markChange =
  /\\(?:lst)?(?<change>Make|Define|Delete|Undefine)Short(?:Verb|Inline)\*?\s*(?:\[[^\]]{0,500}\]\s*)?\{?\\?(?<sign>[^\w\s{}\\])\}?/;

const signs = new RegExp(
  [
    /\\begin\s*\{(?<code>verbatim|Verbatim|lstlisting|minted|comment|CCSXML)\*?\}/,
    /\\(?<side>begin|end)\s*\{document\}/,
    /\\(?:verb[ \t]*|lstinline)\*?(?<mark>[^a-zA-Z*\s{[])[^\n]{0,1000}?\k<mark>/,
    /\\(?:lstinline|url|href|path|mintinline\s*\{[^{}\n]*\})\s*\{[^{}\n]*\}/,
    markChange,
    /\\(?:string|cmd)\s*\\[a-zA-Z]+/,
    // What is defined there isn't used
    /\\(?:def|DeclareMathOperator\*?|(?:new|renew|provide)command\*?)\s*\{?\s*\\(?<defined>[a-zA-Z]+)/,
    /\\let\s*\\(?<alias>[a-zA-Z]+)\s*=?\s*(?:\\[a-zA-Z]+)?/,
    /\\(?:new|set|addto)length\s*\{?\s*\\[a-zA-Z]+/,
    /\\(?:re)?newenvironment\*?\s*\{(?<environment>[^{}]*)\}/,
    /\\(?<command>[a-zA-Z]+)/,
    /\\[\s\S]/,
    /%[^\n]*(?:\n(?![ \t]*\n)[ \t]*)?/,
  ]
    .map(({ source }) => source)
    .join("|"),
  "g",
);

/** Other texts have the marks as signs of their prose. */
function includeMarks(text: string): RegExp {
  const changes = text.matchAll(new RegExp(markChange, "g"));
  const marks = new Set(Array.from(changes, ({ groups }) => `\\${groups?.sign}`));
  return marks.size > 0
    ? new RegExp(`${signs.source}|(?<short>[${[...marks].join("")}])`, "g")
    : new RegExp(signs);
}

/** Of a command that the text has for its code, which begins behind it. */
const endsWithCode = /\\(?:verb|lstinline)\*?(?:\[[^\]]{0,500}\])?\s*$/;
const codeBetweenMarks = /([^a-zA-Z*\s{[])[^\n]{0,1000}?\1/y;

export class PrintedLatex {
  text = "";
  /** All that was given, without comments. */
  readonly plain: string;
  /** The text was a whole file, with a document in it. */
  isDocument = false;
  private readonly given: string;
  private pieces: Piece[] = [];
  /** Of the text, which is put together anew whenever somebody reads in it. */
  private lastSigns = "";
  private lineEnds: readonly number[] | undefined;

  /** @param isFile a document may stand between a preamble and its end */
  constructor(given: string, isFile: boolean) {
    this.given = withoutOverlays(given.replace(/\r\n?/g, "\n"));
    this.plain = isFile ? new PrintedLatex(given, false).text : this.given;
    const numbers = this.collect(isFile, new Map());
    // A reference may stand before what it means
    if (numbers.size > 0) this.collect(isFile, numbers);
  }

  /** In the text that was given, from 1. */
  getLine(position: number): number {
    const index = this.pieces.findLastIndex(({ at }) => at <= position);
    const { at, from } = this.pieces[index] ?? { at: 0, from: 0 };
    const end = this.pieces[index + 1]?.from ?? this.given.length;
    const place = Math.min(from + position - at, end);
    this.lineEnds ??= Array.from(this.given.matchAll(/\n/g), (found) => found.index);
    return this.lineEnds.findLastIndex((lineEnd) => lineEnd < place) + 2;
  }

  /** @param numbers what references to the text's own numbers say; gives those that it has found */
  private collect(
    isFile: boolean,
    numbers: ReadonlyMap<string, string>,
  ): ReadonlyMap<string, string> {
    const { given } = this;
    this.clear();
    this.isDocument = false;
    const plain = isFile ? this.plain : "";
    const pattern = includeMarks(given);
    let macros = new LatexMacros(plain);
    const counters = new TextCounters(plain, numbers, (text) => macros.replaceAll(text));
    // What stands between them isn't printed, but may define something.
    const unprinted = new Map([["iffalse", "\\fi"]]);
    if (isFile) unprinted.set("makeatletter", "\\makeatother");
    let hasTitle = false;
    const isTitled = /\\title\s*[[{]/.test(plain);
    // Some classes print it where it is said
    const titleCommand = /\\maketitle(?![a-zA-Z])/.test(plain) ? "maketitle" : "title";
    /** Code stands between two of them. */
    const shortMarks = new Set<string>();
    let next = 0;
    const drop = (from: number, to: number) => {
      this.add(given.slice(next, from), next);
      next = to;
      pattern.lastIndex = to;
    };
    /** With its line, when nothing else stands there: it would end a paragraph. */
    const dropAlone = (from: number, to: number) => {
      drop(from, to);
      const lineEnd = /[ \t]*\n/y;
      lineEnd.lastIndex = to;
      if (/\n[ \t]*$/.test(this.lastSigns) && lineEnd.test(given)) drop(to, lineEnd.lastIndex);
    };
    for (let found = pattern.exec(given); found; found = pattern.exec(given)) {
      const { 0: sign, groups = {}, index } = found;
      const { change, mark, short, side } = groups;
      const defined = groups.defined ?? groups.alias ?? groups.environment;
      // A text may have an environment of that name for what it prints
      const isOwn = groups.code === "comment" && macros.environments.has("comment");
      const code = isOwn ? undefined : groups.code;
      const command = isOwn ? "begin" : (groups.command ?? "");
      const end = index + (isOwn ? "\\begin" : sign).length;
      if (short) {
        const partner = shortMarks.has(short) ? given.indexOf(short, end) : -1;
        const code = given.slice(end, Math.max(end, partner));
        if (partner < 0 || code.includes("\n")) continue;
        drop(index, partner + 1);
        this.add(toPlainMark(`\\verb${short}${code}${short}`, short), index);
      } else if (mark && mark > "~") {
        drop(index, end);
        this.add(toPlainMark(sign, mark), index);
      } else if (change) {
        if (/^(?:Make|Define)/.test(change)) shortMarks.add(groups.sign as string);
        else shortMarks.delete(groups.sign as string);
        drop(index, end);
      } else if (defined) {
        macros.redefine(defined);
      } else if (code) {
        const codeEnd = given.indexOf(`\\end{${code}`, end);
        // Without an end the text can't be read, whatever stands in it.
        if (codeEnd < 0) break;
        if (code === "comment" || code === "CCSXML")
          drop(index, given.indexOf("}", codeEnd) + 1 || given.length);
        else pattern.lastIndex = codeEnd;
      } else if (sign.startsWith("%")) {
        drop(index, end);
        // Between comments, several blank lines are one
        if (/\n[ \t]*\n[ \t]*$/.test(this.lastSigns)) {
          const blank = /\s*/y;
          blank.lastIndex = end;
          blank.exec(given);
          drop(end, blank.lastIndex);
        }
      } else if (unprinted.has(command)) {
        const closing = unprinted.get(command) as string;
        const last = given.indexOf(closing, end);
        // One without an end has none further on, either
        if (last < 0) unprinted.delete(command);
        else drop(index, last + closing.length);
      } else if (command === titleCommand && (this.isDocument || command === "maketitle")) {
        if (command === "maketitle") drop(index, end);
        else drop(index, index);
        pattern.lastIndex = end;
        if (!hasTitle) this.add(macros.replaceAll(createTitle(plain)), index);
        hasTitle = true;
      } else if (this.isDocument && isTitled && titleParts.includes(command)) {
        const opening = /\*?\s*(?:\[[^\]]{0,500}\]\s*)?\{/y;
        opening.lastIndex = end;
        const last = opening.test(given) && findGroupEnd(given, opening.lastIndex);
        if (last) dropAlone(index, last + 1);
      } else if (isFile && side === "begin" && !this.isDocument) {
        this.isDocument = true;
        this.clear();
        counters.start(given.slice(0, index));
        // Nothing was explained yet, though definitions name it
        macros = new LatexMacros(plain);
        next = end;
        // Others print it by themselves when it stands before the document, or above the abstract
        const isAbove =
          titleCommand === "title"
            ? findArguments(given.slice(0, index), "title").length > 0
            : /\\(?:begin\s*\{abstract\}|abstract\s*\{)/.test(
                plain.slice(0, plain.indexOf("\\maketitle")),
              );
        if (isAbove) {
          this.add(macros.replaceAll(createTitle(plain)), index);
          hasTitle = true;
        }
      } else if (this.isDocument && side === "end") {
        drop(index, given.length);
        break;
      } else if (command) {
        const ownCode = command === "begin" && macros.findCode(given, end);
        if (ownCode) {
          drop(index, ownCode.end);
          this.add(`\\begin{verbatim}${ownCode.meaning}\\end{verbatim}`, index);
          continue;
        }
        const expand = (text: string) => macros.replaceAll(text);
        const figure = command === "begin" && joinFigure(given, end, expand);
        if (figure) {
          drop(index, figure.end);
          this.add(counters.replaceAll(figure.meaning), index);
          continue;
        }
        const isOwnMacro = macros.replace(given, command, end);
        const replaced = isOwnMacro ?? counters.replace(given, command, end);
        if (!replaced) continue;
        if (replaced.meaning === "") dropAlone(index, replaced.end);
        else drop(index, replaced.end);
        const meaning = isOwnMacro ? counters.replaceAll(replaced.meaning) : replaced.meaning;
        // Arguments are taken as they stand.
        this.add(meaning.includes("%") ? new PrintedLatex(meaning, false).text : meaning, index);
        codeBetweenMarks.lastIndex = replaced.end;
        const shown = endsWithCode.test(meaning) && codeBetweenMarks.exec(given)?.[0];
        if (shown) pattern.lastIndex = replaced.end + shown.length;
      }
    }
    this.add(given.slice(next), next);
    return counters.labels;
  }

  private clear(): void {
    this.text = "";
    this.lastSigns = "";
    this.pieces = [];
  }

  private add(text: string, from: number): void {
    if (text === "") return;
    this.pieces.push({ at: this.text.length, from });
    this.text += text;
    this.lastSigns = (this.lastSigns + text.slice(-100)).slice(-100);
  }
}

/** pdfLaTeX takes no other signs around code. */
const toPlainMark = (code: string, mark: string): string =>
  mark > "~"
    ? code.replaceAll(mark, [..."|!+/="].find((sign) => !code.includes(sign)) ?? "|")
    : code;
