import type { SymbolRegistry } from "../symbols/symbolRegistry.ts";
import type { CasContext } from "./types.ts";

type Registry = Pick<
  SymbolRegistry,
  "getAllSymbols" | "getAllTextSymbols" | "getCustomSymbolComponent"
>;

/** What the worker has to know of the editor's symbols. */
export function createCasContext(registry: Registry): CasContext {
  return {
    constantTextFuncs: [...new Set([...findFunctionNames(registry), ...extraFuncNames])],
    symbolLatexNames: Object.fromEntries(findLetterNames(registry)),
  };
}

function findFunctionNames(registry: Registry): readonly string[] {
  return registry.getAllSymbols().flatMap(({ type, names: [name = ""] }) => {
    const definition = type === "composite" && registry.getCustomSymbolComponent(name);
    const isFunction = definition && definition.isConstantText && definition.isOperatorName;
    return isFunction ? [name.slice(1)] : [];
  });
}

function findLetterNames(registry: Registry): readonly (readonly [name: string, sign: string])[] {
  return registry
    .getAllTextSymbols()
    .filter(({ category }) => category === "A")
    .flatMap(({ names, symbol = "" }) =>
      names.filter(isPlainCommand).map((name) => [name.slice(1), symbol] as const),
    );
}

function isPlainCommand(name: string): boolean {
  return /^\\[^{}]{2,}$/.test(name);
}

/** Names of SymPy that a text may spell: first what an assumption says of its variable. */
const extraFuncNames = `
  integer positive negative zero nonzero real rational irrational algebraic transcendental complex
  imaginary even odd prime finite infinite commutative hermitian
  hankel1 hankel2 jn yn hn1 hn2 fresnels fresnelc lucas tribonacci reduced_totient primenu primeomega
  stieltjes catalan bernoulli euler bell expint chebyshevt chebyshevu legendre laguerre hermite
  elliptic_k elliptic_f elliptic_e elliptic_pi dirichlet_eta lerchphi jacobi gegenbauer
  assoc_legendre assoc_laguerre divisor_sigma udivisor_sigma polar_lift mathieuc mathieus
  mathieucprime mathieusprime ynm znm meijerg hyper factorial factorial2 subfactorial DiracDelta
  Heaviside KroneckerDelta LeviCivita LambertW SingularityFunction FallingFactorial RisingFactorial
  TensorProduct KroneckerProduct HadamardProduct HadamardPower Trace tr`
  .trim()
  .split(/\s+/);
