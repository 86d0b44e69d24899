import { type ReactNode, useState } from "react";
import type { PlotRange } from "../types.ts";
import { readPlotNumber } from "./readPlotNumber.ts";
import { numberField } from "./SteppingNumberInput.tsx";

interface PlotNumberFieldProps {
  readonly start: number | undefined;
  readonly label: string;
  /** Nothing for a text that is no number. */
  readonly onNumberChange: (value: number | undefined) => void;
}

/** A small field that takes its first text from the record and afterwards only writes. */
export function PlotNumberField(props: PlotNumberFieldProps): ReactNode {
  const { label, onNumberChange, start } = props;
  const [isWrong, setIsWrong] = useState(false);
  return (
    <input
      {...numberField}
      aria-label={label}
      aria-invalid={isWrong}
      defaultValue={start ?? ""}
      onFocus={(event) => event.target.select()}
      onChange={async ({ target }) => {
        const text = target.value;
        const value = await readPlotNumber(text);
        // A formula takes its time, and more may have been typed meanwhile.
        if (target.value !== text) return;
        setIsWrong(value === undefined && text.trim() !== "");
        onNumberChange(value);
      }}
    />
  );
}

interface PlotIntervalFieldsProps {
  readonly variable: string;
  readonly interval: PlotRange | undefined;
  /** What an end is whose text is no number. */
  readonly fallback?: number;
  readonly onIntervalChange: (interval: PlotRange) => void;
}

/** The two ends of an interval with the name of its variable between them. */
export function PlotIntervalFields(props: PlotIntervalFieldsProps): ReactNode {
  const { fallback, interval = {}, onIntervalChange, variable } = props;
  return (
    <span className="plot-interval">
      <PlotNumberField
        label={`Lowest ${variable}`}
        start={interval.lo}
        onNumberChange={(lo = fallback) => onIntervalChange({ ...interval, lo })}
      />
      <span> ⩽ {variable} ⩽ </span>
      <PlotNumberField
        label={`Highest ${variable}`}
        start={interval.hi}
        onNumberChange={(hi = fallback) => onIntervalChange({ ...interval, hi })}
      />
    </span>
  );
}
