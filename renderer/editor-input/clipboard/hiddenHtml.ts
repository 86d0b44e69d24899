/** Comments of a word processor have a mark in the text, and stand below it. */
const comments =
  "[style*='mso-element:comment-list' i], .MsoCommentReference, .msocomanchor, .msocomoff";

/** Takes out what nobody sees in the text that was copied. */
export function removeHidden(body: HTMLElement): void {
  for (const element of body.querySelectorAll(comments)) element.remove();
  for (const element of body.querySelectorAll<HTMLElement>("[style*='none']")) {
    if (element.style.display === "none" && !isNeeded(element)) element.remove();
  }
}

/** Encyclopedias hide the MathML of the formulas that they show as pictures, tables would lose their
 * shape, and the numbers in a list of contents are hidden on screens only. */
const isNeeded = (element: HTMLElement): boolean =>
  element.closest("math") !== null ||
  element.querySelector("math") !== null ||
  /^(COL|COLGROUP|T[DHR])$/.test(element.tagName) ||
  /mso-hide:\s*screen/i.test(element.getAttribute("style") ?? "");
