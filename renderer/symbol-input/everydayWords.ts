/*
 * Leads from ordinary words to the entry they mean, and tells whether typed text is such words.
 * The table is written from entry to words, and on loading it is turned round once into a lookup
 * from word to entry name. Typed text is put in lower case, with blanks for hyphens, before it is
 * compared with that lookup. Finding a command also needs the symbol registry, which must have its
 * entries by then. The two tests get by with the lookup alone: one accepts a beginning, the other
 * wants the words whole.
 */
import { symbolRegistry } from "../symbols/symbolRegistry.ts";

/**
 * What people call it where neither the command nor its description says so, or where the word
 * means this entry before all others that have it. The name of a sign means that sign, in a text, too.
 */
export const everydayWords: Readonly<Record<string, readonly string[]>> = {
  "\\math-container": ["math", "equation", "formula", "division", "long division"],
  "\\image-container": ["picture", "photo", "figure"],
  "\\diagram": [
    "sketch",
    "shape",
    "figure",
    "clock",
    "number line",
    "drawing",
    "draw",
    "geometry",
    "circle",
    "rectangle",
    "flowchart",
    "mind map",
  ],
  "\\inline-diagram": ["diagram"],
  "\\plot": [
    "chart",
    "bar chart",
    "graph",
    "curve",
    "scatter plot",
    "histogram",
    "coordinate system",
    "function",
  ],
  "\\code-section": ["program", "algorithm", "pseudocode", "listing", "verbatim"],
  "\\exercise": ["problem", "task", "marks", "points", "quiz"],
  "\\boxed-container": [
    "frame",
    "border",
    "warning",
    "callout",
    "text box",
    "important",
    "highlight",
  ],
  "\\text-mode-group": ["group", "fold"],
  "\\text-mode-group-inline": ["group"],
  "\\math-mode-group": ["group"],
  "\\super-script": ["sup", "power", "exponent", "squared", "cubed"],
  "\\sub-script": ["sub"],
  "\\checkbox": ["check", "tick", "todo", "checklist", "to do"],
  "\\section": ["chapter", "title"],
  "\\itemize": ["bullet list", "bullets"],
  "\\enumerate": ["numbering"],
  "\\table": ["grid", "columns"],
  "\\video-container": ["film", "movie"],
  "\\page-break": ["new page", "newpage"],
  "\\line-break": ["new line"],
  "\\underline-section": ["gap", "signature"],
  "\\page-number": ["page"],
  "\\ref": ["reference", "number", "cross reference", "cross-reference"],
  "\\tag-select": ["eqref", "tag-ref"],
  "\\cite": ["citation", "source"],
  "\\bibliography": ["references", "sources", "literature"],
  "\\special-char": [
    "symbol",
    "sign",
    "character",
    "emoji",
    "smiley",
    "arrow",
    "special character",
    "section sign",
  ],

  "\\horizontal-line": ["rule", "separator", "divider"],

  "\\power": ["exponent", "squared", "cubed"],
  "\\sqrt": ["root", "square root", "nth root"],
  "<": ["less than"],
  ">": ["greater than"],
  "\\vec": ["vector"],
  "\\bar": ["mean", "average", "conjugate"],
  "\\Vert": ["norm"],
  "\\det": ["determinant"],
  "\\lim": ["limit"],
  "\\sin": ["sine"],
  "\\cos": ["cosine"],
  "\\tan": ["tangent"],
  "\\cot": ["cotangent"],
  "\\arcsin": ["arcsine", "inverse sine"],
  "\\arccos": ["arccosine", "inverse cosine"],
  "\\arctan": ["arctangent", "inverse tangent"],
  "\\log": ["logarithm"],
  "\\ln": ["logarithm", "natural logarithm"],
  "\\frac": ["fraction", "mixed number"],
  "^{\\prime}": ["derivative", "derive", "differentiate"],
  "\\neq": ["unequal"],
  "\\approx": ["about", "roughly"],
  "\\overline": ["recurring", "repeating decimal"],
  "\\cancel": ["cross out", "strikethrough"],
  "\\parenthesis-pair": ["parentheses", "brackets"],
  "\\bracket-pair": ["square brackets", "brackets"],
  "\\brace-pair": ["braces", "curly brackets"],
  "\\vert-pair": ["absolute value", "modulus"],
  "\\binom": ["binomial", "choose"],
  "\\cases": ["piecewise", "system", "system of equations"],
  "\\times": ["cross", "multiply"],
  "\\div": ["divide", "divided by"],
  "\\pm": ["plus minus", "plus or minus"],
  "\\leq": ["less or equal", "at most"],
  "\\geq": ["greater or equal", "at least"],
  "=": ["equals"],
  "\\sim": ["similar"],
  "\\prod": ["product"],
  "\\neg": ["not"],
  "\\wedge": ["and", "conjunction"],
  "\\vee": ["or", "disjunction"],
  "\\veebar": ["xor"],
  "\\supset": ["horseshoe"],
  "\\Rightarrow": ["implication"],
  "\\Leftrightarrow": ["equivalent"],
  "\\leftrightarrow": ["biconditional"],
  "\\forall": ["every", "universal", "quantifier"],
  "\\exists": ["existential", "quantifier"],
  "\\models": ["entails"],
  "\\top": ["tautology"],
  "\\square": ["necessary"],
  "\\Diamond": ["possible"],
  "\\in": ["member", "belongs"],
  "\\ldots": ["ellipsis"],
  "\\rightarrow": ["right arrow", "conditional"],
  "\\leftarrow": ["left arrow"],
  "\\cdot": ["middle dot", "scalar product", "inner product"],
  "{}^{\\circ}": ["degrees"],
};

/**
 * A word that stands under several entries keeps the last of them, since a later pair replaces an
 * earlier one in a Map. "exponent" is listed for "\\super-script" and again for "\\power", so it
 * leads to "\\power". Moving rows in the table can therefore change what a word finds.
 */
const names = new Map(
  Object.entries(everydayWords).flatMap(([name, words]) =>
    words.map((word) => [word, name] as const),
  ),
);

/**
 * Only the typed text passes through here, not the words of the table. A new word has to be listed
 * in lower case and with blanks, as "Long-Division" is looked up as "long division".
 */
const readWords = (text: string): string => text.toLowerCase().replaceAll("-", " ");

/** The command for the words, when they are one of these. */
export function findCommandOfWords(text: string): string | undefined {
  // Blanks at the end are dropped, so "square root " still finds "\\sqrt". Those at the beginning
  // stay and prevent a match.
  const name = names.get(readWords(text.trimEnd()));
  // An entry may be listed under a plain sign, such as "<" for "less than". The caller wants a
  // command, so the first of its names with a backslash is taken, and the result is undefined if
  // it has none.
  return symbolRegistry.getByName(name ?? "")?.names.find((each) => each.startsWith("\\"));
}

/**
 * A letter with a blank or hyphen behind it. "bar" fails this, but "bar " passes and is the
 * beginning of "bar chart". Without the test a single word such as "bar" would already count as
 * the beginning of several.
 */
const severalWords = /\p{L}[\s-]/u;

/** Whether the text is more than one word and may still become one of these. */
export const beginsWords = (text: string): boolean =>
  severalWords.test(text) && [...names.keys()].some((words) => words.startsWith(readWords(text)));

/** Whether these are several words for one thing. */
export const isOfWords = (text: string): boolean =>
  severalWords.test(text) && names.has(readWords(text));
