/*
 * Draws a numbered text in a border and runs the settings dialog that belongs to it. Numbered asks
 * findText for the text and passes it to the render function; when it reports a change, tellWidth
 * lets the surroundings measure again. Subclasses supply the text, the data attributes, the
 * actions for the selected state and the dialog, while showDialog here decides whether that dialog
 * is drawn.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { widthChangeNotifier } from "../../editor-view/editor/widthChangeNotifier.ts";
import type { FindNumber } from "../../model/numbering/documentNumbers.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { fontSizeResolver } from "../../model/styles/fontSizeResolver.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { Numbered } from "../numbering/Numbered.tsx";
import "./anchors.css";
import type { AnchorBlock } from "../../model/records/anchorRecords.ts";

export interface AnchorViewState {
  readonly showDialog: boolean;
}

/** What anchors and their references have in common: a short text with a number. */
export abstract class AnchorView extends CompositeBlockView<AnchorBlock, AnchorViewState> {
  override state: AnchorViewState = { showDialog: false };
  /**
   * Also serves as the class name, through getClassName, so styles depend on these two values.
   */
  protected abstract readonly symbolType: "anchor-tag" | "anchor-tag-ref";

  protected abstract findText(findNumber: FindNumber): string;
  protected abstract renderDialog(): ReactNode;
  protected abstract renderSelectedActions(): ReactNode;
  /** Printing and the export to HTML find their way by them. */
  protected abstract getDataAttributes(): Readonly<Record<`data-${string}`, string | undefined>>;

  /** What stands around the text in a formula has measured the old one. */
  private readonly tellWidth = (): void => {
    const { compositeBlock } = this;
    // In running text no formula has to be told, and before the block is rendered there is no
    // element to start from.
    if (this.isInText() || !compositeBlock) return;
    const tell = () => widthChangeNotifier.notifyWidthChangeToAncestor(compositeBlock);
    // The notice goes through the batch updater instead of being sent from within the callback of
    // Numbered.
    this.getMtFuncs()
      .getBatchUpdater()
      .push(tell, this as object, true);
  };

  protected isInText = (): boolean =>
    Boolean(this.props.isRootLine || this.props.isLineParentTextMode);

  // Lifecycle

  override componentDidMount(): void {
    // The base class finishes its own mounting before the settings may open.
    super.componentDidMount();
    if (this.opensWithSettings()) this.openSettings();
  }

  // Settings

  protected readonly openSettings = (): void => this.setState({ showDialog: true });
  protected readonly closeSettings = (): void => {
    this.keepInsertion();
    this.setState({ showDialog: false });
  };
  /**
   * Cancelling runs through closeSettings too, so takeBackInsertion has to come first:
   * keepInsertion is called right after it.
   */
  protected readonly cancelSettings = (): void => {
    this.takeBackInsertion();
    this.closeSettings();
  };

  // Rendering

  protected override getClassName = (): string => this.symbolType;

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const { data, textDecoration } = this.props;
    // The text mode font is set only inside a formula and only if the settings ask for it;
    // otherwise the style of the base class holds.
    if (!data.refSettings?.useTextModeFont || this.isInText()) {
      return super.getCompositeBlockStyle();
    }
    const { getBaseTextModeFont, getBaseTextModeFontSize } = this.getMtFuncs();
    // The base font is only a fallback, as a fontName in the block's own style overwrites it.
    const style = { fontName: getBaseTextModeFont(), ...data.style };
    // fontSize comes after the spread so that the size resolved against the text mode base size
    // replaces the one from the block style.
    return {
      ...(blockStyles.getHtmlFromBlockStyle(style, false, textDecoration) as CSSProperties),
      fontSize: fontSizeResolver.getAbsoluteFontSize(style.fontSize, getBaseTextModeFontSize()),
    };
  }

  protected override renderComponent(): ReactNode {
    return (
      <>
        <Numbered find={(findNumber) => this.findText(findNumber)} onChanged={this.tellWidth}>
          {(text) => (
            <div
              className={classNames("anchor-tag-border no-border-on-print", !text && "empty")}
              {...this.getDataAttributes()}
            >
              <span>{text}</span>
            </div>
          )}
        </Numbered>
        {this.isSelected() && this.renderSelectedActions()}
        {this.state.showDialog && this.renderDialog()}
      </>
    );
  }
}
