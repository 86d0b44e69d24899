import { Component, type ReactNode } from "react";
import { Button } from "../../ui/controls/Button.tsx";
import { FormField, TextArea } from "../../ui/controls/formParts.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./documentSettings.css";

interface IgnoredWordsDialogProps {
  /** One word on a line, as the other texts. */
  readonly spellcheckIgnore: string;
  readonly globalSpellCheckIgnore: string;
  /** Gets the document's words. */
  readonly onClose: (words: string) => void;
  /** Neither list changes, or the words for all documents are stored. */
  readonly onCancel: () => void;
  readonly onGlobalIgnoreSaved: (words: string) => unknown;
}

interface IgnoredWordsDialogState {
  readonly text: string;
  readonly isGlobal: boolean;
  readonly isSaving: boolean;
  readonly message?: string;
}

/** The words that spelling ignores: in the document, or after a press of its button in all. */
export class IgnoredWordsDialog extends Component<
  IgnoredWordsDialogProps,
  IgnoredWordsDialogState
> {
  override state: IgnoredWordsDialogState = {
    text: this.props.spellcheckIgnore,
    isGlobal: false,
    isSaving: false,
  };

  private readonly closeDocument = () => this.props.onClose(this.state.text);

  private readonly showGlobal = () =>
    this.setState({ isGlobal: true, text: this.props.globalSpellCheckIgnore });

  private readonly saveGlobal = async () => {
    this.setState({ isSaving: true, message: undefined });
    try {
      await this.props.onGlobalIgnoreSaved(this.state.text);
    } catch (error) {
      console.error(error);
      this.setState({ isSaving: false, message: "The words could not be saved." });
      return;
    }
    this.props.onCancel();
  };

  override render(): ReactNode {
    const { text, isGlobal, isSaving, message } = this.state;
    return (
      <DialogFrame
        show
        title="Ignored spellcheck words"
        size="small"
        style={{ ...modalService.getCenterStyle(), width: 290, height: 400 }}
        okLabel={isGlobal ? "Save" : "Close"}
        showCancel={isGlobal}
        isOkDisabled={isSaving}
        message={message}
        onOk={isGlobal ? this.saveGlobal : this.closeDocument}
        onCancel={isGlobal ? this.props.onCancel : this.closeDocument}
      >
        <div className="ignored-words">
          <FormField
            layout="column"
            label={
              isGlobal
                ? "Spellcheck Ignore for All Documents:"
                : "Spell check Ignore (for current Document):"
            }
          >
            <TextArea
              spellCheck={false}
              value={text}
              onChange={(event) => this.setState({ text: event.target.value })}
            />
          </FormField>
          {!isGlobal && <Button onClick={this.showGlobal}>Configure Ignore Globally</Button>}
        </div>
      </DialogFrame>
    );
  }
}
