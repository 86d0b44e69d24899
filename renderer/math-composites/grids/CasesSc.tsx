/*
 * Defines the symbols for rows gathered by a bracket on one side, and for the pieces of a plotted
 * function. `CasesSc` serves three commands, and `variants` holds all that differs between them:
 * icon, MathML fences and the way to LaTeX. `CaseSc` shares only the grid base with it and brings
 * its own view, starting content and conversions.
 */
import type { CompositeBlock } from "../../model/records/types.ts";
import type {
  ConvertOptions,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { createGrid, type GridBlock } from "./gridBlocks.ts";
import { MatrixSc } from "./MatrixSc.tsx";
import {
  fence,
  matrixEnvironmentToLatex,
  matrixToMathmlTable,
  perColumn,
} from "./matrixConversions.ts";
import { GridIcon } from "./matrixIcons.tsx";
import { PlotCases, type ValueEditor } from "./PlotCases.tsx";

interface CasesVariant {
  readonly open: string;
  readonly close: string;
  readonly filterTag?: string;
  /** An environment of LaTeX; square brackets have none. */
  readonly environment?: string;
}

/**
 * `satisfies` checks the entries but keeps their exact keys, from which the constructor's
 * parameter type is made. A new variant added here is accepted there without further change.
 */
const variants = {
  "\\cases": { open: "{", close: "", environment: "cases" },
  "\\sqcases": { open: "[", close: "", filterTag: "square cases" },
  "\\drcases": { open: "", close: "}", environment: "drcases" },
} satisfies Record<string, CasesVariant>;

/** Rows of values and conditions behind or before one bracket. */
export class CasesSc extends MatrixSc {
  private readonly command: keyof typeof variants;
  private readonly variant: CasesVariant;

  constructor(command: keyof typeof variants) {
    super();
    this.command = command;
    this.variant = variants[command];
  }

  override getLatexName(): string {
    return this.command;
  }

  override getSymbolInfo(): SymbolInfo {
    const { close, filterTag, open } = this.variant;
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.command],
      filterTag,
      renderSymbol: () => <GridIcon open={open} close={close} />,
    });
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const { environment } = this.variant;
    const grid = block as GridBlock;
    // `\cases` and `\drcases` have an environment and end here; `\sqcases` goes on to be put
    // together from an array.
    if (environment) return this.innerToLatex(grid, options, converter, environment);
    const array = matrixEnvironmentToLatex({
      ...this.getWriting(grid, options, converter),
      matrixName: "array",
      arrayOption: "{l l}",
    });
    // LaTeX demands a `\right` for each `\left`; the full stop is its invisible delimiter and
    // closes the pair without a sign.
    return `\\left[ ${array} \\right.`;
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const grid = block as GridBlock;
    const columnalign = perColumn(grid.column, () => "left");
    // `columnalign` stands behind the spread so that it replaces any alignment the table
    // conversion has set. A grid of two columns gets "left" twice.
    const table = { ...matrixToMathmlTable(grid, generator), columnalign };
    const { close, open } = this.variant;
    return { type: "mrow", elements: [fence(open), table, fence(close)] };
  }
}

/** The pieces of a function in a plot. They mean something only there, so LaTeX has none. */
export class CaseSc extends MatrixSc {
  override getLatexName(): string {
    return "\\plot-cases";
  }

  override getViewComponent() {
    return PlotCases;
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatexName()],
      isHidden: true,
      renderSymbol: () => <GridIcon open="{" />,
    });
  }

  override getModel(): GridBlock {
    const content = { "0_0": "5", "0_1": "x", "0_2": "1", "1_0": "-5", "1_1": "x", "1_2": "1" };
    const grid = createGrid(this.getLatexName(), 2, 3, content);
    // `createGrid` receives texts only, so the comparison is added to the finished editors
    // afterwards. The editor is copied with all its fields and gains one.
    const compare = (key: string, comparison: ValueEditor["comparison"]) =>
      ({ ...grid.elements[key], comparison }) as ValueEditor;
    // The new block starts with the rows 5, x, 1 and -5, x, 1. Only the first cell of each row
    // carries a comparison, "≥" above and "<" below; the other cells are spread in unchanged.
    return {
      ...grid,
      elements: { ...grid.elements, "0_0": compare("0_0", "≥"), "1_0": compare("1_0", "<") },
    };
  }

  override toLatex(): string {
    return "";
  }

  /**
   * Unlike the cases above, the table goes out without fences or a column alignment of its own.
   */
  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    return matrixToMathmlTable(block as GridBlock, generator);
  }
}
