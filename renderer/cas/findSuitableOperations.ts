import { findMatrixSide, withoutBars } from "../../workers/cas/definition.ts";
import { MathTokenizer } from "../../workers/typed-math/m2t.ts";
import { TreeBuilder } from "../../workers/typed-math/t2a.ts";
import { dropFunctionNames } from "../../workers/typed-math/typedFunctions.ts";
import type { CasToken, CasTokens } from "../../workers/typed-math/types.ts";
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
  const text = blocks.map((block) => block.text).join("");
  const isDefinition = findDefinedName(blocks) !== undefined;
  const isEquation = has("relation") && !isDefinition;
  if (has("matrix")) return findMatrixOperations(blocks, isEquation);
  offer(asksForValue.test(text), "simplify");
  // Of "U₁ = R₁I₁" nobody looks for a slope.
  offer(has("letter") && (isEquation || /^\s*\p{L}\s*\\index\s*:?=/u.test(text)), "solve");
  offer(has("calculus"), "simplify");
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

/** A matrix may have a name, a determinant is a number: "det A = |…|" and "D = |…|" tell of the matrix
 * between the bars, "|…| = 2x" is an equation. */
function findMatrixOperations(blocks: CasBlocks, isEquation: boolean): readonly CasOperationType[] {
  const matrix = findSide(blocks);
  // Products and sums of matrices are computed first.
  if (matrix) return matrix.length > 1 ? ["simplify", ...matrixOperations] : matrixOperations;
  const [first, last] = [blocks[0], blocks.at(-1)];
  const isOfName = /^\s*(\||\\left\||\\?det)/.test(first?.text ?? "");
  const isOfNumber = !isEquation || isOfName;
  if (isOfNumber && findSide(blocks, withoutBars)) {
    // For the zeros of χ(λ) = |…|
    return isOfName ? matrixOperations : [...matrixOperations, "solve"];
  }
  return isOfNumber || /=\s*$/.test(last?.text ?? "") ? ["simplify"] : ["solve"];
}

const tokenizer = new MathTokenizer();
const treeBuilder = new TreeBuilder();

/** As the engine reads it, which refuses what can't be read. */
function findSide(blocks: CasBlocks, read = (token: CasToken) => token): CasTokens | undefined {
  try {
    return findMatrixSide(tokenizer.parse(blocks).map(read), treeBuilder);
  } catch {
    return undefined;
  }
}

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
