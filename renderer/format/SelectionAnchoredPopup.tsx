/*
 * Places its children near the caret or selection of an editor after a delay. Mounting, or a
 * change of selection or delay, starts the timer; when it fires, findPlace measures the page, the
 * anchor and the popup's own element, and the result goes into state. Until there is a place, the
 * popup is rendered but hidden, because its width must be measurable before it can be positioned.
 * Zooming measures again at once, without the timer.
 */
import { Component, type ReactNode } from "react";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import type { CursorRoute } from "../model/records/types.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import { popupPlacement } from "../ui/dom/popupPlacement.ts";

interface SelectionAnchoredPopupProps {
  readonly editor: MathEditor;
  readonly selected: CursorRoute | undefined;
  readonly extendSelected: CursorRoute | undefined;
  /** How long the selection has rested before the popup shows, in milliseconds. */
  readonly delay: number;
  /** Each time it stands visible in its place. */
  readonly onPlaced?: () => void;
  readonly children: ReactNode;
}

interface Place {
  readonly left: number;
  readonly top: number;
  readonly scale: number;
}

const distance = 5;
const scrollBar = 10;

/** Stands below the caret or the beginning of the selection, inside page and window, and in its own
 * size at every zoom. */
export class SelectionAnchoredPopup extends Component<
  SelectionAnchoredPopupProps,
  { readonly place: Place | undefined }
> {
  override state = { place: undefined as Place | undefined };
  private readonly timer = scheduler.createLaterRunObject("latest", 0);
  private element: HTMLElement | null = null;

  override componentDidMount() {
    this.props.editor.getDocZoomContainer().followers?.add(this.followZoom);
    this.placeLater();
  }

  override componentDidUpdate(previous: SelectionAnchoredPopupProps) {
    const { selected, extendSelected, delay } = this.props;
    // Routes are compared by identity, so a new object for the same position starts the delay
    // again. New children alone don't. The old place stays in use until the timer has fired.
    const isMoved =
      previous.selected !== selected ||
      previous.extendSelected !== extendSelected ||
      previous.delay !== delay;
    if (isMoved) this.placeLater();
  }

  override componentWillUnmount() {
    this.props.editor.getDocZoomContainer().followers?.delete(this.followZoom);
    // A placement still waiting would otherwise set state on an unmounted component.
    this.timer.cancel();
  }

  private readonly followZoom = () => {
    // Without a place the popup is still waiting for its delay, and placing it here would show it
    // too early. onPlaced is left out, so zooming doesn't report a new placement.
    if (this.state.place) this.setState({ place: this.findPlace() });
  };

  private placeLater() {
    const { delay, onPlaced } = this.props;
    // The place is found when the timer fires, not when it is set, so it fits the layout of that
    // moment. As the callback of setState, onPlaced runs after the new position is in the DOM.
    this.timer.later(() => this.setState({ place: this.findPlace() }, onPlaced), delay);
  }

  private findPlace(): Place | undefined {
    const { editor } = this.props;
    const page = editor.getMathTypeHtmlElement();
    const highlight = page?.querySelector(":scope > selection-wrapper > selection");
    const anchor = highlight ?? editor.handlers.editorCursorHandler?.getCursorHTMLElement();
    if (!page || !anchor || !this.element) return undefined;
    const zc = editor.getDocZoomContainer();
    const rect = zoomRectGeometry.getBCRect(anchor, zc);
    // The inverse of the zoom: at a zoomRatio of 2 the scale is 0.5, so an offsetWidth of 300,
    // which ignores transforms, takes up 150 in page units.
    const scale = 1 / zc.zoomRatio;
    const width = this.element.offsetWidth * scale;
    // A page may be wider than the window.
    const seenWidth = popupPlacement.findRightEdge(page) - page.getBoundingClientRect().left;
    const right = Math.min(zoomRectGeometry.getBCWidth(page, zc), (seenWidth - scrollBar) * scale);
    const centred = (rect.left + rect.right - width) / 2;
    // The right limit is applied first and the left one last, so a popup too wide for the space
    // keeps its left edge in view. With a width of 150, a right of 500 and a caret at 480, centred
    // is 405, the limit is 345, and left becomes 345.
    const left = Math.max(distance, Math.min(right - width - distance, centred));
    return { left, top: rect.bottom + distance * scale, scale };
  }

  override render(): ReactNode {
    const { place } = this.state;
    return (
      <div
        ref={(element) => {
          this.element = element;
        }}
        className="selection-anchored-popup"
        style={
          place
            ? { left: place.left, top: place.top, transform: `scale(${place.scale})` }
            : { visibility: "hidden" }
        }
        {...pointerEvents.getStopPropagationForFocusClickMouseDown()}
      >
        {this.props.children}
      </div>
    );
  }
}
