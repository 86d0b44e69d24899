/*
 * Draws a translucent green circle at each snap point, with radius and outline divided by the zoom
 * to look alike at every scale: at 2 the radius is 2.5.
 */
import type { ReactNode } from "react";
import type { Point } from "../../model/records/types.ts";

interface SnapPointMarkersProps {
  readonly points: readonly Point[];
  readonly zoomRatio: number;
}

export const SnapPointMarkers = ({ points, zoomRatio }: SnapPointMarkersProps): ReactNode => (
  <g className="snap-points">
    {points.map(({ x, y }) => (
      <circle
        key={`${x} ${y}`}
        cx={x}
        cy={y}
        r={5 / zoomRatio}
        fill="rgba(144, 238, 144, 0.52)"
        stroke="green"
        strokeWidth={1 / zoomRatio}
      />
    ))}
  </g>
);
