/*
 * Answers questions about spelling: for a whole editor, for single lines, or for suggestions for
 * one word. A line is cut into stretches of text, the tokenizer finds words in them, and the
 * engine judges each word unless it is ignored or already known. Blocks that hold text of their
 * own lead back to the same line check, so results nest as the document does. One Search goes
 * through all of a request and carries the ignored words and the count of mistakes; the known
 * words outlive it.
 */
import type { Hunspell } from "hunspell-wasm";
import { blockContents, type HeldEditor } from "../../renderer/model/records/blockContents.ts";
import { blockKinds } from "../../renderer/model/records/blockKinds.ts";
import { textModeBlocks } from "../../renderer/model/records/textModeBlocks.ts";
import type { Block, LineModel, SpellCheckLanguage } from "../../renderer/model/records/types.ts";
import type {
  CharRange,
  SpellCheckAnswer,
  SpellCheckCompositeResult,
  SpellCheckEditorResult,
  SpellCheckLineResult,
  SpellCheckQuestion,
} from "../../renderer/spellcheck/types.ts";
import { SpellCheckTokenizer } from "./SpellCheckTokenizer.ts";

/** The engine, as far as it is used. */
export type SpellEngine = Pick<Hunspell, "testSpelling" | "getSpellingSuggestions">;

/** Of one request. */
interface Search {
  readonly ignored: ReadonlySet<string>;
  /**
   * Counts over all lines and nested editors of the request, not per line.
   */
  found: number;
}

/** A text in a wrong language would fill the page with marks. */
const maximum = 2400;
const mostSuggestions = 5;
const mostKnownWords = 100_000;
/** In "$k$-th" it belongs to the formula. */
const endingOfFormula = /^[-‐‑]?[\p{L}\p{M}]+/u;

/** Finds the misspelt words of lines: of their text, and of tables and the like in them. */
export class SpellChecker {
  private readonly engine: SpellEngine;
  private readonly tokenizer: SpellCheckTokenizer;
  /** The English dictionaries that come with the program have "cafe" and "naive", and no accents. */
  private readonly lacksAccents: boolean;
  /** A long compound takes the engine many milliseconds, and every edit asks for its whole line. */
  private readonly knownWords = new Map<string, boolean>();

  constructor(engine: SpellEngine, language: SpellCheckLanguage) {
    this.engine = engine;
    this.tokenizer = SpellCheckTokenizer.for(language);
    // True for "en" and "en-us". A language given as an object doesn't count, even if its code is
    // English.
    this.lacksAccents = typeof language === "string" && /^en\b/.test(language);
  }

  answer(question: SpellCheckQuestion): SpellCheckAnswer {
    switch (question.action) {
      case "check": {
        const search = beginSearch(question.ignoreWords);
        const editor = this.processEditorModel(question.model, "root", search);
        return { type: "all-result", editor: editor ?? { key: "root", lines: [] } };
      }
      case "check-multiple-lines": {
        const search = beginSearch(question.ignoreWords);
        // Lines without mistakes drop out, so each result has to carry the index from the request.
        const lines = question.request.lines.flatMap(
          ({ index, line }) => this.processLineBlocks(line, index, search) ?? [],
        );
        return { type: "lines-result", lines };
      }
      case "suggestion": {
        // The tokenizer straightens apostrophes in the same way before a word is looked up.
        const words = this.engine.getSpellingSuggestions(question.word.replaceAll("’", "'"));
        return { type: "suggestions-result", words: words.slice(0, mostSuggestions) };
      }
    }
  }

  private processEditorModel(
    model: HeldEditor,
    key: string,
    search: Search,
  ): SpellCheckEditorResult | undefined {
    const lines = model.lines.flatMap(
      (line, index) => this.processLineBlocks(line, index, search) ?? [],
    );
    // Nothing rather than an empty result, so that a block whose cells are all right leaves no
    // trace in its line.
    return lines.length > 0 ? { key, lines } : undefined;
  }

  /** Neighbouring texts are one, whatever their styles; any other block ends a word. */
  private processLineBlocks(
    { blocks }: LineModel,
    lineIndex: number,
    search: Search,
  ): SpellCheckLineResult | undefined {
    const charRanges: CharRange[] = [];
    const compositeBlocks: SpellCheckCompositeResult[] = [];
    // The offset behind what has been read so far. A text counts its length, any other block
    // counts 1.
    let position = 0;
    let text = "";
    let isBehindFormula = false;
    const finishText = () => {
      // Only directly behind an inline formula: of "-th and " the first three characters are left
      // out. With position at 35 the rest starts at 35 - 8 + 3 = 30.
      const ending = (isBehindFormula && endingOfFormula.exec(text)?.[0].length) || 0;
      const start = position - text.length + ending;
      charRanges.push(...this.processText(text.slice(ending), start, search));
      text = "";
    };
    for (const block of blocks) {
      if (!block.type) {
        text += block.text;
        position += block.text.length;
        continue;
      }
      // Has to come before position and isBehindFormula change, since both still describe the text
      // that ends here.
      finishText();
      const editors = this.processCompositeBlock(block, search);
      if (editors.length > 0) compositeBlocks.push({ charIndex: position, editors });
      position += 1;
      // Set anew by each block that isn't text, so a table between formula and text ends the
      // effect.
      isBehindFormula = blockKinds.isInlineMathArea(block);
    }
    // The last text has no block behind it that would finish it.
    finishText();
    const isEmpty = charRanges.length === 0 && compositeBlocks.length === 0;
    return isEmpty ? undefined : { lineIndex, charRanges, compositeBlocks };
  }

  private processCompositeBlock(block: Block, search: Search): SpellCheckEditorResult[] {
    // What isn't taken as text is left unchecked. The key of the place, such as "0_1" for a cell,
    // names the nested editor in the result.
    return blockContents
      .list(block)
      .filter(({ place }) => place.kind === "element" && textModeBlocks.isText(block, place))
      .flatMap(({ editor, place }) => this.processEditorModel(editor, place.key, search) ?? []);
  }

  private processText(text: string, start: number, search: Search): CharRange[] {
    const ranges: CharRange[] = [];
    if (!text || search.found > maximum) return ranges;
    for (const { index, word, wordToSpellcheck = word } of this.tokenizer.tokenize(text)) {
      // First the word as written, then in its plain form. So an ignored "dosn't" also covers
      // "dosn’t", and an ignored "dosn’t" covers itself.
      if (search.ignored.has(word) || this.check(wordToSpellcheck, search)) continue;
      // Dictionaries have "usw." and "bzw." with their dot.
      const isBeforeDot = text[index + word.length] === ".";
      if (isBeforeDot && this.check(`${wordToSpellcheck}.`, search)) continue;
      // `to` is the last character, not the one behind it. The length is that of the written word,
      // as the one looked up may be shorter, for instance without soft hyphens.
      ranges.push({ from: start + index, to: start + index + word.length - 1 });
      search.found += 1;
      if (search.found > maximum) {
        console.warn("Reaching Maximum processing Text");
        break;
      }
    }
    return ranges;
  }

  private check(word: string, { ignored }: Search): boolean {
    // Before the known words and never stored among them: the ignored ones belong to one request,
    // and the next may come without them.
    if (ignored.has(word)) return true;
    const known = this.knownWords.get(word);
    if (known !== undefined) return known;
    // NFD splits "é" into "e" and a mark, which is then removed: "résumé" may pass as "resume",
    // while "prooöf" becomes "prooof" and stays wrong.
    const plain = this.lacksAccents ? word.normalize("NFD").replace(/\p{M}/gu, "") : word;
    const isRight =
      this.engine.testSpelling(word) || (plain !== word && this.engine.testSpelling(plain));
    // Starting over costs only repeated lookups, and keeps the map from growing without end.
    if (this.knownWords.size >= mostKnownWords) this.knownWords.clear();
    this.knownWords.set(word, isRight);
    return isRight;
  }
}

const beginSearch = (ignoreWords: readonly string[]): Search => ({
  ignored: new Set(ignoreWords),
  found: 0,
});
