// What LaTeX prints of a text: no comments, of a whole file only the document, and the title where
// it is asked for. Program code keeps every sign.

/** A part of the printed text, by the place where it stood. */
interface Piece {
  readonly at: number;
  readonly from: number;
}

const signs = new RegExp(
  [
    /\\begin\s*\{(verbatim|Verbatim|lstlisting|minted|comment)\*?\}/,
    /\\(begin|end)\s*\{document\}/,
    /\\(?:verb|lstinline)\*?(?<mark>[^a-zA-Z*\s{[])[^\n]{0,1000}?\k<mark>/,
    /\\(?:lstinline|url|href)\s*\{[^{}\n]*\}/,
    // What is defined there isn't used
    /\\(?:def|(?:new|renew|provide)command\*?)\s*\{?\s*\\[a-zA-Z]+/,
    /\\([a-zA-Z]+)/,
    /\\[\s\S]/,
    /%[^\n]*(?:\n(?![ \t]*\n)[ \t]*)?/,
  ]
    .map(({ source }) => source)
    .join("|"),
  "g",
);

export class PrintedLatex {
  text = "";
  private readonly given: string;
  private pieces: Piece[] = [];

  /** @param isFile a document may stand between a preamble and its end */
  constructor(given: string, isFile: boolean) {
    this.given = given.replace(/\r\n?/g, "\n");
    this.collect(isFile);
  }

  /** In the text that was given, from 1. */
  getLine(position: number): number {
    const index = this.pieces.findLastIndex(({ at }) => at <= position);
    const { at, from } = this.pieces[index] ?? { at: 0, from: 0 };
    const end = this.pieces[index + 1]?.from ?? this.given.length;
    return this.given.slice(0, Math.min(from + position - at, end)).split("\n").length;
  }

  private collect(isFile: boolean): void {
    const { given } = this;
    const pattern = new RegExp(signs);
    const meanings = isFile ? findMeanings(given) : new Map<string, string>();
    let isInDocument = false;
    let next = 0;
    const drop = (from: number, to: number) => {
      this.add(given.slice(next, from), next);
      next = to;
      pattern.lastIndex = to;
    };
    for (let found = pattern.exec(given); found; found = pattern.exec(given)) {
      const { 0: sign, 1: code, 2: side, 4: command = "", index } = found;
      const end = index + sign.length;
      if (code) {
        const codeEnd = given.indexOf(`\\end{${code}`, end);
        // Without an end the text can't be read, whatever stands in it.
        if (codeEnd < 0) break;
        if (code === "comment") drop(index, given.indexOf("}", codeEnd) + 1 || given.length);
        else pattern.lastIndex = codeEnd;
      } else if (sign.startsWith("%")) drop(index, end);
      else if (meanings.has(command)) {
        drop(index, end);
        this.add(meanings.get(command) ?? "", index);
        if (command === titleCommand) meanings.set(command, "");
      } else if (isFile && side === "begin" && !isInDocument) {
        isInDocument = true;
        this.text = "";
        this.pieces = [];
        next = end;
      } else if (isInDocument && side === "end") {
        drop(index, given.length);
        break;
      }
    }
    this.add(given.slice(next), next);
  }

  private add(text: string, from: number): void {
    if (text === "") return;
    this.pieces.push({ at: this.text.length, from });
    this.text += text;
  }
}

const titleCommand = "maketitle";

/** Commands that stand for other text: the title, and short names for the edges of environments,
 * without which nobody knows where a formula begins. */
function findMeanings(text: string): Map<string, string> {
  const meanings = new Map<string, string>();
  const definitions =
    /\\(?:def|(?:new|renew|provide)command\*?)\s*\{?\s*\\([a-zA-Z]+)\s*\}?\s*\{(\s*\\(?:begin|end)\s*\{[^{}]*\}\s*)\}/g;
  for (const [, name = "", meaning = ""] of text.matchAll(definitions)) meanings.set(name, meaning);
  if (text.includes(`\\${titleCommand}`)) {
    meanings.set(titleCommand, createTitle(new PrintedLatex(text, false).text));
  }
  return meanings;
}

/** What was said before, often in front of the document. */
function createTitle(text: string): string {
  const [title = "", author = "", date = ""] = ["title", "author", "date"].map((name) =>
    findArguments(text, name).join(", "),
  );
  const lines = [
    title && `{\\LARGE ${title}}`,
    author.replace(/\s*\\and(?![a-z])\s*/gi, ", ").replace(/\\thanks(?![a-z])/gi, "\\footnote"),
    date.replace(/\\today(?![a-z])/gi, ""),
  ];
  const shown = lines.filter((line) => line.trim());
  return shown.length > 0 ? `\\begin{center}\n${shown.join("\n\n")}\n\\end{center}\n` : "";
}

/** Some classes have one command for each author. */
function findArguments(text: string, command: string): readonly string[] {
  const beginning = new RegExp(`\\\\${command}\\s*(?:\\[[^\\]]{0,500}\\]\\s*)?\\{`, "g");
  const found: string[] = [];
  while (beginning.exec(text)) {
    const start = beginning.lastIndex;
    const end = findGroupEnd(text, start);
    if (end === undefined) break;
    found.push(text.slice(start, end));
    beginning.lastIndex = end;
  }
  return found;
}

function findGroupEnd(text: string, start: number): number | undefined {
  const sign = /\\[\s\S]|[{}]/g;
  sign.lastIndex = start;
  let depth = 1;
  for (let found = sign.exec(text); found; found = sign.exec(text)) {
    if (found[0] === "{") depth += 1;
    else if (found[0] === "}") depth -= 1;
    if (depth === 0) return found.index;
  }
  return undefined;
}
