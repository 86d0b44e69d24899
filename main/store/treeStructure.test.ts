/*
 * Checks the order, the narrowing of a selection and the export on one small nested tree. Ids are
 * single letters, capitals for directories and small ones for documents, so a selection can be
 * written as a short string.
 */
import { expect, it } from "vitest";
import type { TreeNodeRef } from "../../renderer/model/records/storeTypes.ts";
import { buildTree } from "./exportTreeBuilder.ts";
import { type EditableTree, treeStructureUtils } from "./treeStructureUtils.ts";

const directory = (id: string | null, documentIds: string[], ...directories: EditableTree[]) => ({
  id,
  documentIds,
  directories,
});

// a, b, D (c, E (d, F (e)))
const createTree = () =>
  directory(null, ["a", "b"], directory("D", ["c"], directory("E", ["d"], directory("F", ["e"]))));

/**
 * Capitals sort before "a", so "Dc" becomes the directory D and the document c.
 */
const refs = (ids: string): TreeNodeRef[] =>
  [...ids].map((id) => ({ id, type: id < "a" ? "directory" : "document" }));

it("lists documents from the depth up", () => {
  expect(treeStructureUtils.getAllDocumentIds(createTree())).toEqual(["e", "d", "c", "a", "b"]);
});

// c lies in D, F lies below D, and e lies in F, so each goes along with its directory. X isn't in
// the tree, yet stays in the list.
it.each([
  ["Dc", "D"],
  ["DF", "D"],
  ["eFa", "Fa"],
  ["Xa", "Xa"],
])("of the nodes %s only %s have to be moved", (nodes, expected) => {
  expect(treeStructureUtils.standardize(createTree(), refs(nodes))).toEqual(refs(expected));
});

// A directory chosen alone becomes the top of the export. Otherwise the root stays on top, and D
// and E are kept without their documents as the way to F.
it.each<[string, string, EditableTree]>([
  ["a directory in the depth", "E", directory("E", ["d"], directory("F", ["e"]))],
  ["a document of the root", "a", directory(null, ["a"])],
  ["a document in the depth", "e", directory(null, ["e"])],
  [
    "a document beside a directory",
    "aF",
    directory(null, ["a"], directory("D", [], directory("E", [], directory("F", ["e"])))),
  ],
])("exports %s", (_name, nodes, expected) => {
  expect(buildTree(createTree(), refs(nodes))).toEqual(expected);
});
