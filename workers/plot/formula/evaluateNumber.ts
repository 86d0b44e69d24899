import { PlotExpressionEvaluator } from "./PlotExpressionEvaluator.ts";
import { samplingBudget } from "./samplingBudget.ts";

/** Of a formula without variables. Nothing when it has no value. */
export function evaluateNumber(expression: string): number | undefined {
  samplingBudget.start(100);
  try {
    const value = new PlotExpressionEvaluator("none", expression).evaluate();
    return Number.isFinite(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
