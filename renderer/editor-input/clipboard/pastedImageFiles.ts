import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { MathEditor, SelectedDiagram } from "../../editor-view/editor/MathEditor.tsx";
import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { getController } from "../editorContainerController.ts";
import { imageUploadSlot } from "../images/imageUploadSlot.ts";

const imageName = /\.(apng|avif|bmp|gif|ico|jfif|jpe?g|png|svg|webp)$/i;
const maxFiles = 10;
const pauseBetweenFiles = 200;
/** How long an inserted image may take to fetch its file. */
const patience = 10_000;

interface ClientPoint {
  readonly left: number;
  readonly top: number;
}

/** Image files that were pasted or dropped: into the diagram at the caret, or as images there. */
export const pastedImageFiles = {
  getImageFiles({ types, files }: DataTransfer): readonly File[] {
    if (!types.some((type) => type.toLowerCase() === "files")) return [];
    return [...files].filter(({ name, type }) => type.startsWith("image") || imageName.test(name));
  },

  /** True when there were files to take, also when they could not be inserted: the user is told. */
  handleFiles(editor: MathEditor, files: readonly File[], point?: ClientPoint): boolean {
    if (files.length === 0) return false;
    const cm = editor.getContainerModel();
    const element = cm.cursorPos?.attachGeoPosElement;
    if (cm.isDiagramSelected || editAreaDom.isDiagram(element)) {
      const diagram = editAreaDom.viewOf(element) as SelectedDiagram | undefined;
      if (diagram?.uploadImages) diagram.uploadImages(files, point);
      else editor.showMessage("The images could not be inserted into the diagram.", "error");
      return true;
    }
    insertOneByOne(editor, files.slice(0, maxFiles)).catch((error) => console.error(error));
    if (files.length > maxFiles) {
      editor.showMessage(`Only the first ${maxFiles} images are inserted.`, "info");
    }
    return true;
  },
};

/** The slot holds one file at a time, so each image has to take its own before the next comes. */
async function insertOneByOne(editor: MathEditor, files: readonly File[]): Promise<void> {
  // Their addresses and sizes follow, and are one step with them; what was typed before is another.
  getController(editor).historyHandler.clearLastPushDate();
  for (const file of files) {
    // Those of an earlier paste.
    while (imageUploadSlot.requestFileUpload) await asyncUtils.delay(pauseBetweenFiles);
    if (editor.unMounted) return;
    imageUploadSlot.requestFileUpload = file;
    if (!insertImageContainer(editor)) {
      imageUploadSlot.requestFileUpload = undefined;
      return;
    }
    const deadline = Date.now() + patience;
    do await asyncUtils.delay(pauseBetweenFiles);
    while (imageUploadSlot.requestFileUpload === file && Date.now() < deadline);
    if (imageUploadSlot.requestFileUpload === file) {
      imageUploadSlot.requestFileUpload = undefined;
      editor.showMessage("The image could not be loaded. Please insert it again.", "error");
      return;
    }
  }
}

/** False when there is no place for it, which the result tells the user. */
function insertImageContainer(editor: MathEditor): boolean {
  const before = editor.getModel();
  editor.handleResult(getController(editor).insertImageContainer(editor.getContainerModel()));
  return editor.getModel() !== before;
}
