import "./ui/theme.css";
import { bibliographyDefinitions } from "./citations/bibliographyDefinitions.tsx";
import { conversionHandlers } from "./conversion/conversionHandlers.ts";
import { diagramDefinitions } from "./diagram/diagramDefinitions.tsx";
import { registerDiagramServices } from "./diagram/diagramServices.ts";
import { registerShapeLibrary } from "./diagram-shapes/shapeLibrary.ts";
import { docCompositeDefinitions } from "./doc-composites/docCompositeDefinitions.ts";
import { docCompositeHandlers } from "./doc-composites/docCompositeHandlers.ts";
import { editorInputHandlers } from "./editor-input/editorInputHandlers.ts";
import { registerEditorHandlers } from "./editor-view/handlers.ts";
import { figureCatalogue } from "./figure-templates/figureTemplates.ts";
import { drawingTemplateRegistry } from "./figures/drawingTemplateRegistry.ts";
import { figureContent } from "./figures/figureContent.ts";
import { formatHandlers } from "./format/formatHandlers.ts";
import { mathCompositeDefinitions } from "./math-composites/mathCompositeDefinitions.ts";
import { mathFontsDataHolder } from "./model/mathFontsDataHolder.ts";
import { plotTraceFactory } from "./plot/charts/plotTraceFactory.ts";
import { functionPlotContent } from "./plot/functionPlotContent.tsx";
import { plotHandlers } from "./plot/insertion/plotSelectionHandler.tsx";
import { fontCssLoader } from "./services/fonts/fontCssLoader.ts";
import { fontsDataLoader } from "./services/fonts/fontsDataLoader.ts";
import { fontsInfo } from "./services/fonts/fontsInfo.ts";
import { uiThemeController } from "./services/uiThemeController.ts";
import { rendererBootstrap } from "./shell/rendererBootstrap.ts";
import { spellCheckHandlers } from "./spellcheck/spellCheckHandler.tsx";
import { symbolInputHandlers } from "./symbol-input/symbolInputHandlers.ts";
import { symbolRegistry } from "./symbols/symbolRegistry.ts";

// Where the floors of the page meet: each gets what it needs of a higher one, then the workspace
// mounts.
uiThemeController.start();
symbolRegistry.initAll([
  ...mathCompositeDefinitions,
  ...docCompositeDefinitions,
  ...bibliographyDefinitions,
  ...diagramDefinitions,
]);
registerDiagramServices();
drawingTemplateRegistry.setCatalogue(figureCatalogue);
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
  ...conversionHandlers,
  ...spellCheckHandlers,
  ...plotHandlers,
});
mathFontsDataHolder.setFontsInfo(fontsInfo);
mathFontsDataHolder.setFontsDataLoader(fontsDataLoader);
rendererBootstrap.start(document.getElementById("root") as HTMLElement);
fontCssLoader.scheduleEarlyLoading();
