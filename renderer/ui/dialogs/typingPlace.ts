import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { keyName } from "../../model/environment/keyName.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { writesSign } from "../dom/writesSign.ts";
import { FocusTrap } from "./FocusTrap.ts";
import { focusHistory } from "./focusHistory.ts";

/** The fields of the editors. Each editor keeps its caret and selection while the focus is away. */
const texts = new WeakSet<Element>();
let isPointerDown = false;
/** The open popup in which something was pressed last. */
let usedPopup: Element | null = null;

/**
 * Where typing goes: to the text that was written in last. Menus, popups, bars and buttons don't
 * give the focus back themselves. Three rules bring it there, without scrolling:
 *
 * 1. A press on a button leaves the focus in the text.
 * 2. When what had the focus is gone, or a press was on nothing that takes keys, the text gets it, or in
 *    a dialog without one the list that had it.
 * 3. A letter that nothing takes goes to the text, and so do Ctrl+Z and Ctrl+A. Escape leads there, and
 *    Enter from a number.
 *    An open popup has its keys for itself, until something in it was pressed: whoever has picked a
 *    colour writes on.
 *
 * In a dialog only its own texts count; closing it gives the focus back (`FocusTrap`).
 */
export const typingPlace = {
  /** Called by an editor with the field that receives its typing. */
  addText(field: Element): void {
    texts.add(field);
  },

  /** For a popup that closes: the focus leaves it and its control. */
  leave(control: HTMLElement | null): void {
    if (!control?.contains(document.activeElement)) return;
    // Tab passes the root of some controls and stops at the button in it.
    const stop =
      control.tabIndex < 0 ? control.querySelector<HTMLElement>("[aria-haspopup]") : control;
    focus(findTextFrom(control) ?? stop ?? control);
  },

  /** For what was typed while the dialog that took it was closing. */
  async write(letters: string): Promise<void> {
    let place: Element | null = null;
    for (const letter of letters) {
      // Once the dialog is gone and what the last key opened is there, and before the next key.
      await scheduler.nextMicro(() => {});
      // A box that has just opened first gets what the editor has held back for it.
      if (place && place !== document.activeElement) await asyncUtils.delay(0);
      if (document.activeElement === document.body) focus(findText());
      place = document.activeElement;
      const key = letter === "\n" ? { key: "Enter", keyCode: 13 } : { key: letter };
      const press = new KeyboardEvent("keydown", { ...key, bubbles: true, cancelable: true });
      if (place?.dispatchEvent(press)) document.execCommand("insertText", false, letter);
    }
  },
};

function findText(
  place: Element = FocusTrap.getTopRoot() ?? document.body,
  left?: Element | null,
): HTMLElement | undefined {
  return focusHistory.findNewest(
    (element) =>
      texts.has(element) &&
      element.checkVisibility() &&
      place.contains(element) &&
      !left?.contains(element),
  );
}

/** A dialog has fields and buttons of its own to walk through: there only the way back counts. */
function findTextFrom(element: Element): HTMLElement | undefined {
  const text = findText();
  return FocusTrap.getTopRoot() && focusHistory.findBefore(element) !== text ? undefined : text;
}

function focus(element: HTMLElement | undefined): void {
  element?.focus({ preventScroll: true });
}

function keepOnPress(event: MouseEvent): void {
  const isButton = (event.target as Element).closest("button, [role=button]") !== null;
  if (isButton && document.activeElement && texts.has(document.activeElement)) {
    event.preventDefault();
  }
}

function returnWhenNowhere(): void {
  // What closed or was clicked may still move the focus itself.
  scheduler.next(() => {
    // A press may be about to select the text of a message, which the focus would undo.
    const isSelecting = isPointerDown || !getSelection()?.isCollapsed;
    // On a touch screen the focus opens the keyboard.
    if (isSelecting || appEnvironment.isMobileOrTablet()) return;
    const { activeElement } = document;
    if (activeElement === document.body) focus(findText() ?? FocusTrap.getTopRoot());
    else if (activeElement?.matches(frames)) {
      focus(findText(activeElement) ?? findText() ?? findList(activeElement));
    }
  });
}

/** A list that was just walked through goes on to hear its keys. */
function findList(frame: Element): HTMLElement | undefined {
  const last = focusHistory.findNewest((element) => element !== frame && frame.contains(element));
  return last?.matches("[role=listbox]") ? last : undefined;
}

/** They get the focus of a press on anything in them that has none, but take no keys. */
const frames = "math-type, [role=dialog]";

function bringLetter(event: KeyboardEvent): void {
  const { activeElement } = document;
  if (!activeElement || !(isForText(event, activeElement) || isCommand(event, activeElement)))
    return;
  const text = findTextFrom(activeElement);
  if (!text) return;
  focus(text);
  // The editor sees the key like any other. What it leaves to the browser is typed where the focus
  // is by then.
  if (!text.dispatchEvent(new KeyboardEvent("keydown", event))) event.preventDefault();
  event.stopImmediatePropagation();
}

function isForText(event: KeyboardEvent, activeElement: Element): boolean {
  if (activeElement.matches(typingFields) || !writesSign(event)) return false;
  if (event.key === " " && activeElement.matches("button, a, [role]")) return false;
  const popup = activeElement.closest(openPopups);
  return !popup || popup === usedPopup;
}

/** A button takes nothing back and has nothing to select, nor has a number that nobody is typing. */
function isCommand(event: KeyboardEvent, activeElement: Element): boolean {
  if (!(event.ctrlKey || event.metaKey) || FocusTrap.getTopRoot()) return false;
  if (activeElement.matches("input[role=spinbutton]:read-only"))
    return /^[yz]$/.test(keyName(event));
  return activeElement.matches("button") && /^[ayz]$/.test(keyName(event));
}

/** From a dialog neither leads away: Escape closes it, and Enter stays in the field. */
function returnOnKey(event: KeyboardEvent): void {
  const target = event.target as Element;
  const isEscape = event.key === "Escape" && !event.defaultPrevented;
  const isNumberDone =
    event.key === "Enter" && target.matches("[role=spinbutton]") && !target.closest(openPopups);
  if ((!isEscape && !isNumberDone) || FocusTrap.getTopRoot()) return;
  // A panel beside the document has texts of its own, which are left with it.
  focus(findText(undefined, target.closest("[role=dialog]")));
}

/** From a dialog without a text the browser would mark the whole window. */
function refuseSelectAll(event: KeyboardEvent): void {
  const isSelectAll = (event.ctrlKey || event.metaKey) && keyName(event) === "a";
  if (isSelectAll && FocusTrap.getTopRoot() && !document.activeElement?.matches(typingFields)) {
    event.preventDefault();
  }
}

/** Lists, menus and panels that are open, with the control that opened them. */
const openPopups =
  "[aria-haspopup][aria-expanded=true], expandable-component.expanded, [role=menu]";
/** In a tree the letters of a name lead to it. */
const typingFields =
  "input:not([type=checkbox], [type=radio], [type=range], [type=button]), textarea, select, iframe, [contenteditable=true], [role=tree]";

function listen<K extends keyof WindowEventMap>(
  type: K,
  listener: (event: WindowEventMap[K]) => void,
  capture = true,
): void {
  // Node has no page to listen to.
  globalThis.addEventListener?.(type, listener as EventListener, capture);
}

listen("mousedown", ({ target }) => {
  isPointerDown = true;
  usedPopup = (target as Element).closest(openPopups);
});
for (const type of ["mouseup", "dragend"] as const) {
  listen(type, () => {
    isPointerDown = false;
    returnWhenNowhere();
  });
}
listen("focusout", ({ relatedTarget }) => relatedTarget || returnWhenNowhere());
listen("keydown", bringLetter);
// Behind the handlers of the page: a control may have a use of its own for these.
listen("mousedown", keepOnPress, false);
listen("keydown", returnOnKey, false);
listen("keydown", refuseSelectAll, false);
