/*
 * Holds one shortcut matcher and refills it from the input shortcuts in the settings. An update
 * keeps the same matcher object, so whoever took it from getShortcutMatcher earlier goes on with
 * the new shortcuts.
 */
import type { ShortcutMatcher } from "../editor-view/types.ts";
import { createShortcutMatcher } from "../model/shortcutMatcher.ts";
import type { GeneralSettings } from "../model/storeTypes.ts";

type Settings = Partial<GeneralSettings>;
type Shortcuts = Parameters<ReturnType<typeof createShortcutMatcher>["setShortcutModels"]>[0];

/** Gives typing the built-in shortcuts, such as "->", and those of the user's settings. */
export class ShortcutManagerHandler {
  private readonly shortcutMatcher = createShortcutMatcher();

  /**
   * Anything but an array, a missing setting included, counts as no shortcuts.
   */
  getShortcuts(settings: Settings): Shortcuts {
    const shortcuts = settings.complexObject?.inputShortcuts;
    return Array.isArray(shortcuts) ? shortcuts : [];
  }

  updateSingleShortcutService(settings: Settings): void {
    this.shortcutMatcher.setShortcutModels(this.getShortcuts(settings));
  }

  getShortcutMatcher = (): ShortcutMatcher => this.shortcutMatcher;
}
