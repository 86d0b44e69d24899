import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, EditorModel } from "../../model/records/types.ts";

/** The content of a math area as a formula on a line of its own. */
export const wrapInMathContainer = (mathValue: EditorModel): CompositeBlock => ({
  ...modelFactory.createComposite("\\math-container"),
  elements: { mathValue },
  displayMode: true,
});
