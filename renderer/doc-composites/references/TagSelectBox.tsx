/*
 * Draws one row of the list of reference targets: the number, and beside it the content in an edit
 * area that is drawn lazily. Whether a row is highlighted is its own state, but the row doesn't
 * set it itself: TagSelectCursor calls select and deselect on the mounted instance. A click
 * doesn't highlight either; it sends an event carrying the row's model up through the DOM, where
 * TagSelectDialog hears it and takes the model as the chosen target.
 */
import type { CSSProperties, ReactNode } from "react";
import { getEditorLatex } from "../../conversion/writing/editorLatex.ts";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { LazyEditArea } from "../../editor-view/lazy/LazyEditArea.tsx";
import type { ModelMeta } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { SymbolInfo } from "../../symbols/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import "./equationTags.css";
import type { TagSelectBlock } from "./tagSelectModelBuilder.ts";

/** The event by which a pressed row tells the dialog around its editor what it is for. */
export const tagSelectEvent = "tag-select";

/** An equation or a text with its number, in the list that a reference is chosen from. */
export class TagSelectBox extends CompositeBlockView<
  TagSelectBlock,
  { readonly isChosen: boolean }
> {
  override state = { isChosen: false };

  /**
   * Called from outside through componentInstance. The cursor has to deselect the former row
   * itself, because rows know nothing of each other.
   */
  select = (): void => this.setState({ isChosen: true });
  deselect = (): void => this.setState({ isChosen: false });

  override isInlineMode(): boolean {
    return false;
  }

  protected override getClassName(): string | undefined {
    // TagSelectCursor collects the rows by the first class name, so renaming it here alone would
    // leave the cursor without rows.
    return classNames("tvi-tag-select-box-symbol", this.state.isChosen && "chosen");
  }

  protected override getCompositeBlockStyle(): CSSProperties {
    return { ...super.getCompositeBlockStyle(), fontSize: this.getMathFontSizePixel() };
  }

  private readonly onClick = (): void => {
    const { data: detail } = this.props;
    // The event has to bubble, since the listener sits on the list element around the editor and
    // not on the row. Its detail is the block's model itself, which the dialog passes on as a
    // ReferenceTarget.
    this.compositeBlock?.dispatchEvent(new CustomEvent(tagSelectEvent, { bubbles: true, detail }));
  };

  protected override renderComponent(): ReactNode {
    const { command, elements, id, tagText } = this.props.data;
    // The command says what kind of reference the row leads to, and through that how its content
    // is drawn: equations as display mathematics in the math font, everything else as text in the
    // base font size.
    const isEquation = command === "\\tag-ref";
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: the dialog hears the keys
      <div
        id={`tag-select-${id}`}
        role="option"
        aria-label={`${tagText} ${getEditorLatex(elements.value)}`}
        aria-selected={this.state.isChosen}
        tabIndex={-1}
        className="tag-select-row"
        onClick={this.onClick}
      >
        <span className="tag-select-text" style={{ fontSize: this.context.fontSizeBase }}>
          {tagText}
        </span>
        <LazyEditArea
          {...this.buildMetaDataFromName("value")}
          delayEnabled={this.getMtFuncs().shouldUseOpmEditArea()}
          {...(isEquation
            ? {
                className: "math-mode-font",
                style: { ...this.getMathFont(), padding: 5 },
                displayMode: true,
                isFirstMathModeLevel: true,
              }
            : { isTextMode: true, style: { padding: 5, fontSize: this.context.fontSizeBase } })}
        />
      </div>
    );
  }
}

export class TagSelectBoxSc extends CustomSymbolComponent {
  getSymbol = (): string => "ref";
  getViewComponent = () => TagSelectBox as never;
  /**
   * This text is the row's own block type. It differs from data.command, which names the reference
   * that a choice inserts.
   */
  override getModelMeta = (): ModelMeta => ({ text: "\\tvi-tag-ref", elements: {} });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\tvi-tag-ref"],
      symbol: "ref",
      insertInTextModeOnly: true,
      isHidden: true,
    });
  /**
   * Rows contribute nothing to written LaTeX.
   */
  toLatex = (): string => "";
}
