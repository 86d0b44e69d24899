/*
 * Brings the spellings of a delimiter to one name and looks it up with its side, so `\left\lvert`
 * and `\left|` find the same block.
 */
import { findDelimiter } from "../../symbols/delimiters/delimiterCatalogue.ts";

const delimiterNames: Readonly<Record<string, string>> = {
  "<": "\\angle",
  ">": "\\angle",
  "\\langle": "\\angle",
  "\\rangle": "\\angle",
  "\\{": "{",
  "\\}": "}",
  "\\lbrace": "{",
  "\\rbrace": "}",
  "\\lbrack": "[",
  "\\rbrack": "]",
  "\\vert": "|",
  "\\lvert": "|",
  "\\rvert": "|",
  "\\|": "\\Vert",
  "\\lVert": "\\Vert",
  "\\rVert": "\\Vert",
};

/** The command of the block for what stands behind "\left" or "\right". */
export function findDelimiterCommand(side: "\\left" | "\\right", sign: string): string | undefined {
  // Signs without an entry, such as `(`, are looked up unchanged.
  return findDelimiter(side + (delimiterNames[sign] ?? sign))?.command;
}
