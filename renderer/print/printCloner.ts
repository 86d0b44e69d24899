import type { TableOfContent } from "../doc-composites/contents/TableOfContent.tsx";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import { type OnProgress, tempRenderRunner } from "../editor-view/lazy/tempRenderRunner.ts";
import type { BatchUpdater, ViewElement } from "../editor-view/types.ts";
import { asyncUtils } from "../model/environment/asyncUtils.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { picturesUnderWay } from "../ui/dom/picturesUnderWay.ts";

type Process = (tag?: string) => Promise<void>;

/** Copies a drawn document for paper and files. The editor's own elements stay as they are. */
export const printCloner = {
  /** The document may get taller by it. */
  updateListsOfContents(mathType: HTMLElement): void {
    const lists = mathType.querySelectorAll<ViewElement<TableOfContent>>(
      "compositeblock.table-of-content",
    );
    // One after the other: each change is made of the document that the last one left.
    for (const { componentInstance } of lists) {
      batchedUpdates.in(() => componentInstance?.updateForPrint());
    }
  },

  /** The document as it is in the editor, without what is there for editing only. */
  async cloneForSaveAsHtml(
    updater: BatchUpdater,
    mathType: HTMLElement,
    onProgress?: OnProgress,
  ): Promise<HTMLElement> {
    printCloner.updateListsOfContents(mathType);
    await updater.waitFree();
    await picturesUnderWay.waitUntilDrawn();
    const container = mathType.querySelector<HTMLElement>(":scope > math-edit-container");
    if (!container) throw new Error("The editor shows no document.");
    const copy = mathType.cloneNode(false) as HTMLElement;
    const containerCopy = cloneWithViews(container);
    copy.append(containerCopy);
    await updater.requestBusyOfDelayRender((process) =>
      processLazyLines(container, containerCopy, process, onProgress),
    );
    removeEditingMarks(copy);
    markForPrint(copy);
    return copy;
  },

  /** @param width of the text, in pixels */
  async cloneForPrint(
    updater: BatchUpdater,
    mathType: HTMLElement,
    width: number,
    onProgress?: OnProgress,
  ): Promise<HTMLElement> {
    const copy = await printCloner.cloneForSaveAsHtml(updater, mathType, onProgress);
    // In a PDF only pictures have a text that is read in their place.
    for (const formula of copy.querySelectorAll("[role=math]")) formula.setAttribute("role", "img");
    // The page measures its scripts and texts by the editor's zoom, which the copy doesn't have.
    Object.assign(copy.style, {
      zoom: "",
      width: `${width}px`,
      minHeight: "0",
      margin: "0",
      padding: "0",
      outline: "none",
      transform: "none",
    });
    return copy;
  },
};

/** The views tell what a composite is. */
function cloneWithViews(element: HTMLElement): HTMLElement {
  const copy = element.cloneNode(true) as HTMLElement;
  const copies = copy.querySelectorAll<ViewElement>("compositeblock");
  for (const [index, composite] of element
    .querySelectorAll<ViewElement>("compositeblock")
    .entries()) {
    (copies[index] as ViewElement).componentInstance = composite.componentInstance;
  }
  return copy;
}

/** Draws the lines that the editor has put placeholders for, copies them, and lets go of them. */
async function processLazyLines(
  element: HTMLElement,
  copy: HTMLElement,
  process: Process,
  onProgress?: OnProgress,
): Promise<void> {
  const areas = findLazyAreas(element);
  const areaCopies = findLazyAreas(copy);
  if (areas.length !== areaCopies.length) throw new Error("Somethings SERIOUSLY wrong");
  for (const [index, area] of areas.entries()) {
    const lineCopies = editAreaDom.findEditLines(areaCopies[index] as HTMLElement, true);
    await tempRenderRunner.run(
      area,
      "full-visible",
      process,
      async (line, lineIndex) => {
        await picturesUnderWay.waitUntilDrawn();
        const drawn = cloneWithViews(line);
        // A formula in it may have placeholders of its own.
        await processLazyLines(line, drawn, process);
        lineCopies[lineIndex]?.replaceWith(drawn);
      },
      undefined,
      { onLineVisibleAsPromise: true },
    );
    if (onProgress && (index % 25 === 0 || index === areas.length - 1)) {
      onProgress(index, areas.length);
      await asyncUtils.delay(10);
    }
  }
}

/** Without those inside others, whose lines are drawn with them. */
function findLazyAreas(element: HTMLElement): readonly HTMLElement[] {
  const areas = new Set(
    [...element.querySelectorAll("lazy-line")].map((line) => editAreaDom.closestEditor(line)),
  );
  return [...areas].filter((area) => {
    const outer = area?.parentElement && editAreaDom.closestEditor(area.parentElement);
    return area && !(outer && areas.has(outer));
  }) as HTMLElement[];
}

function removeEditingMarks(copy: HTMLElement): void {
  // The groups of lines would keep the margins of their first and last lines apart.
  for (const group of copy.querySelectorAll("line-group")) group.replaceWith(...group.childNodes);
  for (const note of copy.querySelectorAll(".document-notes, .no-print")) note.remove();
  for (const element of copy.querySelectorAll("[data-annotation-ids]")) {
    element.removeAttribute("data-annotation-ids");
  }
  for (const element of copy.querySelectorAll(".selected, .role-diagram-selected")) {
    element.classList.remove("selected", "role-diagram-selected");
  }
}

function markForPrint(copy: HTMLElement): void {
  for (const editor of [copy, ...copy.querySelectorAll("math-type")]) {
    editor.classList.remove("math-type-no-print");
    editor.classList.add("math-type-for-print");
  }
}
