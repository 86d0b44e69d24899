import lzString from "lz-string";
import { logService } from "../model/environment/logService.ts";
import { parseFromSavedModel, stringifyForSave } from "../model/records/savedDocument.ts";
import type { EditorModel } from "../model/records/types.ts";
import { createWelcomeDocument } from "../model/records/welcomeDocument.ts";

const contentKey = "math-data";
const probeKey = "__some_random_key_you_are_not_going_to_use__";

/** The one document of somebody who is not signed in, kept compressed in this page's storage. */
class AnonymousPageStorage {
  readonly isSupport = probeStorage();
  /** In place of a storage that is blocked; gone with the page. */
  private readonly memoryStorage = new Map<string, string>();

  /** Throws when the storage refuses, for example because it is full. */
  savePageContent(model: EditorModel | string) {
    const text = lzString.compressToUTF16(stringifyForSave(model) ?? "");
    if (this.isSupport) localStorage.setItem(contentKey, text);
    else this.memoryStorage.set(contentKey, text);
  }

  loadPageContent(): { readonly model: EditorModel; readonly raw: string } {
    const stored = this.isSupport
      ? localStorage.getItem(contentKey)
      : this.memoryStorage.get(contentKey);
    const raw = stored
      ? lzString.decompressFromUTF16(stored)
      : stringifyForSave(createWelcomeDocument());
    const model = parseFromSavedModel(raw);
    // What is stored stays, so that it can still be looked at.
    if (!raw || !model) throw new Error("The document kept in this browser is damaged");
    if (!stored) this.savePageContent(raw);
    return { model, raw };
  }
}

export const anonymousPageStorage = new AnonymousPageStorage();

function probeStorage(): boolean {
  try {
    localStorage.setItem(probeKey, probeKey);
    localStorage.removeItem(probeKey);
    logService.info("Page storage is supported");
    return true;
  } catch {
    logService.warn("Page storage is not supported");
    return false;
  }
}
