/*
 * Shows a value with a horizontal brace over or under it and an optional label beyond the brace.
 * The first render has no width and draws the brace in its normal form; `measureBrace` then reads
 * the laid out value from the DOM and puts the width in the state, which renders the brace again.
 * Later changes of the data or of the children's width go the same way.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { HorizontalBrace } from "../../symbols/glyphs/HorizontalBrace.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { AddButton } from "../AddButton.tsx";
import { ElementArea, smallRatio } from "../ElementArea.tsx";
import "../elements.ts";
import "./brace.css";

interface BraceState {
  /** In pixels; unknown until the value was laid out. */
  readonly braceWidth?: number;
}

/** The brace is drawn for the width of the value, so it comes after each layout of the value. */
export class Brace extends CompositeBlockView<CompositeBlock, BraceState> {
  override state: BraceState = {};

  /**
   * The width can be read only from a laid out value, so the measuring is queued in the batch
   * updater instead of being done during render.
   */
  protected override afterViewRenderWhenDataChanged(): void {
    this.context.fixedContextHandler.getBatchUpdater().push(this.measureBrace, this);
  }

  /**
   * The promise is passed on, so a caller can wait until the brace has its new width.
   */
  override notifyChildrenWidthChange(): Promise<void> | undefined {
    return this.measureBrace();
  }

  /**
   * With an em of 20 pixels, a value 40 wide gives 40 + 0.3 * 20 = 46. An unchanged width returns
   * before `setState`, so measuring again costs no further render. The promise resolves in the
   * callback of `setState`, after the update was applied.
   */
  private readonly measureBrace = (): Promise<void> | undefined => {
    const area = this.getEditorDomByKey("value");
    if (!area) return undefined;
    const braceWidth = this.getElementWidth(area) + this.getMathFontSizePixel(2 * sideMarginEm);
    if (braceWidth === this.state.braceWidth) return undefined;
    return new Promise((resolve) => this.setState({ braceWidth }, resolve));
  };

  /** Delimiters around the symbol cover its value alone. */
  override getVerticalInfo(baselineY: number) {
    // Both heights count away from the baseline: with the baseline at 100, a value from 80 to 106
    // gives 20 above and 6 below. Brace and label are left out.
    const area = this.getEditorDomByKey("value");
    if (!area) return undefined;
    const { bottom, top } = this.getElementRect(area);
    return { heightTop: baselineY - top, heightBottom: bottom - baselineY };
  }

  private isOver = (): boolean => this.props.data.text === "\\overbrace";

  protected override getClassName(): string {
    return classNames("brace-symbol", this.isOver() && "over") ?? "";
  }

  /**
   * Value, brace and label come in this order for both commands. The `over` class, `isReverse` and
   * the stripped sides are what differs: the value is stripped on the side that faces the brace,
   * and so is the label.
   */
  protected override renderComponent(): ReactNode {
    const { data, displayMode, fracLevel } = this.props;
    const { braceWidth } = this.state;
    const isOver = this.isOver();
    return (
      <>
        <ElementArea
          {...this.buildMetaDataFromName("value")}
          displayMode={displayMode}
          fracLevel={fracLevel}
          stripInfo={this.getMergedStripInfoWithProps(
            isOver ? { stripUp: true } : { stripDown: true },
          )}
        />
        <horizontal-brace>
          <HorizontalBrace
            isReverse={!isOver}
            isNormal={braceWidth === undefined}
            width={braceWidth}
            fontSize={this.getMathFontSizePixel()}
            mathFontFamily={this.context.baseMathModeFontFamily}
          />
        </horizontal-brace>
        {data.elements.sub1 && (
          <ElementArea
            {...this.buildMetaDataFromName("sub1")}
            className="label"
            fontSizeRatio={this.getComputedFontSizeRatio() * smallRatio}
            stripInfo={this.getMergedStripInfoWithProps(
              isOver ? { stripDown: true } : { stripUp: true },
            )}
            noSpacingRule
          />
        )}
        {this.renderAddButton()}
      </>
    );
  }

  /**
   * Offered only while there is no label, the block itself is selected without a selection range,
   * and editing is allowed.
   */
  private renderAddButton(): ReactNode {
    const { data, onDataChanged } = this.props;
    const isOffered = this.isDirectSelectedNoSelectionMode() && this.getMtFuncs().allowEdit();
    if (data.elements.sub1 || !isOffered) return null;
    return (
      <AddButton
        title="Add a label"
        zoom={this.getDzContainer()}
        onPress={() => {
          // The label has to be in the data before it can be selected, so `onDataChanged` comes
          // first. The copies leave the old block as it was.
          const sub1 = modelFactory.createEmptyEditor();
          onDataChanged({ ...data, elements: { ...data.elements, sub1 } });
          this.selectElement("sub1");
        }}
      />
    );
  }
}

/** The brace stands out on both sides of the value. */
const sideMarginEm = 0.15;
