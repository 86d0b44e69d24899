// The languages in which a document's spelling can be checked.
import type { PageSpellCheck, SpellCheckLanguage } from "../records/types.ts";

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

/** Further ones for which people have dictionaries. */
const otherLanguages = (
  "af ar az be bg bn br bs ca cs cy da el eo es-ar es-mx et eu fa fi fo fr-ca fy ga gd gl gu he hi " +
  "hr hu hy id is it ka kk km kn ko ku la lb lo lt lv mk ml mn mr ms mt nb ne nl nn oc or pa pl pt " +
  "pt-br ro ru rw si sk sl sq sr sv sw ta te th tl tr uk ur uz"
).split(" ");
const languageNames = new Intl.DisplayNames("en", {
  type: "language",
  languageDisplay: "standard",
});

/** By code; the user finds a dictionary for those that aren't built in. */
const presetLanguages: ReadonlyMap<string, string> = new Map([
  ...builtInLanguages,
  ...otherLanguages.map((code) => [code, languageNames.of(code) ?? code] as const),
]);

export const spellLanguages = {
  builtInLanguages,
  presetLanguages,

  langToUniqkey: (language: SpellCheckLanguage): string =>
    typeof language === "string" ? `internal-${language}` : language.id,

  langToDisplay(language: SpellCheckLanguage | undefined): string {
    if (!language || language === "none") return "None";
    const code = typeof language === "string" ? language : language.lang;
    const isDefined = typeof language === "object" && language.type === "defined-lang";
    const name = isDefined ? language.name : presetLanguages.get(code);
    return name ? `[${code}] ${name}` : `[${code}]`;
  },

  /** Where the dictionary host keeps a file of a language; the extension has its dot. */
  resolveTolvaneDicUrl(host: string, lang: string, extension: ".dic" | ".aff"): string {
    if (!host) throw new Error("No dictionary host is set. Please choose another source.");
    return `${host}/hunspell-dics/${encodeURIComponent(lang)}/index${extension}`;
  },

  /** One word on a line. An empty text is a choice too: nothing is ignored. */
  getIgnoreWordsOrDefault: (spellCheck: PageSpellCheck | undefined): string =>
    spellCheck?.ignoreWords ?? defaultIgnoreWords,
};
