/*
 * Draws a grid in the z-plane next to its image under one of three complex maps. Two helpers write
 * screen positions as formula text, one for the source and one for the image, and the grid, the
 * marked point and its leader lines all go through them. The choice of map sits inside the image
 * formulas, so one list of grid nodes serves all three maps.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  labelNode,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode } from "../../kit/plotNodes.ts";

/**
 * One unit is 60 wide here whatever the map, so 1 + 0.5i lands at (160, 140). The arguments are
 * pasted in without brackets, so pass a number or a plain name, not a sum.
 */
const sourcePoint = (a: Formula, b: Formula): TemplatePoint => [
  `100 + 60 * ${a}`,
  `170 - 60 * ${b}`,
];

/** Where a + ib goes. */
const imagePoint = (a: Formula, b: Formula): TemplatePoint => [
  `420 + mapScale * (kind == 0 ? ${a}^2 - (${b})^2
    : kind == 1 ? ${a} / (${a}^2 + (${b})^2) : exp(${a}) * cos(${b}))`,
  `170 - mapScale * (kind == 0 ? 2 * ${a} * (${b})
    : kind == 1 ? -(${b}) / (${a}^2 + (${b})^2) : exp(${a}) * sin(${b}))`,
];

/**
 * Source lines are straight and need two ends, while their images bend and are sampled. The
 * samples entry has to follow the spread, or the value from sampleNode could replace it.
 */
const gridNodes = [0, 1, 2, 3, 4].flatMap((line) => {
  // Gives real parts 0.4, 0.7, 1, 1.3, 1.6 and imaginary parts -1, -0.5, 0, 0.5, 1, the limits of
  // the marked point.
  const [a, b] = [(4 + 3 * line) / 10, line / 2 - 1];
  return [
    polylineNode(sourcePoint(a, -1), sourcePoint(a, 1)),
    polylineNode(sourcePoint(0.4, b), sourcePoint(1.6, b)),
    { ...sampleNode("t", -1, 1, imagePoint(a, "t")), samples: 36 },
    { ...sampleNode("t", 0.4, 1.6, imagePoint("t", b)), samples: 36 },
  ];
});

/**
 * The scales bring the three images to a similar size: the farthest grid point is 3.56 * 34, 2.5 *
 * 48 or about 4.95 * 24 from the origin, each near 120. For the point 1 + 0.5i, z² is 0.75 + i,
 * drawn at (445.5, 136). The number in each map label key must match the position of that map in
 * the choice.
 */
export const complexMappings = defineSizedTemplate(
  640,
  415,
  "complex-mappings",
  "Complex-plane mappings",
  "Complex analysis",
  "Paired z and w planes map the same right-half-plane grid under w=z², w=1/z or w=exp(z). Domain 0.4≤Re z≤1.6 and −1≤Im z≤1 avoids the reciprocal pole and the critical point of z²; exp is injective on this strip. Output panels have map-specific display scales. Grid images are sampled curves, not a general conformal-domain solver or a Riemann-surface renderer.",
  [
    choiceParameter("kind", "Map", ["w = z²", "w = 1/z", "w = exp(z)"]),
    numberParameter("real", "Marked point: real part", 0.4, 1.6, 1, 0.1),
    numberParameter("imaginary", "Marked point: imaginary part", -1, 1, 0.5, 0.1),
  ],
  [
    textLabelDefinition("input", "z-plane", "Source plane"),
    textLabelDefinition("output", "w-plane", "Image plane"),
    labelDefinition("point", "P", "Source point"),
    labelDefinition("image", "f(P)", "Mapped point"),
    ...shownFor("kind", [0], labelDefinition("map0", "w = z²", "Map annotation")),
    ...shownFor("kind", [1], labelDefinition("map1", "w = 1/z", "Map annotation")),
    ...shownFor("kind", [2], labelDefinition("map2", "w = exp(z)", "Map annotation")),
  ],
  {
    mapScale: "kind == 0 ? 34 : kind == 1 ? 48 : 24",
  },
  [
    ...gridNodes,
    arrowNode([245, 170], [295, 170]),
    labelNode("input", [160, 50]),
    labelNode("output", [440, 50]),
    dotNode(sourcePoint("real", "imaginary")),
    dotNode(imagePoint("real", "imaginary")),
    auxiliaryPolylineNode(sourcePoint("real", "imaginary"), [65, 285]),
    labelNode("point", [65, 285], [-10, 4.55], "end", true),
    auxiliaryPolylineNode(imagePoint("real", "imaginary"), [525, 285]),
    labelNode("image", [525, 285], [10, 4.55], "start", true),
    ...[0, 1, 2].map((kind) =>
      withCondition(`kind == ${kind}`, labelNode(`map${kind}`, [310, 320], [0, 24])),
    ),
  ],
  "complex analysis analytic conformal map square reciprocal exponential grid",
);
