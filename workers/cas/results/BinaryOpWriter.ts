/*
 * Joins operands with the sign of their operator and decides which of them need brackets. An
 * operator called "empty" puts no sign between them and leaves the brackets to `opJoin`. For the
 * others, a sign comes from `separators` if it needs a composite block, and otherwise the
 * operator's own text is used.
 */
import { casBlockFactory, type Separator } from "./casBlockFactory.ts";
import { PartWriter } from "./PartWriter.ts";
import { prChecker, precedence } from "./prChecker.ts";
import { prCommon } from "./prCommon.ts";
import type { PrBinaryOp, PrNode, WrittenNode } from "./types.ts";

const { compositeBlock } = casBlockFactory;

/** Operators that aren't a plain text. */
const separators: Readonly<Record<string, Separator>> = {
  mod: () => [compositeBlock("\\bmod")],
  "not-implies": () => [compositeBlock("\\not", { value: "⇒" })],
  "not-equivalent": () => [compositeBlock("\\not", { value: "⇔" })],
};

export class BinaryOpWriter extends PartWriter {
  convert(node: PrBinaryOp): WrittenNode {
    const { op, precedentValue, symbols } = node;
    const blocks =
      op === "empty"
        ? prCommon.opJoin(this.main, precedentValue, symbols)
        : prCommon.opJoin(
            this.main,
            precedentValue,
            symbols,
            separators[op] ?? op,
            (operand, written) => needsBrackets(node, operand, written),
          );
    return { blocks };
  }
}

const logicalTypes: readonly (string | undefined)[] = ["And", "Or", "Xor", "Implies", "Equivalent"];

function needsBrackets(
  { nativeType, precedentValue }: PrBinaryOp,
  operand: PrNode,
  written: WrittenNode,
): boolean {
  // Nobody remembers which of the logical signs binds closer.
  const isFormula = operand.nativeInfo?.isBoolean && operand.nativeType !== "Not";
  if (isFormula && logicalTypes.includes(nativeType)) return true;
  const { prOp } = prChecker.check(operand, written);
  // Equal precedence gets brackets, too. An operator of 44 puts them around an operand of 42,
  // whereas one of 42 leaves an operand of 44 bare.
  if (prChecker.isParts(prOp)) return precedentValue >= prOp.precedentValue;
  // A product written without a sign has no parts to compare, so it is treated here as binding
  // like a multiplication. Modulo leaves it without brackets.
  const isShorthand = prOp === "shorthand-mul" || prOp === "shorthand-negative-mul";
  return isShorthand && precedentValue >= precedence.mul && nativeType !== "Mod";
}
