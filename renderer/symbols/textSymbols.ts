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

const capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
const smallLetters = capitals.toLowerCase();
const letters = capitals + smallLetters;
const digits = "0123456789";

/** Where the styled letters begin. Some are older characters of their own, listed after the plain
 * letters that they stand for. */
const mathAlphabets: readonly [
  command: string,
  characters: string,
  first: number,
  plain?: string,
  older?: string,
][] = [
  ["mathbf", letters, 0x1d400],
  ["mathbf", digits, 0x1d7ce],
  ["mathnormal", letters, 0x1d434, "h", "ℎ"],
  ["boldsymbol", letters, 0x1d468],
  ["mathcal", capitals, 0x1d49c, "BEFHILMR", "ℬℰℱℋℐℒℳℛ"],
  ["mathscr", smallLetters, 0x1d4b6, "ego", "ℯℊℴ"],
  ["mathfrak", letters, 0x1d504, "CHIRZ", "ℭℌℑℜℨ"],
  ["mathbb", letters, 0x1d538, "CHNPQRZ", "ℂℍℕℙℚℝℤ"],
  ["mathbb", digits, 0x1d7d8],
  ["mathsf", letters, 0x1d5a0],
  ["mathsf", digits, 0x1d7e2],
  ["mathtt", letters, 0x1d670],
  ["mathtt", digits, 0x1d7f6],
];

function createMathAlphabets(): TextSymbolGroup {
  const symbols: TextSymbolRow[] = [];
  for (const [command, characters, first, plain = "", older = ""] of mathAlphabets) {
    for (const [index, character] of [...characters].entries()) {
      const symbol = older[plain.indexOf(character)] ?? String.fromCodePoint(first + index);
      symbols.push([symbol, `\\${command}{${character}}`, `${command} ${character}`]);
    }
  }
  return { tag: "letter", category: "A", isHidden: true, symbols };
}

/** The accent's command in mathematics and in text (some exist in text only), the letters that take
 * it, and how they look then. Composing them at start would take a third of the table's time. */
const accents: readonly [
  math: string,
  text: string,
  description: string,
  plain: string,
  accented: string,
][] = [
  ["\\grave", "\\`", "grave accent", "AEINOUWYaeinouwy", "ÀÈÌǸÒÙẀỲàèìǹòùẁỳ"],
  [
    "\\acute",
    "\\'",
    "acute accent",
    "ACEGIKLMNOPRSUWYZacegiklmnoprsuwyz",
    "ÁĆÉǴÍḰĹḾŃÓṔŔŚÚẂÝŹáćéǵíḱĺḿńóṕŕśúẃýź",
  ],
  ["\\hat", "\\^", "circumflex", "ACEGHIJOSUWYZaceghijosuwyz", "ÂĈÊĜĤÎĴÔŜÛŴŶẐâĉêĝĥîĵôŝûŵŷẑ"],
  ["\\tilde", "\\~", "tilde", "AEINOUVYaeinouvy", "ÃẼĨÑÕŨṼỸãẽĩñõũṽỹ"],
  ["\\ddot", '\\"', "two dots", "AEHIOUWXYaehiotuwxy", "ÄËḦÏÖÜẄẌŸäëḧïöẗüẅẍÿ"],
  ["\\mathring", "\\r", "ring", "AUauwy", "ÅŮåůẘẙ"],
  [
    "\\check",
    "\\v",
    "caron",
    "ACDEGHIKLNORSTUZacdeghijklnorstuz",
    "ǍČĎĚǦȞǏǨĽŇǑŘŠŤǓŽǎčďěǧȟǐǰǩľňǒřšťǔž",
  ],
  ["\\bar", "\\=", "macron", "AEGIOUYaegiouy", "ĀĒḠĪŌŪȲāēḡīōūȳ"],
  ["\\breve", "\\u", "breve", "AEGIOUaegiou", "ĂĔĞĬŎŬăĕğĭŏŭ"],
  [
    "\\dot",
    "\\.",
    "dot above",
    "ABCDEFGHIMNOPRSTWXYZabcdefghmnoprstwxyz",
    "ȦḂĊḊĖḞĠḢİṀṄȮṖṘṠṪẆẊẎŻȧḃċḋėḟġḣṁṅȯṗṙṡṫẇẋẏż",
  ],
  ["", "\\H", "double acute accent", "OUou", "ŐŰőű"],
  ["", "\\c", "cedilla", "CDEGHKLNRSTcdeghklnrst", "ÇḐȨĢḨĶĻŅŖŞŢçḑȩģḩķļņŗşţ"],
  ["", "\\k", "ogonek", "AEIOUaeiou", "ĄĘĮǪŲąęįǫų"],
  [
    "",
    "\\d",
    "dot below",
    "ABDEHIKLMNORSTUVWYZabdehiklmnorstuvwyz",
    "ẠḄḌẸḤỊḲḶṂṆỌṚṢṬỤṾẈỴẒạḅḍẹḥịḳḷṃṇọṛṣṭụṿẉỵẓ",
  ],
];

function createAccentedLetters(): TextSymbolGroup {
  const symbols: TextSymbolRow[] = [];
  for (const [math, text, description, plain, accented] of accents) {
    for (const [index, letter] of [...plain].entries()) {
      const inText = `${text}{${letter}}`;
      const base = letter === "i" || letter === "j" ? `\\${letter}math` : letter;
      const inMath = math ? `${math}{${base}}` : `\\text{${inText}}`;
      symbols.push([
        accented[index] as string,
        `${inMath} ${inText}`,
        `${letter} with ${description}`,
      ]);
    }
  }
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
