/*
 * Builds five views of the sun, earth and moon as lists of nodes and joins them into one template,
 * where the position of a view in the list is its kind number. The plain functions at the top
 * compute outlines once, when the module loads; formulas in strings are left for what depends on a
 * parameter, such as the observer's place. Shading relies on where the sun stands: nightNode
 * darkens the left half of a disc, so it fits views with the sun on the right. The eclipse views
 * put the sun on the left and use fixed shadow polygons instead.
 */
import type { Expression, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelsShownForKinds,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  answerBlankNode,
  labelInstanceNode,
  lessonPresetParameter,
  onlyInWorkedExample,
  textNode,
} from "../../kit/lessonPreset.ts";
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  darkStyle,
  dashedStyle,
  filledStyle,
  labelNode,
  litStyle,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";

// Seen from above the north pole, so everything turns counterclockwise.

type Place = readonly [x: number, y: number];

/**
 * The index is the phase number used throughout: in the option list, the label keys, the
 * conditions and the angles. One step is 45 degrees of orbit, so the order and the count of eight
 * can't change alone.
 */
const phases = [
  "New moon",
  "Waxing crescent",
  "First quarter",
  "Waxing gibbous",
  "Full moon",
  "Waning gibbous",
  "Last quarter",
  "Waning crescent",
];

/**
 * Keeps the place and the offset apart, so that a caption can hang at a distance from the point it
 * names.
 */
const insideLabel = (key: string, at: TemplatePoint, offset: TemplatePoint) =>
  labelNode(key, at, offset, "middle", true);

const sunNodes = ([x, y]: Place, radius: number): readonly TemplateNode[] => [
  filledStyle(circleNode([x, y], radius), 0.05),
  insideLabel("sun", [x, y], [0, 4.55]),
];

/** From the top through the left to the bottom: the side away from a sun on the right. */
const leftHalf = ([x, y]: Place, radius: number): readonly Place[] =>
  Array.from({ length: 33 }, (_, step) => {
    // Y grows downward, so -90 degrees is the top. Step 16 gives -180 degrees, the left end, and
    // step 32 gives -270 degrees, the bottom.
    const angle = -Math.PI / 2 - (Math.PI * step) / 32;
    return [x + radius * Math.cos(angle), y + radius * Math.sin(angle)];
  });

const nightNode = (center: Place, radius: number) => {
  const edge = leftHalf(center, radius);
  // The half circle ends at the bottom, so its first point is repeated to close the outline along
  // the vertical border between light and dark.
  return darkStyle(polylineNode(...edge, ...edge.slice(0, 1)), 0.35);
};

/**
 * What is dark of the moon's disc on the northern half of the earth: a half at the rim, and what
 * lies between it and the border of the light, half an ellipse.
 */
function darkPart(phase: number, [x, y]: Place, radius: number): readonly Place[] {
  // While the moon waxes (phases 0 to 3) the dark rim is on the left, afterwards on the right. The
  // dx values from leftHalf are zero or negative, so subtracting side * dx with side -1 keeps them
  // on the left and with 1 mirrors them.
  const side = phase < 4 ? -1 : 1;
  // The width of the half ellipse as a share of the radius, where a positive value bulges to the
  // right. Phase 1 gives 0.707: with radius 25 at x 420 the dark part runs from 395 to about 437.7
  // and leaves a thin crescent on the right. Phase 2 gives 0, a straight border, and phase 3 gives
  // -0.707, which leaves a thin dark strip on the left.
  const border = -side * Math.cos((phase * Math.PI) / 4);
  const rim = leftHalf([0, 0], radius).map(([dx, dy]): Place => [x - side * dx, y + dy]);
  const light = leftHalf([0, 0], radius).map(([dx, dy]): Place => [x - border * dx, y + dy]);
  // The rim runs from top to bottom, so the border has to run back up; in the same direction the
  // outline would cross itself. Both curves meet at the top, which closes the shape without a
  // repeated point.
  return [...rim, ...light.toReversed()];
}

/**
 * All eight phases are computed up front, each under its own condition. At phase 4 the rim and the
 * border coincide and the dark part has no area, so it is left out.
 */
const phaseNodes = phases.flatMap((_, phase) => {
  const angle = (phase * Math.PI) / 4;
  // The minus sign turns the orbit counterclockwise on a y axis that points down. Phase 0 is at
  // (233, 130), between earth and sun; phase 2 is at (155, 52), above the earth; phase 4 is at
  // (77, 130), on the far side.
  const moon: Place = [155 + 78 * Math.cos(angle), 130 - 78 * Math.sin(angle)];
  const seen: Place = [420, 130];
  return nodesWhen(
    `phase == ${phase}`,
    litStyle(circleNode(moon, 12)),
    nightNode(moon, 12),
    // Above a moon beside the earth it would stand on the orbit.
    phase % 4 === 0
      ? labelNode("moon", [moon[0] - 14, 116], [0, 0], "end", true)
      : insideLabel("moon", moon, [0, phase >= 5 ? 24 : -20]),
    litStyle(circleNode(seen, 25)),
    ...(phase === 4 ? [] : [darkStyle(polylineNode(...darkPart(phase, seen, 25)), 0.45)]),
    onlyInWorkedExample(insideLabel(`phase${phase}`, [420, 65], [0, -16])),
  );
});

/**
 * The left part is the orbit from above and the disc at x 420 is the same moon as seen from the
 * earth. In the worksheet a line at y 80 takes the place of the phase name.
 */
const phasesView = [
  dashedStyle(circleNode([155, 130], 78)),
  ...phaseNodes,
  circleNode([155, 130], 22),
  insideLabel("earth", [155, 152], [0, 16]),
  ...sunNodes([315, 130], 42),
  arrowNode([268, 112], [246, 112]),
  arrowNode([268, 148], [246, 148]),
  labelNode("view", [420, 230]),
  withCondition("worksheet", polylineNode([362, 80], [476, 80])),
];

/**
 * Repeats the first point, so callers list each corner once.
 */
const shadow = (opacity: number, ...points: readonly Place[]) =>
  filledStyle(polylineNode(...points, ...points.slice(0, 1)), opacity, false);

/**
 * The corners follow from straight lines past the edges of the discs and have to be recomputed if
 * a disc moves. The line from (50, 100) to (175, 118) falls 18 in 125, so the remaining 12 to the
 * axis take 83.33 more and the umbra ends at x 258.33, inside the earth's disc (215 to 265). The
 * penumbra uses the crossing line from (50, 160) through (175, 118), which reaches y 72.64 at x
 * 310.
 */
const solarEclipseView = [
  shadow(0.06, [175, 118], [175, 142], [310, 187.36], [310, 72.64]),
  shadow(0.28, [175, 118], [175, 142], [258.333333, 130]),
  polylineNode([50, 100], [175, 118], [258.333333, 130]),
  polylineNode([50, 160], [175, 142], [258.333333, 130]),
  circleNode([50, 130], 30),
  circleNode([175, 130], 12),
  circleNode([240, 130], 25),
  insideLabel("sun", [50, 225], [0, 22]),
  insideLabel("moon", [175, 225], [0, 22]),
  insideLabel("earth", [240, 225], [0, 22]),
  polylineNode([205, 130], [205, 70], [330, 70], [330, 205], [352, 205]),
  onlyInWorkedExample(labelNode("umbra", [352, 205], [8, 0], "start")),
  answerBlankNode([392, 205], 64),
  labelNode("alignment", [240, 40]),
];

/**
 * Here the earth casts the shadow, and the umbra narrows by 5 in 150, so it is cut off at x 390
 * long before its tip. At the moon's x of 330 it is still about 20.7 high on each side of the
 * axis, and the moon's radius of 12 fits inside.
 */
const lunarEclipseView = [
  shadow(0.06, [200, 105], [200, 155], [390, 224.66667], [390, 35.33333]),
  shadow(0.28, [200, 105], [200, 155], [390, 148.66667], [390, 111.33333]),
  polylineNode([50, 100], [200, 105], [390, 111.33333]),
  polylineNode([50, 160], [200, 155], [390, 148.66667]),
  circleNode([50, 130], 30),
  circleNode([200, 130], 25),
  circleNode([330, 130], 12),
  insideLabel("sun", [50, 225], [0, 22]),
  insideLabel("earth", [200, 225], [0, 22]),
  insideLabel("moon", [330, 225], [0, 22]),
  polylineNode([285, 130], [285, 70], [410, 70], [410, 205], [430, 205]),
  onlyInWorkedExample(labelNode("umbra", [430, 205], [8, 0], "start")),
  answerBlankNode([470, 205], 64),
  labelNode("alignment", [240, 25]),
];

const tilt = (23.4 * Math.PI) / 180;

/**
 * Seen from the side, unlike the other orbit drawing. Both axes lean the same way, with the north
 * end up and to the left: the earth at 105 leans away from the sun in the middle, the one at 375
 * toward it. That is why winter and summer swap places when the hemisphere changes while the
 * months stay.
 */
const seasonsView = [
  ...sunNodes([240, 140], 52),
  ...[105, 375].flatMap((x) => [
    circleNode([x, 140], 42),
    polylineNode(
      [x + 62 * Math.sin(tilt), 140 + 62 * Math.cos(tilt)],
      [x - 62 * Math.sin(tilt), 140 - 62 * Math.cos(tilt)],
    ),
    labelInstanceNode("north", [x - 40, 74], x, [0, 0]),
    auxiliaryPolylineNode([x, 86], [x, 194]),
    textNode(23.4, [x + 22, 74], "°"),
  ]),
  arrowNode([178, 122], [158, 122]),
  arrowNode([302, 158], [322, 158]),
  labelNode("december", [105, 40]),
  labelNode("june", [375, 40]),
  ...[
    ...nodesWhen(
      "hemisphere == 0",
      labelNode("winter", [105, 228]),
      labelNode("summer", [375, 228]),
    ),
    ...nodesWhen("hemisphere", labelNode("summer", [105, 228]), labelNode("winter", [375, 228])),
  ].map(onlyInWorkedExample),
  ...nodesWhen(
    "worksheet",
    polylineNode([55, 234], [155, 234]),
    polylineNode([325, 234], [425, 234]),
  ),
];

/**
 * The three names share one spot, so their conditions must exclude each other. The tolerance of
 * 0.01 catches sunrise and sunset despite rounding in the cosine; it covers a little over two
 * minutes on either side.
 */
const timeOfDay = (key: string, condition: Expression) =>
  withCondition(condition, onlyInWorkedExample(labelNode(key, [220, 244])));

/**
 * The observer's angle is zero toward the sun. Hour 15 gives 45 degrees and a dot near (262.4,
 * 92.6), hour 18 puts it at the top and hour 6 at the bottom; 0 and 24 meet at the left. The small
 * arrow lies on the arc of radius 92 and ends where the arc does, pointing counterclockwise.
 */
const dayAndNightView = [
  litStyle(circleNode([220, 135], 60)),
  nightNode([220, 135], 60),
  ...sunNodes([420, 135], 80),
  arrowNode([330, 115], [296, 115]),
  arrowNode([330, 155], [296, 155]),
  darkStyle(
    circleNode(["220 + 60 * cos(observerTheta)", "135 - 60 * sin(observerTheta)"], 3),
    1,
    true,
  ),
  darkStyle(circleNode([54, 42], 3), 1, true),
  labelNode("observer", [67, 42], [0, 0], "start", true),
  timeOfDay("day", "cos(observerTheta) > 0.01"),
  timeOfDay("night", "cos(observerTheta) < -0.01"),
  timeOfDay("boundary", "abs(cos(observerTheta)) <= 0.01"),
  withCondition("worksheet", polylineNode([165, 250], [275, 250])),
  arcNode([220, 135], 92, 200, 300),
  arrowNode([136.62, 96.12], [133.55, 103.53]),
];

/**
 * The view names, the list of views and the kind numbers in the label table have to keep one
 * order. The labels "sun" and "scale" are missing from the table because they appear in all five
 * views. A label used in a further view needs that view's number there too.
 */
export const sunEarthMoon = defineSizedTemplate(
  480,
  320,
  "sun-earth-moon",
  "Sun, Earth and Moon",
  "Earth science",
  "Moon phases, solar and lunar eclipses, seasons, and day and night. Orbits and the Earth's rotation are seen from above the north pole; phases are as seen from the northern hemisphere. Worksheet mode blanks the names of phases, seasons and times of day. Sizes and distances are not to scale.",
  [
    choiceParameter("kind", "View", [
      "Moon phases",
      "Solar eclipse",
      "Lunar eclipse",
      "Seasons",
      "Day and night",
    ]),
    ...shownFor("kind", [0], choiceParameter("phase", "Moon phase", phases, 1)),
    ...shownFor("kind", [3], choiceParameter("hemisphere", "Hemisphere", ["Northern", "Southern"])),
    ...shownFor("kind", [4], numberParameter("hour", "Observer's solar time (hours)", 0, 24, 15)),
    lessonPresetParameter,
  ],
  labelsShownForKinds(
    [
      textLabelDefinition("sun", "Sun"),
      textLabelDefinition("earth", "Earth"),
      textLabelDefinition("moon", "Moon"),
      textLabelDefinition("view", "Seen from Earth", "View of the moon"),
      ...phases.map((name, phase) => textLabelDefinition(`phase${phase}`, name)),
      textLabelDefinition("umbra", "Umbra", "Full shadow"),
      textLabelDefinition("alignment", "Sun, Earth and Moon in line", "Alignment"),
      textLabelDefinition("north", "N", "North pole"),
      textLabelDefinition("december", "December"),
      textLabelDefinition("june", "June"),
      textLabelDefinition("winter", "Winter"),
      textLabelDefinition("summer", "Summer"),
      textLabelDefinition("observer", "Observer"),
      textLabelDefinition("day", "Day"),
      textLabelDefinition("night", "Night"),
      textLabelDefinition("boundary", "Sunrise or sunset", "Between day and night"),
      textLabelDefinition("scale", "Not to scale", "Note"),
    ],
    {
      earth: [0, 1, 2],
      moon: [0, 1, 2],
      view: [0],
      ...Object.fromEntries(phases.map((_, phase) => [`phase${phase}`, [0]])),
      umbra: [1, 2],
      alignment: [1, 2],
      north: [3],
      december: [3],
      june: [3],
      winter: [3],
      summer: [3],
      observer: [4],
      day: [4],
      night: [4],
      boundary: [4],
    },
  ),
  // It is noon where the sun stands overhead.
  { observerTheta: "radians(15 * (hour - 12))" },
  [
    ...[phasesView, solarEclipseView, lunarEclipseView, seasonsView, dayAndNightView].flatMap(
      (nodes, kind) => nodesWhen(`kind == ${kind}`, ...nodes),
    ),
    insideLabel("scale", [240, "kind == 0 ? 220 : 255"], [0, 56]),
  ],
  "school astronomy sun earth moon phases eclipse solar lunar seasons tilt day night rotation orbit",
);
