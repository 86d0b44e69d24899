import { fullLatexConverter } from "../conversion/writing/FullLatexConverter.ts";
import { findDefinitions } from "../conversion/writing/latexSignDefinitions.ts";
import type { DiagramBlock } from "../diagram/types.ts";
import { systemClipboard } from "../editor-input/clipboard/systemClipboard.ts";
import type { MathTypeFuncs } from "../editor-view/types.ts";
import type { ConvertOptions } from "../symbols/types.ts";
import { diagramTikzWriter } from "./diagramTikzWriter.ts";
import { tikzExportSummary } from "./tikzExportSummary.ts";
import type { TikzNodeSettings } from "./types.ts";

/** Copies a diagram as TikZ, or shows it in the export dialog, which may ask for it once more. */
export function requestTikzExport(
  block: DiagramBlock,
  editor: MathTypeFuncs,
  toClipboard: boolean,
  tizkNodeSettings: TikzNodeSettings = {},
): void {
  const headers = new Map<string, string>();
  const options: ConvertOptions = {
    headers,
    textType: "latex-latex",
    theoremInfo: editor.getTheoremInfo(),
    documents: editor.getDocumentEditor().getDocuments(),
    mathTypeHtml: editor.getMathTypeHtmlElement() ?? undefined,
    pageSettings: editor.getPageSettings(),
  };
  const { latex: picture, summary } = diagramTikzWriter.exportPicture(
    block,
    options,
    fullLatexConverter,
    tizkNodeSettings,
  );
  // What the texts of the picture need has to come along
  const definitions = [...headers.values(), ...findDefinitions(picture).values()];
  const latex = definitions.map((definition) => `${definition}%\n`).join("") + picture;
  if (!toClipboard) {
    editor.requestExportDialog?.({
      // The dialog shows as long as there is a text.
      latex: latex || " ",
      isDiagram: true,
      tizkNodeSettings,
      tikzExportSummary: summary,
      handler: {
        onReloadDiagramLatex: (settings) => requestTikzExport(block, editor, false, settings),
      },
    });
  } else {
    copyPicture(latex, tikzExportSummary.describeSummary(summary), editor);
  }
}

function copyPicture(latex: string, missing: string, { showMessage }: MathTypeFuncs): void {
  // An empty text would take the place of what was copied before.
  if (!latex) showMessage(missing || "There is nothing to copy.", "warning");
  else if (!systemClipboard.writeTextNow(latex)) {
    showMessage("The clipboard can't be written to.", "error");
  } else if (missing) showMessage(`TikZ copied! ${missing}`, "warning");
  else showMessage("TikZ copied!", "info", 2000);
}
