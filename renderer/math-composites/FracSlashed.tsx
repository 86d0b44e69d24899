/*
 * Draws a fraction with its parts on both sides of a slash whose shape depends on their measured
 * height. React renders the path without its data; drawSlash measures the block and writes the
 * data straight into the element, after a rendering and when the width of children changes. The
 * command alone decides whether the fraction is smaller.
 */
import { createRef, type ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { classNames } from "../ui/dom/classNames.ts";
import { ElementArea } from "./ElementArea.tsx";
import "./fractions.css";

export class FracSlashed extends CompositeBlockView {
  protected override readonly containerClassName = "frac-slashed-symbol";
  private readonly slash = createRef<SVGPathElement>();

  private isSmaller = (): boolean => this.props.data.text === "\\tfracslashed";

  protected override getClassName(): string | undefined {
    return classNames(this.containerClassName, this.isSmaller() && "frac-inline");
  }

  protected override afterViewRender(): void {
    // The slash needs the sizes of the rendered parts, so drawing is put at the end of the batch
    // and not done at once.
    this.context.fixedContextHandler.getBatchUpdater().pushToEnd(this.drawSlash, this);
  }

  override notifyChildrenWidthChange(): undefined {
    this.drawSlash();
  }

  /** The taller the parts, the longer the slash and the further it leans out at both ends. */
  private readonly drawSlash = (): void => {
    const path = this.slash.current;
    const svg = path?.ownerSVGElement;
    // A queued call may come when the elements are not mounted; then there is nothing to measure.
    if (!path || !svg || !this.compositeBlock) return;
    const block = this.getElementRect(this.compositeBlock);
    const { left, right, top } = this.getElementRect(svg);
    const fontSize = this.getMathFontSizePixel(this.isSmaller() ? 0.75 : 1);
    const above = top + 0.5 - block.top;
    const below = block.bottom - top - 0.5;
    // Gives 1 minus a share of the room, kept between -0.5 and 0.05 of the font size. At size 20,
    // a room of 52 gives 1 - 78 / 26 = -2, so both ends reach 2 beyond the sides of the svg. The
    // limits there are -10 and 1.
    const lean = (room: number) =>
      Math.min(Math.max(1 - (1.5 * room) / (1.3 * fontSize), -0.5 * fontSize), 0.05 * fontSize);
    const from = `${right - left - lean(above)},${-(above - 0.4 * fontSize)}`;
    const to = `${lean(below)},${below - 0.35 * fontSize}`;
    const data = `M${from}L${to}`;
    // Leaves the element alone when the shape is the same, which spares the browser a needless
    // change.
    if (path.getAttribute("d") !== data) path.setAttribute("d", data);
  };

  protected override renderComponent(): ReactNode {
    return (
      <span className="frac-slashed">
        {this.renderArea("value", "enumerator")}
        <svg aria-hidden="true">
          <path
            ref={this.slash}
            fill="none"
            stroke="currentColor"
            strokeWidth={this.getLineThickness()}
          />
        </svg>
        {this.renderArea("sub1", "denominator")}
      </span>
    );
  }

  private renderArea(key: "value" | "sub1", className: string): ReactNode {
    const { fontSizeRatio = 1, ...props } = this.buildMetaDataDirectChildOrEmpty(key);
    const isSmaller = this.isSmaller();
    return (
      <ElementArea
        {...props}
        className={className}
        fontSizeRatio={isSmaller ? fontSizeRatio * 0.75 : fontSizeRatio}
        displayMode={!isSmaller}
      />
    );
  }
}
