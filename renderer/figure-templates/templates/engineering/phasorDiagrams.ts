/*
 * Draws either two phasors with their sum or the voltages of a series RLC circuit, from one set of
 * named values. The components of the second phasor depend on kind, the sum follows from them, and
 * fit then scales the whole picture to the sum. For RLC the second phasor is the net reactive
 * voltage b - c, which is why its two parts are drawn as separate arrows.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  labelNode,
  nodesWhen,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * Must match the 145 and 110 in phasor, or the arrows no longer start at the zero of their scale.
 */
const origin: TemplatePoint = [145, 110];
/**
 * The imaginary part is subtracted because y grows downward. Arguments are pasted in bare, so -c
 * works but a sum would be scaled in its first term alone.
 */
const phasor = (real: Formula, imaginary: Formula): TemplatePoint => [
  `145 + fit * ${real}`,
  `110 - fit * ${imaginary}`,
];
/**
 * The first phasor is the horizontal reference, so sy is simply by.
 */
const first = phasor("a", 0);
const second = phasor("bx", "by");
/**
 * The defaults give sx = 65 and sy = 34.6; with fit = 83 / 70 the tip lands near (222, 69).
 */
const sum = phasor("sx", "sy");

/**
 * The 70 in fit is also the largest amplitude, so no single phasor exceeds 83 units even when the
 * sum is small or zero. Arrows for b and c are dropped at zero, where they would have no length or
 * direction.
 */
export const phasorDiagrams = defineTemplate(
  "phasor-diagrams",
  "Phasor diagrams",
  "Engineering",
  "Two phasors and their vector sum, or series-RLC voltage phasors using current as the horizontal reference. Inductive voltage leads current by 90° and capacitive voltage lags by 90°. Amplitudes use one scale; this is a static snapshot, not a circuit solver.",
  [
    choiceParameter("kind", "Diagram", ["Two phasors", "Series RLC voltages"]),
    numberParameter("a", "First amplitude / resistor voltage", 10, 70, 45),
    numberParameter("b", "Second amplitude / inductor voltage", 0, 70, 40),
    ...shownFor(
      "kind",
      [0],
      numberParameter("phase", "Relative phase (degrees)", -160, 160, 60, 1),
    ),
    ...shownFor("kind", [1], numberParameter("c", "Capacitor voltage amplitude", 0, 70, 20)),
    choiceParameter("projections", "Construction guides", ["Hidden", "Shown"], 1),
  ],
  [
    labelDefinition("a", "A", "First phasor"),
    labelDefinition("b", "B", "Second phasor"),
    labelDefinition("sum", "S", "Vector sum"),
    labelDefinition("vr", "Vᵣ", "Resistor voltage"),
    labelDefinition("vl", "Vₗ", "Inductor voltage"),
    labelDefinition("vc", "Vᴄ", "Capacitor voltage"),
    labelDefinition("v", "V", "Total voltage"),
    labelDefinition("current", "I", "Current reference"),
    labelDefinition("real", "Re", "Real axis"),
    labelDefinition("imag", "Im", "Imaginary axis"),
  ],
  {
    bx: "kind ? 0 : b * cos(radians(phase))",
    by: "kind ? b - c : b * sin(radians(phase))",
    sx: "a + bx",
    sy: "by",
    fit: "83 / max(70, abs(sx), abs(sy))",
  },
  [
    auxiliaryPolylineNode([35, 110], [285, 110]),
    auxiliaryPolylineNode([145, 20], [145, 195]),
    labelNode("imag", [145, 20], [0, -8]),
    arrowNode(origin, first),
    arrowNode(origin, sum),
    withCondition("projections", auxiliaryPolylineNode(first, sum)),
    ...nodesWhen(
      "kind == 0",
      labelNode("real", [285, 110], [0, 15]),
      labelNode("a", first, [0, 17]),
      ...nodesWhen(
        "b > 0",
        arrowNode(origin, second),
        labelNode("b", second, [0, "by >= 0 ? -16 : 16"]),
      ),
      labelNode("sum", sum, [12, "sy >= 0 ? -12 : 12"]),
      withCondition("projections", auxiliaryPolylineNode(second, sum)),
    ),
    ...nodesWhen(
      "kind",
      labelNode("current", [285, 110], [0, 15]),
      labelNode("vr", first, [0, 17]),
      labelNode("v", sum, [12, "sy >= 0 ? -12 : 12"]),
      ...nodesWhen(
        "b > 0",
        arrowNode(origin, phasor(0, "b")),
        labelNode("vl", phasor(0, "b"), [-15, 0]),
      ),
      ...nodesWhen(
        "c > 0",
        arrowNode(origin, phasor(0, "-c")),
        labelNode("vc", phasor(0, "-c"), [-15, 0]),
      ),
    ),
  ],
  "AC alternating current phasor phase complex vector impedance RLC voltage",
);
