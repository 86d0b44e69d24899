/*
 * Narrows a document tree to the documents whose name contains the typed text, whatever the case.
 * The two helpers work level by level and build new directory objects, so the tree that was passed
 * in keeps its folds.
 */
import type {
  DirectoryNode,
  DocumentNode,
  DocumentTreeNodes,
} from "../../../model/records/storeTypes.ts";

/** Searches the names of documents; directories stay, unfolded, for what they hold. */
export const treeNameFilter = {
  filter(tree: DocumentTreeNodes, text: string): DocumentTreeNodes {
    // Without text the very same tree object comes back, folds included.
    if (!text) return tree;
    const query = text.toLowerCase();
    return {
      id: tree.id,
      directories: filterDirs(tree.directories, query),
      documents: filterDocs(tree.documents, query),
    };
  },
};

/**
 * Children are filtered before the test for emptiness, so a chain of directories without a match
 * vanishes from the inside out. A directory's own name isn't compared: "Physics" holding only
 * "notes" is dropped for "phys".
 */
function filterDirs(directories: readonly DirectoryNode[], query: string): DirectoryNode[] {
  return directories
    .map((directory) => ({
      ...directory,
      collapsed: false,
      directories: filterDirs(directory.directories, query),
      documents: filterDocs(directory.documents, query),
    }))
    .filter((directory) => directory.directories.length + directory.documents.length > 0);
}

function filterDocs(documents: readonly DocumentNode[], query: string): DocumentNode[] {
  return documents.filter(({ name }) => name.toLowerCase().includes(query));
}
