import type { SymbolDefinition } from "../symbols/types.ts";
import { FracSc } from "./FracSc.tsx";
import { scriptDefinitions } from "./PowerIndexSc.tsx";

/** The composites of mathematics, for the symbol registry. */
export const mathCompositeDefinitions: readonly SymbolDefinition[] = [
  new FracSc(),
  ...scriptDefinitions,
];
