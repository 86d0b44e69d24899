/*
 * Shows the current word and number of a caption elsewhere in the document, and while selected a
 * button that scrolls to it. The block stores only the id of its target; Numbered and
 * references.getText look up the text, and a "?" stands in when there is none. The three exported
 * classes differ just in the class name of their span.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { references } from "../../model/numbering/references.ts";
import { BlockActions } from "../BlockActions.tsx";
import { Numbered } from "../numbering/Numbered.tsx";
import "./captions.css";
import { scrollToPart } from "../references/scrollToPart.ts";

/** The word and number of a caption. */
abstract class CaptionRef extends CompositeBlockView {
  protected abstract readonly spanClssName: string;

  protected override readonly containerClassName = "caption-ref";

  protected override renderComponent(): ReactNode {
    const { refTagId } = this.props.data;
    return (
      <>
        <span
          className={this.spanClssName}
          data-caption-ref-id={refTagId}
          style={{ outline: this.isSelected() ? "1px solid lightgray" : undefined }}
        >
          <Numbered find={(findNumber) => references.getText(this.props.data, findNumber)}>
            {(text = "?") => text}
          </Numbered>
        </span>
        {this.isSelected() && (
          <BlockActions
            style={{ left: 0, top: "-1.5em" }}
            actions={[{ icon: "arrow-right", title: "Go to caption", onPress: this.goToTarget }]}
          />
        )}
      </>
    );
  }

  /**
   * An arrow function, because it is passed on as onPress without its object. A reference without
   * a target does nothing.
   */
  private readonly goToTarget = (): void => {
    const { refTagId } = this.props.data;
    if (!refTagId) return;
    // CaptionFrame writes the attribute that is searched for here, so the two must change
    // together. An id may contain quotes or backslashes, which would break the selector if they
    // weren't escaped.
    scrollToPart(
      this.getMtFuncs(),
      `.role-caption-container[data-caption-block-id="${CSS.escape(refTagId)}"]`,
    );
  };
}

export class ImageCaptionRef extends CaptionRef {
  protected readonly spanClssName = "image-caption-ref";
}

export class TableCaptionRef extends CaptionRef {
  protected readonly spanClssName = "table-caption-ref";
}

export class DiagramCaptionRef extends CaptionRef {
  protected readonly spanClssName = "diagram-caption-ref";
}
