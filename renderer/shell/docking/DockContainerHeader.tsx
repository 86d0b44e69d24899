/*
 * Draws the header of a docked or floating container: a title or tabs, the menu of forms, and
 * buttons to collapse and close. It holds no state; presses go to the callbacks of the props, and
 * the container that comes back decides what is drawn next.
 */
import type { MouseEvent } from "react";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import type { MenuItem } from "../../ui/menus/MenuList.tsx";
import type { DockType, OpenContainer } from "../../workspace/dockingLayouts.ts";
import type { DockPanel } from "./DockContainer.tsx";

interface DockContainerHeaderProps {
  /** Of the panel in front. */
  readonly title: string;
  readonly panels: readonly DockPanel[];
  readonly onSelectPanel: (key: string) => void;
  readonly container: OpenContainer;
  readonly onDockTypeSelected: (type: DockType) => void;
  readonly onToggleCollapse: () => void;
  /** Moves a floating container. Keys have the menu for it. */
  readonly onMouseDown: ((event: MouseEvent) => void) | undefined;
}

/**
 * The values go unchanged to onDockTypeSelected, and "none" closes the container, from the menu as
 * from the close button.
 */
const dockTypes: readonly MenuItem<DockType>[] = [
  { value: "none", display: "Close" },
  { value: "float", display: "Float" },
  { value: "dock-bottom", display: "Dock Bottom" },
  { value: "dock-right", display: "Dock Right" },
  { value: "dock-sidebar", display: "Dock to Left Sidebar" },
];

export function DockContainerHeader(props: DockContainerHeaderProps) {
  const { title, panels, onSelectPanel, container, onToggleCollapse, onMouseDown } = props;
  const { onDockTypeSelected } = props;
  const isCollapsed = container.type === "docked" && container.collapsedView;
  // The arrows follow the way the panel moves: at the right it folds to the right and opens to the
  // left, while the other docked forms fold down and open up.
  const isAtRight = container.type === "docked" && container.pos === "right";
  // Folded, the whole header is one button that opens the panel again; tabs, menu and close button
  // are not drawn until then.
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
  // A press on the bar can start a move, so the group of buttons stops its presses from bubbling
  // up; otherwise using the menu or the close button would also begin a drag. Docked, onMouseDown
  // is undefined and the bar starts none.
  return (
    <div className="dkc-header" onMouseDown={onMouseDown}>
      {panels.length > 1 ? (
        <div className="dkc-tabs" role="tablist">
          {panels.map(({ key, name }) => (
            <button
              key={key}
              type="button"
              role="tab"
              aria-selected={name === title}
              title={name}
              {...pressOrKey(false, () => onSelectPanel(key))}
            >
              {name}
            </button>
          ))}
        </div>
      ) : (
        <h2 title={title}>{title}</h2>
      )}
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
