/*
 * Provides three school drawings: bars for word problems, rows and columns for multiplication, and
 * counters or blocks for numbers. Each works out a unit size or a count from its parameters, then
 * repeats one small shape with an index that sets its position. These positions rely on the end of
 * a repeat being left out, so a count of 3 from 0 uses 0, 1 and 2. Answers are wrapped in
 * onlyInWorkedExample, and answerBlankNode marks where the pupil's answer goes. The kind numbers
 * follow the order of the choices, so reordering the choices changes what is drawn.
 */
import type { DrawingTemplate } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  answerBlankNode,
  lessonPresetParameter,
  onlyInWorkedExample,
  textNode,
} from "../../kit/lessonPreset.ts";
import {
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
 * With 3 and 2 units the part–whole bar has units 46 wide: the first part spans 55 to 193 and the
 * second goes on to 285. In the other kinds the longer bar fills the 230, so a unit is about 76.7
 * wide and the difference arrow runs from about 208 to 285. Equal bars get no arrow, as it would
 * have no length, but worked mode still writes 0. The caption gap is divided by a different scale
 * for each text so that both move equally far. Used directly in map, onlyInWorkedExample is also
 * handed the index, so a second parameter there would receive it.
 */
const tapeModels = defineTemplate(
  "tape-models",
  "Tape and bar models",
  "Mathematics",
  "Part–whole, comparison and ratio bars share one unit length. Unit value is given; worked mode shows the resulting totals and difference. Worksheet mode retains the bars and given unit value.",
  [
    choiceParameter("kind", "Problem model", ["Part–whole", "Comparison", "Ratio"]),
    numberParameter("a", "Units in first part/bar", 1, 8, 3, 1),
    numberParameter("b", "Units in second part/bar", 1, 8, 2, 1),
    numberParameter("unitValue", "Value of each unit", 1, 20, 5),
    lessonPresetParameter,
  ],
  [
    labelDefinition("a", "A", "First part/bar"),
    labelDefinition("b", "B", "Second part/bar"),
    textLabelDefinition("unit", "Each unit", "Given unit caption"),
    labelDefinition("ratio", ":", "Ratio separator"),
  ],
  {
    total: "a + b",
    unitWidth: "230 / (kind == 0 ? total : max(a, b))",
    ax: 55,
    // In one bar the second part continues the first.
    bx: "kind == 0 ? 55 + a * unitWidth : 55",
    by: "kind == 0 ? 80 : 135",
    unitCaptionY: "kind == 0 ? 130 : 18",
    unitCaptionGap: "kind == 0 ? 32 * max(textScale, captionScale) : 0",
  },
  [
    repeatNode("unitA", 0, "a", [
      filledStyle(rectangleNode("ax + unitA * unitWidth", 80, "unitWidth", 28), 0.18),
    ]),
    repeatNode("unitB", 0, "b", [rectangleNode("bx + unitB * unitWidth", "by", "unitWidth", 28)]),
    ...nodesWhen(
      "kind == 0",
      labelNode("a", ["ax + 0.5 * a * unitWidth", 130], [0, 0], "middle", true),
      labelNode("b", ["bx + 0.5 * b * unitWidth", 130], [0, 0], "middle", true),
    ),
    ...nodesWhen(
      "kind > 0",
      labelNode("a", ["ax", 94], [-18, 3], "end"),
      labelNode("b", ["ax", "by + 14"], [-18, 3], "end"),
    ),
    onlyInWorkedExample(textNode("a * unitValue", ["ax + 0.5 * a * unitWidth", 68])),
    onlyInWorkedExample(textNode("b * unitValue", ["bx + 0.5 * b * unitWidth", "by - 8"])),
    ...nodesWhen(
      "kind == 0",
      polylineNode([55, 52], [55, 44], [285, 44], [285, 52]),
      onlyInWorkedExample(textNode("total * unitValue", [170, 31])),
    ),
    ...nodesWhen(
      "kind == 1 && a != b",
      arrowNode(["ax + min(a, b) * unitWidth", 185], [285, 185], true),
    ),
    ...nodesWhen(
      "kind == 1",
      onlyInWorkedExample(
        textNode("abs(a - b) * unitValue", ["ax + 0.5 * (a + b) * unitWidth", 206]),
      ),
    ),
    ...nodesWhen(
      "kind == 2",
      ...[
        textNode("a", [140, 199]),
        labelNode("ratio", [160, 199], [0, 0], "middle", true),
        textNode("b", [180, 199]),
      ].map(onlyInWorkedExample),
    ),
    labelNode("unit", [138, "unitCaptionY"], [0, "unitCaptionGap / captionScale"], "end", true),
    textNode("unitValue", [172, "unitCaptionY"], "", [0, "unitCaptionGap / textScale"]),
    answerBlankNode([255, 210], 60),
  ],
  "school bar tape diagram part whole comparison ratios percentages word problems Singapore",
);

/**
 * One size for both directions keeps the cells square. For 4 rows of 6 the limit of 25 wins,
 * giving a 150 by 100 grid with its corner at (85, 55); for 8 rows of 10 the height wins with 125
 * / 8, about 15.6. The dots shrink with the cells once a fifth of the size is below 4. The split
 * can exceed the number of columns, so partition is capped, and then the whole grid takes the
 * darker fill. The counts appear beside the grid and again in the sum below it.
 */
const arraysAndAreas = defineTemplate(
  "arrays-area",
  "Arrays and area models",
  "Mathematics",
  "Equal rows and columns as dots, a unit grid or a partitioned rectangle. A common unit size preserves the multiplication model. Worksheet mode hides the product while retaining row/column counts.",
  [
    choiceParameter("kind", "Representation", [
      "Dot array",
      "Unit-square area",
      "Partitioned area",
    ]),
    numberParameter("rows", "Rows", 1, 8, 4, 1),
    numberParameter("columns", "Columns", 1, 10, 6, 1),
    ...shownFor("kind", [2], numberParameter("split", "First partition columns", 1, 9, 2, 1)),
    lessonPresetParameter,
  ],
  [
    labelDefinition("times", "×", "Multiplication sign"),
    labelDefinition("equals", "=", "Equality sign"),
  ],
  {
    size: "min(25, 220 / columns, 125 / rows)",
    width: "size * columns",
    height: "size * rows",
    left: "160 - width / 2",
    top: "105 - height / 2",
    partition: "min(columns, split)",
  },
  [
    repeatNode("row", 0, "rows", [
      repeatNode("column", 0, "columns", [
        withCondition(
          "kind == 0",
          filledStyle(
            circleNode(
              ["left + (column + 0.5) * size", "top + (row + 0.5) * size"],
              "min(4, size / 5)",
            ),
          ),
        ),
        withCondition(
          "kind > 0",
          filledStyle(
            rectangleNode("left + column * size", "top + row * size", "size", "size"),
            "kind == 2 && column < partition ? 0.25 : 0.03",
          ),
        ),
      ]),
    ]),
    textNode("rows", ["left - 19", 109]),
    textNode("columns", [160, "top - 14"]),
    textNode("rows", [110, 199]),
    labelNode("times", [135, 199], [0, 0], "middle", true),
    textNode("columns", [160, 199]),
    labelNode("equals", [185, 199], [0, 0], "middle", true),
    onlyInWorkedExample(textNode("rows * columns", [216, 199])),
    answerBlankNode([216, 201], 30),
  ],
  "school multiplication arrays rectangular area distributive property partition rows columns",
);

/**
 * Each key names a label and also a formula in the template below, so the same word fetches the
 * caption and the digit. Rename it in all three places. The x values roughly centre the text under
 * the blocks.
 */
const placeValueColumns = [
  { key: "hundreds", x: 70 },
  { key: "tens", x: 177 },
  { key: "ones", x: 270 },
];

/**
 * For 243 the digits are 2, 4 and 3. Groups are counted by rounding up: 18 counters in fives make
 * 4 groups, and the last holds min(5, 18 - 15) = 3. With no counters, max keeps one empty group
 * and avoids a division by zero. Twenty groups of two fill 5 rows, which narrows the row gap to
 * 27. In the ten frames, cell 13 is in the fourth column of the second frame, at (174, 115). The
 * blocks share the unit 3.2, so ten ones match a ten and ten tens match a hundred.
 */
const countingAndPlaceValue = defineTemplate(
  "counting-place-value",
  "Counting and place value",
  "Mathematics",
  "Two ten frames, grouped counters or base-ten hundreds/tens/ones. Counters and blocks preserve their counts. Worksheet mode hides the written total and place-value answers.",
  [
    choiceParameter("kind", "Representation", [
      "Ten frames",
      "Grouped counters",
      "Base-ten blocks",
    ]),
    ...shownFor("kind", [0], numberParameter("tenCount", "Counters in ten frames", 0, 20, 13, 1)),
    ...shownFor(
      "kind",
      [1],
      numberParameter("counterCount", "Grouped counters", 0, 40, 18, 1),
      numberParameter("groupSize", "Counters per group", 2, 10, 5, 1),
    ),
    ...shownFor("kind", [2], numberParameter("value", "Number represented", 0, 999, 243, 1)),
    lessonPresetParameter,
  ],
  [
    textLabelDefinition("hundreds", "Hundreds", "Hundreds caption"),
    textLabelDefinition("tens", "Tens", "Tens caption"),
    textLabelDefinition("ones", "Ones", "Ones caption"),
  ],
  {
    hundreds: "floor(value / 100)",
    tens: "floor(mod(value, 100) / 10)",
    ones: "mod(value, 10)",
    groups: "max(1, floor((counterCount + groupSize - 1) / groupSize))",
    groupWidth: "260 / min(4, groups)",
    groupRows: "floor((groups + 3) / 4)",
    groupGap: "min(38, 135 / groupRows)",
  },
  [
    withCondition(
      "kind == 0",
      repeatNode(
        "frameCell",
        0,
        20,
        [
          rectangleNode("fx", "fy", 43, 35),
          withCondition(
            "frameCell < tenCount",
            filledStyle(circleNode(["fx + 21.5", "fy + 17.5"], 9), 0.35),
          ),
        ],
        {
          fx: "45 + mod(frameCell, 5) * 43",
          fy: "30 + mod(floor(frameCell / 5), 2) * 35 + floor(frameCell / 10) * 85",
        },
      ),
    ),
    withCondition(
      "kind == 1",
      repeatNode(
        "groupIndex",
        0,
        "groups",
        [
          rectangleNode("gx", "gy", "groupWidth - 8", "groupGap - 5"),
          repeatNode("counter", 0, "min(groupSize, counterCount - groupIndex * groupSize)", [
            filledStyle(
              circleNode(
                [
                  "gx + 8 + mod(counter, 5) * (groupWidth - 22) / 5",
                  "gy + 7 + floor(counter / 5) * (groupGap - 20)",
                ],
                3,
              ),
            ),
          ]),
        ],
        {
          gx: "30 + mod(groupIndex, 4) * groupWidth",
          gy: "35 + floor(groupIndex / 4) * groupGap",
        },
      ),
    ),
    ...nodesWhen(
      "kind == 2",
      repeatNode(
        "hundred",
        0,
        "hundreds",
        [
          filledStyle(rectangleNode("hx", "hy", 32, 32), 0.08),
          repeatNode("grid", 1, 10, [
            polylineNode(["hx + 3.2 * grid", "hy"], ["hx + 3.2 * grid", "hy + 32"]),
            polylineNode(["hx", "hy + 3.2 * grid"], ["hx + 32", "hy + 3.2 * grid"]),
          ]),
        ],
        { hx: "18 + mod(hundred, 3) * 37", hy: "30 + floor(hundred / 3) * 38" },
      ),
      repeatNode("ten", 0, "tens", [
        rectangleNode("147 + 7 * ten", 70, 3.2, 32),
        repeatNode("tenTick", 1, 10, [
          polylineNode(
            ["147 + 7 * ten", "70 + 3.2 * tenTick"],
            ["150.2 + 7 * ten", "70 + 3.2 * tenTick"],
          ),
        ]),
      ]),
      repeatNode("one", 0, "ones", [
        filledStyle(
          rectangleNode("252 + mod(one, 3) * 13", "70 + floor(one / 3) * 13", 3.2, 3.2),
          0.12,
        ),
      ]),
      ...placeValueColumns.flatMap(({ key, x }) => [
        labelNode(key, [x, 160], [0, 0], "middle", true),
        onlyInWorkedExample(textNode(key, [x, 183])),
      ]),
    ),
    onlyInWorkedExample(
      textNode("kind == 0 ? tenCount : kind == 1 ? counterCount : value", [160, 211]),
    ),
    answerBlankNode([160, 213], 70),
  ],
  "kindergarten primary school counters ten frame five frame counting grouping base ten place value hundreds tens ones",
);

/**
 * The templates are private constants, so a new counting drawing has to be added here to be
 * exported.
 */
export const countingFigures: readonly DrawingTemplate[] = [
  tapeModels,
  arraysAndAreas,
  countingAndPlaceValue,
];
