/*
 * Draws a rooted tree whose tips stand on evenly spaced rows, either as nested pairs or as a
 * ladder. Lines for four and for eight taxa and for both shapes are all built at load time, and
 * conditions on `count` and `topology` choose which of them appear. Rows become heights through
 * the derived `gap`, so the same helpers serve both sizes.
 */
import type { TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  numberParameter,
  textLabelDefinition,
  withChoices,
} from "../../kit/defineTemplate.ts";
import {
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  snapNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * The index is at once the row of the tip, part of the label key and the test for whether the
 * taxon is shown. Four taxa use the first four entries.
 */
const taxa = Array.from("ABCDEFGH", (letter, index) => ({ key: `taxon${index}`, letter, index }));

// Tips stand on rows 0, 1, 2 …; an ancestor stands between the rows of its descendants.
const onRow = (x: string | number, row: string | number): TemplatePoint => [x, `25 + ${row} * gap`];

/** At a part of the width, from the first fork to the tips. */
const across = (part: number) => `50 + ${part} * span`;

/**
 * Height 109 is the middle row for either count, since 25 + 168 / 2 = 109; it depends on the 168
 * in `gap`.
 */
const root: TemplatePoint = [25, 109];

/** A fork: the line that joins two rows. */
const fork = (x: string, first: number, last: number) =>
  polylineNode(onRow(x, first), onRow(x, last));

/**
 * The row may be a half, as for the stem of a pair.
 */
const branch = (row: number, from: string, to: string) =>
  polylineNode(onRow(from, row), onRow(to, row));

/** Pairs, pairs of pairs, and so on. */
function balancedTreeBranches(count: 4 | 8): readonly TemplateNode[] {
  // Where the stems of the pairs begin. It has to equal the x of the innermost fork in `inner`, or
  // the lines would not meet.
  const pairStem = across(count === 4 ? 0.3 : 0.5);
  const pairs = Array.from({ length: count / 2 }, (_, pair) => {
    // Pair 3 of eight taxa joins rows 6 and 7, and its stem runs on row 6.5.
    const first = 2 * pair;
    return [
      fork(across(0.8), first, first + 1),
      branch(first, across(0.8), "tipX"),
      branch(first + 1, across(0.8), "tipX"),
      branch(first + 0.5, pairStem, across(0.8)),
    ];
  }).flat();
  // Each fork spans the stem rows of its two groups. For eight taxa, rows 0.5 and 2.5 join at 1.5,
  // rows 4.5 and 6.5 at 5.5, and those two at 3.5, which is the root's height.
  const inner =
    count === 4
      ? [fork(across(0.3), 0.5, 2.5), polylineNode(root, [across(0.3), 109])]
      : [
          polylineNode(root, [across(0.15), 109]),
          fork(across(0.15), 1.5, 5.5),
          ...[0, 4].flatMap((first) => [
            branch(first + 1.5, across(0.15), across(0.5)),
            fork(across(0.5), first + 0.5, first + 2.5),
          ]),
        ];
  return nodesWhen(`topology == 0 && count == ${count}`, ...pairs, ...inner);
}

/** One taxon after the other leaves the stem. */
const ladderBranches = taxa.slice(0, -1).flatMap(({ index }) => {
  // Forks are evenly spaced: for four taxa and a span of 150 they stand at 50, 90 and 130.
  const forkX = (number: number) => `50 + ${number} * 0.8 * span / (count - 1)`;
  const x = forkX(index);
  // The middle of the rows still to be split off, `index + 1` to `count - 1`. With four taxa, fork
  // 0 leads to row 2, the middle of 1 to 3. The parentheses matter because `onRow` multiplies the
  // text by `gap`.
  const stemRow = `(${index} + count) / 2`;
  // At the last fork, `index + 2 == count`, the stem row is already the row of the last taxon, so
  // the extra line only carries it on to its tip.
  return [
    ...nodesWhen(
      `topology && count - 1 > ${index}`,
      polylineNode(onRow(x, index), onRow(x, stemRow)),
      polylineNode(onRow(x, index), onRow("tipX", index)),
      polylineNode(onRow(x, stemRow), onRow(forkX(index + 1), stemRow)),
    ),
    withCondition(
      `topology && count == ${index + 2}`,
      polylineNode(onRow(x, stemRow), onRow(x, index + 1), onRow("tipX", index + 1)),
    ),
  ];
});

export const phylogeneticTree = defineTemplate(
  "phylogenetic-tree",
  "Phylogenetic tree",
  "Biology",
  "A rooted tree with four or eight editable taxa and balanced or ladder branching. Branch lengths are schematic and do not imply elapsed time.",
  [
    withChoices(numberParameter("count", "Taxa", 4, 8, 4, 1), [4, "Four taxa"], [8, "Eight taxa"]),
    choiceParameter("topology", "Branching", ["Balanced", "Ladder"]),
    numberParameter("span", "Branch width", 120, 170, 150),
  ],
  [
    textLabelDefinition("ancestor", "Root", "Root label"),
    ...taxa.map(({ index, key, letter }) =>
      textLabelDefinition(key, `Taxon ${letter}`, `Taxon ${index + 1}`),
    ),
  ],
  {
    gap: "168 / (count - 1)",
    tipX: "60 + span",
    // Names that are too large for their rows fan out, with a line from each tip. No other layout
    // may move them.
    labelGap: "max(gap, 1.4 * textFontSize / scale)",
    spread: "labelGap > gap",
    labelX: "tipX + spread * 12 / scale",
  },
  [
    withCondition("topology", polylineNode(root, [50, 109])),
    ...taxa.flatMap(({ index, key }) => {
      // Without spreading, `labelGap` equals `gap` and this is the tip's own row: for taxon 0 of
      // four, 109 − 1.5 · 56 = 25. Otherwise the labels grow apart evenly about the middle.
      const at: TemplatePoint = ["labelX", `109 + (${index} - (count - 1) / 2) * labelGap`];
      return nodesWhen(
        `count > ${index}`,
        labelNode(key, at, [10, 4], "start", true),
        withCondition("spread", polylineNode(onRow("tipX", index), at)),
      );
    }),
    ...balancedTreeBranches(4),
    ...balancedTreeBranches(8),
    ...ladderBranches,
    filledStyle(circleNode(root, 2)),
    auxiliaryPolylineNode(root, [15, 109], [15, 195], [25, 195]),
    labelNode("ancestor", [25, 195], [10, 0], "start"),
    snapNode(root),
  ],
  "biology evolution cladogram ancestry taxa branching phylogeny",
);
