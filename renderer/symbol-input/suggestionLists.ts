// Which entries the suggestion box offers at a place, by the tab that is shown.
import { placeRules } from "../model/records/placeRules.ts";
import type { TheoremInfo } from "../model/records/types.ts";
import type { MathTemplate } from "../services/MathTemplateProvider.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { autoCompleteSymbolProvider as provider } from "./autoCompleteSymbolProvider.ts";
import { functionDescriptions } from "./functionDescriptions.ts";
import { createLineEntries, createTheoremEntries } from "./suggestionEntries.tsx";
import type { CursorInsertionState } from "./types.ts";
import { zNotation } from "./zNotation.ts";

/** "plot-func" and "textMode" are whole boxes of their own, without tabs. */
export type SuggestionTab =
  | "plot-func"
  | "textMode"
  | "z-spec"
  | "z-spec-fancy"
  | "all"
  | "composite"
  | "categories"
  | "templates"
  | "drawing";

/** Tabs that choose among lists of their own. */
type TabOfLists = "categories" | "z-spec-fancy" | "drawing";

/**
 * When this is false, TypeScript narrows the tab to those that getSuggestions accepts. The
 * compiler does not check the comparison against TabOfLists, so a tab added to that type has to be
 * added here too.
 */
export const hasOwnLists = (tab: SuggestionTab): tab is TabOfLists =>
  tab === "categories" || tab === "z-spec-fancy" || tab === "drawing";

export interface SuggestionContext {
  readonly cursorInsertionState: CursorInsertionState;
  /**
   * When given, even as an empty list, these names replace the text suggestions instead of adding
   * to them.
   */
  readonly rootSymbolSupports?: readonly string[] | undefined;
  readonly textModeAdditionalSymbolSupports?: readonly string[] | undefined;
  readonly mathModeAdditionalSymbolSupports?: readonly string[] | undefined;
  readonly mathTemplates: readonly MathTemplate[];
  readonly disableMathTemplateManagement: boolean;
  readonly theoremInfo: TheoremInfo | undefined;
  /**
   * Read for text suggestions, where it takes out "\exercise".
   */
  readonly isInsideComposite: boolean;
}

/**
 * Picks the source of entries for one tab. There is no default case, so a new tab without lists of
 * its own needs a case here, or the function would return undefined for it.
 */
export function getSuggestions(
  tab: Exclude<SuggestionTab, TabOfLists>,
  context: SuggestionContext,
): readonly SymbolInfo[] {
  // The additional math names go in front of the "all" and "composite" lists; the other tabs do
  // not use them. The empty default lets withNames hand back the provider's own array when there
  // is nothing to add.
  const { mathModeAdditionalSymbolSupports: mathNames = [], mathTemplates } = context;
  switch (tab) {
    case "plot-func":
      return functionDescriptions.getSourceForPlotFunction();
    case "textMode":
      return getTextSuggestions(context);
    case "z-spec":
      // The Z entries come first, followed by the same list that the "composite" tab starts from.
      return [...zNotation.get(), ...provider.getForComposite()];
    case "all":
      return withNames(mathNames, provider.getForAll(mathTemplates));
    case "composite":
      return withNames(mathNames, provider.getForComposite());
    case "templates":
      return provider.getForTemplates(mathTemplates, context.disableMathTemplateManagement);
  }
}

/** The same list without names, which keeps its search index. */
const withNames = (names: readonly string[], infos: readonly SymbolInfo[]) =>
  names.length > 0 ? [...provider.getBySymbolNames(names), ...infos] : infos;

/**
 * Builds the text mode list in steps whose order matters: a fixed list of names ends the work at
 * once, then the usual entries are filtered by place, and the additional names are put in front of
 * what is left.
 */
function getTextSuggestions(context: SuggestionContext): readonly SymbolInfo[] {
  const { cursorInsertionState, rootSymbolSupports, textModeAdditionalSymbolSupports } = context;
  // Returns before the later steps, so these names get no theorem or line entries and pass neither
  // the place rule nor the exercise filter.
  if (rootSymbolSupports) return provider.getBySymbolNames(rootSymbolSupports);
  // The place rule looks at the first name of each entry, so every entry here needs one. The
  // additional names join after this filter: they are offered whatever the place kind, though the
  // exercise filter still applies to them.
  const infos = [
    ...provider.getForTextMode(),
    ...createTheoremEntries(context.theoremInfo),
    ...createLineEntries(),
  ].filter(({ names }) => placeRules.isOffered(names[0] as string, cursorInsertionState.placeKind));
  // Exercises are numbered along the lines of the document itself.
  return withNames(textModeAdditionalSymbolSupports ?? [], infos).filter(
    ({ names }) => !context.isInsideComposite || names[0] !== "\\exercise",
  );
}
