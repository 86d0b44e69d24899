/*
 * Runs one three-way merge in which both sides change, add and delete items, and checks fields,
 * order and keys.
 */
import { expect, test } from "vitest";
import type { BibDb, BibItem } from "../model/records/citationRecords.ts";
import { bibDocumentHelper } from "./bibDocumentHelper.ts";
import { bibMerger } from "./bibMerger.ts";

const item = (id: string, key = id): BibItem => ({ id, cslObj: { id: key, title: key } });
const database = (items: readonly BibItem[], more: Partial<BibDb> = {}): BibDb => ({
  ...bibDocumentHelper.fillDefaultDb({ name: "main" }),
  ...more,
  items,
});

test("who saves a bibliography keeps what others have saved meanwhile", () => {
  const [a, b, c, d] = ["a", "b", "c", "d"].map((id) => item(id)) as BibItem[];
  const opened = database([a, b, c, d] as BibItem[]);
  const theirB = { ...item("b"), cslObj: { id: "b", title: "Theirs" } };
  const now = database([item("a"), theirB, item("c"), item("x", "lee")], { cslLocale: "de-DE" });
  const myA = { ...item("a"), cslObj: { id: "a", title: "Mine" } };
  // Here d and b are the opened objects themselves, so they count as untouched; c is deleted, y is
  // new.
  const edited = database([d, item("y", "lee"), b, myA] as BibItem[], { name: "refs" });

  const { cslLocale, items, name } = bibMerger.mergeDb(opened, edited, now);
  expect([name, cslLocale]).toEqual(["refs", "de-DE"]);
  // Untouched d went with their deletion, and b shows their title. Their x holds "lee", so y
  // becomes "leea", and x comes last.
  expect(items.map(({ cslObj }) => `${cslObj.id}: ${cslObj.title}`)).toEqual([
    "leea: lee",
    "b: Theirs",
    "a: Mine",
    "lee: lee",
  ]);
});
