/*
 * Offers the commands on the whole document or the program and hands the chosen key to the parent,
 * except for the switch between desktop and mobile view, which is handled here. The entries are
 * worked out anew on each render from the props, the current view mode and the parent's hasAction.
 * Choosing the switch opens a question; confirming it checks for unsaved documents, stores the
 * other mode, and the page reloads once the dialog closes as confirmed.
 */
import { Component } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import type { MenuItem } from "../../ui/menus/MenuList.tsx";
import { toolbarTooltips } from "../../ui/menus/toolbarTooltips.ts";
import { appStore } from "../../workspace/appStore.ts";
import { documentStateSelectors } from "../../workspace/documentStateSelectors.ts";

interface HeaderMenuProps {
  readonly disabled: boolean;
  /** Without an open document only what concerns the program can be chosen. */
  readonly hasDocument: boolean;
  readonly isReadonly: boolean;
  readonly isAnonymous: boolean;
  readonly isItemsBarHidden: boolean;
  /**
   * It is called during render but not compared in shouldComponentUpdate, so a changed answer
   * shows only with the next redraw for another reason.
   */
  readonly hasAction: (key: string) => boolean;
  readonly onSelect: (key: string) => void;
}

const ModalDialog = modalService.getModalDialog();
const storageMessage =
  "Could not save your view preference. Please allow local storage for Tolvane and try again.";
const separator: MenuItem<string> = { isSeperator: true };

/** What concerns the whole document or the program. */
export class HeaderMenu extends Component<HeaderMenuProps, { readonly isAskingForView: boolean }> {
  override state = { isAskingForView: false };

  /**
   * React makes a new state object for each setState, so comparing identity is enough to notice
   * that the question opens or closes.
   */
  override shouldComponentUpdate(next: HeaderMenuProps, nextState: { isAskingForView: boolean }) {
    return (
      nextState !== this.state ||
      next.disabled !== this.props.disabled ||
      next.hasDocument !== this.props.hasDocument ||
      next.isReadonly !== this.props.isReadonly ||
      next.isAnonymous !== this.props.isAnonymous ||
      next.isItemsBarHidden !== this.props.isItemsBarHidden
    );
  }

  private getItems(): readonly MenuItem<string>[] {
    const { hasDocument, isReadonly, isAnonymous, isItemsBarHidden, hasAction } = this.props;
    // The desktop-only entries below become false on a phone or tablet and fall out in the first
    // filter.
    const isDesktopView = !appEnvironment.isMobileOrTablet();
    const items: readonly (MenuItem<string> | false)[] = [
      { value: "save-as-html", display: "Save as Html (.zip)", disabled: !hasDocument },
      {
        value: "save-as-tolvane",
        display: "Save as Tolvane file (.tolvane)",
        disabled: !hasDocument,
      },
      {
        value: "export-selection",
        display: "Export Selection to Latex",
        disabled: !hasDocument,
      },
      { value: "export-all", display: "Export Document to Latex", disabled: !hasDocument },
      { value: "import", display: "Import from Latex", disabled: isReadonly || !hasDocument },
      { value: "import-from-zip", display: "Import from .tolvane file", disabled: isAnonymous },
      separator,
      { value: "find", display: findLabel, disabled: !hasDocument },
      { value: "page-setting", display: "Document Settings", disabled: isReadonly || !hasDocument },
      { value: "user-settings", display: "User Settings", disabled: isAnonymous },
      { value: "appearance", display: "Appearance" },
      separator,
      { value: switchView, display: `Switch to ${isDesktopView ? "mobile" : "desktop"} view` },
      separator,
      isDesktopView && isItemsBarHidden && { value: "show-tool-bar", display: "Show Left Toolbar" },
      isDesktopView && { value: "quick-start", display: "Quick Start" },
      isDesktopView && { value: "about-dialog", display: "About" },
      separator,
      isDesktopView && { value: "print", display: printLabel, disabled: !hasDocument },
    ];
    // Entries without an action in the page are dropped. The view switch is exempt because select
    // handles it here and the parent need not know its key. A separator then stays only if an
    // entry follows it directly: on mobile the list ends with the switch and two separators, of
    // which the first is followed by a separator and the second by nothing, so both go.
    const offered = items.filter(
      (item) =>
        item && (item.isSeperator || item.value === switchView || hasAction(item.value as string)),
    ) as MenuItem<string>[];
    // Lines that met because nothing between them is offered are one.
    return offered.filter(
      (item, index) =>
        !item.isSeperator || (offered[index + 1] && !offered[index + 1]?.isSeperator),
    );
  }

  /**
   * The view switch never reaches onSelect; it only opens the question.
   */
  private readonly select = (key: string) => {
    if (key === switchView) this.setState({ isAskingForView: true });
    else this.props.onSelect(key);
  };

  /**
   * Runs when the question is confirmed and calls exactly one of the two callbacks, unless saving
   * the mode and a callback itself throw.
   */
  private readonly storeView = (onStored: () => void, onError: (message: string) => void) => {
    // Checked before anything is stored, since the reload that follows would lose the edits of any
    // unsaved tab, not just the active one.
    if (documentStateSelectors.anyUnsavedDoc(appStore.getState())) {
      onError("There is an Unsaved Document. Please save it first.");
      return;
    }
    try {
      // The present mode is negated: on a desktop view isMobileOrTablet is false, so true is
      // stored. Browser storage can throw when it is blocked, which is told in the dialog instead
      // of reloading into the same view.
      appEnvironment.saveViewMode(!appEnvironment.isMobileOrTablet());
    } catch {
      onError(storageMessage);
      return;
    }
    onStored();
  };

  override render() {
    const { isAskingForView } = this.state;
    const target = appEnvironment.isMobileOrTablet() ? "desktop" : "mobile";
    return (
      <>
        <MenuButton<string>
          className="header-menu"
          variant="header"
          label="Menu"
          title="F10"
          items={this.getItems()}
          disabled={this.props.disabled}
          onItemSelect={this.select}
        />
        <ModalDialog show={isAskingForView}>
          <ConfirmDialog
            show={isAskingForView}
            label={`Switch to ${target} view? The page will reload. Please save your work first.`}
            okLabel="Switch"
            onOk={this.storeView}
            onClose={(confirmed) => {
              // Cancelling ends here too; only a confirmed close goes on to the reload, which
              // makes the program start in the stored view.
              this.setState({ isAskingForView: false });
              if (confirmed) location.reload();
            }}
          />
        </ModalDialog>
      </>
    );
  }
}

/**
 * This and the labels below stand after the class but are read only when it renders, by which time
 * the module has run to its end.
 */
const switchView = "switch-view-mode";
const findLabel = (
  <>
    Find and Replace
    <kbd>{toolbarTooltips.getToolTipByKey("find-replace")}</kbd>
  </>
);
const printLabel = (
  <>
    Print | Save as PDF
    <kbd>{toolbarTooltips.getToolTipByKey("print")}</kbd>
  </>
);
