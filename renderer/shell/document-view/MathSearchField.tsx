/*
 * Wraps an editor held to math mode and reports its content as a list of blocks, the form in which
 * the find bar keeps a formula.
 */
import { Component } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { Block, EditorModel } from "../../model/records/types.ts";

interface MathSearchFieldProps {
  readonly label: string;
  readonly focus: boolean;
  readonly onChange: (blocks: readonly Block[]) => void;
}

/** One line of mathematics to search for, or to put in its place. */
export class MathSearchField extends Component<MathSearchFieldProps> {
  private readonly handleChange = (model: EditorModel) => {
    // The formula is the first block of the first line, a composite with its content in mathValue.
    // Whatever lacks this shape is reported as an empty list, which the find bar takes as no
    // search.
    const area = model.lines[0]?.blocks[0];
    const content = area?.type === "composite" ? area.elements.mathValue : undefined;
    this.props.onChange(content?.lines[0]?.blocks ?? []);
  };

  override render() {
    const { label, focus } = this.props;
    return (
      <div className="math-search-field" role="group" aria-label={label}>
        <MathEditor
          oneMode="math-mode"
          mathFontSizeBase={15}
          shouldFocusOnCreated={focus}
          cursorHiddenOnLostFocus
          onModelChanged={this.handleChange}
        />
      </div>
    );
  }
}
