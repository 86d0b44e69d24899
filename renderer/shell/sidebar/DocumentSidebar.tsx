import { Component } from "react";
import type { MaintainInfo, TreeNodeRef } from "../../model/storeTypes.ts";

export interface DocumentSidebarProps {
  /** The workspace is in its full-screen view. The sidebar keeps its state. */
  hidden?: boolean;
  onMaintainInfo?: (info: MaintainInfo) => void;
  /** The start-up data is in the state. */
  onInitCompleted?: () => void;
  /** Saves a node of the tree, with all below it, as a .tolvane archive. */
  onRequestSaveAsTolvane: (node: TreeNodeRef) => void;
}

/** Loads the start-up data and the first document, and arranges the user's documents. */
export class DocumentSidebar extends Component<DocumentSidebarProps> {
  override render() {
    return null;
  }
}
