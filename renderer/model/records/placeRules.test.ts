/*
 * Checks which kind of content a caret's place takes and which commands may stand in which kinds.
 * The first table builds a small document, walks a path of line and character positions with
 * element keys between them, and compares the kind found at its end. The second asks about
 * commands alone, without a document.
 */
import { expect, test } from "vitest";
import { composite, editorOf, lineOf, stateOf } from "../edit/editorFixture.ts";
import { type PlaceKind, placeRules } from "./placeRules.ts";
import type { Block } from "./types.ts";

/**
 * The flag makes a diagram label "inline-only"; the same label without it counts as "math".
 */
const label = { ...editorOf("a"), isTextMode: true };

// Nested cases show what is inherited: a table cell is "text" by itself but stays "inline-only"
// within a caption, while a formula there is "math" all the same.
test.each<[string, Block | string, path: string, PlaceKind]>([
  ["the document", "a", "0/0", "text"],
  ["a cell", composite("\\table", { "0_0": "a" }), "0/0/0_0/0/0", "text"],
  [
    "a cell that can't hold every block",
    composite("\\latex-table", { "0_0": "a" }),
    "0/0/0_0/0/0",
    "inline-only",
  ],
  ["a caption", composite("\\latex-table", { caption: "a" }), "0/0/caption/0/0", "inline-only"],
  ["code", composite("\\code-section", { rawCode: "a" }), "0/0/rawCode/0/0", "plain"],
  ["a label of text", composite("\\diagram", { de1: label }), "0/0/de1/0/0", "inline-only"],
  ["a label of mathematics", composite("\\diagram", { de1: "a" }), "0/0/de1/0/0", "math"],
  [
    "a cell inside a caption",
    composite("\\diagram", { caption: editorOf(composite("\\table", { "0_0": "a" })) }),
    "0/0/caption/0/0/0_0/0/0",
    "inline-only",
  ],
  [
    "a formula in a caption",
    composite("\\diagram", { caption: editorOf(composite("\\inline-math", { mathValue: "a" })) }),
    "0/0/caption/0/0/mathValue/0/0",
    "math",
  ],
])("%s", (_name, content, path, kind) => {
  expect(placeRules.placeKind(stateOf(editorOf(lineOf(content)), path))).toBe(kind);
});

test.each<[string, readonly PlaceKind[]]>([
  ["\\table", ["text"]],
  ["\\image-container", ["text"]],
  ["\\footnote", ["inline-only", "text", "math"]],
  ["\\cite", ["inline-only", "text"]],
  ["\\inline-math", ["raw-latex", "inline-only", "text"]],
])("%s may stand in %s only", (command, expected) => {
  // The filter keeps this order and toEqual compares it, so expected lists must follow it.
  const kinds: readonly PlaceKind[] = ["plain", "raw-latex", "inline-only", "text", "math"];
  expect(kinds.filter((kind) => placeRules.mayStand(command, kind))).toEqual(expected);
});
