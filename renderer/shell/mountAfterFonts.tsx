import { createRoot } from "react-dom/client";
import { AppRoot } from "./AppRoot.tsx";

/** Of `public/startFonts.js`, which asks for the fonts before this script is there. */
declare const startFonts: Promise<unknown>;

const longestWait = 5000;

/**
 * Draws the workspace once the fonts are there, because what is laid out before would be measured
 * wrong. A font that doesn't come ends the wait: then the page stands in what there is.
 */
export async function mountAfterFonts(element: HTMLElement): Promise<void> {
  await Promise.race([startFonts, new Promise((resolve) => setTimeout(resolve, longestWait))]);
  document.getElementById("appLoadingScreen")?.remove();
  createRoot(element).render(
    <AppRoot
      ref={(root) => {
        Object.assign(globalThis, { mathapp: root });
      }}
    />,
  );
}
