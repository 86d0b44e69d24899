/*
 * Builds the settings row of a system of two equations inside the frame that PlotExpressionRow
 * supplies. That row is given functions for its parts: two math lines, the style controls, and a
 * further block by PoincareDiscSettings. The first math line reports through the onModelChange
 * that the row hands over, while the second stores qmodel itself. No state is held here: an edit
 * goes up through onExpressionChange as a whole new expression, and the controls show it once the
 * parent passes it back in the props.
 */
import type { ReactNode } from "react";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import type { PoincareExpression, TrajectoryArrowStyle } from "../types.ts";
import { ModelLines } from "./ModelLines.tsx";
import { PlotExpressionRow, type PlotRowProps } from "./PlotExpressionRow.tsx";
import { PoincareDiscSettings } from "./PoincareDiscSettings.tsx";
import { SteppingNumberInput } from "./SteppingNumberInput.tsx";

const arrowStyles = [
  { key: "mid", value: "Arrow in the Middle" },
  { key: "end", value: "Arrow at the Start" },
  { key: "none", value: "No Arrow" },
] as const;

/** A phase portrait: the two components of its flow, and its trajectories. */
export function PoincareRow(props: PlotRowProps<PoincareExpression>): ReactNode {
  const { expression, MathTypeClss, onExpressionChange, requestPickerSettings } = props;
  // Merges one edit into the expression of the current render. Two calls from the same render
  // would both start from that same expression, so the second would drop what the first one
  // changed; put fields that change together into one part.
  const change = (part: Partial<PoincareExpression>) =>
    onExpressionChange({ ...expression, ...part });
  // The values after ?? are only displayed: an expression without maxSteps shows 1000 but still
  // lacks the field until the user edits it.
  return (
    <PlotExpressionRow
      {...props}
      genericErrorMessage="Invalid Expression"
      renderMathInput={(_expression, onModelChange) => (
        <ModelLines
          MathTypeClss={MathTypeClss}
          startsSelected={props.startsSelected}
          lines={[
            ["dx/dt =", expression.model, onModelChange],
            ["dy/dt =", expression.qmodel, (qmodel) => change({ qmodel })],
          ]}
        />
      )}
      renderMoreStyleInput={() => (
        <>
          <div className="plot-item-controls">
            <SelectBox<TrajectoryArrowStyle>
              data={arrowStyles}
              value={expression.arrowStyle ?? "mid"}
              width={150}
              title="Direction Arrows"
              onChange={(arrowStyle) => change({ arrowStyle })}
            />
            <CheckBox
              name="Equilibria"
              checked={expression.showEquilibria ?? false}
              onValueChanged={(showEquilibria) => change({ showEquilibria })}
            />
          </div>
          <div className="plot-item-controls">
            Steps:
            <SteppingNumberInput
              label="Steps of each trajectory"
              value={expression.maxSteps ?? 1000}
              min={1}
              max={10_000}
              isInteger
              onChange={(maxSteps) => change({ maxSteps })}
            />
            Step Size:
            <SteppingNumberInput
              label="Step size"
              value={expression.stepSize ?? 0.01}
              min={0.0001}
              max={1}
              onChange={(stepSize) => change({ stepSize })}
            />
          </div>
        </>
      )}
      renderSettings={() => (
        <PoincareDiscSettings
          expression={expression}
          onExpressionChange={onExpressionChange}
          requestPickerSettings={requestPickerSettings}
        />
      )}
    />
  );
}
