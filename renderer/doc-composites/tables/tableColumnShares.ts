import type { TableBlock } from "../../model/tables/tableBlock.ts";

/** Of a line of text on an ordinary page, in pixels. */
export const usualWidth = 660;
const minimumWidth = 10;

/**
 * What part of the table each column takes, as the page shows it. A table that isn't drawn, such as
 * one far out of sight in a long document, has only the widths that were set.
 */
export function getColumnShares(table: TableBlock): readonly number[] {
  const widths = measureColumns(table) ?? estimateColumns(table);
  const sum = widths.reduce((total, width) => total + width, 0);
  return widths.map((width) => width / sum);
}

function measureColumns({ column, id }: TableBlock): readonly number[] | undefined {
  if (typeof document === "undefined") return undefined;
  const selector = `table[data-table-id="${CSS.escape(id)}"]`;
  const rows = document.querySelector<HTMLTableElement>(selector)?.tBodies[0]?.rows ?? [];
  const edges = new Map<number, number>();
  for (const cell of [...rows].flatMap(({ cells }) => [...cells])) {
    const index = Number(cell.dataset.cindex);
    const { left, right } = cell.getBoundingClientRect();
    edges.set(index, left);
    edges.set(index + cell.colSpan, right);
  }
  const known = [...edges].sort(([a], [b]) => a - b);
  // Columns between which no cell begins or ends share what they take together.
  const widths = known.slice(1).flatMap(([index, position], before) => {
    const [from, start] = known[before] as [number, number];
    return new Array<number>(index - from).fill((position - start) / (index - from));
  });
  // The page may show another version of the table, or keep it in a hidden tab.
  return widths.length === column && widths.every((width) => width > 0) ? widths : undefined;
}

function estimateColumns({ column, columnWidths, style }: TableBlock): readonly number[] {
  const widths = Array.from({ length: column }, (_, index) => columnWidths?.[index] || undefined);
  const set = widths.filter((width) => width !== undefined);
  const rest = (style?.width || usualWidth) - set.reduce((sum, width) => sum + width, 0);
  const automatic = Math.max(minimumWidth, rest / (column - set.length));
  return widths.map((width) => width ?? automatic);
}
