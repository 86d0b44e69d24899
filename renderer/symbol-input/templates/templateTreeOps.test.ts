/*
 * Checks the tree operations on one small tree, written as a compact string so that a whole result
 * fits in one expectation. Where nothing may change, toBe demands the same object and not just an
 * equal one.
 */
import { expect, test, vi } from "vitest";
import { logService } from "../../model/environment/logService.ts";
import type { TemplateFolder } from "../../services/MathTemplateProvider.ts";
import { templateTreeOps as ops } from "./templateTreeOps.ts";

const item = (id: string) => ({ id, name: id, nodeType: "item" as const });
/**
 * Folders and items go to separate lists, so their order relative to each other in the arguments
 * is lost.
 */
const folder = (id: string, ...content: (TemplateFolder | ReturnType<typeof item>)[]) => ({
  id,
  name: id,
  nodeType: "folder" as const,
  folders: content.filter((node) => node.nodeType === "folder"),
  items: content.filter((node) => node.nodeType === "item"),
});
const tree = folder("root", folder("a", folder("b", item("1")), item("2")), folder("c"), item("3"));

/** "a(b(1)2)c()3" */
const write = ({ folders, items }: TemplateFolder): string =>
  [...folders.map((node) => `${node.id}(${write(node)})`), ...items.map(({ id }) => id)].join("");

test.each([
  ["a template", "3", "b", "a(b(13)2)c()"],
  ["a folder with its content", "b", "c", "a(2)c(b(1))3"],
  ["to the top", "1", "root", "a(b()2)c()31"],
])("moves %s", (_, id, target, expected) => {
  // In the first case "3" leaves the top and is appended behind "1" in "b", hence "b(13)".
  expect(write(ops.moveNode(tree, id, target))).toBe(expected);
});

test.each([
  ["into itself", "a", "a"],
  ["into a folder inside it", "a", "b"],
  ["where it is", "2", "a"],
  ["into a template", "2", "3"],
  ["of an unknown node", "x", "a"],
  ["of the root", "root", "a"],
])("a move %s changes nothing", (_, id, target) => {
  // Moving "a" into itself or into "b" logs a warning, which is kept quiet here.
  vi.spyOn(logService, "warn").mockReturnValue();
  expect(ops.moveNode(tree, id, target)).toBe(tree);
});

test("a new node goes beside the selected template, and the rest stays the same object", () => {
  const [changed, added] = ops.addItem(tree, "1");
  expect(write(changed)).toBe(`a(b(1${added?.id})2)c()3`);
  // "c" is not on the path to the new node, so it must be shared.
  expect(changed.folders[1]).toBe(tree.folders[1]);
  expect(ops.addFolder(tree, "x")).toEqual([tree, undefined]);
  expect(ops.changeName(tree, "x", "new")).toBe(tree);
});

test("the folders above a new node are opened", () => {
  const folded = ops.toggleCollapse(ops.toggleCollapse(tree, "a"), "b");
  const [{ folders }] = ops.addItem(folded, "1");
  // Toggling sets false and doesn't remove the flag.
  expect([folders[0]?.collapsed, folders[0]?.folders[0]?.collapsed]).toEqual([false, false]);
});

test("a removed folder names all templates that go with it", () => {
  const [remaining, removed] = ops.removeNode(tree, "a");
  expect(write(remaining)).toBe("c()3");
  // The items of "a" come before those of its folder "b".
  expect(removed && ops.findAllChildItemIds(removed)).toEqual(["2", "1"]);
});
