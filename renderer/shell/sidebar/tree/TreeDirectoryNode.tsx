/*
 * Draws a directory's row by putting a caret, an icon and the name into the shared frame, which
 * turns the fold state into aria-expanded.
 */
import { PureComponent } from "react";
import type { DirectoryNode } from "../../../model/records/storeTypes.ts";
import { Icon } from "../../../ui/icons/icons.tsx";
import { SidebarIcon } from "../../../ui/icons/sidebarIcons.tsx";
import { type TreeNodeDisplay, TreeNodeFrame } from "./TreeNodeFrame.tsx";

interface TreeDirectoryNodeProps extends TreeNodeDisplay {
  directory: DirectoryNode;
}

/**
 * Props are compared shallowly: a directory changed in place, with the other props unchanged, is
 * not drawn again.
 */
export class TreeDirectoryNode extends PureComponent<TreeDirectoryNodeProps> {
  override render() {
    const { directory, ...display } = this.props;
    return (
      <TreeNodeFrame
        {...display}
        title={directory.name}
        className="tree-directory"
        isExpanded={!directory.collapsed}
      >
        <span className="tree-caret">
          <Icon name="caret-right" size={12} />
        </span>
        <SidebarIcon name="directory" />
        <span className="tree-node-name">{directory.name}</span>
      </TreeNodeFrame>
    );
  }
}
