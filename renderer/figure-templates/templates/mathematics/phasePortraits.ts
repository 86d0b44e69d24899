/*
 * Shows six fixed linear systems as a grid of direction arrows with solution curves on top. The
 * two come from separate formulas, the arrows from the right-hand sides and the curves from exact
 * solutions, so a changed system must be changed in both and in its printed equations. Both sets
 * of values define x and y, each for its own nodes, and both use 43 canvas units per unit with y
 * flipped.
 */
import type { NamedValues } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  shownFor,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  circleNode,
  filledStyle,
  labelNode,
  repeatNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * The position in this list is the kind that the formulas test. Each system needs exactly two
 * equations, since the labels are later matched to systems by halving their index, and the printed
 * 0.55 has to agree with drift.
 */
const systems = [
  { name: "Stable node", equations: ["x′=−x", "y′=−2y"] },
  { name: "Unstable node", equations: ["x′=x", "y′=2y"] },
  { name: "Saddle", equations: ["x′=x", "y′=−y"] },
  { name: "Center", equations: ["x′=−y", "y′=x"] },
  { name: "Stable spiral", equations: ["x′=−0.55x−y", "y′=x−0.55y"] },
  { name: "Unstable spiral", equations: ["x′=0.55x−y", "y′=x+0.55y"] },
];

/**
 * Flattened to two labels per system in order: index 7 belongs to system 3 and is its second
 * equation, set 24 units lower.
 */
const equationLabels = systems.flatMap(({ equations }, kind) =>
  equations.flatMap((equation, index) =>
    shownFor(
      "kind",
      [kind],
      labelDefinition(
        `equation-${kind}-${index}`,
        equation,
        index === 0 ? "First equation" : "Second equation",
      ),
    ),
  ),
);

/** The direction at (x, y), on the screen and six units long. */
const fieldValues: NamedValues = {
  x: "i",
  y: "j",
  vx: "kind < 2 ? sign * x : kind == 2 ? x : kind == 3 ? -y : drift * x - y",
  vy: "kind < 2 ? 2 * sign * y : kind == 2 ? -y : kind == 3 ? x : x + drift * y",
  norm: "max(0.001, sqrt(vx^2 + vy^2))",
  dx: "6 * vx / norm",
  dy: "-6 * vy / norm",
};

/** Where the solution through the start of an orbit is at the time t. */
const trajectoryValues: NamedValues = {
  radial: "1.9 * exp(drift * t)",
  x: "kind < 2 ? 1.9 * cos(phi) * exp(sign * t) : kind == 2 ? sx * 0.12 * exp(t) : (kind == 3 ? orbitRadius : radial) * cos(t + phi)",
  y: "kind < 2 ? 1.9 * sin(phi) * exp(2 * sign * t) : kind == 2 ? sy * 1.9 * exp(-t) : (kind == 3 ? orbitRadius : radial) * sin(t + phi)",
};

/**
 * Unstable orbits run from t = -3 to 0, starting near the origin and ending at distance 1.9; run
 * forward from there, they would leave the frame. The center needs a full turn of 2π to close its
 * curves. On the saddle, x grows from 0.12 to about 1.8 by t = 2.7 while y decays. The arrow at
 * the origin is left out because the field has no direction there.
 */
export const phasePortraits = defineSizedTemplate(
  320,
  335,
  "linear-phase-portraits",
  "Linear-system phase portraits",
  "Mathematics",
  "Quick Cartesian illustrations of six fixed linear systems: stable/unstable node, saddle, center, stable/unstable spiral. Curves are analytic solutions and arrows show increasing time. Use the existing Poincaré-disc plot tool for user-defined polynomial systems and numerical trajectories.",
  [
    choiceParameter(
      "kind",
      "Equilibrium",
      systems.map(({ name }) => name),
    ),
  ],
  [
    labelDefinition("x", "x", "Horizontal axis"),
    labelDefinition("y", "y", "Vertical axis"),
    ...equationLabels,
  ],
  {
    isUnstable: "kind == 1 || kind == 5",
    sign: "isUnstable ? 1 : -1",
    drift: "0.55 * sign",
  },
  [
    arrowNode([42, 115], [280, 115]),
    arrowNode([160, 218], [160, 12]),
    labelNode("x", [283, 115], [0, 22]),
    labelNode("y", [160, 12], [18, 0]),
    repeatNode("i", -2, 3, [
      repeatNode(
        "j",
        -2,
        3,
        [
          withCondition(
            "x^2 + y^2 > 0",
            arrowNode(
              ["160 + 43 * x - dx", "115 - 43 * y - dy"],
              ["160 + 43 * x + dx", "115 - 43 * y + dy"],
            ),
          ),
        ],
        fieldValues,
      ),
    ]),
    repeatNode(
      "orbit",
      0,
      "kind == 2 ? 4 : 8",
      [
        {
          ...sampleNode(
            "t",
            "isUnstable ? -3 : 0",
            `isUnstable ? 0 : kind == 3 ? ${2 * Math.PI} : 2.7`,
            ["160 + 43 * x", "115 - 43 * y"],
          ),
          samples: 30,
          values: trajectoryValues,
        },
      ],
      {
        phi: "orbit * π / 4",
        // The saddle has one branch in each quadrant.
        sx: "orbit < 2 ? 1 : -1",
        sy: "mod(orbit, 2) ? -1 : 1",
        orbitRadius: "0.5 + 0.18 * orbit",
      },
    ),
    filledStyle(circleNode([160, 115], 2.5)),
    ...equationLabels.map(({ key }, index) =>
      withCondition(
        `kind == ${Math.floor(index / 2)}`,
        labelNode(key, [160, 265], [0, 24 * (index % 2)]),
      ),
    ),
  ],
  "ODE differential equation dynamical system phase portrait node saddle center spiral equilibrium",
);
