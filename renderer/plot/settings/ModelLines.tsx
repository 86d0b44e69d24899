/*
 * Lays out one labelled input per formula for plot items that need several. It keeps no state:
 * each edit goes straight to the callback of its own line.
 */
import type { ReactNode } from "react";
import { PlotModelInput } from "../../fields/PlotModelInput.tsx";
import type { EditorModel } from "../../model/records/types.ts";
import type { PlotItem } from "../types.ts";
import type { PlotRowProps } from "./PlotExpressionRow.tsx";

interface ModelLinesProps extends Pick<PlotRowProps<PlotItem>, "MathTypeClss"> {
  /** All lines hold an example that typing replaces; the first has the focus. */
  readonly startsSelected?: boolean | undefined;
  /**
   * The label is also the React key, so labels must differ within one item. With two equal ones
   * React could not tell the inputs apart, and the text of one might turn up in the other.
   */
  readonly lines: readonly (readonly [
    label: string,
    model: EditorModel,
    onModelChange: (model: EditorModel) => void,
  ])[];
}

/** The inputs of an item with several formulas. */
export const ModelLines = ({ lines, MathTypeClss, startsSelected }: ModelLinesProps): ReactNode => (
  <div className="plot-model-lines">
    {lines.map(([label, model, onModelChange], index) => (
      <div key={label}>
        <span className="plot-item-prefix">{label}</span>
        <PlotModelInput
          label={label}
          model={model}
          MathTypeClss={MathTypeClss}
          onModelChange={onModelChange}
          startsSelected={startsSelected && (index === 0 || "unfocused")}
        />
      </div>
    ))}
  </div>
);
