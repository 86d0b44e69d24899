// How items enter a database and leave it.
import { Cite } from "@citation-js/core";
import { expect, test, vi } from "vitest";
import type { BibItem } from "../../model/records/citationRecords.ts";
import { bibtexWriter } from "./bibtexWriter.ts";
import { citationFormats } from "./citationFormats.ts";
import { moveChecked } from "./moveChecked.ts";
import { type ItemInput, parseItems } from "./parseItems.ts";

const bibtex = (text: string): ItemInput => ({ type: "bibtex", dataFormat: "@bibtex/text", text });
/**
 * The value is written as JSON, so even a bare string or number becomes valid JSON text.
 */
const csl = (value: unknown): ItemInput => ({
  type: "csl-json",
  dataFormat: "@csl/object",
  text: JSON.stringify(value),
});
const ownFormat = (items: unknown): ItemInput => ({
  type: "tolvane-json",
  dataFormat: "tolvane-json",
  text: JSON.stringify(items),
});
/**
 * The key serves as title too, and the id differs from it, so that a mix-up of id and key shows.
 */
const item = (key: string, id = `csl-${key}`): BibItem => ({
  id,
  cslObj: { id: key, type: "book", title: key },
});
const read = async (...input: Parameters<typeof parseItems>) => (await parseItems(...input)).items;
const keysOf = (items: readonly BibItem[]) => items.map(({ cslObj }) => cslObj.id);

test("one text gives one item or many, and an item keeps the text that is its own", async () => {
  const [single] = await read(bibtex("@book{a, title={A}}"), [], undefined);
  expect(single).toMatchObject({ cslObj: { id: "a" }, meta: { data: "@book{a, title={A}}" } });

  const several = await read(bibtex("@book{a, title={A}} @book{b, title={B}}"), [], undefined);
  expect(keysOf(several)).toEqual(["a", "b"]);
  // In a text with several entries none owns the whole text, so meta must lack the member "data"
  // altogether.
  expect(several.every(({ meta }) => meta && !("data" in meta))).toBe(true);

  const records = [
    { id: "x", type: "book" },
    { id: "y", type: "book" },
  ];
  const parsed = await read(csl(records), [], undefined);
  // Each record is stored with its own indentation, so the parsed values are compared, not the
  // strings.
  expect(parsed.map(({ meta }) => JSON.parse(meta?.data ?? ""))).toEqual(records);
});

test("an edited item stays the same item, also with its key", async () => {
  const old = item("a");
  // The edited item is left out of the duplicate check; otherwise its unchanged key "a" would
  // clash with itself.
  const [edited] = await read(bibtex("@book{a, title={New}}"), [old, item("b")], old);
  expect(edited).toMatchObject({ id: old.id, cslObj: { title: "New" } });
});

test("written BibTeX has the keys that citations write", () => {
  for (const key of ["smith-2001", "conf/x:Doe_1", "10.1000/182"]) {
    const { cslObj } = item(key);
    expect(bibtexWriter.toBibTex([cslObj])).toContain(`@book{${key},`);
    // The id wins over a differing "citation-key", because the id is what citations write.
    expect(bibtexWriter.toBibTex([{ ...cslObj, "citation-key": "b" }])).toContain(`{${key},`);
  }
});

test("what of a text gives no item stays to be mended, and the rest comes in", async () => {
  const { items, rest } = await parseItems(
    bibtex(`Mail me@home.de (or not).
      @string{jf = "J. Found."}
      @article{a, title={A}, journal=jf}
      @article{bad, title={A}, = }
      @book{title = {No key}, author = {Lee, Ann}, year = 2001}
      @book{taken, title={B}}
      @book{a, title={Again}}
      @comment{@book{old, title={Old}}}
      @book{open, title={Never closed}
      @book{last, title={L}}`),
    [item("taken"), item("lee2001")],
    undefined,
  );
  // The entry without a key becomes "lee2001", which is taken, and so "lee2001a". The unclosed
  // entry before "last" must not swallow it.
  expect(keysOf(items)).toEqual(["a", "lee2001a", "last"]);
  expect(items[0]?.cslObj["container-title"]).toBe("J. Found.");
  expect(rest?.text.match(/@\w+\{\w+/g)).toEqual([
    "@string{jf",
    "@article{bad",
    "@book{open",
    "@book{taken",
    "@book{a",
  ]);
  expect(rest?.problem).toContain("Duplicate Ids: taken, a");
});

test("an identifier that nobody knows stays, and the others are looked up", async () => {
  // Stands in for the services. The works have neither id nor key, so their keys must come from
  // author and year.
  vi.spyOn(Cite, "async").mockImplementation(async (id) => {
    if (id === "10.1/b") throw new Error("The service does not know this identifier.");
    const obj = { type: "book", author: [{ family: "Lee" }], issued: { "date-parts": [[2001]] } };
    return new Cite(obj, { forceType: "@csl/object", generateGraph: false });
  });
  const text = "https://doi.org/10.1/a 10.1/b, 10.1/c\n";
  const input: ItemInput = { type: "doi", dataFormat: "@doi/list+text", text };
  const { items, rest } = await parseItems(input, [], undefined);
  // Both works would be "lee2001"; the second gets the next free key. Each keeps its own
  // identifier without the address in front.
  expect(items.map(({ cslObj, meta }) => [cslObj.id, meta?.data])).toEqual([
    ["lee2001", "10.1/a"],
    ["lee2001a", "10.1/c"],
  ]);
  expect(rest).toEqual({
    text: "10.1/b",
    problem: "The service does not know this identifier.",
  });
  vi.restoreAllMocks();
});

test("exported items come back, with new ids where theirs are taken", async () => {
  const items = [item("a"), item("b")];
  const { text } = { text: citationFormats.exportTo(items, "tolvane-json") };
  // Only the type and format of ownFormat are wanted here; the exported text replaces its empty
  // list.
  const input = { ...ownFormat([]), text };
  expect(await read(input, [], undefined)).toEqual(items);
  // The existing item shares the id "csl-a" but has the key "other", so only the id clashes: the
  // first item gets a new id and the second keeps "csl-b".
  const [a, b] = await read(input, [item("other", "csl-a")], undefined);
  expect([a?.id === "csl-a", b?.id]).toEqual([false, "csl-b"]);
});

// Each case runs against a database that holds the key "a". The edit that gives two is refused for
// its number of entries, before keys are compared. For the JSON that is none, csl only supplies
// the type, as its text is replaced by "{".
test.each<[string, ItemInput, BibItem | undefined, string]>([
  ["nothing to read", bibtex("no entries"), undefined, "Nothing to parse"],
  ["a key in use", bibtex("@book{a, title={A}}"), undefined, "Duplicate Ids: a"],
  [
    "an edit that gives two",
    bibtex("@book{a,title={A}} @book{c,title={C}}"),
    item("a"),
    "multiple",
  ],
  ["an unfinished entry", bibtex("@book{c, title={"), undefined, "expected"],
  ["JSON that is none", { ...csl(1), text: "{" }, undefined, "JSON"],
  ["JSON of something else", csl("text"), undefined, "no list of items"],
  ["foreign records as our own", ownFormat([{ id: "1" }]), undefined, "no exported list"],
])("%s is refused with a reason", async (_case, input, edited, reason) => {
  await expect(parseItems(input, [item("a")], edited)).rejects.toThrow(reason);
});

// Capitals are the checked items. In "aBcDe" moved down, D is the last checked one, at index 3, so
// the block starts after the three others: "aceBD". In "AbC" the edge item can't move, so the rest
// stays apart as well.
test.each([
  ["up", "aB cD", "BDac"],
  ["up", "aBCd", "BCad"],
  ["down", "aBcDe", "aceBD"],
  ["down", "aBCd", "adBC"],
  ["up", "AbC", "AbC"],
  ["down", "AbC", "AbC"],
] as const)("moving the capitals %s in %s gives %s", (direction, before, after) => {
  const items = [...before.replace(" ", "")].map((name) => ({ name, checked: /[A-Z]/.test(name) }));
  expect(
    moveChecked(items, direction)
      .map(({ name }) => name)
      .join(""),
  ).toBe(after);
});
