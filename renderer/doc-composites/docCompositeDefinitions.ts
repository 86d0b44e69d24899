import type { SymbolDefinition } from "../symbols/types.ts";
import { anchorDefinitions } from "./anchorTags.tsx";
import { breakDefinitions } from "./Breaks.tsx";
import { CodeSectionSc } from "./CodeSectionSc.ts";
import { captionRefDefinitions } from "./captionRefs.tsx";
import { ExerciseSc } from "./ExerciseSc.ts";
import { FootnoteSc } from "./FootnoteSc.tsx";
import { imageDefinitions } from "./images.tsx";
import { LatexTableDesignedSc, LatexTableSc } from "./LatexTableSc.tsx";
import { mathAreaDefinitions } from "./mathAreas.ts";
import { ProductNameSc } from "./ProductName.tsx";
import { pageItemDefinitions } from "./pageItems.tsx";
import { QedSc } from "./Qed.tsx";
import { SectionRefSc } from "./SectionRef.tsx";
import { TableSc } from "./TableSc.tsx";
import { TagRefSc } from "./TagRef.tsx";
import { TagSelectBoxSc } from "./TagSelectBox.tsx";
import { tableOfContentsDefinitions } from "./tableOfContents.tsx";
import { textScriptDefinitions } from "./textScripts.tsx";
import { theoremDefinitions } from "./theoremDefinitions.tsx";
import { UnderlineSectionSc } from "./UnderlineSection.tsx";
import { VideoContainerSc } from "./VideoContainer.tsx";
import { ZSchemaSc } from "./ZSchemaSc.tsx";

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
  new QedSc(),
  new ProductNameSc(),
  ...tableOfContentsDefinitions,
  ...breakDefinitions,
  new VideoContainerSc(),
  new ZSchemaSc(),
  new UnderlineSectionSc(),
  ...pageItemDefinitions,
  new TagRefSc(),
  new TagSelectBoxSc(),
  new SectionRefSc(),
  ...theoremDefinitions,
  ...textScriptDefinitions,
];
