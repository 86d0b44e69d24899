/*
 * Builds the panel's settings menu from the current layout. Each entry is worded as the change it
 * will make, and its value is the function that makes it, so selecting an entry simply calls its
 * value.
 */
import { Icon } from "../ui/icons/icons.tsx";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import type { CasPanelLayout } from "./casDialogSnapshotStore.ts";

interface CasSettingsMenuProps {
  readonly layout: CasPanelLayout;
  readonly onToggleTerminal: () => void;
  readonly onToggleAssuming: () => void;
  readonly onDockModeChange: (mode: CasPanelLayout["dockMode"]) => void;
  readonly onClose: () => void;
}

export function CasSettingsMenu({ layout, ...actions }: CasSettingsMenuProps) {
  const { assumingVisible, dockMode, terminalVisible } = layout;
  // There are two modes to switch between, and the menu offers the one not in use: a panel docked
  // "right" gets "Float", a floating one gets "Dock Right".
  const otherMode = dockMode === "floating" ? "right" : "floating";
  const items = [
    {
      display: `${terminalVisible ? "Hide" : "Show"} Terminal/Debug`,
      value: actions.onToggleTerminal,
    },
    { display: `${assumingVisible ? "Hide" : "Show"} Assuming`, value: actions.onToggleAssuming },
    {
      display: otherMode === "right" ? "Dock Right" : "Float",
      // Wrapped, since the menu calls the function without arguments and the mode has to be
      // passed.
      value: () => actions.onDockModeChange(otherMode),
    },
    { display: "Close", value: actions.onClose },
  ];
  return (
    <MenuButton
      className="cas-settings-menu"
      title="CAS settings"
      ariaLabel="CAS settings"
      variant="header"
      caret={false}
      icon={<Icon name="settings" />}
      containerStyle={{ minWidth: 170 }}
      items={items}
      onItemSelect={(action: () => void) => action()}
    />
  );
}
