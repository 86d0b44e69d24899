import type { CancellationToken } from "../model/environment/asyncUtils.ts";
import {
  type CollapsedToggle,
  type DeleteNodesAnswer,
  type DeleteNodesBody,
  type DirectoryNode,
  type DocumentNode,
  type DocumentTreeNodes,
  type InitResponse,
  type LoadedDocument,
  type MoveNodesBody,
  type NewNodeBody,
  type SaveResult,
  type SharedItem,
  storePaths,
  type TreeInfoBody,
  type TreeNodeRef,
  type TreeStructure,
} from "../model/records/storeTypes.ts";
import { anonymousPageStorage } from "./anonymousPageStorage.ts";
import { DocumentSaver, ownDocument } from "./DocumentSaver.ts";
import { fetchedDocumentParser } from "./fetchedDocumentParser.ts";
import { httpClient } from "./httpClient.ts";
import { initResponseProcessor } from "./initResponseProcessor.ts";

type DirectoryId = string | null | undefined;

/**
 * Changes of the document tree in the store, one request each. The callers put the answers into the
 * page's own tree. An absent directory is the top level.
 */
export const documentTreeService = {
  async fetchInit(): Promise<InitResponse> {
    const response = await httpClient.httpGet(`${storePaths.init}?sharedLink=`);
    return initResponseProcessor.processInitResponse(await response.json());
  },

  async fetchFullDocument(id: string): Promise<LoadedDocument> {
    const response = await httpClient.httpGet(storePaths.document(id));
    return fetchedDocumentParser.parseFullFetchedDocumentData(await response.text());
  },

  addNewDocument: (
    name: string,
    directoryId?: DirectoryId,
    operation?: CancellationToken,
  ): Promise<DocumentNode> => addNode(storePaths.newDocument, { name, directoryId }, operation),

  duplicateDocument: (
    name: string,
    sourceId: string,
    directoryId?: DirectoryId,
  ): Promise<DocumentNode> =>
    addNode(storePaths.documentDuplicate(sourceId), { name, directoryId }),

  addNewDirectory: (
    name: string,
    directoryId?: DirectoryId,
    operation?: CancellationToken,
  ): Promise<DirectoryNode> => addNode(storePaths.newDirectory, { name, directoryId }, operation),

  /** With everything below it. */
  getDirectory: (id: string): Promise<DirectoryNode> =>
    readJson(httpClient.httpGet(storePaths.directory(id))),

  /** Answers the whole new shape, for `constructTree`. */
  move(nodes: readonly TreeNodeRef[], directoryId?: DirectoryId): Promise<TreeStructure> {
    const body: MoveNodesBody = { nodes, directoryId };
    return readJson(httpClient.httpPut(storePaths.moveNodes, body));
  },

  deleteItems(nodes: readonly TreeNodeRef[]): Promise<DeleteNodesAnswer> {
    const body: DeleteNodesBody = { idInfo: nodes };
    return readJson(httpClient.httpPut(storePaths.deleteNodes, body));
  },

  /** Puts what a link leads to among what others share with the user. */
  addSharedLink: (link: string): Promise<SharedItem> =>
    readJson(httpClient.httpPost(toSharedPath(link))),

  /** The owner keeps it, and the link goes on leading there. */
  async removeSharedLink(link: string): Promise<void> {
    await httpClient.httpDelete(toSharedPath(link));
  },

  async notifyTreeInfo(collapsedToggles: readonly CollapsedToggle[]): Promise<void> {
    const body: TreeInfoBody = { collapsedToggles };
    await httpClient.httpPut(storePaths.treeInfo, body);
  },

  async setSidebarWidthSettings(width: number): Promise<void> {
    await httpClient.httpPut(storePaths.sidebarWidth(width));
  },

  /** Writes a document that no tab holds. */
  saveAndIgnore: (id: string, document: LoadedDocument): Promise<SaveResult> =>
    new DocumentSaver().save(
      { id, model: document.data, rowVersion: document.rowVersion },
      ownDocument,
    ),

  /**
   * Puts what was written before signing in into the user's first document, and gives its id. It
   * waits for the save, or the document would open without it.
   */
  async handleFirstUserLogin(tree: DocumentTreeNodes): Promise<string | undefined> {
    const id = tree.documents[0]?.id;
    if (!id) return undefined;
    const { model } = anonymousPageStorage.loadPageContent();
    await new DocumentSaver().save({ id, model }, ownDocument);
    return id;
  },
};

/** Only the online service has these. */
const toSharedPath = (link: string) => `/api/tree/shared?sharedLink=${encodeURIComponent(link)}`;

function addNode<Node>(
  path: string,
  body: NewNodeBody,
  operation?: CancellationToken,
): Promise<Node> {
  return readJson(httpClient.httpPost(path, body, undefined, operation));
}

async function readJson<Answer>(request: Promise<Response>): Promise<Answer> {
  return (await request).json();
}
