import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { escapeLatexSigns } from "../../model/records/latexSigns.ts";
import type { ConvertOptions } from "../../symbols/types.ts";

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
    return `${isTable ? "Table" : "Figure"}~\\ref{${getCaptionLabel(blockId, mathTypeHtml)}}`;
  },

  /** Nothing for a heading that nobody refers to. */
  labelSection(lineId: string, { mathTypeHtml }: ConvertOptions): string {
    const label = mathTypeHtml?.querySelector(selectSectionRef(lineId))
      ? getSectionLabel(lineId, mathTypeHtml)
      : "";
    return label && `\\label{${label}}`;
  },

  /** As the page shows it. LaTeX finds a number that it counts in the same way. */
  toSection(lineId: string | undefined, blockId: string, options: ConvertOptions): string {
    const { mathTypeHtml, textType } = options;
    if (!lineId) return "(?)";
    // Each reference may say something else of its section
    const references = Array.from(mathTypeHtml?.querySelectorAll(selectSectionRef(lineId)) ?? []);
    const own = references.find(
      (reference) =>
        editAreaDom.viewOf(reference.closest("compositeblock"))?.getModel?.().id === blockId,
    );
    const shown = (own ?? references[0])?.textContent;
    if (!shown || shown === "?") return "(?)";
    if (textType !== "latex-latex") return shown;
    const number = getSectionNumber(findSection(lineId, mathTypeHtml));
    const label = /^\d+(\.\d+)*$/.test(number) ? getSectionLabel(lineId, mathTypeHtml) : "";
    const parts = shown.split(number).map(escapeLatexSigns);
    return label && parts.length === 2 ? parts.join(`\\ref{${label}}`) : escapeLatexSigns(shown);
  },

  /** Whether the page has headings, and none of them has a number. */
  hasPlainSections({ mathTypeHtml }: ConvertOptions): boolean {
    const sections = findSections(mathTypeHtml);
    return sections.length > 0 && sections.every((section) => !getSectionNumber(section));
  },
};

/** LaTeX that the document keeps may have the labels of an earlier export. */
function makeLabel(kind: string, index: number, root: HTMLElement | undefined): string {
  const text = root?.textContent ?? "";
  let prefix = kind;
  for (let copy = 2; text.includes(`\\label{${prefix}:`); copy += 1) prefix = `${kind}${copy}`;
  return `${prefix}:${index + 1}`;
}

const selectTheorem = (blockId: string): string =>
  `theorem-name[data-theorem-id="${CSS.escape(blockId)}"]`;
const selectTheoremRef = (blockId: string): string =>
  `[data-theorem-ref-id="${CSS.escape(blockId)}"]`;

function getTheoremLabel(blockId: string, root: HTMLElement | undefined): string {
  const names = Array.from(root?.querySelectorAll<HTMLElement>("theorem-name") ?? []);
  const index = names.findIndex((name) => name.dataset.theoremId === blockId);
  return makeLabel("thm", index, root);
}

const findCaptions = (root: HTMLElement | undefined): readonly HTMLElement[] =>
  Array.from(root?.querySelectorAll<HTMLElement>(".role-caption-container") ?? []);

function getCaptionLabel(blockId: string, root: HTMLElement | undefined): string {
  const index = findCaptions(root).findIndex(({ dataset }) => dataset.captionBlockId === blockId);
  return makeLabel("cap", index, root);
}

const selectSectionRef = (lineId: string): string =>
  `[data-section-line-id="${CSS.escape(lineId)}"]`;

const findSections = (root: HTMLElement | undefined): readonly HTMLElement[] =>
  Array.from(root?.querySelectorAll<HTMLElement>("line.section[data-line-id]") ?? []);

const findSection = (lineId: string, root: HTMLElement | undefined): HTMLElement | undefined =>
  findSections(root).find(({ dataset }) => dataset.lineId === lineId);

/** The dot behind it belongs to the heading. */
const getSectionNumber = (section: HTMLElement | undefined): string =>
  (section?.querySelector(":scope > prefix")?.textContent?.trim() ?? "").replace(/\.$/, "");

function getSectionLabel(lineId: string, root: HTMLElement | undefined): string {
  const index = findSections(root).findIndex(({ dataset }) => dataset.lineId === lineId);
  return index < 0 ? "" : makeLabel("sec", index, root);
}
