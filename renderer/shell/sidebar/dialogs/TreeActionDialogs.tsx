/*
 * Shows the dialog that fits the requested tree action and carries it out once the user confirms.
 * The owner chooses the action by passing actionInfo, and takes it away again to close the dialog.
 * On confirmation a private method dispatches to the store, waits, and then tells the owner
 * through onCreated or onDeleted. A rejected dispatch skips that callback and travels back to the
 * dialog that asked.
 */
import { Component } from "react";
import type { TreeNodeRef } from "../../../model/records/storeTypes.ts";
import { ConfirmDialog } from "../../../ui/dialogs/ConfirmDialog.tsx";
import { DocumentNameDialog } from "../../../ui/dialogs/DocumentNameDialog.tsx";
import { modalService } from "../../../ui/dialogs/modalService.tsx";
import { appStore } from "../../../workspace/appStore.ts";
import { requestEditingDocument } from "../../../workspace/documentOpener.ts";
import {
  addDirectory,
  addDocument,
  applyDefaultPage,
  deleteNodes,
  duplicateDocument,
} from "../../../workspace/treeActions.ts";
import { treeNodeSummary } from "./treeNodeSummary.ts";

/** The top level is the directory without an id. */
export type TreeActionInfo =
  | { readonly type: "delete"; readonly selectedNodes: readonly TreeNodeRef[] }
  | { readonly type: "newDocument" | "newDirectory"; readonly directoryId: string | null }
  | {
      readonly type: "duplicate";
      /**
       * The document to copy from; the copy gets an id of its own, which onCreated reports.
       */
      readonly id: string;
      /**
       * Appears in the dialog's label; the name of the copy is what the user enters.
       */
      readonly name: string;
      /**
       * Where the copy goes.
       */
      readonly directoryId: string | null;
    };

interface TreeActionDialogsProps {
  actionInfo: TreeActionInfo | undefined;
  /** The node is in the tree now. */
  onCreated: (node: TreeNodeRef) => void;
  /**
   * Runs after the deletion has succeeded, not when the user cancels or it fails.
   */
  onDeleted: () => void;
  onClose: () => void;
}

const Modal = modalService.getModalDialog();
/**
 * Reads the tree at the moment of the call and doesn't subscribe to later changes.
 */
const readTree = () => appStore.getState().documents.tree;

/** Creates, duplicates and deletes: asks first, and stays open with the message when it fails. */
export class TreeActionDialogs extends Component<TreeActionDialogsProps> {
  override render() {
    const { actionInfo } = this.props;
    return <Modal show={!!actionInfo}>{actionInfo && this.renderDialog(actionInfo)}</Modal>;
  }

  /**
   * The cases cover each type in TreeActionInfo and there is no default, so a new type needs its
   * own case or the modal opens empty.
   */
  private renderDialog(info: TreeActionInfo) {
    const { onClose } = this.props;
    switch (info.type) {
      case "delete":
        return this.renderDelete(info.selectedNodes);
      case "newDocument":
        return (
          <DocumentNameDialog
            title="New document"
            okLabel="Create"
            label="Please enter name for new Document"
            onOk={(name) => this.createDocument(name, info.directoryId)}
            onClose={onClose}
          />
        );
      case "newDirectory":
        return (
          <DocumentNameDialog
            title="New directory"
            okLabel="Create"
            label="Please enter name for new Directory"
            onOk={(name) => this.createDirectory(name, info.directoryId)}
            onClose={onClose}
          />
        );
      case "duplicate":
        return (
          <DocumentNameDialog
            title="Duplicate document"
            okLabel="Duplicate"
            label={`Copy from "${info.name}" ,please enter name for new Document`}
            onOk={(name) => this.duplicateDocument(name, info.id, info.directoryId)}
            onClose={onClose}
          />
        );
    }
  }

  private renderDelete(nodes: readonly TreeNodeRef[]) {
    const tree = readTree();
    const names = treeNodeSummary.buildNamedNodeInfo(tree, nodes);
    // Counts documents inside the selected directories, not those selected by themselves: a
    // directory with 3 documents and a separate document beside it give 3. The warning that shows
    // the number appears when a directory is among the nodes.
    const inside = treeNodeSummary.countDocumentsInside(tree, nodes);
    return (
      <ConfirmDialog
        show
        title="Delete documents and directories"
        okLabel="Delete"
        okVariant="danger"
        label={
          <>
            Do you confirm to delete: "<b>{treeNodeSummary.fromTreeNodes(names)}</b>"
            {nodes.some(({ type }) => type === "directory") &&
              ` Warning: Delete Directory will delete all Documents/Directories inside (${inside} ${inside === 1 ? "document" : "documents"})`}
            <br />
            This can't be undone.
          </>
        }
        onOk={(onSuccess, onError) => {
          // The dialog expects callbacks and not a promise, so the outcome is translated here.
          this.deleteNodes(nodes).then(onSuccess, (error: Error) => onError(error.message));
        }}
        onClose={this.props.onClose}
      />
    );
  }

  /**
   * Has the same name as the imported action; the bare call inside refers to the import,
   * this.deleteNodes to the method.
   */
  private async deleteNodes(nodes: readonly TreeNodeRef[]) {
    await appStore.dispatch(deleteNodes(nodes));
    this.props.onDeleted();
  }

  private async createDirectory(name: string, directoryId: string | null) {
    // The new directory's id is known once the dispatch resolves, so the owner can't be told
    // earlier.
    const id = await appStore.dispatch(addDirectory(name, directoryId));
    this.props.onCreated({ id, type: "directory" });
  }

  private async duplicateDocument(name: string, sourceId: string, directoryId: string | null) {
    const id = await appStore.dispatch(duplicateDocument(name, sourceId, directoryId));
    this.props.onCreated({ id, type: "document" });
  }

  /**
   * The steps build on each other: the id comes from the first dispatch, the owner learns of the
   * node, the default page is applied, and then the document is opened. A failure in the last two
   * steps comes after onCreated, so the owner already knows the document.
   */
  private async createDocument(name: string, directoryId: string | null) {
    const id = await appStore.dispatch(addDocument(name, directoryId));
    this.props.onCreated({ id, type: "document" });
    await appStore.dispatch(applyDefaultPage(id));
    // The dialog stays meanwhile and hands on what is typed: that would go into the old document.
    await appStore.dispatch(requestEditingDocument({ docId: id, newTab: false, byShared: false }));
  }
}
