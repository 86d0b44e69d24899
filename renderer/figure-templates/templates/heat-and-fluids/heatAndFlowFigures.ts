/*
 * Heat conduction through a wall, viscous flow between walls and diffusion are described here as
 * three parameterised drawings. Small helpers run at load time and return nodes or formula
 * strings, which the templates combine with named formulas for unit conversion and scaling. Curves
 * are normalised to a fixed span on the canvas, so their shape can be compared while the readouts
 * and ticks carry the actual values. A choice is used by its index, both in conditions and as a
 * plain true or false, as with "layers", where 0 means two layers and 1 means three.
 */
import type { DrawingTemplate, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  dashedStyle,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { axisArrowNodes, readoutNode, tickLeftNode, tickNode } from "../../kit/plotNodes.ts";

/**
 * Layer n lies between entries n - 1 and n. The outer edges are fixed numbers and the inner ones
 * are names of formulas in the heat template, so this list has meaning only there. The span of 260
 * between 45 and 305 has to match the 260 in widthScale. With thicknesses 0.08, 0.06 and 0.06 m
 * the scale is 1300, which puts x1 at 149 and x2 at 227.
 */
const wallEdges = [45, "x1", "x2", 305];

/** For a layer of the wall; the third can be missing. */
const layerNodes = (
  getNodes: (layer: number, left: Formula, right: Formula) => readonly TemplateNode[],
) =>
  [1, 2, 3].flatMap((layer) => {
    // Layers 1 to 3 read entries 0 to 3, so both lookups find a value and the zeros merely satisfy
    // the type. The callback runs for the third layer too, since the number of layers isn't known
    // when the module loads; its nodes are wrapped in a condition instead. Edges may be numbers or
    // names, so callbacks have to put them into formula strings rather than calculate with them.
    const nodes = getNodes(layer, wallEdges[layer - 1] ?? 0, wallEdges[layer] ?? 0);
    return layer === 3 ? nodesWhen("layers", ...nodes) : nodes;
  });

/**
 * Layer widths share 260 units in proportion to thickness, and temperature falls across 110 units
 * in proportion to resistance. The defaults give resistances 0.04, 0.12 and 0.03, in all 0.19, so
 * the flux is 80 / 0.19 = 421.05 W/m², and the profile passes y = 78.2 at x1 and 147.6 at x2. With
 * two layers x2 becomes 305 and its temperature point falls on the cold end, so the last segment
 * shrinks to nothing and needs no condition. The temperature ranges don't overlap, which keeps the
 * flux positive.
 */
const heatTransfer = defineSizedTemplate(
  350,
  265,
  "heat-transfer",
  "Conduction and thermal resistance",
  "Engineering",
  "Steady one-dimensional conduction through two or three perfect-contact planar layers of unit area. R″ = L/k (m²·K/W); q″ = (Th−Tc)/ΣR″. Profiles use continuous interface temperatures; the network uses area-specific resistances. No convection, contact resistance or internal generation.",
  [
    choiceParameter("kind", "View", [
      "Layered wall",
      "Temperature profile",
      "Thermal-resistance network",
    ]),
    choiceParameter("layers", "Layers", ["Two", "Three"], 1),
    numberParameter("l1", "Layer 1 thickness (m)", 0.02, 0.2, 0.08, 0.01),
    numberParameter("k1", "Layer 1 conductivity (W/m·K)", 0.2, 10, 2, 0.2),
    numberParameter("l2", "Layer 2 thickness (m)", 0.02, 0.2, 0.06, 0.01),
    numberParameter("k2", "Layer 2 conductivity (W/m·K)", 0.2, 10, 0.5, 0.2),
    ...shownFor(
      "layers",
      [1],
      numberParameter("l3", "Layer 3 thickness (m)", 0.02, 0.2, 0.06, 0.01),
      numberParameter("k3", "Layer 3 conductivity (W/m·K)", 0.2, 10, 2, 0.2),
    ),
    numberParameter("hot", "Hot-side temperature (°C)", 60, 160, 100, 5),
    numberParameter("cold", "Cold-side temperature (°C)", 0, 40, 20, 5),
  ],
  [
    labelDefinition("q", "q″", "Heat flux"),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("temperature", "T (°C)", "Temperature axis"),
      labelDefinition("position", "x", "Position axis"),
    ),
    ...shownFor(
      "kind",
      [0, 2],
      labelDefinition("hotLabel", "Tₕ", "Hot side"),
      labelDefinition("coldLabel", "Tₗ", "Cold side"),
    ),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("r1", "R₁″", "Layer 1 resistance"),
      labelDefinition("r2", "R₂″", "Layer 2 resistance"),
      labelDefinition("r3", "R₃″", "Layer 3 resistance"),
    ),
  ],
  {
    widthScale: "260 / (l1 + l2 + (layers ? l3 : 0))",
    x1: "45 + l1 * widthScale",
    x2: "45 + (l1 + l2) * widthScale",
    // Of one square metre
    resistance1: "l1 / k1",
    resistance2: "l2 / k2",
    resistance: "resistance1 + resistance2 + (layers ? l3 / k3 : 0)",
    heatFlux: "(hot - cold) / resistance",
  },
  [
    ...nodesWhen(
      "kind == 0",
      ...layerNodes((layer, left, right) => [
        filledStyle(rectangleNode(left, 55, `${right} - ${left}`, 110), 0.01 + 0.07 * layer),
        textNode(layer, [`(${left} + ${right}) / 2`, 110], "", [0, 4.55]),
      ]),
      arrowNode([125, 30], [225, 30]),
      labelNode("q", [175, 30], [0, -12]),
      labelNode("hotLabel", [45, 110], [-15, 4.55], "end", true),
      labelNode("coldLabel", [305, 110], [15, 4.55], "start", true),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisArrowNodes([35, 185], 330, 25),
      labelNode("temperature", [35, 15]),
      labelNode("position", [330, 185], [0, 20]),
      polylineNode(
        [45, 55],
        ["x1", "55 + 110 * resistance1 / resistance"],
        ["x2", "55 + 110 * (resistance1 + resistance2) / resistance"],
        [305, 165],
      ),
      auxiliaryPolylineNode(["x1", 35], ["x1", 185]),
      withCondition("layers", auxiliaryPolylineNode(["x2", 35], ["x2", 185])),
      tickNode("hot", [35, 55], [-9, 4.55], "end"),
      tickNode("cold", [35, 165], [-9, 4.55], "end"),
    ),
    ...nodesWhen(
      "kind == 2",
      ...layerNodes((layer) => {
        // The pieces start at 45, 135 and 225. Each is 90 wide, a lead of 15, a box of 55 and a
        // lead of 20, so it ends where the next begins and the chain has no gaps. The chain ends
        // at 225 with two layers and at 315 with three, which are the positions used for the cold
        // label below.
        const x = 90 * layer - 45;
        return [
          polylineNode([x, 110], [x + 15, 110]),
          rectangleNode(x + 15, 96, 55, 28),
          polylineNode([x + 70, 110], [x + 90, 110]),
          labelNode(`r${layer}`, [x + 42.5, 70]),
        ];
      }),
      labelNode("hotLabel", [45, 145]),
      labelNode("coldLabel", ["layers ? 315 : 225", 145]),
    ),
    readoutNode("[q] = {round(heatFlux, 2)} W/m²", [175, 230]),
  ],
  "heat transfer thermal conduction multilayer wall Fourier heat flux thermal resistance temperature profile",
);

/** The speed at a part of the way down the gap, as a part of the greatest. */
const flowSpeed = (depth: string) => `(kind == 0 ? 1 - ${depth} : 4 * ${depth} * (1 - ${depth}))`;

/**
 * The profile is drawn as a part of the greatest speed, 100 units long at most, so the parameters
 * alter the readouts and not the curve. Arrow rows are 20 apart in a gap of 120, hence row / 6: at
 * row 3 the tip is at x = 170 for Couette flow and 220 for the others. For a 1 mm gap, 1 mPa·s and
 * 200 Pa/m, plane Poiseuille flow gives 0.025 m/s and 0.1 Pa. flowSpeed pastes its argument in as
 * text, so a sum passed to it needs its own parentheses.
 */
const viscousFlow = defineSizedTemplate(
  365,
  335,
  "viscous-flow-profiles",
  "Couette and Poiseuille flow",
  "Fluid mechanics",
  "Ideal steady, fully developed laminar Newtonian flow: plane Couette, plane Poiseuille and a pipe diametral section. Arrow lengths show u/umax. Plane gap is H; pipe diameter is 2R. Pressure drive G=−dp/dx>0. Calculated umax and wall-shear magnitude use μ in mPa·s and lengths in mm; density is not required. No turbulence, entrance effects or CFD.",
  [
    choiceParameter("kind", "Flow", ["Plane Couette", "Plane Poiseuille", "Pipe Poiseuille"]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("speed", "Moving-wall speed U (m/s)", 0.05, 0.3, 0.2, 0.05),
    ),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("height", "Full channel gap H (mm)", 0.5, 2, 1, 0.1),
    ),
    ...shownFor("kind", [2], numberParameter("radius", "Pipe radius R (mm)", 0.5, 1.5, 1, 0.1)),
    numberParameter("viscosity", "Dynamic viscosity μ (mPa·s)", 1, 5, 1, 0.5),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("gradient", "Pressure gradient G (Pa/m)", 50, 500, 200, 50),
    ),
  ],
  [
    ...shownFor("kind", [0], textLabelDefinition("moving", "Moving wall")),
    textLabelDefinition("fixed", "Stationary wall(s)"),
    labelDefinition("u", "uₘₐₓ", "Maximum velocity"),
    labelDefinition("tau", "τ", "Wall-shear magnitude"),
    ...shownFor("kind", [0, 1], labelDefinition("gap", "H", "Full gap")),
    ...shownFor("kind", [2], labelDefinition("diameter", "2R", "Pipe diameter")),
    ...shownFor("kind", [1, 2], labelDefinition("drive", "G", "Pressure drive")),
    ...shownFor("kind", [0], labelDefinition("wallSpeed", "U", "Wall velocity")),
  ],
  {
    // In metres and pascal seconds
    h: "height / 1000",
    r: "radius / 1000",
    mu: "viscosity / 1000",
    maximum: `kind == 0 ? speed
    : kind == 1 ? gradient * h^2 / (8 * mu) : gradient * r^2 / (4 * mu)`,
    shear: "kind == 0 ? mu * speed / h : gradient * (kind == 1 ? h : r) / 2",
    // Below the name of the wall, whose letters don't shrink with the figure
    resultY: "225 + max(50, 2.4 * fontSize / scale)",
  },
  [
    filledStyle(rectangleNode(70, 64, 240, 6), 0.3),
    filledStyle(rectangleNode(70, 190, 240, 6), 0.3),
    auxiliaryPolylineNode([120, 70], [120, 190]),
    sampleNode("z", 0, 1, [`120 + 100 * ${flowSpeed("z")}`, "70 + 120 * z"]),
    ...[1, 2, 3, 4, 5].map((row) =>
      arrowNode([120, 70 + 20 * row], [`120 + 100 * ${flowSpeed(`(${row} / 6)`)}`, 70 + 20 * row]),
    ),
    arrowNode([45, 70], [45, 190], true),
    withCondition("kind < 2", labelNode("gap", [45, 130], [-12, 0], "end", true)),
    withCondition("kind == 2", labelNode("diameter", [45, 130], [-12, 0], "end", true)),
    ...nodesWhen(
      "kind == 0",
      labelNode("moving", [150, 35]),
      arrowNode([250, 45], [310, 45]),
      labelNode("wallSpeed", [280, 45], [0, -15]),
    ),
    ...nodesWhen(
      "kind > 0",
      arrowNode([250, 35], [310, 35]),
      labelNode("drive", [220, 35], [-10, 0], "end", true),
    ),
    labelNode("fixed", [180, 225]),
    readoutNode("[u] = {round(maximum, 4)} m/s", [185, "resultY"]),
    readoutNode("[tau] = {round(shear, 4)} Pa", [185, "resultY"], [0, 25]),
  ],
  "fluid mechanics viscous laminar Couette plane pipe Poiseuille no slip velocity profile pressure gradient wall shear viscosity",
);

/** The concentration at x, after a multiple of the first time; all of it began at x = 0. */
const sheetConcentration = (times: number, x: Formula) =>
  `exp(-(${x})^2 / (${4 * times} * diffusivity * time))
    / sqrt(${4 * times} * π * diffusivity * time)`;

/**
 * Concentration 0 lies at y = 205 and the first profile's maximum at 55. Dividing all the profiles
 * by that one peak is what keeps them comparable: at the centre the profile for 2 is at about 98.9
 * and the one for 4 at 130, half as high as the first. The string refers to a formula called
 * "peak", so a template that uses this helper has to define it.
 */
const sheetY = (times: number, x: Formula) => `205 - 150 * ${sheetConcentration(times, x)} / peak`;

/**
 * The sheet's axis runs over three final widths to each side, mapped to x = 60 to 320; with 0.2
 * mm²/s and 1 s the width is 1.265 mm and the extent 3.795 mm. The label of the second profile
 * stands at 157.5, left of the centre, yet takes its height from +0.25 of the extent, which works
 * because the profile is symmetric. In the steady view the left range starts above the end of the
 * right one, so the maximum is the left value, and its fixed tick at y = 55 meets the line.
 */
const diffusion = defineSizedTemplate(
  400,
  355,
  "diffusion-mass-transport",
  "Diffusion and concentration profiles",
  "Mass transport",
  "Steady one-dimensional diffusion through a layer, or transient spreading from an instantaneous planar sheet in an infinite medium. The sheet has amount per area Q=1 and c(x,t)=Q exp(−x²/4Dt)/√(4πDt), preserving total amount on the infinite line. Displayed profiles are at t, 2t and 4t with one common concentration scale. D is mm²/s, x is mm; plotted tails extend to ±3√(8Dt). No finite-boundary, reaction or convection solver.",
  [
    choiceParameter("kind", "Transport", ["Steady layer", "Spreading sheet"]),
    numberParameter("diffusivity", "Diffusivity D (mm²/s)", 0.05, 0.5, 0.2, 0.05),
    ...shownFor(
      "kind",
      [0],
      numberParameter("thickness", "Layer thickness L (mm)", 0.5, 3, 1, 0.1),
      numberParameter("left", "Left concentration", 0.5, 2, 1, 0.1),
      numberParameter("right", "Right concentration", 0, 0.4, 0.1, 0.05),
    ),
    ...shownFor("kind", [1], numberParameter("time", "First profile time t (s)", 0.5, 5, 1, 0.5)),
  ],
  [
    labelDefinition("concentration", "c", "Concentration axis"),
    labelDefinition("position", "x (mm)", "Position axis"),
    ...shownFor("kind", [0], labelDefinition("flux", "J", "Steady flux")),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("first", "t", "First profile"),
      labelDefinition("second", "2t", "Second profile"),
      labelDefinition("third", "4t", "Third profile"),
      labelDefinition("spread", "σ(4t)", "Final profile width"),
    ),
  ],
  {
    extent: "3 * sqrt(8 * diffusivity * time)",
    peak: sheetConcentration(1, 0),
    maximum: "max(left, right)",
  },
  [
    ...axisArrowNodes([55, 205], 335, 30),
    labelNode("concentration", [55, 15]),
    labelNode("position", [185, 205], [0, 43]),
    ...nodesWhen(
      "kind == 0",
      polylineNode([55, "205 - 150 * left / maximum"], [325, "205 - 150 * right / maximum"]),
      tickLeftNode("left", [55, 55]),
      tickNode("right", [325, "205 - 150 * right / maximum"], [12, 0], "start"),
      tickNode(0, [55, 205]),
      tickNode("thickness", [325, 205]),
      arrowNode([140, 30], [230, 30]),
      readoutNode(
        "[flux] = {round(diffusivity * (left - right) / thickness, 4)}",
        [185, 205],
        [0, 69],
      ),
    ),
    ...nodesWhen(
      "kind == 1",
      sampleNode("x", "-extent", "extent", ["190 + 130 * x / extent", sheetY(1, "x")]),
      dashedStyle(sampleNode("x", "-extent", "extent", ["190 + 130 * x / extent", sheetY(2, "x")])),
      sampleNode("x", "-extent", "extent", ["190 + 130 * x / extent", sheetY(4, "x")]),
      labelNode("first", [190, 55], [0, -15]),
      labelNode("second", [157.5, sheetY(2, "0.25 * extent")], [-12, -15], "end"),
      labelNode("third", [255, sheetY(4, "0.5 * extent")], [12, -15], "start"),
      tickNode(0, [190, 205]),
      tickNode("round(-extent, 2)", [60, 205]),
      tickNode("round(extent, 2)", [320, 205]),
      tickLeftNode("round(peak, 3)", [55, 55]),
      readoutNode(
        "[spread] = {round(sqrt(8 * diffusivity * time), 3)} mm; [first] = {time} s",
        [185, 205],
        [0, 69],
      ),
    ),
  ],
  "Fick diffusion mass transport concentration gradient flux spreading Gaussian sheet time",
);

/**
 * Importers get the three templates through this list alone, as the constants themselves aren't
 * exported. A template left out of it would be built at load time but couldn't be reached from
 * outside.
 */
export const heatAndFlowFigures: readonly DrawingTemplate[] = [
  heatTransfer,
  viscousFlow,
  diffusion,
];
