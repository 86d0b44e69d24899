/** Kinds of plots and charts as paths in a picture of 23 × 20 pixels. */
export const chartIcons: { readonly [kind: string]: string } = {
  function: "M11.5 2V18M2 11H21M3 7C5 1 8 1 11.5 9S18 18 20 12",
  xymatrix:
    "M2 2H7V6H2ZM16 2H21V6H16ZM2 14H7V18H2ZM16 14H21V18H16ZM7.5 4H15M13 2.5L15 4L13 5.5M4.5 6.5V13M3 11L4.5 13L6 11",
  scatter: `${dots([7, 13], [10, 8], [13, 11], [16, 5], [18, 9])}${axes()}`,
  line: `M6 13L10 8L13 11L19 4${axes()}`,
  area: `M6 16V12L10 8L13 10L19 5V16M9 16V10M12 16V10M15 16V9${axes()}`,
  bar: `M6 16V10H9V16M10.5 16V5H13.5V16M15 16V8H18V16${axes()}`,
  contour:
    "M3 10C3 3 20 1 20 9S6 19 3 10M6 10C7 5 17 4 17 9S8 16 6 10M10 10C10 7 14 7 14 9S11 12 10 10",
  heatmap: "M4 3H19V17H4ZM4 7.7H19M4 12.3H19M9 3V17M14 3V17M9 3L14 7.7M4 12.3L9 17M14 7.7L19 12.3",
  pie: "M11.5 3A7 7 0 1 0 18.5 10H11.5ZM13.5 2A6.5 6.5 0 0 1 19.5 8H13.5Z",
  "3d-func": `M6 11C9 4 11 5 13 9S17 12 19 6${corner()}`,
  surface:
    "M2 12C6 4 9 6 12 9S17 10 21 6M5 16C9 9 12 10 15 13M2 12L5 16M8 7.5L11 11.5M13 9.5L16 13.5L21 6",
  scatter3d: `${dots([8, 7], [12, 5], [13, 10], [17, 8], [10, 11])}${corner()}`,
  mesh3d: "M3 13L10 3L20 8L15 17ZM10 3L12 11L3 13M12 11L20 8M12 11L15 17",
};

/**
 * Builds one closed circle of radius 1 for each point. It starts at the circle's left edge, so [7,
 * 13] gives M6 13, an arc 2 to the right and an arc 2 back.
 */
function dots(...points: readonly (readonly [number, number])[]): string {
  // Two half arcs are needed, as SVG draws nothing for an arc that ends where it starts.
  return points.map(([x, y]) => `M${x - 1} ${y}a1 1 0 1 0 2 0a1 1 0 1 0 -2 0`).join("");
}

/**
 * Starts with an absolute move, so it can be appended to a path that ended elsewhere.
 */
function axes(): string {
  return "M3.5 2.5V16.5H20";
}

/**
 * Three edges of a space meeting at (5, 13.5): one up, one to the lower left, one to the right.
 */
function corner(): string {
  return "M5 2V13.5L2 17.5M5 13.5L20 15";
}
