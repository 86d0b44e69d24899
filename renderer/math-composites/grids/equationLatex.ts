// The numbers of equations in LaTeX. It counts them itself as long as the document counts in the
// same way; otherwise each equation brings the number that the page shows.
import { escapeLatexSigns } from "../../model/records/latexSigns.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { EditorModel, LineModel, TagInfo } from "../../model/records/types.ts";
import type { ConvertOptions, LatexWriter } from "../../symbols/types.ts";

type Tagged = { readonly tagInfo?: TagInfo | undefined } | undefined;

const { shouldShowTagInfo } = tagInfoVisibility;

export const equationLatex = {
  /** Only whole documents have numbers that others refer to. */
  isNumbered: (
    places: readonly Tagged[],
    { newLineUsingBackSlash, textType }: ConvertOptions,
  ): boolean =>
    textType === "latex-latex" && !newLineUsingBackSlash && places.some(shouldShowTagInfo),

  /** Displayed lines, of which at least one has a tag. */
  writeLines(lines: readonly LineModel[], options: ConvertOptions, converter: LatexWriter): string {
    const rows = lines.map((line) => {
      const editor: EditorModel = {
        id: "",
        lines: [tagInfoVisibility.setTagInfo(line, undefined)],
      };
      const math = converter.toLatexFromEditor(editor, { ...options, inMathExpression: true });
      // LaTeX takes no empty line in a formula, and would read these as an argument of the row before.
      return (
        (/^\s*(?:$|[[*])/.test(math) ? `{}${math}` : math) + equationLatex.writeTag([line], options)
      );
    });
    const environment = rows.length > 1 ? "gather" : "equation";
    return `\\begin{${environment}}\n${rows.join(" \\\\\n")}\n\\end{${environment}}`;
  },

  /** Stands at the end of an equation. One row can hold several, but has only one tag in LaTeX. */
  writeTag(places: readonly Tagged[], options: ConvertOptions): string {
    const [first, ...others] = places.filter(shouldShowTagInfo);
    if (!first?.tagInfo) return " \\notag";
    const { tagInfo } = first;
    if (others.length > 0) {
      const texts = [first, ...others].map((place) => getText(place?.tagInfo, options));
      return ` \\tag*{${escapeLatexSigns(texts.join(", "))}}`;
    }
    const text = getText(tagInfo, options).replace(/^\((.*)\)$/s, "$1");
    const isCounted = tagInfo.type === "auto" && countsAsLatex(options);
    const tag = isCounted ? "" : ` \\tag{${escapeLatexSigns(text)}}`;
    const label = isReferenced(tagInfo, options) && getLabel(tagInfo.tagId, options);
    return tag + (label ? ` \\label{${label}}` : "");
  },

  writeReference(tagId: string | undefined, options: ConvertOptions): string {
    const tag = findTag(tagId, options);
    if (!tag) return "(?)";
    const label = options.textType === "latex-latex" && getLabel(tagId, options);
    return label ? `\\eqref{${label}}` : textOf(tag);
  },
};

/** By the record of the conversion, since it asks for every equation. */
const countsInConversion = new WeakMap<object, boolean>();

/** LaTeX counts the equations that bring no tag of their own. */
function countsAsLatex(options: ConvertOptions): boolean {
  const { convertedInfo = options } = options;
  const known = countsInConversion.get(convertedInfo);
  if (known !== undefined) return known;
  const tags = getTags(options);
  const counted = tags.filter((tag) => tag.classList.contains("automatic"));
  const counts = areCounted(counted.map(textOf), options) && !tags.some(sharesRow);
  countsInConversion.set(convertedInfo, counts);
  return counts;
}

/** From 1 on, or anew with each heading of the level that the document counts with. */
function areCounted(texts: readonly string[], { pageSettings }: ConvertOptions): boolean {
  const level = Number(/\d/.exec(pageSettings?.mathTags?.autoNumberingType ?? "")?.[0] ?? 0);
  let [heading, count] = ["", 0];
  return texts.every((text) => {
    const [, own, number] = /^\(((?:[1-9]\d*\.)*)(\d+)\)$/.exec(text) ?? [];
    if (own === undefined || own.split(".").length !== level + 1) return false;
    count = own === heading ? count + 1 : 1;
    heading = own;
    return Number(number) === count;
  });
}

function sharesRow(tag: HTMLElement): boolean {
  const row = tag.closest(".align-row, tr");
  return !!row && row.querySelectorAll("ref-tag.line-tag").length > 1;
}

const getTags = ({ mathTypeHtml }: ConvertOptions): HTMLElement[] =>
  Array.from(mathTypeHtml?.querySelectorAll<HTMLElement>("ref-tag.line-tag") ?? []);

function findTag(tagId: string | undefined, options: ConvertOptions): HTMLElement | undefined {
  return tagId ? getTags(options).find((tag) => tag.dataset.tagId === tagId) : undefined;
}

const textOf = (tag: HTMLElement | undefined): string => tag?.firstElementChild?.textContent ?? "";

function getText(tagInfo: TagInfo | undefined, options: ConvertOptions): string {
  const { resetNumber = 1, tagId, tagName, type } = tagInfo ?? {};
  const stored = type === "reset" ? String(resetNumber) : tagName || "?";
  return textOf(findTag(tagId, options)) || `(${stored})`;
}

function isReferenced({ tagId = "" }: TagInfo, { mathTypeHtml }: ConvertOptions): boolean {
  return !!mathTypeHtml?.querySelector(`tag-ref-name[ref-tag-id="${CSS.escape(tagId)}"]`);
}

/** None where the tag shares its row with others. */
function getLabel(tagId: string | undefined, options: ConvertOptions): string | undefined {
  const tag = findTag(tagId, options);
  return tag && !sharesRow(tag) ? `eq:${getTags(options).indexOf(tag) + 1}` : undefined;
}
