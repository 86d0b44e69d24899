/*
 * A toolbar button that toggles the heading, with a popup of section templates beside it. The base
 * class handles opening and closing the popup, while this class fills in the button and the
 * popup's content. Choices in the popup close it before they act. Saving the sections as default
 * takes one step more: it sets a flag in the state, which shows a confirmation dialog, and only
 * its OK starts the save.
 */
import type { ReactNode } from "react";
import { ToolbarButton } from "../fields/ToolbarButton.tsx";
import type { PageSection, TextFontKey } from "../model/records/types.ts";
import {
  ExpandableComponent,
  type ExpandableProps,
  type ExpandableState,
} from "../ui/controls/ExpandableComponent.tsx";
import { ConfirmDialog } from "../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import { SectionTemplates } from "./SectionTemplates.tsx";

interface SectionButtonProps extends ExpandableProps {
  readonly selected: boolean;
  readonly pageSection: PageSection;
  readonly textFont: TextFontKey;
  readonly onSectionSelect: () => void;
  readonly onPageSectionChange: (pageSection: PageSection) => void;
  readonly onOpenAdvancedSettings: () => void;
  readonly onSaveSectionAsDefault: () => Promise<void>;
}

interface SectionButtonState extends ExpandableState {
  /**
   * Unset until the user first asks to save the default, so it is read with false as fallback.
   */
  showSaveDefaultConfirm?: boolean;
}

/** Makes the line a heading, or plain text again; beside it opens the choice of numberings. */
export class SectionButton extends ExpandableComponent<SectionButtonProps, SectionButtonState> {
  override closedOnEscape = true;
  override title = "Section Options";
  /**
   * Fetched once for each button and not in render, because React unmounts and rebuilds the
   * content whenever the component type at a place changes.
   */
  private readonly ConfirmModal = modalService.getModalDialog();

  override getComponentClassName(): string {
    return classNames("toolbar__item-with-option", "section-toolbar-settings") ?? "";
  }

  /**
   * A prop or state field that is read in rendering has to be added here, or its change alone may
   * not show. The page section is compared by identity, so a change must come as a new object. The
   * callbacks aren't compared: a new one alone needn't cause a render, and the button then keeps
   * the one from its last render.
   */
  override shouldComponentUpdate(props: SectionButtonProps, state: SectionButtonState): boolean {
    return (
      super.shouldComponentUpdate(props, state) ||
      props.selected !== this.props.selected ||
      props.pageSection !== this.props.pageSection ||
      props.textFont !== this.props.textFont ||
      state.showSaveDefaultConfirm !== this.state.showSaveDefaultConfirm
    );
  }

  /** Runs a choice of the popup and closes that. */
  private readonly choose = (act: () => void) => {
    // Closing comes first, so a dialog opened by the choice appears after the popup has been told
    // to close.
    this.closeExpand();
    act();
  };

  /**
   * The dialog passes in the two callbacks and learns the outcome through them. Both handlers go
   * to a single "then", so the message covers only a rejected save and not an error thrown by
   * onSuccess. The reason of the rejection isn't passed on.
   */
  private readonly saveAsDefault = (onSuccess: () => void, onError: (message: string) => void) => {
    this.props
      .onSaveSectionAsDefault()
      .then(onSuccess, () => onError("Error on save, please try again"));
  };

  /**
   * The confirmation is drawn here and not in the popup, because the popup is already closing when
   * the question is asked. Its content exists only while the flag is set, so each question starts
   * with a fresh dialog.
   */
  override renderComponent(): ReactNode {
    const { selected, onSectionSelect } = this.props;
    const { showSaveDefaultConfirm = false } = this.state;
    return (
      <>
        <ToolbarButton
          title={toolbarTooltips.getToolTipByKey("section")}
          selected={selected}
          onPress={onSectionSelect}
        >
          <span className="section-icon" aria-hidden="true">
            <span>1.</span>
            <span>1.2.</span>
          </span>
        </ToolbarButton>
        <span className="toolbar__item-with-option__caret">
          <Icon name="caret-down" size={10} />
        </span>
        <this.ConfirmModal show={showSaveDefaultConfirm}>
          {showSaveDefaultConfirm && (
            <ConfirmDialog
              show
              title="Set default sections"
              okLabel="Set as default"
              label="Are you sure to set Section in this document as Default, and it will be used in New Created Document?"
              onOk={this.saveAsDefault}
              onClose={() => this.setState({ showSaveDefaultConfirm: false })}
            />
          )}
        </this.ConfirmModal>
      </>
    );
  }

  /**
   * The ref and the style tie the popup to the base class, which gets hold of the element and
   * supplies the style; content drawn outside this element wouldn't be part of what it registers.
   */
  override renderExpandComponent(): ReactNode {
    const { pageSection, textFont, onPageSectionChange, onOpenAdvancedSettings } = this.props;
    return (
      <div
        ref={this.registerExpandContainer}
        className="toolbar-popup"
        style={this.getSuggestExpandStyle()}
      >
        <SectionTemplates
          textFont={textFont}
          pageSection={pageSection}
          onPageSectionChange={(chosen) => this.choose(() => onPageSectionChange(chosen))}
          onOpenAdvancedSettings={() => this.choose(onOpenAdvancedSettings)}
          onSetCurrentSectionAsDefault={() =>
            this.choose(() => this.setState({ showSaveDefaultConfirm: true }))
          }
        />
      </div>
    );
  }
}
