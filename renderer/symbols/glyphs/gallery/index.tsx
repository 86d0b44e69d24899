// Every stretchy symbol in all math font families, for development: start Vite and open this
// folder's page; "#Fira" shows one family alone.
import { createRoot } from "react-dom/client";
import { listMathFontFamilies } from "../../../model/fonts/mathFontFamilies.ts";
import { fontCssLoader } from "../../../services/fonts/fontCssLoader.ts";
import "../../../ui/theme.css";
import { GlyphSheet } from "./GlyphSheet.tsx";

const wanted = location.hash.slice(1);
const families = listMathFontFamilies().filter(({ id }) => !wanted || id === wanted);
await fontCssLoader.loadFontsCssWith(families.map(({ id }) => id));
await document.fonts.load("16px Asana-Math");

createRoot(document.getElementById("root") as HTMLElement).render(
  families.map((family) => <GlyphSheet key={family.id} family={family} />),
);
