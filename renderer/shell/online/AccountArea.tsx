/*
 * Shows the account section in the header and the login prompt for anonymous users, loading the
 * code of each only when it is needed. Both draw nothing while the account feature is disabled or
 * the start-up data is missing. They pass on saving functions bound to the application store, so
 * the account code needs no access to it.
 */
import { logService } from "../../model/environment/logService.ts";
import { envSettings } from "../../services/envSettings.ts";
import { LazyView } from "../../ui/controls/LazyView.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { documentSaveAction, requestSaveDocument } from "../../workspace/documentSaveAction.ts";
import { StateView } from "../../workspace/StateView.tsx";
import type { AppState } from "../../workspace/types.ts";

/**
 * Taken off the store once, as saveAll below needs both as plain functions.
 */
const { dispatch, getState } = appStore;
/**
 * Defined outside the components, so that each render passes LazyView the same function.
 */
const loadSection = () => import("../../accounts/AccountSection.tsx");
const loadPrompt = () => import("../../accounts/SidebarLoginPrompt.tsx");

/** Nobody, until the start-up data told who it is. */
const selectUser = ({ user, common }: AppState) => (common.isInitialized ? user : undefined);

/** The user's place in the header. */
export function AccountArea() {
  if (envSettings.accountFeatureDisabled()) return null;
  return (
    <StateView select={selectUser}>
      {(user) =>
        user && (
          <LazyView load={loadSection}>
            {(accounts) =>
              accounts && (
                <accounts.AccountSection
                  isAnonymous={user.isAnonymous}
                  userDetail={user}
                  requestSaveDocument={saveDocument}
                  saveAllWork={saveAllWork}
                />
              )
            }
          </LazyView>
        )
      }
    </StateView>
  );
}

/** Below the one document of somebody unknown. */
export function LoginPrompt() {
  if (envSettings.accountFeatureDisabled()) return null;
  return (
    <StateView select={selectUser}>
      {(user) =>
        user?.isAnonymous && (
          <LazyView load={loadPrompt}>
            {(accounts) =>
              accounts && <accounts.SidebarLoginPrompt show requestSaveDocument={saveDocument} />
            }
          </LazyView>
        )
      }
    </StateView>
  );
}

/** A failure shows in the tab. */
function saveDocument() {
  // The caller gets no promise and can't tell whether the save succeeded.
  dispatch(requestSaveDocument()).catch(logService.info);
}

/**
 * Unlike saveDocument it is awaited by its caller: it resolves only when saveAll reports success
 * and rejects otherwise, so that what follows can be held back while work is unsaved.
 */
async function saveAllWork() {
  if (await documentSaveAction.saveAll(dispatch, getState)) return;
  throw new Error("A document could not be saved. Its tab tells why.");
}
