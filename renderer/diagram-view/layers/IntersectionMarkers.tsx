/*
 * Draws a circle or cross at each point where chosen entities cross others, with four arrows
 * around each mark while the record is selected. The points are computed from the shapes on every
 * render, and each point goes through getIntersectionMarker with one shared shape type and radius.
 * They are also written onto the record itself, so a render has a side effect that a reader
 * outside this component relies on. A press anywhere in the group selects the whole record, not a
 * single mark.
 */
import type { ReactNode } from "react";
import { entitySettings } from "../../diagram/entities/entitySettings.ts";
import { entityStyleInfo } from "../../diagram/entities/entityStyleInfo.ts";
import {
  findIntersectionPoints,
  getIntersectionMarker,
} from "../../diagram/paths/intersectionMarkers.ts";
import { svgPathData } from "../../diagram/paths/svgPathData.ts";
import type {
  EntityPress,
  IntersectionsRecord,
  ShapeEntity,
  StyleIdContext,
} from "../../diagram/types.ts";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type { Point } from "../../model/records/types.ts";

interface IntersectionMarkersProps {
  readonly intersections: IntersectionsRecord;
  readonly shapes: readonly ShapeEntity[];
  readonly isSelected: boolean;
  readonly styleContext: StyleIdContext;
  readonly fixedContextHandler: FixedContextHandler;
  readonly onSelect: EntityPress;
}

/** Circles and crosses where chosen entities cross others. */
export function IntersectionMarkers(props: IntersectionMarkersProps): ReactNode {
  const { fixedContextHandler, intersections, isSelected, onSelect, shapes, styleContext } = props;
  // With no entities chosen in any item, nothing is drawn and ___points keeps whatever it held
  // before.
  if (!intersections.items.some(({ entities }) => entities.length > 0)) return null;
  const points = findIntersectionPoints(intersections, shapes);
  // The LaTeX writer draws them at the same places.
  (intersections as { ___points?: readonly Point[] }).___points = points;
  const type = entitySettings.getSettings(intersections, "shapeType");
  const radius = entitySettings.getSettings(intersections, "radius");
  const { defs, style } = entityStyleInfo.getEntityHtmlStyleInfo(
    intersections,
    fixedContextHandler.getDefaultBorderColor(),
    styleContext,
  );
  return (
    <g
      className="intersections-group"
      onMouseDown={(event) => onSelect(event, intersections)}
      onTouchStart={(event) => onSelect(event, intersections)}
    >
      {defs}
      {points.map((point) => {
        // Either part of the marker may be missing, and each is drawn only if present. The arrows
        // get radius + 15 as their distance: for a radius of 4 each starts 19 away from the point
        // and, being 10 long, has its tip at 9, which leaves a gap of 5 outside the mark.
        const { circle, lines } = getIntersectionMarker(point, type, radius);
        return (
          <g key={`${point.x} ${point.y}`} style={style}>
            {circle && <circle cx={circle.cp.x} cy={circle.cp.y} r={circle.r} />}
            {lines && <path d={svgPathData.pathsD(lines)} />}
            {isSelected && <MoveGlyph at={point} distance={radius + 15} />}
          </g>
        );
      })}
    </g>
  );
}

/** Four arrows that point at the mark. */
const MoveGlyph = ({ at, distance }: { readonly at: Point; readonly distance: number }) =>
  [0, 90, 180, 270].map((angle) => (
    <path
      key={angle}
      className="no-print"
      d="M0,5 10,5 M5,2 L10,5 L5,8"
      transform={`translate(${at.x} ${at.y}) rotate(${angle}) translate(${-distance} -5)`}
      style={{ stroke: "green", strokeWidth: 1, fill: "none" }}
    />
  ));
