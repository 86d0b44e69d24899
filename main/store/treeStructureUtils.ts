/*
 * Searches and edits the nested tree of ids by plain recursion. Edits change the given nodes and
 * their arrays, so a caller must hold a tree that it may change and save it afterwards. Searches
 * go depth first and stop at the first match, which relies on an id standing in one place. Missing
 * ids give undefined, false or no change rather than an error; throwing is left to the routes.
 */
import type { TreeNodeRef, TreeStructure } from "../../renderer/model/records/storeTypes.ts";

/** A `TreeStructure` that a route has read and is changing before it stores it again. */
export interface EditableTree {
  id: string | null;
  documentIds: string[];
  directories: EditableTree[];
}

/** Look-ups in the stored tree, and edits of it in place. */
export const treeStructureUtils = {
  getAllDocumentIds,
  getAllDirectoryIds,
  findDirectory,
  findAndAtChild,
  isAncestorOfDirectory,
  standardize,
  removeDirectory,
  removeDocument,
};

/** Those of the sub-directories come first. */
function getAllDocumentIds(node: TreeStructure): string[] {
  return [...node.directories.flatMap(getAllDocumentIds), ...node.documentIds];
}

/**
 * The directory itself comes before those below it: for D with E inside and F inside that, the
 * result is D, E, F. The root has no id and is skipped.
 */
function getAllDirectoryIds(node: TreeStructure): string[] {
  const below = node.directories.flatMap(getAllDirectoryIds);
  return node.id === null ? below : [node.id, ...below];
}

/** The root answers to null. */
function findDirectory(node: EditableTree, id: string | null): EditableTree | undefined {
  if (node.id === id) return node;
  for (const directory of node.directories) {
    const found = findDirectory(directory, id);
    if (found) return found;
  }
  return undefined;
}

function findAndAtChild(
  tree: EditableTree,
  parentId: string | null | undefined,
  newDirectoryId: string,
): EditableTree {
  // Without a parent id the new directory goes to the root. With an id that isn't found, the tree
  // comes back unchanged.
  const parent = parentId ? findDirectory(tree, parentId) : tree;
  parent?.directories.push({ id: newDirectoryId, documentIds: [], directories: [] });
  return tree;
}

function documentExists(node: EditableTree, documentId: string): boolean {
  return (
    node.documentIds.includes(documentId) ||
    node.directories.some((directory) => documentExists(directory, documentId))
  );
}

/** The node itself doesn't count. */
function directoryExistAtChild(node: EditableTree, directoryId: string): boolean {
  return node.directories.some((directory) => findDirectory(directory, directoryId));
}

/**
 * False for an unknown ancestor, and also when both ids are the same, so a caller that must rule
 * out the directory itself compares the ids too.
 */
function isAncestorOfDirectory(tree: EditableTree, ancestorId: string, directoryId: string) {
  const ancestor = findDirectory(tree, ancestorId);
  return ancestor !== undefined && directoryExistAtChild(ancestor, directoryId);
}

/** The nodes without those that another requested directory brings along. */
function standardize(tree: EditableTree, nodes: readonly TreeNodeRef[]): TreeNodeRef[] {
  // Chosen directories that aren't in the tree drop out here, as they can bring nothing along.
  const directories = nodes.flatMap((node) =>
    node.type === "directory" ? (findDirectory(tree, node.id) ?? []) : [],
  );
  // For e, F and a, with e inside F, this leaves F and a. Ids that the tree doesn't know stay in,
  // so the later removal can report them. The order of the request is kept.
  return nodes.filter(
    (node) =>
      !directories.some((directory) =>
        node.type === "document"
          ? documentExists(directory, node.id)
          : directoryExistAtChild(directory, node.id),
      ),
  );
}

/**
 * Looks among the children, so the node it starts from can't be removed. The directory is cut out
 * of its parent's array and returned with its content.
 */
function removeDirectory(node: EditableTree, id: string): EditableTree | undefined {
  const index = node.directories.findIndex((directory) => directory.id === id);
  if (index >= 0) return node.directories.splice(index, 1)[0];
  for (const directory of node.directories) {
    const removed = removeDirectory(directory, id);
    if (removed) return removed;
  }
  return undefined;
}

/**
 * Takes out one occurrence, from this node's own list if it is there and otherwise from the first
 * directory below that has it.
 */
function removeDocument(node: EditableTree, id: string): string | undefined {
  const index = node.documentIds.indexOf(id);
  if (index >= 0) return node.documentIds.splice(index, 1)[0];
  for (const directory of node.directories) {
    const removed = removeDocument(directory, id);
    if (removed) return removed;
  }
  return undefined;
}
