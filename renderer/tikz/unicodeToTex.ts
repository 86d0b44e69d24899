import { scriptSigns } from "../model/fonts/scriptSigns.ts";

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

const { subscripts, superscripts, toPlain } = scriptSigns;

const anyOf = (signs: Iterable<string>): string => `[${[...signs].join("")}]`;
const special = [
  "([A-Za-z])\\u0307",
  `(${anyOf(subscripts.keys())}+)`,
  `(${anyOf(superscripts.keys())}+)`,
  `(${anyOf(Object.keys(symbols))})`,
].join("|");
const specialSigns = new RegExp(special, "gu");

/** Text with its Greek letters, small digits and the like as LaTeX without a Unicode font reads them. */
export const unicodeToTex = (text: string): string =>
  text.replace(specialSigns, (...found) => `\\ensuremath{${writeSpecial(found)}}`);

/** What a match of `special` stands for. */
function writeSpecial([sign, dotted, subscript, superscript, symbol]: readonly string[]) {
  if (dotted) return `\\dot{${dotted}}`;
  if (subscript) return `_{${toPlain(subscript, subscripts)}}`;
  if (superscript) return `^{${toPlain(superscript, superscripts)}}`;
  return symbol && symbols[sign as string];
}

const escapes: Readonly<Record<string, string>> = {
  "\\": "\\textbackslash{}",
  "{": "\\{",
  "}": "\\}",
  $: "\\$",
  "&": "\\&",
  "%": "\\%",
  "#": "\\#",
  _: "\\_",
  "^": "\\textasciicircum{}",
  "~": "\\textasciitilde{}",
  "°": "\\ensuremath{^{\\circ}}",
  Δ: "\\ensuremath{\\Delta}",
  ν: "\\ensuremath{\\nu}",
  ₐ: "\\ensuremath{_{a}}",
  "−": "-",
  "\n": " ",
  "\r": " ",
};

/** Plain text for the text of a picture: no sign of it is a command. */
export const tikzEscapeText = (text: string): string =>
  unicodeToTex(text.replace(/[\\{}$&%#_^~°Δνₐ−\n\r]/g, (sign) => escapes[sign] as string));
