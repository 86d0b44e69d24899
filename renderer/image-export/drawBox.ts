// The background and the borders that a style sheet gives an element: rules of fractions, frames of
// boxes, lines of tables.
import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { type SvgElement, svgElement } from "./svgElement.ts";
import { paintAttributes } from "./svgShapes.ts";

interface Border {
  readonly width: number;
  readonly color: string;
  readonly style: string;
}

/** On the page, borders stand on whole pixels. */
const sharp = { "shape-rendering": "crispEdges" };
const sides = ["top", "right", "bottom", "left"] as const;

export function drawBox(element: HTMLElement, style: CSSStyleDeclaration, base: ZoomRect) {
  const background = readBackground(element, style);
  const borders = sides.map((side) => readBorder(style, side, base.zc.zoomRatio));
  if (!background && !borders.some(Boolean)) return [];
  const isWrapped = style.display === "inline";
  const rects = isWrapped
    ? zoomRectGeometry.getBCRectsToRect(element, base)
    : [zoomRectGeometry.getBCRectToRect(element, base)];
  return rects.flatMap((rect) => [
    ...(background ? [drawBackground(rect, background, style)] : []),
    ...drawBorders(rect, borders, style),
  ]);
}

/** What shows that a block is selected doesn't belong to the document; its own colour does. */
function readBackground(element: HTMLElement, style: CSSStyleDeclaration): string | undefined {
  const isSelected = element.matches(".selected, .line-selected");
  const color = isSelected ? element.style.backgroundColor : style.backgroundColor;
  return color && !isTransparent(color) ? color : undefined;
}

function readBorder(
  style: CSSStyleDeclaration,
  side: (typeof sides)[number],
  zoom: number,
): Border | undefined {
  const read = (part: string) => style.getPropertyValue(`border-${side}-${part}`);
  const border = {
    width: undoRounding(Number.parseFloat(read("width")), zoom * devicePixelRatio),
    color: read("color"),
    style: read("style"),
  };
  const isDrawn =
    border.width > 0 && !/none|hidden/.test(border.style) && !isTransparent(border.color);
  return isDrawn ? border : undefined;
}

/** Borders are cut to whole pixels of the screen, at least one. A picture has them as they are in an
 * unzoomed document: where a whole width can have been meant, it was. */
function undoRounding(width: number, scale: number): number {
  const pixels = Math.round(width * scale);
  if (scale < 1 && pixels === 1) return 1;
  const whole = Math.ceil(width - 0.01);
  return whole * scale < pixels + 1 ? whole : width;
}

function isTransparent(color: string): boolean {
  return color === "transparent" || /^rgba\(.*, 0\)$/.test(color);
}

function drawBackground(rect: ZoomRect, color: string, style: CSSStyleDeclaration): SvgElement {
  return drawRect(rect, 0, style, paintAttributes("fill", color));
}

function drawBorders(
  rect: ZoomRect,
  borders: readonly (Border | undefined)[],
  style: CSSStyleDeclaration,
): SvgElement[] {
  const [first] = borders;
  const isFrame =
    first &&
    borders.every(
      (border) =>
        border?.width === first.width &&
        border.color === first.color &&
        border.style === first.style,
    );
  if (isFrame) {
    const isSharp = style.borderTopLeftRadius === "0px";
    const attributes = { ...strokeAttributes(first), fill: "none", ...(isSharp && sharp) };
    return [drawRect(rect, first.width / 2, style, attributes)];
  }
  return borders.flatMap((border, index) => {
    if (!border) return [];
    const inset = border.width / 2;
    const { bottom, left, right, top } = rect;
    const lines = {
      top: { x1: left, y1: top + inset, x2: right, y2: top + inset },
      right: { x1: right - inset, y1: top, x2: right - inset, y2: bottom },
      bottom: { x1: left, y1: bottom - inset, x2: right, y2: bottom - inset },
      left: { x1: left + inset, y1: top, x2: left + inset, y2: bottom },
    };
    const side = sides[index] ?? "top";
    return [svgElement("line", { ...lines[side], ...strokeAttributes(border), ...sharp })];
  });
}

function strokeAttributes({ color, style, width }: Border) {
  const dashes: Readonly<Record<string, string>> = {
    dotted: `${width}`,
    dashed: `${3 * width} ${2 * width}`,
  };
  return {
    ...paintAttributes("stroke", color),
    "stroke-width": width,
    "stroke-dasharray": dashes[style],
  };
}

function drawRect(
  rect: ZoomRect,
  inset: number,
  style: CSSStyleDeclaration,
  attributes: SvgElement["attributes"],
): SvgElement {
  const { rWidth, rHeight } = zoomRectGeometry.getRectWidthHeight(rect);
  const [width, height] = [rWidth - 2 * inset, rHeight - 2 * inset];
  const radius = (size: number) => {
    const value = style.borderTopLeftRadius;
    const length = Number.parseFloat(value) * (value.endsWith("%") ? size / 100 : 1);
    return length ? Math.min(Math.max(length - inset, 0), size / 2) : undefined;
  };
  return svgElement("rect", {
    x: rect.left + inset,
    y: rect.top + inset,
    width,
    height,
    rx: radius(width),
    ry: radius(height),
    ...attributes,
  });
}
