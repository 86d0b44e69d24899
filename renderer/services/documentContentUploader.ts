/*
 * Writes a document twice: a backup copy on this machine, then the same text to the store with a
 * PUT request. The copy gets a head start of limited length, so it delays the request but cannot
 * block it. The address follows from the save request and its context: a course route if one fits,
 * else a shared link or the document's own path. Once the request is under way, refusals and
 * network failures both reach the caller as managed errors.
 */
import { asyncUtils } from "../model/environment/asyncUtils.ts";
import { stringifyForSave } from "../model/records/savedDocument.ts";
import {
  type LtiRequest,
  type SaveContext,
  type SaveRequest,
  type SaveResult,
  storePaths,
} from "../model/records/storeTypes.ts";
import { backupDocStore } from "./backupDocStore.ts";
import {
  addressRequest,
  createConnectionError,
  describeStatus,
  httpClient,
  type ManagedError,
  sessionExpiredMessage,
} from "./httpClient.ts";
import { unsavedTexts } from "./unsavedTexts.ts";

/** A slow database of the page must not hold back the save. */
const longestCopy = 1000;

/** Sends the whole text of a document. Fails with a `ManagedError`. */
export const documentContentUploader = {
  async upload(
    request: SaveRequest,
    context: SaveContext,
    signal: AbortSignal,
  ): Promise<SaveResult> {
    const json = stringifyForSave(request.model);
    if (!json) throw new Error("There is no document to save");
    // First: else a kill right after the save leaves an older copy, which the next start would offer.
    const copying = backupDocStore.save(request.id, json);
    // The race ends the waiting, not the copying: a copy that takes longer than 1000 ms goes on
    // while the request is sent.
    await Promise.race([copying, asyncUtils.delay(longestCopy)]);
    const { address, credentials } = addressRequest(addressOf(request, context));
    try {
      // An absent or empty rowVersion spreads to nothing, so its header is left out instead of
      // being sent as "undefined".
      const response = await fetch(address, {
        method: "PUT",
        headers: {
          Accept: "application/json, text/plain, */*",
          "Content-Type": "text/plain",
          ...(request.rowVersion && { "x-row-version": request.rowVersion }),
        },
        credentials,
        body: json,
        signal,
      });
      // fetch also resolves for error statuses, so a refusal has to be thrown by hand. The catch
      // below passes it on unchanged.
      if (!response.ok) throw await readRefusal(response);
      // Not awaited, so the caller gets its result without waiting for this bookkeeping.
      void unsavedTexts.settle(request, json);
      return { nextRowVersion: response.headers.get("x-next-row-version") ?? undefined };
    } catch (error) {
      // What isn't managed yet, such as the TypeError of fetch when the network is down, becomes a
      // connection error.
      throw httpClient.isManagedError(error) ? error : createConnectionError();
    }
  },
};

/**
 * A course route wins even when byShared is set. A course type that findCoursePath doesn't know
 * falls through to the other two addresses.
 */
function addressOf({ id, ltiRequest }: SaveRequest, { byShared, sharedLink }: SaveContext): string {
  const coursePath = ltiRequest && findCoursePath(id, ltiRequest);
  if (coursePath) return `/api/lti/${coursePath}/content`;
  return byShared
    ? `/api/documents/by-shared/${id}/content?sharedLink=${encodeURIComponent(sharedLink ?? "")}`
    : storePaths.documentContent(id);
}

/**
 * The order of the ids differs by route: for id "d" and stdId "7", "ins-sdoc" gives ins-sdoc/d/7,
 * but "submit-doc-for-ins" gives doc-submit/7/d.
 */
function findCoursePath(id: string, { type, stdId }: LtiRequest): string | undefined {
  switch (type) {
    case "ins-sdoc":
      return `ins-sdoc/${id}/${stdId}`;
    case "ins-sdoc-current-std":
      return `ins-sdoc/current-student/${id}`;
    case "std-sdoc-current-ins":
      return `std-sdoc/current-ins/${id}`;
    case "submit-doc-for-ins":
      return `doc-submit/${stdId}/${id}`;
    default:
      return undefined;
  }
}

async function readRefusal(response: Response): Promise<ManagedError> {
  const { status } = response;
  const refuse = (message: string, marks?: Partial<ManagedError>): ManagedError => ({
    isManaged: true,
    status,
    message,
    ...marks,
  });
  switch (status) {
    case 401:
    case 403:
      return refuse(sessionExpiredMessage, { notLoggedIn: true });
    case 413:
      return refuse("Your document has exceeded content limit");
    case 409:
      return refuse(
        "Another Session has been modified this document, please refresh the page to get latest version",
        { saveConflict: true },
      );
    case 422:
      // Here the message comes from the body of the answer; the other cases don't read the body.
      return refuse((await response.json()).message);
    default:
      return refuse(describeStatus(response));
  }
}
