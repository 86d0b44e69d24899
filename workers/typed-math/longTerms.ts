import type { CasNode, CasTree, FuncNode, VariableNode } from "./types.ts";

type Nodes = readonly CasNode[];

/** The sign of a sum or a limit acts on the product behind it. But where its letter comes again behind
 * a "+", all of it is meant: outside, the letter would have no value. */
export function joinLongTerms(nodes: Nodes): Nodes {
  for (const [index, node] of nodes.entries()) {
    const [term, counter] = isCounting(node) ? node.args : [];
    const [letter] = counter?.symbols ?? [];
    if (!isCounting(node) || !term || letter?.type !== "var-symbol") continue;
    const length = nodes.slice(index).findIndex(isStatement);
    const end = length < 0 ? nodes.length : index + length;
    const behind = nodes.slice(index + 1, end);
    const last = behind.findLastIndex((other) => hasLetter(other, letter));
    if (last < 0) continue;
    // To a limit it makes no difference where its letter doesn't occur.
    if (node.name !== "limit" && behind.slice(last).some(isSumSign)) {
      throw new Error(`Unclear argument:${node.name === "__product" ? "∏" : "∑"}`);
    }
    const args = [{ symbols: [...term.symbols, ...behind] }, ...node.args.slice(1)];
    return [...nodes.slice(0, index), { ...node, args }, ...joinLongTerms(nodes.slice(end))];
  }
  return nodes;
}

const isCounting = (node: CasNode): node is FuncNode =>
  hasOwnLetter(node) && node.name !== "integral";

const hasOwnLetter = (node: CasNode): node is FuncNode =>
  node.type === "func-symbol" && /^(__summation|__product|limit|integral)$/.test(node.name);

const isStatement = ({ type }: CasNode): boolean =>
  type === "relation-symbol" || type === "infix-func-symbol";

const isSumSign = (node: CasNode): boolean => node.type === "op-symbol" && /^[+-]$/.test(node.op);

/** Itself or as the index of another one, and not what another sign counts with. */
function hasLetter(node: CasNode, letter: VariableNode): boolean {
  const isIn = ({ symbols }: CasTree) => symbols.some((inner) => hasLetter(inner, letter));
  if (node.type === "var-symbol") {
    const isSame = node.name === letter.name && node.indexStr === letter.indexStr;
    return isSame || (node.indices?.some(isIn) ?? false);
  }
  if (node.kind === "groupable") return isIn(node);
  if (node.kind !== "container") return false;
  const isOwn = hasOwnLetter(node) && node.args.slice(1, 2).some(isIn);
  return node.args.slice(isOwn ? 2 : 0).some(isIn);
}
