import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, EditorModel } from "../model/records/types.ts";
import { casFieldDefaults } from "./casOperations.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

/** The mathematics of the panel's fields, by keys such as "sum.to". */
export type CasFieldModels = Readonly<Record<string, EditorModel>>;

export const casFieldModels = {
  assumptionsKey: "global.assumptions",
  keyOf: (operation: CasOperationType, field: string): string => `${operation}.${field}`,
  createDefaults: (): CasFieldModels => casFieldModels.fromTexts(casFieldDefaults),
  fromTexts: (texts: Readonly<Record<string, string>>): CasFieldModels =>
    Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, readText(text)])),
  /** Of the first line; a field has no other. */
  getBlocks: (models: CasFieldModels, key: string): CasBlocks =>
    models[key]?.lines[0]?.blocks ?? [],
};

function readText(text: string): EditorModel {
  const lines = text.split("\n").map((line) => {
    const parts = line.split(/([()[\]{}])/).filter(Boolean);
    return modelFactory.createLineFromBlocks(parts.map(toBlock));
  });
  return modelFactory.createEditorWith(lines);
}

/** Brackets are blocks of their own, as if they had been typed. */
function toBlock(text: string): Block {
  return /^[()[\]{}]$/.test(text)
    ? modelFactory.createSingleBlock(text)
    : modelFactory.createTextBlock(text);
}
