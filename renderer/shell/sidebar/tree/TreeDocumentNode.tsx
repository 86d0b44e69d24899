import { PureComponent } from "react";
import type { DocumentNode } from "../../../model/storeTypes.ts";
import { classNames } from "../../../ui/classNames.ts";
import { QueryHighlight } from "../../../ui/QueryHighlight.tsx";
import { SidebarIcon } from "../sidebarIcons.tsx";
import { type TreeNodeDisplay, TreeNodeFrame } from "./TreeNodeFrame.tsx";

interface TreeDocumentNodeProps extends TreeNodeDisplay {
  document: DocumentNode;
  isOpened: boolean;
  filter?: string;
}

export class TreeDocumentNode extends PureComponent<TreeDocumentNodeProps> {
  override render() {
    const { document, isOpened, filter, ...display } = this.props;
    const isShared =
      document.isShared ||
      document.isReadonlyRealtimeShared ||
      document.isFullAccessRealtimeShared ||
      document.isLTISharedToIns;
    return (
      <TreeNodeFrame
        {...display}
        title={document.name}
        className={classNames("tree-document", isOpened && "opened") ?? ""}
      >
        <SidebarIcon name={isOpened ? "documentOutlined" : "document"} />
        {isShared && <SidebarIcon name="share" width={11} />}
        <span className="tree-node-name">
          <QueryHighlight text={document.name} query={filter} />
        </span>
      </TreeNodeFrame>
    );
  }
}
