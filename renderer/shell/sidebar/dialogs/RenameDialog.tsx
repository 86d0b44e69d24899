/*
 * Shows the rename dialog for the node in the request and carries the new name to the server and
 * then to the store. The request holds just an id and a type, so the node and its present name are
 * looked up in the store's tree. Closing dispatches an action to the store.
 */
import { storePaths, type TreeNodeRef } from "../../../model/records/storeTypes.ts";
import { httpClient } from "../../../services/httpClient.ts";
import { DocumentNameDialog } from "../../../ui/dialogs/DocumentNameDialog.tsx";
import { modalService } from "../../../ui/dialogs/modalService.tsx";
import { appStore } from "../../../workspace/appStore.ts";
import { treeNodeOps } from "../../../workspace/treeNodeOps.ts";

const Modal = modalService.getModalDialog();

/** Renames the node that the state's rename request names, whoever asked for it. */
export function RenameDialog({ request }: { request: TreeNodeRef | null }) {
  const { tree } = appStore.getState().documents;
  const isDirectory = request?.type === "directory";
  const find = isDirectory ? treeNodeOps.findDirectory : treeNodeOps.findDocument;
  // Without a request, or when the node is no longer in the tree, this is empty and the dialog
  // stays hidden.
  const node = request && find(tree, request.id);
  return (
    <Modal show={!!node}>
      {node && (
        <DocumentNameDialog
          title={isDirectory ? "Rename directory" : "Rename document"}
          label={isDirectory ? "Directory name" : "Document name"}
          hideLabel
          documentName={node.name}
          onOk={(name) => rename(request, name)}
          onClose={() => appStore.dispatch({ type: "hideDocumentRename" })}
        />
      )}
    </Modal>
  );
}

/**
 * The server comes first: if the request fails, the dispatch is not reached, the tree keeps the
 * old name and the rejection goes to the dialog.
 */
async function rename({ id, type }: TreeNodeRef, name: string) {
  const path = type === "directory" ? storePaths.directoryRename : storePaths.documentRename;
  await httpClient.httpPut(path(id), { name });
  appStore.dispatch({ type: "documents_setDocumentName", id, nodeType: type, name });
}
