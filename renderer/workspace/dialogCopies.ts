import { logService } from "../model/environment/logService.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { stringifyForCopy } from "../model/records/savedDocument.ts";
import { backupDocStore } from "../services/backupDocStore.ts";
import { copyInterval, unsavedTexts } from "../services/unsavedTexts.ts";
import { waitingChanges } from "../ui/dialogs/waitingChanges.ts";
import { documentInfoProvider } from "./documentSaveAction.ts";

const runner = scheduler.createLaterRunObject("first-request", copyInterval);
/** The document whose copy holds what is written in a dialog. */
let keptId: string | undefined;
let newest = 0;

/**
 * What is written in a dialog is in no document before OK. Until then the page keeps the document as
 * OK would leave it, beside the document's own copy: Cancel leaves that as it was.
 */
export const dialogCopies = {
  start() {
    void backupDocStore.takeOverDialogs();
    waitingChanges.follow((isClosed) => {
      // After OK the document has it by then.
      if (isClosed) scheduler.waitALitteWhile(dialogCopies.write);
      else runner.later(dialogCopies.write);
    });
  },

  async write(): Promise<void> {
    const current = ++newest;
    const { externalSaveHandler, id, model } = documentInfoProvider.getCurrentDocumentInfo() ?? {};
    // Others who edit a document keep its text.
    if (!id || !model || externalSaveHandler) return;
    try {
      const changed = await waitingChanges.addTo(model);
      if (current !== newest) return;
      if (changed !== model) {
        keptId = id;
        await backupDocStore.saveWithDialog(id, stringifyForCopy(changed));
      } else if (keptId) {
        void unsavedTexts.writeCopies();
        const removed = keptId;
        keptId = undefined;
        await backupDocStore.removeWithDialog(removed);
      }
    } catch (error) {
      logService.warn(error);
    }
  },
};
