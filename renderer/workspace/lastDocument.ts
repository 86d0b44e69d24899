import { type LoadedDocument, storePaths } from "../model/records/storeTypes.ts";
import { httpClient } from "../services/httpClient.ts";
import { documentAccess } from "./documentAccess.ts";
import type { AppState } from "./types.ts";

const standingTime = 3000;

let waiting: { readonly id: string; readonly timer: ReturnType<typeof setTimeout> } | undefined;

/**
 * The next start opens the document that was in front last. One that stops or closes the window would
 * do so at every start, so the store counts the starts after which it hasn't stood for a while.
 */
export const lastDocument = {
  remember({ user }: AppState, document: LoadedDocument) {
    clearTimeout(waiting?.timer);
    waiting = undefined;
    const isOwn = !user.isAnonymous && !document.ltiContext;
    if (!isOwn || !documentAccess.isDocumentWriteable(document)) return;
    waiting = { id: document.id, timer: setTimeout(lastDocument.confirm, standingTime) };
  },

  /** Somebody works with it. */
  confirm() {
    if (!waiting) return;
    clearTimeout(waiting.timer);
    httpClient.httpPut(storePaths.documentEditing(waiting.id)).catch(() => {});
    waiting = undefined;
  },

  /** Before the start shows it. */
  async countStart(id: string) {
    // A store that can only be read opens its documents all the same.
    await httpClient.httpDelete(storePaths.documentEditing(id)).catch(() => {});
  },
};
