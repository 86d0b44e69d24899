/*
 * Builds the menu entries for documents and for directories once, while the module loads. Both
 * lists pass through keepOffered, which drops what the settings rule out, so a setting that
 * changes later doesn't reach them. An entry's name is also its command, by which TreeRowMenu
 * finds the action to run.
 */
import type { ReactNode } from "react";
import { appEnvironment } from "../../../model/environment/appEnvironment.ts";
import { envSettings } from "../../../services/envSettings.ts";
import { SidebarIcon } from "../../../ui/icons/sidebarIcons.tsx";

/**
 * TreeRowMenu keeps a Record over this union, so a name added here doesn't compile until it has an
 * action there.
 */
export type TreeCommand =
  | "open"
  | "open-new-tab"
  | "rename"
  | "doc-history"
  | "move"
  | "share"
  | "duplicate-document"
  | "save-as-zip"
  | "delete"
  | "add-document"
  | "add-directory";

export interface ActionItem {
  /** A separator has none. */
  readonly name?: TreeCommand;
  readonly text?: string;
  readonly icon?: ReactNode;
}

const trash = (
  <span className="tree-delete-icon">
    <SidebarIcon name="trash" />
  </span>
);

const docActions = keepOffered([
  { name: "open", text: "Open Document" },
  { name: "open-new-tab", text: "Open Doc in New Tab" },
  { name: "rename", text: "Rename Document", icon: <SidebarIcon name="letterA" /> },
  { name: "doc-history", text: "Show History", icon: <SidebarIcon name="history" width={12} /> },
  { name: "move", text: "Move Document" },
  { name: "share", text: "Share Document", icon: <SidebarIcon name="share" /> },
  { name: "duplicate-document", text: "Duplicate Document", icon: <SidebarIcon name="copies" /> },
  { name: "save-as-zip", text: "Save as .tolvane file" },
  {},
  { name: "delete", text: "Delete Document", icon: trash },
]);

const dirActions = keepOffered([
  { name: "add-document", text: "Add Document", icon: <SidebarIcon name="newDocument" /> },
  { name: "add-directory", text: "Add Directory", icon: <SidebarIcon name="newDirectory" /> },
  { name: "rename", text: "Rename Directory", icon: <SidebarIcon name="letterA" /> },
  { name: "share", text: "Share Directory", icon: <SidebarIcon name="share" /> },
  { name: "move", text: "Move Directory" },
  { name: "save-as-zip", text: "Save as .tolvane file" },
  {},
  { name: "delete", text: "Delete Directory", icon: trash },
]);

/** The commands of the item menus, the same for the life of the page. */
export const sidebarActionItems = { docActions, dirActions };

/**
 * Has to stay a function declaration: the lists above call it during loading, when a const arrow
 * down here would not be set yet and would throw.
 */
function keepOffered(items: readonly ActionItem[]): readonly ActionItem[] {
  return items.filter(({ name }) => {
    if (name === "share") return !envSettings.shareFeatureDisabled();
    // Separators pass too, as their name is undefined. With sharing disabled and no history, the
    // ten document entries come down to eight.
    return name !== "doc-history" || appEnvironment.enableDocHistory;
  });
}
