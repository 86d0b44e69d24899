/*
 * Judges from the characters alone whether a text has tall or deep ones: the table of extents
 * decides first, and only a character without an entry falls through to a pattern, or counts as
 * not deep.
 */
import { glyphExtentClasses } from "./glyphExtentClasses.ts";

/** A text, or its graphemes. */
type AnyText = { toString(): string };

export const textMetrics = {
  isAnyUpperBig: (text: AnyText): boolean => Array.from(text.toString()).some(isTall),
  isAnyLowerBig: (text: AnyText): boolean => Array.from(text.toString()).some(isDeep),
  isUpperSmall: (text: AnyText): boolean => !textMetrics.isAnyUpperBig(text),

  /** One letter whose tall stroke stands left, or right. */
  isUpperLeftSign: (text: string): boolean => /^[bhk]$/.test(text),
  isUpperRightSign: (text: string): boolean => /^[dfj]$/.test(text),
};

function isTall(character: string): boolean {
  const extent = glyphExtentClasses.get(character.charCodeAt(0));
  if (extent) return extent !== "l";
  // The pattern lists what stays low, so an unlisted character, such as a capital, counts as tall.
  return !/[a-z+\-=<>~\u2190-\u22ff\u27c0-\u27ff\u2900-\u2aff\u{1d400}-\u{1d7ff}]/u.test(character);
}

function isDeep(character: string): boolean {
  const extent = glyphExtentClasses.get(character.charCodeAt(0));
  return extent === "b" || extent === "l";
}
