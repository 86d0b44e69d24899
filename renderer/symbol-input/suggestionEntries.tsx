// Entries of the suggestion box that are no symbols: commands, math alphabets, the user's templates.
import { LatexParser } from "../conversion/reading/LatexParser.ts";
import { mathAlphabets } from "../model/fonts/mathAlphabets.ts";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import {
  blockContents,
  type ContentPlace,
  type HeldEditor,
} from "../model/records/blockContents.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { type PlaceKind, placeRules } from "../model/records/placeRules.ts";
import { theoremRules } from "../model/records/theoremRules.ts";
import type { Block, LineModel, TheoremInfo } from "../model/records/types.ts";
import type { MathTemplate } from "../services/MathTemplateProvider.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { numberSets } from "./numberSets.ts";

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

const actionsByName = new Map(actions.map((entry) => [entry.names[0], entry]));
export const getActionEntry = (name: string): SymbolInfo | undefined => actionsByName.get(name);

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

/** Choosing one sets what is selected, or typed next, in that alphabet. */
export const mathFontEntries: readonly SymbolInfo[] = ["\\mathnormal", ...mathAlphabets].map(
  (name) => ({
    type: "action",
    names: [name],
    filterTag: name.slice(1),
    numberOfFrequency: 0,
    renderSymbol: () => (
      <span
        style={{
          fontFamily: mathFontTables.mathFontFamilyFromKey(name, "Asana"),
          fontWeight: name === "\\boldsymbol" ? "bold" : undefined,
        }}
      >
        (ABCabc...)
      </span>
    ),
  }),
);

export const templatesToInfo = (templates: readonly MathTemplate[]): readonly SymbolInfo[] =>
  templates.map(({ name, lines, description }) => ({
    type: "template",
    names: [`* ${name}`],
    description,
    searchText: name,
    insertedLines: lines,
    templateDynamic: true,
  }));

/** No symbols, and of use only behind an operator: found by their whole name. */
const limitEntries: Readonly<Record<string, SymbolInfo>> = {
  "\\limits": {
    type: "action",
    names: ["\\limits"],
    description: "Limits over and under the operator",
  },
  "\\nolimits": {
    type: "action",
    names: ["\\nolimits"],
    description: "Limits beside the operator",
  },
};

const latexParser = new LatexParser();

/** What was typed behind the backslash as LaTeX that is more than a name, such as \sqrt[3]{x}. No
 * entry for what isn't understood as a whole, or for a block that can't stand there. */
export function createLatexEntry(typed: string, place: PlaceKind): SymbolInfo | undefined {
  const written = typed.startsWith("\\") ? typed : `\\${typed}`;
  const latex = place === "raw-latex" ? written : numberSets.expand(written);
  const entry = {
    type: "template",
    names: [written],
    description: "Insert as LaTeX",
    templateDynamic: true,
  } as const;
  if (place === "raw-latex") {
    return { ...entry, insertedLines: [modelFactory.createPureTextLine(latex)] };
  }
  const isMath = place === "math";
  if (isMath && Object.hasOwn(limitEntries, latex)) return limitEntries[latex];
  const begun = isMath ? latex : endLine(latex);
  // Two words are a search.
  if (!isMath && begun === latex && /^\\\p{L}+(?:\s+\p{L}{3,})+$/u.test(latex)) return undefined;
  // In a text only formulas have indices and powers, so all of it is one.
  const source = !isMath && /[_^]/.test(latex) ? `$${latex}$` : isMath ? begun : keepBlanks(begun);
  const { kept, lines } = latexParser.parseWithReport(
    source,
    isMath ? "MathExpression" : "Expression",
  );
  const blocks = lines.flatMap((line) => line.blocks);
  const isOut = !isMath && blocks[0]?.text === latex && !placeRules.mayStand(latex, place);
  if (kept.length > 0 || blocks.length === 0 || isOut) return undefined;
  return { ...entry, insertedLines: begun === latex ? markFirstGap(lines) : markGap(lines) };
}

/** Among words the blank behind a sign is meant: "x \le y". */
const keepBlanks = (latex: string): string =>
  latex.replace(/(\\\p{L}+)(?= )/gu, (name) => {
    const info = symbolRegistry.getByName(name);
    return info && !info.type ? `${name}{}` : name;
  });

/** Stands where the caret goes. */
const gap = "□";

const listItem: Readonly<Record<string, string>> = { itemize: "\\item ", enumerate: "\\item " };

/** The rest of LaTeX for lines of text, of which people type the beginning: a heading with its title
 * or without, an environment. */
function endLine(latex: string): string {
  const [, heading, braced, title = braced] =
    /^(\\(?:(?:sub){0,2}section\*?|title(?=\s*\{)))(?:\s*\{([^{}]+)\}|\s+([^{\s].*))?\s*$/.exec(
      latex,
    ) ?? [];
  if (heading) return title ? `${heading}{${title}}\n\n${gap}` : `${heading}{${gap}}`;
  const [, begun, named] =
    /^\\(?:begin\{([a-z]+\*?)\}|(proof|itemize|enumerate))\s*$/.exec(latex) ?? [];
  const name = begun ?? named;
  return name ? `\\begin{${name}}${listItem[name] ?? ""}${gap}\\end{${name}}` : latex;
}

/** Lines that LaTeX has commands for. Here they are in the bar above the text, too. */
export const createLineEntries = (): readonly SymbolInfo[] =>
  [
    ["section", "Heading"],
    ["itemize", "List"],
    ["enumerate", "Numbered list"],
    ["proof", "Proof"],
  ].flatMap(([name = "", symbol = ""]) => {
    const entry = createLatexEntry(name, "text");
    return entry ? [{ ...entry, symbol, description: symbol, searchText: symbol }] : [];
  });

function markGap(lines: readonly LineModel[]): readonly LineModel[] {
  const markIn = (block: Block, next: Block | undefined): readonly Block[] => {
    if (block.text === gap) return [modelFactory.createComposite("\\cursor-placement")];
    // What is typed behind "Proof. " isn't set like that word.
    if (next?.text === gap && block.style && block.text.endsWith(" ")) {
      return [{ ...block, text: block.text.trimEnd() }, modelFactory.createTextBlock(" ")];
    }
    return [blockContents.map(block, (editor) => ({ ...editor, lines: markGap(editor.lines) }))];
  };
  return lines.map((line) => ({
    ...line,
    blocks: line.blocks.flatMap((block, index) => markIn(block, line.blocks[index + 1])),
  }));
}

/** The caret goes to the first part that is still empty. A grid with some content is meant to have
 * empty cells, and an operator may lack a limit. */
function markFirstGap(lines: readonly LineModel[]): readonly LineModel[] {
  let isMarked = false;
  const mark = <E extends HeldEditor>(editor: E, { key }: ContentPlace): E => {
    const isEmpty = editor.lines.every(({ blocks }) => blocks.length === 0);
    if (isMarked || (isEmpty && (key === "from" || key === "to"))) return editor;
    isMarked = isEmpty;
    const marker = modelFactory.createComposite("\\cursor-placement");
    return isMarked
      ? { ...editor, lines: [modelFactory.createLineFromBlock(marker)] }
      : { ...editor, lines: markIn(editor.lines) };
  };
  const markIn = (inner: readonly LineModel[]) =>
    inner.map((line) => ({
      ...line,
      blocks: line.blocks.map((block) =>
        isFilledGrid(block) ? block : blockContents.map(block, mark),
      ),
    }));
  return markIn(lines);
}

/** Empty aligned equations come with their "=". */
const isFilledGrid = (block: Block): boolean =>
  blockKinds.isTabularCompositeBlock(block) &&
  Object.values(block.elements).some((cell) =>
    cell?.lines.some(({ blocks }) => blocks.some(({ text }) => text !== "=")),
  );

/** One entry for each kind of theorem that the document defines. */
export function createTheoremEntries(info: TheoremInfo | undefined): readonly SymbolInfo[] {
  if (!symbolRegistry.getByName("\\theorem")) return [];
  return theoremRules.getTheorems(info).map((theorem) => ({
    type: "composite",
    names: ["\\theorem"],
    symbol: theorem.name,
    description: theorem.name,
    searchText: `theorem ${theorem.name}`,
    theorem,
  }));
}
