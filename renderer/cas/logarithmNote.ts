import { listExpressionBlocks } from "./expressionBlocks.ts";
import type { CasBlocks } from "./types.ts";

/** At school, log without a base is another one than in results. */
export function logarithmNote(blocks: CasBlocks): string {
  const texts = listExpressionBlocks(blocks).map(({ text }) => text);
  const isPlain = /log(?!\d|\\index|\\power-index)/.test(texts.join(""));
  return isPlain ? "“log” is the natural logarithm; write log10 for base 10." : "";
}
