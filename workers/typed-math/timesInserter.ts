/*
 * Turns a list of nodes in reading order into one where neighbouring factors have an explicit sign
 * between them. The work recurses from the inside out: the arguments and groups of a node are
 * finished before the list that holds it. On each level, denominators are bracketed first, then
 * products whose meaning is unclear throw an error, then signed products of columns become
 * function nodes, and only at the end do the remaining gaps get their "*".
 */
import { joinLongTerms } from "./longTerms.ts";
import { group, isColumn, isVector } from "./treeNodes.ts";
import type { CasNode, CasTree } from "./types.ts";

const times: CasNode = { type: "op-symbol", kind: "leaf", op: "*" };

/** Puts in the products that mathematics leaves out. */
export const timesInserter = {
  // Uses no "this", so mapInside can pass it straight to map for the arguments of a container.
  insertTimes: ({ symbols }: CasTree): CasTree => ({ symbols: insertTimeForSymbols(symbols) }),
};

function insertTimeForSymbols(symbols: readonly CasNode[]): readonly CasNode[] {
  // Braces are read before mapInside, so that the group they turn into gets its inner products
  // too.
  const factors = groupDenominators(joinLongTerms(symbols).map(readBraces).map(mapInside));
  refuseVectorProducts(factors);
  refuseTransposedFactors(factors);
  // Columns come first because they need a written sign: two columns with nothing between them get
  // a plain "*" afterwards.
  return joinFactors(multiplyColumns(factors));
}

/** Beside a factor, braces are brackets as any others: 2{3 + (4 − 1)}. */
function readBraces(node: CasNode, index: number, nodes: readonly CasNode[]): CasNode {
  const isFactor = isOperand(nodes[index - 1]) || isOperand(nodes[index + 1]);
  const isSingle = node.type === "func-symbol" && node.name === "finite-set" && !node.args[1];
  // A set without elements, or with a second argument, stays a set even beside a factor.
  return isFactor && isSingle && node.args[0] ? group(node.args[0].symbols) : node;
}

/** As numbers, a⃗ × b⃗ and b⃗ × a⃗ would be the same, and a⃗ · b⃗ = 1 could be solved for a⃗. */
function refuseVectorProducts(nodes: readonly CasNode[]): void {
  let isBehindVector = false;
  for (const [index, node] of nodes.entries()) {
    // Product signs and scalars keep the flag, so a⃗ · 2 · b⃗ throws, while a plus or a relation
    // clears it.
    if (node.type === "op-symbol" && /^[*×/]$/.test(node.op)) continue;
    if (!isOperand(node)) isBehindVector = false;
    else if (isVector(node) && !isDivisor(nodes[index - 1])) {
      if (isBehindVector) throw new Error("Product of vectors");
      isBehindVector = true;
    }
  }
}

/** As a power, the T of xᵀx would make xᵀ⁺¹ of it. */
function refuseTransposedFactors(nodes: readonly CasNode[]): void {
  if (!nodes.some(findTransposed)) return;
  let factors = new Map<string, boolean>();
  for (const node of nodes) {
    if (node.type === "op-symbol" && /^[*×]$/.test(node.op)) continue;
    const transposed = findTransposed(node);
    // x and xᵀ share one key, the JSON of [x]; the map's value tells which of the two was seen.
    const factor = JSON.stringify(transposed ?? [node]);
    // An unseen factor gives undefined, which equals neither boolean, so xᵀxᵀ passes and xxᵀ
    // throws.
    const isOther = factors.get(factor) === !transposed;
    if (isOther) throw new Error("Unclear transpose");
    factors = isOperand(node) ? factors.set(factor, !!transposed) : new Map();
  }
}

function findTransposed(node: CasNode): readonly CasNode[] | undefined {
  if (node.type !== "func-symbol" || node.name !== "power") return undefined;
  const [base, exponent] = node.args;
  const [letter, ...others] = exponent?.symbols ?? [];
  const isLetter = letter?.type === "var-symbol" && letter.name === "T" && others.length === 0;
  const isMatrix = base?.symbols.length === 1 && base.symbols[0]?.type === "var-symbol";
  return isLetter && letter.indexStr === undefined && isMatrix ? base.symbols : undefined;
}

const isDivisor = (sign: CasNode | undefined): boolean =>
  sign?.type === "op-symbol" && sign.op === "/";

const joinFactors = (nodes: readonly CasNode[]): readonly CasNode[] =>
  nodes.flatMap((node, index) =>
    isOperand(nodes[index - 1]) && isOperand(node) ? [times, node] : [node],
  );

function mapInside(node: CasNode): CasNode {
  if (node.kind === "container") return { ...node, args: node.args.map(timesInserter.insertTimes) };
  return node.kind === "groupable"
    ? { ...node, symbols: insertTimeForSymbols(node.symbols) }
    : node;
}

const operators: readonly CasNode["type"][] = ["op-symbol", "relation-symbol", "infix-func-symbol"];

/**
 * A missing neighbour is no operand, so the ends of a list get no sign.
 */
const isOperand = (node: CasNode | undefined): node is CasNode =>
  node !== undefined && !operators.includes(node.type);

/** What stands side by side behind a "/" is all below it: a/bc. But 1/2 x is half of x. */
function groupDenominators(nodes: readonly CasNode[]): readonly CasNode[] {
  const grouped: CasNode[] = [];
  for (let index = 0; index < nodes.length; index++) {
    const node = nodes[index] as CasNode;
    grouped.push(node);
    if (node.type !== "op-symbol" || node.op !== "/") continue;
    const start = index + 1;
    let end = start;
    // Signs directly behind the "/" belong to the denominator, as in a/−bc.
    while (end < nodes.length && !isOperand(nodes[end])) end++;
    const isNumber = [nodes[index - 1], nodes[end]].every((next) => next?.type === "number-symbol");
    if (isNumber) continue;
    while (isOperand(nodes[end])) end++;
    const symbols = nodes.slice(start, end);
    // The loop's own step then lands on the first node behind the denominator: in a/bc + d, end is
    // 4 and the "+" comes next.
    index = end - 1;
    // A single operand needs no group; the signs before it are kept.
    if (symbols.filter(isOperand).length < 2) grouped.push(...symbols);
    else
      grouped.push({
        type: "group-symbol",
        kind: "groupable",
        symbols: joinFactors(symbols),
      });
  }
  return grouped;
}

/** Between two columns the sign says which of their products is meant. */
function multiplyColumns(nodes: readonly CasNode[]): readonly CasNode[] {
  const written: CasNode[] = [];
  for (const node of nodes) {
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
      // The new node replaces the left column and the sign, and can itself be the left side of the
      // next product: a × b × c becomes cross(cross(a, b), c). A dot is no column, so a sign
      // behind it stays as written.
      written.splice(-2, 2, { type: "func-symbol", kind: "container", name, args });
    } else written.push(node);
  }
  return written;
}
