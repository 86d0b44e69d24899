import { idGenerator } from "../model/idGenerator.ts";

/** Content nested deeper than this is no formula that anybody wrote. */
const deepest = 100;

/** Commands of a preamble by the number of their arguments. */
const definitions: Readonly<Record<string, number>> = {
  ProvideDocumentCommand: 3,
  NewDocumentCommand: 3,
  newcommand: 2,
  renewcommand: 2,
  newtheorem: 2,
  theoremstyle: 1,
  newcolumntype: 2,
  usepackage: 1,
  usetikzlibrary: 1,
};
const definition = new RegExp(`\\s*\\\\(${Object.keys(definitions).join("|")})(?![a-z])\\*?`, "iy");

/** The LaTeX being read, and the place that the readers have reached. */
export class LatexSource {
  private readonly text: string;
  private position = 0;
  private depth = 0;
  private readonly tagIds = new Map<string, string>();

  constructor(text: string) {
    this.text = removeComments(text.replace(/\r\n?/g, "\n"));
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

  takeText(text: string): boolean {
    if (!this.text.startsWith(text, this.position)) return false;
    this.position += text.length;
    return true;
  }

  expect(pattern: RegExp): RegExpExecArray {
    return this.take(pattern) ?? this.fail();
  }

  /** Behind "\\begin" and "\\end". A star only says that nothing is numbered. */
  readEnvironmentName(): { readonly name: string; readonly star: string } {
    const [, found = ""] = this.expect(/\s*\{([^{}]*)\}/y);
    const name = found.trim();
    return name.endsWith("*") ? { name: name.slice(0, -1), star: "*" } : { name, star: "" };
  }

  /** The tag with that label; a reference may stand in front of it. */
  getTagId(label: string): string {
    const tagId = this.tagIds.get(label) ?? idGenerator.nextTagId();
    this.tagIds.set(label, tagId);
    return tagId;
  }

  /** Goes behind the definitions that exported LaTeX has in front. */
  skipDefinitions(): void {
    const option = /\s*\[[^\]]*\]/y;
    for (let found = this.take(definition); found; found = this.take(definition)) {
      for (let count = definitions[found[1] as string] ?? 0; count > 0; count -= 1) {
        this.take(option);
        this.skipGroup();
      }
      this.take(/[ \t]*\[[^\]]*\]/y);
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

  skipGroup(): void {
    this.expect(/\s*\{/y);
    for (let depth = 1; depth > 0; ) {
      const [, brace] = this.expect(/(?:\\[\s\S]|[^\\{}])*([{}])/y);
      depth += brace === "{" ? 1 : -1;
    }
  }

  fail(): never {
    throw new SyntaxError(`The LaTeX can't be read at position ${this.position}`);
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
    const result = read();
    this.depth -= 1;
    return result;
  }
}

/** Program code, in which every sign is meant as it stands. */
const codeBeginning = /\\begin\{(verbatim|Verbatim|lstlisting|minted)\*?\}/g;

function removeComments(text: string): string {
  let kept = "";
  let position = 0;
  for (const { 0: beginning, 1: name, index } of text.matchAll(codeBeginning)) {
    if (index < position) continue;
    const end = text.indexOf(`\\end{${name}`, index + beginning.length);
    // Without an end the text can't be read, with or without its comments.
    if (end < 0) break;
    kept += removeCommentsOutsideCode(text.slice(position, index)) + text.slice(index, end);
    position = end;
  }
  return kept + removeCommentsOutsideCode(text.slice(position));
}

/** A comment ends with its line, and joins it with the next one unless that is blank. */
function removeCommentsOutsideCode(text: string): string {
  const signs = /\\verb\*?([^a-z*\s])[^\n]*?\1|\\[\s\S]|%[^\n]*(?:\n(?![ \t]*\n)[ \t]*)?/gi;
  return text.replace(signs, (found) => (found.startsWith("\\") ? found : ""));
}
