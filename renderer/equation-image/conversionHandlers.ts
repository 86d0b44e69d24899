/*
 * Connects the LaTeX handler with the dialog that converts images, and adds the handler's type to
 * the editor's interface by declaration merging.
 */
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { type EquationImageSupport, LatexIoHandler } from "../latex-dialogs/LatexIoHandler.tsx";
import { ConvertImageToEquationDialog } from "./ConvertImageToEquationDialog.tsx";
import { isFeatureEnabled } from "./featureToggles.ts";

const equationImages: EquationImageSupport = {
  Dialog: ConvertImageToEquationDialog,
  // A function, so the toggle is read at each call and not once at load.
  isOffered: () => isFeatureEnabled("equationImageRecognition"),
};

/** The handler of LaTeX, which the page registers with `registerEditorHandlers` at start. */
export const conversionHandlers = {
  latexIoHandler: (editor) => new LatexIoHandler(editor, equationImages),
} satisfies FloorHandlers;

declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof conversionHandlers> {}
}
