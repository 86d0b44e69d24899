/*
 * Registers a symbol for each entry of the name table, all sharing one view. The command
 * identifies the block in the model, while the entry's sign and LaTeX text serve for display and
 * export.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, CompositeBlock, LineModel } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { MathmlNode, SymbolInfo } from "../../symbols/types.ts";
import { FunctionName } from "./FunctionName.tsx";
import { functionNames } from "./functionNames.ts";

class FunctionNameSc extends CustomSymbolComponent {
  readonly isConstantText = true;
  readonly isOperatorName = true;
  readonly category = "OpOrFn";
  private readonly command: string;
  private readonly sign: string;
  private readonly latex: string;

  constructor({ command, latex, sign }: { command: string; latex: string; sign: string }) {
    super();
    this.command = command;
    this.latex = latex;
    this.sign = sign;
  }

  getLatextName = (): string => this.command;
  getSymbol = (): string => this.sign;
  getViewComponent = () => FunctionName;
  override getModel = (): CompositeBlock => modelFactory.createComposite(this.command);
  getSymbolInfo = (): SymbolInfo => ({
    type: "composite",
    names: [this.command],
    symbol: this.sign,
    searchText: this.command,
  });

  /** An empty group behind the name counts as nothing. */
  toModel(
    _command: string,
    _option?: readonly LineModel[] | null,
    lines?: readonly LineModel[],
  ): Block {
    // Only an argument that is present but has no lines ends here. An absent one goes on and
    // reaches the editor factory as undefined.
    if (lines?.length === 0) return modelFactory.createTextBlock("");
    return { ...this.getModel(), elements: { value: modelFactory.createEditorWith(lines) } };
  }

  /**
   * Both outputs are fixed by the table entry and do not read the block.
   */
  toLatex = (): string => this.latex;
  toMathml = (): MathmlNode => ({ type: "mi", value: this.sign });
}

export const functionNameDefinitions = [...functionNames.values()].map(
  (name) => new FunctionNameSc(name),
);
