/*
 * Shows a share button in the header for a document that the signed-in user owns. A click shares
 * nothing yet: it writes a shareRequestInfo with the document's id into the state, and the share
 * dialogs take it from there.
 */
import { envSettings } from "../../services/envSettings.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { documentStateSelectors } from "../../workspace/documentStateSelectors.ts";
import { StateView } from "../../workspace/StateView.tsx";
import { customDocuments } from "../../workspace/stateChanges.ts";
import type { AppState } from "../../workspace/types.ts";

/** Shares the open document, if it is the user's own. */
export function ShareButton() {
  // All three settings must agree. They are read on render and not through StateView, so a later
  // change shows only when the button is drawn again.
  const isOffered =
    !envSettings.shareFeatureDisabled() &&
    envSettings.isColEnabled() &&
    envSettings.supportShowProminentShareButton();
  if (!isOffered) return null;
  return (
    <StateView select={selectOwnDocumentId}>
      {(id, dispatch) =>
        id && (
          <Button
            variant="header"
            className="header-share"
            onClick={() =>
              dispatch(
                customDocuments((state) => ({
                  ...state,
                  shareRequestInfo: { id, type: "document" },
                })),
              )
            }
          >
            <SidebarIcon name="share" />
            Share
          </Button>
        )
      }
    </StateView>
  );
}

/**
 * Gives the id only if sharing makes sense, and undefined hides the button. Documents of others,
 * history versions and course documents are ruled out, and so are anonymous users and those with
 * ltiInfo, whatever the document.
 */
function selectOwnDocumentId(state: AppState): string | undefined {
  const { user } = state;
  const document = documentStateSelectors.activeTab(state)?.loadedDoc;
  const isOwn = document && !document.notOwner && !document.historyInfo && !document.ltiContext;
  return isOwn && !user.isAnonymous && !user.ltiInfo ? document.id : undefined;
}
