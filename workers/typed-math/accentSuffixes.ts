import { blockContents } from "../../renderer/model/records/blockContents.ts";
import type { CompositeBlock } from "../../renderer/model/records/types.ts";
import { toEditorLetters } from "./editorLetters.ts";

/** SymPy keeps an accent in the variable's name, where the reader of results finds it again. */
export const accentSuffixes: ReadonlyMap<string, string> = new Map([
  ["\\small-hat", "hat"],
  ["\\hat", "hat"],
  ["\\overrightarrow", "vec"],
  ["\\small-tilde", "tilde"],
  ["\\tilde", "tilde"],
  ["\\dot", "dot"],
  ["\\ddot", "ddot"],
  ["\\dddot", "dddot"],
  ["\\ddddot", "ddddot"],
  ["\\ring", "mathring"],
  ["\\check", "check"],
  ["\\breve", "breve"],
  ["\\acute", "acute"],
  ["\\grave", "grave"],
  ["\\prime", "prime"],
  ["\\underline", "underline"],
  // "hbar" is ℏ.
  ["\\overline", "Bar"],
]);

/** Nothing for a bar that means the conjugate. That of a real number would be the number itself, so
 * there the bar makes a name: x̄ is a mean, and AB with a bar a distance. */
export function findAccent({ elements, text }: CompositeBlock): string | undefined {
  if (text !== "\\overline") return accentSuffixes.get(text);
  const texts: string[] = [];
  blockContents.visitBlocks(elements.value ?? {}, (block) => {
    if (!block.type) texts.push(toEditorLetters(block.text));
  });
  const value = texts.join("");
  return /\p{L}/u.test(value) && !/[izw]/.test(value) ? accentSuffixes.get(text) : undefined;
}
