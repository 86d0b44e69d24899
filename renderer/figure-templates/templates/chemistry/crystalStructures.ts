/*
 * Draws a cubic unit cell in oblique projection, with lattice points for three cubic lattices and
 * an optional highlighted plane. Places are given in cube edges and pass through one projection,
 * so edges, atoms and planes stay aligned when the depth changes. The edges come from the list of
 * corners, which also supplies the corner atoms. The nodes for every lattice and plane are built
 * at load time, and conditions on the user's choices select what is shown.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

/** In edges of the cube: to the right, up and into the page. */
type CellPlace = readonly [right: number, up: number, back: number];

/**
 * Going back shifts a point right and up, and only that part depends on the depth. The corner [1,
 * 1, 1] becomes 227 + 70 * depth and 100 - 55 * depth, so 297 and 45 at depth 1.
 */
const project = ([right, up, back]: CellPlace): TemplatePoint => [
  `${82 + 145 * right} + ${70 * back} * depth`,
  `${245 - 145 * up} - ${55 * back} * depth`,
];

const cubeCorners = [0, 1].flatMap((right) =>
  [0, 1].flatMap((up) => [0, 1].map((back): CellPlace => [right, up, back])),
);

/** From each corner along every axis that leads away from it. */
const edgeNodes = cubeCorners.flatMap((corner) =>
  corner.flatMap((start, axis) => {
    // A corner already at 1 on this axis is the far end of an edge. Skipping it leaves 12 of the
    // 24 pairs of corner and axis, so no edge is drawn twice.
    if (start === 1) return [];
    // The cast is needed because map returns a plain array type, though the length stays three.
    const end = corner.map((place, index) => (index === axis ? 1 : place)) as unknown as CellPlace;
    // The three edges that meet at the lower left back corner lie behind the cube in this view, so
    // they get the auxiliary line style.
    const isHidden = [corner, end].some(([right, up, back]) => !right && !up && back);
    const draw = isHidden ? auxiliaryPolylineNode : polylineNode;
    return [draw(project(corner), project(end))];
  }),
);

const atomNodes = (radius: number, opacity: number, places: readonly CellPlace[]) =>
  places.map((place) => filledStyle(circleNode(project(place), radius), opacity));

/**
 * Each face center belongs to two cells, so these six count as 3 atoms. With 8 corners at one
 * eighth each, that makes the 4 shown for the face-centered lattice.
 */
const faceCenters: readonly CellPlace[] = [
  [0.5, 0.5, 0],
  [0.5, 0.5, 1],
  [0.5, 0, 0.5],
  [0.5, 1, 0.5],
  [0, 0.5, 0.5],
  [1, 0.5, 0.5],
];

/**
 * Corners must be listed in order around the outline. The first one is repeated to close it.
 */
const planeNode = (...corners: readonly CellPlace[]) =>
  filledStyle(polylineNode(...[...corners, ...corners.slice(0, 1)].map(project)), 0.12);

/**
 * The lattice parameter changes only the printed length, not the size of the drawn cube. The plane
 * label stays at x 345 until the depth passes about 1.19, then keeps 35 units to the right of the
 * cube, at 367 for depth 1.5.
 */
export const crystalStructures = defineSizedTemplate(
  420,
  400,
  "crystal-structures",
  "Cubic crystal unit cells",
  "Chemistry",
  "Simple, body-centered and face-centered cubic lattice-point diagrams in oblique projection. Optional (100), (110), (111) planes show geometric intercepts. Dots mark atom centers, not space-filling radii. Atom count includes boundary sharing; no arbitrary crystal basis, diffraction simulation or surface chemistry.",
  [
    choiceParameter("kind", "Cubic lattice", [
      "Simple cubic",
      "Body-centered cubic",
      "Face-centered cubic",
    ]),
    choiceParameter("plane", "Highlighted plane", ["None", "(100)", "(110)", "(111)"]),
    numberParameter("depth", "Projection depth", 0.5, 1.5, 1, 0.1),
    numberParameter("lattice", "Lattice parameter a (nm)", 0.1, 2, 0.4, 0.05),
  ],
  [
    labelDefinition("a", "a", "Lattice parameter"),
    textLabelDefinition("count", "Atoms per cell", "Atom-count caption"),
    labelDefinition("p100", "(100)", "100 plane"),
    labelDefinition("p110", "(110)", "110 plane"),
    labelDefinition("p111", "(111)", "111 plane"),
  ],
  {},
  [
    ...edgeNodes,
    withCondition("plane == 1", planeNode([1, 0, 0], [1, 1, 0], [1, 1, 1], [1, 0, 1])),
    withCondition("plane == 2", planeNode([1, 0, 0], [0, 1, 0], [0, 1, 1], [1, 0, 1])),
    withCondition("plane == 3", planeNode([1, 0, 0], [0, 1, 0], [0, 0, 1])),
    ...atomNodes(5, 0.35, cubeCorners),
    ...nodesWhen("kind == 1", ...atomNodes(7, 0.5, [[0.5, 0.5, 0.5]])),
    ...nodesWhen("kind == 2", ...atomNodes(6, 0.5, faceCenters)),
    labelNode("a", [154.5, 245], [0, 18], "middle", true),
    ...["p100", "p110", "p111"].map((key, index) =>
      withCondition(`plane == ${index + 1}`, labelNode(key, ["max(345, 262 + 70 * depth)", 130])),
    ),
    // Cells share the atoms at their corners and faces.
    readoutNode("[count] = {kind == 0 ? 1 : kind == 1 ? 2 : 4}", [200, 245], [0, 36]),
    readoutNode("[a] = {round(lattice, 2)} nm", [200, 245], [0, 60]),
  ],
  "crystal lattice unit cell simple cubic body centered face centered BCC FCC Miller plane solid state",
);
