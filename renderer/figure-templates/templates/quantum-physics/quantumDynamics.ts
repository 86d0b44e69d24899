/*
 * Defines two figure templates as data: parameters, labels, derived formulas and drawing nodes.
 * The formulas are text over parameter names, and `kind` selects which parameters, labels and
 * nodes take part. In the two-level figure the derived values `d`, `rate` and `maximum` feed both
 * the curve and the readout: a detuning of 1 gives rate √2 and maximum 0.5, while the resonant
 * view forces `d` to 0 and so reaches 1. Its crossing view draws ±sqrt(t²/4 + g²) over dashed
 * lines ±t/2, and the two meet when g is 0. The hydrogen figure shares one density formula between
 * curve, probe dot and readout.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { dashedStyle, nodesWhen, polylineNode, sampleNode } from "../../kit/nodes.ts";
import { dotNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTicksX,
  axisTicksY,
  axisX,
  axisY,
  defineWideTemplate,
  labelReadoutRow,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Probabilities in driven states, and of an electron's distance.

const twoLevelDynamics = defineWideTemplate(
  "two-level-dynamics",
  "Rabi oscillations and avoided crossings",
  "Coherent quantum dynamics",
  "Driven two-level probabilities in the rotating-wave approximation: P=sin²(pi*tau) on resonance and P=sin²(pi*sqrt(1+d²)*tau)/(1+d²) with d=detuning/Rabi frequency. Tau counts resonant Rabi periods. Avoided crossings use eigenvalues +/-sqrt(delta²/4+g²) of a real two-state Hamiltonian. No decoherence, many-level dynamics, sweep transition probabilities or pulse simulation.",
  [
    choiceParameter("kind", "Construction", [
      "Resonant Rabi oscillation",
      "Detuned Rabi oscillation",
      "Two-state avoided crossing",
    ]),
    ...shownFor(
      "kind",
      [1],
      numberParameter("detuning", "Detuning / Rabi frequency", 0, 3, 1, 0.25),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("coupling", "Dimensionless coupling g", 0, 1, 0.4, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("time", "τ", "Resonant-period time axis"),
      labelDefinition("probability", "P(excited)", "Excited probability"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("detuningAxis", "δ", "Hamiltonian detuning axis"),
      labelDefinition("energy", "E", "Relative energy"),
    ),
    ...shownFor("kind", [0, 1], labelDefinition("maximum", "P(max)", "Maximum excitation")),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("gap", "Gap", "Minimum level gap"),
      textLabelDefinition("legend", "Solid: coupled; dashed: uncoupled", "Energy-level legend"),
    ),
  ],
  {
    d: "kind == 0 ? 0 : detuning",
    rate: "sqrt(1 + d^2)",
    maximum: "1 / (1 + d^2)",
  },
  [
    ...nodesWhen(
      "kind < 2",
      ...axisFrameNodes("time", "probability"),
      {
        ...sampleNode("t", 0, 3, [axisX("t", 0, 3), axisY("maximum * sin(π * rate * t)^2")]),
        samples: 100,
      },
      ...axisTicksX([0, 1, 2, 3], 0, 3),
      ...axisTicksY([0, 0.5, 1]),
      valueReadoutRow("maximum", "maximum"),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("detuningAxis", "energy"),
      ...[-1, 1].flatMap((side) => [
        sampleNode("t", -2, 2, [
          axisX("t", -2, 2),
          axisY(`${side} * sqrt(t^2 / 4 + coupling^2)`, -1.5, 1.5),
        ]),
        dashedStyle(polylineNode([85, axisY(-side, -1.5, 1.5)], [425, axisY(side, -1.5, 1.5)])),
      ]),
      ...axisTicksX([-2, 0, 2], -2, 2),
      valueReadoutRow("gap", "2 * coupling"),
      labelReadoutRow("legend", 1),
    ),
  ],
  "quantum coherent Rabi detuning two level avoided crossing coupling Hamiltonian",
);

/** The probability at a distance from the nucleus, of 1s, 2s and 2p. */
const getRadialDensity = (r: string) =>
  `(kind == 0 ? 4 * ${r}^2 * exp(-2 * ${r})
    : kind == 1 ? ${r}^2 * (2 - ${r})^2 * exp(-${r}) / 8
    : ${r}^4 * exp(-${r}) / 24)`;

/**
 * Used for the curve with "t" and for the dot with "probe", so the dot can't leave the curve. The
 * name is pasted unbracketed before `^`, so pass a plain name or a bracketed expression: "t + 1"
 * would square only the 1. The upper bound 0.6 leaves room for the highest peak, that of 1s at r =
 * 1, where 4 * exp(-2) is about 0.541. The peaks of 2s and 2p stay below 0.2.
 */
const radialPoint = (r: string): TemplatePoint => [
  axisX(r, 0, 16),
  axisY(getRadialDensity(r), 0, 0.6),
];

/**
 * The range 0 to 16 stands in `radialPoint`, the samples, the ticks and the dashed line, so change
 * it in all of them together. The probe ends at 12 and stays inside it. A probe of 3 reads about
 * 0.089 for 1s, 0.056 for 2s and 0.168 for 2p. The dashed line stands at 2 because the factor (2 -
 * r)² of the 2s density is zero there. Its caption takes row 3, below the rows that each state
 * shows, so no gap is left when it is hidden.
 */
const hydrogenRadial = defineWideTemplate(
  "hydrogen-radial",
  "Hydrogen radial probability densities",
  "Atomic quantum physics",
  "Normalized radial probability p(rho) for hydrogen 1s, 2s or 2p, with rho=r/a0 and probability p(rho)d(rho). The 2s radial node is rho=2; 1s and 2p have no positive radial nodes. Curves are shown to rho=16, while normalization is over [0,infinity). This is radial probability, not the spatial density |psi|² or an electron trajectory; angular shapes and multi-electron atoms are omitted.",
  [
    choiceParameter("kind", "State", [
      "1s radial probability",
      "2s radial probability and node",
      "2p radial probability",
    ]),
    numberParameter("probe", "Probe radius r / a₀", 0.2, 12, 3, 0.2),
  ],
  [
    labelDefinition("radius", "ρ = r / a₀"),
    labelDefinition("probability", "p(ρ)"),
    labelDefinition("value", "p(ρ,probe)"),
    labelDefinition("nodes", "Positive radial nodes"),
    ...shownFor("kind", [1], textLabelDefinition("node", "Dashed: radial node at ρ = 2")),
    textLabelDefinition("normalization", "Probability integrates to 1 over 0 ≤ ρ < ∞"),
  ],
  {},
  [
    ...axisFrameNodes("radius", "probability"),
    sampleNode("t", 0, 16, radialPoint("t")),
    dotNode(radialPoint("probe"), 3.5),
    ...axisTicksX([0, 4, 8, 12, 16], 0, 16),
    ...axisTicksY([0, 0.3, 0.6], 0, 0.6),
    ...nodesWhen(
      "kind == 1",
      dashedStyle(polylineNode([axisX(2, 0, 16), 270], [axisX(2, 0, 16), 85])),
      labelReadoutRow("node", 3),
    ),
    valueReadoutRow("value", getRadialDensity("probe")),
    valueReadoutRow("nodes", "kind == 1", 1),
    labelReadoutRow("normalization", 2),
  ],
  "hydrogen atom radial distribution probability 1s 2s 2p orbital node Bohr radius quantum",
);

/**
 * The templates themselves aren't exported, so a new one in this module has to be added here to be
 * reached.
 */
export const quantumDynamics: readonly DrawingTemplate[] = [twoLevelDynamics, hydrogenRadial];
