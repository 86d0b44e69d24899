// Which font families a document uses.
import { blockKinds } from "../../model/blockKinds.ts";
import { idGenerator } from "../../model/idGenerator.ts";
import { mathFontTables } from "../../model/mathFontTables.ts";
import { pageSettingsDefaults } from "../../model/pageSettingsDefaults.ts";
import { type TextModeVisits, textModeVisitor } from "../../model/textModeVisitor.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  PageSettings,
  TextFontKey,
} from "../../model/types.ts";
import { fontsInfo } from "./fontsInfo.ts";

export interface FontsAnalysis {
  /** In the order found. */
  readonly foundFontFamilies: ReadonlySet<string>;
  readonly textModeDefaultFont: string;
  readonly mathModeFont: string;
}

/** Keys that aren't the name of their family. */
const fontKeyMap: ReadonlyMap<string, string> = new Map([
  ["cmun-serif", "Computer Modern Serif"],
  ["cmun-sans", "Computer Modern Sans"],
  ["cmun-typewriter", "Computer Modern Typewriter"],
  ["thickercm-serif", "Thicker Computer Modern Serif"],
]);

export const fontsAnalyzer = {
  analyze(root: EditorModel, pageSettings: PageSettings | undefined): FontsAnalysis {
    const { analysis, visits } = fontsAnalyzer.createVisitor(pageSettings);
    textModeVisitor.visitTextModeFromRootEditor(root, visits);
    return analysis;
  },

  /** For a walk that does other work as well; the analysis is complete after it. */
  createVisitor(pageSettings: PageSettings | undefined): {
    readonly analysis: FontsAnalysis;
    readonly visits: TextModeVisits;
  } {
    const settings = pageSettingsDefaults.getOrDefault(pageSettings);
    const textModeDefaultFont = familyOf(settings.fontName) || "helvet";
    const mathModeFont = familyOf(settings.mathFontName) || "Asana";
    const foundFontFamilies = new Set([textModeDefaultFont, mathModeFont, "Asana"]);
    const visits: TextModeVisits = {
      visitBlock(block) {
        visitHiddenText(block, visits);
        if (blockKinds.isCodeSection(block)) foundFontFamilies.add("Cousine");
        const fontName = block.style?.fontName;
        if (fontName !== undefined) {
          foundFontFamilies.add(familyOf(fontName) || textModeDefaultFont);
        }
      },
    };
    return { analysis: { foundFontFamilies, textModeDefaultFont, mathModeFont }, visits };
  },

  /** Neither shipped nor a system font that every machine has. */
  findUnknownFontFamilies: (families: readonly string[]): readonly string[] =>
    families.filter((family) => fontsInfo.parseFontInfo(family).fontMode === "not-found"),
};

function familyOf(key: TextFontKey): string {
  const name = key && mathFontTables.getFontNameOrLocalName(key);
  return fontKeyMap.get(name) ?? name;
}

interface TextHolder extends CompositeBlock {
  readonly shapes?: readonly FigureShape[] | undefined;
  readonly tableOfContent?: { readonly lines?: readonly LineModel[] | undefined } | undefined;
}

interface FigureShape {
  readonly id: string;
  readonly type?: string | undefined;
  readonly entities?: readonly FigureShape[] | undefined;
  readonly data?:
    | { readonly labelModels?: Readonly<Record<string, EditorModel>> | undefined }
    | undefined;
}

/** Text that a block keeps beside its elements, where the walk doesn't come. */
function visitHiddenText(block: Block, visits: TextModeVisits): void {
  if (block.type !== "composite") return;
  const holder: TextHolder = block;
  if (holder.text === "\\diagram") visitShapes(holder.shapes, visits);
  const lines =
    holder.text === "\\table-of-content"
      ? holder.tableOfContent?.lines
      : holder.text === "\\footnote" && holder.fnLines;
  for (const line of lines || []) textModeVisitor.visitTextModeLine(line, visits);
}

function visitShapes(shapes: readonly FigureShape[] | undefined, visits: TextModeVisits): void {
  for (const { id, type, entities, data } of shapes ?? []) {
    if (idGenerator.isDiagramGroupId(id)) visitShapes(entities, visits);
    if (type !== "scientific-figure") continue;
    for (const label of Object.values(data?.labelModels ?? {})) {
      textModeVisitor.visitTextModeFromEditor(label, visits);
    }
  }
}
