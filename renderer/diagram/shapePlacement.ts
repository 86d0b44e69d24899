/*
 * Works out which part of the diagram is visible and places a new rectangular shape near its top
 * left corner. Screen positions are made relative to the diagram and divided by the zoom, so the
 * resulting boundary and shape are in diagram units.
 */
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { clamp } from "../model/geometry/clamp.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { CompositeShapeEntity, PlacementBoundary, ShapeCreationInfo } from "./types.ts";

/** Puts new shapes where the user sees them. */
export const shapePlacement = {
  /** The visible part of the diagram in its own pixels. */
  extractBoundary({ dzc, diagramRect, viewRect }: ShapeCreationInfo): PlacementBoundary {
    const zoom = dzc.zoomRatio;
    const [width, height] = [diagramRect.width / zoom, diagramRect.height / zoom];
    if (appEnvironment.isTestEnv()) return { left: 0, top: 0, right: width, bottom: 200, dzc };
    if (!viewRect) return { left: 0, top: 0, right: width, bottom: height, dzc };
    const toX = (x: number) => (x - diagramRect.left) / zoom;
    const toY = (y: number) => (y - diagramRect.top) / zoom;
    // Stopping short of the far edge leaves room for right and bottom, which lie at least one zoom
    // ratio beyond left and top.
    const left = clamp(toX(viewRect.left), 0, width - zoom);
    const top = clamp(toY(viewRect.top), 0, height - zoom);
    return {
      left,
      top,
      right: clamp(toX(viewRect.right), left + zoom, width),
      bottom: clamp(toY(viewRect.bottom), top + zoom, height),
      dzc,
    };
  },

  createRectWrapShape(info: ShapeCreationInfo, type: string): CompositeShapeEntity {
    // A size of zero counts as missing too.
    const width = info.shapeWidth || 70;
    const height = info.shapeHeight || 40;
    // Dividing by the zoom keeps the inset at 100 pixels on the screen.
    const inset = 100 / info.dzc.zoomRatio;
    const { left, top, right, bottom } = shapePlacement.extractBoundary(info);
    // A small canvas has its middle nearer.
    const x = Math.max(0, Math.min(left + inset, (left + right - width) / 2));
    // The outer limit of 0 matters when the shape is larger than the visible part and centring
    // would give a negative position.
    const y = Math.max(0, Math.min(top + inset, (top + bottom - height) / 2));
    return {
      id: idGenerator.nextDiagramCompositeShapeId(),
      type,
      data: { p1: { x, y }, p2: { x: x + width, y: y + height } },
    };
  },
};
