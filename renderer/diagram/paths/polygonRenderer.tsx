/*
 * Renders a polygon as an SVG group that holds a visible outline and, where needed, a transparent
 * one beneath it that shows the selection and takes the pointer. Callers hand in the geometry
 * already worked out, while the entity serves for the key, the selection style and the press
 * handler. Straight and curved sides build their own outlines and share the group around them.
 */
import type { MouseEvent, ReactElement, ReactNode, TouchEvent } from "react";
import type { CubicBezierData } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { ControlPointGuides } from "../arrows/ControlPointGuides.tsx";
import "../entities/entities.css";
import { entityStyles } from "../entities/entityStyles.tsx";
import { selectionHighlight } from "../entities/selectionHighlight.ts";
import type { HtmlStyleInfo, PolygonEntity, SelectionFlags } from "../types.ts";
import { svgPathData } from "./svgPathData.ts";

interface PolygonView {
  readonly className: string;
  readonly styleInfo: HtmlStyleInfo;
  readonly selection: SelectionFlags & { readonly disableGuide?: boolean | undefined };
  onMouseDown(event: MouseEvent | TouchEvent, entity: PolygonEntity): void;
  onDoubleClick?(event: MouseEvent): void;
}

/** Draws polygons with straight and with curved sides. */
export const polygonRenderer = {
  renderPolygon(entity: PolygonEntity, points: readonly Point[], view: PolygonView): ReactElement {
    const { styleInfo, selection } = view;
    const text = points.map(({ x, y }) => ` ${geometry.round2(x)},${geometry.round2(y)}`).join("");
    // What has a fill is hit by it.
    const hasHitOutline =
      !entityStyles.hasFillColor(styleInfo.style) || selectionHighlight.isAnySelection(selection);
    // SVG paints in order, so the transparent outline comes first and stays behind the real one.
    return wrap(
      entity,
      view,
      <>
        {hasHitOutline && (
          <polygon
            className="transparent no-print"
            points={text}
            style={selectionHighlight.getSelectionStyle(selection, entity)}
          />
        )}
        <polygon className="real" points={text} style={styleInfo.style} />
      </>,
    );
  },

  /** The segments have absolute control points. */
  renderPolygonCurve(
    entity: PolygonEntity,
    cubics: readonly CubicBezierData[],
    view: PolygonView,
  ): ReactElement {
    const { styleInfo, selection } = view;
    const d = svgPathData.pathsD(cubics);
    // Here the transparent outline is drawn whether there is a fill or not. Guides come first and
    // so lie under both; they need a selection that doesn't disable them.
    return wrap(
      entity,
      view,
      <>
        {selection.isSelected && !selection.disableGuide && <ControlPointGuides cubics={cubics} />}
        <path
          className="transparent no-print"
          d={d}
          style={selectionHighlight.getSelectionStyle(selection, entity)}
        />
        <path className="real" d={d} style={styleInfo.style} />
      </>,
    );
  },
};

function wrap(entity: PolygonEntity, view: PolygonView, outlines: ReactNode): ReactElement {
  // One handler serves mouse and touch, and adds the entity, which the event doesn't carry.
  const onPress = (event: MouseEvent | TouchEvent) => view.onMouseDown(event, entity);
  // The definitions stand in the same group as the outlines, so they come and go with the polygon.
  return (
    <g
      key={entity.id}
      className={view.className}
      onMouseDown={onPress}
      onTouchStart={onPress}
      onDoubleClick={view.onDoubleClick}
    >
      {view.styleInfo.defs}
      {outlines}
    </g>
  );
}
