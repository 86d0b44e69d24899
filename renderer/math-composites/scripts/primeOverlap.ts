import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { Block } from "../../model/records/types.ts";

/**
 * The width in em of the primes at the end of the block before a subscript, which stands under
 * them and not behind them.
 */
export function getPrimeOverlap(previous: Block | undefined, family: string | undefined): number {
  if (!previous || !blockKinds.isTextBlockModel(previous)) return 0;
  const [primes = ""] = previous.text.match(/['′″‴⁗]+$/) ?? [];
  const widths =
    getMathFontFamily(family).scripts.primeMargins ??
    getMathFontFamily(undefined).scripts.primeMargins ??
    {};
  return widths[primes] ?? Array.from(primes, (prime) => widths[prime] ?? 0).reduce(sum, 0);
}

function sum(a: number, b: number): number {
  return a + b;
}
