// Runs whole requests with the real SymPy. The expected texts are what SymPy calls the results.
import { beforeAll, expect, test } from "vitest";
import { describeCasFailure } from "../../renderer/cas/casFailure.ts";
import type { CasRequest } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import { decimalComma } from "../../renderer/model/records/decimalComma.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import { CasRequestProcessor } from "./CasRequestProcessor.ts";
import { createCasConverter } from "./casConverter.ts";
import { composite, frac, index, math, matrix, power, sqrt } from "./mathFixture.ts";
import type { PythonRunner } from "./PythonRunner.ts";
import { startPython } from "./testPython.ts";

/**
 * Set once in beforeAll and shared by the tests in this file, so they all talk to one running
 * Python. What a test defines there through processRaw can outlive the call that defined it.
 */
let runner: PythonRunner;
let processor: CasRequestProcessor;

// Starting Python with the real SymPy takes far longer than a hook may normally last, so this one
// is given 180 000 ms, three minutes. If it fails, no test here has a processor.
beforeAll(async () => {
  runner = await startPython();
  // These names go only to the direction from Python to blocks. Requests such as positive(x) or
  // KroneckerDelta(i,i) are turned into Python without this list, so adding a name here changes
  // how answers are written, not how formulas are read.
  const constantTextFuncs = ["sin", "cos", "log", "ln", "positive", "KroneckerDelta"];
  const symbolLatexNames = { alpha: "𝛼" };
  processor = new CasRequestProcessor(
    runner,
    createCasConverter({ constantTextFuncs, symbolLatexNames }),
  );
}, 180_000);

/**
 * Takes the answer from the log and not from the returned blocks, because the expected texts are
 * SymPy's own notation. The log can come in several pieces, so they are joined and read only after
 * process has finished. A request that fails rejects here before the log is searched, which lets
 * the tests use rejects.toThrow on this call.
 */
async function run(request: CasRequest): Promise<string> {
  let log = "";
  await processor.process(request, (text) => {
    log += text;
  });
  // The pattern wants exactly two spaces after the colon and stops at the line's end, so a log
  // line "Output Expr Str:  3*x/2" gives "3*x/2". Without such a line the whole log comes back,
  // and the failed comparison then shows what was printed instead.
  return /Output Expr Str: {2}(.*)/.exec(log)?.[1] ?? log;
}

const x = math("x");
const n = math("n");
/**
 * The function as an operator block, unlike the letters "sin" typed in a text. It takes the whole
 * product behind it: followed by 2x², its slope is 4*x*cos(2*x**2).
 */
const sin = composite("\\sin");
/**
 * Brackets matter for fractions. 725/7 mod 10 is the remainder of the fraction, 725/7 − 100 =
 * 25/7. With "(mod 10)" the division is done modulo 10: 7 has the inverse 3, and 725⋅3 = 2175
 * leaves 5. A power of −1 is an inverse even without brackets: 12⋅5⁻¹ mod 13 is 12⋅8 = 96, which
 * leaves 5.
 */
const mod = composite("\\mod");
const arrow = composite("\\rightarrow");
/**
 * A letter with an arrow is a name of its own, "avec" in the results. Two of them between bars
 * side by side, |a||b|, must become two absolute values and not one around everything.
 */
const vector = (value: string) => composite("\\overrightarrow", { value });
/**
 * The line below makes this another letter than a plain I, which could be taken for something
 * else. Solving x times it = U has to give U/Iunderline.
 */
const underlined = composite("\\underline", { value: "I" });
/**
 * Without limits this is an indefinite integral. The dx may stand in a fraction, so dx/x gives
 * log(x), and two signs in a row pair with two differentials: xdxdy gives x**2*y/2.
 */
const int = composite("\\int");
/**
 * Mind the element names: "to" holds what stands below the sign and "from" what stands above it.
 * This is the sum from i=1 to n. Followed by i+1 it gives n**2/2 + n/2 + 1, so the 1 is added
 * once, after the sum, and not n times.
 */
const overI = composite("\\sum", { to: "i=1", from: "n" });
/**
 * Used together with twoColumns for a double sum over a with the subscript ij. Those two letters
 * must be read as two indices, as in "1,2", or the subtracted term wouldn't cancel. Of the four
 * terms, a[1, 1], a[2, 1] and a[2, 2] remain.
 */
const twoRows = composite("\\sum", { to: "i=1", from: "2" });
const twoColumns = composite("\\sum", { to: "j=1", from: "2" });
/**
 * The spread copies the matrix fixture and then replaces its text, so the text has to come last.
 * The second cells are empty: a brace whose rows have no conditions is a system of equations, here
 * with the solution x = 1, y = 1.
 */
const braced = { ...matrix(["x+y=2", ""], ["x-y=0", ""]), text: "\\cases" };
/**
 * The equations are cut at the equals sign, as when they are aligned in columns. The cells of a
 * row must be joined before they are read, since "=2" alone is no formula.
 */
const rows = { ...matrix(["x+y", "=2"], ["x-y", "=0"]), text: "\\array" };
/**
 * Here the second cells hold conditions, so the same kind of block is a function defined by cases.
 * For x = −3 the condition x>0 fails, the "otherwise" row counts, and −x gives 3.
 */
const piecewise = { ...matrix(["x", "x>0"], ["-x", "otherwise"]), text: "\\cases" };

/**
 * Limits for the area below |sin(5x)|, a curve with many corners. With u = 5x it runs to 100,
 * which is 31 whole arches of area 2 and a rest of about 2.611. That makes 62 + 1.862 = 63.862,
 * and a fifth of it is the expected 12.772.
 */
const from0To20 = composite("\\int", { to: "0", from: "20" });
/**
 * The degree of a root is in sub1. For real numbers the cube root of a negative number is negative
 * here, so a root of x−1 that equals −2 has the solution x = −7, while a principal complex root
 * would lose it.
 */
const cubeRoot = (value: string) => composite("\\sqrt", { value, sub1: "3" });
/**
 * A cube root has the sign of what stands below it, so the comparison with 0 depends only on
 * x⁵−x−1. Its single real zero, 1.167303978, is the bound expected there, and also the real
 * solution of x⁵ = x+1 in another case.
 */
const rootOfQuintic = composite("\\sqrt", { value: ["x", power("5"), "-x-1"], sub1: "3" });

/**
 * The block is read by what the request needs. In a formula it is the number 1⋅4 − 2⋅3 = −2, so
 * twice it plus 1 is −3. For a transpose it is the matrix inside the bars.
 */
const determinant = { ...matrix(["1", "2"], ["3", "4"]), text: "\\vmatrix" };
const row = matrix(["1", "2"]);
/**
 * The matrix in this exponent is zero when squared, so the series of e to its t-fold ends after
 * two terms: the unit matrix plus t times the matrix, which is [[1, t], [0, 1]]. A power taken
 * entry by entry would give something else.
 */
const exponent = composite("\\power", { powerValue: ["t", matrix(["0", "1"], ["0", "0"])] });
const square = matrix(["1", "2"], ["3", "4"]);
/**
 * Between two columns the dot is a scalar product, so this one with itself is 1 + 4 = 5. Bars
 * around a column mean its length: with the factor 2 inside them the result is 2*sqrt(5). With the
 * column 1, x the product is 1 + 2x, which is zero for x = −1/2.
 */
const column = matrix(["1"], ["2"]);
/**
 * A function, so that an unknown can stand in the corner. The value is twice the corner minus 3:
 * for x, setting it to zero gives 2x − 3 = 0 and so 3/2.
 */
const determinantOf = (corner: string) => ({
  ...matrix([corner, "1"], ["3", "2"]),
  text: "\\vmatrix",
});

/**
 * Guards the order of steps in a substitution. With n = 3 this is gcd(18, 36) = 18. If the letters
 * were first treated as a polynomial, the common divisor 2n would be taken and the result would be
 * 6.
 */
const commonDivisor = math("gcd(6n,4n", power("2"), ")");
/**
 * A subscript makes another letter, even of a constant: in 2e₁+e only e₁ is replaced by 3, and
 * Euler's number stays, which gives E + 6. In SymPy's names the subscript follows the letter as
 * JSON, as the case with y₁ shows.
 */
const one = index("1");
/**
 * The meaning of a bar depends on its surroundings. Next to a plain x that is integrated, it is a
 * constant called xBar. Over 2+i, or over a z in the same formula, it is the complex conjugate.
 * Over a last digit it repeats that digit: 0.1 with a barred 6 is 1/6, and adding 1 gives 7/6.
 */
const bar = (value: string) => composite("\\overline", { value });
/**
 * Terms that contain the sum's letter belong to it even behind a plus sign: k² + k gives 14 + 6 =
 * 20. In the sum of k, then 1, then another sum of k, the first one ends before the 1, so the
 * result is 6 + 1 + 6 = 13.
 */
const toThree = composite("\\sum", { to: "k=1", from: "3" });
/**
 * A limit reaches across plus and minus up to the equals sign. For x → 1 the side x² + 3x − 1
 * becomes 3, and y on the other side is left alone.
 */
const toOne = composite("\\lim", { to: ["x", arrow, "1"] });
/**
 * An index and a power on the same bracket. Behind square brackets they are the limits of an
 * antiderivative: x² between 1 and 3 is 9 − 1 = 8.
 */
const between = (indexValue: string, powerValue: string) =>
  composite("\\power-index", { indexValue, powerValue });

/**
 * Upright letters are units or names and must not mix with italic variables. In 3 km + 2 m + m the
 * last m is a variable, so nothing may be added up, and the upright ones appear in quotes in the
 * results. Equal units do combine: 25 °C + 5 °C + °C is 31 °C, however the degree sign is typed.
 */
const upright = (text: string) =>
  modelFactory.createTextBlock(text, { style: { mathType: "\\mathrm" } });

/**
 * The unknowns of the linear systems, while the letters of given and of the coefficients must stay
 * in the answer. The first of these requests names no variable at all and still has to be solved
 * for x and y, divided by a*d - b*c without separate cases for zero.
 */
const unknowns = matrix(["x"], ["y"]);
const given = matrix(["p"], ["q"]);

/**
 * The expected slope of a formula that defines a name by x². The name on the left becomes a
 * function of x, whether it was written f(x), y or y with a subscript. If y were taken for a
 * constant, its side would be 0 instead.
 */
const slopeOf = (name: string) => `Eq(Derivative(${name}(x), x), 2*x)`;

/**
 * Results are compared character for character, so the order of terms and SymPy's spelling count.
 * Text in double quotes stands for upright letters or typed text. ___tvChain holds formulas that
 * SymPy's Eq can't, such as several signs in a row or sides that must stay as they are. Neighbours
 * that compute to the same text are shown once: M=4⋅2=8 keeps a single 8, but 3/8 and 0.375 look
 * different and both stay.
 */
const cases: readonly (readonly [request: CasRequest, result: string])[] = [
  // Numbers stay exact
  [{ type: "simplify", expr: math("1/2x+x") }, "3*x/2"],
  [{ type: "simplify", expr: math(frac("1", "3"), "−2⋅3") }, "-17/3"],
  [{ type: "substitute", expr: math("5"), from: x, to: math("y") }, "5"],

  [{ type: "expand", expr: math("(x+1)", power("2")) }, "x**2 + 2*x + 1"],
  [{ type: "substitute", expr: math("x+1"), from: x, to: math("y") }, "y + 1"],
  [{ type: "simplify", expr: math("5!-C", index("1"), "+C", index("1")) }, "120"],
  [{ type: "simplify", expr: math("C", index("1"), "-C", index("1"), "-C") }, "-C"],
  [{ type: "simplify", expr: math("S+Q+N+E+I-S") }, "E + I + N + Q"],
  [{ type: "simplify", expr: math("x", index(""), "-x+Δt/Δx") }, "Δt/Δx"],
  [
    { type: "simplify", expr: math(composite("\\text", { textValue: "cost" }), "+1") },
    '"cost" + 1',
  ],
  [{ type: "simplify", expr: math(composite("\\sqrt", { value: "-8", sub1: "3" })) }, "-2"],
  [{ type: "simplify", expr: math("xsin(x)/x") }, "sin(x)"],
  [{ type: "simplify", expr: math("{1,2}∩{2}∪∅") }, "{2}"],
  [{ type: "substitute", expr: math("x", power(frac("2", "3"))), from: x, to: math("-8") }, "4"],
  [{ type: "substitute", expr: math(piecewise), from: x, to: math("-3") }, "3"],

  // The metres of a mass m
  [
    { type: "simplify", expr: math("3", upright("km"), "+2", upright("m"), "+m") },
    '3*"km" + 2*"m" + m',
  ],
  [
    { type: "simplify", expr: math(frac("6m", ["2", composite("\\text", { textValue: " m" })])) },
    '3*m/"m"',
  ],
  [
    { type: "solve", expr: math("N+2", upright("N"), "=5", upright("N")), variable: math("N") },
    '3*"N"',
  ],
  [{ type: "simplify", expr: math(int, "2x", upright("dx")) }, "x**2"],
  [
    { type: "simplify", expr: math("25°C+5", power("∘"), upright("C"), "+", upright("°C")) },
    "31*℃",
  ],
  // The minutes, and the least of two numbers
  [
    {
      type: "simplify",
      expr: math("6", upright("m/min"), "-2", upright("m"), "/", upright("min")),
    },
    '4*m/"min"',
  ],
  [{ type: "simplify", expr: math("5", upright("sec"), "-2", upright("sec")) }, '3*"sec"'],

  // Functions typed without brackets
  [{ type: "simplify", expr: math("xsinx+cos2x-2lnx") }, "x*sin(x) - 2*log(x) + cos(2*x)"],
  [{ type: "simplify", expr: math("sinxcos(y)") }, "sin(x)*cos(y)"],
  [{ type: "differentiate", expr: math("sin", power("2"), "x"), variable: x }, "2*sin(x)*cos(x)"],

  [{ type: "simplify", expr: math("sin30°+cos(60", power("∘"), ")") }, "1"],

  // What a name stands for
  [{ type: "differentiate", expr: math("f(x)=x", power("2")), variable: x }, slopeOf("f")],
  [{ type: "differentiate", expr: math("y=x", power("2")), variable: x }, slopeOf("y")],
  [{ type: "solve", expr: math("f(x)=x", power("2"), "-4"), variable: x }, "[-2, 2]"],
  [{ type: "solve", expr: math("f(x):=x", power("2"), "-ax"), variable: x }, "[0, a]"],
  [{ type: "solve", expr: math("p(λ)=λ", power("2"), "-aλ"), variable: math("λ") }, "[0, a]"],
  [{ type: "solve", expr: math("f(x)=x", power("2"), "-ax"), variable: math("a") }, "-f/x + x"],
  [{ type: "solve", expr: math("y(t)=a-bt"), variable: math("t") }, "(a - y)/b"],
  [{ type: "solve", expr: math("s(t)=20-5t"), variable: math("t") }, "4 - s/5"],
  [{ type: "solve", expr: math("N(t)=Nkt"), variable: math("k") }, "N(t)/(N*t)"],
  [{ type: "solve", expr: math("y=2x"), variable: x }, "y/2"],
  [{ type: "expand", expr: math("f(x,y)=x(x+y)") }, "Eq(f(x, y), x**2 + x*y)"],
  [
    { type: "differentiate", expr: math("y", one, "=x", power("2")), variable: x },
    slopeOf('y|{"lines":[{"blocks":[{"text":"1"}]}]}'),
  ],
  [{ type: "solve", expr: math("f", one, "(x)=x", power("2"), "-4"), variable: x }, "[-2, 2]"],
  [{ type: "matrix-determinant", expr: math("A=", matrix(["2"])) }, "2"],
  [{ type: "matrix-determinant", expr: math("det A=", determinant, "=") }, "-2"],
  [{ type: "matrix-determinant", expr: math("|A|=", determinant, "=-2≠0") }, "-2"],
  [{ type: "matrix-transpose", expr: math("A", power("-1"), "=", column) }, "Matrix([[1, 2]])"],
  [{ type: "simplify", expr: math("AB=2", column) }, "Matrix([[2], [4]])"],
  [{ type: "simplify", expr: math("e", exponent) }, "Matrix([[1, t], [0, 1]])"],
  [{ type: "simplify", expr: math("E=tgh") }, "Eq(E, g*h*t)"],
  [{ type: "substitute", expr: math("det(A)=x"), from: math("A"), to: [square] }, "Eq(-2, x)"],
  [
    { type: "substitute", expr: math("A=2B"), from: math("B"), to: [row] },
    "Eq(A, Matrix([[2, 4]]))",
  ],
  [{ type: "simplify", expr: math("2", column, "=0") }, "False"],
  [{ type: "simplify", expr: math("|x|=|2", column, "|") }, "Eq(Abs(x), 2*sqrt(5))"],
  [{ type: "simplify", expr: math(composite("\\det"), "A=", determinant) }, "Eq(det(A), -2)"],
  [{ type: "simplify", expr: math("2+3=") }, "5"],
  [{ type: "simplify", expr: math("M=2+3=") }, "Eq(M, 5)"],
  [{ type: "expand", expr: math("(a+1)", power("2"), ",") }, "a**2 + 2*a + 1"],
  [{ type: "solve", expr: math("2x=a."), variable: x }, "a/2"],
  [{ type: "solve", expr: math("x", underlined, "=U"), variable: x }, "U/Iunderline"],

  // The value of a function is no product, and of that letter no other one in the request is
  [{ type: "simplify", expr: math("D(10)=2⋅3") }, "Eq(D(10), 6)"],
  [{ type: "simplify", expr: math("D(10)=", frac("D(5)", "3")) }, "Eq(D(10), D(5)/3)"],
  [{ type: "solve", expr: math("T(2)=be", power("-2a")), variable: math("a") }, "log(b/T(2))/2"],
  [{ type: "substitute", expr: math("P(1)=2x"), from: x, to: math("P(3)") }, "Eq(P(1), 2*P(3))"],
  [{ type: "simplify", expr: math("F=m(9)") }, "Eq(F, 9*m)"],
  [{ type: "simplify", expr: math("K(1+1)=6") }, "Eq(K, 3)"],

  // Numbers modulo n
  [{ type: "simplify", expr: math("12⋅5", power("-1"), mod, "13") }, "5"],
  [
    { type: "simplify", expr: math("771129065953", power("983264276609"), mod, "1000036000099") },
    "123456789",
  ],
  [{ type: "simplify", expr: math("6/2", mod, "4") }, "3"],
  [{ type: "simplify", expr: math("7.5", mod, "2") }, "1.50000000000000"],
  [{ type: "simplify", expr: math("725/7", mod, "10") }, "25/7"],
  [{ type: "simplify", expr: [frac("741", "2"), ...math(mod, "360")] }, "21/2"],
  [{ type: "substitute", expr: math("x", mod, "360"), from: x, to: math("741/2") }, "21/2"],
  [{ type: "simplify", expr: math("725/7 (", mod, "10)") }, "5"],
  [{ type: "simplify", expr: math("725/7≡5", mod, "10") }, "True"],
  [{ type: "simplify", expr: math("mod(725/7,10)+mod(3", power("-1"), ",7)") }, "60/7"],
  // Euler's criterion
  [
    { type: "simplify", expr: math("5", power("(1000000007-1)/2"), mod, "1000000007") },
    "1000000006",
  ],
  [{ type: "substitute", expr: math("x", power("-1"), mod, "7"), from: x, to: math("3") }, "5"],
  [{ type: "simplify", expr: math("3", power("5"), " (", mod, "7)") }, "5"],
  [{ type: "simplify", expr: math("19≡12≡5 (", mod, "7)") }, "True"],
  [{ type: "simplify", expr: math("12≡5", mod, "7") }, "True"],
  [{ type: "simplify", expr: math("12=5", mod, "7") }, "False"],
  [{ type: "solve", expr: math("17x≡1 (mod 3120)"), variable: x }, "Mod(2753, 3120)"],
  [{ type: "solve", expr: math("4x≡4 (mod 8)"), variable: x }, "Mod(1, 2)"],
  [{ type: "factor", expr: math("-360") }, "-1*2**3*3**2*5"],

  [{ type: "powdenest", expr: math("y=-x") }, "Eq(y, -x)"],
  [{ type: "ratsimp", expr: math("y=1/x+1") }, "Eq(y, 1 + 1/x)"],
  [{ type: "solve", expr: math("Cost=100+5x"), variable: x }, "C*o*s*t/5 - 20"],
  [{ type: "simplify", expr: math("gcd(6,10,15)+lcm(4,6,9)") }, "37"],
  // Letters stand for numbers there, unless they make a polynomial with a common divisor
  [{ type: "simplify", expr: math("gcd(a,b)=2") }, "Eq(gcd(a, b), 2)"],
  [{ type: "simplify", expr: math("gcd(n,n+2)+lcm(a,b)") }, "gcd(n, n + 2) + lcm(a, b)"],
  [{ type: "substitute", expr: math("gcd(x,6)"), from: x, to: math("9") }, "3"],
  [{ type: "simplify", expr: math("gcd(x", power("2"), "-1,x-1)") }, "x - 1"],
  [{ type: "simplify", expr: math("lcm(x+1,x-1)+gcd(a,1)") }, "x**2"],
  [{ type: "simplify", expr: math("gcd(t", power("2"), "-1,t", power("2"), "+2t+1)") }, "t + 1"],
  [{ type: "simplify", expr: math("gcd(n+1,n-1)") }, "gcd(n + 1, n - 1)"],
  [{ type: "differentiate", expr: math("lcm(x+1,x-1)"), variable: x }, "2*x"],
  [{ type: "substitute", expr: commonDivisor, from: n, to: math("3") }, "18"],

  // Both sides of an equation
  [{ type: "simplify", expr: math("q=1.5a+2b+b") }, "Eq(q, 1.5*a + 3*b)"],
  [{ type: "simplify", expr: math("a+a+b=b+2a") }, "True"],
  [
    {
      type: "simplify",
      expr: math("N=5", upright("kN"), "+2", upright("kN"), "≤3", upright("kN")),
    },
    '___tvChain(N, =, 7*"kN", ≤, 3*"kN")',
  ],
  [{ type: "simplify", expr: math("M=4⋅2=8") }, "___tvChain(M, =, 8)"],
  [{ type: "simplify", expr: math("M=4⋅2.5=10") }, "___tvChain(M, =, 10.0)"],
  [
    { type: "simplify", expr: math("p=", frac("3", "8"), "=0.375") },
    "___tvChain(p, =, 3/8, =, 0.375)",
  ],
  [{ type: "substitute", expr: math("y=2x=4"), from: x, to: math("2") }, "___tvChain(y, =, 4)"],
  [{ type: "simplify", expr: math("1<2<3") }, "True"],
  [
    { type: "substitute", expr: math("A=", matrix(["1+1", "x+x"]), "=B"), from: x, to: math("3") },
    "___tvChain(A, =, Matrix([[2, 6]]), =, B)",
  ],
  [{ type: "simplify", expr: math("1<x+x∈ℕ") }, "___tvChain(1, <, 2*x, ∈, Naturals)"],
  [{ type: "simplify", expr: math("2x+3=7") }, "Eq(x, 2)"],
  // What both sides have is taken away
  [{ type: "simplify", expr: math("12x+18y=24") }, "Eq(2*x + 3*y, 4)"],
  [{ type: "simplify", expr: math("y-3=2x+1") }, "Eq(y, 2*x + 4)"],
  [{ type: "simplify", expr: math("-2x<-4y") }, "x > 2*y"],
  [{ type: "simplify", expr: math("x", power("2"), "+2x-3=0") }, "Eq(x**2 + 2*x - 3, 0)"],
  [{ type: "simplify", expr: math("E=", frac("1", "2"), "ma") }, "Eq(E, a*m/2)"],
  // A decimal asks for numbers
  [{ type: "simplify", expr: math("a+b=ln(2)+0.5") }, "Eq(a + b, 1.19314718055995)"],
  [{ type: "simplify", expr: math("ln(2)+5x+0.5") }, "5*x + 0.5 + log(2)"],
  [{ type: "simplify", expr: math("P=", sqrt("3"), "·400·0.85") }, "Eq(P, 588.897274573418)"],
  [{ type: "simplify", expr: math(upright("h"), "(t)=h-2t-3t") }, "Eq(h(t), h - 5*t)"],
  [
    { type: "substitute", expr: math("y=2x=b"), from: x, to: math("3") },
    "___tvChain(y, =, 6, =, b)",
  ],
  [{ type: "differentiate", expr: math("x", power("2"), "=y"), variable: x }, "Eq(2*x, 0)"],
  [{ type: "differentiate", expr: math(sin, "2x", power("2")), variable: x }, "4*x*cos(2*x**2)"],
  [{ type: "differentiate", expr: math("x", power("n"), "/n"), variable: x }, "x**(n - 1)"],
  [{ type: "integrate", expr: math(frac("1", "x")), variable: x }, "log(x)"],
  [{ type: "limit", expr: math(frac("sin(x)", "x")), variable: x, to: math("0") }, "1"],
  [{ type: "limit", expr: math(frac("1", "x")), variable: x, to: math("0", power("-")) }, "-oo"],
  [
    { type: "sum", expr: math("n", power("2")), variable: n, from: math("0"), to: math("10") },
    "385",
  ],

  // Signs that act on what stands behind them
  [{ type: "simplify", expr: math(composite("\\int", { to: "0", from: "1" }), "2xdx+1") }, "2"],
  [{ type: "simplify", expr: math(int, frac("dx", "x")) }, "log(x)"],
  [{ type: "simplify", expr: math(int, int, "xdxdy") }, "x**2*y/2"],
  [
    { type: "simplify", expr: math(composite("\\lim", { to: ["x", arrow, "∞"] }), frac("1", "x")) },
    "0",
  ],
  [{ type: "simplify", expr: math(overI, "i+1") }, "n**2/2 + n/2 + 1"],
  [{ type: "simplify", expr: math(overI, "x", index("i")) }, "Sum(x[i], (i, 1, n))"],
  [
    { type: "simplify", expr: math(twoRows, twoColumns, "a", index("ij"), "-a", index("1,2")) },
    "a[1, 1] + a[2, 1] + a[2, 2]",
  ],

  // Whether i is the imaginary unit
  [{ type: "simplify", expr: math("i", power("2")) }, "-1"],
  [{ type: "simplify", expr: math("KroneckerDelta(i,i)") }, "1"],

  [{ type: "solve", expr: math("x", power("2"), "=4"), variable: x }, "[-2, 2]"],
  [{ type: "solve", expr: math("x=1"), variable: x }, "1"],
  [{ type: "solve", expr: math("{x+y=2,x-y=0}"), variable: math("{x,y}") }, "[Eq(x, 1), Eq(y, 1)]"],
  [{ type: "solve", expr: math("x+y=2,x-y=0"), variable: x }, "[Eq(x, 1), Eq(y, 1)]"],
  [
    {
      type: "solve",
      expr: math(matrix(["1", "2"], ["3", "4"]), matrix(["x"], ["y"]), "=", matrix(["5"], ["6"])),
      variable: x,
    },
    "[Eq(x, -4), Eq(y, 9/2)]",
  ],
  [{ type: "solve", expr: math(braced), variable: math("x,y") }, "[Eq(x, 1), Eq(y, 1)]"],
  [{ type: "solve", expr: math("xy=6,x+y=5"), variable: math("x,y") }, "[(2, 3), (3, 2)]"],
  [
    { type: "solve", expr: math(matrix(["x+y=z"], ["x-y=0"])), assumptions: [math("z=4")] },
    "[Eq(x, 2), Eq(y, 2)]",
  ],

  [
    { type: "solve", expr: math("x+y=2", composite("\\text", { textValue: " and " }), "x-y=0") },
    "[Eq(x, 1), Eq(y, 1)]",
  ],
  [{ type: "solve", expr: math("{", rows, "}"), variable: x }, "[Eq(x, 1), Eq(y, 1)]"],
  [
    { type: "solve", expr: math("E(x)=12x,K(x)=100+2x,E(x)=K(x)"), variable: x },
    "[Eq(x, 10), Eq(E(x), 120), Eq(K(x), 120)]",
  ],
  [
    {
      type: "solve",
      expr: math("x", power("2"), "+y", power("2"), "=5,y=x", power("3"), "+1"),
      variable: x,
      assumptions: [math("real(x)")],
    },
    "[(Eq(x, -1.399934095), Eq(y, -1.743612494)), (Eq(x, 1.0), Eq(y, 2.0))]",
  ],

  // Letters that stand for numbers stay in the solution
  [
    { type: "solve", expr: math(matrix(["a", "b"], ["c", "d"]), unknowns, "=", given) },
    "[Eq(x, (-b*q + d*p)/(a*d - b*c)), Eq(y, (a*q - c*p)/(a*d - b*c))]",
  ],
  [
    {
      type: "solve",
      expr: math(given, "=", matrix(["1", "a"], ["0", "1"]), unknowns),
      variable: x,
    },
    "[Eq(x, -a*q + p), Eq(y, q)]",
  ],
  [
    {
      type: "solve",
      expr: math(matrix(["R", "0"], ["0", "R"]), matrix(["u"], ["v"]), "=", given),
      variable: x,
    },
    "[Eq(u, p/R), Eq(v, q/R)]",
  ],
  [
    { type: "solve", expr: math("ax+by=p,x-y=0"), variable: x },
    "[Eq(x, p/(a + b)), Eq(y, p/(a + b))]",
  ],
  [
    { type: "solve", expr: math("mn-bxy-mx=0,bxy-(g+m)y=0"), variable: math("x,y") },
    "[(n, 0), ((g + m)/b, m*(b*n - g - m)/(b*(g + m)))]",
  ],
  [{ type: "solve", expr: math("F=ma,v=at"), variable: math("a") }, "[Eq(a, F/m), Eq(t, m*v/F)]"],
  [{ type: "solve", expr: math("F=ma,v=at"), variable: math("t") }, "[Eq(t, v/a), Eq(m, F/a)]"],
  [
    { type: "solve", expr: math("xy=6,x+y=5"), variable: x },
    "[(Eq(x, 2), Eq(y, 3)), (Eq(x, 3), Eq(y, 2))]",
  ],
  [{ type: "solve", expr: math(matrix(["1"], ["x"]), "⋅", column, "=0"), variable: x }, "-1/2"],
  [{ type: "solve", expr: math("|", matrix(["3"], ["x"]), "|=5"), variable: x }, "[-4, 4]"],
  [{ type: "solve", expr: math(determinantOf("x"), "=0"), variable: x }, "3/2"],
  [{ type: "solve", expr: math("x=2y+1,y=b"), variable: x }, "[Eq(x, 2*b + 1), Eq(y, b)]"],
  [
    {
      type: "matrix-rref",
      expr: math("(", { ...matrix(["1", "2", "3"], ["5", "6", "7"]), text: "\\array" }, ")"),
    },
    "Matrix([[1, 0, -1], [0, 1, 2]])",
  ],
  [{ type: "solve", expr: math("x>1,x<a"), variable: x }, "(1 < x) & (x < a)"],
  [
    {
      type: "solve",
      expr: math("x", matrix(["1"], ["2"]), "=", matrix(["3"], ["6"])),
      variable: x,
    },
    "[Eq(x, 3)]",
  ],
  [
    { type: "solve", expr: math("x+y+z=1,x-y=0"), variable: x },
    "[Eq(x, 1/2 - z/2), Eq(y, 1/2 - z/2)]",
  ],

  // What is assumed counts everywhere
  [
    { type: "solve", expr: math("x", power("2"), "=4"), variable: x, assumptions: [math("x>0")] },
    "2",
  ],
  [
    { type: "simplify", expr: math(sqrt("x", power("2"))), assumptions: [math("positive(x)")] },
    "x",
  ],
  [
    {
      type: "differentiate",
      expr: math("ax", power("2")),
      variable: x,
      assumptions: [math("x=2"), math("a=3")],
    },
    "6*x",
  ],
  [{ type: "ask", expr: math("positive(x)"), assumptions: [math("x>0"), [], math("y=2")] }, "True"],
  [{ type: "refine", expr: math("\\left|x\\right|+|y|"), assumption: math("x⩾0") }, "x + Abs(y)"],
  [{ type: "simplify", expr: math("e+π"), assumptions: [math("e=variable")] }, "e + pi"],

  // As people at a desk expect it, who think of numbers
  [
    { type: "differentiate", expr: math("|x-1|", power("2"), "+ln|x|"), variable: x },
    "2*x - 2 + 1/x",
  ],
  [
    { type: "integrate", expr: math(frac("1", ["a", power("2"), "+x", power("2")])), variable: x },
    "atan(x/a)/a",
  ],
  [{ type: "integrate", expr: math("sin(ax)"), variable: x }, "-cos(a*x)/a"],
  // SymPy's own answers to these are 0, three cases with imaginary numbers, and a negative area.
  [
    { type: "integrate", expr: math(frac("1", ["x", power("2"), "+bx+c"])), variable: x },
    "atan((b/2 + x)/sqrt(-b**2/4 + c))/sqrt(-b**2/4 + c)",
  ],
  [
    { type: "integrate", expr: math("x", composite("\\sqrt", { value: "1-x" })), variable: x },
    "2*x**2*sqrt(1 - x)/5 - 2*x*sqrt(1 - x)/15 - 4*sqrt(1 - x)/15",
  ],
  [
    {
      type: "simplify",
      expr: math(composite("\\int", { to: "0", from: "b" }), "ax", power("2"), "dx"),
    },
    "a*b**3/3",
  ],
  [
    {
      type: "simplify",
      expr: math(composite("\\int", { to: "0", from: "π" }), "sin(nx)dx"),
      assumptions: [math("integer(n)"), math("positive(n)")],
    },
    "(1 - (-1)**n)/n",
  ],
  [
    {
      type: "simplify",
      expr: math(composite("\\int", { to: "-1", from: "0" }), "|cosx|dx"),
    },
    "0.8414709848",
  ],
  [
    {
      type: "simplify",
      expr: math(
        composite("\\int", { to: "-1", from: "8" }),
        composite("\\sqrt", { value: "x", sub1: "3" }),
        "dx",
      ),
    },
    "45/4",
  ],
  [{ type: "simplify", expr: math(frac("n!", "k!(n-k)!")) }, "binomial(n, k)"],
  [{ type: "apart", expr: math(frac("a", ["x", power("2"), "-ax"])) }, "1/(-a + x) - 1/x"],
  [{ type: "apart", expr: math("exp(-st)/(s(s+1))") }, "-exp(-s*t)/(s + 1) + exp(-s*t)/s"],
  [
    { type: "apart", expr: math("(1-exp(-s))/(s(s+1))") },
    "(-1 + exp(-s))/(s + 1) - (-1 + exp(-s))/s",
  ],
  [{ type: "expand_log", expr: math("ln(ab)") }, "log(a) + log(b)"],
  [{ type: "expand_power_base", expr: math("(xy)", power("n")) }, "x**n*y**n"],
  [{ type: "solve", expr: math("|x|+|x-2|=4"), variable: x }, "[-1, 3]"],
  [{ type: "solve", expr: math("1<2x+1<5"), variable: x }, "(0 < x) & (x < 2)"],
  [{ type: "solve", expr: math("2x+1<5") }, "x < 2"],
  [{ type: "solve", expr: math("|x-a|=b"), variable: x }, "[a - b, a + b]"],
  [
    { type: "solve", expr: math("x", power("3"), "-3x+1"), variable: x },
    "[-1.879385242, 0.3472963553, 1.532088886]",
  ],
  // Growth and decay
  [{ type: "solve", expr: math("2exp(5x)=3"), variable: x }, "log(3/2)/5"],
  [{ type: "solve", expr: math("a=2a⋅exp(-5730x)"), variable: x }, "log(2)/5730"],
  [
    { type: "solve", expr: math("(1+0.05/12)", power("12x"), "=2"), variable: x },
    "13.8918047290544",
  ],
  [{ type: "solve", expr: math("a=log10(x)"), variable: x }, "10**a"],
  [{ type: "solve", expr: math("a=bx", power("-5")), variable: x }, "(b/a)**(1/5)"],
  [{ type: "substitute", expr: math("(x+y)/2+n"), from: math("x+y"), to: math("4") }, "n + 2"],
  // Without a formula to read: the rate of an annuity, and the stresses of a body
  [
    {
      type: "solve",
      expr: math("13000(1-(1+r)", power("-25"), ")/r=250000"),
      variable: math("r"),
    },
    "0.02129098569",
  ],
  [
    { type: "solve", expr: math("(x+1)", power("5"), "-(x+1)=0"), variable: x },
    "[-2, -1, 0, -1 - I, -1 + I]",
  ],
  [
    {
      type: "matrix-eigenvalues",
      expr: math(matrix(["80", "30", "0"], ["30", "-40", "10"], ["0", "10", "20"])),
    },
    "[-48.46630086, 21.30483078, 87.16147008]",
  ],
  [
    { type: "solve", expr: math(composite("\\sqrt", { value: "x" }), "=b-x"), variable: x },
    "b - sqrt(4*b + 1)/2 + 1/2",
  ],
  [{ type: "solve", expr: math("sin(x)=1/2"), variable: x }, "[pi/6, 5*pi/6, …]"],
  [{ type: "solve", expr: math("sin(2x)=sin(x)"), variable: x }, "[0, pi/3, pi, 5*pi/3, …]"],
  [{ type: "solve", expr: math("sin(x)>0"), variable: x }, "[(0 < x) & (x < pi), …]"],
  [
    {
      type: "solve",
      expr: math("x", power("5"), "=x+1"),
      variable: x,
      assumptions: [math("real(x)")],
    },
    "1.167303978",
  ],

  // Absolute values stay, whose letters may be negative
  [{ type: "logcombine", expr: math("ln|x|+ln|y|") }, "log(Abs(x)*Abs(y))"],
  [{ type: "expand_log", expr: math("ln|x|+ln(xy)") }, "log(x) + log(y) + log(Abs(x))"],
  [{ type: "expand_power_base", expr: math("|x|(xy)", power("n")) }, "x**n*y**n*Abs(x)"],
  [{ type: "powdenest", expr: math(sqrt("x", power("2"))) }, "Abs(x)"],
  [{ type: "powdenest", expr: math("(x", power("a"), ")", power("b")) }, "x**(a*b)"],

  // Areas below curves with corners, and integrals that hold far from 0
  [{ type: "simplify", expr: math(from0To20, "|sin(5x)|dx") }, "12.77246377"],
  [{ type: "integrate", expr: math("|sin(x)|"), variable: x }, "Integral(Abs(sin(x)), x)"],
  [{ type: "integrate", expr: math(frac("1", "x-5")), variable: x }, "log(x - 5)"],
  [{ type: "integrate", expr: math("ln(5-x)"), variable: x }, "x*log(5 - x) - x - 5*log(5 - x)"],

  // An odd root of a negative number is one
  [{ type: "solve", expr: math(cubeRoot("x-1"), "=-2"), variable: x }, "-7"],
  [{ type: "solve", expr: math(cubeRoot("x+1"), "=x+1"), variable: x }, "[-2, -1, 0]"],
  [{ type: "solve", expr: math("a", cubeRoot("x"), "=b"), variable: x }, "b**3/a**3"],
  [{ type: "solve", expr: math("x", power(frac("2", "3")), "=4"), variable: x }, "[-8, 8]"],
  [
    {
      type: "solve",
      expr: math("x", power(frac("2", "3")), "=4"),
      variable: x,
      assumptions: [math("x>0")],
    },
    "8",
  ],
  [{ type: "solve", expr: math(rootOfQuintic, ">0"), variable: x }, "1.167303978 < x"],
  [
    { type: "solve", expr: math(cubeRoot("x+1"), ">x+1"), variable: x },
    "(x < -2) | ((-1 < x) & (x < 0))",
  ],
  [{ type: "solve", expr: math("-1≤", cubeRoot("x"), "<2"), variable: x }, "(-1 <= x) & (x < 8)"],

  // A card's variable is one, whatever the letter usually means
  [{ type: "differentiate", expr: math("rcos(φ)"), variable: math("𝜑") }, "-r*sin(𝜑)"],
  [{ type: "solve", expr: math("3γ=6"), variable: math("γ") }, "2"],
  [{ type: "substitute", expr: math("1/i"), from: math("i"), to: math("1/2") }, "2"],
  [{ type: "product", expr: math("i"), variable: math("i"), from: math("1"), to: math("4") }, "24"],

  [
    { type: "solve", expr: math("γ", sqrt("1-v", power("2")), "=1"), variable: math("v") },
    "[-sqrt(1 - 1/𝛾**2), sqrt(1 - 1/𝛾**2)]",
  ],

  // With a subscript or a definition, a constant is a letter
  [
    { type: "substitute", expr: math("2e", one, "+e"), from: math("e", one), to: math("3") },
    "E + 6",
  ],
  [{ type: "simplify", expr: math("e=2+3") }, "Eq(e, 5)"],
  [{ type: "simplify", expr: math("x∈ℕ", index("0")) }, "Contains(x, Naturals0)"],

  // What a bar means
  [{ type: "integrate", expr: math("x-", bar("x")), variable: x }, "x**2/2 - x*xBar"],
  [{ type: "simplify", expr: math(bar("z"), "+", bar("2+i")) }, "conjugate(z) + 2 - I"],
  [{ type: "simplify", expr: math("0.1", bar("6"), "+1") }, "7/6"],

  // How far a sign reaches
  [{ type: "simplify", expr: math(toThree, "k", power("2"), "+k") }, "20"],
  [{ type: "simplify", expr: math(toThree, "k+1+", toThree, "k") }, "13"],
  [{ type: "simplify", expr: math(toOne, "x", power("2"), "+3x-1=y") }, "Eq(y, 3)"],
  [{ type: "simplify", expr: math("[x", power("2"), "]", between("1", "3")) }, "8"],
  [{ type: "simplify", expr: math(frac(["d(x", power("3"), ")"], "dx"), "x") }, "3*x**3"],

  // Functions without a name of their own
  [{ type: "differentiate", expr: math("xf(x)"), variable: x }, "x*Derivative(f(x), x) + f(x)"],
  [{ type: "simplify", expr: math("W(2)+K(1+r)-K") }, "K*r + LambertW(2)"],

  [{ type: "simplify", expr: math("2", determinant, "+1") }, "-3"],
  [
    { type: "simplify", expr: math("|", vector("a"), "||", vector("b"), "|") },
    "Abs(avec)*Abs(bvec)",
  ],
  [{ type: "matrix-transpose", expr: math(determinant) }, "Matrix([[1, 3], [2, 4]])"],
  [{ type: "simplify", expr: math(matrix(["1", "2"]), power("T")) }, "Matrix([[1], [2]])"],
  [{ type: "simplify", expr: math(column, "⋅", column) }, "5"],
  [{ type: "simplify", expr: math("|", column, "|", power("2")) }, "5"],
  [{ type: "matrix-determinant", expr: math(matrix(["a", "b"], ["c", "d"])) }, "a*d - b*c"],
  [{ type: "matrix-eigenvalues", expr: math(matrix(["2", "0"], ["0", "2"])) }, "[2, 2]"],
  [{ type: "matrix-eigenvectors", expr: math(matrix(["2"])) }, "[(2, Matrix([[1]]))]"],
  [{ type: "matrix-inverse", expr: math(matrix(["2"])) }, "Matrix([[1/2]])"],
  [
    { type: "matrix-inverse", expr: math(matrix(["cos(t)", "-sin(t)"], ["sin(t)", "cos(t)"])) },
    "Matrix([[cos(t), sin(t)], [-sin(t), cos(t)]])",
  ],
  [{ type: "matrix-rref", expr: math(matrix(["1", "2"], ["2", "4"])) }, "Matrix([[1, 2], [0, 0]])"],
  [
    { type: "simplify", expr: math(matrix(["1", "1"], ["0", "1"]), power("3")) },
    "Matrix([[1, 3], [0, 1]])",
  ],
];

// The pairs become objects because $type and $result in the title are filled in from properties.
// The type is copied out of the request for the title alone; the test itself needs only the
// request and the result.
test.each(cases.map(([request, result]) => ({ type: request.type, result, request })))(
  "$type gives $result",
  async ({ request, result }) => {
    expect(await run(request)).toBe(result);
  },
);

// Each of these was lost or never ended at some time, mostly because SymPy forgets solutions.
test.each([
  // All angles of one turn
  [math("2sin(x)", power("2"), "-sin(x)-1"), "[pi/2, 7*pi/6, 11*pi/6, …]"],
  [math("2cos(x)", power("2"), "+cos(x)-1=0"), "[pi/3, pi, 5*pi/3, …]"],
  [math("2cos(x)", power("2"), "-cos(x)-1=0"), "[0, 2*pi/3, 4*pi/3, …]"],
  [math("sin(x)+", sqrt("3"), "cos(x)=1"), "[pi/2, 11*pi/6, …]"],
  [math("sin(x)", power("3"), "-sin(x)=0"), "[0, pi/2, pi, 3*pi/2, …]"],
  [math("sin(x)=3cos(x)"), "[atan(3), atan(3) + pi, …]"],
  [math("3sin(x)+4cos(x)=5"), "[2*atan(1/3), …]"],
  [math(frac("1", "1+cos(x)"), "=1"), "[pi/2, 3*pi/2, …]"],
  [math("sin(nx)=0"), "[0, pi/n, …]"],
  [math("sin(x)sin(2x)=0.3"), "[0.4170266524, 1.416559837, 4.866625471, 5.866158655, …]"],
  // Growth and decay: the real solutions
  [math("1.5", power("x"), "+x=4"), "1.86760168118626"],
  [math("exp(0.05x)=2exp(0.03x)"), "34.6573590279973"],
  [math("exp(-x)-exp(-5x)=0.2"), "[0.05965779462, 1.607826267]"],
  [math("xexp(-x)=0.2"), "[0.259171101819074, 2.54264135777353]"],
  [math("8", power("x"), "=4"), "2/3"],
  // Where no formula is known, if no solution can be missing
  [math("x=cos(x)"), "0.7390851332"],
  [math("2", power("x"), "+3", power("x"), "=13"), "2"],
  [math("x", power("2"), "+exp(-x)=5"), "[-1.241142758, 2.211437759]"],
  // Of whole numbers
  [math(frac("x!", "(x-2)!"), "=30"), "6"],
  [math("x!=x"), "[1, 2]"],
  // The rate of a growth, as for any other number of years
  [math("K=P(1+x)", power("5")), "(K/P)**(1/5) - 1"],
  [math("K=P(1+x)", power("10")), "[-(K/P)**(1/10) - 1, (K/P)**(1/10) - 1]"],
  // With complex solutions, also of fractions, and exact where a line has room
  [math(frac(["x", power("3"), "+1"], "x+1"), "=0"), "[1/2 - sqrt(3)*I/2, 1/2 + sqrt(3)*I/2]"],
  [
    math("1/x=x", power("2"), "+1"),
    "[0.6823278038, -0.3411639019 - 1.1615414*I, -0.3411639019 + 1.1615414*I]",
  ],
  [
    math(frac(["x", power("7"), "-1"], "x-1"), "=0"),
    "[-cos(pi/7) - I*sin(pi/7), -cos(pi/7) + I*sin(pi/7), cos(2*pi/7) - I*sin(2*pi/7), " +
      "cos(2*pi/7) + I*sin(2*pi/7), -cos(3*pi/7) - I*sin(3*pi/7), -cos(3*pi/7) + I*sin(3*pi/7)]",
  ],
  [
    math("x", power("5"), "=32"),
    "[2, -1/2 + sqrt(5)/2 - 2*I*sqrt(sqrt(5)/8 + 5/8), -1/2 + sqrt(5)/2 + 2*I*sqrt(sqrt(5)/8 + 5/8), " +
      "-sqrt(5)/2 - 1/2 - 2*I*sqrt(5/8 - sqrt(5)/8), -sqrt(5)/2 - 1/2 + 2*I*sqrt(5/8 - sqrt(5)/8)]",
  ],
] as const)("no solution is missing: %#", async (expr, result) => {
  // The variable is x throughout, so a row holds only the formula and its answer. The sign … ends
  // a list that goes on with further turns. For 2sin²x − sin x − 1 the sine is 1 or −1/2, which
  // gives pi/2, 7*pi/6 and 11*pi/6 within one turn. In (x³+1)/(x+1) = 0 the number −1 must be
  // absent, because the denominator is zero there.
  expect(await run({ type: "solve", expr, variable: x })).toBe(result);
});

test("a conjugate belongs to a complex unknown", async () => {
  // With z = a + bi the left side is 3a + bi, so a = 1 and b = 1. Treating z as real would leave
  // no solution, and treating the bar as a separate letter would leave that letter in the answer.
  const expr = math("2z+", bar("z"), "=3+i");
  expect(await run({ type: "solve", expr, variable: math("z") })).toBe("1 + I");
});

test("a number with a comma is no system, and a decimal comma comes back", async () => {
  // Goes to the processor directly, without run, because the commas in the returned blocks are
  // what is tested. The log isn't needed, so the callback drops it.
  const solve = (equation: string) =>
    processor.process({ type: "solve", expr: math(equation), variable: x }, () => {});
  // A plain comma separates equations elsewhere in this file. Read that way, this would be 0 and
  // 5x=2, a wrong answer without a warning, so the request has to be refused.
  await expect(solve("0,5x=2")).rejects.toThrow("Unsupported Token");
  await expect(solve("0,5x+1")).rejects.toThrow("Unsupported Token");
  // The editor's own decimal comma is a character of its own, so it can't be confused with the
  // separator. Dividing 2.25 − a by 0.5 gives 4.5 − 2a, and the answer must be written with the
  // same kind of comma as the input.
  const blocks = await solve(`0${decimalComma}5x+a=2${decimalComma}25`);
  expect(blocks.map(({ text }) => text).join("")).toBe(`x=4${decimalComma}5-2a`);
  // With decimal commas in the numbers, a semicolon separates the equations, and it separates the
  // solutions as well. Half of 1.5 is 0.75 for both letters.
  const both = await solve(`x+y=1${decimalComma}5; x-y=0`);
  const value = `0${decimalComma}75`;
  expect(both.map(({ text }) => text).join("")).toBe(`x=${value};y=${value}`);
});

const simplify = (expr: CasRequest["expr"]): CasRequest => ({ type: "simplify", expr });

test.each<readonly [request: CasRequest, result: string]>([
  [simplify(math("U", index(upright("R")), "=RI+RI")), "U=2IR"],
  [simplify(math("E=", upright("h"), "f+", upright("h"), "f")), "E=2f<h>"],
  [simplify(math("3", upright("N"), "+2", upright("N"), "+N")), "5\u2009<N>+N"],
  [simplify(math("5°C-2", composite("\\text", { textValue: " °C" }))), "3\u2009<°C>"],
  [simplify(math("1.05", power("6"))), "1.340095640625"],
  [simplify(math("(10.1-10)⋅10")), "1"],
  [simplify(math(frac("2.5⋅2", "b"))), "5/b"],
  // The next number that is put in must not make an exact fraction of it.
  [{ type: "substitute", expr: math(frac("0.5x", "b")), from: x, to: math("6") }, "3.0/b"],
  [
    {
      type: "substitute",
      expr: math(frac("x", upright("h"))),
      from: x,
      to: math("5.0", upright("km")),
    },
    "5\u2009<km>/<h>",
  ],
])("upright letters and decimals: %#", async (request, result) => {
  // Flattens blocks into a text and calls itself for what is nested in them. It knows just enough
  // for this table: plain text, upright text, and fractions written with a slash.
  const write = (blocks: CasRequest["expr"]): string =>
    blocks
      .map((block) => {
        // Blocks that aren't composite may have no elements, so the empty object lets the
        // destructuring give undefined instead of failing.
        const { sub1, value } = block.type === "composite" ? block.elements : {};
        // Only a block with both elements is written, the numerator from value and the denominator
        // from sub1. Anything else with a type, such as a subscript, gives an empty text. That is
        // why the expected answer of the first row is "U=2IR" without the R below the U.
        const parts = value && sub1 ? [value, sub1] : [];
        if (block.type)
          return parts.map(({ lines: [line] }) => write(line?.blocks ?? [])).join("/");
        return block.style?.mathType === "\\mathrm" ? `<${block.text}>` : block.text;
      })
      .join("");
  expect(write(await processor.process(request, () => {}))).toBe(result);
});

test("the natural logarithm is ln, unless the formula has it as log", async () => {
  // Blocks are nested, so the name of the function may be anywhere in them. Turning everything
  // into JSON lets one pattern find it at any depth.
  const write = async (expr: CasRequest["expr"]) =>
    JSON.stringify(await processor.process({ type: "expand_log", expr }, () => {}));
  // Expanding gives two logarithms, and the pattern wants the name twice. SymPy has a single
  // function for both spellings and prints it as log, so the spelling has to be taken from the
  // request.
  expect(await write(math("ln(ab)"))).toMatch(/ln.*ln/);
  expect(await write(math("log(ab)"))).toMatch(/log.*log/);
  const solved = await processor.process(
    { type: "solve", expr: math("c=exp(t)"), variable: math("t") },
    () => {},
  );
  // The formula has no logarithm at all, only exp, so there is no spelling to follow and the
  // answer must use ln.
  expect(JSON.stringify(solved)).toContain("ln");
});

test("whatever a subscript holds comes back and never runs", async () => {
  // Pasted unchanged between single quotes in Python code, this would close the string, run a
  // statement that ends Python, and escape the next quote with its last backslash. It has to
  // travel as data in both directions.
  const text = "a');raise SystemExit('\\";
  const subscript = composite("\\index", { indexValue: modelFactory.createTextBlock(text) });
  const blocks = await processor.process(
    { type: "simplify", expr: math("x", subscript) },
    () => {},
  );
  // The subscript must come back character for character. That Python still answers here shows
  // that the text was not run.
  expect(blocks).toMatchObject([
    { text: "x" },
    { elements: { indexValue: { lines: [{ blocks: [{ text }] }] } } },
  ]);
});

test("failures are Python's own words, without its traceback", async () => {
  const singular = math(matrix(["1", "2"], ["2", "4"]));
  // Given an Error object, toThrow compares the whole message and not just a part of it, so a
  // traceback around the text would fail the test. The determinant is 1⋅4 − 2⋅2 = 0.
  await expect(run({ type: "matrix-inverse", expr: singular })).rejects.toThrow(
    new Error("Matrix det == 0; not invertible."),
  );
  // Having no solution, being true for every value and not being solvable by the program are three
  // different answers, and they must not be mixed up. 4x modulo 8 is only ever 0 or 4, so it can't
  // be 2, while 7x and 14 both leave 0 modulo 7. With the unknown factor a, even the direction of
  // ax>b after a division is open, so no answer may be given.
  for (const [equation, message] of [
    ["x=x+1", "No solution found"],
    ["xx+1<0", "No solution found"],
    ["2(x+1)=2x+2", "Every value is a solution"],
    ["xx≥0", "Every value is a solution"],
    ["(x+3)sin(x)>0", "No algorithms are implemented to solve this inequality"],
    ["ax>b", "No algorithms are implemented to solve this inequality"],
    ["sin(x)=2", "No solution found"],
    ["N(x)=exp(-x)", "No zeros:N"],
    ["f(x)=0", "Unknown function:f"],
    ["R(x)=C(x)", "Unknown function:C"],
    ["|x-i|=2", "solve cannot represent interval solutions"],
    ["4x≡2 (mod 8)", "No solution found"],
    ["7x≡14 (mod 7)", "Every value is a solution"],
    ["ax≡2 (mod 8)", "Only a congruence with powers of one letter can be solved"],
    ["x≡2 (mod 3),x≡3 (mod 5)", 'A formula can hold one "(mod n)", at its end'],
    ["v=s/t", "This variable isn't in the equation"],
  ] as const) {
    // The second argument of expect names the equation in a failure's output. Without it, the loop
    // wouldn't tell which row went wrong.
    const solving = run({ type: "solve", expr: math(equation), variable: x });
    await expect(solving, equation).rejects.toThrow(new Error(message));
  }
  // Formulas are known for some of the solutions at most
  for (const equation of [
    "xxxxx-x=a",
    "(x-a)(xxxxx-x-b)=0",
    "y=xxxxx,y=x+a",
    "xsin(x)=1",
    "gcd(x+3,6)=3",
  ]) {
    // The rejection is turned into text, because describeCasFailure works on the text. An answer
    // instead of a failure would go the same way and be noticed by the comparison of the summary.
    // A list with some of the solutions would be misleading, so a plain refusal is expected.
    const failure = await run({ type: "solve", expr: math(equation), variable: x }).catch(String);
    expect(describeCasFailure(failure).summary).toBe("No exact solution can be found.");
  }
  // An empty numerator, root or denominator must be reported. Filling it with a 0 or 1 would give
  // an answer to a formula that nobody has finished typing.
  for (const unfinished of [frac("x", ""), sqrt(""), frac("", "2")]) {
    await expect(run({ type: "simplify", expr: [unfinished] })).rejects.toThrow("Empty place");
  }
  // 4 and 6 share the factor 2, so multiples of 4 never leave 1 modulo 6. The message has to name
  // both numbers.
  const inverse = run({ type: "simplify", expr: math("4", power("-1"), mod, "6") });
  await expect(inverse).rejects.toThrow("4 has no inverse modulo 6");
  // SymPy doesn't raise an error for 1/0 but returns its complex infinity. The processor has to
  // turn that into a failure, or the symbol would appear as a result.
  const pole = run({ type: "substitute", expr: math("1/x"), from: x, to: math("0") });
  await expect(pole).rejects.toThrow("This has no value");
  await expect(run({ type: "differentiate", expr: math("x<3"), variable: x })).rejects.toThrow(
    "A comparison has no slope",
  );
  await expect(run({ type: "differentiate", expr: math("gcd(n,6)"), variable: n })).rejects.toThrow(
    "have no slope",
  );
  // A and x are no numbers there.
  for (const type of ["matrix-inverse", "solve", "simplify"] as const) {
    // In the first formula two letters stand for matrices, in the others a letter stands next to a
    // matrix as a vector. Taken for numbers, they would merely scale the matrix, and the answer
    // would look right while being wrong. All three kinds of request must refuse them.
    for (const expr of [
      math(square, "A=E"),
      math(square, "x=b"),
      math("b=", square, vector("x")),
    ]) {
      await expect(run({ type, expr, variable: math("A") })).rejects.toThrow("Unknown matrix");
    }
  }
  // Nobody knows by which letter.
  const fractions = run({ type: "apart", expr: math(frac("1", "R(R+k)")) });
  await expect(fractions).rejects.toThrow("multivariate partial fraction decomposition");
  // What is typed as the variable can be any formula. a−b is no single letter, so the request
  // fails instead of picking one of the two.
  const difference = run({ type: "differentiate", expr: math("a-b"), variable: math("a-b") });
  await expect(difference).rejects.toThrow("No variable");
  // Code from the terminal doesn't reject when it fails. The error is returned as the first
  // element, the text to print, and the second one, for blocks, stays undefined.
  expect(await processor.processRaw("unknown", false)).toEqual([
    "NameError: name 'unknown' is not defined",
    undefined,
  ]);
});

test("numbers are put into a slope one after the other", async () => {
  const subscripted = math("T", index("s"));
  // Replaces one letter by a number and returns blocks, not text, so that its answer can be the
  // next request's formula.
  const put = (expr: CasRequest["expr"], from: CasRequest["expr"], to: string) =>
    processor.process({ type: "substitute", expr, from, to: math(to) }, () => {});
  // The slope of P⋅T² with respect to T, both with the subscript s, is 2PT. Putting in T = 3 gives
  // 6P, and P = 5 then gives 30. Each answer is fed back as input, so whatever the processor
  // writes for a slope, and for a slope at a place, it must also be able to read.
  const slope = await processor.process(
    { type: "differentiate", expr: math("h=PT", index("s"), power("2")), variable: subscripted },
    () => {},
  );
  const atPlace = await put(slope, subscripted, "3");
  const result = await put(atPlace, math("P"), "5");
  // Only the last block is checked. The equals sign is part of its text, so this tests that the
  // right side has become one plain number.
  expect(result.at(-1)?.text).toBe("=30");
});

test("a limit is looked for on both sides, unless one is given", async () => {
  const expr = math(frac("\\left|x\\right|", "x"));
  // The variable and the kind stay the same below, and the spreads add the place or replace the
  // formula. The const assertion keeps "limit" as a literal type, which the request type needs.
  const limit = { type: "limit", expr, variable: x } as const;
  // |x|/x is −1 to the left of 0 and 1 to the right. SymPy's limit looks from the right unless
  // told otherwise and would answer 1, so both sides have to be compared.
  await expect(run({ ...limit, to: math("0") })).rejects.toThrow("The limit does not exist");
  const pole = { ...limit, expr: math("1/x"), to: math("0") };
  await expect(run(pole)).rejects.toThrow("−∞ from the left, but ∞ from the right");
  await expect(run({ ...limit, expr: math("sin(x)"), to: math("∞") })).rejects.toThrow("not exist");
  // The raised minus asks for the left side only, where the value is −1 and the disagreement with
  // the other side no longer counts. Minus infinity can be approached from one side only, so it
  // needs no such sign.
  expect(await run({ ...limit, to: math("0", power("-")) })).toBe("-1");
  expect(await run({ ...limit, to: math("-∞") })).toBe("-1");
});

test("the terminal keeps its names, and they can't spoil the operations", async () => {
  // These are names that generated code may well need: Symbol and S belong to SymPy, and x is an
  // ordinary letter. The assignment prints nothing, hence the empty text.
  expect(await processor.processRaw("Symbol = S = 5\nx = 7", false)).toEqual(["", undefined]);
  // If the operations used the terminal's names, x would be 7 here, or creating a symbol would
  // fail because Symbol is a number.
  expect(await run({ type: "simplify", expr: math("x+2π") })).toBe("x + 2*pi");
  // 7 + 5 shows that the terminal still has its own values after an operation has run in between.
  // Both directions matter: neither side may overwrite the other's names.
  expect(await processor.processRaw("x + S", false)).toEqual(["12", undefined]);
});

test("what the terminal adds is read in its order, or the text says why not", async () => {
  // Wraps the code so that it prints JSON, and passes true so that the printed result is also read
  // as blocks. The pair returned is the text first and the blocks second.
  const dump = (code: string) => processor.processRaw(`json.dumps(${code})`, true);
  const [, blocks] = await dump("___tvSympyExprDump(Integer(3))");
  expect(blocks).toMatchObject([{ text: "3" }]);
  // None prints nothing that could be read as a dump. The failure is put into the text and the
  // blocks are undefined, so the terminal can show it without catching an error.
  expect(await processor.processRaw("None", true)).toEqual([
    "\n\nError: Unable to parse and add result to Tolvane",
    undefined,
  ]);
});

/**
 * A fraction whose two parts are probabilities. The expected text has P(A∩B)P(B) without a stroke
 * because the letters of numerator and denominator are read one after the other.
 */
const probabilityOfBoth = frac(["P(A∩B)"], ["P(B)"]);

test.each<readonly [expr: CasRequest["expr"], result: string]>([
  [math("P(X≤2) = 0.1+0.2 ="), "P(X≤2)=0.3"],
  [math("P(1<X<3)=p+2p"), "P(1<X<3)=3p"],
  [math("P(B|D)=", probabilityOfBoth, "=", frac("0.3", "0.5"), "="), "P(B|D)=P(A∩B)P(B)=0.6"],
  [math("1-P(X=0)=1-0.2="), "1-P(X=0)=0.8"],
  [math("P(", bar("D"), ")=1-0.032="), "P(D)=0.968"],
  [math("P(", bar("A∪B"), ")=1-0.7="), "P(A∪B)=0.3"],
  [math("P(A", power("c"), ")=1-p=1-0.3="), "P(Ac)=1-p=0.7"],
  [math("E(X", power("2"), ")=1+3="), "E(X2)=4"],
  [math("Cov(X,Y)=0.8-0.01="), "Cov(X,Y)=0.79"],
  [math(upright("Var"), "(2X)=4", upright("Var"), "(X)=4⋅3="), "Var(2X)=4Var(X)=12"],
  [math("Zinsen=2+3="), "Zinsen=5"],
  [math("Sin(x)^2+Cos(x)^2=1"), "True"],
  [math("A∩B={1,2}∩{2,3}="), "A∩B=\\left{2\\right}"],
  [math("A={1,2}∪{2}"), "A=\\left{1,2\\right}"],
  // A product is none of these.
  [math("a(3+2)=10"), "a=2"],
  [math("a(b+c)=ab+ac"), "True"],
])("a side that only says what is computed stays as written: %#", async (expr, result) => {
  // P(X≤2) and E(X²) can't be computed, they only name what the other side computes, so they must
  // return as typed. Of a chain, the middle stays if it says something new: P(Aᶜ)=1−p=1−0.3= ends
  // as 1−p=0.7. In a(3+2)=10, however, the bracket is a factor, so 5a = 10 and a = 2.
  const blocks = await processor.process({ type: "simplify", expr }, () => {});
  // readLetters takes an editor and not a list of blocks, hence the wrapping. It gives letters
  // without their layout: a power runs on as "E(X2)", and a bar leaves no trace, as in
  // "P(D)=0.968".
  const editor = modelFactory.createEditorWithSingleLineBlocks(blocks);
  expect(blockContents.readLetters(editor)).toBe(result);
});

test("P(X = k) isn't called so any more once k has a value", async () => {
  // Puts 3 in for k and returns SymPy's text. The formula is the only part that differs between
  // the two calls.
  const put = (expr: string) =>
    run({ type: "substitute", expr: math(expr), from: math("k"), to: math("3") });
  // The k is inside the name itself. Keeping it would leave P(X=k) beside a value that holds for k
  // = 3 only, so the request has to fail.
  await expect(put("P(X=k)=2k+1")).rejects.toThrow("Unknown function:P");
  // Here the name is free of k and may stay, while the other side becomes 2⋅3 + 1 = 7. Only the
  // end of the text is checked, so the test doesn't depend on how the name is written in Python.
  expect(await put("P(X=2)=2k+1")).toContain("7)");
  // Nor is only one of several equations computed.
  const several = run({ type: "simplify", expr: math("P(X=1)=0.3+0.1,P(X=2)=0.2+0.1") });
  await expect(several).rejects.toThrow("Unknown function:P");
});

test("the answer has the input's bracket, and that of solve begins with its variable", async () => {
  // The kind of bracket is part of the block's name here. In the answer it is a separate property
  // of a plain \\matrix block, so the processor has to carry it over from the input.
  const pmatrix = { ...matrix(["1"]), text: "\\pmatrix" };
  const process = (request: CasRequest) => processor.process(request, () => {});
  expect(await process({ type: "matrix-transpose", expr: math(pmatrix) })).toMatchObject([
    { text: "\\matrix", bracket: "(" },
  ]);
  // SymPy's text for this solution is just "1", as the table above expects. The "x=" is added only
  // when the blocks are written, so it can be seen here but not through run.
  expect(await process({ type: "solve", expr: math("x=1"), variable: x })).toMatchObject([
    { text: "x" },
    { text: "=" },
    { text: "1" },
  ]);
  // A decimal in the equation asks for a decimal answer: 0.5/3 is rounded to ten digits instead of
  // being shown as 1/6.
  expect(await process({ type: "solve", expr: math("3x=0.5"), variable: x })).toMatchObject([
    { text: "x" },
    { text: "=" },
    { text: "0.1666666667" },
  ]);
  // An inequality names its variable itself, so no "x=" is put in front of it. It comes as a
  // single block with the bound first.
  const [first] = await process({ type: "solve", expr: math("2x>4"), variable: x });
  expect(first).toMatchObject({ text: "2<x" });
});
