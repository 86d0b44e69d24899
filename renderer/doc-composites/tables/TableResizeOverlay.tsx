/*
 * Draws handles over the edges of a table and turns a drag on one of them into a single
 * `onResizeEnd` call. `show` puts the measured lines into the state, which makes the handles
 * appear; a press starts the tracker, whose moves store a distance that the guide line follows,
 * and its end goes through `finishDrag`. While the tracker is busy the lines are neither replaced
 * by `show` nor removed by `hide`, because the drag refers to them by index.
 */
import { Component, type CSSProperties, createRef, type ReactNode } from "react";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import type { TableAxis } from "../../model/tables/tableCells.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { TouchOrMouseDownListener } from "../../ui/dom/TouchOrMouseDownListener.tsx";
import "../elements.ts";
import type { ResizeLine, ResizeLines } from "./tableHelpers.ts";
import type { ResizeEnd } from "./tableResizer.ts";
import "./TableResizeOverlay.css";

interface TableResizeOverlayProps {
  readonly getDZContainer: () => DocZoomContainer;
  readonly requestLines: () => ResizeLines;
  readonly onResizeEnd: (end: ResizeEnd) => void;
  /** A press on an edge that moves nothing. */
  readonly onClick: (event: MouseEvent | TouchEvent) => void;
}

/**
 * `lineIndex` counts within `lines[axis]`, so it has a meaning only together with the lines that
 * were measured for the same drag.
 */
interface HeldLine {
  readonly axis: TableAxis;
  readonly lineIndex: number;
}

/**
 * Without `lines` no handles are drawn. `drag` appears with the first move, not with the press,
 * and its distance is added to the measured position of the line.
 */
interface TableResizeOverlayState {
  readonly lines?: ResizeLines | undefined;
  readonly drag?: (HeldLine & { readonly distance: number }) | undefined;
}

/** The edges of a table that can be dragged, while the pointer is over it. */
export class TableResizeOverlay extends Component<
  TableResizeOverlayProps,
  TableResizeOverlayState
> {
  override state: TableResizeOverlayState = {};
  private readonly root = createRef<HTMLElement>();
  private readonly tracker = this.createTracker();
  /**
   * Set when `hide` is called during a drag. `finishDrag` then removes the lines, unless `show`
   * has cleared the flag because the pointer came back.
   */
  private hidesAfterDrag = false;

  private createTracker() {
    // The container is passed as a function, so that each call reads the props of that moment.
    const tracker = new ZoomAwareDragTracker<HeldLine>({ stopPropagation: true }, () =>
      this.props.getDZContainer(),
    );
    // An edge between rows moves up and down and one between columns sideways, so just one of the
    // two offsets counts.
    tracker.onMoving = ({ left, top }, _point, { customData: held }) =>
      this.setState({ drag: { ...held, distance: held.axis === "row" ? top : left } });
    // `finishDrag` runs after a mere press too: it has no distance to report then, but a postponed
    // `hide` still has to be carried out.
    tracker.onMoved = ({ didMove }, _point, event) => {
      this.finishDrag();
      if (!didMove) this.props.onClick(event as MouseEvent | TouchEvent);
    };
    return tracker;
  }

  show(): void {
    this.hidesAfterDrag = false;
    if (!this.tracker.movingInfo) this.setState({ lines: this.props.requestLines() });
  }

  /** After the table has changed. */
  refresh(): void {
    if (this.state.lines) this.show();
  }

  /** The edges stay until a drag ends, wherever the pointer goes. */
  hide(): void {
    if (this.tracker.movingInfo) this.hidesAfterDrag = true;
    else if (this.state.lines) this.setState({ lines: undefined });
  }

  /**
   * Comparing the axes and not the distances sets the cursor once at the first move and resets it
   * once at the end.
   */
  override componentDidUpdate(_props: unknown, { drag }: TableResizeOverlayState): void {
    if (this.state.drag?.axis !== drag?.axis) showCursorOfDrag(this.state.drag?.axis);
  }

  /**
   * No update follows an unmount, so the cursor of a drag in progress would otherwise stay on the
   * whole document.
   */
  override componentWillUnmount(): void {
    this.tracker.cancel();
    if (this.state.drag) showCursorOfDrag(undefined);
  }

  /**
   * The lines are requested again, as the table may have changed since `show`. The root element is
   * rendered even without lines, so its ref is filled when a handle is pressed.
   */
  private startDrag(event: Event, held: HeldLine): void {
    if (!pointerEvents.isLeftButtonOrTouch(event)) return;
    event.stopPropagation();
    this.setState({ lines: this.props.requestLines() });
    this.tracker.setBaseElement(this.root.current as HTMLElement);
    this.tracker.mouseDown(event, held);
  }

  private finishDrag(): void {
    const { drag, lines } = this.state;
    this.setState({ drag: undefined, lines: this.hidesAfterDrag ? undefined : lines });
    this.hidesAfterDrag = false;
    if (!drag?.distance || !lines) return;
    const { axis, lineIndex } = drag;
    const position = getPosition(lines, drag);
    this.props.onResizeEnd({ axis, lineIndex, position, lines: lines[axis] });
  }

  override render(): ReactNode {
    const { drag, lines } = this.state;
    // At a `zoomRatio` of 2, `--screen-pixel` is 0.5px.
    const { zoomRatio } = this.props.getDZContainer();
    return (
      <table-resize
        ref={this.root}
        className="no-print"
        style={
          {
            "--screen-pixel": `${1 / zoomRatio}px`,
            "--measured-left": `${lines?.column[0]?.position ?? 0}px`,
          } as CSSProperties
        }
      >
        {lines && (
          <>
            {this.renderHandles("row", lines.row)}
            {this.renderHandles("column", lines.column)}
            {drag && renderGuide(drag.axis, getPosition(lines, drag), lines)}
          </>
        )}
      </table-resize>
    );
  }

  /**
   * A line may consist of several segments, each with a handle of its own. They share the
   * `lineIndex`, so dragging any of them moves the whole line.
   */
  private renderHandles(axis: TableAxis, lines: readonly ResizeLine[]): ReactNode {
    return lines.flatMap(({ position, segments }, lineIndex) =>
      segments.map(({ from, to }) => (
        <TouchOrMouseDownListener
          // biome-ignore lint/suspicious/noArrayIndexKey: a line is its place
          key={`${axis}_${lineIndex}_${from}`}
          onTouchOrMouseDown={(event) => this.startDrag(event, { axis, lineIndex })}
        >
          <div className={`resize-${axis}`} style={getLineStyle(axis, position, from, to)} />
        </TouchOrMouseDownListener>
      )),
    );
  }
}

/** In the whole window, wherever the pointer goes. */
function showCursorOfDrag(axis: TableAxis | undefined): void {
  // An empty string removes the inline value, so the style sheets decide on the cursor again.
  document.documentElement.style.cursor = axis ? `${axis === "row" ? "row" : "col"}-resize` : "";
}

type Drag = NonNullable<TableResizeOverlayState["drag"]>;

function getPosition(lines: ResizeLines, { axis, distance, lineIndex }: Drag): number {
  return (lines[axis][lineIndex]?.position ?? 0) + distance;
}

function renderGuide(axis: TableAxis, position: number, lines: ResizeLines): ReactNode {
  // The guide runs from the first to the last line of the other axis, which relies on their order.
  // With columns at 0, 120 and 300, a row guide starts at left 0 and is 300 wide.
  const across = lines[axis === "row" ? "column" : "row"];
  const [from, to] = [across[0]?.position ?? 0, across.at(-1)?.position ?? 0];
  return <div className={`table-guide ${axis}`} style={getLineStyle(axis, position, from, to)} />;
}

function getLineStyle(axis: TableAxis, position: number, from: number, to: number): CSSProperties {
  return axis === "row"
    ? { top: position, left: from, width: to - from }
    : { left: position, top: from, height: to - from };
}
