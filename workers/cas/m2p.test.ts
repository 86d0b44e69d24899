// What generated programs look like, and what is refused; casPrograms.test.ts runs them.
import { expect, test } from "vitest";
import type { CasBlocks } from "../../renderer/cas/types.ts";
import { decimalComma } from "../../renderer/model/records/decimalComma.ts";
import { ProgramConverter } from "./m2p.ts";
import { composite, frac, index, math, matrix, power } from "./mathFixture.ts";

/**
 * All tests share this converter, also after a refusal, so anything that one conversion left
 * behind could show up in the next.
 */
const m2p = new ProgramConverter();
const simplify = (expr: CasBlocks) => m2p.convert({ type: "simplify", expr });
const x = math("x");
const arrow = (value: string) => composite("\\overrightarrow", { value });

// The whole text is compared, blank lines and labels included, so a change to the frame of the
// program has to be repeated here. The letter y occurs only in `to` and must be declared all the
// same.
test("a program declares its symbols, runs the operation and dumps the result", () => {
  expect(m2p.convert({ type: "substitute", expr: math("x+1"), from: x, to: math("y") })).toBe(
    `x = Symbol('x')
y = Symbol('y')
oriExpr = x+1
expr = __realRoots(___tvSubstitute(oriExpr, x, y))

___tvRequireValue(expr)
print('Input Tree: ',srepr(oriExpr))
print('Output Tree: ',srepr(expr))
print('Input Expr Str: ',str(oriExpr))
print('Output Expr Str: ',str(expr))

rootDic = ___tvSympyExprDump(expr)
json.dumps(rootDic)
`,
  );
});

test("assumptions become a block of their own, unless all are empty", () => {
  const request = { type: "simplify", expr: x } as const;
  expect(m2p.convert({ ...request, assumptions: [[], []] })).not.toContain("assuming");
  // The empty assumption in the middle is dropped without a gap in the list. An inequality is
  // moved to one side, so z ⩽ 1 becomes "z − 1 is nonpositive", while an equation stays as it is.
  // The letter z needs its declaration although the expression doesn't have it, and the operation
  // is indented because it runs inside the block.
  const program = m2p.convert({ ...request, assumptions: [math("y=2"), [], math("z⩽1")] });
  expect(program).toContain("___tvAssumptions = [Eq(y,2), Q.nonpositive((z)-(1))]");
  expect(program).toContain("z = Symbol('z')");
  expect(program).toContain("):\n    expr = simplify(oriExpr)\n");
});

// Each row has what is typed and the Python expected for it. A chain such as a<b≤c is split into
// two comparisons joined by And, since b belongs to both. Brackets behind a letter are a call in
// x(t), and then in x(t+1) beside it, but a product in a(-1). Leading zeros go, as Python refuses
// 007. Names that can't be used are spelled by the hexadecimal codes of their characters: S is
// u_53, and the dot over 𝛼 adds 64, 6f and 74, the letters of "dot".
test.each<readonly [expr: CasBlocks, written: string]>([
  [
    math("2x", power("2"), "+", composite("\\sin"), "(x)=0"),
    "Eq(2*((x)**(2))+trigonometric.sin(x),0)",
  ],
  [math("sin x+007"), "trigonometric.sin(x)+7"],
  [math(composite("\\log"), index("2"), "x"), "exponential.log(x,2)"],
  [math("a<b≤c∧d⇒e"), "Implies(And(And(Lt(a,b),Le(b,c)),d),S.Exp1)"],
  [math("{x∈ℝ|x>0}"), "ConditionSet(x,Gt(x,0),S.Reals)"],
  [math(frac(["d", power("2")], ["dx", power("2")]), "xy+1"), "diff(x*y,x,2)+1"],
  [math("xy′−y'"), "x*yprime-yprime"],
  [math("2x(t)+x(t+1)-V(r)"), "2*Function('x')(t)+Function('x')(t+1)-Function('V')(r)"],
  [math("a(-1)", power("2"), "+b(-1)"), "a*(((-1))**(2))+b*(-1)"],
  [math("{a(1)+b=3,a(2)+b=5}"), "FiniteSet(Eq(a*(1)+b,3),Eq(a*(2)+b,5))"],
  [math("2theta-d/dx x^2+7!!"), "2*u_1d703-diff(((x)**(2)),x,1)+factorial2(7)"],
  [math("3×", arrow("a"), "-", frac([arrow("F")], "m")), "3*avec-((Fvec)*((m)**(-1)))"],
  // Names that the program needs itself, and letters that Python doesn't know
  [math("SQ𝛼"), "u_53*u_51*u_1d6fc"],
  [
    math(composite("\\dot", { value: "𝛼" }), "+", composite("\\dot", { value: "x" })),
    "u_1d6fc_64_6f_74+xdot",
  ],
])("writes %#", (expr, written) => {
  // The line breaks on both sides pin the whole line, so nothing may follow the expected
  // expression unnoticed.
  expect(simplify(expr)).toContain(`\noriExpr = ${written}\n`);
});

// What could be read in two ways is refused instead of guessed: f(x+1) alone may be a call or a
// product, whereas x(t+1) passes above next to x(t). Likewise a number times a vector is written,
// but a product of two vectors isn't, even with a factor and brackets between them.
test.each<readonly [expr: CasBlocks, message: string]>([
  [math("1.2.3"), 'Unexpected "." character'],
  [math(`250${decimalComma}000⋅`, frac("0.05", "2")), `Unclear comma:250${decimalComma}000`],
  [math("x±1"), "Unsupported operation:±"],
  [math("x**2"), "Unsupported operation:**"],
  [math("12.5%⋅80"), "Unsupported operation:%"],
  [math(arrow("a"), "×", arrow("b")), "Product of vectors"],
  [math("W=", arrow("F"), "⋅2(", arrow("s"), "-", arrow("r"), ")"), "Product of vectors"],
  [math(" "), "There is nothing to compute with"],
  [math("x→1"), "Unsupported relation:→"],
  [math("x,y"), "Unsupported Token"],
  [math("f(x+1)"), "Unclear product:f(…)"],
  [math("F(2)-F(0)"), "Unclear product:F(…)"],
  [math("v(2)-v(1)"), "Unclear product:v(…)"],
  [math("g(f(x))"), "Unclear product:g(…)"],
  [math("f", power("(2)")), "Unclear exponent:(2)"],
  [math("x", power("T"), "Ax"), "Unclear transpose"],
  [math(composite("\\overline", { value: ["x", power("2")] })), "Unclear bar"],
  [math(composite("\\sum", { to: "k=1", from: "3" }), "1+k+1"), "Unclear argument:∑"],
  [math("2.5e-3x"), "Unclear number:2.5e-3"],
  [math("f", power("-1"), "(x)"), "Unclear product:f(…)"],
  [math("f'(x)"), "Unclear product:f′(…)"],
  [math("gamma x"), "Unclear argument:gamma"],
  [math("xcos"), "Unexpected end input"],
  [math("x", composite("\\not", { value: "<" }), "3"), unsupported("blocks[1]", "\\not")],
  [math("x)"), "Umatched bracket found"],
  [math("(x"), "End input unexpected"],
  [math("sin(x"), "Unexpected end input for parsing arugments"],
  [math("sin"), "Unexpected end input"],
  [math("x|y"), "Unexpected set-builder separator outside a set"],
  [math("!"), "Factorial requires a previous expression"],
  [math(power("2")), "Missing base for power"],
  [math("LeviCivita(x)=", "="), 'One side of "=" is empty'],
  [math(composite("\\int"), "x"), 'An integral needs its variable, such as "dx", at the end'],
  [math(frac("dy", "dx")), "Unknown derivative"],
  [math(frac("d", "dt"), "c=-kc"), "Unknown derivative"],
  [math("a(t)=", frac("d", "dt"), "v"), "Unknown derivative"],
  [math(composite("\\rightarrow")), "\\rightarrow notation is not supported for CAS computation"],
  [
    math(matrix(["1"], [frac("1", composite("\\image"))])),
    unsupported("matrix[1,0].1_0.lines[0].blocks[0].sub1.lines[0].blocks[0]", "\\image"),
  ],
])("refuses %#", (expr, message) => {
  // An error object makes the whole message count, where a string would also match a part of it.
  // The call is wrapped in a function so that expect can catch what it throws.
  expect(() => simplify(expr)).toThrow(new Error(message));
});

// As a product, x(3)=6 would give x = 2; as the value of a function, it says nothing of the kind.
test("solved for its own letter, the value of a function may be a product", () => {
  const solve = () => m2p.convert({ type: "solve", expr: math("x(3)=6"), variable: x });
  expect(solve).toThrow("Unclear product:x(…)");
});

// In a hash that multiplies by 31, "ab" gives 97·31 + 98 = 3105 and "bC" gives 98·31 + 67 = 3105.
// Under one name, the difference of the two variables would cancel to 0.
test("two subscripts with the same hash stay two variables", () => {
  const [, expression = ""] =
    /oriExpr = (.*)/.exec(simplify(math("x", index("ab"), "-x", index("bC")))) ?? [];
  // The two names stand on either side of the minus sign. Equal names leave one entry in the set,
  // and so does a program without the expression, so both cases fail.
  expect(new Set(expression.split("-")).size).toBe(2);
});

/**
 * The path leads from the outermost block to the refused one; matrix[1,0] is the second row and
 * first column, counted from 0.
 */
function unsupported(path: string, text: string): string {
  return `Unsupported Tolvane block for SymPy conversion at ${path}: text="${text}", type="composite"`;
}
