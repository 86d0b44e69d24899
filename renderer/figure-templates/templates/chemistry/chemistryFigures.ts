/*
 * Builds three chemistry figures as plain data and hands them out in one list. Each figure gives
 * its user choices, label texts, derived values and drawing nodes to the same builder. Arithmetic
 * on fixed numbers runs here when the module loads, while strings carry formulas in the names of
 * parameters and derived values, so a renamed parameter must also be renamed inside the strings.
 * Vertical positions grow downward, which is why higher pressure or pH means a smaller y. The
 * small helpers return pieces of such formulas, and the figures join them into points and nodes.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  cubicNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
} from "../../kit/nodes.ts";

/**
 * Both points are pairs of parameter names, so every line, dot and label built from them follows
 * when the user moves a point.
 */
const triple: TemplatePoint = ["tripleX", "tripleY"];
const critical: TemplatePoint = ["criticalX", "criticalY"];

/**
 * The choice of substance counts as 0 or 1 in meltTop. With tripleX at 120 the melting line ends
 * at x 152 for the typical case and at 95 for the water-like one, so it leans right or left from
 * the triple point. liquidX is halfway between that end and the critical point, 198.5 or 170,
 * which keeps the label inside the liquid region for both slopes. The parameter ranges keep the
 * critical point to the right of the triple point and above it: tripleX stops at 140 where
 * criticalX starts at 220, and tripleY starts at 120 where criticalY stops at 80.
 */
const phaseDiagram = defineTemplate(
  "phase-diagram",
  "Phase diagram",
  "Chemistry",
  "A schematic pressure–temperature phase diagram for a pure substance. Typical and water-like presets change the melting-line slope. Positions are relative, not experimental data or a calibrated equation of state.",
  [
    choiceParameter("substance", "Melting boundary", [
      "Typical: positive slope",
      "Water-like: negative slope",
    ]),
    numberParameter("tripleX", "Triple point: horizontal position", 100, 140, 120),
    numberParameter("tripleY", "Triple point: vertical position", 120, 150, 140),
    numberParameter("criticalX", "Critical point: horizontal position", 220, 255, 245),
    numberParameter("criticalY", "Critical point: vertical position", 45, 80, 60),
    choiceParameter("guides", "Point guides", ["Hidden", "Shown"], 1),
  ],
  [
    textLabelDefinition("temperature", "Temperature", "Horizontal axis"),
    textLabelDefinition("pressure", "Pressure", "Vertical axis"),
    textLabelDefinition("solid", "Solid", "Solid region"),
    textLabelDefinition("liquid", "Liquid", "Liquid region"),
    textLabelDefinition("gas", "Gas", "Gas region"),
    textLabelDefinition("triple", "Triple point"),
    textLabelDefinition("critical", "Critical point"),
  ],
  {
    meltTop: "substance ? tripleX - 25 : tripleX + 32",
    liquidX: "(meltTop + criticalX) / 2",
  },
  [
    arrowNode([40, 185], [290, 185]),
    arrowNode([40, 185], [40, 25]),
    cubicNode([[55, 180], [80, 175], ["tripleX - 12", "tripleY + 25"], triple]),
    polylineNode(triple, ["meltTop", 30]),
    cubicNode([
      triple,
      ["tripleX + 50", "tripleY - 10"],
      ["criticalX - 18", "criticalY + 42"],
      critical,
    ]),
    ...nodesWhen(
      "guides",
      auxiliaryPolylineNode([40, "tripleY"], triple),
      auxiliaryPolylineNode([40, "criticalY"], critical, ["criticalX", 185]),
    ),
    filledStyle(circleNode(triple, 2.5)),
    filledStyle(circleNode(critical, 2.5)),
    labelNode("solid", [70, 75]),
    labelNode("liquid", ["liquidX", 78]),
    labelNode("gas", ["criticalX", 165], [-8, 0], "end", true),
    auxiliaryPolylineNode(triple, ["tripleX", 197], ["tripleX - 15", 197]),
    labelNode("triple", ["tripleX - 15", 185], [0, 24]),
    labelNode("critical", critical, [0, -15]),
    labelNode("temperature", [288, 185], [0, 24], "end"),
    labelNode("pressure", [40, 25], [0, -12]),
  ],
  "thermodynamics phases pressure temperature triple critical point solid liquid gas water",
);

// The titration runs from 0 to 2 equivalence volumes. Both substances are diluted as base comes in.

const addedX = (added: number | string) => `40 + 120 * ${added}`;
/**
 * One pH unit is 10.4 high, so pH 0 lies on the axis at 177, pH 7 at 104.2 and pH 14 at 31.4,
 * below the arrow tip at 22. The argument goes into the formula without parentheses, so a sum
 * would have to bring its own.
 */
const phY = (ph: number | string) => `177 - 10.4 * ${ph}`;
/**
 * Gives the curve point for an amount of base counted in equivalence volumes. A number fixes one
 * point, as for the guides, and the name of a sampled variable makes a formula for the whole
 * curve. With the default 0.1 mol/L solutions and 25 mL of acid, the value 1 means 25 mL of base,
 * and both diluted concentrations come to 0.05 mol/L. As in the axis helpers, the argument is
 * inserted without parentheses.
 */
const titrationPoint = (added: number | string): TemplatePoint => {
  // The outer parentheses matter because this sum becomes a divisor below. Without them only the
  // first volume would divide and the second would be added.
  const totalVolume = `(volume + ${added} * equivalenceVolume)`;
  // This is the total concentration of acid before any reaction is counted. At half equivalence
  // with the defaults it is 0.1 * 25 / 37.5, about 0.067 mol/L.
  const acid = `acid * volume / ${totalVolume}`;
  // Multiplying by the equivalence volume turns the relative amount into millilitres. At half
  // equivalence the defaults give 0.1 * 0.5 * 25 / 37.5, about 0.033 mol/L, which is half the
  // acid.
  const base = `base * ${added} * equivalenceVolume / ${totalVolume}`;
  return [addedX(added), phY(`aqueousPh(${acid}, ${base}, ka)`)];
};
/**
 * The name passed to sampleNode must be the same as the one inside the point formula, since the
 * sampled value reaches the formula by that name. The sample count is set after the spread so that
 * it wins over a count from sampleNode. Neighbouring pieces share their end values, 0.95 and 1.05,
 * so the three parts meet without a gap.
 */
const titrationCurve = (from: number, to: number, samples: number) => ({
  ...sampleNode("added", from, to, titrationPoint("added")),
  samples,
});

/**
 * The derived ka is 10 to the power of minus pKa, written with exp and the natural logarithm of
 * 10, and it is 0 for the strong acid. The guides use the fixed x values 160 and 100, which are
 * addedX(1) and addedX(0.5), so a change to the horizontal scale has to be repeated there. The
 * half-equivalence mark needs both the weak acid and the guides, because pH ≈ pKa at that point
 * holds for a weak acid. The volume ticks show 0, 25 and 50 with the defaults.
 */
const titration = defineTemplate(
  "titration-curve",
  "Acid–base titration",
  "Chemistry",
  "Strong or weak monoprotic acid titrated with a strong base at 25 °C. Curves solve mass and charge balance including water ionization, using ideal concentrations. The view spans zero to twice the equivalence volume.",
  [
    choiceParameter("kind", "Acid", ["Strong monoprotic acid", "Weak monoprotic acid"], 1),
    numberParameter("acid", "Acid concentration (mol/L)", 0.01, 1, 0.1),
    numberParameter("base", "Base concentration (mol/L)", 0.01, 1, 0.1),
    numberParameter("volume", "Initial acid volume (mL)", 5, 100, 25),
    {
      ...numberParameter("pka", "Acid pKₐ", 2, 10, 4.76),
      showWhen: { parameter: "kind", equals: 1 },
    },
    choiceParameter("guides", "Equivalence guides", ["Hidden", "Shown"], 1),
  ],
  [
    textLabelDefinition("volumeAxis", "Base added (mL)", "Horizontal axis"),
    textLabelDefinition("phAxis", "pH", "Vertical axis"),
    textLabelDefinition("equivalence", "Equivalence", "Equivalence point"),
    {
      ...labelDefinition("half", "pH ≈ pKₐ", "Half-equivalence annotation"),
      showWhen: { parameter: "kind", equals: 1 },
    },
  ],
  {
    equivalenceVolume: "acid * volume / base",
    ka: `kind ? exp(-${Math.LN10} * pka) : 0`,
    equivalenceY: titrationPoint(1)[1],
    halfY: titrationPoint(0.5)[1],
  },
  [
    arrowNode([40, 177], [290, 177]),
    arrowNode([40, 183], [40, 22]),
    // The jump at equivalence takes as many samples as all the rest.
    titrationCurve(0, 0.95, 32),
    titrationCurve(0.95, 1.05, 64),
    titrationCurve(1.05, 2, 32),
    ...[0, 7, 14].flatMap((ph) => [
      polylineNode([37, phY(ph)], [43, phY(ph)]),
      textNode(ph, [25, phY(ph)], "", [0, 4]),
    ]),
    ...nodesWhen(
      "guides",
      auxiliaryPolylineNode([160, 177], [160, "equivalenceY"], [40, "equivalenceY"]),
      filledStyle(circleNode([160, "equivalenceY"], 2.5)),
      polylineNode([160, "equivalenceY"], [184, "equivalenceY + 24"], [228, "equivalenceY + 24"]),
      labelNode("equivalence", [228, "equivalenceY + 24"], [0, 19]),
    ),
    ...nodesWhen(
      "kind && guides",
      auxiliaryPolylineNode([100, 177], [100, "halfY"]),
      filledStyle(circleNode([100, "halfY"], 2.5)),
      labelNode("half", [100, "halfY"], [0, -12]),
    ),
    ...[0, 1, 2].map((added) =>
      textNode(`round(${added} * equivalenceVolume, 2)`, [addedX(added), 177], "", [0, 16]),
    ),
    labelNode("volumeAxis", [160, 177], [0, 37]),
    labelNode("phAxis", [40, 22], [-15, -4]),
  ],
  "chemistry analytical acid base titration equivalence pH pKa buffer neutralization curve",
);

/** A coordinate with the anode on the left, and with it on the right. */
const byLayout = (left: number, right: number) => `layout ? ${right} : ${left}`;
/** From left to right when the anode is on the left. */
const flowNode = (left: number, right: number, y: number | string) =>
  arrowNode([byLayout(left, right), y], [byLayout(right, left), y]);

/**
 * The drawing is mirrored about x = 160, so beakers, electrodes and wire stay put and only labels
 * and arrows change sides. Formulas from byLayout are conditionals and need parentheses inside a
 * larger one, except as its last branch. Solution labels fit in the 26 units between electrode
 * bottom at 157 and beaker floor at 183 while 1.5 * fontSize is no more than 26 * scale. At scale
 * 1, size 16 gives solutionY 174.6, while size 18 moves it to 202.8 and captionY to 211.8. Anions
 * point toward the anode and cations toward the cathode, in the bridge and the legend alike.
 */
const galvanicCell = defineTemplate(
  "galvanic-cell",
  "Galvanic cell",
  "Chemistry",
  "A schematic galvanic cell with oxidation at the anode and reduction at the cathode. Electron arrows run through the external circuit from anode to cathode; ions carry charge through the salt bridge. Labels do not calculate electrode potentials.",
  [
    choiceParameter("layout", "Anode location", ["Left", "Right"]),
    choiceParameter("ions", "Salt-bridge ion arrows", ["Hidden", "Shown"], 1),
  ],
  [
    textLabelDefinition("anode", "Zn", "Anode material"),
    textLabelDefinition("cathode", "Cu", "Cathode material"),
    labelDefinition("anolyte", "Zn²⁺", "Anode solution"),
    labelDefinition("catholyte", "Cu²⁺", "Cathode solution"),
    textLabelDefinition("oxidation", "Anode (−)", "Anode caption"),
    textLabelDefinition("reduction", "Cathode (+)", "Cathode caption"),
    labelDefinition("electron", "e⁻", "Electron flow"),
    textLabelDefinition("bridge", "Salt bridge", "Bridge caption"),
    ...[textLabelDefinition("anion", "Anions"), textLabelDefinition("cation", "Cations")].map(
      (label) => ({ ...label, showWhen: { parameter: "ions", equals: 1 } }),
    ),
  ],
  {
    ax: byLayout(76, 244),
    cx: byLayout(244, 76),
    // Large texts leave the beakers, then the electrodes and the bridge.
    solutionInside: "26 * scale >= 1.5 * fontSize",
    solutionY: "(solutionInside ? 157 : 183) + 1.1 * fontSize / scale",
    captionY: "solutionInside ? 183 : solutionY + 0.5 * fontSize / scale",
    compactAnnotations: "40 * scale < 2.1 * textFontSize",
    wireY: "min(38, 85 - 2.8 * textFontSize / scale)",
    anionLegendY: "captionY + 4 * textFontSize / scale",
    cationLegendY: "anionLegendY + 1.8 * textFontSize / scale",
    anionArrowY: "anionLegendY - 0.35 * textFontSize / scale",
    cationArrowY: "cationLegendY - 0.35 * textFontSize / scale",
  },
  [
    ...[30, 200].flatMap((x) => [
      polylineNode([x, 92], [x, 183], [x + 90, 183], [x + 90, 92]),
      auxiliaryPolylineNode([x, 125], [x + 90, 125]),
    ]),
    rectangleNode(66, 75, 18, 82),
    rectangleNode(236, 75, 18, 82),
    polylineNode([76, 75], [76, "wireY"], [244, "wireY"], [244, 75]),
    polylineNode([105, 146], [105, 85], [215, 85], [215, 146]),
    polylineNode([116, 146], [116, 96], [204, 96], [204, 146]),
    flowNode(112, 208, "wireY"),
    labelNode("electron", [160, "wireY"], [0, -14]),
    labelNode(
      "anode",
      [`compactAnnotations ? (${byLayout(-10, 330)}) : ax`, 75],
      [`compactAnnotations ? 0 : ${byLayout(-20, 20)}`, "compactAnnotations ? 0 : 15"],
    ),
    labelNode(
      "cathode",
      [`compactAnnotations ? (${byLayout(330, -10)}) : cx`, 75],
      [`compactAnnotations ? 0 : ${byLayout(20, -20)}`, "compactAnnotations ? 0 : 15"],
    ),
    labelNode("anolyte", [byLayout(52, 267), "solutionY"]),
    labelNode("catholyte", [byLayout(267, 52), "solutionY"]),
    labelNode("oxidation", ["ax", "captionY"], [0, 23]),
    labelNode("reduction", ["cx", "captionY"], [0, 23]),
    labelNode("bridge", [160, 85], [0, -12]),
    ...nodesWhen(
      "ions",
      arrowNode([160, 111], [byLayout(129, 191), 111]),
      arrowNode([160, 151], [byLayout(191, 129), 151]),
      ...nodesWhen(
        "!compactAnnotations",
        labelNode("anion", [160, 111], [0, 19]),
        labelNode("cation", [160, 151], [0, 19]),
      ),
      ...nodesWhen(
        "compactAnnotations",
        labelNode("anion", [130, "anionLegendY"], [0, 0], "start"),
        labelNode("cation", [130, "cationLegendY"], [0, 0], "start"),
        flowNode(100, 20, "anionArrowY"),
        flowNode(20, 100, "cationArrowY"),
      ),
    ),
  ],
  "electrochemistry voltaic galvanic Daniell redox oxidation reduction salt bridge electrodes electrons",
);

/**
 * Only this list is exported, so another figure defined here reaches the outside once it is added
 * to it.
 */
export const chemistryFigures: readonly DrawingTemplate[] = [phaseDiagram, titration, galvanicCell];
