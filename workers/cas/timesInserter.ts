/*
 * Rebuilds a tree with a "*" between operands that stand side by side. Each list is treated from
 * the inside out: first the contents of its nodes, then the denominators, then products of
 * columns, and the missing signs last. That order counts, because denominators are recognised by
 * factors without a sign between them, and an inserted "*" between two columns would be taken for
 * a written dot product.
 */
import { isColumn } from "./matrixNodes.ts";
import type { CasNode, CasTree } from "./types.ts";

const times: CasNode = { type: "op-symbol", kind: "leaf", op: "*" };

/** Puts in the products that mathematics leaves out. */
export const timesInserter = {
  insertTimes: ({ symbols }: CasTree): CasTree => ({ symbols: insertTimeForSymbols(symbols) }),
};

function insertTimeForSymbols(symbols: readonly CasNode[]): readonly CasNode[] {
  // The neighbour is looked up in the list before insertion, so 2xy becomes 2 * x * y with one
  // sign for each gap.
  return multiplyColumns(groupDenominators(symbols.map(mapInside))).flatMap((node, index, nodes) =>
    isOperand(nodes[index - 1]) && isOperand(node) ? [times, node] : [node],
  );
}

function mapInside(node: CasNode): CasNode {
  if (node.kind === "container") return { ...node, args: node.args.map(timesInserter.insertTimes) };
  return node.kind === "groupable"
    ? { ...node, symbols: insertTimeForSymbols(node.symbols) }
    : node;
}

const operators: readonly CasNode["type"][] = ["op-symbol", "relation-symbol", "infix-func-symbol"];

const isOperand = (node: CasNode | undefined): node is CasNode =>
  node !== undefined && !operators.includes(node.type);

/** What stands side by side behind a "/" is all below it: a/bc. But 1/2 x is half of x. */
function groupDenominators(nodes: readonly CasNode[]): readonly CasNode[] {
  const slash = nodes.findIndex((node) => node.type === "op-symbol" && node.op === "/");
  if (slash < 0) return nodes;
  const behind = nodes.slice(slash + 1);
  const start = behind.findIndex(isOperand);
  const length = behind.slice(start).findIndex((node) => !isOperand(node));
  // In a/bc the operands behind the slash run from 0 to 2 and form one group. In a/-bc the run
  // starts after the minus, which still goes into the group.
  const end = length < 0 ? behind.length : start + length;
  const isNumber = [nodes[slash - 1], behind[start]].every(
    (node) => node?.type === "number-symbol",
  );
  const denominator = behind.slice(0, end);
  const isGroup = start >= 0 && end > start + 1 && !isNumber;
  return [
    ...nodes.slice(0, slash + 1),
    ...(isGroup
      ? [
          {
            type: "group-symbol",
            kind: "groupable",
            symbols: insertTimeForSymbols(denominator),
          } as const,
        ]
      : denominator),
    ...groupDenominators(behind.slice(end)),
  ];
}

/** Between two columns the sign says which of their products is meant. */
function multiplyColumns(nodes: readonly CasNode[]): readonly CasNode[] {
  const written: CasNode[] = [];
  for (const node of nodes) {
    // With fewer than two nodes written, the sign is undefined and the node is just appended.
    const [left, sign] = written.slice(-2);
    if (
      sign?.type === "op-symbol" &&
      /^[*×]$/.test(sign.op) &&
      left &&
      isColumn(left) &&
      isColumn(node)
    ) {
      const name = sign.op === "×" ? "cross" : "dot";
      const args = [left, node].map((factor) => ({ symbols: [factor] }));
      written.splice(-2, 2, { type: "func-symbol", kind: "container", name, args });
    } else written.push(node);
  }
  return written;
}
