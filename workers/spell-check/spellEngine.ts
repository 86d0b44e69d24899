import { createHunspellFromStrings, getWasmModule, type Hunspell } from "hunspell-wasm";
import { decodeDictionary } from "./decodeDictionary.ts";
import type { DictionaryFiles } from "./dictionaryLoader.ts";

/** Fetches the engine while the dictionary is still on its way. */
export const loadHunspell = (): Promise<unknown> => getWasmModule();

export async function createHunspell(files: DictionaryFiles): Promise<Hunspell> {
  const { aff, dic } = decodeDictionary(files);
  return createHunspellFromStrings(aff, dic);
}
