/*
 * Edits numbering, spacing and look for three heading levels, with a preview that follows each
 * change. The component's state is itself the page section being edited, and it holds only what
 * has been set, not the defaults. Render lays the defaults under each level's settings to fill the
 * inputs, while edits go back through changeLevel into the state. The caller gets the state on OK
 * and undefined on cancel.
 */
import { Component, type ReactNode } from "react";
import type { PageSection, SectionLevelStyle } from "../model/records/types.ts";
import type { MergedPageSettings } from "../model/styles/pageSettingsDefaults.ts";
import { CheckBox } from "../ui/controls/CheckBox.tsx";
import { FormField, TextInput } from "../ui/controls/formParts.tsx";
import { NumericInput } from "../ui/controls/NumericInput.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { ColorSelect } from "../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../ui/pickers/PresetColorPicker.tsx";
import { DocumentPreview } from "./DocumentPreview.tsx";
import "./SectionSettingsDialog.css";
import { createSectionSample } from "./sampleDocuments.ts";

interface SectionSettingsDialogProps {
  readonly pageSettings: MergedPageSettings;
  readonly requestPickerSettings: () => ColorPickerSettings;
  /** Gets nothing when the user cancels. */
  readonly onClose: (pageSection: PageSection | undefined) => void;
}

type LevelKey = "level1" | "level2" | "level3";
/**
 * The fields that renderNumber may write; the narrow type keeps text and yes/no fields away from
 * the numeric input.
 */
type NumberField = "fontSizeEm" | "paddingTopBottom" | "paddingLeft";

/** What a heading has without settings of its own. */
const levels: readonly { readonly key: LevelKey; readonly defaults: SectionLevelStyle }[] = [
  { key: "level1", defaults: { fontSizeEm: 1.2, paddingLeft: 0.5 } },
  { key: "level2", defaults: { fontSizeEm: 1.1, paddingLeft: 0.25 } },
  { key: "level3", defaults: { fontSizeEm: 1, paddingLeft: 0 } },
];
/**
 * The defaults that don't differ between levels. "satisfies" checks the fields against the level
 * style but keeps their exact types, so none of them counts as optional.
 */
const sharedDefaults = {
  numbering: "1",
  prefix: "",
  suffix: ".",
  paddingTopBottom: 0.5,
  isBold: true,
  color: "#000",
} satisfies SectionLevelStyle;

/**
 * The keys are what the settings store and the values are what the user reads. The list has "None"
 * as a key of its own, so choosing no numbering is stored and isn't the same as leaving the field
 * unset.
 */
const numberings: readonly {
  readonly key: NonNullable<SectionLevelStyle["numbering"]>;
  readonly value: string;
}[] = [
  { key: "1", value: "1, 2, 3" },
  { key: "I", value: "I, II, III" },
  { key: "i", value: "i, ii, iii" },
  { key: "A", value: "A, B, C" },
  { key: "a", value: "a, b, c" },
  { key: "None", value: "None" },
];

const labelWidth = 134;
/**
 * Made once when the module loads; only the page settings given to the preview change with the
 * edits.
 */
const sample = createSectionSample();

/** Edits the look of the document's headings level by level; the document waits for OK. */
export class SectionSettingsDialog extends Component<SectionSettingsDialogProps, PageSection> {
  /**
   * A shallow copy, so the levels are still the caller's objects. They must be replaced and never
   * written to, which changeLevel sees to.
   */
  override state: PageSection = { ...this.props.pageSettings.pageSection };

  private changeLevel(key: LevelKey, change: SectionLevelStyle) {
    // Only the changed field is added to what the level already has, and a level without settings
    // spreads as nothing. Giving an unset level2 the suffix ")" stores { suffix: ")" } alone, and
    // its font size still shows as 1.1 from the defaults.
    this.setState((section) => ({ ...section, [key]: { ...section[key], ...change } }));
  }

  /**
   * For each level the later spread wins: shared defaults, then the level's defaults, then the
   * user's settings. A level1 with only fontSizeEm 2 shows 2 for the size, 0.5 for the left
   * padding and 0.5 for top and bottom. The check box treats an unset includingUpperSection as on,
   * so only an explicit false clears it.
   */
  override render(): ReactNode {
    const { onClose, pageSettings } = this.props;
    // The whole state serves as the page section, so a field added to the state for the dialog's
    // own use would also reach the preview and the caller.
    const pageSection = this.state;
    return (
      <DialogFrame
        show
        title="Section settings"
        size="medium"
        scroll="body"
        okLabel="OK"
        style={{ ...modalService.getCenterStyle(), width: 800, maxHeight: 900 }}
        onOk={() => onClose(pageSection)}
        onCancel={() => onClose(undefined)}
      >
        <div className="section-settings">
          <CheckBox
            name="Lower level Section Numbering includes upper level Section"
            checked={pageSection.includingUpperSection !== false}
            onValueChanged={(includingUpperSection) => this.setState({ includingUpperSection })}
          />
          <div className="section-levels">
            {levels.map(({ key, defaults }, index) =>
              this.renderLevel(key, `Section Level ${index + 1}`, {
                ...sharedDefaults,
                ...defaults,
                ...pageSection[key],
              }),
            )}
          </div>
          <DocumentPreview
            model={sample}
            pageSettings={{ ...pageSettings, pageSection }}
            height={200}
          />
        </div>
      </DialogFrame>
    );
  }

  /**
   * Expects a style already filled with the defaults, so that the inputs show the values in effect
   * and not gaps.
   */
  private renderLevel(key: LevelKey, title: string, style: SectionLevelStyle): ReactNode {
    // Binds the level's key, so the inputs below pass on just the field they change.
    const change = (changed: SectionLevelStyle) => this.changeLevel(key, changed);
    return (
      <fieldset key={key}>
        <legend>{title}</legend>
        {(["prefix", "suffix"] as const).map((name) => (
          <FormField
            key={name}
            label={name === "prefix" ? "Prefix" : "Suffix"}
            labelWidth={labelWidth}
          >
            <TextInput
              value={style[name]}
              onChange={(event) => change({ [name]: event.target.value })}
            />
          </FormField>
        ))}
        <FormField label="Numbering" labelWidth={labelWidth}>
          <SelectBox
            style={{ width: "100%" }}
            ariaLabel={`${title} Numbering`}
            data={numberings}
            value={style.numbering}
            onChange={(numbering) => change({ numbering })}
          />
        </FormField>
        {this.renderNumber("Font Size", "fontSizeEm", style, change)}
        {this.renderNumber("Padding Top/Bottom", "paddingTopBottom", style, change)}
        {this.renderNumber("Padding Left", "paddingLeft", style, change)}
        <div className="section-look">
          <CheckBox
            name="Bold"
            checked={style.isBold}
            onValueChanged={(isBold) => change({ isBold })}
          />
          <span>Color</span>
          <ColorSelect
            title="Color"
            disableNoColor
            value={style.color}
            requestPickerSettings={this.props.requestPickerSettings}
            onItemSelect={(color) => color && change({ color })}
          />
        </div>
      </fieldset>
    );
  }

  /**
   * One numeric input in em, held between 0 and 50 in steps of 0.1. The field's name serves both
   * to read the value and as the key of the change, so the two can't drift apart.
   */
  private renderNumber(
    label: string,
    name: NumberField,
    style: SectionLevelStyle,
    change: (changed: SectionLevelStyle) => void,
  ): ReactNode {
    return (
      <FormField label={label} labelWidth={labelWidth} action="em">
        <NumericInput
          style={{ boxSizing: "border-box", width: "100%", height: 24 }}
          min={0}
          max={50}
          step={0.1}
          decimals={2}
          value={style[name]}
          onValueChanged={(value) => change({ [name]: value })}
        />
      </FormField>
    );
  }
}
