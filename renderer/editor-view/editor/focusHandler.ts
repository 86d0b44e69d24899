import type { FocusEvent } from "react";
import { typingPlace } from "../../ui/dialogs/typingPlace.ts";
import { EditorHandler } from "./EditorHandler.ts";

/**
 * Keeps the focus in one of the editor's two hidden inputs: the text area that receives typing, or
 * a read-only input where the text area would open an on-screen keyboard.
 */
export class FocusHandler extends EditorHandler {
  private hiddenInput: HTMLTextAreaElement | null = null;
  private focusInput: HTMLInputElement | null = null;

  readonly getHiddenInputRef = (element: HTMLTextAreaElement | null) => {
    this.hiddenInput = element;
    if (!element) return;
    typingPlace.addText(element);
    // React's event of this name is made up later, from others.
    element.addEventListener("beforeinput", (event) =>
      this.target.handlers.keyboardInputHandler?.onBeforeInput(event),
    );
    // React is deaf while it removes elements, which is when a closing dialog returns the focus.
    element.addEventListener("focus", this.onHiddenInputFocus);
    element.addEventListener("blur", this.onHiddenInputBlur);
  };

  readonly getHiddenFocusRef = (element: HTMLInputElement | null) => {
    this.focusInput = element;
  };

  getHiddenInput(): HTMLTextAreaElement | null {
    return this.hiddenInput;
  }

  /** The inputs follow the caret: there the window of an input method opens, and the browser
   * scrolls to an input that receives text. */
  calculateHiddenInputPosition(caret: { left: number; top: number; cursorHeight: number }): void {
    for (const input of [this.hiddenInput, this.focusInput]) {
      const wrapper = input?.parentElement;
      if (!wrapper) continue;
      wrapper.style.transform = `translate(${caret.left}px, ${caret.top}px)`;
      wrapper.style.height = `${caret.cursorHeight}px`;
    }
  }

  handleOnTargetMounted(): void {
    const { props } = this.target;
    if (props.preventFocusOnCreated || props.hidden || props.disabledOnInit) return;
    if (props.shouldFocusOnCreated || props.primary) this.focusInputElement();
  }

  /** The caret shows from the first frame when the focus was there before the caret. */
  handleOnTargetOnBatchMounted(): void {
    if (this.isFocused()) this.setInputFocus(true);
  }

  /** The host handed a new document; a reading position in another field stays where it is. */
  focusAfterModelChange(isIos: boolean): void {
    const { props } = this.target;
    if (props.preserveFocusOnModelChange || props.preventFocusOnCreated || props.hidden) return;
    if (isIos) this.focusInput?.focus({ preventScroll: true });
    else this.focusInputElement();
  }

  forceRefreshFocus(): void {
    this.hiddenInput?.blur();
    this.focusInputElement();
  }

  focusInputElement(): void {
    this.hiddenInput?.focus({ preventScroll: true });
  }

  isFocused(): boolean {
    const active = document.activeElement;
    return active !== null && (active === this.hiddenInput || active === this.focusInput);
  }

  readonly onHiddenInputFocus = () => {
    this.setInputFocus(true);
    this.target.handlers.caretSpeechHandler?.sayPlace();
  };
  readonly onHiddenInputBlur = () => this.setInputFocus(false);

  readonly onMathTypeFocus = (event: FocusEvent) => {
    if (this.isOwnEvent(event))
      this.target.handlers.editorCursorHandler?.setCursorMathTypeFocus(true);
  };

  readonly onMathTypeBlur = (event: FocusEvent) => {
    if (this.isOwnEvent(event))
      this.target.handlers.editorCursorHandler?.setCursorMathTypeFocus(false);
  };

  private setInputFocus(focused: boolean): void {
    this.target.handlers.editorCursorHandler?.setCursorInputFocus(focused);
  }

  /** Events of an editor inside this one, in a dialog for example, bubble up here too. */
  private isOwnEvent(event: FocusEvent): boolean {
    return this.target.ownsEventTarget(event.target);
  }
}
