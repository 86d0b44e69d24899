/*
 * Shows the dialog that moves the selected nodes to a directory chosen in a DirectoryPicker. The
 * pick lives here, so that the OK button, Enter in the tree and the highlighted row all go by the
 * same value. Confirming hands the directory's id to the owner, which closes the dialog through
 * the show prop.
 */
import { Component } from "react";
import type { DocumentTreeNodes, TreeNodeRef } from "../../../model/records/storeTypes.ts";
import { DialogFrame } from "../../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../../ui/dialogs/modalService.tsx";
import { DirectoryPicker, toDirectoryId } from "./DirectoryPicker.tsx";
import { treeNodeSummary } from "./treeNodeSummary.ts";

interface MoveDocumentsDialogProps {
  show: boolean;
  tree: DocumentTreeNodes;
  sourceNodes: readonly TreeNodeRef[];
  /** Null for the top level. */
  onOk: (directoryId: string | null) => void;
  onClose: () => void;
}

interface MoveDocumentsDialogState {
  picked: readonly TreeNodeRef[];
}

const Modal = modalService.getModalDialog();
/**
 * One constant for the start and for each reset; the tree view compares selections by identity to
 * tell whether its keyboard position still holds.
 */
const nothing: readonly TreeNodeRef[] = [];

/** Moves by choosing the directory, for far ways and for the keyboard. */
export class MoveDocumentsDialog extends Component<
  MoveDocumentsDialogProps,
  MoveDocumentsDialogState
> {
  override state: MoveDocumentsDialogState = { picked: nothing };

  /**
   * Enter in the tree comes here without passing the disabled OK button, so an empty pick has to
   * be turned away.
   */
  private readonly ok = () => {
    const [directory] = this.state.picked;
    if (!directory) return;
    // This component stays mounted while the dialog is hidden, so a pick left here would be
    // preselected at the next opening.
    this.setState({ picked: nothing });
    this.props.onOk(toDirectoryId(directory));
  };

  private readonly close = () => {
    this.setState({ picked: nothing });
    this.props.onClose();
  };

  override render() {
    const { show, tree, sourceNodes } = this.props;
    const { picked } = this.state;
    // Skips the lookup while hidden. The picker below is also drawn just while shown, so each
    // opening mounts a new one with the current tree.
    const names = show ? treeNodeSummary.buildNamedNodeInfo(tree, sourceNodes) : [];
    return (
      <Modal show={show}>
        {show && (
          <DialogFrame
            show
            title="Move documents"
            size="medium"
            scroll="body"
            style={{ minHeight: 300, maxHeight: "calc(100vh - 200px)" }}
            isOkDisabled={picked.length === 0}
            onOk={this.ok}
            onCancel={this.close}
          >
            <div className="move-documents">
              <p>
                Moving "<b>{treeNodeSummary.fromTreeNodes(names)}</b>", please select Directory
              </p>
              <DirectoryPicker
                tree={tree}
                sourceNodes={sourceNodes}
                selectedNodes={picked}
                onSelect={(nodes) => this.setState({ picked: nodes })}
                onConfirm={this.ok}
              />
            </div>
          </DialogFrame>
        )}
      </Modal>
    );
  }
}
