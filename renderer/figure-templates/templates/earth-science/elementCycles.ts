/*
 * Draws the carbon and nitrogen cycles as circles joined by arrows, each with three views selected
 * by `kind`. That number gates the label definitions through `shownFor` and the nodes through
 * `nodesWhen`, so a label must be enabled for every kind that draws it. Coordinates are formula
 * strings based on `col`, `row` and `radius`, which grow with the text so that larger labels still
 * fit. In the carbon figure a tuple's position is its `kind`: the first two names fill the
 * right-hand circles and the rest become captions 30 units apart. Only kind 1 gets double-headed
 * arrows, and it drops the diagonal return.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import { choiceParameter, shownFor, textLabelDefinition } from "../../kit/defineTemplate.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  circleNode,
  insideLabelNode,
  labelNode,
  nodesWhen,
  polylineNode,
} from "../../kit/nodes.ts";
import {
  columnArrowNode,
  columnX,
  defineWideTemplate,
  namedCircleNodes,
  textLabelValues,
} from "../../kit/wideTemplateKit.ts";

// Where carbon and nitrogen go.

const carbonCycle = defineWideTemplate(
  "carbon-cycle",
  "Carbon reservoirs and transfer pathways",
  "Biogeochemical cycles",
  "Qualitative selected carbon pathways: atmosphere-plants-soil biological loop, atmosphere/surface/deep-ocean exchanges, or photosynthesis-burial-combustion through fossil storage. Intermediate reservoirs/processes are omitted. Bidirectional ocean links indicate exchange, not equal measured fluxes. No quantitative global budget, residence times, climate feedback or future emissions scenario.",
  [
    choiceParameter("kind", "Construction", [
      "Fast biological cycle",
      "Ocean reservoir exchange",
      "Fossil storage and release",
    ]),
  ],
  [
    textLabelDefinition("air", "Air"),
    ...shownFor("kind", [0, 2], textLabelDefinition("plants", "Plants")),
    ...shownFor("kind", [0], textLabelDefinition("soil", "Soil")),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("surface", "Surface"),
      textLabelDefinition("deep", "Deep sea"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("fossil", "Fossil C")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("bio1", "1. Photosynthesis"),
      textLabelDefinition("bio2", "2. Litter / decomposition"),
      textLabelDefinition("bio3", "3. Soil respiration"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("ocean1", "1. Air–sea exchange"),
      textLabelDefinition("ocean2", "2. Ocean mixing"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("fossil1", "1. Photosynthesis"),
      textLabelDefinition("fossil2", "2. Burial and storage"),
      textLabelDefinition("fossil3", "3. Combustion"),
    ),
  ],
  {
    ...textLabelValues,
    col: "max(230, 12 * textFontSize / scale)",
    row: "max(160, 7 * textFontSize / scale)",
    radius: "max(32, 2.5 * tem)",
    right: "100 + col",
    bottom: "90 + row",
  },
  [
    ...namedCircleNodes("air", [100, 90]),
    circleNode(["right", 90], "radius"),
    circleNode(["right", "bottom"], "radius"),
    ...(
      [
        ["plants", "soil", "bio1", "bio2", "bio3"],
        ["surface", "deep", "ocean1", "ocean2"],
        ["plants", "fossil", "fossil1", "fossil2", "fossil3"],
      ] as const
    ).flatMap(([upper, lower, ...steps], kind) =>
      nodesWhen(
        `kind == ${kind}`,
        insideLabelNode(upper, ["right", 90]),
        insideLabelNode(lower, ["right", "bottom"]),
        ...steps.map((step, index) =>
          labelNode(step, [100, "bottom + radius"], [0, 45 + 30 * index], "start"),
        ),
        // The ocean gives back what it takes.
        arrowNode(["105 + radius", 90], ["right - radius - 5", 90], kind === 1),
        arrowNode(["right", "95 + radius"], ["right", "bottom - radius - 5"], kind === 1),
      ),
    ),
    textNode(1, [columnX(0.5), 90], "", [0, -20]),
    textNode(2, ["right", "90 + row / 2"], "", [20, 4]),
    ...nodesWhen(
      "kind != 1",
      arrowNode(["right - radius", "bottom"], [100, "95 + radius"]),
      textNode(3, [columnX(0.5), "90 + row / 2"], "", [10, 5]),
    ),
  ],
  "carbon cycle reservoir photosynthesis respiration ocean fossil burial combustion",
);

/**
 * Kind 0 puts organic nitrogen under the middle of three circles; kinds 1 and 2 use one row at y
 * 150 and share its two arrows. `detour` runs at least 60 above the circle tops: -90 until
 * `radius` passes 120, then `30 - radius`. `diagonalX` and `diagonalY` split a length of `radius +
 * 5` along the slanted line, so that arrow stops 5 short of both circles. With col 230, row 200
 * and radius 35 they are about 30.2 and 26.2, giving an arrow from (529.8, 116.2) to (360.2,
 * 263.8). Bent paths end in a separate arrow starting at the polyline's last corner.
 */
const nitrogenCycle = defineWideTemplate(
  "nitrogen-cycle",
  "Nitrogen transformations and cycling",
  "Biogeochemistry",
  "Selected microbial/plant nitrogen pathways: N2 fixation to ammonium, nitrification to nitrate, assimilation into organic nitrogen, ammonification and denitrification back to N2. Separate views isolate two-step aerobic nitrification and plant recycling. Arrows show transformations, not measured fluxes. Intermediate organisms and other pathways such as anammox are omitted.",
  [
    choiceParameter("kind", "Construction", [
      "Selected nitrogen cycle",
      "Two-step nitrification",
      "Plant nitrogen recycling",
    ]),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("n2", "N₂", "Dinitrogen")),
    textLabelDefinition("ammonium", "NH₄⁺", "Ammonium"),
    ...shownFor("kind", [1], textLabelDefinition("nitrite", "NO₂⁻", "Nitrite")),
    ...shownFor("kind", [0, 1], textLabelDefinition("nitrate", "NO₃⁻", "Nitrate")),
    ...shownFor("kind", [0, 2], textLabelDefinition("organic", "Organic N", "Organic nitrogen")),
    ...shownFor("kind", [2], textLabelDefinition("plant", "Plants")),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("fixation", "Fixation"),
      textLabelDefinition("nitrification", "Nitrification"),
      textLabelDefinition("denitrification", "Denitrification"),
    ),
    ...shownFor(
      "kind",
      [0, 2],
      textLabelDefinition("assimilation", "Assimilation"),
      textLabelDefinition("ammonification", "Ammonification"),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("oxidation", "Aerobic oxidation in two steps", "Oxidation chain"),
    ),
    ...shownFor("kind", [2], textLabelDefinition("return", "Litter and decay", "Return path")),
  ],
  {
    ...textLabelValues,
    col: "max(230, 12 * textFontSize / scale)",
    row: "max(200, 10 * textFontSize / scale)",
    radius: "max(35, 3 * tem)",
    // The way back from nitrate leads over all circles.
    detour: "min(-90, 30 - radius)",
    diagonal: "sqrt(col^2 + row^2)",
    diagonalX: "col / diagonal * (radius + 5)",
    diagonalY: "row / diagonal * (radius + 5)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...namedCircleNodes("n2", [100, 90]),
      ...namedCircleNodes("ammonium", [columnX(1), 90]),
      ...namedCircleNodes("nitrate", [columnX(2), 90]),
      ...namedCircleNodes("organic", [columnX(1), "90 + row"]),
      columnArrowNode(0, 90, "radius"),
      labelNode("fixation", [columnX(0.5), 90], [0, -22]),
      columnArrowNode(1, 90, "radius"),
      labelNode("nitrification", [columnX(1.5), 90], [0, -22]),
      polylineNode([columnX(2), "85 - radius"], [columnX(2), "detour"], [100, "detour"]),
      arrowNode([100, "detour"], [100, "85 - radius"]),
      labelNode("denitrification", [columnX(1), "detour"], [0, -10]),
      arrowNode(
        ["100 + 2 * col - diagonalX", "90 + diagonalY"],
        ["100 + col + diagonalX", "90 + row - diagonalY"],
      ),
      labelNode("assimilation", [columnX(1.5), "90 + row / 2"], [35, 25]),
      arrowNode([columnX(1), "85 + row - radius"], [columnX(1), "95 + radius"]),
      labelNode("ammonification", [columnX(1), "90 + row / 2"], [-25, 4], "end"),
    ),
    ...nodesWhen("kind > 0", columnArrowNode(0, 150, "radius"), columnArrowNode(1, 150, "radius")),
    ...nodesWhen(
      "kind == 1",
      ...namedCircleNodes("ammonium", [100, 150]),
      ...namedCircleNodes("nitrite", [columnX(1), 150]),
      ...namedCircleNodes("nitrate", [columnX(2), 150]),
      labelNode("oxidation", [columnX(1), 150], [0, 82]),
    ),
    ...nodesWhen(
      "kind == 2",
      ...namedCircleNodes("organic", [100, 150]),
      ...namedCircleNodes("ammonium", [columnX(1), 150]),
      ...namedCircleNodes("plant", [columnX(2), 150]),
      labelNode("ammonification", [columnX(0.5), 150], [0, -34]),
      labelNode("assimilation", [columnX(1.5), 150], [0, -34]),
      polylineNode(
        [columnX(2), "155 + radius"],
        [columnX(2), "210 + radius"],
        [100, "210 + radius"],
      ),
      arrowNode([100, "210 + radius"], [100, "155 + radius"]),
      labelNode("return", [columnX(1), "210 + radius"], [0, 28]),
    ),
  ],
  "nitrogen fixation nitrification denitrification ammonification assimilation ecology plant microbial cycle",
);

/**
 * Both templates are built once, when the module loads, and this array holds them with carbon
 * first. `readonly` keeps importing code from adding or reordering entries at compile time only;
 * at run time it is an ordinary array.
 */
export const elementCycles: readonly DrawingTemplate[] = [carbonCycle, nitrogenCycle];
