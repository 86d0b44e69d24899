/*
 * Holds the cluster counts of graphemeText against those of the segmentation library, then checks
 * index conversion, splicing, the cache for long texts and the check on inserted text. Expected
 * indexes are written out by hand, in clusters on one side and UTF-16 units on the other.
 */
import { collectGraphemes } from "unicode-segmenter/grapheme";
import { expect, test } from "vitest";
import { graphemeText } from "./graphemeText.ts";

test("texts that need no segmentation are told apart from those that do", () => {
  // Each character beside one of every kind that joins, and beside letters.
  const neighbours = [
    "a",
    "\u0301",
    "\u200d",
    "\u1100",
    "\u1161",
    "\u11a8",
    "क",
    "\u094d",
    "©",
    "\ufe0f",
  ];
  const wrong: string[] = [];
  for (let code = 32; code < 0xffff; code += 1) {
    if (code >= 0xd800 && code < 0xe000) continue;
    const char = String.fromCharCode(code);
    const value = neighbours.map((neighbour) => char + neighbour + char + char).join("");
    // Only this text can take the path without segmentation: the accent among the neighbours keeps
    // the longer one from counting as plain.
    const short = char + char;
    for (const text of [value, short]) {
      if (graphemeText.length(text) !== collectGraphemes(text).length)
        wrong.push(code.toString(16));
    }
  }
  expect(wrong).toEqual([]);
});

test("counts, finds and cuts characters as a reader sees them", () => {
  const text = graphemeText.getGraphemeStringUncached("e\u0301x🇫🇷y");
  expect(text.length).toBe(4);
  // The clusters begin at units 0, 2, 3 and 7; indexes 4 and 9 lie past the last one and give the
  // text's end, 8.
  expect([0, 1, 2, 3, 4, 9].map((index) => text.rawIndexAt(index))).toEqual([0, 2, 3, 7, 8, 8]);
  // Unit 1 is the accent, so it belongs to cluster 0, and unit 6 is still inside the flag, cluster
  // 2.
  expect([0, 1, 2, 3, 6, 7, 8].map((raw) => text.getClusterIndexFromUTF16Index(raw))).toEqual([
    0, 0, 1, 2, 2, 3, 4,
  ]);
  expect([text.clusterAt(2), text.clusterAt(4), text.clusterAt(-1)]).toEqual([
    "🇫🇷",
    undefined,
    undefined,
  ]);
  expect(graphemeText.strPslice({ text: "a🇫🇷b" }, 1, 1, "")).toBe("ab");
  // A negative count works by its absolute value: "bc" goes, from cluster 1 on.
  expect(graphemeText.strPslice({ text: "abcd" }, 1, -2, "x")).toBe("axd");
});

test("a long text is segmented again only when it changes", () => {
  // Below 400 units nothing is cached, and each call would return a new object.
  const node = { text: "é".repeat(400) };
  const first = graphemeText.getGraphemeString(node);
  expect(graphemeText.getGraphemeString(node)).toBe(first);
  node.text += "x";
  expect(graphemeText.lengthByCache(node)).toBe(401);
});

// The first text breaks both rules; line breaks are tested first, so their message wins.
test.each([
  ["a\nb\ud83d", "[Tolvane] Invalid Input, contain command characters"],
  ["a\b", "[Tolvane] Invalid Input, contain command characters"],
  ["a\ud83d", "[Tolvane] Invalid SurrogatePair"],
  ["\ud83dx", "[Tolvane] Invalid SurrogatePair"],
  ["👩\ttab", undefined],
])("%j may or may not enter a text", (text, message) => {
  const check = () => graphemeText.throwInvalidInsertedStr(text);
  if (message) expect(check).toThrow(message);
  else expect(check).not.toThrow();
});
