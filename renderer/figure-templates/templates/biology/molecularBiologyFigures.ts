/*
 * Builds three templates: gene expression, gel electrophoresis, and PCR with its temperature
 * program and qPCR curves. In each, the parameter kind selects what is drawn, and helpers at
 * module level prepare nodes that carry either fixed numbers or formula texts. The gel and the
 * curves are computed: a band is placed by the logarithm of its size, and a fluorescence trace by
 * a logistic function fitted to the chosen threshold. The other views are schematic, with most
 * places written as numbers, so boxes and the lines that meet them have to be changed together.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { labelInstanceNode, textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { axisArrowNodes, readoutNode, tickLeftNode, tickNode } from "../../kit/plotNodes.ts";

/** An exon, a gene: it is as high as its name needs, about a middle line. */
const sequenceBoxNode = (x: number, middle: number, width: number, opacity: number) =>
  filledStyle(rectangleNode(x, `${middle} - boxHeight / 2`, width, "boxHeight"), opacity);

/**
 * Each exon appears twice, in the upper strand with gaps of 85 between the boxes and in the lower
 * one edge to edge: 35, 180 and 325 become 120, 180 and 240. The introns are the lines from 95 to
 * 180 and from 240 to 325 in the template, which fill these gaps exactly. The label has one key
 * for both places, so the instances 0 and 1 tell them apart.
 */
const exonNodes = [1, 2, 3].flatMap((exon, index) => {
  // 0.12, 0.22 and 0.32: the same shade above and below lets the eye follow an exon through the
  // splicing.
  const opacity = 0.12 + 0.1 * index;
  return [
    sequenceBoxNode(35 + 145 * index, 80, 60, opacity),
    labelInstanceNode(`exon${exon}`, [65 + 145 * index, 80], 0, [0, 4.55]),
    sequenceBoxNode(120 + 60 * index, 244, 60, opacity),
    labelInstanceNode(`exon${exon}`, [150 + 60 * index, 244], 1, [0, 4.55]),
  ];
});

/**
 * In the regulation view the strand is drawn in pieces that stop at the edges of the promoter (85
 * to 150) and of the gene (180 to 360). Activator and repressor share the line down to y = 126 and
 * differ in its end, an arrowhead or a crossbar. The height of the boxes has a floor of 28 and
 * grows with the captions, while their middle lines stay in place.
 */
const geneExpression = defineSizedTemplate(
  430,
  295,
  "gene-expression",
  "Gene expression and RNA processing",
  "Molecular biology",
  "Editable central-dogma, three-exon splicing and simple transcriptional-regulation schematics. Splicing retains all three exons and removes both introns. Regulation uses an arrow for activation and a blunt end for repression. Sequence lengths and molecular sizes are schematic; no sequence translation or gene-network simulation.",
  [
    choiceParameter("kind", "Diagram", [
      "DNA → RNA → protein",
      "Pre-mRNA splicing",
      "Gene regulation",
    ]),
    ...shownFor(
      "kind",
      [2],
      choiceParameter("regulation", "Regulator", ["Activator", "Repressor"]),
    ),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("dna", "DNA"), textLabelDefinition("rna", "RNA")),
    ...shownFor("kind", [0, 2], textLabelDefinition("protein", "Protein")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("transcription", "Transcription"),
      textLabelDefinition("translation", "Translation"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("pre", "Pre-mRNA"),
      textLabelDefinition("mature", "Mature mRNA"),
      textLabelDefinition("splice", "Splicing"),
      textLabelDefinition("exon1", "E1"),
      textLabelDefinition("exon2", "E2"),
      textLabelDefinition("exon3", "E3"),
      textLabelDefinition("introns", "Introns removed"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("promoter", "Promoter"),
      textLabelDefinition("gene", "Gene"),
      textLabelDefinition("regulator", "Regulator"),
      textLabelDefinition("transcript", "mRNA"),
    ),
  ],
  {
    boxHeight: "max(28, 20 * captionScale / scale)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      polylineNode([30, 90], [105, 90]),
      polylineNode([30, 104], [105, 104]),
      ...[35, 49, 63, 77, 91].map((x) => polylineNode([x, 90], [x, 104])),
      arrowNode([115, 97], [170, 97]),
      polylineNode([180, 97], [255, 97]),
      arrowNode([265, 97], [322, 97]),
      ...[0, 1, 2, 3, 4].map((bead) => circleNode([337 + 12 * bead, 97 + 8 * (bead % 2)], 5)),
      labelNode("dna", [68, 140]),
      labelNode("rna", [218, 140]),
      labelNode("protein", [363, 140]),
      labelNode("transcription", [143, 55]),
      labelNode("translation", [293, 55]),
    ),
    ...nodesWhen(
      "kind == 1",
      labelNode("pre", [35, 38], [0, 0], "start", true),
      labelNode("mature", [35, 210], [0, 0], "start", true),
      polylineNode([95, 80], [180, 80]),
      polylineNode([240, 80], [325, 80]),
      ...exonNodes,
      arrowNode([210, 115], [210, 195]),
      labelNode("splice", [210, 155], [18, 4.55], "start", true),
      labelNode("introns", [75, 155]),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode([40, 150], [85, 150]),
      polylineNode([150, 150], [180, 150]),
      polylineNode([360, 150], [380, 150]),
      sequenceBoxNode(85, 150, 65, 0.12),
      sequenceBoxNode(180, 150, 180, 0.25),
      labelNode("promoter", [118, 190]),
      labelNode("gene", [270, 150], [0, 4.55], "middle", true),
      labelNode("regulator", [118, 45]),
      withCondition("regulation == 0", arrowNode([118, 65], [118, 126])),
      ...nodesWhen(
        "regulation == 1",
        polylineNode([118, 65], [118, 126]),
        polylineNode([106, 126], [130, 126]),
      ),
      arrowNode([270, 175], [270, 218]),
      labelNode("transcript", [270, 248]),
    ),
  ],
  "DNA RNA protein transcription translation molecular biology exon intron RNA processing splicing gene regulation activator repressor",
);

/** The largest pieces stay near the wells; a tenth of the size goes on by the same way. */
const bandY = (size: string) => `75 + 105 * log(largest / (${size})) / log(largest / smallest)`;

/**
 * The band is 28 wide and x is its left edge, so a lane centred on 185 needs 171. The size may be
 * a conditional formula because bandY puts it in brackets. Sizes map to y from 75 for the largest
 * to 180 for the smallest; 1000 base pairs fall halfway, at 127.5.
 */
const bandNode = (x: number, size: string) =>
  filledStyle(rectangleNode(x, bandY(size), 28, 4), 0.8);

/**
 * Each pair holds the base pairs and the kilodaltons of one rung, for the two kinds of gel. The
 * first and last rung match the values largest and smallest of the template, so the ladder spans
 * the whole range of bandY; a change to either end belongs in both places.
 */
const ladderNodes = [
  [10000, 250],
  [5000, 150],
  [2000, 100],
  [1000, 75],
  [500, 50],
  [100, 25],
].flatMap(([basePairs, kilodaltons], rung) => {
  // Formula text such as "kind ? 250 : 10000", used for the place of the rung and for the number
  // beside it, so both switch with the gel. The tick adds 1.5, half the height of the rung, to
  // meet its middle.
  const size = `kind ? ${kilodaltons} : ${basePairs}`;
  const y = bandY(size);
  return [
    filledStyle(rectangleNode(93, y, 24, 3), 0.8),
    // The others have no room.
    ...([0, 2, 4, 5].includes(rung) ? [tickNode(size, [65, `${y} + 1.5`], [-9, 0], "end")] : []),
  ];
});

/**
 * DNA and protein have separate size parameters since their ranges differ; these ranges equal
 * smallest and largest, which keeps each band inside the gel. Lanes stand 80 apart. staggerLanes
 * estimates half the width of the middle caption plus half that of its longer neighbour, at 0.6 of
 * the font size for each character, and lowers the middle caption by 20.8 when the sum exceeds
 * that distance. With the default captions the lengths are 1 and 6, so the test is 2.1 *
 * textFontSize > 80 * scale.
 */
const gelElectrophoresis = defineSizedTemplate(
  385,
  280,
  "gel-electrophoresis",
  "Gel electrophoresis",
  "Laboratory biology",
  "Schematic DNA agarose or denaturing-protein SDS-PAGE lanes, with an illustrative ladder and user-specified sizes. Smaller fragments/proteins migrate farther, using a logarithmic size-to-position mapping. Lane A has one/two bands; lane B has one. Ladder positions/intensities are illustrative, not a commercial marker, measured gel, identification or quantification.",
  [
    choiceParameter("kind", "Gel", ["DNA agarose", "Protein SDS-PAGE"]),
    choiceParameter("secondBand", "Lane A bands", ["One", "Two"], 1),
    ...shownFor(
      "kind",
      [0],
      numberParameter("a", "Lane A first band (bp)", 100, 10000, 3000, 100),
      numberParameter("b", "Lane A second band (bp)", 100, 10000, 700, 100),
      numberParameter("c", "Lane B band (bp)", 100, 10000, 1500, 100),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("pa", "Lane A first band (kDa)", 25, 250, 100, 5),
      numberParameter("pb", "Lane A second band (kDa)", 25, 250, 40, 5),
      numberParameter("pc", "Lane B band (kDa)", 25, 250, 75, 5),
    ),
  ],
  [
    textLabelDefinition("marker", "Ladder"),
    textLabelDefinition("laneA", "A", "Lane A"),
    textLabelDefinition("laneB", "B", "Lane B"),
    labelDefinition("negative", "−", "Negative electrode"),
    labelDefinition("positive", "+", "Positive electrode"),
    ...shownFor("kind", [0], textLabelDefinition("dnaUnits", "bp", "DNA size units")),
    ...shownFor("kind", [1], textLabelDefinition("proteinUnits", "kDa", "Protein size units")),
  ],
  {
    largest: "kind ? 250 : 10000",
    smallest: "kind ? 25 : 100",
    staggerLanes: `0.3 * textFontSize * (textLength(laneA)
    + max(textLength(marker), textLength(laneB))) > 80 * scale`,
  },
  [
    rectangleNode(65, 40, 235, 165),
    ...[105, 185, 265].map((x) => rectangleNode(x - 13, 48, 26, 8)),
    ...ladderNodes,
    bandNode(171, "kind ? pa : a"),
    withCondition("secondBand", bandNode(171, "kind ? pb : b")),
    bandNode(251, "kind ? pc : c"),
    labelNode("marker", [105, 235]),
    labelNode("laneA", [185, 235], [0, "staggerLanes ? 20.8 : 0"]),
    labelNode("laneB", [265, 235]),
    labelNode("negative", [325, 55], [12, 0], "start", true),
    arrowNode([325, 80], [325, 170]),
    labelNode("positive", [325, 195], [12, 0], "start", true),
    withCondition("kind == 0", labelNode("dnaUnits", [40, 18])),
    withCondition("kind == 1", labelNode("proteinUnits", [40, 18])),
  ],
  "gel electrophoresis agarose DNA SDS PAGE protein ladder lane band molecular size laboratory",
);

/** Strands at 95 °C, with primers at 55 °C, and copied at 72 °C. */
const pcrStageNodes = [95, 55, 72].flatMap((temperature, stage) => {
  // The stages are centred on 85, 290 and 495. Their strands reach 45 to each side, which leaves
  // room for the arrow from x + 62 to x + 135; the last stage has none.
  const x = 85 + 205 * stage;
  const strand = (y: number) => polylineNode([x - 45, y], [x + 45, y]);
  // Stage 0 is falsy and so gets the bare pair of strands. Later stages have primers between the
  // strands and at opposite ends, because the two strands run in opposite directions; the last
  // stage adds a full copy next to each template.
  return [
    labelNode(`stage${stage}`, [x, 55]),
    ...(stage ? [strand(105), strand(160)] : [strand(125), strand(140)]),
    ...(stage
      ? [polylineNode([x - 40, 112], [x - 22, 112]), polylineNode([x + 22, 153], [x + 40, 153])]
      : []),
    ...(stage === 2 ? [strand(118), strand(147)] : []),
    ...(stage < 2 ? [arrowNode([x + 62, 132], [x + 135, 132])] : []),
    textNode(temperature, [x, 205], "°C"),
  ];
});

/**
 * Maps a time in cycles to x between 75 and 525, however many cycles are shown. The brackets
 * matter, since callers pass sums: with 3 cycles, 1 + 0.33 gives 274.5.
 */
const cycleX = (cycle: string) => `75 + 450 * (${cycle}) / cycles`;

/** Fluorescence grows by a logistic curve; far from its middle that is flat. */
function fluorescenceCurve(delay: string) {
  // How far a cycle n lies before the middle of the curve, in transition widths. Large values are
  // cut at 18, where the fluorescence is already about 0.00000002 and the trace lies on the axis.
  // The delay is added to the middle, so a positive shift moves the trace to the right and a
  // negative one to the left.
  const away = `(midpoint + ${delay} - n) / width`;
  return sampleNode("n", 0, 40, ["75 + 11.25 * n", `235 - 165 / (1 + exp(min(18, ${away})))`]);
}

/**
 * The midpoint is the logistic function solved for the threshold. With Cq 23, threshold 0.3 and
 * width 1.1 it is 23 + 1.1 * ln(0.7 / 0.3), about 23.93, and at n = 23 the curve gives 1 / (1 + 7
 * / 3) = 0.3, just on the auxiliary line. Thresholds from 0.15 to 0.6 keep the logarithm finite.
 * The second trace has the same shape, so it crosses at cq + shift. In the temperature program the
 * rise back to 95 °C is drawn between cycles and left out after the last one.
 */
const pcr = defineSizedTemplate(
  660,
  420,
  "pcr-qpcr",
  "PCR cycles and qPCR amplification",
  "Molecular laboratory",
  "PCR denaturation/primer-annealing/extension schematic, repeated temperature program, or illustrative qPCR fluorescence curves. qPCR uses a sigmoid calibrated so the chosen Cq is exactly at the selected threshold; a second trace has an explicit cycle shift. Fluorescence is normalized, not inferred from a sample. No sequence design, experimental curve fitting, assay validation or clinical interpretation.",
  [
    choiceParameter("kind", "View", ["PCR stages", "Temperature program", "qPCR curves"]),
    ...shownFor("kind", [1], numberParameter("cycles", "Displayed temperature cycles", 2, 4, 3, 1)),
    ...shownFor(
      "kind",
      [2],
      numberParameter("cq", "First Cq (cycles)", 15, 30, 23, 1),
      numberParameter("shift", "Second trace cycle shift", -5, 5, 4, 1),
      numberParameter("threshold", "Fluorescence threshold", 0.15, 0.6, 0.3, 0.05),
      numberParameter("width", "Transition width (cycles)", 0.6, 2, 1.1, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("stage0", "Denature", "Denaturation caption"),
      textLabelDefinition("stage1", "Anneal", "Annealing caption"),
      textLabelDefinition("stage2", "Extend", "Extension caption"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("temperature", "T (°C)", "Temperature axis"),
      textLabelDefinition("time", "Time", "Program horizontal axis"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("cyclesLabel", "Cycles", "qPCR horizontal axis"),
      textLabelDefinition("fluorescence", "Relative fluorescence", "Fluorescence axis"),
      labelDefinition("cqLabel", "Cq₁", "First threshold cycle"),
      labelDefinition("secondCq", "Cq₂", "Second threshold cycle"),
      textLabelDefinition("thresholdLabel", "Threshold", "Threshold caption"),
    ),
  ],
  {
    // The first curve reaches the threshold at its Cq.
    midpoint: "cq + width * log((1 - threshold) / threshold)",
  },
  [
    ...nodesWhen("kind == 0", ...pcrStageNodes),
    ...nodesWhen("kind > 0", ...axisArrowNodes([60, 235], 535, 45)),
    ...nodesWhen(
      "kind == 1",
      labelNode("temperature", [60, 30]),
      labelNode("time", [300, 235], [0, 35]),
      repeatNode("cycle", 0, "cycles", [
        polylineNode(
          [cycleX("cycle"), 65],
          [cycleX("cycle + 0.33"), 65],
          [cycleX("cycle + 0.33"), 205],
          [cycleX("cycle + 0.66"), 205],
          [cycleX("cycle + 0.66"), 145],
          [cycleX("cycle + 1"), 145],
        ),
        withCondition(
          "cycle < cycles - 1",
          polylineNode([cycleX("cycle + 1"), 145], [cycleX("cycle + 1"), 65]),
        ),
      ]),
      tickLeftNode(95, [60, 65]),
      tickLeftNode(72, [60, 145]),
      tickLeftNode(55, [60, 205]),
    ),
    ...nodesWhen(
      "kind == 2",
      labelNode("fluorescence", [60, 30], [0, -12], "start", true),
      labelNode("cyclesLabel", [300, 235], [0, 36]),
      ...[0, 20, 40].map((cycle) => tickNode(cycle, [75 + 11.25 * cycle, 235], [0, 16])),
      fluorescenceCurve("0"),
      dashedStyle(fluorescenceCurve("shift")),
      auxiliaryPolylineNode([60, "235 - 165 * threshold"], [535, "235 - 165 * threshold"]),
      labelNode("thresholdLabel", [535, "235 - 165 * threshold"], [12, 0], "start", true),
      auxiliaryPolylineNode(["75 + 11.25 * cq", 235], ["75 + 11.25 * cq", "235 - 165 * threshold"]),
      readoutNode("[cqLabel] = {cq};  [secondCq] = {cq + shift}", [300, 235], [0, 67]),
    ),
  ],
  "PCR qPCR polymerase chain reaction amplification threshold Cq laboratory thermocycler",
);

/**
 * The templates are not exported singly, so this list is their way out of the module.
 */
export const molecularBiologyFigures: readonly DrawingTemplate[] = [
  geneExpression,
  gelElectrophoresis,
  pcr,
];
