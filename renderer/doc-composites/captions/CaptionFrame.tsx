import { Component, type CSSProperties, type MouseEvent, type ReactNode } from "react";
import type { CaptionKind, MathTypeFuncs, ViewElement } from "../../editor-view/types.ts";
import { captionModels } from "../../model/records/captionModels.ts";
import {
  type CaptionInfo,
  type CaptionPosition,
  type CaptionResolution,
  isSameResolution,
} from "../../model/records/captionRecords.ts";
import type { BlockStyle, CursorRoute } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { BlockActions } from "../BlockActions.tsx";
import { CaptionPrefixCustomDialog } from "./CaptionPrefixCustomDialog.tsx";
import type { NumberedCaption } from "./captionPrefixBuilder.ts";
import "./captions.css";

export interface CaptionFrameProps {
  readonly cType: CaptionKind;
  readonly blockId: string;
  /** The word of the kind, such as "Figure", and its style. */
  readonly captionPrefix: string;
  readonly psTextStyle: BlockStyle | undefined;
  readonly captionInfo: CaptionInfo | undefined;
  readonly capPos: CaptionPosition | undefined;
  /** Of the block, nothing while the caret is elsewhere. */
  readonly selected: CursorRoute | undefined;
  readonly textAlignFirstLine: CSSProperties["textAlign"];
  readonly mainStyle?: CSSProperties | undefined;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly notifyCaptionNumbering: MathTypeFuncs["notifyCaptionNumbering"];
  readonly onCaptionPrefixMouseDown: (event: MouseEvent) => void;
  readonly onDeleteCaption: () => void;
  /** The captions of the whole document are to be configured. */
  readonly onEditCaptionPrefix: () => void;
  readonly onCaptionPosChange: (position: CaptionPosition) => void;
  readonly onCaptionInfoChange: (info: CaptionInfo) => void;
  /** The edit area of the element "caption", with the class `K-caption` of its kind K. */
  readonly children: ReactNode;
}

interface CaptionFrameState {
  readonly resolved: CaptionResolution | undefined;
  readonly psTextStyle: BlockStyle | undefined;
  readonly showEditPrefix: boolean;
}

/**
 * The caption of an image, a table or a diagram: its word and number, and the text behind them. The
 * numbering pass finds it by the class of its element and hands it the number.
 */
export class CaptionFrame
  extends Component<CaptionFrameProps, CaptionFrameState>
  implements NumberedCaption
{
  override state: CaptionFrameState = {
    resolved: undefined,
    psTextStyle: this.props.psTextStyle,
    showEditPrefix: false,
  };

  getInfo = () => [this.props.captionInfo, this.props.blockId, this.props.cType] as const;

  setResolve(resolved: CaptionResolution, psTextStyle: BlockStyle | undefined): void {
    const { state } = this;
    if (state.psTextStyle === psTextStyle && isSameResolution(state.resolved, resolved)) return;
    this.setState({ resolved, psTextStyle });
  }

  override componentDidMount(): void {
    this.notify();
  }

  override componentDidUpdate(previous: CaptionFrameProps): void {
    if (previous.captionInfo !== this.props.captionInfo) this.notify();
  }

  override componentWillUnmount(): void {
    this.notify();
  }

  private notify(): void {
    this.props.notifyCaptionNumbering("notify", this.props.cType);
  }

  private readonly setContainer = (element: ViewElement | null): void => {
    if (element) element.componentInstance = this;
  };

  override render(): ReactNode {
    const { blockId, capPos, children, cType, mainStyle, selected } = this.props;
    const margin = capPos === "above" ? { marginBottom: 10 } : { marginTop: 10 };
    return (
      <div
        ref={this.setContainer}
        data-caption-block-id={blockId}
        className={`role-${cType}-caption-container role-caption-container`}
        style={{ ...margin, ...mainStyle }}
      >
        <span
          className="no-print-outline"
          style={{
            textAlign: this.props.textAlignFirstLine,
            outline: selected && "1px solid lightgray",
          }}
        >
          {this.renderPrefix()}
          {children}
          {selected?.key === "caption" && this.renderActions()}
          {this.state.showEditPrefix && this.renderDialog()}
        </span>
      </div>
    );
  }

  private renderPrefix(): ReactNode {
    const { captionPrefix, cType, onCaptionPrefixMouseDown } = this.props;
    let { resolved } = this.state;
    if (!resolved || resolved.type === "missing") {
      resolved = { type: "auto", prefix: captionPrefix, count: "1" };
    }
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

  private getPrefixStyle(): CSSProperties {
    const style = this.getKindStyle();
    const { color, isBold, isItalic, textDecoration } =
      blockStyles.mergeStyle(this.props.captionInfo?.textStyle, style) ?? {};
    const shown = { color, isBold, isItalic, textDecoration };
    return { ...(blockStyles.getHtmlFromBlockStyle(shown, true) as CSSProperties) };
  }

  private getKindStyle = (): BlockStyle => this.state.psTextStyle ?? captionModels.defaultPsStyle;

  private renderActions(): ReactNode {
    const { capPos, onCaptionPosChange, onDeleteCaption } = this.props;
    const isAbove = capPos === "above";
    return (
      <BlockActions
        style={{ left: -74, top: 0 }}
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

  private renderDialog(): ReactNode {
    const { captionInfo, onCaptionInfoChange, onEditCaptionPrefix } = this.props;
    const close = () => this.setState({ showEditPrefix: false });
    return (
      <CaptionPrefixCustomDialog
        captionInfo={captionInfo}
        kindStyle={this.getKindStyle()}
        requestPickerSettings={this.props.requestPickerSettings}
        onOk={(info) => {
          close();
          onCaptionInfoChange(info);
        }}
        onCancel={close}
        onEditDocumentCaptions={() => {
          close();
          onEditCaptionPrefix();
        }}
      />
    );
  }
}
