/*
 * Derives chart traces from other traces and from the rows of the spreadsheet. A table lists for
 * each kind the attributes that take data; each of these has its values under its name and the
 * columns they come from under the name with "src". Changing the kind, turning bars, choosing
 * columns and following new data all read or write these pairs. Traces are never changed in place:
 * a changed one is a new object, and an unchanged one can be known by being the same object.
 */
import { columnNames } from "../renderer/plot/charts/columnNames.ts";
import { chartTraceForms } from "../renderer/plot/charts/sampleCharts.ts";
import { spreadsheetColumns } from "../renderer/plot/charts/spreadsheetColumns.ts";
import type {
  ChartTrace,
  DataChartKind,
  SpreadsheetSource,
} from "../renderer/plot/charts/types.ts";

type Rows = SpreadsheetSource["data"];

/** An attribute that takes its values from the spreadsheet. */
export interface DataAttribute {
  readonly name: string;
  readonly label: string;
  /** A table of values: one list for each of several columns. */
  readonly isTable?: boolean;
}

interface TraceKind {
  readonly value: DataChartKind;
  readonly label: string;
  readonly data: readonly DataAttribute[];
}

const plane: readonly DataAttribute[] = [
  { name: "x", label: "X" },
  { name: "y", label: "Y" },
];
/**
 * Kinds that share this very array are the ones drawn as one trace for each column; it is compared
 * by identity further down, so a copy with equal entries would not do.
 */
const labelled = [...plane, { name: "text", label: "Text" }];
const space = [...plane, { name: "z", label: "Z" }];
/**
 * The table of values has to come first, since the first attribute tells whether a kind takes a
 * table.
 */
const table = [{ name: "z", label: "Z", isTable: true }, ...plane];

export const traceKinds: readonly TraceKind[] = [
  { value: "scatter", label: "Scatter", data: labelled },
  { value: "line", label: "Line", data: labelled },
  { value: "area", label: "Area", data: labelled },
  { value: "bar", label: "Bar", data: labelled },
  { value: "contour", label: "Contour", data: table },
  { value: "heatmap", label: "Heatmap", data: table },
  {
    value: "pie",
    label: "Pie",
    data: [
      { name: "labels", label: "Labels" },
      { name: "values", label: "Values" },
    ],
  },
  { value: "scatter3d", label: "Scatter 3D", data: [...space, { name: "text", label: "Text" }] },
  { value: "surface", label: "Surface", data: table },
  { value: "mesh3d", label: "Mesh 3D", data: space },
];

export const chartTraces = {
  /** A scatter trace is all that its lines and its filling make of it. */
  getKind({ fill, mode, stackgroup, type }: ChartTrace): DataChartKind {
    // An own key is asked for, so that a type such as "toString" isn't found on the prototype.
    // Types without a form count as scatter.
    if (type !== "scatter")
      return Object.hasOwn(chartTraceForms, type) ? (type as DataChartKind) : "scatter";
    // Asked before the mode, because an area may be drawn with the mode "lines" too.
    if (stackgroup !== undefined || (fill !== undefined && fill !== "none")) return "area";
    return mode === "lines" ? "line" : "scatter";
  },

  getDataAttributes: (kind: DataChartKind): readonly DataAttribute[] =>
    traceKinds.find(({ value }) => value === kind)?.data ?? [],

  /** The first one shows points; another one is like the last. */
  create: (traces: readonly ChartTrace[]): ChartTrace => {
    const last = traces.at(-1);
    return last ? createLike(last) : chartTraceForms.scatter;
  },

  /** Keeps the name and the columns that the new kind has a use for. */
  changeKind(trace: ChartTrace, kind: DataChartKind): ChartTrace {
    const before = chartTraces.getDataAttributes(chartTraces.getKind(trace));
    // Lying bars have their names along y. Swapped first, a bar with "A" in ysrc and "B" in xsrc
    // becomes a pie with labels from A and values from B.
    const upright = isLying(trace) ? swapAxes(trace) : trace;
    const kept = chartTraces.getDataAttributes(kind).flatMap(({ isTable, name }) => {
      // The z of a heatmap is a list for each column and the z of a 3D scatter a single one, so
      // equal names alone don't make them the same.
      const same = before.find(
        (other) => [name, sameRoles[name]].includes(other.name) && other.isTable === isTable,
      );
      return same
        ? [
            [name, upright[same.name]],
            [`${name}src`, upright[`${same.name}src`]],
          ]
        : [];
    });
    const entries = [["name", trace.name], ["meta", trace.meta], ...kept] as const;
    // Undefined entries are left out, or they would wipe out what the form of the new kind brings
    // along.
    return {
      ...chartTraceForms[kind],
      ...Object.fromEntries(entries.filter(([, value]) => value !== undefined)),
    };
  },

  /** Lying bars go along the other axis, so the names and the values of all traces change places. */
  turnBars: (traces: readonly ChartTrace[], orientation: unknown): readonly ChartTrace[] =>
    traces.map((trace) => {
      // Scatter traces, lines and areas among them, don't store a direction and are swapped at
      // every call. Call this only when the orientation changes; a second call with the same one
      // would swap them back, while bars are left alone.
      if (trace.type === "scatter") return swapAxes(trace);
      const isTurned = trace.type === "bar" && isLying(trace) !== (orientation === "h");
      return isTurned ? { ...swapAxes(trace), orientation } : trace;
    }),

  /** One column, or several for a table. None leaves the attribute without data. */
  setColumns(
    trace: ChartTrace,
    { isTable, name }: DataAttribute,
    columns: readonly string[],
  ): ChartTrace {
    // The old values go together with their columns, or they would stay as data that belong to no
    // column.
    const { [name]: _values, [`${name}src`]: _columns, ...rest } = trace;
    const reference = isTable ? columns : columns[0];
    return {
      ...rest,
      type: trace.type,
      ...(columns.length > 0 && { [`${name}src`]: reference }),
    };
  },

  /** Traces that show all columns of the data, the first one along the axis, go on doing so. */
  followData(traces: readonly ChartTrace[], before: Rows, after: Rows): readonly ChartTrace[] {
    // Matching traces come back from showAll as the same objects, so identity tells whether the
    // chart shows just these columns. Kinds it can't handle get their own list back, count as
    // shown both before and after, and so stay as they are.
    const isShownIn = (rows: Rows) => isSame(showAll(traces, rows), traces);
    return isShownIn(before) && !isShownIn(after) ? showAll(traces, after) : traces;
  },

  /** For the document. Values that come from the spreadsheet aren't stored twice; the names of their
   * columns are told. */
  extractTracesInfo: (traces: readonly ChartTrace[]): readonly ChartTrace[] =>
    traces.map((trace) => {
      // With xsrc set, x is left out, while xsrc itself stays. A zsrc of B and C is told as
      // "Column: B - Column: C" under z.
      const stored = Object.entries(trace).filter(([key]) => trace[`${key}src`] === undefined);
      const references = stored.filter(([key]) => /.src$/.test(key));
      const columnNames = references.map(([key, columns]) => [
        key.replace(/src$/, ""),
        [columns]
          .flat()
          .map((column) => `Column: ${column}`)
          .join(" - "),
      ]);
      const meta = {
        ...(trace.meta as object | undefined),
        columnNames: Object.fromEntries(columnNames),
      };
      return { ...Object.fromEntries(stored), type: trace.type, meta };
    }),
};

const isSame = (some: readonly ChartTrace[], others: readonly ChartTrace[]): boolean =>
  some.length === others.length && some.every((trace, index) => trace === others[index]);

function showAll(traces: readonly ChartTrace[], rows: Rows): readonly ChartTrace[] {
  const [first] = traces;
  const hasNumber = (column: number) =>
    rows.some(({ [column]: text = "" }) => text !== "" && spreadsheetColumns.isNumber(`${text}`));
  // The first column counts even without numbers, as it may hold the names along the axis; another
  // one needs at least one number, so columns of notes get no trace.
  const columns = (rows[0] ?? []).flatMap((_, index) =>
    index === 0 || hasNumber(index) ? [spreadsheetColumns.getColumnName(index)] : [],
  );
  if (!first || columns.length === 0) return traces;
  const attributes = chartTraces.getDataAttributes(chartTraces.getKind(first));
  let wanted: readonly Readonly<Record<string, unknown>>[];
  if (attributes[0]?.isTable) {
    const [head = []] = rows;
    const edge = rows.slice(1).map(([text]) => text);
    // The first column goes along the axis if it has no numbers, or if its numbers and the head
    // are judged to be names. It is then left out of the table; a sole column stays in it, or
    // nothing would be drawn.
    const hasNames = columns.length > 1 && (!hasNumber(0) || columnNames.areNumbers(edge, head));
    wanted = [{ xsrc: hasNames ? "A" : undefined, zsrc: columns.slice(Number(hasNames)) }];
  } else if (attributes !== labelled || isLying(first)) return traces;
  else if (columns.length === 1) wanted = [{ ysrc: "A", x0: 1 }];
  else wanted = columns.slice(1).map((ysrc) => ({ xsrc: "A", ysrc }));
  // As text, lists of columns compare by what they hold, and a missing entry equals an undefined
  // one.
  const namesOf = ({ xsrc, ysrc, zsrc }: Readonly<Record<string, unknown>>) =>
    JSON.stringify([xsrc, ysrc, zsrc]);
  // A trace with the same columns is kept with all its settings. With A and B shown, numbers in a
  // new column C add a trace of C over A; traces of columns no longer wanted drop out.
  return wanted.map(
    (names) =>
      traces.find((trace) => namesOf(trace) === namesOf(names)) ?? {
        ...(names.zsrc ? first : createLike(first)),
        ...names,
      },
  );
}

/** Points, lines or both, as the other one. */
function createLike(trace: ChartTrace): ChartTrace {
  // Only the mode is taken over, so a new trace doesn't get the name or the columns of the other.
  const form = chartTraceForms[chartTraces.getKind(trace)];
  return trace.mode === undefined ? form : { ...form, mode: trace.mode };
}

const isLying = ({ orientation, type }: ChartTrace): boolean =>
  type === "bar" && orientation === "h";

/** What a pie calls otherwise. */
const sameRoles: Readonly<Record<string, string>> = {
  labels: "x",
  values: "y",
  x: "labels",
  y: "values",
};

function swapAxes({ x, xsrc, y, ysrc, ...trace }: ChartTrace): ChartTrace {
  const swapped = Object.entries({ x: y, xsrc: ysrc, y: x, ysrc: xsrc });
  // A trace with ysrc alone ends up with xsrc alone, without keys that hold undefined.
  const present = swapped.filter(([, value]) => value !== undefined);
  return { ...trace, type: trace.type as string, ...Object.fromEntries(present) };
}
