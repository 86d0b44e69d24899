/** The editor writes small Greek letters as those of formulas, and all others plainly. Keyboards and
 * copied texts bring the other forms, too. The page shows no difference, so there is none. */
export function toEditorLetters(text: string): string {
  return text.replace(
    /[\u{1d434}-\u{1d467}\u{1d6e2}-\u{1d6fa}ℎ∆µ]|[α-ωϑϕϖϰϱϵ]/gu,
    (letter) => greek.get(letter) ?? (letter === "∆" ? "Δ" : letter.normalize("NFKC")),
  );
}

const greek: ReadonlyMap<string, string> = new Map([
  ...Array.from("αβγδεζηθικλμνξοπρςστυφχψω", (letter, index): [string, string] => [
    letter,
    String.fromCodePoint(0x1d6fc + index),
  ]),
  ...Array.from("ϵϑϰϕϱϖ", (letter, index): [string, string] => [
    letter,
    String.fromCodePoint(0x1d716 + index),
  ]),
  ["µ", "𝜇"],
]);
