import { findOnWholePage } from "../../editor-view/lazy/drawWholePage.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { scrollContainment } from "../../ui/dom/scrollContainment.ts";

/** Brings what a reference is to into view; nothing happens when the document doesn't hold it. */
export function scrollToPart(editor: MathTypeFuncs, selector: string): void {
  const part = findOnWholePage(editor.getMathTypeHtmlElement(), selector);
  const { scrollSelector } = editor.getEditorInfo();
  if (part) scrollContainment.scrollToElement(scrollSelector, part, { duration: 500 });
}
