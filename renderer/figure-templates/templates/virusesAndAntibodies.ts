/*
 * Builds two schematic templates: four-stage virus pathways, and an antibody in three settings. A
 * pathway is put together from small symbols drawn around the origin, which are collected per
 * virus and stage and then moved as a group to their column. The labels and the symbols sit in
 * separate tables that are matched by position, so both must keep the same order as the options of
 * the kind parameter. The antibody is instead drawn at fixed coordinates, and the surroundings of
 * each view are placed to fit it.
 */
import type { DrawingTemplate, TemplateNode } from "../../figures/types.ts";
import { choiceParameter, shownFor, textLabelDefinition } from "../kit/defineTemplate.ts";
import {
  arcNode,
  arrowNode,
  circleNode,
  ellipseCubicNode,
  filledStyle,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../kit/nodes.ts";
import { defineWideTemplate, textLabelValues } from "../kit/wideTemplateKit.ts";

// Infections, and what answers them.

/** The stages of each kind of virus, by their labels. */
const virusStages = [
  ["attach", "enter", "assemble", "lyse"],
  ["enter", "integrate", "divide", "induce"],
  ["uncoat", "translate", "copy", "release"],
] as const;

/**
 * Takes plain numbers only, for particles whose place does not depend on the size of the cell.
 */
const particleNode = (x: number, y: number) => filledStyle(circleNode([x, y], 4), 0.3);

// Symbols within a cell, whose middle is the origin.
const chromosome = ellipseCubicNode(0, 0, 15, 8);
/**
 * The open V that marks viral DNA on the chromosome; daughterCells repeats it in a smaller size.
 */
const prophage = polylineNode([-10, -5], [0, 4], [10, -5]);
/**
 * Each centre is 25 units from the middle, so with their radius of 4 the particles stay inside a
 * host of the least radius, 36.
 */
const progeny = [
  particleNode(-20, -15),
  particleNode(20, -15),
  particleNode(-20, 15),
  particleNode(20, 15),
];

/**
 * A zigzag 32 wide that swings 3 to either side of y. The genome at 10 and its copy at -10
 * therefore do not touch.
 */
const strandNode = (y: number) =>
  polylineNode([-16, y + 3], [-8, y - 3], [0, y + 3], [8, y - 3], [16, y + 3]);
const genome = strandNode(10);

/**
 * The radius is a formula name that virusCycles defines, so symbols using it work only in a
 * template with that value. The host grows with the text, while the symbols inside keep their
 * size.
 */
const host = circleNode([0, 0], "radius");

/**
 * Measured from the top of the rim at -radius, so the phage stays seated when the host grows. At a
 * radius of 36 the head is centred at -56 and the tail ends at -38, 2 units above the rim.
 */
const attachedPhage = [
  circleNode([0, "-20 - radius"], 8),
  polylineNode([0, "-28 - radius"], [0, "-2 - radius"]),
  polylineNode([-6, "-4 - radius"], [0, "-2 - radius"], [6, "-4 - radius"]),
];

/**
 * Four arcs of 60 degrees, from 12 to 72, 102 to 162 and so on, leave gaps of 30 degrees that show
 * the broken wall.
 */
const burstHost = [0, 1, 2, 3].map((part) =>
  arcNode([0, 0], "radius", 90 * part + 12, 90 * part + 72),
);

/**
 * The four outer particles are about 46.5 units from the middle, beyond the wall at its least
 * radius of 36, and two remain within. The zero defaults in the callback only satisfy the type
 * checker, as each row has both numbers.
 */
const freedParticles = [
  [-42, -20],
  [42, -20],
  [-42, 20],
  [42, 20],
  [0, -15],
  [0, 15],
].map(([x = 0, y = 0]) => particleNode(x, y));

/**
 * Each of the two cells has its own chromosome and V mark, which shows the viral DNA passed on to
 * both. Their size is fixed and does not follow radius.
 */
const daughterCells = [-20, 20].flatMap((x) => [
  ellipseCubicNode(x, 0, 18, 30),
  ellipseCubicNode(x, 0, 12, 6),
  polylineNode([x - 7, -5], [x, 2], [x + 7, -5]),
]);

/**
 * Built without particleNode because x is a formula here. Being tied to radius keeps both outside
 * the wall: at 36 the nearer one is centred at 46 and reaches in to 42.
 */
const releasedParticles = [
  filledStyle(circleNode(["radius + 10", -5], 4), 0.3),
  filledStyle(circleNode(["radius + 15", 13], 4), 0.3),
];

/**
 * Indexed by kind and then by stage, in step with virusStages. A missing entry would leave its
 * label without a drawing, since the lookup falls back to an empty group. Several stages share the
 * same node objects, so these must not be changed in place.
 */
const stageSymbols: readonly (readonly (readonly TemplateNode[])[])[] = [
  [
    [host, chromosome, ...attachedPhage],
    [host, chromosome, genome],
    [host, chromosome, ...progeny],
    [...burstHost, ...freedParticles],
  ],
  [[host, chromosome], [host, chromosome, prophage], daughterCells, [host, chromosome, prophage]],
  [
    [host, genome],
    [host, genome, particleNode(-8, 8), particleNode(8, 8)],
    [host, genome, strandNode(-10)],
    [host, ...progeny, ...releasedParticles],
  ],
];

/**
 * With col at its minimum of 190 the stages stand at 90, 280, 470 and 660, and stage 1.5 gives
 * 375, the middle used for the title. The formula is unbracketed, so callers may only add to it or
 * subtract from it.
 */
const stageX = (stage: number) => `90 + ${stage} * col`;

/**
 * Only labels and symbols depend on kind; the three arrows between the four stages serve every
 * pathway. They keep 8 units from the rims, so at the minimum sizes the first runs from 90 + 36 +
 * 8 = 134 to 280 - 36 - 8 = 236. Both col and radius grow with the text size, which keeps room for
 * longer captions. The "enter" label belongs to two pathways and is therefore defined once, for
 * both.
 */
const virusCycles = defineWideTemplate(
  "virus-cycles",
  "Virus replication pathways",
  "Virology",
  "Four-stage authored tracks: lytic bacteriophage attachment through lysis; temperate-phage integration, host division and induction into the lytic cycle; or a positive-strand RNA virus entering, translating, copying RNA and releasing progeny. Stages are abbreviated and virus-specific, not universal replication rules. Cells/virions are symbols, not molecular structures or an infection simulation.",
  [
    choiceParameter("kind", "Construction", [
      "Lytic bacteriophage",
      "Lysogenic bacteriophage",
      "Positive-strand RNA virus",
    ]),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("attach", "Attach")),
    ...shownFor("kind", [0, 1], textLabelDefinition("enter", "Enter")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("assemble", "Replicate / assemble"),
      textLabelDefinition("lyse", "Lyse"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("integrate", "Integrate DNA"),
      textLabelDefinition("divide", "Host divides"),
      textLabelDefinition("induce", "Induce lytic cycle"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("uncoat", "Enter / uncoat"),
      textLabelDefinition("translate", "Translate RNA"),
      textLabelDefinition("copy", "Copy RNA"),
      textLabelDefinition("release", "Assemble / release"),
    ),
    ...shownFor("kind", [0], textLabelDefinition("lytic", "Lytic bacteriophage")),
    ...shownFor("kind", [1], textLabelDefinition("lysogenic", "Temperate bacteriophage")),
    ...shownFor("kind", [2], textLabelDefinition("rna", "Positive-strand RNA virus")),
  ],
  {
    ...textLabelValues,
    col: "max(190, 12 * textFontSize / scale)",
    radius: "max(36, 2.3 * tem)",
  },
  [
    ...virusStages.flatMap((stages, kind) =>
      nodesWhen(
        `kind == ${kind}`,
        ...stages.flatMap((label, stage) => [
          labelNode(label, [stageX(stage), "150 + radius"], [0, 30]),
          groupNode([stageX(stage), 150], stageSymbols[kind]?.[stage] ?? []),
        ]),
        labelNode(["lytic", "lysogenic", "rna"][kind] ?? "", [stageX(1.5), 40], [0, -20]),
      ),
    ),
    ...[0, 1, 2].map((stage) =>
      arrowNode([`${stageX(stage)} + radius + 8`, 150], [`${stageX(stage + 1)} - radius - 8`, 150]),
    ),
  ],
  "virus phage lytic lysogenic prophage positive strand RNA replication microbiology",
);

/**
 * Mirrored about x = 255, with the arms and stem meeting at [255, 170]. The two short strokes run
 * parallel to the arms on their outer side. Every view includes these lines, so moving them means
 * moving the epitopes, particles and pointer lines as well.
 */
const antibody = [
  polylineNode([207, 122], [255, 170], [303, 122]),
  polylineNode([255, 170], [255, 235]),
  polylineNode([200, 129], [231, 160]),
  polylineNode([310, 129], [279, 160]),
];

/** On the tips of the arms. */
const epitopeNodes = (radius: number) =>
  [207, 303].map((x) => filledStyle(circleNode([x, 109], radius), 0.25));

/**
 * Epitopes are centred at y = 109, so the radius of 12 in the binding view ends at 121, just above
 * the arm tips at 122. In the cross-linking view each epitope centre is about 51 units from the
 * centre of its particle, whose radius is 55, so the epitope straddles the particle's edge where
 * the arm meets it. The whole-molecule label appears only when kind is above 0, as the first view
 * names the parts instead.
 */
const antibodyInteractions = defineWideTemplate(
  "antibody-interactions",
  "Antibody structure and antigen binding",
  "Immunology",
  "Symbolic IgG with two Fab antigen-binding arms and an Fc stem; bivalent binding to matching epitopes; or antibody cross-linking between antigen-bearing particles. Y shapes summarize heavy/light-chain organization. Binding is schematic, not affinity kinetics, a structural protein model, immune-response prediction or a claim that every antibody is a monomeric IgG.",
  [
    choiceParameter("kind", "Construction", [
      "IgG domains",
      "Bivalent antigen binding",
      "Antigen cross-linking",
    ]),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("fab", "Fab arms"),
      textLabelDefinition("fc", "Fc stem"),
      textLabelDefinition("sites", "Antigen-binding sites"),
    ),
    ...shownFor("kind", [1], textLabelDefinition("antigen", "Matching epitopes")),
    ...shownFor("kind", [1, 2], textLabelDefinition("igg", "IgG")),
    ...shownFor("kind", [2], textLabelDefinition("crosslink", "Cross-linked particles")),
  ],
  {},
  [
    ...antibody,
    ...nodesWhen(
      "kind == 0",
      labelNode("fab", [80, 120], [-15, 0], "end"),
      polylineNode([80, 135], [195, 145]),
      labelNode("fc", [360, 230], [20, 4], "start"),
      polylineNode([350, 230], [265, 220]),
      labelNode("sites", [255, 60], [0, -20]),
      polylineNode([200, 80], [207, 112]),
      polylineNode([310, 80], [303, 112]),
    ),
    ...nodesWhen("kind == 1", ...epitopeNodes(12), labelNode("antigen", [255, 60], [0, -20])),
    ...nodesWhen(
      "kind == 2",
      circleNode([165, 80], 55),
      circleNode([345, 80], 55),
      ...epitopeNodes(9),
      labelNode("crosslink", [255, 0], [0, -20]),
    ),
    withCondition("kind > 0", labelNode("igg", [255, 260], [0, 25])),
  ],
  "immunoglobulin IgG antibody antigen Fab Fc binding epitope bivalent cross linking",
);

/**
 * The only way out of this module for both templates; a further one must be added here too.
 */
export const virusesAndAntibodies: readonly DrawingTemplate[] = [virusCycles, antibodyInteractions];
