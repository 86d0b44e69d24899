/*
 * Draws four symbol sets with their bit labels, decision borders and an optional received point.
 * Symbols are prepared in amplitude units when the module loads, and signalPoint turns them into
 * pixel formulas with the derived unit and originY. The index in constellations is the kind number
 * that selects labels, nodes and borders. Rotation stays inside the formulas, so symbols and
 * borders turn together. The received point is marked and read out, but no symbol is decided for
 * it.
 */
import type { TemplateLabel, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { dashedStyle, labelNode, nodesWhen, polylineNode, withCondition } from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";

/** In phase to the right, quadrature upward; the mean energy of a constellation's symbols is 1. */
const signalPoint = (i: Formula, q: Formula): TemplatePoint => [
  `255 + unit * ${i}`,
  `originY - unit * ${q}`,
];

/** Neighbours differ in one bit. */
const getGrayCode = (index: number, digits: number): string =>
  (index ^ (index >> 1)).toString(2).padStart(digits, "0");

/**
 * One form for both families, so that symbolNodes can draw them alike.
 */
interface SignalSymbol {
  readonly bits: string;
  /**
   * In amplitude units, with q pointing up. A compound formula needs its own parentheses, since
   * signalPoint multiplies it by unit.
   */
  readonly place: readonly [i: Formula, q: Formula];
  /**
   * Kept apart from place and not multiplied by unit, with y pointing down.
   */
  readonly bitsOffset: TemplatePoint;
  /** Where the border to the next symbol ends; it begins at the origin. */
  readonly border?: readonly [i: Formula, q: Formula];
}

/** Evenly spaced on the circle. */
const getPhaseSymbols = (digits: number, turn = 0): readonly SignalSymbol[] => {
  const count = 2 ** digits;
  return Array.from({ length: count }, (_, index) => {
    // The turn of 45 sets the four symbols at 45, 135, 225 and 315 degrees when rotation is 0.
    const angle = `radians(rotation + ${turn + (360 * index) / count})`;
    // Half a step further on lies the border to the next symbol, at equal distance from both. For
    // four symbols the first one is at 45 + 45 = 90 degrees.
    const next = `radians(rotation + ${turn + (360 * (index + 0.5)) / count})`;
    // The code also closes around the circle: for eight symbols the last is 100 and the first 000.
    // The label lies 31 outward along the symbol's own direction, so it turns with the symbol; the
    // minus sign in y is there because the screen counts downward.
    return {
      bits: getGrayCode(index, digits),
      place: [`cos(${angle})`, `sin(${angle})`],
      bitsOffset: [`31 * cos(${angle})`, `4.55 - 31 * sin(${angle})`],
      border: [`1.12 * cos(${next})`, `1.12 * sin(${next})`],
    };
  });
};

/** A grid of four by four. */
const amplitudeSymbols = Array.from({ length: 16 }, (_, index): SignalSymbol => {
  // Row 0 is the lowest, since q points up. Index 6 is column 2, row 1, with the bits 11 and 01.
  const [column, row] = [index % 4, Math.floor(index / 4)];
  // The levels are -3, -1, 1 and 3, whose squares average 5 on each axis and 10 on both; dividing
  // by the root of 10 makes the mean energy 1. There is no border here, because the sectors are
  // squares and gridBorders draws them.
  return {
    bits: getGrayCode(column, 2) + getGrayCode(row, 2),
    place: [(2 * column - 3) / Math.sqrt(10), (2 * row - 3) / Math.sqrt(10)],
    bitsOffset: [0, -9],
  };
});

/** By the number of their kind. */
const constellations = [
  getPhaseSymbols(1),
  getPhaseSymbols(2, 45),
  getPhaseSymbols(3),
  amplitudeSymbols,
];

/**
 * Holds the kind as well as the index, because the labels of all four sets live in one list and
 * each set counts from 0. The definitions and the nodes both take their keys from here.
 */
const getBitsKey = (kind: number, index: number) => `bits${kind}n${index}`;

const bitLabels = constellations.flatMap((symbols, kind) =>
  shownFor(
    "kind",
    [kind],
    ...symbols.map(
      ({ bits }, index): TemplateLabel =>
        labelDefinition(getBitsKey(kind, index), bits, `Bit label ${bits}`),
    ),
  ),
);

/**
 * The kind in the condition is the same one that shownFor used for the labels.
 */
const symbolNodes = constellations.flatMap((symbols, kind) =>
  nodesWhen(
    `kind == ${kind}`,
    ...symbols.flatMap(({ bitsOffset, border, place }, index): readonly TemplateNode[] => {
      const at = signalPoint(...place);
      const bits = labelNode(getBitsKey(kind, index), at, bitsOffset, "middle", true);
      const borderLine =
        border && dashedStyle(polylineNode(signalPoint(0, 0), signalPoint(...border)));
      return [
        dotNode(at),
        withCondition("showBits", bits),
        ...(borderLine ? [withCondition("boundaries", borderLine)] : []),
      ];
    }),
  ),
);

/**
 * An axis on which a boundary lies isn't drawn, or that couldn't be seen. Of two symbols this is one axis,
 * at the given rotation; of four and sixteen it is both.
 */
const isBoundary = (rotationOfTwo: number) =>
  `boundaries && (kind == 3 || (kind == 1 && mod(rotation, 90) == 0)
    || (kind == 0 && rotation == ${rotationOfTwo}))`;

/**
 * The borders lie midway between the levels: -2 is between -3 and -1. They reach 1.2, past the
 * outermost symbols at about 0.95.
 */
const gridBorders = [-2, 0, 2].flatMap((level) => {
  const border = level / Math.sqrt(10);
  return [
    dashedStyle(polylineNode(signalPoint(border, -1.2), signalPoint(border, 1.2))),
    dashedStyle(polylineNode(signalPoint(-1.2, border), signalPoint(1.2, border))),
  ];
});

/**
 * With unit at its minimum of 100, the origin is at y 205 and the vertical axis runs from 85 to
 * 325, where the footer begins. The axis conditions take the rotation at which two symbols put
 * their border on that axis: 90 for the horizontal, 0 for the vertical. Eight symbols need no such
 * case: their borders start at 22.5 degrees, and rotation in steps of 5 brings none onto an axis.
 * The strokes of the received cross pass sums to signalPoint, hence the parentheses inside the
 * strings.
 */
export const digitalConstellations = defineSizedTemplate(
  540,
  470,
  "digital-constellations",
  "PSK and QAM constellations",
  "Digital communications",
  "BPSK, QPSK, 8-PSK and square 16-QAM symbol sets with unit mean symbol energy, editable cyclic/axis Gray bit labels, optional nearest-neighbor decision boundaries and a received-point marker. PSK rotation is applied to both symbols and decision sectors; 16-QAM uses levels ±1,±3 divided by √10. Spacing expands to preserve fixed-size native bit labels. Decision lines are ideal equal-prior AWGN boundaries; no channel, bit-error estimator or waveform/eye-diagram simulation.",
  [
    choiceParameter("kind", "Constellation", ["BPSK", "QPSK", "8-PSK", "16-QAM"], 1),
    choiceParameter("showBits", "Bit labels", ["Hidden", "Shown"], 1),
    choiceParameter("boundaries", "Decision boundaries", ["Hidden", "Shown"], 1),
    ...shownFor(
      "kind",
      [0, 1, 2],
      numberParameter("rotation", "PSK rotation (degrees)", 0, 90, 0, 5),
    ),
    choiceParameter("received", "Received point", ["Hidden", "Shown"]),
    ...shownFor(
      "received",
      [1],
      numberParameter("rx", "Received in-phase coordinate", -1.3, 1.3, 0.6, 0.1),
      numberParameter("ry", "Received quadrature coordinate", -1.3, 1.3, 0.45, 0.05),
    ),
  ],
  [
    labelDefinition("i", "I", "In-phase axis"),
    labelDefinition("q", "Q", "Quadrature axis"),
    textLabelDefinition("energy", "Mean symbol energy = 1", "Normalization caption"),
    labelDefinition("receivedLabel", "Rx", "Received-coordinate caption"),
    ...bitLabels,
  ],
  {
    // Pixels for each unit of amplitude: the bits of a full grid need more room.
    unit: "max(100, (kind == 3 ? 5.2 : 3.8) * fontSize / scale)",
    originY: "145 + 0.6 * unit",
    footer: "originY + 1.2 * unit",
  },
  [
    withCondition(`!(${isBoundary(90)})`, polylineNode(signalPoint(-1.2, 0), signalPoint(1.2, 0))),
    withCondition(`!(${isBoundary(0)})`, polylineNode(signalPoint(0, -1.2), signalPoint(0, 1.2))),
    ...symbolNodes,
    ...nodesWhen("kind == 3 && boundaries", ...gridBorders),
    // The bits of a symbol may stand where an axis ends.
    labelNode(
      "i",
      signalPoint(1.2, 0),
      ["kind == 3 ? 8 : -5", "kind == 3 ? 4.55 : 20"],
      "start",
      true,
    ),
    labelNode(
      "q",
      signalPoint(0, 1.2),
      ["kind == 3 ? -5 : 8", "kind == 3 ? -7 : 8"],
      "start",
      true,
    ),
    ...nodesWhen(
      "received",
      polylineNode(
        signalPoint("(rx - 0.04)", "(ry - 0.04)"),
        signalPoint("(rx + 0.04)", "(ry + 0.04)"),
      ),
      polylineNode(
        signalPoint("(rx - 0.04)", "(ry + 0.04)"),
        signalPoint("(rx + 0.04)", "(ry - 0.04)"),
      ),
      readoutNode("[receivedLabel] = ({round(rx, 2)}, {round(ry, 2)})", [255, "footer"], [0, 66]),
    ),
    labelNode("energy", [255, "footer"], [0, 44]),
  ],
  "communication modulation BPSK QPSK PSK QAM constellation Gray code digital signal",
);
