/*
 * Feeds small hand-made dumps to one converter and compares the blocks that come out, mostly
 * flattened to a string. The helpers at the top build dump nodes; `show` converts a dump and
 * `write` spells its blocks out. That string leaves out styles and ids, so the tests about these
 * look at the blocks themselves. The vocabulary holds just a few names, and the expectations about
 * functions depend on them.
 */
import { expect, test } from "vitest";
import type { Block, EditorModel } from "../../../renderer/model/records/types.ts";
import { createP2m } from "./p2m.ts";
import type { DumpNode, PartialConversionOps } from "./types.ts";

// What real answers look like is tested with SymPy itself, in renderer/cas/casResults.test.ts.

const p2m = createP2m({
  constantTextFuncSet: new Set(["sin", "real"]),
  symbolLatexNames: { alpha: "𝛼", Chi: "Χ" },
});

const node = (func: string, ...args: readonly DumpNode[]): DumpNode => ({ func, args });
const symbol = (name: string): DumpNode => ({ func: "Symbol", name });
const int = (value: number): DumpNode => ({ func: "Integer", value: String(value) });
const func = (name: string, ...args: readonly DumpNode[]) => ({
  ...node("GenericFunc", ...args),
  name,
});
const [x, y] = [symbol("x"), symbol("y")];
const square = (base: DumpNode) => node("Pow", base, int(2));

/** Commands with their elements in braces. */
const write = (blocks: readonly Block[]): string =>
  blocks
    .map((block) => {
      // `write` and `content` call each other down to the innermost element. Elements come in the
      // order of their keys, so in \power-index{2}{i} the power stands before the index.
      if (block.type !== "composite") return block.text;
      return (
        block.text +
        Object.values(block.elements)
          .map((editor) => `{${content(editor)}}`)
          .join("")
      );
    })
    .join("");
const content = (editor: EditorModel | undefined) =>
  editor?.lines.map(({ blocks }) => write(blocks)).join("; ");

const show = (dump: DumpNode, ops?: PartialConversionOps) => write(p2m.convert(dump, ops));

test("terms and factors whose order nobody vouches for are ordered by kind", () => {
  const sum = node("Add", square(x), x, int(1));
  // The weights in a sum are 10600 for x, 10850 for its square and 32100 for the 1; the smallest
  // comes first.
  expect(show(sum)).toBe("x+x\\power-index{2}+1");
  expect(show(sum, { add: { order: false } })).toBe("x\\power-index{2}+x+1");
  expect(show({ ...sum, ordered: true })).toBe("x\\power-index{2}+x+1");
  expect(show(node("Mul", x, square(y), int(3)))).toBe("3xy\\power-index{2}");
  expect(show(node("Mul", int(-4), x, y))).toBe("-4xy");
  // The nested products become one. The signs of -2 and -1 cancel, and the 1 that remains is
  // dropped.
  expect(show(node("Mul", x, node("Mul", int(-2), node("Mul", int(-1), y))))).toBe("2xy");
});

test("a caller changes single options", () => {
  const ops = p2m.mergeWithDefault({ add: { order: false }, foo: {} } as PartialConversionOps);
  expect(ops.add).toEqual({ flatten: true, order: false });
  expect(ops).not.toHaveProperty("foo");

  const root = node("Pow", x, node("Rational", int(1), int(2)));
  expect(show(root)).toBe("\\sqrt{x}");
  expect(show(root, { pow: { halfToRootSquare: false } })).toBe("x\\power-index{\\frac{1}{2}}");
  expect(show(func("re", x), { reim: { gothic: true } })).toBe("ℜ(x)");
  const i = node("ImaginaryUnit");
  expect([show(i), show(i, { imaginaryUnit: { textStyle: true } })]).toEqual(["i", "\\text{i}"]);
});

test("units look as they were typed, and stand behind the letters", () => {
  // The quotes belong to the name: they tell the unit N from the variable N, which stays among the
  // letters.
  const factors = [symbol('"N"'), square(symbol('"kg"')), symbol("h"), symbol("N")];
  const upright = { units: new Set(['"N"', '"kg"']), constants: new Set(["h"]) };
  const force = { ...node("Mul", int(5), ...factors), ordered: true };
  const blocks = p2m.convert(force, { upright });
  expect(write(blocks)).toBe("5hN\u2009N\u2009kg\\power-index{2}");
  expect(blocks.map((block) => "style" in block && block.style?.mathType)).toContain("\\mathrm");
});

// Power and index may come in either order. A lone "hat" has no letter to sit on and stays a name,
// and so does a bar with nothing before it.
test.each([
  ["x12", "x\\power-index{12}"],
  ["x_i_j", "x\\power-index{i_j}"],
  ["a_i^2", "a\\power-index{2}{i}"],
  ["a^2_i", "a\\power-index{2}{i}"],
  ["a__2", "a\\power-index{2}"],
  ["alphahat_n", "\\small-hat{𝛼}\\power-index{n}"],
  ["xdothat", "\\small-hat{\\dot{x}}"],
  ["xddot", "\\ddot{x}"],
  ["hat", "hat"],
  ["xnorm", "\\left|x\\right|"],
  ["Rho", "P"],
  ['x|{"lines":[{"blocks":[{"text":"k+1"}]}]}', "x\\power-index{k+1}"],
  ["x|y", "x\\power-index{y}"],
  ["|x", "|x"],
])("the name %s is written %s", (name, written) => {
  expect(show(symbol(name))).toBe(written);
});

// An entry in the vocabulary doesn't settle it: "real" is in the function set and "Chi" has a
// letter, yet both are written as upright names.
test("functions have the editor's command, a letter or an upright name", () => {
  const names = ["sin", "alpha", "g", "real", "erf", "Chi"];
  const written = names.map((name) => show(func(name, x)));
  expect(written).toEqual([
    "\\sin(x)",
    "𝛼(x)",
    "g(x)",
    "\\operatorname{real}(x)",
    "\\operatorname{erf}(x)",
    "\\operatorname{Chi}(x)",
  ]);
});

test("every record of a result has an id of its own", () => {
  const dump = node("Add", func("sin", x), node("Pow", y, node("Add", x, symbol("x_1"))));
  const ids = JSON.stringify([p2m.convert(dump), p2m.convert(dump)]).match(/"id":"[^"]+"/g) ?? [];
  // Without this, a pattern that matches nothing would pass the next check with 0 equal to 0.
  expect(ids.length).toBeGreaterThan(20);
  expect(new Set(ids).size).toBe(ids.length);
});

test("what can't be read fails as a whole", () => {
  const failures = [
    node("Add", x, func("jacobi", x, y)),
    node("ImageSet", x, node("Reals")),
    "5",
  ] as DumpNode[];
  const messages = [
    "not enough params",
    "must be lambda in ImageSet",
    "This isn't a result of SymPy",
  ];
  failures.forEach((dump, index) => {
    expect(() => p2m.convert(dump)).toThrow(messages[index]);
  });
});
