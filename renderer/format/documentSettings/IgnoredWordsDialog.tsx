/*
 * Edits two lists of ignored words in one text field, first the document's and, after the button
 * is pressed, the one for all documents. Both texts live in state side by side, so switching
 * doesn't lose what was typed for the document. The global list is stored by saveGlobal, which
 * then goes on to close; closing hands the document's words to the owner, whichever list is on
 * show. There is no way back to the document's list other than closing.
 */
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
  /** Stores the words for all documents. */
  readonly onGlobalIgnoreSaved: (words: string) => unknown;
}

interface IgnoredWordsDialogState {
  /**
   * Kept while the global words are shown, because close hands it on from there too.
   */
  readonly text: string;
  /** Set while the words for all documents are shown. */
  readonly globalText?: string;
  readonly isSaving: boolean;
  readonly message?: string;
}

/** The words that spelling ignores: in the document, or after a press of its button in all. */
export class IgnoredWordsDialog extends Component<
  IgnoredWordsDialogProps,
  IgnoredWordsDialogState
> {
  /**
   * The document's words are copied once, on creation; a later change of the prop doesn't reach
   * the field.
   */
  override state: IgnoredWordsDialogState = {
    text: this.props.spellcheckIgnore,
    isSaving: false,
  };

  /** What was entered for the document holds in any case. */
  private readonly close = () => this.props.onClose(this.state.text);

  /**
   * Setting globalText is what switches the mode; the text starts from the stored global words.
   */
  private readonly showGlobal = () =>
    this.setState({ globalText: this.props.globalSpellCheckIgnore });

  private readonly saveGlobal = async () => {
    // Locks the Save button against a second press and removes the message of a failed try.
    this.setState({ isSaving: true, message: undefined });
    try {
      await this.props.onGlobalIgnoreSaved(this.state.globalText ?? "");
    } catch (error) {
      console.error(error);
      // The dialog stays in its global mode with the entered words, so Save can be pressed again.
      // The return keeps it from closing.
      this.setState({ isSaving: false, message: "The words could not be saved." });
      return;
    }
    // Reached only after the global words are stored. isSaving stays set, so the button remains
    // locked while the owner takes the dialog away.
    this.close();
  };

  override render(): ReactNode {
    const { text, globalText, isSaving, message } = this.state;
    // Tested against undefined, because an empty global list is a valid text and must not switch
    // back to the document's. Only edits of the global list count as unsaved changes, as the
    // document's words are handed over on any close.
    const isGlobal = globalText !== undefined;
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
        hasChanges={() => isGlobal && globalText !== this.props.globalSpellCheckIgnore}
        onOk={isGlobal ? this.saveGlobal : this.close}
        onCancel={this.close}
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
              inputRef={goToEnd}
              value={globalText ?? text}
              onChange={({ target: { value } }) => {
                // Each mode writes to its own text, so typing in one leaves the other alone.
                if (isGlobal) this.setState({ globalText: value });
                else this.setState({ text: value });
              }}
            />
          </FormField>
          {!isGlobal && <Button onClick={this.showGlobal}>Configure Ignore Globally</Button>}
        </div>
      </DialogFrame>
    );
  }
}

/** The next word goes below the others. */
function goToEnd(field: HTMLTextAreaElement | null): void {
  // Declared outside the component so that it stays the same function: React calls a ref callback
  // again when it gets a new one, and an inline version would move the caret to the end at each
  // keystroke. On removal it gets null, hence the question marks.
  field?.focus();
  field?.setSelectionRange(field.value.length, field.value.length);
}
