/*
 * Shows the tag of an equation, lets the user edit it, and keeps it fitted to the equation. The
 * tag's data comes in as tagInfo and every change goes out through onTagInfoChanged, so the
 * component's own state is just which dialog is open. Numbered looks the number up and calls
 * renderTag with it. Once the tag's element is there, observers on its parent have tagPlacement
 * fit it again through the batch updater, until the element goes away.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import type {
  FixedContextHandler,
  MathTypeFuncs,
  TaggablePlace,
  ViewElement,
} from "../../editor-view/types.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import type { FindNumber } from "../../model/numbering/documentNumbers.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { BlockStyle, TagInfo } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { actAsButton } from "../../ui/controls/pressOrKey.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { Numbered } from "../numbering/Numbered.tsx";
import { DocumentMathTagsDialog } from "./DocumentMathTagsDialog.tsx";
import "./equationTags.css";
import { TagNumberingSettings } from "./TagNumberingSettings.tsx";
import { tagPlacement } from "./tagPlacement.ts";

interface LineTagProps extends TaggablePlace {
  readonly fixedContextHandler: FixedContextHandler;
}

interface LineTagState {
  /**
   * One value for both dialogs, so they can't be open together: asking for the document's settings
   * replaces those of the tag.
   */
  readonly dialog: "tag" | "document" | undefined;
}

/**
 * A change in a prop that isn't listed here doesn't redraw the tag. Whoever makes render depend on
 * a further prop must add it.
 */
const redrawProps = ["tagInfo", "isSelected", "tagPosition", "fontSizeRatio"] as const;

/**
 * The number at the right of an equation. Where there is none it offers to switch one on, as long
 * as the caret is in the equation. Only the model holds the tag; its number is never stored.
 */
export class LineTag extends Component<LineTagProps, LineTagState> {
  override state: LineTagState = { dialog: undefined };
  /**
   * Not private, as code that gets at this instance through componentInstance on the element can
   * read it.
   */
  willComponentUnmount = false;
  /**
   * Ends the observers of the current element; undefined while there is none.
   */
  private stopFollowing: (() => void) | undefined;

  private isShown(): boolean {
    return tagInfoVisibility.shouldShowTagInfoBy(this.props.tagInfo);
  }

  private getMtFuncs(): MathTypeFuncs {
    return this.props.fixedContextHandler.getMtFuncs();
  }

  /**
   * Each setState makes a new state object, so comparing the objects is enough. tagInfo is
   * compared by identity too: one altered in place would not be noticed.
   */
  override shouldComponentUpdate(next: LineTagProps, nextState: LineTagState): boolean {
    return nextState !== this.state || redrawProps.some((name) => next[name] !== this.props[name]);
  }

  override componentWillUnmount(): void {
    this.willComponentUnmount = true;
  }

  /**
   * React calls this with the element on mounting and with null on removal. As a field it stays
   * the same function, so a redraw doesn't tear the observers down and set them up again.
   */
  private readonly setElement = (element: (HTMLElement & ViewElement) | null): void => {
    this.stopFollowing?.();
    this.stopFollowing = undefined;
    if (!element) return;
    element.componentInstance = this;
    // React has put the element into the document by now, so its parent can be observed.
    this.stopFollowing = this.followEquation(element, element.parentElement as HTMLElement);
  };

  /** When the equation or the width of the page changes, the number isn't drawn anew. */
  private followEquation(tag: HTMLElement, equation: HTMLElement): () => void {
    const fit = () => tagPlacement.fit(tag);
    // Both observers only queue the fitting at the end of the batch, with this component as the
    // second argument.
    const fitLater = () => this.props.fixedContextHandler.getBatchUpdater().pushToEnd(fit, this);
    const changes = new MutationObserver(fitLater);
    // The tag is inside the observed element, so a new number triggers a fit as well. Attributes
    // aren't observed; a change of style alone doesn't come through here.
    changes.observe(equation, { characterData: true, childList: true, subtree: true });
    // It also reports the first size.
    const sizes = new ResizeObserver(fitLater);
    sizes.observe(equation);
    // The observers stop before the placement is cleared from the equation.
    return () => {
      changes.disconnect();
      sizes.disconnect();
      tagPlacement.clear(equation);
    };
  }

  private readonly press = (): void => {
    if (!this.getMtFuncs().allowEdit()) return;
    // A visible tag opens its settings. Otherwise automatic numbering is switched on, with
    // whatever else tagInfo holds kept.
    if (this.isShown()) this.setState({ dialog: "tag" });
    else this.apply({ ...this.props.tagInfo, type: "auto" });
  };

  /**
   * Every change to the tag ends up here. A tag that would not be shown is removed from the model
   * by passing undefined.
   */
  private readonly apply = (tagInfo: TagInfo): void => {
    const isShown = tagInfoVisibility.shouldShowTagInfoBy(tagInfo);
    // An existing id is kept, so what refers to the tag still finds it; a tag gets a new id only
    // if it has none.
    const tagId = tagInfo.tagId ?? idGenerator.nextTagId();
    this.props.onTagInfoChanged(isShown ? { ...tagInfo, tagId } : undefined);
  };

  override render(): ReactNode {
    const { isSelected, tagInfo } = this.props;
    if (this.isShown()) {
      // The number is looked up by the tagInfo object first and by its id second. If neither is
      // known, renderTag gets no number and falls back on getStoredText.
      const find = (findNumber: FindNumber) =>
        findNumber("equations", tagInfo) ?? findNumber("equations", tagInfo?.tagId);
      return <Numbered find={find}>{this.renderTag}</Numbered>;
    }
    // Without the caret in the equation, or in a document that can't be edited, there is nothing
    // to offer.
    if (!isSelected || !this.getMtFuncs().allowEdit()) return null;
    return (
      <ref-tag className="empty-line-tag no-print" {...actAsButton(this.press)}>
        <span title="Number this equation">(...)</span>
      </ref-tag>
    );
  }

  private readonly renderTag = (number: string | undefined): ReactNode => {
    // isSelected sets tabIndex, so the Tab key reaches the tag only while its equation is
    // selected. It is written after the props of actAsButton so that it wins over theirs.
    const { isSelected, tagInfo, tagPosition } = this.props;
    const { dialog } = this.state;
    return (
      <ref-tag
        ref={this.setElement}
        className={classNames(
          "line-tag",
          tagInfo?.type === "auto" && "automatic",
          tagInfo?.type === "reset" && "reset",
          dialog && "active",
        )}
        data-tag-position={tagPosition}
        data-tag-id={tagInfo?.tagId}
        style={this.getStyle()}
        {...actAsButton(this.press)}
        tabIndex={isSelected ? 0 : -1}
      >
        <span>{number ?? this.getStoredText()}</span>
        {dialog === "tag" && this.renderSettings()}
        {dialog === "document" && this.renderDocumentSettings()}
      </ref-tag>
    );
  };

  /** Where the document doesn't count it, as in a list of equations. */
  private getStoredText(): string {
    // A custom tag named "A" gives "(A)" and one without a name "(?)". A reset to 5 gives "(5)",
    // or "(1)" if no number is set. An automatic tag gives an empty text, as its number comes from
    // counting alone.
    const { resetNumber = 1, tagName, type } = this.props.tagInfo ?? {};
    if (type === "custom" || type === "custom-in") return `(${tagName || "?"})`;
    return type === "reset" ? `(${resetNumber})` : "";
  }

  /**
   * The text mode font and size come first so that the block style can overwrite them. A base size
   * of 20 with a ratio of 0.5 gives 10; without a ratio it stays 20.
   */
  private getStyle(): CSSProperties {
    const funcs = this.getMtFuncs();
    const family = funcs.getbaseMathModeFontFamily();
    return {
      fontFamily: mathFontTables.textFontFamilyFromKey(funcs.getBaseTextModeFont()),
      fontSize: funcs.getBaseTextModeFontSize() * (this.props.fontSizeRatio ?? 1),
      ...(blockStyles.getHtmlFromBlockStyle(
        this.getBlockStyle(),
        true,
        undefined,
        family,
      ) as CSSProperties),
    };
  }

  private getDocumentStyle = (): BlockStyle =>
    this.getMtFuncs().getPageSettings().mathTags?.blockStyle ?? {};
  /**
   * Combines the tag's own style with the document's. The settings dialog gets this result and
   * also the document's style by itself.
   */
  private getBlockStyle = (): BlockStyle =>
    blockStyles.mergeStyle(this.props.tagInfo?.style, this.getDocumentStyle()) ?? {};

  private readonly closeDialog = (): void => this.setState({ dialog: undefined });

  private renderSettings(): ReactNode {
    return (
      <TagNumberingSettings
        tagInfo={this.props.tagInfo ?? {}}
        resolvedStyle={this.getBlockStyle()}
        ancestorStyle={this.getDocumentStyle()}
        requestPickerSettings={this.getMtFuncs().requestColorPickerSettings}
        onOk={(tagInfo) => {
          // The dialog is closed before the change goes out, here as in the document's settings.
          this.closeDialog();
          this.apply(tagInfo);
        }}
        onClose={this.closeDialog}
        onRequestDocTags={() => this.setState({ dialog: "document" })}
      />
    );
  }

  private renderDocumentSettings(): ReactNode {
    const funcs = this.getMtFuncs();
    return (
      <DocumentMathTagsDialog
        mathTags={funcs.getPageSettings().mathTags ?? {}}
        requestPickerSettings={funcs.requestColorPickerSettings}
        onOk={(mathTags) => {
          this.closeDialog();
          // setMathTags is optional; where it isn't provided, OK just closes the dialog.
          funcs.setMathTags?.(mathTags);
        }}
        onClose={this.closeDialog}
      />
    );
  }
}
