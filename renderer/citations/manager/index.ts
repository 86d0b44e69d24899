// What the page loads with the first dialog of a bibliography or a citation.
export { BibCitesSelect } from "./BibCitesSelect.tsx";
export { BibManager } from "./BibManager.tsx";
export { BibRenderer } from "./BibRenderer.ts";
export { bibAllUpdater } from "./bibAllUpdater.ts";
export { citationEngine } from "./citationEngine.ts";
export { cslLoader } from "./cslLoader.ts";
