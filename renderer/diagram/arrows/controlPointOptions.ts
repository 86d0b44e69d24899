/*
 * Gives the place, size and look of a shape's handles and decides what a drag snaps to. Lengths
 * are divided by the zoom ratio, so that a handle keeps its size on the screen while the diagram
 * is enlarged. The two snapping tests read the diagram's settings on each call, and a held ctrl
 * key turns both off.
 */
import type { CSSProperties } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box } from "../../model/records/types.ts";
import { entitySettings } from "../entities/entitySettings.ts";
import type { DiagramBlock, RotationPoints, ZoomInfo } from "../types.ts";
import { controlMetrics } from "./controlMetrics.ts";

type Modifiers = { readonly ctrlKey?: boolean };

/** How the handles of a shape look at a zoom ratio, and what a drag of one snaps to. */
export const controlPointOptions = {
  /** Above the middle of the box's top edge, turned with the box. */
  getRotationPoint(box: Box, rotation: number, { zoomRatio }: ZoomInfo): RotationPoints {
    const cp = geometry.getCenterPoint(box);
    const top = Math.min(box.p1.y, box.p2.y);
    // At zoom 2 a mouse handle stands 20 / 2 = 10 units above the box, which is 20 pixels on the
    // screen again.
    const handle = { x: cp.x, y: top - controlMetrics.rotateControlDistance() / zoomRatio };
    return { p: geometry.pointRotate(handle, cp, rotation), cp };
  },

  baseStyle: (zoomRatio: number): CSSProperties => ({
    pointerEvents: "visiblePainted",
    cursor: "crosshair",
    fill: "green",
    stroke: "white",
    strokeWidth: 1 / zoomRatio,
  }),

  getCpRadius: (zoomRatio: number): number =>
    (appEnvironment.isMobileOrTablet() ? 10 : 5) / zoomRatio,

  // Snapping needs a grid that is switched on, not just the wish to snap to it.
  isSnapToGrid: (diagram: DiagramBlock, { ctrlKey }: Modifiers): boolean =>
    !ctrlKey &&
    entitySettings.getSettings(diagram, "grid") &&
    entitySettings.getSettings(diagram, "textSnapToGrid"),

  isSnapToOtherShapes: (diagram: DiagramBlock, { ctrlKey }: Modifiers): boolean =>
    !ctrlKey && entitySettings.getSettings(diagram, "snapToOtherShapes"),

  snapToGridSize: (diagram: DiagramBlock): number =>
    entitySettings.getSettings(diagram, "gridSize"),
};
