/*
 * Draws the toolbar's table button and the menu that opens from it. The outer function only
 * supplies the group markup and hands its props on unchanged; the button class draws the closed
 * state as two icons and the open state as a CellSettingsMenu. What the user picks leaves through
 * the callbacks in the props, so no document is touched here.
 */
import type { ReactNode } from "react";
import {
  CellSettingsMenu,
  type CellVerticalAlign,
} from "../doc-composites/tables/CellSettingsMenu.tsx";
import type { BorderPreset } from "../model/tables/tableBorders.ts";
import { ExpandableComponent, type ExpandableProps } from "../ui/controls/ExpandableComponent.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import "../fields/elements.ts";

interface TableSettingsProps extends ExpandableProps {
  readonly cellCount: number;
  readonly onVAlignChange: (align: CellVerticalAlign) => void;
  readonly onBorderSelect: (preset: BorderPreset) => void;
  readonly onOpenCellSettings: () => void;
  readonly onOpenTableSettings: () => void;
  readonly onRequestAddCaption: () => void;
}

/** The toolbar's settings of the cells at the caret. */
export function TableSettings(props: TableSettingsProps) {
  return (
    <line-setting role="group" aria-label="Table settings">
      <detail className="table-settings-detail">
        <TableSettingsButton title="Table Settings" {...props} />
      </detail>
    </line-setting>
  );
}

class TableSettingsButton extends ExpandableComponent<TableSettingsProps> {
  override closedOnEscape = true;

  override getComponentClassName(): string {
    return "toolbar__item-with-option";
  }

  /**
   * No update is skipped, so an open menu gets the newest cell count and callbacks even when the
   * expanded state itself stays as it was.
   */
  override shouldComponentUpdate(): boolean {
    return true;
  }

  override renderComponent(): ReactNode {
    return (
      <>
        <span className="toolbar_svg-icon-wrapper">
          <Icon name="table" />
        </span>
        <span className="toolbar__item-with-option__caret">
          <Icon name="caret-down" size={10} />
        </span>
      </>
    );
  }

  override renderExpandComponent(): ReactNode {
    const { cellCount, onBorderSelect } = this.props;
    // Wraps a callback so that the menu is closed before the action runs. The type parameter keeps
    // each callback's own arguments: the wrapped onVAlignChange still takes one CellVerticalAlign,
    // the wrapped onOpenCellSettings takes none.
    const closeAnd =
      <Args extends unknown[]>(action: (...args: Args) => void) =>
      (...args: Args) => {
        this.closeExpand();
        action(...args);
      };
    return (
      <CellSettingsMenu
        menuRef={this.registerExpandContainer}
        style={this.getSuggestExpandStyle()}
        cellCount={cellCount}
        onVAlignChange={closeAnd(this.props.onVAlignChange)}
        onOpenCellSettings={closeAnd(this.props.onOpenCellSettings)}
        onOpenTableSettings={closeAnd(this.props.onOpenTableSettings)}
        onRequestAddCaption={closeAnd(this.props.onRequestAddCaption)}
        // It stays open: borders are put together of several presets.
        onBorderSelect={onBorderSelect}
      />
    );
  }
}
