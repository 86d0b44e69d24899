/*
 * Three drawings of flow, sound and surface tension are built here as data: each call takes a
 * canvas size, texts, parameters, labels, named formulas and the nodes to draw. Formulas are
 * strings that refer to parameters and to other formulas by id, so a renamed id has to be changed
 * in each string that uses it. JavaScript fills in constants when the module loads and leaves the
 * rest in the string. The index picked for "kind" ties the lists together: shownFor takes it as a
 * number and nodesWhen tests it in a condition. Vertical positions grow downwards, so heights are
 * subtracted from a baseline.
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
import {
  arcNode,
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import {
  axisArrowNodes,
  calloutNodes,
  dotNode,
  readoutNode,
  tickNode,
} from "../../kit/plotNodes.ts";

/** The speed at a height in the layer, both as parts of their greatest. */
const getLayerSpeed = (height: string) => `(2 * ${height} - 2 * ${height}^3 + ${height}^4)`;

/**
 * The views are numbered by their place in the choice, so reordering them would mismatch the
 * shownFor lists and the conditions. The drawn layer depends on no parameter: its edge rises with
 * the square root of the distance to y = 130 at the plate's end, and the parameters change just
 * the readouts. In the thickness, 5000 is the factor 5 times 1000 mm per metre: Re 10000 and 1 m
 * give 5000 / 100 = 50 mm, and the friction is 1.328 / 100 = 0.01328. The lower limit of 1000
 * keeps the roots away from zero.
 */
const boundaryLayers = defineSizedTemplate(
  620,
  500,
  "boundary-layers",
  "Boundary layers, profiles and separation",
  "Aerodynamics",
  "Flat-plate laminar scaling delta(L)=5 L/sqrt(Re_L) and mean skin-friction coefficient 1.328/sqrt(Re_L), for the displayed Reynolds-number range. The normalized profile is the Pohlhausen approximation 2 eta-2 eta^3+eta^4, not a numerical Blasius solution. Growing-layer height is vertically exaggerated. Separation is a fixed adverse-pressure-gradient/reverse-flow schematic; no CFD or separation-location prediction.",
  [
    choiceParameter("kind", "View", [
      "Growing laminar layer",
      "Normalized velocity profile",
      "Separation schematic",
    ]),
    ...shownFor(
      "kind",
      [0, 1],
      numberParameter("reynolds", "Length Reynolds number Re(L)", 1000, 100000, 10000, 1000),
      numberParameter("length", "Plate length L (m)", 0.1, 2, 1, 0.1),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0, 1],
      labelDefinition("height", "δ(L)", "Boundary-layer thickness"),
      textLabelDefinition("friction", "Mean Cf", "Mean skin friction"),
    ),
    ...shownFor(
      "kind",
      [0, 2],
      textLabelDefinition("stream", "Free stream", "External-flow caption"),
      textLabelDefinition("plate", "Plate", "Wall caption"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("u", "u/U", "Normalized velocity"),
      labelDefinition("eta", "η", "Normalized wall distance"),
    ),
    ...shownFor(
      "kind",
      [2],
      textLabelDefinition("pressure", "Adverse pressure gradient", "Pressure-gradient caption"),
      textLabelDefinition("separation", "Separation", "Separation caption"),
    ),
    ...shownFor(
      "kind",
      [0, 2],
      textLabelDefinition("note", "Vertical scale exaggerated", "Scale note"),
    ),
  ],
  { freeY: "65 - 38 * captionScale / scale" },
  [
    ...nodesWhen(
      "kind == 0",
      filledStyle(sampleNode("s", 0, 1, ["65 + 350 * s", "230 - 100 * sqrt(s)"], 230), 0.06),
      ...[0.2, 0.5, 0.8].map((station, index) => {
        // The index gives each of the three profiles its own sampling variable, and the same name
        // is pasted into the speed formula. The station is a number now, so its position and root
        // are worked out here, while the height stays symbolic. At station 0.5 the profile starts
        // at x = 240 on the plate and ends at x = 275, y = 159.3, which is just on the layer's
        // edge, 100 * sqrt(0.5) above the plate. The speed formula gives 0 at height 0 and 1 at
        // height 1.
        const height = `height${index}`;
        return sampleNode(height, 0, 1, [
          `${65 + 350 * station} + 35 * ${getLayerSpeed(height)}`,
          `230 - ${100 * Math.sqrt(station)} * ${height}`,
        ]);
      }),
      arrowNode([90, 60], [185, 60]),
      labelNode("stream", [200, 60], [12, 4.55], "start", true),
    ),
    ...nodesWhen(
      "kind == 1",
      ...axisArrowNodes([85, 230], 345, 50),
      sampleNode("eta", 0, 1, [`85 + 240 * ${getLayerSpeed("eta")}`, "230 - 165 * eta"]),
      auxiliaryPolylineNode([325, 230], [325, 65]),
      labelNode("u", [210, 230], [0, 42]),
      labelNode("eta", [85, 40], [-12, -3], "end", true),
      ...[0, 1].flatMap((end) => [
        tickNode(end, [85 + 240 * end, 230], [0, 17]),
        tickNode(end, [85, 230 - 165 * end], [-12, 4.55], "end"),
      ]),
    ),
    ...nodesWhen(
      "kind == 2",
      sampleNode("x", 0, 1, ["65 + 350 * x", "230 - 45 * sqrt(x) - 120 * x^2"]),
      arrowNode([80, "freeY"], [170, "freeY"]),
      labelNode("stream", [190, "freeY"], [12, 4.55], "start", true),
      labelNode("pressure", [200, 65], [0, -4]),
      arrowNode([365, 215], [320, 215]),
      arrowNode([365, 140], [415, 140]),
      polylineNode([260, 230], [252, 215], [260, 195], [285, 170]),
      dotNode([260, 230]),
      ...calloutNodes("separation", [260, 230], [425, 285]),
    ),
    ...nodesWhen(
      "kind != 1",
      polylineNode([65, 230], [425, 230]),
      labelNode("plate", [65, 230], [-12, 4.55], "end", true),
      labelNode("note", [245, 300], [0, 28]),
    ),
    ...nodesWhen(
      "kind < 2",
      readoutNode("[height] = {round(5000 * length / sqrt(reynolds), 2)} mm", [245, 230], [0, 89]),
      readoutNode("[friction] = {round(1.328 / sqrt(reynolds), 5)}", [245, 230], [0, 112]),
    ),
  ],
  "fluid mechanics aerodynamics flat plate boundary layer laminar velocity Pohlhausen separation Reynolds skin friction",
);

/**
 * The source now stands at x = 350, and a front of radius 22 * age is centred m radii behind it,
 * where it was sent out. At m = 0.55 the oldest circle has its centre at 301.6 and reaches 389.6,
 * ahead of the source; above 1 the source outruns its fronts. At m = 1.8 the cone touches the
 * oldest circle near x = 240.5, 73.2 above and below the axis. The angle atan2(1, sqrt(m^2 - 1))
 * equals asin(1 / m), here 33.749°. The subsonic limit of 0.85 keeps 1 / (1 - m) finite, at most
 * about 6.667.
 */
const acousticDoppler = defineSizedTemplate(
  500,
  450,
  "acoustic-doppler",
  "Acoustic Doppler and Mach cones",
  "Acoustics",
  "Equal-time spherical wavefront cross-sections for a stationary or uniformly moving point source in a stationary medium. Subsonic on-axis frequency ratios are 1/(1-M) ahead and 1/(1+M) behind. Supersonic mode uses sin(mu)=1/M and tangent cone boundaries. No relativistic Doppler effect, finite-source shock strength or moving-observer calculation.",
  [
    choiceParameter(
      "kind",
      "Construction",
      ["Stationary source", "Subsonic moving source", "Supersonic Mach cone"],
      1,
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("subsonic", "Subsonic Mach number", 0, 0.85, 0.55, 0.05),
    ),
    ...shownFor(
      "kind",
      [2],
      numberParameter("supersonic", "Supersonic Mach number", 1.1, 3, 1.8, 0.1),
    ),
  ],
  [
    textLabelDefinition("source", "Source", "Source caption"),
    labelDefinition("mach", "M", "Mach number"),
    ...shownFor("kind", [2], labelDefinition("angle", "μ", "Mach half-angle")),
    ...shownFor(
      "kind",
      [0, 1],
      textLabelDefinition("ahead", "Ahead", "Approaching frequency ratio"),
      textLabelDefinition("behind", "Behind", "Receding frequency ratio"),
    ),
  ],
  {
    m: "kind == 0 ? 0 : kind == 1 ? subsonic : supersonic",
    // Where the cone touches the outermost front; finite for slow sources, too
    tx: "350 - 88 * (m - 1 / max(1.1, m))",
    ty: "88 * sqrt(1 - 1 / max(1.1, m)^2)",
    rowX: "kind == 2 ? 250 : 350",
  },
  [
    ...[1, 2, 3, 4].map((age) => circleNode([`350 - ${22 * age} * m`, 165], 22 * age)),
    dotNode([350, 165]),
    auxiliaryPolylineNode([350, 165], [350, 65]),
    labelNode("source", [350, 65], [0, -8]),
    withCondition("m > 0", arrowNode([350, 165], [415, 165])),
    readoutNode("[mach] = {round(m, 3)}", ["rowX", 253], [0, 18]),
    ...nodesWhen(
      "kind == 2",
      polylineNode(["tx", "165 - ty"], [350, 165], ["tx", "165 + ty"]),
      readoutNode(
        "[angle] = {round(atan2(1, sqrt(m^2 - 1)) * 180 / π, 3)}°",
        ["rowX", 253],
        [0, 52],
      ),
    ),
    ...nodesWhen(
      "kind < 2",
      readoutNode("[ahead] = {round(1 / (1 - m), 3)} × f(source)", ["rowX", 253], [0, 52]),
      readoutNode("[behind] = {round(1 / (1 + m), 3)} × f(source)", ["rowX", 253], [0, 73]),
    ),
  ],
  "sound waves Doppler sonic boom Mach angle acoustic frequency",
);

/**
 * The drop is a circle of radius 80 whose centre moves so that it meets the surface y = 220 at the
 * chosen angle. At 45° the centre is at y = 276.6 and the left contact at x = 193.4; beyond 90°
 * the cosine turns negative and lifts the centre above the surface. The drawn meniscus follows the
 * angle alone, while the readout uses all four parameters: 72 mN/m, 45°, 1000 kg/m³ and 1 mm give
 * 10.383 mm. The arrow's condition drops it at 90°, where its ends would coincide.
 */
const wettingCapillarity = defineSizedTemplate(
  500,
  420,
  "wetting-capillarity",
  "Contact angles and capillarity",
  "Interfacial physics",
  "A circular-cap drop with its geometric contact angle, signed capillary rise h=2 gamma cos(theta)/(rho g r), or spherical-interface Laplace pressure 2 gamma/r. Gamma is mN/m and radius is mm; density is kg/m^3. The tube meniscus and rise are schematic, while reported values use SI units. A single interface is assumed, not a two-surface soap film. No dynamic wetting or Young-Laplace shape solver.",
  [
    choiceParameter("kind", "Construction", [
      "Sessile drop and contact angle",
      "Capillary rise or depression",
      "Spherical Laplace pressure",
    ]),
    ...shownFor("kind", [0, 1], numberParameter("angle", "Contact angle (degrees)", 0, 160, 45, 5)),
    ...shownFor(
      "kind",
      [1, 2],
      numberParameter("tension", "Surface tension (mN/m)", 10, 100, 72, 1),
      numberParameter("radius", "Tube / sphere radius (mm)", 0.1, 5, 1, 0.1),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("density", "Liquid density (kg/m³)", 500, 14000, 1000, 100),
    ),
  ],
  [
    ...shownFor("kind", [0], labelDefinition("theta", "θ", "Contact angle")),
    ...shownFor("kind", [1], labelDefinition("height", "h", "Signed rise")),
    ...shownFor(
      "kind",
      [2],
      labelDefinition("pressure", "Δp", "Pressure difference"),
      labelDefinition("radiusLabel", "r", "Radius"),
    ),
  ],
  {
    theta: "radians(angle)",
    left: "250 - 80 * sin(theta)",
    cy: "220 + 80 * cos(theta)",
    meniscus: "220 - 65 * cos(theta)",
    // In metres: the thousandths of the tension and of the radius cancel.
    height: "2 * tension * cos(theta) / (density * 9.80665 * radius)",
    pressure: "2 * tension / radius",
  },
  [
    ...nodesWhen(
      "kind == 0",
      polylineNode([80, 220], [420, 220]),
      arcNode([250, "cy"], 80, "-90 - angle", "angle - 90"),
      auxiliaryPolylineNode(["left", 220], ["left + 55 * cos(theta)", "220 - 55 * sin(theta)"]),
      arcNode(["left", 220], 25, "-angle", 0),
      readoutNode("[theta] = {angle}°", [250, 220], [0, 32]),
    ),
    ...nodesWhen(
      "kind == 1",
      polylineNode([70, 160], [70, 360], [430, 360], [430, 160]),
      polylineNode([195, 75], [195, 340]),
      polylineNode([305, 75], [305, 340]),
      polylineNode([70, 220], [195, 220]),
      polylineNode([305, 220], [430, 220]),
      sampleNode("t", -1, 1, ["250 + 55 * t", "meniscus - 15 * cos(theta) * t^2"]),
      withCondition("abs(cos(theta)) > 0.01", arrowNode([365, 220], [365, "meniscus"], true)),
      readoutNode("[height] = {round(1000 * height, 3)} mm", [250, 360], [0, 32]),
    ),
    ...nodesWhen(
      "kind == 2",
      circleNode([250, 175], 75),
      arrowNode([250, 175], [325, 175]),
      labelNode("radiusLabel", ["325 + 1.3 * fontSize / scale", 175], [0, 4.55], "middle", true),
      readoutNode("[pressure] = {round(pressure, 3)} Pa", [250, 310], [0, 12]),
    ),
  ],
  "surface tension wetting meniscus contact angle capillary rise Jurin Laplace pressure",
);

/**
 * The drawings above are private to the module and leave it through this list, so another one has
 * to be added here as well as defined. The readonly type stops importers from changing the array
 * in typed code.
 */
export const fluidsAndSound: readonly DrawingTemplate[] = [
  boundaryLayers,
  acousticDoppler,
  wettingCapillarity,
];
