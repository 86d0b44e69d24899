import type { ReactNode } from "react";
import { classNames } from "../../../ui/dom/classNames.ts";

/** What the row of every node is told. */
export interface TreeNodeDisplay {
  elementId: string;
  /** 0 at the top. */
  level: number;
  position: number;
  siblings: number;
  isSelected: boolean;
  isDisabled: boolean;
  /** Disabled, or on its way to another directory. */
  isFaded: boolean;
  /** The keyboard is here. */
  isCurrent: boolean;
  draggable: boolean;
  menu?: ReactNode;
}

interface TreeNodeFrameProps extends TreeNodeDisplay {
  title: string;
  className: string;
  isExpanded?: boolean;
  /** The document in the window. */
  isOpened?: boolean;
  children: ReactNode;
}

/** One row of the tree. The tree itself handles what happens on it. */
export function TreeNodeFrame(props: TreeNodeFrameProps) {
  const { level, isSelected, isDisabled } = props;
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the tree has the focus and names its row
    <div
      id={props.elementId}
      role="treeitem"
      aria-level={level + 1}
      aria-posinset={props.position}
      aria-setsize={props.siblings}
      aria-selected={isSelected}
      aria-disabled={isDisabled || undefined}
      aria-expanded={props.isExpanded}
      aria-current={props.isOpened || undefined}
      aria-label={props.title}
      title={props.title}
      draggable={props.draggable}
      className={classNames(
        "tree-node",
        props.className,
        isSelected && "selected",
        props.isCurrent && "current",
        props.isFaded && "faded",
      )}
      style={{ paddingLeft: 16 * level + 14 }}
    >
      {props.children}
      {props.menu}
    </div>
  );
}
