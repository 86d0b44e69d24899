/*
 * Turns a command with a single "value" element into model metadata, a palette entry, a model and
 * LaTeX. Subclasses supply the name and symbol, and the name then serves as metadata text, palette
 * name, model command and LaTeX prefix alike.
 */
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock, LineModel, ModelMeta } from "../model/records/types.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../symbols/types.ts";
import { ArgumentsSc } from "./ArgumentsSc.ts";

/** The base of commands with one element, "value": accents, decorations, boxes, groups. */
export abstract class SingleEditorSc extends ArgumentsSc {
  /** Read from LaTeX, a single line of content stands without the composite. */
  readonly isFlatten: boolean = false;

  constructor() {
    super(["value"]);
  }

  abstract getLatextName(): string;
  abstract getSymbol(): string;

  override getModelMeta(): ModelMeta {
    return {
      text: this.getLatextName(),
      keyInsertOnSelection: "value",
      elements: { value: { onRemove: "all" } },
    };
  }

  getSymbolInfo(): SymbolInfo | readonly SymbolInfo[] {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatextName()],
      symbol: this.getSymbol(),
    });
  }

  override toModel(
    _command: string,
    option?: readonly LineModel[] | null,
    lines?: readonly LineModel[],
  ): Block | readonly Block[] {
    // With flattening on, no lines give an empty text block and one line gives its bare blocks;
    // two or more lines still need the composite to hold them.
    if (this.isFlatten) {
      if (!lines?.length) return modelFactory.createTextBlock("");
      if (lines.length === 1) return (lines[0] as LineModel).blocks;
    }
    // The command that was read is ignored in favour of the class's own name, so an alias ends up
    // as the same model.
    return super.toModel(this.getLatextName(), option, lines ?? []);
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    return this.getLatextName() + this.writeArguments(block, options, converter);
  }
}
