import type { ReactNode } from "react";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, LineModel } from "../../model/records/types.ts";

interface PlotTextInputProps {
  readonly model: EditorModel;
  readonly onModelChange: (model: EditorModel) => void;
}

/** A list of points, which is kept as the one text block of a model. */
export const PlotTextInput = ({ model, onModelChange }: PlotTextInputProps): ReactNode => (
  <input
    className="plot-text-input"
    type="text"
    autoComplete="off"
    spellCheck={false}
    aria-label="Points"
    defaultValue={model.lines[0]?.blocks[0]?.text ?? ""}
    onChange={(event) => onModelChange(setText(model, event.target.value))}
  />
);

function setText(model: EditorModel, text: string): EditorModel {
  const line: LineModel = model.lines[0] ?? modelFactory.createEmptyLine();
  const block = line.blocks[0] ?? modelFactory.createTextBlock("");
  return { ...model, lines: [{ ...line, blocks: [{ ...block, text }] }] } as EditorModel;
}
