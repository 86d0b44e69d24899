import type { HandlerFactories } from "../editor-view/handlers.ts";
import { LatexIoHandler } from "./LatexIoHandler.tsx";

/** The handler of LaTeX, which the page registers with `registerEditorHandlers` at start. */
export const conversionHandlers: HandlerFactories = {
  latexIoHandler: (editor) => new LatexIoHandler(editor),
};
