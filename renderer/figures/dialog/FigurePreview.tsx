/*
 * Shows a figure on a paper inside a scrolling canvas and, if placements can be changed, lets its
 * labels be selected and moved. What is drawn gets measured after mounting, after changes of the
 * figure or its settings and when a label layout arrives; the result gives the targets to press
 * and the content box from which the next render places the paper. From the start of a move to its
 * end, `held` freezes that layout. A move leaves an anchor and a zoom in the state, which stay
 * until it is cancelled or another template comes.
 */
import { Component, createRef, type KeyboardEvent, type MouseEvent, type ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { geometry } from "../../model/geometry/geometry.ts";
import type { PageSettings, Point } from "../../model/records/types.ts";
import "./figurePreview.css";
import { figureLayoutKey, subscribeFigureLabelLayout } from "../labels/figureLabelLayout.ts";
import type { LabelBox } from "../labels/labelBoxes.ts";
import type { FigureShape, LabelPlacement, LabelPlacements } from "../types.ts";
import { LabelMover } from "./LabelMover.ts";
import { type MeasuredPreview, measurePreview } from "./measurePreview.ts";
import { PreviewPaper } from "./PreviewPaper.tsx";
import { PreviewTargets } from "./PreviewTargets.tsx";
import { getPreviewLayout, type PreviewLayout, type PreviewSize } from "./previewLayout.ts";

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
  readonly onLabelSelect?: (identity: string | undefined) => void;
  /** The place that the drawing takes with its labels. */
  readonly onMeasured?: (content: LabelBox | undefined) => void;
}

interface FigurePreviewState {
  readonly viewport: PreviewSize;
  /** Of the current template, once it is on the page. */
  readonly measured?: MeasuredPreview | undefined;
  readonly selected?: string | undefined;
  readonly hovered?: string | undefined;
  /** Where the figure stands after a label was moved, so that it doesn't jump under the pointer. */
  readonly anchor?: Point | undefined;
  /** As long as it has an anchor it also keeps its size. */
  readonly anchorZoom?: number | undefined;
  /** Room that the figure needed to the left of and above its anchor. */
  readonly canvas: PreviewSize;
}

const noSize: PreviewSize = { width: 0, height: 0 };
/**
 * A figure that would need a smaller zoom than this is scrolled instead.
 */
const smallestZoom = 0.4;

/** The figure of the dialog as a diagram will show it, with labels that can be moved. */
export class FigurePreview extends Component<FigurePreviewProps, FigurePreviewState> {
  /**
   * An assumed size for the first render; the resize observer puts the real one in its place.
   */
  override state: FigurePreviewState = {
    viewport: { width: 620, height: 426 },
    canvas: noSize,
  };
  private readonly viewport = createRef<HTMLDivElement>();
  private readonly paper = createRef<HTMLDivElement>();
  private readonly editor = createRef<MathEditor>();
  private readonly resizeObserver = new ResizeObserver(() => this.readViewport());
  private readonly mover = this.createMover();
  /** While a label is moved, the paper keeps its place and size. */
  private held:
    | { readonly layout: PreviewLayout; readonly anchorBefore: Point | undefined }
    | undefined;
  /**
   * The number of the latest call of `measure`, by which an older call sees that it has been
   * overtaken.
   */
  private measuring = 0;
  private isMounted = false;
  private layoutKey = "";
  /**
   * Does nothing until the first subscription, so `followLayout` can call it without a check.
   */
  private unsubscribe = () => {};

  // Lifecycle

  override componentDidMount(): void {
    // Has to come before `measure`, which gives up when this is false, and may check it at once if
    // the fonts are loaded.
    this.isMounted = true;
    this.resizeObserver.observe(this.viewport.current as Element);
    window.addEventListener("blur", this.mover.cancel);
    this.followLayout();
    this.measure();
  }

  override componentDidUpdate({ pageSettings, shape }: FigurePreviewProps): void {
    const { props } = this;
    // Other numbers for the same template keep selection, anchor and zoom; only another template
    // drops them.
    if (shape.data.figure !== props.shape.data.figure) this.forget();
    const isSame =
      shape.data === props.shape.data &&
      shape.style === props.shape.style &&
      pageSettings === props.pageSettings;
    // State changes lead here too, with the same props. Without this, every hover would start
    // another measuring.
    if (isSame) return;
    this.followLayout();
    this.measure();
  }

  override componentWillUnmount(): void {
    this.isMounted = false;
    this.resizeObserver.disconnect();
    window.removeEventListener("blur", this.mover.cancel);
    this.unsubscribe();
    this.mover.drop();
  }

  /** Nothing of the template before is of use for another one. */
  private forget(): void {
    this.mover.drop();
    // If it stayed, `getLayout` would go on with the paper of the template before, and
    // `takeMeasured` would refuse the new content box.
    this.held = undefined;
    this.props.onMeasured?.(undefined);
    this.viewport.current?.scrollTo(0, 0);
    this.setState({
      measured: undefined,
      selected: undefined,
      hovered: undefined,
      anchor: undefined,
      anchorZoom: undefined,
      canvas: noSize,
    });
  }

  private readViewport(): void {
    const { clientHeight: height, clientWidth: width } = this.viewport.current as Element;
    const { viewport } = this.state;
    const isNew = width !== viewport.width || height !== viewport.height;
    // A size of zero, as of an element that isn't displayed, is ignored, since the zoom is
    // computed from it. An unchanged size causes no render.
    if (width > 0 && height > 0 && isNew) this.setState({ viewport: { width, height } });
  }

  // Measuring

  /** The labels move when the diagram has laid them out. */
  private followLayout(): void {
    const { pageSettings, shape } = this.props;
    const key = figureLayoutKey(shape, pageSettings);
    // The subscription stays as long as the key does, also when the shape is a new object.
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
    // Checked again after each wait, since the preview may be gone or a newer call may have begun
    // meanwhile.
    if (!isCurrent()) return;
    await this.editor.current?.rootBatchUpdater.processOnly("FigurePreview");
    const paper = this.paper.current;
    if (!isCurrent() || !paper) return;
    // Read after the waits, so that the measuring goes with the current figure and settings.
    const { pageSettings, shape } = this.props;
    const measured = measurePreview(paper, this.getLayout(), shape, pageSettings);
    if (measured) this.takeMeasured(measured);
  }

  private takeMeasured({ content, targets }: MeasuredPreview): void {
    const { measured: before, selected } = this.state;
    // During a move the content box stays as it was, while the targets are new and follow the
    // label. The parent gets the new box in either case.
    const measured = { content: this.held ? before?.content : content, targets };
    this.props.onMeasured?.(content);
    const isTarget = targets.some(({ identity }) => identity === selected);
    // A label that is no longer drawn can't stay selected, and the parent is told.
    if (selected !== undefined && !isTarget) this.select(undefined);
    // Each measuring makes a new object, so only a comparison by content avoids a render without a
    // change.
    if (JSON.stringify(before) === JSON.stringify(measured)) return;
    this.setState({ measured });
    if (!this.held) this.makeRoom(measured);
  }

  /** The figure grew over the edge of the canvas: the canvas grows, and is scrolled by as much. */
  private makeRoom({ content }: MeasuredPreview): void {
    const { anchor, viewport } = this.state;
    const element = this.viewport.current;
    // Without an anchor the figure is placed anew by its content, and there is nothing to make up
    // for.
    if (!anchor || !element) return;
    const zoom = this.getZoom();
    const { offset } = getPreviewLayout(this.props.shape, viewport, content);
    // With an offset of 90 and an anchor at 70, 20 are missing on the left. At a zoom of 0.5 the
    // figure moves by 10 pixels and the viewport scrolls by 10, so the figure stays where it was
    // on the screen.
    const missing = {
      x: Math.max(0, offset.x - anchor.x),
      y: Math.max(0, offset.y - anchor.y),
    };
    if (missing.x === 0 && missing.y === 0) return;
    // As large as the viewport plus the position it will be scrolled to. On a smaller canvas the
    // browser would stop scrolling too early.
    const canvas = {
      width: viewport.width + element.scrollLeft + missing.x * zoom,
      height: viewport.height + element.scrollTop + missing.y * zoom,
    };
    // Scrolling waits for the callback, since the larger canvas has to be on the page first.
    this.setState({ anchor: geometry.addPoint(anchor, missing), canvas }, () =>
      element.scrollBy(missing.x * zoom, missing.y * zoom),
    );
  }

  /** A figure that is larger than the viewport is shown smaller; all but the screen is measured at 1. */
  private getZoom(): number {
    const { anchorZoom, measured, viewport } = this.state;
    if (anchorZoom !== undefined) return anchorZoom;
    const { height, width } = getPreviewLayout(this.props.shape, viewport, measured?.content);
    // In a viewport of 620 by 426, a layout of 1240 by 600 gives ratios of 0.5 and 0.71, so the
    // zoom is 0.5. A width of 3100 would give 0.2, which is raised to 0.4. Small figures aren't
    // enlarged.
    const fit = Math.min(viewport.width / width, viewport.height / height);
    return Math.max(smallestZoom, Math.min(1, fit));
  }

  private getLayout(): PreviewLayout {
    if (this.held) return this.held.layout;
    const { anchor, measured, viewport } = this.state;
    const zoom = this.getZoom();
    // The layout is computed at a zoom of 1, so at 0.5 a viewport of 620 pixels has room for 1240.
    // `render` multiplies the result by the zoom again.
    const room = { width: viewport.width / zoom, height: viewport.height / zoom };
    return getPreviewLayout(this.props.shape, room, measured?.content, anchor);
  }

  // Moving a label

  private readonly select = (selected: string | undefined): void => {
    if (selected === this.state.selected) return;
    this.setState({ selected });
    this.props.onLabelSelect?.(selected);
  };

  private createMover(): LabelMover {
    // Releases the paper before measuring, so that the content box is taken again and room can be
    // made for what grew.
    const letGo = () => {
      this.held = undefined;
      this.measure();
    };
    return new LabelMover({
      // The mover is built once, so it gets functions that look up the current props instead of
      // values that would grow old.
      getFigure: () => this.props,
      getScale: () => {
        const width = this.paper.current?.getBoundingClientRect().width ?? 0;
        // Screen pixels for each unit of the layout: a paper 310 pixels wide with a layout width
        // of 620 gives 0.5. Without a paper the result would be 0, and 1 is taken instead.
        return width / this.getLayout().width || 1;
      },
      onPlacementChange: (identity, placement) =>
        this.props.onPlacementChange?.(identity, placement),
      onStart: () => {
        const layout = this.getLayout();
        const { left, offset, top } = layout;
        this.held = { layout, anchorBefore: this.state.anchor };
        // The offset counts from the paper and the anchor from the canvas: a paper at 40 with an
        // offset of 30 gives an anchor at 70.
        const anchor = geometry.addPoint({ x: left, y: top }, offset);
        this.setState({ anchor, anchorZoom: this.getZoom() });
      },
      onEnd: letGo,
      onCancel: (before) => {
        // Has to be read before `letGo` clears it. An anchor from an earlier move comes back and
        // keeps its zoom; without one the zoom is given up too, and the figure is fitted anew.
        const anchor = this.held?.anchorBefore;
        this.setState({ anchor, ...(!anchor && { anchorZoom: undefined }) });
        // The placements come inside an object, so that having had none is passed on as undefined
        // too.
        if (before) this.props.onPlacementCancel?.(before.placements);
        letGo();
      },
    });
  }

  private readonly pressTarget = (event: MouseEvent<HTMLElement>, identity: string): void => {
    if (event.button !== 0) return;
    event.stopPropagation();
    // Comes before the press: the target that loses the focus calls `finish` on blur, which has to
    // be over before a new move begins.
    event.currentTarget.focus({ preventScroll: true });
    this.mover.press(event, identity);
    this.select(identity);
  };

  private readonly pressKey = (event: KeyboardEvent, identity: string): void => {
    if (event.altKey || event.ctrlKey || event.metaKey) return;
    if (event.key === "Enter") this.mover.finish();
    // With a label on its way, the mover gets the key first.
    else if (event.key === "Escape" && this.state.selected !== undefined) {
      this.select(undefined);
      // The target would otherwise keep the focus. On the viewport, the arrow keys scroll again.
      this.viewport.current?.focus();
    } else if (!this.mover.pressKey(event, identity)) return;
    // Only keys that were used get here; the others have returned and keep their usual effect. The
    // native event is stopped as well, so that Escape doesn't also reach further listeners, such
    // as those of a surrounding dialog.
    event.preventDefault();
    event.stopPropagation();
    event.nativeEvent.stopImmediatePropagation();
  };

  // Drawing

  override render(): ReactNode {
    const { highlightIds, label, onPlacementChange, pageSettings, shape } = this.props;
    const { canvas, hovered, measured, selected, viewport } = this.state;
    const layout = this.getLayout();
    const zoom = this.getZoom();
    // Paper and canvas are sized in screen pixels, while the targets keep the units of the layout
    // and are scaled by a transform.
    const [left, top] = [layout.left * zoom, layout.top * zoom];
    const [width, height] = [layout.width * zoom, layout.height * zoom];
    const isEditable = onPlacementChange !== undefined;
    // Used only if the parent highlights nothing. An identity stands here twice while the selected
    // label is also hovered.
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
              zoom={zoom}
            />
            {isEditable && measured && (
              <div className="scientific-figure-targets" style={{ transform: `scale(${zoom})` }}>
                <PreviewTargets
                  targets={measured.targets}
                  offset={layout.offset}
                  selected={selected}
                  highlighted={highlightIds?.length ? highlightIds : own}
                  onPress={this.pressTarget}
                  onKeyDown={this.pressKey}
                  onFocus={this.select}
                  onBlur={() => this.mover.finish("keyboard")}
                  onHover={(identity) => this.setState({ hovered: identity })}
                />
              </div>
            )}
          </div>
        </div>
      </div>
    );
  }
}
