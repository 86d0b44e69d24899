/*
 * Checks which entry a typed query puts first in the suggestion lists for math, text and the
 * footer, and which queries have to find nothing. The registry is filled first, then the provider
 * is initialised, and the three lists are built once at load and shared by the tests. Most cases
 * run through `search`, while those that compare whole names or the list itself call the filter
 * directly.
 */
import { expect, test } from "vitest";
import { casItemSymbol } from "../cas/casItemSymbol.ts";
import { bibliographyDefinitions } from "../citations/bibliographyDefinitions.tsx";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { autoCompleteSymbolProvider } from "./autoCompleteSymbolProvider.ts";
import { everydayWords } from "./everydayWords.ts";
import { createLineEntries, createTheoremEntries } from "./suggestionEntries.tsx";
import { symbolSearchFilter } from "./symbolSearchFilter.ts";

// The filter looks names up here as well: a text that is a registered command, but the command of
// no match in the list, keeps no guesses.
symbolRegistry.initAll([
  ...mathCompositeDefinitions,
  ...docCompositeDefinitions,
  ...bibliographyDefinitions,
  casItemSymbol,
  // Their real definitions need a page.
  { getSymbolInfo: () => ({ type: "composite", names: ["\\diagram"] }) },
  { getSymbolInfo: () => ({ type: "composite", names: ["\\inline-diagram"] }) },
]);
autoCompleteSymbolProvider.initAll();
const templates = ["Wave equation", "Double"].map((name) => ({ id: name, name, lines: [] }));
/**
 * Order counts in these lists: the sort is stable, so entries that rank alike stay as they stand
 * here.
 */
const lists = {
  math: autoCompleteSymbolProvider.getForAll(templates),
  text: [
    ...autoCompleteSymbolProvider.getForTextMode(),
    ...createTheoremEntries(undefined),
    ...createLineEntries(),
  ],
  footer: autoCompleteSymbolProvider.getBySymbolNames(["\\page-count", "\\page-number"]),
};
/**
 * Shows a match by its entry's first name, whichever name was hit: "xrightarrow" is expected as
 * "\rightarrow".
 */
const search = (place: keyof typeof lists, query: string) =>
  symbolSearchFilter.filter(lists[place], query).map(({ names }) => names[0]);

test("every command comes first when it is typed whole, also with a blank behind it", () => {
  // Drops names with hyphens, braces or signs, and those of templates.
  const commands = lists.math
    .flatMap(({ names }) => names)
    .filter((name) => /^\\[a-z]+$/i.test(name));
  // Without commands nothing could be lost and the check below would pass, so the count guards it.
  expect(commands.length).toBeGreaterThan(900);
  // A name is lost if either spelling fails. The first match only has to bear it among its names,
  // since one entry may have several.
  const lost = commands.filter((name) =>
    [name, `${name} `].some(
      (query) => !symbolSearchFilter.filter(lists.math, query)[0]?.names.includes(name),
    ),
  );
  expect(lost).toEqual([]);
});

// Only the first match counts. For slips, "alhpa" differs from "alpha" at index 2, and swapping
// the "p" and "h" there gives "hpa", the rest of what was typed. In "foonote" the "t" at index 3
// is missing, and "note" follows in both.
test.each([
  ["math", "mat", "\\matrix"],
  ["math", "gtrs", "\\gtrsim"],
  ["math", "sub", "\\subset"],
  ["math", "Gam", "\\Gamma"],
  ["math", "R", "\\mathbb{R}"],
  ["math", "to", "\\rightarrow"],
  ["math", "root", "\\sqrt"],
  ["math", "right", "\\rightarrow"],
  ["math", "xrightarrow", "\\rightarrow"],
  ["math", ",", "\\,"],
  ["math", "\\;", "\\;"],
  ["math", "alhpa", "\\alpha"],
  ["math", "infity", "\\infty"],
  ["math", "greek", "\\alpha"],
  ["math", "equation", "* Wave equation"],
  ["math", "double", "* Double"],
  ["math", "tag", "\\tag"],
  ["math", "norm", "\\Vert"],
  ["math", "absolute", "\\vert-pair"],
  ["math", "arrow", "\\leftarrow"],
  ["math", "right arrow", "\\rightarrow"],
  ["math", "vector", "\\vec"],
  ["math", "degree", "{}^{\\circ}"],
  ["math", "group", "\\math-mode-group"],
  ["math", "diagram", "\\inline-diagram"],
  ["math", "tangent", "\\tan"],
  ["math", "squared", "\\power"],
  ["text", "chapter", "\\section"],
  ["text", "group", "\\text-mode-group"],
  ["text", "foonote", "\\footnote"],
  ["text", "line-break", "\\line-break"],
  ["text", "def", "\\theorem"],
  ["text", "theorem", "\\theorem"],
  ["text", "table-of", "\\table-of-content"],
  ["text", "math", "\\math-container"],
  ["text", "math-", "\\math-container"],
  ["text", "disp", "\\math-container"],
  ["text", "equation", "\\math-container"],
  ["text", "Formula", "\\math-container"],
  ["text", "inline math", "\\inline-math"],
  ["text", "page break", "\\page-break"],
  ["text", "pagebreak", "\\page-break"],
  ["text", "horizontal line", "\\horizontal-line"],
  ["text", "figure", "\\diagram"],
  ["text", "sketch", "\\diagram"],
  ["text", "picture", "\\image-container"],
  ["text", "chart", "\\plot"],
  ["text", "graph", "\\plot"],
  ["text", "answer", "\\underline-section"],
  ["text", "proof", "\\proof"],
  ["text", "cas w", "\\tvi-cas-item"],
  ["text", "heading", "\\section"],
  ["text", "reference", "\\ref"],
  ["footer", "page", "\\page-number"],
] as const)("in %s, %s finds %s", (place, query, name) => {
  expect(search(place, query)[0]).toBe(name);
});

// "\!" is cut to "!" and answered early with nothing. For commands registered elsewhere the filter
// drops only parts, descriptions and slips, so a text entry that begins with such a word would
// still turn up here.
test.each([
  ["math", ["pmod", "vec{v}", "nosuch", "\\!"]],
  ["text", ["sum", "log", "vec", "dot", "cos", "cap", "frac", "matrix", "leq"]],
  ["text", ["bullet", "question", "triangle"]],
] as const)("in %s, a command that isn't there gives no other one", (place, queries) => {
  expect(queries.flatMap((query) => search(place, query))).toEqual([]);
});

test("a blank finds everything, and each everyday word an entry that is there", () => {
  // `toBe` asks for the same array, not a copy: a query that is blank after trimming returns the
  // list as it came.
  expect(symbolSearchFilter.filter(lists.math, " ")).toBe(lists.math);
  // A word fails if it brings its entry into the first two matches of none of the three lists. The
  // keys have to be first names, because `search` returns no others.
  const lost = Object.entries(everydayWords).filter(([name, words]) =>
    words.some((word) =>
      (["math", "text", "footer"] as const).every(
        (place) => !search(place, word).slice(0, 2).includes(name),
      ),
    ),
  );
  expect(lost).toEqual([]);
});
