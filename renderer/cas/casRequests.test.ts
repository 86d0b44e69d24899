/*
 * Checks the logic around the panel and the worksheet rows by calling it directly, without drawing
 * anything or starting Python. The tables go from building requests and restoring the layout to
 * suggesting operations, reading worksheet rows, the terminal's history and the notes about
 * logarithms and constants. Most inputs start from the default field models and change only what
 * the case is about, so a changed default can alter results here.
 */
import { expect, test } from "vitest";
import { composite, frac, index, math, matrix, power } from "../../workers/cas/mathFixture.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { addAssumptions, buildCasRequest } from "./buildCasRequest.ts";
import { CasItemSubstituteFields, CasItemVariableFields } from "./CasItemFields.tsx";
import { casFieldModels } from "./casFieldModels.ts";
import type { CasItemBlock } from "./casItemBlock.ts";
import { casPanelLayout } from "./casPanelLayout.ts";
import { constantNote } from "./constantNote.ts";
import { logarithmNote } from "./logarithmNote.ts";
import { suggestCasRuns } from "./suggestCasRuns.ts";
import { sympyCommandHistory } from "./sympyCommandHistory.ts";
import type { CasBlocks, CasOperationType, CasRequest } from "./types.ts";

const expr = [modelFactory.createTextBlock("x")];
/**
 * The second spread wins, so a given text replaces the default of its own key and the other keys
 * keep theirs.
 */
const fieldsWith = (texts: Readonly<Record<string, string>>) => ({
  ...casFieldModels.createDefaults(),
  ...casFieldModels.fromTexts(texts),
});

// Each case empties one field, and expects either part of a request or the message that takes its
// place. "solve" does without its variable. The row of "product" empties the field of "sum" and
// still gets its own default 10, which shows that operations don't share their inputs.
test.each<readonly [type: CasOperationType, emptied: string, expected: object]>([
  ["solve", "solve.variable", { type: "solve", expr }],
  ["limit", "limit.to", { msg: "Limit requires both a variable and a target value." }],
  ["sum", "sum.to", { msg: "Sum requires variable, from, and to values." }],
  ["product", "sum.to", { to: [{ text: "10" }] }],
  ["refine", "refine.assumption", { msg: "Refine requires an assumption." }],
  ["integrate", "integrate.variable", { msg: "Integrate requires a variable." }],
  ["substitute", "substitute.from", { msg: "Substitute requires both From and To values." }],
])("%s without %s", (type, emptied, expected) => {
  expect(buildCasRequest(type, expr, fieldsWith({ [emptied]: "" }))).toMatchObject(expected);
});

test("every run takes the assumptions, one a line", () => {
  const fields = fieldsWith({ "global.assumptions": "x=2\n\ny=3" });
  const request = addAssumptions({ type: "factor", expr }, fields);
  // The blank line in the middle stays as an empty entry, so the position in the list is still
  // that of the line.
  expect(request.assumptions).toMatchObject([[{ text: "x=2" }], [], [{ text: "y=3" }]]);
});

test("an old or partial snapshot fills only what it has", () => {
  // Each value takes another way through `restore`: "left" isn't "floating" and becomes "right",
  // the height 0 gives way to 200, and the absent terminalVisible stays `false`.
  const layout = casPanelLayout.restore(casPanelLayout.createDefault(), {
    dockMode: "left",
    terminalHeight: 0,
    assumingVisible: true,
    fields: { "sum.to": "20", "sum.from": "1" },
    fieldModels: casFieldModels.fromTexts({ "sum.to": "30" }),
  });
  expect(layout).toMatchObject({
    dockMode: "right",
    terminalHeight: 200,
    terminalVisible: false,
    assumingVisible: true,
  });
  const read = (key: string) => casFieldModels.getBlocks(layout.fieldModels, key)[0]?.text;
  // "sum.to" is stored twice and the model's 30 beats the text's 20; "sum.from" has only its text
  // 1, which beats the default 0; "product.to" isn't stored and keeps its default 10.
  expect(["sum.to", "sum.from", "product.to"].map(read)).toEqual(["30", "1", "10"]);
});

test.each([
  ["past the right edge", { x: 1500, y: 200 }, { x: 300, y: 200 }],
  ["under the header bars", { x: 10, y: -40 }, { x: 10, y: 72 }],
])("a floating panel %s stays within the window", (_name, pos, expected) => {
  // Passed in place of the global window. The largest x is 1000 - 700 = 300, and the smallest y is
  // 72, the height of the header bars.
  const window = { innerWidth: 1000, innerHeight: 800 };
  const size = { x: 700, y: 500 };
  expect(casPanelLayout.keepInWindow({ pos, size }, window)).toEqual({ pos: expected, size });
});

/**
 * The subscript is a block of its own after the text. With a text of several characters it belongs
 * to the last one, so "=R" with "1" reads as =R₁.
 */
const letterWith = (letter: string, subscript: string) => [
  modelFactory.createTextBlock(letter),
  {
    ...modelFactory.createComposite("\\index"),
    elements: { indexValue: modelFactory.createOneTextEditor(subscript) },
  },
];

const hat = {
  ...modelFactory.createComposite("\\hat"),
  elements: { value: modelFactory.createOneTextEditor("I") },
};

// `chosen` is what the solve field holds, and `expr`, the letter x, is also its default. A chosen
// letter wins if the formula has it, subscript included: w₂ is taken from 3=x+w₂, but 3=x+w₁ falls
// back to x. A unit written as text doesn't count as a letter, even when it is the chosen one.
test.each<readonly [formula: string, blocks: CasBlocks, chosen: CasBlocks, label: string]>([
  ["in polar coordinates", [modelFactory.createTextBlock("rcosφ")], expr, "Differentiate by φ"],
  ["of physics", [modelFactory.createTextBlock("v=(s+a)(s-a)/t")], expr, "Solve for t"],
  ["with subscripts", [...letterWith("U", "1"), ...letterWith("=R", "1")], expr, "Solve for R₁"],
  [
    "with hats",
    [modelFactory.createTextBlock("j"), hat, letterWith("=R", "1")].flat(),
    expr,
    "Solve for I\u0302",
  ],
  ["with the chosen letter", letterWith("3=x+w", "2"), letterWith("w", "2"), "Solve for w₂"],
  [
    "with the letter on both sides",
    [modelFactory.createTextBlock("s=2(1-s)")],
    expr,
    "Solve for s",
  ],
  [
    "with a unit as text",
    math("35=xm", composite("\\text", { textValue: " W" })),
    math("W"),
    "Solve for x",
  ],
  ["of a slope", math(frac("d", ["dT", index("s")]), "h=PA"), expr, "Solve for h"],
  ["without the chosen letter", letterWith("3=x+w", "1"), letterWith("w", "2"), "Solve for x"],
  ["of a function", [modelFactory.createTextBlock("f(x)=x-4")], expr, "Solve f(x) = 0 for x"],
  ["of a quantity", [modelFactory.createTextBlock("y(t)=a-bt")], expr, "Solve for t"],
  ["with an area", math(composite("\\int", { to: "0", from: "b" }), "xdx=9"), expr, "Solve for b"],
  [
    "of a function with a subscript",
    math("f", index("1"), "(x)=x-4"),
    expr,
    "Solve f₁(x) = 0 for x",
  ],
  [
    "of a function with a word below",
    math(
      "f",
      composite("\\index", { indexValue: composite("\\text", { textValue: "neu" }) }),
      "(x)=x-4",
    ),
    expr,
    "Solve fₙₑᵤ(x) = 0 for x",
  ],
  ["of a recursion", math("x", index("1"), "=3x", index("1"), "-4"), expr, "Solve for x₁"],
  ["that looks like a function", math("E=tgh"), expr, "Solve for t"],
  [
    "with a determinant",
    math("3x=", { ...matrix(["2"]), ...{ bracket: "|" } }),
    expr,
    "Solve for x",
  ],
  ["of a value", [modelFactory.createTextBlock("T(2)=5-2a")], expr, "Solve for a"],
])("the variable of a formula %s", (_formula, blocks, chosen, label) => {
  const models = {
    ...casFieldModels.createDefaults(),
    "solve.variable": modelFactory.createEditorWithSingleLineBlocks(chosen),
  };
  // The label may stand anywhere among the suggestions; the next table checks which one comes
  // first.
  expect(suggestCasRuns(blocks, models).map((run) => run.label)).toContain(label);
});

test.each([
  [math("U", index("1"), "=R", index("1"), "I", index("1")), "Solve for R₁"],
  [math("x(x+1)=6"), "Solve for x"],
  [math("M=2+3="), "Simplify"],
  [math("P(X=2)=0.1+0.2"), "Simplify"],
  [math("P(B|A)=0.1+0.2"), "Simplify"],
  [math("n=", matrix(["1"], ["2"], ["3"]), "×", matrix(["3"], ["4"], ["7"]), "="), "Simplify"],
])("the likeliest operation comes first: %#", (blocks, label) => {
  expect(suggestCasRuns(blocks, casFieldModels.createDefaults())[0]?.label).toBe(label);
});

// An array counts as a matrix when brackets surround it, but as a system of equations when its
// rows hold equations. A determinant is a number, so its equation is one to solve.
test.each([
  [math("detA=", matrix(["1"])), true],
  [math("A", power("-1"), "=", matrix(["1"]), "="), true],
  [math("(", { ...matrix(["1", "2"]), text: "\\array" }, ")"), true],
  [math({ ...matrix(["x+y=1"], ["x=2"]), text: "\\array" }), false],
  [math(matrix(["2"]), matrix(["x"]), "=", matrix(["4"])), false],
  [math("0=", matrix(["x"])), false],
  [math(matrix(["1", "2"], ["3", "4"]), "x=b"), false],
  [math({ ...matrix(["x", "1"], ["1", "x"]), text: "\\vmatrix" }, "=2x"), false],
])("operations for matrices are offered: %#", (blocks, isOffered) => {
  const types = suggestCasRuns(blocks, casFieldModels.createDefaults()).map(({ type }) => type);
  // Both are compared at once because they exclude each other in these cases: where the inverse is
  // offered, solving isn't, and the other way round.
  expect([types.includes("matrix-inverse"), types.includes("solve")]).toEqual([
    isOffered,
    !isOffered,
  ]);
});

/**
 * Keys that aren't given have no editor at all, which is how the cases below leave out an
 * expression or a field.
 */
const row = (elements: Readonly<Record<string, string>>): CasItemBlock => ({
  ...modelFactory.createComposite("\\tvi-cas-item"),
  elements: Object.fromEntries(
    Object.entries(elements).map(([key, text]) => [key, modelFactory.createEditorWith(text)]),
  ),
});
/**
 * Taken from the component's own props, so the table accepts just the types that the component
 * does.
 */
type VariableType = ConstructorParameters<typeof CasItemVariableFields>[0]["type"];

test.each<readonly [VariableType, Readonly<Record<string, string>>, Partial<CasRequest> | string]>([
  ["solve", { vl1: "x" }, "Expression is empty"],
  ["solve", { value: "x" }, { type: "solve" }],
  ["refine", { value: "x" }, "Assumption is missing"],
  ["differentiate", { value: "x" }, "Variable is missing"],
  ["limit", { value: "x", vl1: "x" }, "Limit target is missing"],
  ["sum", { value: "x", vl1: "x", vl2: "1" }, "Bounds are missing"],
])("a worksheet row: %s of %o", (type, elements, expected) => {
  // The instance is created by hand and never drawn; `getRequest` works from the props alone.
  const fields = new CasItemVariableFields({
    type,
    mainBlock: row(elements),
    onRenderEditArea: () => null,
  });
  // A string in the table is short for an error with that message.
  const wanted = typeof expected === "string" ? { type: "info-error", msg: expected } : expected;
  expect(fields.getRequest()).toMatchObject(wanted);
});

// With neither expression nor fields, the message is about the fields, so they are checked before
// the expression.
test("an empty substitution misses its fields first", () => {
  const props = { type: "substitute", mainBlock: row({}), onRenderEditArea: () => null } as const;
  const { msg } = new CasItemSubstituteFields(props).getRequest() as { readonly msg?: string };
  expect(msg).toBe("From/To variable is missing");
});

test("the terminal's history keeps each line once, and drops five when it is full", () => {
  const lines = Array.from({ length: 55 }, (_, index) => `line ${index}`);
  expect(sympyCommandHistory.add(lines, "line 3")).toHaveLength(55);
  const full = sympyCommandHistory.add(lines, "new");
  expect([full.length, full[0], full.at(-1)]).toEqual([51, "line 5", "new"]);
  // Blank input returns the very same array, which `toBe` checks by identity.
  expect(sympyCommandHistory.add(lines, "  ")).toBe(lines);
});

// Each formula is split into two blocks, because what follows the word matters: "log" before a
// subscript has its base already, so there is nothing to tell.
test.each([
  ["log", "(x)=2", true],
  ["\\log", "x", true],
  ["log10(x)", "=2", false],
  ["log", "\\index", false],
  ["ln(x)", "=2", false],
])("of %s%s the base is told: %s", (first, second, isTold) => {
  const blocks = [first, second].map((text) => modelFactory.createTextBlock(text));
  expect(Boolean(logarithmNote(blocks))).toBe(isTold);
});

// The script decides: i² may be the imaginary unit, while i₁ is an ordinary name. A letter that
// the formula itself defines, as in "i=", isn't reported either.
test.each([
  ["P=i", power("2"), "R", true],
  ["P=i", index("1"), "R", false],
  ["i=", power("2"), "R", false],
  ["F=xsinx+e", power("x"), "", false],
])("in %s%o%s a constant is told: %s", (first, script, last, isTold) => {
  const expr = math(first, script, last);
  expect(Boolean(constantNote({ type: "simplify", expr }))).toBe(isTold);
  const assumptions = [math("i=variable")];
  // Runs for every row: an assumption about i silences the note where there was one, and causes
  // none where there wasn't.
  expect(constantNote({ type: "simplify", expr, assumptions })).toBe("");
});
