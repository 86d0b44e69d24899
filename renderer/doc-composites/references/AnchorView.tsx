import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { widthChangeNotifier } from "../../editor-view/editor/widthChangeNotifier.ts";
import { lineEditorIdFinder } from "../../editor-view/lines/lineEditorIdFinder.ts";
import type { CompositeViewProps } from "../../editor-view/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { fontSizeResolver } from "../../model/styles/fontSizeResolver.ts";
import { settingsOnMount } from "../../symbols/settingsOnMount.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import "./anchors.css";
import type { AnchorBlock } from "./anchorRecords.ts";

export interface AnchorViewState {
  /** What the anchor pass has found. */
  readonly display?: string | undefined;
  readonly showDialog: boolean;
}

/** What anchors and their references have in common: a short text that the anchor pass gives them. */
export abstract class AnchorView extends CompositeBlockView<AnchorBlock, AnchorViewState> {
  override state: AnchorViewState = { showDialog: false };
  protected abstract readonly symbolType: "anchor-tag" | "anchor-tag-ref";

  protected abstract renderDialog(): ReactNode;
  protected abstract renderSelectedActions(): ReactNode;
  /** Printing and the export to HTML find their way by them. */
  protected abstract getDataAttributes(): Readonly<Record<`data-${string}`, string | undefined>>;

  getResolvedDisplay = (): string =>
    this.state.display ?? this.props.data.refSettings?.display ?? "";

  setDisplayRendered(display: string): void {
    if (this.getResolvedDisplay() === display) return;
    this.setState({ display }, () => {
      if (this.isInText() || this.willComponentUnmount) return;
      const { compositeBlock } = this;
      // What stands around the text has measured the old one.
      this.getMtFuncs()
        .getBatchUpdater()
        .push(
          () => compositeBlock && widthChangeNotifier.notifyWidthChangeToAncestor(compositeBlock),
          this as object,
          true,
        );
    });
  }

  protected isInText = (): boolean =>
    Boolean(this.props.isRootLine || this.props.isLineParentTextMode);

  // Lifecycle

  override componentDidMount(): void {
    super.componentDidMount();
    const blockId = this.props.data.id;
    if (settingsOnMount.take(blockId)) this.openSettings();
    const editor = this.getMtFuncs();
    const type = this.symbolType;
    // At once, or the numbering that follows this change doesn't hear of it.
    editor.registerSymbol({ type, blockId });
    if (this.isInText()) return;
    lineEditorIdFinder.findLineEditorIds(this)?.then((lazyInfo) => {
      if (lazyInfo) editor.registerSymbol({ type, blockId, lazyInfo });
    });
  }

  override componentDidUpdate(
    previous: Readonly<CompositeViewProps<AnchorBlock>>,
    previousState: Readonly<AnchorViewState>,
  ): void {
    super.componentDidUpdate(previous, previousState);
    const { id, refSettings } = this.props.data;
    if (previous.data.refSettings === refSettings) return;
    this.getMtFuncs().registerSymbol({ type: `${this.symbolType}-change`, blockId: id });
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.getMtFuncs().unregisterSymbol(this.symbolType, this.props.data.id);
  }

  // Settings

  protected readonly openSettings = (): void => this.setState({ showDialog: true });
  protected readonly closeSettings = (): void => this.setState({ showDialog: false });

  // Rendering

  protected override getClassName = (): string => this.symbolType;

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const { data, textDecoration } = this.props;
    if (!data.refSettings?.useTextModeFont || this.isInText()) {
      return super.getCompositeBlockStyle();
    }
    const { getBaseTextModeFont, getBaseTextModeFontSize } = this.getMtFuncs();
    const style = { fontName: getBaseTextModeFont(), ...data.style };
    return {
      ...(blockStyles.getHtmlFromBlockStyle(style, false, textDecoration) as CSSProperties),
      fontSize: fontSizeResolver.getAbsoluteFontSize(style.fontSize, getBaseTextModeFontSize()),
    };
  }

  protected override renderComponent(): ReactNode {
    const text = this.getResolvedDisplay();
    return (
      <>
        <div
          className={classNames("anchor-tag-border no-border-on-print", !text && "empty")}
          {...this.getDataAttributes()}
        >
          <span>{text}</span>
        </div>
        {this.isSelected() && this.renderSelectedActions()}
        {this.state.showDialog && this.renderDialog()}
      </>
    );
  }
}
