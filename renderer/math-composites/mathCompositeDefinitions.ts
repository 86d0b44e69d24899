import { delimiterDefinitions } from "../symbols/delimiters/delimiterDefinitions.ts";
import type { SymbolDefinition } from "../symbols/types.ts";
import { FracSc } from "./FracSc.tsx";
import { scriptDefinitions } from "./PowerIndexSc.tsx";

/** The composites of mathematics, for the symbol registry. */
export const mathCompositeDefinitions: readonly SymbolDefinition[] = [
  ...delimiterDefinitions,
  new FracSc(),
  ...scriptDefinitions,
];
