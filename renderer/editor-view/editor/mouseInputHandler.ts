import type { MouseEvent } from "react";
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { findLineAtCaret, findWordAtCaret } from "../../model/edit/wordAtCaret.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { findCellBeside } from "../caret/findCellBeside.ts";
import { leaveFormulas } from "../caret/leaveFormulas.ts";
import { EditorHandler } from "./EditorHandler.ts";

/** Presses, drags and double clicks over the text: they place the caret and spread the selection. */
export class MouseInputHandler extends EditorHandler {
  /** Where the drag began. */
  private start: HTMLElement | undefined;
  /** The press that began it, unless that went on with a selection or began one of whole words. */
  private press: MouseEvent["nativeEvent"] | undefined;
  /** What the press has placed the selection's end in. */
  private startPlace: HTMLElement | undefined;

  readonly onMathTypeMouseDown = (event: MouseEvent) => {
    if (!this.isOwnEvent(event)) return;
    // The browser would move the focus to the pressed element and end a running composition.
    if (!isFormControl(event.target)) event.preventDefault();
    if (this.isPaper(event.target)) this.onEditorMouseDown(event);
  };

  /** Whether a press there, with either button, places the caret. */
  isTextPlace(element: Element): boolean {
    const text = this.target.getEditorHtmlElement()?.parentElement;
    return this.isPaper(element) || !!text?.contains(element);
  }

  /** The empty paper around the text: the caret goes to the nearest line. */
  private isPaper(element: EventTarget): boolean {
    return element === this.target.getMathTypeHtmlElement();
  }

  readonly onMathTypeMouseUp = () => {
    this.start = undefined;
  };

  readonly onEditorMouseDown = (event: MouseEvent) => {
    if (event.button !== 0 || !this.isOwnEvent(event) || isFormControl(event.target)) return;
    // A control inside the text may have taken the press for itself.
    const info = pointerEvents.getCustomEventInfo(event);
    if (info?.handledCursorSelected && !info.requestCursorSelect) return;
    this.target.forceStopCompositionOrReserve();
    this.start = event.target as HTMLElement;
    this.startPlace = this.start;
    this.press = event.shiftKey || event.detail > 1 ? undefined : event.nativeEvent;
    this.target.handleSelectFromPosition(this.start, event.nativeEvent, event.shiftKey);
    if (!info?.focusAcquired) this.target.hidenInputFocus(false);
    // A drag may end outside the editor or the window.
    document.addEventListener("mouseup", this.onMathTypeMouseUp, { once: true });
  };

  readonly onEditorMouseMove = (event: MouseEvent) => {
    if (!this.start || !this.isOwnEvent(event)) return;
    if ((event.buttons & 1) === 0) {
      this.start = undefined;
      return;
    }
    const target = event.target as HTMLElement;
    const cell = findCellBeside(this.start, target, event) as HTMLElement | undefined;
    this.moveStart(cell ?? target);
    this.target.handleSelectFromPosition(cell ?? target, event.nativeEvent, true);
  };

  /** A drag that leaves the formula in which it began has begun beside it. */
  private moveStart(end: Element): void {
    const { press, start, target } = this;
    const place = press && start && leaveFormulas(start, end);
    if (!place || place === this.startPlace) return;
    this.startPlace = place;
    const routes: CursorRoute[] = [];
    target.handleSelectFromPosition(place, press, false, { gatheredSelectedArr: routes });
    this.setState({ extendedMainSelected: routes[0] });
  }

  readonly onEditorMouseUp = (event: MouseEvent) => {
    this.start = undefined;
    const isTriple = event.detail === 3 && event.button === 0;
    if (isTriple && this.isOwnEvent(event) && !isFormControl(event.target)) {
      this.selectAtCaret(findLineAtCaret);
    }
  };

  readonly onEditorDoubleClick = (event: MouseEvent) => {
    if (!this.isOwnEvent(event) || isFormControl(event.target)) return;
    this.selectAtCaret(findWordAtCaret);
  };

  /** A double click may have gone on as a drag: then all words from there are selected. */
  private selectAtCaret(find: typeof findWordAtCaret): void {
    const { extendedMainSelected: anchor, mainModel, mainSelected: caret } = this.getState();
    const found = caret && find(mainModel, caret);
    if (!found) return;
    const begun = anchor && find(mainModel, anchor);
    if (!begun) this.target.setSelection(...found);
    else if (new SelectionRange(anchor, caret).fromSelected === anchor)
      this.target.setSelection(begun[0], found[1]);
    else this.target.setSelection(begun[1], found[0]);
  }

  private isOwnEvent(event: MouseEvent): boolean {
    return this.target.ownsEventTarget(event.target);
  }
}

function isFormControl(target: EventTarget): boolean {
  return target instanceof Element && target.closest("input, textarea, select, button") !== null;
}
