/*
 * Gives labels, connections and shapes new ids when they are put into a group or taken out of one,
 * and finds what has to go along with them. partitionConnectedEntityByConnections widens a
 * selection to everything its connections reach. regenerateEditorIds renews labels and returns a
 * map from old to new ids, which regenerateConnectionIds needs in order to point connections at
 * the renewed labels. Nothing is changed in place: the results are new objects, and the caller has
 * to put them into the diagram.
 */
import { idGenerator } from "../../model/records/idGenerator.ts";
import type {
  ConnectionEntity,
  DiagramBlock,
  GroupEntity,
  GroupMember,
  LabelEditorModel,
  ShapeEntity,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";

type Elements = DiagramBlock["elements"];
type NewIds = ReadonlyMap<string, string>;

/** What grouping and ungrouping need: fresh ids, and everything that connections tie together. */
export const entityIdRegenerator = {
  regenerateEditorIds(
    elements: Elements,
    labels: readonly LabelEditorModel[],
    isInGroup: boolean,
  ): readonly [elements: Elements, newIds: NewIds] {
    const newIds = new Map(labels.map(({ id }) => [id, idGenerator.nextIdByPreviousId(id)]));
    // Entries under a renewed id are dropped here, or the label would be in the result twice,
    // under its old and its new id. The renewed labels end up behind the kept ones.
    const kept = Object.entries(elements).filter(([key]) => !newIds.has(key));
    const renewed = labels.map((label) => {
      const id = newIds.get(label.id) as string;
      return [id, { ...label, id, isInGroup }] as const;
    });
    return [Object.fromEntries([...kept, ...renewed]), newIds];
  },

  /** A connection is renewed exactly when one of its labels is. */
  regenerateConnectionIds(
    connections: readonly ConnectionEntity[] | undefined,
    renewedIds: readonly string[],
    labelIds: readonly string[],
    newIds: NewIds,
    isInGroup: boolean,
  ): readonly [
    connections: readonly ConnectionEntity[] | undefined,
    newConnectionIds: readonly string[],
  ] {
    const newConnectionIds: string[] = [];
    const result = connections?.map((connection) => {
      const { fromEditorId, toEditorId } = connection;
      const isRenewed = renewedIds.includes(connection.id);
      // Both lists must come from the same search. A connection that touches a listed label
      // without being listed itself, or the reverse, throws before anything is returned.
      if (isRenewed !== [fromEditorId, toEditorId].some((id) => labelIds.includes(id))) {
        throw new Error("there is some problem on grouping editors with connections");
      }
      if (!isRenewed) return connection;
      const id = idGenerator.nextDiagramConnectionId();
      // Collected in the order of the diagram's connections, not in that of renewedIds.
      newConnectionIds.push(id);
      return {
        ...connection,
        id,
        fromEditorId: newIds.get(fromEditorId) ?? fromEditorId,
        toEditorId: newIds.get(toEditorId) ?? toEditorId,
        isInGroup,
      };
    });
    return [result, newConnectionIds];
  },

  // The copy is shallow, so only the outer id is new and the members of a group keep theirs.
  regenerateShapeIds: <Shape extends GroupMember>(shapes: readonly Shape[]): readonly Shape[] =>
    shapes.map((shape) => ({ ...shape, id: idGenerator.nextIdByPreviousId(shape.id) })),

  /** The shapes of a group at every depth, each nested group behind its members. */
  destructAllLevelToShapes({ entities }: GroupEntity): {
    readonly shapes: readonly ShapeEntity[];
    /** Whether it holds no labels. */
    readonly shapeOnly: boolean;
  } {
    let shapeOnly = true;
    // For a group of a line a and a nested group g, which holds a line b and a linked label, this
    // gives a, b, g with shapeOnly false. The outer group itself isn't in the list.
    const shapes = entities.flatMap((member): readonly ShapeEntity[] => {
      if (entityClassifier.isGroupedEntity(member)) {
        const inner = entityIdRegenerator.destructAllLevelToShapes(member);
        shapeOnly &&= inner.shapeOnly;
        return [...inner.shapes, member];
      }
      if (entityClassifier.isGeneralShape(member)) return [member];
      shapeOnly = false;
      return [];
    });
    return { shapes, shapeOnly };
  },

  findAllConnectionsToEditor: (
    editorId: string,
    { connections }: DiagramBlock,
  ): readonly string[] =>
    (connections ?? [])
      .filter(({ fromEditorId, toEditorId }) => [fromEditorId, toEditorId].includes(editorId))
      .map(({ id }) => id),

  /** The given ids and all labels and connections that hang together with them. */
  findConnectedEditorAndConnections(
    ids: readonly string[],
    diagram: DiagramBlock,
  ): readonly string[] {
    const found = new Set<string>();
    const pending = [...ids];
    for (let id = pending.pop(); id !== undefined; id = pending.pop()) {
      // The given ids may repeat, and a connection with the same label at both ends adds it twice
      // in one push, so an id can be popped again after it was handled.
      if (found.has(id)) continue;
      found.add(id);
      const next = getNeighbours(id, diagram);
      pending.push(...next.filter((other) => !found.has(other) && !pending.includes(other)));
    }
    return [...found];
  },

  partitionConnectedEntityByConnections(ids: readonly string[], diagram: DiagramBlock) {
    const isTied = (id: string) =>
      idGenerator.isDiagramEditorId(id) || idGenerator.isDiagramConnectionId(id);
    const tied = entityIdRegenerator.findConnectedEditorAndConnections(ids.filter(isTied), diagram);
    return {
      shapeIds: ids.filter((id) => !isTied(id)),
      editorIds: tied.filter(idGenerator.isDiagramEditorId),
      connectionIds: tied.filter(idGenerator.isDiagramConnectionId),
    };
  },
};

function getNeighbours(id: string, diagram: DiagramBlock): readonly string[] {
  if (idGenerator.isDiagramEditorId(id)) {
    return entityIdRegenerator.findAllConnectionsToEditor(id, diagram);
  }
  // The id of a connection that isn't in the diagram leads nowhere, but it still stays in the
  // result of the search.
  const connection = diagram.connections?.find((other) => other.id === id);
  return connection ? [connection.fromEditorId, connection.toEditorId] : [];
}
