import type { SymbolDefinition } from "../symbols/types.ts";
import { breakDefinitions } from "./Breaks.tsx";
import { captionRefDefinitions } from "./captions/captionRefs.tsx";
import { CodeSectionSc } from "./code/CodeSectionSc.ts";
import { tableOfContentsDefinitions } from "./contents/tableOfContents.tsx";
import { ExerciseSc } from "./exercises/ExerciseSc.ts";
import { FootnoteSc } from "./footnotes/FootnoteSc.tsx";
import { imageDefinitions } from "./images/images.tsx";
import { VideoContainerSc } from "./images/VideoContainer.tsx";
import { LatexTableDesignedSc, LatexTableSc } from "./latex-table/LatexTableSc.tsx";
import { mathAreaDefinitions } from "./mathAreas.ts";
import { ProductNameSc } from "./ProductName.tsx";
import { pageItemDefinitions } from "./pageItems.tsx";
import { anchorDefinitions } from "./references/anchorTags.tsx";
import { SectionRefSc } from "./references/SectionRef.tsx";
import { TagRefSc } from "./references/TagRef.tsx";
import { TagSelectBoxSc } from "./references/TagSelectBox.tsx";
import { TableSc } from "./tables/TableSc.tsx";
import { textScriptDefinitions } from "./textScripts.tsx";
import { QedSc } from "./theorems/Qed.tsx";
import { theoremDefinitions } from "./theorems/theoremDefinitions.tsx";
import { UnderlineSectionSc } from "./UnderlineSection.tsx";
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
