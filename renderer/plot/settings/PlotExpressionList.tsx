/*
 * Turns the expressions of a plot into rows and passes the changed list up. The reorderable list
 * supplies each row's expression and its handlers; this class adds the error that belongs to the
 * expression, the editor class and the starting selection. Expressions and errors meet by model
 * id, which also serves as the React key, so a row keeps its state when the order changes.
 */
import { Component, type ComponentClass, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import type { PlotError, PlotExpression } from "../types.ts";
import { PlotRow } from "./plotExpressionRows.tsx";
import { ReorderableExpressionList } from "./ReorderableExpressionList.tsx";

interface PlotExpressionListProps {
  readonly expressions: readonly PlotExpression[];
  /** The id of the expression whose row starts with the caret. */
  readonly selectedId: string | undefined;
  readonly plotErrors: readonly PlotError[];
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onExpressionsChange: (expressions: readonly PlotExpression[]) => void;
}

/** What is plotted, one row for each expression. */
export class PlotExpressionList extends Component<PlotExpressionListProps> {
  /**
   * Compares by identity, so a changed list must be a new array. A new `selectedId` or callback
   * alone redraws nothing.
   */
  override shouldComponentUpdate({ expressions, plotErrors }: PlotExpressionListProps): boolean {
    return expressions !== this.props.expressions || plotErrors !== this.props.plotErrors;
  }

  override render(): ReactNode {
    const { expressions, MathTypeClss, plotErrors, requestPickerSettings, selectedId } = this.props;
    return (
      <ReorderableExpressionList<PlotExpression>
        expressions={expressions}
        onExpressionsChange={(changed) => this.props.onExpressionsChange(changed)}
        renderExp={(row) => {
          // The first error with this id is shown; without one `plotError` is undefined.
          const { id } = row.expression.model;
          return (
            <PlotRow
              key={id}
              {...row}
              plotError={plotErrors.find(({ modelId }) => modelId === id)}
              startsSelected={id === selectedId}
              MathTypeClss={MathTypeClss}
              requestPickerSettings={requestPickerSettings}
            />
          );
        }}
      />
    );
  }
}
