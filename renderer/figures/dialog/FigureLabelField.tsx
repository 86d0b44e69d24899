/*
 * Edits one label in a PlotMathInput, as mathematics or as plain text depending on the mode.
 * createRoot turns the stored model or the text into an editor model when the field mounts, and
 * each later edit is converted back and handed to the parent. Hover and focus are reported for the
 * whole group, so the action element beside the input counts as part of the field.
 */
import { type ReactNode, useState } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { mathFieldModel } from "../../fields/mathFieldModel.ts";
import { PlotMathInput } from "../../fields/PlotMathInput.tsx";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, PageSettings } from "../../model/records/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { getMathTextBlocks } from "../labels/mathTextBlocks.ts";
import type { LabelMode } from "../types.ts";

interface FigureLabelFieldProps {
  readonly label: string;
  /** What the field begins with: a label as it was edited before, or its text. */
  readonly model: EditorModel | undefined;
  readonly value: string;
  readonly mode: LabelMode;
  readonly pageSettings: PageSettings | undefined;
  readonly disabled: boolean;
  readonly highlighted: boolean;
  readonly action: ReactNode;
  readonly onChange: (model: EditorModel) => void;
  readonly onHover: (isOver: boolean) => void;
  readonly onFocusChange: (hasFocus: boolean) => void;
}

/**
 * One line of text or mathematics. It takes its content once and only reports from then on, so it is
 * keyed by what it edits.
 */
export function FigureLabelField(props: FigureLabelFieldProps): ReactNode {
  const { action, disabled, highlighted, label, mode, onChange, onFocusChange, onHover } = props;
  // The initializer runs at mount only. A change of mode under the same key would leave a root
  // that was built for the other mode.
  const [root] = useState(() => createRoot(props));
  // createRoot wraps the lines of mathematics for the field, so they are read back through
  // mathFieldModel before they are reported, under the id that the root got at mount.
  const change = (next: EditorModel) =>
    onChange(mode === "math" ? { id: root.id, lines: mathFieldModel.read(next) } : readText(next));
  return (
    <div
      role="group"
      aria-label={label}
      aria-disabled={disabled || undefined}
      className={classNames(
        "scientific-figure-label-field",
        disabled && "disabled",
        highlighted && "highlighted",
      )}
      onMouseEnter={() => onHover(true)}
      onMouseLeave={() => onHover(false)}
      onFocus={() => onFocusChange(true)}
      onBlur={(event) => {
        // Blur bubbles in React, so a step from the input to the action button also arrives here.
        // A relatedTarget of null isn't contained and counts as leaving.
        if (!event.currentTarget.contains(event.relatedTarget)) onFocusChange(false);
      }}
    >
      <PlotMathInput
        label={label}
        MathTypeClss={MathEditor}
        rootModel={root}
        onRootModelChange={change}
        isTextMode={mode === "text"}
        readOnly={disabled}
        compact
        insidePlotFunction={false}
        preventFocusOnCreated
      />
      {action}
    </div>
  );
}

function createRoot({ mode, model, pageSettings, value }: FigureLabelFieldProps): EditorModel {
  const isMath = mode === "math";
  const blocks = getMathTextBlocks(value, idGenerator.nextId());
  const text = isMath ? [modelFactory.createLineFromBlocks(blocks)] : value;
  // A stored model wins; the text made from the value is used only when there is none.
  const { lines } = model ?? modelFactory.createEditorWith(text);
  const root = isMath ? mathFieldModel.wrap(lines) : modelFactory.createEditorWith(lines);
  // Both sizes come after the spread, so the field stays at 14 whatever the page uses.
  return { ...root, pageSettings: { ...pageSettings, fontSize: 14, mathFontSize: 14 } };
}

/** Without what belongs to the field's own document. */
const readText = ({ id, lines, style, tagInfo }: EditorModel): EditorModel => ({
  id,
  lines,
  style,
  tagInfo,
});
