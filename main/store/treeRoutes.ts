/*
 * Adds, renames, moves, deletes and folds directories and documents at the page's request. Changes
 * of the structure follow one pattern: read the tree, edit its nodes in place, then save it whole.
 * The take functions throw when a node is missing, which ends the handler before `saveTree`. Rows
 * and tree are changed together, because the tree holds just ids and the names live in the rows.
 */
import {
  type DeleteNodesAnswer,
  type DirectoryNode,
  storePaths,
  type TreeStructure,
} from "../../renderer/model/records/storeTypes.ts";
import { keepDeletedDocuments } from "./deletedDocuments.ts";
import type { LocalDb } from "./localDb.ts";
import type { LocalRequestRouter } from "./localRequestRouter.ts";
import { buildDirectoryNode } from "./rendererTree.ts";
import {
  readCollapsedToggles,
  readDirectoryId,
  readFields,
  readName,
  readNodes,
} from "./requestBodies.ts";
import { type EditableTree, treeStructureUtils } from "./treeStructureUtils.ts";

/** Each request changes the tree in one transaction; a node that is put somewhere stands last. */
export function addTreeRoutes(router: LocalRequestRouter, db: LocalDb, backupFolder: string) {
  router.post(storePaths.newDirectory, ({ body }): DirectoryNode => {
    const fields = readFields(body);
    const name = readName(fields);
    const parentId = readDirectoryId(fields);
    return db.transaction(() => {
      const tree = db.getTree();
      // Called for its throw: `findAndAtChild` passes over an unknown parent in silence, and the
      // new row would then have no place in the tree.
      findTarget(tree, parentId);
      const id = db.addDirectory(name);
      db.saveTree(treeStructureUtils.findAndAtChild(tree, parentId, id));
      return { id, name, collapsed: false, documents: [], directories: [] };
    });
  });

  router.put(storePaths.directoryRename(":id"), ({ params, body }) => {
    db.renameDirectory(params.id ?? "", readName(readFields(body)));
    return {};
  });

  router.get(storePaths.directory(":id"), ({ params }) =>
    buildDirectoryNode(db, findTarget(db.getTree(), params.id ?? "")),
  );

  router.put(storePaths.moveNodes, ({ body }): TreeStructure => {
    const fields = readFields(body);
    const nodes = readNodes(fields.nodes);
    const targetId = readDirectoryId(fields);
    return db.transaction(() => {
      const tree = db.getTree();
      // A reference into `tree` that stays valid while other nodes are taken out, since the edits
      // work on the same objects.
      const target = findTarget(tree, targetId);
      // With a directory and a document inside it both chosen, just the directory is moved and the
      // document stays in it.
      for (const { id, type } of treeStructureUtils.standardize(tree, nodes)) {
        if (type === "document") {
          // Taken out before it is pushed, so a document that already stands in the target moves
          // to its end instead of appearing twice.
          target.documentIds.push(takeDocument(tree, id));
          continue;
        }
        // Must come before the directory is taken out. Afterwards the target would hang in the
        // removed part, and the search from the root would no longer find the ancestor. The root,
        // null, lies in no directory and needs no check.
        if (
          targetId !== null &&
          (id === targetId || treeStructureUtils.isAncestorOfDirectory(tree, id, targetId))
        ) {
          throw new Error("A directory can not be moved into itself");
        }
        target.directories.push(takeDirectory(tree, id));
      }
      db.saveTree(tree);
      return tree;
    });
  });

  router.put(storePaths.deleteNodes, async ({ body }): Promise<DeleteNodesAnswer> => {
    const nodes = readNodes(readFields(body).idInfo);
    // Awaited before the transaction, whose callback runs without a pause. If it rejects, nothing
    // is deleted. The tree is read after the wait, so changes made meanwhile are seen.
    await keepDeletedDocuments(db, nodes, backupFolder);
    return db.transaction(() => {
      const tree = db.getTree();
      const chosen = treeStructureUtils.standardize(tree, nodes);
      const documentIds: string[] = [];
      const directoryIds: string[] = [];
      for (const { id, type } of chosen) {
        if (type === "document") {
          documentIds.push(takeDocument(tree, id));
        } else {
          // The removed directory still holds its whole content, from which the ids of all rows to
          // delete are gathered.
          const directory = takeDirectory(tree, id);
          documentIds.push(...treeStructureUtils.getAllDocumentIds(directory));
          directoryIds.push(...treeStructureUtils.getAllDirectoryIds(directory));
        }
      }
      db.deleteDocuments(documentIds);
      db.deleteDirectories(directoryIds);
      db.saveTree(tree);
      // The page gets the new tree when a directory went, and a short note when there were just
      // documents.
      return directoryIds.length === 0 ? { info: "none" } : tree;
    });
  });

  router.put(storePaths.treeInfo, ({ body }) => {
    db.setCollapsed(readCollapsedToggles(readFields(body)));
    return {};
  });
}

/**
 * For null this is the root. The result is the node itself, not a copy, so callers edit the tree
 * through it.
 */
export function findTarget(tree: EditableTree, directoryId: string | null): EditableTree {
  const target = treeStructureUtils.findDirectory(tree, directoryId);
  if (!target) throw new Error("The directory is no longer in the store");
  return target;
}

/**
 * Turns a missing id into an error, so that undefined is never pushed into a list of ids.
 */
function takeDocument(tree: EditableTree, id: string): string {
  const taken = treeStructureUtils.removeDocument(tree, id);
  if (taken === undefined) throw new Error("The document is no longer in the store");
  return taken;
}

function takeDirectory(tree: EditableTree, id: string): EditableTree {
  const taken = treeStructureUtils.removeDirectory(tree, id);
  if (!taken) throw new Error("The directory is no longer in the store");
  return taken;
}
