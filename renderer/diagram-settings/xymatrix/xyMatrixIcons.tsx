/*
 * Draws the small pictures for arrow styles, curves, slides, cell frames and loop directions.
 * Apart from the letter for the style "none", they go through `Picture`, whose stroke follows the
 * text color around it. Arrow styles reuse `ArrowPath` and the style data of the diagram, while
 * curves and loops share the head from `getHeadD`.
 */
import type { ReactNode } from "react";
import { ArrowPath } from "../../diagram/arrows/ArrowPath.tsx";
import { svgPathData } from "../../diagram/paths/svgPathData.ts";
import { getLoopVector } from "../../diagram-shapes/xymatrix/arrowGeometry.ts";
import { getArrowStyle, tipScale } from "../../diagram-shapes/xymatrix/arrowStyles.ts";
import type {
  ArrowCurve,
  ArrowSlide,
  ArrowStyle,
  CellFrame,
  LoopDirection,
} from "../../diagram-shapes/xymatrix/types.ts";
import type { Point } from "../../model/records/types.ts";

interface PictureProps {
  readonly width: number;
  readonly height: number;
  readonly viewBox: string;
  readonly children: ReactNode;
}

const Picture = (props: PictureProps): ReactNode => (
  <svg className="xymatrix-icon" fill="none" stroke="currentColor" aria-hidden="true" {...props} />
);

/** The arrow itself, as the diagram draws it. */
export function ArrowStyleIcon({ style }: { readonly style: ArrowStyle }): ReactNode {
  if (style === "none") return <span className="xymatrix-icon-text">a</span>;
  const { head, headScale = tipScale, shaft, tail } = getArrowStyle({ style });
  const line = [
    { x: 4, y: 8 },
    { x: 40, y: 8 },
  ];
  return (
    <Picture width={44} height={16} viewBox="0 0 44 16">
      {style === "corner" ? (
        <path d="M26,4 V12 H18" />
      ) : (
        <ArrowPath
          {...{ head, headScale, shaft, tail }}
          type="straight"
          data={line}
          htmlStyleInfo={{ style: { stroke: "currentColor", fill: "none" } }}
        />
      )}
    </Picture>
  );
}

/**
 * Vertical shifts of the control points in the 56 by 28 view box of the icon; negative is up, as y
 * grows downwards in SVG.
 */
const curveOffsets: Readonly<Record<ArrowCurve, number>> = {
  none: 0,
  up: -7,
  down: 7,
  "up-1pc": -11,
  "down-1pc": 11,
  "up-2pc": -16,
  "down-2pc": 16,
};

export function CurveIcon({ curve }: { readonly curve: ArrowCurve }): ReactNode {
  const offset = curveOffsets[curve] ?? 0;
  const length = Math.max(1, Math.hypot(14, offset));
  // The head leans against the bend: for "up", the offset of -7 gives about (0.89, 0.45), right
  // and downwards, as the curve comes down to its end. Without an offset it points straight right.
  const direction = { x: 14 / length, y: -offset / length };
  // A cubic curve with both control points shifted reaches three quarters of the shift at its
  // middle, so "up-2pc" peaks at 14 - 12 = 2 and stays inside the view box.
  const line = offset ? `M7,14 C20,${14 + offset} 44,${14 + offset} 49,14` : "M7,14 L49,14";
  return (
    <Picture width={46} height={20} viewBox="0 0 56 28">
      <path d={line + getHeadD({ x: 49, y: 14 }, direction, 8, 4)} />
    </Picture>
  );
}

export function SlideIcon({ slide }: { readonly slide: ArrowSlide }): ReactNode {
  // The first path stays at 14 and is faded to mark the unshifted place; "above" and "below" move
  // the arrow by 5 from it.
  const y = slide === "above" ? 9 : slide === "below" ? 19 : 14;
  return (
    <Picture width={40} height={20} viewBox="0 0 52 28">
      <path d="M7,14 L45,14" opacity={slide === "none" ? 1 : 0.22} />
      <path d={`M7,${y} L45,${y} M37,${y - 4} L45,${y} L37,${y + 4}`} />
    </Picture>
  );
}

const box = "M3,3 H19 V15 H3 Z";
const frameIcons: Readonly<Record<CellFrame, ReactNode>> = {
  none: <path d="M4,9 H18" />,
  rectangle: <path d={box} />,
  "double-rectangle": <path d={`${box} M5,5 H17 V13 H5 Z`} />,
  oval: <ellipse cx={11} cy={9} rx={8} ry={6} />,
  dotted: <path d={box} strokeDasharray="1.5 2.5" />,
};

export const FrameIcon = ({ frame }: { readonly frame: CellFrame }): ReactNode => (
  <Picture width={18} height={16} viewBox="0 0 22 18">
    {frameIcons[frame] ?? frameIcons.none}
  </Picture>
);

interface DirectionIconProps {
  readonly direction: LoopDirection;
  /** Towards the cell. */
  readonly isReversed: boolean;
}

export function DirectionIcon({ direction, isReversed }: DirectionIconProps): ReactNode {
  const away = getLoopVector(direction);
  const way = isReversed ? { x: -away.x, y: -away.y } : away;
  // Distances are measured from the center of the icon. With `way` at (1, 0) the line runs from
  // (8, 14) to (24, 14), so the larger part lies on the side of the tip.
  const at = (distance: number) => ({ x: 14 + distance * way.x, y: 14 + distance * way.y });
  return (
    <Picture width={22} height={22} viewBox="0 0 28 28">
      <path d={svgPathData.getLineD([at(-6), at(10)]) + getHeadD(at(10), way, 6, 3.5)} />
    </Picture>
  );
}

/** Two strokes back from the tip of an arrow. */
export function getHeadD(tip: Point, way: Point, length: number, half: number): string {
  // `way` should have length 1, or the head grows with it. For a tip at (24, 14), way (1, 0),
  // length 6 and half 3.5 the ends are (18, 17.5) and (18, 10.5).
  const strokeEnd = (side: number) => ({
    x: tip.x - length * way.x - side * half * way.y,
    y: tip.y - length * way.y + side * half * way.x,
  });
  return svgPathData.getLineD([strokeEnd(1), tip, strokeEnd(-1)]);
}
