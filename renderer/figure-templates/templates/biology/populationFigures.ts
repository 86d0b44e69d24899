/*
 * Defines two templates from the life sciences: population growth with predator–prey nullclines,
 * and compartment models of an epidemic. Both keep a fixed drawing frame and let the parameter
 * `kind` switch groups of nodes on and off. Curves are drawn in normalized units, so several
 * parameters change only the ticks and readouts and not the shapes. The two templates leave the
 * module together in one list.
 */
import type { DrawingTemplate, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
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
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
} from "../../kit/nodes.ts";
import {
  axisArrowNodes,
  dotNode,
  readoutNode,
  tickLeftNode,
  tickNode,
} from "../../kit/plotNodes.ts";

/** A part of the plot: 0 to 1 in both directions. */
const plotPoint = (x: string, y: string): TemplatePoint => [`65 + 280 * ${x}`, `225 - 150 * ${y}`];

/** Which way both populations change in each quarter about the equilibrium. */
const quarterArrows = [0, 1].flatMap((right) =>
  [0, 1].flatMap((up) => {
    // The centres of the four quarters. The nullclines cross at (205, 150) in a plot that runs
    // from x = 65 to 345 and from y = 225 up to 75, which gives x = 135 or 275 and y = 187.5 or
    // 112.5. Heights on the page grow downwards, so `up` is subtracted.
    const [x, y] = [135 + 140 * right, 187.5 - 75 * up];
    // The horizontal arrow is the change of prey, which fall where predators are above a/b; the
    // vertical one is the change of predators, which grow where prey are above c/d. In the upper
    // right quarter the arrows therefore go from (275, 112.5) left to 253 and up to 92.5. Taken
    // together the four quarters turn counterclockwise, and a wrong sign in one of them would
    // break that cycle.
    return [
      arrowNode([x, y], [x + (up ? -22 : 22), y]),
      arrowNode([x, y], [x, y + (right ? -20 : 20)]),
    ];
  }),
);

/**
 * The logistic curve plots N/K over a time of 10, so the 10 in the exponent and the tick 10 must
 * change together. With initial 0.2 and rate 0.4 it starts at 0.2, y = 195, and ends near 0.93, y
 * ≈ 85. The growth parabola is divided by its maximum rK/4, so it peaks at (205, 75) for all
 * parameters; the readout gives the real value, 0.4 · 200 / 4 = 20. The nullclines are likewise
 * fixed at half the plot, the place of 1 on both axes, and only the readout follows a, b, c and d.
 */
const populationEcology = defineSizedTemplate(
  450,
  400,
  "population-ecology",
  "Population growth and predator–prey nullclines",
  "Population ecology",
  "Exact logistic N(t)=K/[1+(K/N₀−1)e^(−rt)] for 0<N₀<K, the corresponding density-dependent growth parabola, or Lotka–Volterra positive-population nullclines. Predator–prey axes are normalized by x*=c/d and y*=a/b; arrows show quadrant signs with standardized lengths, not speeds or numerically integrated trajectories. No stochastic ecology, empirical fitting or general nonlinear ODE simulation.",
  [
    choiceParameter("kind", "View", [
      "Logistic growth",
      "Growth rate versus population",
      "Predator–prey nullclines",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("capacity", "Carrying capacity K", 50, 500, 200, 10),
      numberParameter("growth", "Intrinsic rate r", 0.1, 1, 0.4, 0.05),
      numberParameter("initial", "Initial population / K", 0.1, 0.9, 0.2, 0.1),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("preyGrowth", "Prey growth a", 0.2, 2, 1, 0.1),
      numberParameter("predation", "Predation coefficient b", 0.2, 2, 0.5, 0.1),
      numberParameter("predatorDeath", "Predator mortality c", 0.2, 2, 0.8, 0.1),
      numberParameter("conversion", "Predator growth coefficient d", 0.2, 2, 0.4, 0.1),
    ),
  ],
  [
    ...shownFor("kind", [0], labelDefinition("time", "t", "Time axis")),
    ...shownFor("kind", [0, 1], labelDefinition("population", "N", "Population axis")),
    ...shownFor("kind", [1], labelDefinition("rate", "dN/dt", "Growth-rate axis")),
    ...shownFor("kind", [0, 1], labelDefinition("capacityLabel", "K", "Carrying capacity")),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("prey", "Prey / x*", "Prey axis"),
      textLabelDefinition("predator", "Predators / y*", "Predator axis"),
      labelDefinition("equilibrium", "(x*, y*)", "Coexistence annotation"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("maximum", "Max growth", "Maximum growth caption"),
    ),
  ],
  {},
  [
    ...axisArrowNodes([65, 225], 355, 45),
    ...nodesWhen(
      "kind == 0",
      sampleNode("u", 0, 1, plotPoint("u", "1 / (1 + (1 / initial - 1) * exp(-10 * growth * u))")),
      auxiliaryPolylineNode([65, 75], [345, 75]),
      labelNode("capacityLabel", [345, 75], [12, 0], "start", true),
      labelNode("population", [65, 35], [-12, 0], "end", true),
      labelNode("time", [210, 225], [0, 42]),
      tickLeftNode("capacity", [65, 75]),
      tickNode(10, [345, 225], [0, 17]),
    ),
    ...nodesWhen(
      "kind == 1",
      sampleNode("u", 0, 1, plotPoint("u", "4 * u * (1 - u)")),
      labelNode("rate", [65, 35], [-12, 0], "end", true),
      labelNode("population", [210, 225], [0, 42]),
      labelNode("capacityLabel", [345, 225], [0, 17]),
      tickNode("capacity / 2", [205, 225], [0, 17]),
      auxiliaryPolylineNode([205, 225], [205, 75]),
      readoutNode("[maximum] = {round(growth * capacity / 4, 2)}", [210, 225], [0, 67]),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode([65, 150], [345, 150]),
      auxiliaryPolylineNode([205, 225], [205, 65]),
      dotNode([205, 150]),
      ...quarterArrows,
      labelNode("predator", [65, 35], [0, 0], "start", true),
      labelNode("prey", [210, 225], [0, 42]),
      tickNode(1, [205, 225], [0, 17]),
      tickLeftNode(1, [65, 150]),
      readoutNode(
        "[equilibrium] = ({round(predatorDeath / conversion, 2)}, {round(preyGrowth / predation, 2)})",
        [210, 225],
        [0, 67],
      ),
    ),
  ],
  "ecology logistic population carrying capacity predator prey Lotka Volterra nullcline",
);

/**
 * A box 70 wide and 44 high about (x, 130). Arrows elsewhere rely on these sizes: sides at x ± 35,
 * top at 108 and bottom at 152. The formula is pasted in front of "- 35", so pass a number or a
 * single name such as "infectious" rather than a longer expression.
 */
const compartmentNodes = (label: string, x: Formula): readonly TemplateNode[] => [
  rectangleNode(`${x} - 35`, 108, 70, 44),
  labelNode(label, [x, 130], [0, 4.55], "middle", true),
];

const epidemicCompartments = defineSizedTemplate(
  520,
  360,
  "epidemiological-compartments",
  "Epidemiological compartment models",
  "Epidemiology",
  "Closed-population SIR, SEIR, SIR with S→R vaccination, and SIRS with R→S waning immunity. Flow labels use incidence βSI/N, exposed progression σE and recovery γI. Optional basic R₀=β/γ assumes homogeneous mixing, a fully susceptible population, no vital dynamics and eventual progression of exposed individuals. Basic R₀ is not a vaccination-adjusted effective reproduction number. These are editable model schematics, not outbreak forecasts or fitted trajectories.",
  [
    choiceParameter("kind", "Model", ["SIR", "SEIR", "SIR with vaccination", "SIRS"]),
    choiceParameter("coefficients", "Basic coefficients", ["Hidden", "Shown"], 1),
    ...shownFor(
      "coefficients",
      [1],
      numberParameter("beta", "Transmission coefficient β (day⁻¹)", 0.1, 1, 0.3, 0.01),
      numberParameter("gamma", "Recovery coefficient γ (day⁻¹)", 0.05, 0.5, 0.1, 0.01),
    ),
  ],
  [
    labelDefinition("s", "S", "Susceptible compartment"),
    ...shownFor("kind", [1], labelDefinition("e", "E", "Exposed compartment")),
    labelDefinition("i", "I", "Infectious compartment"),
    labelDefinition("r", "R", "Recovered compartment"),
    labelDefinition("incidence", "βSI/N", "Infection flow"),
    ...shownFor("kind", [1], labelDefinition("progression", "σE", "Progression flow")),
    labelDefinition("recovery", "γI", "Recovery flow"),
    ...shownFor("kind", [2], labelDefinition("vaccination", "νS", "Vaccination flow")),
    ...shownFor("kind", [3], labelDefinition("waning", "ωR", "Waning-immunity flow")),
    labelDefinition("r0", "R₀", "Basic reproduction number"),
    labelDefinition("betaLabel", "β", "Transmission coefficient label"),
    labelDefinition("gammaLabel", "γ", "Recovery coefficient label"),
  ],
  {
    // The exposed stand between the susceptible and the infectious.
    infectious: "kind == 1 ? 325 : 260",
  },
  [
    ...compartmentNodes("s", 65),
    ...compartmentNodes("i", "infectious"),
    ...compartmentNodes("r", 455),
    arrowNode([100, 130], ["kind == 1 ? 160 : 225", 130]),
    labelNode("incidence", ["kind == 1 ? 130 : 162", 130], [0, -32]),
    ...nodesWhen(
      "kind == 1",
      ...compartmentNodes("e", 195),
      arrowNode([230, 130], [290, 130]),
      labelNode("progression", [260, 130], [0, -32]),
    ),
    arrowNode(["infectious + 35", 130], [420, 130]),
    labelNode("recovery", ["(infectious + 455) / 2", 130], [0, -32]),
    ...nodesWhen(
      "kind == 2",
      polylineNode([65, 108], [65, 35], [455, 35], [455, 75]),
      arrowNode([455, 75], [455, 108]),
      labelNode("vaccination", [260, 35], [0, -18]),
    ),
    ...nodesWhen(
      "kind == 3",
      polylineNode([455, 152], [455, 215], [65, 215], [65, 185]),
      arrowNode([65, 185], [65, 152]),
      labelNode("waning", [260, 215], [0, 24]),
    ),
    ...nodesWhen(
      "coefficients",
      readoutNode("[r0] = {round(beta / gamma, 3)}", [260, 215], [0, 65]),
      readoutNode("[betaLabel] = {beta} day⁻¹; [gammaLabel] = {gamma} day⁻¹", [260, 215], [0, 89]),
    ),
  ],
  "epidemiology epidemiological compartment SIR SEIR SIRS disease transmission infection exposed vaccination waning immunity R0",
);

/**
 * The templates are not exported one by one, so a new one defined here has to be added to this
 * list to be reachable from outside.
 */
export const populationFigures: readonly DrawingTemplate[] = [
  populationEcology,
  epidemicCompartments,
];
