/**
 * Spells a counter in Roman letters by greedy subtraction, which relies on the pairs running from
 * largest to smallest.
 */
const numerals: readonly (readonly [value: number, letters: string])[] = [
  [1000, "M"],
  [900, "CM"],
  [500, "D"],
  [400, "CD"],
  [100, "C"],
  [90, "XC"],
  [50, "L"],
  [40, "XL"],
  [10, "X"],
  [9, "IX"],
  [5, "V"],
  [4, "IV"],
  [1, "I"],
];

/** Counters of lists, sections and footnotes; nothing below 1 has a numeral. */
export const romanNumerals = {
  toRoman,
  toRomanLower: (value: number): string => toRoman(value).toLowerCase(),
};

function toRoman(value: number): string {
  let rest = value;
  let text = "";
  for (const [step, letters] of numerals) {
    // For 1994 the steps taken are 1000, 900, 90 and 4, giving MCMXCIV.
    while (rest >= step) {
      text += letters;
      rest -= step;
    }
  }
  return text;
}
