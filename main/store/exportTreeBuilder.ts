import type { TreeNodeRef, TreeStructure } from "../../renderer/model/records/storeTypes.ts";

interface CheckedNode {
  readonly id: string | null;
  directories: CheckedNode[];
  documents: CheckedDocument[];
  /** The export keeps it. */
  checked: boolean;
  /** The user chose it. */
  readonly originalChecked: boolean;
}

interface CheckedDocument {
  readonly id: string;
  checked: boolean;
}

/**
 * The part of the tree that an archive of the chosen nodes holds: chosen directories with all
 * their content, and no more of the path above them than it takes to keep them apart.
 */
export function buildTree(tree: TreeStructure, nodes: readonly TreeNodeRef[]): TreeStructure {
  const root = markChosen(tree, nodes);
  completeMarks(root);
  removeUnchecked(root);
  return toTreeStructure(findNewRoot(root));
}

function markChosen(node: TreeStructure, nodes: readonly TreeNodeRef[]): CheckedNode {
  const isChosen = (type: TreeNodeRef["type"], id: string | null) =>
    nodes.some((chosen) => chosen.type === type && chosen.id === id);
  const checked = isChosen("directory", node.id);
  return {
    id: node.id,
    directories: node.directories.map((directory) => markChosen(directory, nodes)),
    documents: node.documentIds.map((id) => ({ id, checked: isChosen("document", id) })),
    checked,
    originalChecked: checked,
  };
}

function completeMarks(node: CheckedNode) {
  const chosenBelow = hasCheckedBelow(node);
  if (node.checked && !chosenBelow) checkEverythingBelow(node);
  if (chosenBelow) node.checked = true;
  node.directories.forEach(completeMarks);
}

function hasCheckedBelow(node: CheckedNode): boolean {
  return (
    node.documents.some((document) => document.checked) ||
    node.directories.some((directory) => directory.checked || hasCheckedBelow(directory))
  );
}

function checkEverythingBelow(node: CheckedNode) {
  for (const document of node.documents) document.checked = true;
  for (const directory of node.directories) {
    directory.checked = true;
    checkEverythingBelow(directory);
  }
}

function removeUnchecked(node: CheckedNode) {
  node.documents = node.documents.filter((document) => document.checked);
  node.directories = node.directories.filter((directory) => directory.checked);
  node.directories.forEach(removeUnchecked);
}

function findNewRoot(node: CheckedNode): CheckedNode {
  if (node.originalChecked) return node;
  const [directory, ...others] = node.directories;
  if (!directory) return { ...node, id: null };
  // Its own documents would be lost if it handed over to its only directory.
  return others.length === 0 && node.documents.length === 0 ? findNewRoot(directory) : node;
}

function toTreeStructure(node: CheckedNode): TreeStructure {
  return {
    id: node.id,
    documentIds: node.documents.map((document) => document.id),
    directories: node.directories.map(toTreeStructure),
  };
}
