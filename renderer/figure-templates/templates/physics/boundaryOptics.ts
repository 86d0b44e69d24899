/*
 * Draws a light ray meeting a horizontal boundary at one fixed point, either a hatched mirror or
 * the border of two media. The chosen angle becomes radians in a, Snell's law gives the sine s,
 * and tir decides whether a transmitted ray is drawn. The nodes read these names inside expression
 * strings, so renaming a value means changing the strings too.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, onlyInWorkedExample, textNode } from "../../kit/lessonPreset.ts";
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

const incidence: TemplatePoint = [160, 108];

/** Angles are measured from the normal, in radians. */
const above = (angle: string, distance = 92): TemplatePoint => [
  `160 + ${distance} * sin(${angle})`,
  `108 - ${distance} * cos(${angle})`,
];
/**
 * The plus sign puts the end under the boundary, as y grows downwards, and a positive angle still
 * leans right, away from the incident ray at above("-a").
 */
const below = (angle: string, distance = 92): TemplatePoint => [
  `160 + ${distance} * sin(${angle})`,
  `108 + ${distance} * cos(${angle})`,
];

/**
 * With n1 = 1, n2 = 1.5 and 40 degrees, s is 0.429 and r about 25.4 degrees. The min and max in r
 * hold it at 90 degrees once s exceeds 1, where the root would get a negative number. A mirror or
 * total internal reflection shows the reflected ray even when Hidden is chosen.
 */
export const boundaryOptics = defineTemplate(
  "boundary-optics",
  "Reflection and refraction",
  "Physics",
  "A plane mirror or two transparent media. Angles are measured from the normal. Snell’s law determines the transmitted ray, including the critical angle and total internal reflection; reflected intensity is not calculated.",
  [
    choiceParameter("kind", "Boundary", ["Plane mirror", "Two transparent media"], 1),
    numberParameter("angle", "Incidence angle (degrees)", 0, 80, 40, 1),
    ...shownFor(
      "kind",
      [1],
      numberParameter("n1", "Incident refractive index", 1, 2.5, 1),
      numberParameter("n2", "Transmitted refractive index", 1, 2.5, 1.5),
    ),
    choiceParameter("reflection", "Reflected ray", ["Hidden", "Shown"], 1),
    lessonPresetParameter,
  ],
  [
    textLabelDefinition("normal", "Normal", "Normal caption"),
    textLabelDefinition("tir", "Total internal reflection", "TIR caption"),
  ],
  {
    a: "radians(angle)",
    s: "n1 * sin(a) / n2",
    // At exactly 1 the ray still passes, along the boundary.
    tir: "s > 1.000000001",
    r: "atan2(min(1, s), sqrt(max(0, 1 - s^2)))",
  },
  [
    polylineNode([30, 108], [290, 108]),
    auxiliaryPolylineNode([160, 21], [160, 190]),
    labelNode("normal", [160, 15]),
    ...nodesWhen(
      "kind == 0",
      ...Array.from({ length: 22 }, (_, stroke) => {
        // The tops run from 33 to 285, within the mirror line from 30 to 290.
        const x = 33 + 12 * stroke;
        return polylineNode([x, 108], [x - 8, 117]);
      }),
    ),
    arrowNode(above("-a"), incidence),
    withCondition("kind == 0 || reflection || tir", arrowNode(incidence, above("a"))),
    arcNode(incidence, 24, "-90 - angle", -90),
    textNode("angle", above("-a / 2", 47), "°", ["angle < 30 ? -20 : 0", 0]),
    ...nodesWhen(
      "kind && !tir",
      arrowNode(incidence, below("r")),
      arcNode(incidence, 25, "90 - r * 180 / π", 90),
      onlyInWorkedExample(textNode("round(r * 180 / π, 1)", below("r", 70), "°", [34, 20])),
    ),
    ...nodesWhen(
      "kind",
      readoutNode("n₁ = {round(n1, 3)}", [55, 48]),
      readoutNode("n₂ = {round(n2, 3)}", [55, 172]),
      withCondition("tir", labelNode("tir", [160, 213])),
    ),
  ],
  "plane mirror reflection refraction Snell critical angle total internal reflection optics",
);
