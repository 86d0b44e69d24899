import { isRecord } from "../../renderer/model/records/isRecord.ts";
import { log } from "../log.ts";
import type { EditableTree } from "./treeStructureUtils.ts";

/** Deeper ones would stop every walk through the tree, and with it each start. */
const mostLevels = 500;

/**
 * The stored tree, with a place for every document and directory of the store, however damaged its text
 * is: who can't see a document takes it for lost. What the tree doesn't name comes last, and the
 * content of a directory without a row stands where that would be.
 */
export function readTree(
  text: string,
  documentIds: readonly string[],
  directoryIds: readonly string[],
): EditableTree {
  const missingDocuments = new Set(documentIds);
  const missingDirectories = new Set(directoryIds);
  const tree = readNode(parse(text), 0);
  tree.documentIds.push(...missingDocuments);
  for (const id of missingDirectories) {
    tree.directories.push({ id, documentIds: [], directories: [] });
  }
  return tree;

  function readNode(value: unknown, level: number): EditableTree {
    const { documentIds, directories } = isRecord(value) ? value : {};
    const node: EditableTree = { id: null, documentIds: [], directories: [] };
    for (const id of Array.isArray(documentIds) ? documentIds : []) {
      if (missingDocuments.delete(id)) node.documentIds.push(id);
    }
    for (const directory of Array.isArray(directories) ? directories : []) {
      const id = isRecord(directory) ? directory.id : undefined;
      const hasPlace = level < mostLevels && missingDirectories.delete(id as string);
      const inner = readNode(directory, level + 1);
      if (hasPlace) {
        node.directories.push({ ...inner, id: id as string });
      } else {
        node.documentIds.push(...inner.documentIds);
        node.directories.push(...inner.directories);
      }
    }
    return node;
  }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    log.error("The document tree can't be read, so everything stands at its top: ", error);
    return undefined;
  }
}
