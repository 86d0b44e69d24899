/*
 * Shows the small dialog for the marks and answer lines of an exercise, with buttons for labels
 * and printing. It holds no values itself: they come in as props, go out through the callbacks and
 * show once the parent renders again.
 */
import { type ReactNode, useRef } from "react";
import "../../math-composites/elements.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import "./exercises.css";

interface ExerciseSettingsProps {
  /**
   * Undefined means the exercise has no marks, which differs from 0.
   */
  readonly marks: number | undefined;
  readonly answerLines: number;
  readonly onMarksChange: (marks: number | undefined) => void;
  /**
   * The count may be undefined, so the receiver has to settle on a value; `Exercise` clamps it.
   */
  readonly onAnswerLinesChange: (count: number | undefined) => void;
  readonly onLabels: () => void;
  readonly onPrint: (() => void) | undefined;
  readonly onClose?: (() => void) | undefined;
}

/** What a worksheet says and leaves room for beside the texts of an exercise. */
export function ExerciseSettings(props: ExerciseSettingsProps): ReactNode {
  const { answerLines, marks, onAnswerLinesChange, onClose, onMarksChange, onPrint } = props;
  // Closes the dialog before the action starts, so it isn't open over what the action brings up.
  // Without `onClose` the action simply runs.
  const leaveFor = (action: () => void) => () => {
    onClose?.();
    action();
  };
  const marksRow = useRef<HTMLDivElement>(null);
  const switchMarks = (isOn: boolean) => {
    // Switching on starts at 1, and switching off clears the value, which also removes the number
    // field.
    onMarksChange(isOn ? 1 : undefined);
    // What is typed next is their number.
    scheduler.next(() => {
      // The number field is rendered only after the parent has handed the new marks back, so
      // looking for it at once would come too early.
      const field = marksRow.current?.querySelector("input");
      field?.focus({ preventScroll: true });
      field?.select();
    });
  };
  // Shared by both fields. The marks field sets `decimals` again after the spread and so allows 2,
  // while answer lines stay whole numbers from 0 to 20. An undefined value from the marks field is
  // ignored: only the check box takes marks away.
  const input = { decimals: 0, disableSlider: true, style: { width: 40 } };
  return (
    <setting
      className="mt-common-dialog exercise-settings no-print"
      onMouseDown={pointerEvents.focusAndCursorSelectAcquired}
      onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
    >
      <div ref={marksRow}>
        <CheckBox name="Marks" checked={marks !== undefined} onValueChanged={switchMarks} />
        {marks !== undefined && (
          <NumericSlider
            {...input}
            title="Marks"
            min={0}
            decimals={2}
            value={marks}
            onValueChanged={(value) => value !== undefined && onMarksChange(value)}
          />
        )}
      </div>
      <div>
        <span>Answer lines</span>
        <NumericSlider
          {...input}
          title="Answer lines"
          min={0}
          max={20}
          value={answerLines}
          onValueChanged={onAnswerLinesChange}
        />
      </div>
      <div>
        <Button compact onClick={leaveFor(props.onLabels)}>
          Labels
        </Button>
        {onPrint && (
          <Button compact onClick={leaveFor(onPrint)}>
            Print
          </Button>
        )}
      </div>
    </setting>
  );
}
