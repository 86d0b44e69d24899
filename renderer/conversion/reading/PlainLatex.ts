// A text without comments, and with all its program code in forms that everybody knows. What the code says
// stays as it is.
import { ChangedText } from "./ChangedText.ts";
import type { Replacement } from "./latexMacros.ts";
import { readMarkedCode } from "./markedCode.ts";
import { codes, inlineCode, shownLetters } from "./programCode.ts";

/** Code stands between two of the sign from there on, or no longer. */
const markChange =
  /\\(?:lst)?(?<change>Make|Define|Delete|Undefine)Short(?:Verb|Inline)\*?\s*(?:\[[^\]]{0,500}\]\s*)?\{?\\?(?<sign>[^\w\s{}\\])\}?/;
const signs = [
  /\\begin\s*\{(?<environment>[^{}]*)\}/,
  /\\end\s*\{(?<closed>document)\}/,
  markChange,
  inlineCode,
  ...shownLetters,
  /\\(?:(?<unprinted>iffalse)|(?<definitions>makeatletter))(?![a-zA-Z])/,
  /\\[\s\S]/,
  /%[^\n]*(?:\n(?![ \t]*\n)[ \t]*)?/,
];
const blanks = /\s*/y;

const comments = /^(?:comment|CCSXML)\*?$/;
/** What packages have for code goes by such names. */
const codeName = /verbatim|^S(?:in|out)put$|[a-z](?:listing|(?<!pseudo)code)$/i;
/** With what makes commands of some signs in it. */
const codeDeclaration =
  /\\(?:(?:Define|Custom|Recustom)VerbatimEnvironment|lstnewenvironment|newtcblisting|newverbatim)\s*(?:\[[^\]]{0,500}\]\s*)?\{([^{}\\]*)\}(\s*\{[^{}]*\}\s*\{[^{}]{0,200}commandchars)?|\\(?:re)?newenvironment\*?\s*\{([^{}]*)\}\s*(?:\[[^\]]{0,200}\]\s*){0,2}\{\s*\\(?:verbatim|Verbatim|lstlisting|alltt)(?![a-zA-Z])/g;
/** Commands of the text for its code. */
const codeCommand =
  /\\(?:(?:new|renew|provide)command\*?\s*\{?|def|let)\s*\\([a-zA-Z]+)(?:[\s}={]|\[[^\]]{0,200}\])*\\(?:verb|lstinline)(?![a-zA-Z])\*?(?:\[[^\]]{0,500}\])?(?=\s*\}|\s*\n)/g;

export class PlainLatex {
  readonly text: string;
  /** Of a whole file, where "\begin" and "\end" of its document stand. */
  readonly start: number = 0;
  readonly end: number;
  /** The text was a whole file, with a document in it. */
  readonly isDocument: boolean = false;
  private readonly given: string;
  private readonly copy: ChangedText;
  private readonly hasOwnComment: boolean;
  /** Environments of the text that hold code, and whether it has commands in it. */
  private readonly ownCodes: ReadonlyMap<string, boolean>;
  /** Code stands between two of them. */
  private readonly marks = new Set<string>();
  /** What has no end further on. */
  private readonly endless = new Set<string>();
  private lineEnds: readonly number[] | undefined;

  constructor(text: string) {
    const given = text.replace(/\r\n?/g, "\n");
    const copy = new ChangedText(given);
    this.given = given;
    this.copy = copy;
    this.hasOwnComment = /newenvironment\*?\s*\{comment\}/.test(given);
    this.ownCodes = new Map(
      Array.from(given.matchAll(codeDeclaration), ([, declared, isMarked, defined]) => [
        (declared ?? defined ?? "").trim(),
        isMarked !== undefined,
      ]),
    );
    const pattern = createPattern(given);
    let definitionsEnd = 0;
    let end: number | undefined;
    for (let found = pattern.exec(given); found; found = pattern.exec(given)) {
      const { 0: sign, groups = {}, index } = found;
      const behind = pattern.lastIndex;
      if (groups.environment === "document" && !this.isDocument && index >= definitionsEnd) {
        this.start = copy.getLength(index);
        this.isDocument = true;
      } else if (groups.closed && this.isDocument) end ??= copy.getLength(index);
      else if (groups.definitions) definitionsEnd = this.find("\\makeatother", behind) ?? 0;
      const replaced = this.findCode(sign, groups, behind);
      if (!replaced) continue;
      copy.replace(index, replaced.end, replaced.meaning);
      pattern.lastIndex = replaced.end;
      // Between comments, several blank lines are one
      if (sign.startsWith("%") && copy.endsWith(/\n[ \t]*\n[ \t]*$/)) {
        blanks.lastIndex = behind;
        blanks.exec(given);
        copy.replace(behind, blanks.lastIndex);
        pattern.lastIndex = blanks.lastIndex;
      }
    }
    copy.replace(given.length, given.length);
    this.text = copy.text;
    this.end = end ?? copy.text.length;
  }

  /** In the text that was given, from 1. */
  getLine(position: number): number {
    const place = this.copy.getPlace(position);
    this.lineEnds ??= Array.from(this.given.matchAll(/\n/g), ({ index }) => index);
    return this.lineEnds.findLastIndex((lineEnd) => lineEnd < place) + 2;
  }

  /** What begins with that sign, and what stands for it. */
  private findCode(
    sign: string,
    groups: Readonly<Record<string, string | undefined>>,
    behind: number,
  ): Replacement | undefined {
    const { change, environment, mark, ownCommand, unprinted } = groups;
    if (sign.startsWith("%")) return { meaning: "", end: behind };
    if (environment !== undefined) return this.findLines(environment, behind);
    if (change) {
      if (/^(?:Make|Define)/.test(change)) this.marks.add(groups.sign as string);
      else this.marks.delete(groups.sign as string);
      return { meaning: "", end: behind };
    }
    if (unprinted) {
      const last = this.find("\\fi", behind);
      return last === undefined ? undefined : { meaning: "", end: last + "\\fi".length };
    }
    if (mark && (mark > "~" || ownCommand)) {
      return { meaning: writeCode(sign.slice(sign.indexOf(mark) + 1, -1), mark), end: behind };
    }
    if (!this.marks.has(sign)) return undefined;
    const partner = this.given.indexOf(sign, behind);
    const code = this.given.slice(behind, Math.max(behind, partner));
    return partner < 0 || code.includes("\n")
      ? undefined
      : { meaning: writeCode(code, sign), end: partner + 1 };
  }

  /** Behind the beginning of an environment: one that holds code, or that nobody reads. */
  private findLines(written: string, behind: number): Replacement | undefined {
    const name = written.trim();
    const isComment = comments.test(name) && !this.hasOwnComment;
    const isCode = codes.has(name.replace(/\*$/, ""));
    if (!(isComment || isCode || this.ownCodes.has(name) || codeName.test(name))) return undefined;
    const closing = `\\end{${written}}`;
    const codeEnd = this.find(closing, behind);
    if (codeEnd === undefined) return undefined;
    const end = codeEnd + closing.length;
    if (isComment) return { meaning: "", end };
    const code = this.given.slice(behind, codeEnd);
    if (isCode) return { meaning: `\\begin{${written}}${code}${closing}`, end };
    // Its options stand on the first line
    const lines = code.replace(/^[ \t]*[[{][^\n]*(?=\n)/, "");
    const plain = this.ownCodes.get(name) ? readMarkedCode(lines) : lines;
    return { meaning: `\\begin{verbatim}${plain}\\end{verbatim}`, end };
  }

  /** Once it wasn't there, it isn't further on, either. */
  private find(end: string, from: number): number | undefined {
    const found = this.endless.has(end) ? -1 : this.given.indexOf(end, from);
    if (found < 0) this.endless.add(end);
    return found < 0 ? undefined : found;
  }
}

function createPattern(text: string): RegExp {
  const find = (pattern: RegExp, group: number) =>
    Array.from(text.matchAll(new RegExp(pattern, "g")), (found) => found[group] as string);
  const marks = new Set(find(markChange, 2).map((sign) => `\\${sign}`));
  const commands = new Set(find(codeCommand, 1));
  const own =
    commands.size > 0
      ? `|(?<ownCommand>${[...commands].join("|")})(?![a-zA-Z])(?:\\[[^\\]\\n]{0,500}\\])?(?!\\})`
      : "";
  const all = signs.map(({ source }) => source.replace("|lstinline", `|lstinline${own}`));
  // Other texts have the marks as signs of their prose
  if (marks.size > 0) all.push(`[${[...marks].join("")}]`);
  return new RegExp(all.join("|"), "g");
}

/** pdfLaTeX takes only plain signs around code. */
function writeCode(code: string, mark: string): string {
  const sign = mark > "~" ? ([..."|!+/="].find((plain) => !code.includes(plain)) ?? "|") : mark;
  return `\\verb${sign}${code}${sign}`;
}
