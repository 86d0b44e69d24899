/*
 * Defines drawings of electron-pair mechanisms, d-orbital splitting and reversible equilibrium,
 * and gathers them in one list. In each template the kind parameter is the index of a choice, and
 * both the label definitions and the node conditions test that index, so reordering the choices
 * means renumbering them. Mechanism kinds also pick their product label by index. There, positions
 * follow from the column width col and the text size tem, so that bonds and curved arrows keep
 * clear of the atoms' text: the first arrow runs from the lone pair to the attacked atom, the
 * second from the bond to the leaving one.
 */
import type { DrawingTemplate, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  dashedStyle,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  repeatNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTicksX,
  axisTickTextX,
  axisTickTextY,
  axisX,
  axisY,
  curvedArrowNodes,
  dashedLevelNode,
  defineWideTemplate,
  labelReadoutRow,
  textLabelValues,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// How molecules react, and where their electrons are.

const organicMechanisms = defineWideTemplate(
  "organic-mechanisms",
  "Electron-pair reaction mechanism steps",
  "Organic chemistry",
  "Authored elementary proton transfer (hydroxide + HCl), SN2 substitution (hydroxide + methyl bromide), or hydroxide addition to formaldehyde. Curved full-head arrows move electron pairs from donor to electrophile and from the breaking bond to its atom. Only the shown elementary step is represented; the carbonyl product is the alkoxide before protonation. No general molecule editor, mechanism inference or stereochemical simulation.",
  [
    choiceParameter("kind", "Elementary step", [
      "Proton transfer",
      "Methyl SN2 substitution",
      "Carbonyl nucleophilic addition",
    ]),
  ],
  [
    textLabelDefinition("donor", "HO⁻", "Nucleophile"),
    ...shownFor("kind", [0], textLabelDefinition("hydrogen", "H", "Transferred proton")),
    ...shownFor("kind", [1], textLabelDefinition("methyl", "CH₃", "Electrophilic methyl")),
    ...shownFor("kind", [2], textLabelDefinition("carbon", "H₂C", "Carbonyl carbon")),
    ...shownFor("kind", [0], textLabelDefinition("chloride", "Cl", "Chlorine")),
    ...shownFor("kind", [1], textLabelDefinition("bromide", "Br", "Bromine")),
    ...shownFor("kind", [2], textLabelDefinition("oxygen", "O", "Carbonyl oxygen")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("product0", "H₂O + Cl⁻", "Proton-transfer products"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("product1", "CH₃OH + Br⁻", "Substitution products"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("product2", "HO—CH₂—O⁻", "Addition intermediate")),
    textLabelDefinition("legend", "Arrows move electron pairs", "Arrow convention"),
  ],
  {
    ...textLabelValues,
    center: "100 + col",
    acceptor: "100 + 2 * col",
    middle: "(center + acceptor) / 2",
    productY: "150 + row",
  },
  [
    insideLabelNode("donor", [100, 120]),
    // Its lone pair
    dotNode(["100 + 1.8 * tem", "120 - 0.2 * tem"], 1.8),
    dotNode(["100 + 1.8 * tem", "120 + 0.2 * tem"], 1.8),
    ...(
      [
        ["hydrogen", "chloride"],
        ["methyl", "bromide"],
        ["carbon", "oxygen"],
      ] as const
    ).flatMap(([attacked, leaving], kind) =>
      nodesWhen(
        `kind == ${kind}`,
        insideLabelNode(attacked, ["center", 120]),
        insideLabelNode(leaving, ["acceptor", 120]),
        labelNode(`product${kind}`, ["center", "productY"], [0, 25]),
      ),
    ),
    polylineNode(["center + 2 * tem", 120], ["acceptor - 2 * tem", 120]),
    withCondition(
      "kind == 2",
      polylineNode(["center + 2 * tem", 130], ["acceptor - 2 * tem", 130]),
    ),
    ...curvedArrowNodes(
      ["100 + 1.8 * tem", 120],
      ["100 + 0.3 * col", 20],
      ["center - 0.3 * col", 20],
      ["center - 1.8 * tem", 120],
    ),
    ...curvedArrowNodes(
      ["middle", 130],
      ["middle", 205],
      ["acceptor - 2 * tem", 205],
      ["acceptor - 1.5 * tem", 140],
    ),
    arrowNode(["center", "150 + row / 2"], ["center", "productY - 15"]),
    labelNode("legend", ["center", "productY"], [0, 65]),
  ],
  "organic reaction mechanism curved arrow electron pair SN2 proton transfer nucleophilic carbonyl",
);

/** The levels of some orbitals beside each other, with room for the spins of two electrons. */
const levelNodes = (orbitals: number, y: number): readonly TemplateNode[] => [
  repeatNode("orbital", 0, orbitals, [polylineNode(["x - sep - 18", y], ["x + sep + 18", y])], {
    x: `255 + (orbital - ${(orbitals - 1) / 2}) * step`,
  }),
];

/**
 * The energies and the unpaired count are constants that must agree with the arrows drawn. High
 * spin has four electrons below and two above: 4 × -0.4 + 2 × 0.6 = -0.4, with four unpaired. Low
 * spin has six below: 6 × -0.4 = -2.4, with none unpaired. The level helper reads step and sep by
 * name, so a template that uses it has to define both; they grow with the font to keep room for
 * text. Level names start from half a step past the last orbital's centre, which is 1.5 steps from
 * the middle for three orbitals and one step for two.
 */
const coordinationFields = defineWideTemplate(
  "coordination-fields",
  "Crystal-field splitting and spin filling",
  "Coordination chemistry",
  "Octahedral d6 high-spin or low-spin occupations, or tetrahedral e/t2 splitting without an electron-filling example. Octahedral levels are -0.4Delta and +0.6Delta; tetrahedral levels -0.6DeltaT and +0.4DeltaT, DeltaT/DeltaO=4/9 for the ideal comparison. CFSE excludes pairing energy. Arrows are electron spin, not transitions. No arbitrary ligand-field calculation or spectrochemical prediction.",
  [
    choiceParameter("kind", "Construction", [
      "Octahedral high-spin d6",
      "Octahedral low-spin d6",
      "Tetrahedral splitting",
    ]),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("lowerOct", "t₂g"),
      labelDefinition("upperOct", "eg"),
    ),
    ...shownFor("kind", [2], labelDefinition("lowerTet", "e"), labelDefinition("upperTet", "t₂")),
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("cfse", "CFSE / Δ(o)"),
      textLabelDefinition("unpaired", "Unpaired electrons"),
    ),
    ...shownFor("kind", [2], labelDefinition("ratio", "Δ(t) / Δ(o)")),
    ...shownFor("kind", [0, 1], textLabelDefinition("legend", "Electron arrows: spin occupancy")),
  ],
  {
    step: "max(95, 5 * fontSize / scale)",
    sep: "max(12, 0.8 * fontSize / scale)",
  },
  [
    ...nodesWhen(
      "kind < 2",
      ...levelNodes(3, 235),
      ...levelNodes(2, 90),
      ...[0, 1, 2].flatMap((orbital) => {
        // The same centre that the level helper computes for three orbitals: one step left of 255,
        // at 255, and one step right. Each orbital gets an up arrow at the left. The down arrow at
        // the right belongs to orbital 0 in both fillings, and to the other two only at low spin.
        // That makes 3 + 1 electrons here for high spin, joined by the two in the upper levels,
        // and 3 + 3 for low spin.
        const x = `255 + ${orbital - 1} * step`;
        return [
          arrowNode([`${x} - sep`, 260], [`${x} - sep`, 210]),
          // A weak field leaves only one pair.
          withCondition(
            orbital === 0 ? 1 : "kind == 1",
            arrowNode([`${x} + sep`, 210], [`${x} + sep`, 260]),
          ),
        ];
      }),
      ...[-0.5, 0.5].map((column) =>
        withCondition(
          "kind == 0",
          arrowNode([`255 + ${column} * step`, 115], [`255 + ${column} * step`, 65]),
        ),
      ),
      labelNode("lowerOct", ["255 + 1.5 * step", 235], [20, 4], "start"),
      labelNode("upperOct", ["255 + step", 90], [20, 4], "start"),
      valueReadoutRow("cfse", "kind == 0 ? -0.4 : -2.4"),
      valueReadoutRow("unpaired", "kind == 0 ? 4 : 0", 1),
      labelReadoutRow("legend", 2),
    ),
    ...nodesWhen(
      "kind == 2",
      ...levelNodes(2, 260),
      ...levelNodes(3, 115),
      labelNode("lowerTet", ["255 + step", 260], [20, 4], "start"),
      labelNode("upperTet", ["255 + 1.5 * step", 115], [20, 4], "start"),
      valueReadoutRow("ratio", 4 / 9),
    ),
  ],
  "ligand crystal field octahedral tetrahedral high spin low spin d6 CFSE",
);

/**
 * Takes the name of a parameter, not its value, so one curve can start from the initial fraction
 * and another from the changed one. At t = 0 the exponential is 1 and the curve starts at that
 * fraction; after that the gap to equilibrium shrinks by a factor e per unit of time. With K = 2
 * and a start of 0.2 it passes about 0.495 at t = 1 and ends within 0.004 of 0.667.
 */
const relaxationNode = (initial: string) =>
  sampleNode("t", 0, 5, [
    axisX("t", 0, 5),
    axisY(`equilibrium + (${initial} - equilibrium) * exp(-t)`),
  ]);

/**
 * With B / A = K and A + B = 1 the B fraction at equilibrium is K / (1 + K), so K = 2 gives 0.667.
 * Both relaxation curves use this one value and therefore approach the same height. The
 * driving-force curve is the logarithm of Q / K and crosses zero at that same fraction. It is
 * sampled from 0.02 to 0.98 because the logarithm has no finite value at 0 or 1. At the extreme
 * ratios 0.1 and 10 it reaches about ±6.2, which fits the range of ±7; the dashed line at y = 175
 * marks its zero.
 */
const chemicalEquilibrium = defineWideTemplate(
  "chemical-equilibrium",
  "Reversible equilibrium and perturbations",
  "Chemical equilibrium",
  "Ideal closed first-order A <-> B with equilibrium ratio K=B/A=kForward/kReverse and total fraction A+B=1. Time u=(kForward+kReverse)t. Views show relaxation, DeltaG/RT=ln(Q/K), or a change in initial fraction at unchanged K. Changing initial amounts changes the approach, not the equilibrium ratio. No arbitrary reaction, activity corrections or temperature/pressure equilibrium solver.",
  [
    choiceParameter("kind", "Construction", [
      "Reversible relaxation",
      "Reaction quotient and driving force",
      "Initial-composition perturbation",
    ]),
    numberParameter("ratio", "Equilibrium ratio K", 0.1, 10, 2, 0.1),
    numberParameter("initial", "Initial B fraction", 0.05, 0.95, 0.2, 0.05),
    numberParameter("changed", "Perturbed initial B fraction", 0.05, 0.95, 0.8, 0.05),
  ],
  [
    ...shownFor(
      "kind",
      [0, 2],
      labelDefinition("time", "u"),
      textLabelDefinition("fraction", "Mole fraction B"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("composition", "x(B)"),
      labelDefinition("driving", "ΔG / RT"),
    ),
    labelDefinition("ratio", "K"),
    labelDefinition("equilibrium", "x(B,eq)"),
    ...shownFor("kind", [2], textLabelDefinition("legend", "Solid: original; dashed: perturbed")),
  ],
  { equilibrium: "ratio / (1 + ratio)" },
  [
    ...nodesWhen(
      "kind != 1",
      ...axisFrameNodes("time", "fraction"),
      relaxationNode("initial"),
      ...axisTicksX([0, 2.5, 5], 0, 5),
      axisTickTextY(1, 80),
    ),
    ...nodesWhen("kind == 2", dashedStyle(relaxationNode("changed")), labelReadoutRow("legend", 2)),
    ...nodesWhen(
      "kind == 1",
      ...axisFrameNodes("composition", "driving"),
      sampleNode("t", 0.02, 0.98, [axisX("t", 0, 1), axisY("log(t / ((1 - t) * ratio))", -7, 7)]),
      dashedLevelNode(175),
      axisTickTextX(0.5, 255),
      axisTickTextY(0, 175),
    ),
    valueReadoutRow("ratio", "ratio"),
    valueReadoutRow("equilibrium", "equilibrium", 1),
  ],
  "reversible equilibrium reaction quotient Le Chatelier perturbation relaxation chemical thermodynamics",
);

/**
 * The templates are not exported on their own, so a new one has to be entered here before
 * importers can get it.
 */
export const reactionsAndComplexes: readonly DrawingTemplate[] = [
  organicMechanisms,
  coordinationFields,
  chemicalEquilibrium,
];
