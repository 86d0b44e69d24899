// The user's own code languages: stored in the user settings, and inside the code sections that use
// them.

/** Every text is a list of words with blanks between them. */
export interface CustomLanguage {
  readonly id: string;
  readonly name?: string | undefined;
  /** Start and end markers in turns; the same for the other fields of this name. */
  readonly mullineComments?: string | undefined;
  /** Markers of what goes to the end of the line. */
  readonly singlelineComments?: string | undefined;
  readonly boldMulline?: string | undefined;
  readonly boldSingleline?: string | undefined;
  readonly italicMulline?: string | undefined;
  readonly italicSingleline?: string | undefined;
  readonly importantMulline?: string | undefined;
  readonly importantSingleline?: string | undefined;
  /** Quote characters. */
  readonly string?: string | undefined;
  readonly keywords?: KeywordList | undefined;
  readonly bold?: KeywordList | undefined;
  readonly italic?: KeywordList | undefined;
  readonly important?: KeywordList | undefined;
  readonly numbers?: NumberRule | undefined;
  readonly operators?: string | undefined;
  readonly punctuations?: string | undefined;
}

export interface KeywordList {
  readonly source?: string | undefined;
  readonly caseInsensitive?: boolean | undefined;
}

export interface NumberRule {
  readonly disabled?: boolean | undefined;
  /** What may stand right before a number, and right behind it. */
  readonly prefix?: string | undefined;
  readonly suffix?: string | undefined;
  readonly separator?: "none" | "comma" | "dot" | "both" | undefined;
}

export interface CustomLanguageSettings {
  readonly items: readonly CustomLanguage[];
  /** Kept as it was found. */
  readonly lines?: unknown;
}

export interface CustomLanguageProvider {
  get(): CustomLanguageSettings | undefined;
  /** Fails when the settings can't be stored. */
  set(settings: CustomLanguageSettings): Promise<void>;
}

/** Rules by the type of token that they find. */
export type CodeGrammar = {
  readonly [tokenType: string]: CodePattern | readonly CodePattern[] | undefined;
};

export type CodePattern =
  | RegExp
  | {
      readonly pattern: RegExp;
      /** The first group of the pattern is not part of the token. */
      readonly lookbehind?: boolean | undefined;
      readonly greedy?: boolean | undefined;
    };

/** Gives the only code section of an editor its language. */
export interface CodeSectionConnector {
  requestLanguageData(): CodeGrammar;
  /** Set by the code section: colours it anew. */
  onLangeDataChange?: (() => void) | undefined;
}
