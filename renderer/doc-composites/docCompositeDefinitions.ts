import type { SymbolDefinition } from "../symbols/types.ts";
import { CodeSectionSc } from "./CodeSectionSc.ts";
import { captionRefDefinitions } from "./captionRefs.tsx";
import { LatexTableDesignedSc, LatexTableSc } from "./LatexTableSc.tsx";
import { mathAreaDefinitions } from "./mathAreas.ts";
import { TableSc } from "./TableSc.tsx";

/** The composites of text and documents, for the symbol registry. */
export const docCompositeDefinitions: readonly SymbolDefinition[] = [
  ...mathAreaDefinitions,
  new TableSc(),
  new LatexTableSc(),
  new LatexTableDesignedSc(),
  new CodeSectionSc(),
  ...captionRefDefinitions,
];
