/*
 * Declares five parametric drawings: two from mathematics, two from physics and one from
 * chemistry. Each template turns its parameters into named formulas, kept as text, and its nodes
 * refer to those names for their positions, so a changed parameter moves lines and labels
 * together. Later formulas build on earlier ones in the same table. The y coordinate grows
 * downwards, which is why heights are subtracted and angles above a horizontal line are negated.
 * Where text must fit between lines, fontSize / scale turns a text size into drawing units.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { angleRadiansExpr } from "../../kit/expressions.ts";
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  cubicNode,
  degreeTextNode,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  snapNode,
} from "../../kit/nodes.ts";

/**
 * The base is limited by width and height at once: at 35 degrees 135 / tan gives about 193, so the
 * height is 135 and x about 64, while at 15 degrees the limit of 210 wins and the height is about
 * 56. The parameter range of 15 to 65 keeps both tan(theta) and sin(half) away from zero. The
 * number stands at least 46 from the corner, outside the arc of 28, and moves out for larger text
 * or more decimals, but no farther than 0.8 of the base.
 */
const rightTriangle = defineTemplate(
  "right-triangle",
  "Right triangle",
  "Mathematics",
  "A right triangle with an angle marker and attached vertex and side labels.",
  [numberParameter("angle", "Angle (degrees)", 15, 65, 35)],
  [
    labelDefinition("a", "A", "Left vertex"),
    // The keys are older than the letters: a side has that of the corner opposite.
    labelDefinition("b", "C", "Right vertex"),
    labelDefinition("c", "B", "Top vertex"),
    labelDefinition("base", "b", "Base"),
    labelDefinition("height", "a", "Height"),
    labelDefinition("hypotenuse", "c", "Hypotenuse"),
  ],
  {
    theta: angleRadiansExpr,
    base: "min(210, 135 / tan(theta))",
    height: "base * tan(theta)",
    x: "(320 - base) / 2",
    y: 175,
    bx: "x + base",
    cy: "y - height",
    half: "theta / 2",
    // Of the number, in its font size: it may have decimals.
    angleHalfWidth: `angle == round(angle) ? 0.8 : angle == round(angle, 1) ? 1.1
      : angle == round(angle, 2) ? 1.35 : 1.9`,
    // Along the bisector, where the number has room between the sides
    angleReach: `min(0.8 * base,
      max(46, fontSize / scale * (0.5 * cos(theta) + angleHalfWidth * sin(theta)) / sin(half)))`,
  },
  [
    polylineNode(["x", "y"], ["bx", "y"], ["bx", "cy"], ["x", "y"]),
    polylineNode(["bx - 10", "y"], ["bx - 10", "y - 10"], ["bx", "y - 10"]),
    arcNode(["x", "y"], 28, "-angle", 0),
    labelNode("a", ["x", "y"], [-10, 6]),
    labelNode("b", ["bx", "y"], [10, 6]),
    labelNode("c", ["bx", "cy"], [5, -12]),
    labelNode("base", ["x + base / 2", "y"], [0, 21]),
    labelNode("height", ["bx", "y - height / 2"], [13, 0], "start"),
    labelNode("hypotenuse", ["x + base / 2", "y - height / 2"], [-12, -12]),
    degreeTextNode("angle", ["x + angleReach * cos(half)", "y - angleReach * sin(half)"], [0, 4.5]),
    snapNode(["x", "y"], ["bx", "y"], ["bx", "cy"]),
  ],
  "geometry trigonometry angle sides",
);

/**
 * The centre is (160, 110) and the radius 76. radiusInset is the radius of the circle that fits
 * between the drawn radius, the vertical axis and the horizontal projection: at 40 degrees (58.2 +
 * 48.9 - 76) / 2 is about 15.5, which puts the label near (175.5, 76.7). At 0 degrees that
 * triangle is flat, so the label moves into the next quadrant counterclockwise. The sign tests
 * give 1 or -1 even for a sine or cosine of zero, so the offset doesn't vanish. The vertical
 * projection can displace the angle number below 90 degrees.
 */
const unitCircle = defineTemplate(
  "unit-circle",
  "Unit circle",
  "Mathematics",
  "A circle with a radius, angle, and horizontal and vertical projections.",
  [numberParameter("angle", "Angle (degrees)", 0, 360, 40)],
  [
    labelDefinition("point", "P", "Point"),
    labelDefinition("radius", "1", "Radius"),
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
  ],
  {
    theta: angleRadiansExpr,
    half: "theta / 2",
    px: "160 + 76 * cos(theta)",
    py: "110 - 76 * sin(theta)",
    // The radius is named inside its triangle, else beside it, else outside the circle.
    radiusInset: "(abs(px - 160) + abs(py - 110) - 76) / 2",
    radiusRoom: "radiusInset * scale >= 0.72 * fontSize",
    radiusSide: "max(28.88, 0.8 * fontSize / scale)",
    radiusQuarterRoom: "76 * scale >= 1.9 * fontSize",
    radiusX: `radiusRoom ? 160 + (cos(theta) < 0 ? -1 : 1) * radiusInset
      : radiusQuarterRoom ? 160 + (sin(theta) < 0 ? 1 : -1) * radiusSide
      : 84 - 2 * fontSize / scale`,
    radiusY: `radiusRoom ? py + (sin(theta) < 0 ? -1 : 1) * radiusInset
      : radiusQuarterRoom ? 110 + (cos(theta) < 0 ? 1 : -1) * radiusSide
      : 34 - fontSize / scale`,
    // The angle stands on its bisector, clear of both axes.
    angleInnerRoom: "76 * scale >= 4.2 * fontSize",
    angleHalfWidth: "0.31 * fontSize * (angle >= 100 ? 4 : angle >= 10 ? 3 : 2) / scale",
    angleMinX: "angleHalfWidth + fontSize * (angleInnerRoom ? 0.25 : 1.65) / scale",
    angleMinY: "fontSize * (angleInnerRoom ? 0.85 : 1.65) / scale",
    angleReach: `angleInnerRoom ? 25 + 17 * fontSize / (13 * scale)
      : 76 + 2.2 * fontSize / scale`,
    bisectorX: "160 + (cos(half) < 0 ? -1 : 1) * max(abs(angleReach * cos(half)), angleMinX)",
    bisectorY: "110 - max(abs(angleReach * sin(half)), angleMinY)",
    // The vertical projection would cross the number: it stands before that, else behind.
    projectionRoom: "0.72 * fontSize / scale + 2",
    isBehind: "angleInnerRoom && angle > 52 && angle < 90 && bisectorX < px + projectionRoom",
    angleX: `!angleInnerRoom || angle >= 90 ? bisectorX : isBehind ? max(px, 187) + projectionRoom
      : angle > 52 ? bisectorX : min(bisectorX, px - projectionRoom)`,
    angleY: "isBehind ? 110 - angleMinY : bisectorY",
  },
  [
    arrowNode([54, 110], [268, 110]),
    arrowNode([160, 208], [160, 14]),
    circleNode([160, 110], 76),
    auxiliaryPolylineNode(["px", 110], ["px", "py"], [160, "py"]),
    polylineNode([160, 110], ["px", "py"]),
    circleNode(["px", "py"], 2.5),
    arcNode([160, 110], 25, "-angle", 0),
    labelNode("x", [268, 110], [12, 4]),
    labelNode("y", [160, 14], [12, 1]),
    labelNode(
      "point",
      ["px", "py"],
      // Near the top it would stand on the vertical axis.
      ["sin(theta) > 0.8 && abs(cos(theta)) < 0.25 ? -18 : cos(theta) < 0 ? -12 : 12", -12],
    ),
    labelNode("radius", ["radiusX", "radiusY"], [0, 4.55], "middle", true),
    degreeTextNode("angle", ["angleX", "angleY"], [0, 4.55]),
    snapNode([160, 110], ["px", "py"]),
  ],
  "trigonometry sine cosine radius projection",
);

/**
 * The vectors a and n have length 1 and are perpendicular, so the block is built from steps along
 * them and turns with the slope. It measures 44 by 32, and its centre is 16 along n from the
 * contact point, which puts its lower side exactly on the incline. At 25 degrees the run is capped
 * at 235, the rise is about 110, the contact lies near (178.8, 121.4) and the centre near (172,
 * 106.9). Both arrows start at that centre, so the mass label is shifted 10 up the slope.
 */
const inclinedPlane = defineTemplate(
  "inclined-plane",
  "Inclined plane",
  "Physics",
  "A frictionless block with weight and normal-force directions. Arrow lengths are schematic.",
  [numberParameter("angle", "Slope (degrees)", 10, 50, 25)],
  [
    labelDefinition("mass", "m", "Block"),
    labelDefinition("weight", "mg", "Weight"),
    labelDefinition("normal", "N", "Normal force"),
  ],
  {
    theta: angleRadiansExpr,
    run: "min(235, 130 / tan(theta))",
    rise: "run * tan(theta)",
    x: "(320 - run) / 2",
    y: 185,
    // Up the slope, and away from it
    ax: "cos(theta)",
    ay: "-sin(theta)",
    nx: "-sin(theta)",
    ny: "-cos(theta)",
    contactX: "x + 0.58 * run",
    contactY: "y - 0.58 * rise",
    cx: "contactX + 16 * nx",
    cy: "contactY + 16 * ny",
    normalX: "cx + 63 * nx",
    normalY: "cy + 63 * ny",
    half: "theta / 2",
    angleX: "x + 32 * cos(half)",
  },
  [
    polylineNode(["x", "y"], ["x + run", "y"], ["x + run", "y - rise"], ["x", "y"]),
    polylineNode(
      ["cx - 22 * ax - 16 * nx", "cy - 22 * ay - 16 * ny"],
      ["cx + 22 * ax - 16 * nx", "cy + 22 * ay - 16 * ny"],
      ["cx + 22 * ax + 16 * nx", "cy + 22 * ay + 16 * ny"],
      ["cx - 22 * ax + 16 * nx", "cy - 22 * ay + 16 * ny"],
      ["cx - 22 * ax - 16 * nx", "cy - 22 * ay - 16 * ny"],
    ),
    arrowNode(["cx", "cy"], ["normalX", "normalY"]),
    arrowNode(["cx", "cy"], ["cx", "cy + 62"]),
    labelNode("normal", ["normalX", "normalY"], [-9, -8]),
    labelNode("weight", ["cx", "cy + 62"], [10, 0], "start"),
    insideLabelNode("mass", ["cx + 10 * ax", "cy + 10 * ay"]),
    arcNode(["x", "y"], 32, "-angle", 0),
    // The angle is written below the ground, where there is room. A line to it would run along the
    // arc.
    degreeTextNode("angle", ["angleX", "y"], [0, 24]),
    snapNode(["contactX", "contactY"], ["cx", "cy"]),
  ],
  "mechanics block ramp mass force normal weight free body",
);

/**
 * The pivot is (160, 30), and the string stops at 116 of the 130 to the bob's centre, because the
 * bob has radius 14. The test on guideOffset also keeps the square root, whose 196 is 14 squared,
 * from going negative: at 5 degrees the offset is 11.3 and the guide ends near 151.3, on the bob's
 * edge. Positive angles swing right, so the length label takes that side, away from the guide. The
 * number drops the sign, and for narrow angles moves across the guide. The ceiling strokes start
 * at 130, 140 and so on to 190.
 */
const pendulum = defineTemplate(
  "pendulum",
  "Pendulum",
  "Physics",
  "A pendulum with an equilibrium guide, attached length label, and angle marker.",
  [numberParameter("angle", "Angle (degrees)", -60, 60, 30)],
  [labelDefinition("length", "L", "String length"), labelDefinition("mass", "m", "Bob")],
  {
    theta: angleRadiansExpr,
    half: "theta / 2",
    bobX: "160 + 130 * sin(theta)",
    bobY: "30 + 130 * cos(theta)",
    attachmentX: "160 + 116 * sin(theta)",
    attachmentY: "30 + 116 * cos(theta)",
    guideOffset: "bobX - 160",
    // The guide ends on the bob when that hangs in its way.
    guideEnd: "abs(guideOffset) < 14 ? min(175, bobY - sqrt(196 - guideOffset^2)) : 175",
    narrow: "abs((34 * scale + 19 * textScale) * sin(half)) < 0.9 * fontSize",
  },
  [
    polylineNode([126, 30], [194, 30]),
    {
      type: "repeat",
      index: "i",
      from: 130,
      to: 193,
      step: 10,
      nodes: [polylineNode(["i", 30], ["i + 7", 22])],
    },
    auxiliaryPolylineNode([160, 30], [160, "guideEnd"]),
    polylineNode([160, 30], ["attachmentX", "attachmentY"]),
    circleNode(["bobX", "bobY"], 14),
    arcNode([160, 30], 34, "90 - angle", 90),
    labelNode("length", ["(160 + bobX) / 2", "(30 + bobY) / 2"], ["angle < 0 ? -17 : 17", 0]),
    labelNode("mass", ["bobX", "bobY"], [0, 5], "middle", true),
    degreeTextNode(
      "abs(angle)",
      ["narrow ? 160 : 160 + 34 * sin(half)", "30 + 34 * cos(half)"],
      ["narrow ? (angle < 0 ? 24 : -24) : 19 * sin(half)", "19 * cos(half) + 4.5"],
    ),
    snapNode([160, 30], ["bobX", "bobY"]),
  ],
  "mechanics oscillation bob string length angle",
);

/**
 * A change of -25 puts the products at 145, below the reactants at 120, and a barrier of 55 puts
 * the peak at 65. The smallest barrier, 50, exceeds the largest change, 40, so the peak stays
 * above both levels. Caption offsets are multiplied by captionScale, hence the divisions by it.
 * When captions collide, the product caption alone moves down, and lowestState then pushes the
 * axis caption below both, so these values must be worked out in that order. Changes below 8 in
 * size drop the arrow and label, which would have hardly any length.
 */
const reactionEnergy = defineTemplate(
  "reaction-energy",
  "Reaction energy profile",
  "Chemistry",
  "A schematic single-step energy profile. Negative energy change places products below reactants.",
  [
    numberParameter("change", "Energy change (relative)", -40, 40, -25),
    numberParameter("barrier", "Barrier height (relative)", 50, 70, 55),
  ],
  [
    textLabelDefinition("reactants", "Reactants"),
    textLabelDefinition("products", "Products"),
    labelDefinition("activation", "Eₐ", "Activation energy"),
    labelDefinition("change", "ΔE", "Energy change"),
    textLabelDefinition("energy", "Energy", "Vertical axis"),
    textLabelDefinition("coordinate", "Reaction coordinate", "Horizontal axis"),
  ],
  {
    reactantY: 120,
    productY: "reactantY - change",
    peakY: "reactantY - barrier",
    // A caption that would touch the horizontal axis moves below it.
    reactantOffset: `reactantY * scale + 20 * captionScale + 0.3 * textFontSize < 183 * scale ? 20
      : (183 - reactantY) * scale / captionScale + 15.6`,
    productOffset: `productY * scale + 20 * captionScale + 0.3 * textFontSize < 183 * scale ? 20
      : (183 - productY) * scale / captionScale + 15.6`,
    reactantBaseline: "reactantY * scale + reactantOffset * captionScale",
    productBaseline: "productY * scale + productOffset * captionScale",
    // Captions that would touch each other stand on two lines.
    captionWidth: "(textLength(reactants) + textLength(products)) * textFontSize * 0.65",
    stagger: `captionWidth > 215 * scale
      && abs(productBaseline - reactantBaseline) < 1.4 * textFontSize`,
    finalProductOffset: `productOffset + (stagger
      ? (max(productBaseline, reactantBaseline) + 1.6 * textFontSize - productBaseline)
        / captionScale
      : 0)`,
    lowestState: "max(reactantBaseline, productY * scale + finalProductOffset * captionScale)",
  },
  [
    arrowNode([44, 183], [44, 23]),
    arrowNode([44, 183], [294, 183]),
    polylineNode([65, "reactantY"], [105, "reactantY"]),
    polylineNode([235, "productY"], [280, "productY"]),
    cubicNode(
      [
        [105, "reactantY"],
        [130, "reactantY"],
        [139, "peakY"],
        [164, "peakY"],
      ],
      [
        [164, "peakY"],
        [190, "peakY"],
        [210, "productY"],
        [235, "productY"],
      ],
    ),
    auxiliaryPolylineNode([110, "reactantY"], [202, "reactantY"]),
    auxiliaryPolylineNode([164, "peakY"], [202, "peakY"]),
    arrowNode([196, "reactantY"], [196, "peakY"], true),
    labelNode("activation", [196, "(reactantY + peakY) / 2"], [11, 0], "start"),
    ...nodesWhen(
      "abs(change) >= 8",
      arrowNode([272, "reactantY"], [272, "productY"], true),
      labelNode("change", [272, "(reactantY + productY) / 2"], [13, 0], "start"),
    ),
    labelNode("reactants", [65, "reactantY"], [0, "reactantOffset"], "start"),
    labelNode("products", [280, "productY"], [0, "finalProductOffset"], "end"),
    labelNode("energy", [44, 23], [1, -11]),
    labelNode(
      "coordinate",
      [174, 183],
      [0, "max(24, (lowestState - 183 * scale) / captionScale + 20.8)"],
    ),
    snapNode([164, "peakY"], [85, "reactantY"], [257, "productY"]),
  ],
  "activation barrier exothermic endothermic reaction coordinate enthalpy kinetics",
);

/**
 * The templates above are private to the module, so a new one can be reached from outside through
 * this list. The list mixes subjects; each template carries its own category.
 */
export const basicFigures: readonly DrawingTemplate[] = [
  rightTriangle,
  unitCircle,
  inclinedPlane,
  pendulum,
  reactionEnergy,
];
