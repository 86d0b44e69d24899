/*
 * Describes the `\footnote` command to the editor: its sample symbol, the view that draws it, and
 * the way between its block and LaTeX. New blocks pass through `settingsOnMount.remember`, where
 * the view looks when it mounts to see whether its dialog should open.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import { settingsOnMount } from "../../symbols/settingsOnMount.ts";
import type { ConvertOptions, LatexWriter, SymbolInfo } from "../../symbols/types.ts";
import { Footnote } from "./Footnote.tsx";

/** A number in the text, with its note in `fnLines`. */
export class FootnoteSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\footnote", "Footnote"],
    symbol: "Footnote",
    renderSymbol: () => (
      <span>
        <span style={{ color: "gray" }}>A</span>
        <sup style={{ fontSize: "0.7em" }}>1</sup>
      </span>
    ),
  });

  getSymbol = (): string => "Footnote";
  getSymbolInfo = () => this.info;
  getViewComponent = () => Footnote;
  override getModelMeta = (): ModelMeta => ({ text: "\\footnote", elements: {} });

  override getModel(info?: SymbolInfo): CompositeBlock {
    return settingsOnMount.remember(modelFactory.createComposite("\\footnote"), info);
  }

  /**
   * An empty list counts as no list: both give the plain block from `getModel`, without a
   * `fnLines` set here.
   */
  toModel(
    _command: string,
    _option?: readonly LineModel[] | null,
    fnLines?: readonly LineModel[],
  ): CompositeBlock {
    return fnLines?.length ? { ...this.getModel(), fnLines } : this.getModel();
  }

  /**
   * A block without `fnLines` is written as a note with no lines. `inTable` is set in a copy of
   * the options, so it holds for the note and not for the text around it.
   */
  toLatex({ fnLines = [] }: CompositeBlock, options: ConvertOptions, writer: LatexWriter): string {
    const note = { id: "rd", lines: fnLines };
    return `\\footnote{${writer.toLatexFromEditor(note, { ...options, inTable: true })}}`;
  }
}
