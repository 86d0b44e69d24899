/*
 * Turns a table of seven molecular shapes into one figure whose kind parameter picks the visible
 * shape. Each table entry yields bonds, atom circles, labels, lone pairs and an angle text, all
 * under a condition on its index. The central atom is shared by all shapes and is added once,
 * after them. Bond ends are formulas in the bond length and atom radius, so the drawing follows
 * both.
 */
import type { TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, onlyInWorkedExample } from "../../kit/lessonPreset.ts";
import {
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

interface MoleculeGeometry {
  /**
   * Serves both as the option text in the choice and as the default caption under the drawing.
   */
  readonly name: string;
  /** In bond lengths from the central atom, y downward; z is 1 toward the viewer and -1 away. */
  readonly atoms: readonly (readonly [x: number, y: number, z: -1 | 0 | 1])[];
  /**
   * Printed as written and not computed from the atoms, whose flat positions do not show the true
   * angles.
   */
  readonly angles: string;
  /**
   * Center of each pair in bond lengths, with y downward. Leaving it out means that no dots are
   * drawn.
   */
  readonly lonePairs?: readonly (readonly [x: number, y: number])[];
}

/**
 * The position in this list is the value of kind. The default 4 means tetrahedral, and the
 * lone-pair switch names 2 and 3 for bent and trigonal pyramidal, so reordering entries means
 * updating those numbers. An entry can have at most six atoms, since labels exist for ligand0 to
 * ligand5.
 */
const moleculeGeometries: readonly MoleculeGeometry[] = [
  {
    name: "Linear",
    atoms: [
      [-1, 0, 0],
      [1, 0, 0],
    ],
    angles: "180°",
  },
  {
    name: "Trigonal planar",
    atoms: [
      [0, -1, 0],
      [-0.866, 0.5, 0],
      [0.866, 0.5, 0],
    ],
    angles: "120°",
  },
  {
    name: "Bent",
    atoms: [
      [-0.8, 0.6, 0],
      [0.8, 0.6, 0],
    ],
    angles: "<109.5°",
    lonePairs: [
      [-0.45, -0.65],
      [0.45, -0.65],
    ],
  },
  {
    name: "Trigonal pyramidal",
    atoms: [
      [-0.9, 0.3, 0],
      [0.65, 0.65, 1],
      [0.65, -0.3, -1],
    ],
    angles: "<109.5°",
    lonePairs: [[0, -0.8]],
  },
  {
    name: "Tetrahedral",
    atoms: [
      [-0.8, -0.65, 0],
      [-0.8, 0.65, 0],
      [0.8, 0.45, 1],
      [0.8, -0.4, -1],
    ],
    angles: "109.5°",
  },
  {
    name: "Trigonal bipyramidal",
    atoms: [
      [0, -1, 0],
      [0, 1, 0],
      [-1, 0.15, 0],
      [0.8, 0.4, 1],
      [0.8, -0.35, -1],
    ],
    angles: "90°, 120°, 180°",
  },
  {
    name: "Octahedral",
    atoms: [
      [0, -1, 0],
      [0, 1, 0],
      [-1, 0, 0],
      [1, 0, 0],
      [-0.6, 0.45, 1],
      [0.6, -0.45, -1],
    ],
    angles: "90°, 180°",
  },
];

/** Between the two circles: a wedge toward the viewer, a hashed one away, else a line. */
function bondNodes(ux: number, uy: number, depth: -1 | 0 | 1): readonly TemplateNode[] {
  // These names are defined by the group around each bond, so the nodes work only inside such a
  // group.
  const start: TemplatePoint = ["startX", "startY"];
  const end: TemplatePoint = ["endX", "endY"];
  if (depth === 0) return [polylineNode(start, end)];
  if (depth > 0) {
    // This is the bond direction turned by a quarter and scaled to 4, half the width of the wide
    // end. A bond pointing right, with direction (1, 0), ends 4 units above and below its axis.
    const [dx, dy] = [-4 * uy, 4 * ux];
    const wedge = polylineNode(
      start,
      [`endX + ${dx}`, `endY + ${dy}`],
      [`endX - ${dx}`, `endY - ${dy}`],
      start,
    );
    return [filledStyle(wedge)];
  }
  // The strokes sit at 1/8 to 7/8 of the bond, leaving both ends free. Their full width grows with
  // the share, from 1 unit at the first to 7 at the last, which matches the outline of the solid
  // wedge.
  return [1, 2, 3, 4, 5, 6, 7].map((stroke) => {
    const share = stroke / 8;
    const [dx, dy] = [-4 * share * uy, 4 * share * ux];
    const [x, y] = [`startX + ${share} * (endX - startX)`, `startY + ${share} * (endY - startY)`];
    return polylineNode([`${x} + ${dx}`, `${y} + ${dy}`], [`${x} - ${dx}`, `${y} - ${dy}`]);
  });
}

/**
 * The index that flatMap passes becomes kind, which ties each shape to its option and its caption
 * key. A lone pair is drawn as two dots 3 units to either side of its center.
 */
const getGeometryNodes = (
  { angles, atoms, lonePairs = [] }: MoleculeGeometry,
  kind: number,
): readonly TemplateNode[] =>
  nodesWhen(
    `kind == ${kind}`,
    ...atoms.flatMap(([x, y, depth], index): readonly TemplateNode[] => {
      // Must not be zero, so an atom may not lie on the central one. It can be below 1 for a
      // foreshortened bond, such as 0.75 for (-0.6, 0.45).
      const distance = Math.hypot(x, y);
      const [ux, uy] = [x / distance, y / distance];
      const center: TemplatePoint = [`160 + ${x} * length`, `98 + ${y} * length`];
      // Each bond has its own group, so the same four names can hold different values for each
      // atom. The ends stop 1 unit outside both circles.
      return [
        {
          type: "group",
          at: [0, 0],
          values: {
            startX: `160 + ${ux} * (atomRadius + 1)`,
            startY: `98 + ${uy} * (atomRadius + 1)`,
            endX: `${center[0]} - ${ux} * (atomRadius + 1)`,
            endY: `${center[1]} - ${uy} * (atomRadius + 1)`,
          },
          nodes: bondNodes(ux, uy, depth),
        },
        circleNode(center, "atomRadius"),
        labelNode(`ligand${index}`, center, [0, 4.55], "middle", true),
      ];
    }),
    ...lonePairs.flatMap(([x, y]) =>
      [-3, 3].map((side) =>
        withCondition(
          "lonePairs",
          filledStyle(circleNode([`${160 + side} + ${x} * length`, `98 + ${y} * length`], 1.7)),
        ),
      ),
    ),
    onlyInWorkedExample(
      labelNode(
        `name${kind}`,
        [160, "max(188, 113 + length + atomRadius)"],
        [0, 0],
        "middle",
        true,
      ),
    ),
    onlyInWorkedExample(readoutNode(angles, [160, 212])),
  );

/**
 * The radius grows with the font but is capped at 0.28 of the bond length. The shortest projected
 * bond is about 0.716 of that length, so even at length 45 some 5 units of bond remain between the
 * circles. The caption moves down for long bonds: with radius 12 it stays at 188 for length 60 and
 * goes to 193 for length 68.
 */
export const molecularGeometry = defineTemplate(
  "molecular-geometry",
  "Molecular geometry (VSEPR)",
  "Chemistry",
  "Curated 2D projections of seven molecular geometries, with solid/hashed wedges for depth and ideal 3D angle guides. Bent and pyramidal presets use four electron regions with lone pairs; their angles are below 109.5°. Labels do not infer element valence or a molecule’s exact geometry.",
  [
    choiceParameter(
      "kind",
      "Molecular geometry",
      moleculeGeometries.map(({ name }) => name),
      4,
    ),
    numberParameter("length", "Bond length", 45, 68, 60),
    ...shownFor("kind", [2, 3], choiceParameter("lonePairs", "Lone pairs", ["Hidden", "Shown"], 1)),
    lessonPresetParameter,
  ],
  [
    labelDefinition("central", "A", "Central atom"),
    ...[0, 1, 2, 3, 4, 5].map((index) => ({
      ...labelDefinition(`ligand${index}`, "X", `Attached atom ${index + 1}`),
      showWhen: {
        parameter: "kind",
        oneOf: moleculeGeometries.flatMap(({ atoms }, kind) =>
          atoms.length > index ? [kind] : [],
        ),
      },
    })),
    ...moleculeGeometries.flatMap(({ name }, kind) =>
      shownFor("kind", [kind], textLabelDefinition(`name${kind}`, name, "Geometry caption")),
    ),
  ],
  { atomRadius: "min(0.28 * length, max(12, 0.72 * fontSize / scale))" },
  [
    ...moleculeGeometries.flatMap(getGeometryNodes),
    circleNode([160, 98], "atomRadius"),
    labelNode("central", [160, 98], [0, 4.55], "middle", true),
  ],
  "VSEPR molecule molecular geometry tetrahedral octahedral pyramidal bent bond angle lone pair wedge",
);
