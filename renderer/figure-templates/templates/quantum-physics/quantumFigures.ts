/*
 * Builds three templates for circuits, stationary waves and occupation statistics, each choosing
 * its nodes by `kind`. Circuits are laid out with numbers when the module loads: each wire is cut
 * around its gates, and controlled gates are laid over finished wires. The other two mostly pass
 * formula text, in which derived values such as `energyY`, `tProb` or `ymax` are computed once and
 * then shared by curves, guides and readouts. Helpers that return formula text rely on those
 * names, so renaming a parameter or derived value means changing the strings as well.
 */
import type { DrawingTemplate, SampleNode, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import {
  axisArrowNodes,
  dotNode,
  readoutNode,
  tickLeftNode,
  tickNode,
} from "../../kit/plotNodes.ts";

/**
 * One horizontal qubit line. The gates must be listed from left to right without overlapping,
 * because the wire's pieces are paired by index and not sorted. An empty list gives one unbroken
 * piece.
 */
interface Wire {
  /**
   * Key of a label that the template defines, such as "q0", not the text shown.
   */
  readonly qubit: string;
  readonly y: number;
  /** The labels of its gates, by the place of their middle. */
  readonly gates: readonly (readonly [label: string, x: number])[];
}

/**
 * The width hangs on the position, not on the label: 205 is where the single-qubit preset puts its
 * rotation gate, whose longer text needs the room. Moving that gate makes its box narrow, and
 * another gate put at 205 becomes wide.
 */
const gateWidth = (x: number) => (x === 205 ? 100 : 36);

/** A wire runs from 50 to 365 and stops at its gates; behind it is a meter, or more wire. */
function wireNodes({ gates, qubit, y }: Wire): readonly TemplateNode[] {
  // Every piece after the first starts at the right edge of a gate. Gates at 110, 205 and 295 give
  // starts 50, 128, 255, 313 and ends 92, 155, 277, 365, so the pieces are 50–92, 128–155, 255–277
  // and 313–365.
  const starts = [50, ...gates.map(([, x]) => x + gateWidth(x) / 2)];
  // Both lists have one entry more than there are gates, so each start finds its end and the
  // fallback below isn't reached.
  const ends = [...gates.map(([, x]) => x - gateWidth(x) / 2), 365];
  // With or without a meter the line ends at 430. The meter's box fills 365 to 401 and a pair of
  // lines, 2 above and 2 below the wire, goes on from there; otherwise a single line covers the
  // whole stretch.
  return [
    ...starts.map((start, index) => polylineNode([start, y], [ends[index] ?? 365, y])),
    labelNode(qubit, [50, y], [-12, 4.55], "end", true),
    ...gates.flatMap(([label, x]) => [
      rectangleNode(x - gateWidth(x) / 2, y - 21, gateWidth(x), 42),
      insideLabelNode(label, [x, y]),
    ]),
    ...nodesWhen(
      "measurement",
      rectangleNode(365, y - 18, 36, 36),
      arcNode([383, y + 7], 11, 180, 360),
      arrowNode([383, y + 7], [391, y - 7]),
      polylineNode([401, y - 2], [430, y - 2]),
      polylineNode([401, y + 2], [430, y + 2]),
    ),
    withCondition("!measurement", polylineNode([365, y], [430, y])),
  ];
}

/**
 * The link ends at the target's centre, where it meets the cross inside the circle. Control and
 * target are heights and must equal the `y` of two wires, or the symbol floats beside them.
 * Nothing cuts the wires here, so `x` has to be clear of gate boxes.
 */
const controlledNotNodes = (
  x: number,
  control: number,
  target: number,
): readonly TemplateNode[] => [
  polylineNode([x, control], [x, target]),
  dotNode([x, control]),
  circleNode([x, target], 11),
  polylineNode([x - 11, target], [x + 11, target]),
  polylineNode([x, target - 11], [x, target + 11]),
];

/**
 * The heights given to the controlled gates repeat those of the wires, so move both together. In
 * the three-qubit circuit the second control sits at 135, the target of the first, and further
 * right at 300 instead of 220: the order in time is read from left to right. A label's `kind` list
 * has to cover each preset whose wires or gates use it.
 */
const quantumCircuits = defineSizedTemplate(
  460,
  280,
  "quantum-circuits",
  "Quantum circuit presets",
  "Quantum information",
  "Left-to-right gate schematics: a single-qubit gate sequence, Bell preparation (H then CNOT) and GHZ preparation (H then chained CNOTs). Filled control dots and ⊕ targets use standard controlled-X notation. Optional meters terminate quantum wires in double classical wires. Labels are editable; no state-vector simulation or hardware mapping.",
  [
    choiceParameter("kind", "Circuit", ["Single-qubit gates", "Bell pair", "Three-qubit GHZ"], 1),
    choiceParameter("measurement", "Measurement", ["Hidden", "Shown"], 1),
  ],
  [
    labelDefinition("q0", "q₀", "Qubit 0"),
    ...shownFor("kind", [1, 2], labelDefinition("q1", "q₁", "Qubit 1")),
    ...shownFor("kind", [2], labelDefinition("q2", "q₂", "Qubit 2")),
    labelDefinition("h", "H", "Hadamard gate"),
    ...shownFor(
      "kind",
      [0],
      labelDefinition("rotation", "Rz(θ)", "Rotation gate"),
      labelDefinition("x", "X", "Pauli-X gate"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      ...wireNodes({
        qubit: "q0",
        y: 125,
        gates: [
          ["h", 110],
          ["rotation", 205],
          ["x", 295],
        ],
      }),
    ),
    ...nodesWhen(
      "kind == 1",
      ...wireNodes({ qubit: "q0", y: 80, gates: [["h", 110]] }),
      ...wireNodes({ qubit: "q1", y: 180, gates: [] }),
      ...controlledNotNodes(220, 80, 180),
    ),
    ...nodesWhen(
      "kind == 2",
      ...wireNodes({ qubit: "q0", y: 55, gates: [["h", 110]] }),
      ...wireNodes({ qubit: "q1", y: 135, gates: [] }),
      ...wireNodes({ qubit: "q2", y: 215, gates: [] }),
      ...controlledNotNodes(220, 55, 135),
      ...controlledNotNodes(300, 135, 215),
    ),
  ],
  "quantum information qubits gates Hadamard controlled NOT CNOT Bell entanglement GHZ measurement circuit",
);

/** A piece of a wave function. Waves are drawn about the line of their energy. */
const waveNode = (from: number, to: number, x: string, wave: string): SampleNode =>
  sampleNode("s", from, to, [x, `energyY - 22 * ${wave}`]);

/**
 * Energy ratios from 0.2 to 0.8 keep `k` and `kap` above zero, so no quotient divides by zero. The
 * potential top is always drawn at 75, and a ratio of 0.5 puts `energyY` at 140. In scattering
 * views `s` counts lengths L from the first edge. At the barrier, both pieces equal transmitted *
 * cosh at s = 0 and transmitted at s = 1, with equal slopes. V = 1, ratio 0.5 and L = 0.5 give kl
 * ≈ 1.811 and T ≈ 0.101. Below 0.0001 four decimals would lose the value, hence millionths.
 */
const waveMechanics = defineSizedTemplate(
  400,
  365,
  "quantum-wave-mechanics",
  "Quantum wells, steps and tunneling",
  "Quantum mechanics",
  "Electron in an infinite 1D well, a semi-infinite step with E<V, or a finite square barrier with E<V. The box energy is 0.37603 n²/L² eV for L in nm. Scattering uses exact stationary matching, unit incident amplitude and the real part at a chosen phase; curves are vertically offset at E, not additional energy. The finite-barrier transmission includes interface reflections. No arbitrary-potential solver or wave-packet dynamics.",
  [
    choiceParameter("kind", "Potential", ["Infinite well", "Potential step", "Finite barrier"]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("level", "Well quantum number n", 1, 4, 2, 1),
      numberParameter("wellWidth", "Well width L (nm)", 0.5, 2, 1, 0.1),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("height", "Potential height V (eV)", 0.5, 2, 1, 0.1),
      numberParameter("energyRatio", "Energy / potential height", 0.2, 0.8, 0.5, 0.05),
      numberParameter("width", "Scattering length L (nm)", 0.2, 1, 0.5, 0.05),
    ),
  ],
  [
    labelDefinition("position", "x", "Position axis"),
    labelDefinition("energy", "E", "Energy guide"),
    ...shownFor("kind", [1, 2], labelDefinition("potential", "V", "Potential height")),
    ...shownFor("kind", [0], labelDefinition("widthLabel", "L", "Width")),
    labelDefinition("psi", "Re ψ", "Wavefunction caption"),
    ...shownFor("kind", [1, 2], labelDefinition("transmission", "T", "Transmission probability")),
    ...shownFor("kind", [0], labelDefinition("wellEnergy", "Eₙ", "Well energy")),
    textLabelDefinition("offset", "Wavefunction offset at E"),
  ],
  {
    // In electron volts and nanometres, for an electron
    energyValue: "height * energyRatio",
    k: "5.12317 * sqrt(energyValue)",
    kap: "5.12317 * sqrt(height - energyValue)",
    kl: "kap * width",
    sinh: "(exp(kl) - exp(-kl)) / 2",
    cosh: "(exp(kl) + exp(-kl)) / 2",
    tProb: "1 / (1 + height^2 * sinh^2 / (4 * energyValue * (height - energyValue)))",
    isTiny: "kind == 2 && tProb < 0.0001",
    transmitted: "sqrt(tProb)",
    stepAmplitude: "2 * k / sqrt(k^2 + kap^2)",
    energyY: "kind == 0 ? 125 : 205 - 130 * energyRatio",
  },
  [
    arrowNode([45, 205], [345, 205]),
    labelNode("position", [345, 205], [12, 4.55], "start", true),
    ...nodesWhen(
      "kind == 0",
      polylineNode([80, 45], [80, 205], [300, 205], [300, 45]),
      auxiliaryPolylineNode([80, "energyY"], [300, "energyY"]),
      waveNode(0, 1, "80 + 220 * s", "sin(π * level * s)"),
      readoutNode(
        "[wellEnergy] = {round(0.37603 * level^2 / wellWidth^2, 4)} eV; [widthLabel] = {wellWidth} nm",
        [185, 205],
        [0, 72],
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      polylineNode([55, 205], [180, 205], [180, 75], [335, 75]),
      // The pieces meet with the same height and slope.
      waveNode(
        -1,
        0,
        "180 + 125 * s",
        "stepAmplitude * (cos(k * width * s) - kap / k * sin(k * width * s))",
      ),
      waveNode(0, 1.2, "180 + 125 * s", "stepAmplitude * exp(-kl * s)"),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode([55, 205], [140, 205], [140, 75], [240, 75], [240, 205], [335, 205]),
      waveNode(
        -0.85,
        0,
        "140 + 100 * s",
        "transmitted * (cosh * cos(k * width * s) - kap / k * sinh * sin(k * width * s))",
      ),
      waveNode(0, 1, "140 + 100 * s", "transmitted * (exp(kl * (s - 1)) + exp(kl * (1 - s))) / 2"),
      waveNode(1, 1.95, "140 + 100 * s", "transmitted * cos(k * width * (s - 1))"),
    ),
    ...nodesWhen(
      "kind > 0",
      auxiliaryPolylineNode([55, "energyY"], [335, "energyY"]),
      labelNode("potential", [335, 75], [0, -15]),
      withCondition(
        "!isTiny",
        readoutNode("[transmission] = {kind == 1 ? 0 : round(tProb, 4)}", [185, 205], [0, 69]),
      ),
      withCondition(
        "isTiny",
        readoutNode("[transmission] = {round(1000000 * tProb, 2)} × 10⁻⁶", [185, 205], [0, 69]),
      ),
    ),
    labelNode("energy", [55, "energyY"], [-12, 0], "end", true),
    labelNode("psi", [185, 25]),
    labelNode("offset", [185, 205], [0, 45]),
  ],
  "quantum electron wavefunction stationary Schrodinger box barrier step tunneling transmission",
);

/** Particles in a state at (E - μ) / kT₀ = x. No exponent is positive, so none grows too large. */
const occupation = `(kind == 1
  ? (x < 0 ? 1 : exp(-x / temperature)) / (1 + exp(-abs(x) / temperature))
  : exp(-x / temperature) / (1 - exp(-x / temperature)))`;

/**
 * `occupation` reads `x`, `kind` and `temperature` by name, so the curves must be sampled over a
 * variable called x. At temperature 1 the Bose curve starts at x = 0.3 with 1 / (exp(0.3) - 1) ≈
 * 2.858, which is also `ymax`: it begins exactly at the upper tick, 55. Nearer to zero it would
 * grow without bound. The Fermi curve passes 0.5 at x = 0, where the dashed step falls. For
 * Boltzmann, a gap of 0.8 gives the probabilities 0.574, 0.258, 0.116 and 0.052.
 */
const statisticalMechanics = defineSizedTemplate(
  410,
  365,
  "statistical-mechanics",
  "Boltzmann, Fermi–Dirac and Bose–Einstein",
  "Statistical mechanics",
  "Four nondegenerate equally spaced levels with normalized Boltzmann probabilities, or ideal Fermi–Dirac/Bose–Einstein mean occupations. Continuous modes use x=(E−μ)/(kT₀), k the Boltzmann constant, and adjustable T/T₀. Fermi mode includes the zero-temperature step. Bose mode plots x≥0.3 and rescales its vertical axis to the actual occupation there, avoiding the divergent endpoint. No density-of-states integral or condensate calculation.",
  [
    choiceParameter("kind", "Distribution", [
      "Boltzmann populations",
      "Fermi–Dirac",
      "Bose–Einstein",
    ]),
    ...shownFor("kind", [0], numberParameter("gap", "Level spacing Δ / kT", 0.2, 2, 0.8, 0.1)),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("temperature", "Temperature T / T₀", 0.2, 2, 1, 0.1),
    ),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("probability", "Probability")),
    ...shownFor("kind", [1, 2], textLabelDefinition("occupation", "Mean occupation")),
    ...shownFor("kind", [0], labelDefinition("energy", "E / Δ", "Discrete energy axis")),
    ...shownFor(
      "kind",
      [1, 2],
      labelDefinition("x", "(E − μ)/(kT₀)", "Continuous energy axis"),
      labelDefinition("temperatureLabel", "T / T₀", "Temperature annotation"),
    ),
    ...shownFor("kind", [0], labelDefinition("gapLabel", "Δ / kT", "Level spacing annotation")),
    ...shownFor("kind", [1], textLabelDefinition("zero", "Dashed: T = 0")),
  ],
  {
    weight0: 1,
    weight1: "exp(-gap)",
    weight2: "exp(-2 * gap)",
    weight3: "exp(-3 * gap)",
    partition: "weight0 + weight1 + weight2 + weight3",
    ymax: "kind == 2 ? 1 / (exp(0.3 / temperature) - 1) : 1",
  },
  [
    ...axisArrowNodes([55, 205], 335, 30),
    tickLeftNode(0, [55, 205]),
    tickLeftNode("round(ymax, 2)", [55, 55]),
    ...nodesWhen(
      "kind == 0",
      labelNode("probability", [55, 10], [0, 0], "start", true),
      ...[0, 1, 2, 3].flatMap((level) => {
        // Formula text, evaluated with the figure's values; the name is put together from `level`,
        // so it needs a derived `weight0` to `weight3`. Probability 1 would be 150 high and reach
        // the upper tick. At a gap of 0.8 the first bar is about 86 high.
        const height = `150 * weight${level} / partition`;
        // Bars are 30 wide and 70 apart, so 95 + 70 * level is the middle of each, shared by tick
        // and number. The bar's top is 205 minus its height, since y grows downwards.
        return [
          filledStyle(rectangleNode(80 + 70 * level, `205 - ${height}`, 30, height), 0.15),
          tickNode(level, [95 + 70 * level, 205]),
          textNode(
            `round(weight${level} / partition, 3)`,
            [95 + 70 * level, `205 - ${height}`],
            "",
            [0, -14],
            0.65,
          ),
        ];
      }),
      labelNode("energy", [185, 205], [0, 43]),
      readoutNode("[gapLabel] = {gap}", [185, 205], [0, 72]),
    ),
    ...nodesWhen(
      "kind == 1",
      auxiliaryPolylineNode([55, 55], [185, 55], [185, 205], [315, 205]),
      sampleNode("x", -5, 5, ["185 + 26 * x", `205 - 150 * ${occupation}`]),
      ...[-4, 0, 4].map((x) => tickNode(x, [185 + 26 * x, 205])),
      readoutNode("[temperatureLabel] = {temperature}; [zero]", [185, 205], [0, 72]),
    ),
    ...nodesWhen(
      "kind == 2",
      sampleNode("x", 0.3, 5, ["55 + 52 * x", `205 - 150 * ${occupation} / ymax`]),
      ...[0, 2, 4].map((x) => tickNode(x, [55 + 52 * x, 205])),
      readoutNode("[temperatureLabel] = {temperature}", [185, 205], [0, 72]),
    ),
    ...nodesWhen(
      "kind > 0",
      labelNode("occupation", [55, 10], [0, 0], "start", true),
      labelNode("x", [185, 205], [0, 43]),
    ),
  ],
  "statistical mechanics Boltzmann populations partition function Fermi Dirac Bose Einstein occupation temperature chemical potential",
);

export const quantumFigures: readonly DrawingTemplate[] = [
  quantumCircuits,
  waveMechanics,
  statisticalMechanics,
];
