/*
 * Edits a point list as plain text. The field is uncontrolled: the model supplies its first text,
 * and typing then only flows out through `setText`.
 */
import type { ReactNode } from "react";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, LineModel } from "../../model/records/types.ts";

interface PlotTextInputProps {
  readonly model: EditorModel;
  readonly onModelChange: (model: EditorModel) => void;
  /** As `PlotMathInput` has it. */
  readonly startsSelected?: boolean | undefined;
}

/** A list of points, which is kept as the one text block of a model. */
export const PlotTextInput = (props: PlotTextInputProps): ReactNode => (
  <input
    ref={props.startsSelected ? selectAll : undefined}
    className="plot-text-input"
    type="text"
    autoComplete="off"
    spellCheck={false}
    aria-label="Points"
    defaultValue={props.model.lines[0]?.blocks[0]?.text ?? ""}
    onChange={(event) => props.onModelChange(setText(props.model, event.target.value))}
  />
);

/**
 * Kept outside the component so that the ref stays the same function; a new one per render would
 * be called again and select the text after every letter.
 */
const selectAll = (input: HTMLInputElement | null): void => {
  input?.focus();
  input?.select();
};

/**
 * Leaves exactly one line with one block, keeping their other properties and dropping any further
 * ones.
 */
function setText(model: EditorModel, text: string): EditorModel {
  const line: LineModel = model.lines[0] ?? modelFactory.createEmptyLine();
  const block = line.blocks[0] ?? modelFactory.createTextBlock("");
  return { ...model, lines: [{ ...line, blocks: [{ ...block, text }] }] } as EditorModel;
}
