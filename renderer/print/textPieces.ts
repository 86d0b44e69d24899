import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { TextDirection } from "../model/records/types.ts";
import { type EdgeRect, printDomUtils } from "./printDomUtils.ts";
import type { TextPiece } from "./types.ts";

/**
 * Cuts a text element where the browser wrapped it. The characters of a visual line share their top
 * and bottom, and the lines follow each other in the text, so each end is found by halving: a long
 * paragraph takes a few dozen measurements instead of thousands.
 */
export function cutIntoVisualLines(element: HTMLElement): readonly TextPiece[] {
  const { length } = getTextNode(element).data;
  const pieces: TextPiece[] = [];
  const measure = (from: number, to = from + 1): EdgeRect =>
    printDomUtils.getRectBounding(editAreaDom.rangeFrom2Indexes(element, from, to));
  for (let start = 0; start < length; ) {
    const first = measure(start);
    let end = start;
    let after = length;
    while (after - end > 1) {
      const middle = Math.floor((end + after) / 2);
      if (isSameLinePos(first, measure(middle))) end = middle;
      else after = middle;
    }
    const rect = measure(start, end + 1);
    pieces.push({ type: "text-block", textBlockHtml: element, start, end, rect });
    start = end + 1;
  }
  return pieces;
}

/** A copy of the element with the piece of its text. */
export function clonePiece({ textBlockHtml, start, end }: TextPiece): HTMLElement {
  const copy = printDomUtils.cloneShallow(textBlockHtml);
  const { data } = getTextNode(textBlockHtml);
  copy.textContent = data.slice(start, end + 1).replace(lastSign, (sign) => {
    const next = findDirection(data, end + 1);
    return next && next !== editAreaDom.getTextDirection(textBlockHtml) ? sign + marks[next] : sign;
  });
  return copy;
}

/** Among letters of the other direction a comma stands on their side. In a piece by itself nothing
 * follows it, so a mark tells the browser. */
const marks = { ltr: "\u200e", rtl: "\u200f" };
const lastSign = /[^\p{L}\p{N}\s](?=\s*$)/u;
const rightToLeft = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;

function findDirection(text: string, start: number): TextDirection | undefined {
  const letter = /\p{L}/gu;
  letter.lastIndex = start;
  const found = letter.exec(text);
  return found ? (rightToLeft.test(found[0]) ? "rtl" : "ltr") : undefined;
}

function isSameLinePos(a: EdgeRect, b: EdgeRect): boolean {
  return Math.abs(a.top - b.top) < 1 && Math.abs(a.bottom - b.bottom) < 1;
}

/** Extensions of the browser that change fonts put elements of their own into the text. */
function getTextNode(element: HTMLElement): Text {
  const child = element.firstChild;
  if (child instanceof Text) return child;
  const markup = element.outerHTML;
  if (!child) throw new Error(`RetryError: There is no child for block: ${markup}`);
  throw new Error(
    child.nodeName.toLowerCase().startsWith("font")
      ? `FontExtention: child tag starts with font: ${markup}`
      : `RetryError: Block first child is not text node: ${markup}`,
  );
}
