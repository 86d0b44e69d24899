/*
 * A split toolbar button for one kind of list: its main part toggles the list, its caret opens a
 * popup of markers and numbering choices. Choices in the popup close it first and then report
 * through the triggers, apart from one that opens the dialog for default markers. That dialog
 * belongs to this button and is kept open by a state field of its own, so it outlives the popup it
 * was started from.
 */
import type { ReactNode } from "react";
import { ToolbarButton } from "../fields/ToolbarButton.tsx";
import type { TextFontKey } from "../model/records/types.ts";
import type { ListItemDefaults } from "../model/styles/liDefaultsService.ts";
import {
  ExpandableComponent,
  type ExpandableProps,
  type ExpandableState,
} from "../ui/controls/ExpandableComponent.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import { DefaultListMarkersDialog } from "./DefaultListMarkersDialog.tsx";
import type { LineSettingTriggers } from "./LineSettings.tsx";
import { ListPresets } from "./ListPresets.tsx";
import type { LineInfo } from "./lineContext.ts";
import { type ListKind, listKinds } from "./listKinds.ts";

interface ListButtonProps extends ExpandableProps {
  readonly kind: ListKind;
  readonly lineInfo: LineInfo;
  readonly textFont: TextFontKey;
  readonly triggers: LineSettingTriggers;
  /**
   * Called on each render while the defaults dialog is open, not before; the dialog takes its
   * starting markers from the first result.
   */
  readonly requestListItemDefaults: () => ListItemDefaults;
}

interface ListButtonState extends ExpandableState {
  /**
   * Optional, because the state set up by the base class doesn't contain it; a missing value
   * counts as closed.
   */
  showDefaultSettings?: boolean;
}

/** Makes the selected lines a list, or ends it; beside it opens the choice of markers. */
export class ListButton extends ExpandableComponent<ListButtonProps, ListButtonState> {
  override closedOnEscape = true;
  /**
   * Read once at creation, so a button must keep its kind for as long as it lives.
   */
  override title = listKinds[this.props.kind].optionsTitle;
  /**
   * Held per instance, so that React sees the same component type in each render and doesn't
   * remount the open dialog.
   */
  private readonly DefaultsDialog = modalService.getModalDialog();

  override getComponentClassName(): string {
    return "toolbar__item-with-option";
  }

  /**
   * Adds this button's own inputs to the check of the base class. The comparison is by identity: a
   * new lineInfo object redraws the button even with equal content, while one changed in place
   * would go unnoticed. Without the last condition, setting showDefaultSettings might not bring
   * the dialog up. A further prop or state field that the rendering uses needs a line here, unless
   * the base class covers it.
   */
  override shouldComponentUpdate(props: ListButtonProps, state: ListButtonState): boolean {
    return (
      super.shouldComponentUpdate(props, state) ||
      props.lineInfo !== this.props.lineInfo ||
      props.textFont !== this.props.textFont ||
      state.showDefaultSettings !== this.state.showDefaultSettings
    );
  }

  /** Runs a choice of the popup and closes that. */
  private readonly choose = (act: () => void) => {
    // Closing comes first, so that an act which opens a dialog or the character choice isn't
    // followed by the closing of the popup.
    this.closeExpand();
    act();
  };

  /**
   * Takes the dialog's content out of the tree as well, so markers that were edited but not saved
   * are gone at the next opening.
   */
  private readonly closeDefaults = () => this.setState({ showDefaultSettings: false });

  /**
   * The visible part. Whether it looks pressed depends on the list type and the indent level
   * together, as decided by the entry for this kind in listKinds. The dialog is rendered here and
   * not in the popup, because it must stay after the popup has closed.
   */
  override renderComponent(): ReactNode {
    const { kind, lineInfo, requestListItemDefaults, textFont, triggers } = this.props;
    const { showDefaultSettings = false } = this.state;
    return (
      <>
        <ToolbarButton
          title={toolbarTooltips.getToolTipByKey(listKinds[kind].name)}
          selected={listKinds[kind].isSelected(lineInfo.listType, lineInfo.indentIndex)}
          onPress={() => triggers.toggleLineList(kind)}
        >
          <Icon name={listKinds[kind].name} />
        </ToolbarButton>
        <span className="toolbar__item-with-option__caret">
          <Icon name="caret-down" size={10} />
        </span>
        <this.DefaultsDialog show={showDefaultSettings}>
          {showDefaultSettings && (
            <DefaultListMarkersDialog
              kind={kind}
              textFont={textFont}
              defaults={requestListItemDefaults()}
              chooseCharacter={triggers.chooseCharacter}
              onDefaultChange={triggers.onListItemDefaultChange}
              onClose={this.closeDefaults}
            />
          )}
        </this.DefaultsDialog>
      </>
    );
  }

  /**
   * The popup's content. A set of markers goes to the whole lists and a single one to the selected
   * items. A character picked through "more" ends up at the same trigger as a single marker, only
   * later, after the popup has closed.
   */
  override renderExpandComponent(): ReactNode {
    const { kind, lineInfo, textFont, triggers } = this.props;
    return (
      <div
        ref={this.registerExpandContainer}
        className="toolbar-popup"
        style={this.getSuggestExpandStyle()}
      >
        <ListPresets
          kind={kind}
          textFont={textFont}
          listType={lineInfo.listType}
          onSelectBullets={(markers) => this.choose(() => triggers.setListMarkers(markers))}
          onSelectSingleBullet={(marker) =>
            this.choose(() => triggers.onSingleBulletSelect(marker))
          }
          onMoreSelect={() =>
            this.choose(() => triggers.chooseCharacter(triggers.onSingleBulletSelect))
          }
          line={{
            listItemResetIndex: lineInfo.listItemResetIndex,
            // An index of 0 restarts the numbering at its first number, while undefined lets it
            // continue, so the two must not be treated alike.
            onResetNumbering: (index) => this.choose(() => triggers.onResetNumbering(index)),
            onDefaultSettingsSelect: () =>
              this.choose(() => this.setState({ showDefaultSettings: true })),
          }}
        />
      </div>
    );
  }
}
