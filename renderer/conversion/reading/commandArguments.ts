// What stands behind a command that the registry has, or that stays LaTeX.
import type { SymbolDefinition } from "../../symbols/types.ts";

/** Commands whose arguments are keys, files and numbers, which no text is made of. */
export const hasKeys =
  /^\\(?:[a-zA-Z]*cite[a-z]*|[a-zA-Z]*ref|[gG]ls[a-z]*|bibitem|ce|ding|(?:fp|int)eval|genfrac|include(?:graphics)?|input|num|pgfmath[a-z]+|qty|SI|SIrange|si|unit)$/;

/** Parts of proofs, boxes and words between rows, whose arguments are text in formulas, too. */
export const textParts =
  /^\\(?:AxiomC|[A-Z][a-z]+InfC|(?:Left|Right)Label|(?:short)?intertext|[lr]lap|(?:f|fcolor|color|frame|make|par|resize|rotate|scale)box)$/;

/** Blocks that formulas don't take. */
export const isForText = (definition: SymbolDefinition): boolean =>
  [definition.getSymbolInfo()].flat().some((info) => info.insertInTextModeOnly);

/** Of commands whose arguments aren't their elements, one by one. */
export const argumentCounts: Readonly<Record<string, number>> = {
  "\\longdivision": 0,
  "\\binom": 2,
  "\\prescript": 3,
  "\\tallymark": 1,
  "\\bra": 1,
  "\\ket": 1,
  "\\bra\\ket": 2,
  "\\expval": 2,
  "\\mel": 3,
};

/** Of commands that begin with the names of colours, places or sizes, and end with text. */
export const keyCounts = new Map([
  ["\\colorbox", 1],
  ["\\fcolorbox", 2],
  ["\\hyperlink", 1],
  ["\\hypertarget", 1],
  ["\\resizebox", 2],
]);

/** Of commands that formulas can hold too, or whose arguments are no elements. */
export const argumentsInText = new Map([
  ["\\anchor-tag", 0],
  ["\\anchor-tag-ref", 0],
  ["\\footnote", 1],
  ["\\qed", 0],
  ["\\cite", 1],
]);
