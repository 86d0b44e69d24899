// Characters that LaTeX puts together from several parts, such as "{}^{\circ}" for a degree. The
// reader finds them by that text, before it takes it for a formula.
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { escapePattern, type LatexSource } from "./LatexSource.ts";

interface Composed {
  readonly latex: string;
  readonly pattern: RegExp;
  readonly symbol: string;
}

/** Blanks may stand behind the names in it, and a letter without braces. */
function compose(latex: string, symbol: string): Composed {
  const text = escapePattern(latex)
    .replace(/\\\\[a-zA-Z]+(?=\\)/g, "$&\\s*")
    .replace(/^(\\\\math[a-z]+\\s\*)\\\{(\w)\\\}$/, "$1(?:\\{$2\\}|$2)");
  const end = /\\[a-zA-Z]+$/.test(latex) ? "(?![a-zA-Z])" : "";
  return { latex, pattern: new RegExp(text + end, "y"), symbol };
}

const start = /\\[a-z]+|\\?[\s\S]/iy;
/** What people write like the others, by how it begins. */
const alsoWritten: Readonly<Record<string, readonly Composed[]>> = {
  "\\not": [compose("\\not\\in", "∉"), compose("\\not=", "≠")],
  "{": [compose("{}^\\circ", "°")],
};
let composed: ReadonlyMap<string, readonly Composed[]> | undefined;

/** The character whose LaTeX stands here, which is taken then. */
export function takeComposedSymbol(source: LatexSource): string | undefined {
  composed ??= collect();
  const candidates = composed.get(source.look(start)?.[0] ?? "");
  return candidates?.find(({ pattern }) => source.take(pattern))?.symbol;
}

const accent =
  /\\([`'^"~=.]|[Hcvukdrb](?![a-zA-Z]))\s*(?:\{\s*(\\?\p{L})\s*\}|(\\?[a-zA-Z]))(?:\{\})?/uy;
const marks = new Map(
  Object.entries({
    ...{ "`": "\u0300", "'": "\u0301", "^": "\u0302", "~": "\u0303", "=": "\u0304", u: "\u0306" },
    ...{ ".": "\u0307", '"': "\u0308", r: "\u030a", H: "\u030b", v: "\u030c", d: "\u0323" },
    ...{ c: "\u0327", k: "\u0328", b: "\u0331" },
  }),
);

/** The letter with its accent that the LaTeX begins with, as it is written. */
export function findAccentedLetter(latex: string): string | undefined {
  accent.lastIndex = 0;
  return accent.exec(latex)?.[0];
}

/** The registry knows letters with accents by their commands in text; others get their mark. */
export function takeAccentedLetter(source: LatexSource): string | undefined {
  return source.attempt(() => {
    const [found, sign = "", braced, bare] = source.take(accent) ?? [];
    const letter = (braced ?? bare)?.replace("\\", "");
    const mark = marks.get(sign);
    if (!found || !letter || !mark) return undefined;
    const known = symbolRegistry.getByName(`\\${sign}{${letter}}`)?.symbol;
    return known ?? `${letter}${mark}`.normalize("NFC");
  });
}

/** Upright letters and small fractions look like signs that are written so. They are what they say. */
const plain = /^\\(?:mathrm\{[a-zA-Z]\}|tfrac|sqrt)/;

function collect(): ReadonlyMap<string, readonly Composed[]> {
  const byStart = new Map<string, Composed[]>();
  for (const { filterTag, isHidden, names, symbol = "" } of symbolRegistry.getAllTextSymbols()) {
    const [latex = ""] = names;
    // Letters of other alphabets are plain ones with a style.
    if (
      !/..[{\\]|^\{,\}$/.test(latex) ||
      plain.test(latex) ||
      (isHidden && !latex.startsWith("\\mathbin"))
    )
      continue;
    start.lastIndex = 0;
    const [first = ""] = start.exec(latex) ?? [];
    const isAccent = filterTag === "accent" && first !== "\\text";
    if (isAccent && symbolRegistry.getCustomSymbolComponent(first)) continue;
    byStart.set(first, [...(byStart.get(first) ?? []), compose(latex, symbol)]);
  }
  for (const [first, others] of Object.entries(alsoWritten)) byStart.get(first)?.push(...others);
  // "^{\prime}" is how another one begins
  for (const group of byStart.values()) group.sort((a, b) => b.latex.length - a.latex.length);
  return byStart;
}
