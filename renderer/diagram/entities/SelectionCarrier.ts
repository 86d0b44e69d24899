/*
 * Answers what is selected in a diagram, by the user and by others, for one render. The
 * constructor matches the ids of the route and of the remote selections against the entities that
 * the diagram has, and the methods then only read the resulting sets and maps. Nothing is updated
 * later, so a changed route or diagram needs a new carrier. Members of selected groups are kept
 * apart from the selected ids themselves, because they look selected without counting as such.
 */
import type { CursorRoute } from "../../model/records/types.ts";
import { clampPointIndex } from "../paths/linePoints.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  GroupEntity,
  SelectionFlags,
  SubSelection,
} from "../types.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { linkedEntities } from "./linkedEntities.ts";

/** What another person has selected. */
export interface RemoteDiagramSelection {
  readonly ids: readonly string[];
  readonly color?: string | undefined;
}

const unknownColor = "orange";

/** The selection of one render, with ids that the diagram no longer has left out. */
export class SelectionCarrier {
  /**
   * As the route gives them, so ids that the diagram no longer has are still among them.
   */
  private readonly rawIds: readonly string[];
  private readonly entities: readonly DiagramEntity[];
  private readonly ids: ReadonlySet<string>;
  private readonly first: DiagramEntity | undefined;
  private readonly subSelection: SubSelection | undefined;
  /** What selected groups hold, labels included. */
  private readonly memberIds: ReadonlySet<string>;
  private readonly remoteColors: ReadonlyMap<string, string>;

  constructor(
    diagram: DiagramBlock,
    route: CursorRoute | undefined,
    remoteSelections: readonly RemoteDiagramSelection[] = [],
  ) {
    // Without a controlled route there is no selection of the user's own: the sets stay empty,
    // while remote selections still count.
    const info = route?.controlled ? route.controlSelectedInfo : undefined;
    this.rawIds = info?.selectedIds ?? [];
    const wanted = new Set(this.rawIds);
    const all = entityClassifier.extractAllEntities(diagram);
    this.entities = all.filter(({ id }) => wanted.has(id));
    this.ids = new Set(this.entities.map(({ id }) => id));
    // The route's order decides which one is first, whereas entities has the order of the diagram.
    const firstId = this.rawIds.find((id) => this.ids.has(id));
    this.first = this.entities.find(({ id }) => id === firstId);
    this.subSelection = normalize(info?.subSelection as SubSelection | undefined, this.entities);
    this.memberIds = new Set(this.entities.flatMap(listMemberIds));
    // An entity that several others selected gets the color of the last of them, as later entries
    // of a map replace earlier ones.
    this.remoteColors = new Map(
      remoteSelections.flatMap(({ color = unknownColor, ids }) =>
        all
          .filter(({ id }) => ids.includes(id))
          .flatMap((entity) => [entity.id, ...listMemberIds(entity)])
          .map((id) => [id, color] as const),
      ),
    );
  }

  /** In the order of the diagram. */
  getSelectedEntities = (): readonly DiagramEntity[] => this.entities;
  /** As the route has them. */
  getSelectedDgObj = (): readonly string[] => this.rawIds;
  selectedIdSet = (): ReadonlySet<string> => this.ids;
  getSubSelection = (): SubSelection | undefined => this.subSelection;

  singleEntity = (): DiagramEntity | undefined => (this.ids.size === 1 ? this.first : undefined);
  singleEditorId(): string | undefined {
    const entity = this.singleEntity();
    return entity && entityClassifier.isDiagramEditor(entity) ? entity.id : undefined;
  }

  isSingleSelected = (id: string): boolean => this.ids.size === 1 && this.ids.has(id);
  /**
   * True when this id is one of several selected ones; it says nothing about group entities.
   */
  isInGroupSelected = (id: string): boolean => this.ids.size > 1 && this.ids.has(id);
  isAnySelected = (id: string, withMembers = false): boolean =>
    this.ids.has(id) || (withMembers && this.memberIds.has(id));
  isRemoteSelected = (id: string): boolean => this.remoteColors.has(id);
  getRemoteSelectedColor = (id: string): string => this.remoteColors.get(id) ?? unknownColor;

  /** How an entity shows that it is selected; members of a selected group count as several. */
  getFlags(id: string): SelectionFlags {
    const isRemoteSelected = this.isRemoteSelected(id);
    return {
      isSelected: this.isSingleSelected(id),
      isGroupSelected: this.isInGroupSelected(id) || this.memberIds.has(id),
      isRemoteSelected,
      remoteSelectedColor: isRemoteSelected ? this.getRemoteSelectedColor(id) : undefined,
    };
  }
}

const isGroup = (entity: DiagramEntity): entity is GroupEntity =>
  entityClassifier.isGroupedEntity(entity);

/**
 * Goes down into nested groups, and adds the labels that links in the group refer to, since those
 * have ids of their own outside the group. Gives nothing for other entities.
 */
function listMemberIds(entity: DiagramEntity): readonly string[] {
  if (!isGroup(entity)) return [];
  return [
    ...entity.entities.flatMap((member) => [member.id, ...listMemberIds(member)]),
    ...linkedEntities.findAllOriginalEditorIds(entity.entities),
  ];
}

/**
 * Keeps a sub-selection only where it fits what is selected. A rotation may go with several
 * entities, the other kinds need exactly one.
 */
function normalize(
  subSelection: SubSelection | undefined,
  [entity, ...others]: readonly DiagramEntity[],
): SubSelection | undefined {
  if (!entity || !subSelection) return undefined;
  if (subSelection.type === "rotation-around") return subSelection;
  if (others.length > 0) return undefined;
  const { type } = entity as { readonly type?: string };
  switch (subSelection.type) {
    case "plot":
      return type === "plot" ? subSelection : undefined;
    case "complex-shape-control":
      return type === "complex" ? subSelection : undefined;
    case "line-point": {
      if (!entityClassifier.isLineOrPolygon(entity)) return subSelection;
      // The line may have fewer points than when the index was stored. An index that still fits
      // gives back the same object, otherwise a copy has the corrected one.
      const index = clampPointIndex(entity, Number(subSelection.index));
      return index === subSelection.index ? subSelection : { ...subSelection, index };
    }
    default:
      return undefined;
  }
}
