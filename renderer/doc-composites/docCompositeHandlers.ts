import type { HandlerFactories } from "../editor-view/handlers.ts";
import { CaptionNumberingHandler } from "./captionNumberingHandler.tsx";

/** The handlers that number the parts of a document, registered with `registerEditorHandlers`. */
export const docCompositeHandlers: HandlerFactories = {
  captionNumberingHandler: (editor) => new CaptionNumberingHandler(editor),
};
