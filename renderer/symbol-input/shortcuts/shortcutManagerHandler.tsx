/*
 * Connects the shortcuts in the user's settings with typing and with the dialog that edits them.
 * One matcher is filled from the settings by updateSingleShortcutService and handed out by
 * getShortcutMatcher. The dialog appears when the target renders this handler, and its list goes
 * out through onUserSettingsChange. Saving does not touch the matcher, which takes a new list at
 * the next updateSingleShortcutService.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { createShortcutMatcher } from "../../model/edit/shortcutMatcher.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type { ShortcutMatcher, UserShortcut } from "../../model/records/types.ts";
import { ShortcutManagerDialog } from "./ShortcutManagerDialog.tsx";

type Settings = Partial<GeneralSettings>;

/** Gives typing the built-in shortcuts, such as "->", and the user's own, and lets the user change
 * those. */
export class ShortcutManagerHandler extends EditorHandler {
  private readonly shortcutMatcher = createShortcutMatcher();

  /**
   * Anything but an array counts as no shortcuts. Entries that fail isShortcut reach neither the
   * matcher nor the dialog.
   */
  getShortcuts(settings: Settings): readonly UserShortcut[] {
    const shortcuts = settings.complexObject?.inputShortcuts;
    return Array.isArray(shortcuts) ? shortcuts.filter(isShortcut) : [];
  }

  updateSingleShortcutService(settings: Settings): void {
    // Refills the same matcher object, so whoever holds it needs no new reference.
    this.shortcutMatcher.setShortcutModels(this.getShortcuts(settings));
  }

  getShortcutMatcher = (): ShortcutMatcher => this.shortcutMatcher;

  showShortcutManager = (): void => this.target.requestRender(this);

  private readonly close = (): void => this.target.closeRender(this);

  private readonly save = async (inputShortcuts: readonly UserShortcut[]): Promise<void> => {
    const { onUserSettingsChange } = this.target.props;
    // In an async method this rejects the promise, and the dialog then stays open with its message
    // that saving failed.
    if (!onUserSettingsChange) throw new Error("The user's settings can't be changed here.");
    await onUserSettingsChange({ type: "input-shortcuts", inputShortcuts });
  };

  render(): ReactNode {
    const settings = this.target.getMathTypeSettings();
    return (
      <ShortcutManagerDialog
        shortcuts={this.getShortcuts(settings)}
        mtSettings={settings}
        onSave={this.save}
        onClose={this.close}
      />
    );
  }
}

/** Settings come from outside; one damaged entry must not take the others with it. */
function isShortcut(item: unknown): item is UserShortcut {
  // Null and undefined become an empty object first, as destructuring them would throw.
  const { id, shortcut } = (item ?? {}) as Partial<UserShortcut>;
  if (typeof id !== "string" || !shortcut) return false;
  // A hot-key passes by its type; with another type, sequence must be a string, so { type:
  // "char-sequence" } alone is rejected.
  return shortcut.type === "hot-key" || typeof shortcut.sequence === "string";
}
