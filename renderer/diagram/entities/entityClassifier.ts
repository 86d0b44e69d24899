/*
 * Tells what kind an entity is from the beginning of its id, and uses that to look entities up and
 * to list them. The type guards read nothing but the id, so an id must keep its prefix for as long
 * as the entity exists. Lookups go by the same kind, which decides which part of the diagram is
 * searched.
 */
import { idGenerator } from "../../model/records/idGenerator.ts";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  DiagramEntityKind,
  GroupEntity,
  GroupMember,
  LabelEditorModel,
  LinkEntity,
  PolygonEntity,
  ShapeEntity,
  StraightPolygonEntity,
  TemporaryShape,
} from "../types.ts";

type Identified = { readonly id: string };
type Typed = { readonly type?: string | undefined };

// The first one that an id begins with decides. Ids of guides and of the block itself have none.
const kindsByPrefix: readonly (readonly [string, DiagramEntityKind])[] = [
  ["temp", "temporary"],
  ["de", "text"],
  ["dc", "connection"],
  ["da", "shape-arrow"],
  ["ds", "shape-object"],
  ["dp", "shape-composite"],
  ["di", "intersection"],
  ["dg", "group"],
  ["dl", "linked"],
];

/**
 * For example, "da1" is a "shape-arrow" and "dg1" a "group". An id with none of the prefixes
 * counts as "diagram".
 */
const getEntityType = ({ id }: Identified): DiagramEntityKind =>
  kindsByPrefix.find(([prefix]) => id.startsWith(prefix))?.[1] ?? "diagram";

/** Tells entities apart by their ids, and finds them in their diagram. */
export const entityClassifier = {
  getEntityType,

  // Like the guards below, this narrows the type without looking at any field, so an entity with a
  // wrong prefix would be treated as something that it isn't.
  isDiagramEditor: (entity: Identified): entity is LabelEditorModel =>
    getEntityType(entity) === "text",
  isConnection: (entity: Identified): entity is ConnectionEntity =>
    getEntityType(entity) === "connection",
  isShapeArrow: (entity: Identified): entity is ArrowEntity =>
    getEntityType(entity) === "shape-arrow",
  isPrimitiveShape: (entity: Identified): entity is PolygonEntity =>
    getEntityType(entity) === "shape-object",
  isCompositeShape: (entity: Identified): entity is CompositeShapeEntity =>
    getEntityType(entity) === "shape-composite",
  isGroupedEntity: (entity: Identified): entity is GroupEntity => getEntityType(entity) === "group",
  isLinkedEntity: (entity: Identified): entity is LinkEntity => getEntityType(entity) === "linked",
  isTemporaryEntity: (entity: Identified): entity is TemporaryShape =>
    getEntityType(entity) === "temporary",
  // Both kinds keep their geometry in points, which is why callers often handle them together.
  // Composite shapes are not among them.
  isLineOrPolygon: (entity: Identified): entity is ArrowEntity | PolygonEntity =>
    entityClassifier.isShapeArrow(entity) || entityClassifier.isPrimitiveShape(entity),
  /** A line, polygon or composite shape. */
  isGeneralShape: (entity: Identified): entity is Exclude<ShapeEntity, GroupEntity> =>
    idGenerator.isDiagramShapeOrArrowOrCompositeId(entity.id),

  // By the type alone: callers know the kind.
  isPolygon: (entity: Typed): entity is StraightPolygonEntity => entity.type === "polygon",
  isRullerArrow: ({ shaft }: Pick<ArrowEntity, "shaft">): boolean => shaft === "|",

  // Searches only the top level: a shape inside a group isn't found by its own id. Links and
  // temporary shapes give undefined, as do ids without a known prefix.
  getEntityById(diagram: DiagramBlock, id: string): DiagramEntity | undefined {
    switch (getEntityType({ id })) {
      case "shape-arrow":
      case "shape-object":
      case "shape-composite":
      case "group":
        return diagram.shapes?.find((shape) => shape.id === id);
      case "text":
        // Labels are keyed by their id, so no search is needed.
        return diagram.elements[id] as LabelEditorModel | undefined;
      case "connection":
        return diagram.connections?.find((connection) => connection.id === id);
      case "intersection":
        // There is at most one in a diagram, so its id isn't compared with the given one.
        return diagram.intersections;
      default:
        return undefined;
    }
  },

  /** With what groups hold in their place. */
  listMembers: (entities: readonly GroupMember[]): readonly GroupMember[] =>
    entities.flatMap((entity) =>
      entityClassifier.isGroupedEntity(entity)
        ? entityClassifier.listMembers(entity.entities)
        : [entity],
    ),

  /** Everything in the diagram, its caption included. */
  extractAllEntities: (diagram: DiagramBlock): readonly DiagramEntity[] => [
    ...(diagram.shapes ?? []),
    ...Object.values(diagram.elements ?? {}).filter(
      (editor): editor is LabelEditorModel => !!editor,
    ),
    ...(diagram.connections ?? []),
    ...(diagram.intersections ? [diagram.intersections] : []),
  ],
};
