/*
 * Edits the settings for all captions of a document: for images, tables and diagrams a prefix, a
 * style and a rule for numbering. The dialog keeps a copy of the three records; each row shows one
 * and hands a changed record back, which replaces the old one in the copy. OK passes the whole
 * copy to the caller, and Cancel passes nothing. The keys of the rules are stored as they stand
 * and read again where the captions are counted, so they must match there.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { BlockStyleSettingsBar } from "../../fields/BlockStyleSettingsBar.tsx";
import { captionModels } from "../../model/records/captionModels.ts";
import type { CaptionKind } from "../../model/records/captionRecords.ts";
import type { CaptionKindSettings } from "../../model/records/types.ts";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./captions.css";

export type CaptionSettings = Readonly<Record<CaptionKind, CaptionKindSettings>>;

interface PageCaptionsDialogProps {
  readonly settings: CaptionSettings;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onOk: (settings: CaptionSettings) => void;
  readonly onCancel: () => void;
}

const rows: readonly { readonly kind: CaptionKind; readonly legend: string }[] = [
  { kind: "image", legend: "Image" },
  { kind: "table", legend: "Table" },
  { kind: "diagram", legend: "Diagram/Drawing" },
];

/**
 * Held outside the component so that its type stays the same between renders. React mounts the
 * content anew when a type changes, and a text field would lose the focus while typing.
 */
const DialogLayer = modalService.getModalDialog();

/** The words in front of the document's captions, and how they are numbered. */
export class PageCaptionsDialog extends Component<
  PageCaptionsDialogProps,
  { readonly settings: CaptionSettings }
> {
  /**
   * The copy is taken at mounting. The records in it are replaced and not altered, so the caller's
   * settings stay as they were until OK.
   */
  override state = { settings: this.props.settings };

  /**
   * A change is merged into the latest state under its own kind, so a row can't undo what was set
   * in another one.
   */
  override render(): ReactNode {
    const { onCancel, onOk, requestPickerSettings } = this.props;
    const { settings } = this.state;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Page Captions"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 550, maxWidth: "95vw" }}
          okLabel="OK"
          cancelLabel="Cancel"
          onOk={() => onOk(settings)}
          onCancel={onCancel}
        >
          <div className="caption-settings">
            {rows.map(({ kind, legend }) => (
              <fieldset key={kind}>
                <legend>{legend}</legend>
                <CaptionKindSettingsRow
                  kind={kind}
                  settings={settings[kind]}
                  requestPickerSettings={requestPickerSettings}
                  onChange={(changed) =>
                    this.setState((state) => ({ settings: { ...state.settings, [kind]: changed } }))
                  }
                />
              </fieldset>
            ))}
            <span className="caption-note">
              *Note: Prefix apply for all captions of tables/images/drawings
            </span>
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}

interface CaptionKindSettingsRowProps {
  readonly kind: CaptionKind;
  readonly settings: CaptionKindSettings;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onChange: (settings: CaptionKindSettings) => void;
}

/**
 * With a key other than "default" from this list, CaptionNumberingStates counts the captions again
 * whenever the sections change.
 */
const numberingRules = [
  { key: "default", value: "Default" },
  { key: "section", value: "Section Level 1" },
  { key: "subsection", value: "Section Level 2" },
  { key: "subsubsection", value: "Section Level 3" },
  { key: "section-rs", value: "Section Level 1 (Reset)" },
  { key: "subsection-rs", value: "Section Level 2 (Reset)" },
  { key: "subsubsection-rs", value: "Section Level 3 (Reset)" },
];

/**
 * What follows "sw-" has to be the exact name of a kind, because findSequences compares the rule
 * with it. An image with "sw-table" is counted in one sequence with the tables, and the rule of
 * the tables applies to both.
 */
const shareWithTable = { key: "sw-table", value: "Share with Table" };
const shareWithImage = { key: "sw-image", value: "Share with Image" };
const shareWithDiagram = { key: "sw-diagram", value: "Share with Diagram" };

/**
 * No kind is offered to share with itself. A circle can still be chosen, such as images with
 * tables and tables with images; findSequences then gives each of them its own sequence with the
 * default rule.
 */
const rulesByKind = {
  diagram: [...numberingRules, shareWithTable, shareWithImage],
  image: [...numberingRules, shareWithTable, shareWithDiagram],
  table: [...numberingRules, shareWithImage, shareWithDiagram],
};

/**
 * Has no state: each input passes up a full copy of the settings with one field changed. Clearing
 * the style stores an empty object and not undefined, since undefined would bring back the default
 * style through the fallback here. A missing rule is shown as "default" but not stored until the
 * user picks one.
 */
function CaptionKindSettingsRow(props: CaptionKindSettingsRowProps): ReactNode {
  const { kind, onChange, settings } = props;
  return (
    <>
      <div className="caption-kind-row">
        <span className="caption-kind-label">Prefix:</span>
        <TextInput
          aria-label="Prefix"
          value={settings.name}
          onChange={(event) => onChange({ ...settings, name: event.target.value })}
        />
        <span style={{ width: 100 }}>Numbering on:</span>
        <SelectBox
          width={150}
          ariaLabel="Numbering on"
          data={rulesByKind[kind]}
          value={settings.numeringType ?? "default"}
          onChange={(numeringType) => onChange({ ...settings, numeringType })}
        />
      </div>
      <div className="caption-kind-row">
        <span className="caption-kind-label">Style:</span>
        <BlockStyleSettingsBar
          blockStyle={settings.textStyle ?? captionModels.defaultPsStyle}
          isFontNameHidden
          isFontSizeHidden
          isFontBgColorHidden
          fontBaseSize={17}
          requestFontSizeRatio={() => 1}
          showClearButton
          requestPickerSettings={props.requestPickerSettings}
          onBlockStyleChange={(textStyle) => onChange({ ...settings, textStyle })}
          onClear={() => onChange({ ...settings, textStyle: {} })}
        />
      </div>
    </>
  );
}
