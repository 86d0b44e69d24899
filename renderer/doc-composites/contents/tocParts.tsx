/*
 * Draws the pieces of an entry in a table of contents: the prefix, the marked item in the text,
 * the page number and the dotted leader. The first two carry data attributes with the ids that tie
 * an entry to its target. The page number and the dots are filled in from outside React, so their
 * views render only a span or nothing. The leader draws again after each render and whenever its
 * line changes size.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import { scheduler } from "../../model/environment/scheduler.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { DottedLeader } from "./DottedLeader.ts";
import type { PrefixBlock, TocPageNumberBlock } from "./tocRecords.ts";
import "./tableOfContents.css";

/** Printing finds by its attribute what the entry leads to. */
export class PrefixBlockView extends CompositeBlockView<PrefixBlock> {
  protected override readonly containerClassName = "prefix-block";
  protected override readonly ignoreLtrDirection = true;

  protected override renderComponent(): ReactNode {
    const { captionBlockId, extraStyles, lineId, prefixText, tocBlockId } = this.props.data;
    // A caption id wins over an item id, and the line id is used when neither is set. An item
    // entry shows no prefix text, but its span stays to carry the attribute.
    const target = captionBlockId
      ? { "data-caption-block-id": captionBlockId }
      : tocBlockId
        ? { "data-toc-block-id": tocBlockId }
        : { "data-line-id": lineId };
    const width = extraStyles?.widthEm;
    return (
      <span {...target} style={width ? { width: `${width}em` } : undefined}>
        {tocBlockId && !captionBlockId ? null : prefixText}
      </span>
    );
  }
}

export class TableOfContentItem extends CompositeBlockView {
  protected override readonly containerClassName = "toc-item-symbol";

  protected override renderComponent(): ReactNode {
    return (
      <span data-toc-block-id={this.props.data.id}>
        <EditArea
          {...this.buildMetaDataDirectChildOrEmpty("value")}
          isTextMode
          borderIfEmpty
          textDirection={this.props.textDirection}
        />
      </span>
    );
  }
}

/** Printing writes the number into the inner element. */
export class TocPageNumber extends CompositeBlockView<TocPageNumberBlock> {
  protected override getClassName = (): string | undefined =>
    classNames("toc-page-number-symbol", this.props.data.disabled && "disabled");

  protected override renderComponent(): ReactNode {
    const { disabled, placeholderText } = this.props.data;
    // A disabled number or one without a placeholder renders a single space.
    return <span>{(!disabled && placeholderText) || " "}</span>;
  }
}

/** The dots are drawn into its element, where React has nothing. */
export class TocUnderlinePlaceholder extends CompositeBlockView {
  protected override readonly containerClassName = "toc-underline-placeholder-symbol";
  private readonly sizeObserver = new ResizeObserver(() => this.updateUnderline());

  /** The text before the dots may look different. */
  override shouldComponentUpdate(): boolean {
    // Its own data says nothing about the width left for the dots, so every render of the parent
    // must get through to `afterViewRender`.
    return true;
  }

  protected override afterViewRender(): void {
    scheduler.next(() => this.updateUnderline());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The whole line is watched, since a change of its width changes the room for the dots without
    // a render.
    const line = this.compositeBlock?.closest("line");
    if (line) this.sizeObserver.observe(line);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.sizeObserver.disconnect();
  }

  updateUnderline(): void {
    // A call put off by the scheduler can arrive after the view has gone, when there is no element
    // left to draw into.
    if (this.willComponentUnmount || !this.compositeBlock) return;
    DottedLeader.generate(this.compositeBlock, this.getDzContainer());
  }

  protected override renderComponent = (): ReactNode => null;
}
