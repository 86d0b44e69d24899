/*
 * Edits one added spelling language, either a preset or one the user defines, and hands it to the
 * owner to be stored. The dialog holds a draft for each kind; the editor shown works on the draft
 * of the chosen kind and returns a whole new record with each change. Saving first checks the
 * draft here, then locks the dialog until the owner closes it or reports a problem.
 */
import { Component, type ReactNode } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { AddedDictionary } from "../../model/records/types.ts";
import { FormField, FormLayout } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./dictionaries.css";
import { type DictionaryKind, dictionaryRecords } from "./dictionaryRecords.ts";
import { DefinedLanguageEditor, PresetLanguageEditor } from "./languageEditors.tsx";

/**
 * The owner has to finish each onOk by closing the dialog or calling onError, because nothing else
 * ends the busy state.
 */
interface DictionaryEditDialogProps {
  /** Absent when a language is added. */
  readonly editLang?: AddedDictionary | undefined;
  /** Stores the language and closes the dialog, or says what went wrong. */
  readonly onOk: (language: AddedDictionary, onError: (message: string) => void) => void;
  readonly onClose: () => void;
}

interface DictionaryEditDialogState {
  /**
   * Chooses the draft that is shown and the one that is saved; the other is dropped when the
   * dialog closes.
   */
  readonly type: DictionaryKind;
  /** Both are kept while the user changes between them. */
  readonly records: Readonly<Record<DictionaryKind, AddedDictionary>>;
  readonly message?: string | undefined;
  readonly isBusy: boolean;
}

/**
 * The keys are the kinds themselves. With "as const" they stay literal types, so the key from the
 * select box can go straight into the state.
 */
const kinds = [
  { key: "preset-lang", value: "Preset" },
  { key: "defined-lang", value: "Define" },
] as const;

export class DictionaryEditDialog extends Component<
  DictionaryEditDialogProps,
  DictionaryEditDialogState
> {
  /**
   * The spread comes last so that the edited language takes the place of the empty draft of its
   * kind. Its version is raised once, on opening: a missing ver becomes 1 and 3 becomes 4, and
   * saving again after an error doesn't raise it further.
   */
  override state: DictionaryEditDialogState = {
    type: this.props.editLang?.type ?? "preset-lang",
    records: {
      "preset-lang": dictionaryRecords.create("preset-lang"),
      "defined-lang": dictionaryRecords.create("defined-lang"),
      ...(this.props.editLang && { [this.props.editLang.type]: raiseVersion(this.props.editLang) }),
    },
    isBusy: false,
  };

  /**
   * The record's own type decides which draft it replaces, so an editor must leave the type as it
   * is. A message about the earlier contents is cleared with the first change.
   */
  private readonly change = (language: AddedDictionary): void =>
    this.setState(({ records }) => ({
      records: { ...records, [language.type]: language },
      message: undefined,
    }));

  private readonly save = (): void => {
    const { records, type } = this.state;
    const message = dictionaryRecords.findProblem(records[type]);
    // One update sets both: a problem is shown and the dialog stays usable, while no problem
    // clears the old message and locks it.
    this.setState({ message, isBusy: !message });
    if (message) return;
    // Only the error path unlocks the dialog, with the draft intact for another try. On success
    // the owner removes it.
    this.props.onOk(records[type], (problem) => this.setState({ message: problem, isBusy: false }));
  };

  override render(): ReactNode {
    const { editLang, onClose } = this.props;
    const { isBusy, message, records, type } = this.state;
    // Switching the kind swaps the component type, so React discards the old editor with any state
    // of its own. What was entered survives because the drafts live in this dialog.
    const Editor = type === "preset-lang" ? PresetLanguageEditor : DefinedLanguageEditor;
    return (
      <DialogFrame
        show
        title={editLang ? "Edit Spellcheck/Dictionary" : "Add Spellcheck/Dictionary"}
        size="medium"
        scroll="body"
        style={{ ...modalService.getCenterStyle(), width: 560 }}
        okLabel="OK"
        busy={isBusy}
        contentDisabled={isBusy}
        isOkDisabled={isBusy}
        isProgressing={isBusy}
        message={message}
        onOk={this.save}
        onCancel={onClose}
      >
        <div className="dictionary-editor">
          <FormLayout>
            <FormField label="Type:">
              <SelectBox
                width={250}
                disabled={!!editLang}
                data={kinds}
                value={type}
                onChange={(key) => this.setState({ type: key, message: undefined })}
              />
            </FormField>
            <fieldset>
              <Editor language={records[type]} onChange={this.change} />
            </fieldset>
          </FormLayout>
          {isBusy && appEnvironment.downloadAndUsingLocalDic() && (
            <p role="status">Please wait to Download Dictionary to Machine ...</p>
          )}
        </div>
      </DialogFrame>
    );
  }
}

/** The spelling worker of the language starts anew with the changed dictionary. */
const raiseVersion = (language: AddedDictionary): AddedDictionary => ({
  ...language,
  ver: (language.ver ?? 0) + 1,
});
