/*
 * Reads the captions of the given kinds from the drawn page, in page order, and turns each into an
 * item with its block id, its shown prefix and a short piece of its text. Nothing is numbered
 * here, so the prefixes are only as fresh as the page.
 */
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CaptionKind } from "../../model/records/captionRecords.ts";
import type { ReferenceItem } from "../references/ReferenceSelectDialog.tsx";

const longestText = 50;

/** The captions of some kinds as the page shows them, for the user to choose from. */
export const captionRefListBuilder = {
  select: (root: HTMLElement, kinds: readonly CaptionKind[]): ReferenceItem[] =>
    Array.from(
      root.querySelectorAll<HTMLElement>(
        kinds.map((kind) => `.role-${kind}-caption-container`).join(),
      ),
      (container) => ({
        id: container.dataset.captionBlockId ?? "",
        prefix: container.querySelector(`:scope > span > span`)?.textContent ?? "",
        text: getText(container.querySelector<HTMLElement>(":scope > span > editarea")),
      }),
    ),
};

function getText(area: HTMLElement | null): string {
  // Only the first line is used; a caption with no edit area or no lines gives an empty text.
  const [line] = area ? editAreaDom.findEditLines(area) : [];
  const text = line?.textContent ?? "";
  // The dots count towards the limit: 50 characters stay whole, while 51 become the first 47 and
  // "...".
  return text.length > longestText ? `${text.slice(0, longestText - 3)}...` : text;
}
