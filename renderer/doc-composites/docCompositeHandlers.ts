import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { CaptionNumberingHandler } from "./captions/captionNumberingHandler.tsx";
import { ExerciseHandler } from "./exercises/exerciseHandler.ts";
import { FootnoteHandler } from "./footnotes/footnoteHandler.tsx";
import { LatexTableTemplateHandler } from "./latex-table/latexTableTemplateHandler.tsx";
import { AnchorTagHandler } from "./references/anchorTagHandler.ts";
import { MathTagHandler } from "./references/mathTagHandler.tsx";
import { SectionRefHandler } from "./references/sectionRefHandler.tsx";
import { TheoremManagementHandler } from "./theorems/theoremManagementHandler.tsx";

/** The handlers that number the parts of a document, registered with `registerEditorHandlers`. */
export const docCompositeHandlers = {
  latexTableTemplateHandler: (editor) => new LatexTableTemplateHandler(editor),
  captionNumberingHandler: (editor) => new CaptionNumberingHandler(editor),
  footnoteHandler: (editor) => new FootnoteHandler(editor),
  anchorTagHandler: (editor) => new AnchorTagHandler(editor),
  mathTagHandler: (editor) => new MathTagHandler(editor),
  sectionRefHandler: (editor) => new SectionRefHandler(editor),
  theoremManagementHandler: (editor) => new TheoremManagementHandler(editor),
  exerciseHandler: (editor) => new ExerciseHandler(editor),
} satisfies FloorHandlers;

declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof docCompositeHandlers> {}
}
