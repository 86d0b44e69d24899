/*
 * Checks the figure search against the whole catalogue: by typed text, by nearest words and by
 * field. The bare import of drawFigure.ts is needed, because it fills the registry before the
 * first test runs.
 */
import { expect, it } from "vitest";
import {
  findNearestTemplates,
  searchDrawingTemplates,
} from "../figures/templates/drawingTemplates.ts";
import "./drawFigure.ts";

// The queries differ from the names in dashes, accents, subscript digits or case, and must match
// all the same.
it.each([
  ["Kaplan-Meier", "Kaplan–Meier survival and reliability"],
  ["beer lambert", "Beer–Lambert absorption and calibration"],
  ["Forster", "Jablonski diagrams and Förster transfer"],
  ["Schrödinger", "Quantum wells, steps and tunneling"],
  ["co2 MODES", "CO₂ vibrational modes and selection rules"],
])("finds %s as it is typed", (query, name) => {
  expect(searchDrawingTemplates(query).map((template) => template.name)).toContain(name);
});

// Filler words must not count as matches: "xyzzy of the" finds nothing.
it("finds those with the most words where none has all", () => {
  const find = (query: string) => findNearestTemplates(query).map(({ key }) => key);
  expect(find("hooke law")).toContain("spring-mass-vertical");
  expect(find("bohr's model of the atom")).toEqual(["particle-models"]);
  expect(find("series circuit")).toEqual(["series-circuit"]);
  expect(find("xyzzy of the")).toEqual([]);
});

// The empty query leaves the field as the only filter.
it("finds the special fields of a subject", () => {
  const find = (field: string) => searchDrawingTemplates("", field).map(({ key }) => key);
  expect(find("Astronomy")).toContain("stellar-hr-diagram");
  expect(find("Stellar astronomy")).toEqual(["stellar-hr-diagram"]);
});
