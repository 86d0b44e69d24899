import type { BlockStyle } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { keptSource } from "../keptSource.ts";
import { DrawingDefinitions } from "./DrawingDefinitions.ts";
import { LatexColors } from "./LatexColors.ts";
import type { PrintedLatex } from "./PrintedLatex.ts";
import { type ColumnTypes, findColumnTypes } from "./tabularPreamble.ts";

/** Content nested deeper than this is no formula that anybody wrote. */
const deepest = 100;

/** A text with more that can't be read is none that anybody set. */
const mostKept = 1000;

/** Commands that only define others, by the number of their arguments. */
const definitions: Readonly<Record<string, number>> = {
  ProvideDocumentCommand: 3,
  ProvideDocumentEnvironment: 4,
  DeclareDocumentCommand: 3,
  NewDocumentCommand: 3,
  RenewDocumentCommand: 3,
  newcommand: 2,
  renewcommand: 2,
  providecommand: 2,
  DeclareMathOperator: 2,
  DeclareRobustCommand: 2,
  newenvironment: 3,
  renewenvironment: 3,
  newtheorem: 2,
  theoremstyle: 1,
  newcolumntype: 2,
  newacronym: 3,
  newabbreviation: 3,
  newglossaryentry: 2,
  DeclareAcronym: 2,
  DeclarePairedDelimiter: 3,
  usepackage: 1,
  usetikzlibrary: 1,
};
const definition = new RegExp(
  `\\s*\\\\(${Object.keys(definitions).join("|")})(?![a-zA-Z])\\*?`,
  "y",
);
const option = /\s*\[[^\]]{0,500}\]/y;
const plainDefinition = /\s*\\[gex]?def\s*\\(?:[a-zA-Z@]+|[^a-zA-Z])[^{}]{0,200}(?=\{)/y;
/** Of a length, a number or a box. Drawings take those along that they need. */
const register =
  /\s*\\new(?:count|dimen|skip|box|toks|if|length|savebox|counter)(?![a-zA-Z])\s*(?:\{\s*\\?[a-zA-Z@]+\s*\}(?:\[[^\]]{0,200}\])?|\\[a-zA-Z@]+)/y;
const alias = /\s*\\let\s*\\(?:[a-zA-Z@]+|[^a-zA-Z])\s*=?\s*(?:\\(?:[a-zA-Z@]+|[^a-zA-Z])|\S)/y;

/** Something that stays in the document as LaTeX, and where it was met first. */
export interface KeptLatex {
  readonly name: string;
  readonly line: number;
}

/** Thrown where the text can't be read. */
export class LatexError extends SyntaxError {
  private readonly printed: PrintedLatex;
  private readonly position: number;
  private beginning: number | undefined;

  constructor(printed: PrintedLatex, position: number) {
    super("The LaTeX can't be read");
    this.printed = printed;
    this.position = position;
  }

  /** Where something has no end, people look for its beginning. The innermost one counts. */
  setBeginning(position: number): void {
    this.beginning ??= position;
  }

  getLine = (): number => this.printed.getLine(this.beginning ?? this.position);
}

/** The LaTeX being read, and the place that the readers have reached. */
export class LatexSource {
  /** Its scripts may lack the braces that LaTeX wants around them. */
  readonly isTyped: boolean;
  private readonly text: string;
  private readonly printed: PrintedLatex;
  private position = 0;
  private depth = 0;
  private readonly colors: LatexColors;
  readonly columnTypes: ColumnTypes;
  private readonly drawings: DrawingDefinitions;
  private readonly kept: { readonly name: string; readonly position: number }[] = [];
  private readonly keptNames = new Set<string>();
  private keptParts = 0;
  private lastEnds: ReadonlyMap<string, number> | undefined;

  constructor(printed: PrintedLatex, isTyped = false) {
    this.isTyped = isTyped;
    this.printed = printed;
    this.text = printed.text;
    this.colors = new LatexColors(printed.plain);
    this.columnTypes = findColumnTypes(printed.plain);
    this.drawings = new DrawingDefinitions(printed.plain, this.colors);
  }

  isAtEnd(): boolean {
    return this.position >= this.text.length;
  }

  /** Goes on behind what the pattern, which has to be sticky, finds here. */
  take(pattern: RegExp): RegExpExecArray | null {
    const found = this.look(pattern);
    if (found) this.position += found[0].length;
    return found;
  }

  sees(pattern: RegExp): boolean {
    return this.look(pattern) !== null;
  }

  look(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.position;
    return pattern.exec(this.text);
  }

  /** A test of what stands here that no pattern can make. */
  seesBy(test: (text: string, position: number) => boolean): boolean {
    return test(this.text, this.position);
  }

  takeText(text: string): boolean {
    if (!this.text.startsWith(text, this.position)) return false;
    this.position += text.length;
    return true;
  }

  expect(pattern: RegExp): RegExpExecArray {
    return this.take(pattern) ?? this.fail();
  }

  /** The program's own commands may have a hyphen in their names. */
  readCommandName(): string {
    const [name] = this.expect(/\\(?:[a-zA-Z]+(?:-[a-zA-Z]+)*|[\s\S])/y);
    const [plain = name] = name.split("-");
    if (plain === "\\" || plain === name || symbolRegistry.getByName(name)) return name;
    this.position -= name.length - plain.length;
    return plain;
  }

  /** Behind "\\begin" and "\\end". A star only says that nothing is numbered. */
  readEnvironmentName(): { readonly name: string; readonly star: string } {
    const [, found = ""] = this.expect(/\s*\{([^{}]*)\}/y);
    const name = found.trim();
    return name.endsWith("*") ? { name: name.slice(0, -1), star: "*" } : { name, star: "" };
  }

  /** All definitions that stand here. */
  takeDefinitions(): string {
    const start = this.position;
    for (;;) {
      const name = this.take(definition)?.[1];
      if (name) {
        this.skipArguments(definitions[name] ?? 0);
        // Behind others, brackets are text
        if (name === "newtheorem" || name === "usepackage") this.take(option);
      } else if (this.take(plainDefinition)) this.skipGroup();
      else if (!this.take(alias) && !this.take(register)) {
        return this.text.slice(start, this.position);
      }
    }
  }

  takeGroup(): string {
    const start = this.position;
    this.skipGroup();
    return this.text.slice(start, this.position);
  }

  /** What stands in the braces. */
  takeArgument = (): string => this.takeGroup().trim().slice(1, -1);

  /** Behind a command for colours; nothing for one that nobody knows. */
  readColor(): BlockStyle {
    const [, model, value = ""] = this.expect(/(?:\s*\[([^\]{}]*)\])?\s*\{([^{}]*)\}/y);
    return this.colors.read(model, value);
  }

  /** What the program has written as source, since LaTeX can't set it. */
  takeKeptSource(): string {
    const kept = keptSource.read(this.takeArgument());
    this.report(/^\\[a-zA-Z]+/.exec(kept)?.[0] ?? kept);
    return kept;
  }

  /** Goes behind so many arguments, with the options before them. */
  skipArguments(count: number): void {
    this.take(/\*?(?:\[\d\])?/y);
    for (let index = 0; index < count; index += 1) {
      while (this.take(option));
      if (this.sees(/\s*\{/y)) this.skipGroup();
      // The name of a command may stand without braces
      else this.take(/\s*\\[a-zA-Z@]+/y);
    }
  }

  /** Goes behind the star and the short form of a title, which stands in braces when it has
   * brackets. */
  skipShortTitle(): void {
    this.take(/\*/y);
    if (!this.take(/\s*\[/y)) return;
    if (this.sees(/\{/y)) this.skipGroup();
    this.expect(/[^\]]{0,500}\]/y);
  }

  /** Goes behind all groups that stand here, as a command has its arguments. */
  skipGroups(): void {
    this.take(/\*/y);
    while (this.sees(/\s*(?:\[[^[\]]{0,500}\]\s*)*\{/y)) {
      while (this.take(option));
      this.skipGroup();
    }
  }

  /** Goes behind the end, and gives what stands before it. */
  takeUntil(end: string): string {
    const index = this.text.indexOf(end, this.position);
    if (index < 0) this.fail();
    const found = this.text.slice(this.position, index);
    this.position = index + end.length;
    return found;
  }

  /** Goes to the blank line behind it. */
  skipParagraph(): void {
    this.take(/\s+/y);
    const blankLine = /\n[ \t]*\n/g;
    blankLine.lastIndex = this.position;
    this.position = blankLine.exec(this.text)?.index ?? this.text.length;
  }

  skipAll(): void {
    this.position = this.text.length;
  }

  skipGroup(): void {
    this.expect(/\s*\{/y);
    for (let depth = 1; depth > 0; ) {
      const [, brace] = this.expect(/(?:\\[\s\S]|[^\\{}])*([{}])/y);
      depth += brace === "{" ? 1 : -1;
    }
  }

  /** Whether what would end a formula stands ahead. */
  hasFormula(end: RegExp): boolean {
    const { position } = this;
    try {
      this.skipFormula(end);
      return true;
    } catch {
      return false;
    } finally {
      this.position = position;
    }
  }

  /** Goes behind the end of a formula, which stands outside of braces and in the same paragraph. */
  skipFormula(end: RegExp): void {
    for (let depth = 0; depth > 0 || !this.take(end); ) {
      const [sign] = this.expect(/\\[\s\S]|(?!\n[ \t]*\n)[\n{}$]|[^\\{}$\n]+/y);
      if (sign === "{") depth += 1;
      else if (sign === "}") depth -= 1;
      if (depth < 0) this.fail();
    }
  }

  /** Whether that environment ends anywhere behind this place. */
  hasEnvironmentEnd(name: string): boolean {
    this.lastEnds ??= new Map(
      Array.from(this.text.matchAll(/\\end\s*\{\s*([^{}]*?)\s*\}/g), ({ 1: ended = "", index }) => [
        ended,
        index,
      ]),
    );
    return (this.lastEnds.get(name) ?? -1) >= this.position;
  }

  /** Behind "\\begin" and the name: goes behind the end of that environment. */
  skipEnvironment(name: string): void {
    const side = new RegExp(`\\\\(begin|end)\\s*\\{\\s*${escapePattern(name)}\\s*\\}`, "g");
    side.lastIndex = this.position;
    for (let depth = 1; depth > 0; ) {
      const found = side.exec(this.text) ?? this.fail();
      depth += found[1] === "begin" ? 1 : -1;
      this.position = side.lastIndex;
    }
  }

  fail(): never {
    throw new LatexError(this.printed, this.position);
  }

  /** Gives up what `read` has taken when it finds nothing. */
  attempt<T>(read: () => T | undefined): T | undefined {
    const { position } = this;
    const result = read();
    if (result === undefined) this.position = position;
    return result;
  }

  /** Every level of nested content passes here, so that no source can exhaust the stack. */
  nested<T>(read: () => T): T {
    if (this.depth === deepest) this.fail();
    this.depth += 1;
    try {
      return read();
    } finally {
      this.depth -= 1;
    }
  }

  // What stays LaTeX

  /**
   * Reads what `beginning` begins, which was taken already. When that fails, it is given as it
   * stands, so that the rest can be read.
   *
   * @param skip goes to the end of it, by braces and names alone
   */
  readOrKeep<T>(beginning: string, read: () => T, skip: () => void): T | string {
    const { kept, position } = this;
    const keptBefore = kept.length;
    try {
      return read();
    } catch (error) {
      // A paragraph can always be kept, whatever stands in it
      const isFull = this.keptParts >= mostKept && this.depth > 0;
      if (!(error instanceof LatexError) || isFull) throw error;
      this.keptParts += 1;
      this.position = position;
      for (const { name } of kept.splice(keptBefore)) this.keptNames.delete(name);
      try {
        return this.keep(beginning, skip);
      } catch {
        error.setBeginning(position);
        throw error;
      }
    }
  }

  /** As `readOrKeep`, for what nobody can read. */
  keep(beginning: string, skip: () => void): string {
    const start = this.position;
    this.report(beginning);
    skip();
    return beginning + this.text.slice(start, this.position);
  }

  /** As `keep`, for an environment with a language of its own. */
  keepDrawing(beginning: string, skip: () => void): string {
    return this.drawings.addTo(this.keep(beginning, skip));
  }

  /** Those of a figure, in braces. */
  takePictures(): string {
    const latex = this.takeArgument();
    this.report(
      /\\(?:includegraphics|input|begin\s*\{(?!minipage|tabular)[^{}]*\})/.exec(latex)?.[0] ?? "",
    );
    return this.drawings.addTo(latex);
  }

  /** Something stays in the document as LaTeX. Its name was taken last, with blanks behind it. */
  report(name: string): void {
    if (name && this.keptNames.has(name)) return;
    this.keptNames.add(name);
    const position = this.text.lastIndexOf(name, this.position);
    this.kept.push({ name, position: position < 0 ? this.position : position });
  }

  getKept(): readonly KeptLatex[] {
    return this.kept.map(({ name, position }) => ({ name, line: this.printed.getLine(position) }));
  }
}

export const escapePattern = (text: string): string => text.replace(/[^\w\s]/g, "\\$&");
