// Words inside mathematics that the user types: text, names of operators, LaTeX source.
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { layoutConstants } from "../../editor-view/layoutConstants.ts";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import { SettingsPanel } from "../../editor-view/SettingsPanel.tsx";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { ElementArea } from "../ElementArea.tsx";
import "../elements.ts";
import "../operators/names.css";
import "./textAreas.css";

const { rawLatexSymbolElementName, textSymbolElementName } = layoutConstants;

/** In the document's text font. */
abstract class TextAreaView<B extends CompositeBlock> extends CompositeBlockView<B> {
  /**
   * The base font is a key and must be looked up to get a CSS family. The size follows the
   * nesting: a base of 20 with a ratio of 0.5 gives 10, and without a ratio the base stays. The
   * explicit normal style keeps an inherited slant away from the words.
   */
  protected getTextStyle(): CSSProperties {
    const font = this.getMtFuncs().getBaseTextModeFont();
    return {
      fontFamily: mathFontTables.textFontFamilyFromKey(font),
      fontSize: this.context.fontSizeBase * (this.props.fontSizeRatio ?? 1),
      fontStyle: "normal",
    };
  }
}

export class NormalText extends TextAreaView<CompositeBlock> {
  /**
   * getClassName builds on this name, so a change here reaches both the container and its full
   * class list.
   */
  protected override readonly containerClassName = "normal-text";

  /** Brackets around words are as high as around letters. */
  protected override getClassName = (): string => `${this.containerClassName} ig-ex-br`;

  protected override renderComponent(): ReactNode {
    return (
      <EditArea
        {...this.buildMetaDataFromName(textSymbolElementName)}
        style={this.getTextStyle()}
        borderIfEmpty
        noAreaContainer
        renderAsPlainText
      />
    );
  }
}

export class OperatorName extends CompositeBlockView {
  protected override readonly containerClassName = "operator-name";

  /**
   * Measures the area of the value alone and not the whole composite. As long as that area isn't
   * in the DOM there is nothing to measure, and the empty result of the lookup is passed on.
   */
  override getEditContentTopBottom() {
    const area = this.getEditorDomByKey("value");
    return area && this.getElementRect(area);
  }
  /**
   * Rests on the measurement above and gives nothing when that does, so a caller must be ready for
   * a missing result.
   */
  override getPowerIndexInfo() {
    const rect = this.getEditContentTopBottom();
    return rect && { rect, shouldConsiderAsChar: true };
  }

  /**
   * Style and weight are set inline to keep the name upright, whatever the surrounding mathematics
   * uses. The family is the "raw" variant of the base mathematics font.
   */
  protected override renderComponent(): ReactNode {
    const family = this.context.baseMathModeFontFamily;
    return (
      <span
        className={classNames("name", this.props.customDataStr)}
        style={{
          fontFamily: mathFontTables.mathFontFamilyFromKey("raw", family),
          fontStyle: "normal",
          fontWeight: "normal",
        }}
      >
        <ElementArea {...this.buildMetaDataFromName("value")} noSpacingRule />
      </span>
    );
  }
}

/** A value in blackboard-bold letters. */
export class Mathbb extends CompositeBlockView {
  protected override readonly containerClassName = "math-xx";

  protected override renderComponent(): ReactNode {
    // The style key is the same "\\mathbb" that the definition's toModel puts on single blocks as
    // mathType; both have to change together, or the letters would look different by the way they
    // came in.
    const family = this.context.baseMathModeFontFamily;
    return (
      <span style={blockStyles.basicMathStyle("\\mathbb", family)}>
        <ElementArea {...this.buildMetaDataFromName("value")} />
      </span>
    );
  }
}

export interface RawLatexBlock extends CompositeBlock {
  /** Written in place of the element, when there is one. */
  readonly rawLatex?: string | undefined;
}

export class RawLatex extends TextAreaView<RawLatexBlock> {
  protected override readonly containerClassName = "raw-latex";

  protected override renderComponent(): ReactNode {
    // Must run before the area below is bound to the current name, otherwise an old block would
    // show no source. It writes into the block during rendering, which is harmless to repeat: the
    // second time there is no old element left.
    moveOldElement(this.props.data);
    return (
      <>
        <EditArea
          {...this.buildMetaDataFromName(rawLatexSymbolElementName)}
          style={this.getTextStyle()}
          borderIfEmpty
          isTextMode
        />
        {this.isDirectChildSelected() && this.getMtFuncs().allowEdit() && this.renderSettings()}
      </>
    );
  }

  /**
   * The field shows an empty string while no override is set, which keeps the textarea controlled
   * from the start. Typing hands a copy of the block to onDataChanged and leaves the block in the
   * props as it is.
   */
  private renderSettings(): ReactNode {
    const { data, onDataChanged } = this.props;
    const zoom = this.getDzContainer();
    return (
      <SettingsBulb
        appliedDzContainer={zoom}
        reversedScaleDZOrigin="right bottom"
        style={{ top: -20, left: -20 }}
        smaller
        closeOnClickOutside
      >
        <SettingsPanel zoom={zoom} origin="left top">
          <label>
            Latex:
            <textarea
              value={data.rawLatex ?? ""}
              onChange={({ currentTarget }) =>
                onDataChanged({ ...data, rawLatex: currentTarget.value }, { focusAcquired: true })
              }
            />
          </label>
        </SettingsPanel>
      </SettingsBulb>
    );
  }
}

/** Old documents hold the source under the name of plain text. It moves in place, as a repair does,
 * so that the caret and all writers know only one name. */
export function moveOldElement(block: CompositeBlock): void {
  // Splits off the old element; the rest is a new record, so the existing one isn't touched yet.
  const { [textSymbolElementName]: old, ...elements } = block.elements;
  // Blocks already moved end here without a write, which is why the view and the writers can call
  // this each time.
  if (!old) return;
  // When both names are filled, the current one wins and the old element is dropped. With only the
  // old one, the same editor goes under the current name, so its content and ids stay.
  const moved = elements[rawLatexSymbolElementName]
    ? elements
    : { ...elements, [rawLatexSymbolElementName]: old };
  // The cast lifts the readonly mark. The block itself stays the same object, so whoever holds it
  // sees the move at once.
  (block as { elements: CompositeBlock["elements"] }).elements = moved;
}

export class NotFoundSymbol extends CompositeBlockView {
  protected override renderComponent = (): ReactNode => <span style={{ color: "red" }}>?</span>;
}
