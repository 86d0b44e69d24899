/*
 * Draws a Newman projection, a Fischer projection or a cyclohexane chair, chosen by kind. For the
 * Newman view a helper calls back for the nodes of each group, which are drawn along the positive
 * x axis from the centre, and then turns them about (180, 150). Front groups have fixed
 * directions, starting straight up and 120° apart. Rear groups have the same directions plus the
 * dihedral, given as a formula so that they follow the parameter. Front and rear group 1 therefore
 * coincide at 0° and stand opposite at 180°. The label keys front0 to back2 tie the helper to the
 * label definitions.
 */
import type { TemplateNode, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  circleNode,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";
import { dotNode, readoutNode } from "../../kit/plotNodes.ts";

/** Bonds and groups of a carbon atom that is seen along its bond to the other one. */
const newmanNodes = (
  carbon: "front" | "back",
  getNodes: (label: string) => readonly TemplateNode[],
) =>
  [0, 1, 2].map((group) =>
    groupNode(
      [180, 150],
      getNodes(`${carbon}${group}`),
      carbon === "front"
        ? (2 * Math.PI * group) / 3 - Math.PI / 2
        : `radians(angle + ${120 * group - 90})`,
    ),
  );

/** Its right end carries the substituent. */
const chairPoints: readonly TemplatePoint[] = [
  [270, 135],
  [210, 159],
  [138, 135],
  [102, 183],
  [162, 159],
  [234, 183],
];

/**
 * The directions repeat every 120°, so apart runs from 0 when eclipsed to 60 when staggered: an
 * angle of 100 gives |40 - 60| = 20. From 45 down to 30 rearEnd grows from 56 to 90, which moves
 * the rear labels past the front ones at 70. Below 14 the rear bond breaks off at 56 and resumes
 * from 84 to 90, leaving a gap for the front label; rearEnd is 90 there, so the stub meets it. In
 * the chair, the bond and its label repeat the same end point formulas and must change together.
 */
export const stereochemistry = defineSizedTemplate(
  380,
  325,
  "stereochemistry",
  "Stereochemistry and conformations",
  "Organic chemistry",
  "Newman projection with independent front/back substituents and a 0–180° dihedral; a single-center Fischer projection whose horizontal bonds point toward the viewer; and a perspective cyclohexane chair with one axial or equatorial substituent. Chair options designate alternative placements, not a stereochemistry-preserving ring-flip simulation. Editable chemical labels; no CIP assignment or conformational-energy calculation.",
  [
    choiceParameter("kind", "Projection", ["Newman", "Fischer", "Cyclohexane chair"]),
    ...shownFor("kind", [0], numberParameter("angle", "Dihedral (degrees)", 0, 180, 60, 1)),
    ...shownFor(
      "kind",
      [2],
      choiceParameter("placement", "Substituent placement", ["Axial", "Equatorial"]),
    ),
  ],
  [
    ...shownFor(
      "kind",
      [0],
      ...["CH₃", "H", "H"].flatMap((group, index) => [
        textLabelDefinition(`front${index}`, group, `Front group ${index + 1}`),
        textLabelDefinition(`back${index}`, group, `Rear group ${index + 1}`),
      ]),
    ),
    ...shownFor(
      "kind",
      [1],
      textLabelDefinition("top", "CHO", "Top group"),
      textLabelDefinition("bottom", "CH₂OH", "Bottom group"),
      textLabelDefinition("left", "HO", "Left group"),
      textLabelDefinition("right", "H", "Right group"),
      textLabelDefinition("fischerNote", "Horizontal: toward viewer"),
    ),
    ...shownFor("kind", [2], labelDefinition("substituent", "X", "Chair substituent")),
    ...shownFor("kind", [0], labelDefinition("dihedral", "φ", "Dihedral label")),
  ],
  {
    // Degrees between the bonds in front and the nearest ones behind
    apart: "abs(mod(angle + 60, 120) - 60)",
    isHidden: "apart < 14",
    // Groups that would lie behind others stand farther out.
    rearEnd: "56 + 34 * min(1, max(0, (45 - apart) / 15))",
  },
  [
    ...nodesWhen(
      "kind == 0",
      circleNode([180, 150], 28),
      ...newmanNodes("back", (label) => [
        polylineNode([28, 0], ["isHidden ? 56 : rearEnd", 0]),
        withCondition("isHidden", polylineNode([84, 0], [90, 0])),
        labelNode(label, ["rearEnd + 14", 0], [0, 4.55], "middle", true),
      ]),
      ...newmanNodes("front", (label) => [
        polylineNode([0, 0], [56, 0]),
        labelNode(label, [70, 0], [0, 4.55], "middle", true),
      ]),
      dotNode([180, 150], 2),
      readoutNode("[dihedral] = {angle}°", [180, 262], [0, "52 * captionScale / textScale"]),
    ),
    ...nodesWhen(
      "kind == 1",
      polylineNode([180, 65], [180, 225]),
      polylineNode([110, 145], [250, 145]),
      labelNode("top", [180, 65], [0, -20]),
      labelNode("bottom", [180, 225], [0, 24]),
      labelNode("left", [110, 145], [-14, 4.55], "end", true),
      labelNode("right", [250, 145], [14, 4.55], "start", true),
      labelNode("fischerNote", [180, 225], [0, 60]),
    ),
    ...nodesWhen(
      "kind == 2",
      polylineNode(...chairPoints, [270, 135]),
      polylineNode([270, 135], ["placement ? 320 : 270", "placement ? 165 : 85"]),
      labelNode(
        "substituent",
        ["placement ? 320 : 270", "placement ? 165 : 85"],
        ["placement ? 14 : 0", "placement ? 4.55 : -18"],
        "middle",
        true,
      ),
    ),
  ],
  "organic Newman Fischer chair stereoisomer axial equatorial dihedral conformation",
);
