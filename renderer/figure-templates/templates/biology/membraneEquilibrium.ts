/*
 * Builds one template that computes the equilibrium potential of a single ion across a membrane
 * and draws the two opposing drives. The chosen example or the custom parameters are first reduced
 * to cin, cout and z, and the potential, the readouts and the direction of the arrows all follow
 * from these three. The layout is derived in the same way from top, gap and driveGap, which have a
 * least size and grow with the text. Outside is on the left of the membrane and inside on the
 * right.
 */
import {
  choiceParameter,
  defineSizedTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
  withChoices,
} from "../../kit/defineTemplate.ts";
import { arrowNode, labelNode, nodesWhen, polylineNode, withCondition } from "../../kit/nodes.ts";
import { readoutNode } from "../../kit/plotNodes.ts";

/**
 * For potassium at 37 °C the potential is 0.08617 * 310.15 * ln(5 / 140), about -89.06 mV; for
 * chloride the valence -1 turns a positive logarithm into about -66.41 mV. The valence divides, so
 * its choices leave out 0, and concentrations start at 1 so that the logarithm stays finite. Equal
 * concentrations give 0 mV and no direction, hence both arrows and their captions disappear.
 * Otherwise the first arrow runs away from the higher concentration, and the second takes the same
 * ends in reverse. The captions of the arrows keep their place at the left whichever way these
 * point.
 */
export const membraneEquilibrium = defineSizedTemplate(
  560,
  430,
  "membrane-equilibrium",
  "Ion gradients and Nernst equilibrium",
  "Membrane biophysics",
  "Single-ion equilibrium membrane potential, inside relative to outside: E=(RT/zF) ln(cOutside/cInside). Potassium, sodium and chloride examples use fixed illustrative mM concentrations; custom mode accepts both concentrations and nonzero valence. Opposing arrows indicate balanced chemical/electrical drives, not net equilibrium flux. Ideal dilute activities and a membrane permeable only to that ion; no GHK, channel kinetics or action-potential simulation.",
  [
    choiceParameter("kind", "Ion example", [
      "Potassium: 140 inside / 5 outside",
      "Sodium: 15 inside / 145 outside",
      "Chloride: 10 inside / 120 outside",
      "Custom ion",
    ]),
    numberParameter("temperature", "Temperature (°C)", 0, 50, 37, 1),
    ...shownFor(
      "kind",
      [3],
      numberParameter("inside", "Inside concentration (mM)", 1, 200, 140, 1),
      numberParameter("outside", "Outside concentration (mM)", 1, 200, 5, 1),
    ),
    ...shownFor(
      "kind",
      [3],
      withChoices(
        numberParameter("valence", "Ion valence", -2, 2, 1, 1),
        [-2, "-2"],
        [-1, "-1"],
        [1, "1"],
        [2, "2"],
      ),
    ),
  ],
  [
    ...shownFor("kind", [0], labelDefinition("potassium", "K⁺", "Potassium ion")),
    ...shownFor("kind", [1], labelDefinition("sodium", "Na⁺", "Sodium ion")),
    ...shownFor("kind", [2], labelDefinition("chloride", "Cl⁻", "Chloride ion")),
    ...shownFor("kind", [3], labelDefinition("custom", "X", "Custom ion")),
    textLabelDefinition("outsideCaption", "Outside", "Extracellular caption"),
    textLabelDefinition("insideCaption", "Inside", "Intracellular caption"),
    textLabelDefinition("chemical", "Chemical drive", "Chemical gradient"),
    textLabelDefinition("electric", "Electrical drive", "Electric gradient"),
    labelDefinition("potential", "E(ion)", "Equilibrium potential"),
    labelDefinition("concentration", "c", "Concentration"),
  ],
  {
    cin: "kind == 3 ? inside : kind == 0 ? 140 : kind == 1 ? 15 : 10",
    cout: "kind == 3 ? outside : kind == 0 ? 5 : kind == 1 ? 145 : 120",
    z: "kind == 3 ? valence : kind == 2 ? -1 : 1",
    // In mV, from Boltzmann's constant over the elementary charge
    potential: "0.0861733326228198 * (273.15 + temperature) / z * log(cout / cin)",
    driveGap: "max(100, 4.1 * textFontSize / scale)",
    // The captions stand above the membrane, however large they are.
    top: "max(80, 5.2 * textFontSize / scale)",
    firstY: "top + 65",
    secondY: "firstY + driveGap",
    gap: "max(180, 8 * fontSize / scale)",
    left: "280 - gap",
    right: "280 + gap",
    // The chemical drive runs to the lower concentration, the electrical one back.
    from: "cout > cin ? left + 25 : right - 25",
    to: "cout > cin ? right - 25 : left + 25",
  },
  [
    ...["potassium", "sodium", "chloride", "custom"].map((ion, kind) =>
      withCondition(`kind == ${kind}`, labelNode(ion, [280, "top - 10"], [0, -12])),
    ),
    polylineNode([268, "top - 10"], [268, "secondY + 55"]),
    polylineNode([292, "top - 10"], [292, "secondY + 55"]),
    labelNode("outsideCaption", ["280 - gap / 2", "top"], [0, -50]),
    labelNode("insideCaption", ["280 + gap / 2", "top"], [0, -50]),
    readoutNode("[concentration] = {cout} mM", ["280 - gap / 2", "top"], [0, -28]),
    readoutNode("[concentration] = {cin} mM", ["280 + gap / 2", "top"], [0, -28]),
    ...nodesWhen(
      "cin != cout",
      arrowNode(["from", "firstY"], ["to", "firstY"]),
      arrowNode(["to", "secondY"], ["from", "secondY"]),
      labelNode("chemical", ["left + 25", "firstY"], [0, -8], "start", true),
      labelNode("electric", ["left + 25", "secondY"], [0, -8], "start", true),
    ),
    readoutNode("[potential] = {round(potential, 2)} mV", [280, "secondY + 75"], [0, 30]),
  ],
  "membrane physiology ion gradient Nernst equilibrium potential potassium sodium chloride electrochemical",
);
