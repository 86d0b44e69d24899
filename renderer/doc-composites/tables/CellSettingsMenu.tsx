/*
 * Shows the menu for a table's selected cells: their count, vertical alignment, borders, the two
 * settings dialogs and the caption. It changes no data itself; each entry calls a callback from
 * the props, and the owner works out which cells are meant. Presses are stopped at the container
 * so that the selection survives them, while keys go to `walkPalette`.
 */
import type { CSSProperties, MouseEvent, Ref } from "react";
import type { BorderPreset } from "../../model/tables/tableBorders.ts";
import { walkPalette } from "../../ui/controls/optionKeys.ts";
import { actAsButton } from "../../ui/controls/pressOrKey.ts";
import { ContextSubMenuItem } from "../../ui/menus/ContextSubMenuItem.tsx";
import "../../ui/dom/elements.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { BorderPresetGrid } from "./BorderPresetGrid.tsx";

export type CellVerticalAlign = "top" | "middle" | "bottom";

interface CellSettingsMenuProps {
  /**
   * Used for the heading alone: 1 gives "1 Cell Selected", 3 gives "3 Cells Selected". The
   * callbacks don't receive it.
   */
  readonly cellCount: number;
  readonly onVAlignChange: (align: CellVerticalAlign) => void;
  /**
   * Called by the preset grid itself. The submenu that holds the grid has a single drawn item, so
   * its own `onItemSelect` does nothing.
   */
  readonly onBorderSelect: (preset: BorderPreset) => void;
  readonly onOpenCellSettings: () => void;
  readonly onOpenTableSettings: () => void;
  readonly onRequestAddCaption: () => void;
  readonly style?: CSSProperties;
  readonly menuRef?: Ref<HTMLElement>;
}

const alignments = [
  { value: "top", display: "Top", icon: <Icon name="align-top" /> },
  { value: "middle", display: "Middle", icon: <Icon name="align-middle" /> },
  { value: "bottom", display: "Bottom", icon: <Icon name="align-bottom" /> },
] as const;

/** What can be set of a table's selected cells. */
export function CellSettingsMenu(props: CellSettingsMenuProps) {
  const { cellCount, onVAlignChange, onBorderSelect, style, menuRef } = props;
  return (
    <context-menu-container
      ref={menuRef}
      role="menu"
      aria-label="Table"
      style={{ width: 170, ...style }}
      onMouseDown={keepFocus}
      onKeyDown={walkPalette}
    >
      <div className="cell-count">
        {cellCount} {cellCount > 1 ? "Cells" : "Cell"} Selected
      </div>
      <ct-separator role="separator" />
      <ContextSubMenuItem<CellVerticalAlign>
        text="Vertical Align"
        icon={<Icon name="align-middle" />}
        items={alignments}
        containerWidth={130}
        onItemSelect={onVAlignChange}
      />
      <ContextSubMenuItem
        text="Borders"
        icon={<Icon name="table" />}
        items={[
          { value: "presets", renderItem: () => <BorderPresetGrid onAction={onBorderSelect} /> },
        ]}
        containerWidth="auto"
        onItemSelect={() => {}}
      />
      <MenuAction text="Cell(s) Settings" onAction={props.onOpenCellSettings} />
      <MenuAction text="Table Settings" onAction={props.onOpenTableSettings} />
      <ct-separator role="separator" />
      <MenuAction text="Add Caption" onAction={props.onRequestAddCaption} />
    </context-menu-container>
  );
}

/** The press keeps the caret and the selected cells, which the menu is about. */
function keepFocus(event: MouseEvent): void {
  // A browser moves the focus on mouse down by default; preventing that leaves it where it was.
  // Clicks still arrive, as they are separate events.
  event.preventDefault();
  // Handlers further up the tree would otherwise take the press for one of their own.
  event.stopPropagation();
}

/**
 * With a `tabIndex` of -1 the entry can be focused by script but is skipped by the Tab key.
 */
function MenuAction({ onAction, text }: { text: string; onAction: () => void }) {
  return (
    <ct-item {...actAsButton(onAction)} role="menuitem" tabIndex={-1}>
      <ct-icon />
      <ct-name>{text}</ct-name>
    </ct-item>
  );
}
