/*
 * Registers program code as a symbol with a single element, rawCode, and writes it out as text.
 * BBCode gets a code tag, LaTeX an environment picked to suit the code, and other formats the bare
 * code. Inside a table the lines go through the normal LaTeX writer instead.
 */
import { type CodeSectionBlock, codeLanguages } from "../../conversion/codeLanguages.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../../symbols/types.ts";
import { CodeSection } from "./CodeSection.tsx";
import { codeTokensToLines } from "./codeTokensToLines.ts";

/** Program code in a document. */
export class CodeSectionSc extends CustomSymbolComponent {
  readonly isHeavy = true;
  getViewComponent = () => CodeSection;
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\code-section"],
      symbol: "Code Section",
      insertInTextModeOnly: true,
    });

  override getModelMeta = (): ModelMeta => ({
    text: "\\code-section",
    elements: { rawCode: { onRemove: "all" } },
  });
  override getModel = (): CompositeBlock =>
    this.getModelFromStructure({ rawCode: "editor" }, "\\code-section");
  toModel = (): CompositeBlock => this.getModel();

  toLatex(block: CompositeBlock, options: ConvertOptions, writer: LatexWriter): string {
    const { rawCode } = block.elements;
    // A block without the element is written as empty code.
    const code = codeTokensToLines.linesToCode(rawCode?.lines ?? []);
    if (options.textType === "bbcode") return `[code]\n${code}\n[/code]`;
    if (options.textType !== "latex-latex") return code;
    // LaTeX takes signs as they stand only outside the arguments of other commands.
    if (options.inTable) {
      // Each line becomes a text block in a fixed font. Spaces turn into no-break spaces to keep
      // the indentation, and an empty line gets no block at all.
      const lines = code.split("\n").map((text) => {
        const shown = text.replaceAll(" ", "\u00a0");
        const block = modelFactory.createTextBlock(shown, { style: { fontName: "pcr" } });
        return modelFactory.createLineFromBlocks(text ? [block] : []);
      });
      // Paragraphs apart from those beside them
      return `\n${writer.toLatexFromEditor({ id: "", lines }, options)}\n`;
    }
    const [name, shown] = findEnvironment(block, code, options);
    return `\\begin{${name}}${shown}\n${code}\n\\end{${name}}`;
  }
}

/** A plain one where nothing was chosen. Listings read ASCII only, and code ends none of them. */
function findEnvironment(
  { language, lineNumber }: CodeSectionBlock,
  code: string,
  { headers }: ConvertOptions,
): readonly [name: string, shown: string] {
  // The code must not hold the environment's own end, or LaTeX would stop reading it there.
  const fits = (name: string) => !code.includes(`\\end{${name}}`);
  const numbers = lineNumber ? ["numbers=left"] : [];
  // A single "é" anywhere in the code, even in a comment, is enough to rule out this way.
  const isListed = /^[\0-\x7f]*$/.test(code) && fits("lstlisting");
  const named = isListed && codeLanguages.findListing(language);
  if (named) {
    // The definition is key and value alike, so several blocks in one language enter it in the
    // headers once.
    if (named.definition) headers?.set(named.definition, named.definition);
    const looks = ["basicstyle=\\ttfamily", "columns=fullflexible", "keepspaces"];
    // With line numbers on, the options begin "language=...,numbers=left,basicstyle=..."; the name
    // comes from the listing that was found.
    return ["lstlisting", `[${[`language=${named.name}`, ...numbers, ...looks].join(",")}]`];
  }
  // Reached for code that can't be listed or has no known listing. The array holds one entry here,
  // so the text becomes "[numbers=left]".
  if (lineNumber && fits("Verbatim")) return ["Verbatim", `[${numbers}]`];
  return [fits("verbatim") ? "verbatim" : "lstlisting", ""];
}
