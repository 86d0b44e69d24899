import { columnNames } from "./columnNames.ts";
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
      if (Array.isArray(trace.zsrc)) return { ...trace, ...arrangeTable(data, columns) };
      const values = data.values ?? (trace.orientation === "h" ? data.x : data.y) ?? [];
      const name = columnNames.find(data, values, columns);
      if (name === undefined) return { ...trace, ...data };
      const rows = Object.entries(data).map(([key, values]) => [key, values.slice(1)]);
      return { name, ...trace, ...Object.fromEntries(rows) };
    }),
};

type Values = readonly unknown[];

/** Each column of a table is drawn as a row: the names above the columns stand along y, and those before
 * the rows along x, also where the user has chosen them for y. */
function arrangeTable({ z, ...others }: Readonly<Record<string, Values>>, sheet: ColumnValues) {
  const all = z as readonly Values[];
  const columns = all.slice(0, all.findLastIndex(({ length }) => length > 0) + 1);
  const ofNumbers = columns.filter(([, ...values]) => columnNames.areNumeric(values));
  const hasNames =
    ofNumbers.length > 0 &&
    ofNumbers.every((column) => columnNames.find({ ...others, column }, column, sheet));
  const cut = (values: Values) => (hasNames ? values.slice(1) : values);
  const rows = columns.map(cut);
  const { x, y, ...rest } = Object.fromEntries(
    Object.entries(others).map(([key, values]) => [key, cut(values)]),
  );
  const isAsLong = y?.length === Math.max(...rows.map(({ length }) => length));
  const isOfRows = isAsLong && (hasNames || y?.length !== rows.length);
  const isOfColumns = y?.length === rows.length && !isOfRows;
  const along = x ?? (isOfRows ? y : undefined);
  // Rows with the same name would cover one another.
  const names = new Set(hasNames ? columns.map(([name]) => columnNames.clean(name)) : []);
  const across = isOfColumns ? y : names.size === rows.length ? [...names] : undefined;
  return { ...rest, z: rows, ...(along && { x: along }), ...(across && { y: across }) };
}

function resolveReference(reference: unknown, columns: ColumnValues) {
  const getColumn = (name: unknown): readonly CellValue[] =>
    typeof name === "string" && Object.hasOwn(columns, name) ? (columns[name] ?? []) : [];
  if (typeof reference === "string") return getColumn(reference);
  return Array.isArray(reference) ? reference.map(getColumn) : undefined;
}
