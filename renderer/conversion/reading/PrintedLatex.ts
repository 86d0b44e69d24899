// What LaTeX prints of a text: of a whole file only the document, and for commands what they stand for.
import { ChangedText } from "./ChangedText.ts";
import { imitatePackages } from "./imitated/imitatePackages.ts";
import { joinFigures } from "./joinedFigures.ts";
import { LatexMacros } from "./latexMacros.ts";
import { PlainLatex } from "./PlainLatex.ts";
import { codeBeginning, inlineCode, shownLetters } from "./programCode.ts";

const signs = new RegExp(
  [
    codeBeginning,
    inlineCode,
    ...shownLetters,
    // What is defined there isn't used
    /\\(?:def|DeclareMathOperator\*?|(?:new|renew|provide)command\*?)\s*\{?\s*\\(?<defined>[a-zA-Z]+|\d)/,
    /\\let\s*\\(?<alias>[a-zA-Z]+)\s*=?\s*(?:\\[a-zA-Z]+)?/,
    /\\(?:new|set|addto)length\s*\{?\s*\\[a-zA-Z]+/,
    /\\(?:re)?newenvironment\*?\s*\{(?<environment>[^{}]*)\}/,
    /\\(?<command>[a-zA-Z]+|\d)/,
    /\\[\s\S]/,
  ]
    .map(({ source }) => source)
    .join("|"),
  "g",
);

const lineEnd = /[ \t]*\n/y;

/** Behind a loop in a drawing. */
const counters = /\s*(?:\\[a-zA-Z]+[\s/]*)+/y;
const drawing = "{tikzpicture}";

export class PrintedLatex {
  readonly text: string;
  /** All that was given, without comments. */
  readonly plain: string;
  /** What stands before the document in a whole file. */
  readonly preamble: string;
  /** The text was a whole file, with a document in it. */
  readonly isDocument: boolean;
  private readonly source: PlainLatex;
  private readonly copy: ChangedText;
  private readonly joined: ChangedText;

  constructor(given: string) {
    this.source = new PlainLatex(given);
    this.isDocument = this.source.isDocument;
    /** What references to numbers of the text's own say. */
    const numbers = new Map<string, string>();
    const imitation = imitatePackages(this.source.text, numbers);
    this.plain = imitation.text || this.source.text;
    this.preamble = this.plain.slice(0, this.source.start);
    const write = () => this.write(new LatexMacros(imitation));
    const copy = write();
    // A reference may stand before what it means
    this.copy = numbers.size > 0 ? write() : copy;
    this.joined = joinFigures(this.copy.text);
    this.text = this.joined.text;
  }

  /** In the text that was given, from 1. */
  getLine = (position: number): number =>
    this.source.getLine(this.copy.getPlace(this.joined.getPlace(position)));

  private write(macros: LatexMacros): ChangedText {
    const { plain } = this;
    const { end, start } = this.source;
    const copy = new ChangedText(plain, start);
    // What stands before it isn't printed, but may define something
    const lastDefinitions = plain.lastIndexOf("\\makeatother");
    let isInDrawing = false;
    const pattern = new RegExp(signs);
    pattern.lastIndex = start;
    for (let found = pattern.exec(plain); found && found.index < end; found = pattern.exec(plain)) {
      const { groups = {}, index } = found;
      const behind = pattern.lastIndex;
      const { code, command } = groups;
      const defined = groups.defined ?? groups.alias ?? groups.environment;
      if (defined) macros.redefine(defined);
      if (code) pattern.lastIndex = plain.indexOf(`\\end{${code}`, behind);
      // Without an end the text can't be read, whatever stands in it
      if (pattern.lastIndex < behind) break;
      if (!command) continue;
      if (/^(?:begin|end)$/.test(command) && plain.startsWith(drawing, behind)) {
        isInDrawing = command === "begin";
        macros.hidden.clear();
      } else if (command === "foreach" && isInDrawing) {
        counters.lastIndex = behind;
        const names = counters.exec(plain)?.[0].match(/[a-zA-Z]+/g) ?? [];
        for (const name of names) macros.hidden.add(name);
      }
      const replaced =
        command === "makeatletter" && behind < lastDefinitions
          ? { meaning: "", end: plain.indexOf("\\makeatother", behind) + "\\makeatother".length }
          : macros.replace(plain, command, behind);
      if (!replaced) continue;
      copy.replace(index, replaced.end, replaced.meaning);
      // A line without anything else would end a paragraph
      lineEnd.lastIndex = replaced.end;
      const isAlone = replaced.meaning === "" && copy.endsWith(/\n[ \t]*$/) && lineEnd.test(plain);
      if (isAlone) copy.replace(replaced.end, lineEnd.lastIndex);
      pattern.lastIndex = isAlone ? lineEnd.lastIndex : replaced.end;
    }
    copy.replace(end, end);
    return copy;
  }
}
