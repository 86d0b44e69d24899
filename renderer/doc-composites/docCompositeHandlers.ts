/*
 * Lists how to make each handler for the numbered parts of a document. Every entry is a function
 * from an editor to a new handler, so handlers share no instance between editors. The keys serve
 * twice: at run time as names, and in the declaration below as typed members.
 */
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { CaptionNumberingHandler } from "./captions/captionNumberingHandler.tsx";
import { FootnoteHandler } from "./footnotes/footnoteHandler.tsx";
import { LatexTableTemplateHandler } from "./latex-table/latexTableTemplateHandler.tsx";
import { NumberingHandler } from "./numbering/numberingHandler.ts";
import { MathTagHandler } from "./references/mathTagHandler.tsx";
import { SectionRefHandler } from "./references/sectionRefHandler.tsx";
import { TheoremManagementHandler } from "./theorems/theoremManagementHandler.tsx";

/** The handlers for the numbered parts of a document, registered with `registerEditorHandlers`. */
export const docCompositeHandlers = {
  numberingHandler: (editor) => new NumberingHandler(editor),
  latexTableTemplateHandler: (editor) => new LatexTableTemplateHandler(editor),
  captionNumberingHandler: (editor) => new CaptionNumberingHandler(editor),
  footnoteHandler: (editor) => new FootnoteHandler(editor),
  mathTagHandler: (editor) => new MathTagHandler(editor),
  sectionRefHandler: (editor) => new SectionRefHandler(editor),
  theoremManagementHandler: (editor) => new TheoremManagementHandler(editor),
} satisfies FloorHandlers;

/**
 * Merges the keys above into the shared interface, so a handler added to the object gets its type
 * without a second list. `satisfies` matters here: an annotation would widen the object and lose
 * the keys and their handler classes.
 */
declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof docCompositeHandlers> {}
}
