import { logService } from "../model/environment/logService.ts";
import { parseFromSavedModel, stringifyForCopy } from "../model/records/savedDocument.ts";
import type { LoadedDocument, SaveRequest, UnsavedText } from "../model/records/storeTypes.ts";
import type { EditorModel } from "../model/records/types.ts";
import { backupDocStore } from "./backupDocStore.ts";

/** However the program ends, no more than this is lost. */
export const copyInterval = 2000;

const waiting = new Map<string, EditorModel>();
let isTimed = false;

/** Keeps what is written and not saved yet over the end of the program. */
export const unsavedTexts = {
  /** Comes with every typed letter, so it only takes a note. */
  keep(id: string, model: EditorModel) {
    waiting.set(id, model);
    if (isTimed) return;
    isTimed = true;
    setTimeout(writeCopies, copyInterval);
  },
  /** Without waiting for the end of the interval. */
  writeCopies,

  /** What was written in an earlier run and isn't in the store. */
  async find(document: LoadedDocument): Promise<UnsavedText | undefined> {
    try {
      const { id, storeId, updatedDate } = document;
      const record = await backupDocStore.findUnsaved(id, updatedDate, storeId);
      const model = parseFromSavedModel(record?.data);
      if (!record || !model) return undefined;
      const stored = parseFromSavedModel(document.originalFetchedDataJson);
      if (!stored || contentOf(model) !== contentOf(stored)) {
        return { model, updatedAt: record.updatedAt };
      }
      await backupDocStore.settle(document.id, record.data);
    } catch (error) {
      // The stored text opens all the same.
      logService.error(error);
    }
    return undefined;
  },

  /** The store has the text; what was written meanwhile stays. */
  async settle({ id, model }: Pick<SaveRequest, "id" | "model">, text: string) {
    // Copies that are made while somebody writes lack the measured sizes.
    const copy = typeof model === "object" ? stringifyForCopy(model) : text;
    const latest = waiting.get(id);
    if (latest && stringifyForCopy(latest) === copy) waiting.delete(id);
    await backupDocStore.settle(id, text, copy);
  },

  /** Their documents are deleted. */
  async remove(ids: readonly string[]) {
    for (const id of ids) waiting.delete(id);
    await backupDocStore.remove(ids);
  },

  /** The user doesn't want it. */
  async giveUp(id: string) {
    waiting.delete(id);
    await backupDocStore.settle(id);
  },
};

async function writeCopies(): Promise<void> {
  isTimed = false;
  const copies = [...waiting].map(([id, model]) =>
    backupDocStore.save(id, stringifyForCopy(model)),
  );
  waiting.clear();
  await Promise.all(copies);
}

/** Without regard to the order of its fields, and to sizes that are measured anew. */
function contentOf({ delayRenderCache: _sizes, av: _version, ...fields }: EditorModel): string {
  return JSON.stringify(Object.entries(fields).sort(([a], [b]) => (a < b ? -1 : 1)));
}
