import { spreadsheetColumns } from "./spreadsheetColumns.ts";
import type { CellValue, ChartTrace, ColumnValues } from "./types.ts";

const partner = /^(.+)src$/;

/** Puts the columns of the spreadsheet into the traces that name them. */
export const traceSourceMerger = {
  mergeTraces: (traces: readonly ChartTrace[], columns: ColumnValues): readonly ChartTrace[] =>
    traces.map((trace) => {
      const data: Record<string, readonly unknown[]> = {};
      for (const [key, reference] of Object.entries(trace)) {
        const [, attribute] = key.match(partner) ?? [];
        const values = attribute && resolveReference(reference, columns);
        if (values) data[attribute] = values;
      }
      const name = findName(data, trace.orientation === "h" ? data.x : data.y);
      if (name === undefined) return { ...trace, ...data };
      const rows = Object.entries(data).map(([key, values]) => [key, values.slice(1)]);
      return { name, ...trace, ...Object.fromEntries(rows) };
    }),
};

/** Data from elsewhere mostly begin with a row of names. */
function findName(
  data: Readonly<Record<string, readonly unknown[]>>,
  [name, ...values]: readonly unknown[] = [],
): string | undefined {
  const isNumber = (value: unknown) =>
    value === undefined || spreadsheetColumns.isNumber(`${value}`);
  const isHeader =
    typeof name === "string" &&
    !isNumber(name) &&
    values.some((value) => value !== undefined) &&
    values.every(isNumber) &&
    Object.values(data).every(([first]) => first === undefined || typeof first === "string");
  return isHeader ? name : undefined;
}

function resolveReference(reference: unknown, columns: ColumnValues) {
  const getColumn = (name: unknown): readonly CellValue[] =>
    typeof name === "string" && Object.hasOwn(columns, name) ? (columns[name] ?? []) : [];
  if (typeof reference === "string") return getColumn(reference);
  return Array.isArray(reference) ? reference.map(getColumn) : undefined;
}
