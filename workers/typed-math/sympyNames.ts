// What editor names are called in a generated program. Only names of these tables and names that
// `symbolUtils` makes ever stand in one, so that no document can bring Python of its own.

/** Names that stand for a constant, unless the user declared them variables. Those of several
 * letters count only as a whole text. */
export const sympyConstantNames: ReadonlyMap<string, string> = new Map([
  ["e", "S.Exp1"],
  ["i", "S.ImaginaryUnit"],
  ["π", "S.Pi"],
  ["𝜋", "S.Pi"],
  ["°", "(S.Pi/180)"],
  ["∞", "S.Infinity"],
  ["-∞", "S.NegativeInfinity"],
  ["∞̃", "S.ComplexInfinity"],
  ["NaN", "S.NaN"],
  ...[
    ...["Catalan", "TribonacciConstant", "Reals", "Rationals", "Integers", "Naturals", "Naturals0"],
    ...["Complexes", "EmptySet", "UniversalSet"],
  ].map((name) => [name, `S.${name}`] as const),
]);

/** Letters that are read as a function. */
export const letterFunctionNames: ReadonlyMap<string, string> = new Map([
  ["Γ", "gamma"],
  ["𝛤", "gamma"],
  ["ℜ", "re"],
  ["ℑ", "im"],
]);

/** Signs that are letters for once: a differential operator, a degree. */
export const unicodeToPythonName: ReadonlyMap<string, string> = new Map([
  ["∂", "partial"],
  ["∇", "nabla"],
  ["⊗", "otimes"],
  ["∘", "circ"],
  ["℃", "celsius"],
  ["\u{1d6c1}", "mbfnabla"],
  ["\u{1d6db}", "mbfpartial"],
  ["\u{1d6fb}", "mitnabla"],
  ["\u{1d715}", "mitpartial"],
  ["\u{1d735}", "mbfitnabla"],
  ["\u{1d74f}", "mbfitpartial"],
  ["\u{1d76f}", "mbfsansnabla"],
  ["\u{1d789}", "mbfsanspartial"],
  ["\u{1d7a9}", "mbfitsansnabla"],
  ["\u{1d7c3}", "mbfitsanspartial"],
]);

/** Written as they are. */
const plainFunctions = `
  floor ceiling sign arg re im conjugate gamma lowergamma uppergamma erf erfc erfi li zeta polylog beta
  besselj bessely besseli besselk hankel1 hankel2 jn yn hn1 hn2 fresnels fresnelc digamma polygamma
  fibonacci lucas tribonacci harmonic totient reduced_totient primepi primenu primeomega Li Si Ci Ei
  Shi Chi stieltjes catalan bernoulli euler bell expint chebyshevt chebyshevu legendre laguerre
  hermite elliptic_k elliptic_f elliptic_e elliptic_pi dirichlet_eta lerchphi jacobi gegenbauer
  assoc_legendre assoc_laguerre divisor_sigma udivisor_sigma polar_lift mathieuc mathieus
  mathieucprime mathieusprime airyai airybi meijerg hyper factorial factorial2 subfactorial
  DiracDelta Heaviside KroneckerDelta LeviCivita LambertW SingularityFunction FallingFactorial
  RisingFactorial TensorProduct KroneckerProduct HadamardProduct HadamardPower Trace And Or Not
  Implies Equivalent Xor Union Intersection SymmetricDifference Complement ProductSet Contains Range
  Lambda ImageSet ConditionSet ComplexRegion PolynomialRing FractionField FiniteField`;
const trigonometric = "cos sin tan cot sec csc sinc asin acos atan acot asec acsc atan2";
const hyperbolic = "sinh cosh tanh coth sech csch asinh acosh atanh acoth asech acsch";
const predicates = `
  integer positive negative zero nonzero real rational irrational algebraic transcendental complex
  imaginary even odd prime finite infinite commutative hermitian`;

/** From an editor function name to the Python that names SymPy's function. */
export const sympyFunctionPaths: ReadonlyMap<string, string> = new Map([
  ...withPath("", plainFunctions),
  ...withPath("trigonometric.", trigonometric),
  ...withPath("hyperbolic.", hyperbolic),
  ...withPath("Q.", predicates),
  ["exp", "exponential.exp"],
  ["ln", "exponential.log"],
  ["log", "exponential.log"],
  ["max", "miscellaneous.Max"],
  ["min", "miscellaneous.Min"],
  ["abs", "Abs"],
  ["ceil", "ceiling"],
  ["sgn", "sign"],
  ["mod", "Mod"],
  ["bmod", "Mod"],
  ["ynm", "Ynm"],
  ["znm", "Znm"],
  ["tr", "Trace"],
  ["det", "__det"],
  // Commands of the editor that SymPy calls otherwise
  ["ceil-fun", "ceiling"],
  ["gcd", "__gcd"],
  ["lcm", "__lcm"],
  // Those of plots
  ["sqrt", "sqrt"],
  ["cbrt", "__cbrt"],
  ["nthRoot", "__root"],
  ["square", "__square"],
  ["cube", "__cube"],
  ["pow", "Pow"],
  ["expm1", "__expm1"],
  ["log1p", "__log1p"],
  ["hypot", "__hypot"],
  ["norm", "Abs"],
  ["fix", "__fix"],
  ["round", "__round"],
  ["combinations", "binomial"],
  ["permutations", "ff"],
  ["sum", "Add"],
  ["prod", "Mul"],
  ["mean", "__mean"],
  ["lg", "__log10"],
  ["log10", "__log10"],
  ["log2", "__log2"],
  ...["Laplace", "Fourier", "Mellin", "Sine", "Cosine"].flatMap((name) => [
    [`${name.toLowerCase()}_transform`, `${name}Transform`] as const,
    [`inverse_${name.toLowerCase()}_transform`, `Inverse${name}Transform`] as const,
  ]),
]);

function withPath(path: string, names: string): (readonly [name: string, path: string])[] {
  return names
    .trim()
    .split(/\s+/)
    .map((name) => [name, path + name]);
}
