import { numberDocument } from "../../model/numbering/documentNumbers.ts";
import { references } from "../../model/numbering/references.ts";
import { getWrittenNumbers } from "../../model/numbering/writtenNumbers.ts";
import { escapeLatexSigns } from "../../model/records/latexSigns.ts";
import type { Block, CompositeBlock } from "../../model/records/types.ts";
import type { ConvertOptions } from "../../symbols/types.ts";

/** References in LaTeX, and the labels that they need. */
export const latexReferences = {
  /** Nothing for a part that nobody refers to or has named. */
  writeLabel(kind: "theorems" | "captions" | "sections", id: string, options: ConvertOptions) {
    const numbers = getWrittenNumbers(options.documents);
    const label = numbers.needsLabel(id) && numbers.getLabel(kind, id);
    return label ? `\\label{${label}}` : "";
  },

  toTheorem(reference: CompositeBlock, options: ConvertOptions): string {
    const shown = findText(reference, options);
    if (!shown || options.textType !== "latex-latex") return shown ?? "(?)";
    const { refTagId } = reference;
    const numbers = getWrittenNumbers(options.documents);
    const { prefix = shown } = numbers.find("theorems", refTagId) ?? {};
    const number = shown.slice(prefix.length + 1);
    if (!number) return escapeLatexSigns(shown);
    const label = numbers.getLabel("theorems", refTagId);
    return `${escapeLatexSigns(prefix)}~${label ? `\\ref{${label}}` : escapeLatexSigns(number)}`;
  },

  /** What LaTeX is to call the figure or table where the document has another name for it. */
  findCaptionName(id: string | undefined, { documents }: ConvertOptions): string | undefined {
    const resolution = getWrittenNumbers(documents).find("captions", id)?.resolution;
    const isNamed = resolution?.type === "auto" && !defaultNames.has(resolution.prefix);
    return isNamed ? escapeLatexSigns(resolution.prefix) : undefined;
  },

  /** LaTeX counts all drawings and pictures as figures. */
  toCaption(reference: CompositeBlock, options: ConvertOptions): string {
    const shown = findText(reference, options);
    if (!shown || options.textType !== "latex-latex") return shown ?? "(?)";
    const { refTagId } = reference;
    const numbers = getWrittenNumbers(options.documents);
    const isTable = numbers.find("captions", refTagId)?.kind === "table";
    const label = numbers.getLabel("captions", refTagId);
    const name = latexReferences.findCaptionName(refTagId, options);
    return label
      ? `${name ?? (isTable ? "Table" : "Figure")}~\\ref{${label}}`
      : escapeLatexSigns(shown);
  },

  /** As the page shows it. LaTeX finds a number that it counts in the same way. */
  toSection(reference: CompositeBlock, options: ConvertOptions): string {
    const shown = findText(reference, options);
    if (!shown || options.textType !== "latex-latex") return shown ?? "(?)";
    const numbers = getWrittenNumbers(options.documents);
    const lineId = references.getTarget(reference);
    const section = numbers.find("sections", lineId);
    const number = section ? references.getSectionNumber(section) : "";
    const isCounted = /^\d+(\.\d+)*$/.test(number);
    const parts = shown.split(number).map(escapeLatexSigns);
    return isCounted && parts.length === 2
      ? parts.join(`\\ref{${numbers.getLabel("sections", lineId)}}`)
      : escapeLatexSigns(shown);
  },

  /** Whether the document has headings, and none of them has a number. */
  hasPlainSections({ documents: [document] = [] }: ConvertOptions): boolean {
    const sections = document ? [...numberDocument(document).sections.values()] : [];
    return (
      sections.length > 0 && sections.every((section) => !references.getSectionNumber(section))
    );
  },
};

const defaultNames: ReadonlySet<string> = new Set(["Figure", "Drawing", "Table"]);

const findText = (reference: Block, { documents }: ConvertOptions): string | undefined =>
  references.getText(reference, getWrittenNumbers(documents).find);
