/*
 * Builds one drawing template that switches between four mechanical response plots through the
 * choice value kind, counted from 0 in the order of its options. Node lists and curve helpers are
 * made once at load, while strings such as "kind == 3" and "105 - 300 * hardening" stay
 * expressions over the parameters. The viscoelastic curves share one time axis and one plotting
 * helper, so they differ just in the response expression handed to it. The spring and dashpot
 * sketch to the right of the plot is picked by the same kind value, so numbers in shownFor and in
 * the node conditions have to agree.
 */
import type {} from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
} from "../../kit/defineTemplate.ts";
import {
  auxiliaryPolylineNode,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  springNode,
  withCondition,
} from "../../kit/nodes.ts";
import { axisArrowNodes, readoutNode, tickLeftNode, tickNode } from "../../kit/plotNodes.ts";

/** Strain or stress over time, in units of their first values and of the relaxation time. */
const responseCurve = (response: string) =>
  sampleNode("s", 0, 4, ["55 + 60 * s", `205 - 150 * (${response})`]);

/** Spring and dashpot behind one another, as Maxwell has them. */
const seriesModelNodes = [
  { ...springNode([380, 60], [380, 115], 4), radius: 7 },
  polylineNode([370, 125], [370, 155], [390, 155], [390, 125]),
  polylineNode([380, 115], [380, 140]),
  polylineNode([371, 140], [389, 140]),
  polylineNode([380, 155], [380, 190]),
];

/** Side by side, as Kelvin and Voigt have them. */
const parallelModelNodes = [
  { ...springNode([355, 60], [355, 190], 7), radius: 7 },
  polylineNode([405, 60], [405, 115]),
  polylineNode([396, 115], [414, 115]),
  polylineNode([395, 95], [395, 145], [415, 145], [415, 95]),
  polylineNode([405, 145], [405, 190]),
];

/**
 * Curves are normalized: E, η and σ₀ change just the readouts, while hardening also bends the
 * elastic–plastic line. There, one yield strain is 60 wide and one yield stress 100 high, so three
 * more strain units rise by 300 * hardening: 0.04 ends at y 93. The factor 1000 turns GPa into
 * MPa, giving 250 / 100000 = 0.0025. In the other kinds a response of 1 lies at y 55. Maxwell
 * creep reaches 5 at s = 4, so it is divided by 5 and its top tick reads 5, with tick 1 at y 175.
 */
export const materialResponse = defineSizedTemplate(
  465,
  385,
  "material-response",
  "Stress–strain, creep and relaxation",
  "Materials mechanics",
  "Bilinear elastic/plastic engineering stress–strain response, Maxwell creep, Kelvin–Voigt creep or Maxwell stress relaxation. The plastic tangent is a fraction of the elastic modulus. Linear-viscoelastic models use τ=η/E, MPa and MPa·s. Creep strain is normalized by σ₀/E; relaxation stress by its initial value. Axes t/τ make model comparisons explicit. Ideal constitutive models, not measured material data or failure prediction.",
  [
    choiceParameter("kind", "Response", [
      "Elastic–plastic",
      "Maxwell creep",
      "Kelvin–Voigt creep",
      "Maxwell relaxation",
    ]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("young", "Young modulus (GPa)", 50, 200, 100, 10),
      numberParameter("yieldStress", "Yield stress (MPa)", 100, 500, 250, 25),
      numberParameter("hardening", "Plastic tangent / Young modulus", 0.01, 0.1, 0.04, 0.01),
    ),
    ...shownFor(
      "kind",
      [1, 2, 3],
      numberParameter("elastic", "Spring modulus E (MPa)", 1, 5, 2, 0.5),
      numberParameter("viscosity", "Dashpot viscosity η (MPa·s)", 1, 10, 4, 0.5),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("load", "Step stress σ₀ (MPa)", 0.1, 0.5, 0.2, 0.05),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("stress", "σ / σᵧ", "Normalized stress"),
      labelDefinition("strain", "ε / εᵧ", "Normalized strain"),
    ),
    ...shownFor("kind", [1, 2, 3], labelDefinition("time", "t / τ", "Normalized time")),
    ...shownFor("kind", [1, 2], labelDefinition("creep", "ε / ε₀", "Creep strain")),
    ...shownFor("kind", [3], labelDefinition("relax", "σ / σ₀", "Relaxation stress")),
    ...shownFor("kind", [1, 2, 3], labelDefinition("tau", "τ", "Relaxation time")),
    ...shownFor("kind", [1, 2], labelDefinition("initial", "ε₀", "Reference creep strain")),
    ...shownFor("kind", [0], labelDefinition("yieldStrain", "εᵧ", "Yield strain")),
    ...shownFor(
      "kind",
      [1, 2, 3],
      labelDefinition("spring", "E", "Spring"),
      labelDefinition("dashpot", "η", "Dashpot"),
    ),
  ],
  {},
  [
    ...axisArrowNodes([55, 205], 310, 30),
    ...[0, 1, 2, 3, 4].map((unit) => tickNode(unit, [55 + 60 * unit, 205])),
    ...nodesWhen(
      "kind == 0",
      labelNode("stress", [55, 15]),
      labelNode("strain", [180, 205], [0, 40]),
      polylineNode([55, 205], [115, 105], [295, "105 - 300 * hardening"]),
      auxiliaryPolylineNode([115, 205], [115, 105], [55, 105]),
      tickNode(1, [55, 105], [-10, 4.55], "end"),
      readoutNode("[yieldStrain] = {round(yieldStress / (1000 * young), 5)}", [180, 205], [0, 69]),
    ),
    ...nodesWhen(
      "kind > 0",
      labelNode("time", [180, 205], [0, 40]),
      tickLeftNode("kind == 1 ? 5 : 1", [55, 55]),
      readoutNode("[tau] = {round(viscosity / elastic, 3)} s", [180, 205], [0, 69]),
      withCondition(
        "kind < 3",
        readoutNode("[initial] = {round(load / elastic, 4)}", [180, 205], [0, 89]),
      ),
      polylineNode([350, 60], [410, 60]),
      polylineNode([350, 190], [410, 190]),
      ...nodesWhen("kind != 2", ...seriesModelNodes),
      ...nodesWhen("kind == 2", ...parallelModelNodes),
      labelNode("spring", ["kind == 2 ? 355 : 380", 60], [0, -18]),
      labelNode("dashpot", [415, 140], [12, 0], "start", true),
    ),
    ...nodesWhen("kind == 1", responseCurve("(1 + s) / 5"), tickLeftNode(1, [55, 175])),
    withCondition("kind == 2", responseCurve("1 - exp(-s)")),
    withCondition("kind == 3", responseCurve("exp(-s)")),
    withCondition("kind == 1 || kind == 2", labelNode("creep", [55, 15])),
    withCondition("kind == 3", labelNode("relax", [55, 15])),
  ],
  "stress strain yield plastic hardening viscoelastic Maxwell Kelvin Voigt creep relaxation spring dashpot",
);
