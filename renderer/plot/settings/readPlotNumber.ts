import { readNumber } from "../../model/environment/numericText.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { editorModelToExpression } from "../editorModelToExpression.ts";

/** The value of "6.3", and of "2pi" or "2\pi", where a full turn ends. Nothing for any other text. */
export async function readPlotNumber(text: string): Promise<number | undefined> {
  // Stored numbers come back as "1e-7", where a formula would have Euler's number.
  const number = readNumber(text);
  if (Number.isFinite(number)) return number;
  const plain = modelFactory.createOneTextEditor(text.replaceAll("\\", ""));
  const { evaluateNumber } = await import("../../../workers/plot/formula/evaluateNumber.ts");
  return evaluateNumber(editorModelToExpression(plain));
}
