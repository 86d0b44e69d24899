/*
 * Brings three kinds of set nodes into one shape, an element and a rule within braces. Each kind
 * lays out its arguments differently, so each has its own reading method, and all of them end in
 * the same builder. A node that is neither an ImageSet nor a ConditionSet is read as a complex
 * region.
 */
import { PartReader } from "./PartReader.ts";
import { prKit } from "./prKit.ts";
import type { DumpNode, PrNode } from "./types.ts";

/** Reads sets that are given by a rule: braces with a bar between the element and the rule. */
export class SetReader extends PartReader {
  convert({ func, args = [] }: DumpNode): PrNode {
    if (func === "ImageSet") return this.readImageSet(args);
    return func === "ConditionSet" ? this.readConditionSet(args) : this.readComplexRegion(args);
  }

  private readImageSet([lambda, ...sets]: readonly DumpNode[]): PrNode {
    if (lambda?.func !== "Lambda") throw new Error("must be lambda in ImageSet");
    const [signature, expression] = lambda.args as [DumpNode, DumpNode];
    const variables = this.main.m(signature.args ?? []);
    // Variables and sets pair up by position: x, y with A, B gives x∈A, y∈B. A set beyond the last
    // variable gets an empty element.
    const domains = this.main.m(sets).map((set, index) => isIn(variables[index], set));
    return setBuilder(this.main.c(expression), prKit.varList(domains, listed));
  }

  private readConditionSet(args: readonly DumpNode[]): PrNode {
    const [symbols, condition, base] = this.main.m(args) as [PrNode, PrNode, PrNode];
    const element = prKit.singleOrBrackets(prKit.extractIfVarList(symbols));
    // Membership in the universal set says nothing, so the condition stands alone; for any other
    // base S the rule is x∈S ∧ condition.
    if (args[2]?.func === "UniversalSet") return setBuilder(element, condition);
    return setBuilder(element, prKit.varList([isIn(element, base), condition], { separator: "∧" }));
  }

  private readComplexRegion([expression, variables, sets]: readonly DumpNode[]): PrNode {
    const list = (node: DumpNode | undefined) =>
      prKit.varList(this.main.m(node?.args ?? []), listed);
    // One ∈ stands between the two whole lists, unlike in an image set, where each variable has
    // its own.
    return setBuilder(this.main.c(expression as DumpNode), isIn(list(variables), list(sets)));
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
