import { useState } from "react";
import { logService } from "../../model/environment/logService.ts";
import type { LoadedDocument, UnsavedText } from "../../model/records/storeTypes.ts";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { keepStoredText, showUnsavedText } from "../../workspace/documentOpener.ts";

interface UnsavedTextDialogProps {
  readonly document: LoadedDocument;
  readonly text: UnsavedText;
}

const ModalDialog = modalService.getModalDialog();

/** Offers what was written in the document and isn't in the store: the program ended before it could be
 * saved, or an older copy of the store was put back. */
export function UnsavedTextDialog({ document, text }: UnsavedTextDialogProps) {
  const [isOpen, setIsOpen] = useState(true);
  const [isKeeping, setIsKeeping] = useState(false);
  return (
    <ModalDialog show={isOpen}>
      <ConfirmDialog
        show={isOpen}
        title="Unsaved text"
        label={`"${document.name}" was changed until ${text.updatedAt}, and the saved text lacks these changes. Do you want to go on with the changed one? The other one stays in the history.`}
        okLabel="Use changed text"
        cancelLabel="Keep saved text"
        mustBeRead
        isProgressing={isKeeping}
        onOk={(onSuccess, onError) => {
          appStore
            .dispatch(showUnsavedText(document, text))
            .then(onSuccess, (error: Error) => onError(error.message));
        }}
        onClose={async (isWanted) => {
          if (!isWanted) {
            // The document is read anew then, so nothing may be written in it before.
            setIsKeeping(true);
            // After a failure the text is offered again.
            await appStore.dispatch(keepStoredText(document, text)).catch(logService.warn);
          }
          setIsOpen(false);
        }}
      />
    </ModalDialog>
  );
}
