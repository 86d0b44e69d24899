// The language that a text says it is written in, and the words that LaTeX prints in it.

export interface PrintedWords {
  readonly abstract: string;
  readonly proof: string;
  readonly references: string;
}

const english: PrintedWords = { abstract: "Abstract", proof: "Proof", references: "References" };
const german: PrintedWords = {
  abstract: "Zusammenfassung",
  proof: "Beweis",
  references: "Literatur",
};
const french: PrintedWords = {
  abstract: "Résumé",
  proof: "Démonstration",
  references: "Références",
};
const portuguese: PrintedWords = {
  abstract: "Resumo",
  proof: "Demonstração",
  references: "Referências",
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
  },
  ngerman: german,
  portuguese,
  russian: {
    abstract: "Аннотация",
    proof: "Доказательство",
    references: "Список литературы",
  },
  spanish: { abstract: "Resumen", proof: "Demostración", references: "Referencias" },
};

const options =
  /\\(?:document(?:class|style)\s*\[([^\]]{0,500})\]|usepackage\s*(?:\[([^\]]{0,500})\]\s*)?\{(?:babel|(n?german))\})/g;

/** What a text may have instead, by LaTeX's names for them. */
const ownWord =
  /\\(?:def|renewcommand\*?)\s*\{?\s*\\(abstract|proof|ref)name\s*\}?\s*\{([^{}\\]{0,100})\}/g;

/** Of several languages the last one counts. */
export function findWords(text: string): PrintedWords {
  let found = english;
  for (const [, ofClass = "", ofPackage = "", own = ""] of text.matchAll(options)) {
    for (const option of `${ofClass},${ofPackage},${own}`.split(",")) {
      const name = option.replace("main=", "").trim();
      if (Object.hasOwn(words, name)) found = words[name] as PrintedWords;
    }
  }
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
