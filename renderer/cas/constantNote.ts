import { dropFunctionNames } from "../../workers/typed-math/typedFunctions.ts";
import { uprightText } from "../../workers/typed-math/uprightText.ts";
import { listExpressionBlocks } from "./expressionBlocks.ts";
import type { CasRequest } from "./types.ts";

/** Among quantities, as in "P = i²R", the letters i and e may be some, too. */
export function constantNote({ assumptions = [], expr, symbolOverrides }: CasRequest): string {
  const written = listExpressionBlocks(expr, ({ text }) => /index$/.test(text))
    .map((block) => (uprightText(block) === undefined ? block.text : " "))
    .join(" ")
    .replace(/\\(power-)?index/g, "_")
    .replace(/\\power/g, "^")
    .replace(/\\[\w-]+|pi|\d[eE][-−+]?\d+/g, " ");
  const formula = dropFunctionNames(written);
  const assumed = assumptions.map((blocks) => blocks.map(({ text }) => text).join(""));
  const notes = constants.map(([letter, pattern, meaning]) => {
    const isVariable =
      symbolOverrides?.has(letter) ||
      assumed.some((text) => /^\s*(.)\s*=/u.exec(text)?.[1] === letter);
    return /[A-Z_]/.test(formula) && pattern.test(formula) && !isVariable
      ? `“${letter}” is ${meaning}. For a quantity, choose “Show Assuming” in the menu above and write “${letter} = variable”.`
      : "";
  });
  return notes.filter(Boolean).join(" ");
}

/** A subscript makes any letter a quantity, and so does an equation for it. A power of e is none. */
const constants: readonly (readonly [letter: string, pattern: RegExp, meaning: string])[] = [
  ["i", /^(?!.*i\s*=).*i(?!\s*(_|\(\s*\p{L}\s*\)))/su, "the imaginary unit"],
  ["e", /^(?!.*e\s*=).*e(?!\s*[_^])/su, "Euler’s number"],
];
