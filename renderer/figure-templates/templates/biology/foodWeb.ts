/*
 * Builds one drawing template that shows either a vertical food chain or a web of six organisms,
 * chosen by the parameter kind (0 or 1). Positions in the web are plain numbers worked out when
 * the module loads, while those in the chain are formula texts that depend on the template value
 * gap. The lists of organisms and links feed parameters, labels and nodes alike, so their keys
 * stay in step.
 */
import type { TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  numberParameter,
  shownFor,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import { lessonPresetParameter, onlyInWorkedExample } from "../../kit/lessonPreset.ts";
import {
  arrowNode,
  ellipseCubicNode,
  insideLabelNode,
  nodesWhen,
  polylineNode,
  rectangleNode,
  withCondition,
} from "../../kit/nodes.ts";

/**
 * The place in this list makes the label key (chain0 to chain4) and decides who drops out first:
 * with a count of 3 the chain ends at the frog.
 */
const chain = ["Grass", "Grasshopper", "Frog", "Snake", "Hawk"];

interface Organism {
  readonly key: string;
  readonly name: string;
  readonly x: number;
  readonly y: number;
}

const grass: Organism = { key: "producer", name: "Grass", x: 48, y: 105 };
const rabbit: Organism = { key: "rabbit", name: "Rabbit", x: 135, y: 45 };
const mouse: Organism = { key: "mouse", name: "Mouse", x: 135, y: 130 };
const snake: Organism = { key: "snake", name: "Snake", x: 229, y: 130 };
const hawk: Organism = { key: "hawk", name: "Hawk", x: 268, y: 45 };
const fungi: Organism = { key: "decomposer", name: "Fungi", x: 170, y: 193 };

const organisms = [grass, rabbit, mouse, snake, hawk, fungi];
/** From the eaten to the eater; figures store them by their place in this list. */
const links: readonly (readonly [Organism, Organism])[] = [
  [grass, rabbit],
  [grass, mouse],
  [rabbit, hawk],
  [mouse, snake],
  [snake, hawk],
  [grass, fungi],
  [hawk, fungi],
];

/**
 * Half axes shared by the drawn ellipses and the arrow ends. The detour in linkNodes has them
 * worked in by hand: 297 is 268 + 29 and 199 is 170 + 29.
 */
const [radiusX, radiusY] = [29, 15];

/** Between the rims of both ellipses. */
function linkNodes([source, target]: readonly [Organism, Organism]): readonly TemplateNode[] {
  // A straight arrow from hawk to fungi would run through the snake's ellipse.
  if (source === hawk && target === fungi) {
    // Past the others, by the right edge
    return [
      polylineNode([297, 45], [313, 45], [313, 193], [220, 193]),
      arrowNode([220, 193], [199, 193]),
    ];
  }
  const [dx, dy] = [target.x - source.x, target.y - source.y];
  // The share of the way between the centres that lies inside one ellipse; it serves both ends
  // because the ellipses are equal. From grass to rabbit, 87 / 29 = 3 and -60 / 15 = -4 give 1 /
  // 5, so the arrow runs from (65.4, 93) to (117.6, 57). Two organisms in one spot would give no
  // finite number.
  const rim = 1 / Math.hypot(dx / radiusX, dy / radiusY);
  return [
    arrowNode(
      [source.x + rim * dx, source.y + rim * dy],
      [target.x - rim * dx, target.y - rim * dy],
    ),
  ];
}

/**
 * Returns formula text, so callers may append a sum such as + 25 but not a product.
 */
const chainTop = (place: number) => `18 + ${place} * gap`;

/**
 * The chain fills the same height for each count: 4 organisms give a gap of 54.67 and tops from 18
 * to 182. An arrow needs the next organism to be shown as well, so the last box has none.
 */
export const foodWeb = defineTemplate(
  "food-web",
  "Food chains and webs",
  "Biology",
  "A three-to-five-organism chain or an editable six-organism food web. Arrows point from food/resource to the consumer, including transfer to decomposers. The presets illustrate energy transfers, not an energy cycle or population model. Worksheet mode leaves organism boxes blank.",
  [
    choiceParameter("kind", "Representation", ["Food chain", "Food web"]),
    ...shownFor("kind", [0], numberParameter("count", "Chain organisms", 3, 5, 4, 1)),
    ...shownFor(
      "kind",
      [1],
      ...links.map(([source, target], index) =>
        choiceParameter(
          `link${index}`,
          `${source.name} → ${target.name}`,
          ["Absent", "Present"],
          1,
        ),
      ),
    ),
    lessonPresetParameter,
  ],
  [
    ...shownFor(
      "kind",
      [0],
      ...chain.map((name, place) =>
        textLabelDefinition(`chain${place}`, name, `Chain organism ${place + 1}`),
      ),
    ),
    ...shownFor(
      "kind",
      [1],
      ...organisms.map(({ key, name }) => textLabelDefinition(key, name, `Web: ${name}`)),
    ),
  ],
  { gap: "164 / (count - 1)" },
  [
    ...chain.flatMap((_, place) =>
      nodesWhen(
        `kind == 0 && count > ${place}`,
        rectangleNode(95, chainTop(place), 130, 25),
        onlyInWorkedExample(insideLabelNode(`chain${place}`, [160, `${chainTop(place)} + 12.5`])),
        ...(place < chain.length - 1
          ? [
              withCondition(
                `count > ${place + 1}`,
                arrowNode([160, `${chainTop(place)} + 25`], [160, chainTop(place + 1)]),
              ),
            ]
          : []),
      ),
    ),
    ...links.flatMap((link, index) => nodesWhen(`kind && link${index}`, ...linkNodes(link))),
    ...organisms.flatMap(({ key, x, y }) =>
      nodesWhen(
        "kind",
        ellipseCubicNode(x, y, radiusX, radiusY),
        onlyInWorkedExample(insideLabelNode(key, [x, y])),
      ),
    ),
  ],
  "school biology ecology ecosystem energy food chain web producer consumer decomposer worksheet",
);
