import { symbolUtils } from "../typed-math/symbolUtils.ts";
import { listNodes } from "../typed-math/treeNodes.ts";
import type { CasNode, CasTree } from "../typed-math/types.ts";

/** In "d/dt c = −kc" the letter c doesn't depend on t: the equation would begin with 0. So would that of
 * c(t) where c is solved for, since it is a product then. */
export function refuseLostDerivatives(equation: CasTree): void {
  for (const node of listNodes(equation)) {
    if (node.type !== "func-symbol" || node.name !== "derivative") continue;
    const [expression, ...variables] = node.args.map(({ symbols }) => symbols.flatMap(listLetters));
    const isLost =
      expression?.length && !variables.flat().some((name) => expression.includes(name));
    if (isLost) throw new Error("Unknown derivative");
  }
}

function listLetters(node: CasNode): readonly string[] {
  if (node.type === "var-symbol") return [symbolUtils.symbolName(node)];
  if (node.kind === "container") {
    return node.args.flatMap(({ symbols }) => symbols.flatMap(listLetters));
  }
  const inner = node.kind === "groupable" ? node.symbols : [];
  const isArgument = inner.length === 1 && inner[0]?.type === "var-symbol";
  return isArgument ? [] : inner.flatMap(listLetters);
}
