/*
 * Draws the panels as one section whose place comes from the container in the props: floating, at
 * the right, at the bottom or in the sidebar. Drags and the collapse button do not move it
 * themselves; they hand a new container to onChange, and the next render shows it. Rendering has
 * effects that the rest relies on: it notes which panels have been in front, and it gives the
 * handler of the floating form its present place and size.
 */
import { Component, type CSSProperties, type MouseEvent, type ReactNode } from "react";
import {
  DialogMoveResizeHandler,
  resizeAreaRenderer,
} from "../../ui/dialogs/DialogMoveResizeHandler.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { ElementMovingHandler, type ScreenPoint } from "../../ui/dom/ElementMovingHandler.ts";
import { TouchOrMouseDownListener } from "../../ui/dom/TouchOrMouseDownListener.tsx";
import {
  type DockedContainer,
  type DockType,
  dockingLayouts,
  type FloatContainer,
  type OpenContainer,
  smallestFloat,
} from "../../workspace/dockingLayouts.ts";
import "./DockContainer.css";
import { DockContainerHeader } from "./DockContainerHeader.tsx";

/**
 * The key must be unique, as it is the React key, the argument of onSelectPanel and the entry in
 * seen. Names must differ too: the header marks the selected tab by its name.
 */
export interface DockPanel {
  readonly key: string;
  readonly name: string;
  readonly content: ReactNode;
}

interface DockContainerProps {
  /** At least one. */
  readonly panels: readonly DockPanel[];
  /** The first one when it names none of them. */
  readonly selectedPanel: string | undefined;
  readonly onSelectPanel: (key: string) => void;
  readonly container: OpenContainer;
  /** The width of the sidebar as it is shown. */
  readonly sidebarWidth: number;
  /**
   * Hides the section but keeps it mounted, so the panels drawn so far keep their state.
   */
  readonly hidden: boolean;
  readonly onChange: (container: OpenContainer) => void;
  readonly onDockTypeChange: (type: DockType) => void;
}

/**
 * Panels beside the document or above it, one in front. All forms are this one element with another
 * place, so the panels stay as they are when the user docks them elsewhere.
 */
export class DockContainer extends Component<DockContainerProps> {
  /**
   * The place given here is just a start; getPlace puts in the one from the props at each render
   * of the floating form.
   */
  private readonly floating = new DialogMoveResizeHandler({
    dialogPos: { x: 0, y: 0 },
    dialogSize: smallestFloat,
  });
  private readonly edge = new ElementMovingHandler<{ startSize: number }>();
  /** Panels that were in front; the others have nothing to ask the service for. */
  private readonly seen = new Set<string>();

  constructor(props: DockContainerProps) {
    super(props);
    // Moving the edge left or up gives a negative delta and makes the panel larger: 150 px up from
    // a startSize of 200 is a growth of 150. The start size travels with the drag because the
    // container itself changes while it goes on.
    this.edge.onMoving = (delta, _point, { customData: { startSize } }) => {
      const { container, onChange } = this.props;
      if (container.type !== "docked") return;
      const growth = container.pos === "right" ? -delta.x : -delta.y;
      onChange(dockingLayouts.resizeDocked(container, startSize, growth));
    };
  }

  override componentWillUnmount() {
    this.floating.dispose();
    this.edge.cancel();
  }

  private readonly toggleCollapse = () => {
    const { container, onChange } = this.props;
    if (container.type !== "docked") return;
    onChange({ ...container, collapsedView: !container.collapsedView });
  };

  private readonly moveFloating = (dialogPos: ScreenPoint, dialogSize: ScreenPoint) => {
    const { container, onChange } = this.props;
    if (container.type === "float") onChange(keepUsable(container, { dialogPos, dialogSize }));
  };

  override render() {
    const { panels, selectedPanel, onSelectPanel, container, hidden, onDockTypeChange } =
      this.props;
    const selected = panels.find(({ key }) => key === selectedPanel) ?? panels[0];
    const title = selected?.name ?? "";
    const isCollapsed = container.type === "docked" && Boolean(container.collapsedView);
    // Noted before the panels are drawn below, so a panel coming to the front appears in the same
    // pass. Later it is merely hidden, which keeps its state.
    if (selected && !hidden) this.seen.add(selected.key);
    return (
      <section
        aria-label={title}
        className={classNames(
          "dkc no-print",
          container.type === "float" ? "float" : container.pos,
          isCollapsed && "collapsed",
        )}
        style={this.getPlace()}
        hidden={hidden}
      >
        <DockContainerHeader
          title={title}
          panels={panels}
          onSelectPanel={onSelectPanel}
          container={container}
          onDockTypeSelected={onDockTypeChange}
          onToggleCollapse={this.toggleCollapse}
          onMouseDown={container.type === "float" ? this.startMove : undefined}
        />
        {panels.map(
          (panel) =>
            this.seen.has(panel.key) && (
              <div
                key={panel.key}
                className="dkc-content"
                hidden={isCollapsed || panel !== selected}
              >
                {panel.content}
              </div>
            ),
        )}
        {container.type === "float"
          ? resizeAreaRenderer.renderResizeArea((event, edge) =>
              this.floating.containerResizeMouseDown(event, edge),
            )
          : !isCollapsed && this.renderEdge(container)}
      </section>
    );
  }

  private readonly startMove = (event: MouseEvent) => this.floating.containerMoveMouseDown(event);

  /** From the size that shows, which a small window may have cut. */
  private readonly startResize = (event: Event, { pos }: DockedContainer) => {
    // Measures the parent of the element that holds the listener, so an element put between that
    // one and the section would be measured instead.
    const { offsetWidth, offsetHeight } = (event.currentTarget as Element)
      .parentElement as HTMLElement;
    this.edge.mouseDown(event, { startSize: pos === "right" ? offsetWidth : offsetHeight });
  };

  private renderEdge(container: DockedContainer): ReactNode {
    return (
      <TouchOrMouseDownListener onTouchOrMouseDown={(event) => this.startResize(event, container)}>
        <div className="dkc-edge" />
      </TouchOrMouseDownListener>
    );
  }

  private getPlace(): CSSProperties {
    const { container, sidebarWidth } = this.props;
    if (container.type === "float") {
      const { dialogPos, dialogSize } = container;
      this.floating.updateProps({ dialogPos, dialogSize, onPosSizeChange: this.moveFloating });
      // In a smaller window the header stays within reach.
      return {
        left: `clamp(0px, ${dialogPos.x}px, 100% - 100px)`,
        top: `clamp(0px, ${dialogPos.y}px, 100% - 28px)`,
        width: dialogSize.x,
        height: dialogSize.y,
      };
    }
    const size = dockingLayouts.getShownSize(container);
    // The bottom form begins where the sidebar ends; the sidebar form takes its width from the
    // sidebar and has just a height of its own.
    switch (container.pos) {
      case "right":
        return { top: 0, right: 0, bottom: 0, width: size };
      case "bottom":
        return { left: sidebarWidth, right: 0, bottom: 0, height: size };
      case "sidebar":
        return { left: 0, bottom: 0, width: sidebarWidth, height: size };
    }
  }
}

/** A dragged edge stops where the window would become too small. */
function keepUsable(
  before: FloatContainer,
  { dialogPos: pos, dialogSize: size }: Pick<FloatContainer, "dialogPos" | "dialogSize">,
): FloatContainer {
  const dialogSize = {
    x: Math.max(smallestFloat.x, size.x),
    y: Math.max(smallestFloat.y, size.y),
  };
  // A move changes the position alone, and a drag of the right or bottom side the size alone; both
  // differ when the left or top side is dragged.
  const isLeftDragged = pos.x !== before.dialogPos.x && size.x !== before.dialogSize.x;
  const isTopDragged = pos.y !== before.dialogPos.y && size.y !== before.dialogSize.y;
  // Keeps the opposite side still. With a smallest width of 200, a window at x 100 and 300 wide
  // whose left side is dragged to x 350 comes in 50 wide: x becomes 350 + 50 - 200 = 200, and the
  // right side stays at 400. With pos.x alone the window would be pushed to the right.
  const x = isLeftDragged ? pos.x + size.x - dialogSize.x : pos.x;
  const y = isTopDragged ? pos.y + size.y - dialogSize.y : pos.y;
  return { type: "float", dialogPos: { x, y }, dialogSize };
}
