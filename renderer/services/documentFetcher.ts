/*
 * Gets a document from the place that its open parameters and tree node point to, and makes it
 * ready to show. Course work, old versions, the anonymous page's document and ordinary documents
 * each have their own source, but all end as the same kind of record. That record's model is then
 * prepared in place while a search for unsaved text runs beside it. Waiting goes through the
 * cancellation token, which is also handed to the requests. A refusal with a status becomes a
 * StatusError, so callers can tell it from a lost connection.
 */
import { asyncUtils, type CancellationToken } from "../model/environment/asyncUtils.ts";
import {
  type DocumentNode,
  type HistoryContentBody,
  type LoadedDocument,
  type LtiRequest,
  type OpenParams,
  storePaths,
} from "../model/records/storeTypes.ts";
import { welcomeDocumentName } from "../model/records/welcomeDocument.ts";
import { anonymousPageStorage } from "./anonymousPageStorage.ts";
import { documentPreparer } from "./documentPreparer.ts";
import { envSettings } from "./envSettings.ts";
import { createRequestKey, fetchedDocumentParser } from "./fetchedDocumentParser.ts";
import { httpClient } from "./httpClient.ts";
import { unsavedTexts } from "./unsavedTexts.ts";

/** A refusal by the store or the service, with the status of its answer. */
export class StatusError extends Error {
  readonly statusCode: number;

  constructor(message: string, statusCode: number) {
    super(message);
    this.statusCode = statusCode;
  }
}

/**
 * Fetches a document, reads it and loads its fonts, so that it can be shown at once. Its node in the
 * tree says where it is kept; versions and course work have none.
 */
export const documentFetcher = {
  async fetch(
    params: OpenParams,
    node: DocumentNode | undefined,
    operation: CancellationToken,
  ): Promise<LoadedDocument> {
    // Has to come before the next line, where requestDocument already sends its request before
    // operation.wait is entered.
    operation.check();
    const document = await operation.wait(requestDocument(params, node, operation));
    // Started now and collected after the preparation, so that the search and the loading of fonts
    // overlap.
    const searching = unsavedTexts.find(document);
    const fontFamilies = await operation.wait(documentPreparer.run(document.data));
    const unsavedText = await operation.wait(searching);
    // Zero unless the page's address asks for a delay, and then no timer is started.
    const delay = envSettings.getDelayFetchMilisecond();
    if (delay) await operation.wait(asyncUtils.delay(delay));
    // The preparer changed document.data in place, so the spread already carries the repaired
    // model.
    return { ...document, fontFamilies, lastOpenParams: params, unsavedText };
  },
};

function requestDocument(
  params: OpenParams,
  node: DocumentNode | undefined,
  operation: CancellationToken,
): Promise<LoadedDocument> {
  // The order decides: ltiRequest wins over byHistory, and both win over what the node says.
  // Without a node the document's own address is used.
  const { docId, byHistory, ltiRequest } = params;
  if (ltiRequest) return fetchCourseDocument(docId, ltiRequest, operation);
  if (byHistory) {
    const { originalDocId, docName, createdDate } = byHistory;
    const body: HistoryContentBody = { docName, createDate: createdDate };
    return read(
      httpClient.httpPost(storePaths.historyContent(originalDocId, docId), body, {}, operation),
    );
  }
  if (node?.isAnonymous) return loadAnonymousDocument(docId);
  // The shared address needs all three node fields. Both forms stay open for one more query
  // parameter: docId "d" with the link "a/b" gives /api/documents/by-shared/d?sharedLink=a%2Fb&,
  // otherwise the address ends in "?".
  const address =
    node?.notOwner && node.shareType && node.ownSharedLink
      ? `/api/documents/by-shared/${docId}?sharedLink=${encodeURIComponent(node.ownSharedLink)}&`
      : `${storePaths.document(docId)}?`;
  return read(httpClient.httpGet(address, undefined, operation));
}

async function fetchCourseDocument(
  docId: string,
  request: LtiRequest,
  operation: CancellationToken,
): Promise<LoadedDocument> {
  const { type, stdId, accessKey, session } = request;
  const get = (path: string) => httpClient.httpGet(`/api/lti/${path}/content`, {}, operation);
  // The key opens one document of one course; the service wants it as bare text.
  const openWithKey = (path: string) =>
    httpClient.httpPost(
      `/api/lti/${path}/content`,
      accessKey,
      { "Content-Type": "text/plain" },
      operation,
    );
  // The entries are functions so that only the chosen route sends a request; calling get or
  // openWithKey here would send them all.
  const routes: Record<string, () => Promise<Response>> = {
    "ins-sdoc": () => get(`ins-sdoc/${docId}/${stdId}`),
    "ins-sdoc-current-std": () => openWithKey(`ins-sdoc/current-student/${docId}`),
    "std-sdoc-current-ins": () => get(`std-sdoc/current-ins/${docId}`),
    "ins-sdoc-original": () => openWithKey(`ins-sdoc/original/${docId}`),
    "doc-submit-current-std": () => get(`doc-submit/current-student/${docId}`),
    "original-doc-submit-current-std": () => get(`doc-submit/original/current-student/${docId}`),
    "doc-submit": () => get(`doc-submit/${stdId}/${docId}`),
    "original-doc-submit-ins": () => get(`doc-submit/original/${stdId}/${docId}`),
  };
  // A plain lookup would also find inherited members, so a type such as "constructor" would pass
  // for a route.
  const route = Object.hasOwn(routes, type) ? routes[type] : undefined;
  if (!route) throw new Error(`There is no course document of the type "${type}"`);
  const document = await read(route());
  const { ltiContext } = document;
  // The session comes from the request and replaces one in the answer's ltiContext. An answer
  // without that context is returned as it is.
  return ltiContext ? { ...document, ltiContext: { ...ltiContext, session } } : document;
}

/**
 * Sends no request: the content comes from the page's own storage, in the form that the parser
 * gives to fetched documents.
 */
async function loadAnonymousDocument(id: string): Promise<LoadedDocument> {
  await asyncUtils.delay(300);
  const { model, raw } = anonymousPageStorage.loadPageContent();
  return {
    id,
    name: welcomeDocumentName,
    data: model,
    originalFetchedDataJson: raw,
    settings: {},
    requestRandomKey: createRequestKey(),
    isAnonymous: true,
  };
}

async function read(answer: Promise<Response>): Promise<LoadedDocument> {
  let text: string;
  try {
    text = await (await answer).text();
  } catch (error) {
    // A cancelled request keeps its own error, so that it isn't reported as a lost connection.
    if (asyncUtils.isAbortError(error)) throw error;
    // Errors that aren't managed count as status 0, which leads to the connection message. A
    // managed error with status 404 becomes a StatusError that carries 404 and its message.
    const { status, message } = httpClient.isManagedError(error)
      ? error
      : { status: 0, message: "" };
    if (status) throw new StatusError(message, status);
    throw new Error("Connection error, could not load next document");
  }
  // Stands outside the try, so a document that can't be parsed keeps its own error instead of the
  // connection message.
  return fetchedDocumentParser.parseFullFetchedDocumentData(text);
}
