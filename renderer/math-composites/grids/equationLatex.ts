// The numbers of equations in LaTeX. It counts them itself as long as the document counts in the
// same way; otherwise each equation brings the number that the page shows.
import { references } from "../../model/numbering/references.ts";
import { getWrittenNumbers } from "../../model/numbering/writtenNumbers.ts";
import { escapeLatexSigns } from "../../model/records/latexSigns.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { CompositeBlock, EditorModel, LineModel, TagInfo } from "../../model/records/types.ts";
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
      const texts = [first, ...others].map((place) => getText(place?.tagInfo ?? {}, options));
      return ` \\tag*{${escapeLatexSigns(texts.join(", "))}}`;
    }
    const text = getText(tagInfo, options).replace(/^\((.*)\)$/s, "$1");
    const isCounted = takesNumber(tagInfo, options) && countsAsLatex(options);
    const step = isCounted ? "\\stepcounter{equation}" : "";
    const isPlain = isCounted && tagInfo.type === "auto" && !tagInfo.group;
    const tag = isPlain ? "" : ` \\tag{${escapeLatexSigns(text)}}${step}`;
    const isNamed = getWrittenNumbers(options.documents).needsLabel(tagInfo.tagId);
    const label = isNamed && getLabel(tagInfo.tagId, options);
    return tag + (label ? ` \\label{${label}}` : "");
  },

  writeReference(reference: CompositeBlock, options: ConvertOptions): string {
    const { find } = getWrittenNumbers(options.documents);
    const text = references.getText(reference, find) ?? "(?)";
    if (options.textType !== "latex-latex") return text;
    const label = !reference.isGroupRef && getLabel(reference.refTagId, options);
    return label ? `\\eqref{${label}}` : escapeLatexSigns(text);
  },
};

/** By the record of the conversion, since it asks for every equation. */
const countsInConversion = new WeakMap<object, boolean>();

/** Of a group, the first one does. */
function takesNumber({ group, tagId, type }: TagInfo, { documents }: ConvertOptions): boolean {
  if (type !== "auto" || !group) return type === "auto" || type === "custom-in";
  return getWrittenNumbers(documents).find("equationGroups", group)?.firstId === tagId;
}

/** LaTeX counts the equations that bring no tag of their own. Others can step its counter. */
function countsAsLatex(options: ConvertOptions): boolean {
  const { convertedInfo = options } = options;
  const known = countsInConversion.get(convertedInfo);
  if (known !== undefined) return known;
  const numbers = getWrittenNumbers(options.documents);
  const equations = numbers.listEquations();
  const counted = equations.filter(({ tagInfo }) => takesNumber(tagInfo, options));
  const counts =
    areCounted(
      counted.map(({ text }) => text),
      options,
    ) && !equations.some(({ tagInfo }) => numbers.sharesRow(tagInfo.tagId));
  countsInConversion.set(convertedInfo, counts);
  return counts;
}

/** From 1 on, or anew with each heading of the level that the document counts with. */
function areCounted(texts: readonly string[], { pageSettings }: ConvertOptions): boolean {
  const level = Number(/\d/.exec(pageSettings?.mathTags?.autoNumberingType ?? "")?.[0] ?? 0);
  let [heading, count] = ["", 0];
  return texts.every((text) => {
    const [, own, number] = /^\(((?:[1-9]\d*\.)*)(\d+)[a-z]?\)$/.exec(text) ?? [];
    if (own === undefined || own.split(".").length !== level + 1) return false;
    count = own === heading ? count + 1 : 1;
    heading = own;
    return Number(number) === count;
  });
}

function getText(tagInfo: TagInfo, { documents }: ConvertOptions): string {
  const { resetNumber = 1, tagId, tagName, type } = tagInfo;
  const { find } = getWrittenNumbers(documents);
  const stored = type === "reset" ? String(resetNumber) : tagName || "?";
  return find("equations", tagInfo) ?? find("equations", tagId) ?? `(${stored})`;
}

/** None where the tag shares its row with others. */
function getLabel(tagId: string | undefined, { documents }: ConvertOptions): string | undefined {
  const numbers = getWrittenNumbers(documents);
  return numbers.sharesRow(tagId) ? undefined : numbers.getLabel("equations", tagId);
}
