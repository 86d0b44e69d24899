/*
 * Turns references to theorems, captions and sections into text or LaTeX by looking up their
 * targets in the page's HTML, `mathTypeHtml`. The `label…` methods write a `\label` where a part
 * stands, and `toTheorem` and `toCaption` write the `\ref` to it. Both sides take the label's name
 * from the same helper, which derives it from the part's position in the page, so they agree as
 * long as they are given the same page. A target that can't be found becomes "(?)".
 */
import { escapeLatexSigns } from "../model/latexSigns.ts";
import type { ConvertOptions } from "../symbols/types.ts";

/** References in LaTeX, and the labels that they need. The page knows who refers to what. */
export const latexReferences = {
  /** Nothing for a theorem that nobody refers to. */
  labelTheorem(blockId: string, { mathTypeHtml }: ConvertOptions): string {
    const isReferenced = mathTypeHtml?.querySelector(selectTheoremRef(blockId));
    return isReferenced ? `\\label{${getTheoremLabel(blockId, mathTypeHtml)}}` : "";
  },

  toTheorem(blockId: string | undefined, options: ConvertOptions): string {
    const { mathTypeHtml, textType } = options;
    const name = blockId && mathTypeHtml?.querySelector(selectTheorem(blockId));
    if (!blockId || !name) return "(?)";
    // The number is the text of the element right after the name. Without one `count` is empty,
    // and the `count &&` below then leaves out both the space and the `\ref`, so that the name
    // stands alone.
    const count = name.nextElementSibling?.textContent ?? "";
    const [shownName = "", separator = ""] = [name.textContent, count && " "];
    if (textType !== "latex-latex") return shownName + separator + count;
    const reference = count && `~\\ref{${getTheoremLabel(blockId, mathTypeHtml)}}`;
    // Only the name is escaped. The reference is a command, and its backslash and braces must stay
    // as they are.
    return escapeLatexSigns(shownName) + reference;
  },

  /** Nothing for a caption that nobody refers to. */
  labelCaption(blockId: string, { mathTypeHtml }: ConvertOptions): string {
    const isReferenced = mathTypeHtml?.querySelector(
      `[data-caption-ref-id="${CSS.escape(blockId)}"]`,
    );
    return isReferenced ? `\\label{${getCaptionLabel(blockId, mathTypeHtml)}}` : "";
  },

  /** LaTeX counts all drawings and pictures as figures. */
  toCaption(blockId: string | undefined, shown: string | undefined, options: ConvertOptions) {
    const { mathTypeHtml, textType } = options;
    if (!blockId || !shown || shown === "?") return "(?)";
    if (textType !== "latex-latex") return shown;
    const caption = findCaptions(mathTypeHtml).find(
      ({ dataset }) => dataset.captionBlockId === blockId,
    );
    const isTable = caption?.classList.contains("role-table-caption-container");
    return `\\${isTable ? "table" : "figure"}name~\\ref{${getCaptionLabel(blockId, mathTypeHtml)}}`;
  },

  /** As the page shows it. */
  toSection(lineId: string | undefined, { mathTypeHtml, textType }: ConvertOptions): string {
    const shown =
      lineId &&
      mathTypeHtml?.querySelector(`[data-section-line-id="${CSS.escape(lineId)}"]`)?.textContent;
    if (!shown || shown === "?") return "(?)";
    return textType === "latex-latex" ? escapeLatexSigns(shown) : shown;
  },
};

const selectTheorem = (blockId: string): string =>
  `theorem-name[data-theorem-id="${CSS.escape(blockId)}"]`;
const selectTheoremRef = (blockId: string): string =>
  `[data-theorem-ref-id="${CSS.escape(blockId)}"]`;

function getTheoremLabel(blockId: string, root: HTMLElement | undefined): string {
  const names = Array.from(root?.querySelectorAll<HTMLElement>("theorem-name") ?? []);
  return `thm:${names.findIndex((name) => name.dataset.theoremId === blockId) + 1}`;
}

const findCaptions = (root: HTMLElement | undefined): readonly HTMLElement[] =>
  Array.from(root?.querySelectorAll<HTMLElement>(".role-caption-container") ?? []);

function getCaptionLabel(blockId: string, root: HTMLElement | undefined): string {
  // Tables and figures share one sequence: a table's caption that comes second in the page gets
  // `cap:2`, even if it is the first table.
  const index = findCaptions(root).findIndex(({ dataset }) => dataset.captionBlockId === blockId);
  return `cap:${index + 1}`;
}
