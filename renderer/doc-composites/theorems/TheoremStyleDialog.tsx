/*
 * Edits how one kind of theorem looks: the style of its label, the template and paddings of its
 * number, and whether its content is italic. Parts that the kind leaves open are filled from the
 * defaults of `theoremRules` when the dialog is mounted. The edits stay in the state until the
 * user confirms, and `onOk` then gets the whole kind with the state laid over it. Cancelling hands
 * over nothing.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { countTemplate } from "../../model/numbering/countTemplate.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { TheoremDefinition } from "../../model/records/types.ts";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { NumberingDialog } from "../references/NumberingDialog.tsx";
import { NumberStyleBar } from "../references/NumberStyleBar.tsx";
import "./theoremOptions.css";

interface TheoremStyleDialogProps {
  readonly theorem: TheoremDefinition;
  readonly isContentItalicAll: boolean;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onOk: (changed: TheoremDefinition) => void;
  readonly onClose: () => void;
}

/**
 * The part of a kind that is edited here, under the same keys as in `TheoremDefinition`, so the
 * state can be spread over the kind. `italicContent` alone may be missing, and this has a meaning:
 * the kind follows the setting for all kinds.
 */
type Look = Pick<TheoremDefinition, "italicContent"> &
  Required<Pick<TheoremDefinition, "style" | "countTemplate" | "countPaddings">>;

/** The look of the name and the number of one kind of theorem. */
export class TheoremStyleDialog extends Component<TheoremStyleDialogProps, Look> {
  /**
   * `??` replaces null and undefined only, so an empty style left by the Clear button, or an empty
   * template, is not turned back into the default. `italicContent` gets no default, since any
   * value would cut the kind off from the common setting.
   */
  override state: Look = {
    style: this.props.theorem.style ?? theoremRules.getDefaultTheoremStyle(),
    countTemplate: this.props.theorem.countTemplate ?? theoremRules.getDefaultCountingTemplate(),
    countPaddings: this.props.theorem.countPaddings ?? theoremRules.getDefaultCountPaddings(),
    italicContent: this.props.theorem.italicContent,
  };

  override render(): ReactNode {
    const { isContentItalicAll, onClose, onOk, requestPickerSettings, theorem } = this.props;
    // Renamed to `template` so that it doesn't hide the imported `countTemplate`.
    const { countTemplate: template, italicContent, style } = this.state;
    // In `onOk` the state is spread last and wins over the theorem, even where `italicContent` is
    // `undefined`: going back to Default thus clears an earlier "true". The select box needs a key
    // for that choice, so the missing value is shown as "inherit" and turned back into `undefined`
    // on change. `isContentItalicAll` serves just to tell the user what Default amounts to at
    // present.
    return (
      <NumberingDialog
        title={`More Options for ${theorem.name}`}
        onOk={() => onOk({ ...theorem, ...this.state })}
        onCancel={onClose}
      >
        <FormField label="Style: " labelWidth={140}>
          <NumberStyleBar
            blockStyle={style}
            clearButtonText="Clear"
            requestPickerSettings={requestPickerSettings}
            onBlockStyleChange={(changed) => this.setState({ style: changed })}
            onClear={() => this.setState({ style: {} })}
          />
        </FormField>
        <FormField
          label="Count Template: "
          labelWidth={140}
          action={<InfoIconTooltip msg={templateHelp} />}
        >
          <TextInput
            style={{ width: 220 }}
            value={template}
            onChange={({ target }) => this.setState({ countTemplate: target.value })}
          />
        </FormField>
        {this.renderPadding("Count Padding Left: ", "left")}
        {this.renderPadding("Count Padding Right: ", "right")}
        <FormField label="Italic Content: " labelWidth={140}>
          <SelectBox
            width={250}
            data={[
              { key: "inherit", value: `Default (${isContentItalicAll ? "True" : "False"})` },
              { key: "true", value: "True" },
              { key: "false", value: "False" },
            ]}
            value={italicContent ?? "inherit"}
            onChange={(choice) =>
              this.setState({
                italicContent: choice === "true" || choice === "false" ? choice : undefined,
              })
            }
          />
        </FormField>
      </NumberingDialog>
    );
  }

  /**
   * `side` is also the key within `countPaddings`. The other side has to be copied along, because
   * `setState` merges the top level only: from left 0 and right 0.5, setting left to 1.2 must give
   * both 1.2 and 0.5. The slider's title is the label without its ending, so "Count Padding Left:
   * " becomes "Count Padding Left".
   */
  private renderPadding(label: string, side: "left" | "right"): ReactNode {
    const { countPaddings } = this.state;
    return (
      <FormField label={label} labelWidth={140}>
        <span>
          <NumericSlider
            title={label.replace(/: $/, "")}
            unit="em"
            min={0}
            max={50}
            step={0.1}
            decimals={2}
            style={{ width: 36 }}
            value={countPaddings[side]}
            onValueChanged={(value) =>
              this.setState({ countPaddings: { ...countPaddings, [side]: value } })
            }
          />
        </span>
      </FormField>
    );
  }
}

/**
 * Depends on no props, so it is built once when the module loads. It takes the placeholder from
 * the model, so the help names the sign that is defined there and needs no change of its own if
 * that sign changes.
 */
const templateHelp = (
  <>
    Theorem Counting to display, <b>{countTemplate.placeholder}</b> will be replaced by actual
    number. For example:
    <br />
    Prefix {countTemplate.placeholder} -&gt; Prefix 1{" "}
  </>
);
