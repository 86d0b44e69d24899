/*
 * Provides the controls for grouping, combining and ungrouping the selection. They don't edit the
 * diagram themselves: each sends the host a menu request with a kind and an operation, and the
 * host works out what is selected. That is why no entities are passed in, and why the caller
 * decides when each control is shown.
 */
import type { ReactNode } from "react";
import type { BooleanOperation } from "../diagram/types.ts";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { toolbarIcons } from "../ui/icons/toolbarIcons.tsx";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import type { DiagramSettingsHost } from "./settingsHost.ts";

const iconSize = { width: 16, height: 16 };

/**
 * Each entry holds the value sent to the host, the text and the icon, in the order of the menu.
 * The icons are elements created once when the module loads and reused on every render.
 */
const operations: readonly (readonly [BooleanOperation, string, ReactNode])[] = [
  ["unite", "Unite", toolbarIcons.union(iconSize)],
  ["intersect", "Intersect", toolbarIcons.intersection(iconSize)],
  ["subtract", "Subtract", toolbarIcons.subtraction(iconSize)],
  ["exclude", "Exclude", toolbarIcons.exclusion(iconSize)],
  ["divide", "Divide", toolbarIcons.division(iconSize)],
];

interface GroupSettingsProps {
  readonly host: DiagramSettingsHost;
}

/** For several entities. */
export const GroupCombineMenu = ({ host }: GroupSettingsProps): ReactNode => (
  <PanelRow>
    <PanelButton title="Group" onPress={() => host.handleMenuRequest("group", "group")}>
      {toolbarIcons.group(iconSize)}
      Group
    </PanelButton>
    <MenuButton<BooleanOperation>
      className="combine-button"
      label="Combine"
      icon={toolbarIcons.intersection(iconSize)}
      items={operations.map(([value, display, icon]) => ({ value, display, icon }))}
      onItemSelect={(operation) => host.handleMenuRequest("combine", operation)}
    />
  </PanelRow>
);

/**
 * Sends the same "group" request as the Group button and differs in the second argument alone, so
 * the host must look at both.
 */
export const UngroupButton = ({ host }: GroupSettingsProps): ReactNode => (
  <PanelRow>
    <PanelButton title="Ungroup" onPress={() => host.handleMenuRequest("group", "ungroup")}>
      {toolbarIcons.ungroup(iconSize)}
      Ungroup
    </PanelButton>
  </PanelRow>
);
