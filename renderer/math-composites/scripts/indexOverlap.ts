import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { Block } from "../../model/records/types.ts";

/**
 * How far, in em, a subscript reaches under the end of the block before it: it stands under primes
 * and under the head of an f or V, not behind them.
 */
export function getIndexOverlap(previous: Block | undefined, family: string | undefined): number {
  if (!previous || !blockKinds.isTextBlockModel(previous)) return 0;
  const { leaningLetters, primeMargins } = getMathFontFamily(family).scripts;
  const lean = { f: 0.1, ...leaningLetters }[previous.text.at(-1) ?? ""];
  const mathType = previous.style?.mathType;
  const isSlanted = !mathType || mathType === "\\boldsymbol";
  if (lean && isSlanted) return lean;
  const [primes = ""] = previous.text.match(/['′″‴⁗]+$/) ?? [];
  const widths = primeMargins ?? getMathFontFamily(undefined).scripts.primeMargins ?? {};
  return widths[primes] ?? Array.from(primes, (prime) => widths[prime] ?? 0).reduce(sum, 0);
}

function sum(a: number, b: number): number {
  return a + b;
}
