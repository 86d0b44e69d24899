import { startWithMinus } from "./minusSign.ts";
import type { OperatorInfo, PrCheck, PrNode, WrittenNode } from "./types.ts";

/** Binding strengths of what the tree has no operator for. */
export const precedence = { relation: 30, add: 40, mul: 50 };

/** Tells how a written node behaves beside others: this alone decides where brackets go. */
export const prChecker = {
  check(node: PrNode, written: WrittenNode): PrCheck {
    if (written.prBracket) return unit;
    switch (node.type) {
      case "Var":
        return node.name.startsWith("-") ? negativeUnit : unit;
      case "Mul":
        return checkMul(node, written);
      case "Add":
        return operator(node, precedence.add);
      case "Relational":
        return operator(node, precedence.relation);
      case "BinaryOp":
        return operator(node, node.precedentValue);
      case "UnaryOp":
        return { ...scripted, prShorthandMul: node.position === "after" ? "unit" : "parts" };
      case "VarList":
        return node.separator ? operator(node, 0) : scripted;
      case "Matrix":
        return node.bracket ? unit : scripted;
      case "Index":
        return isWholeFunction(node.symbols[0]) ? unit : scripted;
      case "Frac":
      case "Sqrt":
      case "Pow":
      case "Subs":
        return scripted;
      case "Derivative":
      case "Integral":
      case "Sum":
      case "Product":
      case "Limit":
      case "Piecewise":
        return openEnd;
      default:
        return unit;
    }
  },

  isParts: (prOp: PrCheck["prOp"]): prOp is OperatorInfo => typeof prOp === "object",
};

const unit: PrCheck = { prOp: "unit", prShorthandMul: "unit", prPowerIndex: "unit" };
const negativeUnit: PrCheck = {
  prOp: "negative-unit",
  prShorthandMul: "parts",
  prPowerIndex: "parts",
};
/** It has a script already, or a script on it would seem to belong to its last part. */
const scripted: PrCheck = { ...unit, prPowerIndex: "parts" };
/** What follows would seem to belong to it. */
const openEnd: PrCheck = { ...scripted, prShorthandMul: "open-end" };

function operator(node: PrNode, precedentValue: number): PrCheck {
  const prOp = { precedentValue, startWithMinus: startWithMinus(node) };
  return { prOp, prShorthandMul: "parts", prPowerIndex: "parts" };
}

function checkMul(node: PrNode, { prMul }: WrittenNode): PrCheck {
  if (!prMul?.allInShortcutForm) return operator(node, precedence.mul);
  const isNegative = prMul.negativeOneRemoved || startWithMinus(node);
  return {
    prOp: isNegative ? "shorthand-negative-mul" : "shorthand-mul",
    prShorthandMul: isNegative ? "parts" : "unit",
    prPowerIndex: "parts",
  };
}

/** A power of such a function goes behind its arguments. */
function isWholeFunction(node: PrNode): boolean {
  return node.type === "GenericFunc" && node.powerIndexPos === "wrap-all";
}
