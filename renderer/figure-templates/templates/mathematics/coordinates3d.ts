/*
 * Draws three axes, a point and its position vector by projecting space onto the page. The
 * projection helper writes formula text from five named factors, and the view parameter sets those
 * factors, so switching between oblique and isometric moves the whole drawing without a second set
 * of nodes. The guides, labels and vector depend on further switches, and pieces that would shrink
 * to nothing are left out.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * A text coordinate is pasted straight after a multiplication sign. "y / 2" works as it is, but a
 * conditional needs its own brackets, as in "(view ? x : x / 2)", or the product would become part
 * of its condition.
 */
type Coordinate = number | string;

/** Where a point of space is drawn: x comes forward, y goes to the right and z upward. */
const project = (x: Coordinate, y: Coordinate, z: Coordinate): TemplatePoint => [
  `153 - depthX * ${x} + sideX * ${y}`,
  `133 + depthY * ${x} + sideY * ${y} - vertical * ${z}`,
];

/**
 * Equals the projection of (0, 0, 0) as plain numbers, so it must change together with the 153 and
 * 133 in project.
 */
const origin: TemplatePoint = [153, 133];
/**
 * Built from parameter names, not values, so the dot, guides, vector and labels that share it
 * follow the parameters.
 */
const point = project("x", "y", "z");

/**
 * One letter serves as key, default text and part of the description. The matching nodes have
 * their own "components" condition, so the label entry and its drawing appear under the same
 * switch.
 */
const componentLabel = (label: string) => ({
  ...labelDefinition(label, label, `${label} component`),
  showWhen: { parameter: "components", equals: 1 },
});

/**
 * In the oblique view the default point (1, 1.3, 1.2) lands at (184.3, 94.2). In the isometric
 * view each axis unit is 51 long, since 51 * sqrt(3) / 2 and 25.5 are its parts at 30 degrees.
 * There (1, 1, 1) falls on the origin, so the vector is dropped, while P keeps its label because
 * the point itself isn't zero. At (0, 0, 0) the label P goes too and leaves O alone.
 */
export const coordinates3d = defineTemplate(
  "coordinates-3d",
  "3D coordinates and vectors",
  "Mathematics",
  "A two-dimensional projection of three-dimensional axes and a signed point/vector. Dashed component guides follow the coordinates. Projection changes the view, not the coordinate values.",
  [
    numberParameter("x", "x coordinate", -1.5, 1.5, 1),
    numberParameter("y", "y coordinate", -1.5, 1.5, 1.3),
    numberParameter("z", "z coordinate", -1.5, 1.5, 1.2),
    choiceParameter("view", "Projection", ["Oblique", "Isometric"]),
    choiceParameter("components", "Component guides", ["Hidden", "Shown"], 1),
    choiceParameter("vector", "Position vector", ["Hidden", "Shown"], 1),
  ],
  [
    labelDefinition("xAxis", "x", "x axis"),
    labelDefinition("yAxis", "y", "y axis"),
    labelDefinition("zAxis", "z", "z axis"),
    labelDefinition("origin", "O", "Origin"),
    labelDefinition("point", "P", "Point"),
    {
      ...labelDefinition("vector", "r", "Position vector"),
      showWhen: { parameter: "vector", equals: 1 },
    },
    componentLabel("x"),
    componentLabel("y"),
    componentLabel("z"),
  ],
  {
    depthX: "view ? 51 * sqrt(3) / 2 : 35",
    depthY: "view ? 25.5 : 20",
    sideX: "view ? 51 * sqrt(3) / 2 : 51",
    sideY: "view ? 25.5 : 0",
    vertical: "view ? 51 : 49",
    // A vector may point at the reader and leave nothing to draw.
    projectedX: "sideX * y - depthX * x",
    projectedY: "depthY * x + sideY * y - vertical * z",
    projectedLength2: "projectedX^2 + projectedY^2",
    hasVector: "vector && projectedLength2 > 0.00001",
  },
  [
    arrowNode(origin, project(2, 0, 0)),
    arrowNode(origin, project(0, 2.3, 0)),
    arrowNode(origin, project(0, 0, 2.1)),
    auxiliaryPolylineNode(project(-1.6, 0, 0), origin),
    auxiliaryPolylineNode(project(0, -1.8, 0), origin),
    auxiliaryPolylineNode(project(0, 0, -1.45), origin),
    ...nodesWhen(
      "components",
      auxiliaryPolylineNode(origin, project("x", 0, 0), project("x", "y", 0), point),
      auxiliaryPolylineNode(project(0, "y", 0), project("x", "y", 0)),
      auxiliaryPolylineNode(project(0, 0, "z"), point),
    ),
    withCondition("hasVector", arrowNode(origin, point)),
    filledStyle(circleNode(point, 2.5)),
    withCondition("x^2 + y^2 + z^2 > 0.00001", labelNode("point", point, ["view ? 28 : 12", -10])),
    withCondition("hasVector", labelNode("vector", point, [0, -35], "middle", true)),
    ...nodesWhen(
      "components",
      withCondition(
        "abs(x) > 0.01",
        labelNode(
          "x",
          project("(view ? x : x / 2)", 0, 0),
          ["view ? -18 : 0", "view ? -18 : 24"],
          "end",
          true,
        ),
      ),
      withCondition(
        "abs(y) > 0.01",
        labelNode("y", project("x", "y / 2", 0), ["view ? 0 : 22", "view ? 28 : 18"]),
      ),
      withCondition(
        "abs(z) > 0.01",
        labelNode("z", project("x", "y", "z / 2"), ["view ? -20 : 12", 0]),
      ),
    ),
    labelNode("xAxis", project(2, 0, 0), [-10, 10]),
    labelNode("yAxis", project(0, 2.3, 0), [10, 4]),
    labelNode("zAxis", project(0, 0, 2.1), [10, -4]),
    labelNode("origin", origin, ["view ? 18 : -13", "view ? -25 : -14"], "middle", true),
  ],
  "3d three dimensional Cartesian axes projection point coordinates vector components space",
);
