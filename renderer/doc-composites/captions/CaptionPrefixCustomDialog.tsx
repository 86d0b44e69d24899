import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { BlockStyleSettingsBar } from "../../fields/BlockStyleSettingsBar.tsx";
import type { CaptionDisplay, CaptionInfo } from "../../model/records/captionRecords.ts";
import type { BlockStyle } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./captions.css";
import { countTemplate } from "../references/countTemplate.ts";

interface CaptionPrefixCustomDialogProps {
  readonly captionInfo: CaptionInfo | undefined;
  /** Of all captions of the kind; the caption's own style goes over it. */
  readonly kindStyle: BlockStyle;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onOk: (info: CaptionInfo) => void;
  readonly onCancel: () => void;
  readonly onEditDocumentCaptions: () => void;
}

const displayTypes = [
  { key: "auto", value: "Auto" },
  { key: "custom-increase", value: "Custom (Increase Numbering)" },
  { key: "custom-ignore", value: "Custom (Skip Increase Numbering)" },
] as const;

const none = "None";
const numbers = [none, ...Array.from({ length: 100 }, (_, index) => String(index + 1))].map(
  (key) => ({ key, value: key }),
);

const DialogLayer = modalService.getModalDialog();

/** What one caption shows in front of its text. */
export class CaptionPrefixCustomDialog extends Component<
  CaptionPrefixCustomDialogProps,
  { readonly info: CaptionInfo }
> {
  override state = { info: this.props.captionInfo ?? {} };

  private change(change: Partial<CaptionInfo>): void {
    this.setState(({ info }) => {
      const entries = Object.entries({ ...info, ...change });
      return { info: Object.fromEntries(entries.filter(([, value]) => value !== undefined)) };
    });
  }

  private setDisplayType(type: "auto" | CaptionDisplay["type"]): void {
    const template = this.getDisplay()?.template ?? "";
    this.change({ display: type === "auto" ? undefined : { type, template } });
  }

  private getDisplay(): CaptionDisplay | undefined {
    const { display } = this.state.info;
    return typeof display === "object" ? display : undefined;
  }

  override render(): ReactNode {
    const { kindStyle, onCancel, onEditDocumentCaptions, onOk } = this.props;
    const { info } = this.state;
    const display = this.getDisplay();
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Caption Prefix Custom"
          size="medium"
          scroll="body"
          style={{
            ...modalService.getCenterStyle(),
            width: "auto",
            minWidth: 200,
            minHeight: 150,
          }}
          okLabel="OK"
          onOk={() => onOk(info)}
          onCancel={onCancel}
        >
          <div className="caption-prefix-settings">
            <FormField label="Style: " labelWidth={140}>
              <span>
                <BlockStyleSettingsBar
                  blockStyle={blockStyles.mergeStyle(info.textStyle, kindStyle)}
                  isFontNameHidden
                  isFontSizeHidden
                  isFontBgColorHidden
                  fontBaseSize={17}
                  requestFontSizeRatio={() => 1}
                  showClearButton
                  clearButtonText="Reset"
                  requestPickerSettings={this.props.requestPickerSettings}
                  onBlockStyleChange={(textStyle) => this.change({ textStyle })}
                  onClear={() => this.change({ textStyle: undefined })}
                />
              </span>
            </FormField>
            <FormField label="Display: " labelWidth={140}>
              <SelectBox
                width={250}
                data={displayTypes}
                value={display?.type ?? "auto"}
                usePositionFixedOnExpand
                onChange={(type) => this.setDisplayType(type)}
              />
            </FormField>
            <FormField
              label="Custom: "
              labelWidth={140}
              action={display && <InfoIconTooltip msg={templateHelp} />}
            >
              <TextInput
                style={{ width: 220 }}
                disabled={!display}
                value={display?.template ?? ""}
                onChange={({ target }) =>
                  display && this.change({ display: { ...display, template: target.value } })
                }
              />
            </FormField>
            <FormField label="Reset Numbering: " labelWidth={140}>
              <SelectBox
                width={250}
                data={numbers}
                value={String(info.resetAtNumber ?? none)}
                itemsStyle={{ maxHeight: 250, overflow: "auto" }}
                usePositionFixedOnExpand
                onChange={(number) =>
                  this.change({ resetAtNumber: number === none ? undefined : Number(number) })
                }
              />
            </FormField>
            <FormField label="Doc Captions: " labelWidth={140}>
              <Button style={{ width: 250 }} onClick={onEditDocumentCaptions}>
                Configure Captions for Document
              </Button>
            </FormField>
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}

const templateHelp = (
  <>
    Text to display, <b>{countTemplate.placeholder}</b> will be replaced by actual number. For
    example:
    <br />
    Figure {countTemplate.placeholder}
  </>
);
