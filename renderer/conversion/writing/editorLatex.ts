import type { EditorModel, LineModel } from "../../model/records/types.ts";
import { plainTextLatexConverter } from "./PlainTextLatexConverter.ts";

/** By the lines, which never change. A drag lays the diagram out at every step. */
const written = new WeakMap<readonly LineModel[], string>();

/** The formula of a cell or of an arrow's label. */
export function getEditorLatex(editor: EditorModel | undefined): string {
  if (!editor) return "";
  const known = written.get(editor.lines);
  if (known !== undefined) return known;
  const options = { inMathExpression: true, textType: "plain", mathType: "mathjax" } as const;
  const latex = plainTextLatexConverter.toLatexFromEditor(editor, options).trim();
  written.set(editor.lines, latex);
  return latex;
}
