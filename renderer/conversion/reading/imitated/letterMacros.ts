// What the commands of letters print around the text.
import { findGroupEnd } from "../latexGroups.ts";
import type { NamedMacro } from "../latexMacros.ts";

/**
 * Address and signature are looked up beforehand, because they print in other places than where
 * they are given: the one above the recipient, the other below the closing words.
 */
export function findLetter(text: string): readonly NamedMacro[] {
  if (!/\\begin\s*\{letter\}/.test(text)) return [];
  // Takes the first use only. A command that is absent or whose brace never closes gives an empty
  // text.
  const find = (command: string) => {
    const found = new RegExp(`\\\\${command}\\s*\\{`).exec(text);
    const start = found ? found.index + found[0].length : 0;
    return found ? text.slice(start, findGroupEnd(text, start) ?? start) : "";
  };
  const address = find("address");
  // Stays empty without an address, so that no empty block is printed.
  const sender = address && `\\begin{flushright}${address}\\end{flushright}`;
  return [
    ["begin{letter}", { meaning: `${sender}#1`, parameters: "m" }],
    ["end{letter}", { meaning: "" }],
    ["address", { meaning: "", parameters: "m" }],
    ["signature", { meaning: "", parameters: "m" }],
    ["opening", { meaning: "\n\n#2\n\n", parameters: "om" }],
    ["closing", { meaning: `\n\n#1\n\n${find("signature")}\n\n`, parameters: "m" }],
    ["ps", { meaning: "\n\n" }],
    ["cc", { meaning: "\n\ncc: #1", parameters: "m" }],
    ["encl", { meaning: "\n\nencl: #1", parameters: "m" }],
  ];
}
