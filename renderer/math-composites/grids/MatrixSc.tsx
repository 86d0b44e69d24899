/*
 * Defines the plain matrix with its optional brackets and separation lines, and carries the steps
 * that other grid definitions build on. A command or LaTeX rows become a grid block, with the
 * bracket looked up from the command; toLatex and toMathml turn the block back into markup. Both
 * of these derive the separation rules from the block at the time of writing, so the rules are not
 * stored as line numbers. Subclasses change the outcome by overriding small steps such as the
 * bracket lookup or the text between columns.
 */
import type { ComponentType } from "react";
import type { CompositeViewProps } from "../../editor-view/types.ts";
import type { CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type {
  ConvertOptions,
  LatexRow,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { arrayColumns } from "./arrayColumns.ts";
import { BracketMatrix } from "./BracketMatrix.tsx";
import { getSeparationRules } from "./borderSeparation.ts";
import { equationLatex } from "./equationLatex.ts";
import { createGrid, type GridBlock } from "./gridBlocks.ts";
import { bracketPairs, findBracketPair } from "./matrixBrackets.ts";
import {
  fence,
  matrixEnvironmentToLatex,
  matrixFromLatexRows,
  matrixToMathmlTable,
} from "./matrixConversions.ts";
import { MatrixBracketIcon } from "./matrixIcons.tsx";

/** The base of the definitions of grids, and that of `\matrix`: with brackets it has a command of
 * its own for each pair, as in LaTeX. */
export class MatrixSc extends CustomSymbolComponent {
  getLatexName(): string {
    return "\\matrix";
  }

  getViewComponent(): ComponentType<CompositeViewProps> {
    return BracketMatrix;
  }

  override getModelMeta(): ModelMeta {
    return {
      text: this.getLatexName(),
      keyInsertOnSelection: "0_0",
      elements: { "0_0": { onRemove: "all" }, "1_0": { onRemove: "all" } },
    };
  }

  getSymbolInfo(): SymbolInfo | readonly SymbolInfo[] {
    // Pairs without a command of their own contribute nothing to this list, so they get no symbol
    // here.
    const commands = bracketPairs.flatMap(({ command }) => command ?? []);
    return ["\\matrix", ...commands].map((command) => {
      // A blank stands for no bracket in the icon, as \matrix has none.
      const bracket = this.bracketFromName(command) ?? " ";
      return this.fillSymbolInfo({
        type: "composite",
        names: [command],
        filterTag: "matrix",
        height: 30,
        renderSymbol: () => <MatrixBracketIcon bracketType={bracket} />,
      });
    });
  }

  /** The caller may have asked the user for the size. */
  override getModel(info?: SymbolInfo): GridBlock {
    // The || also turns a count of 0 into 2, so a new grid has two rows and two columns unless the
    // caller gives others.
    const grid = createGrid(this.getLatexName(), info?.row || 2, info?.column || 2);
    return this.withBracket(grid, info?.names[0]);
  }

  toModel(command: string, rows?: readonly LatexRow[] | null): GridBlock {
    // Goes through getModel, so a subclass that overrides it also decides what a command without
    // rows gives.
    if (!rows) return this.withBracket(this.getModel(), command);
    return this.withBracket(matrixFromLatexRows(this.getLatexName(), rows) as GridBlock, command);
  }

  private withBracket(grid: GridBlock, command = ""): GridBlock {
    const bracket = this.bracketFromName(command);
    // Without a match the grid is returned as it is, and a bracket it already has stays.
    return bracket ? { ...grid, bracket } : grid;
  }

  protected bracketFromName(command: string): string | null {
    // Only the opening character is kept in the block; findBracketPair gets the whole pair back
    // when the block is written.
    return bracketPairs.find((pair) => pair.command === command)?.pair[0] ?? null;
  }

  // LaTeX

  toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const grid = block as GridBlock;
    const bracket = findBracketPair(grid.bracket);
    const rules = getSeparationRules(grid.borderSeparation, grid);
    const hasLadder = Boolean(grid.borderSeparation?.ladder);
    const hasRules = hasLadder || rules.hLines.length + rules.vLines.length > 0;
    // The short form is possible when there are no lines and the bracket is either absent or has
    // an environment of its own. The environment is the command without its backslash, so a grid
    // without brackets is written as "matrix".
    if (!hasRules && (!bracket || bracket.command)) {
      return this.innerToLatex(grid, options, converter, (bracket?.command ?? "\\matrix").slice(1));
    }
    // Only arrays have lines inside.
    const inner = hasRules
      ? matrixEnvironmentToLatex({
          ...this.getWriting(grid, options, converter),
          matrixName: "array",
          arrayOption: arrayColumns.toLatex({ ...grid, ...rules }),
          hLines: rules.hLines,
          hasLadder,
        })
      : this.innerToLatex(grid, options, converter, "matrix");
    // Reached with lines, or with a bracket that has no command. An array environment brings no
    // brackets, so they are put around it here, even when the pair has a command.
    return bracket ? `\\left${bracket.left} ${inner} \\right${bracket.right}` : inner;
  }

  protected innerToLatex(
    grid: GridBlock,
    options: ConvertOptions,
    converter: LatexWriter,
    environment: string,
  ): string {
    return matrixEnvironmentToLatex({
      ...this.getWriting(grid, options, converter),
      matrixName: environment,
    });
  }

  /** Nothing when no equation in the grid has a number. */
  protected writeNumbered(
    grid: GridBlock,
    options: ConvertOptions,
    converter: LatexWriter,
    environment: string,
  ): string | undefined {
    // Undefined, unlike an empty string, tells the caller that it has to write the grid in another
    // way.
    if (!equationLatex.isNumbered(Object.values(grid.elements), options)) return undefined;
    return matrixEnvironmentToLatex({
      ...this.getWriting(grid, options, converter),
      matrixName: environment,
      writeRowEnd: (cells) => equationLatex.writeTag(cells, options),
    });
  }

  /**
   * The arguments shared by the LaTeX writers of this class. Callers spread them first and add
   * their own fields after, so a later field wins.
   */
  protected getWriting(block: GridBlock, options: ConvertOptions, latexConverter: LatexWriter) {
    const columnJoinText = this.getColumnJoinText();
    return { block, options, latexConverter, columnJoinText, inMathExpression: true };
  }

  protected getColumnJoinText(): string {
    return " & ";
  }

  // MathML

  toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const grid = block as GridBlock;
    const bracket = findBracketPair(grid.bracket);
    const rules = getSeparationRules(grid.borderSeparation, grid);
    const hasLadder = Boolean(grid.borderSeparation?.ladder);
    // The rules are spread after the grid, so the derived lines replace any hLines and vLines the
    // block itself holds.
    const table = arrayColumns.withMathmlRules(matrixToMathmlTable(grid, generator, hasLadder), {
      ...grid,
      ...rules,
    });
    if (!bracket) return table;
    // The characters for less and greater are replaced by real angle brackets. Other pairs are
    // split into their first and last character, so "[]" gives "[" and "]".
    const [left, right] =
      bracket.pair === "<>" ? ["⟨", "⟩"] : [bracket.pair[0], bracket.pair.at(-1)];
    return {
      type: "mrow",
      elements: [fence(left as string), table, fence(right as string)],
    };
  }
}

/**
 * The small matrix has no brackets and is written without separation lines. It skips the bracket
 * and rule handling of the base in both conversions and uses the shared helpers directly.
 */
export class SmallMatrixSc extends MatrixSc {
  override getLatexName(): string {
    return "\\smallmatrix";
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatexName()],
      height: 30,
      renderSymbol: () => <MatrixBracketIcon bracketType=" " smaller />,
    });
  }

  override getModel(info?: SymbolInfo): GridBlock {
    // Set after the spread, so it replaces any bracket the base has put in.
    return { ...super.getModel(info), bracket: "" };
  }

  /**
   * Returns null for each command, which keeps withBracket in the base from adding a bracket when
   * rows are read.
   */
  protected override bracketFromName(): null {
    return null;
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    return this.innerToLatex(block as GridBlock, options, converter, "smallmatrix");
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const table = matrixToMathmlTable(block as GridBlock, generator);
    // MathML has no element for a small matrix, so the script level makes the table smaller and
    // the spacings move its cells closer together.
    return {
      type: "mstyle",
      scriptlevel: "1",
      element: { ...table, columnspacing: "0.333em", rowspacing: "0.2em" },
    };
  }
}
