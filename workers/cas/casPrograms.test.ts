import { beforeAll, expect, test } from "vitest";
import type { CasBlocks, CasRequest } from "../../renderer/cas/types.ts";
import { modelFactory } from "../../renderer/model/modelFactory.ts";
import type { Block, EditorModel } from "../../renderer/model/types.ts";
import { CasRequestProcessor } from "./CasRequestProcessor.ts";
import { createCasConverter } from "./casConverter.ts";
import type { PythonRunner } from "./PythonRunner.ts";
import { startPython } from "./testPython.ts";

const { createTextBlock, createSingleBlock, createComposite } = modelFactory;

let runner: PythonRunner;
let processor: CasRequestProcessor;

beforeAll(async () => {
  runner = await startPython();
  processor = new CasRequestProcessor(
    runner,
    createCasConverter({
      constantTextFuncs: ["sin", "cos", "log", "ln", "positive", "KroneckerDelta"],
      symbolLatexNames: { alpha: "𝛼" },
    }),
  );
}, 180_000);

type Part = string | Block;

/** Brackets are blocks of their own, as in the editor. */
function math(...parts: readonly Part[]): CasBlocks {
  return parts.flatMap((part) =>
    typeof part === "string"
      ? part
          .split(/([(){}]|\\(?:left|right)(?:\||\\\w+))/)
          .filter(Boolean)
          .map((text) => (/^[\\(){}]/.test(text) ? createSingleBlock(text) : createTextBlock(text)))
      : [part],
  );
}

function composite(command: string, elements: Record<string, Part | readonly Part[]> = {}): Block {
  const editors = Object.entries(elements).map(([key, parts]): [string, EditorModel] => [
    key,
    modelFactory.createEditorWithSingleLineBlocks(math(...[parts].flat())),
  ]);
  return { ...createComposite(command), elements: Object.fromEntries(editors) };
}

const power = (value: Part) => composite("\\power", { powerValue: value });
const index = (value: Part) => composite("\\index", { indexValue: value });
const frac = (value: Part, sub1: Part) => composite("\\frac", { value, sub1 });
const arrow = composite("\\rightarrow");

function matrix(rows: readonly (readonly Part[])[], command = "\\matrix"): Block {
  const cells = rows.flatMap((row, r) => row.map((cell, c) => [`${r}_${c}`, cell]));
  const table = composite(command, Object.fromEntries(cells));
  return { ...table, row: rows.length, column: rows[0]?.length } as Block;
}

/** What SymPy calls the result. */
async function run(type: string, expr: CasBlocks, options: object = {}): Promise<string> {
  let log = "";
  await processor.process({ type, expr, ...options } as CasRequest, (text) => {
    log += text;
  });
  return /Output Expr Str: {2}(.*)/.exec(log)?.[1] ?? log;
}

const x = math("x");

test.each<[string, CasBlocks, object, string]>([
  ["simplify", math("1/2x+x"), {}, "3*x/2"],
  ["simplify", math(frac("1", "3"), "−2⋅3"), {}, "-17/3"],
  ["expand", math("(x+1)", power("2")), {}, "x**2 + 2*x + 1"],
  ["factor", math("x", power("2"), "-1"), {}, "(x - 1)*(x + 1)"],
  ["substitute", math("x+1"), { from: x, to: math("y") }, "y + 1"],
  ["substitute", math("5"), { from: x, to: math("y") }, "5"],
  ["differentiate", math("x", power("2"), "=y"), { variable: x }, "Eq(2*x, 0)"],
  ["differentiate", math(composite("\\sin"), "2x", power("2")), { variable: x }, "4*x*cos(2*x**2)"],
  ["integrate", math(frac("1", "x")), { variable: x }, "log(x)"],
  ["simplify", math(composite("\\int", { to: "0", from: "1" }), "2xdx"), {}, "1"],
  ["simplify", math(composite("\\int"), frac("dx", "x")), {}, "log(x)"],
  ["simplify", math(composite("\\int"), composite("\\int"), "xdxdy"), {}, "x**2*y/2"],
  ["limit", math(frac("sin(x)", "x")), { variable: x, to: math("0") }, "1"],
  ["limit", math(frac("1", "x")), { variable: x, to: math("0", power("-")) }, "-oo"],
  ["simplify", math(composite("\\lim", { to: ["x", arrow, "∞"] }), frac("x+1", "x")), {}, "1"],
  ["sum", math("n", power("2")), { variable: math("n"), from: math("0"), to: math("10") }, "385"],
  ["simplify", math(composite("\\sum", { to: "i=1", from: "n" }), "i+1"), {}, "n**2/2 + n/2 + 1"],
  ["simplify", math("i", power("2")), {}, "-1"],
  ["simplify", math("KroneckerDelta(i,i)"), {}, "1"],
  ["solve", math("x", power("2"), "=4"), { variable: x }, "[-2, 2]"],
  ["solve", math("x=1"), { variable: x }, "1"],
  ["solve", math("{x+y=2,x-y=0}"), { variable: math("{x,y}") }, "{x: 1, y: 1}"],
  ["solve", math(matrix([["x+y=z"], ["x-y=0"]])), { assumptions: [math("z=4")] }, "{x: 2, y: 2}"],
  ["refine", math("\\left|x\\right|+|y|"), { assumption: math("x⩾0") }, "x + Abs(y)"],
  [
    "refine",
    math(composite("\\sqrt", { value: ["x", power("2")] })),
    { assumption: math("positive(x)") },
    "x",
  ],
  ["ask", math("positive(x)"), { assumptions: [math("x>0"), [], math("y=2")] }, "True"],
  [
    "matrix-determinant",
    math(
      matrix([
        ["a", "b"],
        ["c", "d"],
      ]),
    ),
    {},
    "a*d - b*c",
  ],
  ["matrix-inverse", math(matrix([["2"]])), {}, "Matrix([[1/2]])"],
  [
    "matrix-rref",
    math(
      matrix([
        ["1", "2"],
        ["2", "4"],
      ]),
    ),
    {},
    "Matrix([[1, 2], [0, 0]])",
  ],
  [
    "simplify",
    math(
      matrix([
        ["1", "1"],
        ["0", "1"],
      ]),
      power("3"),
    ),
    {},
    "Matrix([[1, 3], [0, 1]])",
  ],
  ["simplify", math("5!-C", index("1"), "+C", index("1")), {}, "120"],
  ["simplify", math("S+Q+N+E+I-S"), {}, "E + I + N + Q"],
  ["simplify", math("e+π"), { assumptions: [math("e=variable")] }, "e + pi"],
  ["simplify", math("{1,2}∩{2}∪∅"), {}, "{2}"],
])("%s %#", async (type, expr, options, expected) => {
  expect(await run(type, expr, options)).toBe(expected);
});
