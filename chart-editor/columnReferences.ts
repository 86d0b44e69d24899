import { spreadsheetColumns } from "../renderer/plot/charts/spreadsheetColumns.ts";
import type { ChartTrace } from "../renderer/plot/charts/types.ts";

type Traces = readonly ChartTrace[];

/**
 * Stored traces name columns as the user sees them ("B"). While the spreadsheet is edited they name them
 * by their identity ("#7"), so that a chart keeps its data when a column is inserted before them, and
 * gets them back when the removal of a column is undone.
 */
export const columnReferences = {
  toIds: (traces: Traces, ids: readonly number[]): Traces =>
    rename(traces, new Map(ids.map((id, index) => [nameOf(index), `#${id}`]))),

  toNames: (traces: Traces, ids: readonly number[]): Traces =>
    rename(traces, new Map(ids.map((id, index) => [`#${id}`, nameOf(index)]))),
};

const nameOf = spreadsheetColumns.getColumnName;

/** What isn't in the map stays, and has no data. */
function rename(traces: Traces, names: ReadonlyMap<string, string>): Traces {
  const change = (reference: unknown) => names.get(String(reference)) ?? reference;
  return traces.map(
    (trace) =>
      Object.fromEntries(
        Object.entries(trace).map(([key, value]) => {
          if (!key.endsWith("src")) return [key, value];
          return [key, Array.isArray(value) ? value.map(change) : change(value)];
        }),
      ) as ChartTrace,
  );
}
