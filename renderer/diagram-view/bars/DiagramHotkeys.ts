import { createRef } from "react";
import type { ExpandableComponent } from "../../ui/controls/ExpandableComponent.tsx";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";

type Bar = "items" | "settings";

const zero = 48;
/** A row of them. */
const numberedColors = 8;
const isDigit = (keyCode: number): boolean => keyCode >= zero && keyCode <= zero + 9;

/**
 * While Alt is held, digits press the items of the diagram's bar, and then what their palettes show;
 * S and F open the colours of the settings, which digits choose among. The badges are drawn by the
 * style sheets.
 */
export class DiagramHotkeys {
  readonly items = createRef<HTMLElement>();
  readonly settings = createRef<HTMLDivElement>();
  /** It gets the keys until the diagram changes. */
  private active: Bar | undefined;

  show(): void {
    for (const { current } of [this.items, this.settings]) {
      current?.setAttribute("data-hotkeys", "");
    }
  }

  /** Also closes what the keys have opened. */
  hide(): void {
    this.active = undefined;
    hideItems(this.items.current);
    hideSettings(this.settings.current);
  }

  notifyDiagramChanged(): void {
    this.active = undefined;
  }

  handle(keyCode: number): "handled" | undefined {
    if (!this.active && isDigit(keyCode)) {
      this.active = "items";
      hideSettings(this.settings.current);
    } else if (!this.active && "SF".includes(String.fromCharCode(keyCode))) {
      this.active = "settings";
      hideItems(this.items.current);
    }
    if (!this.active) return undefined;
    const press = this.active === "items" ? pressItem : pressSetting;
    return press(this[this.active].current, keyCode) ? "handled" : undefined;
  }
}

function pressItem(bar: HTMLElement | null, keyCode: number): boolean {
  if (!bar?.hasAttribute("data-hotkeys") || !isDigit(keyCode)) return false;
  const palette = bar.querySelector(".shape-palette-item > .shape-palette");
  const place = palette?.querySelector("[data-chosen]") ?? palette ?? bar;
  const key = `[data-hotkey="${keyCode - zero}"]`;
  const item = place.querySelector(`:scope > ${key}`) ?? place.querySelector(key);
  // The first number of a long palette only chooses a row. The palette is marked, too: a style that
  // asks it for its row with ":has" slows every element down that is drawn anywhere on the page.
  if (item?.classList.contains("palette-row")) {
    item.setAttribute("data-chosen", "");
    palette?.setAttribute("data-row-chosen", "");
  } else if (item) pointerEvents.triggerMouseEvent(item, "mousedown");
  return true;
}

function hideItems(bar: HTMLElement | null): void {
  if (!bar?.hasAttribute("data-hotkeys")) return;
  bar.removeAttribute("data-hotkeys");
  const open = bar.querySelector(".shape-palette-item > [aria-expanded='true']");
  if (open) pointerEvents.triggerMouseEvent(open, "mousedown");
}

const findPicker = (place: Element | null | undefined): ExpandableComponent | undefined =>
  (
    place?.querySelector("expandable-component") as {
      componentInstance?: ExpandableComponent;
    } | null
  )?.componentInstance;

function pressSetting(settings: HTMLElement | null, keyCode: number): boolean {
  if (!settings?.hasAttribute("data-hotkeys")) return false;
  const open = settings.querySelector("[data-hotkey]:has(color-select)");
  if (open) {
    const presets = [...open.querySelectorAll<HTMLElement>(".preset-color")].slice(
      0,
      numberedColors,
    );
    presets[keyCode - zero - 1]?.click();
    findPicker(open)?.closeExpand();
    return true;
  }
  const letter = String.fromCharCode(keyCode);
  const picker = findPicker(settings.querySelector(`[data-hotkey="${letter}"]`));
  picker?.openExpand(false);
  return picker !== undefined;
}

function hideSettings(settings: HTMLElement | null): void {
  if (!settings?.hasAttribute("data-hotkeys")) return;
  settings.removeAttribute("data-hotkeys");
  findPicker(settings.querySelector("[data-hotkey]:has(color-select)"))?.closeExpand();
}
