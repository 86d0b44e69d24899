/*
 * Shows an arrow block in one of two forms: a bare glyph with a button to add labels, or a
 * stretched arrow between an upper and a lower label. Whether either label exists decides the
 * form, and with it the class name and the handling of scripts. The stretched arrow depends on the
 * width of its labels, so a width change among the children invalidates the drawing held in the
 * shared ref.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { arrowDrawing, arrowLabelBox } from "../../symbols/glyphs/accentArrows.tsx";
import { drawingRefFactory } from "../../symbols/glyphs/drawingRefFactory.ts";
import { HorizontalComposedSymbol } from "../../symbols/glyphs/HorizontalComposedSymbol.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { AddButton } from "../AddButton.tsx";
import { smallRatio } from "../ElementArea.tsx";
import { type ArrowLikeKind, arrowLikes } from "./arrowLikes.ts";
import "../elements.ts";
import "./arrowLike.css";

/** The arrow is as wide as its wider label. */
export class ArrowLike extends CompositeBlockView {
  protected override readonly containerClassName = "arrow-like-symbol";
  private readonly drawing = drawingRefFactory.create();

  protected override getClassName(): string | undefined {
    const isPlain = this.isPlain();
    return classNames(this.containerClassName, this.props.customDataStr, isPlain && "ig-ex-br");
  }

  /**
   * Tests that a label exists, not that it has content: two empty labels, as the button creates
   * them, already make the arrow a labelled one.
   */
  private isPlain(): boolean {
    const { bottom, top } = this.props.data.elements;
    return !top && !bottom;
  }

  /** Without labels it is a sign like others, and so are its scripts. */
  override getPowerIndexInfo() {
    const sign = this.isPlain() ? this.compositeBlock : undefined;
    return sign ? { rect: this.getElementRect(sign), shouldConsiderAsChar: true } : undefined;
  }

  override notifyChildrenWidthChange(): undefined {
    this.drawing.invalidateDrawing();
  }

  /**
   * The block's text must be a key of the table; the cast hides that another text would give
   * undefined and fail at the first property read.
   */
  private getKind = (): ArrowLikeKind => arrowLikes[this.props.data.text] as ArrowLikeKind;
  private getFamily = (): MathFontFamilyRecord =>
    getMathFontFamily(this.context.baseMathModeFontFamily);

  protected override renderComponent(): ReactNode {
    const { bottom, top } = this.props.data.elements;
    if (this.isPlain()) {
      return (
        <>
          <arrow-like-simple>
            <span>{this.getKind().glyph}</span>
          </arrow-like-simple>
          {this.renderAddButton()}
        </>
      );
    }
    return (
      <>
        {top && this.renderLabel("top")}
        {this.renderArrow()}
        {bottom && this.renderLabel("bottom")}
      </>
    );
  }

  private renderArrow(): ReactNode {
    const { baseMathModeFontFamily, fixedContextHandler } = this.context;
    const family = this.getFamily();
    const { glyph, isTall, pieces } = this.getKind();
    const [startChar, repeatChar, endChar] = pieces;
    // The font's own label box wins; otherwise the height is 0.7em for tall arrows and 0.54em for
    // the rest. At 0.54 the shift is 0.25 - 0.27 = -0.02em, which puts the middle at 0.25em; at
    // 0.7 it is -0.1em, with the same middle.
    const heightEm = arrowLabelBox(family, glyph)?.heightEm ?? (isTall ? 0.7 : 0.54);
    // The middle of the arrow stands where that of a minus does
    const style = { height: `${heightEm}em`, verticalAlign: `${0.25 - heightEm / 2}em` };
    return (
      <middle key="arrow">
        <inside style={style}>
          {arrowDrawing(family, {
            char: glyph,
            fontSize: this.getMathFontSizePixel(),
            fixedContextHandler,
            notifyData: this.props.data,
            drawingRef: this.drawing.ref,
          }) ?? (
            <HorizontalComposedSymbol
              ref={this.drawing.ref}
              fixedContextHandler={fixedContextHandler}
              baseMathModeFontFamily={baseMathModeFontFamily}
              startChar={startChar}
              repeatChar={repeatChar}
              endChar={endChar}
            />
          )}
        </inside>
      </middle>
    );
  }

  private renderLabel(key: "top" | "bottom"): ReactNode {
    const { head } = this.getKind();
    const { arrows } = this.getFamily();
    // A left head always marks the label as one-sided, a right head only if the family does not
    // set centerDoubleRight. Other heads get no extra class.
    const isOneSided = head === "left" || (head === "right" && !arrows.centerDoubleRight);
    // The strip flags name the side facing the arrow: the lower side of the top label and the
    // upper side of the bottom one.
    return (
      <EditArea
        {...this.buildMetaDataFromName(key)}
        key={key}
        className={classNames(key, isOneSided && `head-${head}`)}
        fontSizeRatio={this.getComputedFontSizeRatio() * smallRatio}
        stripInfo={this.getMergedStripInfoWithProps(
          key === "top" ? { stripDown: true } : { stripUp: true },
        )}
        noAreaContainer
        noSpacingRule
      />
    );
  }

  private renderAddButton(): ReactNode {
    if (!this.isDirectSelectedNoSelectionMode() || !this.getMtFuncs().allowEdit()) return null;
    const { data, onDataChanged } = this.props;
    return (
      <AddButton
        title="Add labels"
        zoom={this.getDzContainer()}
        onPress={() => {
          // Both labels are created together and replace the elements as a whole. The data must
          // change before the selection does, because the caret can only enter a label that
          // exists.
          const [top, bottom] = [
            modelFactory.createEmptyEditor(),
            modelFactory.createEmptyEditor(),
          ];
          onDataChanged({ ...data, elements: { top, bottom } });
          this.selectElement("top");
        }}
      />
    );
  }
}
