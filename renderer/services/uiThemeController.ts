export type UiTheme = "light" | "dark" | "system";

/** The page's first script reads the same key, before any style is there. */
const storageKey = "tolvane.ui-theme";

/** The theme of the application itself; the colours of documents are theirs. */
class UiThemeController {
  private preference: UiTheme = "light";
  private media: MediaQueryList | undefined;
  private started = false;

  start() {
    if (this.started) return;
    this.started = true;
    this.preference = readStoredTheme();
    this.media = globalThis.matchMedia?.("(prefers-color-scheme: dark)");
    this.media?.addEventListener("change", this.onSystemChange);
    addEventListener("storage", this.onStorageChange);
    this.apply();
  }

  stop() {
    if (!this.started) return;
    this.started = false;
    this.media?.removeEventListener("change", this.onSystemChange);
    removeEventListener("storage", this.onStorageChange);
  }

  getPreference(): UiTheme {
    return this.preference;
  }

  setPreference(preference: UiTheme) {
    this.start();
    this.preference = preference;
    try {
      localStorage.setItem(storageKey, preference);
    } catch {
      // It holds for this page at least.
    }
    this.apply();
  }

  private apply() {
    const isDark =
      this.preference === "dark" || (this.preference === "system" && this.media?.matches);
    document.documentElement.dataset.uiTheme = isDark ? "dark" : "light";
  }

  private readonly onSystemChange = () => {
    if (this.preference === "system") this.apply();
  };

  /** Another page changed the theme, or emptied the whole storage (an event without a key). */
  private readonly onStorageChange = ({ key, newValue }: StorageEvent) => {
    if (key !== null && key !== storageKey) return;
    this.preference = isUiTheme(newValue) ? newValue : "light";
    this.apply();
  };
}

export const uiThemeController = new UiThemeController();

export function isUiTheme(value: unknown): value is UiTheme {
  return value === "light" || value === "dark" || value === "system";
}

function readStoredTheme(): UiTheme {
  try {
    const stored = localStorage.getItem(storageKey);
    return isUiTheme(stored) ? stored : "light";
  } catch {
    return "light";
  }
}
