import { prKit } from "./prKit.ts";
import type { DumpNode, NodeReader, PrNode } from "./types.ts";

/** Reads sets that are given by a rule: braces with a bar between the element and the rule. */
export class SetReader {
  private readonly main: NodeReader;

  constructor(main: NodeReader) {
    this.main = main;
  }

  convert({ func, args = [] }: DumpNode): PrNode {
    if (func === "ImageSet") return this.readImageSet(args);
    return func === "ConditionSet" ? this.readConditionSet(args) : this.readComplexRegion(args);
  }

  private readImageSet([lambda, ...sets]: readonly DumpNode[]): PrNode {
    if (lambda?.func !== "Lambda") throw new Error("must be lambda in ImageSet");
    const [signature, expression] = lambda.args as [DumpNode, DumpNode];
    const variables = this.main.m(signature.args ?? []);
    const domains = this.main.m(sets).map((set, index) => isIn(variables[index], set));
    return setBuilder(this.main.c(expression), prKit.varList(domains, listed));
  }

  private readConditionSet(args: readonly DumpNode[]): PrNode {
    const [symbols, condition, base] = this.main.m(args) as [PrNode, PrNode, PrNode];
    const element = prKit.singleOrBrackets(prKit.extractIfVarList(symbols));
    if (args[2]?.func === "UniversalSet") return setBuilder(element, condition);
    return setBuilder(element, prKit.varList([isIn(element, base), condition], { separator: "∧" }));
  }

  private readComplexRegion(args: readonly DumpNode[]): PrNode {
    const [expression, variables, sets] = this.main.m(args) as [PrNode, PrNode, PrNode];
    const names = prKit.varList(prKit.extractIfVarList(variables), listed);
    return setBuilder(expression, isIn(names, sets));
  }
}

const listed = { separator: "," } as const;

function isIn(element: PrNode = prKit.empty(), set: PrNode): PrNode {
  return prKit.varList([element, set], { separator: "∈" });
}

function setBuilder(element: PrNode, rule: PrNode): PrNode {
  return prKit.varList([element, rule], {
    bracket: "{",
    separator: "|",
    separatorSpacing: "around",
  });
}
