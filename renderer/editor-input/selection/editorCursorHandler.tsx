/*
 * Turns the selected route of an editor into inline styles on two spans, and hands the drawn
 * position on to the hidden input, the composition line and the mobile selection marks. A
 * calculation asks for a fresh record of the caret, stores it, updates the blinking and then
 * draws. The blink handler holds the focus and display state and calls back to show or hide the
 * main caret and to report focus. The stored record answers later queries and goes into the next
 * calculation as the previous position. React supplies the spans through refs, so they can be null
 * at any call.
 */
import type { ReactNode } from "react";
import type { FullCursorInformation } from "../../editor-view/caret/caretTypes.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { ZoomPos } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import type { CaretFlags } from "./caretPainter.ts";
import "./caret.css";
import { type CaretStyle, caretPainter } from "./caretPainter.ts";
import {
  CursorBlinkHandler,
  type CursorDisplayType,
  type FocusState,
} from "./cursorBlinkHandler.ts";
import { cursorInformationBuilder } from "./cursorInformationBuilder.ts";

/**
 * Keeps the caret of an editor. After each change it finds the caret's place in the rendered page
 * and moves two elements there, past React: a caret that moves renders nothing.
 */
export class EditorCursorHandler extends EditorHandler {
  override readonly isForReaders = false;
  private readonly blink: CursorBlinkHandler;
  /**
   * Undefined until a route has first been matched; a later failed match leaves the last record in
   * place.
   */
  private cursorPosition: FullCursorInformation | undefined;
  private mainCaret: HTMLElement | null = null;
  private subCaret: HTMLElement | null = null;

  constructor(target: MathEditor) {
    super(target);
    this.blink = new CursorBlinkHandler(Boolean(target.props.cursorHiddenOnLostFocus));
    this.blink.cursorDisplayChanged = (type) => this.showMainCaret(type);
    this.blink.focusStateChanged = (state, type) => this.tellFocus(state, type);
  }

  // What others ask

  getCursorPosition = (): FullCursorInformation | undefined => this.cursorPosition;
  /**
   * Gives nothing while deactivated, whereas getCursorPosition still returns the stored record.
   */
  getCursorGeoPosition = (): ZoomPos | undefined =>
    this.deactivated ? undefined : this.cursorPosition?.relativeGeoPosition;
  getCursorHTMLElement = (): HTMLElement | null => this.mainCaret;
  isDocFocus = (): boolean => this.blink.isDocFocus();

  // Focus and blinking

  startBlink(): void {
    if (!this.deactivated) this.blink.startBlink();
  }

  override cleanUp(): void {
    this.blink.clear();
  }

  setCursorInputFocus(focused: boolean): void {
    if (!this.deactivated) this.blink.setInputFocus(focused);
  }

  setCursorMathTypeFocus(focused: boolean): void {
    if (!this.deactivated) this.blink.setMathTypeFocus(focused);
  }

  temporaryHideCursor(): void {
    if (!this.deactivated) this.blink.temporaryHideCursor();
  }

  private showMainCaret(type: CursorDisplayType): void {
    if (!this.mainCaret) return;
    // "deactivated" still shows the caret, at half opacity. Hiding leaves the opacity as it is,
    // since the next visible type sets it again.
    const isVisible = type === "show" || type === "deactivated";
    this.mainCaret.style.visibility = isVisible ? "visible" : "hidden";
    if (isVisible) this.mainCaret.style.opacity = type === "deactivated" ? "0.5" : "1";
  }

  private tellFocus(state: FocusState, displayType: CursorDisplayType): void {
    const { handlers, props } = this.target;
    props.onFocusStateChanged?.(state);
    // Losing the input focus closes the completion list only when the caret is hidden by
    // "hide-by-controlled"; otherwise the list stays open.
    const isObjectKept = state === "lostInputFocus" && displayType === "hide-by-controlled";
    if (state === "focus" || isObjectKept) handlers.autoCompleteHandler?.closeAutoComplete();
    // The selection stays active on "lostInputFocus" and goes inactive only on
    // "completelyLostFocus".
    handlers.selectionHandler?.getSelection()?.setActive(state !== "completelyLostFocus");
  }

  // The caret's place

  /** When the page doesn't show the route, the caret stays where it was. */
  calculateCursorPosition(flags: CaretFlags): void {
    const { target } = this;
    const { mainSelected } = target.getEditState();
    const rootEditor = target.getEditorHtmlElement();
    if (this.deactivated || !mainSelected || !rootEditor || target.isReadOnly()) return;
    const previous = this.cursorPosition;
    // prevPos comes after the spread, so it replaces one in the flags' context, even with
    // undefined on the first calculation.
    const info = cursorInformationBuilder.buildFullCursorInformation(
      rootEditor,
      mainSelected,
      target.getDocZoomContainer(),
      {
        ...flags.cursorContext,
        prevPos: previous && {
          pos: zoomRectGeometry.geoPosFromCursor(previous, "ori"),
          positionType: previous.positionType,
        },
      },
    );
    if (info === "not-matched") {
      console.warn("selected is not matched with its content");
      return;
    }
    this.cursorPosition = info;
    this.blink.setCursorControlled(flags.isCursorControlled);
    // Drawing the same place again doesn't ask for a show: from left 40, top 10 to left 40, top 30
    // does, a mere change of height doesn't.
    if (!previous || !isSamePlace(previous, info)) this.blink.requestShow();
    this.draw(info, flags);
  }

  private draw(info: FullCursorInformation, flags: CaretFlags): void {
    const { focusHandler, handlers } = this.target;
    const { cursorStyle, drawnPosition, subCursorStyle } = caretPainter.draw(
      info,
      flags,
      this.target.getFixedContextHandler(),
    );
    if (this.mainCaret) applyStyle(this.mainCaret, cursorStyle);
    if (this.subCaret) {
      // Without a style the second caret keeps its old place and is only hidden.
      if (subCursorStyle) applyStyle(this.subCaret, subCursorStyle);
      this.subCaret.style.visibility = subCursorStyle ? "visible" : "hidden";
    }
    focusHandler.calculateHiddenInputPosition(drawnPosition);
    handlers.keyboardInputHandler?.calculateCompositionLineDrawing(drawnPosition);
    handlers.mobileSupportHandler?.calculateSelectionMarkPosition(
      flags.isCursorControlled,
      drawnPosition,
    );
  }

  // The elements

  renderCursor(): ReactNode {
    // Returning null unmounts both spans, and React then sets both fields to null through the
    // refs.
    return this.deactivated ? null : this.carets;
  }

  /**
   * A newly mounted span takes on the current display type at once, without waiting for the next
   * callback.
   */
  private readonly setMainCaret = (element: HTMLElement | null): void => {
    this.mainCaret = element;
    this.showMainCaret(this.blink.cursorDisplayType);
  };

  private readonly setSubCaret = (element: HTMLElement | null): void => {
    this.subCaret = element;
    if (element) element.style.visibility = "hidden";
  };

  /**
   * Must stay below the two ref callbacks, because field initializers run in order and the refs
   * would otherwise be undefined. Reusing the same elements lets React skip them when the parent
   * renders again, so the styles written by hand persist.
   */
  private readonly carets = [
    <span key="caret" ref={this.setMainCaret} className="text-cursor" aria-hidden />,
    <span key="sub-caret" ref={this.setSubCaret} className="sub-text-cursor" aria-hidden />,
  ];
}

function isSamePlace(a: FullCursorInformation, b: FullCursorInformation): boolean {
  const { left, top } = a.relativeGeoPosition;
  return left === b.relativeGeoPosition.left && top === b.relativeGeoPosition.top;
}

function applyStyle({ style }: HTMLElement, { borderColor, height, transform }: CaretStyle): void {
  style.height = `${height}px`;
  style.transform = transform;
  // Not a variable: beside one, the browser tries all rules for the caret whenever it moves.
  style.borderLeftColor = borderColor;
}
