import { createRoot } from "react-dom/client";
import { AppRoot } from "./AppRoot.tsx";
import { firstFonts } from "./firstFonts.ts";

/**
 * Draws the workspace once the fonts are there, because what is laid out before would be measured
 * wrong. Without one of them the page stands in what there is.
 */
export async function mountAfterFonts(element: HTMLElement): Promise<void> {
  await firstFonts;
  document.getElementById("appLoadingScreen")?.remove();
  createRoot(element).render(
    <AppRoot
      ref={(root) => {
        Object.assign(globalThis, { mathapp: root });
      }}
    />,
  );
}
