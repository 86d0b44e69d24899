/*
 * Lets the user pick one directory, or the top level, as the target of a move. It works on its own
 * copy of the tree, without documents and with an added root row, so folding here leaves the
 * sidebar's tree alone. The selection belongs to the owner: picks go out through onSelect and come
 * back as selectedNodes.
 */
import { Component, createRef } from "react";
import type {
  DirectoryNode,
  DocumentTreeNodes,
  TreeNodeRef,
} from "../../../model/records/storeTypes.ts";
import { treeNodeOps } from "../../../workspace/treeNodeOps.ts";
import { DocumentTreeView } from "../tree/DocumentTreeView.tsx";
import "./DirectoryPicker.css";

interface DirectoryPickerProps {
  tree: DocumentTreeNodes;
  /** What is to be moved: where it can't go is shown and can't be chosen. */
  sourceNodes: readonly TreeNodeRef[];
  selectedNodes: readonly TreeNodeRef[];
  onSelect: (nodes: readonly TreeNodeRef[]) => void;
  onConfirm: () => void;
}

/**
 * Rows need a string id while the top level has null, so this id stands in for it; toDirectoryId
 * turns it back before a move.
 */
const rootId = "RootId";

/** The directory that a picked node stands for; null for the top level. */
export const toDirectoryId = ({ id }: TreeNodeRef): string | null => (id === rootId ? null : id);

/** Shows all directories, as they are when it opens, below one that stands for the top level. */
export class DirectoryPicker extends Component<DirectoryPickerProps, { tree: DocumentTreeNodes }> {
  /**
   * Taken when the component mounts; a later change of the tree prop is not picked up until it is
   * mounted again.
   */
  override state = { tree: buildDirectoryTree(this.props.tree) };
  /**
   * Worked out from the full tree, as the copy in the state has lost its documents. An entry with
   * a null id becomes "RootId", or it would not match the root row.
   */
  private readonly disableNodes: readonly TreeNodeRef[] = treeNodeOps
    .getBlackListForMovingTo(this.props.tree, this.props.sourceNodes)
    .map(({ id, type }) => ({ id: id ?? rootId, type }));

  private readonly box = createRef<HTMLDivElement>();

  override componentDidMount() {
    // Puts the keyboard on the tree itself, which handles the keys for all of its rows.
    this.box.current?.querySelector<HTMLElement>("[role=tree]")?.focus();
  }

  private readonly toggle = (id: string, collapsed: boolean) =>
    this.setState(({ tree }) => ({
      tree: treeNodeOps.updateMultipleDirectories(tree, (node) =>
        node.id === id ? { ...node, collapsed } : node,
      ),
    }));

  /**
   * The view can report several nodes, and slice(-1) keeps the last one. The hint appears when as
   * many nodes are barred as there are directories, the root row included.
   */
  override render() {
    return (
      <div ref={this.box} className="directory-picker">
        <DocumentTreeView
          ariaLabel="Directories"
          tree={this.state.tree}
          selectedNodes={this.props.selectedNodes}
          disableNodes={this.disableNodes}
          onNodeSelect={(nodes) => this.props.onSelect(nodes.slice(-1))}
          onCollapseToggle={this.toggle}
          onConfirm={this.props.onConfirm}
        />
        {this.disableNodes.length === countDirectories(this.state.tree) && (
          <p>There is no other directory yet. The sidebar's header has a button that makes one.</p>
        )}
      </div>
    );
  }
}

/**
 * Counts all levels: a root holding A and B, with C inside A, gives 4.
 */
const countDirectories = ({ directories }: Pick<DirectoryNode, "directories">): number =>
  directories.reduce((count, directory) => count + 1 + countDirectories(directory), 0);

function buildDirectoryTree({ directories }: DocumentTreeNodes): DocumentTreeNodes {
  const withoutDocuments = (node: DirectoryNode): DirectoryNode => ({
    ...node,
    documents: [],
    directories: node.directories.map(withoutDocuments),
  });
  const root: DirectoryNode = {
    id: rootId,
    name: "Root",
    collapsed: false,
    documents: [],
    directories: directories.map(withoutDocuments),
  };
  return treeNodeOps.expandAll({ id: null, documents: [], directories: [root] });
}
