/*
 * Defines two figure templates, number lines and fraction models, as data rather than as drawing
 * code. Parameters feed a block of named values, and the nodes read both through formula strings,
 * with repeats adding names of their own such as tick, part or ux. The small helpers therefore
 * return formula text to be pasted into longer formulas, and each name inside a string must match
 * a parameter, value or repeat name by spelling. Choices are read as their position in the option
 * list, so reordering options means changing the conditions too. The lesson preset decides whether
 * the answer or a blank line is drawn.
 */
import type { DrawingTemplate, TemplatePoint } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import type { Formula } from "../../kit/formulas.ts";
import {
  answerBlankNode,
  fractionRowNodes,
  lessonPresetParameter,
  mathRowNode,
  onlyInWorkedExample,
  textNode,
} from "../../kit/lessonPreset.ts";
import {
  arcNode,
  arrowNode,
  circleNode,
  filledStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  repeatNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * Spreads the ticks evenly from 40 to 280, whatever their number: with 8 intervals they stand 30
 * apart, so tick 2 is at 100. The argument is bracketed because callers pass sums and even a
 * conditional, such as the landing place of a jump. The result is a bare sum without brackets, so
 * adding or subtracting a few units after it works, while multiplying it would scale only the last
 * term.
 */
const tickX = (tick: Formula) => `40 + 240 * (${tick}) / intervals`;
/**
 * Here the brackets go the other way. The whole result is enclosed, so the lower scale can
 * multiply it by factor, but the tick is pasted in as it is. A caller with more than a plain name
 * must bring its own brackets, as the result caption does with its conditional. With start 0 and
 * denominator 4, tick 3 gives 0.75.
 */
const tickValue = (tick: Formula) => `(start + ${tick} / denominator)`;
/**
 * The radius of 4 goes with the 5 units by which the line and the interval's bar stop short of an
 * end. That gap keeps an open ring empty inside; a larger ring would need a larger gap. A closed
 * end is the same ring drawn again with a fill.
 */
const endRing = (tick: string) => circleNode([tickX(tick), 100], 4);

/**
 * The values a and b clip the tick indexes to the line, since an index may go up to 12 with only 2
 * intervals; low and high then put them in order, while jumps still compare a with b for their
 * direction. Equal ends make an empty interval unless both are closed, which leaves one filled
 * point. Automatic spacing with quarters and 12 intervals gives a stride of 3, labelling 0, 3, 6,
 * 9 and 12. With 9 intervals and a stride of 2, tick 8 loses its label to make room for the last
 * one.
 */
const numberLines = defineTemplate(
  "number-lines",
  "Number lines",
  "Mathematics",
  "Counting, rational numbers, directed jumps, open/closed intervals and aligned double number lines. Positions use exact equal steps. Worksheet mode hides the marked value or jump result, retaining the scale.",
  [
    choiceParameter("kind", "Representation", [
      "Marked point",
      "Directed jumps",
      "Interval",
      "Double number line",
    ]),
    numberParameter("start", "First value (integer)", -10, 10, 0, 1),
    numberParameter("intervals", "Number of intervals", 2, 12, 8, 1),
    numberParameter("denominator", "Steps per unit", 1, 12, 1, 1),
    choiceParameter("format", "Tick labels", ["Decimals", "Fractions"]),
    choiceParameter("labelSpacing", "Tick-label spacing", [
      "Automatic",
      "Every tick",
      "Every second tick",
      "Every third tick",
    ]),
    numberParameter("first", "First tick index", 0, 12, 2, 1),
    ...shownFor("kind", [1, 2], numberParameter("last", "Last tick index", 0, 12, 6, 1)),
    ...shownFor(
      "kind",
      [2],
      choiceParameter("endpoints", "Interval endpoints", [
        "Both closed",
        "Both open",
        "Left closed",
        "Right closed",
      ]),
    ),
    ...shownFor("kind", [3], numberParameter("factor", "Lower scale multiplier", 0.5, 10, 2)),
    lessonPresetParameter,
  ],
  [
    labelDefinition("point", "P", "Marked point"),
    textLabelDefinition("result", "Value", "Answer caption"),
    labelDefinition("empty", "∅", "Empty interval"),
  ],
  {
    a: "min(first, intervals)",
    b: "min(last, intervals)",
    low: "min(a, b)",
    high: "max(a, b)",
    emptyInterval: "kind == 2 && high == low && endpoints > 0",
    hasInterval: "kind == 2 && !emptyInterval",
    labelStride: "labelSpacing ? labelSpacing : 1 + (denominator > 1) + (intervals > 9)",
    lowerFactor: "kind == 3 ? factor : 1",
    largest: "max(abs(start), abs(start + intervals / denominator)) * max(1, lowerFactor)",
    hasDecimals: "denominator > 1 || mod(lowerFactor, 1) > 0",
    longest: "1 + (largest >= 10) + (largest >= 100) + (start < 0) + 3 * hasDecimals",
    // Numbers that would touch stand in two rows.
    hasTwoRows: "8 * longest * textScale / scale + 4 > labelStride * 240 / intervals",
  },
  [
    ...nodesWhen(
      "hasInterval",
      arrowNode([`${tickX("low")} - 5`, 100], [28, 100]),
      arrowNode([`${tickX("high")} + 5`, 100], [292, 100]),
    ),
    withCondition("!hasInterval", arrowNode([28, 100], [292, 100], true)),
    repeatNode(
      "tick",
      0,
      "intervals + 1",
      [
        // The rings at an interval's ends stand in place of the ticks.
        withCondition(
          "!(hasInterval && (tick == low || tick == high))",
          polylineNode([tickX("tick"), 96], [tickX("tick"), 104]),
        ),
        withCondition(
          "format == 0 && tickLabeled",
          textNode(`round(${tickValue("tick")}, 2)`, [tickX("tick"), 100], "", [0, "22 + lower"]),
        ),
        ...nodesWhen(
          "format && tickLabeled",
          ...fractionRowNodes("start * denominator + tick", "denominator", [tickX("tick"), 124]),
        ),
        ...nodesWhen(
          "kind == 3",
          polylineNode([tickX("tick"), 162], [tickX("tick"), 170]),
          withCondition(
            "tickLabeled",
            textNode(`round(${tickValue("tick")} * factor, 2)`, [tickX("tick"), 166], "", [
              0,
              "24 + lower",
            ]),
          ),
        ),
      ],
      // The last tick has its number always, and room for it.
      {
        tickLabeled:
          "tick == intervals || mod(tick, labelStride) == 0 && !(labelStride > 1 && tick == intervals - 1)",
        lower: "hasTwoRows && mod(floor((tick + labelStride - 1) / labelStride), 2) ? 15 : 0",
      },
    ),
    withCondition("kind == 3", arrowNode([28, 166], [292, 166], true)),
    ...nodesWhen(
      "kind == 0",
      filledStyle(circleNode([tickX("a"), 100], 3)),
      labelNode("point", [tickX("a"), 100], [0, -18]),
    ),
    withCondition(
      "kind == 1",
      repeatNode(
        "jump",
        "low",
        "high",
        [
          arcNode([tickX("jump + 0.5"), 100], "120 / intervals", 180, 360),
          polylineNode(["landing - 3", 93], ["landing", 100], ["landing + 3", 93]),
        ],
        { landing: tickX("b > a ? jump + 1 : jump") },
      ),
    ),
    ...nodesWhen(
      "kind == 2 && high > low",
      polylineNode([`${tickX("low")} + 5`, 100], [`${tickX("high")} - 5`, 100]),
      filledStyle(
        rectangleNode(`${tickX("low")} + 5`, 98, "240 * (high - low) / intervals - 10", 4),
        0.35,
        false,
      ),
      endRing("low"),
      endRing("high"),
      withCondition("endpoints == 0 || endpoints == 3", filledStyle(endRing("high"))),
    ),
    withCondition("hasInterval && (endpoints == 0 || endpoints == 2)", filledStyle(endRing("low"))),
    withCondition("emptyInterval", labelNode("empty", [tickX("low"), 100], [0, -22])),
    ...nodesWhen(
      "kind < 2",
      labelNode("result", [124, 192], [0, 0], "end", true),
      onlyInWorkedExample(textNode(`round(${tickValue("(kind ? b : a)")}, 2)`, [170, 192])),
      withCondition("worksheet", polylineNode([150, 194], [200, 194])),
    ),
  ],
  "school elementary integers fractions decimals intervals inequalities jumps ratios double number line counting",
);

/** The first part begins at the top; the others follow clockwise. */
const partOfCircle = polylineNode(
  ["ux", "uy"],
  ...Array.from({ length: 9 }, (_, step): TemplatePoint => {
    // The outer brackets also serve as the call brackets of cos and sin below, so they can't be
    // dropped. Only the fraction step / 8 is worked out here; part, parts, radius, ux and uy stay
    // as names that the repeats of the fraction template must supply. Subtracting a quarter turn
    // moves the start from the right to the top: with 4 parts, part 0 runs from -90 to 0 degrees.
    // Step 8 falls exactly on the next part's step 0, so neighbouring sectors meet without a gap.
    const angle = `(2 * π * (part + ${step / 8}) / parts - π / 2)`;
    return [`ux + radius * cos${angle}`, `uy + radius * sin${angle}`];
  }),
  ["ux", "uy"],
);

/**
 * The number of wholes is rounded up but is at least 1, so a numerator of 0 still draws one
 * unshaded model. For 11 parts with denominator 4, floor((11 + 3) / 4) gives 3 wholes, used
 * becomes 4, 4 and 3, and the centres lie at 68, 160 and 252. More than three wholes wrap to a
 * second row, and the sizes shrink to fit. In a grid, parts also counts the rows, so the answer's
 * denominator does too. A mixed number leaves out a zero whole part unless nothing remains, so 0
 * is still written.
 */
const fractionModels = defineTemplate(
  "fraction-models",
  "Fraction models",
  "Mathematics",
  "Equal-part bars, circles or rectangular grids, including multiple wholes. Grid denominator is columns × rows. Answers can use improper, mixed-number or equivalent-fraction notation; worksheet mode leaves an answer line.",
  [
    choiceParameter("form", "Model", ["Fraction bars", "Fraction circles", "Fraction grids"]),
    numberParameter("numerator", "Shaded parts", 0, 12, 3, 1),
    numberParameter("denominator", "Parts per bar/circle or grid columns", 2, 12, 4, 1),
    ...shownFor("form", [2], numberParameter("gridRows", "Grid rows", 1, 4, 2, 1)),
    choiceParameter("notation", "Answer notation", [
      "Improper fraction",
      "Mixed number",
      "Equivalent fraction",
    ]),
    ...shownFor(
      "notation",
      [2],
      numberParameter("factor", "Equivalent fraction multiplier", 2, 4, 2, 1),
    ),
    lessonPresetParameter,
  ],
  [labelDefinition("equals", "=", "Equality sign")],
  {
    parts: "denominator * (form == 2 ? gridRows : 1)",
    wholes: "max(1, floor((numerator + parts - 1) / parts))",
    columns: "min(3, wholes)",
    rows: "floor((wholes + columns - 1) / columns)",
    rowGap: "122 / rows",
    radius: "wholes == 1 ? 58 : min(30, 46 / rows)",
    modelWidth: "wholes == 1 ? 220 : 72",
    gridHeight: "wholes == 1 ? 90 : 34",
    wholePart: "floor(numerator / parts)",
    remaining: "mod(numerator, parts)",
  },
  [
    repeatNode(
      "unit",
      0,
      "wholes",
      [
        repeatNode(
          "part",
          0,
          "parts",
          [
            withCondition(
              "form == 0",
              filledStyle(
                rectangleNode(
                  "ux - modelWidth / 2 + modelWidth * part / parts",
                  "uy",
                  "modelWidth / parts",
                  "wholes == 1 ? 40 : 20",
                ),
                "shade",
              ),
            ),
            withCondition(
              "form == 2",
              filledStyle(
                rectangleNode(
                  "ux - modelWidth / 2 + modelWidth * column / denominator",
                  "uy + gridHeight * row / gridRows",
                  "modelWidth / denominator",
                  "gridHeight / gridRows",
                ),
                "shade",
              ),
            ),
            withCondition("form == 1", filledStyle(partOfCircle, "shade")),
          ],
          {
            column: "mod(part, denominator)",
            row: "floor(part / denominator)",
            shade: "part < used ? 0.25 : 0",
          },
        ),
      ],
      {
        ux: "160 - 0.5 * (columns - 1) * 92 + mod(unit, columns) * 92",
        uy: "wholes == 1 ? (form == 1 ? 85 : form == 2 ? 40 : 75) : 40 + floor(unit / columns) * rowGap",
        used: "max(0, min(parts, numerator - unit * parts))",
      },
    ),
    ...[
      withCondition(
        "notation == 0",
        mathRowNode(
          [{ type: "fraction", numerator: "numerator", denominator: "parts" }],
          [160, 190],
        ),
      ),
      withCondition(
        "notation == 1",
        mathRowNode(
          [
            { type: "value", value: "wholePart", when: "wholePart > 0 || remaining == 0" },
            { type: "literal", text: " ", when: "wholePart > 0 && remaining > 0" },
            {
              type: "fraction",
              numerator: "remaining",
              denominator: "parts",
              when: "remaining > 0",
            },
          ],
          [160, 190],
        ),
      ),
      withCondition(
        "notation == 2",
        mathRowNode(
          [
            { type: "fraction", numerator: "numerator", denominator: "parts" },
            { type: "label", key: "equals" },
            { type: "fraction", numerator: "numerator * factor", denominator: "parts * factor" },
          ],
          [160, 190],
        ),
      ),
    ].map(onlyInWorkedExample),
    answerBlankNode([160, 202], 80),
  ],
  "school primary fractions fraction strips circles area grid equivalent improper mixed numbers shaded parts",
);

/**
 * The order here is the order in which the list hands on its templates.
 */
export const numberFigures: readonly DrawingTemplate[] = [numberLines, fractionModels];
