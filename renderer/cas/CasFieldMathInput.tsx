/*
 * Edits one field's mathematics in a full editor by wrapping the field's model in a math area and
 * taking it out again at each change. The editor gets the wrapper made when the field was created
 * and owns the edits from then on, so models coming back from the parent are ignored until
 * cacheKey changes. That way the field's own changes don't come back to it as a new document.
 */
import { Component, type ComponentClass, type SyntheticEvent } from "react";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { EditorModel } from "../model/records/types.ts";
import "./CasFieldMathInput.css";

interface CasFieldMathInputProps {
  /** Names the field. The same field keeps its own edits, whatever model it is handed. */
  readonly cacheKey: string;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly model: EditorModel | undefined;
  readonly width?: number | string;
  readonly height?: number;
  readonly multiline?: boolean;
  readonly label: string;
  readonly onModelChanged: (model: EditorModel) => void;
}

/** A small field of mathematics: an editor whose document is one math area. */
export class CasFieldMathInput extends Component<CasFieldMathInputProps> {
  private wrapper = wrapModel(this.props);

  override shouldComponentUpdate(next: CasFieldMathInputProps): boolean {
    // A new model, label or handler alone draws nothing. React still updates the props when this
    // returns false, so handleChange calls the newest onModelChanged.
    const { cacheKey, height, multiline, width } = this.props;
    // Replaced before the render that follows, which hands the editor the new field's document.
    if (next.cacheKey !== cacheKey) this.wrapper = wrapModel(next);
    return (
      next.cacheKey !== cacheKey ||
      next.height !== height ||
      next.multiline !== multiline ||
      next.width !== width
    );
  }

  private readonly handleChange = (model: EditorModel): void => {
    // Undoes wrapModel: the field's value is the mathValue of the first block in the first line.
    // When that block is missing or isn't composite, the parent gets an empty editor, never
    // undefined.
    const area = model.lines[0]?.blocks[0];
    const value = blockKinds.isComposite(area) ? area.elements.mathValue : undefined;
    this.props.onModelChanged(value ?? modelFactory.createEmptyEditor());
  };

  override render() {
    // With the defaults a single line is 68 wide and at least 22 high, and its editor at least 17;
    // a multiline field has its height fixed instead.
    const { height = 22, label, MathTypeClss, multiline = false, width = 68 } = this.props;
    // A fraction needs more than a line of text.
    const size = multiline ? { width, height } : { width, minHeight: height };
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: only keeps presses from the panel
      <div
        className={multiline ? "cas-field-math multiline" : "cas-field-math"}
        role="group"
        aria-label={label}
        style={size}
        onMouseDown={stopPropagation}
        onMouseUp={stopPropagation}
        onClick={stopPropagation}
        onDoubleClick={stopPropagation}
      >
        <MathTypeClss
          className="cas-field-math-editor"
          label={label}
          model={this.wrapper}
          oneMode="math-mode"
          multiline={multiline}
          restrictedView
          toolbarEnabled={false}
          itemsBarHide
          preventFocusOnCreated
          shouldFocusOnCreated={false}
          cursorHiddenOnLostFocus
          enableContextMenu
          deplayRenderEnabled={false}
          mathFontSizeBase={14}
          // Without the borders and the room above and below.
          style={{ minHeight: height - 5 }}
          rootEditorStyle={rootEditorStyle}
          onModelChanged={this.handleChange}
        />
      </div>
    );
  }
}

/**
 * Kept outside render, so the editor gets the same object each time.
 */
const rootEditorStyle = { fontSize: 10, lineHeight: "18px" };

const stopPropagation = (event: SyntheticEvent): void => event.stopPropagation();

/**
 * The ids of the root and the area come from the cache key, so wrapping the same field again gives
 * the same ids and different keys give different ones. A field without a model starts with an
 * empty editor.
 */
function wrapModel({ cacheKey, model }: CasFieldMathInputProps): EditorModel {
  const area = {
    ...modelFactory.createComposite("\\math-container"),
    id: `cas-math-container-${cacheKey}`,
    elements: { mathValue: model ?? modelFactory.createEmptyEditor() },
  };
  const wrapper = modelFactory.createEditorWithSingleLineBlocks([area]);
  return { ...wrapper, id: `cas-math-root-${cacheKey}` };
}
