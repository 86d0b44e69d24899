/*
 * Checks the tree operations on one small fixed tree, mostly by object identity. The expectations
 * with `toBe` hold only while an operation hands back the very objects that it did not change, so
 * a deep copy with equal content would fail them. The tree is shared by the tests, which works
 * because the operations build new levels instead of writing into old ones.
 */
import { expect, test } from "vitest";
import type { DirectoryNode, DocumentTreeNodes } from "../model/records/storeTypes.ts";
import { treeNodeOps } from "./treeNodeOps.ts";

const directory = (id: string, fields: Partial<DirectoryNode> = {}): DirectoryNode => ({
  id,
  name: `${id}'s name`,
  collapsed: true,
  documents: [],
  directories: [],
  ...fields,
});
const leaf = (id: string) => ({ id, name: `${id}'s name` });

// top: d0, A { d1, B { d2 } }, C
const tree: DocumentTreeNodes = {
  id: null,
  documents: [leaf("d0")],
  directories: [
    directory("A", {
      documents: [leaf("d1")],
      directories: [directory("B", { documents: [leaf("d2")] })],
    }),
    directory("C"),
  ],
};

// The structure holds ids only, so names and folding have to come from the old tree. Here d1 goes
// from A to C, and C now stands before A.
test("a move keeps every node with its name and whether it is folded", () => {
  const moved = treeNodeOps.constructTree(tree, {
    id: null,
    documentIds: ["d0"],
    directories: [
      { id: "C", documentIds: ["d1"], directories: [] },
      {
        id: "A",
        documentIds: [],
        directories: [{ id: "B", documentIds: ["d2"], directories: [] }],
      },
    ],
  });
  expect(moved.directories.map(({ id, name, collapsed }) => [id, name, collapsed])).toEqual([
    ["C", "C's name", true],
    ["A", "A's name", true],
  ]);
  expect(moved.directories[0]?.documents[0]).toBe(tree.directories[0]?.documents[0]);
  // B moves along with A but has the same content as before, so it stays the same object, while A
  // is rebuilt because it lost d1.
  expect(moved.directories[1]?.directories[0]).toBe(tree.directories[0]?.directories[0]);
});

test("what didn't change stays the same object", () => {
  expect(treeNodeOps.updateMultipleDirectories(tree, (node) => node)).toBe(tree);
  expect(treeNodeOps.deleteDocuments(tree, ["unknown"])).toBe(tree);
  const added = treeNodeOps.addDocument(tree, leaf("d3"), "B");
  expect(treeNodeOps.parentOf(added, { id: "d3", type: "document" })?.id).toBe("B");
  // Adding to B rebuilds B, A and the top level; C is not on that path and is kept.
  expect(added.directories[1]).toBe(tree.directories[1]);
  const opened = treeNodeOps.expandAll(tree);
  expect(opened.directories[0]?.directories[0]?.collapsed).toBe(false);
  expect(treeNodeOps.expandAll(opened)).toBe(opened);
});

// The order of the ids counts: the level that holds the node comes first, then the directory
// itself and what is below it. For A that gives the top level (null), A, B.
test.each([
  ["a document at the top", [{ id: "d0", type: "document" }], [null]],
  ["a document in a directory", [{ id: "d1", type: "document" }], ["A"]],
  ["a directory with another inside", [{ id: "A", type: "directory" }], [null, "A", "B"]],
] as const)("%s can't be moved to where it is or into itself", (_name, nodes, ids) => {
  expect(treeNodeOps.getBlackListForMovingTo(tree, nodes)).toEqual(
    ids.map((id) => ({ id, type: "directory" })),
  );
});
