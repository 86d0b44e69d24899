/*
 * Draws a folder tree as a flat list of rows and turns keys, clicks and dragging into calls to its
 * owner. The tree comes in through the props and is not changed here: a move or a toggle gets a
 * new tree from templateTreeOps and hands it to onTreeChange. Drawing and keyboard both go through
 * listRows, so the arrow keys step in the order in which the rows are shown. Dropping and pasting
 * end in the same move. The component itself keeps just the highlighted drop folder and the id
 * that was cut.
 */
import { Component, type DragEvent, type KeyboardEvent, type ReactNode } from "react";
import { keyName } from "../../model/environment/keyName.ts";
import type { TemplateFolder, TemplateItemNode } from "../../services/MathTemplateProvider.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { type TemplateTreeNode, templateTreeOps } from "./templateTreeOps.ts";

interface TemplateTreeViewProps {
  readonly tree: TemplateFolder;
  readonly selectedNameId: string | undefined;
  readonly selectedNameIdChanged: (id: string) => void;
  readonly onTreeChange: (tree: TemplateFolder) => void;
  readonly onDelete: () => void;
}

/**
 * A visible node with the folder that holds it. The level is 0 for what lies directly in the root.
 */
interface Row {
  readonly node: TemplateTreeNode;
  readonly parent: TemplateFolder;
  readonly level: number;
}

/**
 * React reads a bare number as pixels, so a row at level 2 is padded by 36px.
 */
const indentation = 18;
/**
 * Text dragged in from elsewhere is read as an id too. When it matches no node, moveNode gives
 * back the same tree.
 */
const dragType = "text/plain";

/** The folders and templates of the user. A row is dragged onto a folder, or cut and pasted there. */
export class TemplateTreeView extends Component<
  TemplateTreeViewProps,
  { readonly dropFolderId?: string | undefined }
> {
  override state: { readonly dropFolderId?: string | undefined } = {};
  /**
   * Nothing is drawn from it, so it is a plain field and not state. It stays after a paste, and a
   * second paste moves the same node again.
   */
  private cutId: string | undefined;

  private readonly toggle = ({ id }: TemplateTreeNode): void =>
    this.props.onTreeChange(templateTreeOps.toggleCollapse(this.props.tree, id));

  private move(id: string, folderId: string): void {
    const { onTreeChange, tree } = this.props;
    const moved = templateTreeOps.moveNode(tree, id, folderId);
    // A move that can't be done gives back the very same object, so the owner hears only of real
    // changes.
    if (moved !== tree) onTreeChange(moved);
  }

  private readonly handleKey = (event: KeyboardEvent): void => {
    const { onDelete, selectedNameId, selectedNameIdChanged, tree } = this.props;
    const rows = listRows(tree);
    // This is -1 when no visible row is selected. ArrowDown then reaches row 0, and ArrowUp is
    // held at 0 as well.
    const index = rows.findIndex(({ node }) => node.id === selectedNameId);
    const row = rows[index];
    const node = row?.node;
    const select = (next: TemplateTreeNode | undefined) => next && selectedNameIdChanged(next.id);
    const isFolder = node?.nodeType === "folder";
    if (event.ctrlKey || event.metaKey) {
      if (keyName(event) === "x") this.cutId = node?.id;
      else if (keyName(event) === "v" && this.cutId) {
        // A selected folder takes the node itself, a selected template passes it to the folder
        // around it, and without a row it goes to the root.
        this.move(this.cutId, (isFolder ? node : (row?.parent ?? tree)).id);
      } else return;
    } else if (event.key === "ArrowDown") select(rows[index + 1]?.node);
    else if (event.key === "ArrowUp") select(rows[Math.max(index - 1, 0)]?.node);
    else if (event.key === "Home") select(rows[0]?.node);
    else if (event.key === "End") select(rows.at(-1)?.node);
    else if (event.key === "Delete") onDelete();
    else if (event.key === "ArrowRight" && isFolder && node.collapsed) this.toggle(node);
    else if (event.key === "ArrowLeft" && isFolder && !node.collapsed) this.toggle(node);
    else if (event.key === "ArrowLeft" && row && row.parent !== tree) select(row.parent);
    else return;
    // Keys that aren't handled have returned by now, so they keep their effect in the browser.
    event.preventDefault();
  };

  /** Over a template it is the folder around it that takes what is dragged. */
  private getDropProps({ node, parent }: Pick<Row, "node" | "parent">) {
    const { id } = node.nodeType === "folder" ? node : parent;
    return {
      onDragOver: (event: DragEvent) => {
        // The browser allows a drop only where dragover is cancelled.
        event.preventDefault();
        // The rows lie inside the tree element, which has the same handlers for the root. If the
        // event went on, the root would take the highlight from the row's folder.
        event.stopPropagation();
        event.dataTransfer.dropEffect = "move";
        // dragover keeps firing while the pointer rests, so the state is set only when the folder
        // changes.
        if (this.state.dropFolderId !== id) this.setState({ dropFolderId: id });
      },
      onDrop: (event: DragEvent) => {
        event.preventDefault();
        event.stopPropagation();
        this.endDrag();
        this.move(event.dataTransfer.getData(dragType), id);
      },
    };
  }

  private readonly endDrag = (): void => this.setState({ dropFolderId: undefined });

  override render(): ReactNode {
    const { selectedNameId, tree } = this.props;
    return (
      <div
        role="tree"
        tabIndex={0}
        aria-label="Templates"
        aria-activedescendant={selectedNameId && toElementId(selectedNameId)}
        className={classNames(
          "template-tree",
          this.state.dropFolderId === tree.id && "template-drop-target",
        )}
        onKeyDown={this.handleKey}
        onDragEnd={this.endDrag}
        onDragLeave={(event) => {
          // Moving from row to row also fires dragleave, but then the element entered is still
          // inside. Outside the window it is null, which is not contained, and the highlight goes.
          if (!event.currentTarget.contains(event.relatedTarget as Node | null)) this.endDrag();
        }}
        {...this.getDropProps({ node: tree, parent: tree })}
      >
        {listRows(tree).map(this.renderRow)}
      </div>
    );
  }

  private readonly renderRow = (row: Row): ReactNode => {
    const { node, level } = row;
    const { selectedNameId, selectedNameIdChanged } = this.props;
    const isFolder = node.nodeType === "folder";
    const hasChildren = isFolder && node.folders.length + node.items.length > 0;
    return (
      <div
        key={node.id}
        id={toElementId(node.id)}
        role="treeitem"
        tabIndex={-1}
        aria-level={level + 1}
        aria-selected={node.id === selectedNameId}
        aria-expanded={hasChildren ? !node.collapsed : undefined}
        className={classNames(
          "template-row",
          node.id === selectedNameId && "selected",
          isFolder && node.id === this.state.dropFolderId && "template-drop-target",
        )}
        style={{ paddingLeft: level * indentation }}
        draggable
        onDragStart={(event) => event.dataTransfer.setData(dragType, node.id)}
        onMouseDown={() => selectedNameIdChanged(node.id)}
        {...this.getDropProps(row)}
      >
        <span
          className="template-caret"
          onMouseDown={(event) => {
            // Without a caret to click, the event goes on to the row and selects it.
            if (!hasChildren) return;
            event.preventDefault();
            // Keeps the row's own handler from running, so folding leaves the selection as it is.
            event.stopPropagation();
            this.toggle(node);
          }}
        >
          {hasChildren && <Icon name={node.collapsed ? "caret-right" : "caret-down"} size={12} />}
        </span>
        {isFolder ? folderIcon : fileIcon}
        <span className="template-name">{node.name}</span>
      </div>
    );
  };
}

const toElementId = (id: string): string => `template-${id}`;

/** What shows, from the top; the root has no row. */
function listRows(parent: TemplateFolder, level = 0): readonly Row[] {
  // The row of a collapsed folder is made by the call for its parent, so only what is inside it
  // disappears.
  if (parent.collapsed) return [];
  const toRow = (node: TemplateFolder | TemplateItemNode): Row => ({ node, parent, level });
  return [
    ...templateTreeOps
      .sort(parent.folders)
      .flatMap((folder) => [toRow(folder), ...listRows(folder, level + 1)]),
    ...templateTreeOps.sort(parent.items).map(toRow),
  ];
}

const renderPicture = (path: string) => (
  <svg className="template-icon" width="14" height="14" viewBox="0 0 16 16" aria-hidden="true">
    <path d={path} fill="none" stroke="currentColor" strokeWidth="1.4" strokeLinejoin="round" />
  </svg>
);
const folderIcon = renderPicture("M2 13V3.5h4.5l1.5 2h6V13z");
const fileIcon = renderPicture("M3.5 2h6l3 3v9h-9zM9.5 2v3h3");
