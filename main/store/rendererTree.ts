/*
 * Joins the stored tree, which holds ids alone, with names and flags from the document and
 * directory rows. Both exported functions load the rows into maps once and let one recursive walk
 * look each id up there, so the depth of the tree costs no further queries.
 */
import type {
  DirectoryNode,
  DocumentNode,
  DocumentTreeNodes,
  TreeStructure,
} from "../../renderer/model/records/storeTypes.ts";
import type { LocalDb } from "./localDb.ts";

/** The stored tree with the names and flags that the page shows; ids without a row are left out. */
export function buildRendererTree(db: LocalDb): DocumentTreeNodes {
  return { id: null, ...contentOf(db.getTree(), readNodes(db)) };
}

export function buildDirectoryNode(db: LocalDb, structure: TreeStructure): DirectoryNode {
  // The structure is wrapped in a made-up root, so that the same walk gives the directory its own
  // row too.
  const [node] = contentOf(
    { id: null, documentIds: [], directories: [structure] },
    readNodes(db),
  ).directories;
  if (!node) throw new Error("The directory is no longer in the store");
  return node;
}

function readNodes(db: LocalDb) {
  return {
    documents: new Map(db.getAllDocumentOverviews().map(({ id, name }) => [id, { id, name }])),
    directories: new Map(db.getAllDirectories().map((directory) => [directory.id, directory])),
  };
}

function contentOf(
  structure: TreeStructure,
  nodes: ReturnType<typeof readNodes>,
): { documents: DocumentNode[]; directories: DirectoryNode[] } {
  return {
    documents: structure.documentIds.flatMap((id) => nodes.documents.get(id) ?? []),
    directories: structure.directories.flatMap((directory) => {
      const row = nodes.directories.get(directory.id ?? "");
      // A directory without a row goes with everything below it, since the walk doesn't enter it.
      return row ? { ...row, ...contentOf(directory, nodes) } : [];
    }),
  };
}
