/*
 * Covers the marks drawn where lines and shapes cross, in two separate parts. One sets the form
 * and size of the marks and is used while a mark is selected; the other sits with a shape and
 * switches its marks on or off or blocks it. Form, size and blocking go through the shared updater
 * as settings, whereas switching marks edits the diagram's intersections record directly.
 */
import type { ReactNode } from "react";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { intersectionGroups } from "../diagram/paths/intersectionGroups.ts";
import type { DiagramBlock, DiagramEntity, IntersectionsRecord } from "../diagram/types.ts";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { NumberField } from "../fields/NumberField.tsx";
import { idGenerator } from "../model/records/idGenerator.ts";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import type { ChangeProperties, DiagramSettingsHost } from "./settingsHost.ts";

const circle = "M4 8A5 5 0 0 1 14 8A5 5 0 0 1 4 8Z";
/**
 * The keys are the values stored as shapeType, so renaming one would leave saved diagrams without
 * a selected button. They also give the button order. The "o+" icon joins two paths, which works
 * because the second starts with its own move command.
 */
const types = {
  o: circle,
  "o+": `${circle}M4 8H14M9 3V13`,
  x: "M4 3L14 13M14 3L4 13",
  "+": "M4 8H14M9 3V13",
};

/** The marks where entities cross. */
export function IntersectionTypeSettings({
  change,
  record,
}: {
  readonly record: IntersectionsRecord;
  readonly change: ChangeProperties;
}): ReactNode {
  // The values are read from the record shared by the diagram's marks, not from a single mark.
  const current = entitySettings.getSettings(record, "shapeType");
  return (
    <PanelRow>
      {Object.entries(types).map(([type, icon]) => (
        <PanelButton
          key={type}
          title={`Intersection Type ${type}`}
          selected={type === current}
          onPress={() => change("settings", { shapeType: type })}
        >
          <PanelIcon d={icon} />
        </PanelButton>
      ))}
      <NumberField
        title="Intersection Size"
        icon="M2 8H16M5 5L2 8L5 11M13 5L16 8L13 11"
        unit="px"
        min={2}
        max={50}
        value={entitySettings.getSettings(record, "radius")}
        onChange={(value, mode) => change("settings", { radius: value }, mode)}
      />
    </PanelRow>
  );
}

interface IntersectionTogglesProps {
  readonly shape: DiagramEntity;
  readonly diagram: DiagramBlock;
  readonly host: DiagramSettingsHost;
  readonly change: ChangeProperties;
}

/** Whether a shape's crossings are marked, and whether it takes part in those of others. */
export function IntersectionToggles(props: IntersectionTogglesProps): ReactNode {
  const { change, diagram, host, shape } = props;
  const { intersections } = diagram;
  // A diagram without a record has no marks at all, so the shape counts as unmarked and the group
  // lookup is skipped.
  const isMarked = Boolean(intersections && intersectionGroups.isEntityIn(intersections, shape));
  // Stored on the shape itself and not in the record, so it can be set whether or not the shape is
  // marked.
  const isBlocked = Boolean(entitySettings.getSettings(shape, "blockIntersection"));
  const toggleMarks = () =>
    host.edit((current) => {
      // The record is created with the first mark. It starts with an id and an empty list, which
      // addEntity then fills.
      const record = current.intersections ?? {
        id: idGenerator.nextDiagramIntersectionId(),
        items: [],
      };
      // The direction comes from the rendered state, so a click does the opposite of the tick the
      // user saw, while the record it works on is the current one. Both functions take a record
      // and a shape and return the record to store, which makes them interchangeable here.
      const edit = isMarked ? intersectionGroups.removeEntity : intersectionGroups.addEntity;
      return { ...current, intersections: edit(record, shape) };
    });
  return (
    <MenuButton<"marks" | "block">
      variant="toolbar"
      label="..."
      ariaLabel="Intersections"
      caret={false}
      items={[
        { value: "marks", display: "Intersection", isCheckBox: true, checked: isMarked },
        { value: "block", display: "Block Intersection", isCheckBox: true, checked: isBlocked },
      ]}
      onItemSelect={(value) =>
        value === "marks" ? toggleMarks() : change("settings", { blockIntersection: !isBlocked })
      }
    />
  );
}
