import { Component, type ComponentClass, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editorProps.ts";
import type { ColorPickerSettings } from "../../ui/PresetColorPicker.tsx";
import { ReorderableExpressionList } from "../settings/ReorderableExpressionList.tsx";
import { Plot3dRow } from "./plot3dItemRows.tsx";
import type { Plot3dExpression, Plot3dItemError } from "./types.ts";

interface Plot3dExpressionListProps {
  readonly expressions: readonly Plot3dExpression[];
  readonly plotErrors: readonly Plot3dItemError[];
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onExpressionsChange: (expressions: readonly Plot3dExpression[]) => void;
}

/** What a 3D plot shows, one row for each item. */
export class Plot3dExpressionList extends Component<Plot3dExpressionListProps> {
  override shouldComponentUpdate(next: Plot3dExpressionListProps): boolean {
    return next.expressions !== this.props.expressions || next.plotErrors !== this.props.plotErrors;
  }

  override render(): ReactNode {
    const { expressions, MathTypeClss, plotErrors, requestPickerSettings } = this.props;
    // Rows are drawn only now and then, so what they report is about the list of that moment.
    const find = (id: string) => this.props.expressions.findIndex(({ model }) => model.id === id);
    return (
      <ReorderableExpressionList<Plot3dExpression>
        expressions={expressions}
        onExpressionsChange={this.props.onExpressionsChange}
        renderExp={(expression, flyInfo, onMoveRegionMouseDown) => {
          const { id } = expression.model;
          return (
            <Plot3dRow
              key={id}
              expression={expression}
              plotError={plotErrors.find(({ modelId }) => modelId === id)}
              flyY={flyInfo?.y}
              MathTypeClss={MathTypeClss}
              requestPickerSettings={requestPickerSettings}
              onExpressionChange={(changed) =>
                this.props.onExpressionsChange(this.props.expressions.with(find(id), changed))
              }
              onRemove={() =>
                this.props.onExpressionsChange(this.props.expressions.toSpliced(find(id), 1))
              }
              onMoveRegionMouseDown={(event) => {
                const index = find(id);
                const item = this.props.expressions[index];
                if (item) onMoveRegionMouseDown(event, item, index);
              }}
            />
          );
        }}
      />
    );
  }
}
