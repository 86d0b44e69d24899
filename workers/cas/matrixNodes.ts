import type { CasNode } from "./types.ts";

/** Whether the value is a matrix for certain: a written one, or a calculation with it. */
export function isMatrixNode(node: CasNode): boolean {
  if (node.type === "group-symbol") return node.symbols.some(isMatrixNode);
  if (node.type !== "func-symbol") return false;
  const [first] = node.args;
  return (
    ["matrix", "transpose", "cross"].includes(node.name) ||
    (node.name === "power" && (first?.symbols.some(isMatrixNode) ?? false))
  );
}

/** A vector, or a calculation with vectors in brackets. */
export function isColumn(node: CasNode): boolean {
  if (node.type === "group-symbol") return node.symbols.some(isColumn);
  if (node.type !== "func-symbol") return false;
  return (
    node.name === "cross" || (node.name === "matrix" && node.column === 1 && (node.row ?? 0) > 1)
  );
}
