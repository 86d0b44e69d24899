/*
 * Builds three plots of functions: a normal density with a shaded range, a curve with a tangent or
 * secant, and a curve with the area to its x-axis. Small helpers turn an x formula into a point in
 * the figure, and curves, markers, labels and shading go through the same helpers, so they stay
 * aligned when a parameter changes. Arguments are pasted in as text, so a sum must bring its own
 * parentheses. The two calculus figures also share one function parameter, whose choice index the
 * formulas test.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  snapNode,
} from "../../kit/nodes.ts";

/** Where x stands, and the density there; the horizontal axis is at 180. */
const densityPoint = (x: string): TemplatePoint => [
  `160 + 30 * ${x}`,
  `180 - 180 * exp(-0.5 * (${x} - mean)^2 / sigma^2) / (sigma * ${Math.sqrt(2 * Math.PI)})`,
];

/**
 * A short mark across the axis at 180 with its name below. The parameter value is an x-value, so a
 * boundary of −1 stands at 160 − 30 = 130.
 */
const boundaryNodes = (label: string, parameter: string) => [
  polylineNode([`160 + 30 * ${parameter}`, 176], [`160 + 30 * ${parameter}`, 184]),
  labelNode(label, [`160 + 30 * ${parameter}`, 180], [0, 18]),
];

/**
 * `low` and `high` turn the three region choices into one interval. A tail runs to −4 or 4, where
 * the sampled curve ends too. Between two boundaries they are sorted: a = 2 and b = −1 shade from
 * −1 to 2, while the marks a and b stay with their own parameters. For the tails `upper` has no
 * effect, so its control and label are hidden.
 */
const normalDistribution = defineTemplate(
  "normal-distribution",
  "Normal distribution",
  "Statistics",
  "A sampled normal probability density with an interval or tail shaded. The mean and standard deviation change the curve; shaded bounds are x-values, not probabilities.",
  [
    numberParameter("mean", "Mean μ", -1, 1, 0),
    numberParameter("sigma", "Standard deviation σ", 0.6, 1.6, 1),
    choiceParameter("region", "Shaded region", ["Between a and b", "Left of a", "Right of a"]),
    numberParameter("lower", "Boundary a", -3.5, 3.5, -1),
    {
      ...numberParameter("upper", "Boundary b", -3.5, 3.5, 1),
      showWhen: { parameter: "region", equals: 0 },
    },
  ],
  [
    labelDefinition("x", "x", "Horizontal axis"),
    textLabelDefinition("density", "Density", "Vertical axis"),
    labelDefinition("mu", "μ", "Mean marker"),
    labelDefinition("a", "a", "Boundary a"),
    { ...labelDefinition("b", "b", "Boundary b"), showWhen: { parameter: "region", equals: 0 } },
    labelDefinition("sigma", "μ+σ", "Standard deviation marker"),
  ],
  {
    low: "region == 1 ? -4 : region == 2 ? lower : min(lower, upper)",
    high: "region == 2 ? 4 : region == 1 ? lower : max(lower, upper)",
  },
  [
    filledStyle(sampleNode("shadeX", "low", "high", densityPoint("shadeX"), 180), 0.18, false),
    arrowNode([30, 180], [292, 180]),
    arrowNode([40, 185], [40, 24]),
    sampleNode("curveX", -4, 4, densityPoint("curveX")),
    auxiliaryPolylineNode(["160 + 30 * mean", 180], densityPoint("mean")),
    auxiliaryPolylineNode(["160 + 30 * (mean + sigma)", 180], densityPoint("(mean + sigma)")),
    labelNode("mu", densityPoint("mean"), [0, -15]),
    ...boundaryNodes("a", "lower"),
    ...nodesWhen("region == 0", ...boundaryNodes("b", "upper")),
    labelNode("sigma", densityPoint("(mean + sigma)"), [18, -14]),
    labelNode("x", [292, 180], [12, 4]),
    labelNode("density", [40, 24], [0, -11]),
    snapNode(densityPoint("mean")),
  ],
  "Gaussian bell curve probability shading tails z score mean standard deviation",
);

// The two figures of calculus share their functions and axes: x from −2 to 2, y = 0 at 140.

const functionParameter = choiceParameter("function", "Function", ["x² / 2", "x³ / 4", "sin(x)"]);

/**
 * The outer parentheses keep the choice together when `toPoint` multiplies it by 40. The tests
 * follow the order of the options in `functionParameter`, and so must `derivativeAt`.
 */
const functionAt = (x: string) =>
  `(function == 0 ? ${x}^2 / 2 : function == 1 ? ${x}^3 / 4 : sin(${x}))`;
/**
 * Exact derivatives in the same order as `functionAt`: x, 3x² / 4 and cos(x). A new function needs
 * a branch in both.
 */
const derivativeAt = (x: string) =>
  `(function == 0 ? ${x} : function == 1 ? 0.75 * ${x}^2 : cos(${x}))`;

/**
 * One unit is 55 wide but 40 high, so a slope of 1 is drawn flatter than 45 degrees. The point (2,
 * 2) lands at (270, 60).
 */
const toPoint = (x: string | number, y: string | number): TemplatePoint => [
  `160 + 55 * ${x}`,
  `140 - 40 * ${y}`,
];
const curvePoint = (x: string): TemplatePoint => toPoint(x, functionAt(x));

/**
 * The axes, curve and labels are built once and placed in both calculus templates, so a change
 * here shows in both.
 */
const calculusAxes = [arrowNode([38, 140], [285, 140]), arrowNode([160, 198], [160, 25])];
const functionCurve = sampleNode("curveX", -2, 2, curvePoint("curveX"));
/**
 * The name of the curve stands at its right end, x = 2, and so follows the selected function:
 * height 60 for x² / 2 and x³ / 4, about 104 for sin(x).
 */
const calculusLabels = [
  labelNode("curve", curvePoint("2"), [12, 0], "start", true),
  labelNode("x", [285, 140], [10, 4]),
  labelNode("y", [160, 25], [12, 0]),
];

/**
 * `slope` is the difference quotient in secant mode and the derivative at a otherwise; the
 * increment starts at 0.2, so the division never meets zero. In secant mode `right` is b, which
 * makes `yr` equal to `fb`. For x² / 2 with a = 0.5 and h = 0.8, fa = 0.125, fb = 0.845 and the
 * slope is 0.9. The dashed triangle runs level from the first point to `right`, then vertically to
 * the line, with the slope label beside that vertical side.
 */
const tangentSecant = defineTemplate(
  "tangent-secant",
  "Tangent and secant",
  "Mathematics",
  "A function with its analytic tangent or a secant through two points. The dashed slope triangle follows the selected line.",
  [
    functionParameter,
    choiceParameter("mode", "Line type", ["Tangent", "Secant"]),
    numberParameter("point", "Point a", -1, 1, 0.5),
    numberParameter("increment", "Secant increment h", 0.2, 1, 0.8),
  ],
  [
    labelDefinition("curve", "f(x)", "Curve"),
    labelDefinition("first", "A", "First point"),
    labelDefinition("second", "B", "Second point"),
    labelDefinition("slope", "m", "Slope annotation"),
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
  ],
  {
    a: "point",
    b: "point + increment",
    fa: functionAt("a"),
    fb: functionAt("b"),
    slope: `mode ? (fb - fa) / increment : ${derivativeAt("a")}`,
    // A steep line is shorter.
    reach: "0.9 / max(1, abs(slope))",
    left: "a - reach",
    right: "mode ? b : a + reach",
    yl: "fa + slope * (left - a)",
    yr: "fa + slope * (right - a)",
  },
  [
    ...calculusAxes,
    functionCurve,
    polylineNode(toPoint("left", "yl"), toPoint("right", "yr")),
    auxiliaryPolylineNode(toPoint("a", "fa"), toPoint("right", "fa"), toPoint("right", "yr")),
    filledStyle(circleNode(toPoint("a", "fa"), 2.5)),
    labelNode("first", ["160 + 55 * a", "max(140, 140 - 40 * fa)"], [12, 20], "middle", true),
    ...nodesWhen(
      "mode",
      filledStyle(circleNode(toPoint("b", "fb"), 2.5)),
      // At the end of the curve stands its name.
      labelNode("second", toPoint("b", "fb"), [16, "b > 1.6 ? 24 : 10"], "start", true),
    ),
    labelNode("slope", toPoint("right", "(fa + yr) / 2"), [28, -12]),
    ...calculusLabels,
    snapNode(toPoint("a", "fa")),
  ],
  "calculus derivative slope secant tangent difference quotient",
);

/**
 * Sorting the endpoints keeps the label a on the left: lower = 1.5 and upper = 0.3 give a = 0.3
 * and b = 1.5. The shading has its base at 140, the height of y = 0 in `toPoint`, so negative
 * parts of a function are shaded below the axis. Equal endpoints leave a region without width.
 */
const integralArea = defineTemplate(
  "integral-area",
  "Area under a curve",
  "Mathematics",
  "The shaded signed region between a selected function and the x-axis. Endpoints are ordered automatically; the figure does not report a numerical integral.",
  [
    functionParameter,
    numberParameter("lower", "Lower endpoint a", -1.8, 1.8, 0.3),
    numberParameter("upper", "Upper endpoint b", -1.8, 1.8, 1.5),
  ],
  [
    labelDefinition("curve", "f(x)", "Curve"),
    labelDefinition("a", "a", "Left endpoint"),
    labelDefinition("b", "b", "Right endpoint"),
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
  ],
  { a: "min(lower, upper)", b: "max(lower, upper)" },
  [
    filledStyle(sampleNode("areaX", "a", "b", curvePoint("areaX"), 140), 0.18, false),
    ...calculusAxes,
    functionCurve,
    ...["a", "b"].map((end) => auxiliaryPolylineNode(toPoint(end, 0), curvePoint(end))),
    ...["a", "b"].map((end) => labelNode(end, toPoint(end, 0), [0, 18])),
    ...calculusLabels,
  ],
  "calculus integration definite integral shaded area signed region",
);

export const functionFigures: readonly DrawingTemplate[] = [
  normalDistribution,
  tangentSecant,
  integralArea,
];
