// What the parts of an editor and its dialogs for LaTeX hand to each other.

import type { LineModel } from "../model/records/types.ts";
import type { TikzArchiveAsset, TikzExportSummary, TikzNodeSettings } from "../tikz/types.ts";

/**
 * What can be made of a document, as menus and dialogs ask for it:
 * - "latex-latex": a LaTeX document
 * - "latex": plain text, with its formulas as LaTeX
 * - "bbcode": text for forums
 * - "text-only": the words alone
 *
 * What its converter tells the blocks is their `TextType`.
 */
export type ConverterType = "latex-latex" | "latex" | "bbcode" | "text-only";

/** A text that somebody wants shown in the export dialog. */
export interface ExportDialogRequest {
  readonly latex: string;
  /** The same formula in MathML, to choose in place of the LaTeX. */
  readonly mathml?: string | undefined;
  /** The text is one diagram as TikZ. */
  readonly isDiagram?: boolean | undefined;
  readonly tizkNodeSettings?: TikzNodeSettings | undefined;
  readonly tikzExportSummary?: TikzExportSummary | undefined;
  /** The files that a converted document refers to. */
  readonly assets?: readonly TikzArchiveAsset[] | undefined;
  /** Sentences about what the text lacks. */
  readonly omissions?: readonly string[] | undefined;
  /** For the preamble, besides the packages. */
  readonly definitions?: readonly string[] | undefined;
  readonly handler?: ExportReloadHandler | undefined;
}

interface ExportReloadHandler {
  /** Writes the diagram anew, as the settings say. */
  onReloadDiagramLatex?(settings: TikzNodeSettings): void;
  /** Writes the text anew, with blanks as they are or as commands, and asks for the dialog again. */
  onReloadLatex?(ignoreSpace: boolean): void;
}

/** The dialog that asks what to do with such an image. A text that a callback returns is an error
 * to show; the dialog stays open then. */
export interface EquationImageDialogProps {
  readonly image: File;
  readonly forMathMode: boolean;
  readonly onInsert: (lines: readonly LineModel[]) => string | undefined;
  readonly onImage: () => string | undefined;
  readonly onClose: () => void;
}
