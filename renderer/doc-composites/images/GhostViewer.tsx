/*
 * Puts eight handles around an image and turns a drag on one of them into a new size. `press`
 * measures the outline and starts the tracker; each move then works out a size from that measured
 * start, has it corrected by `keepProportions` and stores it in the state, which resizes the
 * outline alone. On release the state is cleared and the last size goes out through `onResized`.
 */
import { Component, createRef, type MouseEvent, type ReactNode, type TouchEvent } from "react";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import "../elements.ts";
import type { ImageSize, ScaleOption } from "./imageRecords.ts";
import "./images.css";

interface GhostViewerProps {
  readonly scaleOption: ScaleOption;
  readonly selectOnly: boolean;
  readonly requestZoom: () => DocZoomContainer;
  /** The size that the image would get. */
  readonly keepProportions: (size: ImageSize) => ImageSize;
  readonly onResized: (size: ImageSize) => void;
}

interface Handle {
  readonly name: HandleName;
  /** Which way the edge goes for a larger image: 0 when the handle doesn't move it. */
  readonly x: -1 | 0 | 1;
  readonly y: -1 | 0 | 1;
}

type HandleName =
  | "topleft"
  | "topmiddle"
  | "topright"
  | "leftmiddle"
  | "rightmiddle"
  | "bottomleft"
  | "bottommiddle"
  | "bottomright";

const handles: readonly Handle[] = [
  { name: "topleft", x: -1, y: -1 },
  { name: "topmiddle", x: 0, y: -1 },
  { name: "topright", x: 1, y: -1 },
  { name: "leftmiddle", x: -1, y: 0 },
  { name: "rightmiddle", x: 1, y: 0 },
  { name: "bottomleft", x: -1, y: 1 },
  { name: "bottommiddle", x: 0, y: 1 },
  { name: "bottomright", x: 1, y: 1 },
];

interface GhostState {
  readonly dragged: { readonly handle: Handle; readonly size: ImageSize } | undefined;
}

/**
 * Stops a side from reaching zero or less when a handle is dragged past the opposite edge. The
 * limit is applied before `keepProportions`, which has the last word on the size.
 */
const smallestSide = 8;

/** The outline of a selected image, which follows the handles; the image does when they are let go. */
export class GhostViewer extends Component<GhostViewerProps, GhostState> {
  override state: GhostState = { dragged: undefined };
  private readonly ghost = createRef<HTMLDivElement>();
  /**
   * Created before `start` has its value, which does no harm because the callbacks read it only
   * during a drag.
   */
  private readonly drag = this.createDrag();
  /** What the image fills when a handle is pressed: in a narrow cell less than its own size. */
  private start: ImageSize = { width: 0, height: 0 };

  private createDrag(): ZoomAwareDragTracker<Handle> {
    const drag = new ZoomAwareDragTracker<Handle>({ cacheBaseRect: true }, () =>
      this.props.requestZoom(),
    );
    drag.onMoving = ({ left, top }, _point, { customData: handle }) => {
      // The sign of the handle turns a movement into growth. With a start of 200, pulling a left
      // handle 30 to the left gives 200 + (-1 × -30) = 230, and a handle with x 0 leaves the width
      // at 200. Counting from the start, not from the last size, keeps steps from adding up.
      const width = Math.max(smallestSide, this.start.width + handle.x * left);
      const height = Math.max(smallestSide, this.start.height + handle.y * top);
      const size = this.props.keepProportions({ width, height });
      this.setState({ dragged: { handle, size } });
    };
    drag.onMoved = () => {
      // Read before the state is cleared. A press without a move leaves it undefined, so a mere
      // click on a handle reports no size.
      const { dragged } = this.state;
      this.setState({ dragged: undefined });
      if (dragged) this.props.onResized(dragged.size);
    };
    return drag;
  }

  /**
   * The view can go away in the middle of a drag, which must not go on without it.
   */
  override componentWillUnmount(): void {
    this.drag.cancel();
  }

  private press(event: MouseEvent | TouchEvent, handle: Handle): void {
    // Comes before the test of the button, so that a press with another button doesn't reach the
    // handlers further out either. Touch events have no `button` and pass the test.
    event.stopPropagation();
    if ("button" in event && event.button !== 0) return;
    const ghost = this.ghost.current as Element;
    const { rHeight, rWidth } = zoomRectGeometry.getBCWidthHeight(ghost, this.props.requestZoom());
    // Must be set before the tracker starts, since each move adds to it.
    this.start = { width: rWidth, height: rHeight };
    this.drag.setBaseElement(ghost);
    this.drag.mouseDown(event, handle);
  }

  /**
   * Handles that can't change the side in question are hidden: for "width" the middle ones at top
   * and bottom, for "height" those at left and right. The corners move both sides and stay, unless
   * the image can only be selected.
   */
  private isHidden({ x, y }: Handle): boolean {
    const { scaleOption, selectOnly } = this.props;
    return selectOnly || (scaleOption === "width" && !x) || (scaleOption === "height" && !y);
  }

  override render(): ReactNode {
    const { dragged } = this.state;
    return (
      <div
        ref={this.ghost}
        className="ghost-viewer no-print"
        style={dragged && { ...dragged.size, inset: getInset(dragged.handle) }}
      >
        {handles.map((handle) => {
          const HandleElement = handle.name;
          return (
            <HandleElement
              key={handle.name}
              className={classNames(
                "resize-box",
                appEnvironment.isMobileOrTablet() && "mobile-tablet",
                this.isHidden(handle) && "hide",
              )}
              onMouseDown={(event: MouseEvent) => this.press(event, handle)}
              onTouchStart={(event: TouchEvent) => this.press(event, handle)}
            />
          );
        })}
      </div>
    );
  }
}

/** The edges across from the handle stay. */
function getInset({ x, y }: Handle): string {
  // `inset` takes top, right, bottom, left. The handle at the top left gives "auto 0 0 auto",
  // which pins the bottom right corner so that the outline grows up and to the left. A 0 counts
  // like 1: the right middle handle gives "0 auto auto 0".
  const [top, bottom] = y === -1 ? ["auto", 0] : [0, "auto"];
  const [left, right] = x === -1 ? ["auto", 0] : [0, "auto"];
  return `${top} ${right} ${bottom} ${left}`;
}
