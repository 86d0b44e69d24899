import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { findOnWholePage } from "../../editor-view/lazy/drawWholePage.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { scrollContainment } from "../../ui/dom/scrollContainment.ts";

/** Shows what a reference is to. Nothing happens when the document doesn't hold it. */
export function scrollToPart(editor: MathTypeFuncs, selector: string): void {
  const part = findOnWholePage(editor.getMathTypeHtmlElement(), selector);
  if (part) showPart(editor, part);
}

/** Brings it into view, and the caret to its beginning, so that whoever writes on does so there. */
export function showPart(editor: MathTypeFuncs, part: HTMLElement): void {
  const { scrollSelector } = editor.getEditorInfo();
  scrollContainment.scrollToElement(scrollSelector, part, { duration: 500 });
  // The text of a footnote is written in its dialog.
  const isInText = editAreaDom.closestEditor(part) !== undefined;
  const text = isInText && editor.allowEdit() && findText(part);
  if (text) placeCaret(editor, text);
}

/** Of a caption or theorem, what follows its number; nothing in a bibliography, which isn't written in.
 * Anything else is text itself or stands in it. */
function findText(part: HTMLElement): HTMLElement | undefined {
  const holder = part.closest("compositeblock, line");
  if (!holder || editAreaDom.isEditLine(holder)) return part;
  const [text] = [...editAreaDom.findEditors(part), ...editAreaDom.findEditors(holder)];
  const fillsLine = blockKinds.isSingeLineBlock(editAreaDom.viewOf(holder)?.getModel?.());
  return text ?? (fillsLine ? undefined : part);
}

function placeCaret(editor: MathTypeFuncs, text: HTMLElement): void {
  const { left, right, top } = text.getBoundingClientRect();
  const isRightToLeft = getComputedStyle(text).direction === "rtl";
  const point = { clientX: isRightToLeft ? right - 1 : left + 1, clientY: top + 5 };
  editor.selectFromPos(text, new MouseEvent("mousedown", point), { preventScroll: true });
}
