import { Component, type ComponentClass, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editorProps.ts";
import type { ColorPickerSettings } from "../../ui/PresetColorPicker.tsx";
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
  override shouldComponentUpdate({ expressions, plotErrors }: PlotExpressionListProps): boolean {
    return expressions !== this.props.expressions || plotErrors !== this.props.plotErrors;
  }

  /** Rows are drawn only now and then, so what they report is about the list of that moment. */
  private change(id: string, expression?: PlotExpression): void {
    const { expressions, onExpressionsChange } = this.props;
    const index = expressions.findIndex(({ model }) => model.id === id);
    if (index < 0) return;
    onExpressionsChange(
      expression ? expressions.with(index, expression) : expressions.toSpliced(index, 1),
    );
  }

  override render(): ReactNode {
    const { expressions, MathTypeClss, plotErrors, requestPickerSettings, selectedId } = this.props;
    return (
      <ReorderableExpressionList<PlotExpression>
        expressions={expressions}
        onExpressionsChange={this.props.onExpressionsChange}
        renderExp={(expression, flyInfo, onMoveRegionMouseDown) => {
          const { id } = expression.model;
          return (
            <PlotRow
              key={id}
              expression={expression}
              plotError={plotErrors.find(({ modelId }) => modelId === id)}
              flyY={flyInfo?.y}
              startsSelected={id === selectedId}
              MathTypeClss={MathTypeClss}
              requestPickerSettings={requestPickerSettings}
              onExpressionChange={(changed) => this.change(id, changed)}
              onRemove={() => this.change(id)}
              onMoveRegionMouseDown={(event) => {
                const list = this.props.expressions;
                const index = list.findIndex(({ model }) => model.id === id);
                const item = list[index];
                if (item) onMoveRegionMouseDown(event, item, index);
              }}
            />
          );
        }}
      />
    );
  }
}
