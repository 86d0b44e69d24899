/*
 * Redraws the marks that depend on the page layout: QED symbols, then underlines, then dotted
 * leaders, with one zoom container for all three.
 */
import { DottedLeader } from "../doc-composites/contents/DottedLeader.ts";
import { qedPosition } from "../doc-composites/theorems/qedPosition.ts";
import { underlineSectionLines } from "../doc-composites/underlineSectionLines.ts";
import { FixedDocZoomContainer } from "../editor-view/editor/DocZoomContainer.ts";

/** Places on the pages what the editor has measured for its own width and numbers. */
export function placeMeasuredMarks(mathType: HTMLElement): void {
  const zoom = new FixedDocZoomContainer(mathType);
  const find = (selector: string) => mathType.querySelectorAll<HTMLElement>(selector);
  for (const qed of find("compositeblock.qed-symbol")) qedPosition.calculateTransform(qed, zoom);
  for (const section of find("compositeblock.underline-section-symbol")) {
    // The page copy keeps this container with its data attributes but without its drawn lines.
    // Matching direct children only leaves a nested section's container to that section's own
    // turn.
    const host = section.querySelector<HTMLElement>(":scope > .role-lines-container");
    if (!host) continue;
    // Data attributes are strings, so a missing lineOnText counts as false.
    const { lineColor = "", lineOnText, lineType = "" } = host.dataset;
    const options = { color: lineColor, lineOnText: lineOnText === "true", lineType };
    underlineSectionLines.generate(section, host, options, zoom);
  }
  for (const leader of find(".toc-underline-placeholder-symbol")) {
    DottedLeader.generate(leader, zoom);
  }
}
