/*
 * Puts one sample recipe through validateDrawingTemplate again and again, with some top-level
 * fields replaced each time, and compares either the exact refusal or the returned copy. Small
 * builders make the replacements, and several cases come in pairs that stand on both sides of a
 * limit. The last test looks at the returned object itself: it must be detached from its input and
 * frozen.
 */
import { expect, test } from "vitest";
import { sampleTemplate } from "../figureFixture.ts";
import { validateDrawingTemplate } from "./validateDrawingTemplate.ts";

const { parameters, values } = sampleTemplate;
const [length] = parameters;
/**
 * Changes the first parameter and keeps the others behind it, so that a case can also point a rule
 * at a later parameter.
 */
const parameter = (changes: object) => ({
  parameters: [{ ...length, ...changes }, ...parameters.slice(1)],
});
const node = (changes: object) => ({ nodes: [changes] });
/**
 * nest(2) is ["-", ["-", 1]], with the number at depth 2. So 32 levels put it at depth 32, the
 * deepest allowed, and 33 go one too far.
 */
const nest = (levels: number): unknown => (levels === 0 ? 1 : ["-", nest(levels - 1)]);
/**
 * The innermost group holds an empty list, and that list counts as a level: groups(8) ends with a
 * list at depth 8, groups(9) with one at depth 9, which is refused although nothing is in it.
 */
const groups = (levels: number): readonly object[] =>
  levels === 0 ? [] : [{ type: "group", at: [0, 0], nodes: groups(levels - 1) }];
const loop = (index: string, nodes: readonly object[]) => ({
  type: "repeat",
  index,
  from: 0,
  to: 3,
  nodes,
});
/**
 * The index is visible in `point` but not in a baseline, which one of the cases relies on.
 */
const curve = { type: "sample", index: "u", from: 0, to: 1, samples: 9, point: ["u", 0] };
/** Each node counts 20: itself, its condition, a coordinate, and a sum of 16. */
const budget = (count: number) => ({
  values: {},
  nodes: Array.from({ length: count }, () => ({
    type: "snap",
    when: 1,
    points: [[0, ["+", ...Array(16).fill(1)]]],
  })),
});

// The third entry is the refusal without its common prefix, or undefined where the recipe must
// pass. In the budget cases 200 nodes cost 200 × 20 = 4000, exactly what is allowed, and node 201
// finds nothing left.
test.each<[string, object, string | undefined]>([
  ["nothing wrong", {}, undefined],
  ["a key of its own", { author: "me" }, "unknown field"],
  ["a key of another node", node({ type: "snap", points: [[0, 0]], key: "rod" }), "unknown field"],
  ["another schema", { schemaVersion: 2 }, "unsupported schema version"],
  ["half a version", { version: 1.5 }, "invalid version"],
  ["a version as text", { version: "1" }, "expected a finite number"],
  ["a blank name", { name: "   " }, "name and field are required"],
  ["a name that objects have", { key: "constructor" }, "invalid name"],
  ["a class instance", { viewport: new Date() }, "expected a plain object"],
  ["a flat viewport", { viewport: { width: 10000, height: 0 } }, "invalid viewport"],
  [
    "half a whole number",
    parameter({ value: 52.5, step: 1 }),
    "integer parameter requires integer bounds/default",
  ],
  ["no step", parameter({ step: 0 }), "invalid parameter step"],
  ["a rule about itself", parameter({ showWhen: { parameter: "length", atLeast: 1 } }), undefined],
  [
    "a rule about a later one",
    parameter({ showWhen: { parameter: "count", atLeast: 1 } }),
    "unknown control parameter",
  ],
  ["a reserved value", { values: { ...values, scale: 1 } }, "duplicate or reserved value: scale"],
  ["a value before its use", { values: { ...values, b: ["+", "a", 1], a: 1 } }, "unknown value: a"],
  [
    "a name that no scope has",
    node({ type: "snap", points: [["toString", 0]] }),
    "unknown value: toString",
  ],
  ["32 levels", { values: { ...values, deep: nest(32) } }, undefined],
  ["33 levels", { values: { ...values, deep: nest(33) } }, "expression limit exceeded"],
  ["8 groups", { nodes: groups(8) }, undefined],
  ["9 groups", { nodes: groups(9) }, "node nesting limit exceeded"],
  ["4000 elements", budget(200), undefined],
  ["one more", budget(201), "node limit exceeded"],
  [
    "an operator that objects have",
    { values: { ...values, a: ["toString", 1] } },
    "unsupported expression or arity",
  ],
  [
    "the length of a sum",
    { values: { ...values, a: ["text-length", ["+", 1, 2]] } },
    "expected a bounded string",
  ],
  [
    "an index hidden by another",
    node(loop("i", [loop("i", [])])),
    "repeat index must have its own name",
  ],
  ["the same index side by side", { nodes: [loop("i", []), loop("i", [])] }, undefined],
  ["a base line that follows the curve", node({ ...curve, baseline: "u" }), "unknown value: u"],
  ["a point alone", node({ type: "polyline", points: [[0, 0]] }), "invalid array length"],
  [
    "a filled label",
    node({ type: "label", key: "rod", at: [0, 0], style: { fill: true } }),
    "style requires a path node",
  ],
  ["too opaque", node({ ...curve, style: { fillOpacity: 1.2 } }), "invalid fill opacity"],
  ["a picture", node({ type: "image" }), "unsupported node"],
  [
    "a long description",
    { values: {}, nodes: [], description: "x".repeat(513) },
    "expected a bounded string",
  ],
])("a recipe with %s", (_, changes, reason) => {
  const validate = () => validateDrawingTemplate({ ...sampleTemplate, ...changes });
  // Given an Error, toThrow compares the whole message; a string would already match a part of it.
  if (reason) expect(validate).toThrow(new Error(`Invalid drawing template: ${reason}`));
  else expect(validate()).toEqual({ ...sampleTemplate, ...changes });
});

test("what is registered can't be changed any more", () => {
  // The clone keeps the change made below out of the fixture that the other cases share.
  const recipe = structuredClone(sampleTemplate);
  const template = validateDrawingTemplate(recipe);
  Object.assign(recipe.labels[0] as object, { value: "changed" });
  expect(template.labels[0]?.value).toBe("L");
  expect(Object.isFrozen(template.nodes[0]) && Object.isFrozen(template.viewport)).toBe(true);
});
