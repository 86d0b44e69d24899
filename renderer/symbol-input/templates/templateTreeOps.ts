/*
 * Reads and edits the template tree without changing it in place. Edits end in updateById, which
 * copies only the folders on the path to the changed node and returns the same object when nothing
 * matched. Callers can therefore compare trees with === to learn whether anything happened. Nodes
 * are found by id, so ids have to be unique across folders and templates.
 */
import { logService } from "../../model/environment/logService.ts";
import type {
  MathTemplates,
  TemplateFolder,
  TemplateItemNode,
} from "../../services/MathTemplateProvider.ts";

export type TemplateTreeNode = TemplateFolder | TemplateItemNode;

/**
 * New folders are spread from this too and share its empty lists, which works because lists are
 * replaced and not pushed to.
 */
const rootFolder: TemplateFolder = {
  id: "root",
  name: "Root",
  nodeType: "folder",
  folders: [],
  items: [],
};

/**
 * The folders in which the user keeps templates. Every operation gives a new tree that shares what
 * it didn't change, and the same tree when there was nothing to do.
 */
export const templateTreeOps = {
  // Without a stored tree, the flat list of templates becomes the content of a fresh root.
  buildOrGetTree: ({ items, tree }: MathTemplates): TemplateFolder =>
    tree ?? {
      ...rootFolder,
      items: items.map(({ id, name }) => ({ id, name, nodeType: "item" })),
    },

  /** By name; equal ones stay in their order. */
  sort: <Node extends { readonly name: string }>(nodes: readonly Node[]): readonly Node[] =>
    nodes.toSorted((one, other) => one.name.localeCompare(other.name, undefined, sorting)),

  findNode,

  /** Nothing for the root. */
  findParentOf(tree: TemplateFolder, id: string): TemplateFolder | undefined {
    // Looks at the direct children first and then asks each folder in turn.
    if ([...tree.items, ...tree.folders].some((node) => node.id === id)) return tree;
    return firstOf(tree.folders, (folder) => templateTreeOps.findParentOf(folder, id));
  },

  findAllChildItemIds: (node: TemplateTreeNode): readonly string[] =>
    node.nodeType === "item"
      ? [node.id]
      : [...node.items, ...node.folders].flatMap(templateTreeOps.findAllChildItemIds),

  changeName: (tree: TemplateFolder, id: string, name: string): TemplateFolder =>
    updateById(tree, id, (node) => ({ ...node, name })),

  // A missing flag counts as open, so the first toggle collapses. For the id of a template nothing
  // changes.
  toggleCollapse: (tree: TemplateFolder, id: string): TemplateFolder =>
    updateFolder(tree, id, (folder) => ({ ...folder, collapsed: !folder.collapsed })),

  /** Into the selected folder, beside the selected template, or else at the top. */
  addItem: (tree: TemplateFolder, selectedId: string | undefined) =>
    add<TemplateItemNode>(tree, selectedId, {
      id: `tl${Math.random()}`,
      name: "New Item",
      nodeType: "item",
    }),

  addFolder: (tree: TemplateFolder, selectedId: string | undefined) =>
    add<TemplateFolder>(tree, selectedId, {
      ...rootFolder,
      id: `tlf${Math.random()}`,
      name: "New Folder",
    }),

  removeNode(
    tree: TemplateFolder,
    id: string,
  ): readonly [tree: TemplateFolder, removed: TemplateTreeNode | undefined] {
    // The root has no parent, so it can't be removed, and an unknown id ends here as well.
    const parent = templateTreeOps.findParentOf(tree, id);
    if (!parent) return [tree, undefined];
    const remaining = updateFolder(tree, parent.id, (folder) => ({
      ...folder,
      folders: folder.folders.filter((node) => node.id !== id),
      items: folder.items.filter((node) => node.id !== id),
    }));
    // Searched in the old parent, as the node is gone from the remaining tree.
    return [remaining, findNode(id, parent)];
  },

  moveNode(tree: TemplateFolder, id: string, folderId: string): TemplateFolder {
    // Otherwise a node dropped on its own folder would be taken out and appended at the end of the
    // list.
    if (templateTreeOps.findParentOf(tree, id)?.id === folderId) return tree;
    const [remaining, node] = templateTreeOps.removeNode(tree, id);
    if (!node || findNode(folderId, tree)?.nodeType !== "folder") return tree;
    // The target was in the whole tree but left with the node, so it is the node itself or lies
    // inside it. With a(b), moving "a" into "b" ends here; appending would lose both.
    if (!findNode(folderId, remaining)) {
      logService.warn("move into its child");
      return tree;
    }
    return append(remaining, folderId, node);
  },
};

/**
 * Digits compare as numbers, so "Item 2" comes before "Item 10".
 */
const sorting: Intl.CollatorOptions = { numeric: true };

/**
 * Gives what find returned and not the item, and stops at the first hit, which suits a search down
 * several branches.
 */
function firstOf<Item, Result>(
  items: readonly Item[],
  find: (item: Item) => Result | undefined,
): Result | undefined {
  for (const item of items) {
    const found = find(item);
    if (found) return found;
  }
  return undefined;
}

/**
 * Has to stay a function declaration: templateTreeOps takes it as a property while the module
 * loads, before this line is reached.
 */
function findNode(id: string, tree: TemplateFolder): TemplateTreeNode | undefined {
  if (tree.id === id) return tree;
  return (
    firstOf(tree.folders, (folder) => findNode(id, folder)) ??
    tree.items.find((node) => node.id === id)
  );
}

function add<Node extends TemplateTreeNode>(
  tree: TemplateFolder,
  selectedId: string | undefined,
  node: Node,
): readonly [tree: TemplateFolder, added: Node | undefined] {
  // No selection means the root, but an id that isn't in the tree gives undefined, and then
  // nothing is added.
  const selected = selectedId === undefined ? tree : findNode(selectedId, tree);
  const folder =
    selected?.nodeType === "item" ? templateTreeOps.findParentOf(tree, selected.id) : selected;
  if (folder?.nodeType !== "folder") return [tree, undefined];
  // Opening makes new folder objects, so the place to append is found again by id.
  return [append(openTo(tree, folder), folder.id, node), node];
}

/** What was added can be seen. */
function openTo(tree: TemplateFolder, folder: TemplateFolder): TemplateFolder {
  // Climbs to the root, toggling only collapsed folders. With "a" and "b" in it both folded, "b"
  // opens first and then "a". The parent is read before the toggle, which leaves its id and flag
  // as they were.
  const parent = templateTreeOps.findParentOf(tree, folder.id);
  const opened = folder.collapsed ? templateTreeOps.toggleCollapse(tree, folder.id) : tree;
  return parent ? openTo(opened, parent) : opened;
}

/**
 * The new node goes last in its list; the order on screen comes from sort.
 */
const append = (tree: TemplateFolder, folderId: string, node: TemplateTreeNode): TemplateFolder =>
  updateFolder(tree, folderId, (folder) =>
    node.nodeType === "item"
      ? { ...folder, items: [...folder.items, node] }
      : { ...folder, folders: [...folder.folders, node] },
  );

const updateFolder = (
  tree: TemplateFolder,
  id: string,
  change: (folder: TemplateFolder) => TemplateFolder,
): TemplateFolder =>
  updateById(tree, id, (node) => (node.nodeType === "folder" ? change(node) : node));

function updateById(
  tree: TemplateFolder,
  id: string,
  change: (node: TemplateTreeNode) => TemplateTreeNode,
): TemplateFolder {
  // The cast holds only as long as change keeps the node type.
  if (tree.id === id) return change(tree) as TemplateFolder;
  // A folder without the id comes back as the same object. Once one has changed, the items needn't
  // be searched.
  const folders = mapChanged(tree.folders, (folder) => updateById(folder, id, change));
  if (folders !== tree.folders) return { ...tree, folders };
  const items = mapChanged(tree.items, (node) =>
    node.id === id ? (change(node) as TemplateItemNode) : node,
  );
  return items === tree.items ? tree : { ...tree, items };
}

/** The same list when no entry changed. */
function mapChanged<Item>(items: readonly Item[], change: (item: Item) => Item): readonly Item[] {
  // map makes a new list each time, so the entries are compared to tell whether the old one can
  // stay.
  const changed = items.map(change);
  return changed.some((item, index) => item !== items[index]) ? changed : items;
}
