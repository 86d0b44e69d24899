/*
 * Draws a bar filled to the given fraction or, without one, a loader that states no value to
 * screen readers.
 */
import type { CSSProperties } from "react";
import "./ProgressBar.css";

interface ProgressBarProps {
  /** The fraction that is done; work of unknown length without it. */
  progress?: number;
  style?: CSSProperties;
}

/** The thin bar of dialogs. */
export function ProgressBar({ progress, style }: ProgressBarProps) {
  const percent = progress === undefined ? undefined : 100 * limitFraction(progress);
  return (
    <div
      role="progressbar"
      aria-label="Progress"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent === undefined ? undefined : Math.round(percent)}
      className={percent === undefined ? "thin-loader show" : "ui-dialog-progress"}
      style={style}
    >
      {percent !== undefined && (
        <div className="ui-dialog-progress-value" style={{ width: `${percent}%` }} />
      )}
    </div>
  );
}

/**
 * Infinity and NaN count as 0, like undefined; 1.4 gives 1. Without the check NaN would pass
 * through `Math.min` and `Math.max` into the width.
 */
export function limitFraction(value: number | undefined): number {
  return Number.isFinite(value) ? Math.min(1, Math.max(0, value as number)) : 0;
}
