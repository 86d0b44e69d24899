/*
 * Draws an operator sign with an optional upper limit, `from`, and lower limit, `to`, plus the
 * button that adds or moves them. `renderComponent` gets the distances from `getLimitMargins`, in
 * em of the formula, and hands them to `renderLimit`, while `getCompositeBlockStyle` exposes the
 * sideways offsets as CSS custom properties. Subclasses replace the symbol, the default placement
 * and the margins, and the drawing stays here. Class names, margins, areas and the button title
 * all ask `isLimitKind` where the limits stand, so that they agree.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import type { MathFontFamilyRecord } from "../../model/fonts/mathFontRecord.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import {
  displayOperatorElement,
  operatorCharacters,
} from "../../symbols/glyphs/displayOperator.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { AddButton, SettingButton } from "../AddButton.tsx";
import { type AreaMargins, ElementArea, SmallArea, smallRatio } from "../ElementArea.tsx";
import { getIntegralLimits, type LimitPlace } from "./fontLimits.ts";
import type { LimitMargins } from "./limitOffsetTables.ts";
import type { LimitOperatorBlock } from "./limitOperators.ts";
import "../elements.ts";
import "./operators.css";

/** An operator with limits over and under its sign, or beside it. Subclasses say what the sign is
 * and where their font puts the limits. */
export class IntegralLike extends CompositeBlockView<LimitOperatorBlock> {
  protected override readonly containerClassName: string = "integral-like-symbol";

  protected getSymbol(): string {
    return operatorCharacters.get(this.props.data.text) ?? "";
  }
  protected getSymbolClassName(): string | undefined {
    return undefined;
  }
  protected renderBelowSign(): ReactNode {
    return null;
  }
  /**
   * A missing value means beside the sign here, but subclasses let it depend on the mode. Ask this
   * method and not the data, or the default is lost.
   */
  isLimitKind(): boolean {
    return this.props.data.isLimitKind ?? false;
  }
  protected getLimitMargins(family: MathFontFamilyRecord): LimitMargins {
    return getIntegralLimits(family, this.getLimitPlace());
  }

  protected getLimitPlace(): LimitPlace {
    return {
      command: this.props.data.text,
      symbol: this.getSymbol(),
      placement: this.isLimitKind() ? "limits" : "side",
      mode: this.isInlineMode() ? "inline" : "display",
    };
  }

  protected override getClassName(): string | undefined {
    return classNames(
      this.containerClassName,
      "limit-type",
      this.isLimitKind() && "limit-kind",
      this.props.customDataStr,
    );
  }

  protected override renderComponent(): ReactNode {
    // The upper limit is rendered before the sign and the lower one after it. Margins are divided
    // by `smallRatio` because the em of a limit is smaller by that factor: at a ratio of 0.7, a
    // margin of 0.14 becomes 0.2em.
    const { from, to } = this.props.data.elements;
    const family = getMathFontFamily(this.context.baseMathModeFontFamily);
    const margins = this.getLimitMargins(family);
    return (
      <>
        {from && this.renderLimit("from", { mgBottomEm: margins.upper / smallRatio })}
        {this.renderSign(family)}
        {to && this.renderLimit("to", { mgTopEm: margins.lower / smallRatio })}
        {this.renderSettings()}
      </>
    );
  }
  private renderLimit(key: "from" | "to", margins: AreaMargins): ReactNode {
    const data = this.buildMetaDataFromName(key);
    // An empty limit takes no room until the caret comes back.
    const isLeftEmpty = !this.isDirectChildSelected() && modelQueries.isEditorEmpty(data.data);
    // The margins are left out for an empty limit without the caret, since they would keep room
    // for it even with nothing inside.
    const area = {
      ...data,
      ...(!isLeftEmpty && margins),
      className: classNames(key, isLeftEmpty && "left-empty"),
      fontSizeRatio: this.getComputedFontSizeRatio() * smallRatio,
    };
    if (!this.isLimitKind()) return <SmallArea {...area} />;
    // As wide as the operator, so that an empty limit is centred too
    return (
      <ElementArea
        {...area}
        stripInfo={this.getMergedStripInfoWithProps(key === "from" ? { stripDown: true } : {})}
        noSpacingRule
      />
    );
  }

  private renderSign(family: MathFontFamilyRecord): ReactNode {
    const { elements, text } = this.props.data;
    // When this gives no glyph, the sign is set as text in the raw family of the font, and only
    // then does `renderBelowSign` take part.
    const glyph = displayOperatorElement(
      family,
      text,
      this.getMathFontSizePixel(),
      this.isInlineMode(),
    );
    // Set only when the font record asks for it and a limit exists; with `undefined` React leaves
    // the attribute out altogether.
    const hasDrawnLimits = family.svg?.includeLimitBounds && (elements.from || elements.to);
    return (
      <symbol
        className={classNames(this.getSymbolClassName(), glyph && "drawn")}
        data-math-source-limits={hasDrawnLimits ? "true" : undefined}
      >
        {glyph ?? (
          <span style={{ fontFamily: mathFontTables.mathFontFamilyFromKey("raw", family.id) }}>
            {this.getSymbol()}
            {this.renderBelowSign()}
          </span>
        )}
      </symbol>
    );
  }

  /** Limits can be added to a plain sign, and moved beside the sign or over and under it. */
  private renderSettings(): ReactNode {
    if (!this.isDirectSelectedNoSelectionMode() || !this.getMtFuncs().allowEdit()) return null;
    const { data, onDataChanged } = this.props;
    const isPlain = !data.elements.from && !data.elements.to;
    // A plain sign has no area that could hold the caret, so this condition applies only once
    // there are limits.
    if (!isPlain && !this.isDirectChildSelected()) return null;
    // The second button stores the opposite of the effective placement. From then on the block has
    // an explicit value and no longer follows the default of its class.
    return isPlain ? (
      <AddButton
        title="Add limits"
        zoom={this.getDzContainer()}
        onPress={() => {
          const [from, to] = [modelFactory.createEmptyEditor(), modelFactory.createEmptyEditor()];
          // The data goes first, because it brings the `from` area into being that the caret then
          // moves to.
          onDataChanged({ ...data, elements: { ...data.elements, from, to } });
          this.selectElement("from");
        }}
      />
    ) : (
      <SettingButton
        title={this.isLimitKind() ? "Limits beside the sign" : "Limits over and under the sign"}
        zoom={this.getDzContainer()}
        onPress={() => onDataChanged({ ...data, isLimitKind: !this.isLimitKind() })}
      />
    );
  }

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const family = getMathFontFamily(this.context.baseMathModeFontFamily);
    const { lowerLeft, upperLeft } = this.getLimitMargins(family);
    // Converted to the em of the limits, like the margins above. A zero offset is falsy and sets
    // no property, which is the case for limits over and under the sign.
    return {
      ...super.getCompositeBlockStyle(),
      ...(upperLeft && { "--upper-left": `${upperLeft / smallRatio}em` }),
      ...(lowerLeft && { "--lower-left": `${lowerLeft / smallRatio}em` }),
    };
  }
}
