// What the page and its spelling and counting workers say to each other.
import type { SpellCheckLoadingEvent } from "../editor-view/types.ts";
import type { EditorModel, LineModel, SpellCheckLanguage } from "../model/records/types.ts";

// Misspelt words. A position counts UTF-16 units of text, and one for every other block.

/** From the first to the last position of a word. */
export interface CharRange {
  readonly from: number;
  readonly to: number;
}

/** Holds only lines with misspelt words. */
export interface SpellCheckEditorResult {
  /** The element's in its composite; "root" for a document. */
  readonly key: string;
  readonly lines: readonly SpellCheckLineResult[];
}

export interface SpellCheckLineResult {
  readonly lineIndex: number;
  readonly charRanges: readonly CharRange[];
  readonly compositeBlocks: readonly SpellCheckCompositeResult[];
}

export interface SpellCheckCompositeResult {
  readonly charIndex: number;
  readonly editors: readonly SpellCheckEditorResult[];
}

interface LineToCheck {
  readonly line: LineModel;
  /** Names the line in the answer. */
  readonly index: number;
}

export interface SpellCheckInit {
  readonly action: "init";
  readonly language: SpellCheckLanguage;
  /** Dictionaries come from the application itself and from what the host has stored. */
  readonly downloadAndUsingLocalDic: boolean;
  readonly dictionaryHost: string;
}

export type SpellCheckQuestion =
  | {
      readonly action: "check";
      readonly model: EditorModel;
      readonly ignoreWords: readonly string[];
    }
  | {
      readonly action: "check-multiple-lines";
      readonly request: { readonly lines: readonly LineToCheck[] };
      readonly ignoreWords: readonly string[];
    }
  | { readonly action: "suggestion"; readonly word: string };

export type SpellCheckRequest = SpellCheckInit | SpellCheckQuestion;

export type SpellCheckAnswer =
  | { readonly type: "all-result"; readonly editor: SpellCheckEditorResult }
  | { readonly type: "lines-result"; readonly lines: readonly SpellCheckLineResult[] }
  | { readonly type: "suggestions-result"; readonly words: readonly string[] };

/** The worker also tells everybody how its dictionary comes in. */
export type SpellCheckMessage = SpellCheckAnswer | SpellCheckLoadingEvent;

// Counts

export interface OverallCounts {
  readonly words: number;
  readonly mathSections: number;
}

export interface DocumentInfoCounts extends OverallCounts {
  readonly chars: number;
  readonly charsAll: number;
  readonly lineBreaks: number;
  readonly inlineMath: number;
  readonly mathFractions: number;
  readonly mathSqrts: number;
  readonly mathPowers: number;
  readonly mathVectors: number;
  readonly mathMatrices: number;
}

export type DocumentInfoRequest =
  | { readonly action: "full"; readonly model: EditorModel }
  | { readonly action: "full-overall"; readonly counterId: string; readonly model: EditorModel }
  | {
      /** New lines stand where some others stood together. */
      readonly action: "overal-incremental";
      readonly counterId: string;
      readonly lineIndex: number;
      readonly removed: number;
      readonly lines: readonly LineModel[];
    };

/** Null when the worker last counted for another document. */
export type DocumentInfoAnswer = DocumentInfoCounts | OverallCounts | null;
