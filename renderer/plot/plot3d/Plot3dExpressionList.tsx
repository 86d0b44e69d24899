/*
 * Lists the items of a 3D plot through `ReorderableExpressionList` and gives each row the error
 * and the starting caret that belong to its model id. The owner keeps the items; edits go up as a
 * new array.
 */
import { Component, type ComponentClass, type ReactNode } from "react";
import type { MathEditorProps } from "../../editor-view/editor/editorProps.ts";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { ReorderableExpressionList } from "../settings/ReorderableExpressionList.tsx";
import { Plot3dRow } from "./plot3dItemRows.tsx";
import type { Plot3dExpression, Plot3dItemError } from "./types.ts";

interface Plot3dExpressionListProps {
  readonly expressions: readonly Plot3dExpression[];
  /** The id of the item whose row starts with the caret. */
  readonly addedId: string | undefined;
  readonly plotErrors: readonly Plot3dItemError[];
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onExpressionsChange: (expressions: readonly Plot3dExpression[]) => void;
}

/** What a 3D plot shows, one row for each item. */
export class Plot3dExpressionList extends Component<Plot3dExpressionListProps> {
  /**
   * The dialog renders again with each camera change and passes a new callback every time; without
   * this check all rows would be drawn again. `addedId` isn't compared, so it has to change
   * together with `expressions`.
   */
  override shouldComponentUpdate(next: Plot3dExpressionListProps): boolean {
    return next.expressions !== this.props.expressions || next.plotErrors !== this.props.plotErrors;
  }

  override render(): ReactNode {
    const { addedId, expressions, MathTypeClss, plotErrors, requestPickerSettings } = this.props;
    // The handler is looked up in the props when it is called, since the one from the last render
    // may be out of date after a skipped update.
    return (
      <ReorderableExpressionList<Plot3dExpression>
        expressions={expressions}
        onExpressionsChange={(changed) => this.props.onExpressionsChange(changed)}
        renderExp={(row) => {
          const { id } = row.expression.model;
          return (
            <Plot3dRow
              key={id}
              {...row}
              plotError={plotErrors.find(({ modelId }) => modelId === id)}
              startsSelected={id === addedId}
              MathTypeClss={MathTypeClss}
              requestPickerSettings={requestPickerSettings}
            />
          );
        }}
      />
    );
  }
}
