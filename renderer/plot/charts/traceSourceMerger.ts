import type { CellValue, ChartTrace, ColumnValues } from "./types.ts";

const partner = /^(.+)src$/;

/** Puts the columns of the spreadsheet into the traces that name them. */
export const traceSourceMerger = {
  mergeTraces: (traces: readonly ChartTrace[], columns: ColumnValues): readonly ChartTrace[] =>
    traces.map((trace) => {
      const merged: Record<string, unknown> = { ...trace };
      for (const [key, reference] of Object.entries(trace)) {
        const [, attribute] = key.match(partner) ?? [];
        const values = attribute && resolveReference(reference, columns);
        if (values) merged[attribute] = values;
      }
      return merged as ChartTrace;
    }),
};

function resolveReference(reference: unknown, columns: ColumnValues) {
  const getColumn = (name: unknown): readonly CellValue[] =>
    typeof name === "string" && Object.hasOwn(columns, name) ? (columns[name] ?? []) : [];
  if (typeof reference === "string") return getColumn(reference);
  return Array.isArray(reference) ? reference.map(getColumn) : undefined;
}
