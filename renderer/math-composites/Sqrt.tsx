/*
 * Renders a radical with its radicand and optional degree, and answers geometry questions from the
 * line and the caret. A render uses the sizes measured last; after it, fitSign is queued in the
 * batch updater to measure again, adjust the padding and degree, and redraw the sign. A width
 * change in a child runs the same steps at once. The two paths meet in heightEm and degreeWidthEm,
 * which fitSign writes and the style helpers read.
 */
import { createRef, type ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { RedrawSteps, ZoomRect } from "../editor-view/types.ts";
import { getMathFontFamily } from "../model/fonts/mathFontFamilies.ts";
import type { MathFontFamilyRecord } from "../model/fonts/mathFontRecord.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { drawingRefFactory } from "../symbols/glyphs/drawingRefFactory.ts";
import { radicalRenderer } from "../symbols/glyphs/radicalRenderer.tsx";
import { AddButton } from "./AddButton.tsx";
import { ElementArea, smallRatio } from "./ElementArea.tsx";
import { radicalLayout } from "./radicalLayout.ts";
import "./elements.ts";
import "./sqrt.css";

/**
 * Already resolved, so yielding it waits for nothing in particular; it only marks a point where
 * other roots can catch up.
 */
const othersMeasure = Promise.resolve();

/**
 * A root. The sign is drawn for the radicand's size, which is known only after layout; radicand and
 * degree then move to fit the sign. What was measured is written to the elements at once and kept
 * here for the next render.
 */
export class Sqrt extends CompositeBlockView {
  protected override readonly containerClassName = "sqrt-symbol";
  private readonly edit = createRef<HTMLElement>();
  private readonly top = createRef<HTMLElement>();
  private readonly polygon = createRef<SVGPolygonElement>();
  private readonly drawing = drawingRefFactory.create();
  /**
   * Both sizes are in em, so they stay usable when the font size changes. They are undefined until
   * the first fitSign, and the width is undefined again whenever there is no degree.
   */
  private heightEm: number | undefined;
  private degreeWidthEm: number | undefined;

  private getFamily = (): MathFontFamilyRecord =>
    getMathFontFamily(this.context.baseMathModeFontFamily);
  /**
   * Before anything is measured, the font's own initial height stands in, so the first render
   * already has a plausible offset.
   */
  private getHeightEm = (): number => this.heightEm ?? this.getFamily().radical.initialHeightEm;

  // What the line and the caret ask

  private getEditRect = (): ZoomRect | undefined =>
    this.edit.current ? this.getElementRect(this.edit.current) : undefined;

  override getEditContentTopBottom(): ZoomRect | undefined {
    return this.getEditRect();
  }

  override getPowerIndexInfo() {
    const rect = this.getEditRect();
    return rect && { rect, shouldConsiderAsChar: false };
  }

  /** Delimiters cover the sign with a little to spare. */
  override getVerticalInfo(baselineY: number) {
    // With the baseline at 130 and the edit box from 100 to 140, the top height is 30 plus the
    // spare amount and the bottom height is 10. Without a mounted box the result is undefined.
    const rect = this.getEditRect();
    return (
      rect && {
        heightTop: baselineY - rect.top + this.getMathFontSizePixel(0.1),
        heightBottom: rect.bottom - baselineY,
      }
    );
  }

  // Layout

  protected override afterViewRender(): void {
    // Depth is passed as a function, so it is worked out when the updater asks for it and not when
    // the command is queued. It is 0 if the block's element is gone by then.
    const getDepth = () =>
      this.compositeBlock ? editAreaDom.getLineDepth(this.compositeBlock) : 0;
    const command = { steps: () => this.fitSign(), getDepth };
    this.context.fixedContextHandler.getBatchUpdater().pushToEnd(command, this);
  }

  override notifyChildrenWidthChange(): undefined {
    // Array.from drives the generator to its end in one go. The yielded promises are collected and
    // not awaited, so the sign is already fitted when this returns.
    Array.from(this.fitSign());
  }

  /** Many roots take each step together: measuring between two changes would lay out the page. */
  private *fitSign(): RedrawSteps {
    const edit = this.edit.current;
    // A queued command may run after the view has been unmounted; there is then nothing to
    // measure.
    if (!edit) return;
    const family = this.getFamily();
    const fontSize = this.getMathFontSizePixel();
    const degree = this.getEditorDomByKey("sub1");
    // Both measurements come before any style is written. A box 48 pixels high at a font size of
    // 16 is stored as 3em.
    this.heightEm = this.getElementHeight(edit) / fontSize;
    this.degreeWidthEm = degree && this.getElementWidth(degree) / fontSize;
    yield othersMeasure;
    // These writes use the sizes just stored, through the same helpers as the render, so a later
    // render produces the same styles and does not undo them.
    edit.style.paddingLeft = this.getContentOffset();
    if (this.top.current) Object.assign(this.top.current.style, this.getDegreeStyle());
    yield othersMeasure;
    // Measured a second time because the new left padding changes the width of the box. Using the
    // earlier size would draw a sign that does not match it.
    const [height, width] = [this.getElementHeight(edit), this.getElementWidth(edit)];
    yield othersMeasure;
    radicalRenderer(family).update(family, {
      fontSize,
      height,
      width,
      polygon: this.polygon.current,
      drawing: this.drawing,
    });
  }

  private getContentOffset = (): string =>
    `${radicalLayout.contentOffsetEm(this.getFamily(), this.getHeightEm())}em`;
  private getDegreeStyle = () =>
    radicalLayout.degreeBoxStyle(this.getFamily(), this.getHeightEm(), this.degreeWidthEm);

  // Rendering

  protected override renderComponent(): ReactNode {
    const { data, displayMode, fracLevel } = this.props;
    const family = this.getFamily();
    return (
      <>
        {data.elements.sub1 && (
          <sqrt-top ref={this.top} style={this.getDegreeStyle()}>
            <ElementArea
              {...this.buildMetaDataFromName("sub1")}
              fontSizeRatio={this.getComputedFontSizeRatio() * smallRatio}
              stripInfo={this.getMergedStripInfoWithProps({ stripUp: true, stripDown: true })}
              noSpacingRule
            />
          </sqrt-top>
        )}
        <sqrt-edit
          ref={this.edit}
          style={{ paddingTop: this.getRoundEmStr(0.1), paddingLeft: this.getContentOffset() }}
        >
          <ElementArea
            {...this.buildMetaDataFromName("value")}
            className="edit-area"
            displayMode={displayMode}
            fracLevel={fracLevel}
            isFirstMathModeLevel={this.isFirstMathModeLevel()}
          />
          <sqrt-symbol-line>
            {radicalRenderer(family).render(family, {
              fontSize: this.getMathFontSizePixel(),
              notifyData: data,
              fixedContextHandler: this.context.fixedContextHandler,
              drawingRef: this.drawing.ref,
              polygonRef: this.polygon,
            })}
          </sqrt-symbol-line>
        </sqrt-edit>
        {this.canAddDegree() && (
          <AddButton
            title="Add a degree"
            zoom={this.getDzContainer()}
            onPress={() => {
              // The element has to be in the model before it can be selected, so the order of
              // these two calls matters.
              this.setElement("sub1", modelFactory.createEmptyEditor());
              this.selectElement("sub1");
            }}
          />
        )}
      </>
    );
  }

  /**
   * The button is offered only while the root has no degree, is itself directly selected and
   * editing is allowed.
   */
  private canAddDegree(): boolean {
    return (
      !this.props.data.elements.sub1 &&
      this.isDirectSelectedNoSelectionMode() &&
      this.getMtFuncs().allowEdit()
    );
  }
}
