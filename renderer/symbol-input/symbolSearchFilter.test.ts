import { expect, test } from "vitest";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { autoCompleteSymbolProvider } from "./autoCompleteSymbolProvider.ts";
import { createTheoremEntries } from "./suggestionEntries.tsx";
import { symbolSearchFilter } from "./symbolSearchFilter.ts";

symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]);
autoCompleteSymbolProvider.initAll();
const templates = ["Wave equation", "Double"].map((name) => ({ id: name, name, lines: [] }));
const lists = {
  math: autoCompleteSymbolProvider.getForAll(templates),
  text: [...autoCompleteSymbolProvider.getForTextMode(), ...createTheoremEntries(undefined)],
};
const search = (place: keyof typeof lists, query: string) =>
  symbolSearchFilter.filter(lists[place], query).map(({ names }) => names[0]);

test("every command comes first when it is typed whole, also with a blank behind it", () => {
  const commands = lists.math
    .flatMap(({ names }) => names)
    .filter((name) => /^\\[a-z]+$/i.test(name));
  expect(commands.length).toBeGreaterThan(900);
  const lost = commands.filter((name) =>
    [name, `${name} `].some(
      (query) => !symbolSearchFilter.filter(lists.math, query)[0]?.names.includes(name),
    ),
  );
  expect(lost).toEqual([]);
});

test.each([
  ["math", "mat", "\\matrix"],
  ["math", "gtrs", "\\gtrsim"],
  ["math", "sub", "\\subset"],
  ["math", "right", "\\rightarrow"],
  ["math", "xrightarrow", "\\rightarrow"],
  ["math", ",", "\\,"],
  ["math", "\\;", "\\;"],
  ["math", "alhpa", "\\alpha"],
  ["math", "infity", "\\infty"],
  ["math", "greek", "\\alpha"],
  ["math", "equation", "* Wave equation"],
  ["math", "double", "* Double"],
  ["text", "foonote", "\\footnote"],
  ["text", "line-break", "\\line-break"],
  ["text", "def", "\\theorem"],
  ["text", "theorem", "\\theorem"],
  ["text", "table-of", "\\table-of-content"],
] as const)("in %s, %s finds %s", (place, query, name) => {
  expect(search(place, query)[0]).toBe(name);
});

test.each([
  ["math", ["pmod", "vec{v}", "nosuch", "\\!"]],
  ["text", ["sum", "log", "vec", "dot", "cos", "frac", "matrix", "leq"]],
] as const)("in %s, a command that isn't there gives no other one", (place, queries) => {
  expect(queries.flatMap((query) => search(place, query))).toEqual([]);
});

test("an arrow is among the first that a word for arrows finds", () => {
  expect(search("math", "arrow").slice(0, 8)).toContain("\\rightarrow");
  expect(symbolSearchFilter.filter(lists.math, " ")).toBe(lists.math);
});
