/*
 * Gives `ReferenceView` what is special to theorems: the selector of the target and the drawing of
 * its text.
 */
import type { ReactNode } from "react";
import { ReferenceView } from "../references/ReferenceView.tsx";

/** The name and number of a theorem, or the number of an exercise. */
export class TheoremRef extends ReferenceView {
  protected override readonly containerClassName = "theorem-ref";
  protected override readonly showSelectedEvenNotDescendant = true;

  protected override getTargetSelector(): string | undefined {
    const { refTagId } = this.props.data;
    // Quotes and other signs in an id could break the selector, so it is escaped first. Without an
    // id no selector is built.
    const id = refTagId && CSS.escape(refTagId);
    return (
      id && `theorem-name[data-theorem-id="${id}"], .exercise-number[data-exercise-id="${id}"]`
    );
  }

  /**
   * The question mark replaces a text that is `undefined`; an empty text is drawn as it is.
   */
  protected override renderText(text = "?"): ReactNode {
    return (
      <span className="theorem-ref-resolved-span" data-theorem-ref-id={this.props.data.refTagId}>
        {text}
      </span>
    );
  }
}
