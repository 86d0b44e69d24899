/*
 * Two views that each put one editable area, bound to the element "value", into a container whose
 * class name carries the look.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import "./boxes.css";

/**
 * The content is laid out in display mode, which matches BoxedSc, where the LaTeX is written with
 * the same option.
 */
export class Boxed extends CompositeBlockView {
  protected override readonly containerClassName = "boxed";

  protected override renderComponent(): ReactNode {
    return (
      <div>
        <EditArea
          {...this.buildMetaDataFromName("value")}
          displayMode
          showBorderOnSelected={false}
        />
      </div>
    );
  }
}

/** A single character stands in a circle, longer content in an ellipse. */
export class TextCircled extends CompositeBlockView {
  protected override readonly containerClassName = "textcircled";

  protected override renderComponent(): ReactNode {
    return (
      <div>
        <EditArea {...this.buildMetaDataFromName("value")} showBorderOnSelected={false} />
      </div>
    );
  }
}
