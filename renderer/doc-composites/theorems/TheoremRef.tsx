import type { ReactNode } from "react";
import { ReferenceView } from "../references/ReferenceView.tsx";

/** The name and number of a theorem. */
export class TheoremRef extends ReferenceView {
  protected override readonly containerClassName = "theorem-ref";
  protected override readonly showSelectedEvenNotDescendant = true;

  protected override getTargetSelector(): string | undefined {
    const { refTagId } = this.props.data;
    return refTagId && `theorem-name[data-theorem-id="${CSS.escape(refTagId)}"]`;
  }

  protected override renderText(text = "?"): ReactNode {
    return (
      <span className="theorem-ref-resolved-span" data-theorem-ref-id={this.props.data.refTagId}>
        {text}
      </span>
    );
  }
}
