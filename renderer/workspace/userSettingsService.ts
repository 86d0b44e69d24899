import {
  type GeneralSettings,
  type HideQuickToolBarBody,
  storePaths,
} from "../model/records/storeTypes.ts";
import { generalSettingsText } from "../services/generalSettingsText.ts";
import { httpClient, type ManagedError } from "../services/httpClient.ts";
import { customUser } from "./stateChanges.ts";
import type { DeferredOperation, GetState, UserState } from "./types.ts";

let lastWrite: Promise<unknown> = Promise.resolve();

/**
 * The store keeps the general settings as one record, so a change of one field writes them all.
 * Writes run one after another, each on what the one before left: two dialogs can't undo each
 * other. The state follows once the store has the record; a refusal is a `ManagedError`.
 */
export const userSettingsService = {
  updateGeneralSettings:
    (change: (settings: GeneralSettings) => GeneralSettings): DeferredOperation<Promise<void>> =>
    (dispatch, getState) =>
      afterOtherWrites(async () => {
        const generalSettings = change(readGeneralSettings(getState));
        await httpClient.httpPut(
          storePaths.generalSettings,
          generalSettingsText.pack(generalSettings),
        );
        dispatch(customUser((user) => withSettings(user, { generalSettings })));
      }),

  /** The bar follows at once, also when the store can't keep the choice. */
  setHideQuickToolBar:
    (hideQuickToolBar: boolean): DeferredOperation<Promise<void>> =>
    (dispatch) => {
      dispatch(customUser((user) => withSettings(user, { hideQuickToolBar })));
      const body: HideQuickToolBarBody = { hideQuickToolBar };
      return afterOtherWrites(async () => {
        await httpClient.httpPut(storePaths.hideQuickToolBar, body);
      });
    },
};

function afterOtherWrites<Result>(write: () => Promise<Result>): Promise<Result> {
  const result = lastWrite.then(write);
  lastWrite = result.catch(() => {});
  return result;
}

/** Before the start-up data is there, a write would put defaults in the place of what is stored. */
function readGeneralSettings(getState: GetState): GeneralSettings {
  const { loading, settings } = getState().user;
  if (loading || !settings.generalSettings) {
    const error: ManagedError = {
      isManaged: true,
      status: 0,
      message: "Your settings are not loaded, so they can't be changed now",
    };
    throw error;
  }
  return settings.generalSettings;
}

function withSettings(user: UserState, settings: UserState["settings"]): UserState {
  return { ...user, settings: { ...user.settings, ...settings } };
}
