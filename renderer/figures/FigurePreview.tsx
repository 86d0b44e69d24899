/*
 * Shows a figure in a scrollable viewport and lets its labels be moved by mouse or arrow keys.
 * Changed props or a new label layout lead to `measure`, which reads the drawn page and puts the
 * content box and label targets into the state, from which the next layout comes. A move is a
 * gesture: it freezes the layout, reports placements to the owner through props, and ends by being
 * applied or cancelled. The owner sends the new placements back as a changed shape, so the
 * component stores none itself.
 */
import { Component, createRef, type KeyboardEvent, type MouseEvent, type ReactNode } from "react";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { geometry } from "../model/geometry.ts";
import { type KeyInfo, keydownStack } from "../model/keydownStack.ts";
import type { PageSettings, Point } from "../model/types.ts";
import { ElementMovingHandler } from "../ui/ElementMovingHandler.ts";
import { computeFigureGeometry } from "./computeFigureGeometry.ts";
import "./figurePreview.css";
import { figureLayoutKey, subscribeFigureLabelLayout } from "./figureLabelLayout.ts";
import { clampLabelShift, figureLabelIdentity, normalizeLabelPlacement } from "./labelPlacement.ts";
import { type MeasuredPreview, measurePreview } from "./measurePreview.ts";
import { PreviewPaper } from "./PreviewPaper.tsx";
import { PreviewTargets } from "./PreviewTargets.tsx";
import {
  getPreviewLayout,
  type PreviewLayout,
  type PreviewSize,
  toShapeAxes,
} from "./previewLayout.ts";
import type { FigureShape, LabelPlacement, LabelPlacements } from "./types.ts";

interface FigurePreviewProps {
  readonly shape: FigureShape;
  readonly pageSettings: PageSettings | undefined;
  /** What assistive technology calls the preview. */
  readonly label: string;
  /** The labels whose fields the user is at. */
  readonly highlightIds?: readonly string[];
  /** Without it the preview only shows the figure. */
  readonly onPlacementChange?: (identity: string, placement: LabelPlacement) => void;
  /** Gives the placements from before a drag that was cancelled. */
  readonly onPlacementCancel?: (placements: LabelPlacements | undefined) => void;
  /**
   * Gets undefined when no label is selected any more.
   */
  readonly onLabelSelect?: (identity: string | undefined) => void;
}

interface FigurePreviewState {
  readonly viewport: PreviewSize;
  /** Of the current template, once it is on the page. */
  readonly measured?: MeasuredPreview | undefined;
  readonly selected?: string | undefined;
  readonly hovered?: string | undefined;
  /** Where the figure stands after a label was moved, so that it doesn't jump under the pointer. */
  readonly anchor?: Point | undefined;
  /** Room that the figure needed to the left of and above its anchor. */
  readonly canvas: PreviewSize;
}

/** A label on its way, by mouse or by arrow keys. */
interface Gesture {
  readonly identity: string;
  readonly kind: "mouse" | "keyboard";
  /**
   * `getLayout` returns this one as long as the gesture runs, so the figure neither shifts nor
   * changes its scale under the pointer.
   */
  readonly layout: PreviewLayout;
  /**
   * Handed back to the owner if the gesture is cancelled.
   */
  readonly placements: LabelPlacements | undefined;
  readonly anchorBefore: Point | undefined;
  /** The label's whole shift when it was taken, and how its leader is drawn. */
  readonly start: LabelPlacement;
  /** On the screen, in the preview's pixels. */
  delta: Point;
  /**
   * The animation frame that is waited for; undefined if there is none.
   */
  frame?: number | undefined;
}

const noSize: PreviewSize = { width: 0, height: 0 };
/** A press that moves less is none. */
const dragThreshold = 2;

const arrowDirections: { readonly [key: string]: Point } = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** The figure of the dialog as a diagram will show it, with labels that can be moved. */
export class FigurePreview extends Component<FigurePreviewProps, FigurePreviewState> {
  /**
   * The size is a first assumption, until the resize observer reports the real one.
   */
  override state: FigurePreviewState = {
    viewport: { width: 620, height: 426 },
    canvas: noSize,
  };
  private readonly viewport = createRef<HTMLDivElement>();
  private readonly paper = createRef<HTMLDivElement>();
  private readonly editor = createRef<MathEditor>();
  private readonly resizeObserver = new ResizeObserver(() => this.readViewport());
  private readonly drag = new ElementMovingHandler({ stopPropagation: true });
  /**
   * Number of the latest `measure` call; an earlier call sees that it differs from its own and
   * gives up.
   */
  private measuring = 0;
  private isMounted = false;
  /**
   * Not part of the state, since handlers need a change at once and not after the next render.
   */
  private gesture: Gesture | undefined;
  private layoutKey = "";
  private unsubscribe = () => {};

  constructor(props: FigurePreviewProps) {
    super(props);
    this.drag.onMoving = (way) => this.dragLabel(way);
    this.drag.onMoved = () => this.endGesture();
  }

  // Lifecycle

  override componentDidMount(): void {
    this.isMounted = true;
    // An observer also reports when it starts, which brings in the first real size.
    this.resizeObserver.observe(this.viewport.current as Element);
    // A window that lost the focus may not hear of the mouse button's release, so the drag would
    // hang.
    window.addEventListener("blur", this.cancelGesture);
    this.followLayout();
    this.measure();
  }

  override componentDidUpdate({ pageSettings, shape }: FigurePreviewProps): void {
    const { props } = this;
    // Comes before the new measurement, which would otherwise start from the old template's
    // content and anchor.
    if (shape.data.figure !== props.shape.data.figure) this.forget();
    // Data and style are compared by reference: an object changed in place would not be measured
    // again.
    const isSame =
      shape.data === props.shape.data &&
      shape.style === props.shape.style &&
      pageSettings === props.pageSettings;
    if (isSame) return;
    this.followLayout();
    this.measure();
  }

  override componentWillUnmount(): void {
    this.isMounted = false;
    this.resizeObserver.disconnect();
    window.removeEventListener("blur", this.cancelGesture);
    this.unsubscribe();
    // Dropped, not cancelled: that would set state and call the owner while the component goes
    // away.
    this.dropGesture();
  }

  /** Nothing of the template before is of use for another one. */
  private forget(): void {
    // Ending the gesture instead would report a label of the old template for the new figure.
    this.dropGesture();
    this.viewport.current?.scrollTo(0, 0);
    this.setState({
      measured: undefined,
      selected: undefined,
      hovered: undefined,
      anchor: undefined,
      canvas: noSize,
    });
  }

  private readViewport(): void {
    const { clientHeight: height, clientWidth: width } = this.viewport.current as Element;
    const { viewport } = this.state;
    const isNew = width !== viewport.width || height !== viewport.height;
    // An element that isn't displayed has a size of 0; the last real size is kept then.
    if (width > 0 && height > 0 && isNew) this.setState({ viewport: { width, height } });
  }

  // Measuring

  /** The labels move when the diagram has laid them out. */
  private followLayout(): void {
    const { pageSettings, shape } = this.props;
    const key = figureLayoutKey(shape, pageSettings);
    // The subscription belongs to the key, so it stays as long as the key does.
    if (key === this.layoutKey) return;
    this.unsubscribe();
    this.layoutKey = key;
    this.unsubscribe = subscribeFigureLabelLayout(key, () => this.measure());
  }

  /** Only the last of several calls counts. */
  private async measure(): Promise<void> {
    this.measuring += 1;
    const turn = this.measuring;
    const isCurrent = () => this.isMounted && turn === this.measuring;
    // Asking for `ready` alone lays the whole page out.
    if (document.fonts.status === "loading") await document.fonts.ready;
    if (!isCurrent()) return;
    // Lets the editor work off its waiting updates, so that the paper is measured with its current
    // content.
    await this.editor.current?.rootBatchUpdater.processOnly("FigurePreview");
    const paper = this.paper.current;
    // During the wait a later call may have started, or the component may have gone.
    if (!isCurrent() || !paper) return;
    // Read after the waits, so that the measurement goes with the newest props.
    const { pageSettings, shape } = this.props;
    const measured = measurePreview(paper, this.getLayout(), shape, pageSettings);
    if (measured) this.takeMeasured(measured);
  }

  private takeMeasured({ content, targets }: MeasuredPreview): void {
    const { gesture } = this;
    const { measured: before, selected } = this.state;
    // During a gesture the targets follow the label, but the content box stays; the measurement
    // after the gesture brings the new one.
    const measured = { content: gesture ? before?.content : content, targets };
    const isTarget = targets.some(({ identity }) => identity === selected);
    // The selected label may no longer be drawn, for example after a change of parameters.
    if (selected !== undefined && !isTarget) this.select(undefined);
    // Measurements are new objects each time; equal ones need no render.
    if (JSON.stringify(before) === JSON.stringify(measured)) return;
    this.setState({ measured });
    // Passed on as an argument, because `this.state` may not have it yet.
    if (!gesture) this.makeRoom(measured);
  }

  /** The figure grew over the edge of the canvas: the canvas grows, and is scrolled by as much. */
  private makeRoom({ content }: MeasuredPreview): void {
    const { anchor, viewport } = this.state;
    const element = this.viewport.current;
    if (!anchor || !element) return;
    // Laid out without the anchor, to learn how much room the content needs to the left and above.
    // With an offset of 50 and an anchor at 30 the paper would begin at -20, so 20 are missing.
    const { offset } = getPreviewLayout(this.props.shape, viewport, content);
    const missing = {
      x: Math.max(0, offset.x - anchor.x),
      y: Math.max(0, offset.y - anchor.y),
    };
    if (missing.x === 0 && missing.y === 0) return;
    // Just large enough to be scrolled that far: a viewport of 620, not scrolled yet, with 20
    // missing gives 640, which leaves 20 to scroll.
    const canvas = {
      width: viewport.width + element.scrollLeft + missing.x,
      height: viewport.height + element.scrollTop + missing.y,
    };
    // Scrolling waits for the render, since the old canvas may be too small for it. Anchor and
    // scroll position move by the same amount, so the figure stays in place on the screen.
    this.setState({ anchor: geometry.addPoint(anchor, missing), canvas }, () =>
      element.scrollBy(missing.x, missing.y),
    );
  }

  private getLayout(): PreviewLayout {
    const { anchor, measured, viewport } = this.state;
    return (
      this.gesture?.layout ??
      getPreviewLayout(this.props.shape, viewport, measured?.content, anchor)
    );
  }

  // Moving a label

  private readonly select = (selected: string | undefined): void => {
    // Without a change the owner isn't told.
    if (selected === this.state.selected) return;
    this.setState({ selected });
    this.props.onLabelSelect?.(selected);
  };

  private startGesture(identity: string, kind: Gesture["kind"]): Gesture {
    // A gesture still running is applied first, so its move isn't lost and the layout below is
    // that of the state again.
    this.endGesture();
    const { pageSettings, shape } = this.props;
    const { data } = shape;
    const layout = this.getLayout();
    // The shift comes from the computed geometry and not from the stored placement, so a label
    // moved by the layout starts where the user sees it. Without such a label or shift it starts
    // at 0.
    const label = computeFigureGeometry(shape, pageSettings).labels.find(
      (one) => figureLabelIdentity(one) === identity,
    );
    const leader = normalizeLabelPlacement(data.labelPlacements?.[identity])?.leader ?? "auto";
    this.gesture = {
      identity,
      kind,
      layout,
      placements: data.labelPlacements,
      anchorBefore: this.state.anchor,
      start: { ...toShapeAxes(data, label?.layoutShift ?? { x: 0, y: 0 }), leader },
      delta: { x: 0, y: 0 },
    };
    const { left, offset, top } = layout;
    // The paper's corner plus the offset is the figure's own origin. It stays put when the content
    // box grows later: left 100 and offset 40 give 140.
    this.setState({ anchor: geometry.addPoint({ x: left, y: top }, offset) });
    // Escape is listened for here just while a gesture runs; `dropGesture` removes the handler
    // again.
    keydownStack.stack(this.cancelByKey);
    return this.gesture;
  }

  private applyGesture(): void {
    const { gesture } = this;
    // A plain click has no delta, so it selects the label without storing a placement for it.
    if (!gesture || !hasMoved(gesture)) return;
    const { delta, identity, start } = gesture;
    // The delta is as on the screen, the placement along the figure's own axes, which may be
    // turned or mirrored.
    const way = toShapeAxes(this.props.shape.data, delta);
    this.props.onPlacementChange?.(identity, {
      x: toStoredShift(start.x + way.x),
      y: toStoredShift(start.y + way.y),
      leader: start.leader,
    });
  }

  private readonly endGesture = (): void => {
    if (!this.gesture) return;
    // Applied before it is dropped: dropping clears the gesture and cancels the waiting frame, and
    // the last bit of the way would be lost.
    this.applyGesture();
    this.dropGesture();
    this.measure();
  };

  private readonly cancelGesture = (): void => {
    const { gesture } = this;
    if (!gesture) return;
    // Dropped first, so that no waiting frame reports a placement after the old ones are restored.
    this.dropGesture();
    this.setState({ anchor: gesture.anchorBefore });
    if (hasMoved(gesture)) this.props.onPlacementCancel?.(gesture.placements);
    this.measure();
  };

  /**
   * The common end of applied, cancelled and forgotten gestures; it tells the owner nothing. The
   * gesture is cleared before the drag is cancelled, so an `endGesture` called from there would
   * find nothing to do.
   */
  private dropGesture(): void {
    if (this.gesture?.frame !== undefined) cancelAnimationFrame(this.gesture.frame);
    this.gesture = undefined;
    this.drag.cancel();
    keydownStack.remove(this.cancelByKey);
  }

  private readonly cancelByKey = (info: KeyInfo): void => {
    if (info.event.key !== "Escape") return;
    // The key is used up by the cancelled move and should do nothing else.
    info.stopOther = true;
    this.cancelGesture();
  };

  private readonly pressTarget = (event: MouseEvent<HTMLElement>, identity: string): void => {
    if (event.button !== 0) return;
    event.stopPropagation();
    // Scrolling to the label now would move it away from under the pointer.
    event.currentTarget.focus({ preventScroll: true });
    // Comes before `mouseDown`, because ending a running gesture also cancels the drag handler.
    this.startGesture(identity, "mouse");
    this.drag.mouseDown(event, undefined);
    this.select(identity);
  };

  /** The figure follows once for each picture that the screen shows. */
  private dragLabel({ x, y }: Point): void {
    const { gesture } = this;
    const paper = this.paper.current;
    if (!gesture || !paper) return;
    // The page may show the paper scaled. If 400 layout pixels take 800 on the screen, the scale
    // is 2 and a way of 30 counts as 15. A width of 0 on the screen falls back to 1.
    const scale = paper.getBoundingClientRect().width / gesture.layout.width || 1;
    const delta = { x: x / scale, y: y / scale };
    // The threshold applies until the label has moved. A way of (1, 1) is 1.41 long and ignored,
    // (2, 1) with 2.24 counts, and from then on small distances count too.
    if (!hasMoved(gesture) && Math.hypot(delta.x, delta.y) < dragThreshold) return;
    gesture.delta = delta;
    // One frame waits at a time. It reads the delta when it runs, so several mouse moves before it
    // end up in one change.
    gesture.frame ??= requestAnimationFrame(() => {
      gesture.frame = undefined;
      this.applyGesture();
    });
  }

  private readonly pressKey = (event: KeyboardEvent, identity: string): void => {
    // Combinations with these keys are left to the browser and the application.
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    const direction = arrowDirections[event.key];
    if (direction) this.nudge(identity, direction, event.shiftKey ? 10 : 1);
    else if (event.key === "Enter") this.endGesture();
    // With a label on its way, `cancelByKey` gets the key first.
    else if (event.key === "Escape" && this.state.selected !== undefined) {
      // Leaves the label but keeps the focus within the preview.
      this.select(undefined);
      this.viewport.current?.focus();
    } else return;
    // Reached just by the keys handled above. Arrow keys would otherwise scroll the viewport as
    // well.
    event.preventDefault();
    event.stopPropagation();
    // React listens on its root element; other listeners on that same element would still get the
    // event without this.
    event.nativeEvent.stopImmediatePropagation();
  };

  /**
   * Arrow presses on one label add up in a single gesture, so Escape takes them all back. Right
   * twice and then Shift+Down give a delta of (2, 10), which is added to the unchanged start, so
   * rounding doesn't pile up.
   */
  private nudge(identity: string, { x, y }: Point, pixels: number): void {
    const { gesture: running } = this;
    const isRunning = running?.kind === "keyboard" && running.identity === identity;
    const gesture = isRunning ? running : this.startGesture(identity, "keyboard");
    gesture.delta = geometry.addPoint(gesture.delta, { x: x * pixels, y: y * pixels });
    this.applyGesture();
  }

  private readonly leaveTarget = (): void => {
    // A mouse gesture goes on without the focus, as it ends with the drag.
    if (this.gesture?.kind === "keyboard") this.endGesture();
  };

  // Drawing

  override render(): ReactNode {
    const { highlightIds, label, onPlacementChange, pageSettings, shape } = this.props;
    const { canvas, hovered, measured, selected, viewport } = this.state;
    const layout = this.getLayout();
    const { height, left, top, width } = layout;
    const isEditable = onPlacementChange !== undefined;
    // Marks the hovered and the selected label, unless the owner names labels to highlight.
    const own = [hovered, selected].filter((id) => id !== undefined);
    return (
      <div
        ref={this.viewport}
        className="scientific-figure-preview-viewport"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls by the keyboard
        tabIndex={0}
        role="group"
        aria-label={`${label} viewport`}
      >
        <div
          className="scientific-figure-preview-canvas"
          style={{
            width: Math.max(viewport.width, left + width, canvas.width),
            height: Math.max(viewport.height, top + height, canvas.height),
          }}
        >
          {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles have names */}
          <div
            ref={this.paper}
            className="scientific-figure-paper"
            role={isEditable ? "group" : "img"}
            aria-label={label}
            aria-busy={!measured}
            style={{ left, top, width, height, visibility: measured ? undefined : "hidden" }}
          >
            <PreviewPaper
              ref={this.editor}
              shape={shape}
              pageSettings={pageSettings}
              layout={layout}
            />
            {isEditable && measured && (
              <PreviewTargets
                targets={measured.targets}
                offset={layout.offset}
                selected={selected}
                highlighted={highlightIds?.length ? highlightIds : own}
                onPress={this.pressTarget}
                onKeyDown={this.pressKey}
                onFocus={this.select}
                onBlur={this.leaveTarget}
                onHover={(identity) => this.setState({ hovered: identity })}
              />
            )}
          </div>
        </div>
      </div>
    );
  }
}

/**
 * Can compare with exactly 0, because `dragLabel` leaves the delta alone below the threshold.
 */
const hasMoved = ({ delta }: Gesture): boolean => delta.x !== 0 || delta.y !== 0;

/**
 * Limited first, then rounded to three decimals: 17.0004 within the limits is stored as 17.
 */
const toStoredShift = (pixels: number): number => Math.round(clampLabelShift(pixels) * 1000) / 1000;
