import { createRef, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { CasDialog, type CasDockLayout } from "./CasDialog.tsx";
import { CasInputWatcher } from "./CasInputWatcher.tsx";
import { casDialogSnapshotStore } from "./casDialogSnapshotStore.ts";
import { getCasInputBlocks, getCasInputLineId, insertCasResultBlocks } from "./casDocument.ts";
import type { CasBlocks } from "./types.ts";

/** Shows and hides the panel of computer algebra, and opens it again at the next start. */
class CasHandler extends EditorHandler {
  private restoringPersistedState = false;
  private readonly panel = createRef<CasDialog>();
  /** After the editor has scrolled to its caret, which takes a moment. */
  private readonly reveal = scheduler.createLaterRunObject("latest", 300);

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
          onDockLayoutChange={this.updateCasDockLayout}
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

  private readonly getInputBlocks = () => getCasInputBlocks(this.target);
  private readonly getInputLineId = () => getCasInputLineId(this.target);
  private readonly insertResultBlocks = (blocks: CasBlocks, lineId?: string): boolean => {
    const isInserted = insertCasResultBlocks(this.target, blocks, lineId);
    // From a field of the panel back to the text, where undo takes the result back.
    if (isInserted && document.activeElement?.closest(".cas-field-math")) {
      this.target.requestFocusWithoutScroll();
    }
    if (isInserted) this.reveal.later(this.revealFormula);
    return isInserted;
  };

  /** Documents with a docked panel make room for it by this size. */
  private readonly updateCasDockLayout = ({ dockSize }: CasDockLayout): void => {
    document.documentElement.style.setProperty("--cas-dock-size", `${dockSize}px`);
    this.reveal.later(this.revealFormula);
  };

  /** Beside the panel a page may be cut off where its formulas stand, in the middle. */
  private readonly revealFormula = (): void => {
    const lines = this.target.getMathTypeHtmlElement()?.querySelectorAll("line.selected") ?? [];
    const line = lines[lines.length - 1];
    for (const end of [line?.lastElementChild, line?.firstElementChild]) {
      end?.scrollIntoView({ block: "nearest", inline: "nearest" });
    }
  };
  private readonly showInput = (): void => this.panel.current?.showInput();
}

export const casHandlers = {
  casHandler: (editor) => new CasHandler(editor),
} satisfies FloorHandlers;

declare module "../editor-view/editor/editorProps.ts" {
  interface MathEditorState {
    readonly showCasDialog?: boolean | undefined;
  }
}
declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof casHandlers> {}
}
