/*
 * A toolbar button in two halves: the icon calls the copy handler directly, and the caret opens a
 * menu that offers copying again and removing the style. The base class holds the expanded state
 * and places the menu, while this class decides when to open it and where the focus goes. The
 * document itself is changed by the handlers in the props.
 */
import type { ReactNode, SyntheticEvent } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import { ExpandableComponent, type ExpandableProps } from "../ui/controls/ExpandableComponent.tsx";
import { focusOptionByKey, walkPalette } from "../ui/controls/optionKeys.ts";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { Icon } from "../ui/icons/icons.tsx";
import "./CopyFormatButton.css";
import { ToolbarButton } from "../fields/ToolbarButton.tsx";

interface CopyFormatButtonProps extends ExpandableProps {
  /** A copied style waits for the text that takes it. */
  readonly selected: boolean;
  /**
   * Called from the icon and from the first entry of the menu alike.
   */
  readonly onCopyStyle: () => void;
  readonly onRemoveFormat: () => void;
}

/** The icon copies the style at once; the caret beside it opens the list. */
export class CopyFormatButton extends ExpandableComponent<CopyFormatButtonProps> {
  override closedOnEscape = true;

  // The two buttons are the tab stops.
  override getTabIndex(): number {
    return -1;
  }

  override shouldComponentUpdate(
    props: CopyFormatButtonProps,
    state: Readonly<{ expand?: boolean }>,
  ): boolean {
    // The icon shows whether a style is waiting, so a change of selected has to redraw even while
    // the menu stays as it is.
    return super.shouldComponentUpdate(props, state) || props.selected !== this.props.selected;
  }

  // Each part acts on its own press.
  override onMouseDown = (event: SyntheticEvent | Event) => event.preventDefault();

  private readonly toggle = () => {
    if (this.state.expand) {
      this.closeExpand();
      return;
    }
    // Opening comes first and the focus waits for the scheduler, since the options cannot take the
    // focus before the menu is drawn.
    this.openExpand();
    // A pointer has left the focus in the text.
    scheduler.next(() => {
      // Focus inside this component means the caret was pressed by keyboard, and only then does it
      // move to an option; otherwise typing goes on in the text.
      if (this.component?.contains(document.activeElement)) focusOptionByKey(this.component, "");
    });
  };

  override renderComponent(): ReactNode {
    return (
      <div className="toolbar__item-with-option">
        <ToolbarButton
          title="Copy Style"
          selected={this.props.selected}
          onPress={this.props.onCopyStyle}
        >
          <Icon name="copy-style" />
        </ToolbarButton>
        <ToolbarButton
          title="More for styles"
          className="toolbar__item-with-option__caret"
          onPress={this.toggle}
        >
          <Icon name="caret-down" size={12} />
        </ToolbarButton>
      </div>
    );
  }

  override renderExpandComponent(): ReactNode {
    const { onCopyStyle, onRemoveFormat } = this.props;
    // Closes the menu before the action runs, so the action meets the toolbar without an open
    // list.
    const choose = (action: () => void) => () => {
      this.closeExpand();
      action();
    };
    return (
      <div
        ref={this.registerExpandContainer}
        className="copy-format-menu"
        role="menu"
        tabIndex={-1}
        onKeyDown={walkPalette}
        style={this.getSuggestExpandStyle()}
      >
        <button type="button" role="menuitem" {...pressOrKey(false, choose(onCopyStyle))}>
          <Icon name="copy-style" />
          Copy Style/Format
        </button>
        <button type="button" role="menuitem" {...pressOrKey(false, choose(onRemoveFormat))}>
          <Icon name="remove-style" />
          Remove Style/Format
        </button>
      </div>
    );
  }
}
