/*
 * Draws planar source, sink and circulation fields as two rings of arrows, and the flux through a
 * tilted sheet as a fourth construction. Arrow tails are computed once when the module loads,
 * while their tips stay formulas, so the same arrows serve three fields. The named formulas
 * outward and around decide which of these appears, and the readouts take divergence, curl or flux
 * from the same parameters.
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
import {
  arrowNode,
  auxiliaryPolylineNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";

// Rings of arrows around the origin, each with the field at its tail.
const fieldArrows = [
  { radius: 38, count: 6, turn: 0 },
  { radius: 76, count: 12, turn: 15 },
].flatMap(({ count, radius, turn }) =>
  Array.from({ length: count }, (_, index) => {
    // In radians, counterclockwise from the right. The outer ring is turned by 15°, so its arrows
    // do not line up with the inner ones at multiples of 60°.
    const angle = ((turn + (360 * index) / count) * Math.PI) / 180;
    // Measured from the origin with y upward, as in the field expressions; the drawing has y
    // downward, hence 175 - y below.
    const [x, y] = [radius * Math.cos(angle), radius * Math.sin(angle)];
    // The tip adds outward * (x, y) and around * (-y, x) to the tail. At (38, 0) with strength 1,
    // the source arrow runs from (268, 175) to (278.64, 175), and the circulation arrow ends at
    // (268, 164.36). The numbers go into the text unrounded, so negative signs and tiny exponents
    // reach the formula.
    return arrowNode(
      [230 + x, 175 - y],
      [
        `${230 + x} + ${x} * outward - ${y} * around`,
        `${175 - y} - ${y} * outward - ${x} * around`,
      ],
    );
  }),
);

/**
 * The angle is measured from the upward normal, clockwise: 0° points to (200, 105), 90° to (285,
 * 190). The length stays 85 whatever the strength.
 */
const fieldTip: TemplatePoint = [
  "200 + 85 * sin(radians(angle))",
  "190 - 85 * cos(radians(angle))",
];

/**
 * In the plane, k(x, y) has divergence 2k and k(-y, x) has curl 2k, which is why both readouts
 * double the strength. With strength 1, area 2 and 35° the flux is 1.638; beyond 90° it turns
 * negative. The label keys formula0 to formula2 end in the number of their kind.
 */
export const vectorCalculus = defineSizedTemplate(
  460,
  385,
  "vector-calculus",
  "Divergence, curl and surface flux",
  "Vector calculus",
  "Planar fields F=k(x,y), F=-k(x,y), and F=k(-y,x) show source, sink and circulation with their exact divergence and out-of-plane curl. Arrows share one relative scale. Surface mode is an oriented sheet of area A in a uniform field of magnitude k, with flux k A cos(theta). These are analytic constructions, not an arbitrary field/surface-integral solver.",
  [
    choiceParameter("kind", "Construction", [
      "Source and divergence",
      "Sink and divergence",
      "Circulation and curl",
      "Oriented surface flux",
    ]),
    numberParameter("strength", "Field strength k", 0.5, 2, 1, 0.1),
    ...shownFor(
      "kind",
      [3],
      numberParameter("area", "Surface area A", 1, 5, 2, 0.5),
      numberParameter("angle", "Field / normal angle (degrees)", 0, 180, 35, 5),
    ),
  ],
  [
    ...shownFor("kind", [0], labelDefinition("formula0", "F=k(x,y)", "Field expression")),
    ...shownFor("kind", [1], labelDefinition("formula1", "F=-k(x,y)", "Field expression")),
    ...shownFor("kind", [2], labelDefinition("formula2", "F=k(-y,x)", "Field expression")),
    ...shownFor(
      "kind",
      [0, 1, 2],
      labelDefinition("div", "div F", "Divergence"),
      labelDefinition("curl", "curl F", "Out-of-plane curl"),
    ),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("normal", "n", "Unit normal"),
      labelDefinition("field", "F", "Uniform field"),
      textLabelDefinition("flux", "Flux", "Surface flux"),
    ),
  ],
  {
    // Of an arrow's length to its distance from the origin
    outward: "0.28 * strength * (kind == 0 ? 1 : kind == 1 ? -1 : 0)",
    around: "kind == 2 ? 0.28 * strength : 0",
    divergence: "kind == 0 ? 2 * strength : kind == 1 ? -2 * strength : 0",
    curl: "kind == 2 ? 2 * strength : 0",
  },
  [
    ...[0, 1, 2].map((kind) =>
      withCondition(`kind == ${kind}`, labelNode(`formula${kind}`, [230, 40], [0, -12])),
    ),
    ...nodesWhen(
      "kind < 3",
      ...fieldArrows,
      dotNode([230, 175]),
      readoutNode("[div] = {divergence};  [curl] = {curl}", [230, 285], [0, 32]),
    ),
    ...nodesWhen(
      "kind == 3",
      filledStyle(polylineNode([140, 190], [280, 160], [360, 220], [220, 250], [140, 190]), 0.08),
      arrowNode([315, 225], [315, 90]),
      labelNode("normal", [315, 90], [0, -16]),
      arrowNode([200, 190], fieldTip),
      auxiliaryPolylineNode(fieldTip, [70, 75]),
      labelNode("field", [70, 75], [-12, 4.55], "end", true),
      readoutNode(
        "[flux] = {round(strength * area * cos(radians(angle)), 3)}",
        [230, 285],
        [0, 32],
      ),
    ),
  ],
  "vector calculus divergence curl circulation flux surface normal Gauss Stokes",
);
