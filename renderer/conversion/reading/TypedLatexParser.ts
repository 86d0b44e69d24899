import type { LineModel } from "../../model/records/types.ts";
import { LatexParser, type ParsedLatex } from "./LatexParser.ts";
import { inlineCode, shownLetters } from "./programCode.ts";

/** Reads what people write in a document. Nobody comments there: "5%" is a rate. */
export class TypedLatexParser extends LatexParser {
  override parseWithReport(
    ...[text, startRule, surroundings]: Parameters<LatexParser["parseWithReport"]>
  ): ParsedLatex {
    const latex = escapePercents(text);
    // What "\right" closes was typed before, and stands in the formula already.
    const isClosing = startRule === "MathExpression" && /^\\right(?![a-zA-Z])/.test(latex);
    if (!isClosing) return super.parseWithReport(latex, startRule, surroundings);
    const { lines, ...report } = super.parseWithReport(`\\left.${latex}`, startRule, surroundings);
    const [line, ...below] = lines;
    return { ...report, lines: line ? [{ ...line, blocks: line.blocks.slice(1) }, ...below] : [] };
  }

  /** The formula that a plain text means: one with a command, or with powers and indices on its one
   * line, that can be read whole.
   * @param isDisplayed it stands in text, on lines of its own */
  readTypedFormula(text: string, isDisplayed = false): readonly LineModel[] {
    // The last blank may be that of a command: "\ ".
    const written = text
      .trimStart()
      .replace(/(?<!\\)\s+$/, "")
      .replace(/(?<!\\)%.*\n\s*/g, "");
    if (!/\\[a-zA-Z{}|,;:!>%$&# ]|\{,\}|^.*[\^_].*$/.test(written)) return [];
    const latex = written.replace(/^(?:\$\$?|\\[([])([\s\S]*?)(?:\$\$?|\\[)\]])$/, "$1");
    const isLatex = latex !== written || latex.includes("\\");
    const formula = isLatex ? latex : keepBlanks(latex);
    const startRule = isDisplayed ? "Expression" : "MathExpression";
    const { kept, lines } = this.parseWithReport(formula, startRule, { isTyped: !isLatex });
    return kept.length > 0 ? [] : lines;
  }
}

const signs = new RegExp(
  [inlineCode, ...shownLetters, /\\[\s\S]|%/].map(({ source }) => source).join("|"),
  "g",
);

/** Code and addresses have the sign as it is. */
const escapePercents = (text: string): string =>
  text.replace(signs, (sign) => (sign === "%" ? "\\%" : sign));

/** Those that stay when the text is typed in a formula: between its parts, but behind a script only
 * before words, as in "x^2 for x > 0". */
const keepBlanks = (text: string): string =>
  text.replace(
    /(?<=[\p{L}\p{N})}]) +(?=\p{L}{2})|(?<=[\p{L}\p{N}])(?<![\^_]-?[\p{L}\p{N}.]+) +(?=[\p{L}\p{N}])/gu,
    "\\ ",
  );
