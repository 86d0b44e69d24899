// Copies a drawing of the page. Its colours and strokes come from style sheets and from the text
// around it, so each shape takes what was computed for it along.

import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { type SvgElement, svgElement } from "./svgElement.ts";
import { inlineImage } from "./svgImages.ts";

/** In place of the drawing's own size; a viewport without a size would show nothing. */
const leastSize = 1;

export async function copyDrawing(svg: SVGSVGElement, base: ZoomRect): Promise<SvgElement> {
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
      opacity: svg.getAttribute("opacity") ?? undefined,
      overflow: getComputedStyle(svg).overflowX === "visible" ? "visible" : "hidden",
    },
    await copyChildren(svg),
  );
}

async function copyChildren(element: Element): Promise<(SvgElement | string)[]> {
  const children = Array.from(element.childNodes, async (child) => {
    if (child instanceof Text) return child.data.trim() ? [child.data] : [];
    // A transparent twin makes a thin line easier to press
    if (!(child instanceof SVGElement) || child.matches(".no-print, .transparent")) return [];
    if (getComputedStyle(child).display === "none" && !child.closest("defs")) return [];
    const attributes = copyAttributes(child);
    if (child instanceof SVGImageElement) {
      const { height, href, width } = child;
      attributes["xlink:href"] = await inlineImage(
        href.baseVal,
        width.baseVal.value,
        height.baseVal.value,
      );
    }
    return [svgElement(child.localName, attributes, await copyChildren(child))];
  });
  return (await Promise.all(children)).flat();
}

function copyAttributes(element: SVGElement): Record<string, string | number | undefined> {
  const attributes: Record<string, string | number | undefined> = {};
  for (const { name, value } of element.attributes) {
    if (!foreignAttributes.test(name) && !(name in initialStyle)) attributes[name] = value;
  }
  if (!(element instanceof SVGGraphicsElement)) return attributes;
  const style = getComputedStyle(element);
  // What a group sets has already reached its shapes
  const properties = element.localName === "g" ? groupStyle : Object.keys(initialStyle);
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

const foreignAttributes = /^(class|style|role|href|xlink:href|on.*|aria-.*|data-.*)$/;
const groupStyle = ["opacity", "filter"];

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
  filter: "none",
  visibility: "visible",
};

/** Colours with an opacity of their own are unknown to many programs that open the file. */
export function paintAttributes(
  property: "fill" | "stroke",
  value: string,
  style?: CSSStyleDeclaration,
): Record<string, string | number | undefined> {
  if (value.startsWith("url(")) return { [property]: value.replaceAll('"', "") };
  const { color, opacity } = colorUtils.getHtmlColorWithOpacity(value);
  const own = Number.parseFloat(style?.getPropertyValue(`${property}-opacity`) ?? "");
  const total = opacity * (Number.isNaN(own) ? 1 : own);
  return { [property]: color, [`${property}-opacity`]: total === 1 ? undefined : total };
}
