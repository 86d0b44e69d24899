import { Component, createRef, type DragEvent, type KeyboardEvent, type MouseEvent } from "react";
import { List, type ListImperativeAPI, type RowComponentProps } from "react-window";
import { appEnvironment } from "../../../model/environment/appEnvironment.ts";
import { keyName } from "../../../model/environment/keyName.ts";
import type {
  DocumentTreeNodes,
  SharedItem,
  TreeNodeRef,
} from "../../../model/records/storeTypes.ts";
import { NameTyping } from "../../../ui/controls/NameTyping.ts";
import { classNames } from "../../../ui/dom/classNames.ts";
import { Icon } from "../../../ui/icons/icons.tsx";
import { treeNodeOps } from "../../../workspace/treeNodeOps.ts";
import "./DocumentTreeView.css";
import type { NodeActionMenu } from "./NodeActionMenu.tsx";
import { TreeDirectoryNode } from "./TreeDirectoryNode.tsx";
import { TreeDocumentNode } from "./TreeDocumentNode.tsx";
import { type DragDisplay, TreeDrag } from "./TreeDrag.ts";
import type { TreeNodeDisplay } from "./TreeNodeFrame.tsx";
import { type TreeRequests, TreeRowMenu } from "./TreeRowMenu.tsx";
import { readTreeKey } from "./treeKeys.ts";
import { buildTreeRows, findRowIndex, holdsNode, refOf, type TreeRow } from "./treeRows.ts";
import { getSelectMode, type SelectMode, selectNode } from "./treeSelection.ts";

interface DocumentTreeViewProps {
  ariaLabel: string;
  tree: DocumentTreeNodes;
  selectedNodes: readonly TreeNodeRef[];
  openedDocumentId?: string | undefined;
  /** Marked in the names of documents. */
  filter?: string;
  /** Shown, and not to be selected. */
  disableNodes?: readonly TreeNodeRef[];
  /** Documents at the top tell who shares them. */
  showUserInfo?: boolean;
  /** Shown in place of an empty tree. */
  emptyText?: string;
  onNodeSelect: (nodes: readonly TreeNodeRef[]) => void;
  onCollapseToggle: (id: string, collapsed: boolean) => void;
  onOpenDocument?: (id: string, newTab: boolean) => void;
  /** Enter takes what is selected, in place of opening it. */
  onConfirm?: () => void;
  /** Without them the rows have no menus and stay in their places. */
  requests?: TreeRequests;
  /** What others share has a cross in place of the menu. */
  onRequestRemove?: (item: SharedItem) => void;
  /** The menus show what there is, and nothing can be chosen. */
  disableAction?: boolean;
}

/** Where the keyboard is. The owner may replace the selection, and then it is there. */
interface Cursor {
  readonly selected: readonly TreeNodeRef[];
  readonly node: TreeNodeRef;
  /** Where a selection of several rows began. */
  readonly anchor: TreeNodeRef;
}

interface DocumentTreeViewState {
  cursor?: Cursor;
  drag?: DragDisplay;
}

const rowHeight = 26;
const doublePressMs = 300;
/** Shared with everybody. */
const tutorialLink = "tutorial-link";
let lastId = 0;

/**
 * Documents and directories as nested rows. It keeps no tree of its own: it reports what the user
 * does, and the owner passes the new tree and selection. Only the rows in view exist in the page, so
 * the tree itself has the focus and handles the events of all of them.
 */
export class DocumentTreeView extends Component<DocumentTreeViewProps, DocumentTreeViewState> {
  override state: DocumentTreeViewState = {};
  private readonly treeId = `tree-${++lastId}`;
  private readonly list = createRef<ListImperativeAPI>();
  private readonly menu = createRef<NodeActionMenu>();
  private rows: readonly TreeRow[] = [];
  private rowsOf: DocumentTreeNodes | undefined;
  private readonly typing = new NameTyping();
  private lastPress = { id: "", time: 0 };
  private readonly drag = new TreeDrag({
    onDisplay: (drag) => this.setState({ drag }),
    onRest: (id) => {
      const isFolded = treeNodeOps.findDirectory(this.props.tree, id)?.collapsed;
      if (isFolded) this.props.onCollapseToggle(id, false);
    },
    onDrop: (id) => this.props.requests?.onRequestMove(id),
  });

  override componentDidUpdate({ filter }: DocumentTreeViewProps) {
    // What is found first is seen first.
    if (this.props.filter && this.props.filter !== filter && this.getRows().length > 0) {
      this.list.current?.scrollToRow({ index: 0, align: "start" });
    }
  }

  override componentWillUnmount() {
    this.drag.end();
  }

  /** Does nothing for a node that isn't shown. */
  scrollToNode(node: TreeNodeRef) {
    const index = findRowIndex(this.getRows(), node);
    if (index >= 0) {
      this.list.current?.scrollToRow({ index, align: "center", behavior: "smooth" });
    }
  }

  private getRows(): readonly TreeRow[] {
    const { tree } = this.props;
    if (this.rowsOf !== tree) {
      this.rows = buildTreeRows(tree);
      this.rowsOf = tree;
    }
    return this.rows;
  }

  private getCursor(): Cursor | undefined {
    const { selectedNodes } = this.props;
    const { cursor } = this.state;
    if (cursor?.selected === selectedNodes) return cursor;
    const node = selectedNodes.findLast((other) => findRowIndex(this.getRows(), other) >= 0);
    return node && { selected: selectedNodes, node, anchor: node };
  }

  private readonly isDisabled = (node: TreeNodeRef): boolean =>
    !!this.props.disableNodes && holdsNode(this.props.disableNodes, node);

  /** A directory around what a search found holds more than that: only a click on it means it all. */
  private readonly isMeantByRange = (node: TreeNodeRef): boolean =>
    !this.isDisabled(node) && !(this.props.filter && node.type === "directory");

  private select(node: TreeNodeRef, mode: SelectMode) {
    if (this.isDisabled(node)) return;
    const rows = this.getRows();
    const anchor = this.getCursor()?.anchor;
    const selected = selectNode(node, mode, {
      rows,
      // What a search hides doesn't stay selected behind it.
      selected: this.props.selectedNodes.filter((other) => findRowIndex(rows, other) >= 0),
      anchor,
      isInRange: this.isMeantByRange,
    });
    this.report(selected, node, mode === "list" ? anchor : node);
  }

  private report(selected: readonly TreeNodeRef[], node: TreeNodeRef, anchor = node) {
    this.setState({ cursor: { selected, node, anchor } });
    this.props.onNodeSelect(selected);
  }

  /** The row that an event happened on; nothing beside the rows. */
  private findRow({ target }: { readonly target: EventTarget }): TreeRow | undefined {
    const slot = (target as Element).closest<HTMLElement>(".tree-slot");
    return slot ? this.getRows()[Number(slot.dataset.row)] : undefined;
  }

  private findDirectoryId(event: DragEvent): string | null {
    const row = this.findRow(event);
    return (row?.type === "directory" ? row.node.id : row?.path.at(-1)) ?? null;
  }

  private open(row: TreeRow, newTab = false) {
    const { id } = row.node;
    if (row.type === "document") this.props.onOpenDocument?.(id, newTab);
    else this.props.onCollapseToggle(id, !row.node.collapsed);
  }

  // Mouse

  private readonly handleClick = (event: MouseEvent) => {
    const row = this.findRow(event);
    if (!row) {
      // New documents then go to the top level.
      if (this.props.requests) this.props.onNodeSelect([]);
      return;
    }
    if ((event.target as Element).closest(".tree-caret")) this.open(row);
    else this.select(refOf(row), getSelectMode(event));
  };

  private readonly handleDoubleClick = (event: MouseEvent) => {
    const row = this.findRow(event);
    if (row && !(event.target as Element).closest(".tree-caret")) this.open(row);
  };

  private readonly handleContextMenu = (event: MouseEvent) => {
    event.preventDefault();
    const row = this.findRow(event);
    if (row) this.openMenu(refOf(row));
  };

  /** On touch screens two quick presses take the place of a double click. */
  private readonly handlePress = (event: MouseEvent) => {
    const row = this.findRow(event);
    if (row?.type !== "document") return;
    event.preventDefault();
    event.stopPropagation();
    const { id } = row.node;
    const isSecond =
      this.lastPress.id === id && event.timeStamp - this.lastPress.time < doublePressMs;
    this.lastPress = { id: isSecond ? "" : id, time: event.timeStamp };
    if (isSecond) this.open(row);
  };

  private openMenu(node: TreeNodeRef) {
    if (!this.props.requests || this.isDisabled(node)) return;
    const { selectedNodes } = this.props;
    this.report(holdsNode(selectedNodes, node) ? selectedNodes : [node], node);
    // The menu belongs to the row that is drawn with it now.
    setTimeout(() => this.menu.current?.trigger());
  }

  private readonly handleDragStart = (event: DragEvent) => {
    const row = this.findRow(event);
    if (!row) return;
    const node = refOf(row);
    const { tree, selectedNodes } = this.props;
    const nodes = holdsNode(selectedNodes, node) ? selectedNodes : [node];
    if (nodes !== selectedNodes) this.report(nodes, node);
    this.drag.start(event, nodes, treeNodeOps.getBlackListForMovingTo(tree, nodes));
  };

  // Keyboard

  private readonly handleKeyDown = (event: KeyboardEvent) => {
    // Keys pressed in an open menu come by as well.
    if (event.target !== event.currentTarget) return;
    const rows = this.getRows();
    const cursor = this.getCursor();
    const index = findRowIndex(rows, cursor?.node);
    const isHandled =
      this.handleMove(event, rows, index) ||
      this.handleCommand(event, rows[index]) ||
      this.handleLetter(event, rows, index);
    if (!isHandled) return;
    event.preventDefault();
    event.stopPropagation();
  };

  private handleMove(event: KeyboardEvent, rows: readonly TreeRow[], index: number): boolean {
    const height = this.list.current?.element?.clientHeight ?? 0;
    const action = readTreeKey(event.key, rows, index, Math.floor(height / rowHeight));
    if (!action || event.altKey) return false;
    if (action.toggle) this.open(action.toggle);
    else if (action.move) this.moveTo(action.move.to, action.move.step, getSelectMode(event));
    return true;
  }

  private moveTo(index: number, step: 1 | -1, mode: SelectMode) {
    const rows = this.getRows();
    let to = index;
    let row = rows[to];
    while (row && this.isDisabled(refOf(row))) {
      to += step;
      row = rows[to];
    }
    if (!row) return;
    const node = refOf(row);
    const { selectedNodes: selected } = this.props;
    // With Ctrl the keyboard walks past the selection; the space bar then adds to it.
    if (mode === "multiple") this.setState({ cursor: { selected, node, anchor: node } });
    else this.select(node, mode);
    this.list.current?.scrollToRow({ index: to, align: "auto" });
  }

  private handleCommand(event: KeyboardEvent, row: TreeRow | undefined): boolean {
    const { requests, disableAction, selectedNodes } = this.props;
    const hasCtrl = event.ctrlKey || event.metaKey;
    if (event.key === "Escape" && requests && selectedNodes.length > 0) {
      this.props.onNodeSelect([]);
      return true;
    }
    if (hasCtrl && keyName(event) === "a" && requests) {
      const nodes = this.getRows().map(refOf).filter(this.isMeantByRange);
      // Coming from the search, the keyboard is on no row yet.
      const current = row ? refOf(row) : nodes[0];
      if (current) this.report(nodes, current);
      return true;
    }
    if (!row) return false;
    if (event.key === "Enter") {
      if (this.props.onConfirm) this.props.onConfirm();
      else this.open(row, hasCtrl);
    } else if (event.key === " ") {
      this.select(refOf(row), hasCtrl ? "multiple" : "single");
    } else if (event.key === "ContextMenu" || (event.key === "F10" && event.shiftKey)) {
      this.openMenu(refOf(row));
    } else if (event.key === "F2" && requests && !disableAction) {
      requests.onRequestRename(refOf(row));
    } else if (event.key === "Delete" && requests && !disableAction && selectedNodes.length > 0) {
      requests.onRequestDelete();
    } else {
      return false;
    }
    return true;
  }

  private handleLetter(event: KeyboardEvent, rows: readonly TreeRow[], index: number): boolean {
    const names = rows.map(({ node }) => node.name);
    const found = this.typing.find(event, names, index);
    if (found !== undefined && found >= 0) this.moveTo(found, 1, "single");
    return found !== undefined;
  }

  // Drawing

  override render() {
    const { ariaLabel, requests, emptyText } = this.props;
    const { drag } = this.state;
    const rows = this.getRows();
    const cursor = this.getCursor();
    const current = rows[findRowIndex(rows, cursor?.node)];
    return (
      <List
        listRef={this.list}
        className={classNames("document-tree", drag?.target === null && "tree-drop-target")}
        role="tree"
        aria-label={ariaLabel}
        aria-multiselectable={Boolean(requests)}
        aria-activedescendant={current && this.getElementId(current)}
        tabIndex={0}
        rowComponent={TreeSlot}
        rowCount={rows.length}
        rowHeight={rowHeight}
        rowKey={getRowKey}
        // A new function each time: every slot asks for its row again, and rows that show the same
        // as before are not drawn.
        rowProps={{ rows, drag, drawRow: (row: TreeRow) => this.renderRow(row, cursor) }}
        onClick={this.handleClick}
        onDoubleClick={appEnvironment.isMobileOrTablet() ? undefined : this.handleDoubleClick}
        onMouseDown={appEnvironment.isMobileOrTablet() ? this.handlePress : keepFocusForMenu}
        onContextMenu={this.handleContextMenu}
        onKeyDown={this.handleKeyDown}
        {...(requests && this.dropHandlers)}
      >
        {rows.length === 0 && emptyText && <p className="tree-empty">{emptyText}</p>}
      </List>
    );
  }

  private readonly dropHandlers = {
    onDragStart: this.handleDragStart,
    onDragEnd: this.drag.end,
    onDragOver: (event: DragEvent) => this.drag.handleOver(event, this.findDirectoryId(event)),
    onDragLeave: (event: DragEvent) => this.drag.handleLeave(event),
    onDrop: (event: DragEvent) => this.drag.handleDrop(event, this.findDirectoryId(event)),
  };

  /** The selected and the opened document are found in the page by their own ids. */
  private getElementId(row: TreeRow): string {
    const { id } = row.node;
    const isMarked =
      this.props.onOpenDocument &&
      row.type === "document" &&
      (id === this.props.openedDocumentId || holdsNode(this.props.selectedNodes, refOf(row)));
    return isMarked ? `tn-${id}` : `${this.treeId}-${id}`;
  }

  private renderRow(row: TreeRow, cursor: Cursor | undefined) {
    const node = refOf(row);
    const { selectedNodes, openedDocumentId, requests } = this.props;
    const isSelected = holdsNode(selectedNodes, node);
    const isDisabled = this.isDisabled(node);
    const isCurrent = cursor?.node.id === node.id && cursor.node.type === node.type;
    const isDragged =
      isSelected ||
      selectedNodes.some(({ id, type }) => type === "directory" && row.path.includes(id));
    const display: TreeNodeDisplay = {
      elementId: this.getElementId(row),
      level: row.path.length,
      position: row.position,
      siblings: row.siblings,
      isSelected,
      isDisabled,
      isFaded: isDisabled || (!!this.state.drag && isDragged),
      isCurrent,
      draggable: Boolean(requests),
      menu: isSelected && (this.renderRemoveMark(row) || (isCurrent && this.renderMenu(row))),
    };
    return row.type === "document" ? (
      <TreeDocumentNode
        {...display}
        document={row.node}
        isOpened={row.node.id === openedDocumentId}
        filter={this.props.filter}
        showUserInfo={this.props.showUserInfo && row.path.length === 0}
      />
    ) : (
      <TreeDirectoryNode {...display} directory={row.node} />
    );
  }

  private renderMenu(row: TreeRow) {
    const { requests, selectedNodes, disableAction } = this.props;
    return (
      requests && (
        <TreeRowMenu
          ref={this.menu}
          row={row}
          isSeveral={selectedNodes.length > 1}
          disabled={disableAction}
          requests={requests}
          onOpen={(newTab) => this.open(row, newTab)}
        />
      )
    );
  }

  private renderRemoveMark(row: TreeRow) {
    const { onRequestRemove } = this.props;
    const { name, ownSharedLink } = row.node;
    // What lies in a shared directory is shared with it.
    const isRemovable = row.path.length === 0 && ownSharedLink && ownSharedLink !== tutorialLink;
    if (!onRequestRemove || !isRemovable) return undefined;
    const label = `Remove "${name}"`;
    return (
      <span className="node-action-menu">
        <button
          type="button"
          className="tree-remove-mark"
          title={label}
          aria-label={label}
          onClick={() => onRequestRemove(row)}
        >
          <Icon name="close" size={14} />
        </button>
      </span>
    );
  }
}

interface SlotProps {
  rows: readonly TreeRow[];
  drag: DragDisplay | undefined;
  drawRow: (row: TreeRow) => React.ReactNode;
}

/** The place of a row in the list, and its part of the directory that would take a drop. */
function TreeSlot({ index, style, rows, drag, drawRow }: RowComponentProps<SlotProps>) {
  const row = rows[index];
  if (!row) return null;
  const target = drag?.target;
  const isTarget = target && (row.node.id === target || row.path.includes(target));
  return (
    <div
      className={classNames("tree-slot", isTarget && "tree-drop-target")}
      data-row={index}
      role="none"
      style={style}
    >
      {drawRow(row)}
    </div>
  );
}

const getRowKey = (index: number, { rows }: SlotProps) => {
  const row = rows[index];
  return row ? `${row.type}-${row.node.id}` : index;
};

/** Whoever opens the menu of a row, and chooses or not, goes on writing where they were. */
function keepFocusForMenu(event: MouseEvent): void {
  if (event.button === 2) event.preventDefault();
}
