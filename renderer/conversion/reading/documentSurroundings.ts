import { documentLabels } from "../../model/numbering/documentLabels.ts";
import { numberDocument } from "../../model/numbering/documentNumbers.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { EditorModel } from "../../model/records/types.ts";
import type { Surroundings } from "./latexGrammar.ts";

/** What the text that comes into a document can mean there. An import into one without headings says
 * itself whether they are numbered; one that is typed is as the document has them. */
export function findSurroundings(document: EditorModel, isTyped: boolean): Surroundings {
  const { sections } = numberDocument(document);
  const isNumbered = document.pageSettings?.pageSection?.level1?.numbering !== "None";
  return {
    theoremInfo: document.theoremInfo,
    usesTheorem: theoremRules.findUsed(document),
    hasNumberedHeadings: isNumbered && (isTyped || sections.size > 0),
    findLabel: (label) => documentLabels.find(document, label),
  };
}
