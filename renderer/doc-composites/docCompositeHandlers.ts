import type { HandlerFactories } from "../editor-view/handlers.ts";
import { CaptionNumberingHandler } from "./captionNumberingHandler.tsx";
import { LatexTableTemplateHandler } from "./latexTableTemplateHandler.tsx";

/** The handlers that number the parts of a document, registered with `registerEditorHandlers`. */
export const docCompositeHandlers: HandlerFactories = {
  latexTableTemplateHandler: (editor) => new LatexTableTemplateHandler(editor),
  captionNumberingHandler: (editor) => new CaptionNumberingHandler(editor),
};
