import { toEditorLetters } from "../../workers/cas/editorLetters.ts";
import { functionNames } from "../../workers/cas/functionNames.ts";
import { type CasFieldModels, casFieldModels } from "./casFieldModels.ts";
import { casOperations } from "./casOperations.ts";
import { listExpressionBlocks } from "./expressionBlocks.ts";
import { findDefinedName, findSuitableOperations } from "./findSuitableOperations.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

export interface CasSuggestion {
  readonly type: CasOperationType;
  /** What it does to this expression, such as "Solve for t". */
  readonly label: string;
  readonly fieldModels: CasFieldModels;
}

/** The operations that suit an expression, each with a variable that occurs in it: by x, the slope
 * of a line over t would be 0. */
export function suggestCasRuns(
  blocks: CasBlocks,
  models: CasFieldModels,
): readonly CasSuggestion[] {
  const name = findDefinedName(blocks);
  const letters = findLetters(blocks).filter((letter) => letter !== name);
  return findSuitableOperations(blocks).map((type) => {
    const { title = "" } = casOperations.find((operation) => operation.type === type) ?? {};
    const key = casFieldModels.keyOf(type, "variable");
    const describe = descriptions[type];
    if (!describe) return { type, label: title, fieldModels: models };
    const chosen = casFieldModels.getBlocks(models, key);
    const text = chosen.map((block) => block.text).join("");
    const isUsable = chosen.some((block) => block.type) || letters.includes(text);
    const variable = isUsable ? text : (letters[0] ?? text);
    return {
      type,
      label: /^\p{L}$/u.test(variable) ? describe(variable, models) : title,
      fieldModels: isUsable
        ? models
        : { ...models, ...casFieldModels.fromTexts({ [key]: variable }) },
    };
  });
}

type Describe = (variable: string, models: CasFieldModels) => string;

const descriptions: Partial<Record<CasOperationType, Describe>> = {
  solve: (variable) => `Solve for ${variable}`,
  differentiate: (variable) => `Differentiate by ${variable}`,
  integrate: (variable) => `Integrate by ${variable}`,
  limit(variable, models) {
    const target = casFieldModels.getBlocks(models, "limit.to");
    const isPlain = target.length > 0 && target.every(({ type }) => !type);
    return isPlain ? `Limit ${variable} → ${target.map(({ text }) => text).join("")}` : "Limit";
  },
};

/** The names of unknowns, the usual ones first. */
function findLetters(blocks: CasBlocks): readonly string[] {
  const found = new Set<string>();
  for (const { text, type } of listExpressionBlocks(blocks, (block) => block.text === "\\index")) {
    if (type) continue;
    const words = text.match(/\p{L}+/gu)?.filter((word) => !functionNames.has(word)) ?? [];
    const names = words.join("").replace(wordsAndConstants, "");
    for (const letter of names.match(/\p{L}/gu) ?? []) found.add(letter);
  }
  const rank = (letter: string) => (usualUnknowns.indexOf(toEditorLetters(letter)) + 27) % 27;
  return [...found].sort((a, b) => rank(a) - rank(b));
}

const wordsAndConstants = /(arc)?(sin|cos|tan|cot|sec|csc)h?|log|ln|exp|[π𝜋ei]/gu;
const usualUnknowns = Array.from("xyztuvws𝜃𝜑𝜙rpqnmkabcd");
