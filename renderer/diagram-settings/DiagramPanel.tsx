import type { ReactNode } from "react";
import { entitySettings } from "../diagram/entitySettings.ts";
import type { DiagramBlock, DiagramSettingValues } from "../diagram/types.ts";
import { PanelButton, PanelIcon, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { NumberField } from "./NumberField.tsx";
import type { ChangeMode, DiagramSettingsHost } from "./settingsHost.ts";

interface DiagramPanelProps {
  readonly diagram: DiagramBlock;
  readonly host: DiagramSettingsHost;
}

/** The settings of the diagram itself, while nothing in it is selected. */
export function DiagramPanel({ diagram, host }: DiagramPanelProps): ReactNode {
  const set = <Key extends keyof DiagramSettingValues>(
    key: Key,
    value: DiagramSettingValues[Key],
    mode?: ChangeMode,
  ) => host.edit((current) => entitySettings.setSetting(current, key, value), mode);
  const hasGrid = entitySettings.getSettings(diagram, "grid");
  const snaps = entitySettings.getSettings(diagram, "snapToOtherShapes");
  return (
    <PanelRow>
      <PanelButton title="Show Grid" selected={hasGrid} onPress={() => set("grid", !hasGrid)}>
        <PanelIcon d="M2 5.5H16M2 10.5H16M6.5 1V15M11.5 1V15" />
        Grid
      </PanelButton>
      {hasGrid && (
        <NumberField
          title="Grid Size"
          icon="M2 8H16M2 4V12M16 4V12"
          unit="px"
          min={2}
          max={200}
          value={entitySettings.getSettings(diagram, "gridSize")}
          onChange={(value, mode) => set("gridSize", value, mode)}
        />
      )}
      <PanelButton
        title="Snap To Other Shapes"
        selected={snaps}
        onPress={() => set("snapToOtherShapes", !snaps)}
      >
        <PanelIcon d="M2 2H8V14H2ZM11 5H16V11H11M11 1V15" />
        Snap
      </PanelButton>
    </PanelRow>
  );
}
