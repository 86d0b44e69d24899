/*
 * Edits the prefix of a single caption: its style, its display, and the number at which counting
 * starts again. The changes gather in a copy of the caption's info and reach the caller only with
 * OK. A setting that is switched off is removed from the copy, so the caption follows its kind or
 * the automatic numbering again. The button for the document's captions leaves the dialog without
 * handing over the copy.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { CaptionDisplay, CaptionInfo } from "../../model/records/captionRecords.ts";
import type { BlockStyle } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { FormField } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import {
  CountTemplateField,
  NumberingDialog,
  resetNumbers,
} from "../references/NumberingDialog.tsx";
import { NumberStyleBar } from "../references/NumberStyleBar.tsx";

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

/**
 * The select box needs a key for "no reset", and 0 serves as one. It is turned back into undefined
 * on change, so 0 is never stored by this dialog.
 */
const numbers = [{ key: 0, value: "None" }, ...resetNumbers];

/** What one caption shows in front of its text. */
export class CaptionPrefixCustomDialog extends Component<
  CaptionPrefixCustomDialogProps,
  { readonly info: CaptionInfo }
> {
  /**
   * Taken once, when the dialog is mounted; a captionInfo that changes later doesn't reach it.
   */
  override state = { info: this.props.captionInfo ?? {} };

  /**
   * Passing undefined removes a setting: { resetAtNumber: 5 } changed with { resetAtNumber:
   * undefined } becomes {}. The new info is built from the state that React hands in, so changes
   * in quick succession don't overwrite each other.
   */
  private change(change: Partial<CaptionInfo>): void {
    this.setState(({ info }) => {
      const entries = Object.entries({ ...info, ...change });
      return { info: Object.fromEntries(entries.filter(([, value]) => value !== undefined)) };
    });
  }

  /**
   * The template stays when the user switches between the two custom types. Going to "auto"
   * removes the display and the template with it, so a custom type chosen after that starts with
   * an empty one.
   */
  private setDisplayType(type: "auto" | CaptionDisplay["type"]): void {
    const template = this.getDisplay()?.template ?? "";
    this.change({ display: type === "auto" ? undefined : { type, template } });
  }

  /**
   * A display that isn't an object counts as none, and the select box then shows "Auto".
   */
  private getDisplay(): CaptionDisplay | undefined {
    const { display } = this.state.info;
    return typeof display === "object" ? display : undefined;
  }

  override render(): ReactNode {
    const { kindStyle, onCancel, onEditDocumentCaptions, onOk } = this.props;
    const { info } = this.state;
    // Without a display there is nowhere to keep a template, so input in that field changes
    // nothing while the type is "auto".
    const display = this.getDisplay();
    return (
      <NumberingDialog title="Caption Prefix Custom" onOk={() => onOk(info)} onCancel={onCancel}>
        <FormField label="Style: " labelWidth={140}>
          <NumberStyleBar
            blockStyle={blockStyles.mergeStyle(info.textStyle, kindStyle)}
            clearButtonText="Reset"
            requestPickerSettings={this.props.requestPickerSettings}
            onBlockStyleChange={(textStyle) => this.change({ textStyle })}
            onClear={() => this.change({ textStyle: undefined })}
          />
        </FormField>
        <FormField label="Display: " labelWidth={140}>
          <SelectBox
            width={250}
            data={displayTypes}
            value={display?.type ?? "auto"}
            onChange={(type) => this.setDisplayType(type)}
          />
        </FormField>
        <CountTemplateField
          labelWidth={140}
          example="Figure"
          template={display?.template}
          onChange={(template) => display && this.change({ display: { ...display, template } })}
        />
        <FormField label="Reset Numbering: " labelWidth={140}>
          <SelectBox
            width={250}
            data={numbers}
            value={info.resetAtNumber ?? 0}
            itemsStyle={{ maxHeight: 250, overflow: "auto" }}
            onChange={(number) => this.change({ resetAtNumber: number || undefined })}
          />
        </FormField>
        <FormField label="Doc Captions: " labelWidth={140}>
          <Button style={{ width: 250 }} onClick={onEditDocumentCaptions}>
            Configure Captions for Document
          </Button>
        </FormField>
      </NumberingDialog>
    );
  }
}
