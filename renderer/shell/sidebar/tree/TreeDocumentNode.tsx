/*
 * Draws a document's row: icon, share mark, name with the filter passed on for highlighting and,
 * on request, the owner and the share label. It keeps no state, and the display values it doesn't
 * use itself go on to the frame, which sets the row's attributes and places its menu.
 */
import { PureComponent } from "react";
import type { DocumentNode } from "../../../model/records/storeTypes.ts";
import { QueryHighlight } from "../../../ui/controls/QueryHighlight.tsx";
import { classNames } from "../../../ui/dom/classNames.ts";
import { SidebarIcon } from "../../../ui/icons/sidebarIcons.tsx";
import { type TreeNodeDisplay, TreeNodeFrame } from "./TreeNodeFrame.tsx";

interface TreeDocumentNodeProps extends TreeNodeDisplay {
  document: DocumentNode;
  isOpened: boolean;
  filter?: string;
  /** Shows who shares the document, and what others may do with it. */
  showUserInfo?: boolean;
}

/** What a link allows, by the share type of the service. */
export const accessLabels: Readonly<Record<string, string>> = { 1: "[Read]", 2: "[Read/Write]" };
/**
 * Type 0 is added here alone, so accessLabels has no entry for it. A type outside 0 to 2 finds no
 * label and leaves the small element empty.
 */
const shareLabels: typeof accessLabels = { 0: "[Snapshot]", ...accessLabels };

export class TreeDocumentNode extends PureComponent<TreeDocumentNodeProps> {
  override render() {
    // Taking isOpened out of the rest means that the frame only gets it because it is passed by
    // name below.
    const { document, isOpened, filter, showUserInfo, ...display } = this.props;
    // One of these marks is enough for the share icon, whatever showUserInfo says.
    const isShared =
      document.isShared ||
      document.isReadonlyRealtimeShared ||
      document.isFullAccessRealtimeShared ||
      document.isLTISharedToIns;
    return (
      <TreeNodeFrame
        {...display}
        title={document.name}
        isOpened={isOpened}
        className={classNames("tree-document", isOpened && "opened") ?? ""}
      >
        <SidebarIcon name={isOpened ? "documentOutlined" : "document"} />
        {isShared && <SidebarIcon name="share" width={11} />}
        <span className="tree-node-name">
          <QueryHighlight text={document.name} query={filter} />
        </span>
        {showUserInfo && document.user && (
          <span className="tree-node-owner">
            by <SidebarIcon name="person" width={11} /> {document.user.displayName}
          </span>
        )}
        {showUserInfo && document.shareType !== undefined && (
          <small className="tree-node-share">{shareLabels[document.shareType]}</small>
        )}
      </TreeNodeFrame>
    );
  }
}
