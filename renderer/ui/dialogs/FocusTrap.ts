import { scheduler } from "../../model/environment/scheduler.ts";
import { focusHistory } from "./focusHistory.ts";

const controlSelector =
  "button, input, textarea, select, a[href], [tabindex], [contenteditable='true']";

/**
 * Keeps the keyboard inside one element, as a rule a dialog's box. Several traps may be mounted;
 * only the topmost acts, and removing it gives the focus back.
 */
export class FocusTrap {
  static readonly stack: FocusTrap[] = [];

  private root: HTMLElement | undefined;
  private previousFocus: HTMLElement | null = null;
  /** Where Tab has just led. */
  private walkedTo: Element | null | undefined;
  private presses = 0;

  /** Without a previous focus it is what had the focus before anything in the root. */
  mount(
    root: HTMLElement,
    previousFocus: Element | null = findOpener(root) ?? null,
    initialFocus?: "cancel",
  ) {
    this.root = root;
    this.previousFocus = previousFocus as HTMLElement | null;
    // React mounts children first: a trap inside this root is there already and stays above.
    const inner = FocusTrap.stack.findIndex((trap) => trap.root && root.contains(trap.root));
    FocusTrap.stack.splice(inner < 0 ? FocusTrap.stack.length : inner, 0, this);
    document.addEventListener("keydown", this.handleKeyDown, true);
    document.addEventListener("focusin", this.handleFocusIn, true);

    if (!this.isTop() || root.contains(document.activeElement)) return;
    const cancel = initialFocus === "cancel" && root.querySelector<HTMLElement>("button.cancel");
    focus(cancel && isUsable(cancel) ? cancel : root);
  }

  unmount() {
    const wasTop = this.isTop();
    const index = FocusTrap.stack.indexOf(this);
    if (index >= 0) FocusTrap.stack.splice(index, 1);
    document.removeEventListener("keydown", this.handleKeyDown, true);
    document.removeEventListener("focusin", this.handleFocusIn, true);
    if (wasTop) focus(this.previousFocus?.isConnected ? this.previousFocus : topTrap()?.root);
    this.root = undefined;
    this.previousFocus = null;
  }

  /** What the keyboard is kept in. */
  static getTopRoot = (): HTMLElement | undefined => topTrap()?.root;

  isTop(): boolean {
    return topTrap() === this;
  }

  /** The usable controls inside the root, in the order of the Tab key. */
  controls(): HTMLElement[] {
    const usable = [...(this.root?.querySelectorAll<HTMLElement>(controlSelector) ?? [])].filter(
      isUsable,
    );
    const order = (element: HTMLElement) => element.tabIndex || Number.POSITIVE_INFINITY;
    return usable.toSorted((a, b) => (order(a) === order(b) ? 0 : order(a) - order(b)));
  }

  private handleKeyDown = (event: KeyboardEvent) => {
    if (!this.isTop() || event.key === "Shift" || event.key === "Control") return;
    const focused = document.activeElement as HTMLElement;
    const isWalking = focused === this.walkedTo;
    this.walkedTo = undefined;
    const press = ++this.presses;
    if (event.key !== "Tab" || event.defaultPrevented) return;
    // The browser moves the focus after this.
    scheduler.next(() => {
      const { activeElement } = document;
      const isLed = !event.defaultPrevented && activeElement !== focused;
      if (press === this.presses && isLed) this.walkedTo = activeElement;
    });
    const controls = event.shiftKey ? this.controls().toReversed() : this.controls();
    const index = controls.indexOf(focused);
    const isInside = controls.length > 0 && focused !== this.root && this.root?.contains(focused);
    // Editors type Tab. They are left by Ctrl+Tab, and by Tab when that has only led through them.
    const isEditor = focused.localName === "textarea";
    const isLeaving = isEditor ? isWalking : index === controls.length - 1;
    if (isInside && !isLeaving && !event.ctrlKey) return;
    event.preventDefault();
    event.stopPropagation();
    // Scrolled into sight, as where the browser leads.
    controls[(index + 1) % controls.length]?.focus();
  };

  private handleFocusIn = (event: FocusEvent) => {
    const { root } = this;
    const target = event.target as Element;
    if (!root || !this.isTop() || root.contains(target)) return;
    // A dialog that is about to open above: its field takes the focus before its trap is mounted.
    const dialog = target.closest("[aria-modal=true]");
    if (dialog && !FocusTrap.stack.some((trap) => trap.root === dialog)) return;
    // An editor below that asks for the focus, as that of a new document does, gets it afterwards.
    if (target.localName === "textarea") this.previousFocus = target as HTMLElement;
    // Back into the field that is being typed in.
    focus(
      focusHistory.findNewest((element) => root.contains(element) && isUsable(element)) ?? root,
    );
  };
}

/** The buttons of a block lie over its text, and lead back into that. */
function findOpener(root: HTMLElement): Element | undefined {
  const opener = focusHistory.findBefore(root);
  const editor = opener?.closest("math-edit-container")?.closest("math-type");
  return editor?.querySelector("textarea") ?? opener;
}

const topTrap = () => FocusTrap.stack.at(-1);

function isUsable(element: HTMLElement): boolean {
  return (
    !element.hasAttribute("disabled") &&
    element.getAttribute("aria-disabled") !== "true" &&
    element.getAttribute("type") !== "hidden" &&
    element.tabIndex >= 0 &&
    !isHidden(element)
  );
}

function isHidden(element: HTMLElement): boolean {
  // Covers display and visibility of the element and everything around it.
  if (!element.checkVisibility({ visibilityProperty: true })) return true;
  return element.closest("[hidden], [aria-hidden='true'], [inert]") !== null;
}

function focus(element: HTMLElement | null | undefined) {
  element?.focus({ preventScroll: true });
}
