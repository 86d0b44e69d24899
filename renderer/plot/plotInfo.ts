import type { PlotAxesSettingValues, PlotAxisSettingValues } from "./types.ts";

/** The axes of a plot with every default filled in. */
export interface PlotInfo {
  readonly axes: Pick<PlotAxesSettingValues, "axisType" | "axisArrangement">;
  readonly arrowMode: PlotAxesSettingValues["arrowMode"];
  readonly xAxis: AxisInfo;
  readonly yAxis: AxisInfo;
}

export interface AxisInfo extends Omit<PlotAxisSettingValues, "majorSteps"> {
  /** A number also where the stored steps are "auto". */
  readonly majorStepsResolved: number;
}
