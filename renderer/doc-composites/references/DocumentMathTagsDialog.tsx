/*
 * Edits a copy of the document's math tag settings, held as the component's whole state. Each
 * field merges its change into that state, and OK passes all of it to onOk, while closing leaves
 * the document as it was. NumberingDialog supplies the frame and the buttons.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { MathTagsSettings } from "../../model/records/types.ts";
import { FormField } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { NumberingDialog } from "./NumberingDialog.tsx";
import { NumberStyleBar } from "./NumberStyleBar.tsx";

interface DocumentMathTagsDialogProps {
  readonly mathTags: MathTagsSettings;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onOk: (mathTags: MathTagsSettings) => void;
  readonly onClose: () => void;
}

/**
 * With "as const" the keys keep their literal types, so that a chosen key fits autoNumberingType.
 * The values are just the labels.
 */
const numberingTypes = [
  { key: "normal", value: "Normal" },
  { key: "section1", value: "Section Level 1" },
  { key: "section2", value: "Section Level 2" },
  { key: "section3", value: "Section Level 3" },
] as const;

/** How the equations of a document are numbered, and what their numbers look like. */
export class DocumentMathTagsDialog extends Component<
  DocumentMathTagsDialogProps,
  MathTagsSettings
> {
  /**
   * Since setState merges, settings that have no field here are kept and go back out with OK.
   * State is read from the props only when the dialog is created.
   */
  override state: MathTagsSettings = this.props.mathTags;

  override render(): ReactNode {
    const { onClose, onOk, requestPickerSettings } = this.props;
    // A missing numbering type is shown as "normal" but stays missing in the result until the user
    // picks one. Clearing the style sets it to undefined, which leaves no default.
    const { autoNumberingType, blockStyle } = this.state;
    return (
      <NumberingDialog
        title="Math Tags for Document"
        onOk={() => onOk(this.state)}
        onCancel={onClose}
      >
        <FormField label="Default Numbering Type:" labelWidth={150}>
          <SelectBox
            width={250}
            data={numberingTypes}
            value={autoNumberingType ?? "normal"}
            onChange={(type) => this.setState({ autoNumberingType: type })}
          />
        </FormField>
        <FormField label="Default Style:" labelWidth={150}>
          <NumberStyleBar
            blockStyle={blockStyle}
            clearButtonText="Clear"
            requestPickerSettings={requestPickerSettings}
            onBlockStyleChange={(style) => this.setState({ blockStyle: style })}
            onClear={() => this.setState({ blockStyle: undefined })}
          />
        </FormField>
      </NumberingDialog>
    );
  }
}
