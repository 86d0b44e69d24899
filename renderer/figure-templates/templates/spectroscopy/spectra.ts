/*
 * Builds four figure templates for spectroscopy as static data. Geometry and readouts are mostly
 * formula strings that name the template's parameters and derived values, while plain numbers and
 * loops are settled when the module loads. Parameters feed the derived values, and nodes refer to
 * both by name, so renaming one means changing the strings that use it. A numeric kind parameter
 * selects the variant, and the order of its choices fixes the numbers tested in the conditions.
 * Smaller y is higher on the drawing, so heights are subtracted from a baseline.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { axisArrowNodes, dotNode, readoutNode, tickNode } from "../../kit/plotNodes.ts";
import {
  axisFrameNodes,
  axisTickTextX,
  axisTickTextY,
  defineWideTemplate,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

/**
 * Peak 0 stands 37 units right of the axis at x = 65, and later peaks follow at steps of cell. The
 * derived value right uses the same step, so the axis ends 38 units beyond the last peak.
 */
const peakX = (peak: number) => `102 + ${peak} * cell`;

/** In percent of the largest peak. */
const peakHeights = [
  "kind == 3 ? height0 : 100 * (1 - heavy) * (kind == 2 ? 1 - heavy : 1) / baseProbability",
  "kind == 3 ? height1 : 100 * heavy * (kind == 2 ? 2 * (1 - heavy) : 1) / baseProbability",
  "kind == 3 ? height2 : 100 * heavy^2 / baseProbability",
  "height3",
  "height4",
];

/**
 * Dividing by baseProbability makes the largest peak 100. One chlorine gives 100 and 100 * 0.2424
 * / 0.7576 = 32.0; two chlorines give 100, 64.0 and 10.2. The last two height formulas need no
 * test of kind, because their sticks appear only when peaks is above 3, which is the custom case.
 * The scale of 1.55 units per percent appears in both the sticks and the intensity ticks, so 100 %
 * ends at y = 75 in both. Charge divides the whole mass: light mass 100, one chlorine and z = 2
 * put the second peak at 101.99705 / 2, shown rounded to 51.
 */
const massSpectrometry = defineSizedTemplate(
  680,
  430,
  "mass-spectrometry",
  "Mass spectra and isotope clusters",
  "Mass spectrometry",
  "One-chlorine, one-bromine and two-chlorine isotope clusters use fixed natural heavy-isotope fractions 0.2424 and 0.4931 and approximate isotope mass spacings 1.99705 / 1.99795 Da. Two-chlorine intensities are binomial. Isotope intensities normalize to the largest peak. Mass is the user-specified light-isotopologue ion mass, so m/z=ion mass/z; no neutral-mass/adduct correction is inferred. Custom mode provides five editable sticks. This is not fragmentation prediction or a molecular-formula isotope engine.",
  [
    choiceParameter("kind", "Spectrum", [
      "One chlorine",
      "One bromine",
      "Two chlorines",
      "Editable five-peak spectrum",
    ]),
    numberParameter("mass", "Light ion mass (Da)", 50, 200, 100, 1),
    numberParameter("charge", "Positive charge z", 1, 3, 1, 1),
    ...shownFor(
      "kind",
      [3],
      numberParameter("customSpacing", "Custom mass spacing (Da)", 1, 5, 2, 0.5),
    ),
    ...shownFor(
      "kind",
      [3],
      ...[30, 70, 100, 40, 15].map((value, index) =>
        numberParameter(`height${index}`, `Peak ${index + 1} intensity (%)`, 5, 100, value, 5),
      ),
    ),
  ],
  [
    labelDefinition("mz", "m/z", "Mass-to-charge axis"),
    textLabelDefinition("intensity", "Relative intensity (%)", "Intensity axis"),
    labelDefinition("chargeLabel", "z", "Charge caption"),
    textLabelDefinition("spacingLabel", "Spacing", "Mass-spacing caption"),
  ],
  {
    // The natural share of the heavy isotope, and what it weighs more
    heavy: "kind == 1 ? 0.4931 : 0.2424",
    spacing: "kind == 3 ? customSpacing : kind == 1 ? 1.99795 : 1.99705",
    peaks: "kind == 3 ? 5 : kind == 2 ? 3 : 2",
    baseProbability: `kind == 2
      ? max((1 - heavy)^2, 2 * heavy * (1 - heavy), heavy^2) : max(heavy, 1 - heavy)`,
    cell: "max(120, 4.8 * fontSize / scale)",
    right: "140 + (peaks - 1) * cell",
    middle: "(65 + right) / 2",
  },
  [
    ...peakHeights.flatMap((height, peak) =>
      nodesWhen(
        `peaks > ${peak}`,
        polylineNode([peakX(peak), 230], [peakX(peak), `230 - 1.55 * (${height})`]),
        tickNode(`round((mass + ${peak} * spacing) / charge, 2)`, [peakX(peak), 230]),
      ),
    ),
    ...axisArrowNodes([65, 230], "right", 45),
    ...[0, 50, 100].map((percent) =>
      tickNode(percent, [65, 230 - 1.55 * percent], [-12, 4.55], "end"),
    ),
    labelNode("intensity", [65, 30], [0, -9], "start", true),
    labelNode("mz", ["middle", 230], [0, 44]),
    readoutNode(
      "[chargeLabel] = {charge};  [spacingLabel] = {round(spacing / charge, 3)}",
      ["middle", 230],
      [0, 70],
    ),
  ],
  "chemistry mass spectrometry isotope pattern chlorine bromine charge stick spectrum",
);

/** Of energy transfer, by the distance in Förster radii. */
const transferPoint = (distance: string): TemplatePoint => [
  `90 + 165 * ${distance}`,
  `270 - 185 / (1 + ${distance}^6)`,
];

/** The lowest level of a state and the vibrations above it. */
const levelNodes = (left: number, right: number, lowest: number) =>
  [0, 14, 28].map((height) => polylineNode([left, lowest - height], [right, lowest - height]));

/**
 * The wavy paths stop short so that a straight arrow can finish them, and its start must match the
 * path's end. Relaxation ends at 0.75, where x = 190 + 4 * sin(4.5π) = 194 and y = 82 + 21 = 103.
 * Crossing ends at 0.8, where x = 298 and y = 154 + 4 * sin(6.4π). Changing an amplitude,
 * frequency or end value means recomputing the arrow. In the Förster view the curve and the dot
 * share transferPoint, so distance 1 lands at x = 255, y = 177.5, halfway up. Its argument is
 * inserted without parentheses and has to be a single name or number.
 */
const photophysics = defineSizedTemplate(
  540,
  450,
  "photophysics",
  "Jablonski diagrams and Förster transfer",
  "Photophysics",
  "Singlet absorption/fluorescence, triplet intersystem crossing/phosphorescence, or ideal Förster transfer efficiency E=1/[1+(r/R0)^6]. Straight arrows are radiative and wavy paths are nonradiative; relative energy gaps and vibrational spacings are schematic. R0 incorporates the donor-acceptor photophysics. No spectrum, lifetime fit, orientation inference or molecular excited-state calculation.",
  [
    choiceParameter("kind", "Construction", [
      "Absorption and fluorescence",
      "Intersystem crossing and phosphorescence",
      "Förster efficiency versus distance",
    ]),
    ...shownFor(
      "kind",
      [2],
      numberParameter("distance", "Distance / Förster radius", 0.4, 2, 1, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("ground", "S₀", "Ground singlet"),
      labelDefinition("singlet", "S₁", "Excited singlet"),
    ),
    ...shownFor("kind", [1], labelDefinition("triplet", "T₁", "Excited triplet")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("fluorescence", "Absorption / fluorescence", "Fluorescence caption"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("phosphorescence", "ISC / phosphorescence", "Phosphorescence caption"),
    ),
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition(
        "convention",
        "Straight: radiative; wavy: nonradiative",
        "Transition convention",
      ),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("ratio", "r / R(0)", "Normalized distance"),
      labelDefinition("efficiency", "E", "Transfer efficiency"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind < 2",
      polylineNode([100, 280], [420, 280]),
      labelNode("ground", [100, 280], [-15, 4.55], "end", true),
      ...levelNodes(100, 250, 110),
      labelNode("singlet", [100, 110], [-15, 4.55], "end", true),
      arrowNode([135, 280], [135, 82]),
      sampleNode("relaxation", 0, 0.75, [
        "190 + 4 * sin(6 * π * relaxation)",
        "82 + 28 * relaxation",
      ]),
      arrowNode([194, 103], [190, 110]),
      labelNode("convention", [260, 300], [0, 58]),
    ),
    ...nodesWhen(
      "kind == 0",
      arrowNode([225, 110], [225, 280]),
      labelNode("fluorescence", [260, 300], [0, 27]),
    ),
    ...nodesWhen(
      "kind == 1",
      sampleNode("crossing", 0, 0.8, [
        "250 + 60 * crossing",
        "110 + 55 * crossing + 4 * sin(8 * π * crossing)",
      ]),
      arrowNode([298, "154 + 4 * sin(6.4 * π)"], [310, 165]),
      ...levelNodes(310, 420, 165),
      labelNode("triplet", [420, 165], [12, 4.55], "start", true),
      arrowNode([365, 165], [365, 280]),
      labelNode("phosphorescence", [260, 300], [0, 27]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...axisArrowNodes([90, 270], 430, 70),
      sampleNode("r", 0, 2, transferPoint("r")),
      dotNode(transferPoint("distance")),
      ...[0, 1, 2].map((distance) => tickNode(distance, [90 + 165 * distance, 270])),
      ...[0.5, 1].map((efficiency) =>
        tickNode(efficiency, [90, 270 - 185 * efficiency], [-13, 4.55], "end"),
      ),
      labelNode("ratio", [255, 270], [0, 50]),
      labelNode("efficiency", [90, 55], [-15, 4.55], "end", true),
      readoutNode("[efficiency] = {round(1 / (1 + distance^6), 3)}", [255, 270], [0, 76]),
    ),
  ],
  "photochemistry fluorescence phosphorescence singlet triplet Jablonski FRET Förster energy transfer",
);

/**
 * Atoms count from 0 at the left, so atom 1 stays at x = 260 and the other two lie one spacing to
 * either side.
 */
const atomX = (atom: number) => `260 + ${atom - 1} * spacing`;

/**
 * Radius and spacing grow with the font relative to the scale, with floors of 16 and 100, and
 * spacing stays well above two radii, so the double bonds between circle edges keep a positive
 * length. In the stretches the left oxygen's arrow points left in both modes. The right one points
 * outward for kind 0 and left for kind 1, where carbon moves right against both. The caption list
 * follows the order of the choices, and its rule labels must agree with the shownFor lists: raman
 * for 0, infrared for 1 and 2.
 */
const molecularVibrations = defineSizedTemplate(
  540,
  370,
  "molecular-vibrations",
  "CO₂ vibrational modes and selection rules",
  "Vibrational spectroscopy",
  "Linear carbon dioxide symmetric stretch, antisymmetric stretch and one of its two degenerate bends. Arrows indicate relative displacement directions at one phase, not calibrated amplitudes or computed eigenvectors. In the harmonic centrosymmetric limit the symmetric stretch is Raman active/IR inactive; antisymmetric stretch and bends are IR active/Raman inactive. No arbitrary-molecule normal-mode solver, frequencies or Fermi-resonance prediction.",
  [
    choiceParameter("kind", "Normal mode", [
      "Symmetric stretch",
      "Antisymmetric stretch",
      "Bend (one degenerate partner)",
    ]),
  ],
  [
    textLabelDefinition("oxygen", "O", "Oxygen atom"),
    textLabelDefinition("carbon", "C", "Carbon atom"),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("symmetric", "Symmetric stretch", "Symmetric caption"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("antisymmetric", "Antisymmetric stretch", "Antisymmetric caption"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("bend", "Bend: two degenerate directions", "Bending caption"),
    ),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("raman", "Raman active; IR inactive", "Raman selection rule"),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      textLabelDefinition("infrared", "IR active; Raman inactive", "Infrared selection rule"),
    ),
  ],
  {
    radius: "max(16, 0.85 * fontSize / scale)",
    spacing: "max(100, 4.5 * fontSize / scale)",
    arrowY: "120 - radius",
  },
  [
    ...[0, 1].flatMap((bond) =>
      [156, 164].map((y) =>
        polylineNode([`${atomX(bond)} + radius`, y], [`${atomX(bond + 1)} - radius`, y]),
      ),
    ),
    ...[0, 1, 2].flatMap((atom) => [
      circleNode([atomX(atom), 160], "radius"),
      labelInstanceNode(atom === 1 ? "carbon" : "oxygen", [atomX(atom), 160], atom),
    ]),
    ...nodesWhen(
      "kind < 2",
      arrowNode([atomX(0), "arrowY"], [`${atomX(0)} - 35`, "arrowY"]),
      arrowNode([atomX(2), "arrowY"], [`${atomX(2)} + (kind ? -35 : 35)`, "arrowY"]),
    ),
    withCondition("kind == 1", arrowNode([240, "arrowY"], [280, "arrowY"])),
    ...nodesWhen(
      "kind == 2",
      ...[0, 1, 2].map((atom) => {
        // Both points move up with the radius, which keeps the near end 25 units above the top of
        // the circle, at 160 - radius. The arrows are 55 units long at any font size.
        const [near, far] = [
          [atomX(atom), "135 - radius"],
          [atomX(atom), "80 - radius"],
        ] as const;
        // Carbon's arrow runs down towards the atom while the oxygens' run up, so the middle atom
        // moves against the outer two.
        return atom === 1 ? arrowNode(far, near) : arrowNode(near, far);
      }),
    ),
    ...["symmetric", "antisymmetric", "bend"].flatMap((caption, kind) =>
      nodesWhen(
        `kind == ${kind}`,
        labelNode(caption, [260, 220], [0, 20]),
        labelNode(kind ? "infrared" : "raman", [260, 220], [0, 53]),
      ),
    ),
  ],
  "molecular vibration normal modes symmetric antisymmetric bending infrared Raman carbon dioxide selection rules",
);

/**
 * The fan has a fixed size, and the field and the g factor change only the numbers on it: the
 * ticks at y = 80 and 270 carry plus and minus extent. With J = 1/2, g = 1 and 1 T, extent is 0.5
 * * 13.996 = 6.998 GHz and the outer splitting reads twice that. The name field serves both as a
 * label, in the axis frame, and as a parameter, whose value is the tick at the right end.
 */
const zeemanSplitting = defineWideTemplate(
  "zeeman-splitting",
  "Weak-field Zeeman level fans",
  "Atomic spectroscopy",
  "Linear weak-field Zeeman shifts DeltaE/h=g*muB*mJ*B/h, with muB/h=13.99624555 GHz/T. J=1/2,1 or3/2 gives two, three or four magnetic sublevels. All levels coincide at B=0. The plotted fan rescales to the chosen field endpoint. No hyperfine structure, transition strengths, selection rules or strong-field Paschen-Back regime.",
  [
    choiceParameter("kind", "Angular momentum", ["J = 1/2", "J = 1", "J = 3/2"]),
    numberParameter("lande", "Landé g factor", 0.5, 2, 1, 0.1),
    numberParameter("field", "Field endpoint (T)", 0.1, 3, 1, 0.1),
  ],
  [
    textLabelDefinition("field", "B (T)", "Magnetic field"),
    textLabelDefinition("energy", "ΔE / h (GHz)", "Energy shift"),
    labelDefinition("m", "m", "Magnetic quantum number"),
    labelDefinition("span", "Outer splitting"),
  ],
  {
    j: "0.5 * (kind + 1)",
    // In GHz
    extent: "j * lande * 13.99624555 * field",
  },
  [
    ...axisFrameNodes("field", "energy"),
    ...[0, 1, 2, 3].flatMap((level) => {
      // Level minus j is the magnetic quantum number, and dividing by j scales it to -1 through 1.
      // For J = 3/2 the four lines end at y = 270, 206.7, 143.3 and 80. The smallest j is 0.5, so
      // the divisor is never zero.
      const end: TemplatePoint = [425, `175 - 95 * (${level} - j) / j`];
      // There are 2j + 1 levels counted from 0, so the last one shown is level 2j. J = 1/2 keeps
      // levels 0 and 1 and hides the other two, which would otherwise run past the top of the
      // frame.
      return nodesWhen(
        `2 * j >= ${level}`,
        polylineNode([85, 175], end),
        readoutNode(`[m] = {${level} - j}`, end, [55, 4]),
      );
    }),
    axisTickTextX(0, 85),
    axisTickTextX("field", 425),
    axisTickTextY("extent", 80),
    axisTickTextY("-extent", 270),
    valueReadoutRow("span", "2 * extent", 0, " GHz"),
  ],
  "Zeeman weak magnetic field atomic spectroscopy angular momentum level splitting",
);

/**
 * The templates above are private constants, so a new one becomes available to other modules only
 * when it is added here.
 */
export const spectra: readonly DrawingTemplate[] = [
  massSpectrometry,
  photophysics,
  molecularVibrations,
  zeemanSplitting,
];
