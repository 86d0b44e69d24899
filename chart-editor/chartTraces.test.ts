/*
 * Checks how traces refer to spreadsheet columns and how these references survive edits: inserted
 * and removed columns, another kind of trace, turned bars, picked columns and pasted data. The
 * tests pass plain objects to the functions and need neither a grid nor the chart engine.
 */
import { expect, test } from "vitest";
import type { ChartTrace } from "../renderer/plot/charts/types.ts";
import { columnReferences } from "./columnReferences.ts";
import { attributes } from "./panels/attributes.ts";
import { chartTraces } from "./traceKinds.ts";

test("traces keep their columns when others come and go", () => {
  // Column "Q" lies beyond the three identities, so it keeps its name in both directions, as the
  // last check expects.
  const traces: readonly ChartTrace[] = [{ type: "heatmap", zsrc: ["A", "B"], xsrc: "Q" }];
  const edited = columnReferences.toIds(traces, [1, 2, 3]);
  const read = (...ids: readonly number[]) => columnReferences.toNames(edited, ids)[0]?.zsrc;
  // "A" and "B" were stored as identities 1 and 2. After the insertion of 9, identity 2 stands
  // third and is called "C".
  expect(read(1, 9, 2, 3)).toEqual(["A", "C"]);
  // A removed column has no name that another one could have.
  expect(read(2, 3)).toEqual(["#1", "A"]);
  // The stored traces still hold "#1", so the old names return once identity 1 is back in its
  // place.
  expect(columnReferences.toNames(edited, [1, 2, 3])).toEqual(traces);
});

test("a trace of another kind keeps the columns it has a use for", () => {
  const line = { type: "scatter", mode: "lines", name: "a", xsrc: "A", ysrc: "B", textsrc: "C" };
  expect(chartTraces.getKind(line)).toBe("line");
  // The mode and the marker belong to the line and are dropped, while the bar gains an
  // orientation.
  const bar = chartTraces.changeKind({ ...line, marker: { size: 9 } }, "bar");
  expect(bar).toEqual({
    type: "bar",
    orientation: "v",
    name: "a",
    xsrc: "A",
    ysrc: "B",
    textsrc: "C",
  });
  // The heights of a surface are a table, not a column.
  const space = { ...line, type: "scatter3d", zsrc: "D" };
  expect(chartTraces.changeKind(space, "surface")).toEqual({
    type: "surface",
    name: "a",
    xsrc: "A",
    ysrc: "B",
  });
});

test("names stay names and values values, whatever a kind calls them and wherever its bars lie", () => {
  const bar = { type: "bar", orientation: "v", xsrc: "A", ysrc: "B" };
  const line = { type: "scatter", mode: "lines", xsrc: "A", ysrc: "C" };
  // The line swaps its columns along with the bar, though only the bar has an orientation to
  // change.
  const lying = chartTraces.turnBars([bar, line], "h");
  expect(lying).toEqual([
    { type: "bar", orientation: "h", xsrc: "B", ysrc: "A" },
    { type: "scatter", mode: "lines", xsrc: "C", ysrc: "A" },
  ]);
  expect(chartTraces.turnBars(lying, "v")).toEqual([bar, line]);
  // The upright bar has its names in xsrc, the lying one in ysrc. Both give the same pie, and the
  // way back gives an upright bar in both cases, since a pie has no orientation to remember.
  for (const trace of [bar, lying[0] as ChartTrace]) {
    const pie = chartTraces.changeKind(trace, "pie");
    expect(pie).toEqual({ type: "pie", labelssrc: "A", valuessrc: "B" });
    expect(chartTraces.changeKind(pie, "bar")).toEqual(bar);
  }
});

test("a picked column replaces what the attribute had, and is named in the document", () => {
  const [labels, z] = [
    { name: "labels", label: "" },
    { name: "z", label: "", isTable: true },
  ];
  const trace = { type: "pie", labels: ["old"], labelssrc: "A", meta: { of: "the user" } };
  // No columns means that both the reference and the old data go, while the user's meta stays.
  expect(chartTraces.setColumns(trace, labels, [])).toEqual({ type: "pie", meta: trace.meta });
  const picked = chartTraces.setColumns(trace, z, ["A", "B"]);
  // The data array z is dropped and its reference stays. The names of several columns are joined
  // by a dash, and the user's own entry in meta remains beside them.
  expect(chartTraces.extractTracesInfo([{ ...picked, z: [[1], [2]] }])).toEqual([
    {
      type: "pie",
      labelssrc: "A",
      zsrc: ["A", "B"],
      meta: { of: "the user", columnNames: { labels: "Column: A", z: "Column: A - Column: B" } },
    },
  ]);
});

test("attributes are changed by their paths", () => {
  const layout = { xaxis: { range: [0, 5] }, title: { text: "a" } };
  // A path may lead into an array or through objects that don't exist yet, such as legend. toEqual
  // treats a key that is undefined like a missing one, so title may have either.
  const changes = { "xaxis.range[1]": 9, "legend.font.size": 8, "title.text": undefined };
  expect(attributes.setAll(layout, changes)).toEqual({
    xaxis: { range: [0, 9] },
    legend: { font: { size: 8 } },
    title: {},
  });
  // The former value is still there, so setAll has copied what it changed, including the nested
  // range.
  expect(attributes.get(layout, "xaxis.range[1]")).toBe(5);
  expect(attributes.get(layout, "yaxis.range[1]")).toBe(undefined);
});

// A trace is written as x/y, so "/A" has no x column. In the fourth case A/B used both columns of
// the old sheet, and the new columns C and D each get a trace against A. In the fifth the old
// column C was already left out, so nothing is added for D.
test.each([
  // Data in place of a sample, and column after column
  ["A/B A/C", "1|2|3", "day|mass|note\n1|2|x", "A/B"],
  ["A/B A/C", "1|2|3", "5", "/A"],
  ["/A", "5", "5|6", "A/B"],
  ["A/B", "5|6", "a|b|c|d\n5|6|7|8", "A/B A/C A/D"],
  // Whoever has chosen columns keeps them.
  ["A/B", "1|2|3", "1|2|3|4", "A/B"],
  ["B/A", "1|2", "1|2|3", "B/A"],
])("traces %s of %j beside pasted data %j", (shown, before, after, expected) => {
  const traces = shown.split(" ").map((names): ChartTrace => {
    const [xsrc, ysrc] = names.split("/");
    // An empty xsrc spreads to nothing, so the trace lacks the key instead of holding an empty
    // name.
    return { type: "scatter", mode: "markers", ...(xsrc && { xsrc }), ysrc };
  });
  const read = (text: string) => text.split("\n").map((row) => row.split("|"));
  const followed = chartTraces.followData(traces, read(before), read(after));
  expect(followed.map(({ xsrc = "", ysrc }) => `${xsrc}/${ysrc}`).join(" ")).toBe(expected);
  // The first three characters name the first trace. Where that name is still expected, the trace
  // must be the very same object and not an equal copy.
  expect(followed.includes(traces[0] as ChartTrace)).toBe(expected.includes(shown.slice(0, 3)));
});

test("a new line shows points where the first one does", () => {
  const first = { type: "scatter", mode: "lines+markers", xsrc: "A", ysrc: "B" };
  // The pasted table has one column more, and its trace takes over the mode along with "A" as its
  // x.
  const traces = chartTraces.followData([first], [["1", "2"]], [["1", "2", "3"]]);
  expect(traces).toEqual([first, { ...first, ysrc: "C" }]);
});

// Numbers in the first column count as row names under the heading "Year", or under an empty
// heading beside 20 and 30. Under "Mon", or without a row of headings, they stay in z with the
// others.
test.each([
  ["Year|Jan|Feb\n2019|5|6\n2020|8|9", "A"],
  ["|20|30\n5|5|6\n10|8|9", "A"],
  ["Mon|Tue|Wed\n5|6|7\n8|9|1", undefined],
  ["5|6|7\n8|9|1", undefined],
])("years and ages before the rows of %j name them", (table, xsrc) => {
  const rows = table.split("\n").map((row) => row.split("|"));
  const traces = chartTraces.followData([{ type: "heatmap", zsrc: ["A"] }], [["1"]], rows);
  expect(traces).toMatchObject([{ xsrc, zsrc: xsrc ? ["B", "C"] : ["A", "B", "C"] }]);
});

test("a table's first column names its rows, unless it holds numbers", () => {
  const plain = [{ type: "heatmap", zsrc: ["A", "B"] }];
  const numbers = [["1", "2"]];
  const named = [
    ["gene", "liver", "brain"],
    ["TP53", "4.1", "3.2"],
  ];
  const followed = chartTraces.followData(plain, numbers, named);
  expect(followed).toEqual([{ type: "heatmap", xsrc: "A", zsrc: ["B", "C"] }]);
  // With numbers back in the first column, "A" returns to z and xsrc goes away.
  expect(chartTraces.followData(followed, named, numbers)).toEqual(plain);
});
