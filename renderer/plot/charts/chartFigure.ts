import { columnNames, isGiven, isNumber } from "./columnNames.ts";
import { areTimes, readDates, readTimes } from "./readDates.ts";
import { spreadsheetColumns } from "./spreadsheetColumns.ts";
import type { ChartLayout, ChartTrace } from "./types.ts";

export interface ChartFigure {
  readonly traces: readonly ChartTrace[];
  readonly layout: ChartLayout;
}

interface FigureRecord {
  [key: string]: unknown;
}

/**
 * Stored figures may come from older versions of the figure schema, and the engine writes into what it
 * is given. So it gets a copy in today's terms. Lists of plain values stay the same lists: by them the
 * engine knows that the data haven't changed.
 */
export const chartFigure = {
  copy: ({ layout, traces }: ChartFigure) => ({
    traces: traces.map((trace) => copyRecord(trace) as ChartTrace & FigureRecord),
    layout: copyRecord(layout),
  }),

  /** As the engine takes it, with the colours of the page wherever the chart sets none. */
  forEngine(figure: ChartFigure, isDark: boolean) {
    const { layout, traces: dated } = showDates(chartFigure.copy(figure));
    const traces = dated.map((trace) => leaveOutErrors(trace, layout));
    return {
      data: traces.map((trace) => showLonePoints(leaveOutGaps(readShares(liftTexts(trace))))),
      layout: {
        template: isDark ? darkLook : lightLook,
        ...keepClasses(decideLegend(layout, traces), traces),
      },
    };
  },
};

/** Until somebody switches it, new charts say `null`: a legend is for the names of several traces. */
function decideLegend(layout: ChartLayout, traces: readonly ChartTrace[]): ChartLayout {
  if (layout.showlegend !== null) return layout;
  return { ...layout, showlegend: traces.length > 1 && traces.some(({ name }) => name) };
}

/** On its point a text can't be read. Where the texts come later, the engine must not have drawn any
 * before, or it goes on without them. */
function liftTexts(trace: ChartTrace): ChartTrace {
  const { mode, text, type } = trace;
  if (type !== "scatter" || (mode !== "markers+text" && mode !== "text")) return trace;
  if (text === undefined) return { ...trace, mode: mode === "text" ? "none" : "markers" };
  return mode === "text" ? trace : { textposition: "top center", ...trace };
}

/** Measured values without their errors, but for the names of categories. */
function leaveOutErrors(trace: ChartTrace, layout: ChartLayout): ChartTrace {
  const hasError = (value: unknown): boolean =>
    Array.isArray(value) ? value.some(hasError) : typeof value === "string" && value.includes("±");
  const read = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(read);
    return typeof value === "string" ? spreadsheetColumns.readValue(value) : value;
  };
  const measured = ["x", "y", "z"].filter((axis) => {
    const { type } = (layout[`${axis}axis`] ?? {}) as ChartLayout;
    return type !== "category" && hasError(trace[axis]);
  });
  if (measured.length === 0) return trace;
  return { ...trace, ...Object.fromEntries(measured.map((axis) => [axis, read(trace[axis])])) };
}

/** Along an axis the engine reads "12.5 %" and "1,204", but not in a pie. */
function readShares(trace: ChartTrace): ChartTrace {
  const { type, values } = trace;
  if (type !== "pie" || !Array.isArray(values)) return trace;
  const read = (value: unknown) =>
    typeof value === "string" ? spreadsheetColumns.readValue(value).replace(/[\s,%]/g, "") : value;
  return { ...trace, values: values.map(read) };
}

/** "10-12" is a class of measurements, and "2025-26" a season. The engine takes the first for December
 * 2010, and leaves out what can't be a date. */
function keepClasses(layout: FigureRecord, traces: readonly ChartTrace[]): ChartLayout {
  const isClass = (value: unknown) =>
    typeof value === "string" && /^\s*(\d\d?-\d+|\d{4}-(1[3-9]|[2-9]\d))\s*$/.test(value);
  const axes = (["x", "y"] as const)
    .filter((axis) => readPlaneValues(traces, axis).some(isClass))
    .map((axis) => [`${axis}axis`, { type: "category", ...(layout[`${axis}axis`] as object) }]);
  return { ...layout, ...Object.fromEntries(axes) };
}

/** Who chose categories wants the texts, and whose ends are numbers has chosen some of them. Bars would
 * become as narrow as two dates are close, so they stand at their dates only when a scale was chosen. Of
 * scales the engine has only one for dates. */
function showDates(figure: ChartFigure): ChartFigure {
  return (["x", "y"] as const).reduce((shown, axis) => {
    const { layout, traces } = shown;
    const given = (layout[`${axis}axis`] ?? {}) as ChartLayout;
    const { range, type } = given;
    const isOfNames = Array.isArray(range) && typeof range[0] === "number";
    const isOfBars = type === undefined && traces.some((trace) => trace.type === "bar");
    if (type === "category" || isOfNames || isOfBars) return shown;
    const values = readPlaneValues(traces, axis);
    const isClock = areTimes(values);
    const dates = readDates(values);
    if (!isClock && dates.size === 0) return shown;
    const form = isClock ? clockForm : {};
    const read = (own: readonly unknown[]) =>
      isClock ? readTimes(own, axis === "x") : own.map((value) => dates.get(value));
    return {
      layout: { ...layout, [`${axis}axis`]: { ...form, ...given, type: "date" } },
      traces: traces.map((trace) => {
        const own = readPlaneValues([trace], axis);
        return own.length > 0 ? { ...trace, [axis]: read(own) } : trace;
      }),
    };
  }, figure);
}

/** Without the day. */
const clockForm = {
  hoverformat: "%H:%M:%S",
  tickformatstops: [
    { dtickrange: [null, 59_999], value: "%H:%M:%S" },
    { dtickrange: [60_000, null], value: "%H:%M" },
  ],
};

/** What stands along an axis that isn't one of a scene. */
export const readPlaneValues = (
  traces: readonly ChartTrace[],
  axis: "x" | "y",
): readonly unknown[] =>
  traces.flatMap(({ [axis]: values, type }) =>
    Array.isArray(values) && !/3d|surface/.test(type) ? values : [],
  );

/** A single point without a place would take the whole mesh away. */
function leaveOutGaps(trace: ChartTrace): ChartTrace {
  const axes = ["x", "y", "z"] as const;
  const columns = axes.map((axis) => trace[axis]);
  if (trace.type !== "mesh3d" || trace.i || !columns.every(Array.isArray)) return trace;
  const hasPlace = (_: unknown, row: number) =>
    columns.every((column) => Number.isFinite(Number.parseFloat(column[row])));
  if (columns.every((column) => column.every(hasPlace))) return trace;
  const places = columns.map((column, index) => [axes[index], column.filter(hasPlace)]);
  return { ...trace, ...Object.fromEntries(places) };
}

/** A value between two gaps has no line to be seen by. */
function showLonePoints(trace: ChartTrace): ChartTrace {
  const { connectgaps, marker, mode, stackgroup, type, x, y } = trace;
  const isLine = type === "scatter" && mode === "lines" && !connectgaps && stackgroup === undefined;
  if (!isLine || !Array.isArray(y)) return trace;
  const [isAlongX, isAlongY] = [findPlaces(x), findPlaces(y)];
  const hasPoint = (row: number) => isAlongX(row) && isAlongY(row);
  const isLone = (row: number) => hasPoint(row) && !hasPoint(row - 1) && !hasPoint(row + 1);
  const size = y.map((_, row) => (isLone(row) ? 6 : 0));
  if (!size.includes(6)) return trace;
  return { ...trace, mode: "lines+markers", marker: { opacity: 1, ...(marker as object), size } };
}

/** Whether the value of a row has a place along its axis. Among numbers a text has none. */
function findPlaces(values: unknown): (row: number) => boolean {
  if (!Array.isArray(values)) return () => true;
  const areNumbers = columnNames.areNumeric(values);
  return (row) => isGiven(values[row]) && (!areNumbers || isNumber(values[row]));
}

function copyRecord(record: object): FigureRecord {
  const copy = Object.fromEntries(
    Object.entries(record).map(([key, value]) => [key, copyValue(value)]),
  );
  for (const rename of renamedParts) rename(copy);
  return copy;
}

function copyValue(value: unknown): unknown {
  if (Array.isArray(value)) return value.some(isRecord) ? value.map(copyValue) : value;
  return isRecord(value) ? copyRecord(value) : value;
}

const isRecord = (value: unknown): value is object =>
  typeof value === "object" && value !== null && !ArrayBuffer.isView(value);

/** What has another name since the third version of the engine. */
const renamedParts: readonly ((record: FigureRecord) => void)[] = [
  (record) => {
    if (typeof record.title === "string") record.title = { text: record.title };
    for (const part of ["font", "position", "side", "offset"]) {
      const value = take(record, `title${part}`);
      if (value !== undefined) record.title = { [part]: value, ...(record.title as object) };
    }
  },
  (record) => {
    const isAutomatic = take(record, "autotick");
    if (isAutomatic !== undefined) record.tickmode ??= isAutomatic ? "auto" : "linear";
  },
  (record) => {
    const direction = take(record, "bardir");
    if (direction !== undefined) record.orientation ??= direction;
  },
  (record) => {
    if (record.type !== "surface") return;
    for (const part of ["auto", "min", "max"]) {
      const value = take(record, `z${part}`);
      if (value !== undefined) record[`c${part}`] ??= value;
    }
  },
];

function take(record: FigureRecord, key: string): unknown {
  const value = record[key];
  delete record[key];
  return value;
}

const font = { family: "Arial, Helvetica, sans-serif", size: 12 };
// "2.46M" hides digits, "1.5f" few can read, and a comma is a decimal one to many.
const numbers = { exponentformat: "power", minexponent: 6 };
const separators = ".";
const colorbar = { colorbar: numbers };
// Else a title would touch the edge, which cuts its letters off.
const title = { pad: { t: 8 } };
// A stack has no gaps. Between two measured values it may go straight, but not down to 0.
const data = {
  scatter: [{ stackgaps: "interpolate" }],
  contour: [colorbar],
  heatmap: [colorbar],
  surface: [colorbar],
  mesh3d: [colorbar],
};
// A little back, or a small chart would cut off the numbers of a scene.
const camera = { eye: { x: 1.7, y: 1.7, z: 1 }, center: { x: 0, y: 0, z: -0.12 } };
// A chart that began as a pie has said nothing about axes, and its numbers need room, too.
const planeAxis = { automargin: true, ...numbers };
const lightLook = {
  data,
  layout: {
    title,
    font: { ...font, color: "#333" },
    xaxis: planeAxis,
    yaxis: planeAxis,
    separators,
    scene: { camera, xaxis: numbers, yaxis: numbers, zaxis: numbers },
  },
};

const clear = "rgba(0, 0, 0, 0)";
const darkAxis = { gridcolor: "#444", linecolor: "#888", zerolinecolor: "#777" };
const darkSceneAxis = { ...numbers, ...darkAxis };
/** On the dark page of a document. */
const darkLook = {
  data,
  layout: {
    title,
    font: { ...font, color: "#ddd" },
    paper_bgcolor: clear,
    plot_bgcolor: clear,
    xaxis: { ...planeAxis, ...darkAxis },
    yaxis: { ...planeAxis, ...darkAxis },
    separators,
    scene: { camera, xaxis: darkSceneAxis, yaxis: darkSceneAxis, zaxis: darkSceneAxis },
  },
};
