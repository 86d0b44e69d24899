/*
 * Builds the LaTeX handler for an editor and hands it the equation image dialog together with the
 * check for whether to offer it.
 */
import type { HandlerFactories } from "../editor-view/handlers.ts";
import { ConvertImageToEquationDialog } from "../symbol-input/equation-image/ConvertImageToEquationDialog.tsx";
import { isFeatureEnabled } from "../symbol-input/equation-image/featureToggles.ts";
import { type EquationImageSupport, LatexIoHandler } from "./LatexIoHandler.tsx";

const equationImages: EquationImageSupport = {
  Dialog: ConvertImageToEquationDialog,
  // A function, so the toggle is read at each call, not once at load.
  isOffered: () => isFeatureEnabled("equationImageRecognition"),
};

/** The handler of LaTeX, which the page registers with `registerEditorHandlers` at start. */
export const conversionHandlers: HandlerFactories = {
  latexIoHandler: (editor) => new LatexIoHandler(editor, equationImages),
};
