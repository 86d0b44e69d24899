/*
 * Asks for confirmation and then removes one shared item through the store, handing success or the
 * error message back to the dialog.
 */
import type { SharedItem } from "../../../model/records/storeTypes.ts";
import { ConfirmDialog } from "../../../ui/dialogs/ConfirmDialog.tsx";
import { appStore } from "../../../workspace/appStore.ts";
import { removeSharedItem } from "../../../workspace/treeActions.ts";
import { accessLabels } from "../tree/TreeDocumentNode.tsx";

interface RemoveSharedItemDialogProps {
  readonly item: SharedItem;
  readonly onClose: () => void;
}

export function RemoveSharedItemDialog({ item, onClose }: RemoveSharedItemDialogProps) {
  const { type, node } = item;
  // A directory skips the lookup and gets "[snapshot]", as does a document whose share type has no
  // label.
  const access = (type === "document" && accessLabels[node.shareType ?? ""]) || "[snapshot]";
  return (
    <ConfirmDialog
      show
      title="Remove shared item"
      okLabel="Remove"
      okVariant="danger"
      style={{ margin: "190px auto auto" }}
      label={
        <>
          Do you confirm to remove shared {type === "document" ? "Document" : "Directory"} {access}:{" "}
          <b>{node.name}</b>
        </>
      }
      onOk={(onSuccess, onError) => {
        // Passing both handlers to one then keeps an error thrown by onSuccess from being reported
        // as a failed removal.
        appStore
          .dispatch(removeSharedItem(item))
          .then(onSuccess, (error: Error) => onError(error.message));
      }}
      onClose={onClose}
    />
  );
}
