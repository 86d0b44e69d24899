import { findMatrixSide, withoutBars } from "../../workers/cas/definition.ts";
import { MathTokenizer } from "../../workers/typed-math/m2t.ts";
import { TreeBuilder } from "../../workers/typed-math/t2a.ts";
import { dropFunctionNames } from "../../workers/typed-math/typedFunctions.ts";
import type { Block } from "../model/records/types.ts";
import { listExpressionBlocks } from "./expressionBlocks.ts";
import { listUnknowns } from "./listUnknowns.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

type Trait =
  | "bracket"
  | "calculus"
  | "counting"
  | "fraction"
  | "letter"
  | "logarithm"
  | "matrix"
  | "power"
  | "relation"
  | "root"
  | "trigonometry";

/** What people do with an expression of this look, the likeliest first. It reads signs, not their
 * meaning: fast enough for every move of the caret, and Python isn't asked. */
export function findSuitableOperations(blocks: CasBlocks): readonly CasOperationType[] {
  const traits = findTraits(blocks);
  const has = (trait: Trait) => traits.has(trait);
  const found = new Set<CasOperationType>();
  const offer = (isFit: boolean, ...types: readonly CasOperationType[]) => {
    if (isFit) for (const type of types) found.add(type);
  };
  const isDefinition = findDefinedName(blocks) !== undefined;
  const isOfMatrix = has("matrix") && (!has("relation") || isDefinition || hasMatrixSide(blocks));
  offer(!has("matrix") && asksForValue.test(blocks.map(({ text }) => text).join("")), "simplify");
  offer(has("relation") && has("letter") && !isDefinition && !isOfMatrix, "solve");
  // Products and sums of matrices are computed first.
  const hasSeveralParts = blocks.filter(({ text }) => text.trim()).length > 1;
  offer(has("matrix") && !has("relation") && hasSeveralParts, "simplify");
  offer(isOfMatrix, ...matrixOperations);
  // A determinant is a number: 3x = |…|, or χ(λ) = |…| for its zeros.
  const isOfNumber = blocks.some(isDeterminant) && !isNameOfDeterminant(blocks);
  offer(has("relation") && isOfMatrix && isOfNumber, "solve");
  offer(has("calculus"), "simplify");
  if (has("matrix")) return [...found];
  const isTerm = has("letter") && !has("calculus") && (!has("relation") || isDefinition);
  offer(isTerm, "differentiate", "integrate");
  offer(isDefinition, "solve");
  offer(true, "simplify");
  offer(has("letter") && (has("bracket") || has("power")), "expand", "factor");
  offer(has("trigonometry"), "trigsimp", "expand_trig");
  offer(has("logarithm"), "expand_log", "logcombine");
  offer(has("fraction") && has("letter"), "apart", "together", "limit");
  offer(has("root"), "radsimp");
  offer(has("counting"), "combsimp");
  offer(isTerm, "solve", "substitute");
  return [...found].slice(0, 8);
}

/** "M = 2 + 3 =", or a formula that says what P(X = 2), P(A ∪ B) or P(B | A) is. */
const asksForValue = /=\s*$|\p{L}\s*\([^()|]*([=<>≤≥≠⩽⩾∩∪∣]|\|[^()|]*\))/u;

/** The "f" of "f(x) = x²" and the "y₁" of "y₁ = x²", but not the "x" of "x = cos x". */
export function findDefinedName(blocks: CasBlocks): string | undefined {
  const text = blocks.map((block) => block.text).join("");
  const [, letter, subscript] =
    /^\s*(\p{L})\s*(\\index)?\s*(?:\([\p{L}\s,]+\))?\s*:?=[^=<>≤≥]*$/u.exec(text) ?? [];
  const name = subscript ? listUnknowns(blocks.slice(0, 2))[0]?.name : letter;
  const index = blocks.findIndex((block) => block.text.includes("="));
  const value = blocks
    .slice(index)
    .map((block, place) =>
      place === 0 ? { ...block, text: block.text.replace(/.*=/, "") } : block,
    );
  return listUnknowns(value).some((unknown) => unknown.name === name) ? undefined : name;
}

const tokenizer = new MathTokenizer();
const treeBuilder = new TreeBuilder();

/** As the engine reads it, which refuses what can't be read. */
function hasMatrixSide(blocks: CasBlocks): boolean {
  try {
    return findMatrixSide(tokenizer.parse(blocks).map(withoutBars), treeBuilder) !== undefined;
  } catch {
    return false;
  }
}

const isDeterminant = (block: Block): boolean => "bracket" in block && block.bracket === "|";

/** "|A| = …" or "det A = …" */
const isNameOfDeterminant = ([first]: CasBlocks): boolean =>
  /^\s*(\||\\left\||\\?det)/.test(first?.text ?? "");

const matrixOperations = [
  "matrix-determinant",
  "matrix-inverse",
  "matrix-transpose",
  "matrix-rref",
  "matrix-eigenvalues",
  "matrix-eigenvectors",
] as const;

function findTraits(blocks: CasBlocks): ReadonlySet<Trait> {
  const traits = new Set<Trait>();
  for (const block of listExpressionBlocks(blocks)) {
    const { text, type } = block;
    for (const [trait, pattern] of signs) if (pattern.test(text)) traits.add(trait);
    // Others are systems of equations.
    const isMatrix = text === "\\array" && !listExpressionBlocks([block]).some(isRelation);
    if (isMatrix) traits.add("matrix");
    // A command's own name has letters, too.
    const letters = type ? "" : dropFunctionNames(text).replace(/lim|[πe]/g, "");
    if (/\p{L}/u.test(letters)) traits.add("letter");
  }
  return traits;
}

const relation = /[=<>≤≥≠⩽⩾]/;
const isRelation = ({ text }: Block): boolean => relation.test(text);

const signs: readonly (readonly [Trait, RegExp])[] = [
  ["matrix", /^\\([pbBvV]|small)?matrix$/],
  ["relation", relation],
  ["calculus", /^\\(o?i+nt|sum|prod|coprod|lim|liminf|limsup)$/],
  ["trigonometry", /s[ie]n|cos|tan|cot|sec|csc/],
  ["logarithm", /log|ln/],
  ["fraction", /^\\[dtc]?frac$|\//],
  ["power", /^\\power(-index)?$/],
  ["root", /^\\sqrt$/],
  ["counting", /!|^\\[td]?binom$/],
  ["bracket", /^(\\left)?[([]$/],
];
