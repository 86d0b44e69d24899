/*
 * Draws four Lewis structures and an orbital box diagram. The molecules share their parameters,
 * their bond nodes and the brackets for a charge, and differ in angles, labels and the places of
 * lone pairs. A bond is drawn along the x axis and then turned about the central atom, while lone
 * pairs are given in figure coordinates. The parameters are read by name inside the shared nodes,
 * so a template that uses such a node must declare the matching parameter. The orbital diagram
 * compares the electron count with a threshold for each arrow.
 */
import type { DrawingTemplate, Expression, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
  withChoices,
} from "../../kit/defineTemplate.ts";
import {
  arcNode,
  arrowNode,
  circleNode,
  degreeTextNode,
  filledStyle,
  groupNode,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";

// Lewis structures have their central atom at (160, 100). Their bonds, electrons and charge can be
// changed, so that other molecules can be drawn with them, too.

const bondLengthParameter = numberParameter("length", "Bond length (relative)", 55, 85, 70);

/**
 * One order applies to all bonds of a molecule; `value` is just the default.
 */
const bondOrderParameter = (value: number) =>
  withChoices(
    numberParameter("order", "Bond order", 1, 3, value, 1),
    [1, "Single"],
    [2, "Double"],
    [3, "Triple"],
  );

/**
 * The number itself serves as the condition, so "Hidden" must stay first, at 0.
 */
const lonePairParameter = choiceParameter(
  "lonePairs",
  "Lone-pair notation",
  ["Hidden", "Shown"],
  1,
);

const chargeParameter = choiceParameter("charge", "Charge annotation", [
  "None",
  "Brackets and charge",
]);

/**
 * The label shares its key with the parameter and is offered only while the brackets are drawn.
 */
const chargeLabel = {
  ...labelDefinition("charge", "q", "Molecular charge"),
  showWhen: { parameter: "charge", equals: 1 },
};

/**
 * The brackets lie 120 to either side of the centre. At the greatest bond length, 85, the outer
 * lone pairs of carbon dioxide are at 268 and still inside 280.
 */
const chargeBracketNodes = nodesWhen(
  "charge",
  polylineNode([53, 35], [40, 35], [40, 195], [53, 195]),
  polylineNode([267, 35], [280, 35], [280, 195], [267, 195]),
  labelNode("charge", [280, 35], [7, -6], "start"),
);

/**
 * Strokes run from 14 to 13 short of the atom, which leaves room for both letters. At length 70
 * the hatches go from 16, where they have no height, to 56, where they reach 5.4 to either side,
 * so they widen outwards like the wedge.
 */
const singleBonds = {
  single: polylineNode([14, 0], ["length - 13", 0]),
  /** Towards the reader */
  wedge: filledStyle(polylineNode([14, 0], ["length - 13", -6], ["length - 13", 6], [14, 0])),
  /** Away from the reader */
  hashed: {
    type: "repeat",
    index: "hatch",
    from: 0,
    to: 7,
    values: { hatchX: "16 + hatch * (length - 30) / 6" },
    nodes: [polylineNode(["hatchX", "-0.9 * hatch"], ["hatchX", "0.9 * hatch"])],
  },
} satisfies { readonly [representation: string]: TemplateNode };

/** From the centre to an atom, at an angle in radians, clockwise from the right. */
const lewisBondNode = (
  atom: string,
  angle: Expression,
  representation: keyof typeof singleBonds = "single",
): TemplateNode => {
  const lines = (...heights: readonly number[]) =>
    heights.map((y) => polylineNode([14, y], ["length - 13", y]));
  // The atom turns with its bond: at length 70 and an angle of pi it lands at (90, 100). The
  // representation matters for single bonds alone, since double and triple bonds are plain
  // parallel strokes.
  return groupNode(
    [160, 100],
    [
      withCondition("order == 1", singleBonds[representation]),
      ...nodesWhen("order == 2", ...lines(-3, 3)),
      ...nodesWhen("order == 3", ...lines(-5, 0, 5)),
      insideLabelNode(atom, ["length", 0]),
    ],
    angle,
  );
};

/**
 * Two dots make a pair. They don't turn with the bonds, so each molecule has to place them clear
 * of its own.
 */
const lonePairNodes = (...dots: readonly (readonly [x: Expression, y: Expression])[]) =>
  nodesWhen("lonePairs", ...dots.map((dot) => filledStyle(circleNode(dot, 1.7))));

/**
 * As y grows downwards, 90 degrees points straight down. The default of 104.5 puts the bonds at
 * 142.25 and 37.75 degrees, leaving the top free for the lone pairs. Bonds take radians, but the
 * arc takes degrees.
 */
const lewisWater = defineTemplate(
  "lewis-water",
  "Water Lewis structure",
  "Chemistry",
  "H₂O: two single bonds and two lone pairs on oxygen. The adjustable H–O–H angle defaults to 104.5°.",
  [
    bondLengthParameter,
    numberParameter("angle", "H–O–H angle (degrees)", 90, 120, 104.5),
    bondOrderParameter(1),
    lonePairParameter,
    chargeParameter,
  ],
  [
    textLabelDefinition("center", "O", "Oxygen"),
    textLabelDefinition("left", "H", "First hydrogen"),
    textLabelDefinition("right", "H", "Second hydrogen"),
    chargeLabel,
  ],
  { leftAngle: "radians(90 + angle / 2)", rightAngle: "radians(90 - angle / 2)" },
  [
    lewisBondNode("left", "leftAngle"),
    lewisBondNode("right", "rightAngle"),
    insideLabelNode("center", [160, 100]),
    ...lonePairNodes([145, 76], [153, 73], [167, 73], [175, 76]),
    arcNode([160, 100], 28, "90 - angle / 2", "90 + angle / 2"),
    degreeTextNode("angle", [160, 142], [0, 12]),
    ...chargeBracketNodes,
  ],
  "Lewis molecule lone pairs H2O bonding VSEPR bent",
);

/**
 * The dots depend on `length` so that they follow the oxygens: at 70 the right one has pairs at x
 * = 253 and around 230.
 */
const lewisCarbonDioxide = defineTemplate(
  "lewis-carbon-dioxide",
  "Carbon dioxide Lewis structure",
  "Chemistry",
  "CO₂: linear O=C=O with two lone pairs on each oxygen. Bond/electron controls also support user-authored schematics.",
  [bondLengthParameter, bondOrderParameter(2), lonePairParameter, chargeParameter],
  [
    textLabelDefinition("center", "C", "Carbon"),
    textLabelDefinition("left", "O", "First oxygen"),
    textLabelDefinition("right", "O", "Second oxygen"),
    chargeLabel,
  ],
  {},
  [
    lewisBondNode("left", Math.PI),
    lewisBondNode("right", 0),
    // One pair beyond each oxygen and one above it
    ...[-1, 1].flatMap((side) =>
      lonePairNodes(
        [`160 + ${side} * (length + 23)`, 96],
        [`160 + ${side} * (length + 23)`, 104],
        [`156 + ${side} * length`, 76],
        [`164 + ${side} * length`, 76],
      ),
    ),
    insideLabelNode("center", [160, 100]),
    ...chargeBracketNodes,
  ],
  "Lewis molecule CO2 double bonds linear VSEPR",
);

/**
 * The angles are 162, 75.6 and 14.4 degrees, all below the horizontal, which keeps the space above
 * nitrogen free for its pair.
 */
const lewisAmmonia = defineTemplate(
  "lewis-ammonia",
  "Ammonia Lewis structure",
  "Chemistry",
  "NH₃: three single bonds and one nitrogen lone pair. Solid and hashed wedges indicate a schematic pyramidal arrangement.",
  [bondLengthParameter, bondOrderParameter(1), lonePairParameter, chargeParameter],
  [
    textLabelDefinition("center", "N", "Nitrogen"),
    textLabelDefinition("left", "H", "Left hydrogen"),
    textLabelDefinition("front", "H", "Front hydrogen"),
    textLabelDefinition("back", "H", "Back hydrogen"),
    chargeLabel,
  ],
  {},
  [
    lewisBondNode("left", 0.9 * Math.PI),
    lewisBondNode("front", 0.42 * Math.PI, "wedge"),
    lewisBondNode("back", 0.08 * Math.PI, "hashed"),
    insideLabelNode("center", [160, 100]),
    ...lonePairNodes([156, 72], [164, 72]),
    ...chargeBracketNodes,
  ],
  "Lewis molecule NH3 lone pair pyramidal VSEPR",
);

/**
 * The keys `a` to `d` tie each hydrogen's label to its bond. There is no lone-pair parameter
 * because no node here would read it.
 */
const lewisMethane = defineTemplate(
  "lewis-methane",
  "Methane Lewis structure",
  "Chemistry",
  "CH₄: four single bonds and no carbon lone pairs. Wedges indicate a schematic tetrahedral arrangement, not a measured projection.",
  [bondLengthParameter, bondOrderParameter(1), chargeParameter],
  [
    textLabelDefinition("center", "C", "Carbon"),
    ...["a", "b", "c", "d"].map((key, index) =>
      textLabelDefinition(key, "H", `Hydrogen ${index + 1}`),
    ),
    chargeLabel,
  ],
  {},
  [
    lewisBondNode("a", 1.15 * Math.PI),
    lewisBondNode("b", 1.85 * Math.PI),
    lewisBondNode("c", 0.4 * Math.PI, "wedge"),
    lewisBondNode("d", 0.8 * Math.PI, "hashed"),
    insideLabelNode("center", [160, 100]),
    ...chargeBracketNodes,
  ],
  "Lewis molecule CH4 tetrahedral VSEPR",
);

/** In the order in which they fill, `start` electrons before them. */
const subshells = [
  { key: "s1", text: "1s", boxes: 1, start: 0, y: 185 },
  { key: "s2", text: "2s", boxes: 1, start: 2, y: 148 },
  { key: "p2", text: "2p", boxes: 3, start: 4, y: 111 },
  { key: "s3", text: "3s", boxes: 1, start: 10, y: 74 },
  { key: "p3", text: "3p", boxes: 3, start: 12, y: 37 },
];

/**
 * A subshell's second arrows begin at `start + boxes`. With 8 electrons, 2p starts at 4: its boxes
 * need more than 4, 5 and 6 for a first arrow and get it, but a second needs more than 7, 8 and 9,
 * so just the first box is paired.
 */
const orbitalBoxes = defineTemplate(
  "orbital-boxes",
  "Orbital box diagram",
  "Chemistry",
  "Ground-state filling of 1s–3p for one to eighteen electrons. Degenerate p orbitals fill singly before pairing, following Hund’s rule.",
  [numberParameter("electrons", "Electrons (1–18)", 1, 18, 8, 1)],
  subshells.map(({ key, text }) => labelDefinition(key, text, `${text} label`)),
  {},
  [
    arrowNode([50, 200], [50, 20]),
    ...subshells.flatMap(({ boxes, key, start, y }) => [
      labelNode(key, [100, y - 13], [-10, 4], "end"),
      ...Array.from({ length: boxes }, (_, box) => {
        const x = 135 + 38 * box;
        return [
          polylineNode([x, y], [x + 30, y], [x + 30, y - 28], [x, y - 28], [x, y]),
          // Every box takes an electron before any takes a second.
          withCondition(`electrons > ${start + box}`, arrowNode([x + 10, y - 5], [x + 10, y - 23])),
          withCondition(
            `electrons > ${start + boxes + box}`,
            arrowNode([x + 20, y - 23], [x + 20, y - 5]),
          ),
        ];
      }).flat(),
    ]),
  ],
  "electron configuration Aufbau Hund Pauli atomic orbitals spin oxygen",
);

export const bondingFigures: readonly DrawingTemplate[] = [
  lewisWater,
  lewisCarbonDioxide,
  lewisAmmonia,
  lewisMethane,
  orbitalBoxes,
];
