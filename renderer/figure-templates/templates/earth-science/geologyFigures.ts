/*
 * Builds two figures, one of seismic waves and one of faults and folds, each with four views
 * chosen by `kind`. Small helpers return formula strings or ready nodes, and the template
 * definitions paste these into their node lists. The formulas refer by name to controls and
 * derived values such as `dip`, `throw` or `foldSign`, so renaming one means changing the strings
 * too, which the type checker won't catch. The y axis points down throughout: adding to y lowers a
 * point.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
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
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
} from "../../kit/nodes.ts";
import { axisArrowNodes, dotNode, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/** A particle of a wave that goes to the right; six make one wavelength. */
const particleNodes = Array.from({ length: 11 }, (_, index) => {
  // Neighbours are 60 degrees apart, so particle 6 repeats particle 0. The same swing shifts x for
  // kind 0 and y otherwise: at phase 45, particle 0 moves from (70, 130) to about (76.4, 130) or
  // (70, 144.1). Neighbouring swings differ by at most 1, so with a factor of 9 the 24-unit
  // spacing stays between 15 and 33 and the dots keep their order.
  const swing = `sin(${index} * π / 3 + radians(phase))`;
  return dotNode([
    `${70 + 24 * index} + (kind ? 0 : 9 * ${swing})`,
    `130 + (kind ? 20 * ${swing} : 0)`,
  ]);
});

/** The ground shakes from an arrival on, less and less. */
const pulse = (arrival: string, halfWaves: number, decay: number) =>
  `(u < ${arrival} ? 0 : exp(-${decay} * (u - ${arrival})) * sin(${halfWaves} * π * (u - ${arrival})))`;

/**
 * Because `duration` is 1.5 times `sTime`, S always lands two thirds along the trace, and
 * `distance` cancels out of both positions; it changes only the axis end and the readout. Distance
 * 60, vp 6 and vs 3.5 give 10 s and 17.14 s, so P is drawn at x 160 and S at 235. The vs range
 * ends at 4.5, below the vp minimum of 5, which keeps P first. The pulses sum to less than 1.5 in
 * size, holding the trace between y 80 and 200, above the axis at 205. In the travel-time view the
 * S line always ends at y 80 and P is scaled against it.
 */
const seismicWaves = defineSizedTemplate(
  440,
  370,
  "seismology",
  "Seismic waves, arrivals and travel times",
  "Seismology",
  "Longitudinal P and transverse S particle-motion schematics; an illustrative seismogram with physically placed arrivals; or homogeneous-medium travel-time lines. Distances are km and velocities km/s, with vP>vS throughout the controls. Arrival times equal distance/velocity. Trace pulse shape and amplitude are illustrative, not a recorded waveform, magnitude estimate or Earth ray-tracing/inversion model.",
  [
    choiceParameter("kind", "Diagram", [
      "P-wave motion",
      "S-wave motion",
      "Seismogram arrivals",
      "Travel times",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("phase", "Particle-motion phase (degrees)", 0, 360, 45, 15),
    ),
    ...shownFor(
      "kind",
      [2, 3],
      numberParameter("distance", "Source distance (km)", 20, 100, 60, 10),
      numberParameter("vp", "P velocity (km/s)", 5, 8, 6, 0.5),
      numberParameter("vs", "S velocity (km/s)", 3, 4.5, 3.5, 0.5),
    ),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("pMotion", "P: longitudinal motion")),
    ...shownFor("kind", [1], textLabelDefinition("sMotion", "S: transverse motion")),
    ...shownFor("kind", [0, 1], textLabelDefinition("propagation", "Propagation")),
    ...shownFor("kind", [2], textLabelDefinition("amplitude", "Amplitude")),
    ...shownFor(
      "kind",
      [3],
      textLabelDefinition("travel", "Travel time (s)"),
      textLabelDefinition("distanceAxis", "Distance (km)"),
    ),
    ...shownFor("kind", [2], labelDefinition("time", "t (s)", "Time axis")),
    ...shownFor(
      "kind",
      [2, 3],
      labelDefinition("p", "P", "P arrival"),
      labelDefinition("s", "S", "S arrival"),
      labelDefinition("tp", "t(P)", "P travel time"),
      labelDefinition("ts", "t(S)", "S travel time"),
    ),
  ],
  {
    pTime: "distance / vp",
    sTime: "distance / vs",
    duration: "1.5 * sTime",
    pAt: "pTime / duration",
    sAt: "sTime / duration",
  },
  [
    ...nodesWhen(
      "kind < 2",
      auxiliaryPolylineNode([55, 130], [335, 130]),
      ...particleNodes,
      arrowNode([100, 205], [280, 205]),
      labelNode("propagation", [185, 205], [0, 28]),
    ),
    ...nodesWhen(
      "kind == 0",
      labelNode("pMotion", [185, 30]),
      arrowNode([160, 80], [210, 80], true),
    ),
    ...nodesWhen(
      "kind == 1",
      labelNode("sMotion", [185, 30]),
      arrowNode([185, 55], [185, 100], true),
    ),
    ...nodesWhen(
      "kind == 2",
      labelNode("amplitude", [55, 10], [0, 0], "start", true),
      labelNode("time", [185, 205], [0, 43]),
      sampleNode("u", 0, 1, [
        "55 + 270 * u",
        `140 - 40 * (0.5 * ${pulse("pAt", 20, 18)} + ${pulse("sAt", 14, 12)})`,
      ]),
      auxiliaryPolylineNode(["55 + 270 * pAt", 85], ["55 + 270 * pAt", 205]),
      auxiliaryPolylineNode(["55 + 270 * sAt", 85], ["55 + 270 * sAt", 205]),
      labelNode("p", ["55 + 270 * pAt", 85], [-10, 0], "end", true),
      labelNode("s", ["55 + 270 * sAt", 85], [10, 0], "start", true),
    ),
    ...nodesWhen(
      "kind == 3",
      labelNode("travel", [55, 10], [0, 0], "start", true),
      labelNode("distanceAxis", [185, 205], [0, 43]),
      polylineNode([55, 205], [325, "205 - 125 * pTime / sTime"]),
      polylineNode([55, 205], [325, 80]),
      labelNode("p", [325, "205 - 125 * pTime / sTime"], [12, 15], "start", true),
      labelNode("s", [325, 80], [12, -15], "start", true),
    ),
    ...nodesWhen(
      "kind >= 2",
      ...axisArrowNodes([55, 205], 335, 30),
      tickNode(0, [55, 205]),
      tickNode("round(kind == 2 ? duration : distance, 1)", [325, 205]),
      readoutNode("[tp] = {round(pTime, 2)} s; [ts] = {round(sTime, 2)} s", [185, 205], [0, 72]),
    ),
  ],
  "seismology geophysics earthquake primary secondary P S waves particle motion arrivals seismogram travel time",
);

/**
 * Gives the fault's x at height `y`, on a line through (150, 40) that runs right as it goes down.
 * At dip 60, y 70 gives about 167.3. `y` is wrapped in parentheses so that a sum can be passed in,
 * but the result is a bare sum: callers may append `+ 20`, yet must add parentheses before
 * multiplying it.
 */
const faultX = (y: Formula) => `150 + (${y} - 40) / tan(radians(dip))`;

/** One layer, on both sides of the fault; the right side is the one that hangs over it. */
const layerBlocks = [70, 115, 160].flatMap((top, unit) => {
  // Gives 0.06, 0.14 and 0.22 from top to bottom; both halves of a layer use the same value, so
  // they can be matched across the fault.
  const opacity = 0.06 + 0.08 * unit;
  // The tops are also 45 apart, so each layer ends exactly where the next begins. Change both
  // together, or gaps or overlaps appear.
  const bottom = top + 45;
  // These stay strings because `throw` is known only when the formulas are evaluated. For the top
  // layer, a throw of 25 gives 95 and 140, and -25 gives 45 and 90.
  const [movedTop, movedBottom] = [`(${top} + throw)`, `(${bottom} + throw)`];
  // Each block takes its slanted edge from `faultX` at its own heights, so the shifted right block
  // still meets the fault line without a gap: at dip 60 and throw 25 its top corner moves from x
  // 167.3 to 181.8. Both outlines repeat their first point to close the shape. The label sits in
  // the left block, which `throw` does not move.
  return [
    filledStyle(
      polylineNode(
        [55, top],
        [faultX(top), top],
        [faultX(bottom), bottom],
        [55, bottom],
        [55, top],
      ),
      opacity,
    ),
    filledStyle(
      polylineNode(
        [faultX(movedTop), movedTop],
        [355, movedTop],
        [355, movedBottom],
        [faultX(movedBottom), movedBottom],
        [faultX(movedTop), movedTop],
      ),
      opacity,
    ),
    labelNode(`unit${unit}`, [85, top + 22], [0, 4.55], "middle", true),
  ];
});

/**
 * A bell-shaped shift centred on x 205, the middle of the drawn span 55 to 355. As 7225 is 85
 * squared, the shift falls to about 37% at 85 units from the centre. With amplitude 35 it is 35 at
 * the crest, 12.9 at x 120 and 1.6 at the ends; a `foldSign` of -1 turns it upwards into an arch.
 */
const foldY = (x: Formula) => `foldSign * amplitude * exp(-(${x} - 205)^2 / 7225)`;

/**
 * `upper` and `lower` swap for the reverse fault, which turns both slip arrows round without
 * separate nodes: the right one points down for kind 0 and up for kind 1, the left one opposite.
 * Both ends lie on `faultX` plus or minus 20, so the arrows stay parallel to the fault at any dip.
 * In the fold views all four boundaries get the same shift at a given x, so they stay 42 apart
 * vertically and cannot cross. The labels use the shift at x 75 to stay within their layers.
 */
const faultsAndFolds = defineSizedTemplate(
  420,
  330,
  "structural-geology",
  "Faults, folds and geological sections",
  "Structural geology",
  "Three labeled stratigraphic units offset by a right-dipping normal/reverse fault, or smoothly layered anticline/syncline sections. Normal-fault hanging wall (right block) moves down; reverse-fault hanging wall moves up. Dip is a geometric section angle and throw is a drawing-coordinate displacement, not a measured length. Fold curves are controlled schematic layers; no balanced-section reconstruction, tectonic stress inversion or stereonet solver.",
  [
    choiceParameter("kind", "Structure", [
      "Normal fault",
      "Reverse fault",
      "Anticline",
      "Syncline",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("dip", "Fault dip (degrees)", 50, 75, 60, 1),
      numberParameter("displacement", "Vertical throw (drawing units)", 10, 35, 25, 1),
    ),
    ...shownFor(
      "kind",
      [2, 3],
      numberParameter("amplitude", "Fold amplitude (drawing units)", 20, 50, 35, 1),
    ),
  ],
  [
    textLabelDefinition("unit0", "A", "Upper unit"),
    textLabelDefinition("unit1", "B", "Middle unit"),
    textLabelDefinition("unit2", "C", "Lower unit"),
  ],
  {
    throw: "kind == 1 ? -displacement : displacement",
    foldSign: "kind == 2 ? -1 : 1",
    // Beside the fault the blocks slide past one another.
    upper: "kind ? 155 : 100",
    lower: "kind ? 100 : 155",
  },
  [
    ...nodesWhen(
      "kind < 2",
      ...layerBlocks,
      polylineNode([faultX(30), 30], [faultX(265), 265]),
      arrowNode([`${faultX("upper")} + 20`, "upper"], [`${faultX("lower")} + 20`, "lower"]),
      arrowNode([`${faultX("lower")} - 20`, "lower"], [`${faultX("upper")} - 20`, "upper"]),
    ),
    ...nodesWhen(
      "kind >= 2",
      ...[0, 1, 2].map((unit) =>
        labelNode(
          `unit${unit}`,
          [75, `${102 + 42 * unit} + ${foldY(75)}`],
          [0, 4.55],
          "middle",
          true,
        ),
      ),
      ...[80, 122, 164, 206].map((y) => sampleNode("x", 55, 355, ["x", `${y} + ${foldY("x")}`])),
    ),
  ],
  "geology stratigraphy cross section normal reverse fault hanging wall throw dip anticline syncline fold sedimentary",
);

/**
 * Waves come first, then faults and folds; a further figure defined here reaches importers only
 * once it is added to this list.
 */
export const geologyFigures: readonly DrawingTemplate[] = [seismicWaves, faultsAndFolds];
