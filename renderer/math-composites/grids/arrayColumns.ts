// The columns and rules of an array, in LaTeX and MathML.
import type { MathmlNode, MathmlTable } from "../../symbols/types.ts";
import type { ColumnAlign, GridBlock } from "./gridBlocks.ts";
import { perColumn } from "./matrixConversions.ts";

type Columns = Pick<GridBlock, "aligns" | "column" | "hLines" | "row" | "vLines">;

export const arrayColumns = {
  /** Such as "{|l c|}". */
  toLatex({ aligns, column, vLines = [] }: Columns): string {
    const rule = (index: number) => (vLines.includes(index) ? "|" : " ");
    const columns = Array.from({ length: column }, (_, index) => {
      return rule(index) + (aligns?.[index] ?? "center").charAt(0);
    });
    return `{${columns.join("")}${rule(column)}}`;
  },

  fromLatex(preamble: string) {
    const aligns: Record<string, ColumnAlign> = {};
    const vLines: number[] = [];
    let column = 0;
    for (const letter of preamble.replace(/\s/g, "")) {
      if (letter === "|") vLines.push(column);
      else {
        aligns[column] = letter === "l" ? "left" : letter === "r" ? "right" : "center";
        column += 1;
      }
    }
    return { aligns, vLines, column };
  },

  /** MathML has rules between the cells on the table, and those around it on another element. */
  withMathmlRules(table: MathmlTable, columns: Columns): MathmlNode {
    const { column, hLines = [], row, vLines = [] } = columns;
    const [rowlines, columnlines] = [toInnerRules(hLines, row), toInnerRules(vLines, column)];
    const element = {
      ...table,
      ...(rowlines && { rowlines }),
      ...(columnlines && { columnlines }),
    };
    const sides = [
      vLines.includes(0) && "left",
      hLines.includes(0) && "top",
      vLines.includes(column) && "right",
      hLines.includes(row) && "bottom",
    ].filter(Boolean);
    return sides.length > 0 ? { type: "menclose", notation: sides.join(" "), element } : element;
  },
};

/** The last entry counts for all places behind it, hence the "none" after the last rule. */
function toInnerRules(rules: readonly number[], count: number): string {
  const last = Math.max(0, ...rules.filter((rule) => rule < count));
  const listed = last > 0 && last < count - 1 ? last + 1 : last;
  return perColumn(listed, (index) => (rules.includes(index + 1) ? "solid" : "none"));
}
