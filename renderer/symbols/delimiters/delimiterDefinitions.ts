import type { SymbolDefinition } from "../types.ts";
import { BracketSc } from "./BracketSc.tsx";
import { delimiters } from "./delimiterCatalogue.ts";
import { plainBracketSymbols } from "./plainBracketSymbols.ts";

/** The delimiters that are single blocks of a line, for the symbol registry. */
export const delimiterDefinitions: readonly SymbolDefinition[] = [
  ...delimiters.map((delimiter) => new BracketSc(delimiter)),
  plainBracketSymbols,
];
