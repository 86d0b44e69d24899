/*
 * Makes the worksheet row a symbol of the editor, with its metadata, its view and its export, and
 * shares one instance of it. On export the operation comes from casItemOperation, whose `fields`
 * decide which stored elements are written beside the expression.
 */
import type { LineModel, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../symbols/types.ts";
import { CasItemView } from "./CasItemView.tsx";
import { type CasItemBlock, casItemOperation } from "./casItemBlock.ts";

/** A row of a worksheet: an expression and what is computed with it. LaTeX gets both as text. */
class CasItemSymbol extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\tvi-cas-item"],
    symbol: "",
    displayName: "CAS Worksheet Row",
    description: "Worksheet row: an expression and what is computed with it",
    insertInTextModeOnly: true,
  });

  getLatextName = (): string => "\\tvi-cas-item";
  getSymbol = (): string => "";
  getSymbolInfo = () => this.info;
  getViewComponent = () => CasItemView;
  override getModelMeta = (): ModelMeta => ({
    text: "\\tvi-cas-item",
    elements: { value: { onRemove: "not" } },
  });
  toModel = () => this.getModel();

  toLatex(block: CasItemBlock, options: ConvertOptions, converter: LatexWriter): string {
    const write = (line: LineModel) =>
      `$\\displaystyle ${converter.toLatexFromEditor({ id: "", lines: [line] }, { ...options, inMathExpression: true })}$`;
    const isFilled = ({ blocks }: LineModel) => blocks.length > 0;
    // Blank lines go before the split, so the first filled line is the expression and the rest are
    // results. Without a filled line the row exports as an empty string.
    const [expression, ...results] = (block.elements.value?.lines ?? [])
      .filter(isFilled)
      .map(write);
    if (!expression) return "";
    const { fields = [], title } = casItemOperation(block);
    // Fields map to elements by position: "sum" reads vl1, vl2 and vl3, while "simplify" has no
    // fields and prints its title alone, whatever the row still stores.
    const values = fields
      .flatMap((_, index) => block.elements[`vl${index + 1}`]?.lines ?? [])
      .filter(isFilled)
      .map(write);
    const operation = values.length > 0 ? `${title}: ${values.join(", ")}` : title;
    const isFull = options.textType === "latex-latex";
    const [gap, end] = isFull ? [" \\hfill ", "\n\n"] : ["  ", "\n"];
    return `\n${[expression + gap + operation, ...results].join(end)}\n`;
  }
}

export const casItemSymbol = new CasItemSymbol();
