/*
 * Flattens the nested tree into the rows that are visible, each with its place among its siblings
 * and the directories around it. The small helpers below turn rows into references and look nodes
 * up, taking id and type together as the identity of a node.
 */
import type {
  DirectoryNode,
  DocumentNode,
  DocumentTreeNodes,
  TreeNodeRef,
} from "../../../model/records/storeTypes.ts";

interface RowPlace {
  /** The ids of the directories around the node, the outermost first. */
  readonly path: readonly string[];
  /** Counted from 1 among the nodes beside it. */
  readonly position: number;
  readonly siblings: number;
}

interface DocumentRow extends RowPlace {
  readonly type: "document";
  readonly node: DocumentNode;
}

interface DirectoryRow extends RowPlace {
  readonly type: "directory";
  readonly node: DirectoryNode;
}

export type TreeRow = DocumentRow | DirectoryRow;

/** What the tree shows from top to bottom: at each level the directories, then the documents. */
export function buildTreeRows(tree: DocumentTreeNodes): readonly TreeRow[] {
  const rows: TreeRow[] = [];
  const add = (
    { directories, documents }: DocumentTreeNodes | DirectoryNode,
    path: readonly string[],
  ) => {
    // Directories and documents share one numbering: with 2 directories and 3 documents, the first
    // document is at position 3 of 5.
    const siblings = directories.length + documents.length;
    directories.forEach((node, index) => {
      rows.push({ type: "directory", node, path, position: index + 1, siblings });
      // Descending right after the push puts the contents directly below their directory; a
      // collapsed one gives only its own row. The path is copied, not extended, because sibling
      // rows share the array.
      if (!node.collapsed) add(node, [...path, node.id]);
    });
    documents.forEach((node, index) => {
      const position = directories.length + index + 1;
      rows.push({ type: "document", node, path, position, siblings });
    });
  };
  add(tree, []);
  return rows;
}

export const refOf = ({ type, node }: TreeRow): TreeNodeRef => ({ id: node.id, type });

export const isSameNode = (a: TreeNodeRef, b: TreeNodeRef): boolean =>
  a.id === b.id && a.type === b.type;

export const holdsNode = (nodes: readonly TreeNodeRef[], node: TreeNodeRef): boolean =>
  nodes.some((other) => isSameNode(other, node));

/**
 * Gives -1 for no node as well as for one without a row, such as a document inside a collapsed
 * directory.
 */
export const findRowIndex = (rows: readonly TreeRow[], node: TreeNodeRef | undefined): number =>
  node ? rows.findIndex((row) => row.node.id === node.id && row.type === node.type) : -1;
