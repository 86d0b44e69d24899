/*
 * Takes a change from an editor's dialog and, if it is one of preset colors, merges it into the
 * user's general settings through the store.
 */
import type { ComplexUserSettings } from "../model/storeTypes.ts";
import { userSettingsService } from "../services/userSettingsService.ts";
import { appStore } from "./state/appStore.ts";

interface PresetColorsChange {
  readonly type: "preset-colors";
  readonly colors: readonly string[];
}

/** Keeps what a dialog of an editor changed in the user's settings, for all documents. */
export async function saveEditorSettings(change: unknown): Promise<void> {
  const { type, colors } = change as PresetColorsChange;
  // A change of another type is ignored, and the promise still resolves.
  if (type === "preset-colors") await saveComplexSettings({ presetColors: colors });
}

/**
 * Both spreads are needed to keep the other settings. The merge is shallow: a new color list
 * replaces the old one whole.
 */
function saveComplexSettings(changed: ComplexUserSettings): Promise<void> {
  return appStore.dispatch(
    userSettingsService.updateGeneralSettings((settings) => ({
      ...settings,
      complexObject: { ...settings.complexObject, ...changed },
    })),
  );
}
