// Scientific figures side by side, for development: `scripts/figures.mjs` takes a picture of this
// page, or start Vite and open it with "?figures=" and what `wantedFigures.ts` reads.
import { createRoot } from "react-dom/client";
import "../../ui/theme.css";
import { registerDiagramServices } from "../../diagram/diagramServices.ts";
import { registerShapeLibrary } from "../../diagram-shapes/shapeLibrary.ts";
import { diagramDefinitions } from "../../diagram-view/diagramDefinitions.tsx";
import { figureContent } from "../../figures/figureContent.ts";
import { drawingTemplateRegistry } from "../../figures/templates/drawingTemplateRegistry.ts";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { figureCatalogue } from "../figureTemplates.ts";
import { GalleryFigure } from "./GalleryFigure.tsx";
import "./gallery.css";
import { getWantedFigures } from "./wantedFigures.ts";

const query = new URLSearchParams(location.search);
const theme = query.get("theme") ?? "light";
// The page takes the theme as written in the query, while the editors are dark only if it is
// exactly "dark".
document.documentElement.dataset.theme = theme;

// The registries are filled before the first render, because `GalleryFigure` looks up its diagram
// block in `symbolRegistry` while rendering.
symbolRegistry.initAll([...mathCompositeDefinitions, ...diagramDefinitions]);
registerDiagramServices();
registerShapeLibrary({ figures: figureContent });
// The source has to be set before `load`, and `load` is awaited so that the templates are there
// when `list` is called below.
drawingTemplateRegistry.setSource(async () => figureCatalogue);
await drawingTemplateRegistry.load();

/**
 * Each part brings its own leading space, so joining them without a separator gives titles such as
 * "free-body count = 4 body = 1".
 */
const describe = (parameters: { readonly [key: string]: number }) =>
  Object.entries(parameters).map(([key, value]) => ` ${key} = ${value}`);

/**
 * An unknown figure name throws here, before the root is created, so nothing is rendered then.
 */
const figures = getWantedFigures(query.get("figures") ?? "", drawingTemplateRegistry.list());
createRoot(document.getElementById("root") as HTMLElement).render(
  <main className="figure-gallery">
    {figures.map((figure) => {
      const title = [figure.template.key, ...describe(figure.parameters)].join("");
      return (
        <figure key={`${title} ${figure.scale}`}>
          <GalleryFigure {...figure} isDark={theme === "dark"} />
          <figcaption>{title}</figcaption>
        </figure>
      );
    })}
  </main>,
);
