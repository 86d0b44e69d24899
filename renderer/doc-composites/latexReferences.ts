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
    const count = name.nextElementSibling?.textContent ?? "";
    const [shownName = "", separator = ""] = [name.textContent, count && " "];
    if (textType !== "latex-latex") return shownName + separator + count;
    const reference = count && `~\\ref{${getTheoremLabel(blockId, mathTypeHtml)}}`;
    return escapeLatexSigns(shownName) + reference;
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
