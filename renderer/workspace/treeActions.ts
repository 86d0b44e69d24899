// What the user does to the document tree. The store agrees first, then the state's tree follows; a
// refusal is thrown with the message for the user, and changes nothing.

import type { DocumentTreeNodes, SharedItem, TreeNodeRef } from "../model/records/storeTypes.ts";
import type { EditorModel } from "../model/records/types.ts";
import { documentTreeService } from "../services/documentTreeService.ts";
import { unsavedTexts } from "../services/unsavedTexts.ts";
import { documentSaveAction } from "./documentSaveAction.ts";
import { customDocuments, setTree } from "./stateChanges.ts";
import { treeNodeOps } from "./treeNodeOps.ts";
import type { DeferredOperation } from "./types.ts";

/** Gives the id of what it made; the top level is the directory without an id. */
type Creation = DeferredOperation<Promise<string>>;

export const addDocument =
  (name: string, directoryId: string | null): Creation =>
  async (dispatch, getState) => {
    const node = await documentTreeService.addNewDocument(name, directoryId);
    dispatch(setTree(treeNodeOps.addDocument(getState().documents.tree, node, directoryId)));
    return node.id;
  };

/** New documents begin with the page that the user has chosen for them. */
export const applyDefaultPage =
  (id: string): DeferredOperation<Promise<void>> =>
  async (_dispatch, getState) => {
    const { complexObject } = getState().user.settings.generalSettings ?? {};
    const page = complexObject?.defaultPageInformation;
    if (!page) return;
    const document = await documentTreeService.fetchFullDocument(id);
    const { pageSettings, theoremInfo } = page;
    const data = { ...document.data, pageSettings, theoremInfo };
    await documentTreeService.saveAndIgnore(id, { ...document, data });
  };

export const addDirectory =
  (name: string, directoryId: string | null): Creation =>
  async (dispatch, getState) => {
    const node = await documentTreeService.addNewDirectory(name, directoryId);
    dispatch(setTree(treeNodeOps.addDirectory(getState().documents.tree, node, directoryId)));
    return node.id;
  };

export const duplicateDocument =
  (name: string, sourceId: string, directoryId: string | null): Creation =>
  async (dispatch, getState) => {
    // The store copies what it has.
    if (!(await documentSaveAction.saveBeforeLeaving(dispatch, getState, sourceId))) {
      throw new Error("The document could not be saved, so it was not duplicated.");
    }
    const node = await documentTreeService.duplicateDocument(name, sourceId, directoryId);
    dispatch(setTree(treeNodeOps.addDocument(getState().documents.tree, node, directoryId)));
    return node.id;
  };

export const deleteNodes =
  (nodes: readonly TreeNodeRef[]): DeferredOperation<Promise<void>> =>
  async (dispatch, getState) => {
    // The store keeps a file of what is younger than its last backup.
    for (const id of listDocumentsOf(getState().documents.tree, nodes)) {
      await documentSaveAction.saveBeforeLeaving(dispatch, getState, id);
    }
    const answer = await documentTreeService.deleteItems(nodes);
    const { tree } = getState().documents;
    const ids = nodes.map(({ id }) => id);
    dispatch(
      setTree(
        "info" in answer
          ? treeNodeOps.deleteDocuments(tree, ids)
          : treeNodeOps.constructTree(tree, answer),
      ),
    );
    const left = new Set(treeNodeOps.listDocumentIds(getState().documents.tree));
    void unsavedTexts.remove(treeNodeOps.listDocumentIds(tree).filter((id) => !left.has(id)));
  };

function listDocumentsOf(tree: DocumentTreeNodes, nodes: readonly TreeNodeRef[]) {
  return nodes.flatMap(({ id, type }) => {
    if (type === "document") return id;
    const directory = treeNodeOps.findDirectory(tree, id);
    return directory ? treeNodeOps.listDocumentIds(directory) : [];
  });
}

export const moveNodes =
  (nodes: readonly TreeNodeRef[], directoryId: string | null): DeferredOperation<Promise<void>> =>
  async (dispatch, getState) => {
    const structure = await documentTreeService.move(nodes, directoryId);
    dispatch(setTree(treeNodeOps.constructTree(getState().documents.tree, structure)));
  };

export const addSharedLink =
  (link: string): DeferredOperation<Promise<void>> =>
  async (dispatch, getState) => {
    const { type, node } = await documentTreeService.addSharedLink(link);
    const { sharedTree } = getState().documents;
    const next =
      type === "document"
        ? treeNodeOps.addSharedDoc(sharedTree, node)
        : treeNodeOps.addSharedDir(sharedTree, node);
    dispatch(setTree(undefined, next));
  };

/** Takes something out of what others share; its open documents close. */
export const removeSharedItem =
  ({ type, node }: SharedItem): DeferredOperation<Promise<void>> =>
  async (dispatch, getState) => {
    const { ownSharedLink: link = "" } = node;
    const closed = type === "document" ? [node.id] : treeNodeOps.listDocumentIds(node);
    for (const id of closed) {
      // What was written in it belongs to others, too.
      if (!(await documentSaveAction.saveBeforeLeaving(dispatch, getState, id))) {
        throw new Error("A document could not be saved, so nothing was removed.");
      }
    }
    await documentTreeService.removeSharedLink(link);
    const { sharedTree } = getState().documents;
    const isOther = ({ ownSharedLink }: SharedItem["node"]) => ownSharedLink !== link;
    const documents = sharedTree.documents.filter(isOther);
    const directories = sharedTree.directories.filter(isOther);
    dispatch(setTree(undefined, { ...sharedTree, documents, directories }));
  };

/** Stores a text that can't go where it belongs as a new document. */
export const keepCopy =
  (name: string, data: EditorModel): DeferredOperation<Promise<void>> =>
  async (dispatch) => {
    const node = await documentTreeService.addNewDocument(name);
    // Not `setTree`, which closes what is in no tree: perhaps the very document.
    dispatch(
      customDocuments((state) => ({ ...state, tree: treeNodeOps.addDocument(state.tree, node) })),
    );
    const document = await documentTreeService.fetchFullDocument(node.id);
    await documentTreeService.saveAndIgnore(node.id, { ...document, data });
  };
