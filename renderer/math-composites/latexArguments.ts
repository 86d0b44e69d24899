// What LaTeX takes as an argument only in another form.
import type { EditorModel } from "../model/records/types.ts";
import type { ConvertOptions, LatexWriter } from "../symbols/types.ts";

/** An optional argument would end at its first "]", and a "[" alone would never let it end. */
export const writeLatexOption = (text: string): string =>
  /[[\]]/.test(text) ? `[{${text}}]` : `[${text}]`;

/** Text that keeps to its line can hold several only in a box of their own. */
export function writeInlineText(
  editor: EditorModel | undefined,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  if (!editor) return "";
  const inner = { ...options, inMathExpression: false };
  return editor.lines.length > 1
    ? `\\makecell[l]{${converter.toLatexFromEditor(editor, { ...inner, newLineUsingBackSlash: true })}}`
    : converter.toLatexFromEditor(editor, inner);
}

/** A box in a line would swallow the text of its footnotes. */
export const keepNotes = (box: string): string =>
  box.includes("\\footnote{") ? `\\begin{savenotes}${box}\\end{savenotes}` : box;
