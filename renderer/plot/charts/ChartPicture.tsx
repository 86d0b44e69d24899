/*
 * Shows a chart as a still image that is painted again when its figure, its theme or its size
 * changes. Mounting and updates lead to a refresh, which starts a painting loop unless one is
 * running. The loop compares the current props with those it painted last and goes on until they
 * agree, so at most one painting is under way for a component.
 */
import { Component, createRef, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { ShapeRect } from "../../model/records/types.ts";
import "./charts.css";
import { picturesUnderWay } from "../../ui/dom/picturesUnderWay.ts";
import type { ChartFigure } from "./chartFigure.ts";
import { chartPainter } from "./chartPainter.ts";

interface ChartPictureProps {
  /** Absent until its data are computed. */
  readonly figure: ChartFigure | undefined;
  readonly positionData: ShapeRect;
  readonly isDark: boolean;
}

interface ChartPictureState {
  readonly hasFailed: boolean;
}

/**
 * A chart in a document. Live charts would cost too much there: a page has only a few drawing surfaces
 * for 3D scenes. While the box is dragged larger the last picture stretches with it.
 */
export class ChartPicture extends Component<ChartPictureProps, ChartPictureState> {
  override state: ChartPictureState = { hasFailed: false };
  private readonly image = createRef<HTMLImageElement>();
  /** A new picture for every step of a drag would hold the drag up. */
  private readonly resizing = scheduler.createLaterRunObject("latest", 200);
  /**
   * The props of the last painting that was begun, even if it failed. A chart that can't be drawn
   * is thus not tried again until something about it changes.
   */
  private painted: ChartPictureProps | undefined;
  private isPainting = false;
  private isMounted = false;

  override componentDidMount(): void {
    // This must come before the refresh, since nothing counts as stale while the component isn't
    // mounted.
    this.isMounted = true;
    this.refresh();
  }

  override componentDidUpdate({ figure, isDark }: ChartPictureProps): void {
    // A new figure or theme is painted at once, a new size only after the delay.
    if (figure !== this.props.figure || isDark !== this.props.isDark) this.refresh();
    else if (this.isStale()) this.resizing.later(() => this.refresh());
  }

  override componentWillUnmount(): void {
    // This also ends a running loop, at its next check.
    this.isMounted = false;
    this.resizing.cancel();
  }

  private refresh(): void {
    // While a painting runs nothing needs to be started: its loop checks the props again by
    // itself.
    if (!this.isPainting && this.isStale()) picturesUnderWay.track(this.paint());
  }

  private isStale(): boolean {
    const { figure, isDark, positionData } = this.props;
    if (!this.isMounted || !figure) return false;
    if (!this.painted) return true;
    // Only the size is compared. Moving, turning or mirroring the box is left to the styles of the
    // container and needs no new picture.
    const { width, height } = geometry.rectWidthHeight(positionData);
    const before = geometry.rectWidthHeight(this.painted.positionData);
    return (
      figure !== this.painted.figure ||
      isDark !== this.painted.isDark ||
      // A box without a corner has no size, and that is no news.
      !Object.is(width, before.width) ||
      !Object.is(height, before.height)
    );
  }

  /** Until the newest of what came meanwhile is shown. */
  private async paint(): Promise<void> {
    this.isPainting = true;
    // If figures B and C arrive while A is painted, the next round reads the props afresh and
    // paints C; B is skipped.
    while (this.isStale()) {
      const { figure, isDark, positionData } = this.props;
      // Noted before the first await, so that whatever changes during the painting is seen as a
      // difference.
      this.painted = this.props;
      const { width, height } = geometry.rectWidthHeight(positionData);
      let hasFailed = false;
      try {
        const address = await chartPainter.paint(figure as ChartFigure, width, height, isDark);
        const image = this.image.current;
        if (image) {
          image.src = address;
          // Waiting here keeps the tracked promise open until the picture can be shown, and sends
          // an image that can't be decoded to the catch below.
          await image.decode();
        }
      } catch (error) {
        logService.warn(error);
        hasFailed = true;
      }
      if (this.isMounted && hasFailed !== this.state.hasFailed) this.setState({ hasFailed });
    }
    // No await stands between the last check of the loop and this line, so no change can slip in
    // between and be lost.
    this.isPainting = false;
  }

  override render(): ReactNode {
    const { positionData } = this.props;
    const { flipX, p1, rotation = 0, skewX = 0 } = positionData;
    const { width, height } = geometry.rectWidthHeight(positionData);
    // Without a turn, skew or mirroring no transform is set at all. Otherwise CSS applies the list
    // from the right: mirror, skew, then rotate.
    const isTurned = rotation || skewX || flipX;
    const mirror = flipX ? " scaleX(-1)" : "";
    return (
      <div
        className="plotly-render-container"
        style={{
          left: p1.x,
          top: p1.y,
          width,
          height,
          transform: isTurned ? `rotate(${rotation}deg) skewX(${skewX}deg)${mirror}` : undefined,
        }}
      >
        {this.state.hasFailed && <p>This chart could not be drawn</p>}
        <img
          ref={this.image}
          alt={getTitle(this.props.figure)}
          hidden={this.state.hasFailed}
          draggable={false}
        />
      </div>
    );
  }
}

function getTitle(figure: ChartFigure | undefined): string {
  // The title may be a plain string or an object with a text. An empty one falls back to "Chart"
  // too, so the image keeps an alternative text.
  const { title } = (figure?.layout ?? {}) as { readonly title?: string | { text?: string } };
  return (typeof title === "string" ? title : title?.text) || "Chart";
}
