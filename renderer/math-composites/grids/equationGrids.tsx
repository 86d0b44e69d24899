// Equations under each other: `\aligned` and `\gathered` inside a formula, `\align` and `\gather`
// as displayed blocks of their own.

import type { CompositeBlock, EditorModel, LineModel } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import type {
  ConvertOptions,
  LatexRow,
  LatexWriter,
  MathmlGenerator,
  MathmlNode,
  SymbolInfo,
} from "../../symbols/types.ts";
import { Align, Gather } from "./DisplayGrid.tsx";
import { createGrid, type GridBlock } from "./gridBlocks.ts";
import { MatrixSc } from "./MatrixSc.tsx";
import { matrixToMathmlTable, relationColumns } from "./matrixConversions.ts";
import { alignIcon, gatheredIcon, gatherIcon } from "./matrixIcons.tsx";

/**
 * An inline grid of equations aligned at their relation signs. AlignSc builds on it and takes over
 * the new grid and the reading of LaTeX unchanged.
 */
class AlignedSc extends MatrixSc {
  override getLatexName(): string {
    return "\\aligned";
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatexName()],
      height: 30,
      renderSymbol: () => alignIcon,
    });
  }

  override getModel(): GridBlock {
    // One row of two cells, the second of which begins with the relation sign, so that further
    // rows line up there.
    return createGrid(this.getLatexName(), 1, 2, { "0_1": "=" });
  }

  /** An eqnarray has a column for the relation signs alone. */
  override toModel(
    command: string,
    rows?: readonly LatexRow[] | null,
    isEqnArray = false,
  ): GridBlock {
    const grid = super.toModel(command, rows);
    // The grid is read with all its columns first and folded afterwards, since the folding needs
    // the finished cells.
    return isEqnArray ? realignColumnsForEqnArray(grid) : grid;
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    return this.innerToLatex(block as GridBlock, options, converter, "aligned");
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const grid = block as GridBlock;
    // The column settings are spread last, so they win over those that the table brings along.
    return { ...matrixToMathmlTable(grid, generator), ...relationColumns(grid) };
  }
}

class GatheredSc extends MatrixSc {
  override getLatexName(): string {
    return "\\gathered";
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatexName()],
      renderSymbol: () => gatheredIcon,
    });
  }

  override getModel(): GridBlock {
    return createGrid(this.getLatexName(), 3, 2);
  }

  /** The columns of LaTeX come in pairs, of which each of these takes one. */
  protected override getColumnJoinText(): string {
    // Cells a and b become "a & & b": b lands in the third column of LaTeX, which is aligned to
    // the same side as the first.
    return " & & ";
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const grid = block as GridBlock;
    // The gathered environment has a single column. Grids with more need the column signs, and so
    // are written as aligned.
    return grid.column === 1
      ? this.innerToLatex(grid, options, converter, "gathered")
      : ` ${this.innerToLatex(grid, options, converter, "aligned")}`;
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    return matrixToMathmlTable(block as GridBlock, generator);
  }
}

class AlignSc extends AlignedSc {
  override getLatexName(): string {
    return "\\align";
  }

  override getViewComponent() {
    return Align;
  }

  override getSymbolInfo(): SymbolInfo {
    // Keeps the icon, height and type of the inherited entry. The name follows by itself, because
    // that entry asks getLatexName.
    return { ...super.getSymbolInfo(), insertInTextModeOnly: true };
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const grid = block as GridBlock;
    // Returns early, as align is a display of its own and can't stand between dollar signs. The
    // inner form has no numbers.
    if (options.newLineUsingBackSlash) {
      return `$${this.innerToLatex(grid, options, converter, "aligned")}$`;
    }
    // When writeNumbered yields nothing, the starred environment is used, in which LaTeX counts no
    // row. Both results then pass through the same wrapping for tables.
    return writeApart(
      this.writeNumbered(grid, options, converter, "align") ??
        this.innerToLatex(grid, options, converter, "align*"),
      options,
    );
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    const grid = block as GridBlock;
    const columns = relationColumns(grid);
    // The order matters: a grid of one column has nothing to align against, so "center" must come
    // after the relation columns to replace their setting.
    const table = {
      ...matrixToMathmlTable(grid, generator),
      ...columns,
      ...(grid.column === 1 && { columnalign: "center" }),
      width: "100%",
    };
    return { type: "math", display: "block", elements: [table] };
  }
}

class GatherSc extends GatheredSc {
  override getLatexName(): string {
    return "\\gather";
  }

  override getViewComponent() {
    return Gather;
  }

  override getSymbolInfo(): SymbolInfo {
    return this.fillSymbolInfo({
      type: "composite",
      names: [this.getLatexName()],
      height: 30,
      insertInTextModeOnly: true,
      renderSymbol: () => gatherIcon,
    });
  }

  override getModel(): GridBlock {
    return createGrid(this.getLatexName(), 2, 2);
  }

  override toLatex(block: CompositeBlock, options: ConvertOptions, converter: LatexWriter): string {
    const grid = block as GridBlock;
    // Chooses a pair of environments by the number of columns: the first for use between dollar
    // signs, the second as an unnumbered display. The numbered case below makes the same
    // distinction.
    const [inner, displayed] =
      grid.column === 1 ? (["gathered", "gather*"] as const) : (["aligned", "align*"] as const);
    if (options.newLineUsingBackSlash) {
      return `$${this.innerToLatex(grid, options, converter, inner)}$`;
    }
    return writeApart(
      this.writeNumbered(grid, options, converter, grid.column === 1 ? "gather" : "align") ??
        this.innerToLatex(grid, options, converter, displayed),
      options,
    );
  }

  override toMathml(block: CompositeBlock, generator: MathmlGenerator): MathmlNode {
    // The full width lets the table span the line of the display.
    const table = { ...matrixToMathmlTable(block as GridBlock, generator), width: "100%" };
    return { type: "math", display: "block", elements: [table] };
  }
}

/** The signs between its columns would end the cell of a table around it. */
const writeApart = (environment: string, { inTable }: ConvertOptions): string =>
  inTable ? `{${environment}}` : environment;

/** Puts every third column behind the one before it. */
function realignColumnsForEqnArray(grid: GridBlock): GridBlock {
  // Going column by column makes sure that the cell to append to is already in place when its
  // follower comes. Three columns become two: 0 and 1 stay, and 2 joins 1. Six become four: 3 and
  // 4 move to 2 and 3, and 5 joins the latter.
  const elements: Record<string, EditorModel | undefined> = {};
  let kept = 0;
  for (let column = 0; column < grid.column; column += 1) {
    const isFolded = column % 3 === 2;
    for (let row = 0; row < grid.row; row += 1) {
      const cell = grid.elements[tabularKeys.getKeyFromRowCol(row, column)] as EditorModel;
      // The variable kept counts the columns written so far, so kept - 1 is the one just before a
      // folded column.
      const key = tabularKeys.getKeyFromRowCol(row, isFolded ? kept - 1 : kept);
      elements[key] = isFolded ? appendFirstLine(elements[key] as EditorModel, cell) : cell;
    }
    if (!isFolded) kept += 1;
  }
  return { ...grid, elements, column: kept };
}

/**
 * Joins the first line of the second editor to the last line of the first, whose id and other
 * fields remain. The first editor must have at least one line; a second one without lines adds
 * nothing. New objects are made, so neither editor is changed.
 */
function appendFirstLine(editor: EditorModel, { lines }: EditorModel): EditorModel {
  const last = editor.lines.at(-1) as LineModel;
  const blocks = [...last.blocks, ...(lines[0]?.blocks ?? [])];
  return { ...editor, lines: [...editor.lines.slice(0, -1), { ...last, blocks }] };
}

export const equationGridDefinitions = [
  new GatheredSc(),
  new AlignedSc(),
  new AlignSc(),
  new GatherSc(),
];
