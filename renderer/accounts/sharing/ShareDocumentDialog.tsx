/*
 * Lists the ways to share one document and carries out the chosen one. Each link option is a
 * `ShareKind`, which selects the fields to read, the service call and the actions to dispatch. A
 * tick runs through the dialog's `run` to the thunk made by `share`: first the service, then the
 * link and the flag in the state, and for the realtime kinds the collaboration of an open tab.
 * Sharing with the instructor takes a shorter path through `ltiApi`.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { documentSaveAction } from "../../workspace/documentSaveAction.ts";
import { findTab } from "../../workspace/documentStateSelectors.ts";
import type { Dispatch, GetState } from "../../workspace/types.ts";
import { isWebLink } from "../answerReader.ts";
import { ltiApi } from "../classroom/ltiApi.ts";
import { ShareDialog } from "./ShareDialog.tsx";
import { ShareOptionRow } from "./ShareOptionRow.tsx";
import { type ShareKind, shareService } from "./shareService.ts";

/**
 * Each link kind has a pair of fields here, a link and a flag. They are optional, and `readOption`
 * takes a missing flag as not shared.
 */
interface SharedDocumentInfo {
  readonly id: string;
  readonly name?: string | undefined;
  readonly generatedLink?: string | undefined;
  readonly isShared?: boolean | undefined;
  readonly fullAccessRealtimeLink?: string | undefined;
  readonly isFullAccessRealtimeShared?: boolean | undefined;
  readonly readonlyRealtimeLink?: string | undefined;
  readonly isReadonlyRealtimeShared?: boolean | undefined;
  readonly isLTISharedToIns?: boolean | undefined;
  readonly isLTIStudent: boolean;
}

interface ShareDocumentDialogProps {
  readonly document: SharedDocumentInfo;
  /** Documents of a course aren't edited together. */
  readonly isLTIUser: boolean;
  readonly dispatch: Dispatch;
}

/** Opens a document to others: by a link to its text, to its editing, or to the instructor. */
export function ShareDocumentDialog(props: ShareDocumentDialogProps) {
  const { document, isLTIUser, dispatch } = props;
  const { id, name = "", isLTIStudent, isLTISharedToIns = false } = document;
  // The flag is dispatched after the service has answered, so a failed request leaves the option
  // as it was.
  const shareToInstructor = async (isShared: boolean) => {
    await (isShared ? ltiApi.shareStdToIns(id) : ltiApi.unshareStdToIns(id));
    dispatch({ type: "documents_updateSharedToIns", id, isShared });
  };
  return (
    <ShareDialog title="Share document" heading={`Document: ${name}`} dispatch={dispatch}>
      {(isProgressing, run) => {
        // Draws the row for one kind. The snapshot differs from the realtime kinds in two ways: it
        // has no experiment icon, and it gets embed code once its link passes `isWebLink`.
        const renderOption = (kind: ShareKind, words: string) => {
          const { link, isShared } = readOption(document, kind);
          const isSnapshot = kind === "snapshot";
          return (
            <ShareOptionRow
              checkboxText={
                <>
                  Share as <b className="share-kind">{words}</b> via link
                  {!isSnapshot && <ExperimentIcon />}
                </>
              }
              isShared={isShared}
              generatedLink={link}
              embeddedGeneratedLink={isSnapshot && isWebLink(link) ? getEmbedCode(link) : undefined}
              isProgressing={isProgressing}
              requestShare={(shared) =>
                run(
                  () => dispatch(share(document, kind, shared)),
                  shared ? "Error on Sharing Document" : "Error on Disabling Sharing Document",
                )
              }
            />
          );
        };
        // The realtime rows need collaboration to be enabled and a user from outside a course. The
        // row for the instructor depends on `isLTIStudent` alone.
        return (
          <>
            {renderOption("snapshot", "latest snapshot (readonly)")}
            {appEnvironment.isColEnabled() && !isLTIUser && (
              <>
                {renderOption("readonly-realtime", "realtime collaboration (readonly)")}
                {renderOption("full-realtime", "realtime collaboration (read/write)")}
                <p className="share-experiment-note">
                  <ExperimentIcon /> Experiment Feature (unstable or will be changed in future).
                </p>
              </>
            )}
            {isLTIStudent && (
              <ShareOptionRow
                checkboxText="Share To Instructor (within course, editable)"
                noGeneratedLink
                isShared={isLTISharedToIns}
                isProgressing={isProgressing}
                requestShare={(shared) =>
                  run(() => shareToInstructor(shared), "Error on Sharing Document")
                }
              />
            )}
          </>
        );
      }}
    </ShareDialog>
  );
}

/**
 * Maps a kind to its pair of fields, for the row and for `share` alike. A further kind needs a
 * case here and an entry in `changes`.
 */
function readOption(document: SharedDocumentInfo, kind: ShareKind) {
  switch (kind) {
    case "snapshot":
      return { link: document.generatedLink, isShared: !!document.isShared };
    case "readonly-realtime":
      return { link: document.readonlyRealtimeLink, isShared: !!document.isReadonlyRealtimeShared };
    case "full-realtime":
      return {
        link: document.fullAccessRealtimeLink,
        isShared: !!document.isFullAccessRealtimeShared,
      };
  }
}

/**
 * `as const` keeps the action names as literal types instead of plain strings. For
 * "readonly-realtime", `share` dispatches `documents_updateReadonlyRealtimeLink` and then
 * `documents_updateReadonlyRealtimeShare`.
 */
const changes = {
  snapshot: { link: "documents_updateGeneratedLink", shared: "documents_updateShared" },
  "readonly-realtime": {
    link: "documents_updateReadonlyRealtimeLink",
    shared: "documents_updateReadonlyRealtimeShare",
  },
  "full-realtime": {
    link: "documents_updateFullAccessRealtimeLink",
    shared: "documents_updateFullAccessRealtimeShare",
  },
} as const;

/** The tree changes only after the service did. */
const share =
  (document: SharedDocumentInfo, kind: ShareKind, isShared: boolean) =>
  async (dispatch: Dispatch, getState: GetState): Promise<void> => {
    const { id } = document;
    // Undefined when the document has no tab. Sharing goes on nevertheless, without an editor to
    // consult.
    const tab = findTab(getState(), id);
    if (isShared) {
      // The service gets the link known so far and the state of the editor: "inactive" when no tab
      // has the document loaded, otherwise functions to query and save it. `inSynced` is true only
      // if the tab's collaboration model has been loaded.
      const link = await shareService.enableDocumentShare(
        {
          docId: id,
          link: readOption(document, kind).link,
          inSynced: !!tab?.loadedDoc?.colInfo?.colModelLoaded,
          editorInfo: tab?.loadedDoc ? createEditorInfo(dispatch, getState) : "inactive",
        },
        kind,
      );
      // Dispatched before the flag, so the row has its link by the time it shows the field.
      dispatch({ type: changes[kind].link, id, link });
    } else await shareService.disableDocumentShare(id, kind);
    dispatch({ type: changes[kind].shared, id, isShared });
    // This has to follow the dispatch above, because `followSession` decides by the flags in the
    // state. A snapshot doesn't affect collaboration and skips it.
    if (kind !== "snapshot") await followSession(dispatch, getState, id);
  };

/**
 * Hands out functions instead of values, so each call looks up the tab afresh. Its saving state
 * can change while the request is under way.
 */
function createEditorInfo(dispatch: Dispatch, getState: GetState) {
  return {
    isSaving: (id: string) => !!findTab(getState(), id)?.isSaving,
    // A save that reports no success becomes an error, so whoever awaits this can't go on as if
    // the text had been stored.
    async save(id: string) {
      if (await documentSaveAction.saveBeforeLeaving(dispatch, getState, id)) return;
      throw new Error("Error on Saving Document before share enabled");
    },
  };
}

/** The owner's open document joins those who edit it through a link, and leaves with the last. */
async function followSession(dispatch: Dispatch, getState: GetState, id: string): Promise<void> {
  // The state is read again here, after the dispatches and the request, and a document that isn't
  // loaded by now needs no session.
  const document = findTab(getState(), id)?.loadedDoc;
  if (!document) return;
  // One open kind is enough. With both shared, closing the first leaves this true and the session
  // untouched; closing the second makes it false, and the session is cleared.
  const isTogether = document.isFullAccessRealtimeShared || document.isReadonlyRealtimeShared;
  if (isTogether && !document.colInfo) {
    // The tab joins only if the service returns collaboration details. Without them the state
    // stays unchanged.
    const colInfo = await shareService.getColInfo(id);
    if (colInfo) dispatch({ type: "document_enable_col", id, colInfo });
  } else if (!isTogether && document.colInfo) dispatch({ type: "document_clear_col", id });
}

/**
 * The query is simply appended, so the link is expected to have none of its own.
 */
const getEmbedCode = (link: string) =>
  `<iframe frameBorder="0" width="100%" height="100%" style="min-width: 400px; min-height:400px" src="${link}?embedded=true" ></iframe>`;

/**
 * The strokes take the colour of the surrounding text, and the label gives the icon a name for
 * screen readers.
 */
function ExperimentIcon() {
  return (
    <svg
      className="share-experiment"
      width="14"
      height="14"
      viewBox="0 0 16 16"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.4"
      strokeLinejoin="round"
      role="img"
      aria-label="Experiment"
    >
      <path d="M5.5 2h5M6.5 2v4.2L2.8 13c-.4.8 0 1.5.8 1.5h8.8c.8 0 1.2-.7.8-1.5L9.5 6.2V2M4.8 10h6.4" />
    </svg>
  );
}
