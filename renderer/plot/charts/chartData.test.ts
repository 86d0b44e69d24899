/*
 * Follows the cells of a spreadsheet on their way into a chart: texts become columns of values,
 * traces take the columns they name, and the figure is prepared for the engine. The first tests
 * check the converter and the merger, the later ones mainly the prepared figure, and some run
 * through two of these stages. They compare plain data, so no chart is drawn. Where a test asks
 * for the very same list with `toBe`, a copy with equal values would fail.
 */
import { expect, test } from "vitest";
import { chartFigure } from "./chartFigure.ts";
import { spreadsheetColumns } from "./spreadsheetColumns.ts";
import { spreadsheetSourceConverter } from "./spreadsheetSourceConverter.ts";
import { traceSourceMerger } from "./traceSourceMerger.ts";
import type { ChartLayout, ChartTrace } from "./types.ts";

test("columns are named as in every spreadsheet", () => {
  // Letters have no zero: one letter covers 0 to 25, two cover 26 to 701 (26 × 26 = 676 names),
  // and three cover 702 to 18277. 1352 lies 650 after AAA, and 650 = 25 × 26 moves the middle
  // letter to Z, which gives AZA.
  const names = [0, 25, 26, 51, 52, 701, 702, 1352, 18277].map(spreadsheetColumns.getColumnName);
  expect(names).toEqual(["A", "Z", "AA", "AZ", "BA", "ZZ", "AAA", "AZA", "ZZZ"]);
  // The row comes first, and both count from zero.
  expect(spreadsheetColumns.getCellName(0, 1)).toBe("B1");
});

// Texts become numbers only if the whole column allows it: "1" stays a text beside "x". Blank
// cells at the end are dropped, while those before a value stay as undefined, so that values keep
// their rows.
test.each([
  { cells: ["1", " ", "3"], values: [1, undefined, 3] },
  { cells: ["", "", " 5e1 "], values: [undefined, undefined, 50] },
  { cells: ["a", "", ""], values: ["a"] },
  { cells: ["1", "", "x"], values: ["1", undefined, "x"] },
  // Formulas have the value that the chart editor computed last, also when that is zero.
  { cells: ["2", "=A1*2", "=A1-2", "=Z9"], values: ["2", 4, 0, undefined] },
])("a column of $cells", ({ cells, values }) => {
  const source = { data: cells.map((cell) => [cell]), columns: [] };
  // The map is keyed by cell name, so the second cell of the column is A2. The formula in A4 has
  // no entry and comes out as undefined, whereas the 0 of A3 has to survive.
  const calculatedMap = cells.includes("=A1*2") ? { A2: 4, A3: 0 } : undefined;
  const { dataSources } = spreadsheetSourceConverter.spreadsheetToDataSources(
    source,
    calculatedMap,
  );
  expect(dataSources).toEqual({ A: values });
});

// The outer brackets hold the arguments of a case: the first passes no rows, the second a single
// row without cells.
test.each([[[]], [[[]]]])("an empty spreadsheet %j has no columns", (data) => {
  const sources = spreadsheetSourceConverter.spreadsheetToDataSources({ data, columns: [] });
  expect(sources).toEqual({ dataSources: {}, dataSourceOptions: [] });
});

test("traces get the columns they name, and stay as they are stored", () => {
  const columns = { A: [1, 2], B: [3, 4] };
  // Q is no column, so its stored y gives way to an empty list. "constructor" is a name that plain
  // objects inherit, and it must not pass for a column either. `colorsrc` and `src` have no effect
  // here.
  const traces = [
    { type: "scatter", xsrc: "A", ysrc: "Q", y: [9], marker: { colorsrc: "A" } },
    { type: "heatmap", zsrc: ["B", "constructor", "A"], src: "A" },
  ];
  // Taken before the merge, to show afterwards that the merger didn't write into its input.
  const stored = structuredClone(traces);
  expect(traceSourceMerger.mergeTraces(traces, columns)).toEqual([
    { ...stored[0], x: [1, 2], y: [] },
    { ...stored[1], z: [[3, 4], [], [1, 2]] },
  ]);
  expect(traces).toEqual(stored);
});

// If the first row holds names, x and y both lose it, so their points stay paired; otherwise both
// stay whole. The neighbouring column matters: "Level" beside "Time" is a name although "broken"
// stands among its numbers, but "broken" beside 9:00 is a value of the first point and stays.
test.each([
  [
    { A: ["Year", "2020"], B: ["GDP", "1.5"] },
    { name: "GDP", x: ["2020"], y: ["1.5"] },
  ],
  [
    { A: ["Year", "2020"], B: ["a", "b"] },
    { x: ["Year", "2020"], y: ["a", "b"] },
  ],
  [
    { A: [2019, 2020], B: ["n/a", "1.5"] },
    { x: [2019, 2020], y: ["n/a", "1.5"] },
  ],
  [
    { A: ["0-5", "5-10"], B: ["1,204", "812"] },
    { x: ["0-5", "5-10"], y: ["1,204", "812"] },
  ],
  [
    { A: ["Time", "9:00", "9:05", "9:20"], B: ["Level", "12.5", "n.d.", "9.2"] },
    { name: "Level", x: ["9:00", "9:05", "9:20"], y: ["12.5", "n.d.", "9.2"] },
  ],
  [
    { A: ["Blank", "X", "Y", "Z"], B: ["n.d.", "7", "n.d.", "9"] },
    { x: ["Blank", "X", "Y", "Z"], y: ["n.d.", "7", "n.d.", "9"] },
  ],
  [
    { A: ["A", "B", "C", "D"], B: ["< 5", "7", "< 2", "9"] },
    { x: ["A", "B", "C", "D"], y: ["< 5", "7", "< 2", "9"] },
  ],
  [
    { A: ["Ana", "Ben", "Cy", "Di"], B: ["absent", "5", "sick", "7"] },
    { x: ["Ana", "Ben", "Cy", "Di"], y: ["absent", "5", "sick", "7"] },
  ],
  [
    { A: ["Region", "North", "South"], B: ["≤ 18", "7", "< 5"], C: ["> 18", "12", "9"] },
    { name: "≤ 18", x: ["North", "South"], y: ["7", "< 5"] },
  ],
  [
    { A: ["Region", "North", "South"], B: ["Na", "7", "n/a"] },
    { name: "Na", x: ["North", "South"], y: ["7", "n/a"] },
  ],
  [
    { A: ["Time", "9:00", "9:05", "9:20"], B: ["Level", "12.5", "broken", "9.2"] },
    { name: "Level", x: ["9:00", "9:05", "9:20"], y: ["12.5", "broken", "9.2"] },
  ],
  [
    { A: ["9:00", "9:05", "9:20"], B: ["broken", "12.5", "9.2"] },
    { x: ["9:00", "9:05", "9:20"], y: ["broken", "12.5", "9.2"] },
  ],
  [
    { A: ["Time", "9:00", "9:05", "9:20"], B: ["State", "on", "off", "?", "3"] },
    { x: ["Time", "9:00", "9:05", "9:20"], y: ["State", "on", "off", "?", "3"] },
  ],
])("the names above numbers are none of the data: %j", (columns, shown) => {
  const trace = { type: "scatter", xsrc: "A", ysrc: "B" };
  expect(traceSourceMerger.mergeTraces([trace], columns)).toEqual([{ ...trace, ...shown }]);
  // A trace's own name wins over the one in the column, but the row of names is left out just the
  // same.
  const named = { ...trace, name: "own" };
  expect(traceSourceMerger.mergeTraces([named], columns)).toEqual([
    { ...trace, ...shown, name: "own" },
  ]);
});

// A number in the first row can be a name or a value: 2019 above 5 and 8 is a name, while 20 above
// 14, beside Spring and Summer, is a value. The last three cases name nothing, so their expected
// text begins with a comma.
test.each([
  ["Region 2019 2020 Change|North 5 6 1|South 8 7 -1", "2019,5,8"],
  ["Region 1990 2000 2010|North 5 6 7", "1990,5"],
  ["Age 20 30|2019 5 6|2020 8 7", "20,5,8"],
  ["- 2019|North 5", "2019,5"],
  // As spreadsheets mark a text
  ["Region '20|North 5", "20,5"],
  ["Spring 20 30|Summer 14 18", ",20,14"],
  ["Rent 1900 2000|Food 400 450", ",1900,400"],
  ["2018 2019 2020|1 5 6", ",2019,5"],
])("years and ages above a column name it, where they can't be data: %s", (table, shown) => {
  // Bars part the rows and blanks the cells. A lone hyphen stands for an empty cell, while "-1"
  // stays a number.
  const data = table.split("|").map((row) => row.split(" ").map((text) => text.replace(/^-$/, "")));
  const { dataSources } = spreadsheetSourceConverter.spreadsheetToDataSources({
    data,
    columns: [],
  });
  // The same column serves once as y and once as the lengths of horizontal bars, and must be read
  // alike on both axes.
  for (const [values, trace] of Object.entries({
    y: { type: "scatter", xsrc: "A", ysrc: "B" },
    x: { type: "bar", orientation: "h", xsrc: "B", ysrc: "A" },
  })) {
    const [merged] = traceSourceMerger.mergeTraces([trace], dataSources);
    // The list is joined with commas: the name 2019 and the values 5 and 8 give "2019,5,8", and a
    // missing name leaves nothing before the first comma.
    expect(`${[merged?.name, merged?.[values]]}`).toBe(shown);
  }
});

// Each column is a row of the picture.
const z = [
  ["50", "0", "7"],
  ["30", "45", "8"],
];
// B and C make two rows of three values, so y has room for two names and x for three. Cat and dog
// fit along y; with bird the list moves to x, and the heads b32 and b64 name the rows.
test.each([
  [{ xsrc: "A" }, { A: ["lr", "1", "2", "3"] }, { x: ["1", "2", "3"], y: ["b32", "b64"] }],
  [{}, {}, { y: ["b32", "b64"] }],
  [{ ysrc: "A" }, { A: [undefined, "cat", "dog"] }, { y: ["cat", "dog"] }],
  // Names of rows don't belong along y.
  [
    { ysrc: "A" },
    { A: [undefined, "cat", "dog", "bird"] },
    { x: ["cat", "dog", "bird"], y: ["b32", "b64"] },
  ],
  [
    { ysrc: "A" },
    { A: [undefined, "cat", "dog", "bird"], D: ["b96", "1", "2", "3"] },
    { x: ["cat", "dog", "bird"], y: ["b32", "b64", "b96"], z: [...z, ["1", "2", "3"]] },
  ],
])("a table has its names along its axes: %j", (sources, names, axes) => {
  const columns = {
    B: ["b32", ...(z[0] as string[])],
    C: ["b64", ...(z[1] as string[])],
    ...names,
  };
  // D exists only in the last case. Missing at the end of the list, it adds no empty row to z,
  // unlike the unknown name between two columns in the test of the merger above.
  const trace = { type: "heatmap", zsrc: ["B", "C", "D"], ...sources };
  expect(traceSourceMerger.mergeTraces([trace], columns)).toEqual([{ ...trace, z, ...axes }]);
});

test("a mesh is drawn without the points that lack a value", () => {
  // Row 0 has no number in z and row 1 none in y. Both rows leave all three lists, so the
  // remaining coordinates still belong together.
  const trace = { type: "mesh3d", x: [1, 2, 3, 4], y: [5, undefined, 7, 8], z: ["z", 1, 2, 3] };
  const { data } = chartFigure.forEngine({ traces: [trace], layout: {} }, false);
  expect(data).toEqual([{ type: "mesh3d", x: [3, 4], y: [7, 8], z: [2, 3] }]);
});

test("a value between two gaps of a line is a point", () => {
  const line = { type: "scatter", mode: "lines", x: [1, 2, 3, 4, 5, 6] };
  const draw = (...y: readonly unknown[]) =>
    chartFigure.forEngine({ traces: [{ ...line, y }], layout: {} }, false).data[0];
  // Rows 0 and 2 have no neighbour with a value and get markers of size 6. Rows 4 and 5 are joined
  // by a line, so their size is 0.
  const lone = { mode: "lines+markers", marker: { size: [6, 0, 6, 0, 0, 0] } };
  expect(draw(1, undefined, 0, undefined, 5, 6)).toMatchObject(lone);
  // Among numbers, texts such as "n.d." count as gaps.
  expect(draw("1", "n.d.", "0", "< 5", "5", "6")).toMatchObject(lone);
  expect(draw(1, 2, 3, 4, 5, 6)?.mode).toBe("lines");
  // In a column of texts each text has a place, so only the undefined cell is a gap, and it leaves
  // the first value alone.
  expect(draw("low", undefined, "high", "low", "high", "low")?.mode).toBe("lines+markers");
  expect(draw("low", "high", "low", "high", "low", "high")?.mode).toBe("lines");
});

test("a legend follows the names until somebody switches it", () => {
  const [named, unnamed] = [{ type: "bar", name: "Cats" }, { type: "bar" }];
  const show = (showlegend: unknown, ...traces: readonly ChartTrace[]) => {
    const { layout } = chartFigure.forEngine({ traces, layout: { showlegend } }, false);
    return (layout as ChartLayout).showlegend;
  };
  // `null` leaves the choice to the figure: two traces with one name between them are enough.
  expect(show(null, named, unnamed)).toBe(true);
  expect(show(null, unnamed, unnamed)).toBe(false);
  expect(show(null, named)).toBe(false);
  expect(show(false, named, named)).toBe(false);
  expect(show(true, unnamed)).toBe(true);
});

test("texts stand above their points, once there are some", () => {
  const trace = { type: "scatter", mode: "markers+text" };
  const traces = [trace, { ...trace, text: ["a"] }];
  expect(chartFigure.forEngine({ traces, layout: {} }, false).data).toMatchObject([
    { mode: "markers" },
    { mode: "markers+text", textposition: "top center" },
  ]);
});

// "2025-26" can't be a month, since 26 is above 12, but "2025-12" can. "10-12-05" has three parts
// and isn't a class.
test.each([
  ["10-12", "category"],
  ["2025-26", "category"],
  ["2025-12", undefined],
  ["10-12-05", undefined],
])("an axis with %s has the type %s", (text, type) => {
  const traces = [{ type: "bar", x: ["Class", text], y: [1, 2] }];
  const { layout } = chartFigure.forEngine({ traces, layout: {} }, false);
  expect((layout as { xaxis?: { type?: string } }).xaxis?.type).toBe(type);
});

// One date can settle the order for its whole column: 14 is no month, so 05/03/2026 below
// 14/03/2026 is the 5th of March. One impossible date, such as 31.02.2026, leaves the whole column
// as it is.
test.each([
  [
    ["14/03/2026", undefined, "05/03/2026"],
    ["2026-03-14", undefined, "2026-03-05"],
  ],
  [
    ["03/14/26 8:30", "3/5/26"],
    ["2026-03-14 8:30", "2026-03-05"],
  ],
  [
    ["05.03.26", "06.03.98"],
    ["2026-03-05", "1998-03-06"],
  ],
  [["5-Mar-26", "14-Dec-2026"], undefined],
  [
    ["5-Mar-26", "14-Dec-26"],
    ["2026-03-05", "2026-12-14"],
  ],
  // The month is unclear, or some are no dates.
  [["05/03/2026", "06/03/2026"], undefined],
  [["14/03/26", "15/03/26"], undefined],
  [["31.02.2026", "14.03.2026"], undefined],
  [["14.03.2026", "later"], undefined],
  [["1.2.10", "1.2.11"], undefined],
  [[14, 2026], undefined],
])("the engine knows %j as %j", (x, dates) => {
  const show = (type: string, axis?: string) => {
    const layout = { xaxis: { type: axis } };
    return chartFigure.forEngine({ traces: [{ type, x, y: [1, 2, 3] }], layout }, false).data[0]?.x;
  };
  expect(show("scatter")).toEqual(dates ?? x);
  expect(show("scatter", "category")).toBe(x);
  // Bars without a chosen scale keep their texts; with the type "date" they are converted like
  // points.
  expect(show("bar")).toBe(x);
  expect(show("bar", "date")).toEqual(dates ?? x);
});

// The digit before a time is the day. From 22:00 to 8:00 the list passes midnight, but from 9:00
// to 8:00 it is merely unsorted and stays on day 1. "2:1" and "24:00" are no clock times, and then
// the list stays unchanged.
test.each([
  ["9:05 19:00:30", "1 09:05|1 19:00:30"],
  ["22:30 23:40 0:20 6:00", "1 22:30|1 23:40|2 00:20|2 06:00"],
  ["8:00 16:00 0:00 8:00", "1 08:00|1 16:00|2 00:00|2 08:00"],
  ["9:00 22:00 8:00", "1 09:00|1 22:00|2 08:00"],
  ["17:00 19:00 8:00 10:00", "1 17:00|1 19:00|2 08:00|2 10:00"],
  // Times of day in any order
  ["9:10 14:00 10:30 16:20", "1 09:10|1 14:00|1 10:30|1 16:20"],
  ["9:00 8:00 10:00", "1 09:00|1 08:00|1 10:00"],
  ["6:40 7:05 5:50", "1 06:40|1 07:05|1 05:50"],
  ["7:00 22:00 9:00 21:00 8:00", "1 07:00|1 22:00|1 09:00|1 21:00|1 08:00"],
  ["2:1 3:0", undefined],
  ["19:00 24:00", undefined],
])("the clock times %s have the distances between them", (times, shown) => {
  const x = times.split(" ");
  const show = (type: string, axis?: string) => {
    const traces = [{ type, x, y: [1, 2] }];
    const figure = chartFigure.forEngine({ traces, layout: { xaxis: { type: axis } } }, false);
    return { x: figure.data[0]?.x, type: (figure.layout as { xaxis?: object }).xaxis };
  };
  const moments = shown?.split("|").map((moment) => `2000-01-0${moment}`);
  // A linear scale is replaced as well, because times are drawn on an axis of dates.
  for (const axis of [undefined, "date", "linear"]) {
    expect(show("scatter", axis).x).toEqual(moments ?? x);
    expect(show("scatter", axis).type).toMatchObject({ type: moments ? "date" : axis });
  }
  expect(show("scatter", "category").x).toBe(x);
  expect(show("bar").x).toBe(x);
});

test("midnight is only passed along x, and in one series at a time", () => {
  // The same list serves both axes: 1:00 falls on the second day along x, but on the first along
  // y.
  const night = ["23:00", "1:00"];
  const traces = [
    { type: "scatter", x: night, y: night },
    { type: "scatter", x: ["9:00", "", "10:00"], y: ["8:00"] },
  ];
  expect(chartFigure.forEngine({ traces, layout: {} }, false).data).toMatchObject([
    { x: ["2000-01-01 23:00", "2000-01-02 01:00"], y: ["2000-01-01 23:00", "2000-01-01 01:00"] },
    { x: ["2000-01-01 09:00", undefined, "2000-01-01 10:00"], y: ["2000-01-01 08:00"] },
  ]);
});

test("measured values are drawn without their errors", () => {
  const columns = { A: ["t", "0", "1"], B: ["V", "11.29±0.02", "-1.5e3 ± 2"] };
  const traces = traceSourceMerger.mergeTraces(
    [{ type: "scatter", xsrc: "A", ysrc: "B" }],
    columns,
  );
  expect(chartFigure.forEngine({ traces, layout: {} }, false).data).toMatchObject([
    { name: "V", x: ["0", "1"], y: ["11.29", "-1.5e3"] },
  ]);
  // On an axis of categories the texts are names, so the errors stay in them.
  const named = chartFigure.forEngine({ traces, layout: { yaxis: { type: "category" } } }, false);
  expect(named.data[0]?.y).toEqual(["11.29±0.02", "-1.5e3 ± 2"]);
});

test("a pie has numbers as an axis reads them", () => {
  // "Share" has nothing to strip and passes through, as does the 3 that is already a number.
  const pie = { type: "pie", values: ["Share", "12.5 %", "1,204", "3±1", 3] };
  const { data } = chartFigure.forEngine({ traces: [pie], layout: {} }, false);
  expect(data[0]?.values).toEqual(["Share", "12.5", "1204", "3", 3]);
});

test("the engine gets a copy in today's terms, with the same lists of values", () => {
  const x = [1, 2];
  const figure = {
    traces: [
      { type: "surface", x, zmin: 1, colorbar: { title: "Depth", titleside: "right" } },
      { type: "bar", x, bardir: "h" },
    ],
    layout: {
      title: "Old",
      titlefont: { size: 9 },
      xaxis: { title: { text: "x" }, autotick: false },
    },
  };
  // The copy deletes outdated keys such as `titlefont` and `zmin`, which must still be there in
  // the original.
  const stored = structuredClone(figure);
  const copy = chartFigure.copy(figure);
  expect(copy).toEqual({
    traces: [
      { type: "surface", x, cmin: 1, colorbar: { title: { text: "Depth", side: "right" } } },
      { type: "bar", x, orientation: "h" },
    ],
    layout: {
      title: { text: "Old", font: { size: 9 } },
      xaxis: { title: { text: "x" }, tickmode: "linear" },
    },
  });
  expect(copy.traces[0]?.x).toBe(x);
  expect(figure).toEqual(stored);
});
