/*
 * Shows bibliography items as text in a chosen export format and copies that text to the
 * clipboard. The text is made when the dialog mounts and again when the format changes, and is
 * kept in state, so drawing and copying use the same string. Closing is left to the owner.
 */
import { Component, type ReactNode } from "react";
import type { BibItem } from "../../model/records/citationRecords.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { TextArea } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DialogActions } from "../../ui/dialogs/DialogActions.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { citationFormats, type ExportFormat } from "./citationFormats.ts";

interface BibExportDialogProps {
  /**
   * Converted at mount and on a change of format; a new list passed in between does not show until
   * then.
   */
  readonly dbItems: readonly BibItem[];
  readonly onClose: () => void;
}

interface BibExportDialogState {
  readonly format: ExportFormat;
  readonly text: string;
  readonly copyStatus: string;
}

const exportTypeItems: readonly { readonly key: ExportFormat; readonly value: string }[] = [
  { key: "bibtex", value: "BibTex" },
  { key: "bibtxt", value: "Bib.TXT" },
  { key: "ris", value: "RIS" },
  { key: "data", value: "CSL-JSON" },
  { key: "tolvane-json", value: "Tolvane JSON" },
];

const DialogLayer = modalService.getModalDialog();

/** Items as text, for other programs and other documents. */
export class BibExportDialog extends Component<BibExportDialogProps, BibExportDialogState> {
  /**
   * Format and text belong together: the text has to be made with the format named here, or the
   * box would name another format than the one shown.
   */
  override state: BibExportDialogState = {
    format: "bibtex",
    text: citationFormats.exportTo(this.props.dbItems, "bibtex"),
    copyStatus: "",
  };

  private readonly changeFormat = (format: ExportFormat): void =>
    this.setState({ format, text: citationFormats.exportTo(this.props.dbItems, format) });

  private readonly copy = async (): Promise<void> => {
    try {
      // Rejects when the browser denies access, and navigator.clipboard is undefined outside
      // secure contexts; both end in the catch, and the read-only field still lets the user copy
      // by hand.
      await navigator.clipboard.writeText(this.state.text);
      this.setState({ copyStatus: "Copied!" });
    } catch {
      this.setState({ copyStatus: "The text could not be copied. Please select it yourself." });
    }
  };

  /**
   * The status element is there from the start, still empty, since screen readers announce changes
   * in a live region that already exists.
   */
  override render(): ReactNode {
    const { copyStatus, format, text } = this.state;
    const { onClose } = this.props;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Bibliography Export"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 610 }}
          onCancel={onClose}
          renderFooterContent={() => (
            <DialogActions separator={false} align="end">
              <span className="bib-copy-status" role="status">
                {copyStatus}
              </span>
              <Button dialogAction onClick={onClose}>
                Close
              </Button>
              <Button dialogAction variant="primary" onClick={this.copy}>
                Copy to Clipboard
              </Button>
            </DialogActions>
          )}
        >
          <div className="bib-panel">
            <div className="bib-row">
              <span>Format: </span>
              <SelectBox
                width={200}
                ariaLabel="Format"
                data={exportTypeItems}
                value={format}
                itemsStyle={{ maxHeight: 250, overflowY: "auto" }}
                onChange={this.changeFormat}
              />
            </div>
            <TextArea
              aria-label="Exported items"
              className="bib-source"
              style={{ height: 400 }}
              readOnly
              value={text}
            />
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}
