/*
 * Shows a popup at the selection, either with the link found there or with a box for entering one.
 * Changes in the editor arrive at handleShowingInputOnMatched, which shows or hides the popup;
 * showLinkInput switches to the box. linkInputState in the editor's state says which of the two
 * render draws. Before a link is edited or cleared, the selection grows over all of it, and
 * isExpanding keeps the changes this causes from being taken for the user's.
 */
import { createRef, type ReactNode } from "react";
import { getController } from "../editor-input/editorContainerController.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { ChangeInfo } from "../editor-view/types.ts";
import { SelectionRange } from "../model/edit/SelectionRange.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import { blockStyles } from "../model/styles/blockStyles.ts";
import { HyperlinkInfoPopup } from "../ui/dialogs/HyperlinkInfoPopup.tsx";
import { HyperlinkInputBox } from "./HyperlinkInputBox.tsx";
import "./hyperlink.css";
import { SelectionAnchoredPopup } from "./SelectionAnchoredPopup.tsx";

/**
 * Hiding doesn't reset this member: it tells which popup to draw, not whether one is shown.
 */
declare module "../editor-view/editor/editorProps.ts" {
  interface MathEditorState {
    readonly linkInputState?: "info" | "input" | null | undefined;
  }
}

/**
 * Delay for the info popup alone; the box that the user asked for comes without one.
 */
const infoDelay = 200;

/** Tells where the link at the caret leads, and takes a new or changed one. */
export class HyperlinkInputBoxHandler extends EditorHandler {
  /** The selection grows over the whole link, which must not close the box that it is for. */
  private isExpanding = false;
  /** Somebody types an address. Another person's change may move the link, but not close the box. */
  private isTyping = false;
  /**
   * Empty while the info popup is drawn, hence the optional call when the popup has been placed.
   */
  private readonly inputBox = createRef<HyperlinkInputBox>();

  handleShowingInputOnMatched(containerModel: ContainerModel, { from }: ChangeInfo): void {
    if (this.isExpanding) return;
    // Rendering again lets the popup follow a selection that the other person's change has moved,
    // while the typed text stays.
    if (this.isTyping && from === "other person") {
      this.target.requestRender(this);
      return;
    }
    if (containerModel.isHyperLinkSelected() && !containerModel.selectOnly()) this.showLinkInfo();
    else this.hideInput();
  }

  private showLinkInfo(): void {
    // The state is set only when it differs, but rendering is requested each time, since the
    // selection may have moved within the link.
    if (this.getState().linkInputState !== "info") this.setState({ linkInputState: "info" });
    this.target.requestRender(this);
  }

  showLinkInput = async (): Promise<void> => {
    const containerModel = this.target.getContainerModel();
    // Checked before anything is awaited: a link needs selected text and an editor that allows
    // changes.
    if (!containerModel.isTextModeSelected() || containerModel.selectOnly()) return;
    await this.expandSelection();
    // The editor may have been closed during the wait, and then there is nothing left to show the
    // box in.
    if (this.target.unMounted) return;
    // Set after the selection has grown and before the box is shown, so that other people's
    // changes can't close it from then on.
    this.isTyping = true;
    this.setState({ linkInputState: "input" });
    this.target.requestRender(this);
    this.target.handlers.editorScrollHandler?.scrollToPositionIfNotInView();
  };

  /**
   * Leaves the focus where it is, as the user may already be working elsewhere in the document.
   */
  private readonly hideInput = (): void => {
    this.isTyping = false;
    this.target.closeRender(this);
  };

  /**
   * For when the user is done with the box or clears the link: unlike hideInput, it gives the
   * focus back to the editor.
   */
  private readonly close = (): void => {
    this.hideInput();
    this.target.handlers.selectionHandler?.goBehind();
    this.target.requestFocusWithoutScroll();
  };

  private async expandSelection(): Promise<void> {
    const { target } = this;
    this.isExpanding = true;
    try {
      const containerModel = target.getContainerModel();
      await target.handleResult(
        getController(target).expandSelectionWithSameStyle(containerModel, "hyperLink"),
        undefined,
        { focusAcquired: true },
      );
      // The selection's updates may still be waiting when handleResult is done. The flag has to
      // last until they are through, or they would reach the handler as ordinary changes.
      await target.rootBatchUpdater.waitFree();
    } finally {
      // Reset after a failure too; otherwise the handler would ignore each later change.
      this.isExpanding = false;
    }
  }

  private getFirstSelectedLink(): string | undefined {
    const { mainModel, mainSelected: main, extendedMainSelected: extended } = this.getState();
    if (!main) return undefined;
    // A selection can be drawn backwards, so mainSelected may be its end. The range puts the two
    // ends in order, and the link is read at the first.
    const first = extended ? new SelectionRange(main, extended).fromSelected : main;
    return modelQueries.getSelectedBlockFromRoot(mainModel, first)?.style?.hyperLink;
  }

  private readonly onHyperLinkApply = (typedLink: string, text: string): void => {
    const { target } = this;
    // Blanks alone count as no address: "  " becomes undefined, which inserts plain text or takes
    // the link off the selection.
    const link = typedLink.trim() || undefined;
    // A text from the box becomes a new block, linked if there is an address. Without one, the
    // selected text stays and just gets the link as a style.
    if (text) {
      const block = modelFactory.createTextBlock(text);
      const linked = link ? blockStyles.addStyle(block, "hyperLink", link) : block;
      target.handleResult(getController(target).insertBlock(linked, target.getContainerModel()));
    } else {
      target.setStyle("hyperLink", link);
    }
    this.close();
  };

  private readonly clearHyperLink = async (): Promise<void> => {
    // Grows the selection first, so that the whole link is cleared and not only the part around
    // the caret.
    await this.expandSelection();
    if (this.target.unMounted) return;
    this.target.setStyle("hyperLink", undefined);
    this.close();
  };

  render(): ReactNode {
    const { linkInputState, mainSelected, extendedMainSelected } = this.getState();
    // Read anew with each render, so the popup shows the link at the present selection. The field
    // for text is offered only without an extended selection, when there is no text to link yet.
    const link = this.getFirstSelectedLink();
    const isInfo = linkInputState === "info";
    return (
      <SelectionAnchoredPopup
        editor={this.target}
        selected={mainSelected}
        extendSelected={extendedMainSelected}
        delay={isInfo ? infoDelay : 0}
        onPlaced={() => this.inputBox.current?.focus()}
      >
        {isInfo ? (
          <HyperlinkInfoPopup
            link={link ?? ""}
            onRequestChange={this.showLinkInput}
            onClear={this.clearHyperLink}
          />
        ) : (
          <HyperlinkInputBox
            ref={this.inputBox}
            link={link}
            showText={!extendedMainSelected}
            onApply={this.onHyperLinkApply}
            onCancel={this.close}
          />
        )}
      </SelectionAnchoredPopup>
    );
  }
}
