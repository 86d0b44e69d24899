/*
 * Brings exercise headings up to date in one pass instead of at each change. Blocks call
 * `notifyExercise`, which only sets a flag, and `processExercises` later numbers the whole model
 * and goes through the exercises on the page. Several notices before a pass therefore cost one
 * numbering.
 */
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { ViewElement } from "../../editor-view/types.ts";
import { exerciseModel } from "../../model/records/exerciseModel.ts";
import type { PageSettings } from "../../model/records/types.ts";
import { worksheetLabelsModule } from "../../model/records/worksheetLabelsModule.ts";
import type { Exercise } from "./Exercise.tsx";

interface ExerciseCalls {
  notifyExercise(): void;
}

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends ExerciseCalls {}
}

/** Gives the exercises of a document their headings, once one came or went or the words changed. */
export class ExerciseHandler extends EditorHandler {
  private hasChanged = false;
  private labels: PageSettings["worksheetLabels"];

  override readonly forBlocks: ExerciseCalls = {
    notifyExercise: () => {
      this.hasChanged = true;
    },
  };

  processExercises(): void {
    const model = this.target.getModel();
    const labels = model.pageSettings?.worksheetLabels;
    // Labels are compared by reference, so a new object with the same words counts as a change,
    // while one altered in place goes unnoticed.
    if (!this.hasChanged && labels === this.labels) return;
    this.hasChanged = false;
    this.labels = labels;
    const numbers = exerciseModel.getExerciseNumbers(model);
    const exercises = this.target
      .getEditorHtmlElement()
      ?.querySelectorAll<ViewElement<Exercise>>(".exercise-symbol");
    for (const { componentInstance: view } of exercises ?? []) {
      // An element can match the class without having a view attached, and is passed over.
      if (!view) continue;
      const number = numbers[view.getModel().id];
      view.setHeading(
        worksheetLabelsModule.formatExerciseHeading(model.pageSettings, number),
        labels,
      );
    }
  }
}
