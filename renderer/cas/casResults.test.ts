import { beforeAll, expect, test } from "vitest";
import { type CasConverter, createCasConverter } from "../../workers/cas/casConverter.ts";
import type { PythonRunner } from "../../workers/cas/PythonRunner.ts";
import { startPython } from "../../workers/cas/testPython.ts";
import { fullLatexConverter } from "../conversion/writing/FullLatexConverter.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { createCasContext } from "./createCasContext.ts";
import type { CasBlocks } from "./types.ts";

// What SymPy answers, and what a reader of the document sees of it.

const prelude = `
from sympy.physics.units import degree, meter, second
from sympy.polys.rings import ring
from sympy.tensor.tensor import TensorElement, TensorHead, TensorIndexType, tensor_indices
a, b, c, x, y, z, n, k, m, t, p, q, r = symbols("a b c x y z n k m t p q r")
f, g = Function("f"), Function("g")
A, B = MatrixSymbol("A", 3, 3), MatrixSymbol("B", 3, 3)
R, u, v = ring("u, v", QQ)
space = TensorIndexType("L")
i, j, l = tensor_indices("i j l", space)
T = TensorHead("T", [space] * 3)
`;

const table = String.raw`
# sums and products stand as people write them
expand((x + 1)**3)  ⟶  x^{3}+3x^{2}+3x+1
expand((x + y)**3)  ⟶  x^{3}+3x^{2}y+3xy^{2}+y^{3}
x**2 + x + 1  ⟶  x^{2}+x+1
1 - x  ⟶  1-x
b**2 - 4*a*c  ⟶  b^{2}-4ac
x*sin(x) - x  ⟶  x\sin(x)-x
x**2*exp(x)*sin(x)  ⟶  x^{2}e^{x}\sin(x)
sqrt(2)*pi*x  ⟶  \sqrt{2}\pi x
-(x + 1)**2*y  ⟶  -y(x+1)^{2}
series(cos(x), x, 0, 6)  ⟶  1-\frac{x^{2}}{2}+\frac{x^{4}}{24}+O(x^{6})
0.5 + x  ⟶  x+0.5
Float("2.5")**10  ⟶  9536.7431640625
8/Float("7.3")  ⟶  1.095890411
1.0*x + 4.0  ⟶  x+4
3.0/x + 1.0*y/x  ⟶  \frac{y+3}{x}
___tvChain(x, Str("="), 4*y, Str("≤"), 5)  ⟶  x=4y\leq5
1.5e20*x  ⟶  1.5\times10^{20}x
-3*5*Symbol('x_1')**2  ⟶  -15x_{1}^{2}
Mul(2, 3, evaluate=False)  ⟶  2\times3
3*2**x  ⟶  3\times2^{x}
___tvOperations["factor"](S(360))  ⟶  2^{3}\times3^{2}\times5
14375**(S(1)/5)*2**(S(3)/5)  ⟶  \sqrt[5]{14375}\times2^{\frac{3}{5}}
a - 5*3**x*y  ⟶  a-5\times3^{x}y
sqrt(2)*sqrt(x/y)  ⟶  \sqrt{\frac{2x}{y}}
-2 + 3*I  ⟶  -2+3i

# fractions, powers and roots
S(-3)/4  ⟶  -\frac{3}{4}
-a*x/(b*y)  ⟶  -\frac{ax}{by}
x**-2  ⟶  \frac{1}{x^{2}}
x**(-n)  ⟶  \frac{1}{x^{n}}
x/2 + x**2/2  ⟶  \frac{x^{2}+x}{2}
1/sqrt(x)  ⟶  \frac{1}{\sqrt{x}}
x**(S(1)/3)  ⟶  \sqrt[3]{x}
x**(S(2)/3)  ⟶  x^{\frac{2}{3}}
(x/y)**n  ⟶  (\frac{x}{y})^{n}
(x**2)**n  ⟶  (x^{2})^{n}
(-2)**n  ⟶  (-2)^{n}
(-8)**(S(1)/3)  ⟶  2e^{\frac{\pi i}{3}}
2**(x + 1)  ⟶  2^{x+1}
exp(-x**2/2)  ⟶  e^{-\frac{x^{2}}{2}}
log(x)/log(2)  ⟶  \log_{2}(x)

# solutions
solve(a*x**2 + b*x + c, x)  ⟶  \frac{-b-\sqrt{b^{2}-4ac}}{2a},\frac{-b+\sqrt{b^{2}-4ac}}{2a}
solve(x**3 - 1, x)  ⟶  1,\frac{-1-\sqrt{3}i}{2},\frac{-1+\sqrt{3}i}{2}
solve([x + y - 2, x - y], [x, y])  ⟶  \{x:1,y:1\}
solve(x**2 < 4, x)  ⟶  -2<x\land x<2
solveset(sin(x), x)  ⟶  \{2\pi n\middle|n\in\mathbb{Z}\}\cup\{2\pi n+\pi\middle|n\in\mathbb{Z}\}

# functions carry their scripts where they are usual
sin(x)**2  ⟶  \sin^{2}(x)
log(x)**2  ⟶  \log(x)^{2}
Max(x, y)**2  ⟶  \max(x,y)^{2}
__gcd(n, 6) + __lcm(n, 6)  ⟶  \gcd(n,6)+\operatorname{lcm}(n,6)
besselj(n, x)**2  ⟶  J_{n}^{2}(x)
legendre(n, x)**2  ⟶  P_{n}(x)^{2}
jacobi(n, a, b, x)**2  ⟶  P_{n}^{(a,b)}(x)^{2}
hankel2(n, x)  ⟶  H_{n}^{(2)}(x)
Ynm(n, m, x, y)  ⟶  Y_{n}^{m}(x,y)
elliptic_pi(n, x, m)  ⟶  \varPi(n;x\middle|m)
hyper([1, 2], [3], x)  ⟶  \prescript{}{2}{}F_{1}(\begin{matrix}1,2\\3\end{matrix}\middle|x)
gamma(x)*zeta(n)  ⟶  \varGamma(x)\zeta(n)
erf(x) + Heaviside(x)  ⟶  \operatorname{Heaviside}(x)+\operatorname{erf}(x)
acot(x)  ⟶  \arccot(x)
Abs(x - 1)**2  ⟶  |x-1|^{2}
factorial(n)/factorial(n - 1)  ⟶  \frac{n!}{(n-1)!}
factorial(factorial(n))  ⟶  (n!)!
binomial(n, k)**2  ⟶  \binom{n}{k}^{2}
conjugate(x)  ⟶  \overline{x}
lucas(n) + fibonacci(n)  ⟶  F_{n}+L_{n}
floor(x)  ⟶  \lfloor x\rfloor
Function('f_1')(x)  ⟶  f_{1}(x)

# calculus
diff(f(x)*g(x), x)  ⟶  f(x)\frac{d}{dx}g(x)+g(x)\frac{d}{dx}f(x)
diff(f(x, y), x, x, y)  ⟶  \frac{\partial^{3}}{\partial y\partial x^{2}}f(x,y)
f(x).diff(x)**2  ⟶  (\frac{d}{dx}f(x))^{2}
diff(f(2*x), x)  ⟶  2\frac{d}{d\xi_{1}}f(\xi_{1})|_{\xi_{1}=2x}
Integral(x**2 + 1, (x, 0, 1))  ⟶  \int_{0}^{1}(x^{2}+1)\,dx
Integral(f(x, y), x, y)  ⟶  \iint f(x,y)\,dx\,dy
Integral(f(x, y), (x, 0, 1), (y, a, b))  ⟶  \int_{a}^{b}\int_{0}^{1}f(x,y)\,dx\,dy
Sum(1/n**2, (n, 1, oo))  ⟶  \sum_{n=1}^{\infty}\frac{1}{n^{2}}
Sum(f(n, k), (n, 1, m), (k, 1, m))  ⟶  \sum_{\substack{1\leq n\leq m\\1\leq k\leq m}}f(n,k)
y*Product(f(n), (n, 1, k))*x  ⟶  xy\prod_{n=1}^{k}f(n)
Limit(f(x), x, 0)  ⟶  \lim_{x\rightarrow0^{+}}f(x)
Limit(f(x), x, oo)  ⟶  \lim_{x\rightarrow\infty}f(x)
Order(x, (x, oo))  ⟶  O(x;x\rightarrow\infty)
integrate(x**n, x)  ⟶  \begin{cases}\frac{x^{n+1}}{n+1}&n\neq-1\\\log(x)&\text{otherwise}\end{cases}
LaplaceTransform(f(t), t, a)  ⟶  \mathcal{L}_{t}[f(t)](a)

# logic and sets
p & (q | r)  ⟶  p\land(q\lor r)
Not(Implies(p, q), evaluate=False)  ⟶  p\not{\Rightarrow}q
Mod(x + 1, 3) + 1  ⟶  ((x+1)\bmod3)+1
Union(Interval(0, 1, True), FiniteSet(3))  ⟶  (0,1]\cup\{3\}
ConditionSet(x, x > 2, S.Reals)  ⟶  \{x\middle|x\in\mathbb{R}\land x>2\}

# matrices, arrays, units
Matrix([[1, x], [a/b, -1]])  ⟶  \begin{bmatrix}1&x\\\frac{a}{b}&-1\end{bmatrix}
(2*A*B.T*A.inverse())**2  ⟶  (2AB^{T}A^{-1})^{2}
Array([[[1, 2], [3, 4]], [[5, 6], [7, 8]]])  ⟶  \begin{bmatrix}\begin{bmatrix}1&2\\3&4\end{bmatrix}&\begin{bmatrix}5&6\\7&8\end{bmatrix}\end{bmatrix}
5*meter/second**2  ⟶  \frac{5\,\text{m}}{\text{s}^{2}}
90*degree  ⟶  90^{\circ}
3*u**2*v - u + 1  ⟶  3u^{2}v-u+1
T(i, j, -l)  ⟶  T^{ij}{}_{l}
TensorElement(T(i, j, -l), {j: 1})  ⟶  T^{i,j=1}{}_{l}

# names
Symbol('alphahat_n')**2  ⟶  \hat{\alpha}_{n}^{2}
Symbol('Iunderline_1')*y  ⟶  \underline{I}_{1}y
Symbol('xprime')*y  ⟶  x'y
Symbol('"rate"')*x  ⟶  \text{rate}x

# single values
-oo  ⟶  -\infty
None  ⟶  \text{Unknown}
`;

const rows = table.split("\n").filter((row) => row.includes("⟶"));
const expressions = rows.map((row) => row.split("  ⟶")[0] as string);
let converter: CasConverter;
let python: PythonRunner;
let results: readonly CasBlocks[];

beforeAll(async () => {
  symbolRegistry.initAll(mathCompositeDefinitions);
  converter = createCasConverter(createCasContext(symbolRegistry));
  python = await startPython();
  results = (await dump(expressions)).map((value) => converter.toModel(value));
}, 120_000);

/** One that SymPy refuses gives its words in place of a result, and the others theirs. */
async function dump(values: readonly string[]): Promise<readonly unknown[]> {
  const program = `${prelude}
def dump_value(text):
    try:
        return ___tvSympyExprDump(eval(text))
    except Exception as error:
        return ___tvSympyExprDump(Symbol(str(error)))
json.dumps([dump_value(text) for text in json.loads(${JSON.stringify(JSON.stringify(values))})])`;
  return JSON.parse(await python.runRaw(program));
}

test("results read as people write mathematics", () => {
  const shown = results.map((blocks, index) => `${expressions[index]}  ⟶  ${toLatex(blocks)}`);
  expect(shown).toEqual(rows);
});

/** Without blanks, nor the words that make brackets as high as their content. */
function toLatex(blocks: readonly Block[]): string {
  const line = modelFactory.createLineFromBlocks(blocks);
  return fullLatexConverter
    .toLatex([line], { inMathExpression: true })
    .replace(/\\(left|right)(?![a-z])\.?|\\(?= )/g, "")
    .replace(/(?<!\\[a-z]*)\s+|\s+(?![a-z])/gi, "");
}

test("results hold the records that the editor makes itself", () => {
  const unknown = new Set<string>();
  const check = (block: Block) => {
    if (!block.type) return;
    const info = symbolRegistry.getByName(block.text);
    const own = info && symbolRegistry.getModelByInfo({ ...info, isExpanded: true });
    const { elements = {}, ...fields } = block as Partial<CompositeBlock>;
    const { elements: ownElements = {}, ...ownFields } = { ...own } as Partial<CompositeBlock>;
    const isGrid = "row" in fields;
    const hasKeys = isGrid || Object.keys(elements).every((key) => key in ownElements);
    const names = Object.keys(fields).filter((name) => name !== "bracket");
    if (!own || !hasKeys || !names.every((name) => name in ownFields)) unknown.add(block.text);
    for (const editor of Object.values(elements)) {
      for (const line of editor?.lines ?? []) line.blocks.forEach(check);
    }
  };
  results.flat().forEach(check);
  expect([...unknown]).toEqual([]);
});

/** Parts of results that were written so that they couldn't be read, or had another value then. */
const readAgain = `
solve(x**3 - 12, x)[1]
solve(x**3 - 12*a, x)[2]
solve(x**2 - 2*a*x + b, x)[0]
solve(a*x*exp(x) - 2, x)[0]**2
diff(2**x*3**(x*y), x, 2)
x**2*2**n*(x + 1)**k
Mul(x**2, 3, evaluate=False)
(-1)**n*2**n/3**(n + 1)
Float("1.5e20")*3**x
sqrt(x)*sqrt(y)*sqrt(2)
x**(S(1)/3)*(y - 1)**(S(1)/3)
-a*x/(b*y)
a - 2*(b - c)/3
(a/b)**n/(x - 1)**2
x**2*exp(-x**2/2)*sin(x)**2
sin(x)**n*log(x)**2*Abs(x - 1)
log(x)/log(2) - log(3)/(3*log(5))
integrate(exp(-x**2)*x**2, x)
integrate(exp(x**2), x)
integrate(1/log(x), x)
gamma(x + 1)**2*(x + 2)
uppergamma(n, x)*zeta(3)**2*LambertW(x)**3
Abs(x - 1)**(S(2)/3)
factorial(n + 1)**2/binomial(n, k)
Sum(x**n, (n, 0, k))*2
Mod(x + 1, 3)**2 - x
Piecewise((2**x*3**x, x < 0), (-x, True))
Matrix([[1, 2**x*3**y], [a/b, -1]])
`
  .trim()
  .split("\n");

test("a result can be computed with again", async () => {
  const dumps = await dump(readAgain);
  const numbers = "{x: -S(7)/5, y: -S(2)/3, n: 4, k: 2, a: S(1)/3, b: S(9)/4, c: 3}";
  for (const [index, value] of dumps.entries()) {
    const text = readAgain[index] as string;
    const program = converter.toPythonCode({ type: "expand", expr: converter.toModel(value) });
    const difference = `(oriExpr - (${text})).subs(${numbers}).doit()`;
    const [isSame] = await python.run(
      program.replace("expand(oriExpr)", () => `Matrix([N(${difference})]).norm() < 1e-9`),
    );
    expect(isSame, text).toMatchObject({ func: "BooleanTrue" });
  }
});
