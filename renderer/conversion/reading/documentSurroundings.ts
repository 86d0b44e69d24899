import { documentLabels } from "../../model/numbering/documentLabels.ts";
import { numberDocument } from "../../model/numbering/documentNumbers.ts";
import type { EditorModel } from "../../model/records/types.ts";
import type { Surroundings } from "./latexGrammar.ts";

/** What the text that comes into a document can mean there. An import into one without headings says
 * itself whether they are numbered; one that is typed is as the document has them. */
export function findSurroundings(document: EditorModel, isTyped: boolean): Surroundings {
  const { sections, theorems } = numberDocument(document);
  const isNumbered = document.pageSettings?.pageSection?.level1?.numbering !== "None";
  return {
    theoremInfo: document.theoremInfo,
    hasTheorems: theorems.size > 0,
    hasNumberedHeadings: isNumbered && (isTyped || sections.size > 0),
    findLabel: (label) => documentLabels.find(document, label),
  };
}
