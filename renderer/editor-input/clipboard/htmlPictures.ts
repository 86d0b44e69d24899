import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import type { CompositeBlock, EditorModel } from "../../model/records/types.ts";
import { uploadService } from "../../services/uploadService.ts";
import { isSecondForm, readFormula } from "./htmlFormulas.ts";

interface ImageRecord extends CompositeBlock {
  readonly url?: string;
}

/** Some hide what others show, and mails count their readers with dots. */
const shown = "img:not(noscript img, template img, [width='0'], [width='1'])";
/** Nearly as wide as a page. */
const widest = 600;

/** Pictures that pasted HTML holds itself. Pasting loads no others: whoever keeps them would get to know
 * of it, and files of the computer can't be read. */
export const htmlPictures = {
  /** Leaves those that can be pasted, and says how many can't. */
  removeMissing(body: HTMLElement, takesPictures: boolean): string | undefined {
    let count = 0;
    for (const image of body.querySelectorAll("img")) {
      if (readFormula(image) || isSecondForm(image)) continue;
      if (takesPictures && /^data:image\//i.test(image.src)) continue;
      if (image.matches(shown)) count += 1;
      image.remove();
    }
    if (count === 0) return undefined;
    return count === 1
      ? "1 picture was left out. Copy it by itself to paste it."
      : `${count} pictures were left out. Copy each by itself to paste it.`;
  },

  /** On one line, for `toBlock`. */
  read(image: HTMLImageElement): string {
    const width = image.style.width || image.getAttribute("width") || "";
    return `${/^[\d.]+(?=px$|$)/.exec(width) ?? ""} ${getAddress(image)}`;
  },

  toBlock(text: string, command: "\\image-container" | "\\inline-image"): ImageRecord {
    const end = text.indexOf(" ");
    const width = Math.min(Number(text.slice(0, end)), widest);
    return {
      ...(modelNeighbours.getModelByName(command) as ImageRecord),
      url: text.slice(end + 1),
      // The height follows once the picture has loaded.
      ...(width > 0 && { imageSize: { width, height: width } }),
    };
  },

  /** The document has the pictures at once. Where the host keeps those of documents, it takes them
   * soon after; one that it doesn't take stays as it is. */
  async store(editor: MathEditor, body: HTMLElement): Promise<void> {
    if (!appEnvironment.isUploadHandleByService()) return;
    for (const address of new Set([...body.querySelectorAll("img")].map(getAddress))) {
      if (!address.startsWith("data:")) continue;
      try {
        const picture = await (await fetch(address)).blob();
        const file = new File([picture], "", { type: picture.type });
        const link = await uploadService.requestFileUploadFromService(undefined, file);
        const before = editor.getModel();
        const model = replaceAddress(before, address, link);
        if (editor.unMounted || model === before) continue;
        editor.change({ model, undo: "none", focusAcquired: true, preventScroll: true });
      } catch (error) {
        console.warn("The host doesn't keep a pasted picture", error);
      }
    }
  },
};

/** Without the blanks and line breaks that it may have. */
const getAddress = ({ src }: HTMLImageElement): string =>
  src.replace(/[\t\r\n]/g, "").replaceAll(" ", "%20");

const replaceAddress = (document: EditorModel, address: string, url: string): EditorModel =>
  blockContents.mapBlocks(document, (block) =>
    (block as ImageRecord).url === address ? ({ ...block, url } as ImageRecord) : block,
  );
