import { bigOperatorSigns } from "../records/bigOperatorSigns.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import type { Block } from "../records/types.ts";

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
  ...Object.fromEntries(Object.entries(bigOperatorSigns).map(([command, sign]) => [sign, command])),
  "(": "(",
  ")": ")",
  "[": "[",
  "]": "]",
  "{": "{",
  "}": "}",
};

const commandSigns = new RegExp(`([${Object.keys(commands).join("").replace("]", "\\]")}])`);
const characters = new Map(Object.entries(commands).map(([sign, command]) => [command, sign]));

const roomySigns = "-+*=<>≤≥≠≈≡∼×÷·±∓−→←↔⇒⇔∈∉⊂⊆∪∩,;:";

/** A single blank beside a sign with room of its own, or inside brackets. Two are meant. */
const idleBlank = new RegExp(`(?<! ) (?=[${roomySigns})\\]}])|(?<=[${roomySigns}([{]) (?! )`, "g");

export const mathCharacters = {
  /** The text cut behind and before every such sign, each of which becomes its block. It gets the
   * blanks that it would have if it were typed there. */
  toBlocks: (text: string): Block[] =>
    text
      .replace(idleBlank, "")
      .split(commandSigns)
      .filter(Boolean)
      .map((piece) => mathCharacters.handleComposite(piece) ?? modelFactory.createTextBlock(piece)),
  /** A new block of the sign; none for any other text. */
  handleComposite(character: string): Block | undefined {
    const command = commands[character];
    return command === undefined ? undefined : modelNeighbours.getModelByName(command);
  },
  /** The sign of a block that holds nothing else; none for any other block. */
  toCharacter(block: Block): string | undefined {
    const sign = block.type === "composite" ? characters.get(block.text) : undefined;
    return sign && !blockUtils.isCompositeBlockWithNestedEditor(block) ? sign : undefined;
  },
};
