/*
 * Builds two wide templates, one for meiosis with crossing over and assortment, the other for
 * linked loci and map distances. Each has a parameter kind that switches between three sets of
 * nodes, and nearly all spacing comes from values such as row, col and radius that grow with the
 * font. In the first, the line style carries the ancestry of a chromosome through each step, so
 * solid and dashed must stay with the same homolog. In the second, probabilities are formulas that
 * the readouts evaluate and round. Both templates leave the module through the list at the end.
 */
import type { DrawingTemplate, PathNode, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  dashedStyle,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";
import {
  columnX,
  defineWideTemplate,
  labelReadoutRow,
  namedCircleNodes,
  textLabelValues,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// How chromosomes part, exchange pieces and carry genes together.

type Homolog = "solid" | "dashed";

/**
 * A solid node comes back as it is, and the generic type keeps the kind of path for the caller.
 * The two halves of one chromatid can therefore be styled apart, which is how a crossover is
 * shown.
 */
const drawAs = <Node extends PathNode>(homolog: Homolog, node: Node): Node =>
  homolog === "dashed" ? dashedStyle(node) : node;

/** Chromosomes are drawn in a cell of the radius 48, and grow with it. */
const inCell = (x: Formula, y: Formula, ...nodes: readonly TemplateNode[]) =>
  groupNode([x, y], nodes, 0, "radius / 48");

/** A chromosome after its replication: two sister chromatids. */
const replicatedNodes = (homolog: Homolog, x = 0): readonly TemplateNode[] =>
  [20, -20].map((rise) => drawAs(homolog, polylineNode([x - 9, -rise], [x + 9, rise])));

/** From the first division on: one homolog, its cell and the two gametes. */
const descentNodes = (homolog: Homolog, y: string): readonly TemplateNode[] => [
  arrowNode(["95 + radius", "sourceY"], ["85 + col - radius", y]),
  inCell("90 + col", y, circleNode([0, 0], 48), ...replicatedNodes(homolog)),
  ...[`${y} - row / 2`, `${y} + row / 2`].flatMap((gameteY) => [
    arrowNode(["95 + col + radius", y], ["85 + 2 * col - 0.75 * radius", gameteY]),
    inCell(
      "90 + 2 * col",
      gameteY,
      circleNode([0, 0], 36),
      drawAs(homolog, polylineNode([0, -20], [0, 20])),
    ),
  ]),
];

// The keys of the parental classes are the other way round than their texts, and documents hold them.
const gameteClasses = ["ab", "recombinant1", "recombinant2", "AB"] as const;

/** Four chromatids, before and after the middle two have exchanged their ends. */
const chromatids = [
  { left: "solid", right: "solid", before: "ab" },
  { left: "solid", right: "dashed", before: "ab" },
  { left: "dashed", right: "solid", before: "AB" },
  { left: "dashed", right: "dashed", before: "AB" },
] as const;

/**
 * The first view spaces four gametes evenly, and each earlier cell stands midway between its
 * descendants. With a row of 140 the gametes are at 100, 240, 380 and 520, the two homologs at 170
 * and 450, and the first cell at 310. Arrows keep 5 units from the rims, and because a gamete has
 * the radius 36 in a cell of 48, its arrow stops at 0.75 * radius. The assortment view centres its
 * captions on column 1.5, the middle of columns 0 to 3.
 */
const meiosisRecombination = defineWideTemplate(
  "meiosis-recombination",
  "Meiosis, crossing over and assortment",
  "Genetics and cell biology",
  "A 2n=2 example separates homologs in meiosis I and sisters in meiosis II; a separate four-chromatid example exchanges segments between nonsisters. Independent-assortment view gives four equally likely gamete classes across many meioses of AaBb with unlinked loci, not four classes from each single meiosis. Solid/dashed ancestry is symbolic; no detailed spindle, molecular crossover or arbitrary karyotype engine.",
  [
    choiceParameter("kind", "Construction", [
      "Two meiotic divisions",
      "Nonsister chromatid crossover",
      "Independent assortment across many meioses",
    ]),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("replicated", "After DNA replication"),
      textLabelDefinition("one", "After meiosis I"),
      textLabelDefinition("two", "After meiosis II"),
      textLabelDefinition("diploid", "2n = 2, replicated"),
      textLabelDefinition("haploid", "n = 1, replicated"),
      textLabelDefinition("gametes", "n = 1, unreplicated"),
    ),
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("ancestry", "Solid / dashed: homolog ancestry"),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      labelDefinition("ab", "AB"),
      labelDefinition("AB", "ab"),
      labelDefinition("recombinant1", "Ab"),
      labelDefinition("recombinant2", "aB"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("before", "Before"),
      textLabelDefinition("after", "After"),
      textLabelDefinition("nonsisters", "Exchange between nonsister chromatids"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("many", "Unlinked loci, across many meioses"),
      textLabelDefinition("frequency", "Each gamete class has probability 1/4"),
    ),
  ],
  {
    ...textLabelValues,
    col: "max(260, 14 * textFontSize / scale)",
    row: "max(140, 7 * fontSize / scale)",
    radius: "max(48, 2.1 * em)",
    sourceY: "100 + 1.5 * row",
  },
  [
    ...nodesWhen(
      "kind == 0",
      inCell(
        90,
        "sourceY",
        circleNode([0, 0], 48),
        ...replicatedNodes("solid", -15),
        ...replicatedNodes("dashed", 15),
      ),
      ...descentNodes("solid", "100 + 0.5 * row"),
      ...descentNodes("dashed", "100 + 2.5 * row"),
      ...["replicated", "one", "two"].map((label, column) =>
        labelNode(label, [`90 + ${column} * col`, 0], [0, -22]),
      ),
      labelNode("diploid", [90, "sourceY + radius"], [0, 35]),
      labelNode("haploid", ["90 + col", "100 + 2.5 * row + radius"], [0, 35]),
      labelNode("gametes", ["90 + 2 * col", "100 + 3 * row + radius"], [0, 35]),
      labelNode("ancestry", ["90 + col", "150 + 3 * row + radius"], [0, 35]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...chromatids.flatMap(({ before, left, right }, index) => {
        // Four lines below each other, at 60, 200, 340 and 480 for a row of 140. The arrow between
        // the middle two starts 15 below the second and ends 15 above the third, so it depends on
        // this formula.
        const y = `60 + ${index} * row`;
        // Each chromatid is drawn as two halves that meet at x = 255; a change of style there
        // marks the exchange. The same label key occurs several times, for example ab at the left
        // of the first two and at the right of the first, so the instances run from 0 to 3 on the
        // left and 4 to 7 on the right to stay distinct. The class on the right is taken by index,
        // so gameteClasses and chromatids must keep the same order.
        return [
          drawAs(left, polylineNode([100, y], [255, y])),
          drawAs(right, polylineNode([255, y], [410, y])),
          { ...labelNode(before, [100, y], [-25, 4], "end"), instance: index },
          {
            ...labelNode(gameteClasses[index] ?? "", [410, y], [25, 4], "start"),
            instance: index + 4,
          },
        ];
      }),
      arrowNode([255, "75 + row"], [255, "45 + 2 * row"], true),
      labelNode("before", [170, 0], [0, -20]),
      labelNode("after", [340, 0], [0, -20]),
      labelNode("nonsisters", [255, "100 + 3 * row"], [0, 30]),
      labelNode("ancestry", [255, "100 + 3 * row"], [0, 65]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...gameteClasses.flatMap((label, column) => namedCircleNodes(label, [columnX(column), 150])),
      labelNode("many", [columnX(1.5), 40], [0, -20]),
      labelNode("frequency", [columnX(1.5), "150 + radius"], [0, 50]),
    ),
  ],
  "meiosis homolog sister chromatids haploid crossing over recombination independent assortment genetics",
);

const gameteRowNode = (labelKey: string, row: number, probability: string) =>
  readoutNode(
    `[${labelKey}] = {round(${probability}, 4)}`,
    ["tableX", `65 + ${row} * row`],
    [0, 4],
  );

/** Haldane's recombination fraction for a distance in centimorgans. */
const getRecombination = (distance: string) => `(1 - exp(-0.02 * ${distance})) / 2`;

/**
 * With r = 0.2 in coupling, coupled is 0.4 and repelled 0.1; repulsion swaps them, and twice their
 * sum is 1 in both cases. The allele B also changes chromosome between the two views. On the map,
 * 15 and 25 cM put the middle locus at 100 + 500 * 15 / 40 = 287.5 and give about 0.1296, 0.1967
 * and 0.2753, less than the sum of the first two. The sum of the distances has its own name,
 * total, because getRecombination puts its argument into a product without brackets.
 */
const geneticLinkage = defineWideTemplate(
  "genetic-linkage",
  "Linked loci and genetic map distances",
  "Genetic linkage",
  "Coupling AB/ab and repulsion Ab/aB produce parental gametes (1-r)/2 each and recombinant gametes r/2 each. A three-locus map uses Haldane r=(1-exp(-2d))/2, d in Morgans, with additive map distances; pairwise recombination fractions are not additive. This assumes no crossover interference for the map model. No empirical inference, double-crossover counting or clinical genetic prediction.",
  [
    choiceParameter("kind", "Construction", [
      "Coupling: AB / ab",
      "Repulsion: Ab / aB",
      "Three-locus Haldane map",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("recombination", "Recombination fraction r", 0, 0.5, 0.2, 0.05),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("first", "A–B map distance (cM)", 5, 40, 15, 5),
      numberParameter("second", "B–C map distance (cM)", 5, 40, 25, 5),
    ),
  ],
  [
    labelDefinition("a", "A"),
    labelDefinition("b", "B"),
    ...shownFor("kind", [0, 1], labelDefinition("smallA", "a"), labelDefinition("smallB", "b")),
    ...shownFor("kind", [2], labelDefinition("c", "C")),
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("ab", "AB"),
      labelDefinition("small", "ab"),
      labelDefinition("mixed1", "Ab"),
      labelDefinition("mixed2", "aB"),
      textLabelDefinition("gametes", "Gamete probabilities"),
    ),
    ...shownFor("kind", [0], textLabelDefinition("coupling", "Coupling")),
    ...shownFor("kind", [1], textLabelDefinition("repulsion", "Repulsion")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("rAB", "r(A,B)"),
      labelDefinition("rBC", "r(B,C)"),
      labelDefinition("rAC", "r(A,C)"),
      textLabelDefinition("assumption", "Haldane model: no crossover interference"),
    ),
  ],
  {
    ...textLabelValues,
    row: "max(70, 3 * em)",
    tableX: "450 + 10 * em",
    // Each of the two gametes that are in coupling, and of the two in repulsion
    coupled: "(kind == 0 ? 1 - recombination : recombination) / 2",
    repelled: "0.5 - coupled",
    total: "first + second",
    middle: "100 + 500 * first / total",
  },
  [
    ...nodesWhen(
      "kind < 2",
      polylineNode([100, 100], [400, 100]),
      polylineNode([100, 210], [400, 210]),
      labelNode("a", [100, 100], [0, -12]),
      labelNode("smallA", [100, 210], [0, -12]),
      labelNode("b", [400, "kind == 0 ? 100 : 210"], [0, -12]),
      labelNode("smallB", [400, "kind == 0 ? 210 : 100"], [0, -12]),
      labelNode("gametes", ["tableX", 0], [0, -20]),
      gameteRowNode("ab", 0, "coupled"),
      gameteRowNode("small", 1, "coupled"),
      gameteRowNode("mixed1", 2, "repelled"),
      gameteRowNode("mixed2", 3, "repelled"),
    ),
    withCondition("kind == 0", labelNode("coupling", [250, 0], [0, -20])),
    withCondition("kind == 1", labelNode("repulsion", [250, 0], [0, -20])),
    ...nodesWhen(
      "kind == 2",
      polylineNode([100, 150], [600, 150]),
      ...(
        [
          ["a", 100],
          ["b", "middle"],
          ["c", 600],
        ] as const
      ).flatMap(([locus, x]) => [
        polylineNode([x, 140], [x, 160]),
        labelNode(locus, [x, 150], [0, -26]),
      ]),
      textNode("first", ["(100 + middle) / 2", 150], " cM", [0, 32]),
      textNode("second", ["(middle + 600) / 2", 150], " cM", [0, 32]),
      valueReadoutRow("rAB", getRecombination("first"), 0, "", [350, 220]),
      valueReadoutRow("rBC", getRecombination("second"), 1, "", [350, 220]),
      valueReadoutRow("rAC", getRecombination("total"), 2, "", [350, 220]),
      labelReadoutRow("assumption", 3, [350, 220]),
    ),
  ],
  "genetic linkage coupling repulsion recombination gamete haplotype Haldane map centimorgan",
);

/**
 * Neither template is exported by itself, so a new one has to be added here to leave the module.
 */
export const inheritance: readonly DrawingTemplate[] = [meiosisRecombination, geneticLinkage];
