/*
 * Shows the languages a user added and lets them be edited, removed or extended through a second
 * dialog on top of the list. The list is not kept here: it is read from the props, and the state
 * holds only which entry is being edited or removed. A change goes to localDictionaryService first
 * and then, as a complete new list, to the parent's callback, so a failed first step leaves the
 * stored list as it was. Errors are turned into text and handed to the inner dialog, which stays
 * open.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { spellLanguages } from "../../model/environment/spellLanguages.ts";
import type { UserSpellCheckInfo } from "../../model/records/storeTypes.ts";
import type { AddedDictionary } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { DictionaryEditDialog } from "./DictionaryEditDialog.tsx";
import "./dictionaries.css";
import { localDictionaryService } from "./localDictionaryService.ts";

interface DictionaryManagerDialogProps {
  readonly spellCheckInfo: UserSpellCheckInfo | undefined;
  readonly onSpellCheckInfoChange: (info: UserSpellCheckInfo) => Promise<unknown>;
  readonly onClose: () => void;
}

interface DictionaryManagerDialogState {
  /**
   * "new" opens an empty editor, a record opens the editor for that language, and undefined closes
   * it.
   */
  readonly editing?: AddedDictionary | "new" | undefined;
  readonly removing?: AddedDictionary | undefined;
}

/**
 * Both layers are made once, when the module loads. Made inside render they would be new component
 * types on each pass, and React would mount the dialogs again and lose what was typed.
 */
const ManagerLayer = modalService.getModalDialog();
const InnerLayer = modalService.getModalDialog();

/** The languages that the user added for spelling, to add, change and remove. */
export class DictionaryManagerDialog extends Component<
  DictionaryManagerDialogProps,
  DictionaryManagerDialogState
> {
  override state: DictionaryManagerDialogState = {};

  /**
   * Reads the props at the moment of the call, so code that runs after an await gets the current
   * list and not the one from before it.
   */
  private getAdded = (): readonly AddedDictionary[] => this.props.spellCheckInfo?.addedDics ?? [];

  private readonly closeEditor = (): void => this.setState({ editing: undefined });

  /**
   * Spreads the existing info first because the callback takes the whole record; without that, the
   * other fields, such as the ignored words, would be dropped.
   */
  private store(addedDics: readonly AddedDictionary[]): Promise<unknown> {
    const { onSpellCheckInfoChange, spellCheckInfo } = this.props;
    return onSpellCheckInfoChange({ ...spellCheckInfo, addedDics });
  }

  /**
   * Used for new and for changed languages alike; the id decides which it is. The editor closes
   * only after both steps have succeeded, so after an error the user's input is still there.
   */
  private readonly save = async (
    language: AddedDictionary,
    onError: (message: string) => void,
  ): Promise<void> => {
    try {
      await localDictionaryService.setDic(language);
      // Read after the host has answered, so that a change to the list in the meantime is not
      // overwritten.
      const added = this.getAdded();
      const isKnown = added.some(({ id }) => id === language.id);
      // A known language is replaced at its place, which keeps the order of the list; an unknown
      // one goes to the end.
      await this.store(
        isKnown
          ? added.map((each) => (each.id === language.id ? language : each))
          : [...added, language],
      );
      this.closeEditor();
    } catch (error) {
      onError(describe(error));
    }
  };

  /**
   * The dialog that asks for confirmation passes both callbacks: onSuccess runs after the host and
   * the store are done, onError when either of them fails.
   */
  private readonly remove = async (
    onSuccess: () => void,
    onError: (message: string) => void,
  ): Promise<void> => {
    // Taken before the first await, so the same record is used to delete the copy and to filter
    // the list.
    const { removing } = this.state;
    if (!removing) return;
    try {
      await localDictionaryService.deleteDic(removing);
      await this.store(this.getAdded().filter(({ id }) => id !== removing.id));
      onSuccess();
    } catch (error) {
      onError(describe(error));
    }
  };

  override render(): ReactNode {
    const { editing, removing } = this.state;
    const added = this.getAdded();
    return (
      <ManagerLayer show>
        <DialogFrame
          show
          title="Spellcheck Languages"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 480, minHeight: 240 }}
          showOk={false}
          cancelLabel="Close"
          onCancel={this.props.onClose}
        >
          <div className="dictionary-list">
            {added.length === 0 && (
              <p>
                No language was added yet. A language needs a Hunspell dictionary: a .dic and an
                .aff file.
              </p>
            )}
            <ul>
              {added.map((language) => {
                const name = spellLanguages.langToDisplay(language);
                return (
                  <li key={language.id}>
                    <span title={name}>{name}</span>
                    <Button
                      aria-label={`Edit ${name}`}
                      onClick={() => this.setState({ editing: language })}
                    >
                      Edit
                    </Button>
                    <Button
                      aria-label={`Remove ${name}`}
                      onClick={() => this.setState({ removing: language })}
                    >
                      Remove
                    </Button>
                  </li>
                );
              })}
            </ul>
            <Button onClick={() => this.setState({ editing: "new" })}>Add Language</Button>
          </div>
          <InnerLayer show={!!editing}>
            {editing && (
              <DictionaryEditDialog
                editLang={editing === "new" ? undefined : editing}
                onOk={this.save}
                onClose={this.closeEditor}
              />
            )}
          </InnerLayer>
          {removing && (
            <ConfirmDialog
              show
              title="Remove language"
              okLabel="Remove"
              label={`Remove ${spellLanguages.langToDisplay(removing)} from the languages for spelling?`}
              onOk={this.remove}
              onClose={() => this.setState({ removing: undefined })}
            />
          )}
        </DialogFrame>
      </ManagerLayer>
    );
  }
}

/**
 * Logs the error as well as wording it, so callers need no logging of their own. An error without
 * a message, or with an empty one, gets the general sentence.
 */
function describe(error: unknown): string {
  logService.warn(error);
  const { message } = error as { readonly message?: unknown };
  return typeof message === "string" && message ? message : "The dictionary could not be stored.";
}
