import { listNodes } from "../typed-math/treeNodes.ts";
import type { CasNode, CasTree, VariableNode } from "../typed-math/types.ts";

const countingSigns = /^(__|limit$)/;

/** In a sum over i, xᵢ is another value each time, and no letter of its own. Then x₁ is one of these
 * values, too, wherever the request has it: so the letters found are remembered in `counted`. */
export function readCountedSubscripts(
  tree: CasTree,
  indexes: ReadonlySet<string>,
  counted: Set<string>,
): CasTree {
  const nodes = listNodes(tree);
  const names = new Set(indexes);
  for (const node of nodes) {
    const [index] = (node.type === "func-symbol" && node.args[1]?.symbols) || [];
    if (node.type !== "func-symbol" || !countingSigns.test(node.name)) continue;
    if (index?.type === "var-symbol") names.add(index.name);
  }
  for (const node of nodes) {
    const isCounted = (index: CasNode) => index.type === "var-symbol" && names.has(index.name);
    if (node.type === "var-symbol" && node.indices?.flatMap(listNodes).some(isCounted)) {
      counted.add(node.name);
    }
  }
  return counted.size > 0 ? mapTree(tree, counted) : tree;
}

function mapTree({ symbols }: CasTree, counted: ReadonlySet<string>): CasTree {
  return {
    symbols: symbols.map((node): CasNode => {
      if (node.type === "var-symbol" && node.indices && counted.has(node.name)) {
        const letter: VariableNode = { type: "var-symbol", kind: "leaf", name: node.name };
        const args = [{ symbols: [letter] }, ...node.indices];
        return { type: "func-symbol", kind: "container", name: "indexed", args };
      }
      if (node.kind === "container") {
        return { ...node, args: node.args.map((arg) => mapTree(arg, counted)) };
      }
      return node.kind === "groupable" ? { ...node, ...mapTree(node, counted) } : node;
    }),
  };
}
