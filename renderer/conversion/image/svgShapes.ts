// Copies a drawing of the page. Its colours and strokes come from style sheets and from the text
// around it, so each shape takes what was computed for it along.

import type { ZoomRect } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { colorUtils } from "../../model/colorUtils.ts";
import { type SvgElement, svgElement } from "./svgElement.ts";

/** In place of the drawing's own size; a viewport without a size would show nothing. */
const leastSize = 1;

export function copyDrawing(svg: SVGSVGElement, base: ZoomRect): SvgElement {
  const rect = zoomRectGeometry.getBCRectToRect(svg, base);
  const { rWidth, rHeight } = zoomRectGeometry.getRectWidthHeight(rect);
  return svgElement(
    "svg",
    {
      x: rect.left,
      y: rect.top,
      width: rWidth || leastSize,
      height: rHeight || leastSize,
      viewBox: svg.getAttribute("viewBox") ?? undefined,
      preserveAspectRatio: svg.getAttribute("preserveAspectRatio") ?? undefined,
      overflow: getComputedStyle(svg).overflowX === "visible" ? "visible" : "hidden",
    },
    copyChildren(svg),
  );
}

function copyChildren(element: Element): (SvgElement | string)[] {
  return Array.from(element.childNodes).flatMap((child): (SvgElement | string)[] => {
    if (child instanceof Text) return child.data.trim() ? [child.data] : [];
    if (!(child instanceof SVGElement) || getComputedStyle(child).display === "none") return [];
    return [svgElement(child.localName, copyAttributes(child), copyChildren(child))];
  });
}

function copyAttributes(element: SVGElement): SvgElement["attributes"] {
  const attributes: Record<string, string | number | undefined> = {};
  for (const { name, value } of element.attributes) {
    if (!foreignAttributes.test(name) && !(name in initialStyle)) attributes[name] = value;
  }
  const style = getComputedStyle(element);
  // What a group sets has already reached its shapes
  const properties = element.localName === "g" ? ["opacity"] : Object.keys(initialStyle);
  for (const property of properties) {
    const value = style.getPropertyValue(property);
    if (value === initialStyle[property]) continue;
    if (property === "fill" || property === "stroke") {
      Object.assign(attributes, paintAttributes(property, value, style));
    } else if (!property.startsWith("stroke") || style.stroke !== "none") {
      attributes[property] ??= value;
    }
  }
  return attributes;
}

const foreignAttributes = /^(class|style|role|on.*|aria-.*|data-.*)$/;

const initialStyle: Readonly<Record<string, string>> = {
  fill: "rgb(0, 0, 0)",
  "fill-opacity": "1",
  "fill-rule": "nonzero",
  stroke: "none",
  "stroke-opacity": "1",
  "stroke-width": "1px",
  "stroke-linecap": "butt",
  "stroke-linejoin": "miter",
  "stroke-miterlimit": "4",
  "stroke-dasharray": "none",
  opacity: "1",
  visibility: "visible",
};

/** Colours with an opacity of their own are unknown to many programs that open the file. */
export function paintAttributes(
  property: "fill" | "stroke",
  value: string,
  style?: CSSStyleDeclaration,
): Record<string, string | number | undefined> {
  if (value.startsWith("url(")) return { [property]: value };
  const { color, opacity } = colorUtils.getHtmlColorWithOpacity(value);
  const own = Number.parseFloat(style?.getPropertyValue(`${property}-opacity`) ?? "");
  const total = opacity * (Number.isNaN(own) ? 1 : own);
  return { [property]: color, [`${property}-opacity`]: total === 1 ? undefined : total };
}
