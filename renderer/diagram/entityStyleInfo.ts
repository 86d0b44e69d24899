/*
 * Turns the style of an entity into what its SVG needs. The entity's kind decides which style keys
 * count, from a fixed table or, for composite shapes, from the registry; these keys, the style and
 * an id for the page then go to entityStyles.
 */
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { entityStyles } from "./entityStyles.tsx";
import { tempStyleIds } from "./tempStyleIds.ts";
import type {
  CompositeShapeEntity,
  DiagramEntity,
  DiagramEntityKind,
  EntityStyle,
  HtmlStyleInfo,
  LabelEditorModel,
  StyleIdContext,
} from "./types.ts";

const lineKeys = ["strokeColor", "thickness", "fillColor", "lineJoin", "lineCap"];
const frameKeys = ["strokeColor", "thickness", "fillColor", "strokeType"];

const keysByKind: Partial<Record<DiagramEntityKind, readonly string[]>> = {
  connection: lineKeys,
  "shape-arrow": lineKeys,
  "shape-object": [...lineKeys, "strokeType", "boxShadow"],
  intersection: frameKeys,
  text: [...frameKeys, "boxShadow"],
};

export const entityStyleInfo = {
  /** An entity's look as SVG: what applies to its kind. */
  getEntityHtmlStyleInfo(
    entity: DiagramEntity,
    defaultBorderColor: string | undefined,
    context: StyleIdContext,
  ): HtmlStyleInfo {
    const kind = entityClassifier.getEntityType(entity);
    const keys =
      kind === "shape-composite"
        ? getCompositeKeys(entity as CompositeShapeEntity)
        : keysByKind[kind];
    // A kind with no keys leaves before the id is fetched, because retrieve writes a new id into
    // an entity that has none yet.
    if (!keys) return { style: {} };
    // A label keeps its style on its shape, which may be absent; other entities carry it
    // themselves.
    const style =
      kind === "text"
        ? (entity as LabelEditorModel).shape?.style
        : (entity as { style?: EntityStyle }).style;
    const id = tempStyleIds.retrieve(entity, context);
    return entityStyles.getReactStyleInfo(style, keys, defaultBorderColor, id);
  },
};

const getCompositeKeys = (shape: CompositeShapeEntity): readonly string[] =>
  compositeShapeRegistry.getShapeManagement(shape).styleSupports(shape);
