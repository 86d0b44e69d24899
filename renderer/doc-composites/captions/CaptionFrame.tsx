/*
 * Draws the frame around a caption: the prefix with word and number, the text passed in as
 * children, and the buttons to delete, edit or move it. The number isn't worked out here; Numbered
 * looks it up by the id of the block and hands it to the prefix. Changes leave through the
 * callbacks, and the only state is whether the dialog for the prefix is open. The style of the
 * prefix is put together from the caption's own settings, those of its kind and the first line of
 * the text.
 */
import { Component, type CSSProperties, type MouseEvent, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { captionModels } from "../../model/records/captionModels.ts";
import type {
  CaptionInfo,
  CaptionKind,
  CaptionPosition,
  CaptionResolution,
} from "../../model/records/captionRecords.ts";
import type { BlockStyle, CursorRoute, LineModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { BlockActions } from "../BlockActions.tsx";
import { Numbered } from "../numbering/Numbered.tsx";
import { CaptionPrefixCustomDialog } from "./CaptionPrefixCustomDialog.tsx";
import "./captions.css";

export interface CaptionFrameProps {
  readonly cType: CaptionKind;
  readonly blockId: string;
  readonly captionInfo: CaptionInfo | undefined;
  readonly capPos: CaptionPosition | undefined;
  /** Of the block, nothing while the caret is elsewhere. */
  readonly selected: CursorRoute | undefined;
  /** Of its text. */
  readonly firstLine: LineModel | undefined;
  readonly mainStyle?: CSSProperties | undefined;
  readonly editor: MathTypeFuncs;
  readonly onCaptionPrefixMouseDown: (event: MouseEvent) => void;
  readonly onDeleteCaption: () => void;
  readonly onCaptionPosChange: (position: CaptionPosition) => void;
  readonly onCaptionInfoChange: (info: CaptionInfo) => void;
  /** The edit area of the element "caption", with the class `K-caption` of its kind K. */
  readonly children: ReactNode;
}

interface CaptionFrameState {
  readonly showEditPrefix: boolean;
}

/** The caption of an image, a table or a diagram: its word and number, and the text behind them. */
export class CaptionFrame extends Component<CaptionFrameProps, CaptionFrameState> {
  override state: CaptionFrameState = { showEditPrefix: false };

  /**
   * The space of 10 pixels lies on the side towards the block: under a caption above it, otherwise
   * over the caption, also when capPos is undefined. mainStyle comes later and can replace it. The
   * outline shows while the block has a selection, but the buttons need the caret in the caption
   * itself.
   */
  override render(): ReactNode {
    const { blockId, capPos, children, cType, mainStyle, selected } = this.props;
    const margin = capPos === "above" ? { marginBottom: 10 } : { marginTop: 10 };
    return (
      <div
        data-caption-block-id={blockId}
        className={`role-${cType}-caption-container role-caption-container`}
        style={{ ...margin, ...mainStyle }}
      >
        <span
          className="no-print-outline"
          style={{
            textAlign: this.props.firstLine?.style?.align ?? "left",
            outline: selected && "1px solid lightgray",
          }}
        >
          <Numbered find={(findNumber) => findNumber("captions", blockId)?.resolution}>
            {(resolution) => this.renderPrefix(resolution)}
          </Numbered>
          {children}
          {selected?.key === "caption" && this.renderActions()}
          {this.state.showEditPrefix && this.renderDialog()}
        </span>
      </div>
    );
  }

  /**
   * Until a number is found the prefix uses the name of the kind and 1, so a kind named "Figure"
   * shows "Figure 1:". A resolution of another type than "auto" brings its finished text; if that
   * is empty, the colon is left out too.
   */
  private renderPrefix(resolution: CaptionResolution | undefined): ReactNode {
    const { cType, editor, onCaptionPrefixMouseDown } = this.props;
    const resolved =
      !resolution || resolution.type === "missing"
        ? ({ type: "auto", prefix: editor.getCaptionInfo(cType).name, count: "1" } as const)
        : resolution;
    return (
      <span
        className={`role-${cType}-caption-prefix`}
        style={this.getPrefixStyle()}
        onMouseDown={onCaptionPrefixMouseDown}
      >
        {resolved.type === "auto" ? (
          <>
            <span className={`role-${cType}-caption-name`}>{resolved.prefix}</span>
            <span className={`role-${cType}-caption-number`}> {resolved.count}</span>
            <span>:</span>
          </>
        ) : (
          resolved.prefixResolved && (
            <>
              <span>{resolved.prefixResolved}</span>
              <span>:</span>
            </>
          )
        )}
      </span>
    );
  }

  /**
   * Only colour, bold, italic and decoration are taken from the merged style. The typeface comes
   * from the first line of the text, so that the prefix matches the words behind it. The four
   * chosen values are spread last and win over it.
   */
  private getPrefixStyle(): CSSProperties {
    const style = this.getKindStyle();
    const { color, isBold, isItalic, textDecoration } =
      blockStyles.mergeStyle(this.props.captionInfo?.textStyle, style) ?? {};
    const shown = { color, isBold, isItalic, textDecoration };
    return {
      ...blockStyles.getSharedTypeface(this.props.firstLine),
      ...blockStyles.getHtmlFromBlockStyle(shown, true),
    } as CSSProperties;
  }

  /**
   * Both the prefix and the dialog take the style from here, so the dialog starts from what the
   * page shows.
   */
  private getKindStyle = (): BlockStyle =>
    this.props.editor.getCaptionInfo(this.props.cType).textStyle ?? captionModels.defaultPsStyle;

  /**
   * Only "above" counts as above. A caption without a position is treated as below, so its button
   * offers to move it above.
   */
  private renderActions(): ReactNode {
    const { capPos, onCaptionPosChange, onDeleteCaption } = this.props;
    const isAbove = capPos === "above";
    return (
      <BlockActions
        // Another function each time, so that it looks again whenever the caption has changed.
        elementRef={(buttons) => keepOnPage(buttons)}
        actions={[
          { icon: "close", title: "Delete caption", onPress: onDeleteCaption },
          {
            icon: "edit",
            title: "Edit caption prefix",
            onPress: () => this.setState({ showEditPrefix: true }),
          },
          {
            icon: isAbove ? "double-down" : "double-up",
            title: isAbove ? "Move caption below" : "Move caption above",
            onPress: () => onCaptionPosChange(isAbove ? "below" : "above"),
          },
        ]}
      />
    );
  }

  /**
   * The dialog is mounted only while it is open, so it starts from the current captionInfo each
   * time. OK and the way to the document's settings both close it before they call the editor.
   */
  private renderDialog(): ReactNode {
    const { captionInfo, editor, onCaptionInfoChange } = this.props;
    const close = () => this.setState({ showEditPrefix: false });
    return (
      <CaptionPrefixCustomDialog
        captionInfo={captionInfo}
        kindStyle={this.getKindStyle()}
        requestPickerSettings={editor.requestColorPickerSettings}
        onOk={(info) => {
          close();
          onCaptionInfoChange(info);
        }}
        onCancel={close}
        onEditDocumentCaptions={() => {
          close();
          editor.requestCaptionSettings();
        }}
      />
    );
  }
}

/** The buttons stand beside the caption, but below one that leaves no room there. */
function keepOnPage(buttons: HTMLElement | null): void {
  const line = buttons?.closest(".role-caption-container");
  if (!buttons || !line) return;
  // The class has to go before measuring, because the test is about the place beside the caption.
  // Measured with "below" still set, the buttons could seem to fit and would change places at each
  // render.
  buttons.classList.remove("below");
  // With the caption's left edge at 40 and the buttons starting at 25, they stick out and go
  // below; starting at 40 or more, they stay.
  const isOut = buttons.getBoundingClientRect().left < line.getBoundingClientRect().left;
  buttons.classList.toggle("below", isOut);
}
