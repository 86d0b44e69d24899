/** What the page runs on and how it was opened, read once when the program loads. */
export const appEnvironment = {
  /** The touch layout, chosen by the user. */
  isMobileOrTablet: () => mobileViewEnabled,
  isCollaboratingTesting: () => address.includes("-collaborating-"),
};

const address = globalThis.location?.href ?? "";
const mobileViewEnabled = readViewMode() === "mobile";

function readViewMode(): string | null {
  try {
    return globalThis.localStorage?.getItem("tolvane-view-mode") ?? null;
  } catch {
    return null;
  }
}
