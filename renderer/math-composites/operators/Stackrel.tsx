/*
 * Draws a base with smaller expressions stacked over it, under it, or both. The base is always the
 * element `value`, while `sub1` and `sub2` hold the small parts. Each view puts its areas in order
 * from top to bottom and strips the sides that face each other, so that the parts sit close
 * together.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { StripInfo } from "../../model/records/types.ts";
import { smallRatio } from "../ElementArea.tsx";
import "./stacked.css";

/** The base of the stacked symbols: a base, and smaller parts over and under it. */
abstract class StackedView extends CompositeBlockView {
  protected renderBase(className: string, strip: StripInfo): ReactNode {
    // Only the base takes over the display mode and fraction level; the small parts are rendered
    // without them.
    const { displayMode, fracLevel } = this.props;
    return (
      <span className="stacked-base">
        <EditArea
          {...this.buildMetaDataFromName("value")}
          className={className}
          stripInfo={this.getMergedStripInfoWithProps(strip)}
          displayMode={displayMode}
          fracLevel={fracLevel}
          optimizeForOneLine
        />
      </span>
    );
  }

  /** Scripts stand beside the base as if it were alone. */
  override getPowerIndexInfo() {
    // Without a DOM node for the base there is nothing to measure. Otherwise the rectangle leaves
    // out the small parts, so a tall label doesn't push the scripts away.
    const area = this.getEditorDomByKey("value");
    if (!area) return undefined;
    const { value } = this.props.data.elements;
    // A base that is empty or a single text counts as a character; a missing one doesn't.
    const shouldConsiderAsChar = !!value && modelQueries.isEmptyOrOneTextEditor(value);
    return { rect: this.getElementRect(area), shouldConsiderAsChar };
  }

  /** The strip takes away the empty space on the side of the base. */
  protected renderSmall(key: string, className: string, strip: StripInfo): ReactNode {
    return (
      <EditArea
        {...this.buildMetaDataFromName(key)}
        className={className}
        fontSizeRatio={this.getComputedFontSizeRatio() * smallRatio}
        stripInfo={this.getMergedStripInfoWithProps(strip)}
        noAreaContainer
        noSpacingRule
      />
    );
  }
}

export class Stackrel extends StackedView {
  protected override readonly containerClassName = "stackrel-symbol";

  protected override renderComponent(): ReactNode {
    return (
      <>
        {this.renderSmall("sub1", "top cur-top center", { stripDown: true })}
        {this.renderBase("cur-value center", { stripUp: true })}
      </>
    );
  }
}

export class UnderSet extends StackedView {
  protected override readonly containerClassName = "underset-symbol";

  protected override renderComponent(): ReactNode {
    return (
      <>
        {this.renderBase("center", { stripDown: true })}
        {this.renderSmall("sub1", "bottom center", { stripUp: true })}
      </>
    );
  }
}

export class OverUnderSet extends StackedView {
  protected override readonly containerClassName = "over-under-set-symbol";

  /**
   * The base lies between two small parts and is therefore stripped on both sides, while each
   * small part is stripped only towards the base.
   */
  protected override renderComponent(): ReactNode {
    return (
      <>
        {this.renderSmall("sub1", "top center", { stripDown: true })}
        {this.renderBase("middle center", { stripDown: true, stripUp: true })}
        {this.renderSmall("sub2", "bottom center", { stripUp: true })}
      </>
    );
  }
}
