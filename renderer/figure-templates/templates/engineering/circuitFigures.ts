/*
 * Defines four schematic circuits, each a battery loop drawn at fixed coordinates, and exports
 * them as one list. Symbols and wires are separate nodes that merely touch, so moving or rescaling
 * a symbol means moving the wire ends with it. The series and parallel figures build nodes for
 * each resistor label and use count to show the first few, with positions that are formulas of
 * count. The divider and the RC loop have a fixed layout. Voltages and currents are labels here
 * and are not computed.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  batterySymbolNode,
  capacitorSymbolPolylines,
  resistorLabels,
  resistorSymbolNode,
  resistorSymbolParameter,
  supplyLabels,
} from "../../kit/circuitSymbols.ts";
import { defineTemplate, labelDefinition, numberParameter } from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  circleNode,
  filledStyle,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  snapNode,
} from "../../kit/nodes.ts";

// Wires end where the symbols do: 50 times their scale from their middle.

const seriesCircuit = defineTemplate(
  "series-circuit",
  "Resistors in series",
  "Engineering",
  "A complete source-and-resistor loop using Tolvane’s circuit symbols. Labels and current direction are schematic; this is not a circuit solver.",
  [resistorSymbolParameter, numberParameter("count", "Resistors", 2, 4, 3, 1)],
  [...supplyLabels, ...resistorLabels],
  {
    pitch: "190 / count",
    // Half the length of a resistor
    reach: "72.5 / count",
    last: "85 + (count - 0.5) * pitch + reach",
  },
  [
    batterySymbolNode(),
    polylineNode([55, 80], [55, 60]),
    ...resistorLabels.flatMap(({ key }, index) => {
      // Each resistor sits in the middle of its own slot, and the slots share the 190 units from
      // 85 to 275. With three resistors the pitch is 63.3 and the middles are at 116.7, 180 and
      // 243.3.
      const x = `85 + ${index + 0.5} * pitch`;
      // The first wire comes from the battery corner, the later ones from the right end of the
      // resistor before. For three resistors reach is 24.2, so the second wire runs from 140.8 to
      // 155.8. The factor 72.5 in reach is 50 times the 1.45 of the symbol scale; change them
      // together.
      const wireStart = index === 0 ? 55 : `85 + ${index - 0.5} * pitch + reach`;
      return nodesWhen(
        `count > ${index}`,
        resistorSymbolNode([x, 60], "1.45 / count"),
        polylineNode([wireStart, 60], [`${x} - reach`, 60]),
        labelNode(key, [x, 60], [0, -20]),
      );
    }),
    polylineNode(["last", 60], [290, 60], [290, 175], [55, 175], [55, 140]),
    labelNode("voltage", [55, 110], [-26, 0]),
    arrowNode([135, 175], [90, 175]),
    labelNode("current", [110, 175], [0, 17]),
    snapNode([55, 60], [290, 60]),
  ],
  "electrical DC battery source series resistors",
);

/**
 * The rails keep their length from 55 to 165 for any count, since the first and last shown
 * branches land on their ends.
 */
const parallelCircuit = defineTemplate(
  "parallel-circuit",
  "Resistors in parallel",
  "Engineering",
  "A source feeding two to four parallel branches. Junction dots and connected terminals follow the selected branch count.",
  [resistorSymbolParameter, numberParameter("count", "Branches", 2, 4, 3, 1)],
  [...supplyLabels, ...resistorLabels],
  {},
  [
    batterySymbolNode(),
    polylineNode([55, 80], [55, 20], [260, 20], [260, 55]),
    polylineNode([55, 140], [55, 185], [110, 185], [110, 165]),
    polylineNode([110, 55], [110, 165]),
    polylineNode([260, 55], [260, 165]),
    ...resistorLabels.flatMap(({ key }, index) => {
      // Spreads the branches evenly over 110 units: two lie at 55 and 165, three at 55, 110 and
      // 165. The minimum count of 2 keeps the divisor above zero.
      const y = `55 + ${index} * 110 / (count - 1)`;
      // Hides the branches beyond the count, whose formula would put them below the rails. At
      // scale 0.6 a symbol reaches 30 to each side of 185, hence the wire ends at 155 and 215.
      return nodesWhen(
        `count > ${index}`,
        resistorSymbolNode([185, y], 0.6),
        polylineNode([110, y], [155, y]),
        polylineNode([215, y], [260, y]),
        labelNode(key, [260, y], [14, 0], "start"),
        filledStyle(circleNode([110, y], 2)),
        filledStyle(circleNode([260, y], 2)),
      );
    }),
    labelNode("voltage", [55, 110], [-26, 0]),
    arrowNode([72, 38], [104, 38]),
    labelNode("current", [85, 38], [0, 14]),
    snapNode([110, 55], [260, 55]),
  ],
  "electrical DC parallel branches resistors battery",
);

/**
 * Both resistors are turned upright at scale 0.5 and so reach 25 up and down: 50 to 100 and 120 to
 * 170. The tap at 110 is the middle of the wire between them.
 */
const voltageDivider = defineTemplate(
  "voltage-divider",
  "Voltage divider",
  "Engineering",
  "Two series resistors with an output tap referenced to the lower rail. Component values are editable labels; no output voltage is calculated.",
  [resistorSymbolParameter],
  [
    labelDefinition("input", "Vᵢₙ", "Input voltage"),
    labelDefinition("output", "Vₒᵤₜ", "Output voltage"),
    labelDefinition("r0", "R₁", "Upper resistor"),
    labelDefinition("r1", "R₂", "Lower resistor"),
  ],
  {},
  [
    batterySymbolNode(),
    polylineNode([55, 80], [55, 35], [220, 35], [220, 50]),
    resistorSymbolNode([220, 75], 0.5, Math.PI / 2),
    polylineNode([220, 100], [220, 120]),
    resistorSymbolNode([220, 145], 0.5, Math.PI / 2),
    polylineNode([220, 170], [220, 185], [55, 185], [55, 140]),
    filledStyle(circleNode([220, 110], 2.5)),
    polylineNode([220, 110], [285, 110]),
    circleNode([285, 110], 3),
    circleNode([285, 185], 3),
    polylineNode([220, 185], [282, 185]),
    labelNode("input", [55, 110], [-26, 0]),
    labelNode("r0", [220, 75], [-18, 0], "end"),
    labelNode("r1", [220, 145], [-18, 0], "end"),
    labelNode("output", [285, 145]),
    snapNode([220, 110], [285, 110], [285, 185]),
  ],
  "electrical potential divider output tap resistor network",
);

/**
 * The battery is centered at 120 here, 10 lower than in the other circuits, so its wires end at 90
 * and 150. The capacitor at scale 0.6 spans the same heights on the right.
 */
const rcCircuit = defineTemplate(
  "rc-circuit",
  "RC circuit",
  "Engineering",
  "A source, resistor and capacitor in series. The capacitor voltage and current labels can be edited for charging or discharging discussions.",
  [resistorSymbolParameter],
  [
    labelDefinition("voltage", "V", "Source voltage"),
    labelDefinition("resistor", "R", "Resistance"),
    labelDefinition("capacitor", "C", "Capacitance"),
    labelDefinition("current", "I", "Current"),
  ],
  {},
  [
    batterySymbolNode(55, 120),
    polylineNode([55, 90], [55, 50], [120, 50]),
    resistorSymbolNode([155, 50]),
    polylineNode([190, 50], [265, 50], [265, 90]),
    groupNode([265, 120], capacitorSymbolPolylines, Math.PI / 2, 0.6),
    polylineNode([265, 150], [265, 185], [55, 185], [55, 150]),
    labelNode("voltage", [55, 120], [-26, 0]),
    labelNode("resistor", [155, 50], [0, -20]),
    labelNode("capacitor", [265, 120], [23, 0]),
    arrowNode([80, 30], [110, 30]),
    labelNode("current", [95, 30], [0, -12]),
    snapNode([265, 90], [265, 150]),
  ],
  "electrical resistor capacitor charging discharging time constant",
);

/**
 * The templates are not exported one by one, so a new circuit has to be added to this list to be
 * used elsewhere.
 */
export const circuitFigures: readonly DrawingTemplate[] = [
  seriesCircuit,
  parallelCircuit,
  voltageDivider,
  rcCircuit,
];
