import type { Ref } from "react";
import type { TreeNodeRef } from "../../../model/records/storeTypes.ts";
import { NodeActionMenu } from "./NodeActionMenu.tsx";
import { sidebarActionItems, type TreeCommand } from "./sidebarActionItems.tsx";
import { refOf, type TreeRow } from "./treeRows.ts";

/** The commands of the item menus that the owner carries out. Those without a node are meant for
 * the selection, or for the directory that it stands for. */
export interface TreeRequests {
  onRequestMove(directoryId: string | null): void;
  onRequestOpenMove(): void;
  onRequestRename(node: TreeNodeRef): void;
  onRequestDelete(): void;
  onRequestDuplicateDocument(id: string): void;
  onRequestShare(node: TreeNodeRef): void;
  onRequestAddDocument(): void;
  onRequestAddDirectory(): void;
  onRequestSaveAsZip(node: TreeNodeRef): void;
  onRequestDocHistory(id: string): void;
}

interface TreeRowMenuProps {
  ref: Ref<NodeActionMenu>;
  row: TreeRow;
  /** Several nodes are selected, and only what works on all of them can be chosen. */
  isSeveral: boolean;
  disabled: boolean | undefined;
  requests: TreeRequests;
  onOpen: (newTab: boolean) => void;
}

const commandsForSeveral: ReadonlySet<TreeCommand> = new Set(["move", "delete"]);
const nothing: ReadonlySet<TreeCommand> = new Set();
const commandsForOne: ReadonlySet<TreeCommand> = new Set(
  [...sidebarActionItems.docActions, ...sidebarActionItems.dirActions].flatMap(({ name }) =>
    name && !commandsForSeveral.has(name) ? name : [],
  ),
);

/** What the menu of a row offers, and what each command does. */
export function TreeRowMenu(props: TreeRowMenuProps) {
  const { ref, row, isSeveral, disabled, requests, onOpen } = props;
  const { docActions, dirActions } = sidebarActionItems;
  const node = refOf(row);
  const actions: Readonly<Record<TreeCommand, () => void>> = {
    open: () => onOpen(false),
    "open-new-tab": () => onOpen(true),
    rename: () => requests.onRequestRename(node),
    "doc-history": () => requests.onRequestDocHistory(node.id),
    move: () => requests.onRequestOpenMove(),
    share: () => requests.onRequestShare(node),
    "duplicate-document": () => requests.onRequestDuplicateDocument(node.id),
    "save-as-zip": () => requests.onRequestSaveAsZip(node),
    delete: () => requests.onRequestDelete(),
    "add-document": () => requests.onRequestAddDocument(),
    "add-directory": () => requests.onRequestAddDirectory(),
  };
  return (
    <NodeActionMenu
      ref={ref}
      actionItems={row.type === "document" ? docActions : dirActions}
      disabledItems={isSeveral ? commandsForOne : nothing}
      disabled={disabled}
      onSelect={(command) => actions[command]()}
    />
  );
}
