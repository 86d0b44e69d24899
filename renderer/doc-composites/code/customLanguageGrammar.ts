import type {
  CodeGrammar,
  CodePattern,
  CustomLanguage,
  KeywordList,
  NumberRule,
} from "../../model/records/codeLanguageRecords.ts";

/** By their records, which never change: who colours again looks whether the rules are the same. */
const grammars = new WeakMap<CustomLanguage, CodeGrammar>();

/** Makes the highlighter's rules of a language that the user has described with lists of words. */
export const customLanguageGrammar = {
  convert(language: CustomLanguage): CodeGrammar {
    const grammar = grammars.get(language) ?? createGrammar(language);
    grammars.set(language, grammar);
    return grammar;
  },
};

const createGrammar = (language: CustomLanguage): CodeGrammar => ({
  comment: convertSpans(language.mullineComments, language.singlelineComments),
  bold1: convertSpans(language.boldMulline, language.boldSingleline),
  italic1: convertSpans(language.italicMulline, language.italicSingleline),
  important1: convertSpans(language.importantMulline, language.importantSingleline),
  string: convertString(language.string),
  keyword: convertKeywords(language.keywords),
  bold: convertKeywords(language.bold),
  italic: convertKeywords(language.italic),
  important: convertKeywords(language.important),
  number: convertNumbers(language.numbers),
  operator: convertSigns(language.operators),
  punctuation: convertSigns(language.punctuations),
});

/** Escaped for a pattern. */
function getWords(text: string | undefined): string[] {
  return (text ?? "")
    .split(/\s+/)
    .filter(Boolean)
    .map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, "\\$&"));
}

/** The longest first: of "<" and "<=" the first one would hide the other. */
function anyOf(words: readonly string[]): string {
  return words.toSorted((a, b) => b.length - a.length).join("|");
}

function convertSpans(
  betweenMarkers: string | undefined,
  toLineEnd: string | undefined,
): CodePattern[] {
  const rules: CodePattern[] = [];
  const markers = getWords(betweenMarkers);
  for (let index = 0; index + 1 < markers.length; index += 2) {
    const pattern = new RegExp(`(^|[^\\\\])${markers[index]}[\\s\\S]*?(?:${markers[index + 1]}|$)`);
    rules.push({ pattern, lookbehind: true });
  }
  const lineMarkers = getWords(toLineEnd);
  if (lineMarkers.length > 0) {
    // Behind a colon it belongs to an address.
    const pattern = new RegExp(`(^|[^\\\\:])(?:${anyOf(lineMarkers)}).*`);
    rules.push({ pattern, lookbehind: true, greedy: true });
  }
  return rules;
}

function convertString(quotes: string | undefined): CodePattern | undefined {
  const characters = getWords(quotes).join("").replace(/-/g, "\\-");
  if (!characters) return undefined;
  const pattern = new RegExp(
    `([${characters}])(?:\\\\(?:\\r\\n|[\\s\\S])|(?!\\1)[^\\\\\\r\\n])*\\1`,
  );
  return { pattern, greedy: true };
}

function convertKeywords(list: KeywordList | undefined): CodePattern | undefined {
  const words = getWords(list?.source);
  if (words.length === 0) return undefined;
  return new RegExp(`\\b(?:${anyOf(words)})\\b`, list?.caseInsensitive ? "i" : "");
}

// No two repeats may take the same digits: a long number would be tried with every cut between them.
const numberForms: Readonly<Record<NonNullable<NumberRule["separator"]>, string>> = {
  none: "-?\\d+",
  comma: "-?\\d(?:\\d*,)?\\d+",
  dot: "-?\\d+(?:\\.\\d*)?",
  both: "-?\\d[\\d,]*(?:\\.\\d*)?",
};

function convertNumbers(rule: NumberRule | undefined): CodePattern | undefined {
  if (!rule || rule.disabled) return undefined;
  const optional = (words: readonly string[]) => (words.length > 0 ? `(?:${anyOf(words)})?` : "");
  const number = numberForms[rule.separator ?? "none"] ?? numberForms.none;
  const [prefix, suffix] = [getWords(rule.prefix), getWords(rule.suffix)].map(optional);
  return new RegExp(`\\b${prefix}${number}${suffix}\\b`);
}

function convertSigns(signs: string | undefined): CodePattern | undefined {
  const words = getWords(signs);
  return words.length > 0 ? new RegExp(anyOf(words)) : undefined;
}
