/*
 * Defines the binomial as a grid of two rows and one column, so that it shares the machinery of
 * matrices. The upper part lives under "0_0" and the lower under "1_0"; reading and writing LaTeX
 * depend on these two keys. LaTeX output takes the cells one by one, while MathML converts the
 * whole grid and sets parentheses around it.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, LineModel } from "../../model/records/types.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { createGrid, type GridBlock } from "./gridBlocks.ts";
import { MatrixSc } from "./MatrixSc.tsx";
import { fence, matrixToMathmlTable } from "./matrixConversions.ts";
import { GridIcon } from "./matrixIcons.tsx";

/** A binomial coefficient: its two parts are the cells of one column. */
export class BinomSc extends MatrixSc {
  override getLatexName(): string {
    return "\\binom";
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatexName()],
      height: 30,
      renderSymbol: () => <GridIcon open="(" close=")" columns={1} />,
    });
  }

  override getModel(): GridBlock {
    return { ...createGrid(this.getLatexName(), 2, 1), bracket: "(", layoutType: "binom" };
  }

  /** Also for what stands before and behind a `\choose`. */
  override toModel(
    _command: string,
    _option?: unknown,
    top?: readonly LineModel[],
    bottom?: readonly LineModel[],
  ): GridBlock {
    const elements = {
      "0_0": modelFactory.createEditorWith(top),
      "1_0": modelFactory.createEditorWith(bottom),
    };
    // The size, bracket and layout come from the empty model, and only its cells are replaced. A
    // part that was not given reaches `createEditorWith` as undefined.
    return { ...this.getModel(), elements };
  }

  override toLatex(
    { elements }: CompositeBlock,
    options: ConvertOptions,
    converter: LatexWriter,
  ): string {
    const write = (key: string) => converter.toLatexFromEditor(elements[key], options);
    // Cells holding n and k become `\binom{n}{k}`; the stored bracket plays no part here.
    return `\\binom{${write("0_0")}}{${write("1_0")}}`;
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const table = matrixToMathmlTable(block as GridBlock, generator);
    return { type: "mrow", elements: [fence("("), table, fence(")")] };
  }
}
