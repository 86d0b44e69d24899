import type { BatchUpdater } from "../../editor-view/types.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { printCloner } from "../printCloner.ts";
import { printCrossRefResolver } from "../printCrossRefResolver.ts";
import { printDomUtils } from "../printDomUtils.ts";
import { writeZip } from "../writeZip.ts";
import { mathmlEmbedder } from "./mathmlEmbedder.ts";
import { packFonts } from "./packedFonts.ts";
import { packImages } from "./packedImages.ts";
import { collectPageStyles, saveAsHtmlCssFilter } from "./pageStyles.ts";

export interface SaveAsHtmlInput {
  readonly updater: BatchUpdater;
  /** The rendered editor. */
  readonly mathTypeElement: HTMLElement;
  readonly documentName: string;
  /** Of the text, in pixels; without it the text is as wide as the window that shows it. */
  readonly documentWidth?: number | undefined;
  readonly model: EditorModel;
  readonly embedMathml: boolean;
}

interface SaveAsHtmlResult {
  readonly zip: Blob;
  readonly message?: string | undefined;
}

/** Makes a web page of the drawn document, with its fonts and pictures beside it. */
export const saveAsHtmlRunner = {
  async run(
    input: SaveAsHtmlInput,
    onProgress: (done: number, total: number) => void,
  ): Promise<SaveAsHtmlResult> {
    const { mathTypeElement, model, updater } = input;
    const copy = await printCloner.cloneForSaveAsHtml(updater, mathTypeElement, onProgress);
    if (input.embedMathml) mathmlEmbedder.generate(copy);
    // A web page has no pages whose numbers the entries could show.
    for (const part of copy.querySelectorAll(pageNumbers)) part.remove();
    printCrossRefResolver.handleAll(copy);
    if (input.documentWidth === undefined) fitMarks(copy, mathTypeElement);
    const [fonts, images, styles] = await Promise.all([
      packFonts(model),
      packImages(copy),
      collectPageStyles(),
    ]);
    const page = wrapInHtmlPage(input, exportMathType(copy, input.documentWidth), [
      fonts.css,
      ...styles.map(saveAsHtmlCssFilter),
    ]);
    const index = { path: "index.html", data: new Blob([page], { type: "text/html" }) };
    return {
      zip: await writeZip([index, ...fonts.files, ...images.files]),
      message: images.hasFailed ? "Some of Images could not download" : undefined,
    };
  },
};

/** The text is as wide as the window now, and marks that were placed by measuring would be off. */
function fitMarks(copy: HTMLElement, drawn: HTMLElement): void {
  for (const mark of copy.querySelectorAll<HTMLElement>(".qed-symbol > .qed-real")) {
    mark.style.transform = "";
    (mark.parentElement as HTMLElement).style.float = "right";
  }
  const text = drawn.querySelector("editarea");
  const width = text ? `${printDomUtils.getOwnWidth(text)}px` : "";
  // The lines to write on are drawn for this width.
  for (const section of copy.querySelectorAll<HTMLElement>(".underline-section-symbol")) {
    section.style.width = width;
  }
}

/** Of tables of contents, with the dots that lead to them. */
const pageNumbers = ".toc-underline-placeholder-symbol, .toc-page-number-symbol";

function exportMathType(copy: HTMLElement, width: number | undefined): string {
  const container = document.createElement("editor-container");
  Object.assign(container.style, { display: "block", maxWidth: "100%", margin: "0 auto" });
  if (width !== undefined) container.style.width = `${width}px`;
  const editor = document.createElement("math-type");
  editor.className = "math-type-for-print";
  editor.classList.toggle("dark-mode", copy.classList.contains("dark-mode"));
  editor.style.userSelect = "text";
  editor.append(...copy.querySelectorAll(":scope > math-edit-container"));
  container.append(editor);
  return container.outerHTML;
}

function wrapInHtmlPage(
  { documentName, mathTypeElement }: SaveAsHtmlInput,
  body: string,
  styles: readonly string[],
): string {
  const title = document.createElement("title");
  title.textContent = documentName;
  // No text of a sheet may end its element.
  const sheets = styles.map((css) => `<style>${css.replaceAll("</", "<\\/")}</style>`);
  const { backgroundColor } = getComputedStyle(mathTypeElement);
  const scroll = "overflow: auto; width: auto; height: auto";
  return [
    `<!doctype html><html style="${scroll}"><head><meta charset="utf-8">`,
    `<meta name="viewport" content="width=device-width">${title.outerHTML}`,
    ...sheets,
    `</head><body style="${scroll}; padding: 24px; background: ${backgroundColor}">`,
    body,
    "</body></html>",
  ].join("\n");
}
