/*
 * Shows number fields for the rotation and horizontal skew of one entity, leaving out those it
 * does not support. A new angle takes one of two ways: an ordinary entity gets it written into its
 * data through `change`, while a group is transformed as a whole through `host`. The change mode
 * of the field is passed along on both ways.
 */
import type { ReactNode } from "react";
import { diagramOperations } from "../diagram/diagramOperations.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { rotateFramed, skewFramed } from "../diagram/entities/selectionTransforms.ts";
import type { ChangeMode, DiagramEntity } from "../diagram/types.ts";
import { PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { NumberField } from "../fields/NumberField.tsx";
import type { ChangeProperties, DiagramSettingsHost } from "./settingsHost.ts";

interface TurnFieldsProps {
  readonly entity: DiagramEntity;
  readonly change: ChangeProperties;
  readonly host: DiagramSettingsHost;
}

/**
 * The keys double as names of data values: they are read with `getDataValue` and written under the
 * same name. The other entries are spread into `NumberField` unchanged.
 */
const angles = [
  {
    key: "rotation",
    title: "Rotation in degree",
    icon: "M13 3A6.5 6.5 0 1 0 15 10M13 0V3.5H9.5",
    min: 0,
    max: 359,
  },
  { key: "skewX", title: "Skew X in degree", icon: "M5 2.5H16L12.5 13.5H1.5Z", min: -85, max: 85 },
] as const;

/** How far one entity is turned and slanted. */
export function TurnFields({ change, entity, host }: TurnFieldsProps): ReactNode {
  const shown = angles.filter(({ key }) => canTurn(entity, key));
  if (shown.length === 0) return null;
  const set = (key: "rotation" | "skewX", angle: number, mode: ChangeMode) => {
    // A group turns by a difference, a skew takes the angle itself. With a group at 30 degrees,
    // entering 45 rotates it by 15. The difference is taken from the `group` handed to the
    // callback, not from the rendered entity.
    if (!entityClassifier.isGroupedEntity(entity)) change("data", { [key]: angle }, mode);
    else if (key === "skewX") host.transform((group) => skewFramed(group, angle), mode);
    else host.transform((group) => rotateFramed(group, angle - group.rotation), mode);
  };
  return (
    <PanelRow>
      {shown.map(({ key, ...field }) => (
        <NumberField
          key={key}
          {...field}
          unit={key === "skewX" ? "°" : undefined}
          decimals={1}
          disableSlider
          value={Number(diagramOperations.getDataValue(entity, key, 0))}
          onChange={(angle, mode) => set(key, angle, mode)}
        />
      ))}
    </PanelRow>
  );
}

/**
 * Diagram editors and groups support both angles. A composite shape is asked for each key
 * separately, so it may show one field, both or none.
 */
const canTurn = (entity: DiagramEntity, key: string): boolean =>
  entityClassifier.isDiagramEditor(entity) ||
  entityClassifier.isGroupedEntity(entity) ||
  (entityClassifier.isCompositeShape(entity) &&
    compositeShapeRegistry.getShapeManagement(entity).isSupportStyle(key, entity));
