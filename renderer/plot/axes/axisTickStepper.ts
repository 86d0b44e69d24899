import type { PlotUnitType } from "../types.ts";
import type { PlotDomain } from "../worker/types.ts";

export interface AxisTick {
  /** In plot units. */
  readonly value: number;
  readonly label: string;
  readonly isZero: boolean;
}

export interface AxisTicks {
  readonly ticks: readonly AxisTick[];
  /** Between two of them, in plot units. */
  readonly step: number;
}

interface StepRequest {
  /** How many steps are wanted; the result is near it. */
  readonly majorSteps: number;
  readonly range: PlotDomain;
  readonly unitType: PlotUnitType;
}

/** A foreign record may show any range; more ticks than this are no scale to read. */
const maxTicks = 500;

/** Chooses round numbers for the major ticks of an axis. */
export const axisTickStepper = {
  run({ majorSteps, range, unitType }: StepRequest): AxisTicks {
    const unit = unitType === "pi" ? Math.PI : 1;
    const { factor, exponent } = roundStep((range.to - range.from) / majorSteps / unit);
    const step = Number(`${factor}e${exponent}`);
    // Multiples of a step far below 1 need as many digits as the step has.
    const digits = Math.max(4, 1 - exponent);
    const first = Math.ceil(range.from / unit / step - 1e-9);
    const last = Math.floor(range.to / unit / step + 1e-9);
    const count = Number.isFinite(last - first) ? last - first + 1 : 0;
    const ticks = Array.from({ length: Math.min(Math.max(0, count), maxTicks) }, (_, index) => {
      const coefficient = Number(((first + index) * step).toFixed(Math.min(digits, 100)));
      return {
        value: coefficient * unit,
        label: unitType === "pi" ? toPiLabel(coefficient) : String(coefficient),
        isZero: coefficient === 0,
      };
    });
    return { ticks, step: step * unit };
  },
};

/** 1, 2, 2.5, 5 or 10 times a power of ten, by the first digit alone. */
function roundStep(raw: number): { readonly factor: number; readonly exponent: number } {
  if (!(raw > 0) || !Number.isFinite(raw)) return { factor: 1, exponent: 0 };
  const [digits = "1", exponent = "0"] = raw.toExponential().split("e");
  const digit = Number(digits[0]);
  const factor = digit <= 2 ? digit : digit === 3 ? 2.5 : digit <= 6 ? 5 : 10;
  return { factor, exponent: Number(exponent) };
}

const toPiLabel = (coefficient: number): string =>
  coefficient === 0 ? "0" : coefficient === 1 ? "π" : `${coefficient}π`;
