/*
 * Collects edits to the user's settings and writes them together on OK. The form reports each
 * edit, which is merged into the state and laid over the given settings for display. Saving runs
 * in a fixed order: the documents if a restart is due, the settings, the theme, then the folders.
 * The first failure ends it and shows a message, while the edits stay for another try.
 */
import { Component, type ReactNode } from "react";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import { httpClient } from "../../services/httpClient.ts";
import { uiThemeController } from "../../services/uiThemeController.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { userSettingsService } from "../../workspace/userSettingsService.ts";
import type { DataLocations } from "./OfflineSection.tsx";
import "./UserSettingsDialog.css";
import { type FlatSettings, UserSettingsForm } from "./UserSettingsForm.tsx";

interface UserSettingsDialogProps {
  readonly settings: GeneralSettings;
  readonly onClose: () => void;
  /** A restart takes what isn't saved with it. False when a document can't be saved. */
  readonly saveAllDocuments: () => Promise<boolean>;
  readonly requestShortcutConfigure?: (() => void) | undefined;
}

interface UserSettingsDialogState {
  /** What differs from the stored settings. */
  readonly changes: Partial<FlatSettings>;
  /**
   * False after a modifier alone was pressed in the hotkey field.
   */
  readonly isHotkeyValid: boolean;
  /** Folders that need a restart. */
  readonly locations?: DataLocations | undefined;
  readonly saving: boolean;
  readonly saveError?: string | undefined;
}

const ModalDialog = modalService.getModalDialog();

/** The settings of the user, for all documents. Nothing holds before OK. */
export class UserSettingsDialog extends Component<
  UserSettingsDialogProps,
  UserSettingsDialogState
> {
  // The theme in force on this device, whatever another one has stored.
  override state: UserSettingsDialogState = {
    changes: { uiTheme: uiThemeController.getPreference() },
    isHotkeyValid: true,
    saving: false,
  };

  /**
   * Merged inside the updater, so that two edits made before the next render both survive.
   */
  private readonly change = (change: Partial<FlatSettings>) =>
    this.setState(({ changes }) => ({ changes: { ...changes, ...change } }));

  private readonly close = () => {
    // Ignored during a save, which closes the dialog itself or shows its error there.
    if (!this.state.saving) this.props.onClose();
  };

  private readonly save = async () => {
    const { changes, locations, saving, isHotkeyValid } = this.state;
    // Also covers a call that doesn't come through the disabled button.
    if (saving || !isHotkeyValid) return;
    this.setState({ saving: true, saveError: undefined });
    // Opens the message for any failure up to the write of the settings.
    let problem = "Could not save settings.";
    try {
      // Comes first, so that a document that can't be saved stops the run before settings or
      // folders are written.
      if (locations && !(await this.props.saveAllDocuments())) {
        throw new Error("A document could not be saved, and the restart would lose its changes.");
      }
      await appStore.dispatch(
        userSettingsService.updateGeneralSettings((settings) => applyChanges(settings, changes)),
      );
      // Only after the store took the settings: a refused save leaves the theme of this device as
      // it was. AppearanceDialog does it the other way round.
      if (changes.uiTheme) uiThemeController.setPreference(changes.uiTheme);
      if (locations) {
        // From here on the settings are stored, and the message must say so. Another OK repeats
        // the whole run with the same changes.
        problem = "Settings were saved, but the data location could not be updated.";
        await httpClient.httpPost("/api/commands/save-data-location", locations);
      }
    } catch (error) {
      const { message } = error as { readonly message?: unknown };
      // An error with the message "Locked" shows as "Could not save settings. Locked"; one without
      // a text gets the general advice.
      const detail = typeof message === "string" ? message : "Please try again.";
      this.setState({ saving: false, saveError: `${problem} ${detail}` });
      return;
    }
    this.props.onClose();
  };

  override render(): ReactNode {
    const { settings, requestShortcutConfigure } = this.props;
    const { changes, isHotkeyValid, locations, saving, saveError } = this.state;
    // Both levels are laid flat for the form. The later spread wins, so an unsaved edit hides the
    // stored value.
    const { complexObject, ...general } = settings;
    const okLabel = locations ? "OK and Restart" : "OK";
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="User Settings"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 620 }}
          okLabel={saving ? "Saving…" : okLabel}
          isOkDisabled={saving || !isHotkeyValid}
          isCancelDisabled={saving}
          contentDisabled={saving}
          busy={saving}
          message={saveError}
          onOk={this.save}
          onCancel={this.close}
        >
          <UserSettingsForm
            settings={{ ...general, ...complexObject, ...changes }}
            uiTheme={changes.uiTheme ?? "light"}
            onChange={this.change}
            onHotkeyValid={(isValid) => this.setState({ isHotkeyValid: isValid })}
            onLocationsChanged={(changed) => this.setState({ locations: changed })}
            requestShortcutConfigure={requestShortcutConfigure}
          />
        </DialogFrame>
      </ModalDialog>
    );
  }
}

/** Into the newest record: other settings may have changed since the dialog opened. */
function applyChanges(settings: GeneralSettings, changes: Partial<FlatSettings>): GeneralSettings {
  // Three settings live on the outer level; whatever else has changed goes into complexObject.
  // Another outer setting must be named here too, or it would land in the wrong level. The
  // defaults step in only for undefined, so a change to false is kept: {
  // displayStyleForInlineMath: false, uiTheme: "dark" } sets the first outside and the second
  // within complexObject.
  const {
    isDisablePowerIndexOneChar = settings.isDisablePowerIndexOneChar,
    displayStyleForInlineMath = settings.displayStyleForInlineMath,
    suggestionBoxTriggerShortcut = settings.suggestionBoxTriggerShortcut,
    ...complexChanges
  } = changes;
  return {
    ...settings,
    isDisablePowerIndexOneChar,
    displayStyleForInlineMath,
    suggestionBoxTriggerShortcut,
    complexObject: { ...settings.complexObject, ...complexChanges },
  };
}
