// Entries of the suggestion box that are no symbols: commands, math alphabets, the user's templates.
import { mathAlphabets } from "../model/fonts/mathAlphabets.ts";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import { theoremRules } from "../model/records/theoremRules.ts";
import type { TheoremInfo } from "../model/records/types.ts";
import type { MathTemplate } from "../services/MathTemplateProvider.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { createLatexEntry } from "./latexEntries.ts";

/**
 * The order of an entry's names matters: the first one is its key for getActionEntry.
 */
const actions: readonly SymbolInfo[] = [
  { type: "action", names: ["\\latex-table"], symbol: "Latex Table" },
  { type: "action", names: ["\\from-latex"], symbol: "from Latex" },
  { type: "settings", names: ["\\theorem-options"], symbol: "Theorem Options" },
  { type: "action", names: ["\\special-char"], symbol: "Insert Special Characters" },
  {
    type: "action",
    names: ["\\tag-select", "\\math-tag-ref"],
    symbol: "Math Tag Ref",
    description: "Insert Math Tag Reference",
  },
  {
    type: "action",
    names: ["\\ref"],
    symbol: "Reference",
    description: "Refer to an equation, a theorem, a heading or a caption",
  },
  { type: "action", names: ["\\tag"], symbol: "(1)", description: "Number this equation" },
  {
    type: "action",
    names: ["\\define-shortcuts"],
    symbol: "Define Input Shortcuts",
    description:
      "Define your own shortcuts/hotkeys to quickly insert symbols/characters in Text/Math Mode",
  },
  {
    type: "action",
    names: ["\\plot"],
    symbol: "Function/Data Plot",
    description: "Insert Function/Data Plot",
    noFocusOnCloseAutoComplete: true,
  },
  {
    type: "action",
    names: ["\\xymatrix"],
    symbol: "XyMatrix (Comm.)",
    description: "Insert XyMatrix Commutative Diagram",
    noFocusOnCloseAutoComplete: true,
  },
  {
    type: "action",
    names: ["\\cas-dialog"],
    symbol: "CAS Dialog",
    description:
      "Open Computer Algebra System tools to simplify, solve, transform, or analyze the current math selection or line",
    noFocusOnCloseAutoComplete: true,
  },
];

/**
 * Keyed by the first name, backslash included: "\tag-select" is found, but its second name
 * "\math-tag-ref" is not.
 */
const actionsByName = new Map(actions.map((entry) => [entry.names[0], entry]));
export const getActionEntry = (name: string): SymbolInfo | undefined => actionsByName.get(name);

/**
 * Stands apart from the actions above, so getActionEntry does not find it.
 */
export const templateManagementEntry: SymbolInfo = {
  type: "settings",
  names: ["Manage Custom Math"],
  symbol: "",
  description: "Add, change or remove your own pieces of mathematics",
};

export const latexTextEntry: SymbolInfo = {
  names: ["\\LaTeX"],
  symbol: "LaTeX",
  forceCreateModel: true,
};

const createFontEntry = (name: string, mathType = name): SymbolInfo => ({
  type: "action",
  names: [name],
  filterTag: name.slice(1),
  numberOfFrequency: 0,
  // A function, so the font family is looked up when the sample is drawn and not when this module
  // loads.
  renderSymbol: () => (
    <span
      style={{
        fontFamily: mathFontTables.mathFontFamilyFromKey(mathType, "Asana"),
        fontWeight: mathType === "\\boldsymbol" ? "bold" : undefined,
      }}
    >
      (ABCabc...)
    </span>
  ),
});

/** Choosing one sets what is selected, or typed next, in that alphabet. */
export const mathFontEntries: readonly SymbolInfo[] = ["\\mathnormal", ...mathAlphabets].map(
  (name) => createFontEntry(name),
);

/** Upright as well, but a unit ends with its term. Found by its whole name: "\uni" is the union. */
export const unitEntry: SymbolInfo = {
  ...createFontEntry("\\unit", "\\mathrm"),
  isHidden: true,
};

/**
 * Each template is listed under its name with a star. A name made of letters alone, in any script,
 * also becomes a command: "energy" gives "* energy" and "\energy", while "my sum" or "E2" gives
 * the starred name alone, because a space or a digit fails the pattern. The search text is the
 * bare name, without the star.
 */
export const templatesToInfo = (templates: readonly MathTemplate[]): readonly SymbolInfo[] =>
  templates.map(({ name, lines, description }) => ({
    type: "template",
    names: [`* ${name}`, ...(/^\p{L}+$/u.test(name) ? [`\\${name}`] : [])],
    displayName: `* ${name}`,
    description,
    searchText: name,
    insertedLines: lines,
    templateDynamic: true,
  }));

/** Lines that LaTeX has commands for. Here they are in the bar above the text, too. */
export const createLineEntries = (): readonly SymbolInfo[] =>
  [
    ["section", "Heading"],
    ["item", "Item"],
    ["itemize", "List"],
    ["enumerate", "Numbered list"],
    ["proof", "Proof"],
  ].flatMap(([name = "", symbol = ""]) => {
    // The LaTeX entry supplies the names and whatever else it holds; the spread comes first so
    // that the plain word replaces its symbol, description and search text. For "section" the box
    // thus shows "Heading".
    const entry = createLatexEntry(name, "text");
    // flatMap drops a command without an entry, as the empty list adds nothing to the result.
    return entry ? [{ ...entry, symbol, description: symbol, searchText: symbol }] : [];
  });

/** One entry for each kind of theorem that the document defines. */
export function createTheoremEntries(info: TheoremInfo | undefined): readonly SymbolInfo[] {
  // The entries below all insert under the name "\theorem", so without that symbol in the registry
  // there is nothing to offer.
  if (!symbolRegistry.getByName("\\theorem")) return [];
  // The third argument of the callback is the whole list, which getTitle takes along with the
  // single theorem.
  return theoremRules.getTheorems(info).map((theorem, _, theorems) => {
    const title = theoremRules.getTitle(theorem, theorems);
    // The entries share one name, so code that filters by names[0] keeps or drops them together.
    // What tells them apart is the theorem field, the title and the search text: a kind named
    // "lemma" is searched as "theorem lemma".
    return {
      type: "composite",
      names: ["\\theorem"],
      symbol: title,
      description: title,
      searchText: `theorem ${theorem.name}`,
      theorem,
    };
  });
}
