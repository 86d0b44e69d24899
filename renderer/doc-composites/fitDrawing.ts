import { editAreaDom } from "../editor-view/editAreaDom.ts";

const drawnParts =
  ":scope > :is(.diagram-drawing, .diagram-plotly-layer) > *, position-container > *";

/** A drawing that is wider than the text around it is shown smaller, on paper and in a cell. It gives up
 * the room on both sides first, unless a grid shows where it stands.
 * @param drawnRatio how much wider the text was when it was drawn: what stood in its middle stays there */
export function fitDrawing(diagram: HTMLElement, drawnRatio = 1): void {
  releaseDrawing(diagram);
  const zoom = diagram.currentCSSZoom;
  const box = diagram.getBoundingClientRect();
  const parts = [...diagram.querySelectorAll(drawnParts)]
    .flatMap(findShown)
    .filter(({ left, right }) => right > left);
  const hasGrid = diagram.querySelector(":scope > .grid-layer") !== null;
  const left = hasGrid ? 0 : (Math.min(...parts.map((part) => part.left)) - box.left) / zoom;
  const right = (Math.max(...parts.map((part) => part.right)) - box.left) / zoom;
  const width = Math.min(box.width / zoom, getRoom(diagram));
  const drawnWidth = width * drawnRatio;
  if (left > 0) {
    const share = left / (left + Math.max(0, drawnWidth - right));
    const shift = Math.min(left, Math.max(right - width, (drawnWidth - width) * share));
    diagram.style.left = `${-shift}px`;
  }
  shrink(diagram, right - left, width);
}

type Extent = Pick<DOMRect, "left" | "right">;

/** The browser counts what a plot cuts off, so the parts around one are measured without it. */
function findShown(part: Element): readonly Extent[] {
  if (part instanceof SVGSVGElement) return [findShownInFrame(part)];
  if (!(part instanceof SVGElement) || !part.querySelector("svg")) {
    return [part.getBoundingClientRect()];
  }
  return [...part.children].flatMap(findShown);
}

function findShownInFrame(plot: SVGSVGElement): Extent {
  const { height, width, x, y } = plot.viewBox.baseVal;
  const toScreen = plot.getScreenCTM() ?? undefined;
  const frame = [x, x + width].flatMap((cornerX) =>
    [y, y + height].map((cornerY) => new DOMPoint(cornerX, cornerY).matrixTransform(toScreen).x),
  );
  const { left, right } = plot.getBoundingClientRect();
  return { left: Math.max(left, Math.min(...frame)), right: Math.min(right, Math.max(...frame)) };
}

export function releaseDrawing({ style }: HTMLElement): void {
  style.left = "";
  style.zoom = "";
}

export function shrink(element: HTMLElement, width: number, ownRoom: number): void {
  const room = Math.min(ownRoom || width, getRoom(element));
  if (width > room + 1) element.style.zoom = String(room / width);
}

/** The width of the text around the element. */
export function getRoom(element: HTMLElement): number {
  const text = element.parentElement?.closest<HTMLElement>("blocks, line");
  if (!text) return Number.POSITIVE_INFINITY;
  // The first line of a theorem has no width of its own.
  if (text.clientWidth === 0) return getRoom(text);
  const getPadding = (side: "left" | "right") =>
    editAreaDom.getComputedStyleAsNumber(text, `padding-${side}`) || 0;
  return text.clientWidth - getPadding("left") - getPadding("right");
}
