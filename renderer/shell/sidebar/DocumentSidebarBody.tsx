/*
 * Lays out the inside of the sidebar and keeps no state: data comes in through the props, and what
 * the user does goes back out through callbacks. The header and the tree get the same filtered
 * tree, selection and disabled flag, so they agree with each other. Loading and errors cover only
 * the user's own documents, not the shared ones below.
 */
import type { Ref } from "react";
import type { DocumentTreeNodes, TreeNodeRef } from "../../model/records/storeTypes.ts";
import { envSettings } from "../../services/envSettings.ts";
import { LoginPrompt } from "../online/AccountArea.tsx";
import { LoadableArea } from "./LoadableArea.tsx";
import { SharedSection } from "./SharedSection.tsx";
import { SidebarHeader } from "./SidebarHeader.tsx";
import { DocumentTreeView } from "./tree/DocumentTreeView.tsx";
import type { TreeRequests } from "./tree/TreeRowMenu.tsx";

interface DocumentSidebarBodyProps {
  /**
   * Handed on to the tree view, so that the owner can scroll it to a node.
   */
  treeRef: Ref<DocumentTreeView>;
  /** As it is shown: only what matches the search. */
  tree: DocumentTreeNodes;
  /**
   * Its section is drawn only if sharing isn't disabled and there is at least one directory or
   * document at the top level.
   */
  sharedTree: DocumentTreeNodes;
  selectedNodes: readonly TreeNodeRef[];
  openedDocumentId: string;
  isTreeLoading: boolean;
  treeLoadError: string | undefined;
  /**
   * Disables the actions in the tree as well as the header.
   */
  isHeaderDisable: boolean;
  isAnonymous: boolean;
  /**
   * Also goes to the tree as its filter, and decides how an empty list is worded.
   */
  searchText: string;
  requests: TreeRequests;
  onNodeSelect: (nodes: readonly TreeNodeRef[]) => void;
  onCollapseToggle: (id: string, collapsed: boolean) => void;
  onOpenDocument: (id: string, newTab: boolean) => void;
  onOpenSharedDocument: (id: string, newTab: boolean) => void;
  onLocateCurDoc: () => void;
  onCollapseAll: () => void;
  onSearchChange: (text: string) => void;
  onHide: () => void;
}

/** The header, the user's documents, and below them what others share. */
export function DocumentSidebarBody(props: DocumentSidebarBodyProps) {
  const { tree, sharedTree, searchText, selectedNodes, isHeaderDisable, isTreeLoading } = props;
  const { requests } = props;
  // Reaches the tree only when nothing is loading and no error is shown, so that a list that
  // hasn't come isn't called empty.
  const emptyText = searchText ? "No document has this name" : "No documents yet";
  return (
    <>
      <SidebarHeader
        tree={tree}
        searchText={searchText}
        selectedNodes={selectedNodes}
        isDisable={isHeaderDisable}
        onCreate={requests.onRequestAddDocument}
        onDirectoryCreate={requests.onRequestAddDirectory}
        onMove={requests.onRequestOpenMove}
        onLocateCurDoc={props.onLocateCurDoc}
        onCollapseAll={props.onCollapseAll}
        onSearchChange={props.onSearchChange}
        onHide={props.onHide}
      />
      <LoadableArea
        className="documents-area"
        isLoading={isTreeLoading}
        error={props.treeLoadError}
      >
        <DocumentTreeView
          ref={props.treeRef}
          ariaLabel="Documents"
          tree={tree}
          filter={searchText}
          selectedNodes={selectedNodes}
          openedDocumentId={props.openedDocumentId}
          emptyText={isTreeLoading || props.treeLoadError ? undefined : emptyText}
          disableAction={isHeaderDisable}
          requests={requests}
          onNodeSelect={props.onNodeSelect}
          onCollapseToggle={props.onCollapseToggle}
          onOpenDocument={props.onOpenDocument}
        />
      </LoadableArea>
      <LoginPrompt />
      {!envSettings.shareFeatureDisabled() &&
        sharedTree.directories.length + sharedTree.documents.length > 0 && (
          <SharedSection
            tree={sharedTree}
            isAnonymous={props.isAnonymous}
            openedDocumentId={props.openedDocumentId}
            onOpenDocument={props.onOpenSharedDocument}
          />
        )}
    </>
  );
}
