/*
 * Draws the share dialog for a document or a directory while the store's state holds a request for
 * one. Two selectors look for the request, one for each kind of node, and a falsy result draws
 * nothing. LazyView is given the loader of the dialog's module and hands back the module or a
 * failure flag. After a failed load the user gets a message, and closing it empties the request in
 * the store.
 */
import { envSettings } from "../../services/envSettings.ts";
import { LazyView } from "../../ui/controls/LazyView.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { documentStateSelectors } from "../../workspace/documentStateSelectors.ts";
import { StateView } from "../../workspace/StateView.tsx";
import { customDocuments } from "../../workspace/stateChanges.ts";
import { LoadFailure } from "./LoadFailure.tsx";

const { hasClassroomInfo, selectShareRequestDirectory, selectShareRequestDocument } =
  documentStateSelectors;
const { dispatch, getState } = appStore;
/**
 * The import runs when the loader is called, so the dialog's code doesn't load with the shell.
 * Outside the component, the loader is also the same function in each render.
 */
const loadDocumentDialog = () => import("../../accounts/sharing/ShareDocumentDialog.tsx");
const loadDirectoryDialog = () => import("../../accounts/sharing/ShareDirectoryDialog.tsx");

/** The dialog for the node that the state's share request names. */
export function ShareDialogs() {
  if (envSettings.shareFeatureDisabled()) return null;
  return (
    <>
      <StateView select={selectShareRequestDocument}>
        {(document) =>
          document && (
            <LazyView load={loadDocumentDialog}>
              {(sharing, hasFailed) =>
                sharing ? (
                  <sharing.ShareDocumentDialog
                    document={document}
                    isLTIUser={hasClassroomInfo(getState())}
                    dispatch={dispatch}
                  />
                ) : (
                  hasFailed && <LoadFailure title="Share" onClose={endRequest} />
                )
              }
            </LazyView>
          )
        }
      </StateView>
      <StateView select={selectShareRequestDirectory}>
        {(directory) =>
          directory && (
            <LazyView load={loadDirectoryDialog}>
              {(sharing, hasFailed) =>
                sharing ? (
                  <sharing.ShareDirectoryDialog sharedNodeInfo={directory} dispatch={dispatch} />
                ) : (
                  hasFailed && <LoadFailure title="Share" onClose={endRequest} />
                )
              }
            </LazyView>
          )
        }
      </StateView>
    </>
  );
}

/**
 * The spread carries over the other fields, so only the request is dropped.
 */
const endRequest = () =>
  dispatch(customDocuments((state) => ({ ...state, shareRequestInfo: null })));
