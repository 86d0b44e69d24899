/*
 * Edits the spacing before and after three kinds of lines and shows the result at once on a sample
 * document. The inputs write to a copy in the component's state, from which both the inputs and
 * the preview are drawn. The caller gets that state when the dialog closes, whichever way it is
 * closed.
 */
import { Component, type ReactNode } from "react";
import type { ParagraphSettings, ParagraphSpacing } from "../model/records/types.ts";
import { paragraphSpacing } from "../model/styles/paragraphSpacing.ts";
import { NumericInput } from "../ui/controls/NumericInput.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { DocumentPreview } from "./DocumentPreview.tsx";
import "./ParagraphSpacingDialog.css";
import { createParagraphSample } from "./sampleDocuments.ts";

interface ParagraphSpacingDialogProps {
  readonly paragraph: ParagraphSettings;
  /** Gets every change made; there is no way to drop them. */
  readonly onOk: (paragraph: ParagraphSettings) => void;
}

/**
 * The rows appear in this order, and each key is the field of the settings that its two inputs
 * change.
 */
const kinds: readonly { readonly key: keyof ParagraphSettings; readonly label: string }[] = [
  { key: "rootLevel", label: "Root Level Text" },
  { key: "nestedLevel", label: "Nested Level Text" },
  { key: "listItem", label: "List Item" },
];

/**
 * Made once when the module loads and shared by each opening of the dialog, so the preview gets
 * the same model on every render.
 */
const sample = createParagraphSample();

/** Edits the space around the document's lines for each kind of line. */
export class ParagraphSpacingDialog extends Component<
  ParagraphSpacingDialogProps,
  { readonly paragraph: ParagraphSettings }
> {
  /**
   * Read from the props only once; a paragraph passed in later doesn't replace the edits.
   */
  override state = { paragraph: this.props.paragraph };

  /**
   * Serves both OK and cancel, so closing by either hands over the edits.
   */
  private readonly close = () => this.props.onOk(this.state.paragraph);

  private change(key: keyof ParagraphSettings, change: Partial<ParagraphSpacing>) {
    // The updater form builds on the latest state, so two changes made before the next render are
    // both kept. Copies are made at both levels, which leaves the caller's object as it was.
    this.setState(({ paragraph }) => {
      // A kind without settings starts from the default spacing, so the side that isn't edited
      // gets a value too: setting "before" of an unset kind to 0.5 stores 0.5 together with the
      // default "after".
      const spacing = paragraph[key] ?? paragraphSpacing.defaultParagraphSpacing;
      return { paragraph: { ...paragraph, [key]: { ...spacing, ...change } } };
    });
  }

  override render(): ReactNode {
    const { paragraph } = this.state;
    return (
      <DialogFrame
        show
        title="Paragraph spacing"
        size="medium"
        scroll="body"
        style={{ ...modalService.getCenterStyle(), width: 540 }}
        okLabel="Close"
        showCancel={false}
        onOk={this.close}
        onCancel={this.close}
      >
        <div className="paragraph-spacing">
          <fieldset>
            <legend>Paragraph Spacing</legend>
            <span className="note">(Unit is ratio to current font size)</span>
            {kinds.map(({ key, label }) => (
              <div key={key} className="spacing-row">
                <span className="spacing-kind">{label}</span>
                {this.renderInput(key, "before", `${label} Before`)}
                {this.renderInput(key, "after", `${label} After`)}
              </div>
            ))}
          </fieldset>
          <DocumentPreview model={sample} pageSettings={{ paragraph }} height={270} />
        </div>
      </DialogFrame>
    );
  }

  private renderInput(
    key: keyof ParagraphSettings,
    side: keyof ParagraphSpacing,
    ariaLabel: string,
  ): ReactNode {
    return (
      <span className="spacing-side">
        {side === "before" ? "Before" : "After"}
        <NumericInput
          ariaLabel={ariaLabel}
          min={0}
          max={50}
          step={0.1}
          decimals={2}
          disableSlider
          style={{ width: 56 }}
          value={this.state.paragraph[key]?.[side] ?? 0}
          onValueChanged={(value) => this.change(key, { [side]: value })}
        />
      </span>
    );
  }
}
