/*
 * Draws a temperature curve with two plateaus and flips it from left to right for cooling. The
 * curve has fixed screen positions, and the chosen temperatures change only the two numbers beside
 * the vertical axis. The direction and the axis choice select which captions appear.
 */
import type { TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, onlyInWorkedExample, textNode } from "../../kit/lessonPreset.ts";
import { arrowNode, labelNode, nodesWhen, polylineNode, withCondition } from "../../kit/nodes.ts";

/** Cooling runs through the same states the other way. */
const curvePoint = (x: number, y: number): TemplatePoint => [`cooling ? ${330 - x} : ${x}`, y];

/**
 * All three captions share one place under the axis, so their conditions must exclude each other.
 * Time takes over for either direction, while the heat captions also depend on the direction.
 */
const axisCaption = (key: string, condition: string) =>
  withCondition(condition, labelNode(key, [170, 215], [0, 0], "middle", true));

/**
 * The plateaus stay at y 135 and 65, so a larger gap does not stretch the curve. The gap is at
 * least 20, which keeps the boiling number above the melting one; the defaults print 0 and 100.
 * The name melting serves twice: in textNode it is the parameter's value, in labelNode the
 * caption's key. Captions sit at the plateau middles, 107.5 and 217.5 for heating. For cooling the
 * mirror 330 - x gives 222.5 and 112.5, written out by hand, so moving a plateau means changing
 * these as well.
 */
export const heatingCurves = defineTemplate(
  "heating-cooling-curves",
  "Heating and cooling curves",
  "Chemistry",
  "A pure-substance heating/cooling curve at constant pressure, with melting/freezing and boiling/condensation plateaus. Heat-axis segment widths are schematic, not material heat capacities or latent heats. A time axis assumes constant heating/cooling power.",
  [
    choiceParameter("cooling", "Direction", ["Heating", "Cooling"]),
    choiceParameter("axis", "Horizontal axis", ["Heat transferred", "Time"]),
    numberParameter("melting", "Melting temperature (°C)", -50, 100, 0),
    numberParameter("gap", "Boiling minus melting (°C)", 20, 200, 100),
    lessonPresetParameter,
  ],
  [
    labelDefinition("temperature", "T (°C)", "Temperature axis"),
    textLabelDefinition("heat", "Heat added", "Heat added caption"),
    textLabelDefinition("cool", "Heat removed", "Heat removed caption"),
    textLabelDefinition("time", "Time", "Time caption"),
    textLabelDefinition("melting", "Melting", "Melting caption"),
    textLabelDefinition("freezing", "Freezing", "Freezing caption"),
    textLabelDefinition("boiling", "Boiling", "Boiling caption"),
    textLabelDefinition("condensing", "Condensing", "Condensation caption"),
  ],
  {},
  [
    arrowNode([45, 185], [300, 185]),
    arrowNode([45, 185], [45, 18]),
    labelNode("temperature", [45, 12]),
    polylineNode(
      curvePoint(45, 170),
      curvePoint(85, 135),
      curvePoint(130, 135),
      curvePoint(195, 65),
      curvePoint(240, 65),
      curvePoint(285, 30),
    ),
    textNode("melting", [45, 135], "", [-14, 4.55]),
    textNode("melting + gap", [45, 65], "", [-14, 4.55]),
    axisCaption("heat", "!axis && !cooling"),
    axisCaption("cool", "!axis && cooling"),
    axisCaption("time", "axis"),
    ...nodesWhen(
      "!cooling",
      onlyInWorkedExample(labelNode("melting", [107.5, 135], [0, 20])),
      onlyInWorkedExample(labelNode("boiling", [217.5, 65], [0, -16])),
    ),
    ...nodesWhen(
      "cooling",
      onlyInWorkedExample(labelNode("freezing", [222.5, 135], [0, 20])),
      onlyInWorkedExample(labelNode("condensing", [112.5, 65], [0, -16])),
    ),
  ],
  "thermal energy heat temperature phase transition melting boiling freezing condensation heating cooling curve",
);
