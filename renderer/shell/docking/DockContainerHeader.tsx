import type { MouseEvent } from "react";
import { Icon } from "../../ui/icons.tsx";
import { MenuButton } from "../../ui/MenuButton.tsx";
import type { MenuItem } from "../../ui/MenuList.tsx";
import { SidebarIcon } from "../../ui/sidebarIcons.tsx";
import type { DockType, OpenContainer } from "./dockingLayouts.ts";

interface DockContainerHeaderProps {
  readonly title: string;
  readonly container: OpenContainer;
  readonly onDockTypeSelected: (type: DockType) => void;
  readonly onToggleCollapse: () => void;
  /** Moves a floating container. Keys have the menu for it. */
  readonly onMouseDown: ((event: MouseEvent) => void) | undefined;
}

const dockTypes: readonly MenuItem<DockType>[] = [
  { value: "none", display: "Close" },
  { value: "float", display: "Float" },
  { value: "dock-bottom", display: "Dock Bottom" },
  { value: "dock-right", display: "Dock Right" },
  { value: "dock-sidebar", display: "Dock to Left Sidebar" },
];

export function DockContainerHeader(props: DockContainerHeaderProps) {
  const { title, container, onDockTypeSelected, onToggleCollapse, onMouseDown } = props;
  const isCollapsed = container.type === "docked" && container.collapsedView;
  const isAtRight = container.type === "docked" && container.pos === "right";
  if (isCollapsed) {
    return (
      <button
        type="button"
        className="dkc-header"
        title={`Show ${title}`}
        aria-label={`Show ${title}`}
        onClick={onToggleCollapse}
      >
        <SidebarIcon name={isAtRight ? "doubleLeft" : "doubleUp"} />
      </button>
    );
  }
  return (
    <div className="dkc-header" onMouseDown={onMouseDown}>
      <h2 title={title}>{title}</h2>
      <div className="dkc-buttons" onMouseDown={(event) => event.stopPropagation()}>
        <MenuButton<DockType>
          ariaLabel="Panel settings"
          title="Panel settings"
          items={dockTypes}
          icon={<Icon name="settings" size={14} />}
          caret={false}
          containerStyle={{ width: 150 }}
          onItemSelect={onDockTypeSelected}
        />
        {container.type === "docked" && (
          <button type="button" title="Collapse" aria-label="Collapse" onClick={onToggleCollapse}>
            <SidebarIcon name={isAtRight ? "doubleRight" : "doubleDown"} />
          </button>
        )}
        <button
          type="button"
          title="Close"
          aria-label="Close"
          onClick={() => onDockTypeSelected("none")}
        >
          <Icon name="close" size={14} />
        </button>
      </div>
    </div>
  );
}
