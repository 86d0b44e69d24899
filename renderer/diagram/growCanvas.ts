import { geometry } from "../model/geometry/geometry.ts";
import type { Box, Point } from "../model/records/types.ts";
import { diagramEditorKeys } from "./diagramEditorKeys.ts";
import { entityClassifier } from "./entities/entityClassifier.ts";
import { moveEntitiesByIds } from "./entities/entityMoving.ts";
import { entitySettings } from "./entities/entitySettings.ts";
import { shapeHitTests } from "./paths/shapeHitTests.ts";
import type { DiagramBlock } from "./types.ts";

const gap = 20;

/**
 * Makes the canvas reach to a corner. Diagrams in a line of text have a width of their own; the
 * others are as wide as the text.
 */
export function growCanvas(diagram: DiagramBlock, corner: Point): DiagramBlock {
  const grow = (setting: "diagramWidth" | "diagramHeight", end: number) =>
    end > entitySettings.getSettings(diagram, setting) && { [setting]: Math.ceil(end + gap) };
  const width = diagram.isInline && grow("diagramWidth", corner.x);
  const height = grow("diagramHeight", corner.y);
  if (!width && !height) return diagram;
  return { ...diagram, settings: { ...diagram.settings, ...width, ...height } };
}

/** How far down the drawing reaches. On a lower canvas it would lie over the text below. */
export function getFoot({ elements, shapes = [] }: DiagramBlock): number {
  // The box of a figure may be larger than what is drawn.
  const lines = entityClassifier
    .listMembers(shapes)
    .flatMap((entity) => shapeHitTests.getBreakDownInfo(entity)?.data ?? []);
  const labels = diagramEditorKeys.getDiagramEditors(elements);
  return Math.max(
    lines.length > 0 ? geometry.genericLinesBbox(lines).p2.y : 0,
    ...labels.map(({ shape }) => shape.data.p.y),
  );
}

/** For an entity that draws more than before: below it the canvas grows, above it makes room. */
export function growForEntity(diagram: DiagramBlock, id: string, { p1, p2 }: Box): DiagramBlock {
  if (p1.y >= 0) return growCanvas(diagram, p2);
  const down = { x: 0, y: gap - p1.y };
  const moved = moveEntitiesByIds(diagram, new Set([id]), down).diagram;
  return growCanvas(moved, geometry.addPoint(p2, down));
}
