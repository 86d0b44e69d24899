const pairUp = (signs: string, plain: string): ReadonlyMap<string, string> => {
  const letters = [...plain];
  return new Map([...signs].map((sign, index) => [sign, letters[index] as string]));
};

const raisedStar = "\u20F0";

/**
 * The small letters and digits of Unicode with what they stand for. It has no small y: the Greek
 * gamma, which looks like one, takes its place, and a small capital that of C.
 */
export const scriptSigns = {
  subscripts: pairUp("₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎ₐₑₕᵢⱼₖₗₘₙₒₚᵣₛₜᵤᵥₓᵧᴄ", "0123456789+-=()aehijklmnoprstuvxyC"),
  superscripts: pairUp(`⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿⁱᵀ${raisedStar}`, "0123456789+-=()niT*"),
  raisedStar,

  toPlain: (signs: string, table: ReadonlyMap<string, string>): string =>
    [...signs].map((sign) => table.get(sign) ?? sign).join(""),
};
