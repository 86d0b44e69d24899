/*
 * Draws reaction extents, Arrhenius rates, regular solutions and Carnot machines on wide figures.
 * Small helpers turn a quantity into the text of an expression, and the axis functions map that
 * text from its range to the plot, which spans 85 to 425 across and 270 up to 80. Curves, markers
 * and readouts use the same helpers or derived values, so they move together. Tick positions are
 * partly written as plain numbers and have to follow if a range or the frame changes. `kind`
 * selects one of three constructions in each template.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { subtractExpr } from "../../kit/expressions.ts";
import type { Formula } from "../../kit/formulas.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTickTextX,
  axisTickTextY,
  axisX,
  axisY,
  defineWideTemplate,
  labelReadoutRow,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

/**
 * The ranges equal the upper limits of the initial amounts, 6 and 3, so no composition leaves the
 * frame. Raising a limit means changing these and the ticks.
 */
const amountPoint = (a: Formula, b: Formula): TemplatePoint => [axisX(a, 0, 6), axisY(b, 0, 3)];

/**
 * With 4 A and 3 B, `maximum` is min(2, 3) = 2, so A limits; half of that leaves 2 A and 2 B and
 * makes 1 C. Since `progress` ends at 1, neither reactant becomes negative, and without A nothing
 * reacts. Label and value names differ in meaning: the label `extent` stands before `maximum`, and
 * `selected` before the value `extent`. The response curve bends at twice the initial B, where B
 * starts to limit.
 */
const reactionStoichiometry = defineWideTemplate(
  "reaction-stoichiometry",
  "Reaction extent and limiting reagents",
  "Reaction stoichiometry",
  "Fixed balanced reaction 2A+B -> C. Extent xi runs from zero to min(nA0/2,nB0); remaining species follow nA=nA0-2xi, nB=nB0-xi, nC=nC0+xi. Views show amounts, the A-B composition path or maximum extent as initial A varies. No automatic balancing, kinetics, equilibrium or gas-volume assumption. Amounts are moles.",
  [
    choiceParameter("kind", "Construction", [
      "Amounts at selected extent",
      "Reactant composition path",
      "Limiting-reagent response",
    ]),
    numberParameter("initialA", "Initial A (mol)", 0, 6, 4, 0.5),
    numberParameter("initialB", "Initial B (mol)", 0.5, 3, 3, 0.5),
    numberParameter("initialC", "Initial C (mol)", 0, 3, 0, 0.5),
    numberParameter("progress", "Fraction of maximum extent", 0, 1, 0.5, 0.1),
  ],
  [
    ...shownFor("kind", [0, 1], labelDefinition("a", "A"), labelDefinition("b", "B")),
    ...shownFor(
      "kind",
      [0],
      labelDefinition("c", "C"),
      textLabelDefinition("amount", "Amount (mol)", "Amount axis"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("initial", "Initial A (mol)", "Initial A axis")),
    labelDefinition("extent", "ξ(max)"),
    labelDefinition("selected", "ξ"),
  ],
  {
    maximum: "min(initialA / 2, initialB)",
    extent: "progress * maximum",
    a: "initialA - 2 * extent",
    b: "initialB - extent",
    c: "initialC + extent",
  },
  [
    ...nodesWhen(
      "kind == 0",
      arrowNode([85, 270], [440, 270]),
      labelNode("amount", [255, 35]),
      ...["a", "b", "c"].flatMap((species, index) => {
        // Each name is both a value and the key of a label. An amount of 3 has its top at 175 and
        // a height of 270 - 175 = 95. The range of 6 also holds the largest product, 3 present
        // plus 3 formed.
        const [x, top] = [120 + 110 * index, axisY(species, 0, 6)];
        return [
          filledStyle(rectangleNode(x, top, 55, subtractExpr(270, top)), 0.16),
          labelNode(species, [x + 27.5, 270], [0, 21]),
          textNode(`round(${species}, 3)`, [x + 27.5, top], "", [0, -18]),
        ];
      }),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("a", "b"),
      polylineNode(
        amountPoint("initialA", "initialB"),
        amountPoint("initialA - 2 * maximum", "initialB - maximum"),
      ),
      dotNode(amountPoint("a", "b"), 4),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("initial", "extent"),
      sampleNode("t", 0, 6, amountPoint("t", "min(t / 2, initialB)")),
    ),
    ...nodesWhen("kind > 0", axisTickTextX(6, 425), axisTickTextY(3, 80)),
    valueReadoutRow("selected", "extent", 0, " mol"),
    valueReadoutRow("extent", "maximum", 1, " mol"),
  ],
  "stoichiometry reaction extent limiting reagent mass balance mole composition",
);

/** As a multiple of the rate at 298 K; the energy is in kJ/mol. */
const getRate = (temperature: Formula, energy: string) =>
  `exp(1000 * ${energy} / 8.314462618 * (1 / 298 - 1 / ${temperature}))`;

/**
 * 320 K lies in the middle, at 255. The rate has to be scaled to at most 1 beforehand, because the
 * vertical axis ends there.
 */
const temperaturePoint = (temperature: string, rate: string): TemplatePoint => [
  axisX(temperature, 280, 360),
  axisY(rate),
];

/**
 * Takes 1000 / T, from about 2.78 at 360 K to 3.57 at 280 K, so hotter is further left. A value of
 * 3.2 lands near 266.
 */
const inverseX = (inverse: Formula) => axisX(inverse, 1000 / 360, 1000 / 280);

/**
 * Rates grow with temperature, so the larger of the two at 360 K is the maximum of the whole view,
 * and dividing by `high` keeps both pathways within it. The readout stays relative to 298 K even
 * where the curve is relative to 360 K: 50 kJ/mol at 320 K reads about 4. In the inverse view `u`
 * is 1000 / T, hence `u / 1000`. Its range of -3 to 8 holds the steepest line, for 100 kJ/mol,
 * which runs from about 6.95 to -2.59.
 */
const arrheniusRates = defineWideTemplate(
  "arrhenius-rates",
  "Arrhenius temperature dependence",
  "Chemical kinetics",
  "Arrhenius rates normalized to their value at 298 K, with activation energy in kJ/mol. The temperature view plots k(T)/k(360K); the inverse-temperature view plots ln[k(T)/k(298K)]. Two pathways share a reference ratio kB/kA at 298 K and are normalized by a common maximum. Constant activation energies, no fitted data, tunneling, temperature-dependent prefactors or Eyring transition-state calculation.",
  [
    choiceParameter("kind", "Construction", [
      "Temperature response",
      "Arrhenius inverse-temperature line",
      "Competing activation pathways",
    ]),
    numberParameter("energy", "Activation energy A (kJ/mol)", 20, 100, 50, 5),
    numberParameter("other", "Activation energy B (kJ/mol)", 20, 100, 70, 5),
    numberParameter("ratio", "kB/kA at 298 K", 0.1, 10, 1, 0.1),
    numberParameter("temperature", "Selected temperature (K)", 280, 360, 320, 10),
  ],
  [
    ...shownFor("kind", [0, 2], textLabelDefinition("temperature", "T (K)", "Temperature axis")),
    ...shownFor("kind", [1], labelDefinition("inverse", "1000 / T")),
    ...shownFor("kind", [0], labelDefinition("normalized", "k / k(360K)")),
    ...shownFor("kind", [1], labelDefinition("lograte", "ln[k / k(298K)]")),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("rates", "Relative rate", "Common normalized rate"),
    ),
    ...shownFor("kind", [0, 1], labelDefinition("selected", "k / k(298K)")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("ratio", "k(B) / k(A)"),
      textLabelDefinition("legend", "Solid: A; dashed: B", "Pathway legend"),
    ),
  ],
  {
    high: `max(${getRate(360, "energy")}, ratio * ${getRate(360, "other")})`,
    selected: getRate("temperature", "energy"),
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...axisFrameNodes("temperature", "normalized"),
      sampleNode(
        "t",
        280,
        360,
        temperaturePoint("t", `${getRate("t", "energy")} / ${getRate(360, "energy")}`),
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("inverse", "lograte"),
      sampleNode("u", 1000 / 360, 1000 / 280, [
        inverseX("u"),
        axisY("1000 * energy / 8.314462618 * (1 / 298 - u / 1000)", -3, 8),
      ]),
      ...[2.8, 3.2, 3.5].map((inverse) => axisTickTextX(inverse, inverseX(inverse))),
      ...[-3, 0, 8].map((rate) => axisTickTextY(rate, axisY(rate, -3, 8))),
    ),
    withCondition("kind < 2", valueReadoutRow("selected", "selected")),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("temperature", "rates"),
      sampleNode("v", 280, 360, temperaturePoint("v", `${getRate("v", "energy")} / high`)),
      dashedStyle(
        sampleNode("w", 280, 360, temperaturePoint("w", `ratio * ${getRate("w", "other")} / high`)),
      ),
      valueReadoutRow("ratio", `ratio * ${getRate("temperature", "other")} / selected`),
      labelReadoutRow("legend", 1),
    ),
    ...nodesWhen(
      "kind != 1",
      axisTickTextY(1, 80),
      ...[280, 320, 360].map((kelvin) => axisTickTextX(kelvin, 85 + 4.25 * (kelvin - 280))),
    ),
  ],
  "Arrhenius activation energy chemical kinetics temperature inverse rate competing pathway",
);

/** x ln(x) is 0 where its logarithm isn't there. */
const getMixingEnergy = (x: string) =>
  `(${x} < 1e-6 ? 0 : ${x} * log(${x})) + (${x} > 0.999999 ? 0 : (1 - ${x}) * log(1 - ${x}))
    + chi * ${x} * (1 - ${x})`;

/**
 * `x` is pasted in without parentheses, so pass a plain name. The range suits χ from 0 to 4: at x
 * = 0.5 the energy is -0.693 without interaction and 0.307 at the strongest.
 */
const mixingPoint = (x: string): TemplatePoint => [
  axisX(x, 0, 1),
  axisY(getMixingEnergy(x), -0.75, 0.4),
];

/**
 * At χ = 3 and x = 0.4 the curvature is 2.5 + 1.67 - 6, about -1.83. The spinodal view agrees: its
 * marker at 2 / 3 lies below the curve's 0.96. The marker needs χ of at least 1 to fit an axis
 * that ends at 2, and `max(1, chi)` keeps its position finite at χ = 0. The potentials are sampled
 * from 0.02 to 0.98 because their logarithms diverge at the ends; log(0.02) is about -3.9, just
 * inside the range.
 */
const regularSolutions = defineWideTemplate(
  "regular-solutions",
  "Regular-solution free energy and spinodal",
  "Solution thermodynamics",
  "Symmetric regular solution gMix/RT=x ln(x)+(1-x)ln(1-x)+chi*x(1-x), with endpoint limits. Views show free energy, the spinodal T/Tc=4x(1-x), or partial mixing chemical potentials. Chi=Omega/RT; spinodal markers use T/Tc=2/chi where within view. The spinodal is a local-curvature boundary, not the coexistence binodal. No common-tangent or multicomponent equilibrium solver.",
  [
    choiceParameter("kind", "Construction", [
      "Mixing free energy",
      "Symmetric spinodal",
      "Partial chemical potentials",
    ]),
    numberParameter("chi", "Interaction χ", 0, 4, 3, 0.25),
    numberParameter("fraction", "Mole fraction x", 0.05, 0.95, 0.4, 0.05),
  ],
  [
    labelDefinition("fraction", "x"),
    ...shownFor("kind", [0], labelDefinition("free", "g(mix) / RT")),
    ...shownFor("kind", [1], labelDefinition("temperature", "T / T(c)")),
    ...shownFor("kind", [2], labelDefinition("potential", "μ(mix) / RT")),
    ...shownFor("kind", [0], labelDefinition("curvature", "g'' / RT")),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("legend", "Solid: A; dashed: B", "Potential legend"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("local", "Spinodal: local stability boundary", "Boundary caption"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      ...axisFrameNodes("fraction", "free"),
      sampleNode("t", 0, 1, mixingPoint("t")),
      dashedStyle(polylineNode([85, axisY(0, -0.75, 0.4)], [425, axisY(0, -0.75, 0.4)])),
      axisTickTextY(0, axisY(0, -0.75, 0.4)),
      dotNode(mixingPoint("fraction")),
      valueReadoutRow("curvature", "1 / fraction + 1 / (1 - fraction) - 2 * chi"),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("fraction", "temperature"),
      sampleNode("u", 0, 1, [axisX("u", 0, 1), axisY("4 * u * (1 - u)", 0, 2)]),
      withCondition("chi >= 1", dotNode([axisX("fraction", 0, 1), axisY("2 / max(1, chi)", 0, 2)])),
      axisTickTextY(1, 175),
      axisTickTextY(2, 80),
      labelReadoutRow("local"),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("fraction", "potential"),
      sampleNode("v", 0.02, 0.98, [axisX("v", 0, 1), axisY("log(v) + chi * (1 - v)^2", -4, 4)]),
      dashedStyle(
        sampleNode("w", 0.02, 0.98, [axisX("w", 0, 1), axisY("log(1 - w) + chi * w^2", -4, 4)]),
      ),
      axisTickTextY(4, 80),
      axisTickTextY(-4, 270),
      labelReadoutRow("legend"),
    ),
    ...[0, 0.5, 1].map((fraction) => axisTickTextX(fraction, 85 + 340 * fraction)),
  ],
  "regular solution spinodal free energy mixing chemical potential phase separation",
);

/** Heat and work flow one way in an engine, and back in a refrigerator. */
const energyArrows = (
  [
    [
      [255, 70],
      [255, 125],
    ],
    [
      [255, 200],
      [255, 255],
    ],
    [
      [295, 162],
      [430, 162],
    ],
  ] as const
).flatMap(([from, to]) => [
  withCondition("kind == 0", arrowNode(from, to)),
  withCondition("kind == 1", arrowNode(to, from)),
]);

/**
 * Temperatures of 600 and 300 K with 300 J of work give `ds` = 1 J/K, `qh` = 600 and `qc` = 300,
 * so the efficiency is 0.5 and the COP 1. Their difference equals the work. The limits of 400 and
 * 350 K keep `hot - cold` at 50 or more; overlapping ranges would allow a division by zero. The
 * cycle is a fixed rectangle, in which the temperatures change just the tick texts. Row 0 belongs
 * to efficiency or COP and stays empty for the cycle, so the heats keep their rows.
 */
const carnotEntropy = defineWideTemplate(
  "carnot-entropy",
  "Reversible heat engines and entropy cycles",
  "Thermal machines",
  "Ideal reversible engine or refrigerator between Th>Tc. Engine efficiency is 1-Tc/Th; refrigerator COP=Tc/(Th-Tc). W is positive work magnitude. The Carnot T-s rectangle has width deltaS=W/(Th-Tc), Qh=Th*deltaS and Qc=Tc*deltaS. Temperatures are kelvin, energies joules. This is an ideal limit, not a prediction of actual machine performance.",
  [
    choiceParameter("kind", "Construction", [
      "Heat engine energy flow",
      "Refrigerator energy flow",
      "Carnot temperature-entropy cycle",
    ]),
    numberParameter("hot", "Hot reservoir (K)", 400, 800, 600, 50),
    numberParameter("cold", "Cold reservoir (K)", 250, 350, 300, 25),
    numberParameter("work", "Work magnitude (J)", 100, 1000, 300, 100),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("hot", "Hot reservoir"),
      textLabelDefinition("cold", "Cold reservoir"),
      textLabelDefinition("machine", "Reversible device", "Device caption"),
      labelDefinition("work", "W"),
    ),
    labelDefinition("qh", "Q(h)"),
    labelDefinition("qc", "Q(c)"),
    ...shownFor("kind", [0], labelDefinition("efficiency", "η")),
    ...shownFor("kind", [1], labelDefinition("cop", "COP")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("entropy", "s / Δs"),
      textLabelDefinition("temperature", "T (K)", "Temperature"),
    ),
  ],
  {
    ds: "work / (hot - cold)",
    qh: "hot * ds",
    qc: "cold * ds",
  },
  [
    ...nodesWhen(
      "kind < 2",
      labelNode("hot", [255, 45]),
      labelNode("cold", [255, 285]),
      circleNode([255, 162], 35),
      labelNode("machine", [220, 162], [-22, 4], "end"),
      labelNode("work", [430, 162], [0, -20]),
    ),
    ...energyArrows,
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("entropy", "temperature"),
      polylineNode([155, 220], [155, 100], [375, 100], [375, 220], [155, 220]),
      arrowNode([235, 100], [295, 100]),
      arrowNode([295, 220], [235, 220]),
      axisTickTextY("hot", 100),
      axisTickTextY("cold", 220),
      axisTickTextX(0, 155),
      axisTickTextX(1, 375),
    ),
    withCondition("kind == 0", valueReadoutRow("efficiency", "1 - cold / hot")),
    withCondition("kind == 1", valueReadoutRow("cop", "cold / (hot - cold)")),
    valueReadoutRow("qh", "qh", 1, " J"),
    valueReadoutRow("qc", "qc", 2, " J"),
  ],
  "Carnot entropy heat engine refrigerator COP thermodynamics reversible",
);

export const chemicalThermodynamics: readonly DrawingTemplate[] = [
  reactionStoichiometry,
  arrheniusRates,
  regularSolutions,
  carnotEntropy,
];
