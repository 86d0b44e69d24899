/*
 * Shows a single sharing option for a directory and connects it to the service and the workspace.
 * Ticking it calls `share` through the dialog's `run`, which displays progress and errors. The new
 * link and flag are dispatched to the workspace, from where they are expected back as props.
 */
import type { Dispatch } from "../../workspace/types.ts";
import { ShareDialog } from "./ShareDialog.tsx";
import { ShareOptionRow } from "./ShareOptionRow.tsx";
import { shareService } from "./shareService.ts";

interface ShareDirectoryDialogProps {
  readonly sharedNodeInfo: {
    readonly id: string;
    readonly name?: string | undefined;
    readonly generatedLink?: string | undefined;
    readonly isShared?: boolean | undefined;
  };
  readonly dispatch: Dispatch;
}

/** Opens a directory, with everything in it, to all who have its link. */
export function ShareDirectoryDialog({ sharedNodeInfo, dispatch }: ShareDirectoryDialogProps) {
  const { id, name = "", generatedLink, isShared = false } = sharedNodeInfo;
  // Each service call is awaited before its dispatches. If it throws, none of them happens and the
  // error reaches `run`.
  const share = async (shared: boolean) => {
    if (shared) {
      const link = await shareService.enableReadonlyDirectoryShare(id, generatedLink);
      // The link is dispatched before the flag, since the row shows its link field as soon as
      // `isShared` is true. Disabling dispatches no change of the link.
      dispatch({ type: "documents_updateGeneratedLink", id, link, nodeType: "directory" });
    } else await shareService.disableReadonlyDirectoryShare(id);
    dispatch({ type: "documents_updateShared", id, isShared: shared, nodeType: "directory" });
  };
  return (
    <ShareDialog title="Share directory" heading={`Directory: ${name}`} dispatch={dispatch}>
      {(isProgressing, run) => (
        <>
          <ShareOptionRow
            checkboxText="Share this directory as latest snapshot via link"
            isShared={isShared}
            generatedLink={generatedLink}
            isProgressing={isProgressing}
            requestShare={(shared) =>
              run(
                () => share(shared),
                shared ? "Error on Sharing Directory" : "Error on Disabling Sharing Directory",
              )
            }
          />
          <p className="share-warning">
            *Note: Sharing Directory will also share all Documents/Directories inside
          </p>
        </>
      )}
    </ShareDialog>
  );
}
