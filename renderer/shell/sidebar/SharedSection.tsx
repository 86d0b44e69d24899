import { Component } from "react";
import type { DocumentTreeNodes, TreeNodeRef } from "../../model/records/storeTypes.ts";
import { appStore } from "../../workspace/appStore.ts";
import { setTree } from "../../workspace/stateChanges.ts";
import { treeNodeOps } from "../../workspace/treeNodeOps.ts";
import { ResizableContainer } from "./ResizableContainer.tsx";
import "./SharedSection.css";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { DocumentTreeView } from "./tree/DocumentTreeView.tsx";

interface SharedSectionProps {
  tree: DocumentTreeNodes;
  openedDocumentId: string;
  onOpenDocument: (id: string, newTab: boolean) => void;
}

interface SharedSectionState {
  selectedNodes: readonly TreeNodeRef[];
  height: number;
  show: boolean;
}

/** What others share with the user. Nothing is arranged here, and nothing is kept in the store. */
export class SharedSection extends Component<SharedSectionProps, SharedSectionState> {
  override state: SharedSectionState = { selectedNodes: [], height: 160, show: true };

  private readonly toggleDirectory = (id: string, collapsed: boolean) => {
    const tree = treeNodeOps.updateMultipleDirectories(this.props.tree, (node) =>
      node.id === id ? { ...node, collapsed } : node,
    );
    appStore.dispatch(setTree(undefined, tree));
  };

  override render() {
    const { tree, openedDocumentId, onOpenDocument } = this.props;
    const { selectedNodes, height, show } = this.state;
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
          />
        </div>
      </ResizableContainer>
    );
  }
}
