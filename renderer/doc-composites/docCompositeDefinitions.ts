import type { SymbolDefinition } from "../symbols/types.ts";
import { anchorDefinitions } from "./anchorTags.tsx";
import { CodeSectionSc } from "./CodeSectionSc.ts";
import { captionRefDefinitions } from "./captionRefs.tsx";
import { ExerciseSc } from "./ExerciseSc.ts";
import { FootnoteSc } from "./FootnoteSc.tsx";
import { imageDefinitions } from "./images.tsx";
import { LatexTableDesignedSc, LatexTableSc } from "./LatexTableSc.tsx";
import { mathAreaDefinitions } from "./mathAreas.ts";
import { pageItemDefinitions } from "./pageItems.tsx";
import { SectionRefSc } from "./SectionRef.tsx";
import { TableSc } from "./TableSc.tsx";
import { TagRefSc } from "./TagRef.tsx";
import { TagSelectBoxSc } from "./TagSelectBox.tsx";
import { textScriptDefinitions } from "./textScripts.tsx";
import { theoremDefinitions } from "./theoremDefinitions.tsx";

/** The composites of text and documents, for the symbol registry. */
export const docCompositeDefinitions: readonly SymbolDefinition[] = [
  ...mathAreaDefinitions,
  new TableSc(),
  new LatexTableSc(),
  new LatexTableDesignedSc(),
  new CodeSectionSc(),
  ...imageDefinitions,
  ...captionRefDefinitions,
  new FootnoteSc(),
  new ExerciseSc(),
  ...anchorDefinitions,
  ...pageItemDefinitions,
  new TagRefSc(),
  new TagSelectBoxSc(),
  new SectionRefSc(),
  ...theoremDefinitions,
  ...textScriptDefinitions,
];
