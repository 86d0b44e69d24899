/*
 * Draws energy diagrams in which two atoms' levels combine into molecular levels that fill with
 * electrons from the bottom up. The template turns the chosen basis and electron count into named
 * values, and the node helpers splice those names into formula strings, so a renamed value must be
 * renamed in the strings too. Energy rises upward while y grows downward, so a lower level has a
 * larger y. A level shows its first electron as an up arrow and its second as a down arrow, and
 * the same counts feed the bond order readout.
 */
import type { TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

// Orbitals of the molecule stand in the middle, at x = 235; those of a pair that lie at one height
// 20 to its left and right. The atoms at the sides show their own levels, empty.

/** With as many electrons as stand in it, two at most. */
const levelNodes = (x: number, y: Formula, electrons: string): readonly TemplateNode[] => [
  polylineNode([x - 13, y], [x + 13, y]),
  withCondition(
    `occupancy && ${electrons} >= 1`,
    groupNode([x - 5, y], [arrowNode([0, -5], [0, -48])], 0, 0.6),
  ),
  withCondition(
    `occupancy && ${electrons} >= 2`,
    groupNode([x + 5, y], [arrowNode([0, -48], [0, -5])], 0, 0.6),
  ),
];

/** Each orbital of a pair gets one electron before either gets a second. */
const pairNodes = (y: Formula, electrons: string): readonly TemplateNode[] => [
  ...levelNodes(215, y, `((${electrons} > 0) + (${electrons} > 2))`),
  ...levelNodes(255, y, `((${electrons} > 1) + (${electrons} > 3))`),
];

/**
 * Puts the names of the molecular levels in one column at the right: x = 407 is the outer end of
 * the right atom's level (382 + 25), and the text starts 28 beyond it.
 */
const rowLabel = (key: string, y: Formula) => labelNode(key, [407, y], [28, 4], "start", true);

/**
 * Here single and pair are the x at which the dashed or thin connecting lines meet the middle
 * levels, on the side that faces the atom. A level reaches 13 to each side, so the left atom gets
 * 235 - 13 = 222 and 215 - 13 = 202, the right one 235 + 13 = 248 and 255 + 13 = 268. Moving or
 * widening the levels means changing these too.
 */
const atoms = [
  { x: 88, single: 222, pair: 202 },
  { x: 382, single: 248, pair: 268 },
];

/**
 * Each count takes what the levels below leave over, clamped between 0 and the capacity of 2 or 4.
 * The early ordering swaps the heights of σ(2p) and π(2p), so the offsets in sigmaCount and
 * piCount must swap with them. With basis 2 and 12 electrons the counts are 2, 2, 2 for σ(2p), 4
 * for π, 2 for π* and 0 for σ*(2p): bonding 8, antibonding 4, bond order 2. The two π* electrons
 * stand in separate orbitals. An odd count gives a half, as 11 gives 2.5.
 */
export const molecularOrbitals = defineSizedTemplate(
  470,
  370,
  "molecular-orbitals",
  "Molecular orbital energy diagrams",
  "Chemistry",
  "Homonuclear diatomic valence MO diagrams: a 1s pair, or 2s/2p levels with B₂–N₂ or O₂–Ne₂ ordering. Electrons fill degenerate π orbitals singly before pairing. Atomic side levels are unoccupied references. Relative energies are schematic; labels/occupancy do not infer atom identity, charge, or a general molecular wavefunction.",
  [
    choiceParameter(
      "basis",
      "Orbital ordering",
      ["1s pair", "2s/2p: B₂–N₂ ordering", "2s/2p: O₂–Ne₂ ordering"],
      2,
    ),
    {
      ...numberParameter("sElectrons", "1s electrons", 0, 4, 2, 1),
      showWhen: { parameter: "basis", equals: 0 },
    },
    {
      ...numberParameter("valence", "Valence electrons", 0, 16, 12, 1),
      showWhen: { parameter: "basis", atLeast: 1 },
    },
    choiceParameter("occupancy", "Electron arrows", ["Hidden", "Shown"], 1),
  ],
  [
    labelDefinition("left", "A", "Left atom"),
    labelDefinition("right", "B", "Right atom"),
    labelDefinition("s1", "1s", "Atomic 1s"),
    labelDefinition("s2", "2s", "Atomic 2s"),
    labelDefinition("p", "2p", "Atomic 2p"),
    labelDefinition("sigma1", "σ(1s)", "Bonding 1s"),
    labelDefinition("sigma1star", "σ*(1s)", "Antibonding 1s"),
    labelDefinition("sigma2", "σ(2s)", "Bonding 2s"),
    labelDefinition("sigma2star", "σ*(2s)", "Antibonding 2s"),
    labelDefinition("sigmaP", "σ(2p)", "Bonding sigma 2p"),
    labelDefinition("piP", "π(2p)", "Bonding pi 2p"),
    labelDefinition("piStar", "π*(2p)", "Antibonding pi 2p"),
    labelDefinition("sigmaStar", "σ*(2p)", "Antibonding sigma 2p"),
    labelDefinition("energy", "E", "Energy axis"),
    textLabelDefinition("bond", "Bond order", "Bond order caption"),
  ],
  {
    simple: "basis == 0",
    early: "basis == 1",
    count: "simple ? sElectrons : valence",
    lowerY: "simple ? 225 : 285",
    upperY: "simple ? 85 : 235",
    aoY: "simple ? 155 : 245",
    sigmaY: "early ? 135 : 185",
    piY: "early ? 185 : 135",
    // Filled from below
    lowerCount: "min(2, count)",
    upperCount: "max(0, min(2, count - 2))",
    sigmaCount: "max(0, min(2, early ? count - 8 : count - 4))",
    piCount: "max(0, min(4, early ? count - 4 : count - 6))",
    antiPiCount: "max(0, min(4, count - 10))",
    antiSigmaCount: "max(0, min(2, count - 14))",
    bonding: "lowerCount + (simple ? 0 : sigmaCount + piCount)",
    antibonding: "upperCount + (simple ? 0 : antiPiCount + antiSigmaCount)",
  },
  [
    arrowNode([25, 280], [25, 30]),
    labelNode("energy", [25, 20]),
    ...atoms.flatMap(({ single, x }) => [
      polylineNode([x - 25, "aoY"], [x + 25, "aoY"]),
      auxiliaryPolylineNode([x, "aoY"], [single, "lowerY"]),
      auxiliaryPolylineNode([x, "aoY"], [single, "upperY"]),
      withCondition("simple", labelInstanceNode("s1", [x, "aoY"], x, [0, -22], false)),
      withCondition("!simple", labelInstanceNode("s2", [x, "aoY"], x, [0, -22], false)),
    ]),
    ...levelNodes(235, "lowerY", "lowerCount"),
    ...levelNodes(235, "upperY", "upperCount"),
    ...nodesWhen("simple", rowLabel("sigma1", "lowerY"), rowLabel("sigma1star", "upperY")),
    ...nodesWhen(
      "!simple",
      rowLabel("sigma2", "lowerY"),
      rowLabel("sigma2star", "upperY"),
      ...atoms.flatMap(({ pair, single, x }) => [
        polylineNode([x - 25, 110], [x + 25, 110]),
        labelInstanceNode("p", [x, 110], x, [0, -22], false),
        auxiliaryPolylineNode([x, 110], [single, 35]),
        auxiliaryPolylineNode([x, 110], [pair, 85]),
        auxiliaryPolylineNode([x, 110], [single, "sigmaY"]),
        auxiliaryPolylineNode([x, 110], [pair, "piY"]),
      ]),
      ...levelNodes(235, "sigmaY", "sigmaCount"),
      ...pairNodes("piY", "piCount"),
      ...pairNodes(85, "antiPiCount"),
      ...levelNodes(235, 35, "antiSigmaCount"),
      rowLabel("sigmaP", "sigmaY"),
      rowLabel("piP", "piY"),
      rowLabel("piStar", 85),
      rowLabel("sigmaStar", 35),
    ),
    labelNode("left", [88, 300]),
    labelNode("right", [382, 300]),
    readoutNode("[bond] = {(bonding - antibonding) / 2}", [235, 343]),
  ],
  "chemistry bonding molecular orbital MO energy sigma pi antibonding Hund diatomic oxygen nitrogen",
);
