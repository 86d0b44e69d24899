// Characters that LaTeX puts together from several parts, such as "{}^{\circ}" for a degree. The
// reader finds them by that text, before it takes it for a formula.
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { LatexSource } from "./LatexSource.ts";

interface Composed {
  readonly latex: string;
  readonly symbol: string;
}

const start = /\\[a-z]+|\\?[\s\S]/iy;
/** Signs with a command of their own that people write like the others. */
const negated: readonly Composed[] = [
  { latex: "\\not\\in", symbol: "∉" },
  { latex: "\\not=", symbol: "≠" },
];
let composed: ReadonlyMap<string, readonly Composed[]> | undefined;

/** The character whose LaTeX stands here, which is taken then. */
export function takeComposedSymbol(source: LatexSource): string | undefined {
  composed ??= collect();
  const candidates = composed.get(source.look(start)?.[0] ?? "");
  return candidates?.find(({ latex }) => source.takeText(latex))?.symbol;
}

const accent = /\\([`'^"~=.]|[Hcvukdr](?![a-zA-Z]))\s*(?:\{\s*(\\?[a-zA-Z])\s*\}|(\\?[a-zA-Z]))/y;

/** The registry knows letters with accents by their commands in text. */
export function takeAccentedLetter(source: LatexSource): string | undefined {
  return source.attempt(() => {
    const found = source.take(accent);
    const letter = (found?.[2] ?? found?.[3])?.replace("\\", "");
    return found ? symbolRegistry.getByName(`\\${found[1]}{${letter}}`)?.symbol : undefined;
  });
}

/** Upright letters and small fractions look like signs that are written so. They are what they say. */
const plain = /^\\(?:mathrm\{[a-zA-Z]\}|tfrac|sqrt)/;

function collect(): ReadonlyMap<string, readonly Composed[]> {
  const byStart = new Map<string, Composed[]>();
  for (const { filterTag, isHidden, names, symbol = "" } of symbolRegistry.getAllTextSymbols()) {
    const [latex = ""] = names;
    // Letters of other alphabets are plain ones with a style.
    if (!/..[{\\]/.test(latex) || plain.test(latex) || (isHidden && !latex.startsWith("\\mathbin")))
      continue;
    start.lastIndex = 0;
    const [first = ""] = start.exec(latex) ?? [];
    const isAccent = filterTag === "accent" && first !== "\\text";
    if (isAccent && symbolRegistry.getCustomSymbolComponent(first)) continue;
    byStart.set(first, [...(byStart.get(first) ?? []), { latex, symbol }]);
  }
  byStart.get("\\not")?.push(...negated);
  // "^{\prime}" is how another one begins
  for (const group of byStart.values()) group.sort((a, b) => b.latex.length - a.latex.length);
  return byStart;
}
