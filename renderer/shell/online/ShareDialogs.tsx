import { envSettings } from "../../services/envSettings.ts";
import { customDocuments } from "../../services/stateChanges.ts";
import { ConfirmDialog } from "../../ui/ConfirmDialog.tsx";
import { LazyView } from "../../ui/LazyView.tsx";
import { modalService } from "../../ui/modalService.tsx";
import { appStore } from "../state/appStore.ts";
import { documentStateSelectors } from "../state/documentStateSelectors.ts";
import { StateView } from "../state/StateView.tsx";

const { hasClassroomInfo, selectShareRequestDirectory, selectShareRequestDocument } =
  documentStateSelectors;
const { dispatch, getState } = appStore;
const loadDocumentDialog = () => import("../../accounts/sharing/ShareDocumentDialog.tsx");
const loadDirectoryDialog = () => import("../../accounts/sharing/ShareDirectoryDialog.tsx");
const Modal = modalService.getModalDialog();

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
                  hasFailed && <LoadFailure />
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
                  hasFailed && <LoadFailure />
                )
              }
            </LazyView>
          )
        }
      </StateView>
    </>
  );
}

function LoadFailure() {
  return (
    <Modal show>
      <ConfirmDialog
        show
        title="Share"
        buttonType="Close"
        label="The sharing dialog could not be loaded. Please check your connection and try again."
        onClose={() => dispatch(customDocuments((state) => ({ ...state, shareRequestInfo: null })))}
      />
    </Modal>
  );
}
