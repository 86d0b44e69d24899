import type { MathTemplate } from "../services/MathTemplateProvider.ts";
import { backSlashSign, dollarSign, symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { FrequencyOrderedSymbols } from "./FrequencyOrderedSymbols.ts";
import { handwrittenSymbolRecognizer } from "./handwriting/handwrittenSymbolRecognizer.ts";
import type { HandwritingStrokes } from "./handwriting/types.ts";
import { numberSets } from "./numberSets.ts";
import {
  getActionEntry,
  latexTextEntry,
  mathFontEntries,
  templateManagementEntry,
  templatesToInfo,
  unitEntry,
} from "./suggestionEntries.tsx";

/**
 * The lists of the suggestion box. Those for mathematics are made once, when the first box opens;
 * a choice changes their order for as long as the page lives.
 */
class AutoCompleteSymbolProvider {
  private all: FrequencyOrderedSymbols | undefined;
  private composites: readonly SymbolInfo[] = [];

  initAll(): void {
    if (this.all) return;
    const symbols = listMathSymbols();
    for (const info of symbols) {
      info.numberOfFrequency = favourites.has(info.names[0] as string) ? 1 : 0;
    }
    this.all = new FrequencyOrderedSymbols(symbols);
    this.composites = this.all
      .getdata()
      .filter(({ type }) => type === "composite" || type === "template");
  }

  getForAll(templates: readonly MathTemplate[]): readonly SymbolInfo[] {
    const symbols = this.all?.getdata() ?? [];
    return templates.length > 0 ? [...symbols, ...templatesToInfo(templates)] : symbols;
  }

  getForComposite = (): readonly SymbolInfo[] => this.composites;

  getForTemplates(
    templates: readonly MathTemplate[],
    isManagementDisabled: boolean,
  ): readonly SymbolInfo[] {
    const entries = templatesToInfo(templates);
    return isManagementDisabled ? entries : [...entries, templateManagementEntry];
  }

  /** What a drawing may mean, best first; without one, all that can be drawn. */
  getForDrawing(strokes?: HandwritingStrokes): readonly SymbolInfo[] {
    const names = strokes
      ? handwrittenSymbolRecognizer.recognize(strokes).map(({ latex }) => latex)
      : handwrittenSymbolRecognizer.getAllSupportSymbols();
    return this.getBySymbolNames(names);
  }

  getForTextMode = (): readonly SymbolInfo[] =>
    textModeNames.flatMap(
      (name) => textSigns.get(name) ?? getActionEntry(name) ?? symbolRegistry.getByName(name) ?? [],
    );

  getBySymbolNames = (names: readonly string[]): readonly SymbolInfo[] =>
    names.flatMap((name) => symbolRegistry.getByName(name) ?? []);

  /** The count weighs double against the head start of the most common symbols. */
  countChoice(info: SymbolInfo): void {
    info.numberOfFrequency = (info.numberOfFrequency ?? 0) + 2;
  }

  sort(chosen: SymbolInfo): void {
    this.all?.sort(chosen);
  }
}

export const autoCompleteSymbolProvider = new AutoCompleteSymbolProvider();

const favourites = new Set(["\\frac", "\\power", "\\index", "\\sqrt", "\\inline-diagram"]);

/** They stand in text, or only come with other symbols. */
const notInMathematics = new Set(
  String.raw`\cursor-placement \theorem \plot-cases \page-break \horizontal-line \tolvane \diagram
    \mathbb \math-container \inline-math \mathrel \group \multiline \align \gather \image-container
    \inline-image \table \latex-table \table-of-content \prefix-block \checkbox \not-found-symbol
    \tag-ref`.split(/\s+/),
);

function listMathSymbols(): readonly SymbolInfo[] {
  const symbols = symbolRegistry
    .getAllSymbols()
    .map(numberSets.withShortName)
    .map(withoutLetterName)
    .filter(
      (info) =>
        !isLeftRightDelimiter(info) &&
        !info.isHidden &&
        !info.insertInTextModeOnly &&
        !notInMathematics.has(info.names[0] as string),
    );
  const actions = ["\\tag", "\\from-latex", "\\cas-dialog"].flatMap(
    (name) => getActionEntry(name) ?? [],
  );
  return [...symbols, ...mathFontEntries, unitEntry, ...actions, templateManagementEntry];
}

/** "\mathrm{N}" is the letter of a unit, and not the capital Nu that looks the same. */
function withoutLetterName(info: SymbolInfo): SymbolInfo {
  const names = info.names.filter((name) => !/^\\mathrm\{[a-zA-Z]\}$/.test(name));
  return names.length < info.names.length ? { ...info, names } : info;
}

function isLeftRightDelimiter({ names }: SymbolInfo): boolean {
  return names[0] === "\\rvert" || names[0] === "\\lvert";
}

const textModeNames = [
  ...String.raw`\inline-math \math-container \diagram \inline-diagram \table \latex-table \align
    \gather \image-container \inline-image \multiline \checkbox \page-break \line-break
    \horizontal-line \table-of-content \text-mode-group \exercise \text-mode-group-inline
    \z-schema \z-axiom \z-basic \underline-section \code-section \video-container`.split(/\s+/),
  "Manage Custom Math",
  ...String.raw`\ref \super-script \sub-script \footnote \image-caption-ref \table-caption-ref
    \diagram-caption-ref \section-ref \anchor-tag \anchor-tag-ref \table-of-content-item \theorem-ref
    \from-latex \theorem-options \special-char \tag-select \define-shortcuts \inline-boxed
    \boxed-container \qed \$ \backslash \tolvane \LaTeX \plot \xymatrix \cas-dialog
    \tvi-cas-item \cite \bibliography`
    .trim()
    .split(/\s+/),
];

const textSigns = new Map<string, SymbolInfo>([
  ["\\$", dollarSign],
  ["\\backslash", backSlashSign],
  ["\\LaTeX", latexTextEntry],
  ["Manage Custom Math", templateManagementEntry],
]);
