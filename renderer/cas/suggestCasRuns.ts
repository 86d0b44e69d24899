/*
 * Turns the operations that suit an expression into suggestions with a label and filled fields.
 * The variable already in an operation's field is kept if it occurs in the expression; otherwise
 * the likeliest unknown replaces it. Label and field come from the same choice, so the text names
 * the variable the run will use.
 */
import { findValuedFunctions } from "../../workers/typed-math/functionValues.ts";
import { meansZeros } from "../../workers/typed-math/meansZeros.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, TabularBlock } from "../model/records/types.ts";
import { type CasFieldModels, casFieldModels } from "./casFieldModels.ts";
import { casOperations } from "./casOperations.ts";
import { findDefinedName, findSuitableOperations } from "./findSuitableOperations.ts";
import { listUnknowns } from "./listUnknowns.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

export interface CasSuggestion {
  readonly type: CasOperationType;
  /** What it does to this expression, such as "Solve for t". */
  readonly label: string;
  /**
   * The given models themselves, or a copy in which the variable is replaced.
   */
  readonly fieldModels: CasFieldModels;
}

/** The operations that suit an expression, each with a variable that occurs in it: by x, the slope
 * of a line over t would be 0. */
export function suggestCasRuns(
  blocks: CasBlocks,
  models: CasFieldModels,
): readonly CasSuggestion[] {
  // In "f(x) = x² − 4" the f is no unknown, so it is neither proposed nor accepted as the
  // variable.
  const defined = findDefinedName(blocks) ?? findValued(blocks);
  const all = listUnknowns(blocks);
  const unknowns = all.filter(({ name }) => name !== defined);
  const letters = unknowns.map(({ name }) => name);
  const column = blocks.find(isMultipliedColumn);
  // In a product of matrix and column, the column's letters go before likelier ones elsewhere.
  const [usual] = column ? listUnknowns([column]) : unknowns;
  // Without an unknown, the operations that need a variable are left out.
  const fitting = findSuitableOperations(blocks).filter(
    (type) => unknowns.length > 0 || !descriptions[type],
  );
  return fitting.map((type) => {
    const { title = "" } = casOperations.find((operation) => operation.type === type) ?? {};
    const key = casFieldModels.keyOf(type, "variable");
    const describe = descriptions[type];
    if (!describe) return { type, label: title, fieldModels: models };
    const chosen = listUnknowns(casFieldModels.getBlocks(models, key));
    // The length is checked because `every` holds for an empty field, too.
    const isUsable = chosen.length > 0 && chosen.every(({ name }) => letters.includes(name));
    const wanted = (isUsable || !usual ? chosen : [usual]).map(({ name }) => name);
    // Several chosen variables give "x, y". An empty text, or a name with "_" in it, fails the
    // pattern below, and the label is the bare title.
    const variable = wanted.join(", ");
    const zerosOf = defined && findZerosOf(defined, blocks, letters, wanted);
    return {
      type,
      label: /^[\p{L}\p{M}′\d₀-₉, ]+$/u.test(variable)
        ? describe(variable, models, zerosOf)
        : title,
      fieldModels:
        isUsable || !usual
          ? models
          : { ...models, [key]: modelFactory.createEditorWithSingleLineBlocks(usual.blocks) },
    };
  });
}

/** The "f(x)" of "f(x) = x² − 4" where it is solved for its zeros. */
function findZerosOf(
  defined: string,
  blocks: CasBlocks,
  letters: readonly string[],
  wanted: readonly string[],
) {
  const text = blocks.map((block) => block.text).join("");
  // Needs the arguments in brackets: "y₁ = x²" gives no match and so no "= 0" in the label.
  const [, name, args] = /^\s*(\p{L})\s*(?:\\index\s*)?\(([\p{L}\s,]+)\)\s*:?=/u.exec(text) ?? [];
  if (!name || !args) return undefined;
  const isMeant = meansZeros({ name, args: args.match(/\p{L}/gu) ?? [], letters }, wanted);
  // `defined` has the subscript, which `name` lacks.
  return isMeant ? `${defined}(${args})` : undefined;
}

/** The "D" of "D(10) = …", which is solved for already. */
const findValued = (blocks: CasBlocks): string | undefined =>
  [...findValuedFunctions(blocks.map(({ text }) => text).join(""))][0];

/** Behind a matrix stand the unknowns of its equations. */
const isMultipliedColumn = (block: Block, index: number, blocks: CasBlocks): boolean =>
  isTabular(block) && block.column === 1 && isTabular(blocks[index - 1]);

const isTabular = (block: Block | undefined): block is TabularBlock =>
  block !== undefined && "column" in block;

type Describe = (variable: string, models: CasFieldModels, zerosOf?: string) => string;

/**
 * An entry here also marks an operation as one that needs a variable: without it, suggestCasRuns
 * leaves the models as they are and offers the operation even where no unknown occurs.
 */
const descriptions: Partial<Record<CasOperationType, Describe>> = {
  // With "f(x)" for the zeros this reads "Solve f(x) = 0 for x", otherwise "Solve for x".
  solve: (variable, _models, zerosOf) => `Solve ${zerosOf ? `${zerosOf} = 0 ` : ""}for ${variable}`,
  differentiate: (variable) => `Differentiate by ${variable}`,
  integrate: (variable) => `Integrate by ${variable}`,
  limit(variable, models) {
    const target = casFieldModels.getBlocks(models, "limit.to");
    // A target with a box in it, such as a fraction, can't be shown in a label, and an empty one
    // has nothing to show.
    const isPlain = target.length > 0 && target.every(({ type }) => !type);
    return isPlain ? `Limit ${variable} → ${target.map(({ text }) => text).join("")}` : "Limit";
  },
};
