/*
 * Edits the text template of a section reference in one text field. The text is copied from the
 * props into the state when the dialog opens, typing changes only that copy, and OK hands it to
 * onOk while Cancel calls onClose. The default template stands for "nothing set", both on the way
 * in and on the way out.
 */
import { Component, type ReactNode } from "react";
import { sectionRefTemplate } from "../../model/records/sectionRefRecords.ts";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { NumberingDialog } from "./NumberingDialog.tsx";

interface SectionRefTextDialogProps {
  readonly display: string | undefined;
  readonly onOk: (display: string) => void;
  readonly onClose: () => void;
}

/** What one reference says of its section. */
export class SectionRefTextDialog extends Component<
  SectionRefTextDialogProps,
  { readonly display: string }
> {
  /**
   * With `||` an empty string counts as no text, just like undefined. That matches the "" which OK
   * hands over for an unchanged default, so such a reference opens with the default template
   * again.
   */
  override state = { display: this.props.display || sectionRefTemplate.default };

  override render(): ReactNode {
    const { onClose, onOk } = this.props;
    const { display } = this.state;
    return (
      <NumberingDialog
        title="Section Reference"
        // What nobody changed goes on following the number.
        onOk={() => onOk(display === sectionRefTemplate.default ? "" : display)}
        onCancel={onClose}
      >
        <FormField label="Text:" labelWidth={60} action={<InfoIconTooltip msg={templateHelp} />}>
          <TextInput
            style={{ width: 250 }}
            value={display}
            onChange={({ target }) => this.setState({ display: target.value })}
          />
        </FormField>
      </NumberingDialog>
    );
  }
}

const templateHelp = (
  <>
    <b>{sectionRefTemplate.prefix}</b> will be replaced by the number of the section,{" "}
    <b>{sectionRefTemplate.text}</b> by its title.
  </>
);
