/*
 * Draws a planet's energy balance, ocean circulation and rock columns, and gathers the three
 * templates in one list. Each picks its nodes by the index in kind and leaves the arithmetic to
 * formula strings over named values. The radiative template derives the absorbed flux, then the
 * bare temperature from its fourth root, then divides by a layer factor that is 1 unless the
 * greenhouse view is chosen. With the defaults this gives about 238 W/m², 255 K for the bare
 * planet and 303 K under the layer. Emissivity ends at 1, so the divisor's base never falls below
 * a half.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { tickNode } from "../../kit/plotNodes.ts";
import {
  axisTickTextX,
  axisTickTextY,
  axisX,
  dashedLevelNode,
  defineWideTemplate,
  labelReadoutRow,
  textLabelValues,
  valueReadoutRow,
} from "../../kit/wideTemplateKit.ts";

// The balance of a planet, its oceans and its rocks.

const radiativeBalance = defineWideTemplate(
  "radiative-balance",
  "Planetary radiative balance and greenhouse layer",
  "Climate physics",
  "Ideal global-mean energy balance with incoming S/4, reflected alpha*S/4 and absorbed (1-alpha)*S/4. Bare-planet Te=[absorbed/sigma]^1/4. A solar-transparent, infrared-gray atmospheric layer gives Ts=Te/(1-epsilon/2)^1/4. Arrows show paths, not measured flux proportions. No convection, clouds, spectral atmosphere or forecast. Temperatures are ideal equilibrium kelvin.",
  [
    choiceParameter("kind", "Construction", [
      "Absorbed and reflected flux",
      "Bare-planet equilibrium",
      "One-layer greenhouse",
    ]),
    numberParameter("solar", "Solar irradiance S (W/m²)", 1000, 1600, 1361, 10),
    numberParameter("albedo", "Albedo α", 0, 0.8, 0.3, 0.05),
    numberParameter("emissivity", "Layer IR emissivity", 0, 1, 1, 0.1),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("incoming", "Incoming"),
      textLabelDefinition("reflected", "Reflected"),
      textLabelDefinition("absorbed", "Absorbed"),
    ),
    ...shownFor(
      "kind",
      [1, 2],
      textLabelDefinition("solar", "Solar"),
      textLabelDefinition("infrared", "Infrared"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("atmosphere", "Atmosphere")),
    ...shownFor("kind", [1, 2], textLabelDefinition("surface", "Surface")),
    labelDefinition("flux", "Q(abs)"),
    labelDefinition("temperature", "T(eq)"),
  ],
  {
    ...textLabelValues,
    center: "kind == 0 ? 100 + col : 255",
    flux: "solar * (1 - albedo) / 4",
    // 278.3214 K is what a black planet has at 1361 W/m².
    effective: "278.3214 * pow(solar * (1 - albedo) / 1361, 0.25)",
    temperature: "effective / pow(1 - (kind == 2 ? emissivity : 0) / 2, 0.25)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      arrowNode([85, 270], ["170 + 2 * col", 270]),
      ...(
        [
          ["incoming", 1],
          ["reflected", "albedo"],
          ["absorbed", "1 - albedo"],
        ] as const
      ).flatMap(([label, part], column) => {
        // The parentheses around the part matter: without them the absorbed bar would read 190 * 1
        // - albedo. At an albedo of 0.3 the heights are 190, 57 and 133, so reflected and absorbed
        // together always make up the incoming bar. The columns are col apart, which leaves their
        // captions room as the text grows.
        const [x, height] = [`107.5 + ${column} * col`, `190 * (${part})`];
        // y grows downward, so a bar that stands on the axis at 270 has its top at 270 minus its
        // height. The number sits 18 above that top and follows it; at an albedo of 0 the
        // reflected bar has no height and its 0 stands just above the axis.
        return [
          filledStyle(rectangleNode(`${x} - 27.5`, `270 - ${height}`, 55, height), 0.16),
          labelNode(label, [x, 270], [0, 30]),
          textNode(`round(${part}, 2)`, [x, `270 - ${height}`], "", [0, -18]),
        ];
      }),
    ),
    ...nodesWhen(
      "kind > 0",
      polylineNode([85, 235], [425, 235]),
      labelNode("surface", [85, 235], [-18, 4], "end"),
      arrowNode([120, 55], [120, 230]),
      labelNode("solar", [120, 55], [0, -25]),
      withCondition("albedo > 0", arrowNode([180, 230], [180, 65])),
      arrowNode([350, 230], [350, 55]),
      labelNode("infrared", [350, 55], [0, -25]),
    ),
    ...nodesWhen(
      "kind == 2",
      dashedLevelNode(130),
      labelNode("atmosphere", [85, 130], [-18, 4], "end"),
      withCondition("emissivity > 0", arrowNode([285, 135], [285, 225])),
    ),
    valueReadoutRow("flux", "flux", 1, " W/m²", ["center", 270]),
    valueReadoutRow("temperature", "temperature", 2, " K", ["center", 270]),
  ],
  "climate radiative budget albedo greenhouse energy balance planet atmosphere",
);

/** A property of sea water, by its share of the greatest, down to 1000 m. */
const profileNode = (share: string) =>
  sampleNode("t", 0, 1000, [axisX(share, 0, 1), "80 + 190 * t / 1000"]);

/**
 * The overturning arrows form a clockwise loop: right along the surface, down, back at depth and
 * up. In the coastal view the land is at the left, so wind and surface water both move right,
 * while deep water comes in from the right and rises beside the coast. The profiles run down the
 * page from y = 80 at the surface to 270 at 1000 m. With a depth scale of 200 m, T falls from 1 to
 * 0.37 at 200 m, while S rises from 0.3 to 0.74. Both formulas read the depth parameter by name,
 * which belongs to this view alone.
 */
const oceanCirculation = defineWideTemplate(
  "ocean-circulation",
  "Ocean overturning, upwelling and stratification",
  "Oceanography",
  "Schematic basin overturning, offshore-wind coastal upwelling, or normalized thermocline/halocline profiles. The profiles are T=exp(-z/h) and S=1-0.7exp(-z/h), with increasing depth downward: qualitative structure, not seawater EOS or observations. Overturning is a two-dimensional conceptual cell, not a geographic current map or quantitative circulation forecast.",
  [
    choiceParameter("kind", "Construction", [
      "Overturning cross-section",
      "Coastal upwelling",
      "Thermocline and halocline",
    ]),
    ...shownFor(
      "kind",
      [2],
      numberParameter("depth", "Profile depth scale h (m)", 100, 400, 200, 50),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("warm", "Warm surface"),
      textLabelDefinition("cold", "Cold deep water"),
      textLabelDefinition("sink", "Sinking"),
    ),
    ...shownFor("kind", [0, 1], textLabelDefinition("rise", "Upwelling")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("coast", "Coast"),
      textLabelDefinition("wind", "Offshore wind"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("property", "Normalized property"),
      textLabelDefinition("depth", "Depth (m)"),
      textLabelDefinition("legend", "Solid: T; dashed: salinity"),
    ),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      rectangleNode(85, 100, 355, 180),
      arrowNode([120, 140], [405, 140]),
      arrowNode([405, 145], [405, 240]),
      arrowNode([400, 240], [120, 240]),
      arrowNode([120, 235], [120, 145]),
      labelNode("warm", [255, 100], [0, -30]),
      labelNode("cold", [255, 280], [0, 30]),
      labelNode("sink", [440, 190], [18, 4], "start"),
      labelNode("rise", [85, 190], [-18, 4], "end"),
    ),
    ...nodesWhen(
      "kind == 1",
      polylineNode([100, 80], [100, 280], [440, 280]),
      arrowNode([140, 60], [425, 60]),
      labelNode("wind", [280, 60], [0, -30]),
      labelNode("coast", [100, 100], [-20, 0], "end"),
      arrowNode([185, 130], [425, 130]),
      arrowNode([185, 260], [185, 135]),
      arrowNode([410, 260], [190, 260]),
      labelNode("rise", [185, 195], [18, 4], "start"),
    ),
    ...nodesWhen(
      "kind == 2",
      arrowNode([85, 270], [440, 270]),
      arrowNode([85, 65], [85, 280]),
      labelNode("property", [255, 270], [0, 40]),
      labelNode("depth", [255, 35], [0, -15]),
      axisTickTextY(0, 80),
      axisTickTextY(1000, 270),
      // Beside the head of the depth axis
      tickNode(0, [85, 270], [13, 17]),
      axisTickTextX(1, 425),
      profileNode("exp(-t / depth)"),
      dashedStyle(profileNode("1 - 0.7 * exp(-t / depth)")),
      labelReadoutRow("legend"),
    ),
  ],
  "ocean overturning circulation upwelling wind thermocline halocline stratification",
);

/**
 * Units are stacked from the top, each starting where the one above ends, so a taller unit pushes
 * down the rest and the legend that hangs from bottom. The default thicknesses 1, 2 and 1 share
 * 200 as 50, 100 and 50, which puts the edges at 65, 115, 215 and 265, as long as the text minimum
 * is smaller. When the minimum applies, the column grows past 200 and the heights are no longer in
 * proportion. In the unconformity the wavy surface stays within 181 to 189, below the flat beds
 * and above the tilted ones, which start at 210.
 */
const stratigraphicColumns = defineWideTemplate(
  "stratigraphic-columns",
  "Stratigraphic columns and unconformities",
  "Geology",
  "Three ordered sedimentary units, two-column lithostratigraphic correlation, or a schematic angular unconformity with tilted beds below an erosion surface and horizontal younger beds above. Layer heights use relative thickness with a font-aware minimum for readable labels; drawings are not a surveyed depth scale. No age inference, geologic map projection or quantitative sedimentation model.",
  [
    choiceParameter("kind", "Construction", [
      "Three-unit column",
      "Two-column correlation",
      "Angular unconformity",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      ...[1, 2, 1].map((value, index) =>
        numberParameter(
          `thickness${index}`,
          `Relative unit thickness ${index + 1}`,
          0.5,
          3,
          value,
          0.5,
        ),
      ),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("unit0", "Unit A"),
      textLabelDefinition("unit1", "Unit B"),
      textLabelDefinition("unit2", "Unit C"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("upper", "Younger horizontal beds"),
      textLabelDefinition("lower", "Older tilted beds"),
      textLabelDefinition("erosion", "Erosion surface"),
    ),
    ...shownFor("kind", [0, 1], textLabelDefinition("legend", "Top younger; bottom older")),
  ],
  {
    ...textLabelValues,
    total: "thickness0 + thickness1 + thickness2",
    // Every unit has room for its name.
    ...Object.fromEntries(
      [0, 1, 2].map((unit) => [`h${unit}`, `max(2.5 * tem, 200 * thickness${unit} / total)`]),
    ),
    y0: 65,
    y1: "y0 + h0",
    y2: "y1 + h1",
    bottom: "y2 + h2",
  },
  [
    ...[0, 1, 2].flatMap((unit) => {
      // These are formulas that name the values y0 to y2 and h0 to h2, not numbers, so the boxes,
      // labels and dashed lines of a unit all follow its thickness. With the default thicknesses
      // the middle of unit 1 is 115 + 50 = 165.
      const [top, height, middle] = [`y${unit}`, `h${unit}`, `y${unit} + h${unit} / 2`];
      // The fill grows by 0.08 per unit, and both columns use this helper, so a unit has the same
      // shade and height in each of them.
      const boxAt = (x: number) =>
        filledStyle(rectangleNode(x, top, 100, height), 0.08 * (unit + 1));
      // The first column spans x = 100 to 200 and also appears in the correlation view; the second
      // spans 400 to 500. The dashed line bridges the space between them at the unit's top edge,
      // and is level because both boxes share that edge. The same label key is used at both
      // columns, so the second one carries an instance number to tell them apart.
      return [
        ...nodesWhen(
          "kind < 2",
          boxAt(100),
          labelNode(`unit${unit}`, [100, middle], [-18, 4], "end"),
        ),
        ...nodesWhen(
          "kind == 1",
          boxAt(400),
          { ...labelNode(`unit${unit}`, [500, middle], [18, 4], "start"), instance: 1 },
          dashedStyle(polylineNode([200, top], [400, top])),
        ),
      ];
    }),
    withCondition("kind < 2", labelNode("legend", ["kind == 0 ? 150 : 300", "bottom"], [0, 45])),
    ...nodesWhen(
      "kind == 2",
      rectangleNode(100, 70, 300, 230),
      polylineNode([100, 115], [400, 115]),
      polylineNode([100, 150], [400, 150]),
      sampleNode("t", 100, 400, ["t", "185 + 4 * sin(t / 12)"]),
      polylineNode([100, 210], [400, 240]),
      polylineNode([100, 250], [400, 280]),
      labelNode("upper", [250, 70], [0, -35]),
      labelNode("lower", [250, 300], [0, 35]),
      labelNode("erosion", [400, 185], [22, 4], "start"),
    ),
  ],
  "geology stratigraphic column correlation unconformity sedimentary layers erosion",
);

/**
 * Importers get the templates through this list alone, since the constants above are not exported.
 */
export const earthSystems: readonly DrawingTemplate[] = [
  radiativeBalance,
  oceanCirculation,
  stratigraphicColumns,
];
