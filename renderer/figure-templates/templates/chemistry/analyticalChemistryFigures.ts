/*
 * Draws a chromatography plate or column, NMR multiplets and adsorption isotherms, each from
 * parameters that are turned into expressions and then into coordinates. Values used by several
 * nodes are derived once, so spots, curves and ticks agree. The NMR figure builds its line
 * strengths as a chain and divides by the strongest, for sticks and broadened curves alike. The
 * broadened curve consists of pieces around the single lines, each reaching half a coupling to
 * either side, where it meets the next. Conditions on `kind` separate the constructions.
 */
import type { DrawingTemplate, NamedValues, SampleNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  ellipseCubicNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { plotAxesNodes, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/**
 * `shift` is pasted behind 115 and must therefore begin with its sign. A separation of 50 puts the
 * tops of the bands at 90 and 140. The limits 25 and 75 keep the bands, 8 high, apart and within
 * the bed, from 77.5 down to 160.5. The width of 58 leaves 1 to each wall.
 */
const columnBandNode = (shift: string, opacity: number) =>
  filledStyle(rectangleNode(116, `115 ${shift}`, 58, 8), opacity);

/**
 * An Rf of 0.35 puts a spot at 185 - 43.75 = 141.25, and 0.7 puts it at 97.5. The mixture lane
 * reuses the same two heights, so it stays level with the references, and equal factors make its
 * spots coincide. Moving the baseline or the front means changing 185 and 125 in both formulas.
 */
const chromatography = defineSizedTemplate(
  435,
  310,
  "chromatography",
  "TLC and column chromatography",
  "Analytical chemistry",
  "TLC reference lanes A/B and a mixture show two user-specified Rf values, measured from the baseline to a common solvent front. Column mode is a packed-bed schematic with two separated bands and a collection vessel; it does not predict elution from TLC Rf, solvent chemistry or experimental data.",
  [
    choiceParameter("kind", "Technique", ["Thin-layer chromatography", "Column chromatography"]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("rfA", "Reference A retention factor", 0.15, 0.85, 0.35, 0.05),
      numberParameter("rfB", "Reference B retention factor", 0.15, 0.85, 0.7, 0.05),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("separation", "Column band separation", 25, 75, 50, 5),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("a", "A", "Reference A"),
      textLabelDefinition("b", "B", "Reference B"),
      textLabelDefinition("mixture", "Mix", "Mixture lane"),
      textLabelDefinition("front", "Solvent front"),
      textLabelDefinition("baseline", "Baseline"),
      labelDefinition("retentionA", "Rf(A)", "A retention annotation"),
      labelDefinition("retentionB", "Rf(B)", "B retention annotation"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("eluent", "Eluent"),
      textLabelDefinition("bed", "Packed bed"),
      textLabelDefinition("bands", "Separated bands"),
      textLabelDefinition("collection", "Collection"),
    ),
  ],
  {
    // The solvent rises from 185 to 60.
    spotA: "185 - 125 * rfA",
    spotB: "185 - 125 * rfB",
  },
  [
    ...nodesWhen(
      "kind == 0",
      rectangleNode(55, 30, 210, 175),
      auxiliaryPolylineNode([55, 60], [265, 60]),
      polylineNode([55, 185], [265, 185]),
      filledStyle(ellipseCubicNode(100, "spotA", 7, 4), 0.65),
      filledStyle(ellipseCubicNode(160, "spotB", 7, 4), 0.65),
      filledStyle(ellipseCubicNode(220, "spotA", 7, 4), 0.65),
      filledStyle(ellipseCubicNode(220, "spotB", 7, 4), 0.65),
      labelNode("a", [100, 205], [0, 24], "middle", true),
      labelNode("b", [160, 205], [0, 24], "middle", true),
      labelNode("mixture", [220, 205], [0, 24], "middle", true),
      labelNode("front", [265, 60], [12, 0], "start", true),
      labelNode("baseline", [265, 185], [12, 0], "start", true),
      readoutNode(
        "[retentionA] = {round(rfA, 2)};  [retentionB] = {round(rfB, 2)}",
        [175, 205],
        [0, "18 + 40 * captionScale / textScale"],
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      rectangleNode(115, 45, 60, 135),
      filledStyle(rectangleNode(115, 65, 60, 115), 0.06),
      ...[80, 102, 124, 146, 168].map((y) => auxiliaryPolylineNode([118, y], [172, y])),
      columnBandNode("- separation / 2", 0.25),
      columnBandNode("+ separation / 2", 0.65),
      polylineNode([115, 180], [135, 195], [145, 195], [145, 225]),
      polylineNode([175, 180], [155, 195], [145, 195]),
      polylineNode([132, 210], [158, 210]),
      polylineNode([105, 235], [105, 265], [185, 265], [185, 235]),
      arrowNode([145, 15], [145, 40]),
      labelNode("eluent", [145, 15], [-18, 0], "end", true),
      labelNode("bed", [175, 70], [18, 0], "start", true),
      labelNode("bands", [175, 130], [18, 0], "start", true),
      labelNode("collection", [205, 250], [0, 0], "start", true),
    ),
  ],
  "analytical chemistry TLC thin layer chromatography retention Rf solvent front column separation elution",
);

// Spectra of nuclei with equal neighbours: line k is as strong as the binomial coefficient says,
// and there is none behind the last.
const spectrumLines = [0, 1, 2, 3, 4, 5, 6];

/**
 * Each coefficient comes from the one before, as C(n, k) = C(n, k - 1) * (n + 1 - k) / k. Three
 * neighbours give 1, 3, 3, 1. The next factor is 0, and all later strengths stay 0 although their
 * own factors turn negative. That lets sums run over all seven lines whatever the number of
 * neighbours.
 */
const lineStrengths: NamedValues = Object.fromEntries(
  spectrumLines.map((line) => [
    `line${line}`,
    line ? `line${line - 1} * (neighbors + 1 - ${line}) / ${line}` : 1,
  ]),
);

/** Frequencies are counted in units of the coupling and grow to the left. */
const frequencyX = (frequency: string) => `185 - (${frequency}) * spacing`;

/**
 * The strongest line is 110 high. With two neighbours the strengths 1, 2, 1 end at 120, 65 and
 * 120. The condition leaves out lines of strength 0, which would otherwise put a tick of 0 on the
 * axis.
 */
const lineNodes = spectrumLines.flatMap((line) => {
  const x = frequencyX(`${line} - neighbors / 2`);
  return nodesWhen(
    `neighbors >= ${line}`,
    polylineNode([x, 175], [x, `175 - 110 * line${line} / strongest`]),
    // Below the axis its strength would read as a frequency.
    tickNode(`line${line}`, [x, `175 - 110 * line${line} / strongest`], [0, -6]),
  );
});

/** What all lines add up to, near one of them; its points are closest where the peak is. */
const broadenedLineNode: SampleNode = {
  ...sampleNode("position", -1, 1, [frequencyX("frequency"), "175 - 100 * height"]),
  samples: 18,
  values: {
    frequency: "component - neighbors / 2 + 0.5 * position * abs(position)",
    height: spectrumLines
      .map(
        (line) => `line${line} / strongest * gammaSquared
        / ((frequency - ${line} + neighbors / 2)^2 + gammaSquared)`,
      )
      .join(" + "),
  },
};

/**
 * `max(2, neighbors)` avoids a division by zero for a singlet. `gammaSquared` is the squared
 * half-width in units of J, 0.01 for a linewidth of 0.2. Two neighbours need an `axisReach` of
 * 180, as the outer pieces end at 1.5 couplings. `strongest` can stop at `line3` because up to six
 * neighbours the middle coefficient has an index of at most 3. A higher limit would need more
 * lines both there and in `spectrumLines`.
 */
const nmrSpectrum = defineSizedTemplate(
  390,
  325,
  "spectroscopy",
  "NMR multiplets and line shapes",
  "Spectroscopy",
  "Ideal first-order coupling to n equivalent spin-½ neighbors: n+1 equally spaced lines with binomial intensities. Frequency decreases to the right; J is in Hz. Lorentzian broadening sums the lines, normalized to the tallest isolated component, not the total peak height. No molecular assignment, strong coupling, experimental data or quantitative integration.",
  [
    choiceParameter("kind", "Spectrum", ["Stick multiplet", "Lorentzian multiplet"]),
    numberParameter("neighbors", "Equivalent spin-½ neighbors", 0, 6, 2, 1),
    numberParameter("coupling", "Coupling J (Hz)", 2, 16, 7, 1),
    ...shownFor("kind", [1], numberParameter("linewidth", "Linewidth / J", 0.15, 0.5, 0.2, 0.01)),
  ],
  [
    labelDefinition("axis", "ν − ν₀ (Hz)", "Frequency axis"),
    labelDefinition("couplingLabel", "J", "Coupling annotation"),
    textLabelDefinition("intensity", "Relative intensity"),
    textLabelDefinition("count", "Lines", "Line-count caption"),
  ],
  {
    spacing: "240 / max(2, neighbors)",
    // Broadened lines spread half a coupling farther.
    axisReach: "max(140, (neighbors + 1) * spacing / 2)",
    gammaSquared: "linewidth^2 / 4",
    ...lineStrengths,
    strongest: "max(line0, line1, line2, line3)",
  },
  [
    arrowNode(["185 + axisReach", 175], ["185 - axisReach", 175]),
    labelNode("axis", [185, 175], [0, 42]),
    labelNode("intensity", [185, 25]),
    ...nodesWhen("kind == 0", ...lineNodes),
    withCondition("kind == 1", repeatNode("component", 0, "neighbors + 1", [broadenedLineNode])),
    readoutNode("[couplingLabel] = {coupling} Hz;  [count] = {neighbors + 1}", [185, 175], [0, 68]),
  ],
  "NMR spectroscopy first order multiplet singlet doublet triplet quartet coupling binomial Lorentzian linewidth",
);

/**
 * Uptake is divided by `ymax`, so the Freundlich and BET curves end at the top of the axis, y =
 * 65. With n = 2 that is 2, with C = 10 about 4.88. Langmuir is divided by its limit 1 and stays
 * below: a K of 2 ends at 8/9. `ymax` repeats the curve formulas with 4 and 0.8 filled in, so it
 * has to change together with `pmax`. Stopping BET at 0.8 keeps 1 - p at 0.2 or more, away from
 * the division by zero at saturation.
 */
const adsorptionIsotherms = defineSizedTemplate(
  410,
  310,
  "surface-adsorption",
  "Adsorption isotherms",
  "Surface science",
  "Ideal Langmuir fractional monolayer coverage θ=KP/(1+KP), empirical Freundlich q/qref=(P/Pref)^(1/n), or BET multilayer uptake with 0≤P/P₀≤0.8. Axes show normalized pressure and coverage/uptake. BET excludes the saturation singularity and is illustrative rather than a surface-area fit; no data fitting or pore-size inference.",
  [
    choiceParameter("kind", "Isotherm", ["Langmuir", "Freundlich", "BET"]),
    ...shownFor("kind", [0], numberParameter("affinity", "Langmuir K·Pref", 0.2, 8, 2, 0.1)),
    ...shownFor("kind", [1], numberParameter("exponent", "Freundlich n", 1, 5, 2, 0.1)),
    ...shownFor("kind", [2], numberParameter("betC", "BET constant C", 2, 50, 10, 1)),
  ],
  [
    ...shownFor("kind", [0, 1], labelDefinition("pressure", "P/Pref", "Relative pressure")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("saturationPressure", "P/P₀", "BET relative pressure"),
    ),
    ...shownFor("kind", [0], labelDefinition("coverage", "θ", "Coverage axis")),
    ...shownFor("kind", [1], labelDefinition("uptake", "q/qref", "Freundlich uptake axis")),
    ...shownFor("kind", [2], labelDefinition("multilayer", "q/qm", "BET uptake axis")),
  ],
  {
    // The pressure at the end of the axis, and the uptake there
    pmax: "kind == 2 ? 0.8 : 4",
    ymax: `kind == 0 ? 1
    : kind == 1 ? pow(4, 1 / exponent) : betC * 0.8 / (0.2 * (1 + (betC - 1) * 0.8))`,
  },
  [
    ...nodesWhen("kind == 0", ...plotAxesNodes("pressure", "coverage")),
    ...nodesWhen("kind == 1", ...plotAxesNodes("pressure", "uptake")),
    ...nodesWhen("kind == 2", ...plotAxesNodes("saturationPressure", "multilayer")),
    {
      ...sampleNode("s", 0, 1, ["65 + 280 * s", "215 - 150 * uptakeValue / ymax"]),
      values: {
        p: "pmax * s",
        uptakeValue: `kind == 0 ? affinity * p / (1 + affinity * p)
        : kind == 1 ? (p == 0 ? 0 : pow(p, 1 / exponent))
        : betC * p / ((1 - p) * (1 + (betC - 1) * p))`,
      },
    },
    ...[0, 0.5, 1].flatMap((part) => [
      polylineNode([65 + 280 * part, 215], [65 + 280 * part, 219]),
      tickNode(`pmax * ${part}`, [65 + 280 * part, 240], [0, 4.55]),
      tickNode(`round(ymax * ${part}, 2)`, [65, 215 - 150 * part], [-12, 4.55], "end"),
    ]),
  ],
  "Langmuir Freundlich BET surface adsorption pressure catalyst monolayer multilayer",
);

export const analyticalChemistryFigures: readonly DrawingTemplate[] = [
  chromatography,
  nmrSpectrum,
  adsorptionIsotherms,
];
