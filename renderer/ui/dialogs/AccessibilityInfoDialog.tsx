/*
 * Shows a modal form for a title and a description. Typing changes only the state; OK hands the
 * whole of it to onOk, while cancelling calls onClose and drops it.
 */
import { Component } from "react";
import { FormField, TextArea, TextInput } from "../controls/formParts.tsx";
import { DialogFrame } from "./DialogFrame.tsx";
import { modalService } from "./modalService.tsx";

interface AccessibilityInfo {
  title?: string;
  description?: string;
}

interface AccessibilityInfoDialogProps {
  info?: AccessibilityInfo;
  onOk: (info: AccessibilityInfo) => void;
  onClose: () => void;
}

/** Edits what a screen reader tells of an image. The owner stores it and removes the dialog. */
export class AccessibilityInfoDialog extends Component<
  AccessibilityInfoDialogProps,
  { info: AccessibilityInfo }
> {
  /**
   * A copy made once, on creation: a later info prop doesn't reach the fields. Without info the
   * spread gives an empty object, and both fields start empty.
   */
  override state = { info: { ...this.props.info } };
  /**
   * Kept in a field so that each render uses the same component type; with another type React
   * would rebuild the dialog and the input would lose its focus.
   */
  private readonly FakeModalDialog = modalService.getModalDialog();

  private change(changes: AccessibilityInfo) {
    // Merges into the latest state, so a new description keeps the title typed before.
    this.setState(({ info }) => ({ info: { ...info, ...changes } }));
  }

  override render() {
    const { info } = this.state;
    return (
      <this.FakeModalDialog show>
        <DialogFrame
          show
          title="Accessibility"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: "auto" }}
          okLabel="OK"
          onOk={() => this.props.onOk(info)}
          onCancel={this.props.onClose}
        >
          <div>
            <FormField label="Title" labelWidth={80}>
              <TextInput
                autoFocus
                style={{ width: 300 }}
                value={info.title ?? ""}
                onChange={(event) => this.change({ title: event.target.value })}
              />
            </FormField>
            <FormField label="Description" labelWidth={80}>
              <TextArea
                style={{ width: 300, height: 60, resize: "vertical" }}
                value={info.description ?? ""}
                onChange={(event) => this.change({ description: event.target.value })}
              />
            </FormField>
          </div>
        </DialogFrame>
      </this.FakeModalDialog>
    );
  }
}
