import { type ComponentClass, useState } from "react";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { EditorModel } from "../model/records/types.ts";
import { PlotMathInput } from "./PlotMathInput.tsx";

interface PlotModelInputProps {
  readonly label: string;
  readonly model: EditorModel;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly onModelChange: (model: EditorModel) => void;
  /** As `PlotMathInput` has it. */
  readonly insidePlotFunction?: boolean;
  readonly startsSelected?: boolean | "unfocused" | undefined;
}

/**
 * A math field for one model of an item. It takes its first text from the record and afterwards
 * only writes, so it is keyed by the item's id.
 */
export function PlotModelInput({
  insidePlotFunction,
  label,
  model,
  MathTypeClss,
  onModelChange,
  startsSelected,
}: PlotModelInputProps) {
  const [root, setRoot] = useState(() => wrapModel(model));
  const change = (next: EditorModel) => {
    setRoot(next);
    const edited = unwrapModel(next);
    if (edited && edited !== unwrapModel(root)) onModelChange(edited);
  };
  return (
    <PlotMathInput
      MathTypeClss={MathTypeClss}
      label={label}
      rootModel={root}
      onRootModelChange={change}
      insidePlotFunction={insidePlotFunction}
      preventFocusOnCreated
      startsSelected={startsSelected}
    />
  );
}

/** Formulas are edited inside of a block that holds mathematics. */
const wrapModel = (mathValue: EditorModel): EditorModel =>
  modelFactory.createEditorWith({
    ...modelFactory.createComposite("\\inline-math"),
    elements: { mathValue },
  });

function unwrapModel(root: EditorModel): EditorModel | undefined {
  const area = root.lines[0]?.blocks[0];
  return blockKinds.isComposite(area) ? area.elements.mathValue : undefined;
}
