import type { HandlerFactories } from "../editor-view/handlers.ts";
import { AnchorTagHandler } from "./anchorTagHandler.ts";
import { CaptionNumberingHandler } from "./captionNumberingHandler.tsx";
import { ExerciseHandler } from "./exerciseHandler.ts";
import { FootnoteHandler } from "./footnoteHandler.tsx";
import { LatexTableTemplateHandler } from "./latexTableTemplateHandler.tsx";
import { MathTagHandler } from "./mathTagHandler.tsx";
import { SectionRefHandler } from "./sectionRefHandler.tsx";
import { TheoremManagementHandler } from "./theoremManagementHandler.tsx";

/** The handlers that number the parts of a document, registered with `registerEditorHandlers`. */
export const docCompositeHandlers: HandlerFactories = {
  latexTableTemplateHandler: (editor) => new LatexTableTemplateHandler(editor),
  captionNumberingHandler: (editor) => new CaptionNumberingHandler(editor),
  footnoteHandler: (editor) => new FootnoteHandler(editor),
  anchorTagHandler: (editor) => new AnchorTagHandler(editor),
  mathTagHandler: (editor) => new MathTagHandler(editor),
  sectionRefHandler: (editor) => new SectionRefHandler(editor),
  theoremManagementHandler: (editor) => new TheoremManagementHandler(editor),
  exerciseHandler: (editor) => new ExerciseHandler(editor),
};
