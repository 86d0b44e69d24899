/*
 * Defines one drawing template for a beam with selectable supports, loads and reaction marks.
 * Choice indexes drive everything: they decide which inputs and labels are offered, and derived
 * flags and positions built from them decide which nodes are drawn and where. The beam runs from x
 * 45 to 275, and loads are placed along it as fractions. Reaction arrows have fixed directions and
 * lengths, since no forces are calculated.
 */
import type { TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
} from "../../kit/defineTemplate.ts";
import {
  arcNode,
  arrowNode,
  circleNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";

/** Where a fraction of the beam lies. */
const alongBeam = (fraction: string) => `45 + 230 * ${fraction}`;

/**
 * Draws a triangle with its tip on the beam's underside at y 120, standing on a ground line. The x
 * formula is inserted without brackets before adding offsets, so pass a plain name or a sum.
 */
const supportNodes = (x: string, isRoller: boolean): readonly TemplateNode[] => {
  // The roller circles reach down to y 145, so their ground line must be lower, at 147. Without
  // rollers it sits 3 units under the triangle's base at 138.
  const groundY = isRoller ? 147 : 141;
  // The triangle repeats its first point to close the outline.
  return [
    polylineNode([x, 120], [`${x} - 10`, 138], [`${x} + 10`, 138], [x, 120]),
    ...(isRoller ? [circleNode([`${x} - 5`, 142], 3), circleNode([`${x} + 5`, 142], 3)] : []),
    polylineNode([`${x} - 17`, groundY], [`${x} + 17`, groundY]),
  ];
};

/**
 * Spread into a parameter or label definition to offer it only for the given load indexes: 0
 * point, 1 distributed, 2 both, 3 moment. Reordering the load choices means updating these lists
 * along with hasPoint, hasDistributed and the load == 3 condition.
 */
const whenLoadIs = (...oneOf: readonly number[]) => ({ showWhen: { parameter: "load", oneOf } });
/**
 * Index 1 is the "Shown" choice; the drawing conditions test the same parameter by its truth
 * value.
 */
const whenReactionsShow = { showWhen: { parameter: "reactions", equals: 1 } };

/**
 * Start and end may be given in either order because left and right take their minimum and
 * maximum: start 0.7 with end 0.3 still gives 114 to 206, with arrows 92 / 8 = 11.5 apart.
 * Direction swaps tailY and tipY, so load arrows reverse while occupying the same span. When both
 * loads are present, pointY moves from 59 to 12 so that the point load rises above the distributed
 * one. A cantilever replaces the right-hand reaction with a fixed-end moment, and the overhanging
 * beam has its supports at 75 and 235, inside the beam's ends.
 */
export const beamLoads = defineTemplate(
  "beam-loads",
  "Beam supports and loads",
  "Engineering",
  "A schematic simply supported, cantilever or overhanging beam. Place point loads, uniform distributed loads and applied moments. Load arrows and reaction arrows are annotations; reactions, stress and deflection are not solved.",
  [
    choiceParameter("supports", "Supports", [
      "Pin and roller",
      "Cantilever: fixed left",
      "Overhanging beam",
    ]),
    choiceParameter("load", "Loading", [
      "Point load",
      "Uniform distributed load",
      "Point + distributed load",
      "Applied moment",
    ]),
    {
      ...numberParameter("position", "Point/moment position (fraction of beam)", 0.15, 0.85, 0.5),
      ...whenLoadIs(0, 2, 3),
    },
    {
      ...numberParameter("start", "Distributed load start (fraction of beam)", 0, 0.7, 0.15),
      ...whenLoadIs(1, 2),
    },
    {
      ...numberParameter("end", "Distributed load end (fraction of beam)", 0.3, 1, 0.85),
      ...whenLoadIs(1, 2),
    },
    choiceParameter("direction", "Load direction", [
      "Downward / clockwise",
      "Upward / counterclockwise",
    ]),
    choiceParameter("reactions", "Reaction annotations", ["Hidden", "Shown"]),
  ],
  [
    { ...labelDefinition("force", "F", "Point load"), ...whenLoadIs(0, 2) },
    { ...labelDefinition("distributed", "w", "Distributed load"), ...whenLoadIs(1, 2) },
    { ...labelDefinition("moment", "M", "Applied moment"), ...whenLoadIs(3) },
    labelDefinition("length", "L", "Beam length"),
    { ...labelDefinition("distance", "a", "Load position"), ...whenLoadIs(0, 2) },
    { ...labelDefinition("reactionA", "R₁", "Left vertical reaction"), ...whenReactionsShow },
    { ...labelDefinition("reactionB", "R₂", "Right vertical reaction"), ...whenReactionsShow },
    {
      ...labelDefinition("fixedMoment", "Mₐ", "Fixed-end reaction moment"),
      ...whenReactionsShow,
    },
  ],
  {
    cantilever: "supports == 1",
    ax: "supports == 2 ? 75 : 45",
    bx: "supports == 2 ? 235 : 275",
    loadX: alongBeam("position"),
    left: alongBeam("min(start, end)"),
    right: alongBeam("max(start, end)"),
    tailY: "direction ? 113 : 35",
    tipY: "direction ? 35 : 113",
    hasPoint: "load == 0 || load == 2",
    hasDistributed: "load == 1 || load == 2",
    // Above the distributed load
    pointY: "hasDistributed ? 12 : 59",
  },
  [
    polylineNode([45, 116], [275, 116], [275, 120], [45, 120], [45, 116]),
    ...nodesWhen("!cantilever", ...supportNodes("ax", false), ...supportNodes("bx", true)),
    ...nodesWhen(
      "cantilever",
      polylineNode([45, 90], [45, 145]),
      ...[0, 1, 2, 3, 4, 5].map((stroke) =>
        polylineNode([45, 94 + 9 * stroke], [37, 100 + 9 * stroke]),
      ),
    ),
    ...nodesWhen(
      "hasPoint",
      arrowNode(["loadX", "direction ? 113 : pointY"], ["loadX", "direction ? pointY : 113"]),
      labelNode("force", ["loadX", "hasDistributed ? 14 : 68"], [16, 0]),
    ),
    ...nodesWhen(
      "hasDistributed",
      polylineNode(["left", "tailY"], ["right", "tailY"]),
      {
        type: "repeat",
        index: "arrow",
        from: 0,
        to: 9,
        values: { arrowX: "left + (right - left) * arrow / 8" },
        nodes: [arrowNode(["arrowX", "tailY"], ["arrowX", "tipY"])],
      },
      labelNode("distributed", ["left + (right - left) * (hasPoint ? 0.2 : 0.5)", 35], [0, -13]),
    ),
    ...nodesWhen(
      "load == 3",
      arcNode(["loadX", 84], 21, 25, 310),
      withCondition("!direction", arrowNode(["loadX + 11", 66], ["loadX + 13.5", 68])),
      withCondition("direction", arrowNode(["loadX + 16", 94], ["loadX + 19", 93])),
      labelNode("moment", ["loadX", 57], [0, -10]),
    ),
    ...nodesWhen(
      "reactions",
      arrowNode(["ax", 175], ["ax", 150]),
      labelNode("reactionA", ["ax", 168], [-20, 0]),
    ),
    ...nodesWhen(
      "reactions && !cantilever",
      arrowNode(["bx", 175], ["bx", 153]),
      labelNode("reactionB", ["bx", 168], [20, 0]),
    ),
    ...nodesWhen(
      "reactions && cantilever",
      arcNode([45, 120], 28, 100, 240),
      arrowNode([27, 98], [31, 96]),
      labelNode("fixedMoment", [24, 93], [-5, -9]),
    ),
    arrowNode([45, 196], [275, 196], true),
    labelNode("length", [160, 196], [0, 17]),
    ...nodesWhen(
      "hasPoint",
      arrowNode([45, 167], ["loadX", 167], true),
      labelNode("distance", ["(45 + loadX) / 2", 167], [0, -9]),
    ),
  ],
  "engineering statics structures beam pin roller cantilever distributed load point force moment support",
);
