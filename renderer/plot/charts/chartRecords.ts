/*
 * Tells by shape whether an unknown value is a data chart or a 3D function plot. Both guards look
 * at the containers and leave most values inside them unchecked.
 */
import { isRecord } from "../../model/records/isRecord.ts";
import type { EditedChart, Function3dPlot } from "./types.ts";

/**
 * Keeps the field names but makes each value unknown, so the compiler demands a check before use.
 */
type Unchecked<Checked> = { readonly [Key in keyof Checked]?: unknown };

/** Charts come from documents and from another page; one that is damaged must not take the document
 * around it along. */
export const chartRecords = {
  isDataChart(value: unknown): value is EditedChart {
    if (!isRecord(value)) return false;
    const { jexcelSource, layout, traces }: Unchecked<EditedChart> = value;
    // The array check comes first because every would throw on other values. An empty list of
    // traces passes.
    return (
      Array.isArray(traces) &&
      traces.every(isRecord) &&
      isRecord(layout) &&
      isRecord(jexcelSource) &&
      Array.isArray(jexcelSource.data) &&
      jexcelSource.data.every(Array.isArray) &&
      Array.isArray(jexcelSource.columns)
    );
  },

  isFunctionPlot(value: unknown): value is Function3dPlot {
    if (!isRecord(value)) return false;
    const { axes, expressions, layout }: Unchecked<Function3dPlot> = value;
    return (
      value.type === "3d-func" &&
      Array.isArray(expressions) &&
      expressions.every((item) => isRecord(item) && isRecord(item.model)) &&
      isRecord(layout) &&
      isRecord(axes) &&
      [axes.x, axes.y, axes.z].every(isRecord)
    );
  },
};
