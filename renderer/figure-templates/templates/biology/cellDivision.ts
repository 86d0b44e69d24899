/*
 * Draws schematic cells either as one large stage or as four mitosis panels. The drawing of a
 * stage is made about the origin by one function, and the template then places it: scaled by 1.45
 * for the single view, unscaled in the panels. Every variant is built up front, and conditions on
 * "view" and "stage" choose what appears. The stage number ties everything together, from the
 * choice list and the label keys to the branches that pick chromosomes, nuclei and spindle.
 */
import type { TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, onlyInWorkedExample } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  ellipseCubicNode,
  filledStyle,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  repeatNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * The position in this list is the stage number, used as the choice value and in label keys such
 * as "stage2". A new order here needs the same order in the constants below.
 */
const stages = ["Interphase", "Prophase", "Metaphase", "Anaphase", "Telophase", "Cytokinesis"];
/**
 * The numbers are compared as well as matched: anything below anaphase has whole chromosomes,
 * anything from there on has separate chromatids.
 */
const [interphase, prophase, metaphase, anaphase, telophase, cytokinesis] = [0, 1, 2, 3, 4, 5];
/**
 * The order fills the panels row by row: the first two go on top, the last two below.
 */
const mitosis = [prophase, metaphase, anaphase, telophase];

/** An X of two sister chromatids; spindle fibres hold it in the middle of the cell. */
const chromosomeNodes = (stage: number): readonly TemplateNode[] => [
  groupNode(
    [stage === prophase ? "chromosomeX" : 0, "chromosomeY"],
    [polylineNode([-3, -3], [3, 3]), polylineNode([-3, 3], [3, -3])],
  ),
  ...(stage === metaphase
    ? nodesWhen("spindle", auxiliaryPolylineNode([-46, 0], [0, "chromosomeY"], [46, 0]))
    : []),
];

/** Its two chromatids, each on its way to a pole with the arms behind. */
const chromatidNodes = (stage: number): readonly TemplateNode[] =>
  [-1, 1].flatMap((side) => {
    // These are the centres of the nuclei: 31 in the divided cells and 23 in telophase. Anaphase
    // borrows 23 for its chromatids on the way.
    const x = (stage === cytokinesis ? 31 : 23) * side;
    // Halving the height packs the chromatids into a nucleus of radius 18. With three pairs the
    // outermost one lies at 25, so it is drawn at 12.5 and its arm ends at 14.5.
    const [y, height] = stage === anaphase ? ["chromosomeY", 3] : ["0.5 * chromosomeY", 2];
    // The arm ends lie 4 units nearer the middle than the tip, so the tip leads towards the pole:
    // on the right in anaphase, 19 behind 23.
    const arm = x - 4 * side;
    return [
      polylineNode([arm, `${y} - ${height}`], [x, y], [arm, `${y} + ${height}`]),
      ...(stage === anaphase
        ? nodesWhen("spindle", auxiliaryPolylineNode([46 * side, 0], [x, y]))
        : []),
    ];
  });

/** One cell about the origin. */
function getStageNodes(stage: number): readonly TemplateNode[] {
  // Switches both the outline and the nuclei to two daughter cells, which share the centres -31
  // and 31.
  const isDivided = stage === cytokinesis;
  // At 23 the two circles reach in to 5 from the middle, so they stay apart, and out to 41, inside
  // the single outline of half-width 54.
  const nuclei = (x: number) => [circleNode([-x, 0], 18), circleNode([x, 0], 18)];
  // Each daughter is 28 wide from its centre, so the inner edges stop at -3 and 3 and leave a gap
  // of 6.
  const outline = isDivided
    ? [ellipseCubicNode(-31, 0, 28, 37), ellipseCubicNode(31, 0, 28, 37)]
    : [ellipseCubicNode(0, 0, 54, 43)];
  // Leaves before the chromosomes are added. Below this point, a stage under anaphase can
  // therefore be just prophase or metaphase.
  if (stage === interphase) {
    return [
      ...outline,
      circleNode([0, 0], 23),
      circleNode([5, -5], 4),
      auxiliaryPolylineNode([-13, -8], [-3, -14], [12, 2], [-8, 12], [-15, 2]),
    ];
  }
  // The repeated rows are centred on the cell: two pairs give chromosomeY the values -15, -5, 5
  // and 15. chromosomeX alternates between -12 and 12, which scatters the prophase chromosomes;
  // metaphase ignores it and lines them up at 0.
  return [
    ...outline,
    ...(stage === prophase ? [dashedStyle(circleNode([0, 0], 27))] : []),
    ...(stage === telophase ? nuclei(23) : isDivided ? nuclei(31) : []),
    ...(stage === metaphase || stage === anaphase
      ? [filledStyle(circleNode([-46, 0], 2)), filledStyle(circleNode([46, 0], 2))]
      : []),
    repeatNode(
      "chromosome",
      0,
      "2 * pairs",
      stage < anaphase ? chromosomeNodes(stage) : chromatidNodes(stage),
      {
        chromosomeY: "10 * chromosome - 5 * (2 * pairs - 1)",
        chromosomeX: "24 * mod(chromosome, 2) - 12",
      },
    ),
    ...(stage === anaphase
      ? [arrowNode([-12, -35], [-33, -35]), arrowNode([12, -35], [33, -35])]
      : []),
  ];
}

/**
 * The stage choice is offered just for the single view, as the panels have fixed stages. The lower
 * row stays at 185 until the scaled caption size passes about 16.9; a size of 20 moves it to 194.
 */
export const cellDivision = defineSizedTemplate(
  320,
  260,
  "cell-division",
  "Cell division: mitosis",
  "Biology",
  "Schematic animal-cell mitosis: one stage or a four-panel sequence. Prophase includes simplified nuclear-envelope breakdown. Each X is a replicated chromosome; anaphase separates its sister chromatids. Each daughter retains 2n chromosomes. Interphase and cytokinesis are shown separately from mitosis.",
  [
    choiceParameter("view", "View", ["Individual stage", "Four mitosis stages"], 1),
    {
      ...choiceParameter("stage", "Stage", stages, metaphase),
      showWhen: { parameter: "view", equals: 0 },
    },
    numberParameter("pairs", "Homologous chromosome pairs", 1, 3, 2, 1),
    choiceParameter("spindle", "Spindle fibers", ["Hidden", "Shown"], 1),
    lessonPresetParameter,
  ],
  stages.map((name, stage) => textLabelDefinition(`stage${stage}`, name, `${name} caption`)),
  // Large captions move the lower row down.
  { secondRowY: "max(185, 136 + 2.9 * textFontSize / scale)" },
  [
    ...stages.flatMap((_, stage) =>
      nodesWhen(
        `!view && stage == ${stage}`,
        groupNode([160, 114], getStageNodes(stage), 0, 1.45),
        onlyInWorkedExample(labelNode(`stage${stage}`, [160, 217])),
      ),
    ),
    ...mitosis.flatMap((stage, panel) => {
      // Panels 0 and 2 go in the left column, 1 and 3 in the right.
      const x = panel % 2 === 0 ? 80 : 240;
      // The upper row has plain numbers, while the lower one needs expressions because it can
      // move. In both, the caption is anchored 43 below the cell's centre, 93 being 50 + 43, so
      // the two rows must change together.
      const isUpper = panel < 2;
      return [
        withCondition("view", groupNode([x, isUpper ? 50 : "secondRowY"], getStageNodes(stage))),
        withCondition(
          "view",
          onlyInWorkedExample(
            labelNode(`stage${stage}`, [x, isUpper ? 93 : "secondRowY + 43"], [0, 22]),
          ),
        ),
      ];
    }),
  ],
  "biology cell division mitosis chromosome chromatid spindle metaphase anaphase telophase cytokinesis worksheet",
);
