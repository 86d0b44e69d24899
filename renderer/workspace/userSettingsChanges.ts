/*
 * Turns one change from an editor into a new settings record, chosen by the type of the change.
 * The given settings are not modified, and fields that the change does not name are carried over.
 * It only computes the record; storing it is up to the caller.
 */
import type { UserSettingsChange } from "../editor-view/types.ts";
import type { ComplexUserSettings } from "../model/records/storeTypes.ts";

/** Puts what the user chose in an editor into the user's settings. */
export const userSettingsChanges = {
  apply(settings: ComplexUserSettings, change: UserSettingsChange): ComplexUserSettings {
    switch (change.type) {
      case "preset-colors":
        return { ...settings, presetColors: change.colors };
      case "list-defaults":
        return { ...settings, liDefaults: change.liDefaults };
      case "custom-languages":
        return { ...settings, customLanguageSettings: change.languages };
      case "default-page-section": {
        const { pageSection } = change;
        const { defaultPageInformation: page } = settings;
        // Two levels are copied, so the other page settings and `theoremInfo` survive. Without a
        // stored default page, the spreads add nothing and the section stands alone.
        const pageSettings = { ...page?.pageSettings, pageSection };
        return { ...settings, defaultPageInformation: { ...page, pageSettings } };
      }
      case "default-theorems": {
        const { theoremInfo } = change;
        const page = settings.defaultPageInformation;
        return { ...settings, defaultPageInformation: { ...page, theoremInfo } };
      }
      // Unlike the two cases above, this replaces the default page as a whole, and nothing of the
      // old one is merged in.
      case "default-page": {
        const { pageSettings, theoremInfo } = change;
        return { ...settings, defaultPageInformation: { pageSettings, theoremInfo } };
      }
      case "ignored-words": {
        const { ignoreWords } = change;
        return { ...settings, spellCheckInfo: { ...settings.spellCheckInfo, ignoreWords } };
      }
      case "input-shortcuts":
        return { ...settings, inputShortcuts: change.inputShortcuts };
    }
  },
};
