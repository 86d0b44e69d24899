/*
 * Renders SVG pattern definitions for hatched, bricked and dotted fills. A table describes the
 * known patterns as lines within one tile, in fractions from 0 to 1, with an optional offset or
 * turn. Rendering looks up the name, works out the size of the tile and multiplies the fractions
 * by it. Dots are the exception: they are drawn as a circle in the middle of the tile.
 */
import type { CSSProperties, ReactElement } from "react";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type { FillPattern } from "../types.ts";

type Mark = readonly [x1: number, y1: number, x2: number, y2: number];

interface PatternKind {
  /** In fractions of a tile; marks on its edge meet those of the next one. */
  readonly marks: readonly Mark[];
  /** Whether lines run through the middle between two tiles. */
  readonly startsHalfway?: boolean;
  /** A turned tile is as wide as a plain one's diagonal. */
  readonly rotation?: number;
}

/**
 * A stroke on a tile's edge is cut to the half that lies inside, so both edges are drawn and
 * neighbouring tiles complete the line.
 */
const vertical: readonly Mark[] = [
  [0, 0, 0, 1],
  [1, 0, 1, 1],
];
const horizontal: readonly Mark[] = [
  [0, 0, 1, 0],
  [0, 1, 1, 1],
];
const threeVertical: readonly Mark[] = [
  [0, 0, 0, 1],
  [0.5, 0, 0.5, 1],
  [1, 0, 1, 1],
];

const patternKinds: Readonly<Record<string, PatternKind>> = {
  VerticalLinesPattern: { marks: vertical, startsHalfway: true },
  HorizontalLinesPattern: { marks: horizontal, startsHalfway: true },
  GridPattern: { marks: [...vertical, ...horizontal], startsHalfway: true },
  NorthEastLinesPattern: { marks: threeVertical, rotation: 45 },
  NorthWestLinesPattern: { marks: threeVertical, rotation: -45 },
  CrossHatchPattern: {
    marks: [...threeVertical, [0, 0, 1, 0], [0, 0.5, 1, 0.5], [0, 1, 1, 1]],
    rotation: 45,
  },
  BrickPattern: {
    marks: [
      [0, 0, 1, 0],
      [0.5, 0, 0.5, 0.5],
      [0, 0.5, 1, 0.5],
      [0, 0.5, 0, 1],
      [1, 0.5, 1, 1],
      [0, 1, 1, 1],
    ],
  },
  DotsPattern: { marks: [] },
};

/** The hatch patterns that a shape can be filled with. */
export const fillPatterns = {
  /** Nothing for a pattern that this version doesn't know. */
  renderPatternDefs(pattern: FillPattern, id: string): ReactElement | null {
    // Looking at own keys alone keeps a name such as toString from finding something inherited.
    const kind = Object.hasOwn(patternKinds, pattern.name) ? patternKinds[pattern.name] : undefined;
    if (!kind) return null;
    const { size = 8, radius = 1 } = pattern;
    // With size 8, a turned tile is about 11.31 wide and its three upright lines lie 5.66 apart.
    const tile = kind.rotation ? size * Math.SQRT2 : size;
    // At size 8 the tiles start at 4, which puts the lines at 4, 12, 20 and so on.
    const start = kind.startsHalfway ? size / 2 : 0;
    const style = fillPatterns.patternMarkStyle(pattern);
    return (
      <pattern
        key={id}
        id={id}
        x={start}
        y={start}
        width={tile}
        height={tile}
        patternUnits="userSpaceOnUse"
        patternTransform={kind.rotation ? `rotate(${kind.rotation},0,0)` : undefined}
      >
        {kind.marks.map((mark) => {
          const [x1, y1, x2, y2] = mark.map((place) => place * tile);
          return <path key={mark.join()} d={`M${x1},${y1} L${x2},${y2}`} style={style} />;
        })}
        {pattern.name === "DotsPattern" && (
          <circle cx={size / 2} cy={size / 2} r={radius} style={style} />
        )}
      </pattern>
    );
  },

  patternMarkStyle({ color, thickness = 1 }: FillPattern): CSSProperties {
    const { color: stroke, opacity } = colorUtils.getHtmlColorWithOpacity(color ?? "#000");
    return { stroke, strokeOpacity: opacity, strokeWidth: thickness, fill: "none" };
  },
};
