/*
 * Lets the user pick a theme in a modal dialog and applies it on OK. Until then the choice lives
 * only in the component's state. On OK it goes to the theme controller first, and for a user who
 * isn't anonymous also into the account settings through the store, before the dialog closes. A
 * managed failure of that write keeps the dialog open with a message; Cancel closes without
 * applying anything.
 */
import { Component } from "react";
import { httpClient } from "../../services/httpClient.ts";
import { type UiTheme, uiThemeController } from "../../services/uiThemeController.ts";
import { FormLayout } from "../../ui/controls/formParts.tsx";
import { UiNote } from "../../ui/controls/UiNote.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { userSettingsService } from "../../workspace/userSettingsService.ts";
import { UiAppearanceSelect } from "./UiAppearanceSelect.tsx";

interface AppearanceDialogState {
  readonly theme: UiTheme;
  readonly isSaving: boolean;
  readonly message?: string | undefined;
}

const ModalDialog = modalService.getModalDialog();

export class AppearanceDialog extends Component<
  { readonly onClose: () => void },
  AppearanceDialogState
> {
  override state: AppearanceDialogState = {
    theme: uiThemeController.getPreference(),
    isSaving: false,
  };

  /** The theme holds on this device at once, whatever the store says. */
  private readonly apply = async () => {
    const { theme: uiTheme } = this.state;
    uiThemeController.setPreference(uiTheme);
    // An anonymous user skips the account write, so the dialog closes at once.
    if (!appStore.getState().user.isAnonymous) {
      this.setState({ isSaving: true, message: undefined });
      try {
        // The updater gets the store's settings, not a copy held here. Its spreads keep the other
        // settings and replace only complexObject.uiTheme.
        await appStore.dispatch(
          userSettingsService.updateGeneralSettings((settings) => ({
            ...settings,
            complexObject: { ...settings.complexObject, uiTheme },
          })),
        );
      } catch (error) {
        // Only a managed error is told as a failed save; anything else is thrown on.
        if (!httpClient.isManagedError(error)) throw error;
        const message = "Applied on this device. Could not save to your account. Please try again.";
        // The theme isn't rolled back. OK becomes usable again, and another press repeats both
        // steps.
        this.setState({ isSaving: false, message });
        return;
      }
    }
    this.props.onClose();
  };

  override render() {
    const { theme, isSaving, message } = this.state;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Appearance"
          size="medium"
          style={modalService.getCenterStyle()}
          okLabel={isSaving ? "Saving…" : "Apply"}
          isOkDisabled={isSaving}
          isCancelDisabled={isSaving}
          contentDisabled={isSaving}
          busy={isSaving}
          message={message}
          onOk={this.apply}
          onCancel={this.props.onClose}
        >
          <FormLayout>
            <UiAppearanceSelect
              value={theme}
              onChange={(chosen) => this.setState({ theme: chosen })}
            />
            <UiNote>
              System follows your device appearance. Document colors are controlled separately in
              Document Settings.
            </UiNote>
          </FormLayout>
        </DialogFrame>
      </ModalDialog>
    );
  }
}
