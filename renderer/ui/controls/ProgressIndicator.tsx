/*
 * Draws a line or a circle as the same SVG path twice, a track and a value above it, and shortens
 * the value with a dash as long as the path. A missing fraction counts as 0.
 */
import type { CSSProperties } from "react";
import { limitFraction } from "./ProgressBar.tsx";
import "./ProgressIndicator.css";

interface ProgressIndicatorProps {
  shape?: "line" | "circle";
  strokeWidth?: number;
  progress?: number;
  text?: string;
  style?: CSSProperties;
}

/** A larger bar or ring with a text of its own. */
export function ProgressIndicator(props: ProgressIndicatorProps) {
  const { shape = "line", strokeWidth = 3, text, style } = props;
  const fraction = limitFraction(props.progress);
  // The dash is shifted back by what is undone: a bar of length 100 at 0.25 gets an offset of 75,
  // which leaves 25 visible.
  const { path, length, height } = shape === "circle" ? ring(strokeWidth) : bar(strokeWidth);
  return (
    <div
      role="progressbar"
      aria-label={text || "Progress"}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(100 * fraction)}
      className={`ui-progress-indicator ui-progress-${shape}`}
      style={style}
    >
      <svg
        viewBox={`0 0 100 ${height}`}
        preserveAspectRatio="none"
        height={shape === "line" ? strokeWidth : undefined}
        fill="none"
        strokeWidth={strokeWidth}
        aria-hidden="true"
      >
        <path className="track" d={path} />
        <path
          className="value"
          d={path}
          strokeDasharray={`${length} ${length}`}
          strokeDashoffset={length * (1 - fraction)}
        />
      </svg>
      {text && <div className="ui-progress-text">{text}</div>}
    </div>
  );
}

function ring(strokeWidth: number) {
  // Half the stroke lies outside the radius, so a stroke of 3 gives 48.5 and just fits the view
  // box of 100.
  const r = 50 - strokeWidth / 2;
  return {
    path: `M50 ${50 - r}a${r} ${r} 0 1 1 0 ${2 * r}a${r} ${r} 0 1 1 0 ${-2 * r}`,
    length: 2 * Math.PI * r,
    height: 100,
  };
}

function bar(strokeWidth: number) {
  return { path: `M0 ${strokeWidth / 2}H100`, length: 100, height: strokeWidth };
}
