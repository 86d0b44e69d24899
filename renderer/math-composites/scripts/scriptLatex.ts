// LaTeX of superscripts and subscripts. Integrals and big operators write their limits with it.
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../../model/records/types.ts";
import type { ConvertOptions, LatexWriter, WrapInfo } from "../../symbols/types.ts";

export interface ScriptElements {
  readonly powerValue?: EditorModel | undefined;
  readonly indexValue?: EditorModel | undefined;
}

/** An operator as LaTeX has it before a script, with what stands behind it. */
export interface ScriptSource {
  readonly operator: "^" | "_";
  readonly argument: string | Block | readonly LineModel[];
}

/** The text of the scripts, or all pieces of the line anew when they merge with a prime. */
export function scriptsToLatex(
  elements: ScriptElements,
  options: ConvertOptions,
  converter: LatexWriter,
  { blockIndex, latexArray, wrapBlocks }: WrapInfo,
): string | { readonly arrStr: readonly string[] } {
  const write = (editor: EditorModel | undefined) => {
    const text = converter.toLatexFromEditor(editor, options, { ignoreWrapMultiline: true });
    return editor && editor.lines.length > 1 ? `\\substack{${text}}` : text;
  };
  const power = write(elements.powerValue);
  const index = write(elements.indexValue);
  const indexText = index && `_{${index}}`;

  // LaTeX reads a prime as a superscript, and refuses a second one behind it.
  const last = latexArray.at(-1);
  if (power && last?.endsWith("'")) {
    const script = `^{\\prime ${power}}${indexText}`;
    return { arrStr: [...latexArray.slice(0, -1), last.slice(0, -1), script] };
  }

  const text = indexText + (power && `^{${power}}`);
  if (!blockUtils.isPowerIndex(wrapBlocks[blockIndex + 1]?.block)) return text;
  // So that the next script doesn't count as a second one on the same base.
  return elements.powerValue && elements.indexValue ? `{${text}}` : `${text}{}`;
}

/** One or both scripts behind a base, as a block. */
export function scriptsFromLatex(first: ScriptSource, second?: ScriptSource): CompositeBlock {
  const single = first.operator === "^" ? "\\power" : "\\index";
  const sources = second ? [first, second] : [first];
  const elements = sources.map(({ argument, operator }) => [
    operator === "^" ? "powerValue" : "indexValue",
    modelFactory.createEditorWith(argument),
  ]);
  return {
    ...modelFactory.createComposite(second ? "\\power-index" : single),
    elements: Object.fromEntries(elements),
  };
}
