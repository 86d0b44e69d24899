import type {
  DirectoryNode,
  DocumentNode,
  DocumentTreeNodes,
  TreeNodeRef,
  TreeStructure,
} from "../model/records/storeTypes.ts";

type Level = DocumentTreeNodes | DirectoryNode;

/** A directory named for an operation; the top level has no id. */
export interface DirectoryRef {
  readonly id: string | null;
  readonly type: "directory";
}

/**
 * The page's copy of the document tree. Every operation returns a new tree and keeps the branches
 * that it did not change; the whole tree when it changed nothing.
 */
export const treeNodeOps = {
  findDocument(tree: DocumentTreeNodes, id: string): DocumentNode | undefined {
    return findLevel(tree, (level) => level.documents.find((node) => node.id === id));
  },

  listDocumentIds: (tree: Level): readonly string[] =>
    levelsOf(tree).flatMap((level) => level.documents.map(({ id }) => id)),

  findDirectory(tree: DocumentTreeNodes, id: string): DirectoryNode | undefined {
    return findLevel(tree, (level) => level.directories.find((node) => node.id === id));
  },

  /** Puts what an update returns in the place of its node; nothing leaves the node as it is. */
  updateTree(
    tree: DocumentTreeNodes,
    updateDocument?: (node: DocumentNode) => DocumentNode | undefined,
    updateDirectory?: (node: DirectoryNode) => DirectoryNode | undefined,
  ): DocumentTreeNodes {
    const update = <L extends Level>(level: L): L =>
      withNodes(
        level,
        updateDocument
          ? mapNodes(level.documents, (node) => updateDocument(node) ?? node)
          : level.documents,
        mapNodes(level.directories, (node) => update(updateDirectory?.(node) ?? node)),
      );
    return update(tree);
  },

  updateMultipleDirectories(
    tree: DocumentTreeNodes,
    update: (node: DirectoryNode) => DirectoryNode,
  ): DocumentTreeNodes {
    return treeNodeOps.updateTree(tree, undefined, update);
  },

  expandAll(tree: DocumentTreeNodes): DocumentTreeNodes {
    return treeNodeOps.updateMultipleDirectories(tree, (node) =>
      node.collapsed ? { ...node, collapsed: false } : node,
    );
  },

  /** The nodes of the tree in the shape that the store answered. */
  constructTree(tree: DocumentTreeNodes, structure: TreeStructure): DocumentTreeNodes {
    const documents = new Map<string, DocumentNode>();
    const directories = new Map<string, DirectoryNode>();
    for (const level of levelsOf(tree)) {
      for (const node of level.documents) documents.set(node.id, node);
      for (const node of level.directories) directories.set(node.id, node);
    }
    // The page has no name for a node that it doesn't know: it shows at the next start.
    const build = <L extends Level>(level: L, shape: TreeStructure): L =>
      withNodes(
        level,
        keepIfSame(
          level.documents,
          shape.documentIds.flatMap((id) => documents.get(id) ?? []),
        ),
        keepIfSame(
          level.directories,
          shape.directories.flatMap((child) => {
            const node = child.id === null ? undefined : directories.get(child.id);
            return node ? build(node, child) : [];
          }),
        ),
      );
    return build(tree, structure);
  },

  deleteDocuments(tree: DocumentTreeNodes, ids: readonly string[]): DocumentTreeNodes {
    const deleted = new Set(ids);
    const remove = <L extends Level>(level: L): L =>
      withNodes(
        level,
        keepIfSame(
          level.documents,
          level.documents.filter((node) => !deleted.has(node.id)),
        ),
        mapNodes(level.directories, remove),
      );
    return remove(tree);
  },

  /** A new node stands last, as it does in the store. */
  addDocument: (
    tree: DocumentTreeNodes,
    node: DocumentNode,
    directoryId?: string | null,
  ): DocumentTreeNodes =>
    updateLevel(tree, directoryId, (level) => ({
      ...level,
      documents: [...level.documents, node],
    })),

  addDirectory: (
    tree: DocumentTreeNodes,
    node: DirectoryNode,
    directoryId?: string | null,
  ): DocumentTreeNodes =>
    updateLevel(tree, directoryId, (level) => ({
      ...level,
      directories: [...level.directories, node],
    })),

  /** A link leads to one thing, however often it is added. */
  addSharedDoc: (sharedTree: DocumentTreeNodes, node: DocumentNode): DocumentTreeNodes =>
    holdsLink(sharedTree.documents, node) ? sharedTree : treeNodeOps.addDocument(sharedTree, node),

  addSharedDir: (sharedTree: DocumentTreeNodes, node: DirectoryNode): DocumentTreeNodes =>
    holdsLink(sharedTree.directories, node)
      ? sharedTree
      : treeNodeOps.addDirectory(sharedTree, node),

  /**
   * Where the nodes may not be moved: into a directory among them, into anything inside one, and
   * to where one of them is already.
   */
  getBlackListForMovingTo(tree: DocumentTreeNodes, nodes: readonly TreeNodeRef[]): DirectoryRef[] {
    const refused = new Set<string | null>();
    for (const node of nodes) {
      const holder = levelsOf(tree).find((level) => holds(level, node));
      if (!holder) continue;
      refused.add(holder.id);
      if (node.type === "document") continue;
      const directory = holder.directories.find(({ id }) => id === node.id);
      for (const level of directory ? levelsOf(directory) : []) refused.add(level.id);
    }
    return Array.from(refused, (id) => ({ id, type: "directory" }));
  },

  /** Nothing for a node at the top level. */
  parentOf(tree: DocumentTreeNodes, node: TreeNodeRef): DirectoryNode | undefined {
    const parent = levelsOf(tree).find((level) => holds(level, node));
    return parent && parent.id !== null ? parent : undefined;
  },
};

type Shared = Pick<DocumentNode, "ownSharedLink">;

const holdsLink = (nodes: readonly Shared[], { ownSharedLink }: Shared): boolean =>
  nodes.some((node) => node.ownSharedLink === ownSharedLink);

function holds(level: Level, { id, type }: TreeNodeRef): boolean {
  const nodes = type === "document" ? level.documents : level.directories;
  return nodes.some((node) => node.id === id);
}

/** The level itself and all below it. */
function levelsOf(level: Level): Level[] {
  return [level, ...level.directories.flatMap(levelsOf)];
}

function findLevel<T>(level: Level, find: (level: Level) => T | undefined): T | undefined {
  const found = find(level);
  if (found) return found;
  for (const directory of level.directories) {
    const inner = findLevel(directory, find);
    if (inner) return inner;
  }
  return undefined;
}

function updateLevel(
  tree: DocumentTreeNodes,
  directoryId: string | null | undefined,
  update: <L extends Level>(level: L) => L,
): DocumentTreeNodes {
  if (directoryId == null) return update(tree);
  return treeNodeOps.updateMultipleDirectories(tree, (node) =>
    node.id === directoryId ? update(node) : node,
  );
}

function withNodes<L extends Level>(
  level: L,
  documents: readonly DocumentNode[],
  directories: readonly DirectoryNode[],
): L {
  return documents === level.documents && directories === level.directories
    ? level
    : { ...level, documents, directories };
}

function mapNodes<Node>(nodes: readonly Node[], map: (node: Node) => Node): readonly Node[] {
  return keepIfSame(nodes, nodes.map(map));
}

function keepIfSame<Node>(nodes: readonly Node[], next: readonly Node[]): readonly Node[] {
  return next.length === nodes.length && next.every((node, index) => node === nodes[index])
    ? nodes
    : next;
}
