import type { SymbolDefinition } from "../symbols/types.ts";
import { anchorDefinitions } from "./anchorTags.tsx";
import { captionRefDefinitions } from "./captionRefs.tsx";
import { ExerciseSc } from "./ExerciseSc.ts";
import { FootnoteSc } from "./FootnoteSc.tsx";
import { imageDefinitions } from "./images.tsx";
import { mathAreaDefinitions } from "./mathAreas.ts";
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
  ...imageDefinitions,
  ...captionRefDefinitions,
  new FootnoteSc(),
  new ExerciseSc(),
  ...anchorDefinitions,
  new TagRefSc(),
  new TagSelectBoxSc(),
  new SectionRefSc(),
  ...theoremDefinitions,
  ...textScriptDefinitions,
];
