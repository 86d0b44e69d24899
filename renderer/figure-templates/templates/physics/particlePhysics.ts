/*
 * Draws tree-level particle diagrams and the motion of a charge in a magnetic field. In both
 * templates `kind` picks the construction, and the groups for the other kinds stay hidden. The
 * diagrams are assembled from two helpers, one for straight lines with an arrow and one for waves,
 * which work out their geometry from fixed points while the template is being built. The motion
 * figure leans on expressions instead, though its path keeps a fixed size and the sliders feed
 * only the readouts.
 */
import type { DrawingTemplate, TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { labelInstanceNode } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  labelNode,
  nodesWhen,
  polylineNode,
  repeatNode,
  sampleNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode } from "../../kit/plotNodes.ts";
import { defineWideTemplate, valueReadoutRow } from "../../kit/wideTemplateKit.ts";

// What particles do to each other, and fields to them.

type Place = readonly [x: number, y: number];

/** The head stands a little behind the middle. */
const fermionNodes = (from: Place, to: Place): readonly TemplateNode[] => {
  // Linear interpolation along the line, with 0 at the start and 1 at the end. From (85, 90) to
  // (195, 140), part 0.45 is (134.5, 112.5) and part 0.65 is (156.5, 122.5).
  const at = (part: number): TemplatePoint => [
    from[0] + part * (to[0] - from[0]),
    from[1] + part * (to[1] - from[1]),
  ];
  // The full line is drawn first and a short arrow laid over it, so the head marks the direction
  // without stopping at a vertex. Swapping `from` and `to` turns the arrow round, which is how the
  // antiparticles are drawn.
  return [polylineNode(from, to), arrowNode(at(0.45), at(0.65))];
};

/** Five waves along the line. */
const photonNode = (from: Place, to: Place): TemplateNode => {
  const [dx, dy] = [to[0] - from[0], to[1] - from[1]];
  // Divides by the length so that the perpendicular (-dy, dx) times this has length 4, whatever
  // the slope. A level line of 120 gives 1/30, and 1/30 * 120 = 4 units of swing. The two ends
  // must differ, as a length of zero would put NaN into the expressions.
  const amplitude = 4 / Math.hypot(dx, dy);
  // The sine is zero at t = 0 and t = 1, so the wave meets its vertices exactly; that needs a
  // whole number of half periods. Coordinates are pasted in as numbers, and a rising line yields
  // text such as `+ -85 * t`, so signs after an operator have to remain valid in expressions.
  return sampleNode("t", 0, 1, [
    `${from[0]} + ${dx} * t - ${amplitude * dy} * sin(10 * π * t)`,
    `${from[1]} + ${dy} * t + ${amplitude * dx} * sin(10 * π * t)`,
  ]);
};

/** The ends of the outer lines, with the particle that each process has there. */
const outerEnds = [
  { at: [85, 90], offset: [-12, -12], particles: ["electron", "positron", "photon"] },
  { at: [85, 260], offset: [-12, 12], particles: ["electron", "electron", "electron"] },
  { at: [425, 90], offset: [12, -12], particles: ["electron", "muPlus", "photon"] },
  { at: [425, 260], offset: [12, 12], particles: ["electron", "muMinus", "electron"] },
] as const;

/**
 * Arrows follow charge flow, so in the annihilation view the positron's line runs from the vertex
 * back to (85, 90) and the antimuon's from (425, 90) to its vertex. The outer names come from a
 * table whose `particles` are indexed by `kind`; a new process needs a further entry at each of
 * the four ends. Their position in that table becomes the label's instance, 0 to 3, and the inner
 * photon takes 4 so that it does not share a number with an outer label.
 */
const particleInteractions = defineWideTemplate(
  "particle-interactions",
  "Tree-level particle interaction diagrams",
  "Particle physics",
  "Editable QED examples with time from left to right: one electron-electron exchange diagram, electron-positron to muon-pair annihilation, or one Compton s-channel diagram. Fermion arrows show charge flow; antiparticle arrows oppose physical propagation. Wavy lines are photons. These are individual contributions, not complete amplitudes, cross sections, particle trajectories or automatic diagram generation.",
  [
    choiceParameter("kind", "Process", [
      "Electron scattering: one exchange",
      "Annihilation to a muon pair",
      "Compton: s-channel contribution",
    ]),
  ],
  [
    labelDefinition("electron", "e⁻", "Electron"),
    ...shownFor(
      "kind",
      [1],
      labelDefinition("positron", "e⁺", "Positron"),
      labelDefinition("muMinus", "μ⁻", "Muon"),
      labelDefinition("muPlus", "μ⁺", "Antimuon"),
    ),
    labelDefinition("photon", "γ", "Photon"),
    textLabelDefinition("time", "Time", "Time direction"),
  ],
  {},
  [
    ...nodesWhen(
      "kind == 0",
      ...fermionNodes([85, 90], [195, 140]),
      ...fermionNodes([195, 140], [425, 90]),
      ...fermionNodes([85, 260], [315, 210]),
      ...fermionNodes([315, 210], [425, 260]),
      photonNode([195, 140], [315, 210]),
      labelInstanceNode("photon", [195, 175], 4, [-18, 0], false),
    ),
    ...nodesWhen(
      "kind == 1",
      ...fermionNodes([85, 260], [195, 175]),
      ...fermionNodes([195, 175], [85, 90]),
      photonNode([195, 175], [315, 175]),
      ...fermionNodes([315, 175], [425, 260]),
      ...fermionNodes([425, 90], [315, 175]),
      labelInstanceNode("photon", [255, 175], 4, [0, -25], false),
    ),
    ...nodesWhen(
      "kind == 2",
      ...fermionNodes([85, 260], [195, 175]),
      ...fermionNodes([195, 175], [315, 175]),
      ...fermionNodes([315, 175], [425, 260]),
      photonNode([85, 90], [195, 175]),
      photonNode([315, 175], [425, 90]),
    ),
    ...outerEnds.flatMap(({ at, offset, particles }, instance) =>
      particles.map((particle, kind) =>
        withCondition(`kind == ${kind}`, {
          ...labelNode(particle, at, offset, offset[0] < 0 ? "end" : "start"),
          instance,
        }),
      ),
    ),
    arrowNode([180, 320], [330, 320]),
    labelNode("time", [255, 320], [0, 24]),
  ],
  "QED Feynman fermion photon scattering annihilation Compton particle physics",
);

/**
 * The path is a half circle of fixed radius 80 that starts at (145, 190) heading right. `sign`
 * flips it: a positive charge ends at y = 30, a negative one at y = 350, and the force arrow
 * points to the centre at 110 or 270. Mass, speed and field alter only the radius readout, so 2 *
 * 1.5 / 0.5 reads 6 while the drawing stays the same. The selector draws the balanced case, with
 * force arrows of equal length 65, and reads electric / field. The field slider starts at 0.5,
 * which keeps both divisions finite.
 */
const chargedParticleMotion = defineWideTemplate(
  "charged-particle-motion",
  "Charged-particle paths and velocity selection",
  "Electromagnetism",
  "A unit-magnitude signed charge enters rightward in a uniform magnetic field into the page. Magnetic force bends positive charges upward and negative downward. A crossed-field selector has E downward and B into the page: undeflected speed is E/B. The circle auto-fits the schematic; radius readout is m*v/(|q|B) in relative units. Nonrelativistic schematic; no helical 3D trajectory, fringe fields or accelerator solver.",
  [
    choiceParameter("kind", "Construction", [
      "Positive charge",
      "Negative charge",
      "Crossed-field velocity selector",
    ]),
    numberParameter("mass", "Relative mass", 0.5, 3, 1, 0.5),
    numberParameter("speed", "Relative speed", 0.5, 3, 1, 0.5),
    numberParameter("field", "Relative magnetic field", 0.5, 3, 1, 0.5),
    numberParameter("electric", "Relative electric field", 0.5, 3, 1, 0.5),
  ],
  [
    ...shownFor("kind", [0], labelDefinition("positive", "+q")),
    ...shownFor("kind", [1], labelDefinition("negative", "−q")),
    labelDefinition("velocity", "v"),
    labelDefinition("magnetic", "F(B)"),
    ...shownFor("kind", [2], labelDefinition("electric", "F(E)")),
    textLabelDefinition("field", "B into page"),
    ...shownFor("kind", [0, 1], labelDefinition("radius", "r")),
    ...shownFor("kind", [2], labelDefinition("selected", "v(selected)")),
  ],
  { sign: "kind == 1 ? -1 : 1" },
  [
    // The field points away from the reader. Left of the charge are the names.
    repeatNode("column", 0, 4, [
      repeatNode(
        "row",
        0,
        3,
        [
          polylineNode(["x - 4", "y - 4"], ["x + 4", "y + 4"]),
          polylineNode(["x - 4", "y + 4"], ["x + 4", "y - 4"]),
        ],
        { x: "175 + 85 * column", y: "90 + 65 * row" },
      ),
    ]),
    labelNode("field", [255, 35], [0, -15]),
    arrowNode([65, 190], [140, 190]),
    labelNode("velocity", [85, 190], [0, 23]),
    ...nodesWhen(
      "kind < 2",
      sampleNode("t", 0, Math.PI, ["145 + 80 * sin(t)", "190 - sign * 80 * (1 - cos(t))"]),
      arrowNode([145, 190], [145, "190 - sign * 80"]),
      valueReadoutRow("radius", "mass * speed / field", 0, "", [255, "kind == 0 ? 190 : 350"]),
    ),
    ...nodesWhen(
      "kind == 0",
      labelNode("magnetic", [145, 110], [-20, 4], "end"),
      labelNode("positive", [145, 190], [0, 25]),
    ),
    ...nodesWhen(
      "kind == 1",
      labelNode("magnetic", [145, 270], [-20, 32], "end"),
      labelNode("negative", [145, 190], [0, 25]),
    ),
    ...nodesWhen(
      "kind == 2",
      arrowNode([145, 190], [425, 190]),
      dotNode([285, 190]),
      arrowNode([285, 190], [285, 125]),
      labelNode("magnetic", [285, 125], [15, 0], "start"),
      arrowNode([285, 190], [285, 255]),
      labelNode("electric", [285, 255], [15, 0], "start"),
      valueReadoutRow("selected", "electric / field", 1),
    ),
  ],
  "Lorentz force charged particle magnetic circular motion velocity selector crossed fields",
);

export const particlePhysics: readonly DrawingTemplate[] = [
  particleInteractions,
  chargedParticleMotion,
];
