// Word processors write Greek letters and signs also as Latin ones, in fonts that have others in their
// place: an "m" in the font "Symbol" is a "μ".

type Signs = ReadonlyMap<number, string>;

const readSigns = (...runs: readonly (readonly [start: number, signs: string])[]): Signs =>
  new Map(runs.flatMap(([start, signs]) => [...signs].map((sign, at) => [start + at, sign])));

const symbol = readSigns(
  [0x22, "∀#∃%&∋()∗+,−./0123456789:;<=>?"],
  [0x40, "≅ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_‾αβχδεφγηιϕκλμνοπθρστυϖωξψζ{|}∼"],
  [0xa1, "ϒ′≤⁄∞ƒ♣♦♥♠↔←↑→↓°±″≥×∝∂•÷≠≡≈…"],
  [0xc0, "ℵℑℜ℘⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉∠∇®©™∏√⋅¬∧∨⇔⇐⇑⇒⇓◊⟨®©™∑"],
  [0xf1, "⟩∫"],
);
// What "-->", "==>" and ":)" become as they are typed there, and ticks.
const wingdings = readSigns([0x4a, "☺😐☹"], [0xdf, "←→"], [0xe7, "⇐⇒"], [0xf3, "⇔"], [0xfb, "✗✓"]);
const fonts = new Map([
  ["symbol", symbol],
  ["wingdings", wingdings],
]);

/** Writes the signs themselves.
 * @returns whether there were any, which the plain text beside the HTML lacks */
export function writeSymbols(body: HTMLElement): boolean {
  let isChanged = false;
  const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) {
    const text = texts.currentNode as Text;
    const signs = fonts.get(findFont(text.parentElement));
    if (!signs) continue;
    // Some keep the letters of such fonts where Unicode leaves room for them.
    const written = text.data.replace(
      /[!-\xff\uf020-\uf0ff]/g,
      (letter) => signs.get(letter.charCodeAt(0) % 0xf000) ?? letter,
    );
    isChanged ||= written !== text.data;
    text.data = written;
  }
  return isChanged;
}

/** The first one that the text asks for. */
function findFont(element: HTMLElement | null): string {
  if (!element) return "";
  const names = element.style.fontFamily || element.getAttribute("face");
  if (!names) return findFont(element.parentElement);
  return /^["']?([^"',]*)/.exec(names)?.[1]?.trim().toLowerCase() ?? "";
}
