import type { DragEvent } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { httpClient } from "../../services/httpClient.ts";
import { uploadService } from "../../services/uploadService.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { pastedImageFiles } from "../clipboard/pastedImageFiles.ts";
import { InsertImageDialog } from "./InsertImageDialog.tsx";

/** What the host answers when the user has closed its dialog. */
const closedDialog = "dialog cancelled";

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs {
    /** The user chooses a file in the host's dialog; when they don't, nobody is called. */
    requestImageSelection(
      current: string | undefined,
      onSelected: (imageUrl: string) => void,
    ): void;
  }
}

/** Images that the user drops on the document, or chooses when a block or a command asks for one. */
export class ImageLibraryHandler extends EditorHandler {
  /** Entered elements that were not left yet: a drag over a nested one doesn't leave the editor. */
  private dragEnterCount = 0;
  private visibilityBefore: string | undefined;
  private lastPointer: { readonly left: number; readonly top: number } | undefined;

  requestImageSelection: MathTypeFuncs["requestImageSelection"] = (current, onSelected) => {
    if (!appEnvironment.isUploadHandleByService()) {
      this.showImageDialog(current, onSelected);
      return;
    }
    uploadService
      .requestFileUploadFromService()
      .then((link) => onSelected(link))
      .catch((error) => {
        console.warn("No image was chosen", error);
        const message = httpClient.isManagedError(error) ? error.message : "Upload Image Failed!";
        if (message !== closedDialog) this.target.showMessage(message, "error");
      });
  };

  override readonly forBlocks = { requestImageSelection: this.requestImageSelection };

  /** For a page whose host keeps no images. */
  private showImageDialog(url: string | undefined, onSelected: (reference: string) => void): void {
    const { target } = this;
    const close = () => target.closeRender(dialog);
    const dialog = {
      render: () => (
        <InsertImageDialog
          url={url}
          onUrlChanged={(reference) => {
            close();
            onSelected(reference);
          }}
          onCancel={close}
        />
      ),
    };
    target.requestRender(dialog);
  }

  handleDragEnter(event: DragEvent): void {
    if (!this.isOwnEvent(event)) return;
    event.preventDefault();
    if (this.dragEnterCount === 0) this.showDrag(true);
    this.dragEnterCount += 1;
  }

  handleDragLeave(event: DragEvent): void {
    if (!this.isOwnEvent(event)) return;
    event.preventDefault();
    this.dragEnterCount -= 1;
    if (this.dragEnterCount <= 0) this.endDrag();
  }

  /** The caret shows where the images will land. */
  handleDragOver(event: DragEvent): void {
    if (!this.isOwnEvent(event)) return;
    event.preventDefault();
    const pointer = pointerEvents.getLeftTopFromEvent(event);
    const { lastPointer } = this;
    if (lastPointer?.left === pointer.left && lastPointer.top === pointer.top) return;
    this.lastPointer = pointer;
    this.target.handleSelectFromPosition(event.target as HTMLElement, event.nativeEvent, false);
  }

  handleDrop(event: DragEvent): void {
    if (!this.isOwnEvent(event)) return;
    event.preventDefault();
    event.stopPropagation();
    this.endDrag();
    const { target } = this;
    if (target.isNotEditable() || !target.isDocEnabled()) return;
    const files = pastedImageFiles.getImageFiles(event.dataTransfer);
    if (files.length === 0) {
      target.showMessage("Only images can be dropped here.", "info");
      return;
    }
    const point = pointerEvents.getLeftTopFromEvent(event);
    const insert = () => void pastedImageFiles.handleFiles(target, files, point);
    const [file, ...others] = files;
    const isOffered =
      file &&
      others.length === 0 &&
      target.handlers.latexIoHandler?.offerEquationImage(file, insert);
    if (!isOffered) insert();
  }

  private endDrag(): void {
    this.dragEnterCount = 0;
    this.lastPointer = undefined;
    this.showDrag(false);
  }

  /** The caret blinks, or is hidden without the focus; a drag shows it all the same. */
  private showDrag(isDragging: boolean): void {
    const { handlers } = this.target;
    const editor = this.target.getMathTypeHtmlElement();
    const caret = handlers.editorCursorHandler?.getCursorHTMLElement();
    if (editor) editor.style.outline = isDragging ? "1px solid green" : "";
    if (!caret) return;
    if (isDragging) this.visibilityBefore ??= caret.style.visibility;
    caret.style.visibility = isDragging ? "visible" : (this.visibilityBefore ?? "");
    if (!isDragging) this.visibilityBefore = undefined;
  }

  /** What is dropped on a dialog over the editor bubbles up here too. */
  private isOwnEvent(event: DragEvent): boolean {
    return this.target.ownsEventTarget(event.target);
  }
}
