/*
 * Replaces the negation of an implication or an equivalence by one struck-through operator between
 * the same operands, if the option is on.
 */
import { prKit } from "./prKit.ts";
import { TreeTransform, TreeTransformGroup } from "./TreeTransform.ts";
import type { PrNode } from "./types.ts";

export class NotTransforms extends TreeTransformGroup {
  protected readonly transformObjs = [
    new TreeTransform(combineNotImplies, (ops) => ops.not.combineImpliesEquivalent),
  ];
}

const negatedOperators: Readonly<Record<string, string>> = {
  Implies: "not-implies",
  Equivalent: "not-equivalent",
};

/** The sign is struck through in place of a negation before the whole. */
function combineNotImplies(node: PrNode): PrNode | undefined {
  if (node.type !== "UnaryOp" || node.nativeType !== "Not") return undefined;
  const [operand] = node.symbols;
  // For a negated operand of another kind op is falsy, and the negation stays as it is.
  const op = operand.type === "BinaryOp" && negatedOperators[operand.nativeType ?? ""];
  return op
    ? prKit.bin(operand.symbols, op, { precedentValue: 10, nativeInfo: operand.nativeInfo })
    : undefined;
}
