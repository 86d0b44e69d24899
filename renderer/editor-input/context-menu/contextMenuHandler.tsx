/*
 * Decides whether a right click or the menu key opens the menu, puts the caret where the click was
 * and stores the position in the editor's state. From that state renderContextMenu draws the menu
 * and connects its requests to the editor's other handlers, some of which may be absent. Changes
 * to tables and words come from the controller as results, which go back through the editor's
 * handleResult. Closing empties the state again.
 */
import type { MouseEvent, ReactNode } from "react";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { ContextMenuShowInfo } from "../../editor-view/editor/editorProps.ts";
import type { AbsZoomPos, ChangeInfo } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { uploadService } from "../../services/uploadService.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { systemClipboard } from "../clipboard/systemClipboard.ts";
import { getController } from "../editorContainerController.ts";
import type { RowColumnView } from "../types.ts";
import type { ContextItemKey } from "./contextMenuItems.tsx";
import { EditorContextMenu } from "./EditorContextMenu.tsx";
import type { WordReplacement } from "./SpellCheckMenuItem.tsx";

/** Opens the menu of an editor and does what its entries ask for. */
export class ContextMenuHandler extends EditorHandler {
  override readonly isForReaders = false;
  // Opening

  onMathTypeContextMenu(event: MouseEvent): void {
    const { target } = this;
    // Leaves alone what happened in an element that belongs to someone else.
    if (this.deactivated || !target.ownsEventTarget(event.target)) return;
    // On touch devices, and while an arrow key is held, only the browser's menu is held back; none
    // is opened from here.
    const isTouch = appEnvironment.isMobileOrTablet();
    if (isTouch || target.handlers.mobileSupportHandler?.isArrowKeyPressOrHold()) {
      event.preventDefault();
      return;
    }
    const { handledContextMenu } = event.nativeEvent as { readonly handledContextMenu?: boolean };
    const isHiddenInput = (event.target as Element).closest("hidden-input-wrapper") !== null;
    // Comes before preventDefault, so ordinary input fields keep the browser's own menu. The
    // editor's hidden input is the exception, as it stands for the editor.
    if (handledContextMenu || (isFormField(event.target) && !isHiddenInput)) return;
    event.preventDefault();
    event.stopPropagation();
    // The editor's element is passed on instead of the event's target, because showContextMenu
    // refuses form fields and the hidden input may be one.
    if (isHiddenInput) {
      // The menu key of the keyboard, which reports the field that has the focus.
      this.showContextMenu(this.findCaretPosition(), target.getEditorHtmlElement());
      return;
    }
    // Has to come before the menu is shown, since the menu draws its entries from the selection it
    // finds.
    this.placeCaret(event);
    this.showContextMenu(
      { absLeft: event.clientX, absTop: event.clientY, zc: target.getDocZoomContainer() },
      event.target,
    );
  }

  private findCaretPosition(): AbsZoomPos {
    const { target } = this;
    const caret = target.handlers.editorCursorHandler?.getCursorHTMLElement();
    // The menu opens at the lower left corner of the caret, or of the whole editor when no caret
    // is drawn.
    const rect = (caret ?? target.getMathTypeHtmlElement())?.getBoundingClientRect();
    return {
      absLeft: rect?.left ?? 0,
      absTop: rect?.bottom ?? 0,
      zc: target.getDocZoomContainer(),
    };
  }

  /** A click beside the selection means what lies under the pointer. */
  private placeCaret(event: MouseEvent): void {
    const { target } = this;
    const element = event.target as HTMLElement;
    const cm = target.getContainerModel();
    // A controlled block has no highlighted text, so there the element is looked for inside the
    // block.
    const isOnSelection = cm.isCursorControlled
      ? cm.cursorPos?.attachGeoPosElement.contains(element)
      : editAreaDom.isOnHighlight(event);
    // Keeping the selection on a click inside it is what lets the menu copy or cut it.
    if (isOnSelection || !target.mouseInputHandler.isTextPlace(element)) return;
    // The menu has the focus, which a moved caret would ask for.
    const info = { focusAcquired: true };
    target.handleSelectFromPosition(element, event.nativeEvent, false, info);
    // Works on the caret that the line above has just placed.
    this.selectBlockOf(element, info);
  }

  /** On the heading or the frame of a block that fills its line the entries mean all of it. */
  private selectBlockOf(element: HTMLElement, info: ChangeInfo): void {
    const cm = this.target.getContainerModel();
    // A press on a theorem's name leads into its text.
    const isOnName =
      cm.cursorSelected?.selected && editAreaDom.findPressedText(element) !== element;
    // One step out leads to the line that holds the block, which is the one to be looked up next.
    const caret = isOnName ? stepOutMover.changeSelected(cm.cursorSelected) : cm.cursorSelected;
    const view = element.closest("compositeblock");
    const block = view && editAreaDom.viewOf(view)?.getModel?.();
    const line = caret && modelQueries.getSelectedLineFromRoot(cm.model, caret);
    // The block under the pointer must be the first one of the caret's line; otherwise the caret
    // stays as it was placed.
    const isBeside = block && line?.blocks[0]?.id === block.id;
    if (!caret || !isBeside || cm.isCursorControlled || !blockKinds.isSingeLineBlock(block)) return;
    // The block takes up one position in its line, so a selection from 0 to 1 covers all of it.
    const [start, end] = [0, 1].map((charIndex) =>
      modelQueries.changeLeafSelected(caret, { charIndex }),
    );
    this.target.setSelection(start, end as CursorRoute, info);
  }

  /**
   * Also takes calls from outside this class, so it does its own checks of the element. Each call
   * stores a new info object, by which an open menu notices that it was opened elsewhere.
   */
  showContextMenu(
    position: AbsZoomPos,
    element: EventTarget | null,
    more?: Omit<ContextMenuShowInfo, "pos">,
  ): void {
    const { target } = this;
    // Such editors get a menu only if their props ask for it.
    const isRestricted = target.isReadOnly() || target.isRestrictedView();
    if (this.deactivated || (isRestricted && !target.props.enableContextMenu)) return;
    if (isFormField(element) || isSelectionMark(element)) return;
    // Small layouts ignore the pointer and use a fixed place near the middle: in a window 390
    // wide, left is 195 - 90 = 105.
    const pos = appEnvironment.shouldUseSmallLayout()
      ? { ...position, absLeft: window.innerWidth / 2 - 90, absTop: 140 }
      : position;
    this.setState({ contextMenuShowInfo: { ...more, pos } });
  }

  /**
   * A field with an arrow function, as it is handed to the menu and called there without its
   * object.
   */
  private close = (isContextChanged?: boolean): void => {
    const { target } = this;
    if (isContextChanged) {
      target.showMessage(
        "Cursor has been changed to different Context, could not perform this action",
        "warning",
      );
    }
    // Null makes renderContextMenu draw nothing. This happens after a refused action too, so the
    // menu must be opened again to try once more.
    this.setState({ contextMenuShowInfo: null });
  };

  // The menu

  renderContextMenu(): ReactNode {
    const { target } = this;
    const { contextMenuShowInfo: info } = target.state;
    if (!info || this.deactivated || target.isReadOnly()) return null;
    // Without the LaTeX handler its two requests are undefined, and the menu leaves out the
    // entries that depend on them.
    const { copyPasteHandler, documentNotesHandler, latexIoHandler, spellCheckHandler } =
      target.handlers;
    const canAddNote = target.canAddDocumentNote();
    return (
      <EditorContextMenu
        info={info}
        onClose={this.close}
        supportSpellCheck={Boolean(target.props.spellCheck && spellCheckHandler)}
        readOnly={target.isSelectOnly()}
        requestContainerModel={target.getContainerModel}
        requestSelectedDiagramInstance={target.getSelectedDiagramInstance}
        requestCopy={() => copyPasteHandler?.executeCopy()?.json}
        requestCopyTextOnly={() => copyPasteHandler?.executeCopy()?.text}
        requestCopyPlainTextLatex={
          latexIoHandler && (() => latexIoHandler.getSelectedLatex("latex", false))
        }
        requestCopyLatex={
          latexIoHandler &&
          ((ignoreSpace) => latexIoHandler.getSelectedLatex("latex-latex", ignoreSpace))
        }
        writeClipboard={this.writeClipboard}
        requestCut={() => copyPasteHandler?.executeCut()}
        requestPaste={copyPasteHandler?.pasteFromSystemClipboard}
        requestDelete={target.handleDelete}
        requestAddNote={canAddNote ? () => documentNotesHandler?.addDocumentNote() : undefined}
        runContextItem={(key) => this.contextActions[key]?.()}
        requestSpellCheckSuggestions={async () =>
          spellCheckHandler?.handleRequestSpellCheckSuggestions()
        }
        ignoreWord={(word, inAll) => spellCheckHandler?.addIgnoreWord(word, inAll)}
        replaceWordWith={this.handleReplaceWordWith}
      />
    );
  }

  /**
   * The clipboard module remembers the text even if the browser refuses. The false that is then
   * returned keeps a cut from removing anything.
   */
  private writeClipboard = (text: string): boolean => {
    const isWritten = systemClipboard.writeTextNow(text);
    if (!isWritten) this.target.showMessage("The clipboard can't be written to.", "error");
    return isWritten;
  };

  private handleReplaceWordWith = ({
    extendedSelected,
    newWord,
    selected,
  }: WordReplacement): void => {
    const { target } = this;
    // Holds just enough for replaceLines to work on the misspelt word instead of the editor's own
    // selection, which may be no more than a caret.
    const word = {
      model: target.getModel(),
      cursorSelected: selected,
      extendedCursorSelected: extendedSelected,
      // The word's route counts as a selection, whatever is selected in the editor.
      isInSelection: () => true,
    };
    const line = modelFactory.createPureTextLine(newWord);
    target.handleResult(getController(target).replaceLines(word, true, [line]));
  };

  /**
   * A key without an action here does nothing. Grouping is missing because the menu sends it to
   * the diagram directly. The table is looked up when an action runs, so it is the one around the
   * caret at that time.
   */
  private readonly contextActions: Partial<Record<ContextItemKey, () => void>> = {
    "insert-row-above": () =>
      this.findTable()?.insertRowAbove?.(undefined, this.getSelectedCells()),
    "insert-row-below": () =>
      this.findTable()?.insertRowBelow?.(true, undefined, this.getSelectedCells()),
    "insert-column-left": () =>
      this.findTable()?.insertColumnOnLeft?.(undefined, this.getSelectedCells()),
    "insert-column-right": () =>
      this.findTable()?.insertColumnOnRight?.(true, undefined, this.getSelectedCells()),
    "delete-row": () => {
      // The table takes out the row itself but can't remove itself from the document. When it
      // reports removeSelf, the controller removes it as a whole.
      const rest = this.findTable()?.removeCurrentRow?.(this.getSelectedCells());
      if (rest?.removeSelf) this.requestRemoveTabular();
    },
    "delete-column": () => {
      // Columns follow the same rule as rows.
      const rest = this.findTable()?.removeCurrentColumn?.(this.getSelectedCells());
      if (rest?.removeSelf) this.requestRemoveTabular();
    },
    "remove-table": () => this.requestRemoveTabular(),
    "merge-cells": () => this.requestMergeCells(),
    "unmerge-cells": () => this.requestUnmergeCells(),
    "to-latex": () => this.target.handlers.latexIoHandler?.requestExportSelection(),
    "from-latex": () => this.target.handlers.latexIoHandler?.showImportFromLatex(),
    "copy-image": () => this.handOutImage(copyImage),
    "download-image": () => this.handOutImage(uploadService.downloadImageRequest),
  };

  // Tables

  private findTable(): RowColumnView | undefined {
    // Undefined without a caret position, in which case the row and column actions do nothing.
    const { cursorPos } = this.target.getContainerModel();
    return cursorPos && (editAreaDom.findTabularComponentInstance(cursorPos) as RowColumnView);
  }

  /** Nothing lets the table take the cell of the caret. */
  private getSelectedCells(): readonly string[] | undefined {
    const cm = this.target.getContainerModel();
    return cm.isTabularCellsSelected() ? cm.getTabularCellKeysSelected() : undefined;
  }

  /**
   * With nested tables, this means the innermost one.
   */
  private requestRemoveTabular(): void {
    const { target } = this;
    target.handleResult(getController(target).removeMostNestedTabular(target.getContainerModel()));
  }

  private requestMergeCells(): void {
    const { target } = this;
    target.handleResult(getController(target).mergeTableCells(target.getContainerModel()));
  }

  private requestUnmergeCells(): void {
    const { target } = this;
    const cm = target.getContainerModel();
    // The controller gets the width of the table as it is drawn, measured with regard to the zoom,
    // or 0 when the caret is in no table element.
    const table = cm.cursorPos?.editor.closest("table");
    const width = table ? zoomRectGeometry.getBCWidth(table, target.getDocZoomContainer()) : 0;
    target.handleResult(getController(target).unmergeTableCells(cm, width));
  }

  // Images

  private async handOutImage(request: (url: string) => Promise<void>): Promise<void> {
    // The request comes in as a function, so copying and downloading share the handling of
    // failures.
    const { selectedBlockModel: block } = this.target.getContainerModel();
    try {
      // Stands inside the try with the reading of the address, so a missing block ends in the same
      // message as a failed request.
      await request((block as { readonly url?: string }).url ?? "");
    } catch (error) {
      console.warn("Image: ", error);
      this.target.showMessage("The image could not be copied or saved.", "error");
    }
  }
}

async function copyImage(url: string): Promise<void> {
  // The service reports an unsuitable image by its result and not by throwing. Turning that into
  // an error leads it to the message in handOutImage.
  const isCopied = await uploadService.copyImageToClipboardRequest(url);
  if (!isCopied) throw new Error("The host doesn't know this kind of image");
}

function isFormField(element: EventTarget | null): boolean {
  // The instanceof check also rules out null and targets that are no elements, such as the
  // document.
  return element instanceof Element && element.matches("input, textarea");
}

function isSelectionMark(element: EventTarget | null): boolean {
  // Counts anything inside such a mark as well as the mark itself.
  return element instanceof Element && element.closest("selection-mark") !== null;
}
