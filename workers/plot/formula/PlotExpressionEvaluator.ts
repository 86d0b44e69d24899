import type { PlotScope } from "../../../renderer/plot/worker/types.ts";
import { type CompiledFormula, compileFormula } from "./compileFormula.ts";
import { MathExpressionRewriter } from "./MathExpressionRewriter.ts";
import { restrictedMathInstance } from "./restrictedMathInstance.ts";
import { samplingBudget } from "./samplingBudget.ts";

export type SamplingVariables = "t" | "x" | "y" | "xy" | "xyz" | "uv" | "u" | "none";

/** One formula, compiled once and evaluated many times. Wrong ones fail when it is made. */
export class PlotExpressionEvaluator {
  private readonly evalFunc: CompiledFormula;
  /** Stands for the pieces used in one evaluation; a formula may hold several functions in pieces. */
  private branch = 0;
  private lastBranch = -1;
  private breakSwitch = false;

  constructor(variables: SamplingVariables, formula: string, scope: PlotScope = {}) {
    samplingBudget.check();
    const tree = MathExpressionRewriter.process(restrictedMathInstance.parse(formula));
    this.evalFunc = compileFormula(tree, {
      variables: variables === "none" ? "" : variables,
      scope,
      breakMark: (branch) => {
        this.branch = (this.branch * 31 + branch + 1) | 0;
        return 0;
      },
    });
  }

  /** NaN where the formula has no value. */
  evaluate(a = 0, b = 0, c = 0): number {
    samplingBudget.countEvaluation();
    this.branch = 0;
    const value = this.compute(a, b, c);
    this.breakSwitch = this.branch !== this.lastBranch;
    this.lastBranch = this.branch;
    return value;
  }

  /** Whether the last evaluation used other pieces than the one before. */
  isCurrentBreak(): boolean {
    return this.breakSwitch;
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
