import { idGenerator } from "../../model/records/idGenerator.ts";
import type { DiagramBlock, DiagramEntity } from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";

const isLabelOrConnection = (id: string): boolean =>
  idGenerator.isDiagramEditorId(id) || idGenerator.isDiagramConnectionId(id);

/** Tells shapes from labels and connections. */
export const entityPartition = {
  /** In the order of the ids; groups are left out. */
  getEntitiesByIds: (ids: readonly string[], diagram: DiagramBlock): readonly DiagramEntity[] =>
    ids
      .filter((id) => isLabelOrConnection(id) || idGenerator.isDiagramShapeOrArrowOrCompositeId(id))
      .flatMap((id) => entityClassifier.getEntityById(diagram, id) ?? []),
};
