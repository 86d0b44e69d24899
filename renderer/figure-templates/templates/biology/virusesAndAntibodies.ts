/*
 * Draws two wide templates, one of four-stage virus cycles and one of an antibody with what it
 * binds. Node lists built once around a cell at the origin are shared between stages, then moved
 * and scaled as groups, while the antibody is drawn directly in figure coordinates. The parameter
 * `kind` selects the construction in both, and its number has to agree in the choices, the label
 * definitions and the node conditions. For the virus cycles that number is also a track's place in
 * the table, and the keys of the table name the labels.
 */
import type { DrawingTemplate, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import { choiceParameter, shownFor, textLabelDefinition } from "../../kit/defineTemplate.ts";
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
} from "../../kit/nodes.ts";
import { defineWideTemplate, textLabelValues } from "../../kit/wideTemplateKit.ts";

// Infections, and what answers them.

// What is in a cell, whose middle is the origin and whose radius is 36. Cells grow with their names.
const host = circleNode([0, 0], 36);
/**
 * At x = 8 its lower edge is about 6.8 below the middle. The strand at height 10 has its upper
 * corner there at 7, so it passes just under the chromosome.
 */
const chromosome = ellipseCubicNode(0, 0, 15, 8);
/**
 * Its ends at x = -10 and 10 lie 5 above the middle, where the chromosome reaches about 6, so the
 * mark stays inside that ellipse.
 */
const prophage = polylineNode([-10, -5], [0, 4], [10, -5]);

/**
 * Places are relative to the middle of the cell, and the result is a list, to be spread into a
 * stage.
 */
const particleNodes = (...places: readonly TemplatePoint[]) =>
  places.map((place) => filledStyle(circleNode(place, 4), 0.3));
/**
 * Each is 25 from the middle, so with its radius of 4 it reaches 29 and stays within the host's
 * 36.
 */
const progeny = particleNodes([-20, -15], [20, -15], [-20, 15], [20, 15]);

/**
 * A zigzag 32 wide that swings 3 to either side of `y`. At 10 it covers 7 to 13, and its copy at
 * -10 mirrors that range above the middle.
 */
const strandNode = (y: number) =>
  polylineNode([-16, y + 3], [-8, y - 3], [0, y + 3], [8, y - 3], [16, y + 3]);
const genome = strandNode(10);

/**
 * The head's lower edge is at -48, where the tail starts. The tail ends at -38, 2 outside the
 * host's edge, so the phage stands on the cell without entering it.
 */
const attachedPhage = [
  circleNode([0, -56], 8),
  polylineNode([0, -48], [0, -38]),
  polylineNode([-6, -40], [0, -38], [6, -40]),
];

/**
 * Four arcs of 60 degrees, from 12 to 72, 102 to 162 and so on, leave gaps of 30 degrees in the
 * wall.
 */
const burstHost = [0, 1, 2, 3].map((part) => arcNode([0, 0], 36, 90 * part + 12, 90 * part + 72));

/**
 * With half-widths of 17 around -19 and 19, the two cells leave a gap of 4 and together are as
 * wide as one host, 72. Each repeats the prophage mark at a smaller size.
 */
const daughterCells = [-19, 19].flatMap((x) => [
  ellipseCubicNode(x, 0, 17, 30),
  ellipseCubicNode(x, 0, 12, 6),
  polylineNode([x - 7, -5], [x, 2], [x + 7, -5]),
]);

/**
 * The order of the keys in `stages` is the order from left to right, so keys that look like
 * integers would be moved to the front.
 */
interface VirusTrack {
  /**
   * The key of a label, not its text: "lytic" shows what the definition of that name holds.
   */
  readonly title: string;
  /** What is to be seen, by the label. */
  readonly stages: { readonly [label: string]: readonly TemplateNode[] };
}

/**
 * A track's index is the value of `kind` that shows it, so the order must follow the choices. Each
 * needs four stages, because the three arrows between them and the centred title are laid out for
 * that number.
 */
const virusTracks: readonly VirusTrack[] = [
  {
    title: "lytic",
    stages: {
      attach: [host, chromosome, ...attachedPhage],
      enter: [host, chromosome, genome],
      assemble: [host, chromosome, ...progeny],
      lyse: [
        ...burstHost,
        ...particleNodes([-42, -20], [42, -20], [-42, 20], [42, 20], [0, -15], [0, 15]),
      ],
    },
  },
  {
    title: "lysogenic",
    stages: {
      enter: [host, chromosome],
      integrate: [host, chromosome, prophage],
      divide: daughterCells,
      induce: [host, chromosome, prophage],
    },
  },
  {
    title: "rna",
    stages: {
      uncoat: [host, genome],
      translate: [host, genome, ...particleNodes([-8, 8], [8, 8])],
      copy: [host, genome, strandNode(-10)],
      release: [host, ...progeny, ...particleNodes([46, -5], [51, 13])],
    },
  },
];

/**
 * With `col` at 190, stage 2 is at 470, and 1.5 gives 375, the middle of the row. The result is a
 * bare sum: terms can be appended to it, but a factor would need parentheses.
 */
const stageX = (stage: number) => `90 + ${stage} * col`;

/**
 * Groups are scaled by `radius / 36`, so a radius of 54 enlarges the symbols by 1.5 while the
 * arrows keep 8 clear of the cells. At the smallest values an arrow is 190 - 72 - 16 = 102 long.
 * The arrows carry no condition since they fit every track.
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
    ...virusTracks.flatMap(({ stages, title }, kind) =>
      nodesWhen(
        `kind == ${kind}`,
        labelNode(title, [stageX(1.5), 40], [0, -20]),
        ...Object.entries(stages).flatMap(([label, symbols], stage) => [
          labelNode(label, [stageX(stage), "150 + radius"], [0, 30]),
          groupNode([stageX(stage), 150], symbols, 0, "radius / 36"),
        ]),
      ),
    ),
    ...[0, 1, 2].map((stage) =>
      arrowNode([`${stageX(stage)} + radius + 8`, 150], [`${stageX(stage + 1)} - radius - 8`, 150]),
    ),
  ],
  "virus phage lytic lysogenic prophage positive strand RNA replication microbiology",
);

/**
 * Mirrored about x = 255. The short strokes run parallel to the arms, about 10 outside them. An
 * epitope of radius 12 ends 1 above an arm's tip at 122, one of radius 9 ends 4 above it.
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
 * The antibody has no condition, so the constructions differ just in what surrounds it. For
 * cross-linking, the epitopes are about 51 from the centres of particles of radius 55 and so sit
 * on their rims. Moving the arms means moving epitopes and particles, too.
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

export const virusesAndAntibodies: readonly DrawingTemplate[] = [virusCycles, antibodyInteractions];
