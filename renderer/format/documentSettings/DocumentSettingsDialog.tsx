/*
 * Wraps the page settings editor in a dialog and carries out the saving. The editor holds the
 * edited data; save fetches it through the ref, loads fonts if the choice of font has changed, and
 * then awaits onDataChanged. Progress and errors pass through state to the frame and the footer,
 * which are blocked meanwhile. A failed step leaves the dialog open with its message, so the user
 * can try again.
 */
import { Component, createRef, type ReactNode } from "react";
import type { MergedPageSettings } from "../../model/styles/pageSettingsDefaults.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import {
  SettingsDialogFooter,
  type SettingsSaveAction,
} from "../../ui/dialogs/SettingsDialogFooter.tsx";
import { PageSettingsEditor, type PageSettingsServices } from "./PageSettingsEditor.tsx";

interface DocumentSettingsDialogProps extends PageSettingsServices {
  readonly data: MergedPageSettings;
  /** The page must not be laid out with fonts that aren't there yet. */
  readonly loadFonts: (settings: MergedPageSettings) => Promise<unknown>;
  /** Its owner closes the dialog once the settings are applied. */
  readonly onDataChanged: (settings: MergedPageSettings, setAsDefault: boolean) => unknown;
  readonly onClose: () => void;
}

interface DocumentSettingsDialogState {
  readonly loading: boolean;
  readonly loadingMessage?: string;
  readonly errorMessage?: string | undefined;
}

/** Shorter, the message would only flicker. */
const shortestFontLoading = 300;

/** Edits a copy of the document's settings; the document changes with OK. */
export class DocumentSettingsDialog extends Component<
  DocumentSettingsDialogProps,
  DocumentSettingsDialogState
> {
  override state: DocumentSettingsDialogState = { loading: false };
  private readonly editor = createRef<PageSettingsEditor>();
  /**
   * A field and not state, because it must change at once: a second press before the next render
   * would still see the old state and save twice.
   */
  private saving = false;
  private isUnmounted = false;

  override componentDidMount() {
    // React can mount the same instance again after an unmount, as StrictMode does in development.
    // Without the reset, save would then go on treating the dialog as gone.
    this.isUnmounted = false;
  }

  override componentWillUnmount() {
    this.isUnmounted = true;
  }

  private readonly save = async (action: SettingsSaveAction): Promise<void> => {
    const settings = this.editor.current?.getData();
    if (!settings || this.saving) return;
    this.saving = true;
    // Names the step that is under way, so the one catch below can report the right failure. It
    // changes just before the settings are handed over.
    let problem = "Could not load font, please check internet connection";
    try {
      if (this.needsFonts(settings)) {
        this.showProgress("Loading fonts...");
        // Both must finish: fonts that take 50 ms still show the message for 300, and fonts that
        // take 900 hold it for 900. A failed load rejects at once, without waiting for the timer.
        await Promise.all([
          this.props.loadFonts(settings),
          new Promise((resolve) => setTimeout(resolve, shortestFontLoading)),
        ]);
        // Closing the dialog while fonts load gives up the save. The finally block still runs and
        // releases the lock.
        if (this.isUnmounted) return;
      }
      this.showProgress("Saving…");
      problem = "Could not save settings. Please try again.";
      await this.props.onDataChanged(settings, action === "save-set-as-default");
    } catch (error) {
      console.error(error);
      if (!this.isUnmounted) this.setState({ errorMessage: problem });
    } finally {
      this.saving = false;
      // Runs after success as well, so the dialog is usable again if the owner keeps it open.
      if (!this.isUnmounted) this.setState({ loading: false });
    }
  };

  /**
   * Compares with the document's settings as passed in; fonts already in use there aren't loaded
   * again.
   */
  private needsFonts({ fontName, mathFontName }: MergedPageSettings): boolean {
    const { data } = this.props;
    return fontName !== data.fontName || mathFontName !== data.mathFontName;
  }

  private showProgress(loadingMessage: string) {
    // Clears the last error too, so that a new try doesn't start out as failed.
    this.setState({ loading: true, loadingMessage, errorMessage: undefined });
  }

  override render(): ReactNode {
    // Takes out what belongs to the dialog itself; the rest are the services that the editor
    // needs.
    const { onClose, data, loadFonts, onDataChanged, ...services } = this.props;
    const { loading, loadingMessage, errorMessage } = this.state;
    return (
      <DialogFrame
        show
        title="Document Settings"
        size="medium"
        scroll="body"
        style={{ ...modalService.getCenterStyle(), width: 470 }}
        busy={loading}
        contentDisabled={loading}
        onClose={onClose}
        renderFooterContent={() => (
          <SettingsDialogFooter
            loading={loading}
            isError={errorMessage !== undefined}
            errorMessage={errorMessage}
            loadingMessage={loadingMessage}
            onSave={this.save}
            onCancel={onClose}
          />
        )}
      >
        <PageSettingsEditor ref={this.editor} data={data} {...services} />
      </DialogFrame>
    );
  }
}
