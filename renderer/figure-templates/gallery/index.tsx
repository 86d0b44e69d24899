// Scientific figures side by side, for development: `scripts/figures.mjs` takes a picture of this
// page, or start Vite and open it with "?figures=" and what `wantedFigures.ts` reads.
import { createRoot } from "react-dom/client";
import "../../ui/theme.css";
import { figureTemplates } from "../figureTemplates.ts";
import "./gallery.css";
import { PlainFigure } from "./PlainFigure.tsx";
import { getWantedFigures } from "./wantedFigures.ts";

const query = new URLSearchParams(location.search);
document.documentElement.dataset.theme = query.get("theme") ?? "light";

const describe = (parameters: { readonly [key: string]: number }) =>
  Object.entries(parameters).map(([key, value]) => ` ${key} = ${value}`);

createRoot(document.getElementById("root") as HTMLElement).render(
  <main className="figure-gallery">
    {getWantedFigures(query.get("figures") ?? "", figureTemplates).map((figure) => {
      const title = [figure.template.key, ...describe(figure.parameters)].join("");
      return (
        <figure key={title}>
          <PlainFigure {...figure} />
          <figcaption>{title}</figcaption>
        </figure>
      );
    })}
  </main>,
);
