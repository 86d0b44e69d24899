/*
 * Builds three astronomy figures as data: a temperature–luminosity diagram, blackbody spectra, and
 * a view that switches between a transit and a stellar wobble. Nothing is computed here. The
 * helpers return formula text in the names of parameters and derived values, so a slider moves a
 * drawing through the names its formulas mention. Each template gives its size and texts, then
 * parameters, labels, derived values and nodes, and ends with a line of search words. Where a
 * figure has a `kind`, the same choice has to pick its parameters, its labels and its nodes, or a
 * node could name something that is not on offer.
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
import type { Formula } from "../../kit/formulas.ts";
import { textNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  circleNode,
  dashedStyle,
  ellipseCubicNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  sampleNode,
} from "../../kit/nodes.ts";
import { axisArrowNodes, dotNode, readoutNode, tickNode } from "../../kit/plotNodes.ts";

/** Every halving of the temperature takes the same way to the right. */
const temperatureX = (temperature: Formula) => `55 + 70 * log(40000 / ${temperature}) / log(2)`;

/**
 * One power of ten is 20 units high: 10⁴ lies at 45, 1 at 125, and 10⁻⁴ at 205, which is the
 * height of the horizontal axis. The brackets keep a negative or compound logarithm whole behind
 * the factor.
 */
const luminosityY = (logLuminosity: Formula) => `125 - 20 * (${logLuminosity})`;

/** Temperatures and logarithms of luminosities along the main sequence. */
const mainSequence = [
  [30000, 4],
  [15000, 2.7],
  [10000, 1.6],
  [7500, 0.6],
  [5800, 0],
  [4000, -1.2],
  [3000, -3.1],
] as const;

/**
 * The distance is added to y, which grows downwards, so -8 is the upper edge and 8 the lower one.
 * At 5800 K they pass through 117 and 133. Each call makes a new array, which the caller may
 * reverse in place.
 */
const mainSequenceEdge = (distance: number) =>
  mainSequence.map(
    ([temperature, luminosity]): TemplatePoint => [
      temperatureX(temperature),
      `${luminosityY(luminosity)} + ${distance}`,
    ],
  );

/**
 * The band is one outline: along the upper edge, then back along the lower one in reverse; without
 * the reversal the outline would cross itself. The star uses the same two scales as the band and
 * the ticks, so 5800 K at logarithm 0 lies at about (250, 125), in the middle of the band. The
 * ellipses and leaders have fixed coordinates and must be moved by hand if a scale changes.
 */
const hertzsprungRussell = defineSizedTemplate(
  530,
  410,
  "stellar-hr-diagram",
  "Stellar H–R diagram",
  "Stellar astronomy",
  "Schematic Hertzsprung–Russell diagram: temperature decreases to the right on a logarithmic axis; luminosity is logarithmic from 10⁻⁴ to 10⁴ solar units. Main-sequence, giant and white-dwarf regions are illustrative, not fitted evolutionary tracks or classification boundaries. An independently editable star marker uses its actual temperature and luminosity coordinates. No stellar simulation, catalogue lookup or inferred age/mass.",
  [
    numberParameter("temperature", "Star effective temperature (K)", 3000, 30000, 5800, 500),
    numberParameter("logLuminosity", "Star log₁₀(L / L☉)", -3, 3, 0, 0.25),
  ],
  [
    labelDefinition("luminosity", "L / L☉", "Luminosity axis"),
    textLabelDefinition("temperatureAxis", "Temperature (K)"),
    textLabelDefinition("main", "Main sequence"),
    textLabelDefinition("giants", "Giants"),
    textLabelDefinition("dwarfs", "White dwarfs"),
    textLabelDefinition("star", "Star"),
    labelDefinition("temperatureLabel", "T", "Star temperature"),
    labelDefinition("luminosityLabel", "L / L☉", "Star luminosity"),
  ],
  {
    starX: temperatureX("temperature"),
    starY: luminosityY("logLuminosity"),
  },
  [
    ...axisArrowNodes([55, 205], 340, 25),
    labelNode("luminosity", [55, 10]),
    filledStyle(
      polylineNode(...mainSequenceEdge(-8), ...mainSequenceEdge(8).reverse()),
      0.12,
      false,
    ),
    filledStyle(ellipseCubicNode(270, 75, 45, 18), 0.08),
    filledStyle(ellipseCubicNode(145, 180, 45, 17), 0.08),
    ...[-4, -2, 0, 2, 4].map((power) =>
      textNode(10 ** power, [55, luminosityY(power)], "", [-12, 4.55], 0.65, "end"),
    ),
    ...[30000, 10000, 3000].map((temperature) =>
      textNode(temperature, [temperatureX(temperature), 205], "", [0, 18], 0.7),
    ),
    labelNode("temperatureAxis", [265, 205], [0, 43], "start"),
    labelNode("giants", [285, 30]),
    auxiliaryPolylineNode([270, 75], [285, 45]),
    auxiliaryPolylineNode([265, 140], [350, 140]),
    labelNode("main", [350, 140], [12, 0], "start", true),
    auxiliaryPolylineNode([145, 180], [135, 250]),
    labelNode("dwarfs", [135, 250], [0, 20]),
    dotNode(["starX", "starY"], 4),
    readoutNode(
      "[star]: [temperatureLabel] = {temperature} K; [luminosityLabel] = {round(pow(10, logLuminosity), 3)}",
      [195, 205],
      [0, 110],
    ),
  ],
  "astronomy Hertzsprung Russell HR luminosity temperature star main sequence giants white dwarfs",
);

/** Planck's law without its constant factor; wavelengths are in µm. */
const radiance = (wave: string, temperature: string) =>
  `(1 / (pow(${wave}, 5) * (exp(14387.76877 / (${wave} * ${temperature})) - 1)))`;

const spectrumNodes = (index: number, temperature: string, legendRow: Formula) => {
  // The legend climbs from 55 by a number of text sizes, so its rows stay apart when the text
  // grows. The row is pasted behind a minus, which is why a conditional row has to bring its own
  // brackets.
  const y = `55 - ${legendRow} * textScale / scale`;
  // The curve and its legend sample are kept together so that both get the same style. Dividing by
  // the shared maximum puts the hottest peak at 230 - 155 = 75. A cooler peak shrinks with the
  // fifth power of temperature: 3500 K beside 5500 K reaches about 0.104 of the height, at y ≈
  // 213.8.
  const lines = [
    sampleNode("wave", 0.3, 4, [
      "65 + 85 * wave",
      `230 - 155 * ${radiance("wave", temperature)} / maximumRadiance`,
    ]),
    polylineNode([65, y], [90, y]),
  ];
  // Index 0 is falsy and stays solid, while index 1 is dashed. The index also completes the label
  // key, so `temp0` and `temp1` must exist among the labels.
  return [
    ...(index ? lines.map(dashedStyle) : lines),
    readoutNode(
      `[temp${index}] = {${temperature}} K`,
      ["100 + 3 * fontSize / scale", y],
      [0, 4.55],
    ),
  ];
};

/**
 * `hottest` looks at the second temperature only when comparing, so a hidden slider cannot rescale
 * the single curve. At 5500 K the peak is near 0.527 µm, and the radiance there becomes the common
 * divisor. The hottest setting, 9000 K, peaks near 0.322 µm, just inside the sampled range from
 * 0.3; a higher limit could push the peak out of the drawing. In comparison the first legend row
 * moves up to 50, leaving 24 to the second.
 */
const blackbodyRadiation = defineSizedTemplate(
  490,
  465,
  "blackbody-radiation",
  "Blackbody spectra and Wien peaks",
  "Thermal radiation",
  "Planck spectral radiance per wavelength from 0.3 to 4 µm at 2500–9000 K. Radiance is normalized to the hottest displayed curve's peak, with one shared vertical scale. Dashed/solid curves compare temperatures. Wien peaks use λmax T=2897.771955 µm K; total emitted-power ratio is (T₁/T₂)⁴. Ideal blackbody only; no emissivity fit, frequency-axis conversion or material spectrum.",
  [
    choiceParameter("kind", "View", ["Single temperature", "Compare temperatures"]),
    numberParameter("temperature", "Temperature T₁ (K)", 2500, 9000, 5500, 100),
    ...shownFor(
      "kind",
      [1],
      numberParameter("secondTemperature", "Temperature T₂ (K)", 2500, 9000, 3500, 100),
    ),
  ],
  [
    labelDefinition("wave", "λ (µm)", "Wavelength axis"),
    textLabelDefinition("radiance", "Relative radiance", "Radiance axis"),
    labelDefinition("temp0", "T₁", "First temperature"),
    ...shownFor("kind", [1], labelDefinition("temp1", "T₂", "Second temperature")),
    labelDefinition("peak0", "λ₁(max)", "First peak"),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("peak1", "λ₂(max)", "Second peak"),
      labelDefinition("power", "P₁/P₂", "Total-power ratio"),
    ),
  ],
  {
    hottest: "kind ? max(temperature, secondTemperature) : temperature",
    peak: "2897.771955 / hottest",
    maximumRadiance: radiance("peak", "hottest"),
  },
  [
    ...spectrumNodes(0, "temperature", "(kind ? 50 : 24)"),
    ...nodesWhen("kind", ...spectrumNodes(1, "secondTemperature", 24)),
    ...axisArrowNodes([65, 230], 420, 55),
    labelNode("radiance", [65, 55], [12, 4.55], "start", true),
    ...[1, 2, 3, 4].map((wave) => tickNode(wave, [65 + 85 * wave, 230])),
    labelNode("wave", [240, 230], [0, 43]),
    readoutNode("[peak0] = {round(2897.771955 / temperature, 3)} µm", [240, 230], [0, 66]),
    ...nodesWhen(
      "kind",
      readoutNode("[peak1] = {round(2897.771955 / secondTemperature, 3)} µm", [240, 230], [0, 88]),
      readoutNode(
        "[power] = {round((temperature / secondTemperature)^4, 3)}",
        [240, 230],
        [0, 110],
      ),
    ),
  ],
  "blackbody Planck Wien Stefan Boltzmann thermal radiation temperature spectrum",
);

/**
 * The arc cosine as an angle from 0 to π; atan2 keeps the obtuse half, so -1 gives π. The inner
 * maximum stops a rounding error from putting a negative number under the root.
 */
const acos = (x: string) => `atan2(sqrt(max(0, 1 - (${x})^2)), ${x})`;

/** What a planet covers of a star of radius 1, with their centres at a distance. */
function coveredArea(distance: string): string {
  // Keeps the divisors above zero when the centres coincide. That distance itself is answered by
  // the whole-disk case below, since `ratio` is at most 0.3.
  const d = `max(${distance}, 0.000001)`;
  // Where the circles just touch, the cosines are exactly 1 or -1, and rounding may carry them
  // slightly past.
  const clamp = (x: string) => `max(-1, min(1, ${x}))`;
  // No overlap, the whole planet, or a lens: two circular sectors less the kite between the
  // centres and the crossing points. With ratio 0.15 the cases change at 0.85 and 1.15, and the
  // lens formula meets its neighbours there, at π * ratio^2 and 0. The distance is pasted
  // unbracketed into comparisons, so pass a plain name. The outer brackets let callers multiply
  // and divide the result.
  return `(${distance} >= 1 + ratio ? 0
    : ${distance} < 1 - ratio ? π * ratio^2
    : ratio^2 * ${acos(clamp(`((${distance})^2 + ratio^2 - 1) / (2 * ratio * ${d})`))}
      + ${acos(clamp(`((${distance})^2 + 1 - ratio^2) / (2 * ${d})`))}
      - 0.5 * sqrt(max(0, (ratio - ${distance} + 1) * (${distance} + ratio - 1)
        * (${distance} - ratio + 1) * (${distance} + ratio + 1))))`;
}

/** Both go about the same centre, on opposite sides. */
const orbitPoint = (radius: number): TemplatePoint => [
  `110 + ${radius} * cos(2 * π * phase)`,
  `135 - ${radius} * sin(2 * π * phase)`,
];

/**
 * Dividing by the planet's own area draws a full transit from 90 down to 205 whatever its size;
 * only the lower tick tells the depth, 0.9775 for ratio 0.15. The depth readout takes the closest
 * approach, `impact`, so `track` moves the planet without changing it. In the other view one sine
 * drives the dot, the readout and the sides of the names: phase 0.15 gives 0.809, hence 32.36 m/s
 * at amplitude 40. The star gets a negative radius, which puts it opposite the planet.
 */
const exoplanetDetection = defineSizedTemplate(
  620,
  420,
  "exoplanet-detection",
  "Exoplanet transits and stellar wobble",
  "Observational astronomy",
  "Uniform-brightness stellar disk and exact circle-overlap transit flux, paired with a zoomed light curve along a straight projected track. Radius ratio and impact parameter determine depth, grazing and no-transit cases. Wobble mode pairs schematic circular barycentric orbits with v=K sin(2πphase), positive receding. Orbital drawing sizes are illustrative; no limb darkening, eccentric fitting, transit-duration/orbit inference or planet-mass estimation.",
  [
    choiceParameter("kind", "Detection method", ["Transit", "Radial velocity"]),
    ...shownFor(
      "kind",
      [0],
      numberParameter("ratio", "Planet / star radius", 0.05, 0.3, 0.15, 0.01),
      numberParameter("impact", "Impact parameter b", 0, 1.5, 0.3, 0.05),
      numberParameter("track", "Planet position / star radius", -1.5, 1.5, 0, 0.1),
    ),
    ...shownFor(
      "kind",
      [1],
      numberParameter("amplitude", "Radial-velocity amplitude (m/s)", 10, 100, 40, 1),
      numberParameter("phase", "Orbital phase", 0, 1, 0.15, 0.01),
    ),
  ],
  [
    textLabelDefinition("star", "Star", "Star caption"),
    textLabelDefinition("planet", "Planet", "Planet caption"),
    ...shownFor(
      "kind",
      [0],
      textLabelDefinition("flux", "Flux (zoomed)", "Transit axis"),
      labelDefinition("time", "Track position / R*", "Transit horizontal axis"),
    ),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("velocity", "v (m/s)", "Velocity axis"),
      textLabelDefinition("phaseLabel", "Orbital phase", "Velocity horizontal axis"),
    ),
    ...shownFor("kind", [0], textLabelDefinition("depth", "Depth", "Transit depth caption")),
    ...shownFor("kind", [1], labelDefinition("current", "v", "Current velocity")),
  ],
  {
    trackY: "135 - 60 * impact",
    current: "sin(2 * π * phase)",
  },
  [
    ...nodesWhen(
      "kind == 0",
      circleNode([110, 135], 60),
      auxiliaryPolylineNode([20, "trackY"], [200, "trackY"]),
      filledStyle(circleNode(["110 + 60 * track", "trackY"], "60 * ratio"), 0.75),
      labelNode("star", [110, 205], [0, 20]),
      auxiliaryPolylineNode(["110 + 60 * track", "trackY"], ["110 + 60 * track", 55]),
      labelNode("planet", ["110 + 60 * track", 55], [0, -8]),
      {
        ...sampleNode("t", -1.5, 1.5, [
          "405 + 80 * t",
          `90 + 115 * ${coveredArea("distance")} / (π * ratio^2)`,
        ]),
        values: { distance: "sqrt(t^2 + impact^2)" },
      },
      arrowNode([275, 220], [540, 220]),
      labelNode("flux", [285, 50], [0, 0], "start", true),
      labelNode("time", [405, 220], [0, 34]),
      tickNode(1, [275, 90], [-10, 4.55], "end"),
      tickNode("round(1 - ratio^2, 4)", [275, 205], [-10, 4.55], "end"),
      readoutNode(`[depth] = {round(100 * ${coveredArea("impact")} / π, 3)}%`, [405, 220], [0, 66]),
    ),
    ...nodesWhen(
      "kind == 1",
      dashedStyle(circleNode([110, 135], 12)),
      dashedStyle(circleNode([110, 135], 70)),
      circleNode(orbitPoint(-12), 16),
      filledStyle(circleNode(orbitPoint(70), 7), 0.6),
      // Each name stands on the side of its own body.
      labelNode("star", [110, "current < 0 ? 40 : 245"]),
      auxiliaryPolylineNode(orbitPoint(70), [110, "current < 0 ? 225 : 50"]),
      labelNode("planet", [110, "current < 0 ? 245 : 40"]),
      arrowNode([275, 135], [540, 135]),
      sampleNode("t", 0, 2, ["285 + 120 * t", "135 - 65 * sin(2 * π * t)"]),
      dotNode(["285 + 120 * phase", "135 - 65 * current"]),
      labelNode("velocity", [285, 40], [0, 0], "start", true),
      labelNode("phaseLabel", [405, 220], [0, 34]),
      ...[0, 1, 2].map((orbit) => tickNode(orbit, [285 + 120 * orbit, 220], [0, 12])),
      readoutNode("[current] = {round(amplitude * current, 2)} m/s", [405, 220], [0, 66]),
    ),
  ],
  "astronomy exoplanet transit photometry radial velocity Doppler star planet light curve",
);

/**
 * The templates above are private to this module, so a new one can be imported elsewhere only
 * through this list.
 */
export const astronomyFigures: readonly DrawingTemplate[] = [
  hertzsprungRussell,
  blackbodyRadiation,
  exoplanetDetection,
];
