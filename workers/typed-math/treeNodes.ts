import type { CasNode, CasTree, VariableNode } from "./types.ts";

export function variable(name: string): VariableNode {
  return { type: "var-symbol", kind: "leaf", name };
}

export function genericFunction(name: string, args: readonly CasTree[]): CasNode {
  return { type: "generic-func-symbol", kind: "container", name, args };
}

export function group(symbols: readonly CasNode[]): CasNode {
  return { type: "group-symbol", kind: "groupable", symbols };
}

/** With all that stand in them. */
export function listNodes({ symbols }: CasTree): readonly CasNode[] {
  return symbols.flatMap((node): readonly CasNode[] => {
    if (node.kind === "container") return [node, ...node.args.flatMap(listNodes)];
    return node.kind === "groupable" ? [node, ...listNodes(node)] : [node];
  });
}

/** Whether the value is a matrix for certain: a written one, or a calculation with it. */
export function isMatrixNode(node: CasNode): boolean {
  if (node.type === "group-symbol") return node.symbols.some(isMatrixNode);
  if (node.type !== "func-symbol") return false;
  // Of a fraction, the denominator is none.
  const parts = node.name === "power" ? node.args : node.name === "quotient" ? [node.args[0]] : [];
  return (
    ["matrix", "transpose", "cross"].includes(node.name) ||
    parts.some((part) => part?.symbols.some(isMatrixNode))
  );
}

/** A letter with an arrow, or a calculation with one. */
export function isVector(node: CasNode): boolean {
  if (node.type === "var-symbol") return /.vec/.test(node.name);
  if (node.type === "group-symbol") return node.symbols.some(isVector);
  const isFraction = node.type === "func-symbol" && node.name === "quotient";
  return isFraction && (node.args[0]?.symbols.some(isVector) ?? false);
}

/** A vector, or a calculation with vectors in brackets. */
export function isColumn(node: CasNode): boolean {
  if (node.type === "group-symbol") return node.symbols.some(isColumn);
  if (node.type !== "func-symbol") return false;
  return (
    node.name === "cross" || (node.name === "matrix" && node.column === 1 && (node.row ?? 0) > 1)
  );
}
