/*
 * Sends a save to the server, or keeps it in the page when the context is anonymous, not shared,
 * and the request has no `ltiRequest`. A server save leaves its token in a map under the
 * document's id, where the next save of that document finds and cancels it. Managed errors are
 * turned into `SaveError` objects, while others, cancellations included, can pass through as they
 * came.
 */
import { CancellationToken } from "../model/environment/asyncUtils.ts";
import type {
  DocumentSaveHandler,
  SaveContext,
  SaveRequest,
  SaveResult,
} from "../model/records/storeTypes.ts";
import { anonymousPageStorage } from "./anonymousPageStorage.ts";
import { documentContentUploader } from "./documentContentUploader.ts";
import { httpClient } from "./httpClient.ts";

/** How a save fails, unless a newer save of the same document cancels it with an `AbortError`. */
export interface SaveError {
  readonly customErrorType: "server-save-error" | "local-save-error";
  readonly message: string;
  readonly notLoggedIn?: boolean | undefined;
  readonly saveConflict?: boolean | undefined;
}

export const ownDocument: SaveContext = { isAnonymous: false, byShared: false };
export const saveTimeoutMs = 30_000;
const localSaveMessage = "Save failed in private mode, please login or use without private mode";

/** Sends documents to the store, one save at a time for each: the newest takes the place. */
export class DocumentSaver implements DocumentSaveHandler {
  private readonly pending = new Map<string, CancellationToken>();

  save(request: SaveRequest, context: SaveContext): Promise<SaveResult> {
    return !context.isAnonymous || context.byShared || request.ltiRequest
      ? this.handleServerSave(request, context)
      : saveInPage(request);
  }

  cleanUpResources() {
    // The cancelled saves still run their `finally` later; they find no entry there and leave the
    // map alone.
    for (const operation of this.pending.values()) operation.cancel();
    this.pending.clear();
  }

  /** The answer, the time limit and a cancellation race; the first to come settles the save. */
  private async handleServerSave(request: SaveRequest, context: SaveContext): Promise<SaveResult> {
    const { id } = request;
    // No `await` stands between this and `set`, so two calls in a row can't both miss each other.
    this.pending.get(id)?.cancel();
    const operation = new CancellationToken();
    this.pending.set(id, operation);
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timeout = new Promise<never>((_resolve, reject) => {
      timer = setTimeout(() => reject(createTimeoutError()), saveTimeoutMs);
    });
    try {
      const upload = documentContentUploader.upload(request, context, operation.signal);
      // Without this `await`, `finally` would run at once and cancel the upload that has just
      // begun.
      return await operation.wait(Promise.race([upload, timeout]));
    } catch (error) {
      throw httpClient.isManagedError(error) ? toSaveError(error) : error;
    } finally {
      clearTimeout(timer);
      // Ends the request of a save that ran out of time.
      operation.cancel();
      // A save that was replaced gets here after the newer one has stored its token. Deleting
      // without the comparison would leave that newer save out of reach of a third.
      if (this.pending.get(id) === operation) this.pending.delete(id);
    }
  }
}

function createTimeoutError(): SaveError {
  return {
    customErrorType: "server-save-error",
    message: `Could not save document within ${saveTimeoutMs / 1000}s, please try again`,
    notLoggedIn: false,
  };
}

function toSaveError(error: {
  readonly message: string;
  readonly isConnectionError?: boolean | undefined;
  readonly notLoggedIn?: boolean | undefined;
  readonly saveConflict?: boolean | undefined;
}): SaveError {
  const { isConnectionError, message, notLoggedIn, saveConflict } = error;
  return {
    customErrorType: "server-save-error",
    message: isConnectionError ? "Connection error, could not save document" : message,
    notLoggedIn,
    saveConflict,
  };
}

async function saveInPage({ model }: SaveRequest): Promise<SaveResult> {
  try {
    // A request without a model stores nothing and still counts as saved.
    if (model) anonymousPageStorage.savePageContent(model);
    return {};
  } catch {
    const error: SaveError = { customErrorType: "local-save-error", message: localSaveMessage };
    throw error;
  }
}
