/*
 * Defines two templates, one for electrochemical analysis and one for operational-amplifier
 * circuits, and exports them as a list. Both pick their view by kind, draw on a fixed grid of
 * wires and put values into text with readout formulas. They share the capacitor symbol, and their
 * resistors follow a value named symbol, which is a constant in the first template and a parameter
 * in the second. Wires and symbols are separate nodes: a wire stops where the symbol begins, so
 * moving or resizing a symbol means moving the ends of its wires too.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import { capacitorSymbolPolylines, resistorSymbolNode } from "../../kit/circuitSymbols.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  dashedStyle,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, plotAxesNodes, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/**
 * Drawn at 0.6, like the resistors it stands beside or replaces, so the wires leave the same gap
 * of 30 on each side of the centre.
 */
const capacitorSymbolNode = (at: TemplatePoint) => groupNode(at, capacitorSymbolPolylines, 0, 0.6);

/** Electrodes in a beaker, from left to right. */
const electrodeNodes = ["working", "reference", "counter"].flatMap((electrode, index) => {
  // Gives 130, 205 and 280, all inside the beaker's walls at 75 and 340.
  const x = 130 + 75 * index;
  // The electrode's name doubles as its label key. The body spans 85 to 190, so it crosses the
  // surface line at 130 and ends above the bottom at 235.
  return [
    rectangleNode(x - 5, 85, 10, 105),
    polylineNode([x, 85], [x, 60]),
    labelNode(electrode, [x, 60], [0, -18]),
  ];
});

/** The current while the potential rises, or falls: the peak lies on either side of the middle. */
const voltammogramCurve = (peak: number, height: number) =>
  sampleNode("s", 0, 1, ["65 + 280 * s", `140 - ${height} * exp(-sharpness * (s - ${peak})^2)`]);

/**
 * The Nyquist view uses one scale for both axes, 280 pixels for rs + rct, so the arc is a true
 * semicircle and its right end is always at 345. With 15 and 80 ohms, x0 is about 109.2 and the
 * radius 117.9. The factor 1000000 converts µF to farads: 80 ohms and 20 µF give 99.47 Hz. The
 * lower limits of the parameters keep the divisors above zero. In the voltammetry view a height of
 * 64 puts the rising peak at (247, 76), and -64 puts the dashed one at (163, 204); at sharpness 18
 * a curve halves about 0.2 from its peak.
 */
const electrochemicalAnalysis = defineSizedTemplate(
  410,
  335,
  "electrochemical-analysis",
  "Voltammetry and impedance spectroscopy",
  "Electrochemistry",
  "A labeled three-electrode cell, a deliberately schematic cyclic-voltammetry pair with scan directions, and the exact ideal Rₛ+(Rct∥Cdl) Nyquist semicircle. CV peak curves illustrate annotation only and are not a reversible diffusion-limited current model. Nyquist uses −Im Z on the vertical axis, with high frequency at the left intercept; no Warburg, fitting or electrochemical kinetics solver.",
  [
    choiceParameter("kind", "View", [
      "Three-electrode cell",
      "Cyclic voltammetry schematic",
      "Ideal Randles Nyquist",
      "Randles equivalent circuit",
    ]),
    ...shownFor(
      "kind",
      [1],
      numberParameter("sharpness", "Schematic peak sharpness", 8, 30, 18, 1),
    ),
    ...shownFor(
      "kind",
      [2, 3],
      numberParameter("rs", "Solution resistance (Ω)", 5, 50, 15, 1),
      numberParameter("rct", "Charge-transfer resistance (Ω)", 20, 200, 80, 1),
      numberParameter("cdl", "Double-layer capacitance (µF)", 5, 100, 20, 1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("working", "WE", "Working electrode"),
      textLabelDefinition("reference", "RE", "Reference electrode"),
      textLabelDefinition("counter", "CE", "Counter electrode"),
      textLabelDefinition("electrolyte", "Electrolyte"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("schematic", "Schematic CV"),
      labelDefinition("potential", "E", "Potential axis"),
      labelDefinition("current", "i", "Current axis"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("real", "Re Z (Ω)", "Real impedance"),
      labelDefinition("imaginary", "−Im Z (Ω)", "Imaginary impedance"),
      labelDefinition("frequency", "f(max)", "Apex frequency"),
    ),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("rsLabel", "Rₛ", "Solution resistor"),
      labelDefinition("rctLabel", "Rct", "Charge-transfer resistor"),
      labelDefinition("cdlLabel", "Cdl", "Double-layer capacitor"),
    ),
  ],
  {
    // Resistors are drawn as rectangles.
    symbol: 0,
    total: "rs + rct",
    x0: "65 + 280 * rs / total",
    radius: "140 * rct / total",
  },
  [
    ...nodesWhen(
      "kind == 0",
      polylineNode([75, 95], [75, 235], [340, 235], [340, 95]),
      auxiliaryPolylineNode([75, 130], [340, 130]),
      ...electrodeNodes,
      labelNode("electrolyte", [205, 270]),
    ),
    ...nodesWhen(
      "kind == 1",
      arrowNode([65, 230], [65, 50]),
      arrowNode([65, 140], [355, 140]),
      voltammogramCurve(0.65, 64),
      dashedStyle(voltammogramCurve(0.35, -64)),
      arrowNode([110, 120], [150, 120]),
      arrowNode([300, 160], [260, 160]),
      labelNode("potential", [355, 140], [14, 4.55], "start", true),
      labelNode("current", [65, 50], [-18, 0], "end"),
      labelNode("schematic", [210, 275]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...plotAxesNodes("real", "imaginary"),
      sampleNode("a", 0, Math.PI, ["x0 + radius + radius * cos(a)", "215 - radius * sin(a)"]),
      tickNode("rs", ["x0", 242], [0, 4.55]),
      tickNode("total", [345, 242], [0, 4.55]),
      auxiliaryPolylineNode(["x0 + radius", 215], ["x0 + radius", "215 - radius"]),
      readoutNode(
        "[frequency] = {round(1000000 / (2 * π * rct * cdl), 2)} Hz",
        [210, 215],
        [0, 76],
      ),
    ),
    ...nodesWhen(
      "kind == 3",
      polylineNode([50, 140], [80, 140]),
      resistorSymbolNode([105, 140], 0.5),
      polylineNode([130, 140], [165, 140], [165, 90], [220, 90]),
      resistorSymbolNode([250, 90], 0.6),
      polylineNode([280, 90], [330, 90], [330, 190], [280, 190]),
      capacitorSymbolNode([250, 190]),
      polylineNode([220, 190], [165, 190], [165, 140]),
      polylineNode([330, 140], [365, 140]),
      dotNode([165, 140], 2),
      dotNode([330, 140], 2),
      labelNode("rsLabel", [105, 140], [0, -20]),
      labelNode("rctLabel", [250, 90], [0, -20]),
      labelNode("cdlLabel", [250, 190], [0, 34]),
    ),
  ],
  "cyclic voltammetry potentiostat reference counter working electrode EIS Randles Nyquist electrochemical impedance",
);

/**
 * The stub begins 15 above y, and a caller's wire has to end there: a wire down to 235 goes with y
 * 250, a resistor ending at 225 with y 240. The three bars are 20, 12 and 4 wide and 5 apart.
 */
const groundNodes = (x: number, y: number) => [
  polylineNode([x, y - 15], [x, y]),
  ...[10, 6, 2].map((half, line) =>
    polylineNode([x - half, y + 5 * line], [x + half, y + 5 * line]),
  ),
];

/**
 * Covers x from 50 to 125, where the caller's own wire goes on. At 0.5 the resistor takes 25 on
 * each side of its centre, which is why the lead stops at 75. The summing amplifier uses it twice,
 * at y 115 and 215.
 */
const inputResistorNodes = (y: number) => [
  polylineNode([50, y], [75, y]),
  resistorSymbolNode([100, y], 0.5),
];

/**
 * The triangle, the output and the start of the feedback path are common to all kinds. The
 * follower closes the loop with plain wire; the others leave a gap from 200 to 260 for a resistor
 * or capacitor. Kinds 0, 3 and 4 feed the minus input at y 115 and ground the plus input, while 1
 * and 2 feed the plus input at 165. In kind 1 that wire hops over the one to ground with an arc of
 * radius 7, so it breaks at 143 and 157. The three readouts share one place, and their conditions
 * don't overlap.
 */
const opAmpCircuits = defineSizedTemplate(
  430,
  355,
  "op-amp-circuits",
  "Operational-amplifier circuits",
  "Analog electronics",
  "Ideal negative-feedback inverting/non-inverting amplifiers, voltage follower, two-input inverting summer and inverting integrator. Gain coefficients use positive kΩ resistance values; integrator reports RC in ms for C in µF. The voltage follower has its signal on + and output feedback on −. Supply rails are omitted. These are topology/ideal-gain presets, not rail, bandwidth, stability or time-domain simulation.",
  [
    choiceParameter("kind", "Circuit", [
      "Inverting amplifier",
      "Non-inverting amplifier",
      "Voltage follower",
      "Summing amplifier",
      "Integrator",
    ]),
    choiceParameter("symbol", "Resistor symbol", ["Rectangle (IEC)", "Zigzag (ANSI)"]),
    ...shownFor(
      "kind",
      [0, 1, 3, 4],
      numberParameter("rin", "R₁ / ground resistor (kΩ)", 1, 100, 10, 1),
    ),
    ...shownFor("kind", [0, 1, 3], numberParameter("rf", "Feedback resistor (kΩ)", 1, 100, 20, 1)),
    ...shownFor("kind", [3], numberParameter("r2", "Second input resistor (kΩ)", 1, 100, 10, 1)),
    ...shownFor(
      "kind",
      [4],
      numberParameter("capacitance", "Feedback capacitor (µF)", 0.1, 10, 1, 0.1),
    ),
  ],
  [
    labelDefinition("input", "Vᵢₙ", "Input"),
    ...shownFor("kind", [3], labelDefinition("second", "V₂", "Second input")),
    labelDefinition("output", "Vₒᵤₜ", "Output"),
    labelDefinition("minus", "−", "Inverting input sign"),
    labelDefinition("plus", "+", "Non-inverting input sign"),
    ...shownFor("kind", [0, 1, 3, 4], labelDefinition("r1", "R₁", "Input / ground resistor")),
    ...shownFor("kind", [0, 1, 3], labelDefinition("rfLabel", "Rf", "Feedback resistor label")),
    ...shownFor("kind", [3], labelDefinition("r2Label", "R₂", "Second resistor label")),
    ...shownFor("kind", [4], labelDefinition("capLabel", "C", "Feedback capacitor label")),
    ...shownFor("kind", [0, 1, 2], labelDefinition("gain", "G", "Gain label")),
    ...shownFor(
      "kind",
      [3],
      labelDefinition("gain1", "G₁", "First gain coefficient"),
      labelDefinition("gain2", "G₂", "Second gain coefficient"),
    ),
    ...shownFor("kind", [4], labelDefinition("tau", "RC", "Integrator time constant")),
  ],
  {
    isInverting: "kind == 0 || kind > 2",
    hasFeedbackResistor: "kind < 2 || kind == 3",
  },
  [
    polylineNode([190, 70], [190, 210], [280, 140], [190, 70]),
    polylineNode([280, 140], [350, 140]),
    labelNode("minus", [212.5, 115], [0, 4.55], "middle", true),
    labelNode("plus", [212.5, 165], [0, 4.55], "middle", true),
    labelNode("output", [350, 140], [15, 4.55], "start", true),
    polylineNode([310, 140], [310, 60]),
    dotNode([310, 140], 2),
    withCondition("kind == 2", polylineNode([310, 60], [150, 60], [150, 115], [190, 115])),
    ...nodesWhen(
      "kind != 2",
      polylineNode([310, 60], [260, 60]),
      polylineNode([200, 60], [150, 60], [150, 115], [190, 115]),
      dotNode([150, 115], 2),
    ),
    ...nodesWhen(
      "hasFeedbackResistor",
      resistorSymbolNode([230, 60], 0.6),
      labelNode("rfLabel", [230, 60], [0, -20]),
    ),
    ...nodesWhen(
      "kind == 4",
      capacitorSymbolNode([230, 60]),
      labelNode("capLabel", [230, 60], [0, -20]),
    ),
    ...nodesWhen(
      "isInverting",
      ...inputResistorNodes(115),
      polylineNode([125, 115], [150, 115]),
      labelNode("r1", [100, 115], [0, -20]),
      labelNode("input", [50, 115], [-12, 4.55], "end", true),
      polylineNode([190, 165], [175, 165], [175, 235]),
      ...groundNodes(175, 250),
    ),
    ...nodesWhen(
      "kind == 1",
      polylineNode([50, 165], [143, 165]),
      // Over the wire to the ground
      arcNode([150, 165], 7, 180, 360),
      polylineNode([157, 165], [190, 165]),
      polylineNode([150, 115], [150, 175]),
      resistorSymbolNode([150, 200], 0.5, Math.PI / 2),
      labelNode("r1", [150, 200], [-18, 4.55], "end", true),
      ...groundNodes(150, 240),
    ),
    withCondition("kind == 2", polylineNode([50, 165], [190, 165])),
    withCondition("!isInverting", labelNode("input", [50, 165], [-12, 4.55], "end", true)),
    ...nodesWhen(
      "kind == 3",
      ...inputResistorNodes(215),
      polylineNode([125, 215], [150, 215], [150, 115]),
      labelNode("second", [50, 215], [-12, 4.55], "end", true),
      labelNode("r2Label", [100, 215], [0, -20]),
      readoutNode("[gain1] = {round(-rf / rin, 3)}; [gain2] = {round(-rf / r2, 3)}", [210, 310]),
    ),
    withCondition(
      "kind < 3",
      readoutNode(
        "[gain] = {round(kind == 2 ? 1 : kind == 1 ? 1 + rf / rin : -rf / rin, 3)}",
        [210, 310],
      ),
    ),
    withCondition("kind == 4", readoutNode("[tau] = {round(rin * capacitance, 3)} ms", [210, 310])),
  ],
  "op amp operational amplifier negative feedback inverting noninverting summer summing voltage follower buffer integrator",
);

/**
 * The two templates are reachable from outside through this list alone, so a further one has to be
 * added here to be seen. For the amplifiers, resistors of 10 and 20 kΩ read as gain -2 inverting
 * and 3 non-inverting; 10 kΩ with 1 µF reads as 10 ms, since kΩ times µF gives milliseconds
 * without a factor.
 */
export const electronicsFigures: readonly DrawingTemplate[] = [
  electrochemicalAnalysis,
  opAmpCircuits,
];
