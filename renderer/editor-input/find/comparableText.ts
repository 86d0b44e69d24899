import { mathCharacters } from "../../model/edit/mathCharacters.ts";
import { mathAlphabets } from "../../model/fonts/mathAlphabets.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { decimalComma } from "../../model/records/decimalComma.ts";
import type { Block } from "../../model/records/types.ts";

/** A text as searches compare it. The number of characters that a reader sees stays. */
export type ToComparable = (block: Pick<Block, "style" | "text">) => string;

/** Without what no search in words asks for: case, and whether an accent is a character of its own. */
export const compareWords: ToComparable = ({ text }) => normalize(text).toLowerCase();

/** In formulas "r", "R" and a bold "R" are different things: each alphabet has letters of its own here,
 * from those that Unicode leaves free. */
export const compareFormulas: ToComparable = ({ style, text }) => {
  const alphabet = mathAlphabets.indexOf(style?.mathType ?? "");
  const written = normalize(text);
  return alphabet < 0
    ? written
    : written.replace(/[a-z\u0370-\u03ff]/gi, (letter) =>
        String.fromCodePoint(0xf_0000 + alphabet * 0x400 + letter.charCodeAt(0)),
      );
};

/** "→" is the same sign whether it was typed as a character or as a command. */
export function writeSign(block: Block): Block {
  const sign = mathCharacters.toCharacter(block);
  return sign ? { id: block.id, text: sign } : block;
}

/** A formula has its text in pieces, which differ in style. They are joined as they are compared. */
export function joinTexts(blocks: readonly Block[]): readonly Block[] {
  const joined: Block[] = [];
  for (const block of blocks.map(writeSign)) {
    if (!blockKinds.isTextBlockModel(block)) {
      joined.push(block);
      continue;
    }
    const text = compareFormulas(block);
    const last = joined.at(-1);
    if (last && blockKinds.isTextBlockModel(last)) {
      joined[joined.length - 1] = { ...last, text: last.text + text };
    } else if (text) joined.push({ id: block.id, text });
  }
  return joined;
}

/** Unicode has some signs twice, as a letter and as a unit or an operator; most are made one by
 * `normalize`. */
const doubledSigns: Readonly<Record<string, string>> = {
  [decimalComma]: ",",
  "\u00b5": "μ",
  "\u2206": "Δ",
  "\u22c5": "·",
};
const doubled = new RegExp(Object.keys(doubledSigns).join("|"), "g");

const normalize = (text: string): string =>
  text.normalize().replace(doubled, (sign) => doubledSigns[sign] ?? sign);

/** The signs of the keyboard, with those that print in their place: the fixed and narrow blanks of
 * French, curved apostrophes and quotes, hyphens. */
const printedSigns: Readonly<Record<string, string>> = {
  " ": "[ \u00a0\u2002-\u200a\u202f]",
  "'": "['‘’‚ʼ]",
  '"': '["“”„]',
  "-": "[-‐‑]",
};

/**
 * What finds a comparable text among others, as the source of a pattern. A sign of the keyboard finds
 * all that look like it; one of those finds only itself, so that „ can be replaced and “ stays.
 */
export const toSearchPattern = (comparable: string): string =>
  comparable.replace(/[^\p{L}\p{N}]/gu, (sign) => printedSigns[sign] ?? `\\${sign}`);
