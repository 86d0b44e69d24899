const namespace = "http://www.w3.org/2000/svg";

/**
 * Draws one stroke into the element, in place of what was there. Printing draws the same strokes
 * anew in its copy of the page, so no view is needed for it.
 */
export function drawSvgPath(
  host: Element,
  size: Readonly<Record<"width" | "height", string>>,
  stroke: Readonly<Record<string, string>>,
): void {
  const svg = document.createElementNS(namespace, "svg");
  const path = document.createElementNS(namespace, "path");
  for (const [name, value] of Object.entries({
    fill: "none",
    // A line between two rows of pixels would be drawn over both.
    "shape-rendering": "crispEdges",
    ...stroke,
  })) {
    path.setAttribute(name, value);
  }
  for (const [name, value] of Object.entries(size)) svg.setAttribute(name, value);
  svg.style.overflow = "visible";
  svg.append(path);
  host.replaceChildren(svg);
}
