import { Component, type CSSProperties, type MouseEvent, type ReactNode } from "react";
import { classNames } from "../../ui/classNames.ts";
import { DialogMoveResizeHandler, resizeAreaRenderer } from "../../ui/DialogMoveResizeHandler.tsx";
import { ElementMovingHandler, type ScreenPoint } from "../../ui/ElementMovingHandler.ts";
import { TouchOrMouseDownListener } from "../../ui/TouchOrMouseDownListener.tsx";
import "./DockContainer.css";
import { DockContainerHeader } from "./DockContainerHeader.tsx";
import {
  type DockedContainer,
  type DockType,
  dockingLayouts,
  type FloatContainer,
  type OpenContainer,
  smallestFloat,
} from "./dockingLayouts.ts";

interface DockContainerProps {
  readonly title: string;
  readonly container: OpenContainer;
  /** The width of the sidebar as it is shown. */
  readonly sidebarWidth: number;
  readonly hidden: boolean;
  readonly onChange: (container: OpenContainer) => void;
  readonly onDockTypeChange: (type: DockType) => void;
  readonly children: ReactNode;
}

/**
 * A panel beside the document or above it. All forms are this one element with another place, so the
 * panel stays as it is when the user docks it elsewhere.
 */
export class DockContainer extends Component<DockContainerProps> {
  private readonly floating = new DialogMoveResizeHandler({
    dialogPos: { x: 0, y: 0 },
    dialogSize: smallestFloat,
  });
  private readonly edge = new ElementMovingHandler<{ startSize: number }>();

  constructor(props: DockContainerProps) {
    super(props);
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
    const { title, container, hidden, onDockTypeChange, children } = this.props;
    const isCollapsed = container.type === "docked" && Boolean(container.collapsedView);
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
          container={container}
          onDockTypeSelected={onDockTypeChange}
          onToggleCollapse={this.toggleCollapse}
          onMouseDown={container.type === "float" ? this.startMove : undefined}
        />
        <div className="dkc-content" hidden={isCollapsed}>
          {children}
        </div>
        {container.type === "float"
          ? resizeAreaRenderer.renderResizeArea((event, edge) =>
              this.floating.containerResizeMouseDown(event, edge),
            )
          : !isCollapsed && this.renderEdge(container)}
      </section>
    );
  }

  private readonly startMove = (event: MouseEvent) => this.floating.containerMoveMouseDown(event);

  private renderEdge({ size }: DockedContainer): ReactNode {
    return (
      <TouchOrMouseDownListener
        onTouchOrMouseDown={(event) => this.edge.mouseDown(event, { startSize: size })}
      >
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
  const isLeftDragged = pos.x !== before.dialogPos.x && size.x !== before.dialogSize.x;
  const isTopDragged = pos.y !== before.dialogPos.y && size.y !== before.dialogSize.y;
  const x = isLeftDragged ? pos.x + size.x - dialogSize.x : pos.x;
  const y = isTopDragged ? pos.y + size.y - dialogSize.y : pos.y;
  return { type: "float", dialogPos: { x, y }, dialogSize };
}
