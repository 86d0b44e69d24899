/*
 * Draws the foldable, resizable sidebar panel with what other people share, and hosts the dialogs
 * that add a link or remove an item. The tree comes in through the props, while selection, height,
 * visibility and the open dialog live in the component's state. Folding a directory goes the other
 * way: a changed tree is dispatched to the store, and the panel shows it once its owner passes it
 * down again.
 */
import { Component } from "react";
import type { DocumentTreeNodes, SharedItem, TreeNodeRef } from "../../model/records/storeTypes.ts";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { setTree } from "../../workspace/stateChanges.ts";
import { treeNodeOps } from "../../workspace/treeNodeOps.ts";
import { ResizableContainer } from "./ResizableContainer.tsx";
import "./SharedSection.css";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { AddSharedLinkDialog } from "./dialogs/AddSharedLinkDialog.tsx";
import { RemoveSharedItemDialog } from "./dialogs/RemoveSharedItemDialog.tsx";
import { DocumentTreeView } from "./tree/DocumentTreeView.tsx";

interface SharedSectionProps {
  tree: DocumentTreeNodes;
  isAnonymous: boolean;
  openedDocumentId: string;
  /**
   * From the tree, newTab is true for Enter with Ctrl or Cmd; a double click passes false.
   */
  onOpenDocument: (id: string, newTab: boolean) => void;
}

interface SharedSectionState {
  selectedNodes: readonly TreeNodeRef[];
  /**
   * Outlives hiding: render leaves it out of the style while the section is folded, so a section
   * dragged to 300 comes back at 300.
   */
  height: number;
  show: boolean;
  /** The dialog that adds a link, or the one that removes this item. */
  dialog?: "add" | SharedItem | undefined;
}

/**
 * Fetched once at module load, so the component type stays the same between renders; with a new
 * type React would mount the open dialog afresh and lose what was typed.
 */
const Modal = modalService.getModalDialog();

/** What others share with the user. Nothing is arranged here, and nothing is kept in the store. */
export class SharedSection extends Component<SharedSectionProps, SharedSectionState> {
  override state: SharedSectionState = { selectedNodes: [], height: 160, show: true };

  /**
   * Copies the one directory that matches and hands back the others as they are. DocumentTreeView
   * rebuilds its rows when it gets another tree object, so changing the node in place would not
   * show.
   */
  private readonly toggleDirectory = (id: string, collapsed: boolean) => {
    const tree = treeNodeOps.updateMultipleDirectories(this.props.tree, (node) =>
      node.id === id ? { ...node, collapsed } : node,
    );
    appStore.dispatch(setTree(undefined, tree));
  };

  private readonly closeDialog = () => this.setState({ dialog: undefined });

  /**
   * The tree gets no requests, so its rows have no menu and can't be dragged. While folded, the
   * content is hidden but stays mounted, which keeps the tree's keyboard position.
   */
  override render() {
    const { tree, isAnonymous, openedDocumentId, onOpenDocument } = this.props;
    const { selectedNodes, height, show, dialog } = this.state;
    // Names what a click will do, not the present state; aria-expanded tells the state.
    const label = show ? "Hide what others share" : "Show what others share";
    return (
      <ResizableContainer
        className="shared-section"
        style={{ height: show ? height : undefined }}
        disabled={!show}
        position="top"
        min={50}
        max={500}
        onResized={(newHeight) => this.setState({ height: newHeight })}
      >
        <div className="shared-section-header">
          Shared by Others
          {!isAnonymous && (
            <button
              type="button"
              className="sidebar-button add-shared-link"
              title="Add shared link"
              aria-label="Add shared link"
              onClick={() => this.setState({ dialog: "add" })}
            >
              <Icon name="add" />
            </button>
          )}
          <button
            type="button"
            className="sidebar-button"
            title={label}
            aria-label={label}
            aria-expanded={show}
            onClick={() => this.setState({ show: !show })}
          >
            <SidebarIcon name={show ? "doubleDown" : "doubleUp"} />
          </button>
        </div>
        <div className="shared-section-content" hidden={!show}>
          <DocumentTreeView
            ariaLabel="Shared by Others"
            tree={tree}
            showUserInfo
            selectedNodes={selectedNodes}
            openedDocumentId={openedDocumentId}
            onNodeSelect={(nodes) => this.setState({ selectedNodes: nodes })}
            onCollapseToggle={this.toggleDirectory}
            onOpenDocument={onOpenDocument}
            onRequestRemove={(item) => this.setState({ dialog: item })}
          />
        </div>
        <Modal show={!!dialog}>
          {dialog === "add" && <AddSharedLinkDialog onClose={this.closeDialog} />}
          {typeof dialog === "object" && (
            <RemoveSharedItemDialog item={dialog} onClose={this.closeDialog} />
          )}
        </Modal>
      </ResizableContainer>
    );
  }
}
