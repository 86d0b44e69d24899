// Small rendered trees for tests, with the real element names and the real style sheet.
import "./editor.css";
import type { BlockView } from "./editAreaDom.ts";
import { DocZoomContainer } from "./editor/DocZoomContainer.ts";
import type { ViewElement, ZoomPos } from "./types.ts";

/** Draws an editor. A composite written with `data-command` answers as its view would. */
export function renderFixture(areas: string, { zoom = 1, style = "" } = {}) {
  // Replaces the whole body, so elements from an earlier call are no longer on the page. The
  // padding keeps the editor off the page's corner, and `style` comes last so that it can override
  // the width, font and line height.
  document.body.innerHTML = `<div style="zoom: ${zoom}; padding: 20px 30px"><math-type
    style="width: 200px; font: 16px Courier New; line-height: 1.4; ${style}">${areas}</math-type></div>`;
  const root = document.querySelector("math-type") as HTMLElement;
  // The views share one id and have no elements, so only `text` tells them apart.
  for (const element of root.querySelectorAll<ViewElement<BlockView>>("[data-command]")) {
    const text = element.dataset.command as string;
    element.componentInstance = {
      getModel: () => ({ id: "n1", type: "composite", text, elements: {} }),
    };
  }
  const zc = new DocZoomContainer();
  zc.zoomRatio = zoom;
  zc.mtElement = root;
  // Unzoomed pixels from the editor's corner: at zoom 2, a left of 10 lies 20 screen pixels from
  // it.
  const at = (left: number, top: number): ZoomPos => ({ left, top, zc });
  return { root, zc, at, find: (selector: string) => root.querySelector(selector) as HTMLElement };
}

export function textLine(blocks: string, { dir = "ltr", className = "" } = {}): string {
  const classes = `root text-mode ${dir === "rtl" ? "has-rtl" : ""} ${className}`;
  // The break stands inside the tag, before its `>`, so that no whitespace text node comes between
  // the elements.
  return `<line class="${classes}"><prefix></prefix><blocks dir="${dir}"
    ><baselineblock class="inline"></baselineblock>${blocks}</blocks></line>`;
}

export function mathLine(blocks: string): string {
  // Without a `blocks` element, the blocks are direct children of the line.
  return `<line dir="ltr"><baselineblock></baselineblock>${blocks}</line>`;
}

export const emptyText = '<emptyblock aria-label="empty line"> </emptyblock>';

/**
 * The template turns `\\frac` into `\frac`, which `renderFixture` then hands out as the model's
 * text.
 */
export const fraction = `<compositeblock data-command="\\frac" class="fraction" style="vertical-align: middle"
  ><editarea-line style="display: block"><baselineblock></baselineblock><block>n+1</block></editarea-line
  ><editarea-line style="display: block"><baselineblock></baselineblock><block>2</block></editarea-line
  ></compositeblock>`;
