import type { ConversionOps, PrContainer, PrNode } from "./types.ts";

/** What the rules of a group tell each other during one run. */
export interface TransformContext {
  /** A minus sign went out of a fraction. */
  minusApplied?: boolean;
  /** A product took in the factors of another. */
  flattenApplied?: boolean;
}

/** Gives the node's replacement, or nothing when the rule has nothing to do with it. */
export type TransformRule = (node: PrNode, context: TransformContext) => PrNode | undefined;
type TransformSwitch = (ops: ConversionOps, context: TransformContext) => boolean;

/** One rule over a whole tree, from the leaves up: a rule sees children that it has rewritten. */
export class TreeTransform {
  private readonly transform: TransformRule;
  private readonly enabled: TransformSwitch;

  constructor(transform: TransformRule, enabled: TransformSwitch = () => true) {
    this.transform = transform;
    this.enabled = enabled;
  }

  map(tree: PrNode, ops: ConversionOps, context: TransformContext): PrNode {
    return this.enabled(ops, context) ? this.innerMap(tree, context) : tree;
  }

  private innerMap(node: PrNode, context: TransformContext): PrNode {
    const mapped = mapChildren(node, (child) => this.innerMap(child, context));
    return this.transform(mapped, context) ?? mapped;
  }
}

/** Rules that run one after the other. */
export abstract class TreeTransformGroup {
  protected abstract readonly transformObjs: readonly TreeTransform[];

  transform(tree: PrNode, ops: ConversionOps): PrNode {
    const context: TransformContext = {};
    return this.transformObjs.reduce((node, rule) => rule.map(node, ops, context), tree);
  }
}

/** Copies the node only when a child changed. */
function mapChildren(node: PrNode, map: (child: PrNode) => PrNode): PrNode {
  if (node.kind === "Leaf") return node;
  if (node.type === "Quantity") {
    const pr = map(node.pr);
    return pr === node.pr ? node : { ...node, pr };
  }
  const symbols = node.symbols.map(map);
  const isSame = symbols.every((symbol, index) => symbol === node.symbols[index]);
  const mapped = isSame ? node : ({ ...node, symbols } as PrContainer);
  if (mapped.type !== "GenericFunc" || typeof mapped.func === "string") return mapped;
  const func = map(mapped.func);
  return func === mapped.func ? mapped : { ...mapped, func };
}
