/*
 * Builds an editor model of a requested length from sentences, fractions and one table. The
 * table's place is computed by one function for both the builder and its callers, so they can't
 * disagree about it.
 */
import { composite, editorOf, lineOf } from "../../renderer/model/edit/editorFixture.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import type { EditorModel } from "../../renderer/model/records/types.ts";

/** Sentences, every fourth with a fraction in brackets, and a table before the middle one. */
export function createLongDocument(lineCount: number): EditorModel {
  const lines = Array.from({ length: lineCount }, (_, index) => {
    const text = `Sentence ${index} of a long document, with some words that fill its line.`;
    return index % 4 === 1 ? lineOf(text, createFraction(), " and on.") : lineOf(text);
  });
  const cells = { "0_0": "cell", "0_1": "cell", "1_0": "cell", "1_1": "cell" };
  const table = composite("\\table", cells, { row: 2, column: 2 } as object);
  // Replaces a sentence instead of adding a line, so the document keeps exactly the requested
  // length.
  lines[getTableLine(lineCount)] = lineOf(table);
  return { ...editorOf(...lines), version: 2 };
}

/**
 * Counts from zero: 20 lines give 9. An odd count would give no valid index.
 */
export const getTableLine = (lineCount: number): number => lineCount / 2 - 1;

function createFraction() {
  const fraction = composite("\\frac", { value: "a+b", sub1: "c" });
  const open = modelFactory.createSingleBlock("(");
  const close = modelFactory.createSingleBlock(")");
  const line = lineOf(open, fraction, close);
  return composite("\\math-container", { mathValue: editorOf(line) });
}
