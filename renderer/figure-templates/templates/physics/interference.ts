/*
 * Draws light passing a double slit, a single slit or a grating on the left, and the relative
 * intensity on the right. The curve is sampled over q from -3 to 3 in six joined pieces, each
 * working out its phases and intensity from the slit parameters. The openings are drawn from
 * firstSlit and reach, separately from the curve. Both sides follow the same parameters, but the
 * openings are schematic: the double slit is drawn with 40 units per unit of spacing, the grating
 * with 12.
 */
import type { NamedValues } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { mathRowNode, textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";

/** The light at the angle whose sine is q wavelengths; at each maximum sin(x) / x becomes 1. */
const intensityValues: NamedValues = {
  edgePhase: "π * aperture * q",
  slitPhase: "π * spacing * q",
  spread: "slits * sin(slitPhase)",
  intensity:
    "kind == 0 ? cos(slitPhase)^2 : kind == 1 ? (abs(edgePhase) < 0.000001 ? 1 : (sin(edgePhase) / edgePhase)^2) : abs(spread) < 0.000001 ? 1 : (sin(slits * slitPhase) / spread)^2",
};

/** In pieces, since one curve has at most 100 points; with these it meets every main maximum. */
const intensityCurve = [-3, -2, -1, 0, 1, 2].map((from) => ({
  ...sampleNode("q", from, from + 1, ["365 + 25 * q", "170 - 130 * intensity"]),
  samples: 97,
  values: intensityValues,
}));

/** What lies between the openings of the grating; the last piece reaches the bottom. */
const gratingNodes = [0, 1, 2, 3, 4, 5, 6].map((piece) => {
  // Piece 0 starts at the top of the barrier; a later one starts 1.5 below the centre of the slit
  // before it, which leaves openings 3 high.
  const from = piece === 0 ? 20 : `firstSlit + ${12 * (piece - 1)} * spacing + 1.5`;
  // With 4 slits and a spacing of 1, firstSlit is 77 and the slits are at 77, 89, 101 and 113.
  // Piece 0 runs from 20 to 75.5, piece 1 from 78.5 to 87.5, and piece 4 from 114.5 to 170.
  const to = `slits == ${piece} ? 170 : firstSlit + ${12 * piece} * spacing - 1.5`;
  // N slits need N + 1 pieces, numbered 0 to N. The list ends at 6 because the slits parameter
  // does, so a higher maximum needs more pieces here.
  return withCondition(`slits >= ${piece}`, polylineNode([80, from], [80, to]));
});

/**
 * Intensity 1 lies at y = 40 and 0 at y = 170, and the captions -3 and 3 sit at x = 290 and 440,
 * where 365 + 25 * q puts them; change these together. For a double slit with spacing 1, reach is
 * 20 and the openings are 71 to 79 and 111 to 119. For a single slit with width 1 it is 10, with
 * an opening from 85 to 105. In a grating it is the distance from the axis at 95 to the first
 * slit, 18 for 4 slits. The two auxiliary rays start at these distances and meet on the screen.
 */
export const interference = defineSizedTemplate(
  480,
  280,
  "interference-diffraction",
  "Interference and diffraction",
  "Physics",
  "Ideal double-slit interference, single-slit diffraction, and an N-slit grating. Plot uses q=sinθ/λ with distances in common relative units. Slit/grating interference assumes point-like slits; only the single-slit mode includes the finite-width envelope. Far field, monochromatic coherent illumination.",
  [
    choiceParameter("kind", "Experiment", [
      "Double slit (ideal)",
      "Single slit",
      "Diffraction grating (ideal)",
    ]),
    ...shownFor(
      "kind",
      [0, 2],
      numberParameter("spacing", "Slit spacing d (relative units)", 0.5, 2, 1, 0.1),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("aperture", "Slit width a (relative units)", 0.5, 2, 1, 0.1),
    ),
    ...shownFor("kind", [2], numberParameter("slits", "Slit count N", 3, 6, 4, 1)),
  ],
  [
    textLabelDefinition("slit", "Aperture"),
    textLabelDefinition("screen", "Screen"),
    labelDefinition("intensity", "I/I₀", "Relative intensity"),
    labelDefinition("coordinate", "q = sinθ/λ", "Angular coordinate"),
    labelDefinition("spacing", "d", "Slit-spacing label"),
    labelDefinition("width", "a", "Slit-width label"),
    labelDefinition("count", "N", "Slit-count label"),
  ],
  {
    firstSlit: "95 - (slits - 1) * 6 * spacing",
    // From the axis to the outermost opening, or to the edge of the only one
    reach: "kind == 0 ? 20 * spacing : kind == 1 ? 10 * aperture : 95 - firstSlit",
  },
  [
    ...[54, 100, 146].map((y) => arrowNode([20, y], [63, y])),
    ...nodesWhen(
      "kind == 0",
      polylineNode([80, 20], [80, "91 - reach"]),
      polylineNode([80, "99 - reach"], [80, "91 + reach"]),
      polylineNode([80, "99 + reach"], [80, 170]),
    ),
    ...nodesWhen(
      "kind == 1",
      polylineNode([80, 20], [80, "95 - reach"]),
      polylineNode([80, "95 + reach"], [80, 170]),
    ),
    ...nodesWhen("kind == 2", ...gratingNodes),
    polylineNode([205, 20], [205, 170]),
    dashedStyle(polylineNode([80, 95], [205, 95])),
    auxiliaryPolylineNode([80, "95 - reach"], [205, 57]),
    auxiliaryPolylineNode([80, "95 + reach"], [205, 57]),
    labelNode("slit", [80, 194]),
    labelNode("screen", [205, 194]),
    arrowNode([285, 175], [445, 175]),
    arrowNode([365, 175], [365, 25]),
    ...intensityCurve,
    labelNode("intensity", [365, 11]),
    labelNode("coordinate", [365, 175], [0, 48]),
    textNode(-3, [290, 175], "", [0, 17], 0.75),
    textNode(3, [440, 175], "", [0, 17], 0.75),
    mathRowNode(
      [
        { type: "label", key: "spacing", when: "kind != 1" },
        { type: "label", key: "width", when: "kind == 1" },
        { type: "literal", text: " = " },
        { type: "value", value: "kind == 1 ? aperture : spacing" },
        { type: "literal", text: ", ", when: "kind == 2" },
        { type: "label", key: "count", when: "kind == 2" },
        { type: "literal", text: " = ", when: "kind == 2" },
        { type: "value", value: "slits", when: "kind == 2" },
      ],
      [140, 239],
    ),
  ],
  "optics interference diffraction grating Young double slit single slit intensity fringes",
);
