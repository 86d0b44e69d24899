/** Signs that people type into text and that LaTeX only has in mathematics. */
const symbols: Readonly<Record<string, string>> = {
  "°": "{}^{\\circ}",
  Δ: "\\Delta{}",
  ν: "\\nu{}",
  μ: "\\mu{}",
  µ: "\\mu{}",
  σ: "\\sigma{}",
  τ: "\\tau{}",
  ω: "\\omega{}",
  ζ: "\\zeta{}",
  "⊥": "\\perp{}",
  θ: "\\theta{}",
  π: "\\pi{}",
  Ω: "\\Omega{}",
  λ: "\\lambda{}",
  "≈": "\\approx{}",
  "×": "\\times{}",
  "≥": "\\geq{}",
  "≤": "\\leq{}",
  "∅": "\\varnothing{}",
  "′": "{}^{\\prime}",
  "∂": "\\partial{}",
  "∇": "\\nabla{}",
  "″": "{}^{\\prime\\prime}",
  "…": "\\ldots{}",
  Σ: "\\Sigma{}",
  Γ: "\\Gamma{}",
  φ: "\\varphi{}",
  "∞": "\\infty{}",
  α: "\\alpha{}",
  β: "\\beta{}",
  γ: "\\gamma{}",
  δ: "\\delta{}",
  ε: "\\varepsilon{}",
  η: "\\eta{}",
  ψ: "\\psi{}",
  ℓ: "\\ell{}",
  "☉": "\\odot{}",
  "→": "\\rightarrow{}",
  ρ: "\\rho{}",
  "−": "-",
};

/**
 * Pairs by position, so both strings need the same order and length. A sign without a partner
 * would map to an empty string and vanish from the text.
 */
const pairUp = (signs: string, plain: string): ReadonlyMap<string, string> =>
  new Map([...signs].map((sign, index) => [sign, plain.charAt(index)]));

const scripts = [
  {
    command: "_",
    signs: pairUp("₀₁₂₃₄₅₆₇₈₉₊₋ₐₑₕᵢⱼₖₗₘₙₒₚᵣₛₜᵤᵥₓᵧ", "0123456789+-aehijklmnoprstuvxy"),
  },
  { command: "^", signs: pairUp("⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻ᵀ", "0123456789+-T") },
].map(({ command, signs }) => ({
  command,
  signs,
  run: new RegExp(`[${[...signs.keys()].join("")}]+`, "gu"),
}));

/**
 * The keys enter the character class unescaped and match one character at a time, so a new key
 * must be a single character without a special meaning there.
 */
const symbol = new RegExp(`[${Object.keys(symbols).join("")}]`, "gu");

/** Text with its Greek letters, small digits and the like as LaTeX without a Unicode font reads them. */
export function unicodeToTex(text: string): string {
  const ensure = (tex: string) => `\\ensuremath{${tex}}`;
  // Matches a plain letter followed by the combining dot, not a single precomposed character.
  const withDots = text.replace(/([a-z])\u0307/gi, (_, letter) => ensure(`\\dot{${letter}}`));
  // Neighbouring signs share one script: "x₁₂" becomes "x\ensuremath{_{12}}", not two subscripts
  // in a row.
  const withScripts = scripts.reduce(
    (written, { command, run, signs }) =>
      written.replace(run, (found) =>
        ensure(`${command}{${[...found].map((sign) => signs.get(sign)).join("")}}`),
      ),
    withDots,
  );
  // Runs last without harm to the earlier results, since the TeX they insert contains none of the
  // keys.
  return withScripts.replace(symbol, (sign) => ensure(symbols[sign] as string));
}
