/*
 * Builds editor blocks from short typed strings, so that a test can state its input almost as a
 * formula. Text is cut at brackets, the pieces become single or text blocks, and the named
 * builders nest such lists as the elements of a composite. A finished block passes through
 * unchanged, which lets the builders be combined freely.
 */
import type { CasBlocks } from "../../renderer/cas/types.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import type { Block, EditorModel, TabularBlock } from "../../renderer/model/records/types.ts";

type Part = string | Block;

/** For tests: the blocks that the editor makes of typed text, in which brackets are blocks, too. */
export function math(...parts: readonly Part[]): CasBlocks {
  // The capturing group in `brackets` keeps the separators in the split, and the filter drops the
  // empty strings beside them: "(x)" splits into "", "(", "x", ")", "" and leaves three blocks.
  return parts.flatMap((part) =>
    typeof part === "string" ? part.split(brackets).filter(Boolean).map(toBlock) : [part],
  );
}

const brackets = /([(){}]|\\(?:left|right)(?:\||\\\w+))/;

function toBlock(text: string): Block {
  return brackets.test(text)
    ? modelFactory.createSingleBlock(text)
    : modelFactory.createTextBlock(text);
}

export function composite(
  command: string,
  elements: Readonly<Record<string, Part | readonly Part[]>> = {},
): Block {
  // Wrapping and flattening lets an element be one part or a list of parts.
  const editors = Object.entries(elements).map(([key, parts]): [string, EditorModel] => [
    key,
    modelFactory.createEditorWithSingleLineBlocks(math(...[parts].flat())),
  ]);
  return { ...modelFactory.createComposite(command), elements: Object.fromEntries(editors) };
}

export const power = (value: Part) => composite("\\power", { powerValue: value });
export const index = (value: Part) => composite("\\index", { indexValue: value });
export const frac = (value: Part | readonly Part[], sub1: Part | readonly Part[]) =>
  composite("\\frac", { value, sub1 });
export const sqrt = (...value: readonly Part[]) => composite("\\sqrt", { value });

export function matrix(...rows: readonly (readonly Part[])[]): TabularBlock {
  const cells = rows.flatMap((row, r) => row.map((cell, c) => [`${r}_${c}`, cell]));
  const table = composite("\\matrix", Object.fromEntries(cells));
  // The column count comes from the first row alone, so rows should be equally long. Without rows
  // it is 0.
  return { ...table, row: rows.length, column: rows[0]?.length ?? 0 } as TabularBlock;
}
