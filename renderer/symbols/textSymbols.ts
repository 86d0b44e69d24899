// The characters that have a name in LaTeX. Most stand in the tables of `text-symbols/`; those that
// follow a rule (math alphabets, letters with accents, small raised digits) are made here.
import { arrows } from "./text-symbols/arrowSymbols.ts";
import { greek } from "./text-symbols/greekSymbols.ts";
import {
  letterLike,
  lookAlikes,
  punctuation,
  spaces,
  writtenSymbols,
} from "./text-symbols/letterSymbols.ts";
import { bigOperators, binary } from "./text-symbols/operatorSymbols.ts";
import { negatedRelations, relations } from "./text-symbols/relationSymbols.ts";
import { delimiters, dots, shapes } from "./text-symbols/shapeSymbols.ts";
import type { TextSymbolGroup, TextSymbolRow } from "./text-symbols/types.ts";
import type { SymbolInfo } from "./types.ts";

/** The whole table, in its fixed order. No name stands twice. */
export function createTextSymbols(): readonly SymbolInfo[] {
  const groups = [
    ...[greek, binary, relations, negatedRelations, arrows, bigOperators, letterLike, dots],
    ...[delimiters, shapes, punctuation, writtenSymbols, createAccentedLetters(), spaces],
    ...[lookAlikes, createMathAlphabets(), createSmallDigits()],
  ];
  const names = new Set<string>();
  const infos: SymbolInfo[] = [];
  for (const group of groups) {
    for (const row of group.symbols) {
      const info = createTextSymbol(group, row);
      // The tables name some characters that a rule makes again.
      if (names.has(info.names[0] as string)) continue;
      for (const name of info.names) names.add(name);
      infos.push(info);
    }
  }
  return infos;
}

function createTextSymbol(group: TextSymbolGroup, row: TextSymbolRow): SymbolInfo {
  const [symbol, nameText, description, category = group.category] = row;
  const names = nameText.split(" ");
  // Lists show the command, not how LaTeX puts the character together.
  const isExpression = names.length > 1 && nameText.includes("{");
  return {
    symbol,
    names,
    displayName: isExpression ? names.slice(1).join(" ") : undefined,
    description,
    searchText: `${nameText} ${description}`,
    category,
    filterTag: group.tag,
    isHidden: group.isHidden,
  };
}

/** Ranges of the styled letters, A to Z and a to z or digits; the missing ones are older
 * characters of their own. */
const mathAlphabets: readonly [command: string, first: number, count: number, older?: string][] = [
  ["mathbf", 0x1d400, 52],
  ["mathbf", 0x1d7ce, 10],
  ["mathnormal", 0x1d434, 52, "ℎ"],
  ["boldsymbol", 0x1d468, 52],
  ["mathcal", 0x1d49c, 26, "ℬℰℱℋℐℒℳℛ"],
  ["mathscr", 0x1d4b6, 26, "ℯℊℴ"],
  ["mathfrak", 0x1d504, 52, "ℭℌℨ"],
  ["mathbb", 0x1d538, 52],
  ["mathbb", 0x1d7d8, 10],
  ["mathsf", 0x1d5a0, 52],
  ["mathsf", 0x1d7e2, 10],
  ["mathtt", 0x1d670, 52],
  ["mathtt", 0x1d7f6, 10],
];

function createMathAlphabets(): TextSymbolGroup {
  const symbols = mathAlphabets.flatMap(([command, first, count, older = ""]) => {
    const range = Array.from({ length: count }, (_, index) => String.fromCodePoint(first + index));
    return [...range, ...older].flatMap((symbol): TextSymbolRow[] => {
      const letter = symbol.normalize("NFKC");
      return letter === symbol ? [] : [[symbol, `\\${command}{${letter}}`, `${command} ${letter}`]];
    });
  });
  return { tag: "letter", category: "A", isHidden: true, symbols };
}

/** The accent commands of mathematics and of text; some exist in text only. */
const accents: readonly [mark: string, math: string, text: string, description: string][] = [
  ["\u0300", "\\grave", "\\`", "grave accent"],
  ["\u0301", "\\acute", "\\'", "acute accent"],
  ["\u0302", "\\hat", "\\^", "circumflex"],
  ["\u0303", "\\tilde", "\\~", "tilde"],
  ["\u0308", "\\ddot", '\\"', "two dots"],
  ["\u030a", "\\mathring", "\\r", "ring"],
  ["\u030c", "\\check", "\\v", "caron"],
  ["\u0304", "\\bar", "\\=", "macron"],
  ["\u0306", "\\breve", "\\u", "breve"],
  ["\u0307", "\\dot", "\\.", "dot above"],
  ["\u030b", "", "\\H", "double acute accent"],
  ["\u0327", "", "\\c", "cedilla"],
  ["\u0328", "", "\\k", "ogonek"],
  ["\u0323", "", "\\d", "dot below"],
];

function createAccentedLetters(): TextSymbolGroup {
  const letters = [..."ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"];
  const symbols = letters.flatMap((letter) =>
    accents.flatMap(([mark, math, text, description]): TextSymbolRow[] => {
      const symbol = (letter + mark).normalize("NFC");
      if (symbol.length > 1) return [];
      const inText = `${text}{${letter}}`;
      const base = /[ij]/.test(letter) ? `\\${letter}math` : letter;
      const inMath = math ? `${math}{${base}}` : `\\text{${inText}}`;
      return [[symbol, `${inMath} ${inText}`, `${letter} with ${description}`]];
    }),
  );
  return { tag: "accent", category: "A", symbols };
}

function createSmallDigits(): TextSymbolGroup {
  const rows = (characters: string, plain: string, sign: string, place: string) =>
    Array.from(characters, (symbol, index): TextSymbolRow => {
      const letter = plain[index] as string;
      return [symbol, `{}${sign}{${letter}}`, `${place} ${letter}`];
    });
  return {
    tag: "digit",
    category: "N",
    isHidden: true,
    symbols: [
      ...rows("⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁼⁽⁾ⁿⁱ", "0123456789+-=()ni", "^", "superscript"),
      ...rows("₀₁₂₃₄₅₆₇₈₉₊₋₌₍₎", "0123456789+-=()", "_", "subscript"),
    ],
  };
}
