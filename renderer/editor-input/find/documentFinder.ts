import type { FindInput, FindMode } from "../../editor-view/types.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { Block, CompositeBlock, LineModel } from "../../model/records/types.ts";
import type { FindEntry } from "../types.ts";
import { BlockSequenceMatcher, type MatchSpan } from "./BlockSequenceMatcher.ts";
import {
  compareFormulas,
  compareWords,
  joinTexts,
  type ToComparable,
  toSearchPattern,
  writeSign,
} from "./comparableText.ts";
import { matchPositions } from "./matchPositions.ts";
import { type CharSpan, TextRun } from "./TextRun.ts";

type Lines = readonly Pick<LineModel, "blocks">[];

export interface FindResult {
  /** The number of matches in `results`. */
  readonly total: number;
  /** What lies inside a composite comes before the text that ends at the composite. */
  readonly results: readonly FindEntry[];
}

/** Finds texts and formulas in the lines of a document, inside composites too. */
export const documentFinder = {
  find: (lines: Lines, search: FindInput, mode: FindMode): FindResult =>
    mode === "plain-text" && typeof search === "string"
      ? documentFinder.findText(lines, search)
      : documentFinder.findMath(lines, search),

  findText(lines: Lines, search: string): FindResult {
    return run(lines, true, search && wordSearch(search));
  },

  /** @param topLevelIsText whether the lines are those of a document, not of a formula */
  findMath(lines: Lines, search: FindInput, topLevelIsText = true): FindResult {
    const blocks = typeof search === "string" ? [modelFactory.createTextBlock(search)] : search;
    const pattern = joinTexts(blocks);
    return run(lines, topLevelIsText, pattern.length > 0 && mathSearch(pattern));
  },

  /** How often the search would find itself in its replacement. */
  analyzeReplacementInfo(search: FindInput, replacement: FindInput, mode: FindMode) {
    const line =
      typeof replacement === "string"
        ? modelFactory.createPureTextLine(replacement)
        : { blocks: replacement };
    const { total } =
      mode === "plain-text" && typeof search === "string"
        ? documentFinder.findText([line], search)
        : documentFinder.findMath([line], search, false);
    return { repeatInReplacement: total };
  },

  ...matchPositions,
};

/** Gets the blocks of a line one by one, and tells of the matches that end there. */
interface LineMatcher {
  take(block: Block, charIndex: number): readonly MatchSpan[];
  end(): readonly MatchSpan[];
}

/** Of an area. "words" are a part of a formula, as "if large", or a source. */
type Content = "prose" | "formula" | "words";

interface SearchedElement {
  readonly key: string;
  readonly content: Content;
}

interface Search {
  /** Nothing for an area in which only the composites are looked into. */
  createMatcher(content: Content): LineMatcher | undefined;
  getElements(block: CompositeBlock): readonly SearchedElement[];
}

function run(lines: Lines, isProse: boolean, search: Search | "" | false): FindResult {
  if (!search) return { total: 0, results: [] };
  const walk = new SearchWalk(search);
  const results = walk.searchEditor(lines, isProse ? "prose" : "formula");
  return { total: walk.total, results };
}

/** So many matches are counted in one area. The next one ends the whole search: a single letter
 * would find more than anybody steps through or wants drawn. */
const maxMatches = 1000;

class SearchWalk {
  total = 0;
  private isStopped = false;
  private readonly search: Search;

  constructor(search: Search) {
    this.search = search;
  }

  searchEditor(lines: Lines, content: Content, key?: string): readonly FindEntry[] {
    const entries: FindEntry[] = [];
    let count = 0;
    const add = (lineIndex: number, spans: readonly MatchSpan[] = []) => {
      for (const { from, to, exceptPower } of spans) {
        this.isStopped ||= count === maxMatches;
        if (this.isStopped) return;
        count += 1;
        this.total += 1;
        entries.push({
          key,
          from: { lineIndex, charIndex: from },
          to: { lineIndex, charIndex: to },
          ...(exceptPower && { exceptPower }),
        });
      }
    };
    for (const [lineIndex, { blocks }] of lines.entries()) {
      const matcher = this.search.createMatcher(content);
      let charIndex = 0;
      for (const block of blocks) {
        const children = this.searchElements(block);
        if (children.length > 0) entries.push({ key, lineIndex, charIndex, children });
        add(lineIndex, matcher?.take(writeSign(block), charIndex));
        if (this.isStopped) return entries;
        charIndex += blockUtils.getCharCount(block);
      }
      add(lineIndex, matcher?.end());
      if (this.isStopped) return entries;
    }
    return entries;
  }

  private searchElements(block: Block): readonly FindEntry[] {
    if (!blockKinds.isComposite(block)) return [];
    return this.search.getElements(block).flatMap(({ key, content }) => {
      const editor = this.isStopped ? undefined : block.elements[key];
      return editor ? this.searchEditor(editor.lines, content, key) : [];
    });
  }
}

// Texts

const wordSearch = (search: string): Search =>
  textSearch(compareWords({ text: search }), compareWords, () => true, getProseElements);

function textSearch(
  comparable: string,
  toComparable: ToComparable,
  isSearched: (content: Content) => boolean,
  getElements: Search["getElements"],
): Search {
  const pattern = new RegExp(toSearchPattern(comparable));
  // A symbol isn't meant by the letter in a word, but "larg" is by "if large".
  const isSymbol = /^[\p{L}\p{N}]\p{M}*$/u.test(comparable);
  return {
    createMatcher: (content) =>
      isSearched(content)
        ? new TextMatcher(pattern, toComparable, isSymbol && content === "words")
        : undefined,
    getElements,
  };
}

class TextMatcher implements LineMatcher {
  private readonly search: RegExp;
  private readonly toComparable: ToComparable;
  private readonly isWholeWord: boolean;
  private run = new TextRun();

  constructor(search: RegExp, toComparable: ToComparable, isWholeWord: boolean) {
    this.search = search;
    this.toComparable = toComparable;
    this.isWholeWord = isWholeWord;
  }

  take(block: Block, charIndex: number): readonly CharSpan[] {
    if (!blockKinds.isTextBlockModel(block)) return this.end();
    this.run.add(this.toComparable(block), charIndex);
    return [];
  }

  end(): readonly CharSpan[] {
    const spans = this.run.findAll(this.search, this.isWholeWord);
    this.run = new TextRun();
    return spans;
  }
}

// Formulas

function mathSearch(pattern: readonly Block[]): Search {
  const [first] = pattern;
  if (pattern.length === 1 && first && blockKinds.isTextBlockModel(first)) {
    return textSearch(first.text, compareFormulas, isOfFormula, getAllElements);
  }
  return {
    createMatcher: (content) =>
      isOfFormula(content) ? new BlockSequenceMatcher(pattern) : undefined,
    getElements: getAllElements,
  };
}

const isOfFormula = (content: Content): boolean => content !== "prose";

// The elements of a composite

const getProseElements = (block: CompositeBlock): readonly SearchedElement[] =>
  getAllElements(block).filter(({ content }) => content === "prose");

/** A match is shown by its place, so only what shows is searched. */
const getAllElements = (block: CompositeBlock): readonly SearchedElement[] =>
  blockContents
    .list(block)
    .filter(({ place }) => place.kind === "element")
    .map(({ place: { key } }) => ({ key, content: findContent(block, key) }));

function findContent(block: CompositeBlock, key: string): Content {
  const kind = placeRules.kindInside(block, key);
  if (placeRules.holdsWords(kind) || blockKinds.isCodeSection(block)) return "prose";
  return kind === "math" && block.text !== "\\operatorname" ? "formula" : "words";
}
