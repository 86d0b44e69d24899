/*
 * Draws the sidebar with the user's document tree and carries out what is asked of it there, such
 * as opening, moving, folding, searching and creating. Documents, tabs and folds live in the
 * store, while the selection, the search text, the errors and most dialogs are the component's own
 * state. A selection is set in one of two ways: selectVisible leaves the folds alone and climbs to
 * a folded directory, while reveal unfolds what is around the nodes and scrolls to them. A store
 * subscription lets the selection follow the tab that shows.
 */
import { Component, createRef } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type {
  DocumentTreeNodes,
  MaintainInfo,
  TreeNodeRef,
} from "../../model/records/storeTypes.ts";
import { documentTreeService } from "../../services/documentTreeService.ts";
import { treeSettingsSubmitter } from "../../services/treeSettingsSubmitter.ts";
import { appStore } from "../../workspace/appStore.ts";
import { dockingLayouts, historyPanelKey } from "../../workspace/dockingLayouts.ts";
import { noTab } from "../../workspace/docTabsState.ts";
import { requestEditingDocument } from "../../workspace/documentOpener.ts";
import { StateView } from "../../workspace/StateView.tsx";
import { loadFirstDocument, loadStartUpData, showWorkspaceError } from "../../workspace/startUp.ts";
import { customDocuments, setTree } from "../../workspace/stateChanges.ts";
import { moveNodes } from "../../workspace/treeActions.ts";
import { treeNodeOps } from "../../workspace/treeNodeOps.ts";
import type { AppState } from "../../workspace/types.ts";
import { CourseMenu } from "../docking/courseDocking.tsx";
import "./DocumentSidebar.css";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { DocumentSidebarBody } from "./DocumentSidebarBody.tsx";
import { MoveDocumentsDialog } from "./dialogs/MoveDocumentsDialog.tsx";
import { RenameDialog } from "./dialogs/RenameDialog.tsx";
import { TreeActionDialogs, type TreeActionInfo } from "./dialogs/TreeActionDialogs.tsx";
import { ResizableContainer } from "./ResizableContainer.tsx";
import type { DocumentTreeView } from "./tree/DocumentTreeView.tsx";
import type { TreeRequests } from "./tree/TreeRowMenu.tsx";
import { treeNameFilter } from "./tree/treeNameFilter.ts";

export interface DocumentSidebarProps {
  /** The workspace is in its full-screen view. The sidebar keeps its state. */
  hidden?: boolean;
  /**
   * Gets a copy, and is called only if the start-up answer carries such info.
   */
  onMaintainInfo?: (info: MaintainInfo) => void;
  /** The documents and the one that was open last are there, or why they aren't. */
  onStarted?: () => void;
  /** The document that was asked for is there, or why it isn't. */
  onDocumentOpened?: () => void;
  /** Saves a node of the tree, with all below it, as a .tolvane archive. */
  onRequestSaveAsTolvane: (node: TreeNodeRef) => void;
}

interface SidebarState {
  /**
   * The first entry decides where new documents and directories go.
   */
  readonly selectedNodes: readonly TreeNodeRef[];
  /** Until the start-up data is there, and during a move. */
  readonly isTreeLoading: boolean;
  /** The tree could not be loaded. */
  readonly treeLoadError?: string | undefined;
  /** Shown until the user goes on. */
  readonly moveError?: string | undefined;
  /**
   * Empty means no search. While there is a text, folding single directories is ignored.
   */
  readonly searchText: string;
  readonly dialogActionInfo?: TreeActionInfo | undefined;
  readonly directorySelectShow: boolean;
  /** A document on its way into the tab that was selected when it was asked for. */
  readonly requestingOpenDocument?: { readonly id: string; readonly tabId: string } | undefined;
}

/**
 * Both bounds are in pixels and apply to dragging the edge; a width that comes from the store is
 * drawn without them.
 */
const minWidth = 180;
const maxWidth = 600;

const selectInputs = ({ docking, documents, sidebar, user }: AppState) => ({
  tree: documents.tree,
  sharedTree: documents.sharedTree,
  selectedId: documents.docTabs.selectedId,
  renameRequestInfo: documents.renameRequestInfo,
  show: sidebar.show,
  width: sidebar.width,
  dockedHeight: dockingLayouts.getHeightInSidebar(docking),
  isAnonymous: user.isAnonymous,
});

type SidebarInputs = ReturnType<typeof selectInputs>;

/**
 * Reads the store when called, so that a step after a dispatch works with the new tree and not
 * with the one last drawn.
 */
const readDocuments = () => appStore.getState().documents;

/** Arranges the user's documents, and has them brought at the start. */
export class DocumentSidebar extends Component<DocumentSidebarProps, SidebarState> {
  /**
   * Loading starts as true, so that the tree isn't announced as empty before fetchInit has ended.
   */
  override state: SidebarState = {
    selectedNodes: [],
    isTreeLoading: true,
    searchText: "",
    directorySelectShow: false,
  };
  private readonly treeView = createRef<DocumentTreeView>();
  /** Selected because it is new, and not because the next one should go into it. */
  private newDirectoryId: string | undefined;
  /**
   * The last result of the name filter with the two inputs it came from, so that drawing again
   * doesn't filter again.
   */
  private filtered: { from: DocumentTreeNodes; text: string; tree: DocumentTreeNodes } | undefined;
  /**
   * The tab that followTab dealt with last. Starting from noTab makes the first real tab count as
   * a change.
   */
  private followedId = noTab;
  private unsubscribe: (() => void) | undefined;

  override async componentDidMount() {
    // Comes before the loading, so that a tab selected in the meantime isn't missed.
    this.unsubscribe = appStore.subscribe(this.followTab);
    // An embedded view draws no sidebar and needs no tree, but the active document is loaded all
    // the same.
    const tree = appEnvironment.isEmbedded() ? undefined : this.fetchInit();
    // Both loads run side by side. fetchInit turns its own failure into treeLoadError, so a tree
    // that can't be loaded doesn't hold back onStarted.
    await Promise.all([tree, this.fetchActiveDocument()]);
    this.props.onStarted?.();
  }

  override componentWillUnmount() {
    this.unsubscribe?.();
  }

  /** What is made next goes beside the document that shows. The tree stays as it is unfolded. */
  private readonly followTab = () => {
    const { tree, docTabs } = readDocuments();
    // The store calls this for changes of any kind. Without the early return, what the user
    // selected in the tree would be lost at the next unrelated change.
    if (docTabs.selectedId === this.followedId) return;
    // Noted even if the tree doesn't have the document, as with one that is only in the shared
    // tree; the selection then stays.
    this.followedId = docTabs.selectedId;
    if (treeNodeOps.findDocument(tree, docTabs.selectedId)) this.selectShown();
  };

  private readonly selectShown = () => {
    // Also runs after a deletion, when the old selection may name nodes that are gone. If the tree
    // lacks the document that shows, nothing is selected.
    const { tree, docTabs } = readDocuments();
    const shown = treeNodeOps.findDocument(tree, docTabs.selectedId);
    this.selectVisible(tree, shown ? [{ id: shown.id, type: "document" }] : []);
  };

  // Start-up

  private async fetchInit() {
    try {
      const answer = await appStore.dispatch(loadStartUpData());
      // Reads the tree from the store, so it has to wait for the dispatch above.
      this.selectOpenedDocument();
      // Not awaited, so the tree stops loading without waiting for this document.
      // openFirstDocument reports its own failure.
      if (answer.isFirstLoginAndNoDocument) void this.openFirstDocument(answer.tree);
      if (answer.maintainInfo) this.props.onMaintainInfo?.({ ...answer.maintainInfo });
    } catch (error) {
      // Nothing clears this while the component is mounted: the header stays disabled, and the
      // message takes precedence over that of a failed move.
      this.setState({ treeLoadError: (error as Error).message });
    } finally {
      this.setState({ isTreeLoading: false });
    }
  }

  /** What was written before signing in is the user's first document. */
  private async openFirstDocument(tree: DocumentTreeNodes) {
    try {
      const id = await documentTreeService.handleFirstUserLogin(tree);
      // Without an id nothing is opened, and no error is shown.
      if (id) this.openDocument(id, false);
    } catch (error) {
      appStore.dispatch(showWorkspaceError((error as Error).message));
    }
  }

  private async fetchActiveDocument() {
    if (await appStore.dispatch(loadFirstDocument())) this.selectOpenedDocument();
  }

  /** The tree and the document come in any order. Without a document the tree's first is selected. */
  private selectOpenedDocument() {
    const { tree, docTabs } = readDocuments();
    // Runs after each of the two loads. If the tree comes first, its first document is selected
    // for the time being, and the call after the other load puts that right. An empty tree selects
    // nothing.
    const opened = treeNodeOps.findDocument(tree, docTabs.selectedId) ?? tree.documents[0];
    if (!opened) return;
    const node: TreeNodeRef = { id: opened.id, type: "document" };
    this.selectVisible(tree, [node]);
    this.scrollTo(node);
  }

  // The tree

  private getShownTree(tree: DocumentTreeNodes): DocumentTreeNodes {
    const { searchText: text } = this.state;
    // Comparing the tree by identity is enough as long as trees are replaced and never changed in
    // place; otherwise an outdated result would stay on show.
    if (this.filtered?.from !== tree || this.filtered.text !== text) {
      this.filtered = { from: tree, text, tree: treeNameFilter.filter(tree, text) };
    }
    return this.filtered.tree;
  }

  private readonly selectNodes = (selectedNodes: readonly TreeNodeRef[]) => {
    // A selection made here ends the special treatment of a directory that was just created, and
    // takes away the message of a failed move.
    this.newDirectoryId = undefined;
    this.setState({ selectedNodes, moveError: undefined });
  };

  private readonly openDocument = (id: string, newTab: boolean, byShared = false) => {
    // The object itself marks the request. If b is asked for while a is still on its way, the end
    // of a finds b's object in the state and leaves it there.
    const request = { id, tabId: readDocuments().docTabs.selectedId };
    this.setState({ requestingOpenDocument: request });
    void appStore.dispatch(requestEditingDocument({ docId: id, newTab, byShared })).finally(() => {
      this.setState(({ requestingOpenDocument }) =>
        requestingOpenDocument === request ? { requestingOpenDocument: undefined } : null,
      );
      this.props.onDocumentOpened?.();
    });
  };

  /** Where new documents and directories go; null for the top level. */
  private getSelectedDirectoryId(): string | null {
    // Of several selected nodes only the first counts. A document stands for the directory it is
    // in, so one at the top level gives null.
    const [node] = this.state.selectedNodes;
    if (!node) return null;
    if (node.type === "directory") return node.id;
    return treeNodeOps.parentOf(readDocuments().tree, node)?.id ?? null;
  }

  private async moveNodesTo(
    nodes: readonly TreeNodeRef[],
    directoryId: string | null,
    selectTarget: boolean,
  ) {
    this.setState({ isTreeLoading: true, moveError: undefined });
    try {
      await appStore.dispatch(moveNodes(nodes, directoryId));
      // Reached only if the move went through, so a failed one leaves the selection as it was. The
      // top level has no node that could be selected.
      if (selectTarget && directoryId) this.reveal([{ id: directoryId, type: "directory" }]);
    } catch (error) {
      this.setState({ moveError: (error as Error).message });
    } finally {
      this.setState({ isTreeLoading: false });
    }
  }

  private readonly locateOpendedDoc = () => {
    const { selectedId } = readDocuments().docTabs;
    // A document that the tree doesn't have is dropped by reveal, and nothing changes.
    if (selectedId !== noTab) this.reveal([{ id: selectedId, type: "document" }]);
  };

  /** Unfolds what is around the nodes, selects them and brings the first into view. */
  private reveal(nodes: readonly TreeNodeRef[]) {
    const { tree } = readDocuments();
    // Only documents are looked up; a directory passes unchecked, so callers should hand over one
    // that exists. If no node is left, folds and selection stay.
    const known = nodes.filter(
      ({ id, type }) => type === "directory" || treeNodeOps.findDocument(tree, id),
    );
    const [first] = known;
    if (!first) return;
    // Unfolds first, so that the rows to scroll to get drawn. A directory among the nodes isn't
    // unfolded itself, as its path holds only what is around it.
    this.setCollapsed(false, new Set(known.flatMap((node) => findPath(tree, node))));
    this.selectNodes(known);
    this.scrollTo(first);
  }

  /**
   * If the sidebar is gone when the timer fires, the ref is empty and nothing happens.
   */
  private scrollTo(node: TreeNodeRef) {
    // By then the rows that the change brought are there.
    setTimeout(() => this.treeView.current?.scrollToNode(node), 100);
  }

  /** Folds or unfolds these directories, and has the store remember those that changed. */
  private setCollapsed(collapsed: boolean, ids?: ReadonlySet<string>) {
    const { tree } = readDocuments();
    const next = treeNodeOps.updateMultipleDirectories(tree, (node) => {
      // Without ids every directory is meant. One that is already as wanted goes back untouched
      // and isn't submitted.
      if (node.collapsed === collapsed || (ids && !ids.has(node.id))) return node;
      treeSettingsSubmitter.addCollapsedToggleAction({ id: node.id, collapsed });
      return { ...node, collapsed };
    });
    // The same object means that no directory had to change.
    if (next === tree) return;
    appStore.dispatch(setTree(next));
    // Only folding can hide selected nodes. The new tree is handed over because the folds just
    // made have to count.
    if (collapsed) this.selectVisible(next);
  }

  /** A directory that closes over selected nodes is selected in their place. */
  private selectVisible(tree: DocumentTreeNodes, selected = this.state.selectedNodes) {
    // Keyed by type and id, so that nodes ending up in the same directory count once. If d1 and d2
    // are selected in directory B inside A, folding A turns both into "directory A", which leaves
    // one selected node.
    const visible = new Map<string, TreeNodeRef>();
    for (const node of selected) {
      // The path starts with the outermost directory, so this finds the folded one whose own row
      // still shows, even if others below it are folded too.
      const folded = findPath(tree, node).find(
        (id) => treeNodeOps.findDirectory(tree, id)?.collapsed,
      );
      const shown: TreeNodeRef = folded ? { id: folded, type: "directory" } : node;
      visible.set(`${shown.type} ${shown.id}`, shown);
    }
    this.setState({ selectedNodes: [...visible.values()] });
  }

  private readonly toggleDirectory = (id: string, collapsed: boolean) => {
    // A search unfolds all that it finds.
    if (!this.state.searchText) this.setCollapsed(collapsed, new Set([id]));
  };

  private readonly requests: TreeRequests = {
    onRequestMove: (directoryId) => {
      const { tree } = readDocuments();
      // Looked up before the move. An unfolded target shows the moved nodes, which stay selected;
      // a folded one hides them and is selected in their place.
      const isFolded = directoryId && treeNodeOps.findDirectory(tree, directoryId)?.collapsed;
      void this.moveNodesTo(this.state.selectedNodes, directoryId, !!isFolded);
    },
    onRequestOpenMove: () => this.setState({ directorySelectShow: true }),
    // Unlike the other dialogs, the one for renaming gets its request from the store.
    onRequestRename: ({ id, type }) =>
      appStore.dispatch({ type: "showDocumentRename", nodeId: id, nodeType: type }),
    onRequestDelete: () =>
      this.setState(({ selectedNodes }) => ({
        dialogActionInfo: { type: "delete", selectedNodes },
      })),
    onRequestDuplicateDocument: (id) => {
      const { tree } = readDocuments();
      const name = treeNodeOps.findDocument(tree, id)?.name ?? "";
      const directoryId = treeNodeOps.parentOf(tree, { id, type: "document" })?.id ?? null;
      this.setState({ dialogActionInfo: { type: "duplicate", id, name, directoryId } });
    },
    onRequestShare: (node) =>
      appStore.dispatch(customDocuments((state) => ({ ...state, shareRequestInfo: node }))),
    onRequestAddDocument: () => this.showCreation("newDocument"),
    onRequestAddDirectory: () => this.showCreation("newDirectory"),
    onRequestSaveAsZip: (node) => this.props.onRequestSaveAsTolvane(node),
    onRequestDocHistory: (docId) => {
      const docName = treeNodeOps.findDocument(readDocuments().tree, docId)?.name ?? "";
      appStore.dispatch({
        type: "docking_change",
        // The entries after the spread replace whatever openContainer returned for them.
        change: (layout) => ({
          ...dockingLayouts.openContainer(layout),
          history: { docId, docName },
          selectedPanel: historyPanelKey,
        }),
      });
    },
  };

  private showCreation(type: "newDocument" | "newDirectory") {
    const selectedId = this.getSelectedDirectoryId();
    // A directory that was just made is selected, yet a second one goes beside it. With n new in
    // p, the next directory gets p, or null if n is at the top level, while a new document goes
    // into n.
    const isBeside = type === "newDirectory" && selectedId && selectedId === this.newDirectoryId;
    const directoryId = isBeside
      ? (treeNodeOps.parentOf(readDocuments().tree, { id: selectedId, type: "directory" })?.id ??
        null)
      : selectedId;
    this.setState({ dialogActionInfo: { type, directoryId } });
  }

  private readonly showCreated = (node: TreeNodeRef) => {
    // Has to come first: on its way through selectNodes it clears newDirectoryId, which is set
    // only afterwards.
    this.showNew([node]);
    if (node.type === "directory") this.newDirectoryId = node.id;
  };

  /**
   * Single folds can't be changed during a search, so the finds may lie in directories that are
   * still folded in the store. reveal opens those around the selection.
   */
  private readonly search = (searchText: string) => {
    this.setState({ searchText });
    // What was chosen among the finds would be lost among all the others.
    if (!searchText) this.reveal(this.state.selectedNodes);
  };

  private readonly showNew = (nodes: readonly TreeNodeRef[]) => {
    // A search that is still on could filter the new nodes out.
    this.setState({ searchText: "" });
    this.reveal(nodes);
  };

  /** Selects what has come to the top level since, which may be far from what the user sees. */
  showAdded(before: DocumentTreeNodes) {
    // Takes the tree from before the addition. Directories and documents share one set, so their
    // ids must not coincide.
    const known = new Set([...before.directories, ...before.documents].map(({ id }) => id));
    const { directories, documents } = readDocuments().tree;
    // Directories come first, so with one new directory and two new documents the view scrolls to
    // the directory. If nothing is new, the search still ends but the selection stays.
    const added: readonly TreeNodeRef[] = [
      ...directories.map(({ id }) => ({ id, type: "directory" as const })),
      ...documents.map(({ id }) => ({ id, type: "document" as const })),
    ].filter(({ id }) => !known.has(id));
    this.showNew(added);
  }

  // Drawing

  override render() {
    if (appEnvironment.isEmbedded()) return null;
    return <StateView select={selectInputs}>{this.renderSidebar}</StateView>;
  }

  /**
   * The dialogs stand beside the sidebar's element and not in it, so hiding the sidebar doesn't
   * hide them.
   */
  private readonly renderSidebar = (inputs: SidebarInputs) => {
    const { state } = this;
    const { tree, show } = inputs;
    return (
      <>
        <div className="document-sidebar no-print" hidden={this.props.hidden}>
          {this.renderPanel(inputs)}
          {!show && (
            <button
              type="button"
              className="sidebar-tab"
              title="Show Sidebar"
              aria-label="Show Sidebar"
              onClick={() => appStore.dispatch({ type: "sidebar_show", show: true })}
            >
              <SidebarIcon name="doubleRight" />
            </button>
          )}
        </div>
        <TreeActionDialogs
          actionInfo={state.dialogActionInfo}
          onCreated={this.showCreated}
          onDeleted={this.selectShown}
          onClose={() => this.setState({ dialogActionInfo: undefined })}
        />
        <RenameDialog request={inputs.renameRequestInfo} />
        <MoveDocumentsDialog
          show={state.directorySelectShow}
          tree={tree}
          sourceNodes={state.selectedNodes}
          onOk={(directoryId) => {
            // Closes the dialog without waiting for the move, whose progress and failure show in
            // the tree's area.
            this.setState({ directorySelectShow: false });
            void this.moveNodesTo(state.selectedNodes, directoryId, true);
          }}
          onClose={() => this.setState({ directorySelectShow: false })}
        />
      </>
    );
  };

  private renderPanel(inputs: SidebarInputs) {
    const { tree, sharedTree, selectedId, show, width, dockedHeight, isAnonymous } = inputs;
    // A requested document is marked as open before it has arrived, but only in its own tab. If b
    // is asked for in tab a, b is marked while a is selected; after a switch to c, it is c. On
    // mobile devices and tablets a stored width of 180 is drawn as 300.
    const { requestingOpenDocument: requested, ...state } = this.state;
    return (
      <ResizableContainer
        className="sidebar-panel"
        // Not displayed, it keeps its place in the tree and its search.
        style={{
          width: appEnvironment.isMobileOrTablet() ? Math.max(300, width) : width,
          display: show ? undefined : "none",
          paddingBottom: dockedHeight,
        }}
        position="right"
        min={minWidth}
        max={maxWidth}
        onResized={(newWidth) => {
          // The store's width redraws the panel, and the submitter gets the same number.
          appStore.dispatch({ type: "sidebar_setWidth", width: newWidth });
          treeSettingsSubmitter.setSidebarWidth(newWidth);
        }}
      >
        <CourseMenu />
        <DocumentSidebarBody
          treeRef={this.treeView}
          tree={this.getShownTree(tree)}
          sharedTree={sharedTree}
          selectedNodes={state.selectedNodes}
          openedDocumentId={requested?.tabId === selectedId ? requested.id : selectedId}
          isTreeLoading={state.isTreeLoading}
          treeLoadError={state.treeLoadError ?? state.moveError}
          isHeaderDisable={state.isTreeLoading || !!state.treeLoadError || isAnonymous}
          isAnonymous={isAnonymous}
          searchText={state.searchText}
          requests={this.requests}
          onNodeSelect={this.selectNodes}
          onCollapseToggle={this.toggleDirectory}
          onOpenDocument={this.openDocument}
          onOpenSharedDocument={(id, newTab) => this.openDocument(id, newTab, true)}
          onLocateCurDoc={this.locateOpendedDoc}
          onCollapseAll={() => this.setCollapsed(true)}
          onSearchChange={this.search}
          onHide={() => appStore.dispatch({ type: "sidebar_show", show: false })}
        />
      </ResizableContainer>
    );
  }
}

/** The ids of the directories around a node, the outermost first. */
function findPath(tree: DocumentTreeNodes, node: TreeNodeRef): string[] {
  // Climbs from parent to parent. For a document in B, which is in A, the result is A, B; for a
  // node at the top level it is empty. The node itself is never part of it.
  const parent = treeNodeOps.parentOf(tree, node);
  return parent ? [...findPath(tree, { id: parent.id, type: "directory" }), parent.id] : [];
}
