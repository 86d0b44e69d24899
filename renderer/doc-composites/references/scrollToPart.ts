import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { scrollContainment } from "../../ui/dom/scrollContainment.ts";

/** Brings what a reference is to into view; nothing happens when the page doesn't hold it. */
export function scrollToPart(editor: MathTypeFuncs, selector: string): void {
  const part = editor.getMathTypeHtmlElement()?.querySelector<HTMLElement>(selector);
  const { scrollSelector } = editor.getEditorInfo();
  if (part) scrollContainment.scrollToElement(scrollSelector, part, { duration: 500 });
}
