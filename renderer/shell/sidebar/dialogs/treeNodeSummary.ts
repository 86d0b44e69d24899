/*
 * Turns a selection of nodes into short text for the dialogs and counts the documents that a
 * deletion would take along. Callers first resolve the references to named nodes against a tree,
 * then pass these on to be joined into one line. The counting works on the references themselves
 * and walks down the directories.
 */
import type {
  DirectoryNode,
  DocumentTreeNodes,
  TreeNodeRef,
} from "../../../model/records/storeTypes.ts";
import { treeNodeOps } from "../../../workspace/treeNodeOps.ts";

interface NamedNode extends TreeNodeRef {
  readonly name: string;
}

/**
 * A name of 40 characters stays whole; one of 41 is cut to 40 and gets "..." after it.
 */
const maxNameLength = 40;

/** Says in one line which nodes are meant: the first by its name, the others by their number. */
export const treeNodeSummary = {
  /** A node that is gone meanwhile is left out. */
  buildNamedNodeInfo(tree: DocumentTreeNodes, nodes: readonly TreeNodeRef[]): NamedNode[] {
    // Keeps the order, so the first node still found is the one that gets named.
    return nodes.flatMap(({ id, type }) => {
      const find = type === "directory" ? treeNodeOps.findDirectory : treeNodeOps.findDocument;
      const node = find(tree, id);
      return node ? { id, type, name: node.name } : [];
    });
  },

  // A document "Plan" followed by two directories and a document gives "Document: Plan, and 2
  // directories, and a document".
  fromTreeNodes([first, ...others]: readonly NamedNode[]): string {
    if (!first) return "(Nothing)";
    const directories = others.filter(({ type }) => type === "directory").length;
    const documents = others.length - directories;
    return [
      `${first.type === "directory" ? "Directory" : "Document"}: ${ellipseIfToLong(first.name)}`,
      buildCountStr(directories, "directories", "a directory"),
      buildCountStr(documents, "documents", "a document"),
    ]
      .filter(Boolean)
      .join(", ");
  },

  /** Also those of directories inside; each counts once, however often it is meant. */
  countDocumentsInside(tree: DocumentTreeNodes, nodes: readonly TreeNodeRef[]): number {
    // A set, because a directory may be selected together with one inside it, whose documents are
    // then visited twice.
    const ids = new Set<string>();
    const add = ({ documents, directories }: DirectoryNode) => {
      for (const { id } of documents) ids.add(id);
      directories.forEach(add);
    };
    for (const { id, type } of nodes) {
      const directory = type === "directory" && treeNodeOps.findDirectory(tree, id);
      if (directory) add(directory);
    }
    return ids.size;
  },
};

function buildCountStr(count: number, plural: string, singular: string): string {
  // The empty text is filtered out before joining, so a zero count leaves no stray comma.
  if (count === 0) return "";
  return `and ${count === 1 ? singular : `${count} ${plural}`}`;
}

function ellipseIfToLong(name: string): string {
  if (!name) return "(Nothing)";
  return name.length > maxNameLength ? `${name.slice(0, maxNameLength)}...` : name;
}
