/*
 * Shows an exercise as a heading with three editable sections: question, hint and solution. The
 * number comes from `Numbered`, which calls back with it, while the words come from the page
 * settings. Changes to marks and answer lines go through `change` to `onDataChanged`, so the view
 * keeps no copy of them.
 */
import type { CSSProperties, MouseEvent, ReactNode, TouchEvent } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import { type ExerciseBlock, exerciseModel } from "../../model/records/exerciseModel.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { worksheetLabelsModule } from "../../model/records/worksheetLabelsModule.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { Numbered } from "../numbering/Numbered.tsx";
import { ExerciseSettings } from "./ExerciseSettings.tsx";
import "./exercises.css";

type Part = "question" | "hint" | "solution";

export class Exercise extends CompositeBlockView<ExerciseBlock> {
  protected override readonly containerClassName = "exercise-symbol";

  override isInlineMode = (): boolean => false;

  /**
   * The number is looked up by the id of the block, so an exercise that moves keeps its identity
   * and only its number changes.
   */
  protected override renderComponent(): ReactNode {
    const { id } = this.props.data;
    return (
      <Numbered find={(findNumber) => findNumber("exercises", id)}>
        {(number) => this.renderParts(number)}
      </Numbered>
    );
  }

  /**
   * The number can be undefined, and `formatExerciseHeading` is left to word the heading then.
   * Marks are tested against undefined, so 0 marks are still shown. The heading borrows its
   * typeface from the first line of the question, to match the text below it.
   */
  private renderParts(number: number | undefined): ReactNode {
    const { data } = this.props;
    const settings = this.getMtFuncs().getPageSettings();
    const { hintHeading, solutionHeading } = worksheetLabelsModule.getWorksheetLabels(settings);
    return (
      <>
        <div
          className="exercise-heading"
          style={blockStyles.getSharedTypeface(data.elements.question?.lines[0]) as CSSProperties}
        >
          <span className="exercise-number" data-exercise-id={data.id}>
            {worksheetLabelsModule.formatExerciseHeading(settings, number)}
          </span>
          {data.marks !== undefined && (
            <span className="exercise-marks">
              ({worksheetLabelsModule.formatMarks(settings, data.marks)})
            </span>
          )}
          {this.isSelected() && this.getMtFuncs().allowEdit() && this.renderSettings()}
        </div>
        {this.renderSection("question", "Question")}
        {this.renderSection("hint", hintHeading)}
        {this.renderSection("solution", solutionHeading)}
      </>
    );
  }

  private renderSection(key: Part, label: string): ReactNode {
    // Pressing a label puts the cursor in its section. In a read-only editor or with another
    // button the event is left alone. Otherwise the default is prevented, so that the browser
    // doesn't move the focus itself, and the event is stopped before handlers further up can
    // select something else.
    const select = (event: MouseEvent | TouchEvent) => {
      if (this.getMtFuncs().isReadOnly() || !pointerEvents.isLeftButtonOrTouch(event)) return;
      event.preventDefault();
      event.stopPropagation();
      this.selectElement(key);
    };
    const { [key]: content } = this.props.data.elements;
    // A missing or empty hint or solution is kept off paper but stays on screen, where it can be
    // filled in. The question is printed even when empty.
    const isLeftOut = key !== "question" && (!content || modelQueries.isEditorEmpty(content));
    return (
      <div className={classNames("exercise-section", isLeftOut && "no-print")}>
        <div
          // The word for the question is no setting, and the heading on paper says enough.
          className={classNames("exercise-label", key === "question" && "no-print")}
          aria-hidden
          onMouseDown={select}
          onTouchStart={select}
        >
          {label}
        </div>
        <EditArea
          {...this.buildMetaDataFromName(key)}
          isTextMode
          showBorder={this.isSelected()}
          showBorderOnSelected={false}
        />
      </div>
    );
  }

  /**
   * Answer lines are clamped both when shown and when changed, so a stored value out of range
   * never reaches the slider or gets saved again from it. `onPrint` is undefined when the editor
   * offers no printing, which hides the button; otherwise the id is read at the click.
   */
  private renderSettings(): ReactNode {
    const { data } = this.props;
    const editor = this.getMtFuncs();
    return (
      <SettingsBulb
        smaller
        closeOnClickOutside
        childHasOnClose
        title="Answer lines, marks and worksheets"
        appliedDzContainer={editor.getDocZoomContainer()}
        reversedScaleDZOrigin="right center"
      >
        <ExerciseSettings
          marks={data.marks}
          answerLines={exerciseModel.clampAnswerLines(data.answerLines)}
          onMarksChange={(marks) => this.change({ marks })}
          onAnswerLinesChange={(value) =>
            this.change({ answerLines: exerciseModel.clampAnswerLines(value) })
          }
          onLabels={() => editor.requestWorksheetLabels?.()}
          onPrint={
            editor.requestPrintExercise && (() => editor.requestPrintExercise?.(this.props.data.id))
          }
        />
      </SettingsBulb>
    );
  }

  /**
   * The change is laid over the current data as a shallow merge. A key given as undefined still
   * overwrites, which is how `{ marks: undefined }` takes the marks away.
   */
  private change(change: Partial<ExerciseBlock>): void {
    const info = { focusAcquired: true, preventScroll: true };
    this.props.onDataChanged({ ...this.props.data, ...change }, info);
  }
}
