// What a new chart shows, until it gets data of its own.

import type {
  ChartLayout,
  ChartTrace,
  DataChart,
  DataChartKind,
  SpreadsheetSource,
} from "./types.ts";

/** How a trace of each kind begins, in new charts and in the chart editor. */
export const chartTraceForms: { readonly [Kind in DataChartKind]: ChartTrace } = {
  scatter: { type: "scatter", mode: "markers" },
  line: { type: "scatter", mode: "lines" },
  area: { type: "scatter", mode: "lines", stackgroup: 1 },
  bar: { type: "bar", orientation: "v" },
  contour: { type: "contour", autocolorscale: true },
  heatmap: { type: "heatmap", autocolorscale: true },
  pie: { type: "pie" },
  surface: { type: "surface" },
  mesh3d: { type: "mesh3d" },
  scatter3d: { type: "scatter3d", mode: "markers" },
};

type Rows = SpreadsheetSource["data"];

interface SampleChart {
  /**
   * Numbers stay numbers here; toTexts turns them into texts for the spreadsheet.
   */
  readonly rows: readonly (readonly (number | string)[])[];
  /** What each trace adds to its form: the columns, most of all. */
  readonly traces: readonly { readonly [attribute: string]: unknown }[];
  readonly layout?: ChartLayout;
}

/**
 * Where a sample and the form of its kind set the same attribute, the sample wins. Several kinds
 * share one layout, so each chart gets a deep copy: otherwise a change to one chart's layout would
 * reach later ones.
 */
export function createSampleChart(type: DataChartKind): DataChart {
  const { layout, rows, traces } = sampleCharts[type];
  return {
    type,
    traces: traces.map((attributes) => ({ ...chartTraceForms[type], ...attributes })),
    layout: structuredClone(layout ?? plane),
    jexcelSource: {
      data: toTexts(rows),
      columns: (rows[0] ?? []).map(() => ({ width: 70 })),
    },
  };
}

/** The data of a new chart, if they are what new ones leave uncovered. An entry by mistake makes them no
 * data of one's own; beside them that is a single sign. */
export function findSample(data: Rows, written: Rows): Rows | undefined {
  // Scatter, line and area have equal rows, so a match tells the texts but not the kind.
  const samples = Object.values(sampleCharts).map(({ rows }) => toTexts(rows));
  return samples.find((sample) => {
    let [same, changed] = [0, 0];
    // Goes to the end of the longer one, so rows added below a sample count as well.
    for (const row of Array(Math.max(data.length, sample.length)).keys()) {
      const [texts = [], given = []] = [data[row], sample[row]];
      for (const column of Array(Math.max(texts.length, given.length)).keys()) {
        // A covered cell counts neither as changed nor as the same.
        if (written[row]?.[column] !== undefined) continue;
        const [text = "", before = ""] = [texts[column], given[column]];
        // Two signs or more where the sample is empty are data of one's own; a single one goes on
        // to count as a change.
        if (!before && `${text ?? ""}`.length > 1) return false;
        if (text !== before) changed += 1;
        else if (text) same += 1;
      }
    }
    // One edit among the 24 cells of scatter leaves 23 the same, which is still the sample; a
    // second edit ends that. If every cell is covered, both counts are 0 and nothing is found.
    return changed <= 1 && same > changed;
  });
}

const toTexts = (rows: SampleChart["rows"]) => rows.map((row) => row.map(String));

// The margins grow with what stands in them.
const plane: ChartLayout = {
  margin: { l: 40, r: 20, t: 20, b: 30 },
  title: { automargin: true, yref: "container" },
  xaxis: { automargin: true },
  yaxis: { automargin: true },
  showlegend: null,
};
const space: ChartLayout = {
  margin: { l: 0, r: 0, t: 0, b: 0 },
  title: { automargin: true, yref: "container" },
};

const countTo = (count: number) => Array.from({ length: count }, (_, index) => index);
const round = (value: number) => Math.round(value * 100) / 100;

/** Values of a function at the whole numbers of a square, one column for each x. */
const grid = (size: number, compute: (x: number, y: number) => number) =>
  countTo(size).map((y) => countTo(size).map((x) => round(compute(x, y))));
/**
 * One letter for each column, so the size may be 26 at most; 12 ends at "L".
 */
const gridColumns = (size: number) => countTo(size).map((index) => String.fromCharCode(65 + index));

const measured = [
  [1, 2.1, 1.2],
  [2, 3.4, 1.9],
  [3, 3.9, 3.1],
  [4, 5.6, 3.4],
  [5, 6.2, 4.8],
  [6, 7.9, 5.1],
  [7, 8.3, 6.6],
  [8, 9.8, 6.9],
];
/**
 * Both traces take x from column A, so rows drawn with them need three columns.
 */
const bothColumns = [
  { xsrc: "A", ysrc: "B" },
  { xsrc: "A", ysrc: "C" },
];
/**
 * A peak of almost 10 at x = 5, y = 4 beside a hollow: at x = 2, y = 0 it is 0.44 - 4, rounded to
 * -3.56.
 */
const hill = (x: number, y: number) =>
  10 * Math.exp(-((x - 5) ** 2 + (y - 4) ** 2) / 8) - 4 * Math.exp(-((x - 2) ** 2 + y ** 2) / 5);

/**
 * Built while the module loads, so the constants and helpers used here must stand above it. Its
 * keys are also the kinds that plotTraceFactory accepts besides "3d-func".
 */
export const sampleCharts: { readonly [Kind in DataChartKind]: SampleChart } = {
  scatter: { rows: measured, traces: bothColumns },
  line: { rows: measured, traces: bothColumns },
  area: { rows: measured, traces: bothColumns },
  bar: {
    rows: [
      ["Spring", 20, 12],
      ["Summer", 14, 18],
      ["Autumn", 23, 29],
      ["Winter", 25, 16],
    ],
    traces: bothColumns,
  },
  contour: { rows: grid(9, hill), traces: [{ zsrc: gridColumns(9) }] },
  heatmap: { rows: grid(7, (x, y) => x * y - x - y), traces: [{ zsrc: gridColumns(7) }] },
  pie: {
    rows: [
      ["Oxygen", 46],
      ["Silicon", 28],
      ["Aluminium", 8],
      ["Iron", 6],
      ["Other", 12],
    ],
    traces: [{ labelssrc: "A", valuessrc: "B" }],
    layout: { margin: { l: 20, r: 20, t: 20, b: 20 }, title: plane.title },
  },
  surface: {
    rows: grid(12, hill),
    traces: [{ zsrc: gridColumns(12), showscale: false }],
    layout: space,
  },
  mesh3d: {
    rows: countTo(60).map((index) => {
      // The root makes the area grow evenly with the index, and 2.4 radians is close to the golden
      // angle, so the points cover the disc without forming spokes. The last radius is about 3.14,
      // where the cosine brings the height from 4 down to -4.
      const [radius, angle] = [Math.sqrt(index / 6), index * 2.4];
      const [x, y] = [radius * Math.cos(angle), radius * Math.sin(angle)];
      return [round(x), round(y), round(4 * Math.cos(radius))];
    }),
    traces: [{ xsrc: "A", ysrc: "B", zsrc: "C" }],
    layout: space,
  },
  scatter3d: {
    rows: countTo(40).map((index) => {
      // A helix of radius 3: a turn takes about 25 points, so 40 make one and a half, rising from
      // 0 to 4.88.
      const angle = index / 4;
      return [round(3 * Math.cos(angle)), round(3 * Math.sin(angle)), round(index / 8)];
    }),
    traces: [{ xsrc: "A", ysrc: "B", zsrc: "C", marker: { size: 4 } }],
    layout: space,
  },
};
