/** Functions of SymPy that mathematics may spell out although the editor has no command for them.
 * The first nineteen are predicates of assumptions. */
export const extraFuncNames: readonly string[] = `
  integer positive negative zero nonzero real rational irrational algebraic transcendental complex
  imaginary even odd prime finite infinite commutative hermitian

  hankel1 hankel2 jn yn hn1 hn2 fresnels fresnelc lucas tribonacci reduced_totient primenu
  primeomega stieltjes catalan bernoulli euler bell expint chebyshevt chebyshevu legendre laguerre
  hermite elliptic_k elliptic_f elliptic_e elliptic_pi dirichlet_eta lerchphi jacobi gegenbauer
  assoc_legendre assoc_laguerre divisor_sigma udivisor_sigma polar_lift mathieuc mathieus
  mathieucprime mathieusprime ynm znm meijerg hyper factorial factorial2 subfactorial DiracDelta
  Heaviside KroneckerDelta LeviCivita LambertW SingularityFunction FallingFactorial RisingFactorial
  TensorProduct KroneckerProduct HadamardProduct HadamardPower Trace tr
`
  .trim()
  .split(/\s+/);
