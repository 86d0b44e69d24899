/*
 * Works out which style fields count for an entity and hands them on, either turned into SVG
 * styling or as a filtered copy of the style. Both ways start from a key list: composite shapes
 * get theirs from the registry, other kinds from a table here. The style itself is then read from
 * wherever the entity keeps it.
 */
import type {
  DiagramEntity,
  DiagramEntityKind,
  EntityStyle,
  HtmlStyleInfo,
  StyleIdContext,
} from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { entityStyles } from "./entityStyles.tsx";
import { tempStyleIds } from "./tempStyleIds.ts";

const lineKeys = ["strokeColor", "thickness", "fillColor", "lineJoin", "lineCap"];
const frameKeys = ["strokeColor", "thickness", "fillColor", "strokeType"];

/**
 * Kinds missing here have no keys, so they get an empty SVG style and show no fields.
 */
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
    const keys = getKeys(entity);
    if (!keys) return { style: {} };
    const id = tempStyleIds.retrieve(entity, context);
    return entityStyles.getReactStyleInfo(getStyle(entity), keys, defaultBorderColor, id);
  },

  /** The fields of an entity's style that its kind shows. */
  getShownStyle(entity: DiagramEntity): EntityStyle {
    const keys = getKeys(entity) ?? [];
    const fields = Object.entries(getStyle(entity) ?? {});
    // The tables above don't name fillRule, so it follows fillColor: of fillColor, fillRule and
    // lineCap on a text, the first two are kept.
    return Object.fromEntries(
      fields.filter(
        ([key]) => keys.includes(key) || (key === "fillRule" && keys.includes("fillColor")),
      ),
    );
  },
};

function getKeys(entity: DiagramEntity): readonly string[] | undefined {
  return entityClassifier.isCompositeShape(entity)
    ? compositeShapeRegistry.getShapeManagement(entity).styleSupports(entity)
    : keysByKind[entityClassifier.getEntityType(entity)];
}

/**
 * A label keeps its style on its shape, which may be absent; others carry it themselves.
 */
const getStyle = (entity: DiagramEntity): EntityStyle | undefined =>
  entityClassifier.isDiagramEditor(entity)
    ? entity.shape?.style
    : (entity as { style?: EntityStyle }).style;
