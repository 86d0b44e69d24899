import type { PlotScope } from "../../../renderer/plot/worker/types.ts";
import { type CompiledFormula, compileFormula } from "./compileFormula.ts";
import { MathExpressionRewriter } from "./MathExpressionRewriter.ts";
import { restrictedMathInstance } from "./restrictedMathInstance.ts";
import { samplingBudget } from "./samplingBudget.ts";

export type SamplingVariables = "t" | "x" | "y" | "xy" | "xyz" | "uv" | "u" | "none";

/** One formula, compiled once and evaluated many times. Wrong ones fail when it is made. */
export class PlotExpressionEvaluator {
  private readonly evalFunc: CompiledFormula;
  private currentBranch = 0;

  constructor(variables: SamplingVariables, formula: string, scope: PlotScope = {}) {
    samplingBudget.check();
    const tree = MathExpressionRewriter.process(restrictedMathInstance.parse(formula));
    this.evalFunc = compileFormula(tree, {
      variables: variables === "none" ? "" : variables,
      scope,
      breakMark: (branch) => {
        this.currentBranch = (this.currentBranch * 31 + branch + 1) | 0;
        return 0;
      },
    });
  }

  /** NaN where the formula has no value. */
  evaluate(a = 0, b = 0, c = 0): number {
    samplingBudget.countEvaluation();
    this.currentBranch = 0;
    return this.compute(a, b, c);
  }

  /** Stands for the pieces that the last evaluation used of all the functions in pieces. */
  get branch(): number {
    return this.currentBranch;
  }

  private compute(a: number, b: number, c: number): number {
    try {
      return Number(this.evalFunc(a, b, c));
    } catch {
      // The engine throws where some of its functions have no value.
      samplingBudget.check();
      return Number.NaN;
    }
  }
}
