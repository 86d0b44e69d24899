import { collectGraphemes, countGraphemes } from "unicode-segmenter/grapheme";

// Positions in a line count grapheme clusters, what a reader takes for one character: "é" written
// with a combining accent, a flag and a family emoji are one each. Most texts hold nothing that
// joins, so that every UTF-16 unit is a cluster; they are told by one pattern and never segmented.
// `Intl.Segmenter` takes forty times as long, and its rules change with the browser, while positions
// are stored and shared.

/** A text block of the model, or the rendered element of one. */
export interface GraphemeNode {
  readonly text?: string | undefined;
  readonly textContent?: string | null | undefined;
}

/** Measures, indexes and cuts texts in grapheme clusters. */
export const graphemeText = {
  getGraphemeString,
  getGraphemeStringUncached,

  length(value: string | { readonly length: number }): number {
    if (typeof value !== "string" || isPlain(value)) return value.length;
    return countGraphemes(value);
  },
  lengthByCache(node: GraphemeNode): number {
    const text = textOf(node);
    return text.length < cachedLength ? graphemeText.length(text) : getGraphemeString(node).length;
  },
  isSingleChar: (value: string): boolean => graphemeText.length(value) === 1,

  rawIndexAt: (node: GraphemeNode, index: number): number =>
    getGraphemeString(node).rawIndexAt(index),
  clusterIndexAt: (node: GraphemeNode, rawIndex: number): number =>
    getGraphemeString(node).getClusterIndexFromUTF16Index(rawIndex),

  /** The text with `count` clusters from `start` on replaced. */
  strPslice: (node: GraphemeNode, start: number, count: number, inserted: string): string =>
    spliceText(getGraphemeString(node), start, count, inserted),
  strPsliceWithOriginalUniStr(
    node: GraphemeNode,
    start: number,
    count: number,
    inserted: string,
  ): { result: string; originalTextUniStr: GraphemeString } {
    const original = getGraphemeString(node);
    return { result: spliceText(original, start, count, inserted), originalTextUniStr: original };
  },

  /** Text from elsewhere without what no block may hold: signs that nobody sees, and halves of
   * characters. All breaks are line feeds, but for carriage returns. */
  clean: (text: string): string =>
    text
      .replace(/[\v\f\u0085\u2028\u2029]/g, "\n")
      .replace(/(?![\t\r\n])[\p{Control}\p{Surrogate}]/gu, ""),

  /** Every text passes here before it enters a text block. */
  throwInvalidInsertedStr(text: string): void {
    if (/[\r\n\b]/.test(text)) {
      throw new Error("[Tolvane] Invalid Input, contain command characters");
    }
    if (!validateSurrogatePair(text)) throw new Error("[Tolvane] Invalid SurrogatePair");
  },
};

/** A text indexed by grapheme cluster. */
export class GraphemeString {
  readonly length: number;
  readonly #text: string;
  /** Where each cluster begins; absent when every unit is a cluster. */
  readonly #starts: readonly number[] | undefined;

  constructor(text: string) {
    this.#text = text;
    this.#starts = isPlain(text) ? undefined : findClusterStarts(text);
    this.length = (this.#starts ?? text).length;
  }

  clusterAt(index: number): string | undefined {
    return index >= 0 && index < this.length ? this.substring(index, index + 1) : undefined;
  }

  charAt(index: number): string {
    return this.clusterAt(index) ?? "";
  }

  codePointsAt(index: number): number[] {
    return Array.from(this.charAt(index), (char) => char.codePointAt(0) as number);
  }

  substring(from: number, to = this.length): string {
    return this.#text.slice(this.rawIndexAt(from), this.rawIndexAt(to));
  }

  /** The UTF-16 index at which the cluster begins; past the last one the text's end. */
  rawIndexAt(index: number): number {
    if (index <= 0) return 0;
    if (index >= this.length) return this.#text.length;
    return this.#starts?.[index] ?? index;
  }

  /** The cluster that holds the UTF-16 unit; at the text's end the number of clusters. */
  getClusterIndexFromUTF16Index(rawIndex: number): number {
    if (rawIndex >= this.#text.length) return this.length;
    if (!this.#starts) return Math.max(0, rawIndex);
    let low = 0;
    let high = this.length - 1;
    while (low < high) {
      const middle = (low + high + 1) >> 1;
      if ((this.#starts[middle] as number) <= rawIndex) low = middle;
      else high = middle - 1;
    }
    return low;
  }

  /** The first boundary between clusters at or behind the UTF-16 index. */
  boundaryFrom(rawIndex: number): number {
    const index = this.getClusterIndexFromUTF16Index(rawIndex);
    return this.rawIndexAt(index) < rawIndex ? index + 1 : index;
  }

  toString(): string {
    return this.#text;
  }
}

// Latin, Greek, Cyrillic, Hebrew and Arabic letters, punctuation, arrows, operators, symbols,
// kana, ideographs and Hangul syllables. None of them joins with another of them.
const plainText =
  /^[\t -\u02ff\u0370-\u0482\u048a-\u0590\u05d0-\u05ea\u0620-\u064a\u1e00-\u200b\u200e-\u20cf\u2100-\u2cee\u2e00-\u3029\u3030-\u3098\u309b-\ua66e\uac00-\ud7a3]*$/;

function isPlain(text: string): boolean {
  return plainText.test(text);
}

function findClusterStarts(text: string): number[] {
  let start = 0;
  return collectGraphemes(text).map((cluster) => {
    const current = start;
    start += cluster.length;
    return current;
  });
}

// A long paragraph is measured at every caret move and render, and segmented once per change of
// its text. A short one costs less than the look-up.
const cachedLength = 400;
const longTexts = new WeakMap<GraphemeNode, GraphemeString>();

function getGraphemeString(node: GraphemeNode): GraphemeString {
  const text = textOf(node);
  if (text.length < cachedLength) return new GraphemeString(text);
  const known = longTexts.get(node);
  if (known?.toString() === text) return known;
  const built = new GraphemeString(text);
  longTexts.set(node, built);
  return built;
}

function getGraphemeStringUncached(text: string): GraphemeString {
  return new GraphemeString(text);
}

function textOf(node: GraphemeNode): string {
  return node.textContent || node.text || "";
}

function spliceText(
  string: GraphemeString,
  start: number,
  count: number,
  inserted: string,
): string {
  return string.substring(0, start) + inserted + string.substring(start + Math.abs(count));
}

/** A lone low surrogate passes, a high one must have its partner. */
function validateSurrogatePair(text: string): boolean {
  return !/[\ud800-\udbff](?![\udc00-\udfff])/.test(text);
}
