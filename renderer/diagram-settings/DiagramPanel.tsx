/*
 * Shows what can be set on the diagram itself: its grid, its snapping, its vertical alignment when
 * it is inline, and on request its export, accessibility and caption. Values are read through
 * entitySettings, and changes go back through the host as functions of the current diagram. The
 * grid switch governs the rest of its row: size and bold lines appear only with a grid, and two of
 * the options are disabled without one. The one piece of local state is whether the accessibility
 * dialog is open.
 */
import { type ReactNode, useState } from "react";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import type { ChangeMode, DiagramBlock, DiagramSettingValues } from "../diagram/types.ts";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { NumberField } from "../fields/NumberField.tsx";
import { ImageExportButton } from "../image-export/ImageExportButton.tsx";
import { AccessibilityInfoDialog } from "../ui/dialogs/AccessibilityInfoDialog.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import type { DiagramSettingsHost } from "./settingsHost.ts";
import { VerticalAlignSelect } from "./VerticalAlignSelect.tsx";

interface DiagramPanelProps {
  readonly diagram: DiagramBlock;
  readonly fixedContextHandler: FixedContextHandler;
  readonly host: DiagramSettingsHost;
  /** In the full view the drawing alone counts. */
  readonly showMoreOptions: boolean;
}

/** The settings of the diagram itself, while nothing in it is selected. */
export function DiagramPanel(props: DiagramPanelProps): ReactNode {
  const { diagram, host, showMoreOptions } = props;
  // The key parameter ties the value to its setting, so a number can't be passed for a switch. The
  // change is applied to the diagram the host supplies rather than to the rendered one, so other
  // edits made in between are kept. The mode is passed on for fields that report changes while
  // they are still going on, such as the grid size.
  const set = <Key extends keyof DiagramSettingValues>(
    key: Key,
    value: DiagramSettingValues[Key],
    mode?: ChangeMode,
  ) => host.edit((current) => entitySettings.setSetting(current, key, value), mode);
  const hasGrid = entitySettings.getSettings(diagram, "grid");
  // Bold is read straight from the stored settings, and a diagram without settings counts as not
  // bold.
  const isBold = Boolean(diagram.settings?.gridBold);
  return (
    <>
      <PanelRow>
        <PanelButton title="Show Grid" selected={hasGrid} onPress={() => set("grid", !hasGrid)}>
          <PanelIcon d="M2 5.5H16M2 10.5H16M6.5 1V15M11.5 1V15" />
          Grid
        </PanelButton>
        {hasGrid && (
          <>
            <NumberField
              title="Grid Size"
              icon="M2 8H16M2 4V12M16 4V12"
              unit="px"
              min={2}
              max={200}
              value={entitySettings.getSettings(diagram, "gridSize")}
              onChange={(value, mode) => set("gridSize", value, mode)}
            />
            <PanelButton
              title="Bold Grid Lines"
              selected={isBold}
              onPress={() => set("gridBold", !isBold)}
            >
              <PanelIcon d="M2 8H16M2 3.5H16M2 12.5H16M9 1V15M8.5 1V15M9.5 1V15" />
            </PanelButton>
          </>
        )}
        <GridOptions diagram={diagram} onToggle={set} />
      </PanelRow>
      {diagram.isInline && (
        <PanelRow>
          <VerticalAlignSelect
            value={entitySettings.getSettings(diagram, "verticalAlign")}
            onValueChange={(value) => set("verticalAlign", value)}
          />
        </PanelRow>
      )}
      {showMoreOptions && <MoreOptions {...props} />}
    </>
  );
}

/**
 * The keys that the options menu may flip. They double as the menu values, so the selected item
 * can be handed to the setter without a mapping.
 */
type Toggle = "textSnapToGrid" | "onlyShowGridOnEditing" | "snapToOtherShapes";

interface GridOptionsProps extends Pick<DiagramPanelProps, "diagram"> {
  readonly onToggle: (key: Toggle, value: boolean) => void;
}

/**
 * The ticks are derived from the diagram on each render. Selecting an item reports the opposite of
 * the value read, for example true for a setting that is now false, and the tick follows once the
 * edited diagram comes back.
 */
function GridOptions({ diagram, onToggle }: GridOptionsProps): ReactNode {
  const read = (key: Toggle | "grid") => entitySettings.getSettings(diagram, key);
  // The tick and the disabled state are independent: an option that needs the grid can stay ticked
  // while it is greyed out, so its stored value remains visible and is there again when the grid
  // returns.
  const item = (value: Toggle, display: string, disabled = false) => ({
    value,
    display,
    disabled,
    isCheckBox: true,
    checked: read(value),
  });
  // Snapping to the grid and hiding it outside of editing mean nothing without a grid. Snapping to
  // other shapes does not depend on it and stays available.
  const hasNoGrid = !read("grid");
  return (
    <MenuButton<Toggle>
      label="Options"
      containerStyle={{ width: 200 }}
      items={[
        item("textSnapToGrid", "Snap to Grid", hasNoGrid),
        item("onlyShowGridOnEditing", "Only Show Grid on Editing", hasNoGrid),
        item("snapToOtherShapes", "Snap to Other Shapes"),
      ]}
      onItemSelect={(key) => onToggle(key, !read(key))}
    />
  );
}

/** What concerns the diagram in its document. */
function MoreOptions(props: DiagramPanelProps): ReactNode {
  // The image export gets the host's function for the element instead of the element, so it can be
  // asked for when needed. The caption item is disabled once the diagram has a caption element,
  // which keeps a second one from being added here.
  const { diagram, fixedContextHandler, host } = props;
  // Lives as long as this component does. When the panel gives way to the settings of a selected
  // entity, an open dialog goes with it.
  const [isDescribing, setDescribing] = useState(false);
  // A diagram that was never described has no accessibility object; the dialog then starts with
  // both fields undefined.
  const { description, title } = diagram.accessibility ?? {};
  return (
    <>
      <ImageExportButton
        isDiagram
        fixedContextHandler={fixedContextHandler}
        requestMathAreaElement={host.getElement}
      />
      <MenuButton<"export" | "copy">
        label="TikZ"
        items={[
          { value: "export", display: "Export as TikZ" },
          { value: "copy", display: "Copy as TikZ" },
        ]}
        onItemSelect={(value) => host.exportTikz(value === "copy")}
      />
      <MenuButton<"accessibility" | "caption">
        label="..."
        ariaLabel="More Options"
        caret={false}
        items={[
          { value: "accessibility", display: "Accessibility" },
          { value: "caption", display: "Add Caption", disabled: Boolean(diagram.elements.caption) },
        ]}
        onItemSelect={(value) => (value === "caption" ? host.addCaption() : setDescribing(true))}
      />
      {isDescribing && (
        <AccessibilityInfoDialog
          info={{ title, description }}
          onOk={(accessibility) => {
            // The dialog is closed by this state and not by the edit, so both calls are needed.
            // The edit replaces the accessibility object as a whole with what the dialog returned,
            // while closing the dialog the other way leaves the diagram untouched.
            setDescribing(false);
            host.edit((current) => ({ ...current, accessibility }));
          }}
          onClose={() => setDescribing(false)}
        />
      )}
    </>
  );
}
