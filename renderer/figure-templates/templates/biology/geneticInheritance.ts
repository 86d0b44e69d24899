/*
 * Builds one template with three constructions: a monohybrid cross, a dihybrid cross and a
 * pedigree of two generations. Alleles are passed around as flags, which are numbers or formula
 * texts that yield 1 for dominant and 0 for recessive, and each flag becomes a pair of labels of
 * which one is shown. The squares combine a flag from each parent, whereas the pedigree reads its
 * flags from fixed genotypes. The node lists are built once at load, and the choices of the user
 * take effect through the formulas inside them.
 */
import type { MathPart, PathNode, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { mathRowNode } from "../../kit/lessonPreset.ts";
import {
  circleNode,
  darkStyle,
  labelNode,
  litStyle,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

/** A dominant allele where the flag is 1, a recessive one where it is 0. */
const allelePart = (flag: Formula, locus = ""): readonly MathPart[] => [
  { type: "label", key: `dominant${locus}`, when: flag },
  { type: "label", key: `recessive${locus}`, when: `!(${flag})` },
];

/** The dominant allele of a pair is written first. */
const genotypeParts = (first: Formula, second: Formula, locus?: string): readonly MathPart[] => [
  ...allelePart(`max(${first}, ${second})`, locus),
  ...allelePart(`(${first}) * (${second})`, locus),
];

/** The parents' genotypes are 0 for AA, 1 for Aa and 2 for aa; each hands on two alleles. */
const parentAllele = (parent: string, place: number) =>
  place ? `${parent} == 0` : `${parent} < 2`;

/**
 * The middle of a row or column, measured from the edge of the grid: index 1 gives 1.5 * cell.
 */
const cellPlace = (index: number): string => `${index + 0.5} * cell`;

/**
 * The grid starts at (95, 85), and the heads of both squares are placed from the same origin, so
 * these numbers have to move together.
 */
const cellNodes = (row: number, column: number, parts: readonly MathPart[]) => [
  rectangleNode(`95 + ${column} * cell`, `85 + ${row} * cell`, "cell", "cell"),
  mathRowNode(parts, [`95 + ${cellPlace(column)}`, `85 + ${cellPlace(row)}`], [0, 4.55]),
];

/**
 * The index counts the column heads of parentA and the row heads of parentB at once. With both
 * parents Aa, the flags of each are 1 and 0, so the cells read AA, Aa, Aa and aa: the larger flag
 * is written first and the product second.
 */
const monohybridNodes = [0, 1].flatMap((row) => [
  mathRowNode(allelePart(parentAllele("parentA", row)), [`95 + ${cellPlace(row)}`, 57]),
  mathRowNode(allelePart(parentAllele("parentB", row)), [65, `85 + ${cellPlace(row)}`], [0, 4.55]),
  ...[0, 1].flatMap((column) =>
    cellNodes(
      row,
      column,
      genotypeParts(parentAllele("parentB", row), parentAllele("parentA", column)),
    ),
  ),
]);

/** AB, Ab, aB, ab: the alleles that a parent hands on together. */
const gametes = [
  [1, 1],
  [1, 0],
  [0, 1],
  [0, 0],
] as const;

/**
 * Both parents are AaBb, so one list of gametes heads the rows and the columns, and the flags are
 * constants. Row Ab with column aB gives max(1, 0) = 1 and 1 * 0 = 0 at the first locus, the same
 * at the second, and so AaBb.
 */
const dihybridNodes = gametes.flatMap(([a, b], row) => {
  const gamete = [...allelePart(a), ...allelePart(b, "B")];
  return [
    mathRowNode(gamete, [`95 + ${cellPlace(row)}`, 57]),
    mathRowNode(gamete, [57, `85 + ${cellPlace(row)}`], [0, 4.55]),
    ...gametes.flatMap(([otherA, otherB], column) =>
      cellNodes(row, column, [...genotypeParts(a, otherA), ...genotypeParts(b, otherB, "B")]),
    ),
  ];
});

/**
 * One person serves both pedigrees; x and y are the middle of the symbol.
 */
interface Person {
  readonly x: number;
  readonly y: number;
  readonly isMale: boolean;
  /** The alleles in the recessive family, and in the dominant one. */
  readonly genotypes: readonly ["AA" | "Aa" | "aa", "Aa" | "aa"];
}

/**
 * Two parents, then their four children. The connecting lines in the template repeat these places
 * as numbers, such as 199 = 180 + 19 and 231 = 250 - 19, so a person who moves needs new lines
 * too.
 */
const family: readonly Person[] = [
  { x: 180, y: 90, isMale: true, genotypes: ["Aa", "Aa"] },
  { x: 330, y: 90, isMale: false, genotypes: ["Aa", "aa"] },
  { x: 90, y: 250, isMale: true, genotypes: ["AA", "Aa"] },
  { x: 200, y: 250, isMale: false, genotypes: ["Aa", "aa"] },
  { x: 310, y: 250, isMale: true, genotypes: ["Aa", "Aa"] },
  { x: 420, y: 250, isMale: false, genotypes: ["aa", "aa"] },
];

/** The right half of a circle or square: a carrier, who has the allele and not the trait. */
function halfSymbolNode({ isMale, x, y }: Person): PathNode {
  if (isMale) return rectangleNode(x, y - 19, 19, 38);
  // Sixteen steps from the top over the right side to the bottom, as y grows downwards: step 0 is
  // (x, y - 19), step 8 is (x + 19, y).
  const rim = Array.from({ length: 17 }, (_, step): TemplatePoint => {
    const angle = (Math.PI * step) / 16 - Math.PI / 2;
    return [x + 19 * Math.cos(angle), y + 19 * Math.sin(angle)];
  });
  // The way back to the top closes the half along the diameter.
  return polylineNode(...rim, [x, y - 19]);
}

const personNodes = (person: Person): readonly TemplateNode[] => {
  const {
    genotypes: [recessive, dominant],
    isMale,
    x,
    y,
  } = person;
  // One formula for both presets, with the dominant family first because inheritance is 1 there.
  // The first parent gives "inheritance ? 1 : 0". Whoever multiplies it has to put it in brackets,
  // or the factor would join the condition.
  const isAffected = `inheritance ? ${Number(dominant !== "aa")} : ${Number(recessive === "aa")}`;
  const flag = (place: 0 | 1) =>
    `inheritance ? ${Number(dominant[place] === "A")} : ${Number(recessive[place] === "A")}`;
  // Genotypes stand above the parents and below the children.
  const [edge, distance] = y < 200 ? [y - 19, -20] : [y + 19, 24];
  // The symbol is drawn twice, lit and then dark on top. For an unaffected person the dark one has
  // the opacity 0, and the lit one remains.
  const symbol = isMale ? rectangleNode(x - 19, y - 19, 38, 38) : circleNode([x, y], 19);
  return [
    litStyle(symbol),
    darkStyle(symbol, `0.75 * (${isAffected})`),
    ...(recessive === "Aa"
      ? [withCondition("!inheritance", darkStyle(halfSymbolNode(person), 0.3))]
      : []),
    mathRowNode([...allelePart(flag(0)), ...allelePart(flag(1))], [x, edge], [0, distance]),
  ];
};

/**
 * The chance of the dominant phenotype is one minus that of two recessive alleles. The code of a
 * parent over 2 is its share of recessive gametes, so Aa with Aa gives 1 - 0.5 * 0.5 = 0.75, shown
 * as 75%. The captions below the squares hang on the cell size and move down as it grows; the
 * pedigree has fixed places.
 */
export const geneticInheritance = defineSizedTemplate(
  580,
  475,
  "genetic-inheritance",
  "Punnett squares and inheritance pedigrees",
  "Genetics",
  "Monohybrid crosses with selectable AA/Aa/aa parents; independent-locus AaBb×AaBb dihybrid grid; and fixed two-generation autosomal recessive/dominant pedigrees. Punnett cells keep dominant alleles first and calculate Mendelian genotype/phenotype probabilities under complete dominance. Pedigree dark symbols mean affected and half shading denotes known recessive carriers. Trait symbols are editable, but no arbitrary pedigree inference, linked-gene recombination or clinical risk prediction is performed.",
  [
    choiceParameter("kind", "Construction", [
      "Monohybrid cross",
      "Dihybrid cross",
      "Illustrative pedigree",
    ]),
    ...shownFor(
      "kind",
      [0],
      choiceParameter("parentA", "Column parent genotype", ["AA", "Aa", "aa"], 1),
      choiceParameter("parentB", "Row parent genotype", ["AA", "Aa", "aa"], 1),
    ),
    ...shownFor(
      "kind",
      [2],
      choiceParameter("inheritance", "Pedigree preset", [
        "Autosomal recessive",
        "Autosomal dominant",
      ]),
    ),
  ],
  [
    labelDefinition("dominant", "A", "Dominant allele A"),
    labelDefinition("recessive", "a", "Recessive allele a"),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("dominantB", "B", "Dominant allele B"),
      labelDefinition("recessiveB", "b", "Recessive allele b"),
    ),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("probability", "Dominant phenotype", "Probability caption"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("ratio", "Phenotypes 9 : 3 : 3 : 1", "Dihybrid ratio caption"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("legend", "Dark: affected; half: carrier", "Pedigree legend"),
    ),
  ],
  {
    // Genotypes need room as their labels grow.
    cell: "max(75, 3.6 * fontSize / scale)",
    dominantChance: "1 - parentA / 2 * parentB / 2",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...monohybridNodes,
      readoutNode("[probability] = {100 * dominantChance}%", [245, "85 + 2 * cell"], [0, 42]),
    ),
    ...nodesWhen(
      "kind == 1",
      ...dihybridNodes,
      labelNode("ratio", ["95 + 2 * cell", "85 + 4 * cell"], [0, 34]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...family.flatMap(personNodes),
      polylineNode([199, 90], [311, 90]),
      polylineNode([255, 90], [255, 175], [90, 175], [420, 175]),
      ...[90, 200, 310, 420].map((x) => polylineNode([x, 175], [x, 231])),
      labelNode("legend", [255, 330], [0, 28]),
    ),
  ],
  "genetics Mendelian Punnett monohybrid dihybrid pedigree inheritance genotype phenotype",
);
