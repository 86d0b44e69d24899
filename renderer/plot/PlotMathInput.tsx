import type { ComponentClass, ReactNode } from "react";
import type { MathEditorProps } from "../editor-view/editorProps.ts";
import type { EditorModel } from "../model/types.ts";
import "./PlotMathInput.css";

interface PlotMathInputProps {
  /** From the `MathTypeFuncs` of the editor around the dialog. */
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly rootModel: EditorModel;
  readonly onRootModelChange: (rootModel: EditorModel) => void;
  readonly readOnly?: boolean;
  readonly isTextMode?: boolean;
  /** As high as the other controls of a dialog. */
  readonly compact?: boolean;
  /** Suggests only what a plot can compute; so it is unless this is false. */
  readonly insidePlotFunction?: boolean;
  readonly preventFocusOnCreated?: boolean;
}

/** A field for one line of mathematics, or of text, in the settings of plots and figures. */
export function PlotMathInput(props: PlotMathInputProps): ReactNode {
  const { MathTypeClss, rootModel, onRootModelChange, compact, isTextMode, readOnly } = props;
  return (
    <MathTypeClss
      className={`plot-math-input ui-math-input${compact ? " compact" : ""}`}
      model={rootModel}
      onModelChanged={onRootModelChange}
      oneMode={isTextMode ? undefined : "math-mode"}
      multiline={false}
      restrictedView
      readOnly={readOnly}
      insidePlotFunction={props.insidePlotFunction ?? true}
      enableContextMenu
      autoCompleteUsingPositionFixed
      cursorHiddenOnLostFocus
      shouldFocusOnCreated={false}
      preventFocusOnCreated={props.preventFocusOnCreated}
      preserveFocusOnModelChange
    />
  );
}
