import type { Picture } from "./ArrowPartPicker.tsx";

/** A tip that points right, its point at 0 and its body to the left of it. */
interface TipOutline {
  readonly path: string;
  readonly width: number;
  readonly filled?: boolean;
  /** How far before its end the line stops: at a tip that points outwards, and at one that points back. */
  readonly gaps?: readonly [number, number];
}

const chevron = (x: number, half: number) =>
  `M${x - 6} ${-half}Q${x - 3} -0.5 ${x} 0Q${x - 3} 0.5 ${x - 6} ${half}`;
const bar = (x: number) => `M${x} -5V5`;

const narrow = 3;
const wide = 5;

const outlines: Readonly<Record<string, TipOutline>> = {
  ">": { path: chevron(0, narrow), width: 6 },
  "2>": { path: chevron(0, wide), width: 6 },
  ">>": { path: chevron(0, narrow) + chevron(-4.5, narrow), width: 10.5 },
  "2>>": { path: chevron(0, wide) + chevron(-4.5, wide), width: 10.5 },
  ">|": { path: chevron(0, narrow) + bar(0), width: 6 },
  "2>|": { path: chevron(0, wide) + bar(0), width: 6 },
  ">>|": { path: chevron(0, narrow) + chevron(-4.5, narrow) + bar(0), width: 10.5 },
  "2>>|": { path: chevron(0, wide) + chevron(-4.5, wide) + bar(0), width: 10.5 },
  "f>": { path: "M-8 -3.5L0 0L-8 3.5Z", width: 8, filled: true, gaps: [4, 8] },
  "fh>": { path: "M-8 -4L0 0L-8 4L-5.5 0Z", width: 8, filled: true, gaps: [4, 8] },
  "elg>": {
    path: "M-9 -4Q-5 -0.8 0 0Q-5 0.8 -9 4Q-6.5 0 -9 -4Z",
    width: 9,
    filled: true,
    gaps: [4, 9],
  },
  ")": { path: "M-2.5 -5Q2.5 0 -2.5 5", width: 2.5, gaps: [0, 2.5] },
  "|": { path: bar(0), width: 0 },
  "||": { path: bar(0) + bar(-3), width: 3 },
  "hook-up-)": { path: "M-3 0A3 3 0 0 0 -3 -6", width: 3, gaps: [3, 0] },
  "hook-down-)": { path: "M-3 0A3 3 0 0 1 -3 6", width: 3, gaps: [3, 0] },
};

/** The codes of the tips that point back, with the tip that each mirrors. */
const mirrored: Readonly<Record<string, string>> = {
  "<": ">",
  "2<": "2>",
  "<<": ">>",
  "2<<": "2>>",
  "|<": ">|",
  "2|<": "2>|",
  "|<<": ">>|",
  "2|<<": "2>>|",
  "f<": "f>",
  "fh<": "fh>",
  "elg<": "elg>",
  "(": ")",
  "hook-up-(": "hook-up-)",
  "hook-down-(": "hook-down-)",
};

const lineStart = 3;
const lineEnd = 23;

/** A short line with the tip at one of its ends; "no" gives the bare line. */
export function getArrowTipPicture(code: string, end: "head" | "tail"): Picture {
  const outline = outlines[mirrored[code] ?? code];
  return (
    <svg
      key={code}
      width="26"
      height="20"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.2"
      aria-hidden="true"
    >
      {outline ? drawTip(outline, code in mirrored, end) : <path d={getLine(0, end)} />}
    </svg>
  );
}

function drawTip(outline: TipOutline, isMirrored: boolean, end: "head" | "tail") {
  const { path, width, filled, gaps = [0, 0] } = outline;
  // The tip's body lies within the line's length, whichever way it points.
  const isPointOutside = isMirrored === (end === "tail");
  const outer = end === "head" ? lineEnd : lineStart;
  const inward = end === "head" ? -width : width;
  const x = isPointOutside ? outer : outer + inward;
  return (
    <>
      <path d={getLine(gaps[isPointOutside ? 0 : 1], end)} />
      <path
        d={path}
        transform={`translate(${x} 10)${isMirrored ? " scale(-1 1)" : ""}`}
        fill={filled ? "currentColor" : "none"}
        strokeLinejoin="round"
      />
    </>
  );
}

const getLine = (gap: number, end: "head" | "tail") =>
  end === "head" ? `M${lineStart} 10H${lineEnd - gap}` : `M${lineStart + gap} 10H${lineEnd}`;
