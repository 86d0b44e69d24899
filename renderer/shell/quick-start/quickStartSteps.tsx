/*
 * Builds the steps of the quick start: a title, the instruction, and the model and caret for the
 * practice editor. The models are made during the call, and the second one looks up a symbol, so
 * the list is a function and not a constant of the module.
 */
import type { ReactNode } from "react";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, CursorRoute, EditorModel } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

export interface QuickStartStep {
  readonly title: string;
  /** What the practice editor begins with, and where its caret stands. */
  readonly model: EditorModel;
  /**
   * It has to point into the model of the same step; a change to the lines there can require a
   * change here.
   */
  readonly selected: CursorRoute;
  readonly content: ReactNode;
}

/**
 * Serves as a whole route in the first step, and as the inner part of the route in the second.
 */
const start: CursorRoute = { lineIndex: 0, charIndex: 0 };

/** Called once the symbols are registered. */
export const createQuickStartSteps = (): readonly QuickStartStep[] => [
  {
    title: "Quick Start : 1/5 - Input formula",
    model: modelFactory.createEmptyEditor("quick-start-1"),
    selected: start,
    content: (
      <>
        <p>
          Click in the practice area and press <kbd>\</kbd> to open the suggestion box.
        </p>
        <p>
          Choose <code>\math-container</code>.
        </p>
        <p className="closing">
          A green area for mathematics appears. Then press <mark>Next</mark>.
        </p>
      </>
    ),
  },
  {
    title: "Quick Start : 2/5 - Input formula",
    model: createMathPractice(),
    selected: { lineIndex: 1, charIndex: 0, key: "mathValue", selected: start },
    content: (
      <>
        <p>
          With the caret in the green area, type <code>a=+-</code> and press <kbd>\</kbd>.
        </p>
        <p>
          Choose <code>\sqrt</code> and type <code>b^2+c^2</code>.
        </p>
        <p className="closing">
          This is how mathematics is typed. Then press <mark>Next</mark>.
        </p>
      </>
    ),
  },
];

/**
 * The second step's caret relies on this order: the mathematics area is the line with index 1,
 * between the greeting and an empty line, and the route enters it through its mathValue.
 */
function createMathPractice(): EditorModel {
  const area = symbolRegistry.getModelByName("\\math-container") as CompositeBlock;
  return modelFactory.createEditorWith([
    modelFactory.createPureTextLine("Hello"),
    modelFactory.createLineFromBlock(area),
    modelFactory.createEmptyLine(),
  ]);
}
