import { Component, createRef, type DragEvent } from "react";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { PrintPreviewContainer } from "../print/PrintPreviewContainer.tsx";
import { unsavedTexts } from "../services/unsavedTexts.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { waitingChanges } from "../ui/dialogs/waitingChanges.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { appStore } from "../workspace/appStore.ts";
import { dialogCopies } from "../workspace/dialogCopies.ts";
import { documentSaveAction } from "../workspace/documentSaveAction.ts";
import "./AppRoot.css";
import { AppearanceDialog } from "./dialogs/AppearanceDialog.tsx";
import { QuitDialog } from "./dialogs/QuitDialog.tsx";
import { EditorContainer } from "./EditorContainer.tsx";
import { WindowHeader } from "./header/WindowHeader.tsx";

interface AppRootState {
  /** Only the document shows. */
  readonly fullScreen: boolean;
  readonly showAppearance: boolean;
  /** Set while the user is asked whether to leave unsaved work. */
  readonly quit?: (() => void) | undefined;
}

const ModalRoot = modalService.getModalDialogContainer();

/** The whole page. Menus of the host and of the page itself reach the workspace through it. */
export class AppRoot extends Component<object, AppRootState> {
  override state: AppRootState = { fullScreen: false, showAppearance: false };
  private readonly container = createRef<EditorContainer>();

  /** By menu key. An entry of the menu whose action isn't here doesn't show. */
  private readonly menuActions: Readonly<Record<string, () => unknown>> = {
    appearance: () => this.setState({ showAppearance: true }),
    "page-setting": () => this.getActiveDocTab()?.showPageSetting(),
    find: () => this.getActiveDocTab()?.showFindAndReplace(true),
    "export-selection": () => this.getActiveDocTab()?.requestExportSelection(),
    "export-all": () => this.getActiveDocTab()?.requestExportAll(),
    import: () => this.getActiveDocTab()?.showImportFromLatex(),
    "import-from-zip": () => this.container.current?.importFromZipFile(),
    "save-as-tolvane": () => this.container.current?.saveAsTolvaneFile(),
    "save-as-html": () => this.getActiveDocTab()?.showSaveAsHtml(),
    "user-settings": () => this.container.current?.showUserSettings(),
    "quick-start": () => this.container.current?.showQuickStart(),
    "show-tool-bar": () => this.container.current?.showToolbar(),
    print: () => this.getActiveDocTab()?.showPrintSettings(),
    "about-dialog": () => this.container.current?.showAboutDialog(),
  };

  private getActiveDocTab() {
    return this.container.current?.getActiveDocTab();
  }

  menuAction = (key: string) => {
    if (this.hasMenuAction(key)) this.menuActions[key]?.();
  };

  private readonly hasMenuAction = (key: string) => Object.hasOwn(this.menuActions, key);

  anyUnsavedDoc = (): boolean => this.container.current?.anyUnsavedDoc() ?? false;

  /** The host asks for it before it ends by itself. */
  saveAll = async (): Promise<boolean> => {
    const save = () => documentSaveAction.saveAll(appStore.dispatch, appStore.getState);
    // What an open dialog holds may take longer than there is time.
    const isSaved = await save();
    await waitingChanges.confirmAll();
    await dialogCopies.write();
    if (isSaved) return save();
    // Nobody would read why. The next start offers the texts.
    await unsavedTexts.writeCopies();
    return false;
  };

  /** Asks whether to leave without the unsaved work. */
  confirmQuit = (quit: () => void) => this.setState({ quit });

  private readonly toggleFullScreen = () =>
    this.setState(({ fullScreen }) => ({ fullScreen: !fullScreen }));

  override render() {
    const fullScreen = this.state.fullScreen || appEnvironment.isEmbedded();
    return (
      <page
        className={classNames(
          appEnvironment.isIos() && "ios",
          appEnvironment.isEmbedded() && "embedded-mode",
        )}
        onDragEnter={refuseDrop}
        onDragOver={refuseDrop}
        onDrop={refuseDrop}
      >
        <WindowHeader
          hidden={fullScreen}
          hasMenuAction={this.hasMenuAction}
          onMenuAction={this.menuAction}
        />
        <EditorContainer
          ref={this.container}
          fullScreen={fullScreen}
          onFullScreenToggle={this.toggleFullScreen}
        />
        <ModalRoot />
        <PrintPreviewContainer />
        {this.state.showAppearance && (
          <AppearanceDialog onClose={() => this.setState({ showAppearance: false })} />
        )}
        {this.state.quit && (
          <QuitDialog
            unsavedNames={this.container.current?.getUnsavedNames() ?? []}
            openDialogs={waitingChanges.getTitles()}
            onQuit={this.state.quit}
            onClose={() => this.setState({ quit: undefined })}
          />
        )}
      </page>
    );
  }
}

/** A file or link that no editor takes must not open in place of the page. */
function refuseDrop(event: DragEvent) {
  if (event.isDefaultPrevented()) return;
  event.preventDefault();
  event.dataTransfer.dropEffect = "none";
}
