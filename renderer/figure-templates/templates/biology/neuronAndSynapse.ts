/*
 * Draws one of three neuroscience diagrams, picked by the parameter `kind`: a neuron, a synapse or
 * an action potential. The node lists are plain constants built when the module loads, and the
 * template puts them side by side under one condition per kind. Strings such as "thresholdY"
 * inside the nodes are formulas that refer to the template's derived values, so those names must
 * match on both sides, as must the keys of labels and parameters.
 */
import type {} from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  cubicNode,
  ellipseCubicNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
} from "../../kit/nodes.ts";
import { axisArrowNodes, dotNode, tickNode } from "../../kit/plotNodes.ts";

/**
 * The parts meet by shared numbers: the cell body is centred at (100, 135) with radii 30 and 35,
 * so the axon's two lines start at its right edge, x = 130, and run 3 above and 3 below the
 * centre. Myelin boxes are 27 wide at steps of 37, which leaves gaps of 10. Moving the body means
 * moving the axon and the inner ends of the dendrites too.
 */
const neuronNodes = [
  ellipseCubicNode(100, 135, 30, 35),
  circleNode([100, 135], 10),
  ...(
    [
      [45, 70, 80, 107],
      [30, 130, 70, 135],
      [45, 200, 80, 163],
    ] as const
  ).flatMap(([x, y, bodyX, bodyY]) => [
    polylineNode([x, y], [bodyX, bodyY]),
    polylineNode([x - 15, y - 10], [x, y], [x - 18, y + 12]),
  ]),
  polylineNode([130, 132], [315, 132]),
  polylineNode([130, 138], [315, 138]),
  ...[150, 187, 224, 261].map((x) => filledStyle(rectangleNode(x, 123, 27, 24), 0.15)),
  ...[100, 135, 170].map((y) => polylineNode([315, 135], [345, y], [360, y])),
  arrowNode([180, 102], [250, 102]),
  labelNode("dendrites", [45, 35]),
  labelNode("soma", [100, 230], [0, 14]),
  labelNode("axon", [215, 70]),
  labelNode("myelin", [215, 195]),
  labelNode("terminal", [345, 215]),
];

/**
 * The cleft is the space between the presynaptic edge at y = 140 and the postsynaptic membrane at
 * y = 195. Vesicles alternate between y = 78 and y = 110; with radius 11 the lower ones end at
 * 121, still inside the terminal.
 */
const synapseNodes = [
  polylineNode([55, 45], [55, 115], [85, 140], [235, 140], [265, 115], [265, 45]),
  polylineNode([55, 195], [265, 195]),
  polylineNode([55, 205], [265, 205]),
  ...[95, 145, 195, 225].map((x, vesicle) => circleNode([x, 78 + 32 * (vesicle % 2)], 11)),
  ...[0, 1, 2, 3, 4].flatMap((receptor) => {
    // Receptors stand at x = 95, 125, 155, 185 and 215, each with a transmitter dot above it. The
    // dot of receptor 3 is at (185, 168), where the pointer of the "transmitter" label begins, so
    // a new spacing here needs a new pointer.
    const x = 95 + 30 * receptor;
    return [
      dotNode([x, 155 + 13 * (receptor % 2)], 2.5),
      polylineNode([x - 5, 184], [x - 5, 195], [x + 5, 195], [x + 5, 184]),
    ];
  }),
  arrowNode([295, 120], [295, 190]),
  labelNode("pre", [155, 20]),
  labelNode("post", [155, 245]),
  labelNode("cleft", [310, 177], [12, 0], "start", true),
  auxiliaryPolylineNode([185, 168], [295, 90]),
  labelNode("transmitter", [310, 90], [12, 0], "start", true),
];

/**
 * Each cubic starts at the point where the one before it ends, so a shared point must be changed
 * in both. Rest stays at y = 190, the peak at 65 and the undershoot at 210; the voltage parameters
 * move only the threshold. The tick texts for −55 and rest are pushed apart by −7 and 7 because
 * the two heights can be close: about 6 units at rest −60 and peak 50.
 */
const actionPotentialNodes = [
  ...axisArrowNodes([50, 230], 335, 35),
  labelNode("voltage", [50, 20]),
  labelNode("time", [335, 230], [10, 4.55], "start", true),
  auxiliaryPolylineNode([50, "thresholdY"], [325, "thresholdY"]),
  labelNode("threshold", [325, "thresholdY"], [12, 0], "start", true),
  cubicNode(
    [
      [50, 190],
      [100, 190],
      [120, 195],
      [140, "thresholdY"],
    ],
    [
      [140, "thresholdY"],
      [150, 100],
      [150, 65],
      [165, 65],
    ],
    [
      [165, 65],
      [188, 65],
      [190, 210],
      [225, 210],
    ],
    [
      [225, 210],
      [255, 210],
      [260, 190],
      [325, 190],
    ],
  ),
  tickNode(-55, [50, "thresholdY"], [-10, -7], "end"),
  tickNode("rest", [50, 190], [-10, 7], "end"),
  tickNode("peak", [50, 65], [-10, 4.55], "end"),
  labelNode("rise", [115, 230], [0, 32]),
  labelNode("fall", [295, 230], [0, "staggerCaptions ? 56 : 32"]),
];

/**
 * With rest −70 and peak 30, `thresholdY` is 190 − 125 · 15 / 100 = 171.25. Rest ends at −60 and
 * peak begins at 20, so the divisor is at least 80 and the threshold lies above rest.
 * `staggerCaptions` compares an estimate of half of both caption widths with 180, the distance
 * between their anchors at x = 115 and 295; when they would touch, "fall" drops to a lower line.
 */
export const neuronAndSynapse = defineSizedTemplate(
  470,
  325,
  "neuroscience",
  "Neurons, synapses and action potentials",
  "Neuroscience",
  "Schematic neuron, chemical synapse and illustrative action-potential waveform. Presynaptic vesicles release transmitter across a cleft toward postsynaptic receptors. Waveform controls set rest/peak voltage; threshold is −55 mV and the undershoot is below rest. Time/shape are illustrative, not a Hodgkin–Huxley model, recording or anatomical reconstruction.",
  [
    choiceParameter("kind", "Diagram", ["Neuron", "Chemical synapse", "Action potential"]),
    ...shownFor(
      "kind",
      [2],
      numberParameter("rest", "Resting potential (mV)", -80, -60, -70, 5),
      numberParameter("peak", "Peak potential (mV)", 20, 50, 30, 5),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("dendrites", "Dendrites"),
      textLabelDefinition("soma", "Cell body"),
      textLabelDefinition("axon", "Axon"),
      textLabelDefinition("myelin", "Myelin"),
      textLabelDefinition("terminal", "Terminals"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("pre", "Presynaptic"),
      textLabelDefinition("post", "Postsynaptic"),
      textLabelDefinition("cleft", "Synaptic cleft"),
      textLabelDefinition("transmitter", "Transmitter"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("voltage", "V (mV)", "Voltage axis"),
      labelDefinition("time", "t", "Time axis"),
      textLabelDefinition("threshold", "Threshold"),
      textLabelDefinition("rise", "Depolarization"),
      textLabelDefinition("fall", "Repolarization"),
    ),
  ],
  {
    // The wave rises from 190 to 65 whatever its voltages are.
    thresholdY: "190 - 125 * (-55 - rest) / (peak - rest)",
    staggerCaptions: "0.3 * (textLength(rise) + textLength(fall)) * textFontSize > 180 * scale",
  },
  [
    ...nodesWhen("kind == 0", ...neuronNodes),
    ...nodesWhen("kind == 1", ...synapseNodes),
    ...nodesWhen("kind == 2", ...actionPotentialNodes),
  ],
  "neuroscience neuron dendrite axon myelin chemical synapse transmitter action potential membrane voltage depolarization",
);
