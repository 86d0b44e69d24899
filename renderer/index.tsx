/*
 * Joins the parts of the page at load time by handing concrete converters, loaders and handlers to
 * registries that other modules read, so that those need not import them. All of this runs once,
 * from top to bottom, and the registrations come before the bootstrap call, because what mounts
 * there may ask for any of them at once. Some of what is handed over are functions, which look up
 * the open documents or import the figure catalogue only when called. After the start, a keyboard
 * listener and a timer together choose a quiet moment to load the scientific figures.
 */
import "./ui/theme.css";
import { casHandlers } from "./cas/casHandler.tsx";
import { casItemSymbol } from "./cas/casItemSymbol.ts";
import { bibliographyDefinitions } from "./citations/bibliographyDefinitions.tsx";
import { citationHandlers } from "./citations/citationHandler.ts";
import { TypedLatexParser } from "./conversion/reading/TypedLatexParser.ts";
import { plainTextLatexConverter } from "./conversion/writing/PlainTextLatexConverter.ts";
import { registerDiagramServices } from "./diagram/diagramServices.ts";
import { registerShapeLibrary } from "./diagram-shapes/shapeLibrary.ts";
import { diagramDefinitions } from "./diagram-view/diagramDefinitions.tsx";
import { plotHandlers } from "./diagram-view/insertion/plotSelectionHandler.tsx";
import { docCompositeDefinitions } from "./doc-composites/docCompositeDefinitions.ts";
import { docCompositeHandlers } from "./doc-composites/docCompositeHandlers.ts";
import { editorInputHandlers } from "./editor-input/editorInputHandlers.ts";
import { registerEditorHandlers } from "./editor-view/editor/handlers.ts";
import type { EditArea } from "./editor-view/lines/EditArea.tsx";
import type { ViewElement } from "./editor-view/types.ts";
import { conversionHandlers } from "./equation-image/conversionHandlers.ts";
import { figureContent } from "./figures/figureContent.ts";
import { drawingTemplateRegistry } from "./figures/templates/drawingTemplateRegistry.ts";
import { mathCompositeDefinitions } from "./math-composites/mathCompositeDefinitions.ts";
import { scheduler } from "./model/environment/scheduler.ts";
import { mathFontsDataHolder } from "./model/fonts/mathFontsDataHolder.ts";
import { setModelNeighbours } from "./model/records/modelNeighbours.ts";
import type { EditorModel } from "./model/records/types.ts";
import { plotTraceFactory } from "./plot/charts/plotTraceFactory.ts";
import { functionPlotContent } from "./plot/functionPlotContent.tsx";
import { documentPreparer } from "./services/documentPreparer.ts";
import { fontsDataLoader } from "./services/fonts/fontsDataLoader.ts";
import { fontsInfo } from "./services/fonts/fontsInfo.ts";
import { uiThemeController } from "./services/uiThemeController.ts";
import { rendererBootstrap } from "./shell/rendererBootstrap.ts";
import { spellCheckHandlers } from "./spellcheck/spellCheckHandler.tsx";
import { symbolInputHandlers } from "./symbol-input/symbolInputHandlers.ts";
import { symbolRegistry } from "./symbols/symbolRegistry.ts";
import { formatHandlers } from "./toolbar/formatHandlers.ts";

// Where the floors of the page meet: each gets what it needs of a higher one, then the workspace
// mounts.
uiThemeController.start();
// The lists are joined into a single call, so a new family of definitions has to be spread in here
// to be known to the registry.
symbolRegistry.initAll([
  ...mathCompositeDefinitions,
  ...docCompositeDefinitions,
  ...bibliographyDefinitions,
  ...diagramDefinitions,
  casItemSymbol,
]);
registerDiagramServices();
setModelNeighbours({
  // The list of documents is made anew at each call, so a document that was opened or closed since
  // is taken into account.
  writePlainText: (lines, inMathExpression) =>
    plainTextLatexConverter.toLatex(lines, { inMathExpression, documents: listOpenDocuments() }),
  readFormula: (latex, isTyped) =>
    new TypedLatexParser().parse(latex, "MathExpression", { isTyped }),
  readTypedFormula: (text, isDisplayed) =>
    new TypedLatexParser().readTypedFormula(text, isDisplayed),
});

/** A pasted reference names only the id of what it is to, and any document may have that. */
function listOpenDocuments(): readonly EditorModel[] {
  // The models are found through the page itself: the element of a root editor carries its
  // component. An element whose component isn't there yet gives undefined, which the filter drops.
  const areas = document.querySelectorAll<ViewElement<EditArea>>("editarea.root-editor");
  return Array.from(areas, ({ componentInstance: area }) => area?.getModel()).filter(
    (model) => model !== undefined,
  );
}

// The import stands inside the function, so the catalogue is fetched when the source is first
// asked for and doesn't delay the start.
drawingTemplateRegistry.setSource(async () => {
  const { figureCatalogue } = await import("./figure-templates/figureTemplates.ts");
  return figureCatalogue;
});
// The name has to be the same as in the call of loadShape below, which is how the pause finds this
// loader.
documentPreparer.addShapeLoader("scientific-figure", drawingTemplateRegistry.load);
registerShapeLibrary({
  charts: plotTraceFactory,
  figures: figureContent,
  plots: functionPlotContent,
});
registerEditorHandlers({
  ...editorInputHandlers,
  ...formatHandlers,
  ...symbolInputHandlers,
  ...docCompositeHandlers,
  ...citationHandlers,
  ...conversionHandlers,
  ...spellCheckHandlers,
  ...plotHandlers,
  ...casHandlers,
});
mathFontsDataHolder.setFontsInfo(fontsInfo);
mathFontsDataHolder.setFontsDataLoader(fontsDataLoader);
rendererBootstrap.start(document.getElementById("root") as HTMLElement);

// A figure may also be pasted, and then there is no time to wait. Loading them all takes longer than a
// key may, and the page is idle between two letters, too: so this waits until nobody types.
const typingPause = scheduler.createLaterRunObject("latest", 3000);
const loadFiguresInPause = () =>
  typingPause.later(() => {
    // Removed before the load, so that later keys start no further wait. The capture flag has to
    // match that of the registration, or the listener would stay.
    removeEventListener("keydown", loadFiguresInPause, { capture: true });
    documentPreparer.loadShape("scientific-figure");
  });
addEventListener("keydown", loadFiguresInPause, { capture: true });
// Starts the first wait without a key, so the figures also load for somebody who only reads. A key
// after 2 seconds moves the load from 3 to about 5 seconds.
loadFiguresInPause();
