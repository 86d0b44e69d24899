/*
 * Draws three number fields for the range of one variable: lower end, upper end and steps. Unset
 * fields fall back to a default range, and an edit passes up the complete range.
 */
import type { ReactNode } from "react";
import { PlotNumberField } from "../settings/PlotNumberFields.tsx";
import type { Plot3dRange } from "./types.ts";

interface PlotRangeInputProps {
  readonly range: Plot3dRange | undefined;
  readonly varName: string;
  /** The most samples that this kind of item takes. */
  readonly maxStep: number;
  readonly onRangeChange: (range: Plot3dRange) => void;
}

const defaultRange: Plot3dRange = { from: -10, to: 10, step: 2 };

/** Where a variable runs, and at how many places it is sampled. */
export function PlotRangeInput(props: PlotRangeInputProps): ReactNode {
  const { maxStep, onRangeChange, varName } = props;
  const range = { ...defaultRange, ...props.range };
  // With no range stored, setting the upper end to 5 passes up from -10, to 5, step 2.
  const change = (part: Partial<Plot3dRange>) => onRangeChange({ ...range, ...part });
  // Only the steps are limited: with a `maxStep` of 100, 250 becomes 100, and 0 or an undefined
  // value becomes 1.
  return (
    <div className="plot-range">
      <PlotNumberField
        label={`Lowest ${varName}`}
        start={range.from}
        onNumberChange={(from = 0) => change({ from })}
      />
      <span> ⩽ {varName} ⩽ </span>
      <PlotNumberField
        label={`Highest ${varName}`}
        start={range.to}
        onNumberChange={(to = 0) => change({ to })}
      />
      <span> steps:</span>
      <PlotNumberField
        label={`Steps of ${varName}`}
        start={range.step}
        onNumberChange={(step = 0) => change({ step: Math.max(1, Math.min(step, maxStep)) })}
      />
    </div>
  );
}
