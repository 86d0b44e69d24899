/*
 * Draws two or three overlapping circles and shades the regions that belong to a chosen set
 * operation. Regions are numbered by the circles they lie in, and a table of predicates says which
 * operations cover them. For both numbers of sets, the nodes are prepared when the module loads;
 * conditions on the parameters then pick the visible ones.
 */
import type { TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  withChoices,
} from "../../kit/defineTemplate.ts";
import {
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { isInside, type VennPoint, vennRadius, vennRegionBoundary } from "./vennRegions.ts";

/**
 * The position of a set in its array gives its bit in the region number, so the order must stay a,
 * b, c.
 */
interface VennSet {
  /**
   * Key of the label definition in the template.
   */
  readonly key: string;
  /**
   * Centres must be less than two radii, 124, apart, because the boundary code works out where the
   * circles cross.
   */
  readonly center: VennPoint;
  /**
   * Lies in the part of the circle outside the others, clear of the overlaps.
   */
  readonly labelAt: VennPoint;
}

const twoSets: readonly VennSet[] = [
  { key: "a", center: [125, 110], labelAt: [98, 110] },
  { key: "b", center: [195, 110], labelAt: [222, 110] },
];

const threeSets: readonly VennSet[] = [
  { key: "a", center: [125, 88], labelAt: [94, 68] },
  { key: "b", center: [195, 88], labelAt: [226, 68] },
  { key: "c", center: [160, 145], labelAt: [160, 180] },
];

/** Whether a choice covers a region, told by the sets that it lies in. */
const shadings: readonly (readonly [
  name: string,
  covers: (a: boolean, b: boolean, c: boolean, sets: number) => boolean,
])[] = [
  ["None", () => false],
  ["A", (a) => a],
  ["B", (_, b) => b],
  ["Union of all sets", (a, b, c) => a || b || c],
  ["A ∩ B", (a, b) => a && b],
  ["A only", (a, b, c) => a && !b && !c],
  ["Complement of A", (a) => !a],
  ["A △ B", (a, b) => a !== b],
  ["Intersection of all sets", (a, b, c, sets) => a && b && (c || sets === 2)],
  ["C (three sets)", (_a, _b, c) => c],
];

/**
 * Here region is a bit pattern, while "region" inside the condition text is the parameter, an
 * index into shadings.
 */
function vennRegionNodes(sets: readonly VennSet[]): readonly TemplateNode[] {
  const centers = sets.map(({ center }) => center);
  const regions = Array.from({ length: 2 ** sets.length }, (_, region) => {
    // With two sets the region stays below 4, so c is false.
    const [a, b, c] = [0, 1, 2].map((circle) => isInside(region, circle)) as [
      boolean,
      boolean,
      boolean,
    ];
    // Region 3 of two sets, inside A and B, collects choices 1, 2, 3, 4 and 8. The list is never
    // empty, since either "A" or "Complement of A" covers a region.
    const choices = shadings.flatMap(([, covers], choice) =>
      covers(a, b, c, sets.length) ? [`region == ${choice}`] : [],
    );
    return withCondition(
      choices.join(" || "),
      filledStyle(polylineNode(...vennRegionBoundary(centers, region)), 0.2, false),
    );
  });
  // Circles and labels come after the shading in the list.
  return nodesWhen(
    `count == ${sets.length}`,
    ...regions,
    ...sets.flatMap(({ center, key, labelAt }) => [
      circleNode(center, vennRadius),
      labelNode(key, labelAt, [0, 4]),
    ]),
  );
}

/**
 * The rectangle must match the frame of the region outlines, x 28 to 292 and y 18 to 210, or the
 * shaded outside would miss its border. The default 4 is the index of "A ∩ B".
 */
export const vennDiagram = defineTemplate(
  "venn-diagram",
  "Venn diagram",
  "Mathematics",
  "Two or three sets inside a universal set. Shading is built from disjoint circular regions, so intersections and complements export consistently. A and B operations include their portions inside C.",
  [
    withChoices(numberParameter("count", "Sets", 2, 3, 2, 1), [2, "Two sets"], [3, "Three sets"]),
    choiceParameter(
      "region",
      "Shaded region",
      shadings.map(([name]) => name),
      4,
    ),
  ],
  [
    labelDefinition("a", "A", "Set A"),
    labelDefinition("b", "B", "Set B"),
    { ...labelDefinition("c", "C", "Set C"), showWhen: { parameter: "count", equals: 3 } },
    labelDefinition("universe", "U", "Universal set"),
  ],
  {},
  [
    ...vennRegionNodes(twoSets),
    ...vennRegionNodes(threeSets),
    rectangleNode(28, 18, 264, 192),
    labelNode("universe", [286, 24], [-8, 10]),
  ],
  "sets probability union intersection complement symmetric difference Boolean",
);
