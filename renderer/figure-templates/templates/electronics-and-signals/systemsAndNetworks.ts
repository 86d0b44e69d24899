/*
 * Defines four wide drawing templates: energy bands, digital timing and states, network layouts,
 * and convolution with first-order responses. In each, the kind index selects the nodes to draw,
 * while derived values supply sizes shared by the shapes, arrows and labels around them. The
 * energy template splits an input of 100 into useful, heat and lost shares that add up to the
 * whole: fractions 0.4 and 0.6 give 40, 36 and 24 with cogeneration, or 24, 0 and 76 in two
 * stages. The timing and network templates enlarge their spacing with the text size, so fixed
 * offsets and formulas must stay in step.
 */
import type { DrawingTemplate, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  arrowNode,
  circleNode,
  dashedStyle,
  filledStyle,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
} from "../../kit/nodes.ts";
import {
  axisFrameNodes,
  axisTicksX,
  axisTickTextY,
  axisX,
  axisY,
  columnArrowNode,
  columnX,
  curvedArrowNodes,
  defineWideTemplate,
  labelReadoutRow,
  namedCircleNodes,
  textLabelValues,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// Energy, bits and signals on their way through a system.

const energyFlowBalances = defineWideTemplate(
  "energy-flow-balances",
  "Proportional energy-flow balances",
  "Energy engineering",
  "Normalized conserved-width energy streams. Input is 100 units; useful output is eta, losses 1-eta. Cogeneration splits the remainder into useful heat and waste. Two-stage conversion has useful fraction eta1*eta2 and combined losses. Band widths, not areas or lengths, encode flow. Not measured national energy data or an unrestricted Sankey layout engine.",
  [
    choiceParameter("kind", "Construction", [
      "Useful output and losses",
      "Cogeneration: work, heat and waste",
      "Two-stage net conversion",
    ]),
    numberParameter("efficiency", "Useful fraction / stage 1 η", 0.1, 0.9, 0.4, 0.1),
    numberParameter("secondary", "Heat recovery / stage 2 fraction", 0.1, 0.9, 0.6, 0.1),
  ],
  [
    textLabelDefinition("input", "Input"),
    textLabelDefinition("work", "Useful output"),
    ...shownFor("kind", [1], textLabelDefinition("heat", "Useful heat")),
    textLabelDefinition("waste", "Losses"),
    labelDefinition("useful", "Useful"),
    ...shownFor("kind", [1], labelDefinition("heatValue", "Heat")),
    labelDefinition("lost", "Losses"),
  ],
  {
    useful: "kind == 2 ? efficiency * secondary : efficiency",
    heat: "kind == 1 ? (1 - efficiency) * secondary : 0",
    lost: "1 - useful - heat",
    // Bands are as wide as their share of the input, which has 100.
    u: "100 * useful",
    h: "100 * heat",
    w: "100 * lost",
  },
  [
    filledStyle(rectangleNode(70, 100, 180, 100), 0.12),
    arrowNode([95, 150], [220, 150]),
    labelNode("input", [70, 150], [-20, 4], "end"),
    filledStyle(rectangleNode(250, 100, 200, "u"), 0.2),
    polylineNode([450, "100 + u / 2"], [480, 60]),
    labelNode("work", [480, 60], [18, 4], "start"),
    ...nodesWhen(
      "kind == 1",
      filledStyle(rectangleNode(250, "100 + u", 200, "h"), 0.08),
      polylineNode([450, "100 + u + h / 2"], [480, 235]),
      labelNode("heat", [480, 235], [18, 4], "start"),
      valueReadoutRow("heatValue", "h", 2),
    ),
    filledStyle(rectangleNode(250, "100 + u + h", "w", "200 - u - h"), 0.3),
    labelNode("waste", ["250 + w / 2", 300], [0, 30]),
    valueReadoutRow("useful", "u", 1),
    valueReadoutRow("lost", "w", 3),
  ],
  "Sankey energy flow conservation efficiency cogeneration loss heat balance",
);

/**
 * Where a signal changes, in half periods of the clock; it begins low. The first of three signals
 * is on row 0.
 */
const signalNode = (row: number, ...changes: readonly number[]): TemplateNode => {
  // Each half period is 42 units wide, and a high level lies 30 units above a low one. In the
  // string, the interpolated row is this function's argument, while the bare row is the template's
  // derived row height.
  const at = (time: number, level: number): TemplatePoint => [
    85 + 42 * time,
    `${90 - 30 * level} + ${row} * row`,
  ];
  // Each change adds two points at the same x, the level before and the level after, which draws a
  // vertical edge. The level comes from the parity of the index, so times must ascend and stay
  // within 0 to 8. Changes at 3 and 7 give low until 3, high until 7, then low to the end. With a
  // change at 8, as on the clock, the closing point merely repeats the last one.
  return polylineNode(
    at(0, 0),
    ...changes.flatMap((time, index) => [at(time, index % 2), at(time, (index + 1) % 2)]),
    at(8, changes.length % 2),
  );
};

/**
 * Y 75 is halfway between the low level at 90 and the high level at 60, so the name is centred on
 * its trace.
 */
const signalLabelNode = (labelKey: string, row: number) =>
  labelNode(labelKey, [85, `75 + ${row} * row`], [-20, 4], "end");

/**
 * The clock starts low and changes at every whole time, so its odd changes are the rising ones.
 * The guide lines, the flip-flop output and the low counter bit all use this list; it has to agree
 * with the clock's own change times.
 */
const risingEdges = [1, 3, 5, 7];

/**
 * The traces are fixed data, not simulated, so a change to one must be carried through by hand. D
 * flips half a unit before each rising edge, at 0.5, 2.5, 4.5 and 6.5; the edges therefore read 1,
 * 0, 1, 0 and Q changes at every one. In the counter, the low bit flips at each edge and the high
 * bit at 3 and 7, when the low bit falls, so the count runs 0, 1, 2, 3, 0. The state view draws a
 * closed cycle from state0 through state1 and state2 back to state0.
 */
const sequentialDigital = defineWideTemplate(
  "sequential-digital",
  "Digital timing and sequential state machines",
  "Digital systems",
  "Positive-edge D-flip-flop timing with Q initially zero, two-bit binary count on the same clock edges, or a three-state Moore cycle. Data changes precede clock edges; Q changes only at rising edges. Ideal zero-delay logic: no setup/hold violations, metastability or waveform simulation. State labels show state/output; each directed transition is one clock event.",
  [
    choiceParameter("kind", "Construction", [
      "D flip-flop timing",
      "Two-bit counter timing",
      "Three-state Moore cycle",
    ]),
  ],
  [
    ...shownFor("kind", [0, 1], labelDefinition("clock", "CLK")),
    ...shownFor("kind", [0], labelDefinition("data", "D"), labelDefinition("output", "Q")),
    ...shownFor("kind", [1], labelDefinition("low", "Q₀"), labelDefinition("high", "Q₁")),
    ...shownFor("kind", [0, 1], textLabelDefinition("time", "Time")),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("state0", "S0 / 0"),
      textLabelDefinition("state1", "S1 / 1"),
      textLabelDefinition("state2", "S2 / 0"),
      textLabelDefinition("event", "Each arrow: one clock event"),
    ),
  ],
  {
    ...textLabelValues,
    col: "max(200, 9 * textFontSize / scale)",
    row: "max(100, 4 * textFontSize / scale)",
    radius: "max(38, 3 * tem)",
  },
  [
    ...nodesWhen(
      "kind < 2",
      signalNode(0, 1, 2, 3, 4, 5, 6, 7, 8),
      signalLabelNode("clock", 0),
      ...risingEdges.map((time) =>
        dashedStyle(polylineNode([85 + 42 * time, 45], [85 + 42 * time, "110 + 2 * row"])),
      ),
      labelNode("time", [255, "120 + 2 * row"], [0, 25]),
    ),
    ...nodesWhen(
      "kind == 0",
      signalNode(1, 0.5, 2.5, 4.5, 6.5),
      signalLabelNode("data", 1),
      signalNode(2, ...risingEdges),
      signalLabelNode("output", 2),
    ),
    ...nodesWhen(
      "kind == 1",
      signalNode(1, ...risingEdges),
      signalLabelNode("low", 1),
      signalNode(2, 3, 7),
      signalLabelNode("high", 2),
    ),
    ...nodesWhen(
      "kind == 2",
      ...namedCircleNodes("state0", [100, 90]),
      ...namedCircleNodes("state1", [columnX(1), 90]),
      ...namedCircleNodes("state2", [columnX(0.5), "90 + 1.8 * row"]),
      columnArrowNode(0, 90, "radius"),
      ...curvedArrowNodes(
        [columnX(1), "95 + radius"],
        [columnX(1), "90 + row"],
        [columnX(1), "90 + 1.8 * row"],
        ["105 + col / 2 + radius", "90 + 1.8 * row"],
      ),
      ...curvedArrowNodes(
        ["95 + col / 2 - radius", "90 + 1.8 * row"],
        [100, "90 + 1.8 * row"],
        [100, "90 + row"],
        [100, "95 + radius"],
      ),
      labelNode("event", [columnX(0.5), "90 + 1.8 * row + radius"], [0, 45]),
    ),
  ],
  "digital D flip flop clock timing counter Moore finite state machine sequential logic",
);

/** How many neurons each layer has. */
const layers = [3, 4, 2];

/**
 * Gives the vertical centres of one layer's neurons as formulas, spread evenly about y 170.
 * Circles and connection lines both call it, which keeps line ends level with the neurons.
 */
const getNeurons = (layer: number): readonly Formula[] => {
  // The fallback to 0 is needed because the drawing code asks for layer + 1 even at the last
  // layer. That request yields an empty list, so the output layer gets no outgoing lines.
  const count = layers[layer] ?? 0;
  // Subtracting half of count - 1 centres the column. Four neurons get offsets -1.5, -0.5, 0.5 and
  // 1.5, which at a step of 48 means y 98, 146, 194 and 242; three get -1, 0 and 1.
  return Array.from({ length: count }, (_, index) => `170 + ${index - (count - 1) / 2} * step`);
};

/**
 * Positions a block by its centre, whereas the rectangle starts from a corner, hence the half-size
 * subtractions. The formulas rely on boxWidth and boxHeight, so the template using it must derive
 * both values.
 */
const blockNodes = (labelKey: string, column: number, y: number): readonly TemplateNode[] => [
  rectangleNode(
    `${columnX(column)} - boxWidth / 2`,
    `${y} - boxHeight / 2`,
    "boxWidth",
    "boxHeight",
  ),
  insideLabelNode(labelKey, [columnX(column), y]),
];

/**
 * The dense view joins every neuron to every neuron of the next layer, 3 * 4 + 4 * 2 = 20 lines.
 * Its flow arrow at 170 - 2 * step clears the tallest layer, whose top neuron is at 170 - 1.5 *
 * step. In the residual view column 2 holds the sum circle instead of a block; the skip arrow
 * stops at y 170, 6 units short of the circle of radius 24 around y 200. Literal x formulas such
 * as 108 + layer * col sit beside columnX calls and must follow the same column spacing.
 */
const neuralNetworkLayouts = defineWideTemplate(
  "neural-network-layouts",
  "Neural-network and residual-block layouts",
  "Machine learning",
  "Editable schematic 3-4-2 dense network, input-convolution-pooling-dense chain, or a residual block y=F(x)+x. Connection lines in the dense network denote weights, not inferred importance; no training or data-dependent architecture generation. Block sizes are schematic, not tensor dimensions. The residual sum has matching input/output dimensions by assumption.",
  [
    choiceParameter("kind", "Architecture", [
      "Dense 3–4–2 network",
      "Convolution and pooling chain",
      "Residual block",
    ]),
  ],
  [
    textLabelDefinition("input", "Input"),
    ...shownFor("kind", [0], textLabelDefinition("hidden", "Hidden")),
    textLabelDefinition("output", "Output"),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("conv", "Conv"),
      textLabelDefinition("pool", "Pool"),
      textLabelDefinition("dense", "Dense"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("function", "F(x)"),
      textLabelDefinition("skip", "Identity skip"),
      labelDefinition("sum", "+"),
    ),
    ...shownFor("kind", [0], textLabelDefinition("flow", "Signal flow")),
  ],
  {
    ...textLabelValues,
    col: "max(190, 9 * textFontSize / scale)",
    boxWidth: "max(130, 7 * tem)",
    boxHeight: "max(65, 4 * tem)",
    step: "max(48, 2.2 * tem)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...layers.flatMap((_, layer) => [
        ...getNeurons(layer).map((y) => circleNode([columnX(layer), y], 7)),
        ...getNeurons(layer).flatMap((y) =>
          getNeurons(layer + 1).map((nextY) =>
            polylineNode([`108 + ${layer} * col`, y], [`92 + ${layer + 1} * col`, nextY]),
          ),
        ),
      ]),
      ...["input", "hidden", "output"].map((label, layer) =>
        labelNode(label, [columnX(layer), "170 + 2 * step"], [0, 30]),
      ),
      arrowNode([100, "170 - 2 * step"], [columnX(2), "170 - 2 * step"]),
      labelNode("flow", [columnX(1), "170 - 2 * step"], [0, -25]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...["input", "conv", "pool", "dense"].flatMap((label, column) =>
        blockNodes(label, column, 170),
      ),
      ...[0, 1, 2].map((column) => columnArrowNode(column, 170, "boxWidth / 2")),
    ),
    ...nodesWhen(
      "kind == 2",
      ...blockNodes("input", 0, 200),
      ...blockNodes("function", 1, 200),
      ...blockNodes("output", 3, 200),
      circleNode([columnX(2), 200], 24),
      insideLabelNode("sum", [columnX(2), 200]),
      columnArrowNode(0, 200, "boxWidth / 2"),
      arrowNode(["105 + col + boxWidth / 2", 200], ["70 + 2 * col", 200]),
      arrowNode(["130 + 2 * col", 200], ["95 + 3 * col - boxWidth / 2", 200]),
      polylineNode([100, "200 - boxHeight / 2"], [100, 40], [columnX(2), 40]),
      arrowNode([columnX(2), 40], [columnX(2), 170]),
      labelNode("skip", [columnX(1), 40], [0, -25]),
    ),
  ],
  "neural network MLP dense CNN convolution pooling residual skip machine learning architecture",
);

/**
 * Fixes one lag window for both pulses. The shifted pulse spans shift - 1 to shift, so the allowed
 * shifts from -0.5 to 2.5 keep it between -1.5 and 2.5, inside the window. The axis ticks repeat
 * the same two limits and must change with them.
 */
const lagX = (lag: Formula) => axisX(lag, -1.5, 3);

/**
 * The overlap is the right end, min(1, shift), minus the left end, max(0, shift - 1): shift 0.5
 * gives 0.5, shift 1 gives 1 and shift 1.5 gives 0.5. The outer max turns the negative result for
 * separated pulses, such as -0.5 at shift 2.5, into 0. The first-order curves are plotted against
 * t / τ, so their shape does not depend on the time constant; it enters only the h(t) readout,
 * where a selected time of 1 and a constant of 2 s give about 0.184 /s.
 */
const convolutionResponse = defineWideTemplate(
  "convolution-response",
  "Convolution overlap and system responses",
  "Signals and systems",
  "Unit-width rectangular pulses convolve to y(t)=max[0,min(1,t)-max(0,t-1)]. The overlap view shows f(tau) and shifted h(t-tau). Other views show h(t)*tau=exp(-t/tau) or the unit-step response 1-exp(-t/tau) of an ideal causal first-order low-pass system. No arbitrary convolution, numerical filtering or startup delay.",
  [
    choiceParameter("kind", "Construction", [
      "Moving rectangular-pulse overlap",
      "First-order impulse response",
      "First-order step response",
    ]),
    numberParameter("shift", "Pulse shift t", -0.5, 2.5, 1, 0.25),
    numberParameter("time", "Selected t / τ", 0, 4, 1, 0.25),
    numberParameter("constant", "Time constant τ (s)", 0.5, 3, 1, 0.5),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      labelDefinition("lag", "τ"),
      labelDefinition("pulse", "Amplitude"),
      labelDefinition("overlap", "y(t)"),
    ),
    ...shownFor("kind", [1, 2], labelDefinition("time", "t / τ")),
    ...shownFor("kind", [1], labelDefinition("impulse", "τ h(t)")),
    ...shownFor("kind", [2], labelDefinition("step", "s(t)")),
    ...shownFor("kind", [1], labelDefinition("physical", "h(t)")),
    ...shownFor("kind", [0], textLabelDefinition("legend", "Solid: f(τ); dashed: h(t−τ)")),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      ...axisFrameNodes("lag", "pulse"),
      filledStyle(
        polylineNode(
          [lagX(0), 270],
          [lagX(0), 130],
          [lagX(1), 130],
          [lagX(1), 270],
          [lagX(0), 270],
        ),
        0.12,
      ),
      dashedStyle(
        polylineNode(
          [lagX("shift - 1"), 270],
          [lagX("shift - 1"), 100],
          [lagX("shift"), 100],
          [lagX("shift"), 270],
        ),
      ),
      ...axisTicksX([-1, 0, 1, 2, 3], -1.5, 3),
      valueReadoutRow("overlap", "max(0, min(1, shift) - max(0, shift - 1))"),
      labelReadoutRow("legend", 1),
    ),
    ...nodesWhen(
      "kind > 0",
      sampleNode("t", 0, 5, [axisX("t", 0, 5), axisY("kind == 1 ? exp(-t) : 1 - exp(-t)")]),
      ...axisTicksX([0, 1, 3, 5], 0, 5),
      axisTickTextY(1, 80),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("time", "impulse"),
      valueReadoutRow("physical", "exp(-time) / constant", 0, " /s"),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisFrameNodes("time", "step"),
      valueReadoutRow("step", "1 - exp(-time)"),
    ),
  ],
  "convolution pulse overlap impulse step response linear system low pass signals",
);

/**
 * Only templates listed here are exported from this module; the constants themselves are private.
 */
export const systemsAndNetworks: readonly DrawingTemplate[] = [
  energyFlowBalances,
  sequentialDigital,
  neuralNetworkLayouts,
  convolutionResponse,
];
