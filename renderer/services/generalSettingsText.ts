import { logService } from "../model/environment/logService.ts";
import { isRecord } from "../model/records/isRecord.ts";
import { parseForeignJson, stringifyWithoutNotes } from "../model/records/savedDocument.ts";
import type {
  ComplexUserSettings,
  GeneralSettings,
  StoredGeneralSettings,
} from "../model/records/storeTypes.ts";

/** `complexObject` is a record in the page and JSON text everywhere else; only this knows both. */
export const generalSettingsText = {
  unpack: (settings: StoredGeneralSettings | null | undefined): GeneralSettings => ({
    ...settings,
    complexObject: readComplexObject(settings?.complexObject),
  }),

  pack: (settings: GeneralSettings): StoredGeneralSettings => ({
    ...settings,
    complexObject: stringifyWithoutNotes(settings.complexObject),
  }),
};

/** Damaged text costs the user these settings, never the start. */
function readComplexObject(text: string | null | undefined): ComplexUserSettings {
  try {
    const value = text ? parseForeignJson(text) : undefined;
    if (isRecord(value)) return value;
  } catch (error) {
    logService.error(error);
  }
  return {
    inputShortcuts: undefined,
    defaultPageInformation: undefined,
    customLanguageSettings: undefined,
  };
}
