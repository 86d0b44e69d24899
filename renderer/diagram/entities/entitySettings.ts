/*
 * Looks up a setting of a diagram or an entity, falls back to a default when none is stored, and
 * writes single settings. getSettings reads the stored value first, then picks the defaults by the
 * kind of entity or asks the registry about a composite shape. The other getters serve callers
 * that already know the kind. Defaults aren't copied into entities here, so a changed table also
 * takes effect for existing ones without a stored value.
 */
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import type {
  ArrowEntity,
  ArrowSettingValues,
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  DiagramSettingValues,
  IntersectionSettingValues,
  IntersectionsRecord,
  LabelEditorModel,
  LabelSettingValues,
} from "../types.ts";
import { compositeShapeRegistry } from "./compositeShapeRegistry.ts";
import { entityClassifier } from "./entityClassifier.ts";

type Settings = { readonly [key: string]: unknown };
type HasSettings = { readonly id: string; readonly settings?: object | undefined };

/**
 * An undefined entry means that there is no default, so whoever reads that key must cope with
 * undefined.
 */
const diagramDefaults: DiagramSettingValues = {
  grid: false,
  gridSize: 10,
  gridBold: undefined,
  gridBoldEvery: undefined,
  textSnapToGrid: false,
  onlyShowGridOnEditing: false,
  snapToOtherShapes: true,
  diagramWidth: 300,
  diagramHeight: 300,
  verticalAlign: "middle",
  cornerRadius: 0,
};

const labelDefaults: LabelSettingValues = { fontSize: "\\normalsize", cornerRadius: 0 };

const arrowDefaults: ArrowSettingValues = {
  isControlPointBreak: false,
  separatorDistance: 10,
  separatorLength: 8,
  breakWidth: undefined,
  breakPositionPercentage: 0.5,
  perpendicularDistance: 0,
  blockIntersection: undefined,
  cornerRadius: 0,
};

const intersectionDefaults: IntersectionSettingValues = {
  shapeType: "o",
  radius: 5,
  cornerRadius: 0,
};

const plotDefaults: Settings = {
  axisType: "school",
  plotAxisNumering: true,
  plotAxisShow: true,
  plotGridShow: true,
  majorSteps: 5,
  minorTickShow: false,
  minorGridShow: false,
  minorStep: 9,
  scale: 8,
  majorTextColor: "#808080",
  majorTextFontSize: 11,
  unitType: "radix10",
  axisColor: "#000",
  axisArrangement: "axis-plot-label",
  axisThickness: 0.5,
  arrowMode: "positive",
};

/** Entities store only what the user changed; this gives the default for the rest. */
export const entitySettings = {
  getSettings,

  getTextSetting: <Key extends keyof LabelSettingValues>(
    { shape }: Pick<LabelEditorModel, "shape">,
    key: Key,
  ): LabelSettingValues[Key] => shape?.settings?.[key] ?? labelDefaults[key],

  // Takes the settings object itself, not the entity that holds it. A stored null counts as not
  // set.
  getArrowOrConnectionSettings: <Key extends keyof ArrowSettingValues>(
    settings: Partial<ArrowSettingValues> | undefined,
    key: Key,
  ): ArrowSettingValues[Key] =>
    (settings?.[key] as ArrowSettingValues[Key] | null | undefined) ?? arrowDefaults[key],

  /** Of a plot's axes as a whole or of one axis. */
  getPlotSettings(record: { readonly settings?: Settings } | undefined, key: string): unknown {
    const stored = record?.settings?.[key];
    // Only undefined falls back here: unlike in the other getters, a stored null is returned as
    // null.
    return stored === undefined ? plotDefaults[key] : stored;
  },

  // The other settings are carried over. Storing null or undefined makes getSettings return the
  // default again.
  setSetting: <Entity extends HasSettings>(entity: Entity, key: string, value: unknown): Entity =>
    immutableUpdate.setProp(entity, "settings", {
      ...entity.settings,
      [key]: value,
    } as Entity["settings"]),
};

/**
 * The first three overloads tie the type of the result to the key. The last one takes keys known
 * only at run time, and its result has to be narrowed by the caller.
 */
function getSettings<Key extends keyof DiagramSettingValues>(
  diagram: DiagramBlock,
  key: Key,
): DiagramSettingValues[Key];
function getSettings<Key extends keyof ArrowSettingValues>(
  line: ArrowEntity | ConnectionEntity,
  key: Key,
): ArrowSettingValues[Key];
function getSettings<Key extends keyof IntersectionSettingValues>(
  intersections: IntersectionsRecord,
  key: Key,
): IntersectionSettingValues[Key];
function getSettings(entity: DiagramEntity | DiagramBlock, key: string): unknown;
function getSettings(entity: DiagramEntity | DiagramBlock, key: string): unknown {
  const kind = entityClassifier.getEntityType(entity);
  // A label keeps its settings in its shape. If there are none, the next line reads those on the
  // label itself.
  const settings = kind === "text" ? (entity as LabelEditorModel).shape?.settings : undefined;
  const stored = ((settings ?? (entity as HasSettings).settings) as Settings | undefined)?.[key];
  // A stored false, 0 or empty string counts as a value, so a plain test for truth would lose a
  // setting that was switched off.
  if (stored !== undefined && stored !== null) return stored;
  // Returned even when undefined, so that a label asked for gridSize doesn't get the 10 meant for
  // diagrams.
  if (kind === "text") return (labelDefaults as unknown as Settings)[key];
  // No type of shape may have other corners.
  if (key === "cornerRadius") return 0;
  // Asked before the tables below, so a composite shape can have a separatorDistance other than
  // the 10 of arrows.
  if (entityClassifier.isCompositeShape(entity)) {
    return compositeShapeRegistry.getShapeManagement(entity).getSettingDefaultValue(key);
  }
  // Kinds without a table of their own end up at diagramDefaults, as the diagram itself does. A
  // key that the chosen table lacks gives undefined.
  const defaults =
    kind === "shape-arrow" || kind === "connection"
      ? arrowDefaults
      : kind === "intersection"
        ? intersectionDefaults
        : diagramDefaults;
  return (defaults as unknown as Settings)[key];
}
