/*
 * Edits a copy of one equation's tag settings and hands the result over on OK. The numbering
 * fields and the style are held apart in the state, since the style shown is the resolved one
 * while only its differences may be stored. Changes of type, name and reset number run through one
 * merging method, whereas the style bar replaces the whole style. Saving compares that style with
 * the one the dialog was opened with and joins the differences to the tag's own style.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { BlockStyle, TagInfo } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { FormField } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { CountTemplateField, NumberingDialog, resetNumbers } from "./NumberingDialog.tsx";
import { NumberStyleBar } from "./NumberStyleBar.tsx";

interface TagNumberingSettingsProps {
  readonly tagInfo: TagInfo;
  /** What the tag looks like: its own style over that of the document's tags. */
  readonly resolvedStyle: BlockStyle;
  /**
   * The reset button of the style bar puts this in place of the edited style. Nothing is stored by
   * that alone: save still compares it with resolvedStyle.
   */
  readonly ancestorStyle: BlockStyle;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onOk: (tagInfo: TagInfo) => void;
  readonly onClose: () => void;
  readonly onRequestDocTags: () => void;
}

interface TagNumberingSettingsState {
  readonly tagInfo: TagInfo;
  readonly style: BlockStyle;
}

/**
 * The keys are what is stored in tagInfo.type, except "none", which setType turns into undefined.
 */
const numberingTypes = [
  { key: "none", value: "None" },
  { key: "auto", value: "Auto" },
  { key: "reset", value: "Reset" },
  { key: "custom", value: "Custom (Skip Increase Numbering)" },
  { key: "custom-in", value: "Custom (Increase Numbering)" },
];

/**
 * In UTF-16 units, as slice counts them. What is typed or pasted beyond this is cut off in the
 * change handler before it reaches the state.
 */
const longestName = 250;
/** How one equation is numbered, and the look of its number. */
export class TagNumberingSettings extends Component<
  TagNumberingSettingsProps,
  TagNumberingSettingsState
> {
  /**
   * Copied once, when the dialog is created. Props that change while it is open don't reach the
   * fields, but save does read the current props.
   */
  override state: TagNumberingSettingsState = {
    tagInfo: this.props.tagInfo,
    style: this.props.resolvedStyle,
  };

  private change(change: Partial<TagInfo>): void {
    // The updater form merges into the latest state, so two changes before one render don't
    // overwrite each other.
    this.setState(({ tagInfo }) => ({ tagInfo: { ...tagInfo, ...change } }));
  }

  private setType(type: string): void {
    // The defaults fill in only what is missing. A tag that had resetNumber 5, went to "auto" and
    // comes back to "reset" still has 5, because switching the type deletes neither the number nor
    // the name.
    const { resetNumber = 1, tagName = "" } = this.state.tagInfo;
    this.change({
      type: type === "none" ? undefined : type,
      ...(type === "custom" && { tagName }),
      ...(type === "reset" && { resetNumber }),
    });
  }

  /** What the user left as it was goes on following the document. */
  private readonly save = (): void => {
    const { onOk, resolvedStyle } = this.props;
    const { style, tagInfo } = this.state;
    // The names come from both styles, so that a property the edited style has lost is compared
    // too. If the resolved style is { color: "red", fontSize: 12 } and a reset leaves { fontSize:
    // 12 }, then color counts as changed and own becomes { color: undefined }.
    const names = Object.keys({ ...resolvedStyle, ...style }) as (keyof BlockStyle)[];
    const changed = names.filter((name) => style[name] !== resolvedStyle[name]);
    const own = Object.fromEntries(changed.map((name) => [name, style[name]]));
    // The differences go over the tag's earlier own style. Own properties that weren't touched
    // stay, and a property that is undefined in `own` covers the earlier value instead of letting
    // it through.
    onOk({ ...tagInfo, style: { ...this.props.tagInfo.style, ...own } });
  };

  override render(): ReactNode {
    const { ancestorStyle, onClose, onRequestDocTags, requestPickerSettings } = this.props;
    const { style, tagInfo } = this.state;
    // Both custom types show the name field. They differ in whether the count goes on behind the
    // tag, which is decided when the page is numbered.
    const isCustom = tagInfo.type === "custom" || tagInfo.type === "custom-in";
    return (
      <NumberingDialog title="Math Tag" onOk={this.save} onCancel={onClose}>
        <FormField label="Numbering Type:" labelWidth={110}>
          <SelectBox
            width={250}
            data={numberingTypes}
            value={tagInfo.type ?? "none"}
            itemsStyle={{ maxHeight: 200, overflow: "auto" }}
            onChange={(type) => this.setType(type)}
          />
        </FormField>
        {isCustom && (
          <CountTemplateField
            labelWidth={110}
            example="Math"
            template={tagInfo.tagName ?? ""}
            onChange={(text) => this.change({ tagName: text.slice(0, longestName) })}
          />
        )}
        {tagInfo.type === "reset" && (
          <FormField label="Reset to:" labelWidth={110}>
            <SelectBox
              width={250}
              data={resetNumbers}
              value={tagInfo.resetNumber ?? 1}
              itemsStyle={{ maxHeight: 200, overflow: "auto" }}
              onChange={(resetNumber) => this.change({ resetNumber })}
            />
          </FormField>
        )}
        <FormField label="Style:" labelWidth={110}>
          <NumberStyleBar
            blockStyle={style}
            clearButtonText="Reset"
            requestPickerSettings={requestPickerSettings}
            onBlockStyleChange={(changed) => this.setState({ style: changed })}
            onClear={() => this.setState({ style: ancestorStyle })}
          />
        </FormField>
        <FormField label="Doc Tags: " labelWidth={110}>
          <Button style={{ width: 250 }} onClick={onRequestDocTags}>
            Configure Tags for Document
          </Button>
        </FormField>
      </NumberingDialog>
    );
  }
}
