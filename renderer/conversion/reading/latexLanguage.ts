// The language that a text says it is written in, and the words that LaTeX prints in it.

export interface PrintedWords {
  readonly abstract: string;
  readonly proof: string;
  readonly references: string;
  /** Around words, and around those in them. */
  readonly quotes: Quotes;
}

type Quotes = readonly [outer: readonly [string, string], inner: readonly [string, string]];
const englishQuotes: Quotes = [
  ["“", "”"],
  ["‘", "’"],
];
const guillemets: Quotes = [
  ["«", "»"],
  ["“", "”"],
];

const english: PrintedWords = {
  abstract: "Abstract",
  proof: "Proof",
  references: "References",
  quotes: englishQuotes,
};
const german: PrintedWords = {
  abstract: "Zusammenfassung",
  proof: "Beweis",
  references: "Literatur",
  quotes: [
    ["„", "“"],
    ["‚", "‘"],
  ],
};
const french: PrintedWords = {
  abstract: "Résumé",
  proof: "Démonstration",
  references: "Références",
  quotes: [
    ["«\u00a0", "\u00a0»"],
    ["“", "”"],
  ],
};
const portuguese: PrintedWords = {
  abstract: "Resumo",
  proof: "Demonstração",
  references: "Referências",
  quotes: englishQuotes,
};

/** By the names of the package for languages. */
const words: Readonly<Record<string, PrintedWords>> = {
  brazil: portuguese,
  brazilian: portuguese,
  english,
  french,
  german,
  italian: {
    abstract: "Sommario",
    proof: "Dimostrazione",
    references: "Riferimenti bibliografici",
    quotes: guillemets,
  },
  ngerman: german,
  portuguese,
  russian: {
    abstract: "Аннотация",
    proof: "Доказательство",
    references: "Список литературы",
    quotes: [
      ["«", "»"],
      ["„", "“"],
    ],
  },
  spanish: {
    abstract: "Resumen",
    proof: "Demostración",
    references: "Referencias",
    quotes: guillemets,
  },
};

const options =
  /\\(?:document(?:class|style)\s*\[([^\]]{0,500})\]|usepackage\s*(?:\[([^\]]{0,500})\]\s*)?\{(?:babel|(n?german))\})/g;

/** What a text may have instead, by LaTeX's names for them. */
const ownWord =
  /\\(?:def|renewcommand\*?)\s*\{?\s*\\(abstract|proof|ref)name\s*\}?\s*\{([^{}\\]{0,100})\}/g;

/** Of several languages the last one counts, or the one that is called the main one. */
export function findWords(text: string): PrintedWords {
  const given = Array.from(text.matchAll(options), ([, ...lists]) => lists.join()).join();
  const languages = given.split(",").map((option) => option.trim());
  const main = languages.flatMap((option) => /^main\s*=\s*(.*)/.exec(option)?.[1] ?? []);
  const name = [...languages, ...main].findLast((language) => Object.hasOwn(words, language));
  const found = name === undefined ? english : words[name];
  const own = Array.from(text.matchAll(ownWord), ([, name, word]) => [
    name === "ref" ? "references" : name,
    word,
  ]);
  // The frame of a talk has its own heading
  const isTalk = /\{beamer\}/.test(text);
  return { ...found, ...(isTalk && { references: "" }), ...Object.fromEntries(own) };
}

/** Quotes make umlauts and other signs there. */
export const isGerman = (text: string): boolean =>
  /\\(?:usepackage|documentclass|documentstyle)\s*(?:\[[^\]]{0,500}german|\{n?german\})/.test(text);
