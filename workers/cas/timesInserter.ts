import type { CasNode, CasTree } from "./types.ts";

const times: CasNode = { type: "op-symbol", kind: "leaf", op: "*" };

/** Gives a factorial its operand, and puts in the products that mathematics leaves out. */
export const timesInserter = {
  insertTimes: ({ symbols }: CasTree): CasTree => ({ symbols: insertTimeForSymbols(symbols) }),
};

function insertTimeForSymbols(symbols: readonly CasNode[]): readonly CasNode[] {
  const nodes = applyPostfixOperators(symbols).map(mapInside);
  return nodes.flatMap((node, index) =>
    isPairInferedMul(nodes[index - 1], node) ? [times, node] : [node],
  );
}

function mapInside(node: CasNode): CasNode {
  if (node.kind === "container") return { ...node, args: node.args.map(timesInserter.insertTimes) };
  return node.kind === "groupable"
    ? { ...node, symbols: insertTimeForSymbols(node.symbols) }
    : node;
}

function applyPostfixOperators(symbols: readonly CasNode[]): readonly CasNode[] {
  const nodes: CasNode[] = [];
  for (const node of symbols) {
    if (node.type !== "factorial-symbol") {
      nodes.push(node);
      continue;
    }
    const operand = nodes.pop();
    if (!operand) throw new Error("Factorial requires a previous expression");
    nodes.push({
      type: "func-symbol",
      kind: "container",
      name: "factorial",
      args: [{ symbols: [operand] }],
    });
  }
  return nodes;
}

const operators: readonly CasNode["type"][] = ["op-symbol", "relation-symbol", "infix-func-symbol"];

function isPairInferedMul(left: CasNode | undefined, right: CasNode): boolean {
  return left !== undefined && !operators.includes(left.type) && !operators.includes(right.type);
}
