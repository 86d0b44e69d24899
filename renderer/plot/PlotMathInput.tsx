import { type Component, type ComponentClass, type ReactNode, useRef } from "react";
import { keyHandledResults } from "../editor-input/keyHandledResults.ts";
import type { MathEditorProps } from "../editor-view/editorProps.ts";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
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
  /** Has the focus from the start, and what is typed replaces its content. */
  readonly startsSelected?: boolean | undefined;
}

/** A field for one line of mathematics, or of text, in the settings of plots and figures. */
export function PlotMathInput(props: PlotMathInputProps): ReactNode {
  const { MathTypeClss, rootModel, onRootModelChange, compact, isTextMode, readOnly } = props;
  const { startsSelected = false } = props;
  const editor = useRef<Component<MathEditorProps>>(null);
  const selectAll = () => {
    const field = editor.current as MathEditor | null;
    field?.handleResult(keyHandledResults.selectAll(field.getContainerModel()));
  };
  return (
    <MathTypeClss
      ref={editor}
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
      shouldFocusOnCreated={startsSelected}
      preventFocusOnCreated={props.preventFocusOnCreated && !startsSelected}
      onMountedProcessed={startsSelected ? selectAll : undefined}
      preserveFocusOnModelChange
    />
  );
}
