import type { MouseEvent as ReactMouseEvent } from "react";
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { findLineAtCaret, findWordAtCaret } from "../../model/edit/wordAtCaret.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { findCellBeside } from "../caret/findCellBeside.ts";
import { leaveFormulas } from "../caret/leaveFormulas.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { EditorHandler } from "./EditorHandler.ts";

/** As often as the screen shows a new picture. */
const scrollPeriod = 16;

/** What is pressed or dragged over is in view: the page must not move away under the pointer. */
const inView = { preventScroll: true };

/** Presses, drags and double clicks over the text: they place the caret and spread the selection. */
export class MouseInputHandler extends EditorHandler {
  /** The press that began the drag. */
  private press: MouseEvent | undefined;
  /** What the press has placed the selection's end in. */
  private startPlace: HTMLElement | undefined;
  private scrolling: ReturnType<typeof setInterval> | undefined;

  readonly onMathTypeMouseDown = (event: ReactMouseEvent) => {
    if (!this.isOwnEvent(event)) return;
    // The browser would move the focus to the pressed element and end a running composition.
    if (!isFormControl(event.target)) event.preventDefault();
    if (this.isPaper(event.target)) this.onEditorMouseDown(event);
  };

  /** Whether a press there, with either button, places the caret. */
  isTextPlace(element: Element): boolean {
    return this.isPaper(element) || this.isInText(element);
  }

  private isInText(element: EventTarget | null): boolean {
    const text = this.target.getEditorHtmlElement()?.parentElement;
    return !!text?.contains(element as Node | null);
  }

  /** The empty paper around the text: the caret goes to the nearest line. */
  private isPaper(element: EventTarget): boolean {
    return element === this.target.getMathTypeHtmlElement();
  }

  readonly onMathTypeMouseUp = () => {
    this.press = undefined;
    clearInterval(this.scrolling);
    document.removeEventListener("mousemove", this.onEditorMouseMove, true);
  };

  private readonly onRelease = ({ target }: MouseEvent) => {
    const { press } = this;
    this.onMathTypeMouseUp();
    if (!press || !this.isInText(press.target)) return;
    if (press.detail === 3) this.selectAtCaret(findLineAtCaret);
    // Beside the text it is no double click, which would take whole words.
    if (press.detail === 2 && !this.isInText(target)) this.selectAtCaret(findWordAtCaret);
  };

  readonly onEditorMouseDown = (event: ReactMouseEvent) => {
    if (event.button !== 0 || !this.isOwnEvent(event) || isFormControl(event.target)) return;
    // A control inside the text may have taken the press for itself.
    const info = pointerEvents.getCustomEventInfo(event);
    if (info?.handledCursorSelected && !info.requestCursorSelect) return;
    this.target.forceStopCompositionOrReserve();
    this.press = event.nativeEvent;
    this.startPlace = event.target as HTMLElement;
    this.target.handleSelectFromPosition(this.startPlace, this.press, event.shiftKey, inView);
    if (!info?.focusAcquired) this.target.hidenInputFocus(false);
    // A drag may leave the text, the editor and the window.
    document.addEventListener("mousemove", this.onEditorMouseMove, true);
    document.addEventListener("mouseup", this.onRelease, { capture: true, once: true });
  };

  readonly onEditorMouseMove = (event: MouseEvent) => {
    clearInterval(this.scrolling);
    const { press, target } = this;
    if (!press || (event.buttons & 1) === 0) return this.onMathTypeMouseUp();
    this.spreadTo(event, press);
    // The pointer may stay at the edge while the page goes on.
    this.scrolling = setInterval(() => {
      const isMoved = target.handlers.editorScrollHandler?.scrollForDrag(press, event);
      if (isMoved) this.spreadTo(event, press);
    }, scrollPeriod);
  };

  private spreadTo(pointer: MouseEvent, press: MouseEvent): void {
    const { target } = this;
    const found = target.handlers.editorScrollHandler?.findShownText(pointer);
    if (!found) return;
    const { element, point } = found;
    const cell = findCellBeside(press.target as Element, element, point) as HTMLElement | undefined;
    this.moveStart(press, cell ?? element);
    target.handleSelectFromPosition(cell ?? element, point, true, inView);
  }

  /** A drag that leaves the formula at whose edge it began has begun beside it, unless it goes on with a
   * selection or takes whole words. */
  private moveStart(press: MouseEvent, end: Element): void {
    if (press.shiftKey || press.detail > 1) return;
    const { target } = this;
    const pointer = pointerEvents.getLeftTopFromEvent(press);
    const point = zoomRectGeometry.getFromAbsLt(pointer, target.docZoomContainer);
    const place = leaveFormulas(press.target as HTMLElement, end, point);
    if (place === this.startPlace) return;
    this.startPlace = place;
    const routes: CursorRoute[] = [];
    target.handleSelectFromPosition(place, press, false, { gatheredSelectedArr: routes });
    this.setState({ extendedMainSelected: routes[0] });
  }

  readonly onEditorDoubleClick = (event: ReactMouseEvent) => {
    if (!this.isOwnEvent(event) || isFormControl(event.target)) return;
    this.selectAtCaret(findWordAtCaret);
  };

  /** A double click may have gone on as a drag: then all words from there are selected. */
  private selectAtCaret(find: typeof findWordAtCaret): void {
    const { extendedMainSelected: anchor, mainModel, mainSelected: caret } = this.getState();
    const found = caret && find(mainModel, caret);
    if (!found) return;
    const begun = anchor && find(mainModel, anchor);
    if (!begun) this.target.setSelection(...found, inView);
    else if (new SelectionRange(anchor, caret).fromSelected === anchor)
      this.target.setSelection(begun[0], found[1], inView);
    else this.target.setSelection(begun[1], found[0], inView);
  }

  private isOwnEvent(event: ReactMouseEvent): boolean {
    return this.target.ownsEventTarget(event.target);
  }
}

function isFormControl(target: EventTarget): boolean {
  return target instanceof Element && target.closest("input, textarea, select, button") !== null;
}
