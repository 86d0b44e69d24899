import { idGenerator } from "../model/records/idGenerator.ts";
import type { CompositeShapeEntity, DiagramBlock } from "./types.ts";

/** What a commutative diagram does with the labels it owns. */
export interface DiagramNeighbours {
  /** Lays out the owned labels of every commutative diagram again. */
  normalizeDiagram(diagram: DiagramBlock): DiagramBlock;
  getOwnedEditorIds(shape: CompositeShapeEntity): readonly string[];
}

/**
 * The services of the shape library that changing a diagram needs. The page entry hands them over
 * once at start.
 */
export const diagramNeighbours: DiagramNeighbours = {
  normalizeDiagram: (diagram) => diagram,
  getOwnedEditorIds: () => [],
};

export function setDiagramNeighbours(services: DiagramNeighbours): void {
  Object.assign(diagramNeighbours, services);
}

export const isXyMatrix = (entity: {
  readonly id: string;
  readonly type?: string | undefined;
}): entity is CompositeShapeEntity =>
  idGenerator.isDiagramCompositeShapeId(entity.id) && entity.type === "xymatrix";

/** A cell or an arrow label of a commutative diagram, which is selected in its place. */
export function isOwnedEditorId({ elements, shapes }: DiagramBlock, id: string): boolean {
  const owner =
    idGenerator.getDiagramControlledEditorOwnerId(id) ?? elements?.[id]?.xyMatrixOwnerId;
  return !!owner && !!shapes?.some((shape) => shape.id === owner);
}
