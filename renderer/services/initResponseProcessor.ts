import type { InitAnswer, InitResponse } from "../model/records/storeTypes.ts";
import { generalSettingsText } from "./generalSettingsText.ts";
import { isUiTheme, uiThemeController } from "./uiThemeController.ts";

export const initResponseProcessor = {
  /** Makes the start-up data fit to be read, and takes over the theme of a user who is known. */
  processInitResponse(answer: InitAnswer): InitResponse {
    const { user, tree } = answer;
    const settings = {
      ...user.settings,
      generalSettings: generalSettingsText.unpack(user.settings?.generalSettings),
    };
    const { uiTheme } = settings.generalSettings.complexObject;
    if (!user.isAnonymous && isUiTheme(uiTheme)) uiThemeController.setPreference(uiTheme);
    return {
      ...answer,
      user: { ...user, settings },
      isFirstLoginAndNoDocument: user.isFirstLogin && tree.documents.length === 1,
    };
  },
};
