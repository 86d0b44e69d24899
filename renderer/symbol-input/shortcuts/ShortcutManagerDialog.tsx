/*
 * Shows the user's shortcuts as rows, of which one can be open for editing, and keeps a working
 * list in its state. Adding a row, opening another and saving first pass through acceptOpenRow,
 * which takes the open row's draft into the list or stops the action when the draft has an error.
 * The draft itself lives in the ShortcutRowEditor and is read through the openRow ref. Saving
 * hands the list to onSave and closes the dialog after that succeeds; a failure leaves it open
 * with a message.
 */
import { Component, createRef, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type { UserShortcut } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { ShortcutRowEditor } from "./ShortcutRowEditor.tsx";
import { ShortcutRowView } from "./ShortcutRowView.tsx";
import "./shortcutManager.css";

interface ShortcutManagerDialogProps {
  readonly shortcuts: readonly UserShortcut[];
  readonly mtSettings: Partial<GeneralSettings>;
  readonly onSave: (shortcuts: readonly UserShortcut[]) => Promise<void>;
  readonly onClose: () => void;
}

interface ShortcutManagerDialogState {
  readonly shortcuts: readonly UserShortcut[];
  /**
   * Id of the row shown as a ShortcutRowEditor; undefined while the rows are plain views.
   */
  readonly selectedEditId?: string | undefined;
  readonly isSaving: boolean;
  readonly saveError?: string | undefined;
}

/**
 * Fetched once, outside render: if the component type changed between renders, React would mount
 * the content anew and the open row's draft would be lost.
 */
const ModalDialog = modalService.getModalDialog();

/** The user's own shortcuts. Nothing holds before Save. */
export class ShortcutManagerDialog extends Component<
  ShortcutManagerDialogProps,
  ShortcutManagerDialogState
> {
  override state: ShortcutManagerDialogState = {
    shortcuts: this.props.shortcuts,
    isSaving: false,
  };
  /**
   * Null while no row is open, which acceptOpenRow takes as nothing to accept.
   */
  private readonly openRow = createRef<ShortcutRowEditor>();
  private readonly rows = createRef<HTMLDivElement>();
  private readonly addButton = createRef<HTMLButtonElement>();

  private readonly add = (): void => {
    if (!this.acceptOpenRow()) return;
    const shortcut = createShortcut();
    // The new entry goes first, so that the scroll to the top and the search for the first input
    // both reach it. acceptOpenRow may have queued an update that clears selectedEditId; this one
    // comes after it and wins.
    this.setState(({ shortcuts }) => ({
      shortcuts: [shortcut, ...shortcuts],
      selectedEditId: shortcut.id,
    }));
    // The new row's input does not exist until React has rendered the state set above.
    scheduler.waitABit(() => {
      this.rows.current?.scrollTo(0, 0);
      const field = this.rows.current?.querySelector("input");
      field?.focus();
      field?.select();
    });
  };

  private readonly edit = (selectedEditId: string): void => {
    // Accepting clears selectedEditId, so the new id has to be set after it.
    if (this.acceptOpenRow()) this.setState({ selectedEditId });
  };

  private readonly delete = (id: string): void => {
    this.setState(({ shortcuts }) => ({ shortcuts: shortcuts.filter((item) => item.id !== id) }));
    // The pressed button goes with its row.
    this.addButton.current?.focus();
  };

  /**
   * The draft goes with the unmounted row editor; the list keeps the entry as it was.
   */
  private readonly closeRow = (): void => this.setState({ selectedEditId: undefined });

  /**
   * Replaces the entry with the same id in its place and closes the row. The other entries keep
   * their identity, so their memoized views need not render again.
   */
  private readonly accept = (changed: UserShortcut): void =>
    this.setState(({ shortcuts }) => ({
      shortcuts: shortcuts.map((item) => (item.id === changed.id ? changed : item)),
      selectedEditId: undefined,
    }));

  /** False when there is an error in it, which it shows. */
  private acceptOpenRow(): boolean {
    const row = this.openRow.current;
    // The row runs the same check when it renders, so its message is already on screen.
    if (row?.findError()) return false;
    if (row) this.accept(row.getShortcutModel());
    return true;
  }

  /**
   * The lists are compared by identity: adding, accepting and deleting each set a new array. A
   * draft that is still open is not in the list yet, so the row is asked for itself.
   */
  private readonly hasChanges = (): boolean =>
    this.state.shortcuts !== this.props.shortcuts || !!this.openRow.current?.hasChanges();

  private readonly save = (): void => {
    if (!this.acceptOpenRow()) return;
    // The store method runs as the setState callback, when this update and the one from
    // acceptOpenRow are both in this.state. Called directly, it could send the list without the
    // open row's draft.
    this.setState({ isSaving: true, saveError: undefined }, this.store);
  };

  private readonly store = async (): Promise<void> => {
    const { onClose, onSave } = this.props;
    try {
      // Closing has to wait for the save, or a failure would have no dialog left to show its
      // message and the edited list would be gone.
      await onSave(this.state.shortcuts);
      onClose();
    } catch (error) {
      logService.error(error);
      const saveError = "Could not save, please check Internet Connection, or Login to save";
      // Ends the progress display and leaves the edited list in place, so that Save can be pressed
      // again.
      this.setState({ isSaving: false, saveError });
    }
  };

  override render(): ReactNode {
    const { mtSettings, onClose } = this.props;
    const { isSaving, saveError, selectedEditId, shortcuts } = this.state;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Shortcut Manager"
          size="large"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 650, maxWidth: "95vw" }}
          okLabel="Save"
          btnLarge
          disableEscapeToClose
          hasChanges={this.hasChanges}
          isProgressing={isSaving}
          message={saveError}
          onOk={this.save}
          onCancel={onClose}
        >
          <div className="shortcut-manager">
            <div className="shortcut-row heading">
              <span>Shortcut</span>
              <span>Text Mode</span>
              <span>Math Mode</span>
              <Button ref={this.addButton} compact onClick={this.add}>
                <Icon name="add" size={12} /> Add
              </Button>
            </div>
            <div ref={this.rows} className="shortcut-rows">
              {shortcuts.length === 0 && (
                <p>
                  No shortcuts yet. One can be a text such as <kbd>=&gt;</kbd>, or keys such as{" "}
                  <kbd>Alt</kbd> <kbd>R</kbd>.
                </p>
              )}
              {shortcuts.map((shortcut) =>
                shortcut.id === selectedEditId ? (
                  <ShortcutRowEditor
                    key={shortcut.id}
                    ref={this.openRow}
                    shortcutData={shortcut}
                    allShortcutModels={shortcuts}
                    mtSettings={mtSettings}
                    onChangeOk={this.accept}
                    onCancel={this.closeRow}
                  />
                ) : (
                  <ShortcutRowView
                    key={shortcut.id}
                    shortcutData={shortcut}
                    onRequestEdit={this.edit}
                    onRequestDelete={this.delete}
                  />
                ),
              )}
            </div>
            <div className="shortcut-hint">
              * Use <b>\cursor-placement</b> to specify cursor position
            </div>
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }
}

/**
 * Makes an entry without content and with a stand-by key text, such as "sc 456" when the random
 * number is 0.4567. The numbers run from 0 to 999, so a clash with an earlier one is possible; the
 * row's findError checks for that. The id has to be a string, because the handler's isShortcut
 * drops entries with any other kind.
 */
function createShortcut(): UserShortcut {
  return {
    id: `s${Math.random()}`,
    shortcut: { type: "char-sequence", sequence: `sc ${Math.floor(Math.random() * 1000)}` },
    textModeLine: undefined,
    mathModeLine: undefined,
  };
}
