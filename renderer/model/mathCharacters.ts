import { modelNeighbours } from "./modelNeighbours.ts";
import type { Block } from "./types.ts";

// Signs that are blocks of their own in math. Plain text that is pasted there brings them as
// characters.
const commands: Readonly<Record<string, string>> = {
  "∫": "\\int",
  "∬": "\\iint",
  "∭": "\\iiint",
  "∮": "\\oint",
  "∯": "\\oiint",
  "∰": "\\oiiint",
  "→": "\\rightarrow",
  "←": "\\leftarrow",
  "∑": "\\sum",
  "∏": "\\prod",
  "∐": "\\coprod",
  "(": "(",
  ")": ")",
  "[": "[",
  "]": "]",
  "{": "{",
  "}": "}",
};

export const mathCharacters = {
  /** The text cut behind and before every such sign. */
  split: (text: string): string[] => text.split(/([∫∬∭∮∯∰→←∑∏∐()[\]{}])/).filter(Boolean),
  /** A new block of the sign; none for any other text. */
  handleComposite(character: string): Block | undefined {
    const command = commands[character];
    return command === undefined ? undefined : modelNeighbours.getModelByName(command);
  },
};
