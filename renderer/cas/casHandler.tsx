import { createRef, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { EditorHandler } from "../editor-view/EditorHandler.ts";
import type { AllEditorHandlers, HandlerFactories } from "../editor-view/handlers.ts";
import { CasDialog, type CasDockLayout } from "./CasDialog.tsx";
import { CasInputWatcher } from "./CasInputWatcher.tsx";
import { casDialogSnapshotStore } from "./casDialogSnapshotStore.ts";

import type { CasBlocks } from "./types.ts";

type Handler = AllEditorHandlers["casHandler"];

/** Shows and hides the panel of computer algebra, and opens it again at the next start. */
class CasHandler extends EditorHandler implements Handler {
  private restoringPersistedState = false;
  private readonly panel = createRef<CasDialog>();

  renderCasDialog(): ReactNode {
    const { extendedMainSelected, mainModel, mainSelected, showCasDialog } = this.getState();
    // Beside the page: inside it the panel would grow with the document's zoom and be printed.
    const container = this.target.getMathTypeHtmlElement()?.parentElement;
    if (!showCasDialog || this.deactivated || !container) return null;
    return createPortal(
      <>
        <CasDialog
          ref={this.panel}
          MathTypeClss={this.target.getEditorClass()}
          getInputBlocks={this.getInputBlocks}
          getInputLineId={this.getInputLineId}
          insertResultBlocks={this.insertResultBlocks}
          onDockLayoutChange={updateCasDockLayout}
          onClose={this.handleCasClose}
        />
        <CasInputWatcher
          model={mainModel}
          selected={mainSelected}
          extendedSelected={extendedMainSelected}
          onChange={this.showInput}
        />
      </>,
      container,
    );
  }

  requestCasDialog = (): void => {
    if (!this.deactivated) this.setState({ showCasDialog: true });
  };

  handleCasClose = (): void => {
    this.setState({ showCasDialog: false });
    this.target.requestFocusWithoutScroll();
  };

  async loadPersistedCasDialogState(): Promise<void> {
    if (!this.target.props.casEnable || this.restoringPersistedState) return;
    this.restoringPersistedState = true;
    const snapshot = await casDialogSnapshotStore.load();
    this.restoringPersistedState = false;
    if (snapshot?.show) this.requestCasDialog();
  }

  private readonly getInputBlocks = () => this.target.getCasInputBlocks();
  private readonly getInputLineId = () => this.target.getCasInputLineId();
  private readonly insertResultBlocks = (blocks: CasBlocks, lineId?: string): boolean => {
    const isInserted = this.target.insertCasResultBlocks(blocks, lineId);
    // From a field of the panel back to the text, where undo takes the result back.
    if (isInserted && document.activeElement?.closest(".cas-field-math")) {
      this.target.requestFocusWithoutScroll();
    }
    return isInserted;
  };
  private readonly showInput = (): void => this.panel.current?.showInput();
}

/** Documents with a docked panel make room for it by this size. */
function updateCasDockLayout({ dockSize }: CasDockLayout): void {
  document.documentElement.style.setProperty("--cas-dock-size", `${dockSize}px`);
}

export const casHandlers: HandlerFactories = {
  casHandler: (editor) => new CasHandler(editor),
};
