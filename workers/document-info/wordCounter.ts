/*
 * Joins the text of a line's blocks and goes through its characters once, so a word that is split
 * over neighbouring text blocks stays one word. Text nested in a block is counted on its own by
 * the same two methods calling each other, and then added.
 */
import { collectGraphemes } from "unicode-segmenter/grapheme";
import { blockContents, type HeldEditor } from "../../renderer/model/records/blockContents.ts";
import { textModeBlocks } from "../../renderer/model/records/textModeBlocks.ts";
import type { LineModel } from "../../renderer/model/records/types.ts";

interface WordCounts {
  readonly words: number;
  readonly chars: number;
  /** With spaces. */
  readonly charsAll: number;
}

/** Space, tab, en and em space. */
const spaces = new Set([" ", "\t", "\u2002", "\u2003"]);

/** Counts the text of lines and of what goes on with their text mode; never that of mathematics. */
export const wordCounter = {
  countModel(model: HeldEditor): WordCounts {
    // The starting value makes a model without lines give zeros, where reduce would throw without
    // it.
    return model.lines.map(wordCounter.countLine).reduce(add, nothing);
  },

  countLine({ blocks }: LineModel): WordCounts {
    const inner = blocks.flatMap((block) =>
      blockContents
        .listWritten(block)
        .filter(({ place }) => textModeBlocks.isText(block, place))
        .map(({ editor }) => wordCounter.countModel(editor)),
    );
    // Whatever isn't text ends a word, but is no character.
    const texts = blocks.map((block) => (block.type ? " " : block.text));
    const counts = countText(texts.join(""));
    // For "ab", a formula and "c" the joined text is "ab c": 2 words, 3 chars and 4 charsAll, from
    // which the formula's space is taken off again.
    const others = blocks.filter(({ type }) => type).length;
    return inner.reduce(add, { ...counts, charsAll: counts.charsAll - others });
  },
};

const nothing: WordCounts = { words: 0, chars: 0, charsAll: 0 };

const add = (a: WordCounts, b: WordCounts): WordCounts => ({
  words: a.words + b.words,
  chars: a.chars + b.chars,
  charsAll: a.charsAll + b.charsAll,
});

function countText(text: string): WordCounts {
  // A letter with a combining accent, or an emoji of several code points, is one character.
  const characters = collectGraphemes(text);
  let words = 0;
  let chars = 0;
  let isInWord = false;
  for (const character of characters) {
    const isSpace = spaces.has(character);
    if (!isSpace) chars++;
    // A word is counted at its first character, so repeated or trailing spaces add none. A dash
    // between two spaces is a word, too.
    if (!isSpace && !isInWord) words++;
    isInWord = !isSpace;
  }
  return { words, chars, charsAll: characters.length };
}
