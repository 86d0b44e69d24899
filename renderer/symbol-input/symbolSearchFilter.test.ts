import { expect, test } from "vitest";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { symbolSearchFilter } from "./symbolSearchFilter.ts";

symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]);
const infos = symbolRegistry.getAllSymbols();

const firstOf = (query: string) => symbolSearchFilter.filter(infos, query)[0]?.names[0];

test.each(["frac", "sqrt", "cap", "langle", "in", "int", "times"])(
  "who types the whole name %s gets that symbol, whatever others are like it",
  (name) => expect(firstOf(name)).toBe(`\\${name}`),
);

test("what is only begun comes first, and what is hardly alike not at all", () => {
  expect([firstOf("table-of"), firstOf("sqr")]).toEqual(["\\table-of-content", "\\sqrt"]);
  const notes = infos.filter(({ names }) => /backslash|theorem/.test(names.join()));
  expect(symbolSearchFilter.filter(notes, "frac")).toEqual([]);
});

test("the backslash in front, the family and the description count, upper case too", () => {
  expect([firstOf("fra"), firstOf("\\fra")]).toEqual(["\\frac", "\\frac"]);
  expect(symbolSearchFilter.filter(infos, "greek").length).toBeGreaterThan(20);
  expect([firstOf("Omega"), firstOf("omega")]).toEqual(["\\Omega", "\\omega"]);
  expect(symbolSearchFilter.filter(infos, "")).toBe(infos);
});
