import {
  type CompositionEvent,
  createRef,
  type FormEvent,
  type KeyboardEvent,
  type ReactNode,
} from "react";
import "./keyboardInputHandler.css";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { keyName } from "../../model/environment/keyName.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type { HotkeyInfo } from "../../model/records/types.ts";
import { isModifierKey } from "../../ui/dom/isModifierKey.ts";
import { writesSign } from "../../ui/dom/writesSign.ts";
import { hotkeys } from "../../ui/menus/hotkeys.ts";
import { type EditorContainerController, getController } from "../editorContainerController.ts";
import type { DrawnCaret } from "../selection/caretPainter.ts";
import { diagramController } from "./diagramController.ts";
import { hideBulbsWhileTyping } from "./hideSettingsBulb.ts";
import { inferInputActionFromInput } from "./inferInputActionFromInput.ts";
import { type KeyCommand, keyCommandMapper } from "./keyCommandMapper.ts";
import { keyHandledResults } from "./keyHandledResults.ts";
import { UserHotkeyMatcher } from "./userHotkeyMatcher.ts";

type TextAreaEvent = FormEvent<HTMLTextAreaElement>;

/** They start from the drawn caret, or need the change before them to be settled: its undo entry is
 * written then, and a style that waits for text is dropped. */
const waitsForCaret = new Set<KeyCommand>([
  "left",
  "right",
  "up",
  "down",
  "previous-break",
  "next-break",
  "first-line",
  "end-line",
  "word-backspace",
  "word-delete",
  "undo",
  "redo",
  "toggle-bold",
  "toggle-italic",
  "toggle-underline",
  "toggle-mathbf",
  "toggle-mathbb",
  "toggle-mathcal",
  "toggle-mathrm",
]);
/** The browser answers to these with an event of its own. */
const clipboardCommands = new Set<KeyCommand | null>(["copy", "cut", "paste"]);
/** By the key that copies with Ctrl and Shift: L a picture, G its SVG, J the LaTeX. */
const mathCopyButtons: Readonly<Record<number, string>> = {
  76: ".hidden-cp-image",
  71: ".hidden-cp-svg",
  74: ".hidden-cp-latex",
};

/**
 * Takes keys and text from the hidden text area to the controller, in the order in which they came.
 * A key that needs the caret's place waits until the change before it is drawn, and so does all that
 * follows it; other keys are answered at once.
 */
export class KeyboardInputHandler extends EditorHandler {
  override readonly isForReaders = false;
  private readonly shortcutShl = new UserHotkeyMatcher();
  private suggestionBoxHotkeyInfo: HotkeyInfo = hotkeys.safeParseHotkey(undefined);
  private isDefaultSuggestionKeyDisabled = false;
  /** The last step that still waits. */
  private lastStep: Promise<void> | undefined;

  private altDownBy: "diagram" | "text-mode" | undefined;
  private readonly compositionIndicator = createRef<HTMLElement>();

  // Safari and iOS tell of composed text once more after its end.
  private temporarySupressInputFromLastCompositionEnd = false;
  private temporarySupressInputUntilCompositionEnd = false;
  /** On iOS the text area keeps what was typed, so that its Backspace has something to take. */
  private reserveTextInput = "";

  private get controller(): EditorContainerController {
    return getController(this.target);
  }

  changeSettings(settings: Partial<GeneralSettings>): void {
    this.suggestionBoxHotkeyInfo = hotkeys.safeParseHotkey(settings.suggestionBoxTriggerShortcut);
    this.isDefaultSuggestionKeyDisabled = Boolean(
      settings.complexObject?.disableDefaultSuggesstionHotkey,
    );
  }

  private isDisabled(): boolean {
    return this.deactivated || !this.target.isDocEnabled();
  }

  // Keys

  onEditorKeyDown(event: KeyboardEvent): void {
    if (!this.target.ownsEventTarget(event.target)) return;
    // Keys that steer an input method are its own; the text arrives as input.
    if (event.nativeEvent.isComposing || event.keyCode === 229) return;
    if (this.isDisabled()) return;
    const isTaken =
      this.handleIpadHardwareClipboardShortcut(event) ||
      this.handleAltKeyDown(event) === "handled" ||
      this.handleConfirmDeleteKey(event) ||
      this.handleShortcut(event) ||
      this.handleLinkKey(event) ||
      this.handlePageKey(event) ||
      this.handleMathCopyKey(event) ||
      this.handleSuggestionKey(event) ||
      this.handleShapeKey(event);
    if (!isTaken) this.handleKey(event);
  }

  private handleKey(event: KeyboardEvent): void {
    const cm = this.target.getContainerModel();
    const { action } = keyCommandMapper.getCommandFrom(event, cm);
    const needsCaret = action !== null && waitsForCaret.has(action);
    if (this.isFree(needsCaret)) {
      this.handleResult(this.controller.handleKey(event, cm, action), event);
      return;
    }
    // Escape is for a suggestion box that is about to open.
    if ((action === null && event.key !== "Escape") || clipboardCommands.has(action)) return;
    // By the time of its turn the browser would have acted on the key.
    take(event);
    this.runInTurn(needsCaret, () => {
      if (this.target.handlers.autoCompleteHandler?.takeHeldInput(event)) return;
      this.handleResult(this.controller.handleKey(event, this.target.getContainerModel()));
    });
  }

  private handleResult(result: HandledResults, event?: KeyboardEvent): void {
    this.target.handleResult(result, event);
    const [first] = Array.isArray(result) ? result : [result];
    if (first?.keyInfo?.clearHiddenIputText) this.cleanReserveAndInput();
  }

  private isFree(needsCaret: boolean): boolean {
    return !this.lastStep && !(needsCaret && this.isCaretBehind());
  }

  /** Whether the last change still waits for its caret and its undo entry. */
  private isCaretBehind(): boolean {
    const { coordinator, rootBatchUpdater } = this.target;
    const drawn = coordinator.containerModel;
    const { mainModel, mainSelected } = this.getState();
    const isCurrent = drawn?.model === mainModel && drawn.cursorSelected === mainSelected;
    return !isCurrent && rootBatchUpdater.getPendingUpdate() !== undefined;
  }

  /** Runs the step at once, or behind the keys that still wait. */
  runInTurn(needsCaret: boolean, step: () => void): void {
    if (this.isFree(needsCaret)) {
      step();
      return;
    }
    const turn = (async () => {
      await this.lastStep;
      while (needsCaret && this.isCaretBehind()) {
        await this.target.rootBatchUpdater.getPendingUpdate();
      }
      if (!this.target.unMounted) step();
    })()
      .catch((error) => console.error(error))
      .finally(() => {
        if (this.lastStep === turn) this.lastStep = undefined;
      });
    this.lastStep = turn;
  }

  /** A removal that waits for its second key is dropped by every other one. */
  private handleConfirmDeleteKey(event: KeyboardEvent): boolean {
    if (!this.getState().confirmDeleted || isModifierKey(event)) return false;
    const { confirmDeleteHandler } = this.target.handlers;
    if (event.key === "Tab" && confirmDeleteHandler?.isConfirmDeleteWithTabular()) {
      confirmDeleteHandler.requestConfirmDeleteTabularToggleRowColumn();
      take(event);
      return true;
    }
    const { action } = keyCommandMapper.getCommandFrom(event, this.target.getContainerModel());
    if (action === "backspace" || action === "delete") return false;
    this.setState({ confirmDeleted: null });
    if (event.key !== "Escape") return false;
    take(event);
    return true;
  }

  private handleLinkKey(event: KeyboardEvent): boolean {
    const isCommand = appEnvironment.isMac() ? event.metaKey : event.ctrlKey;
    const { hyperlinkInputBoxHandler } = this.target.handlers;
    if (event.keyCode !== 75 || !isCommand || event.shiftKey || event.altKey) return false;
    if (!hyperlinkInputBoxHandler) return false;
    take(event);
    this.runInTurn(true, () => hyperlinkInputBoxHandler.showLinkInput());
    return true;
  }

  private handlePageKey(event: KeyboardEvent): boolean {
    const direction = { PageDown: 1, PageUp: -1 }[event.key] as 1 | -1 | undefined;
    if (!direction || event.ctrlKey || event.metaKey || event.altKey) return false;
    const { editorScrollHandler } = this.target.handlers;
    take(event);
    this.runInTurn(true, () => editorScrollHandler?.movePage(direction, event.shiftKey));
    return true;
  }

  /** The toolbar shows the buttons of these keys while the caret is in mathematics. */
  private handleMathCopyKey(event: KeyboardEvent): boolean {
    const isCommand = appEnvironment.isMac() ? event.metaKey : event.ctrlKey;
    const button = mathCopyButtons[event.keyCode];
    if (!button || !isCommand || !event.shiftKey || event.altKey) return false;
    const cm = this.target.getContainerModel();
    if (!cm.isMathModeSelected() && !cm.isDiagramSelected) return false;
    take(event);
    document.querySelector<HTMLElement>(button)?.click();
    return true;
  }

  private handleSuggestionKey(event: KeyboardEvent): boolean {
    if (!this.isSuggestionKey(event)) return false;
    const isCharacter = event.key.length === 1 && !event.ctrlKey && !event.metaKey;
    if (!this.openSuggestions(isCharacter ? event.key : "")) return false;
    take(event);
    return true;
  }

  /** False in an editor without them. */
  private openSuggestions(text: string): boolean {
    const { autoCompleteHandler: box } = this.target.handlers;
    if (!box) return false;
    const isHeld = this.lastStep !== undefined;
    this.runInTurn(false, () => {
      if (text === "\\") this.endName(text);
      this.handleResult(this.controller.leaveBlock(this.target.getContainerModel()));
    });
    this.runInTurn(true, () => {
      if ((isHeld && box.takeHeldInput(text)) || box.requestAutoComplete(text)) return;
      // Where the box has nothing to offer, as in code, the key is a character like any other. Among
      // the shapes of a drawing it is none.
      if (!this.target.getContainerModel().isBlockSelected()) this.insertText(text);
    });
    return true;
  }

  /** Enter and letters write into the selected label or shape of a drawing, if that can hold a text. The
   * letter itself comes as input. */
  private handleShapeKey(event: KeyboardEvent): boolean {
    const isEnter = event.key === "Enter";
    if (!(isEnter || writesSign(event)) || !this.isFree(true)) return false;
    const cm = this.target.getContainerModel();
    if (!diagramController.keepsText(cm)) return false;
    // For a label, Enter is one of the diagram's own keys.
    const label = isEnter ? undefined : diagramController.enterLabel(cm);
    if (label) this.handleResult(label);
    else if (!this.target.getSelectedDiagramInstance()?.writeInside?.()) return false;
    if (isEnter) take(event);
    return true;
  }

  isSuggestionKey(event: KeyboardEvent): boolean {
    if (hotkeys.match(event, this.suggestionBoxHotkeyInfo)) return true;
    // The character counts: the code of the backslash key is that of "*", "|" or "§" on the
    // keyboards of other languages.
    return event.key === "\\" && writesSign(event) && !this.isDefaultSuggestionKeyDisabled;
  }

  handleShortcut(event: KeyboardEvent): boolean {
    const containerModel = this.target.getContainerModel();
    const { shortcutMatcher: matcher } = containerModel;
    const match = this.shortcutShl.handle({ e: event, containerModel, matcher });
    if (!match) return false;
    take(event);
    if (match.type === "matched") {
      const keyInfo = { clearHiddenIputText: true };
      this.handleResult(keyHandledResults.toKeyHandledResult(match.visitResult, keyInfo));
    }
    return true;
  }

  /** The clipboard events of an iPad's own keyboard don't reach the hidden text area. */
  handleIpadHardwareClipboardShortcut(event: KeyboardEvent): boolean {
    const isMetaAlone = event.metaKey && !event.ctrlKey && !event.altKey && !event.shiftKey;
    if (!appEnvironment.isIpadOs() || !isMetaAlone) return false;
    const { copyPasteHandler: clipboard } = this.target.handlers;
    const actions: Readonly<Record<string, (() => void) | undefined>> = {
      c: clipboard?.copyToSystemClipboard,
      x: clipboard?.cutToSystemClipboard,
      v: clipboard?.pasteFromSystemClipboard,
    };
    const action = actions[keyName(event)];
    if (!action) return false;
    take(event);
    action();
    return true;
  }

  // Key hints, shown while Alt is held

  handleAltKeyDown(event: KeyboardEvent): "handled" | undefined {
    if (!event.altKey || event.getModifierState("AltGraph")) return undefined;
    const diagram = this.target.getSelectedDiagramInstance();
    const { selectionSettingsHandler: toolbar } = this.target.handlers;
    const answer =
      this.altDownBy === "diagram"
        ? diagram?.selectHotKey?.(event.keyCode)
        : this.altDownBy && toolbar?.selectHotKey(event.keyCode);
    if (answer === "handled") {
      take(event);
      return "handled";
    }
    if (event.key !== "Alt" || this.altDownBy) return undefined;

    const cm = this.target.getContainerModel();
    if (cm.isDiagramSelected) {
      this.altDownBy = "diagram";
      diagram?.showHotkey?.();
      take(event);
      return "handled";
    }
    if (cm.isTextModeSelected() || cm.isMathModeSelected()) {
      this.altDownBy = "text-mode";
      toolbar?.showHotkeys();
    }
    return undefined;
  }

  onEditorKeyUp(event: KeyboardEvent): void {
    if (event.key === "Alt") this.hideAllHotkeys();
  }

  hideAllHotkeys(): void {
    const { altDownBy } = this;
    this.altDownBy = undefined;
    if (altDownBy === "diagram") this.target.getSelectedDiagramInstance()?.hideHotkey?.();
    else if (altDownBy) this.target.handlers.selectionSettingsHandler?.hideHotkeys();
  }

  // Text

  /** A typed letter needn't reach the text area, which the browser would lay out twice: with the
   * letter and emptied again. All other text comes as input. */
  onBeforeInput(event: InputEvent): void {
    const { cancelable, data, inputType, isComposing } = event;
    const isTyped = inputType === "insertText" && !isComposing && cancelable;
    if (!isTyped || !data || appEnvironment.isIos()) return;
    event.preventDefault();
    if (!this.isDisabled() && !this.isInputSuppressed()) this.typeText(data);
  }

  onEditorInput(event: TextAreaEvent): void {
    const input = event.currentTarget;
    const { isComposing } = event.nativeEvent as InputEvent;
    const text = input.value;
    // An input method goes on with the text that it finds; all other text is taken out at once.
    if (!isComposing && !appEnvironment.isIos()) input.value = "";
    if (this.isDisabled() || this.isInputSuppressed()) {
      if (!isComposing) this.cleanReserveAndInput();
      return;
    }
    if (isComposing) this.typeText(text, true);
    else if (appEnvironment.isIos()) this.handleIosInput(text);
    else if (text) this.typeText(text);
  }

  private typeText(text: string, isComposed = false): void {
    // An on-screen keyboard or an input method writes it without a key that would tell.
    const isSuggestionSign = text === "\\" && !isComposed && !this.isDefaultSuggestionKeyDisabled;
    if (isSuggestionSign && this.openSuggestions(text)) return;
    const isHeld = this.lastStep !== undefined;
    this.runInTurn(false, () => {
      // After a forced end the document has the text already.
      if (isComposed && !this.controller.isInInputComposition()) return;
      // The letters behind the key that opens the suggestion box are the name of a symbol.
      if (isHeld && this.target.handlers.autoCompleteHandler?.takeHeldInput(text)) return;
      this.insertText(text);
    });
  }

  private insertText(text: string): void {
    hideBulbsWhileTyping(this.target.getEditorHtmlElement());
    // As in LaTeX, a blank only ends the name. A letter was part of it.
    if (this.endName(text) && /^[\p{L} ]/u.test(text)) return;
    const cm = this.target.getContainerModel();
    this.target.handleResult(this.controller.handleTextInput(text, cm));
  }

  /** In a formula a misspelt name stands as it was typed. Once it is mended, the next sign makes it the
   * command. */
  private endName(sign: string): boolean {
    if (this.isDefaultSuggestionKeyDisabled || this.controller.isInInputComposition()) return false;
    return this.target.handlers.symbolInsertionHandler?.insertTypedName(sign) ?? false;
  }

  private isInputSuppressed(): boolean {
    return (
      this.temporarySupressInputFromLastCompositionEnd ||
      this.temporarySupressInputUntilCompositionEnd
    );
  }

  // Composition

  onEditorCompositionStart(_event: CompositionEvent): void {
    if (this.isDisabled()) return;
    this.runInTurn(false, () => this.controller.startInputComposition());
  }

  onEditorCompositionEnd(event: CompositionEvent<HTMLTextAreaElement>): void {
    const input = event.currentTarget;
    const { data } = event;
    this.temporarySupressInputUntilCompositionEnd = false;
    this.runInTurn(false, () =>
      this.target.handleResult(this.controller.composeEnd(data, this.target.getContainerModel())),
    );
    input.value = "";
    this.reserveTextInput = "";
    this.hideCompositionIndicator();
    this.temporaryPreventInput();
  }

  temporaryPreventInput(): void {
    if (!appEnvironment.isSafari() && !appEnvironment.isIos()) return;
    this.temporarySupressInputFromLastCompositionEnd = true;
    setTimeout(() => {
      this.temporarySupressInputFromLastCompositionEnd = false;
    }, 20);
  }

  temporaryPreventInputUntilCompositionEnd(): void {
    if (!appEnvironment.isIos()) return;
    this.temporarySupressInputUntilCompositionEnd = true;
    setTimeout(() => {
      this.temporarySupressInputUntilCompositionEnd = false;
    }, 1000);
  }

  /** A line under the composed text, from where it began to the caret. */
  calculateCompositionLineDrawing(caret: DrawnCaret): void {
    const indicator = this.compositionIndicator.current;
    if (!indicator || this.isDisabled() || !this.controller.isInInputComposition()) return;
    const { style } = indicator;
    if (style.display === "none") {
      style.display = "";
      style.top = `${caret.top + caret.cursorHeight}px`;
      style.left = `${caret.left - caret.cursorHeight / 2}px`;
    }
    style.width = `${Math.max(0, caret.left - Number.parseFloat(style.left))}px`;
  }

  hideCompositionIndicator(): void {
    const indicator = this.compositionIndicator.current;
    if (indicator && !this.isDisabled()) indicator.style.display = "none";
  }

  renderCompositionIndicator(): ReactNode {
    if (this.deactivated) return null;
    return <composition-indicator ref={this.compositionIndicator} style={hidden} />;
  }

  // iOS

  private handleIosInput(value: string): void {
    const { action, text, reserve } = inferInputActionFromInput(this.reserveTextInput, value);
    this.reserveTextInput = reserve;
    if (action === "insert") this.typeText(text);
    if (action === "clear") this.cleanReserveAndInput();
    if (action === "backspace") {
      this.runInTurn(false, () => {
        const cm = this.target.getContainerModel();
        this.target.handleResult(this.controller.handleBackspace(cm));
      });
    }
  }

  hasAnyReserveInput = (): boolean => this.reserveTextInput !== "";

  cleanReserveAndInput(): void {
    if (!appEnvironment.isIos()) return;
    this.reserveTextInput = "";
    const input = this.target.getHiddenInput();
    if (input) input.value = "";
  }
}

const hidden = { display: "none" };

function take(event: KeyboardEvent): void {
  event.preventDefault();
  event.stopPropagation();
}
