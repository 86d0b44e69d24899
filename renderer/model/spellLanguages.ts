// The languages in which a document's spelling can be checked.
import type { PageSpellCheck, SpellCheckLanguage } from "./types.ts";

const defaultIgnoreWords = "ok\neg";

/** Those whose dictionaries come with the program. */
const builtInLanguages: ReadonlyMap<string, string> = new Map([
  ["de", "German"],
  ["de-at", "German (Austria)"],
  ["de-ch", "German (Switzerland)"],
  ["en-au", "English (Australia)"],
  ["en-ca", "English (Canada)"],
  ["en-gb", "English (United Kingdom)"],
  ["en-us", "English (United States)"],
  ["en-za", "English (South Africa)"],
  ["es", "Spanish"],
  ["fr", "French"],
  ["vi", "Vietnamese"],
  ["vi-daucu", "Vietnamese (old tone marks)"],
]);

export const spellLanguages = {
  builtInLanguages,

  langToUniqkey: (language: SpellCheckLanguage): string =>
    typeof language === "string" ? `internal-${language}` : language.id,

  langToDisplay(language: SpellCheckLanguage | undefined): string {
    if (!language || language === "none") return "None";
    const code = typeof language === "string" ? language : language.lang;
    const isDefined = typeof language === "object" && language.type === "defined-lang";
    const name = isDefined ? language.name : builtInLanguages.get(code);
    return name ? `[${code}] ${name}` : `[${code}]`;
  },

  /** One word on a line. An empty text is a choice too: nothing is ignored. */
  getIgnoreWordsOrDefault: (spellCheck: PageSpellCheck | undefined): string =>
    spellCheck?.ignoreWords ?? defaultIgnoreWords,
};
