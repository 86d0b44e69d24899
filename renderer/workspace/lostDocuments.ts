import { logService } from "../model/environment/logService.ts";
import { parseFromSavedModel } from "../model/records/savedDocument.ts";
import type { InitAnswer } from "../model/records/storeTypes.ts";
import { backupDocStore } from "../services/backupDocStore.ts";
import { keepCopy } from "./treeActions.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type { DeferredOperation } from "./types.ts";

let store: InitAnswer["store"];

/**
 * Who puts back an older backup of the store loses the documents that were made since then. The page
 * still has copies of their texts.
 */
export const lostDocuments = {
  setStore:
    (found: InitAnswer["store"]): DeferredOperation<void> =>
    (_dispatch, getState) => {
      store = found;
      backupDocStore.setOrigins((id) => {
        const node = treeNodeOps.findDocument(getState().documents.tree, id);
        return node && found && { name: node.name, storeId: found.id };
      });
    },

  /** Makes them documents again, and answers their names. */
  restore: (): DeferredOperation<Promise<readonly string[]>> => async (dispatch, getState) => {
    const names: string[] = [];
    if (!store) return names;
    const known = new Set(treeNodeOps.listDocumentIds(getState().documents.tree));
    for (const { documentId, name, writtenAt } of await backupDocStore.listDocuments(store.id)) {
      // A tree that was changed since then has lost the document by the user's wish.
      if (writtenAt <= store.changedAt || known.has(documentId)) continue;
      try {
        const model = parseFromSavedModel((await backupDocStore.findUnsaved(documentId, 0))?.data);
        if (!model) continue;
        await dispatch(keepCopy(name, model));
        await backupDocStore.remove([documentId]);
        names.push(name);
      } catch (error) {
        logService.error(error);
      }
    }
    return names;
  },
};
