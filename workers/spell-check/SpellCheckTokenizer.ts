import type { SpellCheckLanguage } from "../../renderer/model/records/types.ts";

export interface SpellCheckToken {
  /** As it stands in the text, from `index` on. */
  readonly word: string;
  readonly index: number;
  /** What to look up in its place. */
  readonly wordToSpellcheck?: string;
}

const lastCodePoint = 0x10ffff;

/** What is no word of any language: commands, addresses, letters mixed with digits, and what belongs
 * to a letter or a number, as in "k-th", "p-adic" and "10-te". */
const skipped = [
  String.raw`\\[A-Za-z-]+|\w+://\S+|www\.\S+|[\w.+-]{1,64}@[\w-]+\.[\w.-]+`,
  String.raw`\p{L}\p{M}*[-‐‑][\p{L}\p{M}]+`,
  String.raw`[\p{L}\p{M}]*\p{N}[\p{L}\p{M}\p{N}]*(?:[-‐‑][\p{L}\p{M}]{1,5}(?![\p{L}\p{M}]))?`,
].join("|");
/** Letters, also behind an apostrophe. Those that only tell where to break are part of it. */
const word = String.raw`[\p{L}\p{M}\u00ad\u200c\u200d]+(?:['’][\p{L}\p{M}\u00ad\u200c\u200d]+)*`;
const wordOrSkipped = new RegExp(`(${skipped})|${word}`, "gu");

/** Finds the words of a text that a dictionary of its language can know. */
export class SpellCheckTokenizer {
  private readonly customWord: RegExp | undefined;
  private readonly ownLetters: RegExp | undefined;

  /** A language code, "all-words", or a pattern that finds every word. */
  constructor(kind: string | RegExp) {
    if (typeof kind === "string") this.ownLetters = createScriptPattern(kind);
    else this.customWord = kind;
  }

  static for(language: SpellCheckLanguage): SpellCheckTokenizer {
    if (typeof language === "string") return new SpellCheckTokenizer(language);
    if (language.type === "preset-lang") return new SpellCheckTokenizer(language.lang);
    const ranges = (language.unicodeRanges ?? [])
      .filter(({ from, to }) => from <= to && to <= lastCodePoint)
      .map(({ from, to }) => `${escapeCodePoint(from)}-${escapeCodePoint(to)}`);
    if (language.unicodeRangesType !== "custom" || ranges.length === 0) {
      return new SpellCheckTokenizer("all-words");
    }
    return new SpellCheckTokenizer(new RegExp(`[${ranges.join("")}]+`, "giu"));
  }

  tokenize(text: string): SpellCheckToken[] {
    if (this.customWord) {
      return Array.from(text.matchAll(this.customWord), ({ 0: found, index }) => ({
        word: found,
        index,
      }));
    }
    const tokens: SpellCheckToken[] = [];
    for (const { 0: found, 1: isSkipped, index } of text.matchAll(wordOrSkipped)) {
      // A letter alone names a point or a variable; a word in another script, another language.
      if (isSkipped || found.length < 2 || !(this.ownLetters?.test(found) ?? true)) continue;
      const plain = found
        .replace(/[\u00ad\u200c\u200d]/g, "")
        .replaceAll("’", "'")
        .normalize();
      tokens.push({ word: found, index, ...(plain !== found && { wordToSpellcheck: plain }) });
    }
    return tokens;
  }
}

const escapeCodePoint = (codePoint: number): string => `\\u{${codePoint.toString(16)}}`;

/** Matches words in the script of the language alone. */
function createScriptPattern(language: string): RegExp | undefined {
  if (language === "all-words") return undefined;
  try {
    const { script } = new Intl.Locale(language).maximize();
    return new RegExp(`^[\\p{Script=${script}}\\p{M}'’\\u00ad\\u200c\\u200d]+$`, "u");
  } catch {
    // No known language, or one that mixes scripts.
    return undefined;
  }
}
