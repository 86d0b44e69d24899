/*
 * Draws a plant, animal or bacterial cell with numbered callouts and a matching column of prompts
 * on the right. Three node lists hold the artwork, while a separate table says where each callout
 * points and where its number stands. That table also decides which labels are offered for a cell
 * type. The two are linked by coordinates alone, so moving a shape means moving its callout too.
 * "kind" selects the cell, and "detail" adds the later callouts together with the shapes they
 * point to.
 */
import type { TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, textNode, worksheetPromptNodes } from "../../kit/lessonPreset.ts";
import {
  circleNode,
  cubicNode,
  ellipseCubicNode,
  filledStyle,
  nodesWhen,
  polylineNode,
  rectangleNode,
} from "../../kit/nodes.ts";

/**
 * Plain numbers, not expressions, since the side on which a leader ends is worked out from them
 * while the template is built.
 */
type Place = readonly [x: number, y: number];

/** A numbered line from a part of a cell to its number, by way of a bend. */
interface Callout {
  /**
   * Tied to the keys of the name table, so a callout for an unknown part fails the type check.
   */
  readonly key: keyof typeof partNames;
  /**
   * Set by hand to a point on or in the part. Cytoplasm has no shape of its own, so its point is
   * simply an empty spot.
   */
  readonly at: Place;
  /**
   * Besides placing the number, this decides from which side the leader reaches it.
   */
  readonly numberAt: Place;
  /**
   * Left out for a straight leader. The plant's vacuole uses it to turn at [246, 174] on the way
   * to the right edge.
   */
  readonly via?: Place;
}

/**
 * One cell type's callouts, without its artwork; its position in the table ties it to the drawing.
 */
interface Cell {
  /**
   * The order sets the printed numbers, from 1 up. Parts for the simple view must come first, so
   * that their numbers stay the same and have no gaps when details are hidden.
   */
  readonly callouts: readonly Callout[];
  /** The simple view has only these many of them. */
  readonly simpleCount: number;
}

/** In the order in which the dialog lists them. */
const partNames = {
  membrane: "Cell membrane",
  cytoplasm: "Cytoplasm",
  nucleus: "Nucleus",
  wall: "Cell wall",
  chloroplast: "Chloroplast",
  vacuole: "Central vacuole",
  mitochondrion: "Mitochondrion",
  ribosomes: "Ribosomes",
  er: "Endoplasmic reticulum",
  golgi: "Golgi apparatus",
  nucleoid: "Nucleoid (DNA)",
  plasmid: "Plasmid",
  flagellum: "Flagellum",
};

/**
 * The index must match the "kind" choice: 0 plant, 1 animal, 2 bacterium. Entries from simpleCount
 * on point to shapes drawn just in the detailed view, so a shape that changes its visibility must
 * also change sides here. The mitochondrion shows this: a detail in the plant, but among the first
 * four in the animal cell.
 */
const cells: readonly Cell[] = [
  {
    simpleCount: 6,
    callouts: [
      { key: "membrane", at: [270, 146], numberAt: [308, 119] },
      { key: "cytoplasm", at: [58, 128], numberAt: [8, 126] },
      { key: "nucleus", at: [64, 204], numberAt: [8, 220] },
      { key: "wall", at: [278, 213], numberAt: [308, 246] },
      { key: "chloroplast", at: [72, 96], numberAt: [8, 65] },
      { key: "vacuole", at: [205, 160], numberAt: [308, 180], via: [246, 174] },
      { key: "mitochondrion", at: [142, 81], numberAt: [155, 24] },
      { key: "ribosomes", at: [175, 235], numberAt: [180, 286] },
    ],
  },
  {
    simpleCount: 4,
    callouts: [
      { key: "membrane", at: [279, 150], numberAt: [308, 132] },
      { key: "cytoplasm", at: [58, 128], numberAt: [8, 156] },
      { key: "nucleus", at: [108, 160], numberAt: [8, 222], via: [68, 196] },
      { key: "mitochondrion", at: [85, 99], numberAt: [8, 66] },
      { key: "ribosomes", at: [205, 212], numberAt: [308, 240] },
      { key: "er", at: [176, 142], numberAt: [180, 24] },
      { key: "golgi", at: [234, 100], numberAt: [308, 65] },
    ],
  },
  {
    simpleCount: 4,
    callouts: [
      { key: "membrane", at: [264, 167], numberAt: [308, 224] },
      { key: "cytoplasm", at: [58, 128], numberAt: [8, 66] },
      { key: "nucleoid", at: [158, 143], numberAt: [180, 40] },
      { key: "wall", at: [235, 100], numberAt: [308, 65] },
      { key: "ribosomes", at: [225, 158], numberAt: [225, 262] },
      { key: "plasmid", at: [80, 151], numberAt: [8, 210] },
      { key: "flagellum", at: [304, 157], numberAt: [308, 286], via: [319, 216] },
    ],
  },
];

/** Beside, above or below the number, with room for it. */
function getLeaderEnd([x, y]: Place): TemplatePoint {
  // Numbers along the bottom are met from above, one text height higher. With a calloutFont of 12,
  // the number at [180, 286] gets its leader end at y = 270.
  if (y > 256) return [x, `${y - 4} - calloutFont`];
  // Numbers along the top are met from below: [155, 24] gives [155, 34].
  if (y < 43) return [x, y + 10];
  // The others stand near the left or right edge, so the line stops on the inner side and is
  // raised to about the middle of the digit. With a calloutFont of 12 the gap is 10.6, and [8,
  // 126] gives [18.6, 121.8].
  return [`${x} ${x < 28 ? "+" : "-"} calloutGap`, `${y} - 0.35 * calloutFont`];
}

/**
 * A callout's leader, number and prompt share one condition, so they appear and vanish together.
 * The prompt row comes from the same index as the number: at the smallest step of 32, the eighth
 * row lies at 39 + 7 * 32 = 263.
 */
const calloutNodes = cells.flatMap(({ callouts, simpleCount }, kind) =>
  callouts.flatMap(({ at, key, numberAt, via }, index) =>
    nodesWhen(
      index < simpleCount ? `kind == ${kind}` : `kind == ${kind} && detail`,
      polylineNode(at, ...(via ? [via] : []), getLeaderEnd(numberAt)),
      textNode(index + 1, numberAt),
      ...worksheetPromptNodes(key, index + 1, [350, `39 + ${index} * legendStep`]),
    ),
  ),
);

/**
 * The three strokes are 5 high either way, short enough to stay inside the ellipse even at 7 from
 * its centre.
 */
const chloroplast = (x: number, y: number) => [
  ellipseCubicNode(x, y, 17, 9),
  ...[-7, 0, 7].map((dx) => polylineNode([x + dx, y - 5], [x + dx, y + 5])),
];

/**
 * The zigzag for the inner folds keeps within 12 by 4 of the centre, clear of the 20 by 10
 * outline.
 */
const mitochondrion = (x: number, y: number) => [
  ellipseCubicNode(x, y, 20, 10),
  polylineNode([x - 12, y], [x - 6, y - 4], [x, y + 4], [x + 6, y - 4], [x + 12, y]),
];

/**
 * Takes care of the detail condition itself, so callers add it unwrapped. One place in each cell's
 * list must equal the ribosome callout's point, such as [175, 235] in the plant.
 */
const ribosomes = (...places: readonly Place[]) =>
  nodesWhen("detail", ...places.map((place) => filledStyle(circleNode(place, 2))));

/**
 * The 8 units between the two rectangles are the wall: its callout touches the outer line at x =
 * 278, the membrane's the inner one at x = 270. The mitochondrion is centred exactly on its
 * callout point.
 */
const plantNodes: readonly TemplateNode[] = [
  rectangleNode(28, 43, 250, 213),
  rectangleNode(36, 51, 234, 197),
  filledStyle(ellipseCubicNode(162, 151, 70, 58), 0.05),
  circleNode([78, 204], 23),
  circleNode([78, 204], 8),
  ...chloroplast(72, 96),
  ...chloroplast(233, 91),
  ...chloroplast(236, 212),
  ...chloroplast(67, 155),
  ...nodesWhen("detail", ...mitochondrion(142, 81)),
  ...ribosomes([55, 75], [105, 60], [245, 135], [247, 165], [120, 230], [175, 235], [251, 240]),
];

/**
 * Both mitochondria stand outside the detail condition, since their callout belongs to the simple
 * view. The folds of the reticulum shift each control point by a different amount, so they aren't
 * exact copies; the Golgi curves are one curve moved down by 7 each time.
 */
const animalNodes: readonly TemplateNode[] = [
  ellipseCubicNode(153, 150, 126, 102),
  circleNode([130, 147], 30),
  circleNode([130, 147], 10),
  ...mitochondrion(85, 99),
  ...mitochondrion(218, 196),
  ...nodesWhen(
    "detail",
    // Endoplasmic reticulum
    ...[0, 1, 2].map((fold) =>
      cubicNode([
        [156 + 7 * fold, 114],
        [185 + 5 * fold, 126],
        [160 + 8 * fold, 158],
        [170 + 7 * fold, 176],
      ]),
    ),
    // Golgi apparatus
    ...[0, 7, 14, 21].map((depth) =>
      cubicNode([
        [215, 86 + depth],
        [224, 96 + depth],
        [243, 90 + depth],
        [250, 81 + depth],
      ]),
    ),
  ),
  ...ribosomes([88, 126], [208, 147], [226, 158], [244, 145], [205, 212], [153, 216], [108, 180]),
];

/**
 * The wall lies between the two ellipses, with its callout on the outer one and the membrane's on
 * the inner. The second part of the nucleoid starts at [156, 132], where the first ends, so the
 * strand is unbroken. The flagellum starts at x = 278, the right end of the outer ellipse.
 */
const bacteriumNodes: readonly TemplateNode[] = [
  ellipseCubicNode(153, 150, 125, 67),
  ellipseCubicNode(153, 150, 116, 59),
  // Nucleoid
  cubicNode(
    [
      [110, 153],
      [120, 106],
      [146, 185],
      [156, 132],
    ],
    [
      [156, 132],
      [170, 101],
      [197, 177],
      [207, 141],
    ],
  ),
  ...nodesWhen(
    "detail",
    circleNode([80, 151], 12),
    // Flagellum
    cubicNode([
      [278, 150],
      [310, 105],
      [298, 206],
      [322, 166],
    ]),
  ),
  ...ribosomes([65, 132], [100, 115], [140, 103], [220, 126], [225, 158], [135, 185], [195, 184]),
];

/**
 * Each label is offered for the cell types whose callouts include it: "wall" gives kinds 0 and 2,
 * "chloroplast" just 0. The detail level plays no part in this. Rows of the prompt column are 32
 * apart until the scaled text size passes about 22.9, then they spread with the text.
 */
export const cellStructures = defineSizedTemplate(
  510,
  300,
  "cell-structures",
  "Cell structures",
  "Biology",
  "Schematic plant, animal and bacterial cells with numbered organelle callouts. Simple mode retains the main distinguishing structures; detailed mode adds ribosomes and selected organelles. Bacteria have a nucleoid, not a nucleus. Shapes and relative sizes are illustrative, not microscopy or scale drawings.",
  [
    choiceParameter("kind", "Cell type", ["Plant cell", "Animal cell", "Bacterial cell"]),
    choiceParameter("detail", "Detail level", ["Simple", "Detailed"]),
    lessonPresetParameter,
  ],
  Object.entries(partNames).map(([key, name]) => ({
    ...textLabelDefinition(key, key === "er" ? "ER" : name, name),
    showWhen: {
      parameter: "kind",
      oneOf: [0, 1, 2].filter((kind) => cells[kind]?.callouts.some((part) => part.key === key)),
    },
  })),
  {
    calloutFont: "fontSize / scale",
    calloutGap: "0.55 * calloutFont + 4",
    legendStep: "max(32, 1.4 * textFontSize / scale)",
  },
  [
    ...nodesWhen("kind == 0", ...plantNodes),
    ...nodesWhen("kind == 1", ...animalNodes),
    ...nodesWhen("kind == 2", ...bacteriumNodes),
    ...calloutNodes,
  ],
  "school biology cells organelles plant animal bacteria nucleus nucleoid membrane cell wall chloroplast vacuole labeling worksheet",
);
