import { type Component, type ComponentClass, type ReactNode, useRef } from "react";
import { keyHandledResults } from "../editor-input/keys/keyHandledResults.ts";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { insertRemoveOps } from "../model/edit/insertRemoveOps.ts";
import type { EditorModel } from "../model/records/types.ts";
import { isModifierKey } from "../ui/dom/isModifierKey.ts";
import "./PlotMathInput.css";

interface PlotMathInputProps {
  /** From the `MathTypeFuncs` of the editor around the dialog. */
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly label?: string | undefined;
  readonly rootModel: EditorModel;
  readonly onRootModelChange: (rootModel: EditorModel) => void;
  readonly readOnly?: boolean;
  readonly isTextMode?: boolean;
  /** As high as the other controls of a dialog. */
  readonly compact?: boolean;
  /** Suggests only what a plot can compute; so it is unless this is false. */
  readonly insidePlotFunction?: boolean;
  readonly preventFocusOnCreated?: boolean;
  /** What is typed replaces its content. With true it has the focus from the start, too. */
  readonly startsSelected?: boolean | "unfocused" | undefined;
}

/** A field for one line of mathematics, or of text, in the settings of plots and figures. */
export function PlotMathInput(props: PlotMathInputProps): ReactNode {
  const { MathTypeClss, rootModel, onRootModelChange, compact, isTextMode, readOnly } = props;
  const { startsSelected = false } = props;
  const startsFocused = startsSelected === true;
  const editor = useRef<Component<MathEditorProps>>(null);
  const selectAll = () => {
    const field = editor.current as MathEditor | null;
    if (!field) return;
    const all = keyHandledResults.selectAll(field.getContainerModel());
    field.handleResult(all, undefined, { focusAcquired: !startsFocused });
    clearOnFirstKey(field);
  };
  return (
    <MathTypeClss
      ref={editor}
      label={props.label}
      className={`plot-math-input ui-math-input${compact ? " compact" : ""}`}
      model={rootModel}
      onModelChanged={onRootModelChange}
      oneMode={isTextMode ? undefined : "math-mode"}
      multiline={false}
      restrictedView
      readOnly={readOnly}
      insidePlotFunction={props.insidePlotFunction ?? true}
      enableContextMenu
      cursorHiddenOnLostFocus
      shouldFocusOnCreated={startsFocused}
      preventFocusOnCreated={props.preventFocusOnCreated && !startsFocused}
      onMountedProcessed={startsSelected ? selectAll : undefined}
      preserveFocusOnModelChange
    />
  );
}

/** A fraction or a root would take in what is selected: the content goes before the first letter
 * arrives. Any other key, or a press, shows that it is wanted. */
function clearOnFirstKey(field: MathEditor): void {
  const waiting = new AbortController();
  const options = { capture: true, signal: waiting.signal };
  const onKey = (event: KeyboardEvent) => {
    if (isModifierKey(event)) return;
    waiting.abort();
    if (event.key.length > 1 || event.ctrlKey || event.metaKey) return;
    const edit = insertRemoveOps.removeSelection(field.getContainerModel());
    if (!edit) return;
    const { editorModel: model, editorSelected: selected } = edit;
    field.handleResult(keyHandledResults.fromDataOrCursorSelectedInfoChanged({ model, selected }));
  };
  field.getHiddenInput()?.addEventListener("keydown", onKey, options);
  addEventListener("mousedown", () => waiting.abort(), options);
}
