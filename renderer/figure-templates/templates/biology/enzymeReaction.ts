/*
 * Draws an enzyme reaction as three columns, at x = 55, 160 and 265, in a normal and two inhibited
 * forms. The body shapes are built once as constants and reused by placing them in groups. A
 * substrate or competitor placed at the same origin as an enzyme sits in its notch; a higher
 * origin shows it free. The "inhibition" choice decides what the middle column holds and whether
 * the last one shows products or a blocked step. No named values are needed, as the positions are
 * plain numbers.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  filledStyle,
  groupNode,
  labelNode,
  nodesWhen,
  polylineNode,
  withCondition,
} from "../../kit/nodes.ts";

// Every body is drawn about the middle of its enzyme, whose active site is a notch at the top.

const rim = Array.from({ length: 41 }, (_, step): TemplatePoint => {
  // Runs from -68 to 248 degrees in 40 steps of 7.9, which leaves 44 degrees open around the top
  // for the notch. Step 20 gives 90 degrees, the lowest point, because y grows downwards.
  const angle = ((316 * (step / 40) - 68) * Math.PI) / 180;
  // The first point is about [10.5, -26.9] and the last its mirror image, so both meet the notch
  // corners at [10, -25] and [-10, -25] with a short join.
  return [28 * Math.cos(angle), 29 * Math.sin(angle)];
});
/**
 * Starts and ends at the same corner, so the outline is closed. The notch goes down to [0, -13],
 * the tip that the bound shapes share.
 */
const enzymeBody = polylineNode([10, -25], ...rim, [-10, -25], [0, -13], [10, -25]);
/**
 * Slightly narrower than the notch: at y = -24 the notch is about 9.2 wide from the middle, the
 * substrate 9. A change to the notch needs a matching change here.
 */
const substrate = filledStyle(polylineNode([-9, -24], [9, -24], [0, -13], [-9, -24]), 0.22);
/**
 * Has the substrate's top edge and tip, so it takes the same place in the enzyme. The short
 * upright sides down to -20 and the stronger fill tell the two apart.
 */
const competitor = filledStyle(
  polylineNode([-9, -24], [9, -24], [9, -20], [0, -13], [-9, -20], [-9, -24]),
  0.65,
);
/**
 * The substrate cut along x = 0; this half and the next must together make up the whole triangle.
 */
const leftProduct = filledStyle(polylineNode([-9, -24], [0, -24], [0, -13], [-9, -24]), 0.22);
/**
 * The halves are placed at x = 255 and 276, so their cut edges end up 21 apart.
 */
const rightProduct = filledStyle(polylineNode([0, -24], [9, -24], [0, -13], [0, -24]), 0.22);
/**
 * Given in drawing coordinates, unlike the other bodies, and so used without a group. Its centre
 * [185, 125] is 25 right of the middle enzyme's, which makes it straddle the rim well away from
 * the notch. It has to be moved by hand if that enzyme moves.
 */
const allostericInhibitor = filledStyle(
  polylineNode([183, 119], [195, 125], [183, 131], [175, 125], [183, 119]),
  0.65,
);

/**
 * Covers both inhibited forms, 1 and 2, and has to agree with the "inhibition > 0" condition on
 * the nodes that use these labels.
 */
const whenInhibited = { showWhen: { parameter: "inhibition", atLeast: 1 } };

/**
 * The free enzyme and substrate on the left and the middle enzyme have no condition, as all three
 * forms begin with them. With a competitor bound, the substrate is drawn at y = 71 instead of 122,
 * above the occupied notch. The "Release" caption has a further condition of its own, since the
 * inhibited forms release nothing.
 */
export const enzymeReaction = defineTemplate(
  "enzyme-reaction",
  "Enzyme reaction",
  "Biology",
  "A schematic enzyme–substrate sequence, with competitive and noncompetitive inhibition presets. Shapes illustrate binding roles, not molecular structures; noncompetitive inhibition is simplified to an inactive bound complex.",
  [
    choiceParameter("inhibition", "Reaction", [
      "Normal reaction",
      "Competitive inhibition",
      "Noncompetitive inhibition",
    ]),
    choiceParameter("captions", "Stage captions", ["Hidden", "Shown"], 1),
  ],
  [
    labelDefinition("enzyme", "E", "Free enzyme"),
    labelDefinition("substrate", "S", "Substrate"),
    labelDefinition("complex", "ES", "Enzyme–substrate complex"),
    labelDefinition("products", "P", "Products"),
    {
      ...labelDefinition("releasedEnzyme", "E", "Released enzyme"),
      showWhen: { parameter: "inhibition", equals: 0 },
    },
    {
      ...labelDefinition("unboundSubstrate", "S", "Unbound substrate"),
      showWhen: { parameter: "inhibition", equals: 1 },
    },
    { ...labelDefinition("inhibitor", "I", "Inhibitor"), ...whenInhibited },
    { ...textLabelDefinition("inactive", "Inactive", "Inhibited complex"), ...whenInhibited },
    { ...textLabelDefinition("noProduct", "No product", "Blocked reaction"), ...whenInhibited },
    textLabelDefinition("first", "Binding", "First stage"),
    textLabelDefinition("second", "Complex", "Middle stage"),
    textLabelDefinition("third", "Release", "Final stage"),
  ],
  {},
  [
    groupNode([55, 122], [enzymeBody]),
    groupNode([55, 79], [substrate]),
    labelNode("substrate", [55, 55], [0, -8]),
    labelNode("enzyme", [55, 136]),
    arrowNode([91, 118], [123, 118]),
    groupNode([160, 122], [enzymeBody]),
    ...nodesWhen(
      "inhibition == 0",
      groupNode([160, 122], [substrate]),
      labelNode("complex", [160, 143]),
      arrowNode([198, 118], [230, 118]),
      groupNode([265, 122], [enzymeBody]),
      labelNode("releasedEnzyme", [265, 136]),
      groupNode([255, 80], [leftProduct]),
      groupNode([276, 80], [rightProduct]),
      labelNode("products", [265, 53], [0, -9]),
    ),
    ...nodesWhen(
      "inhibition == 1",
      groupNode([160, 122], [competitor]),
      groupNode([160, 71], [substrate]),
      labelNode("unboundSubstrate", [160, 47], [0, -7]),
      polylineNode([160, 102], [192, 80]),
      labelNode("inhibitor", [192, 80], [8, -4]),
    ),
    ...nodesWhen(
      "inhibition == 2",
      groupNode([160, 122], [substrate]),
      allostericInhibitor,
      labelNode("inhibitor", [195, 125], [3, 25]),
    ),
    ...nodesWhen(
      "inhibition > 0",
      // Fixed: it may touch its enzyme, but not leave for another place.
      labelNode("inactive", [160, 151], [0, 14], "middle", true),
      // No step from here: its arrow is crossed out.
      polylineNode([205, 118], [230, 118]),
      polylineNode([210, 109], [224, 127]),
      polylineNode([224, 109], [210, 127]),
      labelNode("noProduct", [269, 118], [0, 5]),
    ),
    ...nodesWhen(
      "captions",
      labelNode("first", [55, 183]),
      labelNode("second", [160, 183]),
      withCondition("inhibition == 0", labelNode("third", [265, 183])),
    ),
  ],
  "biology biochemistry enzyme substrate active site catalysis products competitive noncompetitive inhibitor",
);
