import { PlotExpressionEvaluator } from "../../../workers/plot/formula/PlotExpressionEvaluator.ts";
import { samplingBudget } from "../../../workers/plot/formula/samplingBudget.ts";
import { modelFactory } from "../../model/modelFactory.ts";
import { editorModelToExpression } from "../editorModelToExpression.ts";

/** The value of "6.3", and of "2pi", which is where a full turn ends. Nothing for any other text. */
export function readPlotNumber(text: string): number | undefined {
  // Stored numbers come back as "1e-7", where a formula would have Euler's number.
  const number = Number(text.trim() || Number.NaN);
  if (Number.isFinite(number)) return number;
  samplingBudget.start(100);
  try {
    const expression = editorModelToExpression(modelFactory.createOneTextEditor(text));
    const value = new PlotExpressionEvaluator("none", expression).evaluate();
    return Number.isFinite(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
