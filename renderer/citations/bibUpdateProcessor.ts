import type { MathTypeFuncs } from "../editor-view/types.ts";
import { logService } from "../model/environment/logService.ts";
import type { BibliographyBlock } from "../model/records/citationRecords.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { bibManagerLoader } from "./bibManagerLoader.ts";

export type DocumentHolder = Pick<
  MathTypeFuncs,
  "getCurrentRootModel" | "setCurrentRootModel" | "joinWaitingReferences"
>;

/** Brings a document in line with a changed bibliography database. */
export const bibUpdateProcessor = {
  /** Fails with a message for the user; the document is then as it was. */
  async process(
    editor: DocumentHolder,
    current: BibliographyBlock,
    changed: BibliographyBlock,
  ): Promise<void> {
    const db = bibDocumentHelper.fillDefaultDb(changed.bibDb);
    const { bibAllUpdater, citationEngine } = await bibManagerLoader.import(db).catch((error) => {
      logService.error(error);
      throw new Error("error on loading resources on server, please try again");
    });
    try {
      const cslXml = await citationEngine.loadStyle(db.cslStyle);
      const block = { ...changed, bibDb: { ...db, cslXml } };
      // Read only now: the user may have typed while the style was on its way.
      const model = editor.getCurrentRootModel();
      const updated = bibAllUpdater.updateAll(model, block, current.bibDb?.name);
      // At once: typed citations look for their sources on the page.
      batchedUpdates.in(() => editor.setCurrentRootModel(updated));
      editor.joinWaitingReferences?.(db.items.map(bibDocumentHelper.getCitationKey));
    } catch (error) {
      logService.error(error);
      const { message } = error as Error;
      throw new Error(`Error on updating bibliography. Details: ${message}`);
    }
  },
};
