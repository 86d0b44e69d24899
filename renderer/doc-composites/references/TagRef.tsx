/*
 * Draws a reference to an equation's tag and registers the symbol that creates it. The symbol
 * turns the tagId it is inserted with into the block's refTagId, and the view uses that id to find
 * the tag and to mark its own element. The text comes from outside, through the numbering of the
 * page, and a question mark stands in until there is one. LaTeX is written by equationLatex.
 */
import type { CSSProperties, ReactNode } from "react";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, SymbolInfo } from "../../symbols/types.ts";
import "../elements.ts";
import { equationLatex } from "../../math-composites/grids/equationLatex.ts";
import { ReferenceView } from "./ReferenceView.tsx";

/** The number of an equation, as its tag shows it. */
class TagRef extends ReferenceView {
  protected override readonly containerClassName = "tag-ref";
  protected override readonly showSelectedEvenNotDescendant = true;

  protected override getCompositeBlockStyle(): CSSProperties {
    const { mathTagRefs } = this.getMtFuncs().getPageSettings();
    // The reference has its own style merged with the document's style for references, which may
    // be missing.
    const style = blockStyles.mergeStyle(this.props.data.style, mathTagRefs?.blockStyle);
    const css = blockStyles.getHtmlFromBlockStyle(style, true) as CSSProperties;
    // Compares the finished CSS value with the exact word, so a green written in another way, such
    // as "#008000", keeps its color in dark mode as well.
    const { fixedContextHandler } = this.context;
    // The default is hard to read on a dark page.
    const isDim = css.color === "green" && fixedContextHandler.isDarkMode();
    return isDim ? { ...css, color: fixedContextHandler.getMathCursorColor() } : css;
  }

  protected override getTargetSelector(): string | undefined {
    const { refTagId } = this.props.data;
    // Ids are escaped because a quotation mark or a backslash in one would end or distort the
    // quoted value and make the selector invalid. Without an id the result is falsy and no
    // selector is built.
    return refTagId && `ref-tag[data-tag-id="${CSS.escape(refTagId)}"]`;
  }

  /**
   * lineTagNumbering finds references by this element and its class, and then takes the view from
   * the parent element. Another element wrapped around it would hide the reference from numbering.
   */
  protected override renderText(text = "(?)"): ReactNode {
    return (
      <tag-ref-name className="tag-ref-name" ref-tag-id={this.props.data.refTagId}>
        {text}
      </tag-ref-name>
    );
  }
}

export class TagRefSc extends CustomSymbolComponent {
  getSymbol = (): string => "ref";
  getViewComponent = () => TagRef;
  override getModelMeta = (): ModelMeta => ({ text: "\\tag-ref", elements: {} });
  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: ["\\tag-ref"],
      symbol: "ref",
      insertInTextModeOnly: true,
      isHidden: true,
    });

  override getModel(info?: SymbolInfo): CompositeBlock {
    // insertReference passes the chosen id as info.tagId. Without it the block is still made, with
    // refTagId undefined.
    return { ...modelFactory.createComposite("\\tag-ref"), refTagId: info?.tagId };
  }

  toLatex(block: CompositeBlock, options: ConvertOptions): string {
    return equationLatex.writeReference(block, options);
  }
}
