/*
 * Writes changed entities back into a diagram and returns the result. The kind of an entity
 * decides where it goes: connections and shapes belong in lists, labels in a map under their id,
 * and the intersections are one record. Several entities are applied one after the other, each to
 * the diagram that the previous one left.
 */
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { diagramNeighbours, isXyMatrix } from "../diagramNeighbours.ts";
import type {
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  IntersectionsRecord,
  LabelEditorModel,
  ShapeEntity,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";

/** Puts changed entities back into their diagram, in place of those with the same ids. */
export const entityUpdater = {
  changeEntityInData(diagram: DiagramBlock, entity: DiagramEntity | DiagramBlock): DiagramBlock {
    switch (entityClassifier.getEntityType(entity)) {
      case "diagram":
        // A whole diagram replaces the given one, so in a list it drops the changes made before
        // it.
        return entity as DiagramBlock;
      case "connection":
        return immutableUpdate.setProp(
          diagram,
          "connections",
          diagram.connections &&
            immutableUpdate.replaceArrayByEntity(diagram.connections, entity as ConnectionEntity),
        );
      case "shape-arrow":
      case "shape-object":
      case "shape-composite":
      case "group": {
        const shapes =
          diagram.shapes &&
          immutableUpdate.replaceArrayByEntity(diagram.shapes, entity as ShapeEntity);
        const changed = immutableUpdate.setProp(diagram, "shapes", shapes);
        // Normalizing has to see the new matrix, so it runs on the changed diagram.
        return isXyMatrix(entity) ? diagramNeighbours.normalizeDiagram(changed) : changed;
      }
      case "text":
        // A diagram without a map of labels starts from an empty one.
        return immutableUpdate.setProp(
          diagram,
          "elements",
          immutableUpdate.setProp(diagram.elements ?? {}, entity.id, entity as LabelEditorModel),
        );
      case "intersection":
        return immutableUpdate.setProp(diagram, "intersections", entity as IntersectionsRecord);
      case "linked":
        // Links change with the group that holds them.
        return diagram;
      case "temporary":
        throw new Error("not supported");
    }
  },

  // An empty list gives back the same diagram.
  changeEntitiesInData: (diagram: DiagramBlock, entities: readonly DiagramEntity[]): DiagramBlock =>
    entities.reduce(entityUpdater.changeEntityInData, diagram),
};
